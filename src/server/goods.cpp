#include "server/goods.h"

#include <algorithm>
#include <iterator>

#include "data/items.h"
#include "data/staff.h"

namespace server {
namespace {

struct Counted {
    int item;
    Count count;
};
constexpr Counted counted[] = {
    {gem_item, Count::gems},
    {money_item, Count::money},
    {experience_item, Count::experience},
    {60065, Count::crystals},
    {60010, Count::honour},
    {blue_card, Count::blue_cards},
    {yellow_card, Count::yellow_cards},
    {purple_card, Count::purple_cards},
    {60011, Count::experience_books_1},
    {60012, Count::experience_books_2},
    {60013, Count::experience_books_3},
    {60014, Count::experience_books_4},
    {60015, Count::experience_books_5},
    {60016, Count::small_speed_ups},
    {60017, Count::medium_speed_ups},
    {60018, Count::large_speed_ups},
    {60019, Count::christmas_boxes},
    {60060, Count::balance_car_boxes},
    {60061, Count::spin_tickets},
    {60062, Count::emergency_tickets},
    {60066, Count::stage_tickets},
    {60067, Count::emergency_restarts},
    {60068, Count::revive_cards},
    {60099, Count::ad_tickets},
};

bool isStageBox(int id) {
    for (int number = 1; number <= stage_boxes; ++number) {
        if (stageBox(number) == id) return true;
    }
    return false;
}

}  // namespace

Good item(int id) {
    const auto* const found = std::ranges::find(counted, id, &Counted::item);
    if (found != std::end(counted)) return found->count;
    if (vexa_table_equip::get_data(id)) return {GoodKind::equipment, id};
    if (vexa_table_rune::get_data(id) || id == handcuffs || id == christmas_sock || isStageBox(id))
        return {GoodKind::stock, id};
    if (vexa_table_employee::get_data(id)) return {GoodKind::staff, id};
    return {GoodKind::unknown, id};
}

}  // namespace server
