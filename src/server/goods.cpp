#include "server/goods.h"

#include "data/items.h"
#include "data/possessions.h"
#include "data/staff.h"

namespace server {

Good item(int id) {
    if (const auto count = countOf(id)) return *count;
    if (vexa_table_equip::get_data(id)) return {GoodKind::equipment, id};
    if (vexa_table_rune::get_data(id) || id == handcuffs || id == christmas_sock || stageBoxNumber(id))
        return {GoodKind::stock, id};
    if (vexa_table_employee::get_data(id)) return {GoodKind::staff, id};
    return {GoodKind::unknown, id};
}

}  // namespace server
