#include "engine/afterimage.h"

#include "engine/action.h"

namespace engine {

void Afterimage::leave(Node& node, Point middle) {
    constexpr double seconds = 0.12;
    constexpr float smaller = 0.94f;
    Node* const parent = node.parent();
    if (!parent || !node.shown()) return node.remove();
    const Point place = node.localTransform()(middle);
    const int z = node.z();
    auto image = make<Afterimage>(node.detach());
    image->gone_->letGo();
    image->gone_->setPosition(image->gone_->position() - place);
    image->setPosition(place);
    image->run(sequence(together(scaleTo(seconds, smaller), fadeOut(seconds)), removeNode()));
    parent->adopt(std::move(image), z);
}

void Afterimage::draw(Canvas& canvas, const Transform& world, float opacity) const {
    gone_->drawTree(canvas, world, opacity);
}

}  // namespace engine
