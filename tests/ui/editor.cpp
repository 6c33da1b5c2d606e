/*
 * Plays a small hospital through the layout editor, pressing the buttons a player would press, and
 * compares the rooms, the devices and the tray with what was there before. Work starts with
 * onOpen, which asks a question; only a yes sets isModify, and then things are lifted, set down or
 * packed into the tray. It ends with "done", which saves, or with "quit", which brings the old
 * layout back. Several tests then restart or load anew, so that they see what was really kept and
 * not just what the screen shows. The managers are singletons shared by the tests and the game.
 */
#include "net/interfaces/editor.h"
#include "app/agreement.h"
#include "app/config/dialog_id.h"
#include "app/devices/device_mgr.h"
#include "app/editor/editor_data.h"
#include "app/life/on_show.h"
#include "app/people/live_hospital.h"
#include "app/placing/warehouse.h"
#include "app/progress/tutorial.h"
#include "app/server_link.h"
#include "app/staff/lessons.h"
#include "app/staff/staff_roster.h"
#include "app/views/attention.h"
#include "app/views/waiting_veil.h"
#include "app/views/windows.h"
#include "building_game.h"
#include "data/device_types.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "hospital/rooms.h"
#include "net/interfaces.h"
#include "net/server_messages.h"
#include "temporary_folder.h"
#include "ui/contests/stage_ends.h"
#include "ui/windows/dialog_manager.h"

namespace {

using interfaces::ItemType;
using Obstacle = EditorData::Obstacle;

// A hospital with a room, a desk, three plants and a member of staff, which the player rearranges.
class EditorTest : public BuildingGame {
 protected:
    // Each build is followed by play(60), so the room and the desk have had their time before the
    // next thing is begun. The three plants stand side by side on row 40, at x 36, 37 and 38, and
    // the tests find them by these tiles.
    void SetUp() override {
        give({{server::Count::money, 500000}});
        room_ = build(100, {20, 30}, Side::front);
        play(60);
        desk_ = build(99, {36, 30}, Side::none);
        play(60);
        for (const int x : {36, 37, 38}) plant({x, 40});
        ASSERT_EQ(devices().getAllDevices().size(), 3);
        // Once a plant is set down, another one is offered in the hand. It has to be awaited
        // before it can be dropped; otherwise it would turn up during the test and count as
        // something being placed.
        until([] { return devices().isPlacing(); });
        devices().dropNew();
    }

    static DeviceMgr& devices() { return DeviceMgr::getInstance(); }
    static EditorData& data() { return EditorData::getInstance(); }
    static interfaces::Editor& editor() { return *Services::get<interfaces::Editor>(); }

    // Tells the held device from those standing on the map by its z of 14400. Something must be in
    // the hand when this is called, as the result is dereferenced without a look.
    static DeviceView& heldDevice() {
        DeviceView* held = nullptr;
        for (engine::Node* node : MapMgr::getInstance().getMap()->children()) {
            if (auto* view = dynamic_cast<DeviceView*>(node); view && view->z() == 14400) held = view;
        }
        return *held;
    }
    // Goes the player's way: the view is moved and then its confirm button is pressed, so the
    // game's own check of the place applies. The 8 taken from y belongs to the position of a
    // device on its tile.
    static void put(DeviceView& view, Tile to) {
        view.setPosition(TileMgr::getInstance().tileToPixel(to) - engine::Point{0, 8});
        view.pressed(DeviceButton::confirm);
    }
    void plant(Tile to) {
        // The number of devices is taken before anything is in the hand, and the plant counts as
        // bought only when that number has grown. A plant still carried from the last purchase is
        // used first, so addItem is needed only with an empty hand.
        const std::size_t before = devices().getAllDevices().size();
        agreeTo({.money = 100'000});
        if (!devices().carried()) devices().addItem(400, false);
        put(heldDevice(), to);
        EXPECT_TRUE(until([&] { return devices().getAllDevices().size() > before; }));
    }
    // Looks at the whole footprint, so any tile a device covers will find it. A free tile gives an
    // empty text, which differs from every id the tests compare it with.
    static std::string deviceAt(Tile tile) {
        for (const auto& [id, device] : devices().getAllDevices()) {
            if (device->footprint().contains(tile)) return id;
        }
        return "";
    }
    // A room that is gone, or lies in the tray, gives the default tile, so the comparison in a
    // test fails instead of the test crashing.
    static Tile placeOf(const std::string& room) {
        const Room* const found = rooms().find(room);
        return found ? found->getRoomTile() : Tile{};
    }

    // Presses a button of the editor, and says yes to its question.
    void pressAndAgree(const char* button) {
        press(button);
        // The question needs a frame to come into the scene, and yes looks for it there at once.
        frame(0);
        yes();
    }
    void yes() {
        engine::Node* const box = engine::stage().scene().find("choices");
        ASSERT_TRUE(box) << "nobody asks";
        // Agreeing is the first of the choices. The cast to a reference throws if that child is no
        // button, so a changed box is noticed here.
        press(dynamic_cast<engine::Button&>(*box->children().front()));
        frame(0);
    }
    // News is read first, so that nothing else lies in front of the question. The status is
    // already true while the player is being asked, but isModify follows only after the yes; tests
    // of a refusal rely on that difference.
    void begin() {
        readNews();
        editor().onOpen();
        ASSERT_TRUE(editor().status());
        frame(0);
        yes();
        ASSERT_TRUE(app().isModify);
    }
    void beginAndMoveTheRoom() {
        begin();
        rooms().find(room_)->enabledMoving();
        // The put of this class takes a device and hides the one for rooms, so the base has to be
        // named.
        BuildingGame::put(inHand(), {20, 45}, Side::back);
    }
    void packAll() {
        pressAndAgree("packall");
        // The rooms go first, perhaps only after some time, and the devices are looked at one
        // frame later.
        EXPECT_TRUE(until([] { return rooms().getAllRooms().empty(); }));
        frame(0);
        EXPECT_TRUE(devices().getAllDevices().empty());
    }
    void takeRoom(int type, Tile to, Side door) {
        // The tray is asked by type and not by id: with one room of each type, that is the very
        // room packed before.
        data().remove(ItemType::room, type);
        BuildingGame::put(inHand(), to, door);
    }
    void restart() {
        close();
        open();
    }

    // Ids are texts in the game but numbers in the database, hence the stoll wherever a test
    // writes to a table.
    std::string room_, desk_;
};

TEST_F(EditorTest, WhatFindsANewPlaceStandsThereAfterARestart) {
    begin();
    EXPECT_FALSE(OnShow::getInstance().hospital()) << "everybody has left";
    // The room has to move first: the plant goes to {22, 32}, which the room covers as long as it
    // stands at {20, 30}.
    rooms().find(room_)->enabledMoving();
    BuildingGame::put(inHand(), {20, 45}, Side::back);
    const std::string plant = deviceAt({36, 40});
    devices().find(plant)->view().pressed(DeviceButton::move);
    // To where the room was.
    put(heldDevice(), {22, 32});
    pressAndAgree("done");
    ASSERT_TRUE(until([] { return !editor().status(); }));
    EXPECT_TRUE(until([] { return OnShow::getInstance().hospital() != nullptr; })) << "nobody comes back";
    // The first round sees what the game shows after saving, the second what the server hands out
    // after a restart.
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(placeOf(room_), (Tile{20, 45}));
        EXPECT_EQ(rooms().find(room_)->getRoomDoor(), Side::back);
        EXPECT_EQ(deviceAt({22, 32}), plant);
        restart();
    }
}

// What speaks against it may come up while the player is being asked.
TEST_F(EditorTest, DoesNotBeginOverSomethingThatHasBegunMeanwhile) {
    editor().onOpen();
    ASSERT_TRUE(editor().status());
    frame(0);
    // The question is still open when this device comes into the hand, so the yes itself has to
    // check again and not rely on what onOpen found.
    devices().addItem(400, false);
    yes();
    EXPECT_FALSE(app().isModify);
    EXPECT_FALSE(editor().status());
    // With the hand empty the editor starts as usual, so the refusal has left nothing behind.
    devices().dropNew();
    begin();
}

// The server's word on a challenge that is over may come late.
TEST_F(EditorTest, DoesNotBeginUnderTheEndOfAChallenge) {
    readNews();
    editor().onOpen();
    frame(0);
    // Comes between the question and the yes, so the check made on opening can't have seen it.
    showStageLost({.stage = {.cur_step = 1}});
    yes();
    EXPECT_FALSE(app().isModify);
    EXPECT_FALSE(editor().status());
}

// Its buttons would lie over it.
TEST_F(EditorTest, WhatNobodyHasAskedForWaitsForItsEnd) {
    const auto isOpen = [] { return DialogManager::getInstance().isOpen(DialogId::patient_limit); };
    constexpr int last_step = 70029;
    Tutorial::getInstance().reach(last_step);
    begin();
    Attention::getInstance().tell(News::limit, [] {
        openWindow(DialogId::patient_limit);
        return nullptr;
    });
    play(5);
    EXPECT_FALSE(isOpen());
    pressAndAgree("quit");
    // Other windows and news may be waiting in front of this one. Each round clears them and plays
    // on, for thirty rounds at most, and stops before it would close the window it waits for.
    for (int second = 0; second < 30 && !isOpen(); ++second) {
        DialogManager::getInstance().hideDialog();
        readNews();
        play(5);
    }
    EXPECT_TRUE(isOpen());
}

TEST_F(EditorTest, WaitsForADeviceThatIsBeingStored) {
    devices().find(deviceAt({36, 40}))->view().pressed(DeviceButton::store);
    editor().onOpen();
    // Storing isn't finished when the button has been pressed. Until the devices are settled the
    // editor refuses without asking, and begin works only after that.
    EXPECT_FALSE(editor().status());
    ASSERT_TRUE(until([] { return devices().isSettled(); }));
    begin();
}

TEST_F(EditorTest, OnlyOneThingOutOfTheTrayIsInTheHand) {
    begin();
    packAll();
    // The tray holds three plants. One is taken, then the room, which sends the plant back: no
    // device is out and the tray has three again. Taking a plant once more sends the room back,
    // leaving one device out and no room.
    data().remove(ItemType::device, 400);
    data().remove(ItemType::room, 100);
    EXPECT_TRUE(devices().getAllDevices().empty());
    EXPECT_EQ(data().get(ItemType::device).at(400).at(0).size(), 3u);
    data().remove(ItemType::device, 400);
    EXPECT_EQ(devices().getAllDevices().size(), 1u);
    EXPECT_FALSE(rooms().find(room_));
}

TEST_F(EditorTest, NothingIsPickedUpWhileARoomWaitsForItsDoor) {
    begin();
    rooms().find(room_)->enabledMoving();
    ASSERT_TRUE(until([] { return rooms().isPlacing(); }));
    // With Side::none the room has a place but no door yet, which is the state between the two
    // steps of placing.
    BuildingGame::put(inHand(), {20, 45}, Side::none);
    ASSERT_TRUE(rooms().isWaitingDoor());
    // Both presses have to be ignored: the desk stays active and no device is lifted, since the
    // room still holds the hand.
    rooms().find(desk_)->view().pressed(RoomButton::move);
    devices().find(deviceAt({36, 40}))->view().pressed(DeviceButton::move);
    frame(0);
    EXPECT_EQ(status(desk_), RoomStatus::active);
    EXPECT_FALSE(devices().isPlacing());
}

// However long the server takes: what it then says would not be what one sees.
TEST_F(EditorTest, NobodyLeavesWhileTheLayoutIsBeingSaved) {
    begin();
    devices().find(deviceAt({36, 40}))->view().pressed(DeviceButton::move);
    put(heldDevice(), {22, 42});
    press("done");
    frame(0);
    press(dynamic_cast<engine::Button&>(*engine::stage().scene().find("choices")->children().front()));
    // These 48 frames of 0.25 make twelve seconds, given to the engine directly and not through
    // play or until. The veil has to last through all of them, and goes only when the saving has
    // ended.
    for (int i = 0; i < 48; ++i) engine_->frame(0.25);
    EXPECT_TRUE(WaitingVeil::getInstance().showing());
    EXPECT_TRUE(until([] { return !editor().status() && !WaitingVeil::getInstance().showing(); }));
}

TEST_F(EditorTest, LeavesEverythingAsItWasWhenThePlayerLeaves) {
    begin();
    packAll();
    EXPECT_EQ(data().get(ItemType::device).at(400).at(0).size(), 3);
    takeRoom(100, {20, 45}, Side::back);
    // The next plant is offered beside the last.
    data().remove(ItemType::device, 400);
    put(heldDevice(), {22, 32});
    // Another plant is in the hand when the player quits, so leaving has to clear the hand as well
    // as the tray.
    EXPECT_TRUE(devices().isPlacing());
    pressAndAgree("quit");
    EXPECT_FALSE(editor().status());
    EXPECT_EQ(placeOf(room_), (Tile{20, 30}));
    EXPECT_EQ(rooms().find(room_)->getRoomDoor(), Side::front);
    EXPECT_EQ(placeOf(desk_), (Tile{36, 30}));
    // Only asks that each tile has a plant again, not which of the three it is.
    for (const int x : {36, 37, 38}) EXPECT_FALSE(deviceAt({x, 40}).empty()) << x;
    EXPECT_FALSE(devices().isPlacing());
    editor().onOpen();
    EXPECT_FALSE(editor().status()) << "the staff is still on its way";
}

// Without them, no button that sends somebody somewhere would do what it says.
TEST_F(EditorTest, ThePlayerGoesOnWhenTheStaffIsBack) {
    playOverLine();
    play(1);
    for (const char* const way_out : {"quit", "done"}) {
        // A failed ASSERT inside begin only returns from begin. This wrapper ends the test too,
        // instead of pressing buttons of an editor that isn't open.
        ASSERT_NO_FATAL_FAILURE(begin());
        // Slowed only after the editor has begun, so that just the way out is late. It goes back
        // to 0 below, before the next round begins.
        line_->delay = 2;
        pressAndAgree(way_out);
        // The work is over before the staff is back: isModify falls first, and the veil covers the
        // time between.
        ASSERT_TRUE(until([] { return !app().isModify; }));
        frame(0.25);
        EXPECT_TRUE(WaitingVeil::getInstance().showing()) << way_out;
        ASSERT_TRUE(until([] { return !WaitingVeil::getInstance().showing(); }));
        EXPECT_TRUE(LiveHospital::getInstance().isStaffThere()) << way_out;
        line_->delay = 0;
        play(6);
    }
}

// Nobody is there any more who would open it again.
TEST_F(EditorTest, ARoomKeepsNothingOfWhatWentOnInIt) {
    Room& room = *rooms().find(room_);
    shutRoom(*OnShow::getInstance().own(), OnShow::getInstance().rooms.idOf(room_),
             hospital::Room::Shut::coffin, 60);
    room.view().showIcuStop(1, true);
    play(1);
    // Makes sure there is something to clear, as the checks after begin would otherwise prove
    // nothing.
    ASSERT_TRUE(room.getAdditionalStatus());
    begin();
    EXPECT_FALSE(room.getAdditionalStatus());
    EXPECT_FALSE(room.view().find("stop_care"));
}

TEST_F(EditorTest, IsntSavedBeforeEverythingHasItsPlace) {
    begin();
    packAll();
    takeRoom(100, {20, 45}, Side::back);
    EXPECT_EQ(data().obstacle(), Obstacle::unplaced) << "a desk is in the tray";
    takeRoom(99, {36, 30}, Side::none);
    EXPECT_EQ(data().obstacle(), Obstacle::none) << "plants may go into the warehouse";
    // Hands the game a server's answer without asking the server. With no space left, the same
    // plants in the tray that were no obstacle a moment ago now are one.
    ServerMessages::getInstance().dispatch("get_storage_resp", {{"n", "0"}});
    EXPECT_EQ(data().obstacle(), Obstacle::warehouse_full);
    data().remove(ItemType::device, 400);
    // The warehouse is still full here, so what is in the hand is named before the lack of space.
    EXPECT_EQ(data().obstacle(), Obstacle::unplaced) << "one is in the hand";
}

TEST_F(EditorTest, WhatIsLeftInTheTrayFindsAPlaceInTheWarehouse) {
    begin();
    // Without an id every device goes into the tray; the rooms stay, so nothing but plants is left
    // unplaced.
    devices().pack();
    pressAndAgree("done");
    ASSERT_TRUE(until([] { return !editor().status(); }));
    EXPECT_EQ(devices().getStoredDevices().at(400).size(), 3);
}

// Only the layout editor moves a room in which somebody learns: the student finds it.
TEST_F(EditorTest, AStudentKeepsItsLesson) {
    constexpr int specialist = 13000;
    give({{server::Count::level, 19}, {server::item(specialist), 1}});
    const std::string study = build(study_room, {20, 50}, Side::front);
    doze(buildTime(study_room));
    play(1);
    ASSERT_TRUE(until([&] { return status(study) == RoomStatus::active; }));
    // The roster is searched by kind, as the id of the new member isn't known beforehand. The
    // result is used unchecked, so the gift above must have arrived.
    auto& members = StaffRoster::getInstance().getMembers();
    const std::string member = std::ranges::find_if(members, [](const auto& one) {
                                   return one.second.kind->id == specialist;
                               })->first;
    agreeTo({.money = 100'000});
    ServerLink::getInstance().send(
        "study",
        {{"m_id", member}, {"room_id", study}, {"study_room_type", "100"}, {"time", "3600"}, {"state", "1"}});
    const auto learns = [&] {
        // Each call plays on a little, so until makes time pass by asking. While the editor is at
        // work there is no hospital at all, hence the look before its people are searched.
        play(1);
        const hospital::Person* const person =
            OnShow::getInstance().hospital()
                ? OnShow::getInstance().hospital()->people.find(OnShow::getInstance().idOf(member))
                : nullptr;
        return person && person->doing == hospital::Doing::studying;
    };
    ASSERT_TRUE(until(learns));

    // Outside the editor both the upgrade and the move are refused during a lesson, and the room
    // stays active.
    rooms().upgrade(study);
    rooms().find(study)->view().pressed(RoomButton::move);
    EXPECT_EQ(status(study), RoomStatus::active);

    begin();
    rooms().find(study)->view().touched({.phase = engine::Touch::Phase::ended});
    play(0.5);
    ASSERT_TRUE(rooms().isPlacing()) << "a tap lifts it";
    BuildingGame::put(inHand(), {20, 45}, Side::back);
    pressAndAgree("done");
    ASSERT_TRUE(until([] { return !editor().status(); }));
    EXPECT_EQ(placeOf(study), (Tile{20, 45}));
    EXPECT_TRUE(until(learns));

    // When it is over, whoever wants something of the room hands out the diploma.
    doze(3600);
    rooms().upgrade(study);
    play(1);
    EXPECT_TRUE(until([&] { return !studyOf(member); }));
}

// Even into a full one: they need no place of their own.
TEST_F(EditorTest, WhatIsLeftInTheTrayJoinsItsLikesInTheWarehouse) {
    // One plant goes into the warehouse before the editor opens and the desk takes the last space.
    // The other two plants then join the first, which makes three although no space remains.
    devices().find(deviceAt({36, 40}))->view().pressed(DeviceButton::store);
    ASSERT_TRUE(until([] { return devices().isDeviceStored(400); }));
    rooms().find(desk_)->enabledMoving();
    ASSERT_TRUE(until([&] { return status(desk_) == RoomStatus::moving && inHand().z() == 14400; }));
    inHand().pressed(RoomButton::store);
    ASSERT_TRUE(until([] { return Warehouse::getInstance().getRemainingSpace() == 0; }));

    begin();
    devices().pack();
    pressAndAgree("done");
    ASSERT_TRUE(until([] { return !editor().status(); }));
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(devices().getStoredDevices().at(400).size(), 3);
        EXPECT_TRUE(devices().getAllDevices().empty());
        restart();
    }
}

// However the game session ends, in the middle of the work: with the connection, or with a lid that is
// closed.
TEST_F(EditorTest, AnUnsavedLayoutOutlivesTheConnection) {
    beginAndMoveTheRoom();
    rooms().pack(desk_);
    const std::string plant = deviceAt({36, 40}), other = deviceAt({37, 40});
    devices().find(plant)->view().pressed(DeviceButton::move);
    // To where the room was.
    put(heldDevice(), {22, 32});
    devices().pack(other);
    // The engine and the server both have to learn of the hour, or their clocks would differ when
    // the game loads.
    engine_->sleptFor(3600);
    server_.pass(3600);
    loadAnew();
    ASSERT_TRUE(until([] { return editor().status(); }));
    EXPECT_FALSE(OnShow::getInstance().hospital());
    EXPECT_EQ(placeOf(room_), (Tile{20, 45}));
    EXPECT_EQ(deviceAt({22, 32}), plant);
    // Just the one packed by its id lies in the tray; the moved plant keeps its new place and
    // isn't counted twice.
    EXPECT_EQ(data().get(ItemType::device).at(400).at(0), std::vector{other});
    // The desk was still in the tray, and nothing can be saved while a room has no place.
    takeRoom(99, {36, 30}, Side::none);
    pressAndAgree("done");
    ASSERT_TRUE(until([] { return !editor().status(); }));
    restart();
    EXPECT_EQ(placeOf(room_), (Tile{20, 45}));
    EXPECT_EQ(rooms().find(room_)->getRoomDoor(), Side::back);
    EXPECT_EQ(deviceAt({22, 32}), plant);
    EXPECT_EQ(placeOf(desk_), (Tile{36, 30}));
}

TEST_F(EditorTest, AnUnsavedLayoutKeepsWhatWasImprovedOnAnotherDevice) {
    beginAndMoveTheRoom();
    ServerLink::getInstance().netBroken();
    const int level = rooms().find(room_)->getRoomLevel() + 1;
    // Written after the break, so the game hears of the new level only by loading. The expected
    // level was worked out before, from what the game knew.
    player().database.run("UPDATE room SET level = level + 1 WHERE id = ?", std::stoll(room_));
    loadAnew();
    ASSERT_TRUE(until([] { return editor().status(); }));
    EXPECT_EQ(placeOf(room_), (Tile{20, 45}));
    EXPECT_EQ(rooms().find(room_)->getRoomLevel(), level);
}

// The tray takes none: a layout without it couldn't be saved.
TEST_F(EditorTest, AStatueInTheHandIsBackInItsPlaceAfterALostConnection) {
    // Turns the plant at {38, 40} into a statue in the database; the restart makes the game read
    // it as one.
    player().database.run("UPDATE device SET type = ? WHERE x = 38", statue_device);
    restart();
    const std::string statue = deviceAt({38, 40});
    beginAndMoveTheRoom();
    devices().find(statue)->view().pressed(DeviceButton::move);
    ServerLink::getInstance().netBroken();
    loadAnew();
    ASSERT_TRUE(until([] { return editor().status(); }));
    EXPECT_EQ(deviceAt({38, 40}), statue);
    pressAndAgree("done");
    EXPECT_TRUE(until([] { return !editor().status(); }));
}

TEST_F(EditorTest, AnUnsavedLayoutMakesWayForWhatWasMovedOnAnotherDevice) {
    begin();
    const std::string plant = deviceAt({36, 40});
    devices().find(plant)->view().pressed(DeviceButton::move);
    put(heldDevice(), {22, 46});
    ServerLink::getInstance().netBroken();
    player().database.run("UPDATE room SET x = 20, y = 45 WHERE id = ?", std::stoll(desk_));
    loadAnew();
    ASSERT_TRUE(until([] { return editor().status(); }));
    EXPECT_EQ(placeOf(desk_), (Tile{20, 45}));
    // The desk now stands at {20, 45}, where the plant's new tile {22, 46} was meant to be. The
    // server's place for the desk counts, and the plant goes to the tray instead of overlapping.
    EXPECT_EQ(data().get(ItemType::device).at(400).at(0), std::vector{plant});
    pressAndAgree("quit");
    EXPECT_EQ(deviceAt({36, 40}), plant);
}

// Another device has started over meanwhile: nothing of it is there any more.
TEST_F(EditorTest, AnUnsavedLayoutOfAnOldHospitalIsForgotten) {
    beginAndMoveTheRoom();
    ServerLink::getInstance().netBroken();
    server::found(player());
    loadAnew();
    // Gives an old layout time to come up, so that its absence means something.
    play(2);
    EXPECT_FALSE(editor().status());
    EXPECT_FALSE(app().isModify);
}

// And who thinks better of it finds everything as it was.
TEST_F(EditorTest, WhoLeavesAfterALostConnectionHasTheOldLayout) {
    beginAndMoveTheRoom();
    ServerLink::getInstance().netBroken();
    loadAnew();
    ASSERT_TRUE(until([] { return editor().status(); }));
    pressAndAgree("quit");
    EXPECT_FALSE(editor().status());
    EXPECT_EQ(placeOf(room_), (Tile{20, 30}));
    // A second loss shows that quitting has also dropped what was kept of the unsaved layout;
    // otherwise it would open again here.
    ServerLink::getInstance().netBroken();
    loadAnew();
    EXPECT_FALSE(editor().status());
}

// The game is killed before the last part has left it.
TEST_F(EditorTest, ASavingThatBreaksOffChangesNothing) {
    beginAndMoveTheRoom();
    // Only this one call is made, and nothing completes it before the restart. The room must
    // therefore stay at {20, 30}, and no device may be lost.
    rooms().placed(room_, {1, 2});
    settle();
    restart();
    EXPECT_FALSE(app().isModify);
    EXPECT_EQ(placeOf(room_), (Tile{20, 30}));
    EXPECT_EQ(devices().getAllDevices().size(), 3);
}

}  // namespace
