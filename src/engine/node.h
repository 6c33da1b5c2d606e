#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/geometry.h"
#include "engine/registration.h"
#include "engine/touch.h"

namespace engine {

class Action;
class Canvas;
class Node;
class Stage;
struct RunningActions;

// Lets a node live until the end of the frame, so that a button can close the window it stands in.
struct Retire {
    void operator()(Node* node) const;
};
using NodePtr = std::unique_ptr<Node, Retire>;

template <class T, class... Arguments>
std::unique_ptr<T, Retire> make(Arguments&&... arguments) {
    return std::unique_ptr<T, Retire>(new T(std::forward<Arguments>(arguments)...));
}

// Everything on the screen is a node in a tree. A parent owns its children; everyone else keeps a Handle.
// A child's position counts from its parent's lower left corner; its anchor, a fraction of its own size, is
// the point that stands there and about which it turns and grows.
class Node {
 public:
    Node();
    virtual ~Node();
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    // --- The tree. Siblings draw by z, then in the order of adding; a child with z below 0 draws behind its
    // parent.

    // Makes a child: `auto& icon = panel.add<Sprite>("img/gem.png");`
    template <class T, class... Arguments>
    T& add(Arguments&&... arguments) {
        auto child = make<T>(std::forward<Arguments>(arguments)...);
        T& made = *child;
        adopt(std::move(child), made.z());
        return made;
    }
    Node& adopt(NodePtr child, int z);
    Node& adopt(NodePtr child) {
        const int z = child->z();
        return adopt(std::move(child), z);
    }
    // Takes the node out of the tree for good.
    void remove() { detach(); }
    void removeChildren();
    // Changes the parent without leaving the stage: actions and registrations go on.
    void moveInto(Node& parent, int z);

    Node* parent() const { return parent_; }
    std::vector<Node*> children() const;
    std::size_t childCount() const { return children_.size(); }
    // The first node below this one, at any depth, with that tag or name.
    Node* find(int tag) const;
    Node* find(std::string_view name) const;
    bool isBelow(const Node& ancestor) const;
    // The stage on which it stands, or null.
    Stage* stage() const { return stage_; }

    // --- Where and how it stands.

    void setPosition(Point position) { position_ = position; }
    Point position() const { return position_; }
    virtual void setSize(Size size) { size_ = size; }
    Size size() const { return size_; }
    void setAnchor(Point anchor) { anchor_ = anchor; }
    Point anchor() const { return anchor_; }
    // A layer stands with its lower left corner on its position, whatever its anchor.
    void setPlacedByCorner(bool byCorner) { placedByCorner_ = byCorner; }
    void setZ(int z);
    int z() const { return z_; }
    void setScale(float scale) { scaleX_ = scaleY_ = scale; }
    void setScale(float x, float y) { scaleX_ = x, scaleY_ = y; }
    float scaleX() const { return scaleX_; }
    float scaleY() const { return scaleY_; }
    // In degrees, clockwise.
    void setRotation(float degrees) { rotation_ = degrees; }
    float rotation() const { return rotation_; }
    void setFlipped(bool x, bool y = false) { flippedX_ = x, flippedY_ = y; }
    bool flippedX() const { return flippedX_; }
    bool flippedY() const { return flippedY_; }
    void setVisible(bool visible) { visible_ = visible; }
    bool visible() const { return visible_; }

    // From 0 to 255. Children take a share of it only where it is passed on.
    void setOpacity(float opacity) { opacity_ = opacity; }
    float opacity() const { return opacity_; }
    void setOpacityPassedOn(bool passedOn) { opacityPassedOn_ = passedOn; }
    // It is drawn larger or smaller, about its own middle, and touched as before.
    void setDrawnScale(float scale) { drawnScale_ = scale; }
    void setTint(Color tint) { tint_ = tint; }
    Color tint() const { return tint_; }
    // In which all its pictures are seen, and those of its children.
    void setLight(Color light) { light_ = light; }
    Color light() const { return light_; }

    void setTag(int tag) { tag_ = tag; }
    int tag() const { return tag_; }
    void setName(std::string name) { name_ = std::move(name); }
    const std::string& name() const { return name_; }

    // Its children are drawn, and can be touched, only inside its own rectangle.
    void setClipping(bool clipping) { clipping_ = clipping; }
    bool clipping() const { return clipping_; }

    Point toScreen(Point local) const { return screenTransform()(local); }
    Point toLocal(Point screen) const { return screenTransform().inverse()(screen); }
    // Its own rectangle in its parent's points, turned and scaled as it is.
    Rect frame() const;
    // Whether it is shown and everything above it is.
    bool shown() const;

    // --- Touch. A node that takes touches gets those that go down on its rectangle, front to back.

    // The handler says on "began" whether it claims the finger; only then do the later phases come.
    void onTouch(std::function<bool(const Touch&)> handler);
    // Without a handler, a node that takes touches keeps them from all that lies below it.
    void setTouchEnabled(bool enabled) { touchEnabled_ = enabled; }
    bool touchEnabled() const { return touchEnabled_; }
    // Whether a claimed touch stops here. It may change while "began" is handled.
    void setSwallowsTouches(bool swallows) { swallowsTouches_ = swallows; }
    bool swallowsTouches() const { return swallowsTouches_; }
    virtual bool touched(const Touch& touch);
    // Whether it hears of touches that something below it has claimed, so that it may take them over.
    virtual bool watchesTouches() const { return false; }
    // Whether a point in its own coordinates hits it.
    virtual bool hit(Point local) const;

    // --- What it does. All of it ends when the node leaves the stage.

    // Runs an action; one with a tag replaces the running one of that tag.
    void run(Action action, int tag = 0);
    void stop(int tag);
    void stopActions();
    bool running(int tag) const;
    // Keeps a registration (a timer, a server message) for as long as the node is on the stage.
    void own(Registration registration);
    void every(double seconds, std::function<void()> callback);
    void once(double seconds, std::function<void()> callback);
    void everyFrame(std::function<void(double seconds)> callback);

    // Draws itself, without its children; `world` leads from its own points to the screen's.
    virtual void draw(Canvas&, const Transform& world, float opacity) const;

 protected:
    // Called when it has come onto the stage, and when it has left it.
    virtual void entered() {}
    virtual void left() {}
    // Called when a point has become larger or smaller on the screen: pictures are kept at the size they are
    // shown.
    virtual void rescaled() {}

 private:
    friend class Afterimage;
    friend class Aim;
    friend class Stage;
    friend struct Retire;
    template <class T>
    friend class Handle;
    friend struct RunningActions;

    void enter(Stage& stage);
    void leave();
    void letGo();
    void rescaleTree();
    void sortChildren() const;
    // Out of the list of its parent's children, and nothing else.
    NodePtr takeOut();
    // Off the stage too: who gets it may add it again.
    NodePtr detach();
    bool hasLeft() const { return !stage_ && !grave_.expired(); }
    Transform localTransform() const;
    Transform screenTransform() const;
    void drawTree(Canvas& canvas, const Transform& above) const;
    const std::shared_ptr<Node*>& life();

    Node* parent_ = nullptr;
    Stage* stage_ = nullptr;
    mutable std::vector<NodePtr> children_;
    mutable bool unsorted_ = false;

    Point position_;
    Size size_;
    Point anchor_{0.5f, 0.5f};
    float scaleX_ = 1, scaleY_ = 1, drawnScale_ = 1, rotation_ = 0, opacity_ = 255;
    int z_ = 0, tag_ = 0;
    Color tint_, light_;
    bool placedByCorner_ = false, flippedX_ = false, flippedY_ = false, visible_ = true,
         opacityPassedOn_ = false;
    bool clipping_ = false, touchEnabled_ = false, swallowsTouches_ = true;
    std::string name_;

    std::function<bool(const Touch&)> touchHandler_;
    std::shared_ptr<RunningActions> actions_;
    std::vector<Registration> registrations_;
    std::shared_ptr<Node*> life_;
    // Where it waits for the end of the frame once nobody owns it any more.
    std::weak_ptr<std::vector<std::unique_ptr<Node>>> grave_;
};

// Keeps hold of a node that someone else owns: empty as soon as that has left the stage.
template <class T = Node>
class Handle {
 public:
    Handle() = default;
    Handle(T& node) : life_(node.life()), node_(&node) {}

    T* get() const {
        T* const node = inMemory();
        return node && !node->hasLeft() ? node : nullptr;
    }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }

 private:
    friend class Aim;

    // What was removed is still there until the end of the frame.
    T* inMemory() const { return life_.expired() ? nullptr : node_; }

    std::weak_ptr<Node*> life_;
    T* node_ = nullptr;
};

}  // namespace engine
