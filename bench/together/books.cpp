/*
 * Compares what each game wrote in its journal with what the server's database holds, and returns
 * a sentence for each disagreement. openLedger has to run before the games play: its triggers keep
 * values in the order they were written, and checkBooks later walks what the games were told along
 * that order. For each game it finds the player by the "plays" line, then checks what they knew,
 * their patients and their deeds towards others; the unions come last. A fault is noted in one
 * shared list and the checks go on. tellDeeds stands apart and works on totals.
 */
#include "together/books.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <map>
#include <utility>

#include "data/unions.h"
#include "hospital/departures.h"
#include "server/deeds.h"
#include "server/hospital.h"
#include "server/union.h"
#include "server/union_gifts.h"
#include "server/union_race.h"
#include "together/journal.h"

namespace {

using server::Deed, server::PlayerId;
// The town's own hospitals have the account -1.
using Faults = std::vector<std::string>;

// --- What one player holds

// Every value that something had, in its order, and how far the player has followed.
struct Account {
    // The same value may occur more than once, so a search has to begin at now and not at the
    // front.
    std::vector<std::int64_t> values;
    // Index of the value the player was told last. With 5, 7, 5 and now at the 7, the next 5 is
    // the second one.
    std::size_t now = 0;
    // A new connection: the game has yet to hear what happened while it was away.
    bool was_away = true;
};
using Accounts = std::map<std::string, Account>;

// A key that was never written gets no account, and by that checkPlayer knows to pass over it.
Accounts ledgerOf(server::Database& database, PlayerId player) {
    struct Line {
        std::string key;
        std::int64_t value;
    };
    Accounts accounts;
    for (const Line& line :
         database.all<Line>("SELECT key, value FROM ledger WHERE player = ? ORDER BY id", player))
        accounts[line.key].values.push_back(line.value);
    return accounts;
}

// While it is connected, a game hears of each change, and of nothing that didn't happen.
std::string follow(Account& account, std::int64_t told) {
    // Read and cleared in one step, so a new connection excuses one jump for this key and no
    // second one.
    const bool was_away = std::exchange(account.was_away, false);
    const auto& values = account.values;
    const auto from = values.begin() + static_cast<std::ptrdiff_t>(account.now);
    // The search includes the current value, so hearing the same again counts as no step. With 5,
    // 7, 9 and now at 5, hearing 7 is one step; hearing 9 is two, a fault unless the player was
    // away.
    const auto found = std::find(from, values.end(), told);
    // now stays where it is, so whatever is told after a lost value is still judged from the last
    // good place.
    if (found == values.end()) return "it was told " + std::to_string(told) + ", which is lost";
    const auto skipped = found - from;
    account.now += static_cast<std::size_t>(skipped);
    if (skipped > 1 && !was_away)
        return "it became " + std::to_string(told) + " by " + std::to_string(skipped) + " changes at once";
    return {};
}

// The order of the journal's lines counts: "connects" excuses jumps told after it, and the first
// "knows" decides which changes matter. Journal::read gives each line four words, so the indexes
// used here exist even for short lines.
void checkPlayer(server::Database& database, const std::vector<Journal::Line>& journal, PlayerId player,
                 const std::string& name, Faults& faults) {
    Accounts accounts = ledgerOf(database, player);
    std::map<std::string, std::string> known, found;
    // In bed, the hospital goes on, and so does the town.
    std::vector<std::string> changed;
    // These are beginnings of names to leave out, in the form in which tell writes the members of
    // a union.
    for (const auto neighbour : database.all<PlayerId>("SELECT player FROM neighbour"))
        changed.push_back("colleague " + std::to_string(neighbour));
    for (const Journal::Line& line : journal) {
        if (line[0] == "fault") faults.push_back(name + ": " + line[1]);
        if (line[0] == "knows") known[line[1]] = line[2];
        if (line[0] == "finds") found[line[1]] = line[2];
        // A change from before the first "knows" is already part of what was known. Leaving it out
        // as well would hide a real loss.
        if (line[0] == "changes" && !known.empty()) changed.push_back(line[1]);
        // Each account gets its excuse back, since any of them may have moved on meanwhile.
        if (line[0] == "connects")
            for (auto& [key, account] : accounts) account.was_away = true;
        // Keys without a ledger have nothing to be compared with. The test also keeps the [] below
        // from making an empty account.
        if (line[0] != "told" || !accounts.contains(line[1])) continue;
        if (const std::string fault = follow(accounts[line[1]], std::stoll(line[2])); !fault.empty())
            faults.push_back(name + ", " + line[1] + ": " + fault);
    }
    // Without any "finds" line the game stopped early, and what it knew is reported as lost below
    // too.
    if (found.empty()) faults.push_back(name + " didn't get to bed");
    for (const std::string& what : changed) {
        // Names are compared by their beginning: "item 12 " with its last space covers each item
        // of model 12, but none of model 123.
        const auto isMeant = [&](const auto& one) { return one.first.starts_with(what); };
        std::erase_if(known, isMeant);
        std::erase_if(found, isMeant);
    }
    // If a name is missing, found[what] makes an empty entry for it. The next loop doesn't take
    // that for something new, because the name is in known.
    for (const auto& [what, value] : known) {
        if (!found.contains(what) || found[what] != value)
            faults.push_back(name + " knew " + what + " as " + value + "and finds " + found[what]);
    }
    for (const auto& [what, value] : found) {
        if (!known.contains(what)) faults.push_back(name + " finds a new " + what + ": " + value);
    }
}

// --- What they have to do with each other

// What somebody did to others, as often as those have it.
constexpr struct {
    const char* what;
    Deed deed;
    // Its one parameter is the player's id, even where ?1 stands twice. A count gives a row even
    // when it is 0, so checkMutual can read the result without asking.
    server::Sql others;
} mutual[] = {
    {"visits", Deed::visited, "SELECT count(*) FROM visit WHERE visitor = ?"},
    {"likes", Deed::liked, "SELECT count(*) FROM like_by_player WHERE player = ?"},
    {"likes received", Deed::like_received, "SELECT count(*) FROM like_by_player WHERE liked = ?"},
    {"letters", Deed::wrote_letter,
     "SELECT (SELECT count(*) FROM union_letter WHERE sender = ?1)"
     " + (SELECT count(*) FROM letter_gave_way WHERE sender = ?1)"},
};

// How patients go home.
constexpr struct {
    const char* what;
    hospital::Ending ending;
    // A running total that may have begun before the evening, so checkPatients subtracts the first
    // value the game was told.
    HospitalKey count;
} ways_home[] = {
    {"cured", hospital::cured, HospitalKey::patients_cured},
    {"dead", hospital::dead, HospitalKey::patients_died},
    {"untreated", hospital::untreated, HospitalKey::patients_unserved},
    {"sent away", hospital::sent_away, HospitalKey::patients_sent_away},
};

// Everybody who was there is somewhere, and nowhere twice.
void checkPatients(const server::Player& player, const std::vector<Journal::Line>& journal,
                   const std::string& name, Faults& faults) {
    // What happened after the last question, the server may have heard or not.
    std::map<hospital::Ending, int> gone, late;
    // left_late counts the guests who went home after the last "cares for". With 3 guests then and
    // 1 gone since, the server may have 2 or 3.
    int cares_for = 0, left_late = 0;
    for (const Journal::Line& line : journal) {
        // What came before this line is settled and moves from late to gone. The exchange empties
        // late in the same step, or the next "cares for" would count it again.
        if (line[0] == "cares for") {
            cares_for = std::stoi(line[1]);
            for (const auto& [ending, number] : std::exchange(late, {})) gone[ending] += number;
            left_late = 0;
        }
        if (line[0] != "left") continue;
        const auto event = static_cast<PatientEvent>(std::stoi(line[2]));
        // Such a patient matters twice: here for the number of guests, and below for the way they
        // went home.
        left_late += event == PatientEvent::transferred;
        // The tournament counts its own.
        if (event != PatientEvent::tournament)
            late[hospital::Ending(std::stoi(line[1]))] += std::stoi(line[3]);
    }
    // Both bounds are allowed. With 12 cured before the last "cares for" and 1 after it, the
    // server may know 12 or 13.
    const auto compare = [&](const std::string& what, std::int64_t least, std::int64_t most,
                             std::int64_t known) {
        if (known < least || known > most)
            faults.push_back(name + ": " + std::to_string(least) + " patients " + what +
                             ", the server knows " + std::to_string(known));
    };
    for (const auto& [what, ending, count] : ways_home) {
        // The hospital has seen others before.
        const auto first = std::ranges::find_if(
            journal, [&](const auto& line) { return line[0] == "told" && line[1] == keyOf(count); });
        // If the first total told was 40 and the server now holds 52, then 12 belong to this
        // journal. A key that was never told counts from 0.
        const auto before = first == journal.end() ? 0 : std::stoll((*first)[2]);
        compare(what, gone[ending], gone[ending] + late[ending], server::held(player, count) - before);
    }
    // Least and most are the same: in bed the company hands nobody over, so nothing is left open.
    compare("handed over", gone[hospital::handed_over], gone[hospital::handed_over],
            server::times(player, Deed::patient_handed_over));
    compare("of others are here", cares_for - left_late, cares_for,
            *player.database.first<int>("SELECT count(*) FROM patient_of_others WHERE taker = ?", player.id));
}

// Both numbers come from the server, so this finds a deed that was stored on one side alone. The
// journal has no part in it.
void checkMutual(const server::Player& player, const std::string& name, Faults& faults) {
    for (const auto& [what, deed, others] : mutual) {
        const auto own = server::times(player, deed);
        const auto theirs = *player.database.first<std::int64_t>(others, player.id);
        if (own != theirs)
            faults.push_back(name + ": " + std::to_string(own) + " " + what + ", but others have " +
                             std::to_string(theirs));
    }
}

// What a union has is what its members have given, or won for it.
void checkUnions(server::World& world, Faults& faults) {
    // One member with an account other than -1 is enough for a union to be checked, and DISTINCT
    // names it once however many there are.
    for (const auto id : world.database.all<server::UnionId>(
             "SELECT DISTINCT home FROM union_member JOIN player ON id = player WHERE account <> -1")) {
        const std::string name = "union " + server::summaryOf(world, id)["name"].text();
        auto [experience, gems] = server::purseOf(world, id);
        const int level = server::summaryOf(world, id)["level"].whole();
        // The purse lacks what the levels have cost, so that is added back. At level 3 these are
        // the rows 1 and 2, at level 1 none.
        for (int reached = 1; reached < level; ++reached) {
            experience += UnionLevelRow::get(reached)->exp;
            gems += UnionLevelRow::get(reached)->diamond;
        }
        // The sum over no rows is null in SQL, so the queries turn it into 0 and the result can be
        // read directly.
        const auto given = [&](server::Sql sql) { return *world.database.first<std::int64_t>(sql, id); };
        const auto compare = [&](const char* what, std::int64_t has, std::int64_t members) {
            if (has != members)
                faults.push_back(name + " has " + std::to_string(has) + " " + what + ", its members gave " +
                                 std::to_string(members));
        };
        compare("contribution", experience,
                given("SELECT ifnull(sum(points), 0) FROM union_giver WHERE home = ?"));
        compare("gems", gems, given("SELECT ifnull(sum(gems), 0) FROM union_giver WHERE home = ?"));
        // Medals go by who is a member now, while contribution and gems go by the home stored with
        // the giver.
        compare("medals", server::medalsOf(world, id).value_or(0),
                given("SELECT ifnull(sum(week_points), 0) FROM union_quester WHERE player IN"
                      " (SELECT player FROM union_member WHERE home = ?)"));
    }
}

}  // namespace

void openLedger(server::Database& database) {
    // IF NOT EXISTS lets this run again on a database that has a ledger: its lines stay, and no
    // second trigger writes each value twice.
    database.run(
        "CREATE TABLE IF NOT EXISTS ledger (id INTEGER PRIMARY KEY, player INTEGER NOT NULL,"
        " key TEXT NOT NULL, value INTEGER NOT NULL)");
    // The first value of a key is written too, or follow would call it lost.
    database.run(
        "CREATE TRIGGER IF NOT EXISTS ledger_begins AFTER INSERT ON record BEGIN"
        " INSERT INTO ledger (player, key, value) VALUES (NEW.player, NEW.key, NEW.value); END");
    database.run(
        "CREATE TRIGGER IF NOT EXISTS ledger_goes_on AFTER UPDATE ON record BEGIN"
        " INSERT INTO ledger (player, key, value) VALUES (NEW.player, NEW.key, NEW.value); END");
    // Where there are twenty letters, or ten by one writer, an old one makes room for the next. Any other
    // that is gone was lost.
    database.run("CREATE TABLE IF NOT EXISTS letter_gave_way (sender INTEGER NOT NULL)");
    // The row is already gone when this counts, so 19 left for the receiver means there were 20,
    // and 9 by the same writer means there were 10. With fewer, nothing is entered, and
    // checkMutual finds that the writer has more letters than the others.
    database.run(
        "CREATE TRIGGER IF NOT EXISTS letter_gives_way AFTER DELETE ON union_letter"
        " WHEN (SELECT count(*) >= 19 OR count(*) FILTER (WHERE sender = OLD.sender) >= 9"
        " FROM union_letter WHERE receiver = OLD.receiver) BEGIN"
        " INSERT INTO letter_gave_way VALUES (OLD.sender); END");
}

std::vector<std::string> tellDeeds(server::Server& server) {
    constexpr struct {
        const char* what;
        Deed deed;
        bool always = false;  // no evening without it
    } deeds[] = {{"patients cured", Deed::cured, true},
                 {"visits", Deed::visited, true},
                 {"likes", Deed::liked},
                 {"lines to the world", Deed::spoke_to_world, true},
                 {"lines to the union", Deed::spoke_to_union, true},
                 {"letters", Deed::wrote_letter},
                 {"patients handed over", Deed::patient_handed_over, true},
                 {"patients taken in", Deed::patient_taken_in},
                 {"doors of the tournament", Deed::tournament_quest_done},
                 {"quests for the race", Deed::union_quest_done}};
    std::string story;
    Faults missing;
    for (const auto& [what, deed, always] : deeds) {
        // Without any row the sum would be null; as 0 it can be printed and reported as missing.
        const auto number = server.world().database.first<std::int64_t>(
            "SELECT ifnull(sum(ever), 0) FROM deed WHERE deed = ? AND what = 0 AND player IN"
            " (SELECT id FROM player WHERE account <> -1)",
            deed);
        if (always && !*number) missing.push_back(std::string("no ") + what);
        story += (story.empty() ? "" : ", ") + std::to_string(*number) + " " + what;
    }
    std::puts(story.c_str());
    return missing;
}

std::vector<std::string> checkBooks(server::Server& server, const Together& evening) {
    Faults faults;
    server::World& world = server.world();
    for (int game = 0; game < evening.games; ++game) {
        const std::string name = "player " + std::to_string(game);
        // A folder without a journal gives no lines, and the game then counts as one that never
        // played.
        const auto journal = Journal::read(evening.folderOf(game));
        // Each connection may add such a line. The first is used, for its third word, the player's
        // id.
        const auto plays = std::ranges::find(journal, "plays", [](const auto& line) { return line[0]; });
        if (plays == journal.end()) {
            faults.push_back(name + " never played");
            continue;
        }
        const server::Player player = server.player(std::stoll((*plays)[2]));
        checkPlayer(world.database, journal, player.id, name, faults);
        checkPatients(player, journal, name, faults);
        checkMutual(player, name, faults);
    }
    // After the loop, because several players share a union and would each report the same fault.
    checkUnions(world, faults);
    return faults;
}
