#include "ui/windows/popup.h"

#include <algorithm>

#include "app/views/ink.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "engine/widgets/veil.h"

namespace {

// There is one title on a ribbon: that of the window below.
void takeTitleInside(engine::Panel& box) {
    auto* const title = dynamic_cast<engine::Label*>(box.find("title"));
    engine::Node* const ribbon = box.find("ribbon");
    if (!title || !ribbon) return;
    ribbon->setVisible(false);
    engine::TextStyle style = title->style();
    style.color = ink::plain;
    style.outline = 0;
    title->setStyle(style);
    constexpr float beside = 140, below_the_edge = -7;
    title->setWidestLine(box.size().width - beside);
    box.setSpot(*title->parent(), {.vertical = engine::Spot::Edge::high, .offset = {0, below_the_edge}});
}

}  // namespace

engine::Panel& addPopup(engine::Node& parent, const std::string& layout, int z, float darkness) {
    auto& veil = parent.add<engine::Veil>(darkness);
    veil.setZ(z);
    engine::Panel& box = engine::loadLayout(veil, layout);
    if (dynamic_cast<engine::Panel*>(&parent)) takeTitleInside(box);
    if (auto* const close = dynamic_cast<engine::Button*>(box.find("close")))
        close->onClick([&veil] { veil.remove(); });
    veil.arrange();
    fitWidth(box);
    return box;
}

void fitWidth(engine::Panel& window) {
    const auto fit = [&window] {
        constexpr float edges = 32;
        // The window over which it lies may be shown smaller already.
        const engine::Node& place = *window.parent();
        const float screen = place.toLocal({engine::stage().size().width, 0}).x - place.toLocal({}).x;
        window.setScale(std::min(1.0f, (screen - edges) / window.size().width));
    };
    fit();
    window.own(engine::engine().resized.listen(fit));
}

float widthAlongEdge() {
    constexpr float needed = 960;
    return std::max(engine::stage().size().width, needed);
}

float scaleAlongEdge() {
    return engine::stage().size().width / widthAlongEdge();
}

void closeAnywhere(engine::Panel& popup) {
    closeOnTouch(static_cast<engine::Veil&>(*popup.parent()));
}
