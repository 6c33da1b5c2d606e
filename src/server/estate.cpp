/*
 * Sells builders, warehouse slots and wallpapers for gems, and tells other code what a hospital
 * has of them. Builders and slots share one row per player, which is missing until the first
 * purchase; each wallpaper bought is a row of its own. A purchase reads what is there, takes the
 * gems and then stores the result, so a failed payment changes nothing. What lies in the warehouse
 * isn't kept here: the features report it when free slots are counted.
 */
#include "server/estate.h"

#include <algorithm>
#include <string>

#include "data/prices.h"
#include "server/boosts.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"

namespace server {
namespace {

// The defaults are what a hospital has before it buys anything. The fields follow the order of the
// columns in estateOf.
struct Estate {
    int builders = 1;
    int slots = 2;
};

Estate estateOf(const Player& player) {
    return player.database.first<Estate>("SELECT builders, slots FROM estate WHERE player = ?", player.id)
        .value_or(Estate());
}

// Replaces the whole row, so start from estateOf: otherwise buying a slot would reset the
// builders.
void keep(const Player& player, const Estate& estate) {
    player.database.run("INSERT OR REPLACE INTO estate VALUES (?, ?, ?)", player.id, estate.builders,
                        estate.slots);
}

bool payGems(const Player& player, int gems, Reason reason) {
    return pay(player, {0, gems}, reason);
}

void sendBuilders(Player& player, const Value&) {
    player.send("get_worker_resp", {{"num", std::to_string(builders(player))}});
}

void addBuilder(Player& player, const Value&) {
    Estate estate = estateOf(player);
    // The price follows from the builders there are before this purchase: the second is priced
    // with 1.
    const int price = builderPrice(estate.builders, rate(player, perk::builder_price));
    const bool paid = payGems(player, price, Reason::builder_bought);
    if (paid) {
        ++estate.builders;
        keep(player, estate);
    }
    player.send("add_worker_resp", {{"ret", paid ? "0" : "1"}, {"num", std::to_string(estate.builders)}});
}

void sendSlots(Player& player, const Value&) {
    player.send("get_storage_resp", {{"n", std::to_string(estateOf(player).slots)}});
}

void addSlot(Player& player, const Value&) {
    Estate estate = estateOf(player);
    // Priced by the slots owned so far, 2 at first. A failed purchase is answered without fields.
    if (!payGems(player, warehouseSlotPrice(estate.slots), Reason::warehouse_slot_bought))
        return player.send("add_storage_resp");
    ++estate.slots;
    keep(player, estate);
    player.send("add_storage_resp", {{"ret", "0"}, {"n", std::to_string(estate.slots)}});
}

void sendWallpapers(Player& player, const Value&) {
    Value owned = Value::table();
    for (const auto& wallpaper : WallpaperRow::all()) {
        if (ownsWallpaper(player, wallpaper.id)) owned.set(wallpaper.id, "1");
    }
    player.send("get_build_wall_resp", {{"rs", std::move(owned)}});
}

void buyWallpaper(Player& player, const Value& request) {
    // Ownership is checked before payment, so nobody pays twice. Free wallpapers count as owned
    // and end here too, without a row.
    const auto* const wallpaper = rowIn<WallpaperRow>(request["w_id"]);
    if (!wallpaper || ownsWallpaper(player, wallpaper->id) ||
        !payGems(player, wallpaper->price, Reason::wallpaper_bought))
        return player.send("buy_build_wall_resp", {{"w_id", request["w_id"]}});
    player.database.run("INSERT INTO wallpaper VALUES (?, ?)", player.id, wallpaper->id);
    player.send("buy_build_wall_resp", {{"result", "0"}, {"w_id", std::to_string(wallpaper->id)}});
}

const Feature estate({
    .name = "estate",
    .tables = {"CREATE TABLE estate (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " builders INTEGER NOT NULL, slots INTEGER NOT NULL);"
               "CREATE TABLE wallpaper (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL, PRIMARY KEY (player, id)) WITHOUT ROWID"},
    .handlers = {{"get_worker", sendBuilders},
                 {"add_worker", addBuilder},
                 {"get_storage", sendSlots},
                 {"add_storage", addSlot},
                 {"get_build_wall", sendWallpapers},
                 {"buy_build_wall", buyWallpaper}},
});

}  // namespace

int builders(const Player& player) {
    return estateOf(player).builders;
}

int freeSlots(const Player& player) {
    int free = estateOf(player).slots;
    for (const Feature* feature : allFeatures()) {
        // `stores` is optional: a feature without it takes up no slots.
        if (feature->parts.stores) free -= feature->parts.stores(player);
    }
    // Features may report more than there is room for: 2 slots with 3 taken give 0, not -1.
    return std::max(0, free);
}

// An id that the data doesn't know is owned by nobody, even if a row for it is stored.
bool ownsWallpaper(const Player& player, int wallpaper) {
    const auto* const row = WallpaperRow::get(wallpaper);
    return row &&
           (row->price == 0 ||
            player.database.has("SELECT 1 FROM wallpaper WHERE player = ? AND id = ?", player.id, wallpaper));
}

}  // namespace server
