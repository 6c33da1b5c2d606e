/*
 * Draws random gear or boosters, and tells the player what an opened box held. Both draws hand
 * anyOf a condition, and it picks among the ids of the rows that fit.
 */
#include "server/prizes.h"

#include <string>

#include "data/items.h"
#include "framework/serialize.h"
#include "server/until_heard.h"

namespace server {
namespace {

template <class Row, class Fits>
int anyOf(const Player& player, Fits fits) {
    std::vector<int> ids;
    for (const Row& row : Row::all()) {
        if (fits(row)) ids.push_back(row.id);
    }
    return player.world.random.oneOf(ids);
}

}  // namespace

std::int64_t untilSeen(const Player& player, const std::vector<Prize>& prizes) {
    Value rewarded = Value::table();
    for (const Prize& prize : prizes) rewarded.set(std::to_string(prize.item), prize.number);
    return untilHeard(player, "notice_rewarded", {{"rewarded", serialize(rewarded)}});
}

int anyGear(const Player& player, int grade) {
    // There are only a few of the treasures: one of so many black pieces is one.
    constexpr int black = 6, first_treasure = 99991, rare = 50;
    // The draw is made for black pieces alone. In any other grade is_treasure stays false, which
    // keeps ids from 99991 on out of the choice.
    const bool is_treasure = grade == black && player.world.random.between(1, rare) == 1;
    return anyOf<GearRow>(player, [&](const auto& piece) {
        return piece.grade == grade && (piece.id >= first_treasure) == is_treasure;
    });
}

int anyBooster(const Player& player, bool big) {
    constexpr int hour = 3600;
    // A rune of exactly 3600 still counts as small.
    return anyOf<RuneRow>(player, [&](const auto& rune) { return (rune.time > hour) == big; });
}

}  // namespace server
