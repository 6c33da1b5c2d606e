/*
 * Puts looping markers on the map and opens one explaining bubble at a time beside a button. For a
 * bubble, explain() loads the layout, fill() adds the rows of the chosen explanation and
 * putBeside() picks a side, sets the position and adds the arrow. The order matters, since the
 * place depends on the filled bubble's size and the arrow on its place. Handles to the markers, by
 * key, and to the open bubble tell later calls what still stands.
 */
#include "app/controls/tips_control.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/form.h"

using namespace engine;

namespace {

constexpr const char* layout = "ui/help_bubble.layout";
constexpr int above_all_of_the_map = 10000000;
constexpr int officers = 2;
constexpr Point beside_the_officers{250, 130};

struct Row {
    int title;
    int text;
    const char* icon = "";
};
struct Explanation {
    std::vector<Row> rows;
    int footer = 0;
};

const Explanation& explanationOf(TipsControl::Help help) {
    // In the order of Help, whose value is the index: patient_mood is 2 and takes the third entry.
    // A new value needs its entry at the same place. The table is built at the first call and
    // stays, so references to it remain good.
    static const Explanation all[] = {
        {{{606400, 606401, "kit/icon_cross.png"},
          {606402, 606403, "kit/icon_clock.png"},
          {606404, 606405, "kit/icon_heart.png"},
          {606406, 606407, "kit/icon_energy.png"},
          {690504, 602311, "kit/icon_star.png"}},
         606408},
        {{{510004, 606410, "img/patient_mood_icon_img.png"},
          {606406, 606407, "img/employee_energy_img.png"}}},
        {{{606409, 606411, "img/patient_mood_icon_img.png"},
          {606412, 606413, "img/patient_warm_icon_img.png"},
          {606414, 606415, "img/patient_thirsty_icon_img.png"}}},
        {{{606416, 606417}}},
        {{{605037, 600273, "img/statistic_icon_8.png"},
          {600267, 600274, "img/statistic_icon_9.png"},
          {600268, 600275, "img/statistic_icon_10.png"},
          {600257, 602407, "img/statistic_icon_7.png"}}},
        {{{600255, 600272, "kit/icon_prestige.png"}}},
    };
    return all[static_cast<int>(help)];
}

void setWords(Node& row, const char* name, int id) {
    widget<Label>(row, name).setText(getlang(id));
}

void fill(Panel& bubble, const Explanation& explanation) {
    auto& rows = widget<Panel>(bubble, "rows");
    for (const Row& row : explanation.rows) {
        // Each row is a fresh copy of the "entry" part of the same layout file, and the footer one
        // of its "footer" part.
        Node& made = rows.adopt(makeFromLayout(layout, "entry"));
        setWords(made, "title", row.title);
        setWords(made, "text", row.text);
        auto& icon = widget<Sprite>(made, "icon");
        // The first character tells whether a picture is named; a row without one hides its icon
        // and loads nothing.
        icon.setVisible(*row.icon);
        if (*row.icon) icon.setImage(row.icon);
    }
    if (explanation.footer)
        setWords(rows.adopt(makeFromLayout(layout, "footer")), "text", explanation.footer);
    // Comes last, when all rows are in, because putBeside() reads the size next.
    bubble.arrange();
}

// On which side of a button its bubble stands: the way there, and the arrow that points back.
struct BubbleSide {
    Point way;
    const char* arrow;
};
constexpr BubbleSide right{{1, 0}, "left"}, left{{-1, 0}, "right"}, above{{0, 1}, "down"},
    below{{0, -1}, "up"};

constexpr float arrow_length = 14, margin = 8;

const BubbleSide& sideOf(Rect button, Size bubble, Size screen) {
    // A bubble 300 wide needs 322. On a screen of 960, a button from 600 to 650 leaves too little
    // on the right, as 650 + 322 = 972, but enough on the left. If neither side has room, a button
    // in the lower half gets its bubble above, any other below.
    const float wide = bubble.width + arrow_length + margin;
    if (button.x + button.width + wide <= screen.width) return right;
    if (button.x >= wide) return left;
    return button.y + button.height / 2 < screen.height / 2 ? above : below;
}

void addArrow(Panel& bubble, const BubbleSide& side, Point button) {
    const Size size = bubble.size();
    // Position means the middle of the bubble, so half its size is added to count from its lower
    // left corner. For a bubble of 200 x 100 at {400, 300} and a button at {250, 300} this is
    // {-50, 50}.
    const Point inside = button - bubble.position() + Point{size.width / 2, size.height / 2};
    auto& arrow = bubble.add<Sprite>("img/questiontips_arrow_" + std::string(side.arrow) + ".png");
    bubble.setSpot(arrow, {.free = true});
    // Its foot covers the edge of the bubble.
    constexpr float foot = 3;
    arrow.setAnchor(Point{0.5f, 0.5f} + side.way * 0.5f);
    // Across the way the arrow follows the button; along it, it sits on the edge facing the
    // button. In the example above the way is {1, 0}: x is 200 * 0 / 2 = 0 and y is 50, and the
    // foot moves it to {3, 50}.
    arrow.setPosition(Point{side.way.x == 0 ? inside.x : size.width * (1 - side.way.x) / 2,
                            side.way.y == 0 ? inside.y : size.height * (1 - side.way.y) / 2} +
                      side.way * foot);
}

// Beside the button, and wholly on the screen.
void putBeside(Panel& bubble, const Node& target) {
    const Size screen = stage().size(), size = bubble.size();
    const Point low = target.toScreen({0, 0}),
                high = target.toScreen({target.size().width, target.size().height});
    const Point middle = (low + high) * 0.5f, half = (high - low) * 0.5f;
    const BubbleSide& side = sideOf({low.x, low.y, high.x - low.x, high.y - low.y}, size, screen);
    const auto onScreen = [](float at, float length, float room) {
        const float nearest = length / 2 + margin;
        // A length of 200 in a room of 960 keeps the middle between 108 and 852. If the bubble is
        // larger than the screen, the upper limit would fall below the lower one, which std::clamp
        // doesn't allow; std::max prevents that.
        return std::clamp(at, nearest, std::max(room - nearest, nearest));
    };
    const Point at{middle.x + side.way.x * (half.x + arrow_length + size.width / 2),
                   middle.y + side.way.y * (half.y + arrow_length + size.height / 2)};
    bubble.setPosition(
        {onScreen(at.x, size.width, screen.width), onScreen(at.y, size.height, screen.height)});
    // It gets the button's real middle, so the arrow still points there when the bubble had to be
    // pushed back onto the screen.
    addArrow(bubble, side, middle);
}

}  // namespace

// --- Markers

Node* TipsControl::showMarker(Point place, int key) {
    Node* map = UILayers::getInstance().getLayer(mainui_layer);
    // A key whose marker still stands gets that one back, and the new place is ignored. Without a
    // map the result is null.
    if (markers_[key] || !map) return markers_[key].get();
    auto& marker = addLoop(*map, "officer/new_tips", 1.0 / 12);
    marker.setZ(above_all_of_the_map);
    marker.setPosition(key == officers ? place + beside_the_officers : place);
    markers_[key] = marker;
    return &marker;
}

void TipsControl::removeMarker(int key) {
    // The key stays in the map, and once its marker is gone showMarker() can fill it again.
    if (auto& marker = markers_[key]) marker->remove();
}

// --- Bubbles

void TipsControl::explain(Help help, Node& button) {
    if (bubble_) return removeTipsBg();
    Node* layer = UILayers::getInstance().getLayer(tips_layer);
    if (!layer) return;
    Panel& bubble = loadLayout(*layer, layout, 2);
    fill(bubble, explanationOf(help));
    putBeside(bubble, button);
    bubble_ = bubble;
    closeOnTouch(bubble, [this] { removeTipsBg(); });
    // Any other touch closes it and goes on to what it meant; the button closes it by itself.
    bubble.own(stage().touchBegan.listen([this, &bubble, button = Handle<>(button)](const Touch& touch) {
        const auto on = [&](const Node& node) { return node.hit(node.toLocal(touch.position)); };
        // If a touch on the button closed the bubble here, the tap that follows would find none
        // open and open it again. The button is held by a handle because it may go before the
        // bubble does.
        if (!on(bubble) && !(button && on(*button))) removeTipsBg();
    }));
}

void TipsControl::removeTipsBg() {
    if (bubble_) bubble_->remove();
}
