/*
 * Checks what belongs to a hospital as a whole: its name, the trade of gems for money, its level,
 * and the thanks that cures bring. The tests speak as one or more games to a server and compare
 * the answers with the game's tables, so that new prices there don't break them. Two tests build
 * their servers themselves, because they start one again on the same folder or repeat the whole
 * course with another order of requests.
 */
#include "data/items.h"
#include "data/progress.h"
#include "server/deeds.h"
#include "temporary_folder.h"
#include "test_server.h"

namespace {

class HospitalTest : public testing::Test {
 protected:
    HospitalTest() { game.logIn(); }

    // Takes the game as a parameter so that several hospitals can compete for a name. The answer
    // is "1" if the name is theirs now, "-2" if another hospital has it and "-1" if it is refused
    // for another reason.
    std::string name(TestGame& player, const std::string& name) {
        return player.ask("hospital_name", {{"h_name", name}, {"o_name", ""}}, "hospital_name_resp")["state"]
            .text();
    }
    void give(server::Count count, std::int64_t number) {
        exchange(server.player(game.player), {{count, number}}, server::Reason::granted);
    }
    void buyMoney(int pack, bool expected) {
        EXPECT_EQ(game.ask("gold_convert_money", {{"num", pack}}, "gold_convert_money_resp")["result"],
                  Value(expected));
    }

    TestServer server;
    TestGame game{server};
};

TEST_F(HospitalTest, NamesAreFreeOnceAndBelongToOneHospital) {
    TestGame ben(server);
    ben.logIn("ben's long secret id");
    EXPECT_EQ(game.ask("get_hospital_renamed", {}, "get_hospital_renamed_resp")["rs"], Value("0"));
    EXPECT_EQ(name(game, "abc"), "-1");
    EXPECT_EQ(name(game, "two\nlines"), "-1");
    // The refusals before it haven't used up the free name.
    EXPECT_EQ(name(game, "阳光医院"), "1");
    EXPECT_EQ(name(ben, "阳光医院"), "-2");
    EXPECT_EQ(name(game, "阳光医院"), "1") << "it is called so already";
    EXPECT_EQ(name(ben, "Seaside"), "1");
    // These differ from the name only by case, by blanks of several kinds or by letters of another
    // script that look the same. The same id logs in each time, which works because a refusal
    // leaves it without a name.
    for (const char* same :
         {"Seaside", "seaside", " Seaside", "\u3000 Seaside \u3000", "Seaside\u2800", "Sеаsidе"}) {
        TestGame other(server);
        other.logIn("another long secret id");
        EXPECT_EQ(name(other, same), "-2") << same;
    }
    // Case, doubled blanks and the two ways to write an accented letter make no difference, and
    // the Turkish letters count as a pair too. An n with a tilde is another letter than a plain
    // one, so both names may exist.
    for (const auto& [first, second, state] : {std::tuple{"Врачи ночи", "ВРАЧИ  НОЧИ", "-2"},
                                               {"Café du Port", "Cafe\u0301 du Port", "-2"},
                                               {"Işık Evi", "IŞIK EVİ", "-2"},
                                               {"Casa Peña", "Casa Pena", "1"}}) {
        TestGame one(server), other(server);
        // The ids contain the names, so no hospital of an earlier round is met again.
        one.logIn("the long secret id of one with " + std::string(first));
        other.logIn("the long secret id of another with " + std::string(second));
        EXPECT_EQ(name(one, first), "1");
        EXPECT_EQ(name(other, second), state) << second;
    }
    TestGame twin(server);
    twin.logIn("the long secret id of a twin");
    EXPECT_EQ(name(twin, "Sea\u200bside"), "-1") << "it would look the same";
    // Neither the first name nor asking for it again has cost a gem.
    EXPECT_EQ(game.record()["hg"], Value("50"));
    // Fifty gems don't pay for the second name.
    EXPECT_EQ(name(game, "Moon Hospital"), "-1");
    EXPECT_EQ(game.record()["hn"], Value("阳光医院"));
}

// Its server is older than the signs by which names are told apart.
TEST(HospitalName, IsTakenAlsoWhereItHasLongStood) {
    // It outlives both servers, so the second finds the world that the first has left.
    const TemporaryFolder folder;
    // The first round takes the name. The second comes with another id and must find it taken.
    for (const char* state : {"1", "-2"}) {
        TestServer server(folder.path);
        TestGame game(server);
        game.logIn("the long secret id of one who reads " + std::string(state));
        EXPECT_EQ(game.ask("hospital_name", {{"h_name", "Seaside"}}, "hospital_name_resp")["state"],
                  Value(state));
        // Leaves the name in the world without its sign; the next server has to recognise it all
        // the same.
        server.running.world().database.run("DELETE FROM sign");
    }
}

TEST_F(HospitalTest, GemsBecomeMoneyWhileThereAreAny) {
    const auto& pack = *CoinPackRow::get(69000);
    buyMoney(69000, true);
    // The notice carries only the two counts that changed, both as they are after the trade.
    EXPECT_EQ(unserialize(game.wait("home_main_info")["rt"]),
              (Value{{"event", 61},
                     {"hg", std::to_string(50 - pack.gem)},
                     {"hm", std::to_string(40000 + pack.money)}}));
    // Neither a pack that costs too much nor a number without a pack may change or announce
    // anything.
    buyMoney(69005, false);
    buyMoney(1, false);
    EXPECT_FALSE(game.hears("home_main_info"));
    // A number below one still costs one gem, as the last check shows; more than there are costs
    // none.
    EXPECT_EQ(game.ask("use_gem", {{"tp", "4"}, {"num", "-5"}}, "use_gem_resp")["rs"], Value(true));
    EXPECT_EQ(game.ask("use_gem", {{"tp", "4"}, {"num", "500"}}, "use_gem_resp")["rs"], Value(false));
    EXPECT_EQ(game.record()["hg"].integer(), 50 - pack.gem - 1);
}

TEST_F(HospitalTest, ExperienceLiftsTheLevelWhichPays) {
    const auto level = [](int number) { return *HospitalLevelRow::get(number); };
    // Enough for levels 1 and 2 with 7 to spare, so one gift lifts the hospital by two levels and
    // the 7 stay as experience.
    give(server::Count::experience, level(1).exp + level(2).exp + 7);
    const Value record = game.record();
    EXPECT_EQ(record["hl"], Value("3"));
    EXPECT_EQ(record["h_exp"], Value("7"));
    // Each level that is reached pays, also the one that is passed through on the way.
    EXPECT_EQ(record["hm"].integer(), 40000 + level(2).num5 + level(3).num5);
    EXPECT_EQ(record["hg"].integer(), 50 + level(2).num6 + level(3).num6);
}

// Whoever comes back tells what the last connection has lost: of the day in which it ended, but not of all
// those since.
TEST(Days, BringNothingToWhoeverHasNotPlayed) {
    for (const bool asks_before_answered : {false, true}) {
        TestServer server;
        TestGame game(server);
        game.logIn();
        game.give({{server::Count::level, 9}});
        did(server.player(game.player), server::Deed::cured, 100);
        game.socket.close();
        server.pass(0);
        // Reports carry milliseconds, while the server counts seconds.
        const auto time = static_cast<std::int64_t>(server.now) * 1000;
        constexpr int days = 5, praises = 6;
        server.pass(days * seconds_a_day);
        game.connect();
        // Without a time the report stays empty. Otherwise i makes the six of a round differ, so
        // they can't be taken for one that was sent twice.
        const auto praise = [&](std::int64_t report) {
            for (int i = 0; i < praises; ++i)
                game.send("inspection_reward", {{"action_type", "6"},
                                                {"item_id", "60005"},
                                                {"report", report ? Value(report + i) : Value()}});
        };
        game.send("login", {{"platform", 2}, {"id", "a guest's long id"}});
        // Once these are sent before the login is answered, once not at all.
        if (asks_before_answered) praise(0);
        game.wait("login_response");
        for (int day = 0; day <= days; ++day) praise(time + day * 1000LL * seconds_a_day);
        game.hearAll();
        // 36 praises with a time were sent, six for each of six days. Five a day count, so ten are
        // those of the day on which the connection ended and those of today.
        EXPECT_LE(times(server.player(game.player), server::Deed::thanks_paid), 10) << asks_before_answered;
    }
}

TEST_F(HospitalTest, FivePraisesADayAreWorthSomething) {
    const auto praise = [&] {
        game.send("inspection_reward", {{"action_type", "6"}, {"item_id", "60005"}});
        game.send("praise_used");
        return game.record()["hm"].integer();
    };
    EXPECT_EQ(praise(), 40000);
    // Nine levels on top of the first make ten, whose pay is looked up below. Levels given like
    // this bring no money of their own.
    give(server::Count::level, 9);
    // Nobody thanks who cures nobody.
    EXPECT_EQ(praise(), 40000);
    EXPECT_EQ(times(server.player(game.player), server::Deed::thanked), 0);
    const auto cure = [&] { did(server.player(game.player), server::Deed::cured, 10); };
    cure();
    const int worth = MissionPayRow::get(10)->thank_money;
    for (int i = 1; i <= 5; ++i) EXPECT_EQ(praise(), 40000 + i * worth);
    // The sixth of the day is worth nothing.
    EXPECT_EQ(praise(), 40000 + 5 * worth);
    EXPECT_EQ(game.ask("get_praise_num", {}, "get_praise_num_resp")["num"], Value("5"));
    server.pass(86400);
    // The new day begins its count at 0 and has a cure of its own, so the next praise pays again.
    cure();
    EXPECT_EQ(game.ask("get_praise_num", {}, "get_praise_num_resp")["num"], Value("0"));
    EXPECT_EQ(praise(), 40000 + 6 * worth);
}

}  // namespace
