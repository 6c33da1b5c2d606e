/*
 * Lets patients use the devices that stand about, such as seats, drinks or magazines. A device
 * looks for its user itself: it picks the nearest patient who wants it, has time and can reach it,
 * and calls them over. On arrival the use begins, at its end the needs improve, and then the
 * patient goes back to its line or to the gate. The device's user and the patient's target point
 * to each other meanwhile, and both have to be let go together. Sitting works differently: it
 * improves the mood in steps while it lasts.
 */
#include "hospital/devices.h"

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "data/devices.h"
#include "data/map/tiles.h"
#include "hospital/lines.h"
#include "hospital/needs.h"
#include "hospital/rides.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

constexpr int discus = 202005;  // too heavy for a seat

// What a device does: for whom, for how long, and what it changes.
struct Use {
    DeviceKind kind;
    // The mood has to be strictly below this: at 40, a mood of 39 will do and 40 won't. With 101,
    // moods up to 100 pass.
    int mood_below;  // only those in a worse mood
    int seconds;     // 0: as long as it takes
    Needs good;
    // The least that must be left before anybody is called; a use then takes one unit, however
    // high this is.
    int needs_energy;
    // The mark in the patient's record that allows this use just once; null if it may come again.
    bool Patient::*once;
    Shown shown = Shown::nothing;  // on the patient
    int fee = 0;
};
// Coffee and well share has_drunk, so whoever has used one won't go to the other. The seat's good
// is zero here, because seatRound gives it bit by bit.
constexpr std::array uses = {
    Use{DeviceKind::seat, 90, 0, {0, 0, 0}, 0, nullptr},
    Use{DeviceKind::drinks, 101, 2, {0, 0, 100}, 0, nullptr, Shown::nothing, 5},
    Use{DeviceKind::magazines, 13, 3, {10, 0, 0}, 0, &Patient::has_read, Shown::reads},
    Use{DeviceKind::massage, 40, 10, {30, 0, 0}, 0, &Patient::has_been_massaged, Shown::mood_changes},
    Use{DeviceKind::rabbit, 25, 2, {20, 0, 0}, 0, &Patient::has_seen_rabbit, Shown::mood_changes},
    Use{DeviceKind::balloons, 25, 2, {10, 0, 0}, 0, &Patient::has_visited, Shown::mood_changes},
    Use{DeviceKind::coffee, 101, 3, {10, 15, 20}, 1, &Patient::has_drunk, Shown::drinks_coffee},
    Use{DeviceKind::well, 20, 10, {50, 0, 50}, 2, &Patient::has_drunk, Shown::mood_changes},
};
// The distance is squared: 17 tiles straight ahead make 289 and are near enough, 18 make 324 and
// are too far.
constexpr int thirsty = 12, farthest = 300;

const Use* useOf(DeviceKind kind) {
    const auto found = std::ranges::find(uses, kind, &Use::kind);
    return found == uses.end() ? nullptr : &*found;
}

// On a seat or on the way to one: for something better it gets up again.
bool sits(const Hospital& hospital, const Person& person) {
    // Checked first, because in other states the target may be a room instead of a device.
    const bool uses = person.doing == Doing::to_device || person.doing == Doing::at_device;
    const Device* const device = uses ? hospital.devices.find(person.target) : nullptr;
    return device && device->kind == DeviceKind::seat;
}

// Whoever waits in a line may sit down; strollers and those who sit go to everything else.
bool hasTimeFor(const Hospital& hospital, const Person& person, const Use& use) {
    const Room* const line = person.spot == Spot::line ? hospital.rooms.find(person.room) : nullptr;
    // A seat is only for those who already stand still in their line, not for those still walking
    // to their place.
    if (use.kind == DeviceKind::seat) return line && person.doing == Doing::in_line && !person.walker.moving;
    // From the line at the toilets nobody goes off to anything but a seat.
    if (line && line->type == toilet_room) return false;
    return person.doing == Doing::free || person.doing == Doing::in_line || sits(hospital, person);
}

bool wants(const Hospital& hospital, const Person& person, const Use& use) {
    if (!person.isPatient() || person.isHeld() || !hasTimeFor(hospital, person, use)) return false;
    // Only read once it is known to be a patient.
    const Patient& patient = hospital.patient(person.id);
    if (use.once && patient.*use.once) return false;
    if (use.kind == DeviceKind::seat && patient.m == discus) return false;
    if (use.kind == DeviceKind::drinks && patient.needs.drink > thirsty) return false;
    return patient.needs.mood < use.mood_below;
}

// The tile before the middle of each side, where somebody can stand.
std::vector<Tile> sidesOf(const Hospital& hospital, const Device& device) {
    const auto [start, size] = device.footprint;
    std::vector<Tile> sides;
    // For a device at 10, 5 of size 3 by 2 these are 9, 6 and 11, 7 and 13, 6 and 11, 4. Those
    // that aren't floor or in front of a door drop out, so the list can be empty.
    for (const Tile side : {start + Tile{-1, size.y / 2}, start + Tile{size.x / 2, size.y},
                            start + Tile{size.x, size.y / 2}, start + Tile{size.x / 2, -1}}) {
        const TileType type = hospital.ground.getTileType(side);
        if (type == TileType::floor || type == TileType::door_front) sides.push_back(side);
    }
    return sides;
}

// Nobody reaches it any more whose way was cut off by a new room.
bool isBeside(const Device& device, Tile tile) {
    constexpr Tile reach{4, 4};
    const auto [start, size] = device.footprint;
    // Four tiles are added on each side, so the size grows by eight: 3 by 2 at 10, 5 becomes 11 by
    // 10 at 6, 1.
    return TileRect{start - reach, size + reach + reach}.contains(tile);
}

int squaredDistance(Tile one, Tile other) {
    const Tile way = other - one;
    return way.x * way.x + way.y * way.y;
}

// To its place in the line, or to the gate.
void goBack(Hospital& hospital, Person& patient) {
    Room* const room = patient.spot == Spot::line ? hospital.rooms.find(patient.room) : nullptr;
    patient.target = {};
    if (!room) {
        patient.doing = Doing::free;
        return addAi2Member(hospital, patient, hospital.gate);
    }
    patient.doing = Doing::in_line;
    patient.target = room->id;
    // Using a device doesn't take anybody out of patients_in_line, so the patient returns to
    // wherever it has moved up to. Places count from one: index 0 is place 1.
    const auto place = std::ranges::find(room->patients_in_line, patient.id) - room->patients_in_line.begin();
    addAi2Member(hospital, patient, queuePlace(*room, static_cast<int>(place) + 1), room->enter);
}

}  // namespace

Id placeDevice(Hospital& hospital, int type, TileRect footprint, int energy) {
    // An unknown type gets the kind none, for which there is no use, so findUser never calls
    // anybody to it.
    const auto* const row = DeviceRow::get(type);
    return hospital.devices
        .add({.type = type,
              .kind = row ? row->kind() : DeviceKind::none,
              .footprint = footprint,
              .energy = energy})
        .id;
}

void loseDevice(Hospital& hospital, Id id) {
    Device* const device = hospital.devices.find(id);
    if (!device) return;
    if (Person* const user = hospital.people.find(device->user)) {
        // Remembered before leaveDevice changes doing. Riders are dealt with by leaveCar and
        // aren't sent back from here.
        const bool rode = user->doing == Doing::riding;
        leaveDevice(hospital, *user);
        if (!rode) goBack(hospital, *user);
    }
    hospital.devices.remove(id);
}

// The user noted in the device isn't enough: that person must also have it as target and be going
// to it or using it. Otherwise it counts as free.
bool isInUse(const Hospital& hospital, const Device& device) {
    const Person* const user = hospital.people.find(device.user);
    return user && user->target == device.id &&
           (user->doing == Doing::to_device || user->doing == Doing::at_device);
}

Needs goodOf(DeviceKind kind) {
    // What one step of seatRound gives, not a whole stay.
    if (kind == DeviceKind::seat) return {.mood = changesBy(Cause::sitting)[0]};
    const Use* const use = useOf(kind);
    return use ? use->good : Needs();
}

void findUser(Hospital& hospital, Device& device) {
    const Use* const use = useOf(device.kind);
    if (!use || isInUse(hospital, device) || !device.placed || device.energy < use->needs_energy) return;
    const auto sides = sidesOf(hospital, device);
    if (sides.empty()) return;
    // One side is drawn by chance, and all distances and ways are measured to that one alone.
    const Tile side = hospital.chance.oneOf(sides);
    std::vector<std::pair<int, Person*>> nearby;
    for (Person& person : hospital.people) {
        if (!wants(hospital, person, *use)) continue;
        const int distance = squaredDistance(person.walker.tile, side);
        if (distance < farthest) nearby.emplace_back(distance, &person);
    }
    // Among equally distant patients, the order of hospital.people stays. As the nearest come
    // first, ways are only looked for until one is found.
    std::ranges::stable_sort(nearby, {}, &std::pair<int, Person*>::first);
    // Behind a row of plants it helps nobody, and whoever stands behind one keeps it from nobody.
    const auto found = std::ranges::find_if(nearby, [&](const auto& one) {
        const Tile here = one.second->walker.tile;
        // Whoever stands on that tile already needs no way, so this is asked first.
        return here == side || lengthTo(hospital, getWalkableTile(hospital, here).value_or(here), side);
    });
    if (found == nearby.end()) return;
    Person* const nearest = found->second;
    // Frees the seat that the patient may sit on or be heading for. It has to come before the new
    // target is set, since it finds the old device by the target.
    leaveDevice(hospital, *nearest);
    device.user = nearest->id;
    nearest->doing = Doing::to_device;
    nearest->target = device.id;
    nearest->tasks.clear();
    addAi2Member(hospital, *nearest, side);
}

void patientStartWorkOnDevice(Hospital& hospital, Person& patient) {
    Device* const device = hospital.devices.find(patient.target);
    const Use* const use = device ? useOf(device->kind) : nullptr;
    // The device may have been removed meanwhile, or the way may have ended elsewhere. Then the
    // patient lets go of it and goes back without having used it.
    if (!use || !isBeside(*device, patient.walker.tile)) {
        leaveDevice(hospital, patient);
        return goBack(hospital, patient);
    }
    Patient& record = hospital.patient(patient.id);
    patient.doing = Doing::at_device;
    patient.since = hospital.now;
    // How long somebody sits depends on the mood at the start; every other use has its fixed time.
    patient.until =
        hospital.now + seconds(use->kind == DeviceKind::seat ? sitTime(record.needs.mood) : use->seconds);
    // The comparison counts as 1 or 0: the well needs 2 but loses 1 each time.
    device->energy -= use->needs_energy > 0;
    // Marked at the start, so a use that is broken off counts as well. The needs only improve in
    // finishUse.
    if (use->once) record.*use->once = true;
    if (use->shown != Shown::nothing) hospital.tell(Effect{patient.id, use->shown, use->good.mood});
}

void patientStopWorkOnDevice(Hospital& hospital, Person& patient) {
    finishUse(hospital, patient);
    goBack(hospital, patient);
}

// Gives nothing to somebody who was still on the way. The device is let go last, because that
// clears the doing and target by which it is found here.
void finishUse(Hospital& hospital, Person& patient) {
    const Device* const device =
        patient.doing == Doing::at_device ? hospital.devices.find(patient.target) : nullptr;
    if (const Use* const use = device ? useOf(device->kind) : nullptr) {
        improve(hospital.patient(patient.id).needs, use->good);
        if (use->once) hospital.tell(RowChanged{patient.id, RowChanged::What::changed});
        // While a tournament is on, drinks are on the house.
        hospital.tell(Served{patient.id, device->id, hospital.conditions.tournament ? 0 : use->fee});
    }
    leaveDevice(hospital, patient);
}

// Ends the tie on both sides but improves no needs and sends nobody anywhere; that is left to the
// caller. In any state without a device it does nothing, so it may be called at any time.
void leaveDevice(Hospital& hospital, Person& patient) {
    if (patient.doing == Doing::riding) return leaveCar(hospital, patient);
    if (patient.doing != Doing::to_device && patient.doing != Doing::at_device) return;
    if (Device* const device = hospital.devices.find(patient.target)) device->user = {};
    stop(patient);
    patient.until = never;
    // Whoever came from a line still belongs to it, and its target is that room again.
    patient.doing = patient.spot == Spot::line ? Doing::in_line : Doing::free;
    patient.target = patient.spot == Spot::line ? patient.room : Id{};
}

void seatRound(Hospital& hospital) {
    for (const Device& device : hospital.devices) {
        const Person* const sitter =
            device.kind == DeviceKind::seat ? hospital.people.find(device.user) : nullptr;
        const Step sat =
            sitter && sitter->doing == Doing::at_device ? (hospital.now - sitter->since) / seconds(1) : 0;
        // Improves at 10, 20, 30 whole seconds and so on, so somebody who sits for 35 gets it
        // three times. This counts on one call each second: a second call within the same one
        // would improve twice, and a skipped one would miss the step.
        if (sat == 0 || sat % 10 != 0) continue;
        improve(hospital.patient(sitter->id).needs, goodOf(device.kind));
    }
}

}  // namespace hospital
