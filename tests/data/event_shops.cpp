/*
 * Checks what an event shop answers to a buyer: whether the trade is agreed, which reason stops
 * it, and how many gems would cover what is missing. Each case names a season, one of its goods
 * and the state of the buyer, and runs through goodsOf, findGood and trade in that order.
 */
#include "data/event_shops.h"

#include <gtest/gtest.h>

#include <string>

namespace {

using Outcome = EventTrade::Outcome;

TEST(EventShops, SayWhatIsMissingAndWhy) {
    loadTables(GAME_RESOURCES "/data");
    constexpr SeasonPhase on = SeasonPhase::running, grace = SeasonPhase::grace, closed = SeasonPhase::closed;
    // A buyer is the phase, the points held, how often the good was bought, whether the staff
    // already works here and whether there is room. Missing points are rounded up to whole gems:
    // 5249 of 5250 costs 1. Each egg colour is counted by itself at 3 gems an egg, so a surplus of
    // 99 doesn't make up for the one missing. The tree shows that gems are reported even when lack
    // of room is the outcome.
    const struct {
        std::string what;
        Season season;
        int good;
        EventBuyer buyer;
        Outcome outcome;
        int gems;
    } trades[] = {
        {"ten points a gem", Season::summer, 1, {on, {5000}}, Outcome::short_of_it, 25},
        {"the last gem is a whole one", Season::summer, 1, {on, {5249}}, Outcome::short_of_it, 1},
        {"just enough", Season::summer, 1, {on, {5250}}, Outcome::agreed, 0},
        {"no egg at all", Season::easter, 1, {on, {}}, Outcome::short_of_it, 60},
        {"one egg of one colour", Season::easter, 2, {on, {20, 99, 19, 20}}, Outcome::short_of_it, 3},
        {"the days of grace", Season::easter, 3, {grace, {100, 100, 100, 100}}, Outcome::agreed, 0},
        {"after them", Season::easter, 3, {closed, {100, 100, 100, 100}}, Outcome::over, 0},
        {"the last of fifty", Season::easter, 1, {on, {5, 5, 5, 5}, 49}, Outcome::agreed, 0},
        {"fifty", Season::easter, 1, {on, {5, 5, 5, 5}, 50}, Outcome::sold_out, 0},
        {"a car comes once", Season::mid_autumn, 1, {on, {900}, 1}, Outcome::sold_out, 0},
        {"a car needs no place", Season::mid_autumn, 1, {on, {400}, 0, false, false}, Outcome::agreed, 0},
        {"a tree does", Season::mid_autumn, 2, {on, {400}, 0, false, false}, Outcome::no_room, 0},
        {"and is too dear besides", Season::mid_autumn, 2, {on, {15}, 0, false, false}, Outcome::no_room, 1},
        {"staff comes once", Season::party, 10, {on, {1200}, 0, true}, Outcome::works_here, 0},
        {"one point", Season::party, 10, {on, {1199}}, Outcome::short_of_it, 1},
        {"socks aren't sold", Season::christmas, 7, {on, {29}}, Outcome::short_of_it, 0},
        {"as many as it takes", Season::christmas, 7, {on, {30}}, Outcome::agreed, 0},
    };
    for (const auto& one : trades) {
        const auto goods = goodsOf(one.season);
        const EventGood* const good = findGood(goods, one.good);
        ASSERT_TRUE(good) << one.what;
        // The variable hides the function of the same name from its own initializer on, so the ::
        // is needed to call the function.
        const EventTrade trade = ::trade(*good, one.buyer);
        EXPECT_EQ(trade.outcome, one.outcome) << one.what;
        EXPECT_EQ(trade.gems, one.gems) << one.what;
    }
}

}  // namespace
