#include "server/lands.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "data/rooms.h"
#include "server/feature.h"
#include "server/hospital.h"

namespace server {
namespace {

constexpr std::pair<int, Count> cards[] = {
    {60001, Count::blue_cards}, {60002, Count::yellow_cards}, {60003, Count::purple_cards}};

// The home land belongs to everybody.
std::vector<Land> openLands(const Player& player) {
    auto lands = player.database.all<Land>("SELECT id FROM land WHERE player = ?", player.id);
    lands.push_back(Land::home);
    return lands;
}

// Any player's: whoever visits a hospital sees its lands.
void sendLands(Player& player, const Value& request) {
    const auto lands = openLands(player.find(request["pid"]).value_or(player));
    Value flags = Value::table();
    int place = 0;
    for (const Land land : every_land)
        flags.set("z" + std::to_string(++place), std::ranges::count(lands, land) ? 1 : 0);
    player.send("zone_all_unlock_resp", flags);
}

bool payCards(const Player& player, const vexa_table_land& land) {
    std::vector<Change> changes;
    for (std::size_t i = 0; i < land.item.size(); ++i) {
        for (const auto& [item, count] : cards) {
            if (item == land.item[i] && land.num[i]) changes.push_back({count, -land.num[i]});
        }
    }
    return changes.empty() || exchange(player, changes, Reason::land_opened);
}

void openLand(Player& player, const Value& request) {
    const auto* const land = vexa_table_land::get_data(static_cast<int>(request["z_id"].integer()));
    if (!land) return;
    const bool open = std::ranges::count(openLands(player), Land{land->id}) > 0;
    if (!open) {
        if (held(player, Count::level) < land->unlock_level || !payCards(player, *land)) return;
        player.database.run("INSERT INTO land VALUES (?, ?)", player.id, land->id);
    }
    player.send("zone_unlock_resp", {{"z_id", std::to_string(land->id)}});
}

const Feature lands({
    .name = "lands",
    .tables = {"CREATE TABLE land (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL, PRIMARY KEY (player, id)) WITHOUT ROWID"},
    .handlers = {{"zone_all_unlock", sendLands}, {"zone_unlock", openLand}},
});

}  // namespace

tiles openGround(const Player& player) {
    tiles ground = player.world.ground;
    for (const Land land : openLands(player)) ground.unlockLand(land);
    return ground;
}

}  // namespace server
