// The player's bag: what is in it, and what it fetches.
#include <algorithm>
#include <string>

#include "data/device_types.h"
#include "data/items.h"
#include "data/possessions.h"
#include "data/staff_rules.h"
#include "framework/serialize.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/gear.h"
#include "server/hospital.h"
#include "server/quests.h"
#include "server/stock.h"
#include "server/why.h"

namespace server {
namespace {

constexpr int equipment = 1;  // among the kinds of things by which the game sorts the bag
constexpr int most_at_once = 99999;

void sendStock(Player& player, const Value&) {
    player.send("get_item_stock_resp", {{"rs", stockOf(player)}});
}

// What a piece of it brings: only what has a price is sold.
std::optional<Change> priceOf(int id) {
    // Handcuffs are asked about before the tables, because they fetch gems and not money.
    if (id == handcuffs) return Change{Count::gems, handcuffs_worth};
    const auto* const rune = RuneRow::get(id);
    const auto* const other = ItemRow::get(id);
    // Money, gems and the like are no goods.
    const bool is_good = isLandCard(id) || (id >= first_book && id <= 60018);
    // The rune table goes first: a rune has its own price, even if its number were among the items
    // too.
    if (rune) return Change{Count::money, rune->sell};
    if (other && is_good) return Change{Count::money, other->sell};
    return std::nullopt;
}

std::int64_t booksOf(const Player& player) {
    std::int64_t number = 0;
    for (int book = first_book; book <= last_book; ++book) number += held(player, countOf(book).value());
    return number;
}

std::int64_t runesOf(const Player& player) {
    std::int64_t number = 0;
    for (const RuneRow& rune : RuneRow::all()) number += inStock(player, rune.id);
    return number;
}

// A grade can be polished when the polish table has a row for it. The model must have its row in
// the gear table.
bool canBePolished(const Piece& piece) {
    return PolishRateRow::get(GearRow::get(piece.model)->grade) != nullptr;
}

std::int64_t piecesToPolish(const Player& player) {
    return std::ranges::count_if(piecesOf(player), canBePolished);
}

// What a quest wants used comes with the quest before it, and may not come again for days. All that is owned
// is counted only then: a heap is sold piece by piece.
bool maySell(const Player& player, std::int64_t sold, std::int64_t (*owned)(const Player&), QuestGoal use) {
    // Only selling exactly all of it is stopped: of 5 books asked for by a quest, 4 may go but not
    // 5. A number above what is owned passes here and is left to the exchange. What counts as
    // owned comes from the caller, so the same rule serves books, runes and gear.
    return !isAskedFor(player, use) || owned(player) != sold || refuse(player, Why::quest_needs_it);
}

bool sellPiece(const Player& player, const Value& id) {
    const auto piece = findPiece(player, id);
    if (!piece || piece->worn_by) return refuse(player, Why::has_changed);
    // It captures nothing, so that it can be passed as the plain function pointer that maySell
    // takes.
    const auto all = [](const Player& owner) -> std::int64_t { return std::ssize(piecesOf(owner)); };
    if (!maySell(player, 1, all, QuestGoal::dress)) return false;
    // A piece can be the last of two kinds, the last to wear and the last to polish, and each
    // quest is asked about by itself. Both counts include this piece, so they have to come before
    // the delete.
    if (canBePolished(*piece) && !maySell(player, 1, piecesToPolish, QuestGoal::polish)) return false;
    player.database.run("DELETE FROM gear WHERE id = ?", piece->id);
    return exchange(player, {{Count::money, GearRow::get(piece->model)->sell}}, Reason::bag_sold);
}

bool sellItems(const Player& player, const Value& id, const Value& number) {
    // A number below 1 would turn the sale around: the goods would be added and the price taken.
    const auto sold = numberIn(number, 1, most_at_once);
    auto price = priceOf(id.whole());
    if (!sold || !price) return false;
    const int good = id.whole();
    const bool is_book = good >= first_book && good <= last_book;
    if (is_book && !maySell(player, *sold, booksOf, QuestGoal::read_book)) return false;
    if (RuneRow::get(good) && !maySell(player, *sold, runesOf, QuestGoal::use_rune)) return false;
    // The price was for one piece: 3 pieces at 20 each bring 60. It is multiplied only after the
    // quests have agreed.
    price->by *= *sold;
    return exchange(player, {{item(id.whole()), -*sold}, *price}, Reason::bag_sold);
}

void sell(Player& player, const Value& request) {
    // Any other kind than equipment is sold by number; a piece of equipment has an id of its own
    // and goes alone.
    const bool done = request["tp"].integer() == equipment
                          ? sellPiece(player, request["item"])
                          : sellItems(player, request["item"], request["num"]);
    player.send("sell_bag_item_resp", {{"result", done},
                                       {"tp", request["tp"]},
                                       {"item", request["item"]},
                                       {"equip", request["equip"]},
                                       {"num", request["num"]}});
}

void sellPieces(Player& player, const Value& request) {
    // The income is the difference in money before and after, so the single sales needn't report
    // what they brought.
    const auto before = held(player, Count::money);
    std::size_t owned = piecesOf(player).size();
    int sold = 0;
    for (const auto& [key, id] : unserialize(request["items"])) {
        // The list comes from the game and may be of any length. With 3 pieces owned at the start,
        // three entries are tried and the fourth ends the loop. An entry that is refused uses up a
        // try as well.
        if (owned-- == 0) break;
        // A refused piece adds 0 and the others still get their turn, so a part of the list may be
        // sold.
        sold += sellPiece(player, id);
    }
    sendGear(player);
    player.send("response_batch_sell", {{"sold", sold}, {"income", held(player, Count::money) - before}});
}

void openCarBox(Player& player, const Value&) {
    const bool done =
        exchange(player, {{Count::balance_car_boxes, -1}, {device(balance_car_device), 1}}, Reason::none);
    player.send("use_carbox_resp", {{"ret", done ? "1" : "-1"}});
}

const Feature bag({
    .name = "bag",
    .handlers = {{"get_item_stock", sendStock},
                 {"sell_bag_item", sell},
                 {"batch_sell", sellPieces},
                 {"use_carbox", openCarBox}},
});

}  // namespace
}  // namespace server
