#include "app/placing/buttons_around.h"

#include <utility>
#include <vector>

#include "app/config/layers.h"
#include "app/map/heights.h"
#include "app/placing/free_place.h"
#include "app/placing/hand.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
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

// Along the upper edge stand numbers, which take no taps.
constexpr float gap = 8, numbers = 64;
constexpr int does_not_fit = 630511;

Rect onScreen(const Node& node) {
    const Point low = node.toScreen({}), high = node.toScreen({node.size().width, node.size().height});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// What lies over the map and would take a tap there. Behind what covers all of it, nobody looks for a button.
void addWhatTakesTaps(const Node& node, std::vector<Rect>& taken) {
    if (!node.visible()) return;
    if (node.touchEnabled()) {
        const Rect place = onScreen(node);
        if (place.width >= stage().size().width && place.height >= stage().size().height) return;
        taken.push_back({place.x - gap, place.y - gap, place.width + 2 * gap, place.height + 2 * gap});
    }
    for (const Node* const child : node.children()) addWhatTakesTaps(*child, taken);
}

std::vector<Rect> takenByOthers() {
    std::vector<Rect> taken;
    for (const LayerType type : {window_layer, window_effect_layer}) {
        if (const Node* const layer = UILayers::getInstance().getLayer(type)) addWhatTakesTaps(*layer, taken);
    }
    return taken;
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

    const Rect free{gap, gap, screen.width - 2 * gap, screen.height - numbers - gap};
    const float left = (low.x + high.x - size().width) / 2, over = high.y + gap,
                under = low.y - gap - size().height;
    const bool fits_over = over + size().height <= free.y + free.height || under < free.y;
    const Point corner = freePlace({left, fits_over ? over : under}, size(), free, takenByOthers());
    setScale(thing.width / (high.x - low.x));
    setPosition(parent()->toLocal({corner.x + size().width / 2, corner.y}));
}
