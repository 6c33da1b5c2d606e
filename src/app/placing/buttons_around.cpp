#include "app/placing/buttons_around.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/map/heights.h"
#include "app/placing/hand.h"
#include "app/views/toast_tips.h"
#include "engine/action.h"
#include "engine/early_taps.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"

using namespace engine;

namespace {

constexpr const char* layout = "ui/room_panel.layout";

// What lies around the map needs this much of the screen, and more of it in some corners. The layout editor
// has its tray below, and its buttons at the right.
struct Edges {
    float above, below, beside;
    Size upper_left, lower_left, lower_right;
};
constexpr Edges menu{64, 12, 118, {240, 140}, {284, 116}, {224, 218}}, editor{12, 112, 160, {}, {}, {}};
constexpr float gap = 8;
constexpr int does_not_fit = 630511;

// On a narrow screen there may be no room between the two.
float within(float lowest, float place, float highest) {
    return std::max(lowest, std::min(place, highest));
}

}  // namespace

ButtonsAround::ButtonsAround(Node& thing, const std::string& panel, Reach reach)
    : thing_(thing), reach_(reach), panel_(static_cast<Panel&>(adopt(makeFromLayout(layout, panel)))) {
    setAnchor({0.5f, 0});
    setZ(over_map::buttons);
    arrange();
    // A finger between two buttons means neither the map nor what stands there.
    panel_.setTouchEnabled(true);
    panel_.onEscape([this] { escape(); });
    if (auto* const confirm = dynamic_cast<Button*>(panel_.find("confirm")))
        confirm->onRefused([] { toast(does_not_fit); });
}

void ButtonsAround::arrange() {
    panel_.arrange();
    setSize(panel_.size());
    panel_.setPosition({size().width / 2, size().height / 2});
}

void ButtonsAround::onPress(std::string_view button, std::function<void()> pressed) {
    if (auto* found = dynamic_cast<Button*>(panel_.find(button)))
        found->onClick([this, pressed = std::move(pressed)] {
            if (thing_) pressed();
        });
}

// What is lifted needs a place: nothing else ends that.
void ButtonsAround::escape() {
    for (const char* name : {"cancel", "store_back"}) {
        auto* const button = dynamic_cast<Button*>(panel_.find(name));
        if (button && button->enabled()) return button->click();
    }
    Hand::getInstance().hidePanels();
}

void ButtonsAround::setButtonEnabled(std::string_view button, bool enabled) {
    if (auto* found = dynamic_cast<Button*>(panel_.find(button))) found->setEnabled(enabled);
}

void ButtonsAround::setTitle(std::string_view title) {
    widget<Label>(panel_, "title").setText(title);
    arrange();
}

void ButtonsAround::entered() {
    follow();
    ignoreEarlyTaps(*this);
    panel_.setScale(0.6f);
    panel_.run(scaleTo(0.18, 1).eased(Ease::backOut));
    everyFrame([this](double) { follow(); });
}

// Above the thing, else below it, else wherever there is room.
void ButtonsAround::follow() {
    if (!thing_ || !thing_->stage()) return remove();
    const Size screen = engine::stage().size(), thing = thing_->size();
    const Point low = thing_->toScreen({0, -reach_.below}),
                high = thing_->toScreen({thing.width, thing.height + reach_.above});
    const bool seen = high.x > 0 && low.x < screen.width && high.y > 0 && low.y < screen.height;
    setVisible(seen);
    if (!seen) return;

    const auto& [above, below, beside, upper_left, lower_left, lower_right] = app().isModify ? editor : menu;
    const float highest = screen.height - above - size().height, half = size().width / 2;
    const float over = high.y + gap, under = low.y - gap - size().height;
    const float y = within(below, over <= highest || under < below ? over : under, highest);
    const float left = y + size().height > screen.height - upper_left.height ? upper_left.width
                       : y < lower_left.height                               ? lower_left.width
                                                                             : beside;
    const float right = y < lower_right.height ? lower_right.width : beside;
    const float x = within(left + half, (low.x + high.x) / 2, screen.width - right - half);
    setScale(thing.width / (high.x - low.x));
    setPosition(parent()->toLocal({x, y}));
}
