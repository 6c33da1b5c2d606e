/*
 * Plays the building of rooms against a server that runs inside the test: a room is chosen, put on
 * a tile, given a door, built, moved, stored or upgraded, and then the game, its views and the
 * server's records are compared. Orders travel to the server and their results come back later, so
 * steps that depend on an answer wait with until() before they go on. Time passes through play(),
 * frame() or the server's own clock, and a few tests move these clocks apart on purpose. A restart
 * with close() and open() shows what the server has really kept. BuildTest carries the shared
 * helpers, and LinkedDoctor adds a doctor who belongs to one room.
 */
#include <algorithm>
#include <functional>
#include <set>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/devices/device_mgr.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/people/live_hospital.h"
#include "app/people/person_camera.h"
#include "app/people/role.h"
#include "app/placing/buttons_around.h"
#include "app/placing/hand.h"
#include "app/records/house_rules.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/vehicles/car_item.h"
#include "app/views/attention.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "building_game.h"
#include "data/map/doorways.h"
#include "data/prices.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "framework/serialize.h"
#include "hospital/places.h"
#include "hospital/rooms.h"
#include "net/server_messages.h"
#include "server/staff.h"
#include "taps.h"
#include "ui/rooms/purchases.h"
#include "ui/rooms/room_ways.h"
#include "ui/windows/dialog_manager.h"

namespace {

// The player builds on a real server.
class BuildTest : public BuildingGame {
 protected:
    // So many more, and one upgrade still leaves another one to do.
    static constexpr int levels_without_leaps = RoomLevelRow::leaps_from - 2;

    // Translates the ids of the client into those of the hospital on show and puts the member into
    // the room there, without any drag on the map. The member and the room have to be known to
    // OnShow already, so callers wait for the roster or the building first.
    static bool goesTo(const std::string& member, const std::string& room) {
        const OnShow& on_show = OnShow::getInstance();
        return placeInRoom(*on_show.own(), on_show.idOf(member), on_show.rooms.idOf(room));
    }
};

TEST_F(BuildTest, GoesOnWhileTheGameIsClosed) {
    if (late_ > 0) GTEST_SKIP() << "the game loads for longer than anybody builds";
    // The whole countdown in seconds, from which the checks below subtract what has passed: 2
    // seconds of play leave time - 2, and 2 more while the game is closed leave time - 4.
    const int time = buildTime(100);
    const std::string room = build(100, {20, 30}, Side::front);
    EXPECT_EQ(status(room), RoomStatus::building);
    EXPECT_EQ(builders().getIdleNum(), 0);
    play(2);
    EXPECT_EQ(rooms().getCD(room), time - 2);

    close();
    // Nothing but the server's clock moves here, so the shorter countdown after open() must come
    // from the server and not from anything the game has counted itself.
    server_.pass(2);
    open();
    EXPECT_EQ(status(room), RoomStatus::building);
    EXPECT_EQ(rooms().getCD(room), time - 4);
    EXPECT_EQ(builders().getIdleNum(), 0);
    // The computer sleeps for a while: no timer fires, and the time counts all the same.
    engine_->sleptFor(300);
    // The server has to sleep as long as the engine did. With one clock alone, game and server
    // would disagree on whether the building is finished.
    server_.pass(300);
    play(1);
    EXPECT_TRUE(until([&] { return status(room) == RoomStatus::active; }));
    EXPECT_TRUE(ServerLink::getInstance().connected());
    EXPECT_EQ(builders().getIdleNum(), 1);

    // In the middle of a drag: it stands where it stood.
    rooms().find(room)->view().pressed(RoomButton::move);
    // With Side::none no door is chosen yet, so the move to {30, 40} isn't complete and the server
    // still knows the old tile when the game closes.
    put(rooms().find(room)->view(), {30, 40}, Side::none);
    close();
    open();
    EXPECT_EQ(status(room), RoomStatus::active);
    EXPECT_EQ(rooms().find(room)->getRoomTile(), (Tile{20, 30}));
}

TEST_F(BuildTest, ARoomThatIsUpgradedIsStillThereAfterARestart) {
    if (late_ > 0) GTEST_SKIP() << "the game loads for longer than anybody builds";
    // A hospital of too low a level is refused the upgrade, so the level has to rise before it is
    // ordered.
    give({{server::Count::level, 8}});
    const std::string desk = build(99, {20, 30}, Side::none);
    play(12);
    rooms().upgrade(desk);
    ASSERT_TRUE(until([&] { return rooms().getCD(desk) > 0; }));
    close();
    open();
    play(1);
    // Reads the flags from the hospital and not from the views. Comparing them with a list of
    // exactly one value also shows that the restart has neither lost the room nor made a second
    // one.
    const auto room = [] {
        std::vector<bool> in_service;
        for (const auto& one : OnShow::getInstance().hospital()->rooms) in_service.push_back(one.in_service);
        return in_service;
    };
    EXPECT_EQ(room(), std::vector{false});
    // The three seconds on top of the countdown leave time for the order's way and for the room to
    // open again.
    play(nextRoomLevel(99, 0)->cd + 3);
    EXPECT_EQ(room(), std::vector{true});
}

// The question was open when the time was up, and the server is far away.
TEST_F(BuildTest, ACancelWhileTheAnswerIsOnItsWay) {
    const std::string room = build(100, {20, 30}, Side::front);
    // A frame lasts a quarter of a second, so these are buildTime + 0.5 seconds: a building that
    // took 20 seconds would get 82 frames, or 20.5 seconds. The countdown in the game must have
    // reached 0 by then.
    for (int i = 0; i < 4 * buildTime(100) + 2; ++i) engine_->frame(0.25);
    ASSERT_EQ(rooms().getCD(room), 0);
    engine::widget<engine::Button>(*MapMgr::getInstance().getMap(), "cancel").click();
    // The question has to be on the stage before its choices can be looked up, so frames run
    // between the two clicks.
    engine_->frame(0);
    engine_->frame(0);
    auto& answers = engine::widget<engine::Panel>(engine::stage().scene(), "choices");
    static_cast<engine::Button&>(*answers.children().front()).click();
    // The server's clock is pushed past the end of the building by hand, after the answer has been
    // tapped. Before this line, the end had come for the game alone.
    server_.now += buildTime(100) + 1;
    EXPECT_TRUE(until([&] { return status(room) == RoomStatus::active; }));
    // Some more time for a late answer to the cancel, which must not take the finished room away
    // again.
    play(1);
    EXPECT_EQ(status(room), RoomStatus::active);
}

// The same call has to end three different things: a new room in the hand, the open buttons around
// a standing room, and a move that has begun. It returns true if there was something to close.
TEST_F(BuildTest, EscapeTakesBackWhatIsUnderWay) {
    rooms().createRoom(100);
    frame(0);
    EXPECT_TRUE(engine::closeFrontWindow());
    EXPECT_FALSE(rooms().isPlacing());

    const std::string room = build(100, {20, 30}, Side::front);
    play(buildTime(100) + 1);
    MapMgr::getInstance().moveToFocus(rooms().find(room)->view().position());
    play(1);
    rooms().showPanel(room);
    frame(0);
    // Looks the button up anew at every call, since a pointer kept from before would say nothing
    // about whether the buttons have closed.
    const auto buttons = [&] { return MapMgr::getInstance().getMap()->find("upgrade"); };
    ASSERT_TRUE(buttons());
    EXPECT_TRUE(engine::closeFrontWindow());
    frame(0);
    EXPECT_FALSE(buttons());

    // A lifted one goes back, from wherever it is.
    RoomView& view = rooms().find(room)->view();
    view.pressed(RoomButton::move);
    ASSERT_TRUE(until([&] { return MapMgr::getInstance().getMap()->find("put_back"); }));
    // Moves the view away from its tile first. Otherwise the check for {20, 30} below would hold
    // even if nothing had been put back.
    view.setPosition(view.position() + engine::Point{64, 32});
    frame(0);
    EXPECT_TRUE(engine::closeFrontWindow());
    EXPECT_EQ(status(room), RoomStatus::active);
    EXPECT_EQ(rooms().find(room)->getRoomTile(), (Tile{20, 30}));
    EXPECT_FALSE(rooms().isPlacing());
}

TEST_F(BuildTest, NoOtherButtonsOpenWhileARoomIsPlaced) {
    const std::string room = build(100, {20, 30}, Side::front);
    play(buildTime(100) + 1 + 2 * late_);
    const RoomView& view = rooms().find(room)->view();
    // Brings the room into view, taps it and tells whether its buttons have opened, judged by the
    // upgrade button on the map. The focus is set at every call because choosing a new room may
    // have moved the map.
    const auto tapped = [&] {
        MapMgr::getInstance().moveToFocus(view.position());
        play(1);
        tap(view);
        play(1);
        return MapMgr::getInstance().getMap()->find("upgrade") != nullptr;
    };
    rooms().createRoom(100);
    // The new room goes far from the one at {20, 30}, so that the tap meets the standing room and
    // not the one in the hand.
    inHand().setPosition(TileMgr::getInstance().tileToPixel({40, 50}));
    EXPECT_FALSE(tapped());
    rooms().dropNew();
    EXPECT_TRUE(tapped());
}

// What its buttons offer isn't so any more: nobody lifts a room that builders are at work on.
TEST_F(BuildTest, TheButtonsOfARoomCloseWhenItIsUpgradedOrShut) {
    give({{server::Count::level, 8}});
    const std::string desk = build(99, {20, 30}, Side::none);
    play(12);
    // Counts buttons only if they lie directly on the map and higher than over_map::sign. False
    // can therefore mean that they are closed or that they are drawn too low, which is why the
    // first use asserts true.
    const auto aboveTheCars = [] {
        return std::ranges::any_of(MapMgr::getInstance().getMap()->children(), [](const engine::Node* node) {
            return dynamic_cast<const ButtonsAround*>(node) && node->z() > over_map::sign;
        });
    };
    rooms().showPanel(desk);
    ASSERT_TRUE(aboveTheCars()) << "a parked car would take the tap";

    showOnMap(Tile{20, 30});
    frame(0.25);
    EXPECT_FALSE(aboveTheCars()) << "they would lie over whoever sleeps there";
    // The buttons are opened again before every new cause, so that each check below sees this
    // cause close them and not the one before.
    rooms().showPanel(desk);

    const auto staff = EmployeeRow::all();
    server::addMember(player(), *std::ranges::find(staff, 1, &EmployeeRow::tp));
    // The hired person is added on the server, so the roster in the game has to learn of it before
    // the buttons can react.
    ASSERT_TRUE(until([] { return !StaffRoster::getInstance().getMembers().empty(); }));
    frame(0.25);
    EXPECT_FALSE(aboveTheCars()) << "they would lie over whoever was hired";
    rooms().showPanel(desk);

    // Nobody lifts a ruin.
    hospital::Hospital& hospital = *OnShow::getInstance().own();
    const hospital::Id inside = OnShow::getInstance().rooms.idOf(desk);
    shutRoom(hospital, inside, hospital::Room::Shut::earthquake, 60);
    frame(0.25);
    EXPECT_FALSE(aboveTheCars());
    // The room is opened again and its buttons with it, so that the upgrade that follows starts
    // from open buttons.
    openRoom(hospital, inside);
    frame(0.25);
    rooms().showPanel(desk);

    rooms().upgrade(desk);
    ASSERT_TRUE(until([&] { return rooms().getCD(desk) > 0; }));
    EXPECT_FALSE(aboveTheCars());
    // Calls the view directly, as if a button had still been there to press. The move must be
    // refused by the state of the room, not just by the missing button.
    rooms().find(desk)->view().pressed(RoomButton::move);
    EXPECT_EQ(status(desk), RoomStatus::upgrading);
    EXPECT_FALSE(rooms().isPlacing());
}

TEST_F(BuildTest, TheButtonsOfARoomStayUnderTheFinger) {
    finishTutorial();
    const std::string desk = build(99, {20, 30}, Side::none);
    play(20);
    MapMgr::getInstance().moveToFocus(rooms().find(desk)->view().position());
    play(1);
    const auto mayBegin = [] { return Attention::getInstance().mayHear(); };
    // Plays second by second and puts the news away until nothing holds the player's attention,
    // for 60 seconds at most. The check after the loop fails if that never happens, instead of
    // letting the test hang.
    for (int seconds = 0; seconds < 60 && !mayBegin(); ++seconds) {
        readNews();
        play(1);
    }
    EXPECT_TRUE(mayBegin());
    // The centre of the move button in screen coordinates. The button is found anew each time
    // because closing and opening the panel may replace it, and the panel has to be open or there
    // is nothing to find.
    const auto middle = [] {
        const engine::Node& button = *MapMgr::getInstance().getMap()->find("move");
        return button.toScreen({button.size().width / 2, button.size().height / 2});
    };
    rooms().showPanel(desk);
    play(0.5);
    EXPECT_FALSE(mayBegin()) << "they would make way";
    const engine::Point usual = middle();
    // Closes the panel, so that the next showPanel() has to choose a place again with the words
    // already in the way.
    Hand::getInstance().hidePanels();

    // A plain node of 100 by 60 that takes touches lies where the move button usually is. The
    // buttons must open beside it.
    auto& words = UILayers::getInstance().getLayer(window_layer)->add<engine::Node>();
    words.setSize({100, 60});
    words.setPosition(usual);
    words.setTouchEnabled(true);
    rooms().showPanel(desk);
    play(0.5);
    const engine::Point beside = middle();
    EXPECT_FALSE(beside == usual);
    words.remove();
    // With the words gone, the usual place is free again, yet the buttons may not jump back: the
    // player could be about to tap them.
    play(0.5);
    EXPECT_EQ(middle(), beside) << "the words have gone by themselves";
}

TEST_F(BuildTest, TheButtonsOfWhatIsPlacedStayBehindAWindow) {
    play(20);
    rooms().createRoom(99);
    play(1);
    // Where the corner of the confirm button lies on the screen. It is compared before the window
    // opens and after it has closed, so any shift that the window leaves behind would show.
    const auto place = [] { return MapMgr::getInstance().getMap()->find("confirm")->toScreen({0, 0}); };
    const engine::Point before = place();
    auto& windows = DialogManager::getInstance();
    windows.showWindow(DialogId::main_quest, true);
    play(0.5);
    ASSERT_TRUE(windows.isOpen(DialogId::main_quest));
    windows.showWindow(DialogId::main_quest, false);
    play(0.5);
    EXPECT_EQ(place(), before);
}

// It is as wide as a thumb, and stands where the player wants to look around.
TEST_F(BuildTest, TheMapIsDraggedFromTheTimeThatABuildingTakes) {
    const std::string desk = build(99, {20, 30}, Side::none);
    // The time is on the map from the moment the server has started the building, so the lookup of
    // "done" has to wait for the countdown.
    ASSERT_TRUE(until([&] { return rooms().getCD(desk) > 0; }));
    engine::Node& map = *MapMgr::getInstance().getMap();
    const engine::Node& time = *map.find("done");
    MapMgr::getInstance().moveToFocus(rooms().find(desk)->view().position());
    play(0.5);

    tap(time);
    EXPECT_TRUE(map.find("skip")->shown());
    EXPECT_FALSE(find("operation")) << "the room behind it isn't meant";
    const engine::Point before = map.position(), finger = time.toScreen({});
    engine::stage().touch(0, engine::Touch::Phase::began, finger);
    // The finger goes 90 to the left in two steps. The map has to follow by more than 30 and not
    // by the full way, which leaves room for the part that passes before a touch counts as a drag.
    for (const float way : {-30.f, -90.f})
        engine::stage().touch(0, engine::Touch::Phase::moved, finger + engine::Point{way, 0});
    engine::stage().touch(0, engine::Touch::Phase::ended, finger + engine::Point{-90, 0});
    play(0.5);
    EXPECT_GT(engine::distance(map.position(), before), 30);
}

TEST_F(BuildTest, OnlyTheTimeAnswersATapAlsoOverAParkedCar) {
    constexpr int car = 1022;
    // Hands the game a parking message as if the server had sent it. The car is serialized on its
    // own, set under the key "1", and then serialized once more as "rt", so the nested value has
    // to be text as well.
    ServerMessages::getInstance().dispatch(
        "get_parking_resp", {{"rt", serialize(Value{{"1", serialize(Value{{"id", car}, {"cd", 0}})}})}});
    const std::string desk = build(99, {20, 30}, Side::none);
    ASSERT_TRUE(until([&] { return rooms().getCD(desk) > 0; }));
    MapMgr::getInstance().moveToFocus(rooms().find(desk)->view().position());
    play(0.5);
    engine::Node& map = *MapMgr::getInstance().getMap();
    const engine::Node& time = *map.find("done");
    // A parking place may be there without a car: it counts as taken when the first child of the
    // item is visible.
    const auto isParked = [](const engine::Node* node) {
        return dynamic_cast<const CarItem*>(node) && node->children().front()->visible();
    };
    // A copy of the list. The iterator found in it stays valid while the map gains and loses
    // children, as long as this copy lives.
    const auto things = map.children();
    const auto parked = std::ranges::find_if(things, isParked);
    ASSERT_NE(parked, things.end());
    const auto openCars = [] { return DialogManager::getInstance().isOpen(DialogId::car_park); };
    // Kept for the second half, in which the car goes back and must answer a tap again.
    const engine::Point place = (*parked)->position();
    (*parked)->setPosition(map.toLocal(time.toScreen({})) - engine::Point{0, 30});
    tap(time);
    play(1);
    EXPECT_TRUE(map.find("skip")->shown());
    EXPECT_FALSE(openCars());

    (*parked)->setPosition(place);
    // The counter-check: in its own place, the same car opens the car park. Without it, the test
    // would also pass if cars never answered at all.
    MapMgr::getInstance().moveToFocus(place);
    play(1);
    tap(*(*parked)->children().front());
    EXPECT_TRUE(until(openCars));
}

// Else the patient would have to leave intensive care.
TEST_F(BuildTest, OnlyTheTimeAnswersATapAlsoOverABed) {
    const std::string ward = build(100, {24, 50}, Side::front);
    // The ward has to be finished before the desk is begun, as one builder can't work on both.
    play(25);
    const std::string desk = build(99, {20, 30}, Side::none);
    ASSERT_TRUE(until([&] { return rooms().getCD(desk) > 0; }));
    MapMgr::getInstance().moveToFocus(rooms().find(desk)->view().position());
    play(0.5);
    int stops = 0;
    const auto listening = rooms().careStopped.listen([&](const std::string&) { ++stops; });
    RoomView& view = rooms().find(ward)->view();
    view.showIcuStop(1, true);
    engine::Node& map = *MapMgr::getInstance().getMap();
    const engine::Node &time = *map.find("done"), &stop = *view.find("stop_care");
    const engine::Point place = view.position();
    // The centre of a node in coordinates of the map, whatever it hangs on: first to the screen,
    // then back into the map. This makes nodes with different parents comparable.
    const auto middle = [&map](const engine::Node& node) {
        return map.toLocal(node.toScreen({node.size().width / 2, node.size().height / 2}));
    };
    // Shifts the whole ward until the centre of its stop button lies on the centre of the time.
    // With the time at {100, 80} and the button at {400, 200}, the ward moves by {-300, -120}.
    view.setPosition(place + middle(time) - middle(stop));
    tap(time);
    EXPECT_TRUE(map.find("skip")->shown());
    EXPECT_EQ(stops, 0);

    view.setPosition(place);
    MapMgr::getInstance().moveToFocus(place);
    play(1);
    // Away from the time, the same button must count one stop, which proves that it was listening
    // when it stayed silent above.
    tap(stop);
    EXPECT_EQ(stops, 1);
}

// The question for gems was still open: they aren't taken, and the room costs what it costs.
TEST_F(BuildTest, ARoomIsBuiltAlsoWhenTheBuilderWasDoneFirst) {
    build(99, {20, 30}, Side::none);
    // The first desk still occupies the builder, so this opens the question instead of putting a
    // room into the hand.
    rooms().createRoom(99);
    frame(0);
    play(12);
    // Counted after the builder is free and before the answer, so that any gem taken by the late
    // confirmation shows in the last line.
    const auto gems = held(server::Count::gems);
    EXPECT_FALSE(find("pay")->visible()) << "all builders are said to be busy";
    press("confirm");
    ASSERT_TRUE(rooms().isPlacing());
    put(inHand(), {30, 40}, Side::none);
    ASSERT_TRUE(until([] { return !rooms().isPlacing(); }));
    EXPECT_EQ(rooms().getRoomCountByType(99), 2);
    EXPECT_EQ(held(server::Count::gems), gems);
}

// A server inside the game answers in the very frame of the tap.
TEST_F(BuildTest, ARoomIsBuiltAlsoByABuilderWhomGemsHaveFreed) {
    build(99, {20, 30}, Side::none);
    rooms().createRoom(99);
    play(0.5);
    press("pay");
    // The server is updated with its present time, so the payment has its effect without a second
    // passing in between.
    server_.running.update(server_.now);
    ASSERT_TRUE(until([&] { return rooms().isPlacing(); }));
    put(inHand(), {30, 40}, Side::none);
    ASSERT_TRUE(until([] { return !rooms().isPlacing(); }));
    EXPECT_EQ(rooms().getRoomCountByType(99), 2);
}

// Everybody leaves a room first that is to be upgraded: meanwhile the player chooses a new one.
TEST_F(BuildTest, ARoomInTheHandIsKeptWhenAnUpgradeTakesTheBuilder) {
    give({{server::Count::level, 8}, {server::Count::gems, 1'000}});
    const std::string desk = build(99, {20, 30}, Side::none);
    play(12);
    // The builder is still free here, so the room goes straight into the hand. The upgrade on the
    // next line then takes him away, and paying gems becomes necessary when the room is put down.
    rooms().createRoom(99);
    rooms().upgrade(desk);
    ASSERT_TRUE(until([&] { return rooms().getCD(desk) > 0; }));
    put(inHand(), {30, 40}, Side::none);
    play(0.5);
    // News may lie over the question, so it is put away before the button for paying is pressed.
    readNews();
    press("pay");
    ASSERT_TRUE(until([] { return !rooms().isPlacing(); }));
    EXPECT_EQ(rooms().getRoomCountByType(99), 2);
}

TEST_F(BuildTest, ARoomThatWaitsForItsDoorIsKeptWhenAnUpgradeTakesTheBuilder) {
    give({{server::Count::level, 8}, {server::Count::gems, 1'000}});
    const std::string desk = build(99, {20, 30}, Side::none);
    play(12);
    rooms().createRoom(100);
    RoomView& room = inHand();
    // Unlike the desk in the test before, this room needs a door. It stays placed but undecided
    // while the upgrade starts, and the missing builder is noticed when the door is chosen.
    put(room, {30, 40}, Side::none);
    rooms().upgrade(desk);
    ASSERT_TRUE(until([&] { return rooms().getCD(desk) > 0; }));
    room.doorChosen(Side::front);
    play(0.5);
    readNews();
    press("pay");
    ASSERT_TRUE(until([] { return !rooms().isPlacing(); }));
    EXPECT_EQ(rooms().getRoomCountByType(100), 1);
}

// Otherwise nobody would ever be cured.
TEST_F(BuildTest, ANewcomerKeepsTheCoinsForTheFirstRooms) {
    constexpr int plant = 400;
    // Buys plants until none is left in the hand and returns the coins they have cost. The limit
    // of 100 rounds ends the loop even if a plant can't be put down.
    const auto spent = [&] {
        const auto before = held(server::Count::money);
        buyDevice(plant);
        for (int i = 0; i < 100 && DeviceMgr::getInstance().carried(); ++i) {
            press("confirm");
            play(0.6 + late_);
        }
        return before - held(server::Count::money);
    };
    EXPECT_GT(spent(), 0);
    // The first call goes on until no further plant is allowed, so the second has nothing left to
    // spend. What remains must be at least 31000 coins.
    EXPECT_EQ(spent(), 0);
    EXPECT_GE(held(server::Count::money), 31000);
    const std::string desk = build(99, {20, 30}, Side::none);
    play(buildTime(99) + 1 + late_);
    ASSERT_EQ(status(desk), RoomStatus::active);
    rooms().find(desk)->view().pressed(RoomButton::move);
    play(1);
    EXPECT_FALSE(engine::widget<engine::Button>(*MapMgr::getInstance().getMap(), "remove").enabled())
        << "it would fetch half of its price";
}

TEST_F(BuildTest, SaysWhatAFurtherRoomPaysWhenItIsPulledDown) {
    give({{server::Count::level, 12}, {server::Count::money, 1'000'000}});
    std::string room;
    // Three rooms of one type, of which the variable keeps the last. Its refund must exceed
    // demolitionRefund(100), so it can't be a single amount for the type.
    for (const Tile place : {Tile{20, 30}, {40, 30}, {24, 50}}) {
        room = build(100, place, Side::front);
        play(buildTime(100) + 2 + late_);
    }
    ASSERT_EQ(status(room), RoomStatus::active);
    const auto refund = rooms().refundFor(room);
    EXPECT_GT(refund, demolitionRefund(100).money);
    close();
    open();
    EXPECT_EQ(rooms().refundFor(room), refund);
    const auto coins = held(server::Count::money);
    // The order goes straight to the server, past all buttons. The coins that come back are thus
    // the server's own sum, compared with the one that the game has announced.
    ServerLink::getInstance().send("build_remove", {{"id", room}});
    awaitServer();
    EXPECT_EQ(held(server::Count::money), coins + refund);
}

TEST_F(BuildTest, AQuestForARoomThatIsBeingBuiltLeadsToItNotToASecondOne) {
    const std::string room = build(100, {24, 50}, Side::front);
    const auto sells = [] { return DialogManager::getInstance().isOpen(DialogId::build_menu); };
    leadToRoom(100);
    play(1);
    EXPECT_FALSE(sells());
    // Long enough for the room to be finished. From then on the same quest may open the build
    // menu.
    play(25);
    ASSERT_EQ(status(room), RoomStatus::active);
    leadToRoom(100);
    EXPECT_TRUE(until(sells)) << "some quests want several";
}

TEST_F(BuildTest, TheBuildMenuStaysOpenUntilThereIsARoomToPlace) {
    const auto sells = [] { return DialogManager::getInstance().isOpen(DialogId::build_menu); };
    const auto before = held(server::Count::money);
    // give() adds to what is there, so the negative amount leaves exactly nothing. The game learns
    // of it later, hence the wait for 0 coins.
    give({{server::Count::money, -before}});
    ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getCoins() == 0; }));
    openBuildMenu(100);
    ASSERT_TRUE(until(sells));
    leadToRoom(100, true);
    play(1);
    EXPECT_TRUE(sells()) << "it is too dear, and others may not be";
    EXPECT_FALSE(rooms().carried());
    // The question about the missing coins is closed first, so that the second attempt starts with
    // the menu alone.
    closeWindow(DialogId::question);
    give({{server::Count::money, before}});
    ASSERT_TRUE(until([&] { return HospitalInfo::getInstance().getCoins() == before; }));
    leadToRoom(100, true);
    play(1);
    EXPECT_FALSE(sells());
    EXPECT_TRUE(rooms().carried());
}

TEST_F(BuildTest, ARoomClingsToTheBorderUnlessItIsPushedBack) {
    const auto& tiles = TileMgr::getInstance();
    rooms().createRoom(100);
    RoomView& view = inHand();
    // The position of the view lies 8 below the point of its tile, so 8 is added before it is
    // turned into a tile. Setting the position further down subtracts the same 8.
    const auto stands = [&] { return tiles.positionToTile(view.position() + engine::Point{0, 8}); };
    // Drags the room by a number of tiles. The way on the screen is the difference between two
    // tiles after toScreen(), so the scroll position of the map cancels out and its scale is kept.
    const auto drag = [&](Tile way) {
        MapMgr::getInstance().moveToFocus(view.position());
        play(1);
        const engine::Node& map = *MapMgr::getInstance().getMap();
        const engine::Point from = view.toScreen({view.size().width / 2, view.size().height / 2});
        const engine::Point to =
            from + map.toScreen(tiles.tileToPixel(way)) - map.toScreen(tiles.tileToPixel({}));
        engine::stage().touch(0, engine::Touch::Phase::began, from);
        // The first stop 40 further on is a detour on the way. The finger ends at the target, so
        // the whole drag still amounts to the given tiles.
        for (const engine::Point finger : {from + engine::Point{0, 40}, to})
            engine::stage().touch(0, engine::Touch::Phase::moved, finger);
        engine::stage().touch(0, engine::Touch::Phase::ended, to);
    };
    view.setPosition(tiles.tileToPixel({24, 30}) - engine::Point{0, 8});
    // From column 24, seven to the left is 17, but the room must stand at 16: the border has drawn
    // it one tile further.
    drag({-7, 0});
    EXPECT_EQ(stands().x, 16);
    const Tile clings = stands();
    // One tile back leads to column 17, the very place from which the border pulled it before.
    // This time it has to stay there.
    drag({1, 0});
    EXPECT_EQ(stands(), clings + (Tile{1, 0}));
}

// Nobody who has dragged the first rooms somewhere has to rearrange the whole hospital for the next one.
TEST_F(BuildTest, AStandingRoomMakesWayForANewOne) {
    const Tile before{23, 24};
    give({{server::Count::level, 8}, {server::Count::money, 100'000}});
    const std::string room = build(100, before, Side::right);
    play(buildTime(100) + 1 + 2 * late_);
    ASSERT_EQ(status(room), RoomStatus::active);
    // All that is left of the land: there is room for two, but none beside the first.
    const TileRect hall{{16, 20}, {24, 16}};
    // Every floor tile outside the hall is marked as taken by a device, so the new room can't
    // avoid the standing one by going elsewhere.
    Tiles& ground = Tiles::getInstance();
    for (const Tile tile : ground.area()) {
        if (!hall.contains(tile) && ground.getTileType(tile) == TileType::floor)
            ground.setObjectType(tile, TileType::device);
    }
    const auto stands = [&] { return rooms().find(room)->footprint(); };
    rooms().createRoom(200);
    ASSERT_TRUE(rooms().carried());
    EXPECT_NE(stands().start, before);
    // The upgrade is ordered while the room stands aside for the new one. Dropping the new room
    // must bring it back to its old tile without ending the upgrade.
    rooms().upgrade(room);
    rooms().dropNew();
    frame(0);
    EXPECT_EQ(stands().start, before) << "it isn't bought";
    ASSERT_EQ(status(room), RoomStatus::upgrading) << "the builders stay";
    play(nextRoomLevel(100, 0)->cd + 3);
    ASSERT_EQ(status(room), RoomStatus::active);

    rooms().createRoom(200);
    play(1);
    const Tile after = stands().start;
    ASSERT_NE(after, before);
    RoomView& view = inHand();
    const Tile offered = TileMgr::getInstance().positionToTile(view.position() + engine::Point{0, 8});
    // The doors are asked for at the offered place with the full 10 by 10 tiles of the new room.
    // Which sides are free depends on where the other room has moved, so none is fixed here.
    const auto doors = availableSides(ground, 200, {offered, {10, 10}});
    ASSERT_FALSE(doors.empty());
    view.pressed(RoomButton::confirm);
    view.doorChosen(doors.front());
    ASSERT_TRUE(until([&] { return !rooms().isPlacing(); }));
    // Just the new room is being built. The one that made way has moved without occupying a
    // builder.
    EXPECT_EQ(rooms().underConstruction().size(), 1u);
    EXPECT_EQ(stands().start, after);
    close();
    open();
    EXPECT_EQ(stands().start, after) << "the server has another place for it";
}

// One tap is enough.
TEST_F(BuildTest, WhereNoGroundIsLeftASpareRoomIsStoredForANewKind) {
    give({{server::Count::level, 8}, {server::Count::money, 100'000}});
    for (const Tile place : {Tile{28, 31}, Tile{28, 43}}) {
        const std::string room = build(100, place, Side::front);
        play(2 * buildTime(100));
        ASSERT_TRUE(until([&] { return status(room) == RoomStatus::active; })) << place.y;
    }
    Tiles& ground = Tiles::getInstance();
    // The two rooms are finished before the rest of the floor is blocked. After that, a new room
    // finds a place only if one of them goes.
    for (const Tile tile : ground.area()) {
        if (ground.getTileType(tile) == TileType::floor) ground.setObjectType(tile, TileType::device);
    }
    rooms().createRoom(200);
    ASSERT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::question); }));
    EXPECT_FALSE(rooms().carried());
    press("confirm");
    ASSERT_TRUE(until([] { return rooms().carried(); }));
    EXPECT_EQ(rooms().carried()->getRoomType(), 200);
    // One room has gone into storage, so one is left on the map, and the stored one no longer
    // takes up a place.
    EXPECT_EQ(rooms().getAllRooms().size(), 1u);
    EXPECT_EQ(rooms().placesTaken(), 1);
    rooms().dropNew();
    rooms().createRoom(200);
    EXPECT_TRUE(rooms().carried()) << "its place is still free";
}

// The desk keeps some of the ground free on which its neighbour stands.
TEST_F(BuildTest, PutsALiftedRoomBackBesideADesk) {
    const std::string room = build(100, {24, 50}, Side::front);
    play(25);
    build(99, {35, 52}, Side::none);
    play(12);
    // Lifts the room and returns its view, ready to be put down. The view is fetched anew each
    // time, as the former move may have replaced it.
    const auto lift = [&]() -> RoomView& {
        RoomView& view = rooms().find(room)->view();
        view.pressed(RoomButton::move);
        return view;
    };
    put(lift(), {24, 50}, Side::front);
    EXPECT_TRUE(until([&] { return status(room) == RoomStatus::active; }));
    // The same tile with another door: the tiles that the door needs free change, though the room
    // itself doesn't move.
    put(lift(), {24, 50}, Side::left);
    EXPECT_TRUE(until([&] { return status(room) == RoomStatus::active; }));
    EXPECT_EQ(rooms().find(room)->getRoomDoor(), Side::left);
}

TEST_F(BuildTest, WhoIsHiredWaitsInTheHospitalAlsoWhenThePlayerLooksElsewhere) {
    auto& map = MapMgr::getInstance();
    // Looks at a tile far from the hospital, so that a newcomer who appeared in the middle of the
    // view would stand outside.
    map.moveToFocus(TileMgr::getInstance().tileToPixel({90, 90}));
    play(1);
    server::addMember(player(), EmployeeRow::all().front());
    const auto& people = OnShow::getInstance().own()->people;
    ASSERT_TRUE(until([&] { return people.begin() != people.end(); }));
    EXPECT_EQ(Tiles::getInstance().getLandID((*people.begin()).walker.tile), Land::home);
}

TEST_F(BuildTest, WhoeverIsHiredNextAtTheEdgeOfTheHospitalWaitsInItToo) {
    // From here the search goes on by {1, -1} while the next tile is still home, so it ends on the
    // last tile of the hospital in that direction. The start has to be home land itself.
    Tile edge{35, 47};
    while (Tiles::getInstance().getLandID(edge + Tile{1, -1}) == Land::home) edge = edge + Tile{1, -1};
    MapMgr::getInstance().moveToFocus(TileMgr::getInstance().tileToPixel(edge));
    play(1);
    constexpr std::size_t several = 5;
    for (std::size_t i = 0; i < several; ++i) server::addMember(player(), EmployeeRow::all()[i]);
    const auto& people = OnShow::getInstance().own()->people;
    ASSERT_TRUE(until([&] { return people.size() == several; }));
    // Equal tiles fall together in a set, so it reaches the size of the group only if no two
    // people stand on the same tile.
    std::set<std::pair<int, int>> places;
    for (const hospital::Person& person : people) {
        const Tile tile = person.walker.tile;
        EXPECT_EQ(Tiles::getInstance().getLandID(tile), Land::home) << tile.x << ' ' << tile.y;
        places.emplace(tile.x, tile.y);
    }
    EXPECT_EQ(places.size(), several);
}

// A new level brings the ambulance.
TEST_F(BuildTest, WhatIsPlacedStaysInViewWhateverHappensElsewhere) {
    rooms().createRoom(100);
    ASSERT_TRUE(rooms().isPlacing());
    play(1);
    // Noted once the room is in the hand and the view has come to rest. The level rises after
    // that, so any movement would be due to it.
    const engine::Point seen = MapMgr::getInstance().getPosition();
    give({{server::Count::level, 8}});
    play(2);
    EXPECT_EQ(MapMgr::getInstance().getPosition(), seen);
}

// An emergency brings many a hospital to the level of the helicopter. A bubble shows that when it is over.
TEST_F(BuildTest, TheLevelOfTheHelicopterLeavesTheMapWhereItIs) {
    give({{server::Count::level, 7}});
    play(2);
    const engine::Point seen = MapMgr::getInstance().getPosition();
    // give() adds one level to the seven from before. The view was noted between the two, so the
    // last step alone is examined.
    give({{server::Count::level, 1}});
    play(2);
    EXPECT_EQ(MapMgr::getInstance().getPosition(), seen);
}

TEST_F(BuildTest, ARoomThatIsUpgradedTwiceInARowKeepsItsBuilder) {
    give({{server::Count::level, levels_without_leaps}, {server::Count::money, 1'000'000}});
    playOverLine();
    // Messages now take time, so the game can order something new while answers to the old order
    // are still on their way.
    line_->delay = 1;
    const std::string room = build(100, {20, 30}, Side::front);
    play(buildTime(100) + 4);
    rooms().upgrade(room);
    ASSERT_TRUE(until([&] { return rooms().getCD(room) > 0; }));
    // Exactly the rest of the countdown and no second more. The next upgrade is then ordered
    // before the last answers about this one can have settled.
    play(rooms().getCD(room));
    ASSERT_TRUE(until([&] { return status(room) == RoomStatus::active; }));
    rooms().upgrade(room);
    frame(0.25);
    // Sixteen frames of a quarter second make 4 seconds, longer than the delayed answers need.
    // Looking after every frame also catches a builder who is free for a moment and then busy
    // again.
    for (int frames = 0; frames < 16; ++frames) {
        EXPECT_EQ(builders().getIdleNum(), 0);
        frame(0.25);
    }
}

// Somebody who may not change rooms.
TEST_F(BuildTest, TheSignOfARoomWithoutStaffLeadsToWhoCouldWorkThere) {
    const std::string room = build(200, {20, 30}, Side::front);
    // Null as long as the room shows no sign. It is looked up at every call, because the sign
    // comes and goes with the staff.
    const auto sign = [&] { return rooms().find(room)->view().find("staff_absent"); };
    play(buildTime(200) + 2);
    ASSERT_TRUE(sign());
    MapMgr::getInstance().moveToFocus(rooms().find(room)->view().position());
    play(1);
    tap(*sign());
    ASSERT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::recruit); }));
    const engine::Node* const first = find("candidates")->children().front();
    // A candidate's node bears the id of its row as its name, so the row tells which kind of staff
    // the list offers first.
    EXPECT_EQ(EmployeeRow::get(std::stoi(first->name()))->tp, 2) << "nurses";
    server::addMember(player(), *std::ranges::find(EmployeeRow::all(), 2, &EmployeeRow::tp));
    play(2);
    EXPECT_FALSE(sign()) << "somebody is coming";
}

// Nobody has to stay, and the player moves a doctor by hand.
TEST_F(BuildTest, ADoctorBelongsToTheRoomThatThePlayerHasChosenAlsoAfterARestart) {
    give({{server::Count::level, 9}, {server::Count::money, 100'000}});
    const std::string first = build(100, {20, 30}, Side::front);
    play(buildTime(100) + 1);
    const auto staff = EmployeeRow::all();
    server::addMember(player(), *std::ranges::find(staff, 1, &EmployeeRow::tp));
    // A reference to the roster itself, not a copy, so the second doctor hired further down
    // appears in it too.
    const auto& members = StaffRoster::getInstance().getMembers();
    ASSERT_TRUE(until([&] { return !members.empty(); }));
    const std::string doctor = members.begin()->first;
    const auto& links = LiveHospital::getInstance().links();
    // The doctor enters the room through the hospital, not by the player's hand. Being inside must
    // not yet tie him to it.
    ASSERT_TRUE(goesTo(doctor, first));
    play(5);
    EXPECT_EQ(links.memberIn(first), "") << "it has gone there by itself";

    const std::string second = build(100, {32, 30}, Side::front);
    play(buildTime(100) + 1);
    // Between two that are alike, there is nothing to choose.
    constexpr int skilled = 5;
    // The upgrade makes the second room differ from the first, so that it matters which of the two
    // doctors belongs there.
    rooms().upgrade(second);
    ASSERT_TRUE(until([&] { return rooms().getCD(second) > 0; }));
    play(rooms().getCD(second) + 1);
    server::addMember(player(), *std::ranges::find(staff, 1, &EmployeeRow::tp), skilled);
    ASSERT_TRUE(until([&] { return members.size() == 2; }));
    engine::Node& map = *MapMgr::getInstance().getMap();
    const hospital::Id who = OnShow::getInstance().idOf(doctor);
    showOnMap(*OnShow::getInstance().hospital(), who);
    play(2);
    const auto isIt = [&](const engine::Node* node) {
        const auto* const role = dynamic_cast<const Role*>(node);
        return role && role->who() == who;
    };
    // A std::function, because the search calls itself for the children of every node. It goes
    // into depth first and returns null if the doctor isn't drawn anywhere below.
    const std::function<engine::Node*(engine::Node&)> search = [&](engine::Node& within) -> engine::Node* {
        for (engine::Node* const child : within.children()) {
            if (isIt(child)) return child;
            if (engine::Node* const found = search(*child)) return found;
        }
        return nullptr;
    };
    const engine::Node* const picture = search(map);
    ASSERT_TRUE(picture);
    using enum engine::Touch::Phase;
    // The finger takes hold 30 above the foot, and the foot is what must land on the tile. So the
    // finger moves by there - foot: with the foot at {200, 100} and the goal at {300, 150}, it
    // goes from {200, 130} to {300, 180}.
    const engine::Point foot = picture->toScreen({picture->size().width / 2, 0}),
                        finger = picture->toScreen({picture->size().width / 2, 30}),
                        there = map.toScreen(TileMgr::getInstance().tileToPixel({34, 32}));
    engine::stage().touch(0, began, finger);
    play(0.5);
    engine::stage().touch(0, moved, finger + (there - foot));
    engine::stage().touch(0, ended, finger + (there - foot));
    EXPECT_EQ(links.memberIn(second), doctor);
    // The choice has to reach the server before the game closes, or there would be nothing to
    // restore.
    awaitServer();

    close();
    open();
    play(1);
    // Both sides are fetched again after the restart, not through the references taken before
    // close().
    EXPECT_EQ(LiveHospital::getInstance().links().memberIn(second),
              StaffRoster::getInstance().getMembers().begin()->first);
}

// For tests in which a doctor already belongs to a room. Call hire() once, when the room is
// finished and the roster still empty: it takes the first member as the doctor. A failed ASSERT in
// it ends hire() alone, and the test itself goes on.
class LinkedDoctor : public BuildTest {
 protected:
    // Works in this room from now on.
    void hire(const std::string& room) {
        const auto staff = EmployeeRow::all();
        server::addMember(player(), *std::ranges::find(staff, 1, &EmployeeRow::tp));
        const auto& members = StaffRoster::getInstance().getMembers();
        ASSERT_TRUE(until([&] { return !members.empty(); }));
        doctor_ = members.begin()->first;
        // The rule must be set before the doctor goes. With it, entering the room is enough to
        // belong there, while without it memberIn() would stay empty.
        app().record<HouseRules>().state = HouseRules::stay;
        ASSERT_TRUE(goesTo(doctor_, room));
        play(1);
        ASSERT_EQ(LiveHospital::getInstance().links().memberIn(room), doctor_);
    }

    // Empty until hire() has run, then the id under which the roster and the links know the
    // doctor.
    std::string doctor_;
};

TEST_F(LinkedDoctor, WorksInAnotherRoomWhenTheFirstIsLifted) {
    const std::string first = build(100, {20, 30}, Side::front);
    play(buildTime(100) + 1);
    hire(first);
    const std::string second = build(100, {32, 30}, Side::front);
    play(buildTime(100) + 1);
    rooms().find(first)->view().pressed(RoomButton::move);
    // Time for the doctor to leave the lifted room and be linked to the other one, without any
    // order from the player.
    play(15);
    EXPECT_EQ(LiveHospital::getInstance().links().memberIn(second), doctor_);

    // Back in its place, it says that nobody works there now.
    put(rooms().find(first)->view(), {20, 30}, Side::front);
    ASSERT_TRUE(until([&] { return status(first) == RoomStatus::active; }));
    play(2);
    EXPECT_TRUE(rooms().find(first)->view().find("staff_absent"));
    EXPECT_FALSE(rooms().find(second)->view().find("staff_absent"));
}

// The last answers about one upgrade come when the next one is ordered.
TEST_F(LinkedDoctor, LeavesForTheNextUpgradeAlsoWhenTheServerIsFarAway) {
    give({{server::Count::level, levels_without_leaps}, {server::Count::money, 1'000'000}});
    playOverLine();
    line_->delay = 1;
    const std::string room = build(100, {20, 30}, Side::front);
    play(buildTime(100) + 4);
    hire(room);
    rooms().upgrade(room);
    ASSERT_TRUE(until([&] { return rooms().getCD(room) > 0; }));
    play(rooms().getCD(room));
    ASSERT_TRUE(until([&] { return status(room) == RoomStatus::active; }));
    // Sends the doctor back into the room just before the next order, so that the upgrade finds
    // somebody inside who has to leave first.
    goesTo(doctor_, room);
    frame(0.25);
    rooms().upgrade(room);
    play(10);
    // A running countdown shows that the second upgrade has really begun, which can't happen
    // before the room is empty.
    EXPECT_GT(rooms().getCD(room), 0);
}

TEST_F(LinkedDoctor, LeavesTheRoomToOthersForTheTimeOfAStudy) {
    const std::string room = build(100, {20, 30}, Side::front);
    play(buildTime(100) + 1);
    give({{server::Count::level, 30}, {server::Count::money, 1'000'000}});
    // The game has to know the new level before the study is chosen. The comparison is "more than
    // 30" because give() adds to the level the hospital had.
    ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getLevel() > 30; }));
    const std::string study = build(304, {32, 30}, Side::front);
    doze(buildTime(304));
    play(2);
    ASSERT_TRUE(until([&] { return status(study) == RoomStatus::active; }));
    play(1);
    // Hired after the study is finished, so that the doctor is tied to the first room and goes to
    // the study by the explicit order alone.
    hire(room);
    ASSERT_TRUE(goesTo(doctor_, study));
    play(1);
    EXPECT_EQ(LiveHospital::getInstance().links().memberIn(room), "");
}

TEST_F(BuildTest, TakesARoomThroughItsWholeLife) {
    const std::string desk = build(99, {20, 30}, Side::none);
    play(12);
    ASSERT_EQ(status(desk), RoomStatus::active);
    // Hides the fixture's own press() in this test: it takes a button of the room instead of a
    // name. The view is looked up at each call, since storing and reloading the desk may replace
    // it.
    const auto press = [&](RoomButton button) { rooms().find(desk)->view().pressed(button); };

    press(RoomButton::move);
    put(rooms().find(desk)->view(), {40, 50}, Side::none);
    EXPECT_TRUE(until([&] { return status(desk) == RoomStatus::active; }));
    EXPECT_EQ(rooms().find(desk)->getRoomTile(), (Tile{40, 50}));

    // The desk is lifted first, and then put into storage from the hand.
    press(RoomButton::move);
    press(RoomButton::store);
    EXPECT_TRUE(until([&] { return rooms().getStoredBuildings().contains(desk); }));
    EXPECT_FALSE(rooms().find(desk));
    rooms().loadFromStorage(desk);
    // Out of storage the desk is in the hand like a new room, and it has to be put down before it
    // counts as standing again.
    put(inHand(), {20, 30}, Side::none);
    EXPECT_TRUE(until([&] { return status(desk) == RoomStatus::active; }));
    EXPECT_TRUE(rooms().getStoredBuildings().empty());

    // The hospital is too small for the next level.
    rooms().find(desk)->readyToUpgrade();
    // The game shows the upgrade at once, before the server has answered. The refusal must then
    // make the room active again and free the builder.
    EXPECT_EQ(status(desk), RoomStatus::upgrading);
    EXPECT_TRUE(until([&] { return status(desk) == RoomStatus::active; }));
    EXPECT_EQ(builders().getIdleNum(), 1);
    give({{server::Count::level, 9}});
    // This time the price is passed along and the level suffices, so the server starts the
    // countdown.
    rooms().find(desk)->readyToUpgrade({.money = nextRoomLevel(99, 0)->cost});
    EXPECT_TRUE(until([&] { return rooms().getCD(desk) > 0; }));
    play(nextRoomLevel(99, 0)->cd + 2 + late_);
    EXPECT_EQ(status(desk), RoomStatus::active);
    EXPECT_EQ(rooms().getLevel(desk), 1);
}

}  // namespace
