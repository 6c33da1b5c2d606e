#include "server/hospital.h"

#include <string>

#include "data/items.h"
#include "data/progress.h"
#include "server/feature.h"

namespace server {
namespace {

struct Counted {
    Count count;
    // The item that it counts, or 0.
    int item;
    // What a new hospital has.
    std::int64_t start = 0;
};

constexpr Counted counted[] = {
    {Count::level, 0, 1},
    {Count::experience, experience_item},
    {Count::money, money_item, new_hospital_purse.money},
    {Count::gems, gem_item, new_hospital_purse.gems},
    {Count::crystals, 60065},
    {Count::honour, 60010},
    {Count::blue_cards, blue_card},
    {Count::yellow_cards, yellow_card},
    {Count::purple_cards, purple_card},
    {Count::experience_books_1, 60011},
    {Count::experience_books_2, 60012},
    {Count::experience_books_3, 60013},
    {Count::experience_books_4, 60014},
    {Count::experience_books_5, 60015},
    {Count::small_speed_ups, 60016},
    {Count::medium_speed_ups, 60017},
    {Count::large_speed_ups, 60018},
    {Count::spin_tickets, 60061},
    {Count::stage_tickets, 60066},
    {Count::emergency_tickets, 60062},
    {Count::emergency_restarts, 60067},
    {Count::revive_cards, 60068},
    {Count::balance_car_boxes, 60060},
    {Count::christmas_boxes, 60019},
    {Count::ad_tickets, 60099},
};

void tell(const Player& player, Value changes, Reason reason) {
    changes.set("event", static_cast<int>(reason));
    player.send("home_main_info", {{"rt", std::move(changes)}});
}

// What a level pays is paid with the reason under which the statistics expect it.
void grow(const Player& player) {
    for (;;) {
        const int level = static_cast<int>(held(player, Count::level));
        const auto* const reached = vexa_table_experience::get_data(level + 1);
        const std::int64_t needed = vexa_table_experience::get_data(level)->exp;
        if (!reached || held(player, Count::experience) < needed) return;
        exchange(player, {{Count::level, 1}, {Count::experience, -needed}}, Reason::none);
        for (const auto& [item, number] :
             {std::pair{reached->unlock5, reached->num5}, {reached->unlock6, reached->num6}}) {
            if (const auto count = countOf(item)) {
                exchange(player, {{*count, number}},
                         count == Count::gems ? Reason::level_gems : Reason::level_money);
            }
        }
    }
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
    all.set("hn",
            *player.database.first<std::string>("SELECT name FROM hospital WHERE player = ?", player.id));
    tell(player, std::move(all), Reason::none);
}

// How often a broke hospital has asked for help: its window counts down from five.
void tellSupports(Player& player, const Value&) {
    player.send("get_partyhelp_count_resp", {{"string", held(player, Count::supports_used)}});
}

const Feature hospital({
    .name = "hospital",
    .tables = {"CREATE TABLE hospital (player INTEGER PRIMARY KEY REFERENCES player, name TEXT NOT NULL,"
               " renamed INTEGER NOT NULL DEFAULT 0);"
               "CREATE TABLE record (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " key TEXT NOT NULL, value INTEGER NOT NULL, PRIMARY KEY (player, key)) WITHOUT ROWID",
               "CREATE INDEX hospital_name ON hospital (name)"},
    .handlers = {{"home_main", sendRecord}, {"get_partyhelp_count", tellSupports}},
});

}  // namespace

std::optional<Count> countOf(int item) {
    for (const Counted& one : counted) {
        if (item && one.item == item) return one.count;
    }
    return std::nullopt;
}

std::int64_t held(const Player& player, Count count) {
    return player.database
        .first<std::int64_t>("SELECT value FROM record WHERE player = ? AND key = ?", player.id, keyOf(count))
        .value_or(0);
}

bool exchange(const Player& player, const std::vector<Change>& changes, Reason reason) {
    Transaction all(player.database);
    Value news = Value::table();
    bool learned = false;
    for (const auto& [count, by] : changes) {
        const auto now = player.database.first<std::int64_t>(
            "INSERT INTO record VALUES (?, ?, ?)"
            " ON CONFLICT DO UPDATE SET value = value + excluded.value RETURNING value",
            player.id, keyOf(count), by);
        if (*now < 0) return false;
        news.set(keyOf(count), std::to_string(*now));
        learned = learned || (count == Count::experience && by > 0);
    }
    all.commit();
    tell(player, std::move(news), reason);
    if (learned) grow(player);
    return true;
}

bool pay(const Player& player, const Price& price, Reason reason) {
    std::vector<Change> changes;
    if (price.money) changes.push_back({Count::money, -price.money});
    if (price.gems) changes.push_back({Count::gems, -price.gems});
    return changes.empty() || exchange(player, changes, reason);
}

void found(const Player& player) {
    player.database.run("DELETE FROM hospital WHERE player = ?", player.id);
    player.database.run("INSERT INTO hospital (player, name) VALUES (?, '')", player.id);
    for (const Counted& one : counted) {
        if (one.start) {
            player.database.run("INSERT INTO record VALUES (?, ?, ?)", player.id, keyOf(one.count),
                                one.start);
        }
    }
}

}  // namespace server
