/*
 * Decides what somebody gets into on the tile they have come to, and keeps the list of fires and
 * clouds. meetHazards() asks about fire first, then litter, then clouds, and stops as soon as a
 * death or a slip ends the walk. placeHazard() gives each hazard its end; endHazards() removes it
 * through clearHazard(), which also tells of it.
 */
#include "hospital/hazards.h"

#include <algorithm>
#include <cstdlib>

#include "hospital/departures.h"
#include "hospital/diseases.h"
#include "hospital/litter.h"
#include "hospital/needs.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

bool isOutside(const Person& person) {
    return person.isPatient() && !person.room && !person.walker.floor && person.isAtLarge();
}

Litter* lyingOn(Hospital& hospital, Tile tile, int t) {
    for (Litter& litter : hospital.litter) {
        if (litter.t == t && litter.tile == tile && !litter.reported) return &litter;
    }
    return nullptr;
}

bool burns(Hospital& hospital, const Person& person) {
    if (hospital.patient(person.id).m == villain) return false;
    for (const Hazard& fire : hospital.hazards) {
        if (fire.kind != Hazard::Kind::fire || fire.tile != person.walker.tile) continue;
        // Stored before getOutPatient() runs, so that the record already holds the reason by then.
        hospital.patient(person.id).log_data = LeaveReason::fire;
        return getOutPatient(hospital, person.id, dead);
    }
    return false;
}

// A patient that isn't used to it, and gets into it once only.
bool meets(Hospital& hospital, const Person& person, int t, int maker, bool Patient::*once) {
    Patient& patient = hospital.patient(person.id);
    // The mark is set only when a piece really lies there, so passing an empty tile doesn't use it
    // up.
    if (patient.*once || patient.m == maker || !lyingOn(hospital, person.walker.tile, t)) return false;
    return patient.*once = true;
}

void stepIntoVomit(Hospital& hospital, const Person& person) {
    if (!meets(hospital, person, vomit, drunkard, &Patient::has_met_vomit)) return;
    upset(hospital, person, 30);
    if (hospital.chance.happens(10)) createLitter(hospital, person, vomit);
}

bool slips(Hospital& hospital, Person& person) {
    if (!meets(hospital, person, puddle, mermaid, &Patient::has_slipped)) return false;
    person.held = {Hold::slipped, hospital.now + seconds(10)};
    hospital.tell(Effect{person.id, Shown::startled, 1});
    hospital.tell(Trouble{Trouble::What::slipped, person.id, {}, true});
    return true;
}

// It carries the wool away, and is slow with it.
void getEntangled(Hospital& hospital, Person& person) {
    if (!meets(hospital, person, wool, sheep, &Patient::has_met_wool)) return;
    person.pace = 200;
    person.pace_until = hospital.now + seconds(20);
    hospital.tell(Effect{person.id, Shown::in_wool});
    // The piece is still there, since meets() has just found it and nothing has removed it in
    // between.
    take(hospital, lyingOn(hospital, person.walker.tile, wool)->id, person.id);
}

// A cloud is wider than the tile that it rose from.
bool isIn(const Hazard& cloud, Tile tile) {
    const Tile way = tile - cloud.tile;
    // Reaches 2 in x - y (32 of 45) and 3 in x + y (24 of 24): the tile at 2, 1 is in, the one at
    // 2, 2 is out with 32.
    return std::abs(way.x - way.y) * 16 <= 45 && std::abs(way.x + way.y) * 8 <= 24;
}

// Nobody gets used to a cloud, but each of them is smelt once.
void smell(Hospital& hospital, const Person& person, std::vector<Id>& met) {
    const Tile here = mapTile(hospital, person);
    for (const Hazard& cloud : hospital.hazards) {
        if (cloud.kind != Hazard::Kind::cloud || !isIn(cloud, here) || std::ranges::count(met, cloud.id))
            continue;
        met.push_back(cloud.id);
        // One new cloud per call: of two that overlap here, the second is left for the next call,
        // if it still reaches that far.
        return upset(hospital, person, 20);
    }
}

// Patients mind them only outside rooms, and windy ones not at all; of the staff, cleaners and the
// content are spared.
bool mindsClouds(const Hospital& hospital, const Person& person) {
    if (person.isPatient()) return isOutside(person) && hospital.patient(person.id).m != windy;
    return person.kind != Kind::cleaner && !isContent(hospital.staff(person.id));
}

}  // namespace

Id placeHazard(Hospital& hospital, Hazard::Kind kind, Tile tile) {
    const int lasts = kind == Hazard::Kind::fire ? 60 : 30;
    const Id id =
        hospital.hazards.add({.kind = kind, .tile = tile, .until = hospital.now + seconds(lasts)}).id;
    hospital.tell(HazardChanged{id, {}, true, kind == Hazard::Kind::fire, tile});
    return id;
}

// Tells before it removes, as the message is read from the hazard itself. A second call for the
// same id finds nothing and tells nothing.
bool clearHazard(Hospital& hospital, Id id, Id by) {
    const Hazard* const hazard = hospital.hazards.find(id);
    if (!hazard) return false;
    hospital.tell(HazardChanged{id, by, false, hazard->kind == Hazard::Kind::fire, hazard->tile});
    hospital.hazards.remove(id);
    return true;
}

void endHazards(Hospital& hospital) {
    for (const Hazard& hazard : hospital.hazards) {
        if (hazard.until <= hospital.now) clearHazard(hospital, hazard.id);
    }
}

bool meetHazards(Hospital& hospital, Person& person) {
    const bool outside = isOutside(person);
    // burns() can end the patient's stay, so nothing else is asked after it. Those still arriving
    // are spared the litter below, but not fire.
    if (outside && !hospital.hazards.empty() && burns(hospital, person)) return true;
    if (outside && person.doing != Doing::arriving && !hospital.litter.empty()) {
        stepIntoVomit(hospital, person);
        if (slips(hospital, person)) return true;
        getEntangled(hospital, person);
    }
    if (!hospital.hazards.empty() && mindsClouds(hospital, person))
        smell(hospital, person,
              person.isPatient() ? hospital.patient(person.id).clouds_met
                                 : hospital.staff(person.id).clouds_met);
    return false;
}

void upset(Hospital& hospital, const Person& person, int amount) {
    if (person.isPatient()) {
        int& mood = hospital.patient(person.id).needs.mood;
        // Mood stops at 0, but the effect shows the full amount: 15 less 20 gives 0 and is told as
        // -20.
        mood = std::max(0, mood - amount);
    } else {
        change(hospital, person, 0, -amount);
    }
    hospital.tell(Effect{person.id, Shown::mood_changes, -amount});
}

}  // namespace hospital
