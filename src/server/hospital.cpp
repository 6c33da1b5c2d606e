/*
 * Keeps the counted goods of a hospital, such as level, experience, coins and gems, as rows of the
 * record table, and moves goods of every kind to and from the player. pay() and exchange() lead to
 * settle(), which makes a list of changes together or not at all, then tells the game and lets the
 * hospital grow. Goods that aren't counted go to the feature that keeps their kind. exchange()
 * also holds the changes to the price the player agreed to, which charge() leaves out. found() has
 * to come first, since records refer to a hospital.
 */
#include "server/hospital.h"

#include <algorithm>
#include <optional>
#include <string>

#include "data/items.h"
#include "data/progress.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "server/all_or_nothing.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/stock.h"
#include "server/why.h"

namespace server {
namespace {

void tell(const Player& player, Value changes, Reason reason) {
    changes.set("event", static_cast<int>(reason));
    player.send("home_main_info", {{"rt", std::move(changes)}});
}

// What a level pays is paid with the reason under which the statistics expect it.
void grow(const Player& player) {
    // One level a turn, since a large gain can be enough for several. With 250 held where this
    // level needs 100, 150 are left and are measured against what the next level needs.
    for (;;) {
        const int level = static_cast<int>(held(player, Count::level));
        // There is no such row above the last level, and experience then just gathers. held()
        // never gives a level above the last row.
        const auto* const reached = HospitalLevelRow::get(level + 1);
        const std::int64_t needed = HospitalLevelRow::get(level)->exp;
        if (!reached || held(player, Count::experience) < needed) return;
        // Experience is only taken here, so settle() doesn't call grow() again from within this
        // step.
        exchange(player, {{Count::level, 1}, {Count::experience, -needed}}, Reason::none);
        for (const auto& [id, number] :
             {std::pair{reached->unlock5, reached->num5}, {reached->unlock6, reached->num6}}) {
            if (!id || !number) continue;
            exchange(player, {{item(id), number}}, id == gem_item ? Reason::level_gems : Reason::level_money);
        }
        // Comes after the rewards, so whoever hears of it finds the new level and its pay in the
        // record.
        did(player, Deed::level_reached);
    }
}

// False when less than nothing would be left.
bool add(const Player& player, Count count, std::int64_t by, Value& news) {
    // A missing row starts with the change itself, an existing one adds it; either way the new
    // value comes back from the same statement.
    const auto now = *player.database.first<std::int64_t>(
        "INSERT INTO record VALUES (?, ?, ?)"
        " ON CONFLICT DO UPDATE SET value = value + excluded.value RETURNING value",
        player.id, keyOf(count), by);
    news.set(keyOf(count), std::to_string(now));
    // A value below 0 has been written by now. The caller has to leave without a commit to undo
    // it.
    return now >= 0;
}

// What the player has still agreed to pay after these; nothing when it isn't enough for them.
std::optional<Price> leftAfter(Price agreed, const std::vector<Change>& changes) {
    // Adds up only what is taken; gains in the same list don't make up for it. With 100 agreed,
    // changes of -60 and -30 leave 10, while -60 and -50 give nothing. A count that isn't taken
    // passes in any case.
    const auto take = [&](Count count, long long& left) {
        long long taken = 0;
        for (const auto& [good, by] : changes) {
            if (good == count && by < 0) taken -= by;
        }
        left -= taken;
        return taken == 0 || left >= 0;
    };
    if (!take(Count::money, agreed.money) || !take(Count::gems, agreed.gems)) return std::nullopt;
    return agreed;
}

bool hand(const Player& player, const Good& good, std::int64_t by) {
    for (const Feature* feature : allFeatures()) {
        for (const Keeper& keeper : feature->parts.gives) {
            // The first keeper of the kind decides, and its false makes the whole exchange fail.
            if (keeper.kind == good.kind) return keeper.give(player, good.id, by);
        }
    }
    logError("nobody keeps goods like " + std::to_string(good.id));
    return false;
}

// All of it, or nothing: then it gives the change that can't be made.
const Change* settle(const Player& player, const std::vector<Change>& changes, Reason reason) {
    // Undoes everything below unless commit() is reached, so the early return in the loop leaves
    // no change behind. The result points into the caller's list and is good only as long as that
    // list lives.
    AllOrNothing all(player.world);
    Value news = Value::table();
    std::int64_t earned = 0;
    bool learned = false;
    for (const Change& change : changes) {
        const auto& [good, by] = change;
        const bool counted = good.kind == GoodKind::count;
        if (!(counted ? add(player, Count{good.id}, by, news) : hand(player, good, by))) return &change;
        // A net sum: coins taken in the same list lower it.
        if (good == Count::money && isEarned(reason)) earned += by;
        learned = learned || (good == Count::experience && by > 0);
    }
    // Has to come before the messages, deeds and levels below, so that the game hears only of what
    // stays.
    all.commit();
    // Only counts get into the news; a list of other goods alone sends nothing from here.
    if (news.size()) tell(player, std::move(news), reason);
    if (earned > 0) did(player, Deed::money_earned, earned);
    if (learned) grow(player);
    return nullptr;
}

// A gain can fail only at a keeper, since adding to a count that isn't negative succeeds; so its
// reason is about room or a past event, not about lacking something.
Why whyNot(const Change& change) {
    if (change.by > 0)
        return change.good.kind == GoodKind::collected ? Why::event_is_over : Why::storage_is_full;
    if (change.good == Count::money) return Why::too_few_coins;
    return change.good == Count::gems ? Why::too_few_gems : Why::has_too_little;
}

void sendRecord(Player& player, const Value&) {
    struct Entry {
        std::string key;
        std::int64_t value;
    };
    Value all = Value::table();
    for (const auto& [key, value] :
         player.database.all<Entry>("SELECT key, value FROM record WHERE player = ?", player.id)) {
        all.set(key, std::to_string(value));
    }
    // Replaces the stored level from the loop with the one held() gives, which ends at the last
    // level of the tables.
    all.set(keyOf(Count::level), std::to_string(held(player, Count::level)));
    all.set("box_lst", serialize(boxesOf(player)));
    all.set("hn", nameOf(player));
    tell(player, std::move(all), Reason::none);
}

// What a level takes changes with the tables: whoever had nearly done one still has.
void keepShares(World& world) {
    for (const HospitalLevelRow& level : HospitalLevelRow::all()) {
        const auto before =
            world.database.first<std::int64_t>("SELECT exp FROM level_took WHERE level = ?", level.id);
        // A level that hasn't been noted yet is empty, which equals no number, so it goes on to be
        // noted.
        if (before == std::int64_t{level.exp}) continue;
        // Scales the experience of the players at this level to the new need: 500 of 1000 becomes
        // 750 of 1500, the same half. The 1.0 keeps the division from being one of integers.
        if (before)
            world.database.run(
                "UPDATE record SET value = CAST(1.0 * value * ? / ? AS INTEGER) WHERE key = 'h_exp'"
                " AND player IN (SELECT player FROM record WHERE key = 'hl' AND value = ?)",
                level.exp, *before, level.id);
        // Noted after the scaling, so that the next start finds both equal and doesn't scale
        // again.
        world.database.run("INSERT OR REPLACE INTO level_took VALUES (?, ?)", level.id, level.exp);
    }
}

// Later statements alter what earlier ones create, so their order matters. The last one notes
// needs for levels 15 to 130, each from the one before: 29000 for 15, then 29000 * 1.1995, cut to
// 34785, for 16.
const Feature hospital({
    .name = "hospital",
    .tables = {"CREATE TABLE hospital (player INTEGER PRIMARY KEY REFERENCES player, name TEXT NOT NULL,"
               " renamed INTEGER NOT NULL DEFAULT 0);"
               "CREATE TABLE record (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " key TEXT NOT NULL, value INTEGER NOT NULL, PRIMARY KEY (player, key)) WITHOUT ROWID",
               "CREATE INDEX hospital_name ON hospital (name)",
               // Since then levels above 30 take more: whoever had nearly done one still has.
               "UPDATE record SET value ="
               " CAST(record.value * min(1.85, 1 + 0.05 * (reached.value - 30)) AS INTEGER)"
               " FROM record AS reached WHERE record.key = 'h_exp' AND reached.player = record.player"
               " AND reached.key = 'hl' AND reached.value > 30",
               "ALTER TABLE hospital ADD COLUMN begun INTEGER NOT NULL DEFAULT 1",
               // The same again, above 20: better rooms and staff teach more.
               "UPDATE record SET value = CAST(record.value * max(0.3 * reached.value - 11,"
               " 0.13 * reached.value - 1.6, min(0.95 + 0.115 * reached.value,"
               " 1 + 0.03 * (reached.value - 20) * (reached.value - 20))) AS INTEGER)"
               " FROM record AS reached WHERE record.key = 'h_exp' AND reached.player = record.player"
               " AND reached.key = 'hl' AND reached.value > 20",
               "UPDATE record SET value = CAST(record.value * CASE"
               " WHEN reached.value <= 20 THEN 0.07 * reached.value - 0.05"
               " WHEN reached.value <= 25 THEN 0.236 * reached.value - 3.37"
               " WHEN reached.value <= 30 THEN 4.37 - 0.073 * reached.value"
               " WHEN reached.value <= 35 THEN 0.044 * reached.value + 0.8"
               " WHEN reached.value <= 40 THEN 0.23 * reached.value - 5.7"
               " WHEN reached.value <= 60 THEN 0.04 * reached.value + 1.9"
               " ELSE 4.7 - 0.0157 * reached.value END AS INTEGER)"
               " FROM record AS reached WHERE record.key = 'h_exp' AND reached.player = record.player"
               " AND reached.key = 'hl' AND reached.value > 15",
               // From here on keepShares() does it, beginning with what levels took then.
               "CREATE TABLE level_took (level INTEGER PRIMARY KEY, exp INTEGER NOT NULL);"
               "WITH RECURSIVE took(level, exp) AS (SELECT 15, 29000.0 UNION ALL"
               " SELECT level + 1, exp * CASE"
               " WHEN level < 20 THEN 1.1995 WHEN level < 25 THEN 1.3559 WHEN level < 30 THEN 1.2083"
               " WHEN level < 35 THEN 1.2203 WHEN level < 40 THEN 1.2114 WHEN level < 50 THEN 1.0922"
               " WHEN level < 60 THEN 1.0718 WHEN level < 80 THEN 1.037 WHEN level < 100 THEN 1.0259"
               " ELSE 1.031 END FROM took WHERE level < 130)"
               " INSERT INTO level_took SELECT level, CAST(exp AS INTEGER) FROM took"},
    .handlers = {{"home_main", sendRecord}},
    .starts = keepShares,
});

}  // namespace

std::int64_t held(const Player& player, Count count) {
    // No row counts as 0.
    const auto number = player.database.first<std::int64_t>(
        "SELECT value FROM record WHERE player = ? AND key = ?", player.id, keyOf(count));
    // What lies above the last level only a newer game knows.
    if (count == Count::level && number)
        return std::min<std::int64_t>(*number, HospitalLevelRow::all().back().id);
    return number.value_or(0);
}

std::string nameOf(const Player& player) {
    return player.database.first<std::string>("SELECT name FROM hospital WHERE player = ?", player.id)
        .value_or("");
}

bool exchange(const Player& player, const std::vector<Change>& changes, Reason reason) {
    // A reference: what is left of the agreed price stays in the world for the next exchange.
    auto& agreed = player.world.agreed;
    const auto left = agreed ? leftAfter(*agreed, changes) : std::nullopt;
    // Costing more than agreed is refused even when the player could afford it.
    if (agreed && !left) return refuse(player, Why::price_has_changed);
    if (const Change* const impossible = settle(player, changes, reason))
        return refuse(player, whyNot(*impossible));
    // Only a successful exchange uses up part of the agreed price; after a failed one it is still
    // whole.
    agreed = left;
    // An earlier refusal no longer stands once something has gone through.
    player.world.refused.reset();
    return true;
}

// Also all or nothing, but it neither looks at the agreed price nor leaves a reason when it fails.
bool charge(const Player& player, const std::vector<Change>& changes, Reason reason) {
    return !settle(player, changes, reason);
}

// Parts of 0 are left out, and a price of nothing succeeds without any exchange.
bool pay(const Player& player, const Price& price, Reason reason) {
    std::vector<Change> changes;
    if (price.money) changes.push_back({Count::money, -price.money});
    if (price.gems) changes.push_back({Count::gems, -price.gems});
    return changes.empty() || exchange(player, changes, reason);
}

bool paySkip(const Player& player, Wait wait, int seconds_left, Reason reason) {
    constexpr int moment = 2;
    // The wait goes on while the request is under way, so any price from now to a moment later is
    // accepted. If these are 2 and 1 gems, an agreed 1 pays 1. An agreed 0 is raised to 1, which
    // exchange() then refuses. The price mustn't rise as the time left falls, since clamp() needs
    // its lower bound first.
    const std::int64_t now = skipPrice(wait, seconds_left),
                       soon = skipPrice(wait, std::max(0, seconds_left - moment));
    const auto& agreed = player.world.agreed;
    return pay(player, {0, agreed ? std::clamp<std::int64_t>(agreed->gems, soon, now) : now}, reason);
}

std::vector<Change> beginnings() {
    return {
        {Count::level, 1}, {Count::money, new_hospital_purse.money}, {Count::gems, new_hospital_purse.gems}};
}

void found(const Player& player) {
    // Founding again begins anew: rows that refer to the hospital with ON DELETE CASCADE, as in
    // record, go with it. Only begun is carried over, so a first hospital gets 0 + 1 and the one
    // after it 2.
    const auto before =
        player.database.first<int>("DELETE FROM hospital WHERE player = ? RETURNING begun", player.id);
    player.database.run("INSERT INTO hospital (player, name, begun) VALUES (?, '', ?)", player.id,
                        before.value_or(0) + 1);
    // Written directly, so no message is sent and no deed counted. The hospital has to be there
    // already, since each record refers to it.
    for (const auto& [good, number] : beginnings())
        player.database.run("INSERT INTO record VALUES (?, ?, ?)", player.id, keyOf(Count{good.id}), number);
}

}  // namespace server
