/*
 * Plays a short show for prizes: rays, confetti and fireworks behind cells that pop up with icon,
 * count and name. One way darkens the screen and lines up several items; the other plays inside
 * the sprite of a box, for a single item. Both build all their nodes at once and leave the timing
 * to actions, the last of which removes the root node and with it the whole show.
 */
#include "app/views/chest_show.h"

#include <string>

#include "app/config/grade.h"
#include "app/sound/sound_manager.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"

using namespace engine;

namespace {

constexpr const char* layout = "ui/prizes.layout";
constexpr int above_all_windows = 100000;
constexpr double appears = 0.25, one_after_another = 0.15, stays = 2.6, leaves = 0.4;
constexpr float dark = 178;
constexpr Color gold{255, 226, 140, 255};

void addFireworks(Node& parent, Point at, float scale) {
    auto& fireworks = addFlash(parent, "level_up/fireworks", 1.0 / 12);
    fireworks.setPosition(at);
    fireworks.setScale(scale);
}

// Rays that turn, and confetti that bursts out of the middle.
void addJoy(Node& parent, Point middle, float scale) {
    auto& rays = parent.add<Sprite>("joy/rays.png");
    rays.setPosition(middle);
    rays.setScale(scale * 2);
    rays.setTint(gold);
    auto& confetti = parent.add<Sprite>("joy/confetti.png");
    confetti.setPosition(middle);
    confetti.setScale(scale / 3);
    confetti.run(scaleTo(0.5, scale * 1.9f).eased(Ease::backOut));
    confetti.run(moveBy(stays, {0, -50 * scale}));
}

NodePtr makePrize(int item, int count) {
    auto prize = makeFromLayout(layout, "prize");
    const auto* const piece = GearRow::get(item);
    auto& cell = widget<Sprite>(*prize, "cell");
    // The cell keeps its size from the layout, whatever the size of the grade's picture.
    const Size size = cell.size();
    if (piece) cell.setImage(gradeOf(piece->grade).cell);
    cell.setSize(size);
    widget<Sprite>(*prize, "icon").setImage("img/" + iconOf(item));
    widget<Label>(*prize, "count").setText(count > 1 ? "+" + std::to_string(count) : "");
    widget<Label>(*prize, "name").setText(getlang(nameOfItem(item)));
    return prize;
}

// Grows back to the scale that the thing has on entry, so that has to be set before: a prize at
// 0.9 ends at 0.9.
void popUp(Node& thing, double after) {
    const float scale = thing.scaleX();
    thing.setScale(0);
    thing.run(sequence(wait(after), scaleTo(appears, scale).eased(Ease::backOut)));
}

}  // namespace

void ChestShow::show(const std::vector<int>& items, int of_each) {
    Node* layer = UILayers::getInstance().getLayer(window_layer);
    // One show at a time: while the last veil is there, a further call shows nothing.
    if (veil_ || !layer) return;
    const Size screen = stage().size();
    const Point middle{screen.width / 2, screen.height / 2};

    auto& veil = layer->add<ColorLayer>(Color{0, 0, 0, 255}, screen);
    veil.setZ(above_all_windows);
    veil.setOpacity(0);
    veil_ = veil;
    addJoy(veil, middle, 1);
    addFireworks(veil, middle + Point{0, 70}, 1.2f);
    SoundManager::getInstance().playSound(SoundId::wheel_stops);

    Panel& prizes = loadLayout(veil, layout);
    for (const int item : items) prizes.adopt(makePrize(item, of_each));
    prizes.arrange();
    prizes.setPosition(middle);
    double after = appears;
    // Three items start at 0.4, 0.55 and 0.7 seconds; `after` then holds the last start, from
    // which the end is counted.
    for (Node* const prize : prizes.children()) popUp(*prize, after += one_after_another);
    prizes.run(sequence(wait(after + stays), scaleTo(leaves, 0.3f).eased(Ease::sineIn)));
    // Fading in takes part of the wait, so `appears` comes off it: veil and prizes both begin to
    // leave at after + stays, 3.3 seconds for three items.
    veil.run(sequence(fadeTo(appears, dark), wait(after + stays - appears), fadeTo(leaves, 0), removeNode()));
}

void ChestShow::showFromBox(int item, int count, Sprite& box, const std::string& after, Node& mask) {
    // Everything stands on a stage of its own, which goes at the end, or with the box.
    auto& stand = box.add<Node>();
    stand.setPosition({box.size().width / 2, box.size().height * 0.6f});
    addJoy(stand, {}, 0.4f);
    addFireworks(stand, {}, 0.6f);
    SoundManager::getInstance().playSound(SoundId::wheel_stops);
    Node& prize = stand.adopt(makePrize(item, count));
    static_cast<Panel&>(prize).arrange();
    prize.setScale(0.9f);
    popUp(prize, appears);

    // This runs seconds later, when the mask may be gone, hence the handle. The box can be a plain
    // reference, since the stand that runs this is its child.
    const auto close = [&box, mask = Handle<>(mask), after] {
        if (mask) mask->setVisible(false);
        box.setImage(after);
    };
    stand.run(sequence(wait(appears + stays), scaleTo(leaves, 0), call(close), removeNode()));
}
