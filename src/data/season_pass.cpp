/*
 * Looks up what a level of the pass gives on either track, and translates a kind of reward into
 * the id of its item.
 */
#include "data/season_pass.h"

#include <algorithm>
#include <iterator>

#include "data/items.h"

namespace season_pass {
namespace {

// Kinds that stand for one fixed item. itemOf searches them by kind, so their order is free; a
// kind left out, such as yellow_gear, comes back as 0.
constexpr struct {
    int kind, item;
} items[] = {
    {3, spin_ticket}, {4, emergency_ticket}, {5, gem_item},     {6, 60011},        {7, 60012},
    {8, 60013},       {14, 60014},           {15, 60015},       {11, 60016},       {12, 60017},
    {13, 60018},      {17, blue_card},       {18, yellow_card}, {19, purple_card}, {21, crystal_item}};

}  // namespace

Reward rewardOf(Track track, int level) {
    const auto* const row = PassLevelRow::get(1000 + level);
    // A level without a row gets a reward with number 0, which means nothing.
    if (!row) return {};
    if (track == Track::premium) return {row->special_reward, row->special_count, row->sp_reward_img};
    return {row->reward_pt, row->pt_num, row->pt_reward_img.value_or("")};
}

int itemOf(int kind) {
    const auto* const found = std::ranges::find(items, kind, [](const auto& one) { return one.kind; });
    return found == std::end(items) ? 0 : found->item;
}

}  // namespace season_pass
