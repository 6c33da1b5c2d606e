/*
 * Puts a box on a darkening veil and keeps windows small enough for the screen. addPopup loads the
 * box into the veil, adapts its title if it lies over a panel, wires its close button and fits it
 * before it springs open. The fitting is repeated whenever the screen is resized.
 */
#include "ui/windows/popup.h"

#include <algorithm>

#include "app/views/ink.h"
#include "engine/afterimage.h"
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
    // A box without a title label or a ribbon stays as its layout made it.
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
    // A parent that is a panel counts as a window with a ribbon of its own; over other nodes the
    // box keeps its ribbon.
    if (dynamic_cast<engine::Panel*>(&parent)) takeTitleInside(box);
    if (auto* const close = dynamic_cast<engine::Button*>(box.find("close")))
        close->onClick([&veil] {
            const engine::Size size = veil.size();
            engine::Afterimage::leave(veil, {size.width / 2, size.height / 2});
        });
    veil.arrange();
    keepOnScreen(box);
    veil.setOpacityPassedOn(true);
    engine::springOpen(box);
    return box;
}

void fitScreen(engine::Panel& window, float above_and_below) {
    // The ribbon with the title and the button that closes it stand out.
    constexpr float beside = 32;
    // The window over which it lies may be shown smaller already.
    const engine::Node& place = *window.parent();
    const engine::Size screen = engine::stage().size();
    // The screen's corners in the parent's own measure: under a parent shown at half size, a
    // screen 1000 wide counts as 2000.
    const engine::Point low = place.toLocal({}), high = place.toLocal({screen.width, screen.height});
    // The tighter direction decides, and nothing grows beyond its own size. With 1000 to fill, a
    // window 1210 wide gets 968 / 1210 = 0.8.
    window.setScale(std::min({1.0f, (high.x - low.x - beside) / window.size().width,
                              (high.y - low.y - above_and_below) / window.size().height}));
}

void keepOnScreen(engine::Panel& window) {
    fitScreen(window);
    window.own(engine::engine().resized.listen([&window] { fitScreen(window); }));
}

float widthAlongEdge() {
    constexpr float needed = 960;
    return std::max(engine::stage().size().width, needed);
}

float scaleAlongEdge() {
    // On a screen 720 wide the edge is laid out 960 wide and shown at 0.75; from 960 on the scale
    // is 1.
    return engine::stage().size().width / widthAlongEdge();
}

void closeAnywhere(engine::Panel& popup) {
    // The cast isn't checked: the popup must be a direct child of a veil, as addPopup returns it.
    closeOnTouch(static_cast<engine::Veil&>(*popup.parent()));
}
