#include "server/prizes.h"

#include <vector>

#include "data/items.h"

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

int anyGear(const Player& player, int grade) {
    // There are only a few of the treasures, from there on: nobody comes by one by chance.
    constexpr int first_treasure = 99991;
    return anyOf<GearRow>(
        player, [&](const auto& piece) { return piece.grade == grade && piece.id < first_treasure; });
}

int anyBooster(const Player& player, bool big) {
    constexpr int hour = 3600;
    return anyOf<RuneRow>(player, [&](const auto& rune) { return (rune.time > hour) == big; });
}

}  // namespace server
