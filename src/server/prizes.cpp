#include "server/prizes.h"

#include <vector>

#include "data/items.h"

namespace server {
namespace {

template <class Row, class Fits>
int anyOf(const Player& player, Fits fits) {
    std::vector<int> ids;
    for (const Row& row : Row::get_all_data()) {
        if (fits(row)) ids.push_back(row.id);
    }
    return player.world.random.oneOf(ids);
}

}  // namespace

int anyGear(const Player& player, int grade) {
    return anyOf<vexa_table_equip>(player, [&](const auto& piece) { return piece.grade == grade; });
}

int anyBooster(const Player& player, bool big) {
    constexpr int hour = 3600;
    return anyOf<vexa_table_rune>(player, [&](const auto& rune) { return (rune.time > hour) == big; });
}

}  // namespace server
