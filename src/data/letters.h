// The letters that the game itself writes, and what can be enclosed in one.
#pragma once

#include <optional>

#include "data/table.h"

// A letter that comes with a gift, by the id that a mail record carries as its `lang`.
struct LetterRow : TableRow<LetterRow> {
    int id;
    int text;
    static Table<LetterRow> table;
};

// What is enclosed travels as one of these kinds, and equipment and boosters with their item id beside it.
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
