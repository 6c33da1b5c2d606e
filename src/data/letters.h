// What can be enclosed in a letter to the player. It travels as one of these kinds, and equipment and
// boosters with their item id beside it.
#pragma once

#include <optional>

enum class Enclosed {
    gems,
    money,
    blue_cards,
    yellow_cards,
    purple_cards,
    equipment,
    booster,
    crystals,
    stage_tickets,
    emergency_restarts,
    nothing,
};

// The kind of an item, where 0 is no item at all. None for what no letter can hold.
std::optional<Enclosed> enclosedAs(int item);
// The other way round: `own_id` is what came beside the kind.
int itemEnclosed(Enclosed kind, int own_id);
