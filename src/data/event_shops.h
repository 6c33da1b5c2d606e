// What the events of the year trade for what was collected. The shop's window and the server's till decide by
// the same rules.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "data/seasons.h"
#include "data/table.h"

// A good of an event. The id is 100 for each season, from summer on, and the good's number on the wire.
struct EventGoodRow : TableRow<EventGoodRow> {
    int id;
    int price;  // in what the event brings; of eggs, so many of each colour
    int kind;   // GoodsKind
    int thing;
    int name;
    int desc;
    int most;  // in one event; 0 for any number
    static Table<EventGoodRow> table;
};

enum class GoodsKind { device = 1, staff, vehicle, item, room };

struct EventGood {
    Season season;
    int number;
    int price;
    GoodsKind kind;
    int thing;
    int name;
    int description;
    int most;

    // It waits in the warehouse for its place.
    bool needsRoom() const { return kind == GoodsKind::device || kind == GoodsKind::room; }
};
std::vector<EventGood> goodsOf(Season season);
// Null for a number that the shop doesn't have.
const EventGood* findGood(const std::vector<EventGood>& goods, int number);
// How many of it one gets. Money grows with the hospital.
std::int64_t numberIn(const EventGood& good, int hospital_level);

// What was collected. Eggs come in four colours; all other events have one kind of thing.
using Collected = std::array<std::int64_t, 4>;

struct EventCurrency {
    std::size_t kinds = 1;
    // What a missing one costs: so many gems for so many. 0: there is none for gems.
    int gems = 1, for_pieces = 1;
    // What is left when the days of grace are over becomes so many coins a piece, for each level of the
    // hospital.
    int coins = 0;
};
EventCurrency currencyOf(Season season);

// What the buyer has, and how things stand.
struct EventBuyer {
    SeasonPhase phase = SeasonPhase::closed;
    Collected has{};
    std::int64_t bought = 0;  // of this good, in this event
    bool works_here = false;  // the member of staff, who comes once
    bool has_room = true;     // for it in the warehouse
};

struct EventTrade {
    enum class Outcome {
        agreed,
        short_of_it,  // gems may make up for what is missing
        over,
        sold_out,
        works_here,
        no_room,
    };
    Outcome outcome = Outcome::agreed;
    Collected paid{}, missing{};
    // For all that is missing; 0 where gems don't help.
    int gems = 0;
    bool isCovered() const { return missing == Collected{}; }
};
EventTrade trade(const EventGood& good, const EventBuyer& buyer);
