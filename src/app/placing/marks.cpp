/*
 * Builds the marks shown for a thing while it is placed, and hands each back so that the caller
 * can remove it. Arrows and the waiting sign are children of the thing and move along with it. The
 * outline and the home mark are added to its parent instead, from its position at the time of the
 * call, so they stay behind when it moves.
 */
#include "app/placing/marks.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "app/app.h"
#include "app/map/heights.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/sprite.h"
#include "engine/widgets/tap.h"

using namespace engine;

namespace {
constexpr int mark_z = 200;
constexpr float robot_above = 30;

// Its ground alone takes taps, and the pin on it.
class Home : public Node {
 public:
    explicit Home(const Node& thing) {
        setAnchor(thing.anchor());
        setSize(thing.size());
        setPosition(thing.position());
        auto& pin = add<Sprite>("room/put_back.png");
        pin.setAnchor({0.5f, 0});
        pin.setPosition({size().width / 2, size().height / 2});
        pin_ = &pin;
        app().record<WayBack>().pin = pin;
    }

    // The ground is a diamond inside the node's box: at 128 by 64 the point (32, 16) gives 0.25 +
    // 0.25 and just counts, while the corner (0, 0) gives 1 and doesn't. The pin rises above the
    // middle, so its frame is tested as well.
    bool hit(Point local) const override {
        const float w = size().width, h = size().height;
        return std::abs(local.x / w - 0.5f) + std::abs(local.y / h - 0.5f) <= 0.5f ||
               pin_->frame().contains(local);
    }

    void draw(Canvas& canvas, const Transform& world, float) const override {
        constexpr Color pale{255, 255, 255, 110};
        const float w = size().width, h = size().height;
        canvas.quad(world, {Point{0, h / 2}, Point{w / 2, h}, Point{w, h / 2}, Point{w / 2, 0}}, pale);
    }

 private:
    const Node* pin_;
};
}  // namespace

Node& addArrows(Node& thing, bool free, float over, std::optional<Tile> way_out) {
    // Without a way out this is (0, 0), and no side leads out.
    const Tile to = way_out.value_or(Tile{});
    auto& arrows = thing.add<Node>();
    arrows.setAnchor({0, 0});
    arrows.setZ(mark_z);
    const float w = thing.size().width, h = thing.size().height;
    // Beside something small they are small too.
    const float scale = std::clamp(w / 128, 0.5f, 1.f);
    // The gap shrinks less than the arrows: a width of 64 halves them, but leaves 0.7 of the gap,
    // 11.2 by 9.8.
    const Point out{16 * (0.4f + 0.6f * scale), 14 * (0.4f + 0.6f * scale)};
    const struct {
        bool up, flipped, leads_out;
        Point place, way;
    } sides[] = {{false, false, to.x < 0, {w / 4 - out.x, h / 4 - out.y}, {-6, -3}},
                 {false, true, to.y < 0, {3 * w / 4 + out.x, h / 4 - out.y}, {6, -3}},
                 {true, false, to.y > 0, {w / 4 - out.x, 3 * h / 4 + over}, {-6, 3}},
                 {true, true, to.x > 0, {3 * w / 4 + out.x, 3 * h / 4 + over}, {6, 3}}};
    for (const auto& [up, flipped, leads_out, place, way] : sides) {
        // Pictures 1 and 2 are for sides that are open, 3 and 4 for the others; the even ones go
        // on the upper sides. A way out of (2, -1) opens two sides.
        const int number = (free || leads_out ? 1 : 3) + (up ? 1 : 0);
        auto& arrow = arrows.add<Sprite>("img/setarrow_" + std::to_string(number) + ".png");
        arrow.setFlipped(flipped);
        arrow.setScale(scale);
        arrow.setPosition(place);
        arrow.run(repeatForever(
            sequence(moveBy(0.4, way).eased(Ease::sineInOut), moveBy(0.4, way * -1).eased(Ease::sineInOut))));
    }
    return arrows;
}

Node& addOutline(const Node& thing, float walls) {
    constexpr Color ink{67, 64, 94, 255}, gold{255, 210, 87, 255};
    const float w = thing.size().width, h = thing.size().height, out = 3;
    const Point left{-2 * out, h / 2}, right{w + 2 * out, h / 2}, up{0, walls};
    std::vector<Point> corners{left, {w / 2, -out}, right};
    // Ending on `left` again closes the line: six strokes instead of two.
    if (walls > 0) corners.insert(corners.end(), {right + up, Point{w / 2, h + out} + up, left + up, left});
    // Whatever stands before it would hide the half of it.
    auto& outline = thing.parent()->add<Node>();
    outline.setAnchor({0, 0});
    outline.setPosition(thing.position() - Point{thing.anchor().x * w, thing.anchor().y * h});
    outline.setZ(over_map::in_hand);
    // The wider dark line comes first, so that it shows as a rim around the golden one.
    for (const auto& [width, colour] : {std::pair{6.5f, ink}, std::pair{3.6f, gold}}) {
        for (std::size_t i = 1; i < corners.size(); ++i)
            outline.add<Line>(corners[i - 1], corners[i], width, colour);
    }
    return outline;
}

// The thing has to stand at its home during the call, since its position is copied once;
// `Placing::showHome` moves it there and back for this.
Node& addHome(const Node& thing, std::function<void()> tapped) {
    auto& home = thing.parent()->add<Home>(thing);
    home.setName("put_back");
    home.setZ(over_map::sign);
    // The map can be dragged from here too.
    home.setSwallowsTouches(false);
    onTap(home, std::move(tapped));
    return home;
}

Node& addWaiting(Node& thing) {
    auto& robot = addLoop(thing, "effect/net_loading", 1.0 / 11);
    robot.setPosition({thing.size().width / 2, thing.size().height / 2 + robot_above});
    robot.setZ(mark_z);
    return robot;
}
