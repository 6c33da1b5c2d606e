/*
 * Decides who drops litter and which cleaner fetches it, while the server has the last word on
 * both. New pieces are only asked for with LitterWanted; placeLitter adds a piece and loseLitter
 * removes it. In between, a piece is claimed through its cleaner, or through its reserved or
 * reported mark, and isClaimed checks all three. A cleaner passes from sweep through
 * cleanerStartWork to cleanerFinishWork, which reports the piece but leaves it in the list, or
 * drops out through cleanerCancelWork.
 */
#include "hospital/litter.h"

#include <algorithm>
#include <span>
#include <utility>

#include "data/care_rules.h"
#include "data/map/tiles.h"
#include "hospital/needs.h"
#include "hospital/places.h"
#include "hospital/staffing.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

// Kind 0 is told apart from the rest elsewhere too: the needs of patients count it as droppings
// and other kinds as litter.
constexpr int excrement = 0;
// These leave something of their own.
constexpr int litterer = 203005, dripper = 207002;
// What was swept up is confirmed by then, or somebody else may come for it.
constexpr Step longest_answer = seconds(10);

// Those who wait or stroll, and have both hands free.
std::vector<const Person*> whoMayDrop(const Hospital& hospital) {
    std::vector<const Person*> people;
    for (const Person& person : hospital.people) {
        if (person.isPatient() &&
            (person.doing == Doing::in_line || (person.doing == Doing::free && person.strolling)))
            people.push_back(&person);
    }
    return people;
}

bool hasRoomForMore(const Hospital& hospital) {
    // Only pieces already placed count, not those being asked for in the same round.
    return static_cast<int>(hospital.litter.size()) <= litterCap(hospital.conditions.level);
}

// On the nearest free floor around somebody, but not in a gate: whoever sweeps there stands in everybody's
// way.
void drop(const Hospital& hospital, const Person& person, int t, std::vector<LitterWanted::Piece>& pieces) {
    constexpr int from_gates = 7;
    const auto tile = getTileForLitter(hospital, person.walker.tile, from_gates);
    // Without a suitable tile nothing is dropped, so a round may yield fewer pieces than planned.
    if (tile) pieces.push_back({t, *tile, hospital.patient(person.id).z});
}

// Gives all the pieces or none: with a count of 3 there must be at least four people to choose
// from. One person may be drawn more than once.
void createRubbish(Hospital& hospital, int count, bool is_excrement,
                   std::vector<LitterWanted::Piece>& pieces) {
    auto people = whoMayDrop(hospital);
    if (!is_excrement)
        std::erase_if(people, [&](const Person* one) { return hospital.patient(one->id).m == litterer; });
    if (people.empty() || count >= static_cast<int>(people.size()) || !hasRoomForMore(hospital)) return;
    for (; count > 0; --count) {
        const Person& who = *hospital.chance.oneOf(people);
        drop(hospital, who, is_excrement ? excrement : hospital.chance.between(1, 3), pieces);
    }
}

void createRubbishByRate(Hospital& hospital, int percent, int disease,
                         std::vector<LitterWanted::Piece>& pieces) {
    if (!hasRoomForMore(hospital)) return;
    for (const Person* const person : whoMayDrop(hospital)) {
        // The roll is in hundredths of a percent: at 30 percent, a roll below 3000 drops something
        // and 3000 or more doesn't.
        if (hospital.patient(person->id).m != disease || hospital.chance.between(1, 10000) >= percent * 100)
            continue;
        drop(hospital, *person, disease == litterer ? hospital.chance.between(4, 5) : 6, pieces);
    }
}

// Between flowerpots, say, where nobody can sweep.
bool isShutIn(const Hospital& hospital, Tile tile) {
    return !lengthTo(hospital, hospital.gate, tile);
}

// One officer is quick, and in its best gear it sometimes does everything at once.
bool isQuick(const Staff& staff) {
    return staff.kind->special() == StaffSkill::one_second;
}

void useSkill(Hospital& hospital, const Person& cleaner) {
    constexpr int percent = 10;
    Staff& staff = hospital.staff(cleaner.id);
    if (!isQuick(staff)) return;
    // Decided when the work starts and kept until cleanerFinishWork reads and clears it. Each
    // start sets it anew, so nothing is left over from work that was broken off.
    staff.sweeps_land = staff.isInFullGear() && hospital.chance.happens(percent);
    hospital.tell(
        Effect{cleaner.id, staff.sweeps_land ? Shown::sweeps_all : Shown::sweeps, staff.gear_level});
}

// Without a way it goes as near as it can.
void sweep(Hospital& hospital, Person& cleaner, Litter& litter, std::optional<TilePath> way) {
    // Both sides of the claim are needed: cleanerOf finds the cleaner through the piece, then
    // checks that its target is still this piece.
    litter.cleaner = cleaner.id;
    cleaner.target = litter.id;
    cleaner.doing = Doing::to_litter;
    if (!way) return addAi2Member(hospital, cleaner, litter.tile);
    // Nobody stands in what it sweeps, nor in whoever dropped it. One has an even longer reach.
    const std::size_t reach = isQuick(hospital.staff(cleaner.id)) ? 2 : 1;
    // Drops the last tiles of the way: five become four, or three for the quick one. A way shorter
    // than the reach becomes empty instead of wrapping below zero.
    way->resize(way->size() - std::min(reach, way->size()));
    setOut(hospital, cleaner, std::move(*way));
}

}  // namespace

// Whoever was called away from it, picked up or dismissed has no claim any more. A room that it went to
// instead may have the same id.
const Person* cleanerOf(const Hospital& hospital, const Litter& litter) {
    const Person* const cleaner = hospital.people.find(litter.cleaner);
    if (!cleaner || cleaner->target != litter.id) return nullptr;
    const bool comes = cleaner->doing == Doing::to_litter || cleaner->doing == Doing::cleaning ||
                       cleaner->doing == Doing::flying;
    return comes ? cleaner : nullptr;
}

bool isClaimed(const Hospital& hospital, const Litter& litter) {
    // The marks hold without any cleaner on the way, so a piece can be claimed while cleanerOf
    // returns null.
    return litter.reserved || litter.reported || cleanerOf(hospital, litter);
}

void reserve(Hospital& hospital, Id id) {
    if (Litter* const litter = hospital.litter.find(id)) litter->reserved = true;
}

void take(Hospital& hospital, Id id, Id who) {
    Litter* const litter = hospital.litter.find(id);
    if (!litter) return;
    // The piece stays in the list until loseLitter removes it; the time only keeps cleaners away
    // until an answer comes.
    litter->reported = hospital.now;
    hospital.tell(LitterTaken{id, who});
}

Id placeLitter(Hospital& hospital, int t, Tile tile, Land land) {
    return hospital.litter.add({.t = t, .tile = tile, .land = land}).id;
}

void loseLitter(Hospital& hospital, Id id) {
    // Cleaners are released before the removal, while their target can still be found.
    for (Person& person : hospital.people) {
        if (person.target == id && (person.doing == Doing::to_litter || person.doing == Doing::cleaning))
            cleanerCancelWork(hospital, person);
    }
    hospital.litter.remove(id);
}

void createLitter(Hospital& hospital, const Person& person, int t) {
    std::vector<LitterWanted::Piece> pieces;
    if (hasRoomForMore(hospital)) drop(hospital, person, t, pieces);
    if (!pieces.empty()) hospital.tell(LitterWanted{std::move(pieces)});
}

void dropLitter(Hospital& hospital) {
    const int patients = hospital.patientCount();
    std::vector<LitterWanted::Piece> pieces;
    createRubbish(hospital, bandOf(9006, patients), false, pieces);
    createRubbishByRate(hospital, 30, litterer, pieces);
    // Each of the one to three rounds goes through all the drippers again, so one of them may
    // leave several pieces.
    for (int times = hospital.chance.between(1, 3); times > 0; --times)
        createRubbishByRate(hospital, 100, dripper, pieces);

    bool has_toilet = false;
    for (const Room& room : hospital.rooms) has_toilet = has_toilet || room.type == toilet_room;
    int in_need = 0;
    for (const Person& person : hospital.people)
        in_need += person.isPatient() && hospital.patient(person.id).needs_toilet;
    // Only a hospital without any toilet room gets droppings here, by how many patients need one.
    if (const int amount = has_toilet ? 0 : bandOf(9007, in_need))
        createRubbish(hospital, amount, true, pieces);
    if (!pieces.empty()) hospital.tell(LitterWanted{std::move(pieces)});
}

bool findCloseMemberForCleaner(Hospital& hospital, Person& cleaner) {
    if (cleaner.doing != Doing::free || cleaner.isHeld()) return false;
    std::vector<Id> ids;
    std::vector<Tile> wanted;
    for (Litter& litter : hospital.litter) {
        // After more than ten seconds without an answer the piece loses its report and its
        // cleaner, and is free again in this same pass.
        if (litter.reported && hospital.now - *litter.reported > longest_answer)
            litter.cleaner = {}, litter.reported = {};
        if (isClaimed(hospital, litter)) continue;
        // Both lists grow together, so the index that findNearest returns for a tile also picks
        // the id.
        ids.push_back(litter.id);
        wanted.push_back(litter.tile);
    }
    if (ids.empty()) return false;
    auto nearest = hospital.ground.findNearest(cleaner.walker.tile, wanted);
    // What lies in another land is still somebody's.
    Litter& litter = *hospital.litter.find(ids[nearest ? nearest->which : 0]);
    // No way from the gate nor from the cleaner: the piece is reported as taken by nobody instead
    // of being swept. As it then counts as claimed, the next call goes on to another piece.
    if (!nearest && isShutIn(hospital, litter.tile) &&
        !lengthTo(hospital, cleaner.walker.tile, litter.tile)) {
        take(hospital, litter.id, {});
        return false;
    }
    sweep(hospital, cleaner, litter, nearest ? std::optional(std::move(nearest->path)) : std::nullopt);
    return true;
}

const Person* callCleaner(Hospital& hospital, Id id) {
    Litter* const litter = hospital.litter.find(id);
    if (!litter) return nullptr;
    // Whoever is already coming is the answer. For a piece that is reserved or merely reported
    // this is null, and nobody else is sent.
    if (isClaimed(hospital, *litter)) return cleanerOf(hospital, *litter);
    Person* nearest = nullptr;
    std::optional<TilePath> shortest;
    for (Person& cleaner : hospital.people) {
        // One that the player has just hired waits to be told where to go.
        const bool may_come = cleaner.doing == Doing::free || cleaner.doing == Doing::to_litter ||
                              cleaner.doing == Doing::in_hand;
        if (cleaner.kind != Kind::cleaner || cleaner.isHeld() || !may_come) continue;
        if (!isWilling(hospital, cleaner)) continue;
        auto way = hospital.ground.findNearest(cleaner.walker.tile, std::span(&litter->tile, 1));
        // Any way beats none, and at equal length the first one found stays. With ways of 7, none
        // and 4 tiles, the first is chosen, the second skipped, and the third takes over.
        if (nearest && (!way || (shortest && shortest->size() <= way->path.size()))) continue;
        nearest = &cleaner;
        shortest = way ? std::optional(std::move(way->path)) : std::nullopt;
    }
    if (!nearest) return nullptr;
    // The old piece has to be given up before sweep overwrites the target, through which
    // cleanerCancelWork finds it.
    nearest->doing == Doing::to_litter ? cleanerCancelWork(hospital, *nearest) : letGo(*nearest);
    sweep(hospital, *nearest, *litter, std::move(shortest));
    return nearest;
}

void cleanerStartWork(Hospital& hospital, Person& cleaner) {
    const Litter* const litter = hospital.litter.find(cleaner.target);
    // The piece may have gone while the cleaner was walking.
    if (!litter) return cleanerCancelWork(hospital, cleaner);
    cleaner.facing = getMemberFaceTo(cleaner.facing, cleaner.walker.tile, litter->tile, litter->tile);
    cleaner.doing = Doing::cleaning;
    cleaner.since = hospital.now;
    const Staff& staff = hospital.staff(cleaner.id);
    // At least one step, so that the end always lies after the start even if the cleaning time
    // comes to nothing.
    cleaner.until =
        hospital.now + std::max<Step>(seconds(cleaningTime(staff.member(), staff.speed_from_equipment)), 1);
    useSkill(hospital, cleaner);
}

void cleanerFinishWork(Hospital& hospital, Person& cleaner) {
    if (Litter* const litter = hospital.litter.find(cleaner.target)) {
        // Marks the piece as waiting for the server's answer, so that no other cleaner sets out
        // for it meanwhile.
        litter->reported = hospital.now;
        if (std::exchange(hospital.staff(cleaner.id).sweeps_land, false))
            hospital.tell(LandSwept{hospital.ground.getLandID(litter->tile)});
        else
            hospital.tell(Cleaned{litter->id, cleaner.id});
        tire(hospital, cleaner);
    }
    // If the piece has vanished, the cleaner becomes free all the same, but reports nothing and
    // doesn't tire.
    cleaner.doing = Doing::free;
    cleaner.target = {};
}

void cleanerCancelWork(Hospital& hospital, Person& cleaner) {
    Litter* const litter = hospital.litter.find(cleaner.target);
    // Only its own claim is given back. A piece that now belongs to another cleaner, or is already
    // reported, stays as it is.
    if (litter && litter->cleaner == cleaner.id && !litter->reported) litter->cleaner = {};
    stop(cleaner);
    letGo(cleaner);
}

}  // namespace hospital
