/*
 * Keeps each player's running union quest, from the board to the moment it is counted, given up or
 * runs out. Progress comes from hear() for deeds and from countPatient() for the patients some
 * quests send. Both write to the row in union_quest that ownQuest() reads. end() removes that row
 * and leaves a line in the log, while count() also passes the score on to countQuests(), and so to
 * the union's medals. What somebody has taken, bought and scored in a race stands in
 * union_quester, written by adjust() and read by runnerOf(). At the end of a race finish() settles
 * whatever still runs before it reads the points for the keys.
 */
#include "server/union_quests.h"

#include <algorithm>
#include <string>
#include <vector>

#include "data/care_rules.h"
#include "data/patients.h"
#include "data/union_race.h"
#include "data/unions.h"
#include "framework/serialize.h"
#include "server/answers.h"
#include "server/boosts.h"
#include "server/chat.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/mail.h"
#include "server/neighbours.h"
#include "server/treatment.h"
#include "server/union_board.h"
#include "server/union_gifts.h"
#include "server/union_race.h"
#include "server/why.h"

namespace server {
namespace {

using Task = UnionQuestRow;

// So many log lines stay for each player; end() drops the oldest beyond them.
constexpr int lines_kept = 30;

// --- The member's own quest

struct Quest {
    // The fields stand in the order of the columns that ownQuest() selects.
    int task;
    std::string traits;
    // The end is set once, when the quest is taken, and is never later than the end of the race.
    std::int64_t begun, ends;
    int finished, cured;  // so many of what it asks for; and of patients, those who went home cured

    // There is no check for a missing row here: ownQuest() lets a quest through only if its task
    // has one.
    const Task& row() const { return *Task::get(task); }
    // More than was asked for is also done, as advance() doesn't cut the count off at the goal.
    bool isDone() const { return finished >= row().goal(); }
    // What its patients have earned so far; all others pay in the end.
    int score() const { return row().sendsPatients() ? row().reward * cured : isDone() ? row().score() : 0; }
};

// One that only a newer game knows can't be done here, and the next takes its place.
std::optional<Quest> ownQuest(const Player& player) {
    // A quest with an unknown task reads as none, but its row stays in the table until take()
    // writes over it or the race ends.
    const auto quest = player.database.first<Quest>(
        "SELECT task, traits, begun, ends, finished, cured FROM union_quest WHERE player = ?", player.id);
    return quest && Task::get(quest->task) ? quest : std::nullopt;
}

// What is sent as active_time is the moment the quest ends, not how long it lasts. The score is
// what it would bring now, so it may still be 0.
Value describe(const Player& player, const Quest& quest) {
    Value record = {{"id", quest.task},
                    {"pid", std::to_string(player.id)},
                    {"p_name", nameOf(player)},
                    {"lv", held(player, Count::level)},
                    {"finish_num", quest.finished},
                    {"cure_num", quest.cured},
                    {"active_time", quest.ends},
                    {"score", quest.score()}};
    // Traits are stored as serialized text. A quest without them has an empty text, and s_data is
    // left out.
    if (!quest.traits.empty()) record.set("s_data", unserialize(quest.traits));
    return record;
}

// These numbers are stored in union_quest_line and sent as action_type, so a new order would
// change the meaning of the lines already kept.
enum class Outcome { done = 1, failed, given_up, too_late };

// Closes a quest in whichever way it ended: the row goes, a line comes. It changes neither points
// nor the number of quests taken; that is up to the caller.
void end(const Player& player, const Quest& quest, Outcome outcome, int score = 0) {
    player.database.run("DELETE FROM union_quest WHERE player = ?", player.id);
    player.database.run("INSERT INTO union_quest_line VALUES (?, ?, ?, ?)", player.id, quest.task, score,
                        outcome);
    // The lines have no time of their own, so rowid tells which came last. With 30 kept, the 31st
    // pushes out the first.
    player.database.run(
        "DELETE FROM union_quest_line WHERE player = ?1 AND rowid NOT IN (SELECT rowid FROM"
        " union_quest_line WHERE player = ?1 ORDER BY rowid DESC LIMIT ?2)",
        player.id, lines_kept);
}

// A quest that is done can't be too late; it waits to be handed in. The others are measured by
// player.done, not by player.now, which take() uses to set the end.
bool isTooLate(const Player& player, const Quest& quest) {
    return !quest.isDone() && player.done >= quest.ends;
}

// Whoever plays has seen its clock; everybody else finds a letter.
void runOut(const Player& player, const Quest& quest) {
    constexpr int words = 10111;
    end(player, quest, Outcome::too_late);
    const auto game = player.world.online.find(player.id);
    // Whoever came back only after the end counts as not having seen it, and gets the letter
    // although they are online.
    if (game == player.world.online.end() || game->second.came > quest.ends)
        sendLetter(player, {.words = words});
}

// Whatever wasn't done in time is over. Only the player's own game ends it, which has told by then what it
// did.
std::optional<Quest> present(const Player& player) {
    // Asking can change things: a quest found too late is closed here, with its log line and
    // perhaps a letter. Use ownQuest() where nothing may change.
    const auto quest = ownQuest(player);
    if (!quest || !isTooLate(player, *quest)) return quest;
    runOut(player, *quest);
    return {};
}

// Sends the whole quest again after each change. Without a quest nothing is sent.
void tellQuest(const Player& player) {
    if (const auto quest = ownQuest(player))
        player.send("update_quest_data_resp", {{"my_active", describe(player, *quest)}});
}

void sendQuests(Player& player, const Value&) {
    const auto home = unionOf(player);
    Value all = Value::table();
    // This has to come before the log is read below: a quest that ends just here then has its line
    // in the same answer.
    if (const auto own = present(player)) all.set("my_active", describe(player, *own));
    std::vector<Value> others, lines;
    if (home) {
        for (const PlayerId id : membersOf(player.world, home->id)) {
            const Player member(player.world, id);
            // Quests of the others are read with ownQuest(), so that looking at them doesn't end
            // them. One that is too late is merely left out, and the player's own is already in
            // my_active.
            const auto quest = id == player.id ? std::nullopt : ownQuest(member);
            if (quest && !isTooLate(member, *quest)) others.push_back(describe(member, *quest));
        }
    }
    struct Line {
        int task, score, outcome;
    };
    // The oldest line goes first. Each is serialized by itself and travels as a text within the
    // list.
    for (const Line& line : player.database.all<Line>(
             "SELECT task, score, outcome FROM union_quest_line WHERE player = ? ORDER BY rowid", player.id))
        lines.emplace_back(
            serialize({{"id", line.task}, {"score", line.score}, {"action_type", line.outcome}}));
    all.set("active_list", Value::list(std::move(others)));
    all.set("log_list", Value::list(std::move(lines)));
    player.send("get_union_active_quest_resp", {{"rt", std::move(all)}});
}

// --- What the player does with them

void adjust(const Player& player, int taken, int bought, int resets, std::int64_t points) {
    const auto race = presentRace(player.world);
    // This is how a new race begins for a player: counts from another race read as 0, and the row
    // is written anew with the present race. After 5 quests last week, the first one now stores 0
    // + 1, while the points of all time go on growing.
    const Runner now = runnerOf(player);
    player.database.run(
        "INSERT OR REPLACE INTO union_quester (player, begins, taken, bought, resets,"
        " week_points, points) VALUES (?, ?, ?, ?, ?, ?, ?)",
        player.id, race ? race->begins : 0, now.taken + taken, now.bought + bought, now.resets + resets,
        now.week_points + points, now.points + points);
}

void take(Player& player, const Value& request) {
    // The answer when the place on the board is empty or holds another quest than the one the game
    // asked for.
    constexpr const char* is_taken = "-2";
    const auto refuse = [&](const char* why = refused) {
        player.send("start_gang_quest_resp", {{"ret", why}});
    };
    const auto wanted = questAt(player, request["pos"]);
    const Runner now = runnerOf(player);
    // Tested only while a race runs for the player. Without one, mayRace() below tells the reason
    // instead.
    if (raceFor(player) && (!wanted || wanted->task != request["q_id"].whole())) return refuse(is_taken);
    // The order decides which reason the player is told, as the first failure stops the rest.
    // present() also clears away a quest that is too late, so it doesn't block the new one. The
    // prefix server:: is needed because the lambda above hides the function of that name.
    const bool may =
        mayRace(player) && (!present(player) || server::refuse(player, Why::has_a_union_quest)) &&
        (now.taken < quests_a_race + now.bought || server::refuse(player, Why::has_had_all_union_quests));
    // Without a race an empty place has passed the first test, so it is tested again before it is
    // read.
    if (!wanted || !may) return refuse();
    const Task& task = *Task::get(wanted->task);
    if (held(player, Count::level) < task.level) return refuse();
    // mayRace() has passed, so there are a race and a union to read from. The quest ends with the
    // race if that comes first: one of 3600 seconds, taken 600 seconds before the end, has just
    // 600. Nothing is finished or cured yet.
    player.database.run("INSERT OR REPLACE INTO union_quest VALUES (?, ?, ?, ?, ?, ?, 0, 0)", player.id,
                        unionOf(player)->id, task.id, wanted->traits, player.now,
                        std::min(player.now + task.time, raceFor(player)->ends));
    // The quest counts towards the limit as soon as it is taken, not when it is handed in.
    adjust(player, 1, 0, 0, 0);
    // The game needs both before it hears that the quest runs.
    tellQuest(player);
    takeDown(player, *wanted);
    player.send("start_gang_quest_resp", {{"ret", done}, {"q_id", std::to_string(task.id)}});
}

// The quest goes back to the board with its traits and the time it was begun. The caller holds a
// copy, so it can still be read after end() has deleted the row.
void leaveToOthers(const Player& player, const Quest& quest) {
    end(player, quest, Outcome::given_up);
    putBack(player, {.task = quest.task, .traits = quest.traits}, quest.begun);
}

// The number of quests taken isn't lowered, so a quest given up has used up one of the race. That
// is the difference from reset().
void giveUp(Player& player, const Value&) {
    const auto quest = ownQuest(player);
    // It may have been done while the player was still being asked: then there are points to fetch.
    const bool may = quest && !quest->isDone();
    if (may) {
        leaveToOthers(player, *quest);
    } else {
        refuse(player, Why::has_changed);
    }
    player.send("give_up_quest_resp", {{"ret", may ? done : refused}});
}

// As if it had never been taken.
void reset(Player& player, const Value&) {
    // A quest that is done can be reset as well, if some of its patients weren't cured: with a
    // reward of 10 and 4 of 5 cured it stands at 40, below a full 50.
    const auto quest = ownQuest(player);
    // With everything done, another try can win no more: it may have come so while the player was being
    // asked.
    const bool can_win_more = quest && quest->score() < quest->row().score();
    // Paying comes last, so that gems go only when all else allows it. The price depends on how
    // many resets the player has had in this race.
    const bool may =
        mayRace(player) && (can_win_more || refuse(player, Why::has_changed)) &&
        exchange(player, {{Count::gems, -anotherTryPrice(runnerOf(player).resets)}}, Reason::none);
    if (may) {
        leaveToOthers(player, *quest);
        // Takes back the one that take() counted, so the player may take another in its place, and
        // counts the reset for the next price.
        adjust(player, -1, 0, 1, 0);
    }
    player.send("reset_quest_resp", {{"ret", may ? done : refused}});
}

// Expects a player who is still in a union, as the news at the end is for that union. The quest
// itself needn't be done when its patients have earned something.
void count(const Player& player, const Quest& quest) {
    constexpr int hard = 300;
    const int score = quest.score();
    end(player, quest, score ? Outcome::done : Outcome::failed, score);
    // No quest is added here, as take() has counted it already.
    countQuests(player, 0, score);
    // Nobody was cured.
    if (!score) return;
    did(player, Deed::union_points_earned, score);
    if (didAgain(player, Deed::union_key_earned, 1)) oweKey(player, 1);
    did(player, Deed::union_quest_done);
    // What counts is the full worth of the quest, not what was earned: one worth 300 that brought
    // 120 is still a hard one.
    if (quest.row().score() >= hard) did(player, Deed::hard_union_quest_done);
    tellOfRace(player.world, unionOf(player)->id,
               {{"action", 1}, {"name", nameOf(player)}, {"score", score}});
}

// A quest that is done skips mayRace(). In all other cases a refusal tells the reason, and nothing
// is counted.
void handIn(Player& player, const Value&) {
    const auto quest = ownQuest(player);
    // What was done in time counts, also when the race has just ended.
    const bool may = (quest && quest->isDone()) || (mayRace(player) && refuse(player, Why::has_changed));
    // Reading the quest is fine here, as a refusal leaves this false and the other way in needs a
    // quest that is done.
    if (may) count(player, *quest);
    player.send("complete_quest_resp", {{"ret", may ? done : refused}});
}

// One more quest can be bought in each race. It raises the limit that take() checks, and the count
// is back at 0 with the next race.
void buyAnother(Player& player, const Value&) {
    const bool may = mayRace(player) && !runnerOf(player).bought &&
                     exchange(player, {{Count::gems, -another_quest_price}}, Reason::none);
    if (may) adjust(player, 0, 1, 0, 0);
    player.send("buy_union_quest_resp", {{"ret", may ? done : refused}});
}

// Members who haven't taken part in the present race are listed too, with zeros from runnerOf().
// The most that each may take includes what they have bought themselves.
void sendMembers(Player& player, const Value&) {
    const auto home = unionOf(player);
    if (!home) return player.send("get_union_member_log_resp");
    std::vector<Value> members;
    for (const PlayerId id : membersOf(player.world, home->id)) {
        const Player member(player.world, id);
        const Runner runner = runnerOf(member);
        members.push_back({{"lv", held(member, Count::level)},
                           {"p_name", nameOf(member)},
                           {"q_num", runner.taken},
                           {"max_q_num", quests_a_race + runner.bought},
                           {"add_score", runner.week_points}});
    }
    player.send("get_union_member_log_resp", {{"rt", Value::list(std::move(members))}});
}

// --- What happens meanwhile

void advance(const Player& player, int by) {
    // A step may be negative, when a series is broken, but the count stops at 0. The number of
    // cured isn't touched; countPatient() keeps that.
    player.database.run("UPDATE union_quest SET finished = max(0, finished + ?) WHERE player = ?", by,
                        player.id);
    tellQuest(player);
}

void hear(const Player& player, Deed deed, std::int64_t times, int what) {
    const auto quest = ownQuest(player);
    if (!quest) return;
    // Leaving the union settles the quest at once: done, it still counts for the union, otherwise
    // it is given up and doesn't return to the board. count() looks up the union, so the player
    // has to be in it still when this is heard.
    if (deed == Deed::union_left)
        return quest->isDone() ? count(player, *quest) : end(player, *quest, Outcome::given_up);
    // A quest that is done stays so: later deeds can neither add to it nor break its series.
    if (quest->isDone() || player.done >= quest->ends) return;
    const Task& task = quest->row();
    // The goal is the most that one deed can add, which also keeps a large sum within an int:
    // 5,000,000,000 earned with a goal of 20,000 adds 20,000.
    const auto counts = [&](Deed wanted) {
        if (deed == wanted) advance(player, static_cast<int>(std::min<std::int64_t>(times, task.goal())));
    };
    switch (task.kind()) {
        case UnionQuestKind::cure:
            return counts(Deed::cured);
        case UnionQuestKind::money:
            return counts(Deed::fee_earned);
        case UnionQuestKind::perfect:
            return counts(Deed::emergency_mastered);
        case UnionQuestKind::emergency:
            return counts(Deed::emergency_ended);
        case UnionQuestKind::challenge:
            // The stage has to be the one the quest names; how many stars it takes is in the
            // second parameter.
            if (what == task.first_parameter)
                counts(task.second_parameter == 3 ? Deed::stage_won_with_three_stars
                                                  : Deed::stage_won_with_two_stars);
            return;
        case UnionQuestKind::challenge_any:
            return counts(Deed::stage_won);
        case UnionQuestKind::three_stars_any:
            return counts(Deed::stage_won_with_three_stars);
        // The reset takes off all there is: after 7 in a row, 7 - 7 leaves 0. The deed that breaks
        // the series isn't a cure, so counts() adds nothing afterwards.
        case UnionQuestKind::cure_continue:
            // One who is lost, and it begins anew. Nobody is lost by leaving where a room or the research for
            // their cure is missing.
            if (quest->finished && (deed == Deed::died || (deed == Deed::left && hasCureFor(player, what))))
                advance(player, -quest->finished);
            return counts(Deed::cured);
        // The other kinds gain nothing from deeds. For quests that send patients, countPatient()
        // does the counting.
        default:
            return;
    }
}

// --- The patients that some quests send

std::optional<Quest> sending(const Player& player) {
    // A quest whose patients are all done with still counts as sending, until it is handed in or
    // its time is over.
    const auto quest = ownQuest(player);
    return quest && quest->row().sendsPatients() && player.done < quest->ends ? quest : std::nullopt;
}

// Task 0 stands for no such quest.
int questRunning(const Player& player) {
    const auto quest = sending(player);
    return quest ? quest->task : 0;
}

// Patients who are still to be dealt with, whatever became of the others: of 8 with 3 finished, 5
// are left.
int expected(const Player& player) {
    const auto quest = sending(player);
    return quest ? quest->row().num - quest->finished : 0;
}

// How many can have come by now.
int arrived(const Player& player, const Quest& quest) {
    const auto* const flow = PatientFlowRow::of(static_cast<int>(held(player, Count::level)));
    // The first comes at once, then one more each period. With a period of 60, 150 seconds after
    // the beginning that makes 1 + 2 = 3. The shortest period is taken, so that this is the most
    // there can have been. Levels without a row use a frequency of 1.
    const int period = shortestArrivalPeriod(player, flow ? flow->frequency : 1, quest.begun);
    return 1 + static_cast<int>((player.now - quest.begun) / period);
}

// Returns whether the patient was counted for the quest. No more can be finished than have
// arrived: if 3 can have come and 3 are finished, a fourth is turned down until the next period.
bool countPatient(const Player& player, const WentHome& patient) {
    const auto quest = sending(player);
    if (!quest || quest->isDone() || quest->finished >= arrived(player, *quest)) return false;
    // Whoever goes home finishes a part of the quest, but only the cured earn a reward. So a quest
    // can be done and still bring nothing.
    player.database.run("UPDATE union_quest SET finished = finished + 1, cured = cured + ? WHERE player = ?",
                        patient.how == Deed::cured, player.id);
    tellQuest(player);
    return true;
}

// --- The race

// What is done by then counts, handed in or not; and the best have earned a key.
void finish(World& world, const Edition& race) {
    // The list is complete before the loop begins, as count() and runOut() delete from the same
    // table.
    for (const PlayerId id : world.database.all<PlayerId>("SELECT player FROM union_quest")) {
        const Player player(world, id);
        const auto quest = ownQuest(player);
        // Neighbours and quests with an unknown task are passed over; their rows go with the
        // DELETE after the loop.
        if (!quest || isNeighbour(player)) continue;
        quest->isDone() ? count(player, *quest) : runOut(player, *quest);
    }
    world.database.run("DELETE FROM union_quest");
    struct Runner {
        PlayerId player;
        std::int64_t points;
    };
    // Read after the loop above, so that quests counted there are part of these points.
    for (const auto& [id, points] : world.database.all<Runner>(
             "SELECT player, week_points FROM union_quester WHERE begins = ? AND week_points > 0",
             race.begins)) {
        const Player player(world, id);
        const auto home = unionOf(player);
        const auto medals = home ? medalsOf(world, home->id) : std::nullopt;
        if (medals) contribute(player, UnionGift::race, *medals);
        // The two tests are separate: a score that reaches both marks earns both keys.
        if (points >= silver_key_score) oweKey(player, 2);
        if (points >= gold_key_score) oweKey(player, 3);
    }
}

// The later texts under tables change what the earlier ones have made, so a further change belongs
// at the end. finish() here still adds medals and has to come before the one in union_race.cpp,
// which gives out the places.
const Feature feature({
    .name = "union_quests",
    .tables =
        {"CREATE TABLE union_slot (home INTEGER NOT NULL REFERENCES players_union ON DELETE CASCADE,"
         " place INTEGER NOT NULL, task INTEGER NOT NULL, traits TEXT NOT NULL, opens INTEGER NOT NULL,"
         " PRIMARY KEY (home, place)) WITHOUT ROWID;"
         "CREATE TABLE union_quest (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " home INTEGER NOT NULL REFERENCES players_union ON DELETE CASCADE, task INTEGER NOT NULL,"
         " traits TEXT NOT NULL, begun INTEGER NOT NULL, ends INTEGER NOT NULL, finished INTEGER NOT NULL,"
         " cured INTEGER NOT NULL);"
         "CREATE INDEX union_quest_home ON union_quest (home);"
         "CREATE TABLE union_quest_line (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " task INTEGER NOT NULL, score INTEGER NOT NULL, outcome INTEGER NOT NULL);"
         "CREATE INDEX union_quest_line_player ON union_quest_line (player);"
         "CREATE TABLE union_quester (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " begins INTEGER NOT NULL, taken INTEGER NOT NULL, bought INTEGER NOT NULL, resets INTEGER NOT NULL,"
         " week_points INTEGER NOT NULL, points INTEGER NOT NULL);"
         "CREATE TABLE union_super (home INTEGER PRIMARY KEY REFERENCES players_union ON DELETE CASCADE,"
         " begins INTEGER NOT NULL, number INTEGER NOT NULL)",
         "ALTER TABLE union_quester ADD COLUMN scored_for INTEGER NOT NULL DEFAULT 0",
         // Whose points a union has: they have a share in what it wins.
         "CREATE TABLE union_scorer (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " home INTEGER NOT NULL REFERENCES players_union ON DELETE CASCADE, begins INTEGER NOT NULL,"
         " PRIMARY KEY (player, home)) WITHOUT ROWID;"
         "CREATE INDEX union_scorer_home ON union_scorer (home);"
         "INSERT INTO union_scorer SELECT player, id, begins FROM union_quester LEFT JOIN union_member"
         " USING (player) JOIN players_union ON id = iif(scored_for, scored_for, home) WHERE week_points;"
         "ALTER TABLE union_quester DROP COLUMN scored_for",
         // Whoever was banned while they had a share stayed until the race was over. Who leads is welcome.
         "DELETE FROM union_member WHERE title = 3 AND (player, home) IN (SELECT player, home FROM"
         " union_outcast);"
         "DELETE FROM union_quest WHERE player NOT IN (SELECT player FROM union_member);"
         "DELETE FROM union_outcast WHERE (player, home) IN (SELECT player, home FROM union_member)"},
    .handlers = {{"get_union_active_quest", sendQuests},
                 {"start_gang_quest", take},
                 {"give_up_quest", giveUp},
                 {"reset_quest", reset},
                 {"complete_quest", handIn},
                 {"buy_union_quest", buyAnother},
                 {"get_union_member_log", sendMembers}},
    .hears = hear,
    .brings = {.event = PatientEvent::union_quest,
               .running = questRunning,
               .expected = expected,
               .counts = countPatient},
    .holds = {{.occasion = Occasion::race, .ends = finish, .counts_first = true}},
});

}  // namespace

// Works after a race too, as presentRace() then gives the last one. The stored row isn't changed
// by reading; the next adjust() replaces it. A player without a row differs from each race and
// gets zeros.
Runner runnerOf(const Player& player) {
    const auto race = presentRace(player.world);
    const auto begins =
        player.database.first<std::int64_t>("SELECT begins FROM union_quester WHERE player = ?", player.id);
    auto runner = player.database
                      .first<Runner>(
                          "SELECT taken, bought, resets, week_points, points FROM union_quester"
                          " WHERE player = ?",
                          player.id)
                      .value_or(Runner{});
    // Of another week only the points of all time are left.
    if (!race || begins != race->begins) runner = {0, 0, 0, 0, runner.points};
    return runner;
}

// Goes through present(), so a quest that is too late ends here instead of being sent.
Value questOf(const Player& player) {
    const auto quest = present(player);
    return quest ? describe(player, *quest) : Value();
}

// Also serves neighbours, whose quest is just for show: its row is deleted here without a log
// line. For a player, end() has removed it before. Outside a union nothing happens.
void countQuests(const Player& member, int taken, int score) {
    const auto home = unionOf(member);
    if (!home) return;
    member.database.run("DELETE FROM union_quest WHERE player = ?", member.id);
    adjust(member, taken, 0, 0, score);
    winMedals(member, score);
    contribute(member, UnionGift::quest, score);
    // Read again after adjust() and winMedals(), so that the union hears the new totals.
    const Runner now = runnerOf(member);
    tellUnion(member.world, home->id, "update_union_resp",
              {{"union_attr",
                {{"pid", std::to_string(member.id)},
                 {"medal", medalsOf(member.world, home->id).value_or(0)},
                 {"q_num", now.taken},
                 {"add_score", now.week_points},
                 {"score", now.points}}}});
}

// The first call draws a quest, later ones move it on with the time that has passed. It does
// nothing unless a race runs for the member's union.
void showAtWork(const Player& member, std::int64_t seconds) {
    const auto race = raceFor(member);
    if (!race) return;
    const auto quest = ownQuest(member);
    if (!quest) {
        const UnionId home = unionOf(member)->id;
        const BoardQuest drawn = drawQuest(member);
        // Unlike in take(), the end is that of the race, whatever time the task allows.
        member.database.run("INSERT OR REPLACE INTO union_quest VALUES (?, ?, ?, ?, ?, ?, 0, 0)", member.id,
                            home, drawn.task, drawn.traits, member.now, race->ends);
        return;
    }
    const int goal = quest->row().goal();
    // Progress follows the time but stops one short of the goal. With a goal of 10 in 600 seconds,
    // 240 seconds give 4, and 900 seconds give 9 instead of 15. At least 1 second is assumed, so
    // that nothing is divided by 0.
    const auto finished = std::min<std::int64_t>(
        goal - 1, goal * (member.now - quest->begun) / std::max<std::int64_t>(1, seconds));
    member.database.run("UPDATE union_quest SET finished = ?1, cured = ?1 WHERE player = ?2", finished,
                        member.id);
}

}  // namespace server
