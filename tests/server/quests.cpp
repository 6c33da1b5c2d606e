/*
 * Plays a hospital through a simulated game client against an in-process server and checks main
 * quests, three-part goals, the daily board, the wheel, the calendar, achievements and the
 * hospital score. A typical test prepares state by game.give, by did() for things done or by SQL
 * straight into the tables, then asks the server by message and compares the reply. Time moves
 * only by server.pass, so whatever depends on midnight is reached by computing the seconds to it.
 * Replies and unasked messages share one queue, which is why tests empty it with game.hearAll
 * before they wait for a particular message. The score alone is checked without a server.
 */
#include "data/quests.h"

#include <cmath>
#include <map>
#include <set>
#include <tuple>

#include "data/goals.h"
#include "data/items.h"
#include "data/patients.h"
#include "data/perks.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/shops.h"
#include "data/stages.h"
#include "net/report_number.h"
#include "server/deeds.h"
#include "server/quota.h"
#include "server/rankings.h"
#include "server/staff.h"
#include "server/union.h"
#include "test_server.h"

namespace {

using server::Count;
using server::Deed;

// Each test gets a server of its own with one guest logged in, so nothing done in one test is seen
// by another.
class QuestsTest : public testing::Test {
 protected:
    QuestsTest() { game.logIn(); }

    // Builds the server's view of the logged-in player anew at each call, from the id that the
    // client holds.
    server::Player player() { return server.player(game.player); }
    // The reply carries qid and num as text and state as a boolean, so expectations compare with
    // Value("59001") but with Value(true).
    Value quest() { return game.ask("get_questsystem_info", Value::table(), "get_questsystem_info_resp"); }
    // Gives back only whether the reward was paid. A refusal is an ordinary reply with false, so a
    // test can claim too early or twice without losing the connection.
    Value claim(int id) {
        return game.ask("get_questsystem_reward", {{"qid", std::to_string(id)}},
                        "get_questsystem_reward_resp")["result"];
    }
    // A hospital that has everything.
    void flourish() {
        // These go through the server's own giving, while the staff, rooms, research and land
        // below are written straight into the tables, past the checks that hiring or building
        // would make.
        game.give({{Count::level, 199},
                   {Count::money, 20'000'000},
                   {Count::honour, 2000},
                   {Count::doctors, 50},
                   {Count::nurses, 50},
                   {Count::cleaners, 50}});
        // i % 3 deals the 150 members out evenly over the kinds 11000, 21000 and 31000, 50 of
        // each, all with one star and full energy and morale.
        auto& database = player().database;
        for (int i = 0; i < 150; ++i) {
            database.run(
                "INSERT INTO member (player, kind, star, energy, morale, salary) VALUES (?, ?, 1, 100, 100, "
                "1)",
                player().id, 11000 + 10000 * (i % 3));
        }
        // Puts up a room with level 0 that is not stored. They all stand on the same spot, which
        // is enough for counting them.
        const auto build = [&](int type) {
            database.run(
                "INSERT INTO room (player, type, x, y, side, level, wallpaper, stored, built,"
                " upgraded, paid_money, paid_gems) VALUES (?, ?, 20, 20, 1, 0, 480, 0, 0, 0, 0, 0)",
                player().id, type);
        };
        for (const auto& room : RoomTypeRow::all()) build(room.id);
        // The loop before has built one of each type, so these two types end up with one more.
        for (const int asked_for_twice : {100, 200}) build(asked_for_twice);
        // The value rises with the room: 200 gets 7005, 201 gets 7105 and 210 gets 8005. OR
        // REPLACE lets a research that is already there be overwritten.
        for (int room = 200; room <= 210; ++room) {
            database.run("INSERT OR REPLACE INTO research VALUES (?, ?, ?)", player().id, room,
                         7000 + 100 * (room - 200) + 5);
        }
        // Land that the player already has is left as it is, thanks to OR IGNORE.
        for (int land = 90; land <= 95; ++land)
            database.run("INSERT OR IGNORE INTO land (player, id) VALUES (?, ?)", player().id, land);
    }
    // Everything goes well for a long time.
    void succeed() {
        // Called again for each quest or goal, because those that count from their own beginning
        // take no account of what was done before them.
        server.pass(60);
        for (const auto& disease : DiseaseRow::all()) did(player(), Deed::cured, 5000, disease.id);
        did(player(), Deed::money_earned, 30'000'000);
        for (const Deed deed :
             {Deed::emergency_mastered, Deed::daily_quest_done, Deed::dressed, Deed::polished,
              Deed::room_upgraded, Deed::book_read, Deed::device_bought, Deed::study_ended, Deed::wheel_spun,
              Deed::rune_used, Deed::patient_looked_at, Deed::visited, Deed::own_safe_emptied})
            did(player(), deed, 50);
        // The three deeds are recorded separately for each stage, as a quest may ask for a win,
        // for two stars or for three.
        for (const auto& stage : StageRow::all()) {
            for (const Deed stars :
                 {Deed::stage_won, Deed::stage_won_with_two_stars, Deed::stage_won_with_three_stars})
                did(player(), stars, 1, stage.id);
        }
    }
    // Puts the player at this quest whatever came before it. With before and told at 0 nothing is
    // subtracted and no progress has been reported yet; columns not named here take their
    // defaults.
    void becomes(int quest) {
        player().database.run("INSERT OR REPLACE INTO quest (player, id, before, told) VALUES (?, ?, 0, 0)",
                              player().id, quest);
    }

    // Must stay above game: members are built in the order of their declaration, and game is given
    // a reference to the server.
    TestServer server;
    TestGame game{server};
};

// It came with the quest before, and the next one may be days away.
TEST_F(QuestsTest, TheLastOfWhatAQuestWantsUsedIsNotForSale) {
    // The kind is 3 for things that are counted, such as books and boosters, and 1 for a single
    // piece of equipment, where what is the piece's own id and not its model.
    const auto sell = [&](int kind, const Value& what, int number) {
        return game.ask("sell_bag_item", {{"tp", std::to_string(kind)}, {"item", what}, {"num", number}},
                        "sell_bag_item_resp")["result"];
    };
    constexpr int book = 60011, better_book = 60012, booster = 452, boot = 63104, better_boot = 63103;
    constexpr int use_a_booster = 59012, dress_somebody = 59022, read_a_book = 59023, polish = 59047;
    // The numbers matter below: three plain books beside one better one, and two boosters, so that
    // selling all and selling all but one can be told apart.
    game.give({{server::item(book), 3}, {server::item(better_book), 1}, {server::item(booster), 2}});
    // Empties the queue, so that the first equipment message find() waits for is the one its own
    // gift causes.
    game.hearAll();
    // Equipment gets an id of its own when it is given, and the game learns it only from the
    // update message. That id is what sell() needs.
    const auto find = [&](int model) {
        game.give({{server::item(model), 1}});
        return unserialize(game.wait("get_equip_update_resp")["rt"])["id"];
    };
    const Value piece = find(boot);
    const auto begin = [&](int quest) {
        player().database.run("INSERT OR REPLACE INTO quest (player, id, before, told) VALUES (?, ?, 0, 0)",
                              game.player, quest);
    };
    // Either book serves this quest. All three plain ones may go while the better one remains, but
    // then the better one is the last and is refused.
    begin(read_a_book);
    EXPECT_EQ(sell(3, std::to_string(book), 3), Value(true)) << "there is another one";
    EXPECT_EQ(sell(3, std::to_string(better_book), 1), Value(false));
    // Selling both boosters would leave none and is refused as a whole; selling one of the two
    // leaves one for the quest.
    begin(use_a_booster);
    EXPECT_EQ(sell(3, std::to_string(booster), 2), Value(false));
    EXPECT_EQ(sell(3, std::to_string(booster), 1), Value(true));
    EXPECT_EQ(sell(3, std::to_string(better_book), 1), Value(true)) << "nobody asks for it now";
    // The boot is the only piece there is, so somebody could not be dressed without it.
    begin(dress_somebody);
    EXPECT_EQ(sell(1, piece, 1), Value(false));
    // With a second piece in the bag, a mere count of pieces would let either go. The polishing
    // quest must look at which of them can be polished.
    const Value better_piece = find(better_boot);
    begin(polish);
    EXPECT_EQ(sell(1, better_piece, 1), Value(false)) << "the other one can't be polished";
    EXPECT_EQ(sell(1, piece, 1), Value(true));
    // The quest has moved on to books, so even the last piece of equipment is free to go.
    begin(read_a_book);
    EXPECT_EQ(sell(1, better_piece, 1), Value(true));
}

TEST_F(QuestsTest, FollowOneAnotherAndPayOnce) {
    const auto& first = *MainQuestRow::get(59001);
    EXPECT_EQ(quest()["qid"], Value("59001"));
    // Nothing has been done for it yet.
    EXPECT_EQ(claim(59001), Value(false));
    // The client reports this deed itself, by the number of the achievement it belongs to.
    game.send("achievement_progress",
              {{"a_type", std::to_string(static_cast<int>(AchievementGoal::patients_looked_at))}});
    // The game hears of it as it happens.
    EXPECT_EQ(game.wait("get_questsystem_info_resp")["state"], Value(true));
    // Being done with the first quest doesn't open the second: only the quest the player stands at
    // can be claimed.
    EXPECT_EQ(claim(59002), Value(false));
    const auto money = game.record()["hm"].integer();
    EXPECT_EQ(claim(59001), Value(true));
    // The first claim has moved the player on to 59002, so repeating it finds another quest and
    // pays nothing. The money below shows that exactly one reward arrived.
    EXPECT_EQ(claim(59001), Value(false));
    EXPECT_EQ(game.record()["hm"].integer(), money + first.num);
    EXPECT_EQ(quest()["qid"], Value("59002"));
    EXPECT_EQ(quest()["num"], Value("0"));
}

// Nobody is stuck before one that needs what the game hasn't got yet, or behind a gap in the numbers: whoever
// does well at everything comes to the last.
TEST_F(QuestsTest, TheQuestsAndGoalsGoOnToTheLast) {
    // Quests that look at the hospital are satisfied by this once, whereas those that count deeds
    // need succeed() at each step.
    flourish();
    int id = 0;
    std::vector<int> quests;
    // Reads the current quest into id. Messages sent while succeed() was at work would otherwise
    // be taken for the answer to the new question.
    const auto next = [&] {
        // What it said of the progress has been overtaken.
        while (game.hears("get_questsystem_info_resp")) game.wait("get_questsystem_info_resp");
        return id = quest()["qid"].whole();
    };
    // Ends when the server names an id that has no row, which is how it shows that the last quest
    // is behind the player.
    while (MainQuestRow::get(next())) {
        succeed();
        // Must be an ASSERT: after a refused claim the player would stay at the same quest and the
        // loop would never end.
        ASSERT_EQ(claim(id), Value(true)) << id;
        quests.push_back(id);
    }
    // Equal sizes show that no quest was left out. The order is then checked with five-digit ids
    // multiplied by 100, so that 59013 becomes 5901300 and 5901301 falls between it and 59014,
    // which becomes 5901400.
    EXPECT_EQ(quests.size(), MainQuestRow::all().size());
    // What came later stands between two that keep their numbers.
    EXPECT_TRUE(std::ranges::is_sorted(quests, {}, [](int one) { return one < 100'000 ? 100 * one : one; }));

    int goals = 0, goal = 0;
    // The goal's id is the key of the table in the answer, not a field in it. The loop serves only
    // to get at that key.
    const auto present = [&] {
        const Value answer = game.ask("get_target_rate", Value::table(), "get_target_rate_resp");
        for (const auto& [id, parts] : unserialize(answer["rs"])) goal = id.whole();
        return goal;
    };
    // Works as the loop over the quests does, with the same need to stop at the first refusal.
    while (GoalRow::get(present())) {
        succeed();
        const Value request{{"targetid", std::to_string(goal)}};
        ASSERT_EQ(game.ask("get_target_reward", request, "get_target_reward_resp")["result"], Value(true))
            << goal;
        ++goals;
    }
    EXPECT_GT(goals, 15);
}

// Players stand at its number, however soon its patients come by now.
TEST_F(QuestsTest, AQuestKeepsItsNumber) {
    // Maps a quest's id to the illness it must ask for. Changing the target of one of these rows
    // would change the task of players who already stand there.
    const std::map<int, int> illnesses = {{59081, 205001}, {59100, 205005}, {59280, 206007}, {59427, 210001}};
    for (const auto& [id, illness] : illnesses) EXPECT_EQ(MainQuestRow::get(id)->target, illness) << id;
}

// A research that is done stays so: whoever is asked for it again has nothing to do.
TEST_F(QuestsTest, WhatStaysDoneIsAskedForOnce) {
    // Only these kinds are compared. Deeds that are counted from a quest's beginning may well be
    // asked for again with the same number.
    constexpr QuestGoal stay_done[] = {QuestGoal::reach_level, QuestGoal::have_rooms,
                                       QuestGoal::reach_research};
    // Keyed by kind, target and number, with the id of the first quest that asked for it. Two
    // quests for the same kind and target are fine as long as the number differs.
    std::map<std::tuple<int, int, int>, int> asked;
    for (const auto& row : MainQuestRow::all()) {
        if (!std::ranges::count(stay_done, QuestGoal{row.tp})) continue;
        // try_emplace leaves an existing entry alone, so on a clash earlier still points to the
        // first quest and the message can name both.
        const auto [earlier, is_new] = asked.try_emplace({row.tp, row.target, row.number}, row.id);
        EXPECT_TRUE(is_new) << earlier->second << " and " << row.id;
    }
}

// Whatever it asks for, it can be reached: no quest has a reward that can't be given.
TEST_F(QuestsTest, EveryRewardCanBeGiven) {
    for (const auto& row : MainQuestRow::all()) {
        // A zero in one of the three columns means that the quest has no reward of that sort.
        for (const int reward : {row.reward, row.reward_equip, row.reward_rune}) {
            if (reward) {
                EXPECT_NE(server::item(reward).kind, server::GoodKind::unknown) << row.id;
            }
        }
    }
}

TEST_F(QuestsTest, WhoPolishesBecauseAQuestAsksForItLosesNothing) {
    constexpr int polish_five_times = 59092, orange = 63401;
    // The quest has to be there before the polishing starts, since it is the quest that keeps the
    // results from getting worse.
    becomes(polish_five_times);
    game.hearAll();
    game.give({{server::item(orange), 1}, {Count::money, 1'000'000}});
    const Value piece = unserialize(game.wait("get_equip_update_resp")["rt"])["id"];
    Value before;
    for (int i = 0; i < 5; ++i) {
        // Polishes the same line of the same piece each time, so that each result can be held
        // against the one before it.
        const Value answer = game.ask("equip_enchant", {{"equip", piece}, {"pos", 1}}, "equip_enchant_resp");
        const Value line = unserialize(answer["rs"])["attr"][1.];
        ASSERT_TRUE(line.isTable());
        // The first polish has nothing to compare with. After it the kind of the attribute must
        // stay and its number may only stay or rise.
        if (i > 0) {
            EXPECT_EQ(line["t"], before["t"]);
            EXPECT_GE(line["n"].integer(), before["n"].integer());
        }
        before = line;
    }
}

TEST_F(QuestsTest, WhoseRoomsAreAllAtTheTopNeedsNoMoreUpgrades) {
    // Takes the first quest of this kind from the table instead of a fixed id, so the test
    // survives a renumbering as long as one such quest exists.
    const int upgrade_rooms =
        std::ranges::find(MainQuestRow::all(), static_cast<int>(QuestGoal::upgrade_room), &MainQuestRow::tp)
            ->id;
    flourish();
    becomes(upgrade_rooms);
    // All rooms were built at level 0, so there is still plenty to upgrade and the quest is open.
    EXPECT_EQ(quest()["state"], Value(false));
    // Raising the levels by SQL records no upgrade as a deed. If the quest is done now, it is
    // because no room is left that could be upgraded.
    player().database.run("UPDATE room SET level = ? WHERE player = ?", RoomLevelRow::top_level, player().id);
    EXPECT_EQ(quest()["state"], Value(true));
    EXPECT_EQ(claim(upgrade_rooms), Value(true));
}

TEST_F(QuestsTest, WhoHasUpgradedARoomBeforeAnybodyAskedForItHasDoneSo) {
    // These are the quests just before the ones of interest, because the way on to a quest through
    // a claim decides what it counts from.
    constexpr int before_first = 59006, before_next = 59025;
    did(player(), Deed::room_upgraded, 1);
    // The same earlier upgrade is counted by the first quest that asks for one, and not once more
    // by the later one.
    for (const auto& [quest_before, done] : {std::pair(before_first, true), {before_next, false}}) {
        becomes(quest_before);
        // A reported progress this high makes the quest count as done, whatever it asks for, so
        // the claim can go through.
        player().database.run("UPDATE quest SET told = 1000000000 WHERE player = ?", player().id);
        ASSERT_EQ(claim(quest_before), Value(true));
        EXPECT_EQ(quest()["state"], Value(done));
    }
}

TEST_F(QuestsTest, SomeCountFromTheirBeginningOthersLookAtTheHospital) {
    // Earned before any quest for money begins; the last part of this test shows that it isn't
    // counted there.
    did(player(), Deed::money_earned, 1'000'000);
    becomes(59004);  // a rest room
    EXPECT_EQ(quest()["num"], Value("0"));
    // No deed is recorded for this room. The quest can only find it by looking at the hospital.
    player().database.run(
        "INSERT INTO room (player, type, x, y, side, level, wallpaper, stored, built,"
        " upgraded, paid_money, paid_gems) VALUES (?, 300, 20, 20, 1, 0, 480, 0, 0, 0, 0, 0)",
        player().id);
    // An older server may have kept the number of one that counted from its beginning.
    player().database.run("UPDATE quest SET before = 1, goal = 0 WHERE player = ?", player().id);
    // Were before still subtracted, the one room would give 1 - 1 = 0 and the quest would be open
    // again.
    EXPECT_EQ(quest()["state"], Value(true));
    // Nobody takes back that it is done.
    player().database.run("DELETE FROM room WHERE player = ?", player().id);
    // The room is gone, but the quest was already seen to be done by the question above, and that
    // has to last.
    EXPECT_EQ(quest()["state"], Value(true));
    // Nor does an update after which it asks for more.
    player().database.run("UPDATE quest SET told = 0 WHERE player = ?", player().id);
    EXPECT_EQ(quest()["state"], Value(true));
    constexpr int before = 5906301;  // the next one counts money
    becomes(before);
    player().database.run("UPDATE quest SET told = 1000000 WHERE player = ?", player().id);
    EXPECT_EQ(claim(before), Value(true));
    // The 1,000,000 coins from the start of the test are left out, since this quest counts from
    // the moment it begins.
    EXPECT_EQ(quest()["num"], Value("0"));
    did(player(), Deed::money_earned, 10);
    EXPECT_EQ(quest()["num"], Value("10"));
}

TEST_F(QuestsTest, AnUpdateLeadsOnWhoeverStandsAtAQuestThatHasChanged) {
    constexpr int earn_money = 59199, gone = 5919801;
    constexpr int money = static_cast<int>(QuestGoal::earn_money), cures = static_cast<int>(QuestGoal::cure);
    // The total that the cases are measured against: a before of 900 leaves 100 earned, while one
    // of 2000 can't belong to this count at all.
    did(player(), Deed::money_earned, 1000);
    // Each case is a stored row as a former state may have left it. Progress is kept when goal and
    // target still fit; otherwise counting begins anew at the quest that is there now.
    const struct {
        const char* what;
        int id;
        std::int64_t before, told;
        int goal, target;
        int progress;
    } cases[] = {{"it asks for the same", earn_money, 900, 100, money, 0, 100},
                 {"it asked for cures", earn_money, 5, 20, cures, 0, 0},
                 {"it asked for somebody else", earn_money, 5, 20, money, 7, 0},
                 {"it has gone", gone, 5, 20, money, 0, 0},
                 {"an older server kept no goal", earn_money, 900, 100, 0, 0, 100},
                 {"nor that it was another", earn_money, 2000, 20, 0, 0, 0}};
    for (const auto& now : cases) {
        // Values follow the order of the table's columns, so a new or moved column must be
        // followed here. OR REPLACE clears away the row of the case before.
        player().database.run("INSERT OR REPLACE INTO quest VALUES (?, ?, ?, ?, 0, ?, ?)", player().id,
                              now.id, now.before, now.told, now.goal, now.target);
        // Something may happen before the game asks.
        did(player(), Deed::money_earned, 1);
        game.hearAll();
        const Value told = quest();
        EXPECT_EQ(told["qid"].whole(), earn_money) << now.what;
        // Each round earns one more coin, so the fifth case stands at 1005 - 900 = 105 and not at
        // 100. The tolerance of 6 covers these coins.
        EXPECT_NEAR(told["num"].whole(), now.progress, 6) << now.what;
        // The row must have been brought up to date as well, with the goal it now has, so that the
        // next update can tell whether it has changed.
        EXPECT_TRUE(player().database.has("SELECT 1 FROM quest WHERE goal = ?", money)) << now.what;
    }
}

// Late in the evening nobody comes any more with whom the game would hear of it.
TEST_F(QuestsTest, WhoeverOpensALandHearsAtOnceThatTheQuestIsDone) {
    constexpr int open_a_second_land = 59032, cards = 20;
    becomes(open_a_second_land);
    // The level and the cards are there so that the land can be opened at all.
    game.give({{Count::level, 9},
               {Count::blue_cards, cards},
               {Count::yellow_cards, cards},
               {Count::purple_cards, cards}});
    // Opening the land must cause a message of its own; one left over from becoming the quest or
    // from the gifts would make the last check pass for nothing.
    game.hearAll();
    game.ask("zone_unlock", {{"z_id", "91"}}, "zone_unlock_resp");
    EXPECT_TRUE(game.hears("get_questsystem_info_resp"));
}

// An illness hardly comes any more once the hospital has left its level behind.
TEST_F(QuestsTest, WhoWasCuredBeforeTheQuestForTheirIllnessCounts) {
    // The first quest in the table that asks for a particular illness; its number and target say
    // how many of whom to cure.
    const auto illness =
        std::ranges::find(MainQuestRow::all(), static_cast<int>(QuestGoal::cure_disease), &MainQuestRow::tp);
    did(player(), Deed::cured, illness->number, illness->target);
    // Starts one quest earlier and claims that one, so that the quest for the illness begins in
    // the ordinary way, after its patients were cured. This needs the quest before it to have the
    // id just below.
    becomes(illness->id - 1);
    // Progress is what was counted less before, so a before far below zero makes the earlier quest
    // appear long finished.
    player().database.run("UPDATE quest SET before = -1000000 WHERE player = ?", player().id);
    game.give({{Count::level, 50}});
    EXPECT_EQ(claim(illness->id - 1), Value(true));
    EXPECT_EQ(quest()["state"], Value(true));
}

// The game was left open for a night, and nobody was fit to work.
TEST_F(QuestsTest, ACureRateIsReachedAlsoAfterABadNight) {
    constexpr int six_of_ten = 59018, hiccups = 200006;
    // A bad night before the quest begins: 300 patients leave and nobody is cured.
    did(player(), Deed::left, 300, hiccups);
    becomes(six_of_ten);
    EXPECT_EQ(quest()["num"], Value("0"));
    // Twelve cures and no failure since the quest began would be a full hundred. What is told is
    // 12 of all 312 so far, which is 3.8 and becomes 3.
    did(player(), Deed::cured, 12, hiccups);
    game.hearAll();
    EXPECT_EQ(quest()["num"], Value("3")) << "those few may have been lucky";
    // With eight more gone there are 20 patients since the quest began, and 12 of 20 make the 60
    // it asks for. Counted with the bad night it would still be below 4.
    did(player(), Deed::left, 8, hiccups);
    game.hearAll();
    EXPECT_EQ(quest()["num"], Value("60"));
    EXPECT_EQ(quest()["state"], Value(true));

    becomes(six_of_ten);
    did(player(), Deed::left, 300, hiccups);
    game.hearAll();
    EXPECT_EQ(quest()["num"], Value("3")) << "that night came when the quest was there";
    // Of these 50 patients 30 are cured, which is 60 again. With the 300 of the second night it
    // would be 30 of 350, so a rate must be able to leave a bad stretch behind.
    did(player(), Deed::cured, 30, hiccups);
    did(player(), Deed::left, 20, hiccups);
    game.hearAll();
    EXPECT_EQ(quest()["num"], Value("60"));
}

TEST_F(QuestsTest, AGoalIsReachedInItsThreeParts) {
    const auto goal = [&] {
        return unserialize(game.ask("get_target_rate", Value::table(), "get_target_rate_resp")["rs"])[71001.];
    };
    const auto claimGoal = [&] {
        return game.ask("get_target_reward", {{"targetid", "71001"}}, "get_target_reward_resp")["result"];
    };
    // A hundred cures, 50,000 coins and half of all patients cured.
    EXPECT_EQ(goal(), (Value{{"t1", "0"}, {"t2", "0"}, {"t3", "0"}}));
    // Having the coins is enough for the second part; they needn't have been earned.
    game.give({{Count::level, 5}, {Count::money, 50000}});
    did(player(), Deed::cured, 100, 200006);
    // 100 cured of 201 are 49.75 percent, told as 4900: whole percents, counted in hundredths.
    // That is just short of the half that is needed, so the claim below is refused.
    did(player(), Deed::left, 101, 200006);
    EXPECT_EQ(goal(), (Value{{"t1", "1"}, {"t2", "1"}, {"t3", "4900"}}));
    EXPECT_EQ(claimGoal(), Value(false));
    // What has been saved up may be spent while the rest is still to do.
    game.give({{Count::money, -50000}});
    // Now 101 of 202 are cured, exactly half, which is enough. The coins are gone by now, yet
    // their part stays done.
    did(player(), Deed::cured, 1, 200006);
    const auto cards = game.record()["p_card"].integer();
    EXPECT_EQ(claimGoal(), Value(true));
    EXPECT_EQ(claimGoal(), Value(false));
    EXPECT_EQ(game.record()["p_card"].integer(), cards + 5);
}

TEST_F(QuestsTest, WhoeverHadTheCoinsOfAGoalWhenALevelPaidThemNeedntSaveThemAgain) {
    long long experience = 0;
    // Adds up the experience that levels 1 to 4 ask for, which brings the hospital to level 5 with
    // all the level rewards on the way.
    for (int level = 1; level < 5; ++level) experience += HospitalLevelRow::get(level)->exp;
    game.give({{Count::experience, experience}});
    // Takes away whatever money is held, so the second part can't be met by the present balance,
    // only by what was there when the levels paid.
    game.give({{Count::money, -held(player(), Count::money)}});
    const Value goal = unserialize(game.ask("get_target_rate", {}, "get_target_rate_resp")["rs"])[71001.];
    EXPECT_EQ(goal["t2"].text(), "1");
}

TEST_F(QuestsTest, TheBoardHasThreeNewOnesEachDay) {
    const auto board = [&] {
        return unserialize(game.ask("daily_quest_list", Value::table(), "daily_quest_list_resp")["rs"]);
    };
    EXPECT_EQ(board().size(), 0u) << "too early";
    game.give({{Count::level, 9}});
    const Value first = board();
    ASSERT_EQ(first.size(), 3u);
    // Asking again must not draw new quests; the board is kept for the day.
    EXPECT_EQ(board(), first);
    // Handing in a quest that isn't done gets no reply at all, not a refusal.
    game.send("daily_quest_reward", {{"pos", 1}});
    EXPECT_FALSE(game.hears("daily_quest_reward_resp"));
    constexpr int finish_one = 59019;
    becomes(finish_one);
    // Which quests are on the board isn't fixed, so the deeds are done in such numbers that the
    // first place is finished whatever was drawn.
    for (const Deed deed :
         {Deed::received, Deed::cured, Deed::money_earned, Deed::cured_with_traits, Deed::emergency_ended,
          Deed::emergency_mastered, Deed::wheel_spun, Deed::video_watched, Deed::visited, Deed::stage_won})
        did(player(), deed, 100'000);
    // The main quest asks for a finished daily quest and is content once one could be handed in.
    EXPECT_EQ(game.ask("get_questsystem_info", {}, "get_questsystem_info_resp")["state"], Value(true))
        << "before it is handed in";
    const Value done =
        unserialize(game.ask("daily_quest_reward", {{"pos", 1}}, "daily_quest_reward_resp")["q_data"]);
    EXPECT_EQ(done["q_id"], first[1.]["q_data"]["q_id"]);
    // The place is filled again at once, and with another quest than the one just paid.
    const Value next = unserialize(game.wait("remove_daily_quest_resp")["new_quest"]);
    EXPECT_NE(next["q_data"]["q_id"], done["q_id"]);
    EXPECT_EQ(times(player(), Deed::daily_quest_done), 1);
    server.pass(86400);
    EXPECT_EQ(board().size(), 3u);
}

TEST_F(QuestsTest, WhatWasDoneInTimeIsPaidAlsoWhenNobodyHandsItIn) {
    game.give({{Count::level, 3}});
    const auto board = [&] {
        return unserialize(game.ask("daily_quest_list", Value::table(), "daily_quest_list_resp")["rs"]);
    };
    ASSERT_EQ(board().size(), 3u) << "all three kinds that there are at this level";
    // Only the cures are done within the day. The patients received after midnight below must not
    // count for yesterday's board.
    did(player(), Deed::cured, 1000);
    server.pass(86400);
    game.hearAll();
    did(player(), Deed::received, 1000);
    const auto money = game.record()["hm"].integer();
    // Asking for the new board is what settles the old one, so the money was read before it and is
    // compared after it.
    EXPECT_EQ(board().size(), 3u);
    EXPECT_EQ(times(player(), Deed::daily_quest_done), 1) << "the others came too late";
    EXPECT_EQ(game.record()["hm"].integer(), money + 300 * 4);
    // Settling must happen once: a second look at the board pays nothing more.
    board();
    EXPECT_EQ(times(player(), Deed::daily_quest_done), 1);
}

// Builders go on while the game is closed, also those who were sent last: of them the server hears with the
// next start alone.
TEST_F(QuestsTest, AnUpgradeThatEndsInTimeIsPaidAlsoWhenNobodyPlaysByThen) {
    constexpr int upgrade_a_room = 10013, an_hour = 3600;
    game.give({{{server::GoodKind::room, 200}, 1}, {Count::level, 20}, {Count::money, 100'000}});
    auto& database = player().database;
    // A room that is given lies in store; this puts it up, so that it can be upgraded.
    database.run("UPDATE room SET stored = 0 WHERE player = ?", player().id);
    const auto room = database.first<std::int64_t>("SELECT id FROM room WHERE player = ?", player().id);
    // paid is the running total after each round and not the payment of that round: the first
    // upgrade ends too late, the other two in time.
    const struct {
        int from_midnight;  // 0: it takes less than two hours
        int paid;
    } upgrades[] = {{an_hour, 0}, {-an_hour, 1}, {0, 2}};
    for (const auto& [from_midnight, paid] : upgrades) {
        // Rounds down to the start of today and adds two days, so there is always time left to
        // reach 22:00 before that midnight.
        const auto midnight = (static_cast<std::int64_t>(server.now) / seconds_a_day + 2) * seconds_a_day;
        server.pass(static_cast<double>(midnight) - 2 * an_hour - server.now);
        game.connect();
        game.logIn();
        game.hearAll();
        // upgraded holds the moment when the builders are done, here one hour after or before
        // midnight.
        if (from_midnight)
            database.run("UPDATE room SET upgraded = ? WHERE id = ?", midnight + from_midnight, *room);
        // The quest is put on the board by hand, as a drawn one might be another. Starting from
        // the number of upgrades so far, a single further one completes it.
        database.run(
            "INSERT INTO daily_quest (player, day, place, quest, needed, before, level)"
            " VALUES (?, ?, 1, ?, 1, ?, 20)",
            player().id, player().today(), upgrade_a_room, times(player(), Deed::room_upgraded));
        game.socket.close();
        server.pass(60);
        // From 22:00 this leads to a little after 06:00 on the next day, well past the end of each
        // upgrade.
        server.pass(8 * an_hour);
        game.connect();
        game.logIn();
        // The last round sends the order only after the new login, but dated 22:00, from before
        // the connection closed. The server has to reckon the end from that date.
        if (!from_midnight)
            game.send("build_upgrade", {{"bid", std::to_string(*room)},
                                        {"lv", 2},
                                        {"report", (midnight - 2 * an_hour) * reports_in_a_second}});
        game.ask("refresh_time", Value::table(), "refresh_time_resp");
        game.ask("daily_quest_list", Value::table(), "daily_quest_list_resp");
        EXPECT_EQ(times(player(), Deed::daily_quest_done), paid);
    }
}

// Whoever has studied sits there until the player has seen it.
TEST_F(QuestsTest, AStudyThatEndsInTimeIsPaidAlsoWhenThePlayerSeesItOnTheNextDay) {
    // A study is put to its end by hand below, with the course lasting one hour and ending an hour
    // after or before midnight.
    constexpr int finish_studying = 11010, an_hour = 3600;
    game.give({{server::item(11000), 1}});
    // The late end comes first, so the count is still 0 after it and 1 after the one in time.
    for (const int from_midnight : {an_hour, -an_hour}) {
        const auto midnight = (player().today() + 2) * seconds_a_day;
        server.pass(static_cast<double>(midnight) - 2 * an_hour - server.now);
        game.hearAll();
        // The start is set one duration before the wanted end: for an end at 23:00 the course
        // begins at 22:00 and lasts 3600 seconds.
        player().database.run("INSERT OR REPLACE INTO course SELECT id, 200, 0, ?, ?, 10 FROM member",
                              midnight + from_midnight - an_hour, an_hour);
        player().database.run(
            "INSERT INTO daily_quest (player, day, place, quest, needed, before, level)"
            " VALUES (?, ?, 1, ?, 1, 0, 20)",
            player().id, player().today(), finish_studying);
        server.pass(8 * an_hour);
        game.hearAll();
        game.ask("daily_quest_list", Value::table(), "daily_quest_list_resp");
        EXPECT_EQ(times(player(), Deed::daily_quest_done), from_midnight < 0);
    }
}

TEST_F(QuestsTest, WhatIsPaidOnTheNextDayIsWhatItsOwnDayPromised) {
    const auto& almanac = server.running.world().almanac;
    auto bonus = almanac.next(server::Occasion::activity, static_cast<std::int64_t>(server.now));
    // Goes from one activity to the next in the almanac until it finds one that raises quest
    // rewards.
    while (bonus->activity != perk::quest_rewards)
        bonus = almanac.next(server::Occasion::activity, bonus->begins);
    // Leaves 4000 seconds of the bonus, time enough to see the board and do the work while it
    // still holds.
    server.pass(static_cast<double>(bonus->ends) - 4000 - server.now);
    game.hearAll();
    game.give({{Count::level, 9}});
    const auto board = [&] {
        return unserialize(game.ask("daily_quest_list", Value::table(), "daily_quest_list_resp")["rs"]);
    };
    std::int64_t promised = 0;
    for (const auto& [place, quest] : board()) {
        for (const std::string reward : {"reward1", "reward2"}) {
            // The board shows the plain reward, and the bonus adds half: 300 would become 450.
            // Only money is added up, as other rewards don't show in the balance.
            if (quest["q_data"][reward + "_type"].whole() == money_item)
                promised += quest["q_data"][reward + "_num"].integer() * 3 / 2;
        }
    }
    for (const Deed deed :
         {Deed::received, Deed::cured, Deed::money_earned, Deed::cured_with_traits, Deed::emergency_ended,
          Deed::emergency_mastered, Deed::wheel_spun, Deed::video_watched, Deed::room_upgraded,
          Deed::study_begun, Deed::visited, Deed::stage_won})
        did(player(), deed, 100'000);
    // Twice what was left, so the bonus has been over for 4000 seconds when the rewards are paid.
    server.pass(8000);
    game.hearAll();
    const auto money = held(player(), Count::money);
    game.send("daily_quest_list");
    std::int64_t told = 0;
    // Each quest that is paid is reported by a message of its own. Both the balance and the sum of
    // these messages must agree with what was promised.
    for (const auto& [name, message] : game.hearAll()) {
        if (name != "daily_quest_reward_resp") continue;
        const Value quest = unserialize(message["q_data"]);
        for (const std::string reward : {"reward1", "reward2"}) {
            if (quest[reward + "_type"].whole() == money_item) told += quest[reward + "_paid"].integer();
        }
    }
    EXPECT_EQ(held(player(), Count::money), money + promised);
    EXPECT_EQ(told, promised);
}

// The server hears of the last minute of the day when the next one has begun.
TEST_F(QuestsTest, WhatWasDoneWhileTheConnectionHungOverMidnightIsPaid) {
    game.give({{Count::level, 3}});
    const auto board = [&] {
        return unserialize(game.ask("daily_quest_list", Value::table(), "daily_quest_list_resp")["rs"]);
    };
    ASSERT_EQ(board().size(), 3u);
    // fmod gives the seconds since midnight, so this stops 30 seconds before the next one.
    server.pass(86400 - 30 - std::fmod(server.now, 86400));
    game.hearAll();
    server.pass(60);
    // It is 30 seconds past midnight for the server, but the game's messages are 40 seconds old
    // and thus belong to 23:59:50 of the day before.
    game.late = 40;
    game.hearAll();
    did(player(), Deed::received, 1000);
    did(player(), Deed::cured, 1000);
    for (int place = 1; place <= 2; ++place) game.send("daily_quest_reward", {{"pos", place}});
    game.late = 0;
    game.hearAll();
    // The connection has caught up, so the new day has begun for this player and the third quest
    // can't be finished any more.
    did(player(), Deed::money_earned, 1'000'000);
    board();
    EXPECT_EQ(times(player(), Deed::daily_quest_done), 2) << "the coins came too late";
}

// Whoever was asked for today's free turn yesterday has it still; and nobody has yesterday's for saying so.
TEST_F(QuestsTest, ADayIsOverWhenTheGameHasToldOfIt) {
    game.give({{Count::level, 3}});
    const auto isFree = [&] {
        return game.ask("get_gamble_info", {{"action", 1}}, "get_gamble_info_resp")["num"].boolean();
    };
    const auto spin = [&] { game.ask("start_gamble", Value::table(), "start_gamble_resp"); };
    // Takes seconds relative to midnight: -30 stops at 23:59:30 and 30 at half a minute past
    // midnight.
    const auto sleepUntil = [&](int after_midnight) {
        server.pass(86400 + after_midnight - std::fmod(server.now, 86400));
    };
    sleepUntil(-30);
    game.hearAll();
    server.pass(60);
    // Half a minute past midnight less 40 seconds is still yesterday, whose free turn hasn't been
    // used.
    game.late = 40;
    EXPECT_TRUE(isFree());
    spin();
    EXPECT_FALSE(isFree());
    // Now the messages come from 20 seconds past midnight, so the new day counts and brings a free
    // turn of its own.
    game.late = 10;
    EXPECT_TRUE(isFree());
    spin();
    // By its age this message belongs to yesterday again, but the player has already been seen in
    // the new day and stays there.
    game.late = 40;
    EXPECT_FALSE(isFree()) << "nobody goes back into a day that is over";

    sleepUntil(30);
    game.connect();
    game.logIn();
    // These 40 seconds reach back to before the connection began, so the spin is counted today and
    // uses up today's turn.
    game.late = 40;
    spin();
    game.late = 0;
    EXPECT_FALSE(isFree()) << "a connection brings nothing from before it";
}

// What counts by the day would begin anew each time.
TEST_F(QuestsTest, NobodyGoesBackToTheDayOfTheirLastVisit) {
    const auto day = player().today();
    game.socket.close();
    server.pass(60);
    server.pass(86400);
    game.connect();
    // The login is sent by hand and followed by nothing but a question for the time, so that
    // little else can move the day on.
    game.send("login", {{"platform", 2}, {"id", "a guest's long id"}, {"channel", "demo"}});
    game.send("get_time");
    game.wait("get_time_resp");
    server.pass(1);
    EXPECT_EQ(player().today(), day + 1);
}

// But what the last connection has kept back belongs to it, also when the new one hangs before it can tell.
TEST_F(QuestsTest, WhatWasKeptBackBelongsToItsDay) {
    did(player(), Deed::cured);
    const auto done = static_cast<std::int64_t>(server.now);
    game.socket.close();
    server.pass(60);
    server.pass(86400);
    game.connect();
    game.logIn();
    server.pass(30);
    // Dated to the moment before the first connection closed, more than a day ago. The total must
    // include it, but today's count must not.
    game.send("praise_used", {{"report", done * reports_in_a_second}});
    game.hearAll();
    EXPECT_EQ(times(player(), Deed::thanked), 1);
    EXPECT_EQ(timesToday(player(), Deed::thanked), 0);
}

TEST_F(QuestsTest, TheBoardAsksForAllThatAHospitalCanDoAndAlwaysForItsOwnWork) {
    game.give({{Count::level, 19}, {Count::money, 1'000'000}});
    constexpr int visits = 5, challenges = 6, joining = 8, union_talk = 9, transfers = 11;
    // Collects the kinds that appear on 30 boards, as one board shows only three. On each day at
    // least one quest must be among those whose row has no require_num.
    const auto kindsOfAMonth = [&](int patients_gone = 0) {
        std::set<int> kinds;
        for (int day = 0; day < 30; ++day) {
            server.pass(86400);
            game.hearAll();
            // Has to come before the board is asked for and again on each day, since the day's
            // patients are what the drawing looks at.
            lowerQuota(player(), patients_gone);
            bool has_own_work = false;
            for (const auto& [place, quest] :
                 unserialize(game.ask("daily_quest_list", Value::table(), "daily_quest_list_resp")["rs"])) {
                const auto& row = *DailyQuestRow::get(quest["q_data"]["tp_id"].whole());
                kinds.insert(row.quest_type);
                has_own_work = has_own_work || !row.require_num;
            }
            EXPECT_TRUE(has_own_work) << day;
        }
        return kinds;
    };
    const auto alone = kindsOfAMonth();
    // Without a union there is one to join but none to talk to or send patients to, and without
    // other players there is nobody to visit.
    for (const int kind : {challenges, joining}) EXPECT_TRUE(alone.contains(kind)) << kind;
    for (const int kind : {visits, union_talk, transfers}) EXPECT_FALSE(alone.contains(kind)) << kind;
    TestGame other(server);
    other.logIn("another guest's long id");
    other.give({{Count::level, 4}});
    // Another player has to be entered in the rankings before they can be visited.
    rank(server.player(other.player));
    EXPECT_TRUE(kindsOfAMonth().contains(visits));
    const Value rules = {{"name", "Evening Shift"},
                         {"des", "Come in"},
                         {"type", 1},
                         {"level_limit", 1},
                         {"lang", 1},
                         {"icon", 3},
                         {"icon_bg", 4},
                         {"icon_color", 2}};
    game.ask("create_union", {{"info", serialize(rules)}}, "create_union_resp");
    ASSERT_TRUE(unionOf(player()));
    const auto together = kindsOfAMonth();
    for (const int kind : {union_talk, transfers}) EXPECT_TRUE(together.contains(kind)) << kind;
    EXPECT_FALSE(together.contains(joining));
    EXPECT_FALSE(kindsOfAMonth(100'000).contains(transfers)) << "nobody comes any more";
    for (const StageRow& stage : StageRow::all()) {
        // Stopping here relies on the stages being sorted by the level that unlocks them; the
        // hospital is at level 19.
        if (stage.unlock > 19) break;
        for (const Deed deed :
             {Deed::stage_won, Deed::stage_won_with_two_stars, Deed::stage_won_with_three_stars})
            did(player(), deed, 1, stage.id);
    }
    EXPECT_FALSE(kindsOfAMonth().contains(challenges)) << "all of them have three stars";

    // Also checks that the board still has three places, so that a quest taken off it has to be
    // replaced.
    const auto hasUnionTalk = [&] {
        const Value board =
            unserialize(game.ask("daily_quest_list", Value::table(), "daily_quest_list_resp")["rs"]);
        EXPECT_EQ(board.size(), 3u);
        return std::ranges::any_of(board, [](const auto& quest) {
            return DailyQuestRow::get(quest.value["q_data"]["tp_id"].whole())->quest_type == union_talk;
        });
    };
    while (!hasUnionTalk()) server.pass(86400);
    leave(player());
    EXPECT_FALSE(hasUnionTalk()) << "there is nobody to talk to any more";
}

// The board never asks for what only tomorrow can bring.
TEST_F(QuestsTest, TheBoardKnowsWhatIsLeftOfTheDay) {
    game.give({{Count::level, 19}});
    constexpr int emergencies = 4, study = 14, cures = 16, tricky = 18, perfect = 20;
    // Returns the number asked for by kind, and checks the pay of cures along the way.
    const auto needed = [&] {
        std::map<int, std::int64_t> kinds;
        for (const auto& [place, quest] :
             unserialize(game.ask("daily_quest_list", Value::table(), "daily_quest_list_resp")["rs"])) {
            const auto& row = *DailyQuestRow::get(quest["q_data"]["tp_id"].whole());
            const auto number = kinds[row.quest_type] = quest["q_data"]["num"].integer();
            // 55 in an hour pay it in full.
            if (row.quest_type == cures) {
                // With ten minutes left, a sixth of an hour, fewer than ten cures are asked for
                // and a sixth of the full pay is offered.
                const int full = 300 * MissionPayRow::get(20)->quest_money;
                EXPECT_EQ(quest["q_data"]["reward1_num"].integer(), number < 10 ? full / 6 : full);
            }
        }
        return kinds;
    };
    // Ten minutes before midnight, for many days.
    server.pass(86400 - 600 - std::fmod(server.now, 86400));
    // The drawing differs from day to day, so many boards are looked at, each ten minutes before
    // midnight.
    for (int day = 0; day < 20; ++day) {
        for (const auto& [kind, number] : needed()) {
            EXPECT_FALSE(kind == emergencies || kind == perfect || kind == tricky) << kind;
            EXPECT_NE(kind, study) << "there is no room for it";
            if (kind == cures) {
                EXPECT_LT(number, 10);
            }
        }
        server.pass(86400);
    }
    // Only six tricky patients a day count.
    server.pass(3600);
    for (int day = 0; day < 20; ++day) {
        game.hearAll();
        // Seven is one more than count in a day. They are cured before the day's board is drawn,
        // so a quest for more couldn't be finished.
        did(player(), Deed::cured_with_traits, 7);
        EXPECT_FALSE(needed().contains(tricky));
        server.pass(86400);
    }
}

TEST_F(QuestsTest, TheBoardAsksNobodyToStudyWhereAllPlacesAreTakenUntilTomorrow) {
    flourish();
    const auto isAskedInAMonth = [&] {
        constexpr int study = 14, end_of_study = 19;
        bool is_asked = false;
        for (int day = 0; day < 30; ++day) {
            server.pass(86400);
            game.hearAll();
            for (const auto& [place, quest] :
                 unserialize(game.ask("daily_quest_list", Value::table(), "daily_quest_list_resp")["rs"])) {
                const int kind = DailyQuestRow::get(quest["q_data"]["tp_id"].whole())->quest_type;
                is_asked = is_asked || kind == study || kind == end_of_study;
            }
        }
        return is_asked;
    };
    // Puts three members on courses in a study room for 8,640,000 seconds, which is 100 days and
    // outlasts both months looked at here.
    player().database.run(
        "INSERT INTO course SELECT member.id, 100, room.id, ?, 8640000, 10 FROM member, room"
        " WHERE room.type = ? LIMIT 3",
        player().now, study_room);
    EXPECT_FALSE(isAskedInAMonth());
    // One place becomes free while the other two stay taken, and that is enough for studying to be
    // asked for again.
    player().database.run("DELETE FROM course WHERE member = (SELECT min(member) FROM course)");
    EXPECT_TRUE(isAskedInAMonth());
}

TEST_F(QuestsTest, WhatADayHasOnlyOnceCountsFromTheMorning) {
    // The spin comes before the quest for it begins. Counting from its beginning would make the
    // player wait for tomorrow's free turn.
    did(player(), Deed::wheel_spun);
    constexpr int before = 5901301;
    becomes(before);
    player().database.run("UPDATE quest SET told = 1 WHERE player = ?", player().id);
    EXPECT_EQ(claim(before), Value(true));
    EXPECT_EQ(quest()["qid"], Value("59014"));
    EXPECT_EQ(quest()["state"], Value(true));
    // So it is with challenges: whoever has had all tries can win no other one before tomorrow.
    did(player(), Deed::stage_won, 1, 1);
    becomes(59034);
    game.give({{Count::level, 8}});
    EXPECT_EQ(claim(59034), Value(true));
    EXPECT_EQ(quest()["state"], Value(true));
}

TEST_F(QuestsTest, TheWheelTurnsOnceForFreeAndPaysWhatItShows) {
    const auto spin = [&] { return game.ask("start_gamble", Value::table(), "start_gamble_resp"); };
    const auto board = [&] { return game.ask("get_gamble_info", {{"action", 1}}, "get_gamble_info_resp"); };
    const auto take = [&] {
        return game.ask("get_gamble_reward", {{"randomseed", "x"}}, "get_gamble_reward_resp");
    };
    EXPECT_EQ(spin()["ret"], Value("-1")) << "too early";
    // Comes to 16 gems for a player who starts with 50, and lifts the level to where the wheel
    // turns.
    game.give({{Count::level, 4}, {Count::gems, 16 - 50}});
    const Value first = unserialize(board()["rs"]);
    EXPECT_EQ(first.size(), 16u);
    EXPECT_EQ(board()["num"], Value(true));
    // There is no prize to take before the wheel has been turned.
    EXPECT_EQ(take()["reward"], Value(false));
    // The index points into the board as it was read before the spin, and the cell there holds the
    // id of the prize.
    const int cell = spin()["target_index"].whole();
    const auto& prize = *WheelPrizeRow::get(first[cell].whole());
    const Value won = take();
    EXPECT_EQ(won["item"].integer(), prize.reward_type);
    EXPECT_EQ(won["num"].integer(), prize.num);
    EXPECT_EQ(take()["reward"], Value(false));
    // The cell of a prize that was taken is marked, so the board has to be read anew for the next
    // spin.
    EXPECT_EQ(unserialize(board()["rs"])[cell], Value(WheelPrizeRow::won));

    // The next one costs 7 gems, the one after it 9.
    game.give({{Count::gems, 16 - game.record()["hg"].integer()}});
    EXPECT_EQ(board()["goldnum"].integer(), 1);
    spin();
    EXPECT_EQ(game.record()["hg"], Value("9"));
    EXPECT_EQ(board()["goldnum"].integer(), 3);
    EXPECT_EQ(times(player(), Deed::wheel_spun), 2);
}

TEST_F(QuestsTest, TheCalendarGivesOnePresentADay) {
    const auto calendar = [&] {
        return unserialize(game.ask("daily_login", {{"login", "1"}}, "daily_login_resp")["rs"]);
    };
    // The server answers with two messages, first the calendar and then the result, so they are
    // waited for in this order.
    const auto take = [&](int day) {
        // The game sees first how its calendar is now.
        game.ask("daily_login_reward", {{"day", day}}, "daily_login_resp");
        return game.wait("daily_login_reward_resp")["ret"];
    };
    // Nothing can be taken before the calendar has been opened for the first time.
    EXPECT_EQ(take(1), Value("-1"));
    EXPECT_EQ(calendar()["day"], Value(1));
    // Asking twice on one day must not move the calendar on.
    EXPECT_EQ(calendar()["day"], Value(1));
    // A day that hasn't come gives -1, while one already taken gives -2.
    EXPECT_EQ(take(2), Value("-1"));
    EXPECT_EQ(take(1), Value("1"));
    EXPECT_EQ(take(1), Value("-2"));
    EXPECT_EQ(calendar()["record"][1.], Value(1));
    for (int day = 2; day <= 30; ++day) {
        server.pass(86400);
        EXPECT_EQ(calendar()["day"], Value(day));
        EXPECT_EQ(take(day), Value("1")) << day;
    }
    EXPECT_EQ(times(player(), Deed::calendar_filled), 1);
    server.pass(86400);
    EXPECT_EQ(calendar()["round"], Value(2));
    EXPECT_EQ(calendar()["record"][1.], Value(0));
    // What nobody has unwrapped comes with the next round.
    const auto gems = held(player(), Count::gems);
    // Opens the calendar each day of the second round without taking anything, so the gems must
    // stay the same until the round is over.
    for (int day = 2; day <= 30; ++day) {
        server.pass(86400);
        calendar();
    }
    EXPECT_EQ(held(player(), Count::gems), gems);
    server.pass(86400);
    EXPECT_EQ(calendar()["round"], Value(3));
    EXPECT_GT(held(player(), Count::gems), gems);
}

TEST_F(QuestsTest, AchievementsComeOnceAndStay) {
    const auto step = std::ranges::find(AchievementRow::all(), static_cast<int>(AchievementGoal::litter),
                                        &AchievementRow::small_type);
    // One short of the first step, so that a single further deed must bring the message.
    did(player(), Deed::litter_cleared, step->target_1 - 1);
    EXPECT_FALSE(game.hears("achievement_update"));
    did(player(), Deed::litter_cleared);
    const Value news = unserialize(game.wait("achievement_update")["data"]);
    EXPECT_TRUE(news["date"].exists());
    did(player(), Deed::litter_cleared);
    EXPECT_FALSE(game.hears("achievement_update"));
    game.ask("achievement_finish_lst", Value::table(), "achievement_finish_lst_resp");
    const Value all = unserialize(game.wait("achievement_resp")["rs"]);
    // Entries are serialized within the serialized list. The count goes on past the target: one
    // short of it, then two more, makes target_1 + 1.
    EXPECT_EQ(unserialize(all[std::to_string(step->id)])["finish_num"].integer(), step->target_1 + 1);

    // Achievements for an illness keep the illness's id in small_type, so the first row whose
    // small_type is a known disease will do.
    const auto cures = std::ranges::find_if(
        AchievementRow::all(), [](const auto& row) { return DiseaseRow::get(row.small_type) != nullptr; });
    did(player(), Deed::cured, cures->target_1, cures->small_type);
    EXPECT_TRUE(std::ranges::any_of(game.hearAll(), [&](const auto& heard) {
        return heard.second["id"] == Value(std::to_string(cures->id));
    }));

    // What the game alone sees, it can't have seen a hundred times at once, nor where nobody brings it about.
    game.send("achievement_progress", {{"a_type", "26"}});
    // The report itself has no reply to wait for. Once the heartbeat is answered, the server has
    // dealt with what was sent before it.
    game.ask("heartbeat", Value::table(), "heartbeat_resp");
    EXPECT_EQ(times(player(), Deed::fire_put_out), 0);
    game.give({{Count::level, 17}});
    const auto putOutHundred = [&] {
        for (int i = 0; i < 100; ++i) game.send("achievement_progress", {{"a_type", "26"}});
        game.ask("heartbeat", Value::table(), "heartbeat_resp");
        return times(player(), Deed::fire_put_out);
    };
    // Of a hundred reports sent at once only ten are counted.
    EXPECT_EQ(putOutHundred(), 10);
    server.pass(3600);
    EXPECT_EQ(putOutHundred(), 10) << "nobody has come";
    // Each patient received allows one more report, so three of them lift the total from 10 to 13;
    // an hour without patients has changed nothing.
    did(player(), Deed::received, 3);
    EXPECT_EQ(putOutHundred(), 13);
    // Money is counted by the server itself, so the client's word for it adds nothing.
    game.send("achievement_progress", {{"a_type", "24"}});  // the money earned
    game.ask("heartbeat", Value::table(), "heartbeat_resp");
    EXPECT_EQ(times(player(), Deed::money_earned), 0);
}

// hospitalScore needs only a filled Reputation, so neither server nor login is involved. Only the
// direction of each change is checked, which leaves the weights free to be tuned.
TEST(Score, GrowsWithTheHospitalAndFallsWithItsDead) {
    Reputation hospital = {.level = 1};
    const auto first = hospitalScore(hospital);
    hospital.room_levels = {0, 3};
    hospital.staff = {{11000, 1}, {40000, 5}};
    EXPECT_GT(hospitalScore(hospital), first);
    hospital.cured = 10;
    const auto healthy = hospitalScore(hospital);
    // Everything else stays as it was, so the fall in the score can only come from the dead.
    hospital.died = 20;
    EXPECT_LT(hospitalScore(hospital), healthy);
}

}  // namespace
