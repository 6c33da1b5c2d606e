/*
 * Sends a player's requests about devices through a test server and checks the answers, the purse
 * and the rows in the database. A device is bought first, and the id from that answer is used to
 * move, store, repair, honour or delete it; the list is then asked for again to see what the
 * server has kept. The fixture logs in one player for each test, and its helpers go through one
 * function that gives numbers the form in which they are sent. Age comes from moving the server's
 * clock on, not from waiting.
 */
#include "data/device_types.h"

#include "data/prices.h"
#include "test_server.h"

namespace {

// The devices of a player as the server lists them.
class DevicesTest : public testing::Test {
 protected:
    DevicesTest() { game.logIn(); }

    // Numbers go out as texts, so 400 becomes "400", except under "dtp", which keeps its number.
    // Lists, tables and booleans pass as they are.
    Value ask(const char* request, const Value& fields, const char* answer) {
        Value texts = Value::table();
        for (const auto& [key, value] : fields)
            texts.set(key, value.kind() == Value::Kind::number && key.text() != "dtp" ? Value(value.text())
                                                                                      : value);
        return game.ask(request, texts, answer);
    }
    // What is in more is set last and so replaces a field of the same name.
    Value buy(int type, int x, int y, const Value& more = Value::table()) {
        Value request = {{"tp", type}, {"px", x}, {"py", y}};
        for (const auto& [key, value] : more) request.set(key, value);
        return ask("device_create", request, "device_create_resp");
    }
    std::string bought(int type, int x, int y) { return buy(type, x, y)["id"].text(); }
    Value update(const std::string& id, const Value& fields) {
        Value request = fields;
        request.set("id", id);
        return ask("device_update", request, "device_update_resp");
    }
    // The list comes as one serialized text and becomes a table from device id to device.
    Value devices() { return unserialize(ask("device_list", {}, "device_list_resp")["dl"]); }
    std::int64_t money() { return game.record()["hm"].integer(); }

    // Must stand before the game, which is made from it: members are built in this order and
    // destroyed in the opposite one.
    TestServer server;
    TestGame game{server};
};

// The prices below rest on the plant: 1500 to buy, 100 to repair.
constexpr int plant = 400, heater = 401, stool = 402;

TEST_F(DevicesTest, AreBoughtForWhatTheyCostAndKept) {
    const std::string id = bought(plant, 20, 30);
    EXPECT_EQ(money(), new_hospital_purse.money - 1500);
    const Value here = devices()[id];
    EXPECT_EQ(here["tp"], Value("400"));
    EXPECT_EQ(here["x"], Value("20"));
    EXPECT_EQ(here["state"], Value("0"));
    // Each case is meant to fail for one reason of its own, and none may cost anything, as the
    // purse shows after the loop.
    const struct {
        const char* why;
        int type, x, y;
    } cases[] = {{"on another one", stool, 20, 30},   {"beside the land", stool, 2, 2},
                 {"on a locked land", stool, 16, 70}, {"the hospital's level", 403, 25, 30},
                 {"not for sale", 435, 25, 30},       {"no such type", 999, 25, 30}};
    for (const auto& [why, type, x, y] : cases) EXPECT_EQ(buy(type, x, y)["state"], Value("0")) << why;
    EXPECT_EQ(money(), new_hospital_purse.money - 1500);

    // Nothing comes back for it, and it goes once.
    for (int times = 0; times < 2; ++times)
        EXPECT_EQ(ask("device_delete", {{"id", id}}, "device_delete_resp")["state"], Value("1"));
    // The second deletion was answered with 1 like the first, so a repeated request does no harm.
    EXPECT_EQ(devices().size(), 0);
    EXPECT_EQ(money(), new_hospital_purse.money - 1500);
}

// A newer game may have left what this one doesn't know, and the measures of something may have changed.
TEST_F(DevicesTest, WhatCannotStandWaitsAndNothingIsDeleted) {
    const std::string sound = bought(plant, 20, 30);
    const server::Player player = server.player(game.player);
    // Writes past the server's checks, because buying would refuse such devices. With stored at 0
    // the row claims to stand on the ground.
    const auto left = [&](int type, Tile at) {
        player.database.run(
            "INSERT INTO device (player, type, x, y, stored, since) VALUES (?, ?, ?, ?, 0, 0)", player.id,
            type, at.x, at.y);
    };
    left(9999, {22, 30});
    // The plant already has this tile.
    left(stool, {20, 30});
    left(stool, {5000, 30});
    Tile way_in;
    // Ends with the last walkway tile of the scan; which one it is doesn't matter.
    for (const Tile tile : TileRect{{0, 0}, {96, 96}}) {
        if (player.world.ground.getTileType(tile) == TileType::walkway) way_in = tile;
    }
    left(stool, way_in);
    player.database.run(
        "INSERT INTO room (player, type, x, y, side, level, stored, built, upgraded)"
        " VALUES (?, 9999, 24, 30, 0, 1, 0, 0, 0)",
        player.id);
    const Value list = devices();
    // Five rows, four in the list: the unknown type 9999 is kept but not told to the game, which
    // could not show it.
    EXPECT_EQ(list.size(), 4);
    // "il" marks what is in the warehouse. The three stools that cannot stand are shown there, and
    // the plant stays outside.
    for (const auto& [id, device] : list) EXPECT_EQ(device["il"].exists(), id.text() != sound) << id.text();
    EXPECT_EQ(unserialize(game.ask("build_info", {}, "build_info_resp")["rs"]).size(), 0);
    EXPECT_EQ(player.database.first<int>("SELECT count(*) FROM device"), 5);
    EXPECT_EQ(player.database.first<int>("SELECT count(*) FROM room"), 1);
}

TEST_F(DevicesTest, GemsTakeThePlaceOfMissingMoney) {
    // Giving adds to the purse, so the difference leaves exactly 1000, which is 500 short of a
    // plant.
    game.give({{server::Count::money, 1000 - money()}});
    EXPECT_EQ(buy(plant, 20, 30)["state"], Value("0"));
    // "t" is the player's consent to pay with gems. All the money goes first, then gems for the
    // missing 500.
    EXPECT_EQ(buy(plant, 20, 30, {{"t", true}})["state"], Value("1"));
    EXPECT_EQ(money(), 0);
    EXPECT_EQ(game.record()["hg"].integer(), new_hospital_purse.gems - gemsForMoney(500));
}

TEST_F(DevicesTest, ShareTheGroundWithRooms) {
    const std::string id = bought(plant, 20, 30);
    const auto build = [&](int x, int y) {
        return ask("build_create", {{"tp", 100}, {"x", x}, {"y", y}, {"dr", "f"}, {"z", 90}},
                   "build_create_resp")["id"];
    };
    // A room here would cover the plant at 20, 30. The next one starts two tiles further right and
    // fits.
    EXPECT_EQ(build(18, 28), Value("-1"));
    EXPECT_NE(build(22, 30), Value("-1"));
    EXPECT_EQ(update(id, {{"px", 25}, {"py", 35}})["state"], Value("0")) << "in the room";
    EXPECT_EQ(update(id, {{"px", 21}, {"py", 35}})["state"], Value("0")) << "before its door";
    EXPECT_EQ(update(id, {{"px", 19}, {"py", 30}})["state"], Value("1"));
    // A device must not be in its own way when it is put where it already stands.
    EXPECT_EQ(update(id, {{"px", 19}, {"py", 30}})["state"], Value("1")) << "back where it was";
    EXPECT_EQ(devices()[id]["x"], Value("19"));
}

TEST_F(DevicesTest, OfATypeTakeOnePlaceInTheWarehouse) {
    game.give({{server::Count::level, 9}});
    const std::string first = bought(plant, 20, 30), second = bought(plant, 22, 30),
                      seat = bought(stool, 24, 30), warm = bought(heater, 26, 30);
    const auto store = [&](const std::string& id) { return update(id, {{"il", "1"}})["state"].text(); };
    EXPECT_EQ(store(first), "1");
    EXPECT_EQ(store(seat), "1");
    EXPECT_EQ(store(warm), "0") << "there are two places";
    // The two places are held by plants and stools. A second plant joins the first and needs no
    // place, while the heater would have needed a third.
    EXPECT_EQ(store(second), "1");
    EXPECT_EQ(devices()[second]["il"], Value("1"));

    // Nothing withers there.
    server.pass(1'000'000);
    // Over eleven days have passed, and a plant that stands outside is worn after one. It comes
    // back as good as new, so the days in the warehouse don't count.
    const Value back = update(first, {{"il", "0"}, {"px", 30}, {"py", 30}});
    EXPECT_EQ(back["st"], Value("0"));
    EXPECT_FALSE(devices()[first]["il"].exists());
}

TEST_F(DevicesTest, WearAndAreRepaired) {
    game.give({{server::Count::level, 1}});
    const std::string flower = bought(plant, 20, 30), seat = bought(stool, 22, 30);
    const auto repair = [&](const Value& more) {
        // Ids are grouped by type. The "999" belongs to no device of the player, and the answer
        // must leave it out without spoiling the rest.
        Value request = {{"list", {{plant, Value::list({flower})}, {stool, Value::list({seat, "999"})}}}};
        for (const auto& [key, value] : more) request.set(key, value);
        return unserialize(ask("device_repair", request, "device_repair_resp")["list"]);
    };
    const auto purse = money();
    // One second less than the day after which a plant is worn, to catch the exact border.
    server.pass(86399);
    EXPECT_EQ(repair({}).size(), 0) << "it is in order";
    server.pass(1);
    EXPECT_EQ(devices()[flower]["state"], Value("1"));
    const Value repaired = repair({});
    EXPECT_EQ(repaired.size(), 1);
    // The answer tells from when the plant counts as new, which is now.
    EXPECT_EQ(repaired[plant][flower].integer(), static_cast<std::int64_t>(server.now));
    EXPECT_EQ(money(), purse - 100);

    // Somebody ill breaks it, and there is no money.
    game.give({{server::Count::money, -money()}});
    const Value broken =
        unserialize(ask("devices_refresh", {{"did", flower}, {"dtp", plant}}, "device_repair_resp")["list"]);
    // Breaking sets that time back by a day, so the plant is at once as worn as if the day had
    // passed.
    EXPECT_EQ(broken[plant][flower].integer(), static_cast<std::int64_t>(server.now) - 86400);
    EXPECT_EQ(repair({}).size(), 0);
    // The purse is empty, so the same repair succeeds only once gems are allowed to pay for it.
    EXPECT_EQ(repair({{"gold", "1"}}).size(), 1);

    // Another player on the same server knows the id but can't store the plant with it. A visit
    // shows both devices still standing.
    TestGame other(server);
    other.logIn("somebody else's long id");
    EXPECT_EQ(other.ask("device_update", {{"id", flower}, {"il", "1"}}, "device_update_resp")["state"],
              Value("0"));
    other.visit(game.player);
    const Value seen = unserialize(other.ask("get_person_device", {}, "get_person_device_resp")["rs"]);
    EXPECT_EQ(seen.size(), 2);
}

TEST_F(DevicesTest, AStatueHonoursOneMemberForAsLongAsBothAreThere) {
    game.give({{server::Count::level, 49}, {server::Count::money, 1'000'000}});
    const std::string statue = bought(statue_device, 20, 30), other = bought(statue_device, 24, 30);
    // The item turns into a member of staff, and the server tells of it without being asked, hence
    // the wait.
    const auto hire = [&] {
        game.give({{server::item(11000), 1}});
        return game.wait("get_recruit_resp")["id"].text();
    };
    const std::string ann = hire(), ben = hire();
    // Sends a picture that the member doesn't have; the server must choose by itself and ignore
    // the 9999.
    const auto honour = [&](const std::string& member, const std::string& device) {
        return ask("bind_statue", {{"mem_id", member}, {"id", device}, {"statue_id", "9999"}},
                   "bind_statue_resp");
    };
    const auto shown = [&](const std::string& member) {
        return unserialize(ask("get_memberlist", {}, "get_memberlist_resp")["rt"])[member]["statue_id"];
    };
    const Value done = honour(ann, statue);
    EXPECT_EQ(done["ret"], Value("1"));
    EXPECT_NE(done["statue_id"], Value("9999")) << "the picture is the member's own";
    EXPECT_EQ(devices()[statue]["statue_id"], done["statue_id"]);
    EXPECT_EQ(shown(ann), done["statue_id"]);
    EXPECT_EQ(honour(ben, statue)["ret"], Value("0")) << "the statue is taken";
    EXPECT_EQ(honour(ann, other)["ret"], Value("0")) << "she has one";
    // A plant is no statue, although ben and the plant are both free.
    EXPECT_EQ(honour(ben, bought(plant, 28, 30))["ret"], Value("0"));

    // Nobody asks for the statue to be cleared. The server tells of it when the member goes, and
    // ben can then have the place that was refused before.
    ask("memberfire", {{"id", ann}}, "memberfire_resp");
    EXPECT_EQ(game.wait("remove_statue_resp")["id"], Value(statue));
    EXPECT_EQ(honour(ben, statue)["ret"], Value("1"));
    ask("device_delete", {{"id", statue}}, "device_delete_resp");
    // The bond ends from the other side too: without its statue the member shows no picture.
    EXPECT_FALSE(shown(ben).exists());
}

}  // namespace
