/*
 * Shows goods that the player gets, either in the middle of the window layer under a dark veil or
 * on top of a box sprite. Both ways follow one timetable: fireworks and flying captions come
 * first, the goods pop up when the fireworks are due to end, rest, rise and fade, and then
 * everything goes. The parts hang on one parent node, the veil or the stand, whose own sequence
 * calls the later steps and at last removes the node with all its children. So the delays of that
 * sequence have to match those of the goods, and both take them from the same constants.
 */
#include "app/userControl/action_control.h"

#include <array>
#include <string>

#include "app/config/grade.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"

using namespace engine;

namespace {

// The count holds for each of the items, not for all of them together.
struct Bundle {
    std::vector<int> items;
    int count;
};
// Chosen by a number that starts at 1: bundle 1 is the first row, four items with " x10" behind
// each name.
const std::array<Bundle, 8> bundles = {{
    {{451, 452, 453, 460}, 10},
    {{60001, 60002, 60003}, 10},
    {{63101, 63201, 63401}, 1},
    {{63101, 63201, 63301}, 1},
    {{63100, 63200, 63400}, 1},
    {{63100, 63200, 63300}, 1},
    {{63105, 63205, 63405}, 1},
    {{63105, 63205, 63305}, 1},
}};

constexpr int above_all_windows = 100000;
// In seconds. A whole show lasts 8/12 + 2 + 1, about 3.67 seconds.
constexpr double fireworks_last = 8.0 / 12, goods_rest = 2, goods_rise = 1;
// An opacity out of 255, about 70 percent: the veil darkens up to it, and the goods fade down to
// it.
constexpr float barely_seen = 178;
constexpr Color white{255, 255, 255, 255}, candle_light{255, 226, 140, 255}, dark_rim{67, 64, 94, 255};

// Items, runes and equipment share their ids.
std::string nameOf(int item) {
    // The tables are asked in this order, so an id with a row in two of them gets the name from
    // the earlier one.
    if (const auto* equip = vexa_table_equip::get_data(item)) return std::string(getlang(equip->name));
    if (const auto* rune = vexa_table_rune::get_data(item)) return std::string(getlang(rune->name));
    if (const auto* other = vexa_table_item::get_data(item)) return std::string(getlang(other->name));
    // The two tickets have no row.
    if (item == 60061) return std::string(getlang(631601));
    // An unknown id gives an empty name, not an error.
    return item == 60062 ? std::string(getlang(631600)) : "";
}

// Only equipment has a grade. Everything else is white, which addGlow() takes as the sign for no
// special colour.
Color colorOf(int item) {
    const auto* equip = vexa_table_equip::get_data(item);
    return equip ? gradeOf(equip->grade).color : white;
}

TextStyle captionStyle(Color color, float size) {
    // Dark letters need a light rim.
    const bool dark = color == dark_rim;
    return {.size = size,
            .color = color,
            .outline = 2.5f,
            .outlineColor = dark ? white : dark_rim,
            .align = Align::center};
}

// Has to come before any sprite whose name begins with "#", since those pictures come out of these
// sheets.
void loadSheets() {
    spriteFrames().load("level_up/fireworks.plist");
    spriteFrames().load("gamble/gamble_listen.plist");
}

void addFireworks(Node& parent, Point at, float scale) {
    auto& fireworks = parent.add<Sprite>("#fireworks_0001");
    fireworks.setZ(2);
    fireworks.setPosition(at);
    fireworks.setScale(scale);
    // Removes itself after one run, so nobody has to keep hold of it.
    fireworks.run(sequence(animate(framesOf("fireworks_%04d", 1.0 / 12)), removeNode()));
}

struct Goods {
    int item;
    Point at;
    // How far it rises in the end, and how large it is.
    float rise, side;
    // Written on it, where it isn't in the caption.
    int count = 0;
};

// It pops up, sparkles, rests, and rises while it fades a little.
void addGoods(Node& parent, const Goods& goods) {
    auto& icon = parent.add<Sprite>("img/" + getIconLst(goods.item));
    const Point middle{icon.size().width / 2, icon.size().height / 2};
    icon.setRoom({goods.side, goods.side});
    icon.setPosition(goods.at);
    icon.setOpacityPassedOn(true);
    // Taken after setRoom() has fitted the picture and before it is shrunk for the pop: this is
    // the size to which it grows back.
    const float scale = icon.scaleX();

    auto& sparks = icon.add<Sprite>("#gamble_listen_0001");
    sparks.setPosition(middle);
    // Children are scaled along with the icon, and dividing by its scale undoes that. With an icon
    // at 0.5 the sparks get 2 and show at their own size; the amount below gets letters of 40 that
    // look like 20.
    sparks.setScale(1 / scale);
    sparks.run(repeatForever(animate(framesOf("gamble_listen_%04d", 1.0 / 24))));
    // reveal() leaves the count at 0, because its captions already say how many there are.
    if (goods.count > 0) {
        auto& amount = icon.add<Label>("x" + std::to_string(goods.count), captionStyle(white, 20 / scale));
        amount.setAnchor({1, 0});
        amount.setPosition({icon.size().width, 0});
    }

    icon.setScale(scale / 3);
    icon.run(scaleTo(0.25, scale).eased(Ease::backOut));
    // Runs beside the pop above without disturbing it: the pop changes the scale and is over after
    // 0.25 seconds, while this one waits 2 seconds and then changes only place and opacity.
    icon.run(sequence(wait(goods_rest), together(moveTo(goods_rise, goods.at + Point{0, goods.rise}),
                                                 fadeTo(goods_rise, barely_seen))));
}

// A soft light behind the goods, which turns.
void addGlow(Node& parent, Point at, Color color) {
    auto& glow = parent.add<Sprite>("effect/reward_glow.png");
    glow.setPosition(at);
    // Equipment whose grade colour is white gets the candle light too.
    glow.setTint(color == white ? candle_light : color);
    glow.setOpacity(153);
    glow.run(repeatForever(rotateBy(12, 360)));
}

void flyIn(Label& caption, Point from, Point to) {
    caption.setPosition(from);
    caption.setOpacity(0);
    caption.run(together(moveTo(0.3, to), fadeIn(0.3)));
}

}  // namespace

void ActionControl::addAction(int equipment) {
    // Ids without an equipment row are dropped here. reveal() relies on that, for it reads the row
    // of a single item without asking again.
    if (vexa_table_equip::get_data(equipment)) reveal({equipment}, 1);
}

void ActionControl::addMoreAction(int bundle) {
    // Bundles go from 1 to 8; 0 or 9 does nothing.
    if (bundle < 1 || bundle > static_cast<int>(bundles.size())) return;
    const Bundle& chosen = bundles[static_cast<std::size_t>(bundle - 1)];
    reveal(chosen.items, chosen.count);
}

void ActionControl::reveal(const std::vector<int>& items, int count) {
    Node* layer = UILayerInit::getInstance().GetUILayer(window_layer);
    // One show at a time: a call during another is dropped, not kept for later.
    if (veil_ || !layer) return;
    loadSheets();
    const Size screen = stage().size();
    const Point middle{screen.width / 2, screen.height / 2};

    auto& veil = layer->add<ColorLayer>(Color{0, 0, 0, 255}, screen);
    veil.setZ(above_all_windows);
    veil.setOpacity(0);
    veil.run(fadeTo(0.3, barely_seen));
    veil_ = veil;

    // The items must not be empty, as front() is read below. One item is shown larger, in the very
    // middle and with its graded name; several stand in a row 70 higher.
    const bool alone = items.size() == 1;
    addGlow(veil, middle + Point{0, alone ? 0 : 70.f}, colorOf(items.front()));
    addFireworks(veil, middle + Point{0, 70}, 1.2f);
    float line = middle.y - 100;
    for (const int item : items) {
        const std::string name = alone ? gradedName(*vexa_table_equip::get_data(item))
                                       : nameOf(item) + " x" + std::to_string(count);
        flyIn(veil.add<Label>(name, captionStyle(colorOf(item), 22)), {middle.x, 0}, {middle.x, line});
        // The captions stand below each other, the first 100 under the middle, the next at 132,
        // then 164.
        line -= 32;
    }

    // Runs after reveal() has returned, so items and middle are copied. The veil can be a
    // reference, because it is the veil's own sequence that calls this.
    const auto show = [&veil, items, middle, alone] {
        const float gap = items.size() > 3 ? 110 : 130;
        // Centres the row. Three items with a gap of 130 stand at -130, 0 and 130 from the middle;
        // four with 110 at -165, -55, 55 and 165.
        float x = middle.x - gap * static_cast<float>(items.size() - 1) / 2;
        for (const int item : items) {
            const Point at{x, middle.y + (alone ? 0 : 70.f)};
            addGoods(veil, {item, at, alone ? 200.f : 130.f, alone ? 130.f : 96.f});
            x += gap;
        }
    };
    veil.run(sequence(wait(fireworks_last), call(show), wait(goods_rest + goods_rise), removeNode()));
}

void ActionControl::addBoxAction(int item, int count, Sprite& box, const std::string& after, Node& mask) {
    loadSheets();
    // Everything stands on a stage of its own, which goes at the end, or with the box.
    auto& stand = box.add<Node>();
    // The places given to the stand's children below count from this point, 60 percent up the box.
    stand.setPosition({box.size().width / 2, box.size().height * 0.6f});
    addFireworks(stand, {0, 0}, 0.6f);
    auto& caption = stand.add<Label>(nameOf(item), captionStyle(colorOf(item), 20), Size{200, 0});
    flyIn(caption, {0, -200}, {0, -80});
    // Gone after 2.5 seconds, while the goods are still on show.
    caption.run(sequence(wait(2), fadeOut(0.5)));

    const auto show = [&stand, item, count] { addGoods(stand, {item, {0, 0}, 140, 80, count}); };
    // The stand is a child of the box, so the box is there whenever this runs. The mask belongs to
    // neither and may be gone by then, hence the handle and the question.
    const auto close = [&box, mask = Handle<>(mask), after] {
        if (mask) mask->setVisible(false);
        box.setImage(after);
    };
    // The box gets its last picture before the stand goes, in the same sequence. If the stand is
    // removed early, the mask isn't hidden and the picture doesn't change.
    stand.run(
        sequence(wait(fireworks_last), call(show), wait(goods_rest + goods_rise), call(close), removeNode()));
}
