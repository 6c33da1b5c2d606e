/*
 * Plays seasons of a pass on a test server: quests give points, points give levels, and levels
 * give gifts on a free track and a paid one. The fixture starts one player an hour into a season.
 * Its helpers either send a player's requests or write to the tables of points and quests to get
 * somewhere fast, and both work on the same database. The tests ask for the state before they
 * write, so that there are rows to change.
 */
#include "data/season_pass.h"

#include "framework/json.h"
#include "server/deeds.h"
#include "server/hospital.h"
#include "server/staff.h"
#include "test_server.h"

namespace {

using namespace server;

class SeasonPass : public testing::Test {
 protected:
    // A Monday on which a season begins.
    static constexpr double monday = 1'701'648'000;

    SeasonPass() {
        server.pass(monday + 3600 - server.now);
        // Long requests count for several.
        game.agreed = {0, 5000};
        game.logIn();
        game.give({{Count::level, 29}, {Count::gems, 5000}});
        game.hearAll();
    }

    Player player() { return server.player(game.player); }
    // What already waits is thrown away first, or an older answer of the same name could be read
    // as the one to this request.
    Value state() {
        game.hearAll();  // a refusal has told it as well
        return game.ask("get_pass_match", {}, "get_pass_match_resp");
    }
    // For the season that runs now.
    Value ask(const char* request, Value fields, const char* answer) {
        // Purchases for another season are refused, so the running one is named here. There must
        // be one, as the result is followed unchecked; state() can be asked without it.
        fields.set("season", player().world.almanac.running(Occasion::season_pass, player().now)->begins);
        return game.ask(request, fields, answer);
    }
    int level() { return state()["cur_level"].whole(); }
    // Sets the points without any quest. state() comes first because UPDATE changes nothing where
    // no row exists; having no WHERE, it changes all rows and suits a test with one player.
    void reach(int level) {
        state();
        player().database.run("UPDATE season_pass SET points = ?", level * season_pass::points_for_level);
    }
    // Track 2 is free and track 1 needs the paid pass. Where the gift is a person, staff is the
    // one chosen, and 0 chooses nobody.
    bool claim(int track, int level, int staff = 0) {
        return ask("get_pass_reward", {{"tp", track}, {"index", level}, {"m_id", staff}},
                   "get_pass_reward_resp")["ret"] == Value("1");
    }
    bool collect(int place) {
        server.pass(1);  // nobody asks for hundreds of things at once
        return ask("finish_pass_quest", {{"index", place}}, "finish_pass_quest_resp")["ret"] == Value("1");
    }
    // All that is open, but for so many.
    void finishAllBut(int left) {
        // Marks the open quests as finished except the first ones by id: LIMIT -1 means no limit,
        // so OFFSET alone decides how many are skipped.
        player().database.run(
            "UPDATE pass_quest SET state = 2 WHERE id IN (SELECT id FROM pass_quest WHERE state = 1"
            " ORDER BY id LIMIT -1 OFFSET ?)",
            left);
        // A collected quest leaves the list and the next one moves up to its place, so the place
        // advances only after a refusal. Of three quests with the first unfinished, place 1 is
        // refused and place 2 is collected twice. The list is asked for anew in each round, as its
        // size changes.
        for (int place = 1; place <= static_cast<int>(unserialize(state()["quest_list"]).size());)
            place += !collect(place);
    }

    TestServer server;
    TestGame game{server};
};

TEST_F(SeasonPass, LeadsToTheLastLevelInTheLastWeekWithoutSomeOfTheQuests) {
    for (int week = 1; week <= season_pass::weeks; ++week) {
        EXPECT_LT(level(), season_pass::levels) << "week " << week;
        finishAllBut(2 * week);
        server.pass(week < season_pass::weeks ? season_pass::seconds_a_week : 0);
    }
    EXPECT_EQ(level(), season_pass::levels);
    EXPECT_EQ(times(player(), Deed::pass_completed), 1);
    server.pass(season_pass::seconds_a_week);
    EXPECT_EQ(level(), 0) << "the next season begins with nothing";
    EXPECT_FALSE(claim(2, 1));
}

TEST_F(SeasonPass, WhatWasNotTakenIsThereOnceTheSeasonIsOver) {
    reach(season_pass::levels);
    ask("buy_supperpass", Value::table(), "buy_supperpass_resp");
    EXPECT_TRUE(claim(2, 4));
    const auto crystals = held(player(), Count::crystals), gems = held(player(), Count::gems);
    const int staff = staffSize(player());
    server.pass(season_pass::weeks * season_pass::seconds_a_week);
    // The second round shows that nothing is handed out twice. The crystals of level 4 were
    // claimed before the counting began and aren't among the 45.
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(level(), 0);
        EXPECT_EQ(held(player(), Count::crystals), crystals + 45);
        EXPECT_EQ(held(player(), Count::gems), gems + 50);
        EXPECT_EQ(staffSize(player()), staff + 1);
        const Value mail = game.ask("get_sys_reward_lst", {}, "get_sys_reward_lst_resp");
        EXPECT_EQ(parseJson(mail["rt"].text()).size(), 1u) << mail["rt"].text();
    }
}

TEST_F(SeasonPass, AFinishedQuestCountsThoughNobodyCollectedIt) {
    state();
    // Twelve quests at 100 points make 1200, enough for four levels, and the free gift of level 4
    // is 5 crystals.
    player().database.run(
        "UPDATE pass_quest SET state = 2 WHERE id IN"
        " (SELECT id FROM pass_quest WHERE state = 1 LIMIT 12)");
    const auto crystals = held(player(), Count::crystals);
    server.pass(season_pass::weeks * season_pass::seconds_a_week);
    state();
    EXPECT_EQ(held(player(), Count::crystals), crystals + 5) << "four levels";
}

TEST_F(SeasonPass, WhoComesLateFindsAsManyQuestsAsEverybodyElse) {
    constexpr int weeks_missed = 4, each = 17;
    server.pass(weeks_missed * season_pass::seconds_a_week);
    EXPECT_LE(unserialize(state()["quest_list"]).size(), 20u) << "not all at once";
    // The list shows at most 20 quests at a time, so it takes several rounds to get through them.
    // Five weeks of 17 quests are 85, which makes 8500 points.
    for (int round = 0; round < 2 * weeks_missed; ++round) finishAllBut(0);
    EXPECT_EQ(state()["points"], Value(std::to_string(100 * each * (weeks_missed + 1))));
}

TEST_F(SeasonPass, CountsWhatIsDoneInARow) {
    constexpr int cures_in_a_row = 1028, needed = 20;
    state();
    player().database.run("UPDATE pass_quest SET quest = ?, before = 0, state = 1", cures_in_a_row);
    player().database.run("DELETE FROM pass_quest WHERE id > (SELECT min(id) FROM pass_quest)");
    const auto told = [&] {
        Value all = Value::table();
        for (const auto& [name, fields] : game.hearAll()) {
            if (name != "update_pass_quest_resp") continue;
            for (const auto& [place, quest] : unserialize(fields["finish_lst"])) all.add(quest);
        }
        return all.size();
    };
    // One short of the goal. The departure sets the count back to 0, so another 19 make 38 cures
    // in all but no 20 in a row; the single cure after them completes the quest.
    did(player(), Deed::cured, needed - 1);
    game.hearAll();
    did(player(), Deed::left);
    const Value news = unserialize(game.wait("update_pass_quest_resp")["quest_item_lst"]);
    EXPECT_EQ(news[1]["cur_num"], Value(0)) << "whoever looks on sees that it begins anew";
    did(player(), Deed::cured, needed - 1);
    EXPECT_FALSE(collect(1));
    EXPECT_EQ(told(), 0u);
    did(player(), Deed::cured);
    did(player(), Deed::left);
    did(player(), Deed::cured);
    EXPECT_EQ(told(), 1u);
    EXPECT_TRUE(collect(1)) << "what was reached stays so";
    EXPECT_FALSE(collect(1));
}

TEST_F(SeasonPass, RefusesWhatIsNotDue) {
    reach(7);
    const auto before = held(player(), Count::crystals);
    EXPECT_TRUE(claim(2, 4));
    EXPECT_EQ(held(player(), Count::crystals), before + 5);
    const struct {
        const char* what;
        int track, level;
    } claims[] = {{"twice", 2, 4},        {"not reached", 2, 9},    {"nothing there", 2, 3},
                  {"not paid for", 1, 4}, {"no such level", 2, 41}, {"no such track", 3, 4}};
    for (const auto& [what, track, level] : claims) EXPECT_FALSE(claim(track, level)) << what;
    EXPECT_EQ(held(player(), Count::crystals), before + 5);

    const auto gems = held(player(), Count::gems);
    const auto buy = [&] { return ask("buy_supperpass", Value::table(), "buy_supperpass_resp")["ret"]; };
    EXPECT_EQ(buy(), Value("1"));
    EXPECT_EQ(buy(), Value("-1"));
    EXPECT_EQ(held(player(), Count::gems), gems - season_pass::premium_price);
    EXPECT_TRUE(claim(1, 4));
}

TEST_F(SeasonPass, GoesOnWhenItWasMissingFromTheAlmanacForADay) {
    reach(3);
    ask("buy_supperpass", Value::table(), "buy_supperpass_resp");
    const auto crystals = held(player(), Count::crystals);
    auto& almanac = server.running.world().almanac;
    // almanac refers to the server's own, while whole is a copy made here, before anything is
    // replaced, so that the very same season can be put back.
    const auto leaveOutFor = [&, whole = almanac](int days) {
        almanac = Almanac("race Monday Thursday");
        for (int hour = 0; hour < 24 * days; ++hour) server.pass(3600);
        EXPECT_EQ(state()["active"], Value("0"));
        almanac = whole;
        server.pass(120);
    };
    leaveOutFor(1);
    EXPECT_EQ(state()["is_pay"], Value("1"));
    EXPECT_EQ(level(), 3);
    EXPECT_EQ(held(player(), Count::crystals), crystals);
    // One day without the season left the level and the paid pass as they were. After four days it
    // counts as over, although the almanac has it again.
    leaveOutFor(4);
    EXPECT_EQ(level(), 0) << "it was over";
}

TEST_F(SeasonPass, SaysNothingOfItsQuestsWhileNoneRuns) {
    constexpr int cures_in_a_row = 1028, needed = 20;
    state();
    player().database.run("UPDATE pass_quest SET quest = ?, before = 0, state = 1", cures_in_a_row);
    server.running.world().almanac = Almanac("race Monday Thursday");
    server.pass(120);
    game.hearAll();
    did(player(), Deed::cured, needed);
    for (const auto& [name, fields] : game.hearAll()) EXPECT_NE(name, "update_pass_quest_resp");
}

// Its window can be open when it ends.
TEST_F(SeasonPass, NobodyPaysForTheNextSeasonInsteadOfThisOne) {
    const Value season = state()["season"];
    const auto gems = held(player(), Count::gems);
    server.pass(season_pass::weeks * season_pass::seconds_a_week);
    for (const char* const purchase : {"buy_supperpass", "upgrade_pass_lv"}) {
        // Goes past the fixture's ask, which would fill in the new season. The old one is sent, as
        // a window left open would do.
        EXPECT_EQ(game.ask(purchase, {{"season", season}}, std::string(purchase) + "_resp")["ret"],
                  Value("-1"));
    }
    EXPECT_EQ(held(player(), Count::gems), gems);
    EXPECT_FALSE(state()["season"] == season);
}

TEST_F(SeasonPass, LetsOneOfThreeStrangersCome) {
    reach(season_pass::levels);
    ask("buy_supperpass", Value::table(), "buy_supperpass_resp");
    const auto offer = [&] { return unserialize("{" + state()["m_id"].text() + "}"); };
    const int first = offer()[1].whole(), known = 10000;
    EXPECT_EQ(offer().size(), 3u);
    addMember(player(), *EmployeeRow::get(first));
    for (const auto& [place, kind] : offer()) EXPECT_NE(kind, Value(first)) << "works here already";
    for (const int kind : {0, first, known}) EXPECT_FALSE(claim(1, season_pass::levels, kind)) << kind;
    const int chosen = offer()[2].whole();
    const auto claimAll = [&](int kind) {
        return unserialize(
                   ask("clear_pass_reward", {{"m_id", kind}}, "clear_pass_reward_resp")["all_reward_lst"])
            .size();
    };
    // The person chosen isn't on offer any more, so the 64 other gifts are handed out and that one
    // stays behind. The next request brings it, and the last finds nothing left to take.
    EXPECT_EQ(claimAll(first), 39u + 25u) << "the rest doesn't wait for a better choice";
    EXPECT_EQ(claimAll(chosen), 1u);
    EXPECT_TRUE(employs(player(), chosen));
    EXPECT_EQ(ask("clear_pass_reward", {{"m_id", chosen}}, "clear_pass_reward_resp")["ret"], Value("-1"));
}

}  // namespace
