// The donation box, which fills with money, and the cabinet, which fills with experience for the staff.
#include <algorithm>
#include <array>
#include <cmath>
#include <string>

#include "data/devices.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/played.h"
#include "server/staff.h"

namespace server {
namespace {

// These numbers are stored in the table safe and arrive as "t" in upgrade(), so they have to stay
// as they are.
enum class Safe { box = 1, cabinet };

// One row of the table safe, without its key. The query in contentsOf() names its columns in the
// order of these fields.
struct Contents {
    int level = 1;
    // What was in it at a time. It has filled up since.
    double then = 0;
    // The moment at which `then` was right, in seconds. The two change together: moving one alone
    // would add or lose what fills in between.
    std::int64_t time = 0;
};

// Nothing is written while a safe fills: what is in it follows from the last stored amount and the
// seconds since. With 100 in it and a speed of 7200 an hour, 2 are added each second, which makes
// 220 after a minute. The level's maximum caps that, and fractions are cut off.
std::int64_t filledBy(const Player& player, Safe safe, const Contents& contents) {
    const auto* const reached = SafeLevelRow::get(contents.level);
    // A level that the table doesn't have fills like the last row.
    const auto& row = reached ? *reached : SafeLevelRow::all().back();
    const bool is_box = safe == Safe::box;
    const double speed = (is_box ? row.money_speed : row.exp_speed) / 3600.;
    const double most = is_box ? row.max_money : row.max_exp;
    const double now = contents.then + speed * static_cast<double>(player.now - contents.time);
    return static_cast<std::int64_t>(std::min(most, now));
}

// The key is player and safe, so this replaces the row that was there.
void keep(const Player& player, Safe safe, const Contents& contents) {
    player.database.run("INSERT OR REPLACE INTO safe VALUES (?, ?, ?, ?, ?)", player.id, safe, contents.level,
                        contents.then, contents.time);
}

// It begins to fill when somebody first looks at it.
Contents contentsOf(const Player& player, Safe safe) {
    const auto kept = player.database.first<Contents>(
        "SELECT level, filled, time FROM safe WHERE player = ? AND safe = ?", player.id, safe);
    if (kept) return *kept;
    // The empty safe is stored even though somebody only asks. Otherwise its time would be the
    // present at each look, and it would never fill.
    const Contents empty = {.time = player.now};
    keep(player, safe, empty);
    return empty;
}

std::int64_t fillOf(const Player& player, Safe safe) {
    return filledBy(player, safe, contentsOf(player, safe));
}

// Settles the safe at the present moment: with 220 in it, taking 50 stores 170 as of now. The
// amount must not exceed fillOf(), or a negative rest is stored; the callers take theirs from
// there.
void takeFrom(const Player& player, Safe safe, std::int64_t amount) {
    Contents contents = contentsOf(player, safe);
    contents.then = static_cast<double>(filledBy(player, safe, contents) - amount);
    contents.time = player.now;
    keep(player, safe, contents);
}

// Also runs each minute, as the feature's `minute`. The amounts are worked out for player.now,
// which goes along as "tm".
void tell(const Player& player) {
    const auto level = [&](Safe safe) { return std::to_string(contentsOf(player, safe).level); };
    player.send("get_safe_over_resp", {{"jxx", std::to_string(fillOf(player, Safe::box))},
                                       {"jxx_l", level(Safe::box)},
                                       {"bxg", std::to_string(fillOf(player, Safe::cabinet))},
                                       {"bxg_l", level(Safe::cabinet)},
                                       {"tm", std::to_string(player.now)}});
}

void sendBoth(Player& player, const Value&) {
    tell(player);
}

void upgrade(Player& player, const Value& request) {
    // The range is that of Safe, so the cast below yields one of its two values.
    const auto which = numberIn(request["t"], 1, 2);
    if (!which) return;
    const Safe safe{*which};
    Contents contents = contentsOf(player, safe);
    const auto* const next = SafeLevelRow::get(contents.level + 1);
    // There is no next row after the last level. Here, as when the cards are missing, the request
    // ends without an answer and with the safe unchanged.
    if (!next || next->unlock_level > held(player, Count::level)) return;
    std::vector<Change> cards;
    // A row lists the cards for both safes: 0 to 2 are for the box, 3 to 5 for the cabinet.
    const std::size_t first = safe == Safe::box ? 0 : 3;
    for (std::size_t i = first; i < first + 3; ++i) cards.push_back({item(next->item[i]), -next->num[i]});
    if (!exchange(player, cards, Reason::none)) return;
    // This has to come before the new level is set, so that the time until now counts at the old
    // speed and under the old maximum. After an hour at 3600 an hour, 3600 are kept, even if the
    // next level fills twice as fast.
    contents.then = static_cast<double>(filledBy(player, safe, contents));
    contents.time = player.now;
    contents.level = next->id;
    keep(player, safe, contents);
    player.send("safe_over_update_resp",
                {{"result", "0"}, {"t", request["t"]}, {"l", std::to_string(next->id)}});
}

// --- Money: all of the own, or a visitor's share of somebody else's, once a day. The owner loses nothing by
// it.

enum class Collected { money = 0, nothing = 2, before = 3 };

// The numbers of Collected go over the wire as text.
void answer(const Player& player, Collected result, std::int64_t money = 0) {
    player.send("safe_over_search_resp",
                {{"result", std::to_string(static_cast<int>(result))}, {"num", std::to_string(money)}});
}

// The amount is read once, then taken out and paid, so both are the same. tell() follows
// takeFrom() to show the box as it is afterwards.
void collectOwn(const Player& player) {
    const auto money = fillOf(player, Safe::box);
    if (!money) return answer(player, Collected::nothing);
    takeFrom(player, Safe::box, money);
    exchange(player, {{Count::money, money}}, Reason::none);
    did(player, Deed::own_safe_emptied);
    tell(player);
    answer(player, Collected::money, money);
}

// The owner sees the latest of them.
constexpr int visitors_shown = 30;

void tellVisitor(const Player& player, const Player& owner) {
    player.send("get_target_filled_resp", {{"filled", std::to_string(fillOf(owner, Safe::box))},
                                           {"level", std::to_string(contentsOf(owner, Safe::box).level)},
                                           {"last_robbed", "0"}});
}

// A visitor gets a fifth, rounded down: 246 for a box with 1234, and nothing for one with less
// than 5. The owner's box is only read. The limit for the day is checked before the row is
// inserted, so a visit beyond it leaves no trace; a second visit on the same day meets the key of
// owner, visitor and day, and is ignored.
void collectFrom(const Player& player, const Player& owner) {
    constexpr int share = 5, boxes_a_day = 10;
    const auto money = fillOf(owner, Safe::box) / share;
    if (!money) {
        // The owner has just been there, and the visitor still sees a full one.
        tellVisitor(player, owner);
        return answer(player, Collected::nothing);
    }
    // Whoever only looks in stands there without money, for the day alone: a crowd hides nobody.
    if (timesToday(player, Deed::other_safe_emptied) >= boxes_a_day ||
        !player.database.run("INSERT OR IGNORE INTO safe_visitor VALUES (?, ?, ?, ?)", owner.id, player.id,
                             player.today(), hasPlayedForAWhile(player) ? money : 0))
        return answer(player, Collected::before);
    // Clears away two kinds of rows: those without money from earlier days, and those from before
    // the day of the 31st latest visit with money. With 30 such visits or fewer the inner query
    // finds nothing, and the comparison with NULL deletes none. Rows of today stay, since the
    // check for a second visit needs them.
    player.database.run(
        "DELETE FROM safe_visitor WHERE owner = ?1 AND (day < ?2 AND NOT money OR day <"
        " (SELECT day FROM safe_visitor WHERE owner = ?1 AND money ORDER BY day DESC LIMIT 1 OFFSET ?3))",
        owner.id, player.today(), visitors_shown);
    exchange(player, {{Count::money, money}}, Reason::none);
    // timesToday() above counts this deed towards the ten boxes.
    did(player, Deed::other_safe_emptied);
    answer(player, Collected::money, money);
}

// One request serves both cases: whose hospital is on show decides which.
void collect(Player& player, const Value&) {
    const Player owner = player.onShow();
    if (owner.id == player.id) return collectOwn(player);
    collectFrom(player, owner);
}

void sendVisitors(Player& player, const Value&) {
    struct Visitor {
        PlayerId id;
        std::string name;
        std::int64_t money;
    };
    std::vector<Value> list;
    for (const auto& [id, name, money] : player.database.all<Visitor>(
             "SELECT visitor, name, money FROM safe_visitor JOIN hospital ON hospital.player = visitor"
             " WHERE owner = ? AND money ORDER BY day DESC LIMIT ?",
             player.id, visitors_shown)) {
        // Each visitor goes into the list as a serialized text, not as a table.
        list.emplace_back(
            serialize({{"pid", std::to_string(id)}, {"name", name}, {"ktid", ""}, {"money", money}}));
    }
    player.send("safe_over_search_list_resp", {{"rs", Value::list(std::move(list))}});
}

void sendToVisitor(Player& player, const Value&) {
    tellVisitor(player, player.onShow());
}

// --- Experience.

// Two may ask at once for the last of it: the second gets what is left.
void distribute(Player& player, const Value& request) {
    const auto member = findMember(player, request["t_id"]);
    // The request may ask for more than there is, or for a negative number. The first is cut down
    // to the fill, the second is stopped by the check for amount > 0, as it would add to the
    // cabinet.
    const std::int64_t amount =
        std::min<std::int64_t>(request["num"].integer(), fillOf(player, Safe::cabinet));
    if (!member || member->star >= top_star) return;
    // If there is nothing to hand out, the answer carries these values, the ones that the member
    // already has.
    StarProgress now{member->star, member->experience};
    if (amount > 0) {
        takeFrom(player, Safe::cabinet, amount);
        now = teach(player, *member, amount);
    }
    tell(player);
    Value news = {{"result", "0"},
                  {"t_id", request["t_id"]},
                  {"star", std::to_string(now.star)},
                  {"exp", std::to_string(now.exp)}};
    // `member` was read before teach(), so this compares the star before with the one after.
    if (now.star > member->star) news.set("upgraded", "1");
    player.send("distribute_exp_resp", news);
}

// The entries of `tables` build on each other: the third drops what the second creates, so their
// order matters.
const Feature safes({
    .name = "safes",
    .tables = {"CREATE TABLE safe (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " safe INTEGER NOT NULL, level INTEGER NOT NULL, filled REAL NOT NULL, time INTEGER NOT NULL,"
               " PRIMARY KEY (player, safe)) WITHOUT ROWID;"
               "CREATE TABLE safe_visitor (owner INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " visitor INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, day INTEGER NOT NULL,"
               " money INTEGER NOT NULL, PRIMARY KEY (owner, visitor, day)) WITHOUT ROWID;"
               "CREATE INDEX safe_visitor_visitor ON safe_visitor (visitor)",
               "CREATE TABLE safe_on_show (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " owner INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE);"
               "CREATE INDEX safe_on_show_owner ON safe_on_show (owner)",
               "DROP TABLE safe_on_show"},
    .handlers = {{"get_safe_over", sendBoth},
                 {"safe_over_update", upgrade},
                 {"safe_over_search", collect},
                 {"safe_over_search_list", sendVisitors},
                 {"get_target_filled", sendToVisitor},
                 {"distribute_exp", distribute}},
    // The game only shows how they fill.
    .minute = tell,
});

}  // namespace
}  // namespace server
