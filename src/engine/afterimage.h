#pragma once

#include "engine/action.h"
#include "engine/node.h"

namespace engine {

// What has gone is still seen for a moment on its way out. It only is a picture: nobody finds it, a tap goes
// through it, and nothing that the node did goes on.
class Afterimage : public Node {
 public:
    // Takes the node off the stage, as remove() does. It shrinks about this point of its own, and fades.
    static void leave(Node& node, Point middle);
    // The same for what stands at an edge of the screen: it slides out, so far.
    static void slideOut(Node& node, Point way);

    // How this part of the screen looks now stays in front of `host` until it is removed: what changes below
    // isn't seen before that, and can be touched at once.
    static Node& keep(Node& host, Rect part);
    // What a veil darkens is seen in `sky` as well, as it is, until that is removed.
    static Node& light(Node& sky, Node& covered);

    void draw(Canvas& canvas, const Transform& world, float opacity) const override;

    explicit Afterimage(NodePtr gone) : gone_(std::move(gone)) {}
    explicit Afterimage(Node& covered) : covered_(covered) {}

 private:
    static void follow(Node& node, Point middle, Action way);

    NodePtr gone_;
    Handle<> covered_;
};

// What has come springs open. All of it is seen from the first moment.
void springOpen(Node& node);
// Where it stands on the screen.
Rect onScreen(const Node& node);

}  // namespace engine
