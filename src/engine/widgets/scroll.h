#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/panel.h"

namespace engine {

class NineSlice;

// A window on content that is larger than itself, moved by dragging or with the wheel. What stands in it can
// be tapped; once a finger has moved farther than a tap, it drags.
class ScrollArea : public Node {
 public:
    enum class Direction { vertical, horizontal, both };

    explicit ScrollArea(Direction direction = Direction::vertical);

    // Holds what is scrolled; it is as large as its children need, or as it is made.
    Panel& content() { return *content_; }
    // After the content has changed its size. It stays where it is as far as that still shows something.
    void arrange();

    // How far it is scrolled: from (0, 0) at the upper left to reach() at the lower right.
    Point scrolled() const { return scrolled_; }
    Point reach() const;
    void scrollTo(Point scrolled, double seconds = 0);
    // Just so far that the node can be seen.
    void reveal(const Node& node, double seconds = 0);
    void onScroll(std::function<void()> moved) { moved_ = std::move(moved); }
    // Whether the player sees it move.
    bool scrolls() const;
    // So much stays free in front of the content while it rests at its beginning: beside a notch, for one.
    void setInset(float left);
    // How far it can be pulled past its ends, as a share of its own size: let go, it springs back.
    void setPull(float share) { pull_ = share; }

    void setSize(Size size) override;
    bool touched(const Touch& touch) override;
    bool watchesTouches() const override { return true; }

 protected:
    void entered() override;
    // Where a fling comes to rest, given where it would end by itself.
    virtual Point rest(Point end) const { return end; }
    void moveTo(Point scrolled);
    // A finger only stops it, and means nothing that stands in it.
    bool glides() const { return glass_->visible(); }

 private:
    Point inReach(Point scrolled) const;
    void glide(double seconds);
    void updateThumb();

    Direction direction_;
    Panel* content_;
    // Over the content while it glides.
    Node* glass_;
    NineSlice* thumb_ = nullptr;
    Point scrolled_, speed_, target_;
    double glideLeft_ = 0, thumbLeft_ = 0;
    float pull_ = 0, inset_ = 0;
    bool dragging_ = false;
    std::function<void()> moved_;
};

// Rows below each other, or columns beside each other.
class List : public ScrollArea {
 public:
    explicit List(Direction direction = Direction::vertical, float gap = 8);

    // Adds at the end; call arrange() when all are there.
    Node& addItem(NodePtr item) { return content().adopt(std::move(item)); }
    std::vector<Node*> items() { return content().children(); }
    void clear();
};

// One row of cards that the player drags and taps, such as the rooms of the build menu. New cards rise into
// their places one after the other, and a pressed one shrinks a little.
class UIPageView : public ScrollArea {
 public:
    UIPageView();

    // After cards were added or taken away, arrange() puts the row together.
    Node& addItem(NodePtr card) { return content().adopt(std::move(card)); }
    void removeAllItems() { content().removeChildren(); }
    // A tap on a card, unless something on the card took it: the card and its place, from 0.
    void onCard(std::function<void(Node& card, int place)> tapped) { tapped_ = std::move(tapped); }
    // A card that the finger pulls up out of the row: its place, and the finger that goes on.
    void onPullUp(std::function<void(int place, const Touch& touch)> pulled) { pulled_ = std::move(pulled); }

    bool touched(const Touch& touch) override;

 private:
    Node* cardAt(Point screen);
    int placeOf(const Node& card);
    bool pullsUp(const Touch& touch) const;

    Handle<> pressed_;
    std::function<void(Node&, int)> tapped_;
    std::function<void(int, const Touch&)> pulled_;
};

// Pages side by side, of which one is seen. A drag ends on the next or comes back.
class PageView : public ScrollArea {
 public:
    PageView();

    // Every page becomes as large as the view.
    Node& addPage(NodePtr page);
    int pageCount() { return static_cast<int>(content().childCount()); }
    int page() const;
    void showPage(int page, double seconds = 0.25);
    void onPage(std::function<void(int page)> turned) { turned_ = std::move(turned); }

    void setSize(Size size) override;

 protected:
    Point rest(Point end) const override;

 private:
    std::function<void(int)> turned_;
    int told_ = 0;
};

}  // namespace engine
