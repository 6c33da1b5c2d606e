/*
 * Turns an item id into a Good by trying counts, gear, stock and staff in that order; the first
 * match decides, the rest is unknown.
 */
#include "server/goods.h"

#include "data/items.h"
#include "data/possessions.h"
#include "data/staff.h"

namespace server {

Good item(int id) {
    if (const auto count = countOf(id)) return *count;
    if (GearRow::get(id)) return {GoodKind::equipment, id};
    if (RuneRow::get(id) || id == handcuffs || id == christmas_sock || stageBoxNumber(id))
        return {GoodKind::stock, id};
    if (EmployeeRow::get(id)) return {GoodKind::staff, id};
    return {GoodKind::unknown, id};
}

}  // namespace server
