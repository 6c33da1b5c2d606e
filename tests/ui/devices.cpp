/*
 * Buys, moves, stores, repairs and removes devices in a hospital whose server has the last word. A
 * device is first carried in the hand, then confirmed on a tile, and it counts as standing only
 * once the server has agreed, so the tests wait between the steps. After a purchase the next
 * device of the same type may be offered at once, which is why the helpers drop it where a test
 * wants just one. Wear comes from letting the server's time pass while the game is closed. Other
 * tests check which of several things under a finger gets the tap.
 */
#include "app/agreement.h"
#include "app/devices/device_mgr.h"

#include "app/advisor/advisor.h"
#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/devices/device_stock.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/progress/tutorial.h"
#include "app/views/ui_layers.h"
#include "building_game.h"
#include "data/map/placement.h"
#include "data/map/tiles.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "ui/patients/remedies.h"
#include "ui/windows/dialog_manager.h"

namespace {

// The type of the stool is written out again as 402 in an SQL statement below, so the two have to
// change together.
constexpr int plant = 400, heater = 401, stool = 402, coffee = 437;

// The player furnishes a hospital on a real server.
class DevicesTest : public BuildingGame {
 protected:
    static DeviceMgr& devices() { return DeviceMgr::getInstance(); }
    static DeviceView& carried() { return inHand<DeviceView>(); }
    // Confirms on the view itself and not by a tap, so the pauses that guard buttons against hasty
    // fingers don't matter here.
    static void put(DeviceView& view, Tile to) {
        // A device's position lies 8 below the point of its tile. Whoever asks for the tile of a
        // carried one has to add the 8 again.
        view.setPosition(TileMgr::getInstance().tileToPixel(to) - engine::Point{0, 8});
        view.pressed(DeviceButton::confirm);
    }
    // Buys one device and returns its id. The number of devices is taken before the purchase, so
    // the wait also works when others stand already, and the next one on offer is dropped to leave
    // the hand empty.
    std::string place(int type, Tile to) {
        const std::size_t before = devices().getAllDevices().size();
        agreeTo({.money = 1'000'000, .gems = 1'000});
        devices().addItem(type, false);
        put(carried(), to);
        EXPECT_TRUE(until([&] { return devices().getAllDevices().size() > before; }));
        devices().dropNew();
        return at(to);
    }
    // Looks at the whole footprint, so any tile of a larger device finds it. An empty string means
    // that nothing stands there.
    static std::string at(Tile tile) {
        for (const auto& [id, device] : devices().getAllDevices()) {
            if (device->footprint().contains(tile)) return id;
        }
        return "";
    }
};

TEST_F(DevicesTest, AreBoughtInARowAndStandThereAfterARestart) {
    agreeTo({.money = 10'000});
    devices().addItem(plant, false);
    put(carried(), {20, 30});
    // Four more follow the first, at x 21 to 24. Each round waits for the device at x - 1 and for
    // the next one in the hand, as a confirmation before that would meet the wrong one.
    for (int x = 21; x < 25; ++x) {
        ASSERT_TRUE(until([&] { return devices().isPlacing() && !at({x - 1, 30}).empty(); }));
        // The next one is offered beside the last.
        carried().pressed(DeviceButton::confirm);
    }
    ASSERT_TRUE(until([&] { return !at({24, 30}).empty(); }));
    // A room can't be begun while a device is carried. The device must stay in the hand.
    rooms().createRoom(100);
    EXPECT_TRUE(devices().isPlacing()) << "one thing at a time";
    carried().pressed(DeviceButton::cancel);
    EXPECT_FALSE(devices().isPlacing());
    // Five plants, each worth one, and nothing of the second kind of comfort. The cancelled one
    // doesn't count.
    EXPECT_EQ(devices().comfort(), (Comfort{5, 0}));

    close();
    open();
    // The restarted game knows the five only from the server.
    EXPECT_TRUE(until([&] { return devices().getAllDevices().size() == 5; }));
    EXPECT_FALSE(at({24, 30}).empty());
    EXPECT_EQ(TileMgr::getInstance().getObjectTypeAtTile({24, 30}), TileType::device);
}

TEST_F(DevicesTest, AreOfferedWhereNoRoomHidesThem) {
    const auto here = [] {
        return TileMgr::getInstance().positionToTile(carried().position() + engine::Point{0, 8});
    };
    // The place on offer depends on what the map shows, so the map is moved to a known spot and
    // given time to arrive.
    MapMgr::getInstance().moveToFocus(TileMgr::getInstance().tileToPixel({30, 40}));
    play(1);
    devices().addItem(plant, false);
    const Tile first = here();
    // The first offer only tells the place. It is dropped so that the same question can be asked
    // again with a room in the way.
    devices().dropNew();
    for (const Tile tile : TileRect{first - Tile{4, 4}, {3, 3}})
        Tiles::getInstance().setObjectType(tile, TileType::room);
    devices().addItem(plant, false);
    EXPECT_NE(here(), first);
    // A different tile alone wouldn't be enough, as the new one could be hidden by the room as
    // well.
    EXPECT_FALSE(isHidden(Tiles::getInstance(), {here(), {1, 1}}));
}

// The next one waits under the same button.
TEST_F(DevicesTest, ADoubleTapBuysOne) {
    agreeTo({.money = 10'000});
    devices().addItem(plant, false);
    play(1);
    tap(*find("confirm"));
    // By now the next plant is in the hand, and its button lies where the finger has just been.
    ASSERT_TRUE(until([&] { return devices().getAllDevices().size() == 1 && devices().isPlacing(); }));
    // This tap comes too early and must buy nothing. After another second the same tap counts.
    tap(*find("confirm"));
    play(1);
    EXPECT_EQ(devices().getAllDevices().size(), 1);
    tap(*find("confirm"));
    EXPECT_TRUE(until([&] { return devices().getAllDevices().size() == 2; }));
}

// Of a newcomer's coins, some are kept for the first rooms.
TEST_F(DevicesTest, NoNextOneIsOfferedForCoinsThatAreNeededNorRefusedUnasked) {
    constexpr int price = 1500;
    const auto spare = HospitalInfo::getInstance().getCoins() - Tutorial::getInstance().coinsNeeded();
    // Leaves exactly 2250 coins beyond those the tutorial needs. One plant for 1500 leaves 750,
    // too few for a second, though the purse as a whole may hold enough.
    give(server::Count::money, price + price / 2 - spare);
    agreeTo({.money = price});
    devices().addItem(plant, false);
    put(carried(), {20, 30});
    ASSERT_TRUE(until([&] { return !at({20, 30}).empty(); }));
    EXPECT_FALSE(devices().isPlacing());
    // Nobody asked for a second plant, so no tip may complain that it can't be paid.
    EXPECT_TRUE(UILayers::getInstance().getLayer(tips_layer)->children().empty());
}

TEST_F(DevicesTest, AreMovedStoredAndThrownAway) {
    // The tests here that place a stool or a heater raise the level first. Those with plants alone
    // don't.
    give(server::Count::level, 1);
    const std::string first = place(stool, {20, 30}), second = place(stool, {22, 30});
    const auto press = [&](DeviceButton button) { devices().find(first)->view().pressed(button); };
    press(DeviceButton::move);
    // Lifting a device frees its ground at once, before a new place is confirmed.
    EXPECT_EQ(TileMgr::getInstance().getObjectTypeAtTile({20, 30}), TileType::floor);
    put(devices().find(first)->view(), {25, 35});
    // The hand is empty only after the server's answer, so the new position is final from here on.
    EXPECT_TRUE(until([&] { return !devices().isPlacing(); }));
    EXPECT_EQ(devices().find(first)->getDevicePos(), (Tile{25, 35}));

    press(DeviceButton::store);
    devices().find(second)->view().pressed(DeviceButton::store);
    EXPECT_TRUE(until([&] { return devices().getAllDevices().empty(); }));
    // Two stools are stored, and one place is left.
    EXPECT_EQ(Warehouse::getInstance().getRemainingSpace(), 1);
    devices().loadFromStorage(stool);
    put(carried(), {30, 30});
    // Of the two stored stools one stands now, and the second is offered without being asked for.
    EXPECT_TRUE(until([&] { return devices().getAllDevices().size() == 1 && devices().isPlacing(); }))
        << "the other one follows";
    carried().pressed(DeviceButton::store_back);
    EXPECT_TRUE(devices().isDeviceStored(stool));

    // Either stool may have come out of the storage, so the id is looked up by the tile instead of
    // reusing first or second.
    const std::string back = at({30, 30});
    devices().showPanel(back);
    devices().find(back)->view().pressed(DeviceButton::remove);
    // Gives a wrongly sent removal the time to take effect, so that the check after it means
    // something.
    settle();
    ASSERT_TRUE(devices().find(back)) << "it takes two taps";
    play(0.5);
    devices().find(back)->view().pressed(DeviceButton::remove);
    EXPECT_TRUE(until([&] { return devices().getAllDevices().empty(); }));
}

// What has been put down isn't held any more, however late the server agrees.
TEST_F(DevicesTest, AskForAMomentUntilTheServerHasAgreed) {
    constexpr int put_down = 600207, one_moment = 676940;
    agreeTo({.money = 10'000});
    devices().addItem(plant, false);
    EXPECT_EQ(devices().request(), put_down);
    put(carried(), {20, 30});
    // No time has passed since the confirmation, so the server's answer can't have come, and only
    // the text of the request has changed.
    EXPECT_TRUE(devices().isPlacing());
    EXPECT_EQ(devices().request(), one_moment);
}

TEST_F(DevicesTest, AreCalledTheFirstOnlyWhereNoneOfTheKindStands) {
    constexpr int first_plant = 930, first_seat = 933;
    give(server::Count::level, 1);
    std::vector<int> said;
    // The result has to be kept, as the listening ends with it.
    const auto listening = devices().firstOfItsKind.listen([&said](int talk) { said.push_back(talk); });
    place(plant, {20, 30});
    // A new phone knows nothing of what was said on the old one.
    engine::store().remove(app().player_id + app().data_version + "_talkEvent_930");
    // With the note on the phone gone, only the plant that still stands can keep the first talk
    // from coming twice.
    place(plant, {22, 30});
    place(stool, {24, 30});
    EXPECT_EQ(said, (std::vector{first_plant, first_seat}));
}

// The server has the last word: another game of the same player has sold the ground, so to say.
TEST_F(DevicesTest, GoBackWhereTheyWereWhenTheServerRefuses) {
    const std::string id = place(plant, {20, 30});
    // Puts a stool on the target tile in the server's database alone. The game still takes the
    // ground for free and lets the player confirm there.
    player().database.run(
        "INSERT INTO device (player, type, x, y, stored, since) VALUES (?, 402, 25, 35, 0, 0)",
        std::stoll(app().player_id));
    devices().find(id)->view().pressed(DeviceButton::move);
    put(devices().find(id)->view(), {25, 35});
    EXPECT_TRUE(until([&] { return !devices().isPlacing(); }));
    EXPECT_EQ(devices().find(id)->getDevicePos(), (Tile{20, 30}));
    // The ground reserved for the refused move must be given back, or nothing could be put there
    // later.
    EXPECT_EQ(TileMgr::getInstance().getObjectTypeAtTile({25, 35}), TileType::floor);
    devices().addItem(plant, false);
    put(carried(), {25, 35});
    EXPECT_TRUE(until([&] { return !devices().isPlacing(); }));
    // A refused purchase leaves neither a device nor another offer. Only the first plant remains.
    EXPECT_EQ(devices().getAllDevices().size(), 1);
}

TEST_F(DevicesTest, WitherAndAreAllWateredAtOnce) {
    const std::string one = place(plant, {20, 30}), other = place(plant, {22, 30});
    EXPECT_TRUE(devices().wornDevices().empty());
    close();
    // The day passes on the server while the game is closed, so the wear is found at the next
    // start.
    server_.pass(86400);
    open();
    ASSERT_TRUE(until([&] { return devices().wornDevices().size() == 2; }));
    const auto money = held(server::Count::money);
    // The advisor says so, too.
    constexpr int bare = 912, plants_are_dry = 948;
    Advisor::getInstance().add({bare});
    // The advisor was told that the hospital is bare, but with plants that have withered it speaks
    // of those instead.
    EXPECT_EQ(Advisor::getInstance().getNextMsg(), TalkEvent{plants_are_dry});
    // Who left for want of green leads here, not to the shop.
    remedyFor(LeaveReason::plants, 0, 0)();
    play(1);
    press("confirm");
    EXPECT_TRUE(until([&] { return devices().wornDevices().empty(); }));
    // Two plants at 100 each, paid with a single confirmation.
    EXPECT_EQ(held(server::Count::money), money - 200);
    play(2);
    EXPECT_FALSE(DialogManager::getInstance().isOpen(DialogId::repair_all));
    // A patient can break one of them.
    EXPECT_FALSE(devices().breakDown({23, 30}));
    // Only a tile with a device on it can be broken down: 23 is empty, 22 holds the other plant.
    EXPECT_TRUE(devices().breakDown({22, 30}));
    play(1);  // the game's clock may be a little behind
    EXPECT_TRUE(until([&] { return devices().find(other)->isWorn(); }));
}

TEST_F(DevicesTest, ShareTheirBubblesAndATapReachesOnlyTheFrontOne) {
    give(server::Count::level, 1);
    const std::string front = place(plant, {20, 30}), behind = place(heater, {21, 30});
    const std::string other = place(plant, {22, 30});
    // Nothing lies over the hospital then.
    server_.running.world().database.run("INSERT INTO closed_at_night SELECT player FROM hospital");
    close();
    // 129600 seconds are a day and a half, after which the heater is worn as well as the plants.
    server_.pass(129600);
    open();
    ASSERT_TRUE(until([&] { return devices().wornDevices().size() == 3; }));
    const auto bubbleOf = [](const std::string& id) { return devices().find(id)->view().find("repair"); };
    // The second plant shares the bubble of the first and has none of its own.
    EXPECT_FALSE(bubbleOf(other));
    MapMgr::getInstance().moveToFocus(devices().find(behind)->view().position());
    play(1);
    // Aims at the heater's bubble, but the one the plants share lies over it and takes the tap.
    // Both plants are repaired and the heater isn't.
    tap(*bubbleOf(behind));
    ASSERT_TRUE(until([&] { return devices().wornDevices().size() < 3; }));
    play(1);
    ASSERT_EQ(devices().wornDevices(), std::vector{behind}) << "the bubble of the plants lies over it";
    // With the plants' bubble gone, the same tap reaches the heater.
    tap(*bubbleOf(behind));
    EXPECT_TRUE(until([] { return devices().wornDevices().empty(); }));
}

TEST_F(DevicesTest, LeaveATapToTheFireBehindTheirBubble) {
    give(server::Count::level, 1);
    const std::string worn = place(heater, {20, 30});
    close();
    server_.pass(129600);
    open();
    ASSERT_TRUE(until([&] { return devices().wornDevices().size() == 1; }));
    MapMgr::getInstance().moveToFocus(devices().find(worn)->view().position());
    play(1);
    auto& fires = OnShow::getInstance().own()->hazards;
    // The fire burns one tile further in both directions, close enough for the heater's bubble to
    // lie over it.
    fires.add({.tile = {21, 31}});
    play(1);
    tap(*devices().find(worn)->view().find("repair"));
    play(2);
    EXPECT_TRUE(fires.empty());
    // One tap does one thing: it puts out the fire and repairs nothing.
    EXPECT_EQ(devices().wornDevices(), std::vector{worn});
}

TEST_F(DevicesTest, AreTappedWhereOneSeesThem) {
    give(server::Count::level, 1);
    // Both points are given in the view's own coordinates, 13 apart in height. The lower lies on
    // the stool, the upper only on something as tall as a plant.
    const engine::Point seat{16, 20}, leaves{16, 33};
    DeviceView& low = devices().find(place(stool, {20, 30}))->view();
    EXPECT_TRUE(low.hit(seat));
    EXPECT_FALSE(low.hit(leaves)) << "what stands behind it answers there";
    EXPECT_TRUE(devices().find(place(plant, {22, 30}))->view().hit(leaves));
    low.pressed(DeviceButton::move);
    EXPECT_TRUE(low.hit(leaves)) << "a finger that drags it is larger than the seat";
}

TEST_F(DevicesTest, GiveWhatTheyHoldAndGetItBack) {
    auto& map = *MapMgr::getInstance().getMap();
    auto& machine = map.add<DeviceStock>(coffee);
    // Three are inside at the start. The fourth removal finds the machine empty, and the count
    // stays at 0 instead of falling below it.
    for (const int left : {2, 1, 0, 0}) {
        machine.removeItem();
        EXPECT_EQ(machine.energy(), left);
    }
    // A little over five minutes bring back one, not the whole filling.
    play(301);
    EXPECT_EQ(machine.energy(), 1);
}

}  // namespace
