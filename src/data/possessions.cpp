/*
 * Three lookups by item number: the hospital's count that belongs to an item, the number of a
 * stage box, and the other booster of the same perk. An item that doesn't fit gets an empty
 * optional from the first and 0 from the other two.
 */
#include "data/possessions.h"

#include <algorithm>
#include <iterator>

#include "data/items.h"
#include "data/perks.h"

namespace {

struct Counted {
    int item;
    HospitalKey count;
};
// An item that isn't listed here has no count as far as countOf can tell, so a new counted item
// needs a line. Each item should stand here once, since the search stops at the first match.
constexpr Counted counted[] = {
    {gem_item, HospitalKey::gems},
    {money_item, HospitalKey::money},
    {experience_item, HospitalKey::experience},
    {crystal_item, HospitalKey::crystals},
    {60010, HospitalKey::honour},
    {blue_card, HospitalKey::blue_cards},
    {yellow_card, HospitalKey::yellow_cards},
    {purple_card, HospitalKey::purple_cards},
    {60011, HospitalKey::experience_books_1},
    {60012, HospitalKey::experience_books_2},
    {60013, HospitalKey::experience_books_3},
    {60014, HospitalKey::experience_books_4},
    {60015, HospitalKey::experience_books_5},
    {60016, HospitalKey::small_speed_ups},
    {60017, HospitalKey::medium_speed_ups},
    {60018, HospitalKey::large_speed_ups},
    {60019, HospitalKey::christmas_boxes},
    {60060, HospitalKey::balance_car_boxes},
    {spin_ticket, HospitalKey::spin_tickets},
    {emergency_ticket, HospitalKey::emergency_tickets},
    {stage_ticket, HospitalKey::stage_tickets},
    {emergency_restart, HospitalKey::emergency_restarts},
    {revive_card, HospitalKey::revive_cards},
    {ad_ticket, HospitalKey::ad_tickets},
};

}  // namespace

std::optional<HospitalKey> countOf(int item) {
    const auto* const found = std::ranges::find(counted, item, &Counted::item);
    return found == std::end(counted) ? std::nullopt : std::optional(found->count);
}

int stageBoxNumber(int item) {
    // Tries the numbers from 1 up through stageBox, so that the numbering of the boxes is defined
    // in one place only.
    for (int number = 1; number <= last_box; ++number) {
        if (stageBox(number) == item) return number;
    }
    return 0;
}

int twinOf(int rune) {
    // These are the perks with two boosters. One with a single booster must stay out: its
    // other_booster is 0, so a rune of 0 would match it.
    for (const Perk& one :
         {perk::fees, perk::working_time, perk::lessons, perk::walking_time, perk::morale, perk::cure}) {
        // It works both ways: 451 gives 458, and 458 gives 451.
        if (rune == one.booster) return one.other_booster;
        if (rune == one.other_booster) return one.booster;
    }
    return 0;
}
