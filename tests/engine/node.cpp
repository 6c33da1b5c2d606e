/*
 * Tests the tree of nodes on the stage: where nodes stand, how light passes down, who hears a
 * touch, and how actions and timers run. Time passes as a test runs frames, 0.1 seconds each by
 * default, and touches go straight to the stage. Named nodes add their name to heard_ when a touch
 * on them ends, so a string shows who was reached and in what order. Many tests run six frames
 * first, since a node that has just appeared may not take taps yet, and a tap soon after another
 * may be ignored.
 */
#include "engine/node.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <string>
#include <utility>

#include "engine/action.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/ground.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/shake_head.h"
#include "engine/widgets/veil.h"

using namespace engine;

namespace {

class NodeTest : public testing::Test {
 protected:
    void frames(int count, double seconds = 0.1) {
        for (int i = 0; i < count; ++i) engine_.frame(seconds);
    }
    // Tells which of the named nodes a tap reaches.
    std::string tapped(Point at) {
        // No frame runs between down and up, so a tap takes no time by the engine's clock.
        heard_.clear();
        stage().touch(0, Touch::Phase::began, at);
        stage().touch(0, Touch::Phase::ended, at);
        return heard_;
    }
    // Puts the lower left corner at place, in the parent's coordinates. A test that calls onTouch
    // on the result replaces the handler set here, and the name is then no longer written.
    Node& touchable(Node& parent, const std::string& name, Rect place, int z = 0) {
        Node& node = parent.add<Node>();
        node.setAnchor({0, 0});
        node.setPosition({place.x, place.y});
        node.setSize({place.width, place.height});
        node.setZ(z);
        node.setName(name);
        // The name is copied, as the handler outlives the argument. Returning true claims the
        // touch; a node that refuses its beginning doesn't hear its end.
        node.onTouch([this, name](const Touch& touch) {
            if (touch.ended()) heard_ += name;
            return true;
        });
        return node;
    }

    Engine engine_{{}};
    std::string heard_;
};

TEST_F(NodeTest, StandsByItsAnchorTurnedAndMirrored) {
    Node& parent = stage().scene().add<Node>();
    parent.setAnchor({0, 0});
    parent.setPosition({100, 100});
    Node& node = parent.add<Node>();
    node.setSize({20, 10});
    node.setPosition({50, 50});
    // A node stands by its middle unless told otherwise: 100 + 50 - 20 / 2 = 140 and 100 + 50 - 10
    // / 2 = 145.
    EXPECT_EQ(node.toScreen({0, 0}), (Point{140, 145}));
    node.setFlipped(true);
    // Mirrored about the anchor, the left edge goes to the right, to 150 + 10, while the frame
    // stays as it is.
    EXPECT_EQ(node.toScreen({0, 0}), (Point{160, 145}));
    EXPECT_EQ(node.frame(), (Rect{40, 45, 20, 10}));
    node.setFlipped(false);
    node.setRotation(90);  // clockwise: the lower left corner comes to the upper left
    // The corner lay at -10,-5 from the anchor; a quarter turn clockwise makes that -5,10.
    EXPECT_NEAR(node.toScreen({0, 0}).x, 145, 0.001);
    EXPECT_NEAR(node.toScreen({0, 0}).y, 160, 0.001);
    node.setRotation(0);
    // From here the position is that of the corner, so half the size is no longer taken off.
    node.setPlacedByCorner(true);
    EXPECT_EQ(node.toScreen({0, 0}), (Point{150, 150}));
    EXPECT_EQ(node.toLocal({150, 150}), (Point{0, 0}));
}

TEST_F(NodeTest, LightFallsOnAllThatIsWithinIt) {
    Pixels white(2, 2);
    std::ranges::fill(white.data, premultiplied({}));
    const auto picture = std::make_shared<Image>(std::move(white));
    const auto addPicture = [&](Node& parent, float x) {
        auto& sprite = parent.add<Sprite>(picture);
        sprite.setAnchor({0, 0});
        sprite.setPosition({x, 0});
    };
    const auto addLit = [](Node& parent, Color light) -> Node& {
        auto& node = parent.add<Node>();
        node.setAnchor({0, 0});
        node.setLight(light);
        return node;
    };
    // Lights multiply on the way down: in the inner node red becomes 255 * 102 / 255 = 102, while
    // green and blue keep the hall's 204 and 102. The last picture stands beside the hall and
    // stays white.
    Node& hall = addLit(stage().scene(), {255, 204, 102});
    addPicture(hall, 0);
    addPicture(addLit(hall, {102, 255, 255}), 2);
    addPicture(stage().scene(), 4);
    Canvas canvas;
    canvas.begin(6, 2);
    engine_.draw(canvas);
    EXPECT_EQ(canvas.at(1, 1), (Color{255, 204, 102}));
    EXPECT_EQ(canvas.at(3, 1), (Color{102, 204, 102}));
    EXPECT_EQ(canvas.at(5, 1), Color{});
}

TEST_F(NodeTest, TouchesGoFrontToBackUntilOneSwallowsThem) {
    Node& scene = stage().scene();
    Node& low = touchable(scene, "low", {0, 0, 100, 100});
    Node& high = touchable(scene, "high", {50, 0, 100, 100}, 1);
    // Has the same z as low but was added later, so it is in front of low and behind high.
    Node& late = touchable(scene, "late", {50, 0, 20, 100});
    EXPECT_EQ(tapped({10, 10}), "low");
    EXPECT_EQ(tapped({60, 10}), "high");
    high.setSwallowsTouches(false);
    // high lets the touch through, but late swallows it, so low is reached only after late is
    // hidden.
    EXPECT_EQ(tapped({60, 10}), "highlate");
    late.setVisible(false);
    EXPECT_EQ(tapped({60, 10}), "highlow");
    // Touch off on a layer leaves its children touchable.
    touchable(high, "child", {0, 0, 10, 10}).setSwallowsTouches(true);
    high.setTouchEnabled(false);
    EXPECT_EQ(tapped({55, 5}), "child");
    // What is clipped away can't be touched.
    high.setSize({2, 2});
    high.setClipping(true);
    EXPECT_EQ(tapped({55, 5}), "low");
    static_cast<void>(low);
}

TEST_F(NodeTest, OnAMapOnlyTheThingInFrontIsTouchedAndTheMapWithIt) {
    // On a Ground the touch goes to the thing in front and skips those behind it, even when the
    // one in front lets touches through; the Ground itself then hears it too.
    Node& map = stage().scene().add<Ground>();
    map.setSize({960, 640});
    map.setPlacedByCorner(true);
    map.onTouch([this](const Touch& touch) {
        if (touch.ended()) heard_ += "map";
        return true;
    });
    Node& room = touchable(map, "room", {0, 0, 100, 100});
    Node& person = touchable(room.add<Node>(), "person", {0, 0, 20, 20});
    Node& fire = touchable(map, "fire", {50, 0, 100, 100}, 1);
    // fire still swallows touches here, so the map isn't told.
    EXPECT_EQ(tapped({60, 10}), "fire");
    for (Node* const thing : {&room, &person, &fire}) thing->setSwallowsTouches(false);
    EXPECT_EQ(tapped({60, 10}), "firemap");
    // person is in front of room although the node between them has no size.
    EXPECT_EQ(tapped({10, 10}), "personmap");
    EXPECT_EQ(tapped({30, 30}), "roommap");
}

TEST_F(NodeTest, ANodeMaySwitchSwallowingOrRefuseWhileItHearsOfTheTouch) {
    Node& scene = stage().scene();
    touchable(scene, "below", {0, 0, 100, 100});
    Node& above = scene.add<Node>();
    above.setAnchor({0, 0});
    above.setSize({100, 100});
    bool claims = true;
    above.onTouch([&](const Touch& touch) {
        // Switched while the touch is under way, this already counts for the same touch: what is
        // below hears it too.
        if (touch.began()) above.setSwallowsTouches(false);
        if (touch.ended()) heard_ += "above";
        return claims;
    });
    EXPECT_EQ(tapped({10, 10}), "abovebelow");
    // Refused at its start, the touch doesn't come back to above when it ends.
    claims = false;
    EXPECT_EQ(tapped({10, 10}), "below");
    above.setTouchEnabled(false);
    Node& veil = scene.add<Node>();
    veil.setSize({960, 640});
    veil.setPlacedByCorner(true);
    // Even without a handler, a node with touch switched on keeps touches from what is behind it.
    veil.setTouchEnabled(true);
    EXPECT_EQ(tapped({10, 10}), "");
}

TEST_F(NodeTest, AFingerThatRestsWhileAnotherMovesTapsNothing) {
    using enum Touch::Phase;
    int taps = 0;
    touchable(stage().scene(), "", {0, 0, 100, 100}).onTouch([&](const Touch& touch) {
        // A touch can end without being a tap, so both are asked for.
        taps += touch.ended() && touch.tap;
        return true;
    });
    const auto tapsWhileAnotherMoves = [&](float way) {
        taps = 0;
        stage().touch(1, began, {10, 10});
        stage().touch(2, began, {300, 300});
        // Finger 1 doesn't move itself. A way of 100 by the other finger spoils its tap, while 15
        // is still taken for a slip.
        stage().touch(2, moved, {300 + way, 300});
        // Both are lifted at 10,10, but finger 2 went down outside the node and so adds no tap
        // there.
        for (const int finger : {2, 1}) stage().touch(finger, ended, {10, 10});
        return taps;
    };
    EXPECT_EQ(tapsWhileAnotherMoves(100), 0);
    EXPECT_EQ(tapsWhileAnotherMoves(15), 1) << "the other thumb has only slipped";
}

TEST_F(NodeTest, AThumbThatLandsBesideAFingerDoesNotTapOnceMore) {
    using enum Touch::Phase;
    touchable(stage().scene(), "tapped", {0, 0, 100, 100});
    // Both fingers are down before either is lifted, and the node hears just one of them.
    for (const auto phase : {began, ended})
        for (const int finger : {1, 2}) stage().touch(finger, phase, {10.f * static_cast<float>(finger), 10});
    EXPECT_EQ(heard_, "tapped");
}

// The other one has taken away what it rests on, or opened a window over it.
TEST_F(NodeTest, OfTwoThumbsTheSecondTapsNothingThatHasGone) {
    using enum Touch::Phase;
    Node& scene = stage().scene();
    Node& window = touchable(scene, "window", {0, 0, 960, 640});
    touchable(window, "button", {0, 0, 100, 100});
    Node& other = touchable(window, "", {300, 0, 100, 100});
    const auto heardOnce = [&](const std::function<void()>& pressed) {
        heard_.clear();
        other.onTouch([pressed](const Touch& touch) {
            if (touch.ended()) pressed();
            return true;
        });
        // Both thumbs are down when the first is lifted and pressed runs, so the second ends over
        // a window that may have changed under it.
        for (const auto phase : {began, ended}) {
            stage().touch(1, phase, {350, 50});
            stage().touch(2, phase, {50, 50});
        }
        return heard_;
    };
    // With nothing changed the second thumb counts, so the silence in the next two cases comes
    // from the change.
    EXPECT_EQ(heardOnce([] {}), "button");
    Node* popup = nullptr;
    EXPECT_EQ(heardOnce([&] { popup = &touchable(window, "popup", {0, 0, 200, 200}); }), "");
    popup->remove();
    EXPECT_EQ(heardOnce([&] { window.setVisible(false); }), "");
}

TEST_F(NodeTest, TheSecondOfTwoQuickTapsReachesOnlyWhatStandsOnTheMap) {
    for (const bool on_map : {false, true}) {
        Node& place = on_map ? stage().scene().add<Ground>() : stage().scene().add<Node>();
        place.setAnchor({0, 0});
        touchable(place, "behind", {0, 0, 100, 100});
        Node& first = touchable(place, "", {0, 0, 100, 100});
        first.setSwallowsTouches(!on_map);
        frames(6);
        first.onTouch([&](const Touch& touch) {
            if (touch.ended()) first.remove();
            return true;
        });
        tapped({50, 50});
        // Tapped at once and after 0.4 seconds: on a plain node the tap is ignored, on a map it
        // goes to what stands there.
        for (const int pause : {0, 4}) {
            frames(pause);
            EXPECT_EQ(tapped({50, 50}), on_map ? "behind" : "");
        }
        // 0.6 seconds after the first tap the wait is over. The ignored tap at 0.4 has not begun
        // it anew.
        frames(2);
        EXPECT_EQ(tapped({50, 50}), "behind");
        place.remove();
        frames(6);
    }
}

TEST_F(NodeTest, AFingerMeansNothingThatHasJustAppearedOrGoneByItself) {
    Node& scene = stage().scene();
    touchable(scene, "behind", {0, 0, 300, 300});
    Node& button = touchable(scene, "button", {0, 0, 100, 100});
    // Gives what is heard 0.1 seconds after a change and, past the slash, 0.6 seconds later.
    // Nothing before the slash means that the early tap was ignored.
    const auto tappedSoon = [this] {
        frames(1);
        const std::string soon = tapped({50, 50});
        frames(6);
        return soon + "/" + tapped({50, 50});
    };
    frames(6);
    EXPECT_EQ(tappedSoon(), "button/button") << "it was there";
    // Each row starts with the scene as the row before left it, so their order counts: what one
    // hides, the next shows.
    const struct {
        const char* what;
        std::function<void()> change;
        const char* heard;
    } changes[] = {
        {"hidden", [&] { button.setVisible(false); }, "/behind"},
        {"shown", [&] { button.setVisible(true); }, "/button"},
        {"hidden and shown at once", [&] { button.setVisible(false), button.setVisible(true); },
         "button/button"},
        {"moved away",
         [&] {
             // Unlike when the button is hidden, behind is heard at once here.
             button.setPosition({300, 0});
         },
         "behind/behind"},
        {"moved there",
         [&] {
             // Coming to a place counts as appearing there.
             button.setPosition({0, 0});
         },
         "/button"},
        {"moved a little",
         [&] {
             // The button still covers 50,50, and a move by 5 is too little to make it new.
             button.setPosition({5, 5});
         },
         "button/button"},
        {"covered",
         [&] {
             // The button is still there, but the cover in front of it is new, so neither hears
             // the early tap.
             touchable(scene, "cover", {0, 0, 200, 200}).setName("cover");
         },
         "/cover"},
        {"uncovered", [&] { scene.find("cover")->remove(); }, "/button"},
    };
    for (const auto& [what, change, heard] : changes) {
        frames(6);
        // No frame runs within a change, so a button hidden and shown again in one go has never
        // been away.
        change();
        EXPECT_EQ(tappedSoon(), heard) << what;
    }
}

// Whoever taps on at the same place hasn't read what stands there now, nor has who didn't ask for it; whoever
// has gone to it has.
TEST_F(NodeTest, ANewButtonSellsNothingBeforeItIsRead) {
    int bought = 0, knocks = 0;
    // Counts taps that a spending button feels but that come too early to buy.
    const Registration listens = knocked().listen([&] { ++knocks; });
    constexpr Point there{50, 50};
    touchable(stage().scene(), "behind", {0, 0, 400, 300});
    frames(6);
    const struct {
        const char* what;
        Point last;
        // In frames: from the last tap until the button comes, from there to a tap that must not
        // buy, and on to one that must. One more frame is added to the second.
        int until_it_comes, too_early, in_time;
    } hands[] = {{"the same place", {60, 45}, 0, 8, 3},
                 {"elsewhere", {300, 50}, 0, 2, 2},
                 {"it came unasked", {300, 50}, 6, 8, 3}};
    // Where the last tap was at the same place, the button refuses after 1 + 8 frames, or 0.9
    // seconds, and sells after 1.2. Where it was elsewhere, 0.3 is too soon and 0.5 is enough. A
    // button that comes 0.6 seconds after the tap is held back like the first.
    for (const auto& hand : hands) {
        bought = knocks = 0;
        tapped(hand.last);
        frames(hand.until_it_comes);
        auto& hire = stage().scene().add<Button>();
        hire.setPosition(there);
        hire.setSize({100, 100});
        hire.setSpends(true);
        hire.onClick([&] { ++bought; });
        frames(1 + hand.too_early);
        tapped(there);
        EXPECT_EQ(bought, 0) << hand.what;
        EXPECT_EQ(knocks, 1) << hand.what << ": the button has felt it";
        // The refused tap was on the button itself but doesn't count as a last tap at the same
        // place: in the second case 0.2 seconds more are enough.
        frames(hand.in_time);
        tapped(there);
        EXPECT_EQ(bought, 1) << hand.what;
        hire.remove();
        frames(10);
    }
}

// Most lists are made anew with whatever is new in them.
TEST_F(NodeTest, WhatIsOnlyMadeAnewHasNotAppeared) {
    Node& list = stage().scene().add<Node>();
    // Rows stand at 200, 100 and 0, each 100 high, so the tap at 150 meets the second name.
    const auto show = [&](const std::vector<std::string>& names) {
        list.removeChildren();
        float top = 300;
        for (const std::string& name : names) {
            Node& row = list.add<Node>();
            row.setPosition({0, top -= 100});
            row.add<Label>(name);
            // This number changes with the length of the list, so a row must be known again
            // although one of its texts is new.
            row.add<Label>(std::to_string(names.size()));
            touchable(row, name, {0, 0, 100, 100});
        }
        frames(1);
        return tapped({50, 150});
    };
    show({"Ann", "Bea"});
    frames(6);
    EXPECT_EQ(show({"Ann", "Bea", "Cid"}), "Bea");
    frames(6);
    EXPECT_EQ(show({"Bea", "Cid"}), "") << "another one stands there";
    frames(2);
    EXPECT_EQ(show({"Bea", "Cid"}), "Cid");
}

// Whoever goes through a list taps again and again at the same place.
TEST_F(NodeTest, WhatTakesThePlaceOfSomethingTappedMaySoonBeTapped) {
    Node& row = touchable(stage().scene(), "", {0, 0, 100, 100});
    Node& next = touchable(stage().scene(), "next", {0, 200, 100, 100});
    frames(6);
    tapped({50, 50});
    row.remove();
    next.setPosition({0, 0});
    frames(1);
    // Ignored after 0.1 seconds but heard after 0.4, which is sooner than the 0.6 that something
    // uncovered by a tap may have to wait.
    EXPECT_EQ(tapped({50, 50}), "");
    frames(3);
    EXPECT_EQ(tapped({50, 50}), "next");
}

// Whoever is asked something, over a row that is filled anew with the answer, doesn't mean the next one
// there.
TEST_F(NodeTest, WhatIsNewBehindSomethingTappedMayNotBeTappedSoon) {
    Node& row = touchable(stage().scene(), "", {0, 0, 300, 100});
    touchable(row, "caller", {0, 0, 100, 100});
    Node& question = touchable(stage().scene(), "", {0, 0, 100, 100});
    frames(6);
    tapped({50, 50});
    // The question stood in front of the row, and what comes next is part of the row behind it. So
    // the longer wait holds: not yet at 0.4 seconds, but at 0.6.
    question.remove();
    row.removeChildren();
    touchable(row, "next", {0, 0, 100, 100});
    frames(4);
    EXPECT_EQ(tapped({50, 50}), "");
    frames(2);
    EXPECT_EQ(tapped({50, 50}), "next");
}

// A window closes with the next frame, and an answer that takes the veil away may come at once.
TEST_F(NodeTest, TheSecondOfTwoQuickTapsReachesNothingAlsoWhenTheFirstTakesAMoment) {
    touchable(stage().scene(), "behind", {0, 0, 100, 100});
    Node& window = touchable(stage().scene(), "close", {0, 0, 100, 100});
    frames(6);
    tapped({50, 50});
    window.remove();
    frames(1);
    EXPECT_EQ(tapped({50, 50}), "");
    touchable(stage().scene(), "", {0, 0, 100, 100}).onTouch([this](const Touch& touch) {
        if (!touch.ended()) return true;
        heard_ += "pay";
        stage().scene().add<Veil>().setName("veil");
        return true;
    });
    frames(6);
    EXPECT_EQ(tapped({50, 50}), "pay");
    // The node that writes "pay" is still there and would write it again if a tap reached it, but
    // none does after 0.1 or 0.4 seconds.
    stage().scene().find("veil")->remove();
    for (const int pause : {1, 3}) {
        frames(pause);
        EXPECT_EQ(tapped({50, 50}), "");
    }
}

// People walk about on the map.
TEST_F(NodeTest, AFingerMovesTheMapOnAfterWhoeverStoodUnderItHasLeft) {
    using enum Touch::Phase;
    Node& map = touchable(stage().scene(), "map", {0, 0, 960, 640});
    Node& person = touchable(map, "", {0, 0, 100, 100});
    // Lets the touch through, so that person and map both have finger 1.
    person.setSwallowsTouches(false);
    stage().touch(1, began, {50, 50});
    stage().touch(2, began, {300, 300});
    person.remove();
    stage().touch(2, ended, {300, 300});
    // Drops what the end of finger 2 may have written, so that only finger 1 is judged.
    heard_.clear();
    stage().touch(1, ended, {50, 50});
    EXPECT_EQ(heard_, "map");
}

// As when the connection is lost with a tap, and a box asks there whether to try again.
TEST_F(NodeTest, ASecondTapIsIgnoredOnlyWhileTimePasses) {
    touchable(stage().scene(), "try again", {0, 0, 100, 100});
    Node& play = touchable(stage().scene(), "play", {0, 0, 100, 100});
    play.onTouch([&](const Touch& touch) {
        if (touch.ended()) play.remove();
        return true;
    });
    frames(6);
    tapped({50, 50});
    EXPECT_EQ(tapped({50, 50}), "");
    // While paused, time stands still and a wait would not run out, so the tap is let through at
    // once.
    engine_.setPaused(true);
    EXPECT_EQ(tapped({50, 50}), "try again");
}

// Nobody says when a finger leaves a screen that shows something else by then.
TEST_F(NodeTest, NoFingerStaysDownInTheBackground) {
    Node& node = touchable(stage().scene(), "tapped", {0, 0, 100, 100});
    stage().touch(1, Touch::Phase::began, {10, 10});
    // The finger is taken off the screen without an end being told, so the stage counts as
    // untouched and the change can go ahead. The end that comes late finds no touch and taps
    // nothing.
    engine_.sleptFor(60);
    bool changed = false;
    stage().onceUntouched(node, [&] { changed = true; });
    frames(1);
    EXPECT_TRUE(changed);
    stage().touch(1, Touch::Phase::ended, {10, 10});
    EXPECT_EQ(heard_, "");
}

// Its touch reaches nothing behind the window either.
TEST_F(NodeTest, AButtonMayCloseTheWindowItStandsIn) {
    touchable(stage().scene(), "behind", {0, 0, 100, 100});
    // Once the window goes as the finger lands, once as it lifts. Either way the rest of the touch
    // must reach nobody.
    for (const auto phase : {Touch::Phase::began, Touch::Phase::ended}) {
        Node& window = stage().scene().add<Node>();
        window.setAnchor({0, 0});
        window.setSize({100, 100});
        Node& button = touchable(window, "", {0, 0, 50, 50});
        // Empties as soon as the window is removed, while the button itself can still be used in
        // its running handler.
        const Handle<> handle = button;
        int timers = 0;
        button.every(0.1, [&] { ++timers; });
        frames(10);
        button.onTouch([&](const Touch& touch) {
            if (touch.phase != phase) return true;
            // Set back here, so that a count above zero later could only come from a timer that
            // outlived the removal.
            timers = 0;
            window.remove();
            EXPECT_FALSE(handle);
            EXPECT_EQ(button.stage(), nullptr) << "it is still there itself";
            return true;
        });
        EXPECT_TRUE(handle);
        EXPECT_EQ(tapped({10, 10}), "");
        frames(3);
        EXPECT_EQ(timers, 0);
        EXPECT_EQ(stage().scene().childCount(), 1u);
    }
}

TEST_F(NodeTest, ActionsRunInOrderAndTheirLastCallComesOnce) {
    Node& node = stage().scene().add<Node>();
    int calls = 0;
    // The move ends at 0.2 seconds. together takes as long as its longest part, so the fade ends
    // at 0.4, and with the wait the call is due at 0.45: after the fourth frame, within the fifth.
    node.run(sequence(moveBy(0.2, {10, 0}), together(moveBy(0.1, {0, 5}), fadeTo(0.2, 100)), wait(0.05),
                      call([&] { ++calls; })));
    frames(2);
    EXPECT_EQ(node.position(), (Point{10, 0}));
    frames(2);
    EXPECT_EQ(node.position(), (Point{10, 5}));
    EXPECT_EQ(node.opacity(), 100);
    EXPECT_EQ(calls, 0);
    frames(5);
    EXPECT_EQ(calls, 1);
}

TEST_F(NodeTest, AnActionThatIsStoppedReplacedOrLeftBehindNeverMakesItsCall) {
    Node& scene = stage().scene();
    std::string calls;
    const auto later = [&](const char* name) {
        return sequence(wait(0.3), call([&calls, name] { calls += name; }));
    };
    Node& stopped = scene.add<Node>();
    // The 1 is a key: stop(1) ends what runs under it, and another run with 1 takes the place of
    // the old one.
    stopped.run(later("stopped"), 1);
    Node& replaced = scene.add<Node>();
    replaced.run(later("old"), 1);
    Node& removed = scene.add<Node>();
    removed.run(later("removed"));
    // A step that stops its own action ends it there.
    Node& itself = scene.add<Node>();
    itself.run(sequence(call([&] { itself.stopActions(); }), call([&] { calls += "itself"; })));
    Node& moved = scene.add<Node>();
    moved.run(later("moved"));
    frames(1);
    stopped.stop(1);
    replaced.run(later("new"), 1);
    removed.remove();
    // Going to another parent keeps actions running, unlike removal.
    moved.moveInto(stopped, 0);
    frames(5);
    // moved is due at 0.3 seconds; new was started at 0.1 and is due at 0.4.
    EXPECT_EQ(calls, "movednew");
}

TEST_F(NodeTest, RepeatsKeepTheTimeAndNeverHangOnStepsWithoutOne) {
    Node& node = stage().scene().add<Node>();
    int times = 0, forever = 0;
    node.run(repeat(3, sequence(wait(0.05), call([&] { ++times; }))));
    node.run(repeatForever(call([&] { ++forever; })));
    frames(2);
    // Three rounds of 0.05 fit into 0.2 seconds although there are just two frames, so one frame
    // can hold several rounds. A round that takes no time runs once a frame instead, or
    // repeatForever would not come back.
    EXPECT_EQ(times, 3);
    EXPECT_EQ(forever, 2);
}

TEST_F(NodeTest, StandsStillWhilePaused) {
    Node& node = stage().scene().add<Node>();
    int ticks = 0;
    node.every(0.1, [&] { ++ticks; });
    node.run(moveBy(1, {10, 0}));
    engine_.setPaused(true);
    // Half a second would bring ticks and half of the way if frames counted while paused.
    frames(5);
    EXPECT_EQ(ticks, 0);
    EXPECT_EQ(node.position(), Point{});
}

}  // namespace
