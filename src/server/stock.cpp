/*
 * Counts the goods in a player's bag, one row for each player and item. A change comes in through
 * give, which writes the new total and then has tell send it to the game. The reading functions
 * split the same table in two: stockOf leaves out the boxes of the stages, and boxesOf takes
 * nothing else.
 */
#include "server/stock.h"

#include <string>

#include "data/items.h"
#include "data/possessions.h"
#include "framework/serialize.h"
#include "server/feature.h"

namespace server {
namespace {

// A box makes the whole list of boxes travel again, while other goods send just their new total.
void tell(const Player& player, int item, std::int64_t number) {
    if (stageBoxNumber(item)) {
        player.send("home_main_info", {{"rt", {{"box_lst", serialize(boxesOf(player))}, {"event", 0}}}});
    } else if (item == christmas_sock) {
        player.send("get_meterials_resp", {{"n", std::to_string(number)}});
    } else {
        player.send("get_item_stock_once_resp",
                    {{"item", std::to_string(item)}, {"num", std::to_string(number)}});
    }
}

bool give(const Player& player, int item, std::int64_t number) {
    // The first of an item inserts a row, later ones add to it: 3 in the bag and 2 more return 5.
    // The sum is checked after the write, and false reports a total below zero.
    const auto now = *player.database.first<std::int64_t>(
        "INSERT INTO stock VALUES (?, ?, ?)"
        " ON CONFLICT DO UPDATE SET number = number + excluded.number RETURNING number",
        player.id, item, number);
    if (now < 0) return false;
    tell(player, item, now);
    return true;
}

struct Stocked {
    int item;
    std::int64_t number;
};
std::vector<Stocked> all(const Player& player) {
    // Used up items may keep a row with 0, which is left out here.
    return player.database.all<Stocked>("SELECT item, number FROM stock WHERE player = ? AND number > 0",
                                        player.id);
}

const Feature stock({
    .name = "stock",
    .tables = {"CREATE TABLE stock (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " item INTEGER NOT NULL, number INTEGER NOT NULL, PRIMARY KEY (player, item)) WITHOUT ROWID"},
    .gives = {{GoodKind::stock, give}},
});

}  // namespace

std::int64_t inStock(const Player& player, int item) {
    return player.database
        .first<std::int64_t>("SELECT number FROM stock WHERE player = ? AND item = ?", player.id, item)
        .value_or(0);
}

Value stockOf(const Player& player) {
    Value list = Value::table();
    for (const auto& [item, number] : all(player)) {
        if (!stageBoxNumber(item)) list.set(item, std::to_string(number));
    }
    return list;
}

Value boxesOf(const Player& player) {
    Value list = Value::table();
    for (const auto& [item, number] : all(player)) {
        // Boxes travel under their own key, not under the item's number.
        if (const int box = stageBoxNumber(item))
            list.set(std::to_string(keyOfStageBox(box)), std::to_string(number));
    }
    return list;
}

}  // namespace server
