/*
 * Keeps which lands each hospital has opened and sells the coloured cards that pay for them. A
 * request to open a land checks the level, takes the cards in one exchange and then stores a row
 * with the price paid. payBack later compares that stored price with the present one and mails the
 * difference. Whatever else asks about land goes through openLands, so the flags sent to the game,
 * the count and the ground on which things may stand agree with each other.
 */
#include "server/lands.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "data/items.h"
#include "data/prices.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/mail.h"

namespace server {
namespace {

// Ties together three ways to name a colour: the item in a land's price, the letter in a request
// and the count that a hospital holds. payCards looks a card up by item, buyCards by letter.
struct Card {
    int item;
    // On the wire.
    std::string_view colour;
    Count count;
};
constexpr Card cards[] = {{blue_card, "b", Count::blue_cards},
                          {yellow_card, "y", Count::yellow_cards},
                          {purple_card, "p", Count::purple_cards}};
// More than any land needs.
constexpr int most_cards = 999;

// The home land belongs to everybody.
std::vector<Land> openLands(const Player& player) {
    // The home land has no row of its own and is added by hand, so a player without any rows still
    // gets a list of one.
    auto lands = player.database.all<Land>("SELECT id FROM land WHERE player = ?", player.id);
    lands.push_back(Land::home);
    return lands;
}

// With this a game begins to show a hospital: its own, or another one for a visit.
void sendLands(Player& player, const Value& request) {
    // Without a hospital to be found under pid, the player looks at their own. This has to come
    // before onShow() is read below, or the flags would be those of the hospital looked at before.
    player.lookAt(player.find(request["pid"]).value_or(player));
    const auto lands = openLands(player.onShow());
    Value flags = Value::table();
    int place = 0;
    // Flags are numbered by place in every_land, starting at z1, and not by the land's id. Another
    // order there would change which land a flag speaks of.
    for (const Land land : every_land)
        flags.set("z" + std::to_string(++place), std::ranges::count(lands, land) ? 1 : 0);
    player.send("zone_all_unlock_resp", flags);
}

// Entry i of item belongs to entry i of num. All colours go into a single exchange, so a land that
// costs three colours never takes only one or two of them. With nothing to pay it is true at once.
bool payCards(const Player& player, const LandRow& land) {
    std::vector<Change> changes;
    for (std::size_t i = 0; i < land.item.size(); ++i) {
        const auto* const card = std::ranges::find(cards, land.item[i], &Card::item);
        if (card != std::end(cards) && land.num[i]) changes.push_back({card->count, -land.num[i]});
    }
    return changes.empty() || exchange(player, changes, Reason::land_opened);
}

void openLand(Player& player, const Value& request) {
    const auto* const land = rowIn<LandRow>(request["z_id"]);
    if (!land) return;
    // Asking for a land that is already open gets the same answer as opening it, and costs
    // nothing.
    const bool open = std::ranges::count(openLands(player), Land{land->id}) > 0;
    if (!open) {
        // The level comes first because payCards doesn't just check: when it is true, the cards
        // are gone. A refusal is the answer without a z_id.
        if (held(player, Count::level) < land->unlock_level || !payCards(player, *land))
            return player.send("zone_unlock_resp");
        // The price is kept as cards of one colour, which is how payBack reads it. The values
        // follow the order of the columns, where paid was added last.
        player.database.run("INSERT INTO land VALUES (?, ?, ?)", player.id, land->id, land->num.front());
        did(player, Deed::land_opened);
    }
    player.send("zone_unlock_resp", {{"z_id", std::to_string(land->id)}});
}

// Those that are missing.
void buyCards(const Player& player, const Value& request, std::string_view answer) {
    const auto* const card = std::ranges::find(cards, request["card"].text(), &Card::colour);
    const auto number = numberIn(request["num"], 1, most_cards);
    // The order matters: card and number are only dereferenced in the exchange once both are known
    // to be there.
    if (card == std::end(cards) || !number ||
        !exchange(player, {{Count::gems, -*gemsForCards(card->item, *number)}, {card->count, *number}},
                  Reason::cards_bought))
        return player.send(answer, {{"card", "-1"}});
    // The number is what the player holds now, not what was bought: with 2 blue cards, buying 3
    // answers 5.
    player.send(answer, {{"card", card->colour}, {"num", std::to_string(held(player, card->count))}});
}

void buyForLand(Player& player, const Value& request) {
    buyCards(player, request, "gem_to_card_resp");
}

// The donation box and the cabinet take them as well, and hear of them by another name.
void buyForSafe(Player& player, const Value& request) {
    buyCards(player, request, "donate_gem_to_card_resp");
}

// Land costs less with some versions: whoever has paid more finds the difference in the mailbox.
void payBack(World& world) {
    constexpr int land_costs_less = 10113;
    struct Owner {
        PlayerId player;
        int paid;
    };
    // Summed over all lands, in cards of each colour. Who paid 120 for a land that now costs 100,
    // and 80 for one that now costs 50, is owed 20 + 30 = 50.
    std::map<PlayerId, int> owed;
    for (const LandRow& land : LandRow::all()) {
        const int costs = land.num.front();
        for (const auto& [player, paid] : world.database.all<Owner>(
                 "SELECT player, paid FROM land WHERE id = ? AND paid > ?", land.id, costs))
            owed[player] += paid - costs;
        // With paid lowered to the present price, the next run finds nothing more to give back for
        // it. Where a price has risen, paid is below it and the row stays as it is.
        world.database.run("UPDATE land SET paid = ?2 WHERE id = ?1 AND paid > ?2", land.id, costs);
    }
    for (const auto& [id, number] : owed) {
        const Player player(world, id);
        // Neighbours get no letters, though their rows have been lowered like the others.
        if (isNeighbour(player)) continue;
        for (const Card& card : cards)
            sendLetter(player, {.words = land_costs_less, .item = card.item, .number = number});
    }
}

const Feature lands({
    .name = "lands",
    .tables = {"CREATE TABLE land (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL, PRIMARY KEY (player, id)) WITHOUT ROWID",
               // Cards of each colour. Nearly all who had land by then had paid the first prices.
               "ALTER TABLE land ADD COLUMN paid INTEGER NOT NULL DEFAULT 0;"
               "UPDATE land SET paid = CASE id WHEN 91 THEN 20 WHEN 92 THEN 120 WHEN 93 THEN 80"
               " WHEN 94 THEN 180 WHEN 95 THEN 360 ELSE 0 END"},
    .handlers = {{"zone_all_unlock", sendLands},
                 {"zone_unlock", openLand},
                 {"gem_to_card", buyForLand},
                 {"donate_gem_to_card", buyForSafe}},
    .starts = payBack,
});

}  // namespace

// At least 1, since the home land counts.
int landsOpened(const Player& player) {
    return static_cast<int>(openLands(player).size());
}

// Works on its own copy of the world's ground, in which this player's lands are unlocked.
Tiles openGround(const Player& player) {
    Tiles ground = player.world.ground;
    for (const Land land : openLands(player)) ground.unlockLand(land);
    return ground;
}

// The lands are unlocked first, then each feature that has things standing about marks them. What
// is in moved is passed on to be left out, so that a room shifted by one tile isn't blocked by its
// own old place.
Tiles groundOf(const Player& player, const Moved& moved) {
    Tiles ground = openGround(player);
    for (const Feature* feature : allFeatures()) {
        if (feature->parts.stands) feature->parts.stands(player, moved, ground);
    }
    return ground;
}

}  // namespace server
