// Whatever a player can own, under one name: some of it is counted, some comes in pieces of its own.
#pragma once

#include <cstdint>

#include "data/hospital_record.h"

namespace server {

// What the record counts; countOf() tells which item each is.
using Count = HospitalKey;

// Who keeps each is said in Feature::Parts.
enum class GoodKind { unknown, count, stock, equipment, device, staff, vehicle, room, collected };

struct Good {
    constexpr Good(Count count) : kind(GoodKind::count), id(static_cast<int>(count)) {}
    constexpr Good(GoodKind kind, int id) : kind(kind), id(id) {}

    GoodKind kind;
    int id;

    bool operator==(const Good&) const = default;
};

// What a reward with this id is: equipment, a rune, an item or a member of staff. Some numbers stand for two
// things: a device or a vehicle has to be called one.
Good item(int id);
inline Good device(int type) {
    return {GoodKind::device, type};
}
inline Good vehicle(int id) {
    return {GoodKind::vehicle, id};
}

}  // namespace server
