#include "engine/widgets/bar.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/kit.h"
#include "engine/sprite.h"

namespace engine {

namespace {
constexpr float edge = 2;
}

Bar::Bar(const std::string& track, const std::string& filling, Size size)
    : track_(&add<NineSlice>(track, kit().borders(track), size)),
      window_(&add<Node>()),
      filling_(&window_->add<NineSlice>(filling, kit().borders(filling), size)) {
    for (Node* part : {track_, window_, filling_}) part->setAnchor({0, 0});
    window_->setClipping(true);
    window_->setPosition({edge, edge});
    setSize(size);
}

void Bar::setPercent(float percent) {
    percent_ = std::clamp(percent, 0.f, 100.f);
    const Size inside{size().width - 2 * edge, size().height - 2 * edge};
    const float shown = inside.width * percent_ / 100;
    window_->setSize({shown, inside.height});
    // Its left end is seen whole as soon as there is room for it; further on only its right end moves.
    filling_->setSize({std::max(shown, std::min(inside.width, inside.height)), inside.height});
    window_->setVisible(percent_ > 0);
}

void Bar::setSize(Size size) {
    Node::setSize(size);
    track_->setSize(size);
    setPercent(percent_);
}

}  // namespace engine
