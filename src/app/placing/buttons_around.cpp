#include "app/placing/buttons_around.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"

using namespace engine;

namespace {

constexpr const char* layout = "ui/room_panel.layout";

// What the menu around the map needs of the screen: most of all in its upper left corner. The layout editor
// has its tray below, and its buttons at the right.
struct Edges {
    float above, below, beside;
};
constexpr Edges menu{64, 12, 118}, editor{12, 112, 160};
constexpr float gap = 8;
constexpr engine::Size corner{240, 140};

// On a narrow screen there may be no room between the two.
float within(float lowest, float place, float highest) {
    return std::max(lowest, std::min(place, highest));
}

}  // namespace

ButtonsAround::ButtonsAround(Node& thing, const std::string& panel, Reach reach)
    : thing_(thing), reach_(reach), panel_(static_cast<Panel&>(adopt(makeFromLayout(layout, panel)))) {
    setAnchor({0.5f, 0});
    arrange();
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

void ButtonsAround::setButtonEnabled(std::string_view button, bool enabled) {
    if (auto* found = dynamic_cast<Button*>(panel_.find(button))) found->setEnabled(enabled);
}

void ButtonsAround::setTitle(std::string_view title) {
    widget<Label>(panel_, "title").setText(title);
    arrange();
}

void ButtonsAround::entered() {
    follow();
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

    const auto& [above, below, beside] = app().isModify ? editor : menu;
    const float highest = screen.height - above - size().height, half = size().width / 2;
    const float over = high.y + gap, under = low.y - gap - size().height;
    const float y = within(below, over <= highest || under < below ? over : under, highest);
    const float left = y + size().height > screen.height - corner.height ? corner.width : beside;
    const float x = within(left + half, (low.x + high.x) / 2, screen.width - beside - half);
    setScale(thing.width / (high.x - low.x));
    setPosition(parent()->toLocal({x, y}));
}
