/*
 * Takes applications to a union and keeps its lists of who was refused, who is banned and who came
 * and went. An application is stored only after the checks on the union's rules, the ban, a
 * refusal of the same day and the pace; then the members hear of it. The functions here that end
 * one all go through forgetApplication, which tells both sides, and turnAway adds word of the
 * applicant's fate. Departures and hospitals given up arrive as deeds, and the handling of a
 * departure needs the membership to be still there.
 */
#include "server/union_applicants.h"

#include <string>
#include <vector>

#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/pace.h"
#include "server/union_news.h"
#include "server/why.h"

namespace server {
namespace {

// log_lines is both what writeDown keeps for a union and what passagesOf reads: the two have to go
// together, as lines cut away can't be shown later.
constexpr int most_banned = 50, most_applicants = 50, log_lines = 50;

void tellOfApplicant(const Player& applicant, UnionId id, const char* action) {
    tellUnion(applicant.world, id, "update_union_resp",
              {{"apply_info",
                {{"pid", std::to_string(applicant.id)}, {"p_name", nameOf(applicant)}, {"action", action}}}});
}

// --- Applications

bool mayApply(const Player& player, UnionId id) {
    // A union that is gone and one that no longer takes applications get the same reason: either
    // way the player saw something that doesn't hold any more.
    const auto rules = rulesOf(player.world, id);
    if (!rules || rules->door != UnionDoor::by_application) return refuse(player, Why::has_changed);
    if (unionOf(player)) return refuse(player, Why::is_in_a_union);
    return held(player, Count::level) >= rules->fromLevel() || refuse(player, Why::level_too_low);
}

// Nobody can fill the porch for good: whoever has waited longest goes.
void makeRoomForApplicant(World& world, UnionId id) {
    // Newest first, so the OFFSET of 49 skips those who stay: with 50 waiting, one goes, and the
    // new one makes it 50 again. SQLite takes an OFFSET only after a LIMIT, and -1 means none.
    // They are forgotten, not turned away: no refusal is noted against them.
    for (const PlayerId oldest :
         world.database.all<PlayerId>("SELECT player FROM union_applicant WHERE home = ?"
                                      " ORDER BY time DESC, player LIMIT -1 OFFSET ?",
                                      id, most_applicants - 1))
        forgetApplication({world, oldest}, id);
}

// A crowd that is pushed out and comes back at once would leave nobody else a place.
bool mayComeAgain(const Player& player, UnionId id) {
    constexpr int seconds = 3600, at_once = 10;
    // The union's id is part of the key, so applications to one union don't count against those to
    // another.
    return keepsPace(player, "applied to " + std::to_string(id), seconds, at_once);
}

void apply(Player& player, const Value& request) {
    constexpr const char *sent = "1", *banned = "-1", *refused = "-2", *refused_today = "-3";
    const auto answer = [&](const char* result) { player.send("apply_union_resp", {{"ret", result}}); };
    const UnionId id = request["union_id"].integer();
    if (!mayApply(player, id)) return answer(refused);
    if (isBanned(player, id)) return answer(banned);
    // Counts from the start of the day, not for 24 hours: when today() is 3, the bound is 3 *
    // seconds_a_day, and a refusal from the last second of day 2 no longer matters.
    if (player.database.has("SELECT 1 FROM union_refusal WHERE home = ? AND player = ? AND time >= ?", id,
                            player.id, player.today() * seconds_a_day))
        return answer(refused_today);
    // Whoever asks twice takes nobody's place.
    if (!hasApplied(player, id)) {
        if (!mayComeAgain(player, id)) return answer(refused_today);
        // Must come before the insert: it leaves room for exactly one more.
        makeRoomForApplicant(player.world, id);
        player.database.run("INSERT INTO union_applicant VALUES (?, ?, ?)", id, player.id, player.now);
        tellOfApplicant(player, id, "add");
    }
    // Whoever already waits hears this too, but their old time stands: asking again doesn't make
    // them any newer in the line.
    answer(sent);
}

// Notes nothing in union_refusal; the handler refuse does that itself. So a ban or the end of a
// union leaves no refusal behind.
void turnAway(const Player& applicant, UnionId id) {
    forgetApplication(applicant, id);
    writeOfFate(applicant, id, UnionFate::refused);
}

// Nobody answers whoever is gone. With the last member, the union goes: nobody waits for its answer any more.
void hear(const Player& player, Deed deed, std::int64_t, int) {
    // Not left to the cascade from hospital, which would clear the rows without a word to the
    // unions.
    if (deed == Deed::hospital_given_up) return forgetApplications(player);
    if (deed != Deed::union_left) return;
    // leave announces the deed before it deletes the membership. So there is a union to find here,
    // and the leaver still counts among its members: a size of 1 means that the last one goes.
    const UnionId home = unionOf(player)->id;
    if (membersOf(player.world, home).size() > 1) return;
    for (const PlayerId applicant :
         player.database.all<PlayerId>("SELECT player FROM union_applicant WHERE home = ?", home))
        turnAway({player.world, applicant}, home);
}

void refuse(Player& player, const Value& request) {
    const auto home = unionLedBy(player);
    const auto applicant = player.find(request["apply_pid"]);
    // unionLedBy has already refused whoever has no say, and && stops there, so nobody is refused
    // twice. When may is true, both home and applicant are there to be used below.
    const bool may =
        home && ((applicant && hasApplied(*applicant, home->id)) || refuse(player, Why::has_changed));
    if (may) {
        turnAway(*applicant, home->id);
        // Clears old rows of all unions. One that is a full day old can't be from today, and apply
        // looks at no others.
        player.database.run("DELETE FROM union_refusal WHERE time <= ?", player.now - seconds_a_day);
        // Somebody refused last evening and again this morning still has a row less than a day
        // old. A plain INSERT would fail on the primary key; REPLACE gives the row the new time.
        player.database.run("INSERT OR REPLACE INTO union_refusal VALUES (?, ?, ?)", home->id, applicant->id,
                            player.now);
    }
    player.send("refuse_apply_resp", {{"ret", may}, {"apply_id", request["apply_pid"].text()}});
}

// --- Who may not join, and who came and went

std::vector<Value> bannedFrom(World& world, UnionId id) {
    std::vector<Value> lines;
    for (const PlayerId banned : world.database.all<PlayerId>(
             "SELECT player FROM union_outcast WHERE home = ? ORDER BY time DESC, player", id)) {
        const Player player(world, banned);
        // Each line goes into the list as a serialized text, not as a table; passagesOf does the
        // same.
        lines.emplace_back(serialize({{"pid", std::to_string(banned)},
                                      {"name", nameOf(player)},
                                      {"lv", held(player, Count::level)},
                                      {"id", std::to_string(banned)}}));
    }
    return lines;
}

std::vector<Value> passagesOf(World& world, UnionId id) {
    // Filled by position from the SELECT below.
    struct Line {
        PlayerId player;
        Passage passage;
        std::int64_t time;
    };
    std::vector<Value> lines;
    // By rowid and not by time, since several can come and go within one second. That is why
    // union_passage, unlike the other tables here, isn't WITHOUT ROWID.
    for (const auto& [who, passage, time] : world.database.all<Line>(
             "SELECT player, passage, time FROM union_passage WHERE home = ? ORDER BY rowid DESC LIMIT ?", id,
             log_lines)) {
        const Player player(world, who);
        lines.emplace_back(serialize({{"pid", std::to_string(who)},
                                      {"name", nameOf(player)},
                                      {"lv", held(player, Count::level)},
                                      {"action", static_cast<int>(passage)},
                                      {"add_time", time}}));
    }
    return lines;
}

Value listsOf(World& world, UnionId id) {
    return {{"black_list", Value::list(bannedFrom(world, id))},
            {"log_list", Value::list(passagesOf(world, id))}};
}

void showLists(Player& player, const Value& request) {
    const auto home = unionOf(player);
    // Any member may read the lists, not just those who lead. Both travel whichever tab is asked
    // for, and tp goes back with them. A tab other than 1 or 2 gets no answer.
    const auto tab = numberIn(request["tp"], 1, 2);
    if (!home || !tab) return;
    Value lists = listsOf(player.world, home->id);
    lists.set("tp", std::to_string(*tab));
    player.send("get_union_black_resp", lists);
}

// The window reads the list again when it hears that it worked: so the new one comes first. Where another
// deputy was faster, it is as this one wants it.
void takeOffList(Player& player, const Value& request) {
    const auto home = unionLedBy(player);
    if (home) {
        player.database.run("DELETE FROM union_outcast WHERE home = ? AND player = ?", home->id,
                            request["black_pid"].integer());
        showNewLists(player.world, home->id);
    }
    player.send("del_union_black_resp", {{"ret", home ? "1" : "-1"}});
}

// Refusals and bans hang on player, not on hospital, so they outlast a hospital that is given up;
// applications and passages go with its row. The second entry must copy union_ban before dropping
// it: SQLite can't add a cascade to an existing foreign key, so the list moves to a new table.
const Feature feature({
    .name = "union_applicants",
    .tables = {"CREATE TABLE union_applicant (home INTEGER NOT NULL REFERENCES players_union ON DELETE"
               " CASCADE, player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " time INTEGER NOT NULL, PRIMARY KEY (home, player)) WITHOUT ROWID;"
               "CREATE INDEX union_applicant_player ON union_applicant (player);"
               "CREATE TABLE union_ban (home INTEGER NOT NULL REFERENCES players_union ON DELETE CASCADE,"
               " player INTEGER NOT NULL REFERENCES player, time INTEGER NOT NULL,"
               " PRIMARY KEY (home, player)) WITHOUT ROWID;"
               "CREATE TABLE union_passage (home INTEGER NOT NULL REFERENCES players_union ON DELETE CASCADE,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, passage INTEGER NOT NULL,"
               " time INTEGER NOT NULL);"
               "CREATE INDEX union_passage_home ON union_passage (home);"
               "CREATE INDEX union_passage_player ON union_passage (player)",
               "CREATE TABLE union_refusal (home INTEGER NOT NULL REFERENCES players_union ON DELETE CASCADE,"
               " player INTEGER NOT NULL REFERENCES player ON DELETE CASCADE, time INTEGER NOT NULL,"
               " PRIMARY KEY (home, player)) WITHOUT ROWID;"
               "CREATE INDEX union_refusal_player ON union_refusal (player);"
               // Whoever is deleted stands on no list.
               "CREATE TABLE union_outcast (home INTEGER NOT NULL REFERENCES players_union ON DELETE CASCADE,"
               " player INTEGER NOT NULL REFERENCES player ON DELETE CASCADE, time INTEGER NOT NULL,"
               " PRIMARY KEY (home, player)) WITHOUT ROWID;"
               "INSERT INTO union_outcast SELECT home, player, time FROM union_ban;"
               "DROP TABLE union_ban;"
               "CREATE INDEX union_outcast_player ON union_outcast (player)"},
    .handlers = {{"apply_union", apply},
                 {"refuse_apply", refuse},
                 {"get_union_black", showLists},
                 {"del_union_black", takeOffList}},
    .hears = hear,
});

}  // namespace

Value applicantsOf(World& world, UnionId id) {
    // Made a table from the start, so that a union without applicants yields an empty one.
    Value all = Value::table();
    for (const PlayerId applicant :
         world.database.all<PlayerId>("SELECT player FROM union_applicant WHERE home = ?", id)) {
        const std::string text = std::to_string(applicant);
        all.set(text, {{"pid", text}, {"p_name", nameOf(Player(world, applicant))}});
    }
    return all;
}

bool hasApplied(const Player& player, UnionId id) {
    return player.database.has("SELECT 1 FROM union_applicant WHERE home = ? AND player = ?", id, player.id);
}

void forgetApplication(const Player& player, UnionId id) {
    // Without a row to delete nobody is told anything, so this may be called for somebody who
    // hasn't applied.
    if (!player.database.run("DELETE FROM union_applicant WHERE home = ? AND player = ?", id, player.id))
        return;
    // The members get the applicant's name. The applicant gets the union's id instead, as they may
    // be waiting at several.
    tellOfApplicant(player, id, "delete");
    // Whoever looks at the union needn't wait any more.
    player.send(
        "update_union_resp",
        {{"apply_info",
          {{"pid", std::to_string(player.id)}, {"union_id", std::to_string(id)}, {"action", "delete"}}}});
}

void forgetApplications(const Player& player) {
    for (const UnionId id :
         player.database.all<UnionId>("SELECT home FROM union_applicant WHERE player = ?", player.id))
        forgetApplication(player, id);
}

bool isBanned(const Player& player, UnionId id) {
    return player.database.has("SELECT 1 FROM union_outcast WHERE home = ? AND player = ?", id, player.id);
}

void ban(const Player& player, UnionId id) {
    // Whoever is on the list already keeps their old time.
    player.database.run("INSERT OR IGNORE INTO union_outcast VALUES (?, ?, ?)", id, player.id, player.now);
    // Keeps the 50 newest: with 51 rows, the OFFSET leaves just the oldest to delete, and that
    // player may apply again. Should others share the newest second, player = ?2 is 1 for the new
    // one alone and puts them first, so a ban can't push itself out.
    player.database.run(
        "DELETE FROM union_outcast WHERE home = ?1 AND player IN (SELECT player FROM union_outcast WHERE "
        "home = ?1"
        " ORDER BY time DESC, player = ?2 DESC LIMIT -1 OFFSET ?3)",
        id, player.id, most_banned);
    // An application sent before the ban would otherwise go on waiting, though apply takes no new
    // one.
    if (hasApplied(player, id)) turnAway(player, id);
}

void showNewLists(World& world, UnionId id) {
    auto readers = membersOf(world, id);
    // The ids come straight from union_member, so unionOf finds a union for each of them.
    std::erase_if(readers, [&](PlayerId member) { return !unionOf({world, member})->mayLead(); });
    world.sendTo(readers, "get_union_black_resp", listsOf(world, id));
}

bool hasJustLeft(const Player& player, UnionId id) {
    constexpr int some_minutes = 600;
    // Who went 599 seconds ago counts, who went 600 seconds ago doesn't. This reads the log that
    // writeDown cuts, so a departure is also forgotten once 50 newer lines have pushed it out.
    return player.database.has(
        "SELECT 1 FROM union_passage WHERE home = ? AND player = ? AND passage = ? AND time > ?", id,
        player.id, Passage::went, player.now - some_minutes);
}

void writeDown(const Player& player, UnionId id, Passage passage) {
    player.database.run("INSERT INTO union_passage VALUES (?, ?, ?, ?)", id, player.id, passage, player.now);
    // Cut after the insert, so the new line is among those kept: the 51st pushes out the one with
    // the lowest rowid. Lines of other unions stay as they are.
    player.database.run(
        "DELETE FROM union_passage WHERE home = ?1 AND rowid NOT IN (SELECT rowid FROM union_passage"
        " WHERE home = ?1 ORDER BY rowid DESC LIMIT ?2)",
        id, log_lines);
}

}  // namespace server
