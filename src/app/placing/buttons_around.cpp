/*
 * Keeps a panel of buttons beside a thing on the map. Once it has entered, follow() runs in every
 * frame: it works out a corner on the screen, lets freePlace() move it off whatever lies there,
 * and turns it back into a place on the map. The thing is held by a handle, and the buttons remove
 * themselves when it is gone. A panel with "confirm" leaves its corner in LastConfirmed, where the
 * next such panel may pick it up.
 */
#include "app/placing/buttons_around.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "app/app.h"
#include "app/config/layers.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/placing/hand.h"
#include "app/placing/marks.h"
#include "app/prices/price_button.h"
#include "app/views/free_place.h"
#include "app/views/toast_tips.h"
#include "engine/action.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"
#include "net/interfaces/tutorial.h"

using namespace engine;

namespace {

constexpr const char* layout = "ui/room_panel.layout";

// Where the player has just put something down: the buttons of the next thing beside it wait there.
struct LastConfirmed {
    static constexpr Reset reset = Reset::session;
    Point corner;
    double until = 0;
};

// Why those can't be pressed that are grey.
int whyNot(std::string_view button) {
    // Numbers of texts, as toast() takes them.
    constexpr int does_not_fit = 630511, honours_somebody = 698044, can_only_be_stored = 698042,
                  after_the_tutorial = 679843;
    if (button == "confirm") return does_not_fit;
    if (button == "honour") return honours_somebody;
    // What is left is "remove", which has two possible reasons; the tutorial goes first while it
    // runs.
    return interfaces::tutorialRuns() ? after_the_tutorial : can_only_be_stored;
}

}  // namespace

ButtonsAround::ButtonsAround(Node& thing, const std::string& panel, Reach reach)
    : thing_(thing), reach_(reach), panel_(static_cast<Panel&>(adopt(makeFromLayout(layout, panel)))) {
    // The anchor is the middle of the lower edge, which is why follow() adds half the width to the
    // corner.
    setAnchor({0.5f, 0});
    setZ(over_map::buttons);
    arrange();
    // A finger between two buttons means neither the map nor what stands there.
    panel_.setTouchEnabled(true);
    panel_.onEscape([this] { escape(); });
    for (const std::string_view name : {"confirm", "honour", "remove"}) {
        // Not each group in the layout has all three, so a missing one is passed over. The name
        // may be captured as a view, as it points to a literal.
        if (auto* const button = dynamic_cast<Button*>(panel_.find(name)))
            button->onRefused([name] { toast(whyNot(name)); });
    }
}

// follow() reckons with size(), so this has to run after each change of text, price or hint, or
// the buttons would be centred by their old width.
void ButtonsAround::arrange() {
    panel_.arrange();
    setSize(panel_.size());
    panel_.setPosition({size().width / 2, size().height / 2});
}

void ButtonsAround::onPress(std::string_view button, std::function<void()> pressed) {
    if (auto* found = dynamic_cast<Button*>(panel_.find(button)))
        found->onClick([this, pressed = std::move(pressed)] {
            // The thing may have gone since the button was set up, and what is called here may
            // rely on it.
            if (thing_) pressed();
        });
}

void ButtonsAround::escape() {
    for (const char* name : {"cancel", "store_back"}) {
        // The first of the two that exists and is enabled is clicked, so the key runs the same
        // code as a tap. Only where neither can be pressed does the hand put things back.
        auto* const button = dynamic_cast<Button*>(panel_.find(name));
        if (button && button->enabled()) return button->click();
    }
    Hand::getInstance().putBack();
    Hand::getInstance().hidePanels();
}

void ButtonsAround::setButtonEnabled(std::string_view button, bool enabled) {
    if (auto* found = dynamic_cast<Button*>(panel_.find(button))) found->setEnabled(enabled);
}

void ButtonsAround::setTitle(std::string_view title) {
    widget<Label>(panel_, "title").setText(title);
    arrange();
}

void ButtonsAround::warn(bool is_hidden) {
    Node* const hint = panel_.find("hidden_here");
    // Nothing is laid out again while the answer stays the same, so this may be called as often as
    // one likes.
    if (!hint || hint->visible() == is_hidden) return;
    hint->setVisible(is_hidden);
    // Orange only warns: the button stays as enabled as it was.
    if (auto* const tick = dynamic_cast<Button*>(panel_.find("confirm")))
        tick->setImage(is_hidden ? "kit/button_orange.png" : "kit/button_green.png");
    arrange();
}

void ButtonsAround::setPrice(const Price& price) {
    showPrice(widget<Button>(panel_, "confirm"), price);
    arrange();
}

void ButtonsAround::entered() {
    // What is only being placed has its arrows.
    if (thing_ && !panel_.find("confirm")) outline_ = addOutline(*thing_, reach_.walls);
    ToastTips::getInstance().keepClearOf(*this);
    // Called once at once, so that the panel already stands in its place when it begins to grow.
    follow();
    panel_.setScale(0.6f);
    panel_.run(scaleTo(0.18, 1).eased(Ease::backOut));
    everyFrame([this](double) { follow(); });
}

void ButtonsAround::left() {
    constexpr double soon = 3;
    // Only a panel that places something leaves its corner behind, and only for three seconds.
    if (thing_ && panel_.find("confirm"))
        app().record<LastConfirmed>() = {corner_, engine::clock().now() + soon};
    if (outline_) outline_->remove();
}

// Above the thing, else below it, else wherever there is room.
void ButtonsAround::follow() {
    if (!thing_) return remove();
    const Size screen = engine::stage().size(), thing = thing_->size();
    // The reach is added before the change to screen coordinates, so it grows and shrinks with the
    // zoom.
    const Point low = thing_->toScreen({0, -reach_.below}),
                high = thing_->toScreen({thing.width, thing.height + reach_.above});
    const bool seen = high.x > 0 && low.x < screen.width && high.y > 0 && low.y < screen.height;
    setVisible(seen);
    // Hidden but still following, so they come back with the thing.
    if (!seen) return;

    const Rect free = roomOverMap();
    // Centred on the thing: if that spans 100 to 200 and the panel is 60 wide, left is (300 - 60)
    // / 2 = 120.
    const float left = (low.x + high.x - size().width) / 2, over = high.y + beside_others,
                under = low.y - beside_others - size().height;
    // Above also wins when neither side has room; freePlace() then pushes it back onto the screen.
    const bool fits_over = over + size().height <= free.y + free.height || under < free.y;
    const Point wished{left, fits_over ? over : under};
    // What comes or goes beside them moves them no farther than it must: a finger may be on its way.
    if (wished != wished_) {
        // An untouched wished_ marks the first call, the only one that may take over the last
        // corner. The corner must also be recent, less than 120 away, and wholly above or below
        // the thing so that it doesn't cover it.
        const bool is_first = wished_ == Point{};
        corner_ = wished_ = wished;
        const auto& last = app().record<LastConfirmed>();
        const Point way = last.corner - wished;
        constexpr float near = 120;
        if (is_first && panel_.find("confirm") && engine::clock().now() < last.until &&
            std::hypot(way.x, way.y) < near &&
            (last.corner.y >= high.y || last.corner.y + size().height <= low.y))
            corner_ = last.corner;
    }
    std::vector<Rect> taken = takenOverMap();
    if (const Node* const pin = app().record<WayBack>().pin.get(); pin && pin->shown()) {
        const Point from = pin->toScreen({}), to = pin->toScreen({pin->size().width, pin->size().height});
        taken.push_back({from.x, from.y, to.x - from.x, to.y - from.y});
    }
    // The search starts from where they stand, not from where they would like to be. Having
    // stepped aside, they stay there until the wished place changes or something else comes in
    // their way.
    corner_ = freePlace(corner_, size(), free, taken);
    // Undoes the zoom: a thing 100 wide that covers 200 on the screen gives 0.5.
    setScale(thing.width / (high.x - low.x));
    setPosition(parent()->toLocal({corner_.x + size().width / 2, corner_.y}));
}

bool areButtonsOpen() {
    const Node* const map = MapMgr::getInstance().getMap();
    // Hidden buttons, whose thing is off the screen, don't count as open.
    return map && std::ranges::any_of(map->children(), [](const Node* node) {
               return node->visible() && dynamic_cast<const ButtonsAround*>(node);
           });
}
