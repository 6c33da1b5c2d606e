#include "server/rooms.h"
#include "data/prices.h"
#include "net/report_number.h"
#include "server/deeds.h"
#include "test_server.h"

namespace {

// A player with a reception desk's worth of money in mind, and the rooms as the server lists them.
class RoomsTest : public testing::Test {
 protected:
    RoomsTest() { game.logIn(); }

    Value build(int type, int x, int y, const Value& more = Value::table()) {
        Value request = {{"tp", type}, {"x", x}, {"y", y}, {"dr", "f"}, {"z", 90}};
        for (const auto& [key, value] : more) request.set(key, value);
        return ask("build_create", request, "build_create_resp");
    }
    // Built, and ready for more.
    std::string finished(int type, int x, int y) {
        const std::string id = build(type, x, y)["id"].text();
        server.pass(RoomTypeRow::get(type)->build_cd);
        return id;
    }
    // Requests carry their numbers as texts.
    Value ask(const char* request, const Value& fields, const char* answer) {
        Value texts = Value::table();
        for (const auto& [key, value] : fields)
            texts.set(key, value.kind() == Value::Kind::number ? Value(value.text()) : value);
        return game.ask(request, texts, answer);
    }
    Value update(const std::string& id, const Value& fields) {
        Value request = fields;
        request.set("id", id);
        return ask("build_update", request, "build_update_resp");
    }
    Value rooms() { return unserialize(game.ask("build_info", Value::table(), "build_info_resp")["rs"]); }
    std::int64_t money() { return game.record()["hm"].integer(); }
    std::int64_t gems() { return game.record()["hg"].integer(); }

    TestServer server;
    TestGame game{server};
};

TEST_F(RoomsTest, AreBuiltWithinTheirTime) {
    const Value begun = build(100, 20, 30);
    const int time = buildTime(100);
    EXPECT_EQ(begun["time"].integer(), time);
    EXPECT_EQ(money(), new_hospital_purse.money - 6000);
    const Value id = begun["id"];
    const auto finish = [&] { return ask("build_active", {{"id", id}}, "build_active_resp")["state"]; };

    server.pass(5);
    EXPECT_EQ(rooms()[id.text()]["cd"].integer(), time - 5);
    EXPECT_EQ(finish(), Value("0"));
    // The game's clock may run ahead a little.
    server.pass(time - 6);
    EXPECT_EQ(finish(), Value("1"));
    EXPECT_EQ(finish(), Value("1"));
    EXPECT_EQ(rooms(), (Value{{id.text(),
                               {{"t", "100"},
                                {"x", "20"},
                                {"y", "30"},
                                {"d", "f"},
                                {"l", "0"},
                                {"w", "480"},
                                {"cost", "6000"}}}}));
}

// In the last second of the game's countdown, which runs a little behind: the room stands already.
TEST_F(RoomsTest, AreNotPulledDownByACancelThatComesTooLate) {
    const Value id = build(100, 20, 30)["id"];
    server.pass(20);
    const auto remove = [&] { return ask("build_remove", {{"id", id}}, "build_remove_resp")["state"]; };
    EXPECT_EQ(remove(), Value("0"));
    EXPECT_EQ(rooms().size(), 1);
    EXPECT_EQ(remove(), Value("1")) << "now the game has seen it standing";
    EXPECT_EQ(money(), new_hospital_purse.money - 3000);
}

TEST_F(RoomsTest, PayBackHalfOfWhatTheyHaveCost) {
    constexpr int clinic = 100;
    game.give({{server::Count::level, 20}, {server::Count::money, 10'000'000}});
    std::vector<std::string> clinics;
    std::vector<std::int64_t> costs;
    for (const int x : {20, 24, 28, 32}) {
        const auto before = money();
        clinics.push_back(finished(clinic, x, 30));
        costs.push_back(before - money());
        rooms();  // the game has seen it standing
    }
    ASSERT_GT(costs[3], costs[2]);
    const auto refund = [&](std::size_t room) {
        const auto before = money();
        EXPECT_EQ(ask("build_remove", {{"id", clinics[room]}}, "build_remove_resp")["state"], Value("1"));
        return money() - before;
    };
    EXPECT_EQ(refund(2), costs[2] / 2);
    // Of those that an older server has built, nobody knows it any more.
    auto& database = server.running.world().database;
    database.run("UPDATE room SET cost = 0 WHERE id = ?", std::stoll(clinics[3]));
    EXPECT_EQ(refund(3), costs[0] / 2);
}

TEST_F(RoomsTest, AskedTwiceAreBuiltOnce) {
    const Value id = build(99, 20, 30)["id"];
    server.pass(4);
    const Value again = build(99, 20, 30);
    EXPECT_EQ(again["id"], id);
    EXPECT_EQ(again["time"].integer(), buildTime(99) - 4);
    EXPECT_EQ(money(), new_hospital_purse.money - 3000);
    EXPECT_EQ(rooms().size(), 1);
}

TEST_F(RoomsTest, AreRefusedForAReason) {
    finished(99, 20, 30);
    const auto purse = money();
    const struct {
        const char* why;
        int type, x, y;
        Value more;
    } cases[] = {
        {"the hospital's level", 101, 20, 45},
        {"a gift", 98, 20, 45},
        {"no such type", 999, 20, 45},
        {"another room", 100, 22, 31},
        {"no room for a door", 100, 24, 30},
        {"a door on no side", 100, 30, 40, {{"dr", "x"}}},
        {"a locked land", 100, 16, 70},
        {"no floor", 100, 2, 2},
        {"beside the map", 100, -5, 30},
        {"no place", 100, 20, 45, {{"x", "here"}}},
        {"a number that only ends like a type", 100, 20, 45, {{"tp", "4294967396"}}},
    };
    for (const auto& [why, type, x, y, more] : cases) {
        EXPECT_EQ(build(type, x, y, more)["id"], Value("-1")) << why;
    }
    build(99, 20, 45);
    EXPECT_EQ(build(100, 30, 45)["id"], Value("-1")) << "no builder is idle";
    EXPECT_EQ(money(), purse - 3000);
    EXPECT_EQ(rooms().size(), 2);
}

TEST_F(RoomsTest, GemsTakeThePlaceOfMissingMoney) {
    game.give({{server::Count::money, 4000 - money()}});
    EXPECT_EQ(build(200, 18, 46)["id"], Value("-1"));
    const Value id = build(200, 18, 46, {{"t", true}})["id"];
    EXPECT_EQ(money(), 0);
    EXPECT_EQ(gems(), new_hospital_purse.gems - 20);

    // All of it comes back, as it was paid.
    EXPECT_EQ(ask("build_remove", {{"id", id}}, "build_remove_resp")["state"], Value("1"));
    EXPECT_EQ(money(), 4000);
    EXPECT_EQ(gems(), new_hospital_purse.gems);
    // A room that stands gives back half.
    const std::string desk = finished(99, 18, 46);
    rooms();
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(ask("build_remove", {{"id", desk}}, "build_remove_resp")["state"], Value("1"));
        EXPECT_EQ(money(), 4000 - 3000 + 1500);
    }
}

TEST_F(RoomsTest, AreMovedToWhereTheyFit) {
    const std::string desk = finished(99, 20, 30), room = finished(100, 30, 30);
    const auto place = [&](const std::string& id, int x, int y, const char* side) {
        return update(id, {{"px", x}, {"py", y}, {"dr", side}, {"il", "0"}})["state"].text();
    };
    EXPECT_EQ(place(room, 31, 31, "b"), "1");
    EXPECT_EQ(place(room, 21, 31, "b"), "0");
    EXPECT_EQ(place("999", 20, 45, "f"), "0");
    EXPECT_EQ(rooms()[room]["x"], Value("31"));
    EXPECT_EQ(rooms()[room]["d"], Value("b"));
}

TEST_F(RoomsTest, GoIntoTheWarehouseAndComeBack) {
    const std::string first = finished(99, 20, 30), second = finished(99, 28, 30),
                      third = finished(99, 36, 30);
    const auto store = [&](const std::string& id) { return update(id, {{"il", "1"}}); };
    EXPECT_EQ(store(first), (Value{{"id", first}, {"state", "1"}, {"il", "1"}, {"tp", "99"}, {"lv", "0"}}));
    EXPECT_EQ(store(first)["state"], Value("1"));
    EXPECT_EQ(store(second)["state"], Value("1"));
    EXPECT_EQ(store(third)["state"], Value("0"));
    EXPECT_EQ(rooms()[first]["il"], Value("1"));

    EXPECT_EQ(game.ask("add_storage", Value::table(), "add_storage_resp")["n"], Value("3"));
    EXPECT_EQ(gems(), new_hospital_purse.gems - 20);
    EXPECT_EQ(store(third)["state"], Value("1"));

    // Their old places are free.
    const std::string other = finished(99, 20, 30);
    EXPECT_EQ(update(first, {{"px", 20}, {"py", 30}, {"dr", "f"}, {"il", "0"}})["state"], Value("0"));
    EXPECT_EQ(update(first, {{"px", 28}, {"py", 30}, {"dr", "f"}, {"il", "0"}})["state"], Value("1"));
    EXPECT_FALSE(rooms()[first]["il"].exists());
}

// Whoever has paid for a lesson gets all of it.
TEST_F(RoomsTest, StayAsTheyAreWhileSomebodyLearnsInThem) {
    constexpr int specialist = 13000, seconds = 3600;
    game.give({{server::Count::level, 40}, {server::Count::money, 900000}, {server::item(specialist), 1}});
    const std::string member = game.wait("get_recruit_resp")["id"].text();
    const std::string room = finished(study_room, 20, 30);
    const auto study = [&](const char* state) {
        const Value lesson = {{"m_id", member},
                              {"room_id", room},
                              {"study_room_type", 100},
                              {"time", seconds},
                              {"state", state}};
        return ask("study", lesson, "study_resp")["ret"];
    };
    const auto change = [&] {
        return update(room, {{"px", 20}, {"py", 45}, {"dr", "f"}, {"il", "0"}})["state"].text() +
               update(room, {{"il", "1"}})["state"].text() +
               ask("build_upgrade", {{"bid", room}, {"lv", 0}}, "build_upgrade_resp")["ret"].text();
    };
    ASSERT_EQ(study("1"), Value(true));
    EXPECT_EQ(change(), "001");
    server.pass(seconds);
    EXPECT_EQ(study("2"), Value(true));
    EXPECT_EQ(ask("build_upgrade", {{"bid", room}, {"lv", 0}}, "build_upgrade_resp")["ret"], Value("0"));
}

// Two upgrades begin at the same moment, and the coins are enough for one.
TEST_F(RoomsTest, TakeNoMoreGemsThanWereAgreedTo) {
    game.give({{server::Count::level, 9}, {server::Count::gems, 1000}});
    const std::string desk = finished(99, 20, 30);
    game.give({{server::Count::money, nextRoomLevel(99, 0)->cost - 100 - money()}});
    const auto upgrade = [&](int gems) {
        game.agreed.gems = gems;
        return ask("build_upgrade", {{"bid", desk}, {"lv", 0}}, "build_upgrade_resp")["ret"];
    };
    EXPECT_EQ(upgrade(0), Value("1"));
    EXPECT_EQ(upgrade(50), Value("0"));
}

TEST_F(RoomsTest, RiseByALevel) {
    game.give({{server::Count::level, 9}});
    const std::string desk = finished(99, 20, 30);
    const auto* const next = nextRoomLevel(99, 0);
    const auto purse = money();
    const auto upgrade = [&](int level) {
        return ask("build_upgrade", {{"bid", desk}, {"tp", 99}, {"lv", level}}, "build_upgrade_resp");
    };
    const auto finish = [&] {
        return ask("build_upgrade_finished", {{"bid", desk}, {"tp", 99}}, "build_upgrade_finished_resp");
    };
    const auto cancel = [&] {
        return ask("build_upgrade_cancel", {{"bid", desk}, {"tp", 99}, {"lv", 1}},
                   "build_upgrade_cancel_resp");
    };
    EXPECT_EQ(upgrade(3)["ret"], Value("1"));
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(upgrade(0)["cd"].integer(), next->cd);
        EXPECT_EQ(money(), purse - next->cost);
    }
    EXPECT_EQ(build(99, 36, 30)["id"], Value("-1")) << "the builder is here";
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(cancel()["ret"], Value("0"));
        EXPECT_EQ(money(), purse);
    }

    upgrade(0);
    server.pass(next->cd - 10);
    EXPECT_EQ(finish()["remain"], Value("10"));
    server.pass(9);
    for (int times = 0; times < 2; ++times) {
        const Value done = finish();
        EXPECT_EQ(done["ret"], Value("0"));
        EXPECT_EQ(done["lv"], Value("1"));
    }
    EXPECT_EQ(cancel()["ret"], Value("1"));

    // Nobody needs to be there when the time is up.
    upgrade(1);
    server.pass(100'000);
    EXPECT_EQ(rooms()[desk]["l"], Value("2"));
    EXPECT_EQ(update(desk, {{"px", 20}, {"py", 33}, {"dr", "f"}})["state"], Value("1"));
    EXPECT_EQ(times(server.player(game.player), server::Deed::room_upgraded), 2);
    EXPECT_FALSE(rooms()[desk]["u_cd"].exists());
}

// A game that lies tells of all its upgrades only when some time has passed.
TEST_F(RoomsTest, NobodyWorksFasterThanTheBuildersCan) {
    game.give({{server::Count::level, 9}, {server::Count::money, 100'000}});
    const std::string desk = finished(99, 20, 30), other = finished(100, 32, 30);
    rooms();
    const auto lost = static_cast<std::int64_t>(server.now);
    server.pass(nextRoomLevel(99, 1)->cd + 5);
    std::vector<bool> reached;
    for (const auto& [room, level] : {std::pair(desk, "0"), {desk, "1"}, {other, "0"}}) {
        const Value report = (lost + 1) * reports_in_a_second + std::ssize(reached);
        const Value answer = game.ask("build_upgrade", {{"bid", room}, {"lv", level}, {"report", report}},
                                      "build_upgrade_resp");
        reached.push_back(answer["cd"] == Value("0"));
    }
    EXPECT_EQ(reached, (std::vector{true, false, false}));
}

TEST_F(RoomsTest, GemsEndACountdown) {
    const Value id = build(200, 20, 30)["id"];
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(ask("build_killcd", {{"id", id}}, "build_killcd_resp")["state"], Value("1"));
        EXPECT_EQ(gems(), new_hospital_purse.gems - skipPrice(Wait::build, 30));
    }
    const auto now = server.player(game.player).now;
    EXPECT_LE(server::findRoom(server.player(game.player), id)->free_since, now) << "it can be used";
    game.give({{server::Count::level, 9}});
    ask("build_upgrade", {{"bid", id}, {"lv", 0}}, "build_upgrade_resp");
    const auto left = gems();
    for (int times = 0; times < 2; ++times) {
        const Value done = ask("build_upgrade_cd", {{"bid", id}}, "build_upgrade_cd_resp");
        EXPECT_EQ(done["lv"], Value("1"));
        EXPECT_EQ(gems(), left - skipPrice(Wait::upgrade, nextRoomLevel(200, 0)->cd));
    }
    // There are no books, and no countdown.
    const Value read =
        game.ask("update_cd", {{"tp", 2}, {"id", id}, {"item", "home_cdx"}}, "response_update_cd");
    EXPECT_EQ(read["remain"], Value("0"));
    const Value second = build(100, 32, 30)["id"];
    EXPECT_LT(game.ask("update_cd", {{"tp", 2}, {"id", second}, {"item", "home_cdx"}},
                       "response_update_cd")["remain"]
                  .integer(),
              0);
}

TEST_F(RoomsTest, AreShownToVisitors) {
    const std::string room = finished(100, 20, 30), desk = finished(99, 36, 30);
    update(desk, {{"il", "1"}});
    update(room, {{"w", 487}});
    EXPECT_EQ(update(room, {{"w", 481}})["state"], Value("0"));
    TestGame other(server);
    other.logIn("somebody else's long id");
    other.visit(game.player);
    const Value seen = unserialize(other.ask("get_person_build", {}, "get_person_build_resp")["rs"]);
    EXPECT_EQ(seen[room]["i"], Value("0"));
    EXPECT_EQ(seen[room]["w"], Value("487"));
    EXPECT_EQ(seen[desk]["i"], Value("1"));
    // And nobody else's to change.
    EXPECT_EQ(other.ask("build_update", {{"id", room}, {"il", "1"}}, "build_update_resp")["state"],
              Value("0"));
}

TEST_F(RoomsTest, LandsAreOpenedWithCards) {
    const auto lands = [&] { return game.ask("zone_all_unlock", Value::table(), "zone_all_unlock_resp"); };
    EXPECT_EQ(lands(), (Value{{"z1", 1}, {"z2", 0}, {"z3", 0}, {"z4", 0}, {"z5", 0}, {"z6", 0}}));
    const auto refused = [&] {
        return !game.ask("zone_unlock", {{"z_id", "91"}}, "zone_unlock_resp")["z_id"].exists();
    };
    EXPECT_TRUE(refused()) << "the hospital has level 1";
    game.give(
        {{server::Count::level, 9}, {server::Count::blue_cards, 30}, {server::Count::yellow_cards, 30}});
    EXPECT_TRUE(refused()) << "purple cards are missing";
    EXPECT_EQ(game.record()["b_card"], Value("30"));
    game.give({{server::Count::purple_cards, 30}});
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(game.ask("zone_unlock", {{"z_id", "91"}}, "zone_unlock_resp")["z_id"], Value("91"));
        EXPECT_EQ(game.record()["b_card"], Value("21"));
    }
    EXPECT_EQ(lands()["z2"], Value(1));

    // Somebody else's land can be seen, but not opened.
    TestGame visitor(server);
    visitor.logIn("the id of somebody else");
    visitor.give({{server::Count::level, 19},
                  {server::Count::blue_cards, 80},
                  {server::Count::yellow_cards, 80},
                  {server::Count::purple_cards, 80}});
    visitor.ask("zone_unlock", {{"pid", game.player}, {"z_id", "93"}}, "zone_unlock_resp");
    EXPECT_EQ(visitor.ask("zone_all_unlock", {{"pid", game.player}}, "zone_all_unlock_resp"), lands());
    EXPECT_EQ(lands()["z4"], Value(0));
}

TEST_F(RoomsTest, MissingLandCardsAreSoldForGems) {
    const auto buy = [&](const char* card, const char* number) {
        return game.ask("gem_to_card", {{"card", card}, {"num", number}}, "gem_to_card_resp");
    };
    EXPECT_EQ(buy("b", "5"), (Value{{"card", "b"}, {"num", "5"}}));
    EXPECT_EQ(buy("y", "1"), (Value{{"card", "y"}, {"num", "1"}}));
    const Value refused = {{"card", "-1"}};
    EXPECT_EQ(buy("p", "1"), refused) << "8 gems are left";
    for (const char* number : {"0", "-5", "1000", "many"}) EXPECT_EQ(buy("b", number), refused) << number;
    EXPECT_EQ(buy("g", "1"), refused);
    EXPECT_EQ(game.record()["hg"], Value("8"));
}

}  // namespace
