/*
 * Picks places and ways for visitors, and lets them act on patients by id. Places fall back step
 * by step, in the end to the hospital's gate, so there is a result in any case, while the searches
 * for a way may come back with nothing. A hold and its release belong together through the reason
 * given for both.
 */
#include "hospital/visitors.h"

#include <algorithm>
#include <cstdlib>

#include "data/map/placement.h"
#include "data/map/walkways.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

constexpr int mood_of_the_robbed = 15;

bool isOpenGround(const Hospital& hospital, Tile tile) {
    const TileType type = hospital.ground.getTileType(tile);
    return hospital.ground.getLandID(tile) != Land::none && !hospital.ground.isLandLocked(tile) &&
           type != TileType::room && type != TileType::device;
}

// The aim moves to walkable ground within three tiles, since open ground need not be walkable. A
// way without steps counts as none, and so strollFar never returns an empty one.
std::optional<TilePath> wayNear(Hospital& hospital, Tile from, Tile to) {
    auto way = wayTo(hospital, from, getWalkableTile(hospital, to).value_or(to));
    if (way && way->empty()) way.reset();
    return way;
}

}  // namespace

Tile besideTheLines(const Hospital& hospital) {
    std::optional<Tile> hidden;
    for (const Room& room : hospital.rooms) {
        const Person* const first =
            room.patients_in_line.empty() ? nullptr : hospital.people.find(room.patients_in_line.front());
        const auto tile = first ? getTileForLitter(hospital, first->walker.tile) : std::nullopt;
        if (!tile) continue;
        // The first place in sight wins; a hidden one is only kept in case no line has a better
        // one.
        if (!isHidden(hospital.ground, {*tile, {1, 1}})) return *tile;
        if (!hidden) hidden = tile;
    }
    return hidden.value_or(hospital.gate);
}

Tile backAgain(Hospital& hospital, std::optional<Tile> last) {
    if (last && isWalkable(hospital.ground.getTileType(*last)) && !hospital.ground.isLandLocked(*last))
        return *last;
    const auto lane = static_cast<std::size_t>(hospital.chance.between(0, 3));
    const TilePath& way = hospital.walkways.fromSpawn(Spawn::d, Land::home)[lane];
    return way.empty() ? hospital.gate : way.back();
}

std::optional<TilePath> strollFar(Hospital& hospital, Tile from) {
    const auto aim = somewhere(hospital, from, [&](Tile tile) { return isOpenGround(hospital, tile); });
    return aim ? wayNear(hospital, from, *aim) : std::nullopt;
}

std::optional<Tiles::Nearest> nearestOf(Hospital& hospital, Tile from, std::span<const Tile> wanted,
                                        std::size_t most_steps) {
    auto nearest = hospital.ground.findNearest(from, wanted);
    // Only who finds nothing in this land looks over its borders.
    for (std::size_t which = 0; !nearest && which < wanted.size(); ++which) {
        const Tile far = wanted[which] - from;
        // Spares the search for a way to what is too far off: with 10 steps at most, a tile 6 and
        // 5 away makes 11 and is passed over.
        if (static_cast<std::size_t>(std::abs(far.x) + std::abs(far.y)) > most_steps) continue;
        if (auto way = wayTo(hospital, from, wanted[which])) nearest = {which, std::move(*way)};
    }
    if (nearest && nearest->path.size() > most_steps) nearest.reset();
    return nearest;
}

std::vector<Id> idlePatients(const Hospital& hospital) {
    std::vector<Id> idle;
    for (const Person& person : hospital.people) {
        if (person.isPatient() && person.doing == Doing::free && person.isAtLarge() && !person.walker.floor)
            idle.push_back(person.id);
    }
    return idle;
}

bool hold(Hospital& hospital, Id id, Hold why) {
    Person* const person = hospital.people.find(id);
    if (!person || !person->isAtLarge()) return false;
    person->held = {why, never};
    return true;
}

void release(Hospital& hospital, Id id, Hold why) {
    Person* const person = hospital.people.find(id);
    // A hold for another reason stays, so nobody lifts what somebody else began.
    if (person && person->held.why == why) person->held = {};
}

void rob(Hospital& hospital, Id id) {
    if (!hospital.people.find(id)) return;
    int& mood = hospital.patient(id).needs.mood;
    // Stops at 0: a mood of 40 falls to 25, one of 10 to 0.
    mood = std::max(0, mood - mood_of_the_robbed);
    hospital.tell(Effect{id, Shown::robbed});
}

}  // namespace hospital
