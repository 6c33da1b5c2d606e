/*
 * Shows a building's named buttons on the map and takes them away at a tap on the map, a change of
 * hospital, a press, or when the Hand hides its panels.
 */
#include "ui/facilities/safe_panel.h"

#include <utility>

#include "app/app.h"
#include "app/map/map_mgr.h"
#include "data/lang.h"

SafePanel::SafePanel(EntryBuilding& building, std::string group, int title, std::vector<Button> buttons)
    : building_(building), group_(std::move(group)), title_(title), buttons_(std::move(buttons)) {
    listening_.push_back(Hand::getInstance().join(*this));
    listening_.push_back(MapMgr::getInstance().tapped.listen([this] { hidePanel(); }));
    // The building stands in every hospital.
    listening_.push_back(app().hospital_changed.listen([this] { hidePanel(); }));
}

void SafePanel::show() {
    if (!building_) return;
    // Clears whatever panel is up, this one too, before new buttons are added, so that two sets
    // never overlap.
    Hand::getInstance().hidePanels();
    auto& buttons =
        MapMgr::getInstance().getMap()->add<ButtonsAround>(*building_, group_, ButtonsAround::Reach{});
    buttons.setTitle(getlang(title_));
    for (const Button& button : buttons_) {
        // The buttons go first, so the action starts with the panel closed. The action is copied
        // into the handler.
        buttons.onPress(button.name, [this, pressed = button.pressed] {
            hidePanel();
            pressed();
        });
    }
    shown_ = buttons;
}

// Does nothing if no buttons are up, so it may be called at any time.
void SafePanel::hidePanel() {
    if (shown_) shown_->remove();
}
