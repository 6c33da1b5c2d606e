#pragma once

#include "engine/node.h"

namespace engine {

// What has gone is still seen for a moment while it shrinks and fades. It only is a picture: nobody finds it,
// a tap goes through it, and nothing that the node did goes on.
class Afterimage : public Node {
 public:
    // Takes the node off the stage, as remove() does. It shrinks about this point of its own.
    static void leave(Node& node, Point middle);

    void draw(Canvas& canvas, const Transform& world, float opacity) const override;

    explicit Afterimage(NodePtr gone) : gone_(std::move(gone)) {}

 private:
    NodePtr gone_;
};

}  // namespace engine
