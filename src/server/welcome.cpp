// A present for the player who comes back after days away.
#include "server/welcome.h"

#include <algorithm>
#include <optional>
#include <string>

#include "data/absence.h"
#include "data/items.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/neighbours.h"
#include "server/prizes.h"
#include "server/rivals.h"
#include "server/why.h"

namespace server {
namespace {

// The longest absence that has passed counts.
struct Present {
    int days;
    int gems;
    int grade;  // of a piece of equipment instead
};
constexpr Present presents[] = {{3, 20, 0}, {7, 50, 0}, {14, 0, 3}, {30, 0, 4}};

struct Offer {
    int item;
    int number;
};

Offer choose(const Player& player, const Present& present) {
    if (present.gems) return {gem_item, present.gems};
    return {anyGear(player, present.grade), 1};
}

std::optional<std::int64_t> lastVisit(const Player& player) {
    return player.database.first<std::int64_t>("SELECT seen FROM last_seen WHERE player = ?", player.id);
}

// The player is here. What an absence has earned stays until it is taken, or until a longer one earns more.
void see(const Player& player) {
    const std::int64_t silent = player.now - lastVisit(player).value_or(player.now),
                       days = silent / seconds_a_day;
    player.database.run(
        "INSERT INTO last_seen (player, seen) VALUES (?1, ?2)"
        " ON CONFLICT DO UPDATE SET seen = ?2, away = away + ?3",
        player.id, player.now, silent < Absence::shortest ? 0 : silent);
    const Present* earned = nullptr;
    for (const Present& present : presents) {
        if (days >= present.days) earned = &present;
    }
    const auto waiting =
        player.database.first<int>("SELECT days FROM welcome WHERE player = ?", player.id).value_or(0);
    if (!earned || earned->days <= waiting) return;
    const Offer offer = choose(player, *earned);
    player.database.run("INSERT OR REPLACE INTO welcome VALUES (?, ?, ?, ?)", player.id, offer.item,
                        offer.number, earned->days);
}

std::optional<Offer> offerTo(const Player& player) {
    return player.database.first<Offer>("SELECT item, number FROM welcome WHERE player = ?", player.id);
}

// Who has none hears nothing.
void tellOffer(Player& player, const Value&) {
    constexpr const char *gems = "1", *equipment = "2";
    see(player);
    const auto offer = offerTo(player);
    if (!offer) return;
    player.send("response_baits", {{"item", std::to_string(offer->item)},
                                   {"num", std::to_string(offer->number)},
                                   {"tp", offer->item == gem_item ? gems : equipment}});
}

void take(Player& player, const Value&) {
    const auto offer = offerTo(player);
    if (!offer) refuse(player, Why::was_taken_before);
    if (!offer || !exchange(player, {{item(offer->item), offer->number}}, Reason::granted)) return;
    player.database.run("DELETE FROM welcome WHERE player = ?", player.id);
    player.send("response_claim",
                {{"item", std::to_string(offer->item)}, {"num", std::to_string(offer->number)}});
}

// Whoever is paid or passes patients on is here, whether their game says so or not.
void hear(const Player& player, Deed deed, std::int64_t, int) {
    if (deed == Deed::fee_earned || deed == Deed::patient_handed_over || deed == Deed::patient_taken_in)
        see(player);
}

const Feature welcome({
    .name = "welcome",
    .tables = {"CREATE TABLE last_seen (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " seen INTEGER NOT NULL);"
               "CREATE TABLE welcome (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " item INTEGER NOT NULL, number INTEGER NOT NULL)",
               "ALTER TABLE welcome ADD COLUMN days INTEGER NOT NULL DEFAULT 0",
               // A computer may sleep with the game open: its first word after that doesn't undo the night.
               "ALTER TABLE last_seen ADD COLUMN away INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"get_baits", tellOffer}, {"claim_baits", take}},
    .hears = hear,
    .minute = see,
});

}  // namespace

std::int64_t lastSeen(const Player& player) {
    if (player.online()) return player.now;
    const auto visit = lastVisit(player);
    return isNeighbour(player) ? std::max(lastAtPlay(player), visit.value_or(0)) : visit.value_or(player.now);
}

std::int64_t comeBack(const Player& player) {
    see(player);
    const auto away =
        player.database.first<std::int64_t>("SELECT away FROM last_seen WHERE player = ?", player.id);
    player.database.run("UPDATE last_seen SET away = 0 WHERE player = ?", player.id);
    return away.value_or(0);
}

}  // namespace server
