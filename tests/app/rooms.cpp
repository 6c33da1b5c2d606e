/*
 * Plays the life of rooms on the player's land, from the server's list to moving, upgrading,
 * storing and buying. A test feeds in messages through the dispatcher, presses the buttons of a
 * room's view or carries it, and then compares the status in RoomMgr with the tiles on the ground
 * and the number of idle builders. Many steps take effect before the server answers, so a refusal
 * has to undo them. The managers are singletons shared by all of this, and lists of rooms and
 * moves of the map need time to be played before the result can be read.
 */
#include "app/config/game_config.h"
#include "app/devices/device_mgr.h"
#include "app/editor/editor_data.h"
#include "app/hospital_info.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/placing/placing_drag.h"
#include "app/rooms/builders.h"
#include "app/rooms/floor_plans.h"
#include "app/rooms/new_room_types.h"
#include "app/rooms/room_mgr.h"
#include "app/views/message_box_request.h"
#include "connected_game.h"
#include "data/devices.h"
#include "data/map/doorways.h"
#include "data/map/placement.h"
#include "data/map/plots.h"
#include "data/map/tiles.h"
#include "engine/random.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "log_lines.h"
#include "net/events.h"
#include "net/interfaces.h"
#include "net/server_messages.h"

namespace {

// The home land with its rooms, and the server's answers as the test gives them.
class RoomsTest : public ConnectedGameTest {
 protected:
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }
    RoomsTest() {
        // The order matters: TileMgr takes its plan from MapMgr, so the map must have begun
        // before, and the zone is unlocked once the tiles are there to hear of it.
        GameConfig::getInstance().begin();
        engine::stage().scene().adopt(MapMgr::getInstance().begin());
        TileMgr::getInstance().begin(MapMgr::getInstance().plan(), "", engine::random());
        receive("zone_all_unlock_resp", {{"z1", 1}});
        Builders::getInstance().begin();
        HospitalInfo::getInstance().begin();
    }

    static void receive(const std::string& message, const Value& fields) {
        ServerMessages::getInstance().dispatch(message, fields);
    }
    void load(const Value& list) {
        receive("build_info_resp", {{"rs", serialize(list)}});
        // Rooms appear one after another and not at once, so the time grows with the list: five
        // rooms get 0.7 seconds.
        play(0.1 * static_cast<double>(list.size() + 2));
    }
    // A record as the server sends it, with its numbers as strings. Without more it has its door
    // in front and level 3; a key in more replaces the default of that name, so {"l", "99"} gives
    // level 99.
    static Value room(int type, int x, int y, const Value& more = Value::table()) {
        Value record = {{"t", std::to_string(type)},
                        {"x", std::to_string(x)},
                        {"y", std::to_string(y)},
                        {"d", "f"},
                        {"l", "3"}};
        for (const auto& [key, value] : more) record.set(key, value);
        return record;
    }
    static TileType at(Tile tile) { return TileMgr::getInstance().getObjectTypeAtTile(tile); }
    // What the player holds, or is about to hold.
    static RoomView& inHand() {
        RoomView* held = nullptr;
        for (engine::Node* node : MapMgr::getInstance().getMap()->children()) {
            // What is held is known by its z of 14400, and the last such view wins. Call this only
            // while a room is in the hand, since the result is dereferenced without a check.
            if (auto* view = dynamic_cast<RoomView*>(node); view && view->z() == 14400) held = view;
        }
        return *held;
    }
    static void carry(RoomView& view, Tile to) {
        // A view's position lies 8 below the point of its tile, half a tile's height. Reading the
        // tile back from a held view therefore adds the 8 again before positionToTile.
        view.setPosition(TileMgr::getInstance().tileToPixel(to) - engine::Point{0, 8});
    }

    RoomMgr& rooms_ = RoomMgr::getInstance();
    // What the player was asked last.
    std::optional<MessageBoxRequest> question_;
    // Declared after question_, so it is destroyed first and its listener cannot write into a
    // question that is gone.
    engine::Registration asked_ =
        ClientEvents::getInstance().listen<ShowWindow>([this](const ShowWindow& event) {
            // Other windows are announced by the same event; the pointer form of any_cast gives
            // null for them instead of throwing.
            const auto* const box = std::any_cast<MessageBoxRequest>(&event.extra1);
            if (!box) return;
            question_ = *box;
            // Run once by hand on the kept copy, as no message box is there to do it, so that the
            // prices are filled in when a test reads them.
            if (question_->keepUp) question_->keepUp(*question_);
        });
};

TEST_F(RoomsTest, StandAsTheServerSays) {
    receive("get_worker_resp", {{"num", "2"}});
    // One record for each state: 1 simply stands, 2 is being built with 120 seconds left, 3 is
    // being upgraded, and 4 lies in storage since its il is 1 and no countdown runs. With both 2
    // and 3 at work, neither of the two builders is idle.
    load({{"1", room(100, 20, 30)},
          {"2", room(99, 40, 30, {{"cd", "120"}, {"il", "1"}})},
          {"3", room(99, 20, 45, {{"u_cd", "300"}})},
          {"4", room(200, 20, 30, {{"cd", "0"}, {"il", "1"}, {"w", "483"}})},
          {"5", room(303, 30, 45)}});
    EXPECT_TRUE(rooms_.isAllConstructionsCreated());
    const struct {
        const char* id;
        RoomStatus status;
        int seconds;
        std::size_t built;
    } cases[] = {{"1", RoomStatus::active, 0, 1},
                 {"2", RoomStatus::building, 120, 0},
                 {"3", RoomStatus::upgrading, 300, 1},
                 {"5", RoomStatus::active, 0, 1}};
    for (const auto& [id, status, seconds, built] : cases) {
        ASSERT_TRUE(rooms_.find(id)) << id;
        EXPECT_EQ(rooms_.find(id)->getRoomStatus(), status) << id;
        EXPECT_NEAR(rooms_.getCD(id), seconds, 1) << id;
        // A room under construction can be found by its id but is not among all rooms yet, so
        // built is 0 for it.
        EXPECT_EQ(rooms_.getAllRooms().count(id), built) << id;
    }
    EXPECT_EQ(rooms_.getStoredBuildings().at("4").w, 483);
    EXPECT_EQ(Builders::getInstance().getIdleNum(), 0);
    // The desk that is still being built counts as well.
    EXPECT_EQ(rooms_.getRoomCountByType(99), 2);

    // The room covers 10 by 10 tiles from 20, 30, so 29, 39 is its last tile and 29, 40 lies just
    // outside. The tile before its door is taken too, and clean must give back both.
    EXPECT_EQ(at({29, 39}), TileType::room);
    EXPECT_EQ(at({19, 34}), TileType::door_front);
    EXPECT_EQ(at({29, 40}), TileType::floor);
    rooms_.clean();
    EXPECT_EQ(at({29, 39}), TileType::floor);
    EXPECT_EQ(at({19, 34}), TileType::floor);
    EXPECT_TRUE(rooms_.getAllRooms().empty());
}

// The sound rooms stand; the others are left out, each with its line.
TEST_F(RoomsTest, OutliveABadList) {
    const ErrorLines errors;
    // Room 2 overlaps room 1, 3 has an unknown type, 4 lies too far out, 5 lacks its x, 6 has no
    // valid door and 7 is no table. Room 8 is kept, with its level 99 cut to 20. It wants the same
    // tile as 3 and 6, so it also shows that refused rooms leave the ground free.
    load({{"1", room(100, 20, 30)},
          {"2", room(100, 25, 35)},
          {"3", room(777, 35, 30)},
          {"4", room(100, 90, 90)},
          {"5", {{"t", "100"}, {"y", "30"}, {"d", "f"}}},
          {"6", room(100, 35, 30, {{"d", "?"}})},
          {"7", "a room"},
          {"8", room(99, 35, 30, {{"l", "99"}, {"w", "1"}})}});
    EXPECT_EQ(rooms_.getAllRooms().size(), 2);
    EXPECT_EQ(rooms_.getLevel("8"), 20);
    // Rooms 2 to 7 account for the six lines, so correcting the level of room 8 logs none.
    EXPECT_EQ(errors.size(), 6);

    // Text that is no table of rooms must still end the loading, or the game would wait for rooms
    // that cannot come.
    receive("build_info_resp", {{"rs", "os.exit()"}});
    play(0.2);
    EXPECT_TRUE(rooms_.isAllConstructionsCreated());
}

// As before and after a visit, with a room in the hand and others still to come.
TEST_F(RoomsTest, MakeWayForAnotherHospital) {
    load({{"1", room(100, 20, 30)}});
    rooms_.find("1")->enabledMoving();
    receive("build_info_resp", {{"rs", serialize(Value{{"2", room(99, 40, 30)}, {"3", room(99, 40, 40)}})}});
    // Too short for both rooms of the list, so clean has to drop those still waiting as well as
    // the one in the hand. A forgotten one would turn up during the next load.
    play(0.1);
    rooms_.clean();
    EXPECT_FALSE(rooms_.isPlacing());
    load({{"4", room(99, 40, 30, {{"cd", "9"}})}, {"5", room(99, 40, 40, {{"cd", "9"}})}});
    EXPECT_FALSE(rooms_.find("1") || rooms_.find("2") || rooms_.find("3"));
    // Both are finished, though there is one builder.
    for (const char* id : {"4", "5"}) {
        receive("build_active_resp", {{"id", id}, {"state", "1"}});
        EXPECT_EQ(rooms_.find(id)->getRoomStatus(), RoomStatus::active);
    }
    // Two jobs were finished, but the count must not rise above the one builder there is.
    EXPECT_EQ(Builders::getInstance().getIdleNum(), 1);
}

TEST_F(RoomsTest, RefusedAreBackInThePlayersHand) {
    load({{"1", room(100, 20, 30)}});
    Room& room = *rooms_.find("1");
    const auto lift = [&] {
        room.view().pressed(RoomButton::move);
        EXPECT_EQ(room.getRoomStatus(), RoomStatus::moving);
    };
    // Some answers name the room by id and others by bid, so both are sent. The 5 means failure in
    // either field: success is 0 in ret and 1 in state.
    const auto refuse = [](const char* answer, const char* field) {
        receive(answer, {{"id", "1"}, {"bid", "1"}, {field, "5"}});
    };

    constexpr int any_price = 1'000'000;
    room.readyToUpgrade({.gems = any_price});
    // The builder is taken as soon as the upgrade is asked for, before any answer; the refusal
    // below has to free him and let the view be touched again.
    EXPECT_EQ(Builders::getInstance().getIdleNum(), 0);
    refuse("build_upgrade_resp", "ret");
    EXPECT_EQ(room.getRoomStatus(), RoomStatus::active);
    EXPECT_EQ(Builders::getInstance().getIdleNum(), 1);
    EXPECT_TRUE(room.view().touchEnabled());

    lift();
    EXPECT_TRUE(rooms_.isPlacing());
    // Lifting a room frees its ground at once, without asking the server.
    EXPECT_EQ(at({20, 30}), TileType::floor);
    room.view().pressed(RoomButton::store);
    refuse("build_update_resp", "state");
    // Storing was asked for while the room was in the hand, so a refusal leads back there and not
    // to its old place.
    EXPECT_EQ(room.getRoomStatus(), RoomStatus::moving);

    carry(room.view(), {30, 40});
    room.view().pressed(RoomButton::confirm);
    room.view().doorChosen(Side::right);
    // The ground is taken as soon as the door is chosen. The refusal must clear it again, together
    // with 34, 39, which lies one tile outside the room along the edge at y 40.
    EXPECT_EQ(at({30, 40}), TileType::room);
    refuse("build_update_resp", "state");
    EXPECT_EQ(room.getRoomStatus(), RoomStatus::moving);
    EXPECT_EQ(at({30, 40}), TileType::floor);
    EXPECT_EQ(at({34, 39}), TileType::floor);

    // The same room can be put down again after a refusal, this time with another door, and the
    // server's consent ends the placing.
    room.view().pressed(RoomButton::confirm);
    room.view().doorChosen(Side::back);
    receive("build_update_resp", {{"id", "1"}, {"state", "1"}, {"il", "0"}, {"lv", "3"}});
    EXPECT_EQ(room.getRoomStatus(), RoomStatus::active);
    EXPECT_FALSE(rooms_.isPlacing());

    room.startCountdown(CountdownKind::upgrade, 60);
    refuse("build_upgrade_cancel_resp", "ret");
    // A refused cancellation leaves the countdown running, so the 60 seconds are still there.
    EXPECT_NEAR(rooms_.getCD("1"), 60, 1);

    room.endCountdown();
    room.updateWalls(484);
    refuse("build_update_resp", "state");
    // The record had no wall type, so the room began with 480; the refused 484 must give way to
    // it.
    EXPECT_EQ(room.getWallType(), 480);
}

TEST_F(RoomsTest, CountWithTheirNewLevelHoweverTheyReachedIt) {
    load({{"1", room(100, 20, 30)}});
    int told = 0;
    // The level is read inside the signal, so the room must have its new level before roomsChanged
    // is sent. Keep the registration in a variable, as the listener lasts no longer than it does.
    const engine::Registration listening = rooms_.roomsChanged.listen([&] { told = rooms_.getLevel("1"); });
    int level = 3;
    for (const char* const answer : {"build_upgrade_finished_resp", "build_upgrade_cd_resp"}) {
        rooms_.find("1")->startCountdown(CountdownKind::upgrade, 60);
        // Begins at the record's level 3, so the first answer brings 4 and the second 5.
        receive(answer, {{"bid", "1"}, {"ret", "0"}, {"lv", ++level}});
        EXPECT_EQ(told, level) << answer;
    }
}

// As after a sleep of the computer: the next upgrade is answered before the last one is known to be over.
TEST_F(RoomsTest, KeepTheBuilderWhoCameBeforeHeWasKnownToBeFree) {
    load({{"1", room(100, 20, 30)}, {"2", room(99, 40, 30)}});
    // Two upgrades run with a single builder, which the game has to accept because the server says
    // so.
    for (const char* const id : {"1", "2"})
        receive("build_upgrade_resp", {{"bid", id}, {"ret", "0"}, {"cd", 60}});
    receive("build_upgrade_finished_resp", {{"bid", "1"}, {"ret", "0"}, {"lv", 4}});
    // The first job is over, but the second still needs him; freeing him here would offer a
    // builder who is at work.
    EXPECT_EQ(Builders::getInstance().getIdleNum(), 0);
    receive("build_upgrade_finished_resp", {{"bid", "2"}, {"ret", "0"}, {"lv", 4}});
    EXPECT_EQ(Builders::getInstance().getIdleNum(), 1);
}

TEST_F(RoomsTest, FindNoPlaceWhereTheyDontFit) {
    load({{"1", room(100, 20, 30)}});
    receive("home_main_info", {{"rt", R"({["hm"]="100000",["hl"]="5",})"}});
    rooms_.createRoom(99);
    RoomView& desk = inHand();
    // The desk takes 4 by 4 tiles, here 28 to 31 by 38 to 41, and so overlaps the room's corner at
    // 28 and 29 by 38 and 39. A confirmation that fails leaves it in the hand, which its z shows.
    carry(desk, {28, 38});
    desk.pressed(RoomButton::confirm);
    EXPECT_EQ(desk.z(), 14400);
    // Shut in on all sides that it could look to.
    for (const Tile tile : {Tile{39, 51}, {41, 49}, {41, 54}, {44, 51}})
        Tiles::getInstance().setObjectType(tile, TileType::litter);
    // At 40, 50 the desk covers 40 to 43 by 50 to 53, and each piece of litter lies one tile
    // beyond one of its sides. Its own ground is free, yet no side is left for it to face.
    carry(desk, {40, 50});
    desk.pressed(RoomButton::confirm);
    EXPECT_EQ(desk.z(), 14400);
    rooms_.createRoom(100);
    // The address is compared, not the type: the desk must be the very same view, neither replaced
    // nor made anew.
    EXPECT_EQ(&inHand(), &desk) << "one thing at a time";
    desk.pressed(RoomButton::cancel);
    EXPECT_FALSE(rooms_.isPlacing());
}

// Wall to wall, and off the screen; where there is no place at all, the player hears how to make one.
TEST_F(RoomsTest, FindTheLastPlaceThereIs) {
    receive("home_main_info", {{"rt", R"({["hm"]="100000",["hl"]="5",})"}});
    auto& ground = Tiles::getInstance();
    // The only floor left is 10 wide and 14 deep: enough for a room of 10 by 10, with little
    // choice of where.
    const TileRect last{{20, 30}, {10, 14}};
    for (const Tile tile : ground.area()) {
        if (!last.contains(tile) && ground.getTileType(tile) == TileType::floor)
            ground.setObjectType(tile, TileType::device);
    }
    // The screen looks elsewhere, so a search limited to what is visible would find nothing.
    MapMgr::getInstance().moveToFocus(TileMgr::getInstance().tileToPixel({45, 60}));
    play(1);
    rooms_.createRoom(100);
    ASSERT_TRUE(rooms_.isPlacing());
    const Tile found = TileMgr::getInstance().positionToTile(inHand().position() + engine::Point{0, 8});
    EXPECT_TRUE(last.contains(found)) << found.x << ", " << found.y;
    rooms_.dropNew();

    // Five of the 14 rows are blocked, which leaves 9, one too few for the room.
    for (const Tile tile : TileRect{{20, 30}, {10, 5}}) ground.setObjectType(tile, TileType::device);
    ASSERT_FALSE(question_);
    rooms_.createRoom(100);
    play(0.1);
    EXPECT_FALSE(rooms_.isPlacing());
    EXPECT_TRUE(question_);
}

// Whoever builds where the game offers to has as many rooms as who measures.
TEST_F(RoomsTest, FillALandWithoutWastingIt) {
    receive("home_main_info", {{"rt", R"({["hm"]="100000",["hl"]="5",})"}});
    auto& ground = Tiles::getInstance();
    // 34 tiles hold three rooms of 10 side by side and 23 tiles hold two in depth, with 4 and 3
    // tiles to spare: six rooms when measured well.
    const TileRect land{{16, 20}, {34, 23}};
    for (const Tile tile : ground.area()) {
        if (!land.contains(tile) && ground.getTileType(tile) == TileType::floor)
            ground.setObjectType(tile, TileType::device);
    }
    MapMgr::getInstance().moveToFocus(TileMgr::getInstance().tileToPixel({30, 34}));
    play(1);
    int placed = 0;
    // Runs until createRoom finds no place and leaves the hand empty. Each offer is dropped and
    // its tiles are marked by hand, so no server answer is needed and the next search sees the
    // ground as taken.
    for (rooms_.createRoom(100); rooms_.isPlacing(); rooms_.createRoom(100)) {
        const Tile found = TileMgr::getInstance().positionToTile(inHand().position() + engine::Point{0, 8});
        rooms_.dropNew();
        for (const Tile tile : TileRect{found, {10, 10}}) ground.setObjectType(tile, TileType::room);
        ++placed;
    }
    EXPECT_GE(placed, 6);
}

// All that opens before the next land does, wherever it is offered, with furniture in between; and with the
// doors that the game advises, one more of what is used most.
TEST_F(RoomsTest, FindTheirPlaceOnTheFirstLandUntilTheNextOpens) {
    receive("home_main_info", {{"rt", R"({["hm"]="9000000",["hl"]="10",})"}});
    auto& ground = Tiles::getInstance();
    const auto offered = [&](const engine::Node& held) {
        return TileMgr::getInstance().positionToTile(held.position() + engine::Point{0, 8});
    };
    std::vector<int> furniture;
    for (const DeviceRow& row : DeviceRow::all()) {
        if (row.tp == 4 && row.unlock_lv <= 10) furniture.push_back(row.id);
    }
    const std::vector kinds{99, 100, 200, 300, 302, 101, 201, 102, 103}, more{99, 100, 200};
    for (int hospital = 0; hospital < 12; ++hospital) {
        // Every other hospital takes the advised doors and gets the three additional types, 12
        // rooms instead of 9; the rest choose their doors at random.
        const bool follows_advice = hospital % 2;
        std::vector<int> types = kinds;
        // Inserted after the first four, so the second 99, 100 and 200 compete for land with the
        // rooms that follow them.
        if (follows_advice) types.insert(types.begin() + 4, more.begin(), more.end());
        std::vector<std::pair<TileRect, TileType>> stands;
        // Keeps a record of everything marked, since the end of each round has to turn exactly
        // these tiles back into floor.
        const auto put = [&](TileRect there, TileType kind) {
            stands.emplace_back(there, kind);
            for (const Tile tile : there) ground.setObjectType(tile, kind);
        };
        std::vector<TileRect> desks;
        TilePath doors;
        for (const int type : types) {
            SCOPED_TRACE(type);
            rooms_.createRoom(type);
            ASSERT_TRUE(rooms_.isPlacing());
            const TileRect there{offered(inHand()), isReception(type) ? Tile{4, 4} : Tile{10, 10}};
            // The place is read before this, as the held view goes away here. From now on the
            // tiles marked by put stand for the room.
            rooms_.dropNew();
            if (isReception(type)) {
                desks.push_back(there);
                put(there, TileType::room);
                // A desk has no doorway and gets no furniture beside it; it is only remembered for
                // the check of what the walls hide.
                continue;
            }
            // These tiles, x 16 to 21 and y 44 to 47, contain 16, 45, where the paths to all doors
            // start below.
            for (const Tile on_the_way_in : TileRect{{16, 44}, {6, 4}})
                ASSERT_FALSE(there.contains(on_the_way_in));
            for (const TileRect desk : desks) {
                for (const Tile tile : desk) {
                    for (int before = 1; before <= hidden_by_walls; ++before)
                        ASSERT_FALSE(there.contains(tile - Tile{before, before})) << "hides a desk";
                }
            }
            const auto sides = availableSides(ground, type, there);
            ASSERT_FALSE(sides.empty());
            const Side advised = doorOfPlot(there.start);
            // The advice is taken only if that side is free, so the round can go on with a usable
            // door even when the expectation below fails.
            const Side door = follows_advice && std::ranges::count(sides, advised)
                                  ? advised
                                  : engine::random().oneOf(sides);
            EXPECT_TRUE(!follows_advice || door == advised);
            const Doorway doorway = doorwayOf(type, there, door);
            put(doorway.front, TileType::door_front);
            put(there, TileType::room);
            doors.push_back(doorway.enter);

            for (int thing = 0; thing < 2; ++thing) {
                const int device = engine::random().oneOf(furniture);
                auto& devices = DeviceMgr::getInstance();
                devices.addItem(device, false);
                ASSERT_TRUE(devices.isPlacing());
                // The held device must be read before dropNew, and only after the assertion that
                // there is one.
                const Tile beside = offered(*devices.held());
                devices.dropNew();
                put({beside, footprintOfDevice(device, {}).size}, TileType::device);
            }
        }
        // Checked when everything stands, because a room or device placed later can block the way
        // to an earlier door.
        for (const Tile door : doors) EXPECT_TRUE(ground.findPath({16, 45}, door));
        for (const auto& [there, kind] : stands) {
            // Without this the next hospital would start on built-up land.
            for (const Tile tile : there) ground.setObjectType(tile, TileType::floor);
        }
    }
}

// Each plan lies where the game offers its room, and whoever holds one taps another place.
TEST_F(RoomsTest, AreOfferedOnTheirPlansAndGoToTheOneThatIsTapped) {
    receive("home_main_info", {{"rt", R"({["hm"]="100000",["hl"]="5",})"}});
    FloorPlans::getInstance().begin();
    const auto held_over = [&] {
        return TileMgr::getInstance().positionToTile(inHand().position() + engine::Point{0, 8});
    };
    const Tile planned = FloorPlans::placesFor(100).front(), other = FloorPlans::placesFor(200).front();
    rooms_.createRoom(100);
    EXPECT_EQ(held_over(), planned);
    // The middle of a plan of 10 by 10 tiles, so the tap falls well inside it.
    const engine::Point middle = TileMgr::getInstance().tileToPixel(other + Tile{5, 5});
    MapMgr::getInstance().moveToFocus(middle);
    // The map glides to its focus; the point is turned into screen coordinates only afterwards,
    // since the tap has to land where the plan is then seen.
    play(2);
    for (const auto phase : {engine::Touch::Phase::began, engine::Touch::Phase::ended})
        engine::stage().touch(0, phase, MapMgr::getInstance().getMap()->toScreen(middle));
    // The held room is of type 100 and the plan belongs to 200: any free plan that is tapped
    // attracts it.
    EXPECT_EQ(held_over(), other);
}

// Somebody taps "confirm" while another finger still holds the room at the screen's border.
TEST_F(RoomsTest, StayWhereTheyWerePutDown) {
    receive("home_main_info", {{"rt", R"({["hm"]="100000",["hl"]="5",})"}});
    rooms_.createRoom(100);
    RoomView& room = inHand();
    carry(room, {30, 40});
    using engine::Touch;
    const engine::Point border{950, 320};
    // No end of this touch follows, so the finger is still down at the border when the room is
    // confirmed.
    for (const auto phase : {Touch::Phase::began, Touch::Phase::moved})
        room.touched({phase, 1, border, border, border, false});
    room.pressed(RoomButton::confirm);
    const engine::Point place = room.position();
    // Time in which the map would move on and take the room along if the drag had not ended with
    // the confirmation.
    play(1);
    EXPECT_EQ(room.position(), place);
}

// The map moves on under a finger that rests at the border.
TEST_F(RoomsTest, HearOfTheGroundThatComesUnderThem) {
    auto& held = MapMgr::getInstance().getMap()->add<engine::Node>();
    Tile known;
    PlacingDrag drag(held, [&] { known = drag.tile(); });
    drag.standInView();
    using enum engine::Touch::Phase;
    drag.touched({.phase = began, .position = {480, 320}});
    drag.touched({.phase = moved, .position = {930, 320}, .tap = false});
    const Tile before = drag.tile();
    // No further touch arrives: the tile changes only because the map moves under the resting
    // finger. The callback has to run for that too, after the tile has changed, or known would lag
    // behind.
    play(6);
    EXPECT_NE(drag.tile(), before);
    EXPECT_EQ(known, drag.tile());
}

// The map is still moving on when the finger lifts.
TEST_F(RoomsTest, StayWhereTheFingerLeavesThem) {
    auto& held = MapMgr::getInstance().getMap()->add<engine::Node>();
    PlacingDrag drag(held, [] {});
    drag.standInView();
    using enum engine::Touch::Phase;
    drag.touched({.phase = began, .position = {480, 320}});
    drag.touched({.phase = moved, .position = {930, 320}, .tap = false});
    // Just long enough for the map to start moving, so the finger lifts in the middle of it.
    play(0.2);
    drag.touched({.phase = ended, .position = {930, 320}, .tap = false});
    // Taken right after the finger lifts; whatever the map still does in the next second must not
    // shift the node on it.
    const engine::Point place = held.position();
    play(1);
    EXPECT_EQ(held.position(), place);
}

TEST_F(RoomsTest, StayInSightWhenTheMouseLeavesTheWindow) {
    auto& held = MapMgr::getInstance().getMap()->add<engine::Node>();
    PlacingDrag drag(held, [] {});
    drag.standInView();
    using enum engine::Touch::Phase;
    drag.touched({.phase = began, .position = {480, 320}});
    // An x of 1900 lies far outside the window, as happens when the mouse is dragged out of it.
    // The held node may pass the edge by less than one tile's width.
    drag.touched({.phase = moved, .position = {1900, 320}, .tap = false});
    drag.touched({.phase = ended, .position = {1900, 320}, .tap = false});
    const float tile = TileMgr::getInstance().getTileSize().width;
    EXPECT_LT(held.toScreen({0, 0}).x, engine::stage().size().width + tile);
}

TEST_F(RoomsTest, FollowTheFirstFingerAlone) {
    PlacingDrag drag(MapMgr::getInstance().getMap()->add<engine::Node>(), [] {});
    drag.standInView();
    const Tile before = drag.tile();
    using enum engine::Touch::Phase;
    drag.touched({.phase = began, .finger = 1, .position = {480, 320}});
    drag.touched({.phase = began, .finger = 2, .position = {300, 320}});
    // The second finger moves by 100, as much as the first one does below, so only its being
    // second can be why nothing happens.
    drag.touched({.phase = moved, .finger = 2, .position = {400, 320}, .tap = false});
    EXPECT_EQ(drag.tile(), before);
    drag.touched({.phase = moved, .finger = 1, .position = {580, 320}, .tap = false});
    const Tile after = drag.tile();
    EXPECT_NE(after, before);
    drag.touched({.phase = ended, .finger = 1, .position = {580, 320}, .tap = false});
    // The first finger has gone, but the second does not take its place, though it is still down.
    drag.touched({.phase = moved, .finger = 2, .position = {300, 320}, .tap = false});
    EXPECT_EQ(drag.tile(), after);
}

TEST_F(RoomsTest, AreRearrangedOrComeBackWhereTheyWere) {
    constexpr auto kind = interfaces::ItemType::room;
    auto& editor = EditorData::getInstance();
    load({{"1", room(100, 20, 30, {{"w", "483"}})}, {"2", room(99, 40, 30)}, {"3", room(303, 30, 45)}});
    EXPECT_EQ(rooms_.readiness(), RoomMgr::Readiness::ready);
    // Set before pack: while the land is being rearranged, the rooms go to the editor and no
    // answers of the server are awaited.
    app().isModify = true;

    rooms_.pack();
    play(1);
    EXPECT_EQ(editor.get(kind).size(), 3);
    EXPECT_TRUE(rooms_.getAllRooms().empty());
    EXPECT_EQ(at({20, 30}), TileType::floor);

    // One has a new place, the next one is still in the hand: all return.
    EXPECT_EQ(editor.remove(kind, 100), "1");
    carry(inHand(), {30, 40});
    inHand().pressed(RoomButton::confirm);
    EXPECT_TRUE(rooms_.isWaitingDoor());
    rooms_.find("1")->view().doorChosen(Side::left);
    // The door ends the move at once, with no message from the server in between.
    EXPECT_FALSE(rooms_.isMoving());
    EXPECT_EQ(editor.remove(kind, 99), "2");
    EXPECT_TRUE(rooms_.isMoving());
    // Takes back room 1 from its new place, room 2 from the hand and room 3 from the editor. Wall,
    // level and tile must be those from before pack, and the ground at 30, 40 must be floor again.
    editor.rebuild();
    EXPECT_EQ(rooms_.find("1")->getRoomTile(), (Tile{20, 30}));
    EXPECT_EQ(rooms_.find("1")->getWallType(), 483);
    EXPECT_EQ(rooms_.find("2")->getRoomLevel(), 3);
    EXPECT_EQ(rooms_.getAllRooms().size(), 3);
    EXPECT_EQ(at({30, 40}), TileType::floor);
}

TEST_F(RoomsTest, OfAnotherPlayerAreOnlyLookedAt) {
    app().isMyCity = false;
    // Room 9 is left out, as its i is 1. Room 7 stands finished despite its 50 seconds, and the
    // door given for room 8 is not kept.
    receive("get_person_build_resp",
            {{"rs", serialize(Value{{"7", room(100, 20, 30, {{"i", "0"}, {"cd", "50"}})},
                                    {"8", room(99, 40, 30, {{"i", "0"}, {"d", "b"}})},
                                    {"9", room(99, 40, 40, {{"i", "1"}})}})}});
    play(1);
    EXPECT_EQ(rooms_.getAllRooms().size(), 2);
    EXPECT_EQ(rooms_.find("7")->getRoomStatus(), RoomStatus::active);
    // The desk looks to the first side that is free there.
    EXPECT_EQ(rooms_.find("8")->getRoomDoor(), Side::front);
    EXPECT_EQ(at({19, 34}), TileType::floor) << "nobody builds before its door";
    // Nothing can be built on another player's land, so the call leaves the hand empty.
    rooms_.createRoom(99);
    EXPECT_FALSE(rooms_.isPlacing());
}

// Most of it stands above its ground.
TEST_F(RoomsTest, TheRescueMachineCanBeTappedAllOver) {
    load({{"1", room(303, 30, 45)}});
    app().isMyCity = false;
    int opened = 0;
    // Lets go of the fixture's listener first, so the one below alone hears of the windows and
    // just counts them.
    asked_ = {};
    const auto asked = ClientEvents::getInstance().listen<ShowWindow>([&](const ShowWindow&) { ++opened; });
    const RoomView& machine = rooms_.find("1")->view();
    MapMgr::getInstance().moveToFocus(machine.position());
    play(1);
    tap(machine.toScreen({64, 100}));
    play(0.5);
    EXPECT_EQ(opened, 1);
}

// Its walls too; what stands before them comes first.
TEST_F(RoomsTest, ATapMeansWhatOneSeesThere) {
    load({{"1", room(100, 20, 30)}, {"2", room(100, 32, 30)}});
    // Returns the id of the room that a tap selects, or an empty string if none is. The tap opens
    // a panel of buttons, but the panel does not say whose it is; so both rooms get a callback
    // that notes their id, and then every move button found on the map is clicked.
    const auto tapped = [&](engine::Point place) {
        MapMgr::getInstance().moveToFocus(place);
        play(1);
        tap(MapMgr::getInstance().getMap()->toScreen(place));
        play(0.5);
        std::string shown;
        for (const char* id : {"1", "2"}) {
            rooms_.find(id)->view().pressed = [&shown, id](RoomButton) { shown = id; };
        }
        for (engine::Node* node : MapMgr::getInstance().getMap()->children()) {
            if (auto* move = dynamic_cast<engine::Button*>(node->find("move"))) move->click();
        }
        // A panel left open would answer for the wrong room at the next tap.
        rooms_.hidePanel();
        return shown;
    };
    const engine::Point near = rooms_.find("1")->view().position(), far = rooms_.find("2")->view().position();
    EXPECT_EQ(tapped(near + engine::Point{40, 175}), "1") << "its wall, before the floor of the other";
    EXPECT_EQ(tapped(far + engine::Point{0, 40}), "2");
    EXPECT_EQ(tapped(far + engine::Point{-60, 165}), "2") << "its wall, before the meadow";
}

// In the left half of the room, the doors in front and behind stand above each other, and the sign of the
// near one reaches up to the far one.
TEST_F(RoomsTest, ADoorIsChosenByItselfOrByItsSign) {
    receive("home_main_info", {{"rt", R"({["hm"]="100000",["hl"]="5",})"}});
    rooms_.createRoom(100);
    RoomView& room = inHand();
    carry(room, {30, 40});
    room.pressed(RoomButton::confirm);
    Side chosen = Side::none;
    // Replaces what the view would do with the chosen door. The choice thus stays open and all
    // four taps meet the same room in the same state.
    room.doorChosen = [&](Side side) { chosen = side; };
    MapMgr::getInstance().moveToFocus(room.position() + engine::Point{0, 80});
    play(1);
    // Places are counted from the room's position. The sign of the front door is tapped at 110 and
    // the far door at 150, almost one above the other, so a sign that reached too far would take
    // the tap meant for the left door.
    for (const auto& [place, side] : {std::pair{engine::Point{80, 60}, Side::front},
                                      {engine::Point{88, 110}, Side::front},
                                      {engine::Point{72, 150}, Side::left},
                                      {engine::Point{72, 205}, Side::left}}) {
        tap(room.toScreen(place));
        EXPECT_EQ(chosen, side);
    }
}

// The doors may be on the wrong sides there, or the player thinks better of it.
TEST_F(RoomsTest, CanBeTakenUpAgainBeforeTheyHaveADoor) {
    receive("home_main_info", {{"rt", R"({["hm"]="100000",["hl"]="5",})"}});
    rooms_.createRoom(100);
    RoomView& room = inHand();
    // Twice and at two places, so that going back leaves the room able to be carried, confirmed
    // and taken up again.
    for (const Tile place : {Tile{30, 40}, Tile{25, 40}}) {
        carry(room, place);
        room.pressed(RoomButton::confirm);
        EXPECT_EQ(rooms_.carried()->getRoomStatus(), RoomStatus::choosingDoorNew);
        room.pressed(RoomButton::cancel);
        // The first cancel gives up only the choice of the door; it takes a second one, below, to
        // give up the room.
        EXPECT_EQ(rooms_.carried()->getRoomStatus(), RoomStatus::creating);
    }
    room.pressed(RoomButton::cancel);
    EXPECT_FALSE(rooms_.isPlacing());
}

// What is missing for a room is asked for first: the question, with what it says in gems and money.
// Also those of a level that was passed with the next one.
TEST_F(RoomsTest, AreNewWhenTheirLevelIsReached) {
    const auto reach = [](const char* level) {
        receive("home_main_info", {{"rt", serialize(Value{{"hl", level}})}});
    };
    reach("8");
    auto& news = NewRoomTypes::getInstance();
    // The first level heard of is where the player already stands, so nothing counts as new.
    EXPECT_EQ(news.count(), 0);
    reach("12");
    EXPECT_TRUE(news.isNew(103) && news.isNew(202));
    // What was new at 12 is no longer so at the next level, even if nobody looked at it.
    reach("13");
    EXPECT_EQ(news.count(), 0);
}

TEST_F(RoomsTest, AreOfferedForWhatThePlayerHas) {
    // Sets what the player owns, forgets the last question and asks for the room. The 0.3 seconds
    // let the question appear.
    const auto want = [&](int type, const char* money, const char* gems) {
        receive("home_main_info", {{"rt", serialize(Value{{"hm", money}, {"hg", gems}})}});
        question_.reset();
        rooms_.createRoom(type);
        play(0.3);
    };
    want(105, "10000", "500");
    ASSERT_TRUE(question_);
    // The player has 10000 and 50000 are missing, for which 167 gems are asked. Agreeing puts the
    // room into the hand at once.
    EXPECT_EQ(question_->needGems, 167);
    EXPECT_EQ(question_->needMoney, 50000);
    EXPECT_FALSE(rooms_.isPlacing());
    question_->callBack();
    EXPECT_TRUE(rooms_.isPlacing());
    rooms_.dropNew();

    // One gem fewer than the 167 needed, so no purchase is offered, and the title speaks of coins
    // although gems are short as well.
    want(105, "10000", "166");
    ASSERT_TRUE(question_);
    EXPECT_FALSE(question_->needGems);
    constexpr int not_enough_coins = 600002;
    EXPECT_EQ(question_->title, getlang(not_enough_coins)) << "coins are what it costs";

    // The only builder is busy: the rest of that countdown is for sale.
    connect();
    // Loading plays 0.3 seconds, so about a minute of the 61 seconds is left when the room is
    // asked for.
    load({{"1", room(99, 20, 30, {{"cd", "61"}})}});
    want(100, "10000", "50");
    ASSERT_TRUE(question_);
    EXPECT_EQ(question_->needGems, 8);
    question_->callBack();
    // Unlike coins, the builder's time is free only when the server says so; until then the wanted
    // room is remembered, and the answer brings it into the hand.
    EXPECT_FALSE(rooms_.isPlacing());
    receive("build_killcd_resp", {{"id", "1"}, {"state", "1"}});
    EXPECT_TRUE(rooms_.isPlacing()) << "the room that waited for a builder";
}

}  // namespace
