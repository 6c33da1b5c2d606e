/*
 * Keeps unions and their members in two tables and answers questions about them from there. A new
 * union gets its row first; its founder then comes in through the same door as everybody else,
 * where the first one inside gets the lead. On the way out the deed is announced while the
 * membership still stands, then the member's row goes, and then the lead passes on or the empty
 * union is cleared away. Both readers of a union's level pass it through one clamp, so callers
 * don't meet a level without a row.
 */
#include "server/union.h"

#include <algorithm>
#include <string>

#include "data/unions.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/why.h"

namespace server {
namespace {

// Filled by position from the SELECT in summaryOf: the fields must keep the order of its columns.
struct Row {
    std::string name, description;
    int joining, level_limit, language, icon, icon_ground, icon_color, level, firsts, seconds, thirds;
};

// What lies above the last one only a newer game knows.
int knownLevel(int level) {
    // The first and last row are the bounds, so the rows have to be sorted by id. If they ran from
    // 1 to 10, a stored 12 would be read as 10, while the database keeps its 12.
    return std::clamp(level, UnionLevelRow::all().front().id, UnionLevelRow::all().back().id);
}

// The player is the primary key of union_member, so nobody can belong to two unions. NOCASE makes
// "Red" and "RED" the same name. The index has the order in which membersOf reads. The second
// entry changes a table of the first and must stay behind it.
const Feature feature({
    .name = "union",
    .tables = {"CREATE TABLE players_union (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " name TEXT NOT NULL UNIQUE COLLATE NOCASE, description TEXT NOT NULL DEFAULT '',"
               " joining INTEGER NOT NULL DEFAULT 1, level_limit INTEGER NOT NULL DEFAULT 1,"
               " language INTEGER NOT NULL DEFAULT 1, icon INTEGER NOT NULL DEFAULT 1,"
               " icon_ground INTEGER NOT NULL DEFAULT 1, icon_color INTEGER NOT NULL DEFAULT 1,"
               " level INTEGER NOT NULL DEFAULT 1, founded INTEGER NOT NULL,"
               " firsts INTEGER NOT NULL DEFAULT 0, seconds INTEGER NOT NULL DEFAULT 0,"
               " thirds INTEGER NOT NULL DEFAULT 0);"
               "CREATE TABLE union_member (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " home INTEGER NOT NULL REFERENCES players_union ON DELETE CASCADE,"
               " title INTEGER NOT NULL, joined INTEGER NOT NULL);"
               "CREATE INDEX union_member_home ON union_member (home, title, joined)",
               "ALTER TABLE players_union ADD COLUMN notice TEXT NOT NULL DEFAULT ''"},
});

}  // namespace

std::optional<Union> unionOf(const Player& player) {
    auto home = player.database.first<Union>(
        "SELECT home, level, title, joined FROM union_member JOIN players_union ON id = home"
        " WHERE player = ?",
        player.id);
    if (home) home->level = knownLevel(home->level);
    return home;
}

std::optional<Union> unionLedBy(const Player& player) {
    const auto home = unionOf(player);
    if (home && home->mayLead()) return home;
    // The refusal goes out here, with one reason for a title too low and another for no union: a
    // caller who gets nothing needn't refuse again.
    refuse(player, home ? Why::does_not_lead : Why::is_in_no_union);
    return {};
}

// A union's row can outlive its last member, see closeEmptyUnions. Without the EXISTS, such an
// empty union would still seem to have a door to knock at.
std::optional<UnionRules> rulesOf(World& world, UnionId id) {
    return world.database.first<UnionRules>(
        "SELECT description, joining, level_limit, language FROM players_union WHERE id = ?"
        " AND EXISTS (SELECT 1 FROM union_member WHERE home = id)",
        id);
}

// The player's id settles ties, so two who joined in the same second keep a fixed order. When a
// leader goes, leave counts on the next in rank being first.
std::vector<PlayerId> membersOf(World& world, UnionId id) {
    return world.database.all<PlayerId>(
        "SELECT player FROM union_member WHERE home = ? ORDER BY title, joined, player", id);
}

Value summaryOf(World& world, UnionId id) {
    const auto row = world.database.first<Row>(
        "SELECT name, description, joining, level_limit, language, icon, icon_ground, icon_color, level, "
        "firsts, seconds, thirds"
        " FROM players_union WHERE id = ?",
        id);
    if (!row) return {};
    return {{"union_id", std::to_string(id)},
            {"name", row->name},
            {"des", row->description},
            {"type", row->joining},
            {"level_limit", row->level_limit},
            {"lang", row->language},
            {"icon", row->icon},
            {"icon_bg", row->icon_ground},
            {"icon_color", row->icon_color},
            {"level", knownLevel(row->level)},
            {"num", membersOf(world, id).size()},
            {"rank_history", Value::list({row->firsts, row->seconds, row->thirds})}};
}

void tellUnion(World& world, UnionId id, std::string_view message, const Value& fields) {
    world.sendTo(membersOf(world, id), message, fields);
}

std::optional<UnionId> foundUnion(const Player& founder, const std::string& name, const UnionRules& rules,
                                  const UnionBadge& badge, int level) {
    // A taken name inserts nothing, so RETURNING yields no row and id stays empty. Otherwise the
    // union has no members yet, and enter makes the founder its leader.
    const auto id = founder.database.first<UnionId>(
        "INSERT OR IGNORE INTO players_union (name, description, joining, level_limit, language, icon,"
        " icon_ground, icon_color, level, founded) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?) RETURNING id",
        name, rules.description, rules.door, rules.level_limit, rules.language, badge.icon, badge.ground,
        badge.color, level, founder.now);
    if (id) enter(founder, *id);
    return id;
}

Joining enter(const Player& player, UnionId id) {
    if (unionOf(player)) return Joining::in_a_union;
    if (!player.database.has("SELECT 1 FROM players_union WHERE id = ?", id)) return Joining::gone;
    // Counted before the insert: 0 means that the player is the first and leads.
    const auto members = membersOf(player.world, id).size();
    if (members >= most_union_members) return Joining::full;
    player.database.run("INSERT INTO union_member VALUES (?, ?, ?, ?)", player.id, id,
                        members ? UnionTitle::member : UnionTitle::leader, player.now);
    did(player, Deed::union_joined);
    return Joining::done;
}

void leave(const Player& player) {
    const auto home = unionOf(player);
    if (!home) return;
    // Has to come before the delete: whoever hears of it still finds the player in the union, and
    // union_applicants.cpp takes that for granted.
    did(player, Deed::union_left);
    player.database.run("DELETE FROM union_member WHERE player = ?", player.id);
    const auto others = membersOf(player.world, home->id);
    if (others.empty()) return closeEmptyUnions(player.world);
    if (home->title != UnionTitle::leader) return;
    // The town's neighbours follow each other, and players do.
    const auto next = std::ranges::find(others, isNeighbour(player), [&](PlayerId id) {
        return isNeighbour({player.world, id});
    });
    // The others come by rank, so the one found is the highest of the leaver's own kind. Without
    // any of that kind, the first of all follows.
    giveTitle({player.world, next == others.end() ? others.front() : *next}, UnionTitle::leader);
}

void closeEmptyUnions(World& world) {
    world.database.run(
        "DELETE FROM players_union WHERE NOT EXISTS (SELECT 1 FROM union_member WHERE home = id)"
        " AND NOT EXISTS (SELECT 1 FROM union_runner WHERE home = id AND medals AND place < 0)");
}

void pinNotice(World& world, UnionId id, const std::string& notice) {
    world.database.run("UPDATE players_union SET notice = ? WHERE id = ?", notice, id);
}

void winCup(World& world, UnionId id, int place) {
    // A comparison is 1 or 0 in SQLite: place 1 adds 0, 1 and 0. A place outside 0 to 2 changes
    // nothing.
    world.database.run(
        "UPDATE players_union SET firsts = firsts + (?2 = 0), seconds = seconds + (?2 = 1),"
        " thirds = thirds + (?2 = 2) WHERE id = ?1",
        id, place);
}

void giveTitle(const Player& member, UnionTitle title) {
    const auto home = unionOf(member);
    if (!home) return;
    // The old leader steps down first. The other way round this update would hit the new one too,
    // and nobody would lead.
    if (title == UnionTitle::leader)
        member.database.run("UPDATE union_member SET title = ? WHERE home = ? AND title = ?",
                            UnionTitle::member, home->id, UnionTitle::leader);
    member.database.run("UPDATE union_member SET title = ? WHERE player = ?", title, member.id);
}

}  // namespace server
