// Letters that the hospital's owners write by themselves.
#include <algorithm>
#include <iterator>

#include "data/items.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/mail.h"

namespace server {
namespace {

constexpr int after_a_check_up = 10101, thank_you = 10102;

// For a player who has brought the hospital this far.
struct Thanks {
    int level;
    int item;
    int number;
};
constexpr Thanks thanks[] = {{2, 452, 1},        {6, blue_card, 2},    {10, gem_item, 10}, {15, 458, 1},
                             {20, gem_item, 15}, {25, yellow_card, 3}, {30, gem_item, 20}, {35, 463, 1},
                             {40, gem_item, 25}, {45, purple_card, 3}, {50, gem_item, 30}};

void hear(const Player& player, Deed deed, std::int64_t, int) {
    if (deed != Deed::level_reached) return;
    const auto level = held(player, Count::level);
    const auto* const due = std::ranges::find(thanks, level, &Thanks::level);
    if (due != std::end(thanks)) sendLetter(player, {thank_you, due->item, due->number});
}

// Something that the players had may be missing now.
void makeUp(World& world) {
    constexpr int gems = 30;
    if (!world.database.wasMended()) return;
    for (const auto player : world.database.all<PlayerId>("SELECT player FROM hospital"))
        sendLetter(Player(world, player), {after_a_check_up, gem_item, gems});
}

const Feature letters({.name = "thanks", .hears = hear, .starts = makeUp});

}  // namespace
}  // namespace server
