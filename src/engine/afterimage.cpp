#include "engine/afterimage.h"

#include <utility>

namespace engine {

void Afterimage::leave(Node& node, Point middle) {
    constexpr double seconds = 0.12;
    constexpr float smaller = 0.94f;
    follow(node, middle, together(scaleTo(seconds, smaller), fadeOut(seconds)));
}

void Afterimage::slideOut(Node& node, Point way) {
    constexpr double seconds = 0.18;
    follow(node, {}, moveBy(seconds, way).eased(Ease::in));
}

void Afterimage::follow(Node& node, Point middle, Action way) {
    Node* const parent = node.parent();
    if (!parent || !node.shown()) return node.remove();
    const Point place = node.localTransform()(middle);
    const int z = node.z();
    auto image = make<Afterimage>(node.detach());
    image->gone_->letGo();
    image->gone_->setPosition(image->gone_->position() - place);
    image->setPosition(place);
    image->run(sequence(std::move(way), removeNode()));
    parent->adopt(std::move(image), z);
}

void Afterimage::draw(Canvas& canvas, const Transform& world, float opacity) const {
    gone_->drawTree(canvas, world, opacity);
}

}  // namespace engine
