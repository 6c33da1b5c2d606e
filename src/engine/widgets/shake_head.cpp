#include "engine/widgets/shake_head.h"

#include <algorithm>

#include "engine/action.h"
#include "engine/node.h"

namespace engine {

void shakeHead(Node& node) {
    constexpr int shaking = 90;
    // The ends of a wide one move as far as those of a small one.
    constexpr float widest = 5, way = 500;
    if (node.running(shaking)) return;
    const float angle = std::min(widest, way / std::max(node.size().width, 1.f));
    node.run(sequence(rotateBy(0.04, angle), rotateBy(0.07, -2 * angle), rotateBy(0.07, 1.6f * angle),
                      rotateBy(0.05, -0.6f * angle)),
             shaking);
}

}  // namespace engine
