// What patients and visitors leave behind. The game sees them find it; the server knows how often that can
// be.
#include <algorithm>
#include <string>
#include <vector>

#include "data/care_rules.h"
#include "data/devices.h"
#include "data/expansions.h"
#include "data/items.h"
#include "data/visitors.h"
#include "server/boosts.h"
#include "server/deeds.h"
#include "server/devices.h"
#include "server/emergencies.h"
#include "server/expansions.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/pace.h"
#include "server/praise.h"

namespace server {
namespace {

// --- Cured patients drop land cards and equipment. A find is told before the cure that it comes from.

struct Found {
    int item;
    std::int64_t number;
};
std::vector<Found> foundToday(const Player& player) {
    std::vector<Found> all;
    for (const int item : subjectsOf(player, Deed::found)) {
        if (const auto number = timesToday(player, Deed::found, item)) all.push_back({item, number});
    }
    return all;
}

// Today's cures that could drop it.
std::int64_t curesWith(const Player& player, int item) {
    std::int64_t cures = 0;
    for (const DiseaseRow& disease : DiseaseRow::all()) {
        if (disease.drop_item == item) cures += timesToday(player, Deed::cured, disease.id);
    }
    return cures;
}

// A find whose cure is still to be told: there is one at a time.
bool waitsForCure(const Player& player) {
    return std::ranges::any_of(
        foundToday(player), [&](const Found& found) { return found.number > curesWith(player, found.item); });
}

// Nobody is lucky with everything: all equipment together is one kind, and each land card.
bool areOfAKind(int one, int other) {
    return one == other || (GearRow::get(one) && GearRow::get(other));
}

// As many as today's cures can have dropped.
bool hadTheLuck(const Player& player, int item) {
    constexpr int by_luck = 4, whole = 10000;
    const Rate cards = rate(player, perk::finds);
    std::int64_t expected = 0, found = 0;
    for (const DiseaseRow& disease : DiseaseRow::all()) {
        if (areOfAKind(disease.drop_item, item))
            expected += timesToday(player, Deed::cured, disease.id) * dropChance(disease.id, false, cards);
    }
    for (const Found& other : foundToday(player)) {
        if (areOfAKind(other.item, item)) found += other.number;
    }
    return found < by_luck + 2 * expected / whole;
}

bool isDropped(const Player& player, int item) {
    const auto level = held(player, Count::level);
    return std::ranges::any_of(PatientRow::all(), [&](const PatientRow& patient) {
        return patient.unlock_level <= level && DiseaseRow::get(patient.disease)->drop_item == item;
    });
}

void pickUp(const Player& player, int dropped) {
    if (!dropped || !isDropped(player, dropped)) return;
    if (timesToday(player, Deed::found, dropped) >= curesWith(player, dropped) && waitsForCure(player))
        return;
    if (!hadTheLuck(player, dropped)) return;
    did(player, Deed::found, 1, dropped);
    exchange(player, {{item(dropped), 1}}, Reason::none);
}

// --- What drinks bring, and what a thief had in the bag.

void sellDrink(const Player& player) {
    constexpr int price = 5, for_each_patient = 3;
    const bool has_machine = std::ranges::any_of(devicesOf(player), [](const Device& device) {
        const auto* const row = DeviceRow::get(device.type);
        return !device.stored && row && row->kind() == DeviceKind::drinks;
    });
    const auto& flow = *PatientFlowRow::of(static_cast<int>(held(player, Count::level)));
    if (has_machine && keepsPace(player, "drink", flow.frequency, flow.max) &&
        didAgain(player, Deed::drink_sold, for_each_patient * flow.cap))
        exchange(player, {{Count::money, price}}, Reason::none);
}

void takeLoot(const Player& player, const Value& loot) {
    const auto most = thefts_at_most * coins_for_each_level * held(player, Count::level);
    const auto money = numberIn<std::int64_t>(loot, 1, most);
    if (money && ownsExpansion(player, thief_expansion) && didAgain(player, Deed::loot_taken, thieves_a_day))
        exchange(player, {{Count::money, *money}}, Reason::none);
}

void takeItem(Player& player, const Value& request) {
    const int found = request["m_id"].whole();
    if (found != money_item) return pickUp(player, found);
    if (request["m_type"].exists()) return takeLoot(player, request["m_num"]);
    sellDrink(player);
}

void takeEquipment(Player& player, const Value& request) {
    pickUp(player, request["item"].whole());
}

// --- One request for what an inspector, an emergency and a grateful patient leave.

// The game asks for each of the two rewards: the first time settles both.
void takeVerdict(const Player& player, const Value& request) {
    const auto* const verdict = rowIn<VerdictRow>(request["id"]);
    if (!verdict || !ownsExpansion(player, inspector_expansion) ||
        !didAgain(player, Deed::inspection_paid, inspectors_a_day))
        return;
    std::int64_t number = verdict->reward2_data;
    // A fine takes what there is.
    if (verdict->reward2_type == money_item)
        number = std::max(number * held(player, Count::level), -held(player, Count::money));
    charge(player,
           {{item(verdict->reward1_type), verdict->reward1_data}, {item(verdict->reward2_type), number}},
           Reason::none);
}

void takeReward(Player& player, const Value& request) {
    const std::string from = request["action_type"].text();
    const int wanted = request["item_id"].whole();
    if (from == "1") return takeVerdict(player, request);
    if (from == "6") return rewardPraise(player, wanted);
    if (from == "2" && isLandCard(wanted) && takeCard(player))
        exchange(player, {{item(wanted), 1}}, Reason::emergency);
}

const Feature finds({
    .name = "finds",
    .tables =
        {"CREATE TABLE find (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " what INTEGER NOT NULL, day INTEGER NOT NULL, number INTEGER NOT NULL,"
         " PRIMARY KEY (player, what)) WITHOUT ROWID;"
         "CREATE TABLE inspection (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " day INTEGER NOT NULL, verdict INTEGER NOT NULL)",
         // As deeds, from 89 on: found, drink_sold, loot_taken, inspection_paid.
         "INSERT INTO deed SELECT player, 89, what, number, day, number, number, number, number"
         " FROM find WHERE what > 4;"
         "INSERT INTO deed SELECT player, iif(what = 1, 91, 90), 0, number, day, number, number, number,"
         " number FROM find WHERE what IN (1, 4);"
         "INSERT INTO deed SELECT player, 92, 0, 1, day, 1, 1, 1, 1 FROM inspection;"
         "DROP TABLE find; DROP TABLE inspection"},
    .handlers = {{"item_grant", takeItem}, {"equip_drop", takeEquipment}, {"inspection_reward", takeReward}},
});

}  // namespace
}  // namespace server
