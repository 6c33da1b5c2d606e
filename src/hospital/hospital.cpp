/*
 * Moves the hospital on by one step at a time and boils its state down to two numbers. step()
 * first makes everybody give way to what was built, then lets people in, plans, ends what is due,
 * walks and serves, so that each stage works on what the one before left. checksum() follows the
 * people from step to step, makeup() what was built, hired and learnt.
 */
#include "hospital/hospital.h"

#include "data/map/tiles.h"
#include "data/map/ways.h"
#include "hospital/clock.h"
#include "hospital/giving_way.h"
#include "hospital/planner.h"
#include "hospital/sources.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

// Mixes a number into a checksum.
void mix(std::uint64_t& sum, std::uint64_t number) {
    // The product depends on all the numbers before, so order matters; the shift brings high bits
    // back down into the low ones.
    sum = (sum ^ number) * 1099511628211u;
    sum ^= sum >> 29;
}

}  // namespace

// Starts with the ground's present count, so that the first step doesn't call giveWay() for what
// stood there already.
Hospital::Hospital(const Tiles& ground, const Walkways& walkways, std::uint64_t seed)
    : ground(ground), walkways(walkways), chance(seed), ground_taken(ground.timesTaken()) {
    const TilePath gates = gateOf(walkways, Land::home);
    gate = gates.empty() ? Tile{31, 64} : gates.front();
}

void Hospital::step() {
    // Time itself stands still while editing: now isn't raised, so no countdown runs on.
    if (conditions.editing) return;
    ++now;
    if (ground_taken != ground.timesTaken()) giveWay(*this);
    letIn(*this);
    // Another player's stands still, but for those whom a visitor is shown.
    const bool has_life = conditions.own || !conditions.home_patients.empty();
    if (now % seconds(2) == 0 && has_life) plan(*this);
    endWhatIsDue(*this);
    if (now % seconds(1) == 0) passSecond(*this);
    walk(*this);
    serve(*this);
}

int Hospital::patientCount() const {
    int number = 0;
    for (const Person& person : people) number += person.isPatient() && !person.isGoing();
    return number;
}

// Goes through the people in their order and mixes in their slots, so it depends on who sits
// where, which makeup() leaves out.
std::uint64_t Hospital::checksum() const {
    std::uint64_t sum = 14695981039346656037u;
    mix(sum, static_cast<std::uint64_t>(now));
    for (const Person& person : people) {
        const Tile tile = person.walker.tile;
        for (const int number : {static_cast<int>(person.id.slot), static_cast<int>(person.doing), tile.x,
                                 tile.y, static_cast<int>(person.target.slot), person.place})
            mix(sum, static_cast<std::uint64_t>(number));
        if (!person.isPatient()) continue;
        const Patient& one = patient(person.id);
        for (const int number :
             {one.m, one.p1, one.rate, one.cost, one.needs.mood, one.needs.warmth, one.needs.drink})
            mix(sum, static_cast<std::uint64_t>(number));
    }
    return sum;
}

std::uint64_t Hospital::makeup() const {
    // After a new start, all of it stands there in another order.
    std::uint64_t all = 0;
    const auto take = [&all](std::initializer_list<int> numbers) {
        std::uint64_t sum = 14695981039346656037u;
        for (const int number : numbers) mix(sum, static_cast<std::uint64_t>(number));
        // Sums are added, so order doesn't count, and two equal rooms count twice where an
        // exclusive or would cancel them out.
        all += sum;
    };
    for (const Room& room : rooms) {
        // Named by its model, not its id, since slots may differ after a new start.
        const Person* const linked = people.find(room.linked);
        take(
            {room.type, room.level, room.enter.x, room.enter.y, room.in_service, linked ? linked->model : 0});
    }
    for (const Device& device : devices) take({device.type, device.placed});
    for (const Person& person : people) {
        if (!person.isStaff()) continue;
        const Staff& one = staff(person.id);
        take({person.model, one.star, one.gear_level, one.union_bonus, one.cure_from_equipment,
              one.speed_from_equipment, one.charm});
        for (const auto& [room_type, level] : one.skills) take({person.model, room_type, level});
    }
    take({conditions.level, conditions.resetHp, conditions.links});
    for (const auto& [room_type, level] : conditions.research) take({room_type, level});
    for (const auto& [number, percent] : conditions.buffs) take({number, percent});
    return all;
}

}  // namespace hospital
