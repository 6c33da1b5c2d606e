/*
 * Plays touches on the stage to check how UIDrag carries objects between boxes. A touch that
 * begins on a filled box and moves far enough lifts the object, which hangs on the UIDrag node
 * while it travels; the end of the touch puts it into the box below, swaps it or sends it back.
 * The fixture offers three boxes and reads them as a short text, such as "x-y". Later tests take
 * boxes or objects away in mid-drag and put boxes into a scrolling list.
 */
#include "app/controls/ui_drag.h"
#include "engine/stage.h"
#include "engine/widgets/scroll.h"
#include "game.h"

namespace {

using engine::Node;
using engine::Point;
using Phase = engine::Touch::Phase;

class DragTest : public GameTest {
 protected:
    DragTest() {
        float x = 100;
        // The loop runs over the addresses of the three pointers, so that it can set the members
        // themselves. The boxes end up at x 100, 300 and 500, where at_a_, at_b_ and at_c_ point.
        for (Node** box : {&a_, &b_, &c_}) {
            *box = &scene_.add<Node>();
            (*box)->setSize({80, 80});
            (*box)->setPosition({x, 300});
            drag_.addDragItem(**box);
            x += 200;
        }
    }
    engine::NodePtr object(const char* name) {
        auto made = engine::make<Node>();
        made->setName(name);
        made->setSize({40, 40});
        return made;
    }
    // The first 20 units make it a drag and not a tap. The finger stays down, so a test can look
    // at or change things before the touch ends.
    void move(Point from, Point to) {
        engine::stage().touch(0, Phase::began, from);
        engine::stage().touch(0, Phase::moved, from + Point{0, 20});
        engine::stage().touch(0, Phase::moved, to);
    }
    void dragTo(Point from, Point to) {
        move(from, to);
        engine::stage().touch(0, Phase::ended, to);
        // A frame of no length lets the stage finish what the drop has left to do, without any
        // time passing.
        engine_.frame(0);
    }
    // What lies in the three boxes.
    std::string lying() {
        // One sign for each box, from a to c. A box that is empty and one that UIDrag no longer
        // knows both read as "-".
        std::string names;
        for (Node* box : {a_, b_, c_}) {
            const auto* place = drag_.find(*box);
            names += place && place->dragObj() ? place->dragObj()->name() : "-";
        }
        return names;
    }

    // These are set up after the base class, whose engine provides the stage, and before the
    // constructor's body, which needs both. Keep scene_ above drag_, which is made from it.
    Node& scene_ = engine::stage().scene();
    UIDrag& drag_ = scene_.add<UIDrag>();
    Node *a_, *b_, *c_;
    const Point at_a_{100, 300}, at_b_{300, 300}, at_c_{500, 300}, nowhere_{700, 100};
};

TEST_F(DragTest, MovesSwapsOrReturns) {
    drag_.find(*a_)->setDragObj(object("x"));
    drag_.find(*b_)->setDragObj(object("y"));
    dragTo(at_a_, at_b_);
    EXPECT_EQ(lying(), "yx-");
    dragTo(at_b_, at_c_);
    EXPECT_EQ(lying(), "y-x");
    dragTo(at_c_, nowhere_);
    EXPECT_EQ(lying(), "y-x");
    engine::stage().touch(0, Phase::began, at_c_);
    engine::stage().touch(0, Phase::ended, at_c_);
    EXPECT_EQ(lying(), "y-x") << "a tap";
    // The listener refuses box b as a target, so the object returns to c although b is empty.
    drag_.onDragDownBefore = [&](const UIDragItem&, const UIDragItem& to) { return to.dragBox() != b_; };
    dragTo(at_c_, at_b_);
    EXPECT_EQ(lying(), "y-x");
    // An object left hanging here after its drop would still be drawn over the boxes.
    EXPECT_EQ(drag_.childCount(), 0u);
}

// So that Escape closes the window, and the wheel turns its lists.
TEST_F(DragTest, OnlyWhatCanBePickedUpLiesOverTheScreen) {
    drag_.find(*a_)->setDragObj(object("x"));
    EXPECT_EQ(engine::stage().touchable(at_a_), &drag_);
    EXPECT_NE(engine::stage().touchable(at_b_), &drag_);
    EXPECT_NE(engine::stage().touchable(nowhere_), &drag_);
}

TEST_F(DragTest, APlaceMayReachFartherThanItsBox) {
    auto& area = scene_.add<Node>();
    area.setSize({100, 100});
    area.setPosition(nowhere_);
    // The area widens only where b accepts a drop. The object then lies in b's box, not where the
    // finger let go.
    drag_.find(*b_)->setReach(area);
    drag_.find(*a_)->setDragObj(object("x"));
    dragTo(at_a_, nowhere_);
    EXPECT_EQ(lying(), "-x-");
    dragTo(nowhere_, at_c_);
    EXPECT_EQ(lying(), "-x-") << "it is picked up where it lies";
}

TEST_F(DragTest, APlaceShowsACopyWhileItsObjectTravels) {
    // The function fills the box again whenever its object is lifted, so the box doesn't look
    // empty. The second x is the one that travels.
    drag_.find(*a_)->setDragObjFun([this] { return object("x"); });
    move(at_a_, at_b_);
    EXPECT_EQ(lying(), "x--");
    EXPECT_EQ(drag_.childCount(), 1u);
    engine::stage().touch(0, Phase::ended, at_b_);
    EXPECT_EQ(lying(), "-x-");
    // Whoever makes the copies has travelled with it.
    move(at_b_, nowhere_);
    EXPECT_EQ(lying(), "-x-");
    engine::stage().touch(0, Phase::cancelled, nowhere_);
    EXPECT_EQ(lying(), "-x-");
    EXPECT_EQ(drag_.childCount(), 0u);
}

TEST_F(DragTest, PlacesMayGoWhileSomethingIsDragged) {
    drag_.find(*a_)->setDragObj(object("x"));
    engine::stage().touch(0, Phase::began, at_a_);
    // The object disappears between the press and the first move, so UIDrag must look again before
    // it lifts anything.
    drag_.find(*a_)->dragObj()->remove();
    engine::stage().touch(0, Phase::moved, at_b_);
    engine::stage().touch(0, Phase::ended, at_b_);
    EXPECT_EQ(lying(), "---") << "it went before it was lifted";

    drag_.find(*a_)->setDragObj(object("x"));
    move(at_a_, at_b_);
    // The target goes while the object hangs over it. The drop finds no box there, and the object
    // returns to a.
    b_->remove();
    engine::stage().touch(0, Phase::ended, at_b_);
    engine_.frame(0);
    EXPECT_EQ(drag_.find(*a_)->dragObj()->name(), "x") << "its target has gone";

    move(at_a_, at_c_);
    a_->remove();
    engine::stage().touch(0, Phase::ended, nowhere_);
    engine_.frame(0);
    EXPECT_EQ(drag_.childCount(), 0u) << "it has no home any more";

    drag_.find(*c_)->setDragObj(object("z"));
    move(at_c_, nowhere_);
    // Everything is dropped from the list in mid-drag, so the end of the touch that follows must
    // find nothing to act on. Box c has to be added again afterwards.
    drag_.removeDragAll();
    engine::stage().touch(0, Phase::ended, nowhere_);

    // A screen that builds itself anew after a drop.
    drag_.addDragItem(*c_).setDragObj(object("z"));
    Node& d = scene_.add<Node>();
    d.setSize({80, 80});
    d.setPosition(at_a_);
    drag_.addDragItem(d);
    // This listener removes all places while the drop is still being handled, so UIDrag can't use
    // either place after the call. The object that has just landed in d goes as well.
    drag_.onDragDownAfter = [this] { drag_.removeDragAll(); };
    dragTo(at_c_, at_a_);
    EXPECT_EQ(d.childCount(), 0u);
}

TEST_F(DragTest, AListScrollsAlongItsWayAndHidesWhatIsScrolledAway) {
    auto& list = scene_.add<engine::List>(engine::ScrollArea::Direction::horizontal, 0.f);
    // The list is added after drag_ but has to lie below it, so that drag_ sees the touch first
    // and can decide between lifting and scrolling.
    list.setZ(-1);
    list.setSize({200, 80});
    list.setPosition({200, 500});
    // Six cells of 80 need 480, and the list shows only 200 of them, from x 100 to 300, so there
    // is something to scroll.
    for (int i = 0; i < 6; ++i) {
        auto cell = engine::make<Node>();
        cell->setSize({80, 80});
        drag_.addDragItem(list.addItem(std::move(cell))).setDragObj(object("x"));
    }
    list.arrange();
    const auto drag = [&](Point from, Point by) {
        engine::stage().touch(0, Phase::began, from);
        // Quarters are exact in a float, so the last step reaches exactly 1 and the finger ends
        // where it should.
        for (float part = 0.25f; part <= 1; part += 0.25f) {
            engine::stage().touch(0, Phase::moved, from + by * part);
        }
        engine::stage().touch(0, Phase::ended, from + by);
    };
    // A move along the list's direction scrolls it and lifts nothing.
    drag({170, 500}, {-100, 0});
    EXPECT_GT(list.scrolled().x, 50);
    EXPECT_EQ(lying(), "---");
    const float before = list.scrolled().x;
    // This way leads 70 to the left but 200 across the list, so it lifts the object, and the list
    // must not scroll with it.
    drag({170, 500}, at_a_ - Point{170, 500});
    EXPECT_EQ(lying(), "x--");
    EXPECT_EQ(list.scrolled().x, before);
    // Right of the list lie cells that nobody sees.
    drag({340, 500}, at_b_ - Point{340, 500});
    EXPECT_EQ(lying(), "x--");
    // At its beginning, a finger to the right can only want the object.
    list.scrollTo({0, 0});
    // From 170, 500 the finger goes by 530, -50 and ends at 700, 450, where c now lies. The way is
    // nearly level, which would otherwise mean scrolling.
    c_->setPosition({700, 450});
    drag({170, 500}, {530, -50});
    EXPECT_EQ(lying(), "x-x");
}

}  // namespace
