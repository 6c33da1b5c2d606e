/*
 * Translates between item ids and kinds of enclosure, in both directions through one list whose
 * order has to match `Enclosed`.
 */
#include "data/letters.h"

#include <algorithm>
#include <array>
#include <cstddef>

#include "data/items.h"

namespace {

// By their kinds; 0 where each has an id of its own.
constexpr std::array items = {gem_item, money_item, blue_card,    yellow_card,  purple_card,
                              0,        0,          crystal_item, stage_ticket, emergency_restart};

}  // namespace

Table<LetterRow> LetterRow::table = {
    "system_reward",
    {
        {"text", &Row::text, text_id},
    },
};

std::optional<Enclosed> enclosedAs(int item) {
    // Zero has to go first: the search below would find it at index 5 and call it equipment.
    if (item == 0) return Enclosed::nothing;
    if (GearRow::get(item)) return Enclosed::equipment;
    if (RuneRow::get(item)) return Enclosed::booster;
    const auto found = std::ranges::find(items, item);
    if (found == items.end()) return std::nullopt;
    return static_cast<Enclosed>(found - items.begin());
}

int itemEnclosed(Enclosed kind, int own_id) {
    const auto place = static_cast<std::size_t>(kind);
    // `nothing` is 10, one past the last index, and so gives 0.
    if (place >= items.size()) return 0;
    return items[place] ? items[place] : own_id;
}
