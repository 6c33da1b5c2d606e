/*
 * Keeps nodes and parts of the screen in sight after they have gone, and opens new nodes with a
 * short spring. leave() and slideOut() hand a node to follow(), which detaches it, lets an
 * Afterimage own it and runs an action that ends in removal. keep() instead copies pixels into a
 * Sprite, while light() draws a node a second time through a handle, without owning it.
 */
#include "engine/afterimage.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

#include "engine/engine.h"
#include "engine/image_cache.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/panel.h"

namespace engine {

void Afterimage::leave(Node& node, Point middle) {
    constexpr double seconds = 0.08;
    constexpr float smaller = 0.94f;
    follow(node, middle, together(scaleTo(seconds, smaller), fadeOut(seconds)));
}

void Afterimage::slideOut(Node& node, Point way) {
    constexpr double seconds = 0.18;
    // A mere shift looks the same about any point, so the node's own origin serves as the middle.
    follow(node, {}, moveBy(seconds, way).eased(Ease::in));
}

Node& Afterimage::keep(Node& host, Rect part) {
    constexpr int in_front = 100;
    // Stage heights count upwards, pixel rows downwards. At scale 2 on a stage 100 high, a part
    // with y 10 and height 20 has its top at 200 - 60 = 140 and its bottom at 200 - 20 + 1 = 181.
    const float scale = images().scale(), high = engine::stage().size().height * scale;
    // Whole pixels, so that it stands exactly where it was drawn.
    const PixelBox box{
        static_cast<int>(part.x * scale), static_cast<int>(high - (part.y + part.height) * scale),
        static_cast<int>((part.x + part.width) * scale) + 1, static_cast<int>(high - part.y * scale) + 1};
    const float left = static_cast<float>(box.left) / scale,
                low = (high - static_cast<float>(box.bottom)) / scale;
    const Size size{static_cast<float>(box.width()) / scale, static_cast<float>(box.height()) / scale};
    // Taken before the sprite is added, so that the picture can't contain itself.
    const ImagePtr seen = showNow(box);
    auto& picture = host.add<Sprite>();
    if (seen) picture.setImage(seen);
    picture.setSize(size);
    picture.setZ(in_front);
    // Undoes the host's own scale: if 100 units on the screen are 50 in the host, the sprite is
    // scaled by 0.5. Only the width is measured, so the host has to be scaled evenly.
    const Point here = host.toLocal({left, low}),
                there = host.toLocal({left + size.width, low + size.height});
    picture.setPosition({(here.x + there.x) / 2, (here.y + there.y) / 2});
    picture.setScale((there.x - here.x) / size.width);
    if (auto* const panel = dynamic_cast<Panel*>(&host)) panel->setSpot(picture, {.free = true});
    return picture;
}

Node& Afterimage::light(Node& sky, Node& covered) {
    constexpr int below_the_rest = -1;
    auto& image = sky.add<Afterimage>(covered);
    image.setZ(below_the_rest);
    return image;
}

void Afterimage::follow(Node& node, Point middle, Action way) {
    if (!node.shown()) return node.remove();
    // Parent, place and z are read while the node still hangs in the tree; detach() ends that.
    Node& parent = *node.parent();
    const Point place = node.localTransform()(middle);
    const int z = node.z();
    auto image = make<Afterimage>(node.detach());
    image->gone_->letGo();
    // The image's origin comes to lie on `middle`, so scaling shrinks towards it. A node at (100,
    // 50) with its middle at (120, 70) moves to (-20, -20) within an image at (120, 70), and
    // nothing jumps.
    image->gone_->setPosition(image->gone_->position() - place);
    image->setPosition(place);
    image->run(sequence(std::move(way), removeNode()));
    parent.adopt(std::move(image), z);
}

void Afterimage::draw(Canvas& canvas, const Transform& world, float opacity) const {
    if (opacity < 1) canvas.beginFade(opacity);
    if (gone_) gone_->drawTree(canvas, world);
    // Uses the transform of its own parent instead of `world`, so it appears where it really
    // stands, wherever the image hangs.
    if (covered_) covered_->drawTree(canvas, covered_->parent()->screenTransform());
    if (opacity < 1) canvas.endFade();
}

Rect onScreen(const Node& node) {
    const Point one = node.toScreen({}), other = node.toScreen({node.size().width, node.size().height});
    // The two corners may arrive in either order: (50, 80) and (10, 20) give x 10, y 20, width 40
    // and height 60.
    return {std::min(one.x, other.x), std::min(one.y, other.y), std::abs(other.x - one.x),
            std::abs(other.y - one.y)};
}

void springOpen(Node& node) {
    constexpr float small = 0.92f, large = 1.02f;
    // It may still be fitted to what it has to say.
    node.setDrawnScale(small);
    node.everyFrame([&node, passed = 0.0](double seconds) mutable {
        constexpr double opens = 0.12, settles = 0.06;
        // Tested before the time is added, so the frame that crosses the end still sets the scale
        // to exactly 1.
        if (passed > opens + settles) return;
        passed += seconds;
        const auto part = static_cast<float>(std::min(passed / opens, 1.0)),
                   back = static_cast<float>(std::clamp((passed - opens) / settles, 0.0, 1.0));
        // Grows from 0.92 to 1.02 in 0.12 s, then takes back 0.02 in 0.06 s: 0.97 after 0.06 s,
        // 1.01 after 0.15 s.
        node.setDrawnScale(small + (large - small) * part - (large - 1) * back);
    });
}

}  // namespace engine
