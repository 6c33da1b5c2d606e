/*
 * Brings patients and staff into the hospital and runs the clocks that say how long a patient has
 * left. addPatient makes a new patient step by step: record, clock, traits, land, way in, and at
 * last the messages. restorePatient puts an existing record back with the time already spent, and
 * comeAgain builds on it but sends the patient in from the street with fresh needs. timeSpent and
 * startClock are counterparts: what the one measures, the other can take to continue a stay.
 */
#include "hospital/arrivals.h"

#include <algorithm>

#include "data/care_rules.h"
#include "data/characters.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/map/ways.h"
#include "data/patients.h"
#include "data/purposes.h"
#include "data/stages.h"
#include "framework/log.h"
#include "hospital/affixes.h"
#include "hospital/places.h"
#include "hospital/special_staff.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

std::vector<Land> openLands(const Hospital& hospital) {
    std::vector<Land> lands;
    for (const Land land : every_land) {
        // A land without a gate is left out, and one with gates is judged by the first tile of
        // them.
        const TilePath gates = gateOf(hospital.walkways, land);
        if (!gates.empty() && !hospital.ground.isLandLocked(gates.front())) lands.push_back(land);
    }
    return lands;
}

// Where new patients are received: of the lands with an open desk the one with the fewest patients. Without a
// desk, any open land.
Land landFor(const Hospital& hospital) {
    std::vector<Land> lands;
    for (const Room& room : hospital.rooms) {
        // A land with several open desks is listed once, in the order of the rooms.
        if (room.type == desk_room && room.isAvailable() && !std::ranges::count(lands, room.land))
            lands.push_back(room.land);
    }
    if (lands.empty()) lands = openLands(hospital);
    // The search for the smallest below needs at least one land.
    if (lands.empty()) return Land::home;
    const auto patients = [&](Land land) {
        int number = 0;
        for (const Person& person : hospital.people)
            number += person.isPatient() && hospital.patient(person.id).z == land;
        return number;
    };
    // Among lands with equally few patients the first in the list is taken.
    return *std::ranges::min_element(lands, {}, patients);
}

Tile anyGate(Hospital& hospital) {
    const std::vector<Land> lands = openLands(hospital);
    // The land is drawn first and then a tile of its gate, so a wide gate doesn't make its land
    // likelier.
    return lands.empty() ? hospital.gate
                         : hospital.chance.oneOf(gateOf(hospital.walkways, hospital.chance.oneOf(lands)));
}

Spawn spawnOf(Hospital& hospital, Event event) {
    const auto from = purposeOf(event).from;
    // An event may fix where its patients come from; otherwise one of the values 0 to 2 is drawn.
    return from ? *from : static_cast<Spawn>(hospital.chance.between(0, 2));
}

// From the buildings of unions and tournaments one runs across the road, straight from corner to corner. The
// last leg ends where the lane begins.
TilePath cornersOf(Spawn spawn) {
    // Each leg changes only x or only y: from (-13, 41) to (-3, 41), then to (-3, 47), where the
    // other route ends too. Any other spawn gets no corners, and its way stays as it is.
    if (spawn == Spawn::f) return {{-13, 41}, {-3, 41}, {-3, 47}};
    if (spawn == Spawn::g) return {{-15, 66}, {-3, 66}, {-3, 47}};
    return {};
}

void comeIn(const Hospital& hospital, Person& person, TilePath way) {
    // The way must not be empty. comeFromStreet puts in the hospital's gate if need be, and
    // addPatient passes on a newcomer's way only if there is one.
    putDown(person, {}, way.front());
    person.doing = Doing::arriving;
    setOut(hospital, person, std::move(way));
}

void comeFromStreet(Hospital& hospital, Person& person, bool is_first) {
    const Spawn spawn = is_first ? Spawn::d : spawnOf(hospital, hospital.patient(person.id).event);
    const auto lane = static_cast<std::size_t>(hospital.chance.between(0, 3));
    // The way leads to the patient's own land, so z has to be set before this is called.
    TilePath way = hospital.walkways.fromSpawn(spawn, hospital.patient(person.id).z)[lane];
    if (way.empty()) way = {hospital.gate};
    const TilePath corners = cornersOf(spawn);
    way.insert(way.begin(), corners.begin(), corners.end());
    comeIn(hospital, person, std::move(way));
}

void announce(Hospital& hospital, const Person& person, bool has_new_disease) {
    const Patient& patient = hospital.patient(person.id);
    hospital.tell(RowChanged{person.id, RowChanged::What::added});
    hospital.tell(Arrived{person.id, person.model, patient.m, patient.event, has_new_disease});
}

// The one that fewest in the house have: nobody meets a twin while there are other faces.
int rarestFace(const Hospital& hospital, int model) {
    const auto* const looks = LookRow::get(model);
    // At least one face is counted, even for an unknown model, so that the remainder below never
    // divides by zero and there is a smallest to find.
    std::vector<int> seen(static_cast<std::size_t>(looks ? std::max(1, looks->faces) : 1));
    for (const Person& person : hospital.people)
        if (person.model == model) ++seen[static_cast<std::size_t>(person.face) % seen.size()];
    // The first of the least seen faces: with counts of 2, 1 and 1 it is face 1.
    return static_cast<int>(std::ranges::min_element(seen) - seen.begin());
}

// In a challenge stage they come in a worse state.
Needs needsOf(const DiseaseRow& disease, Event event) {
    Needs needs{disease.mood, disease.warm, disease.thirsty};
    if (event != Event::stage) return needs;
    // The index counts in tenths, and the added 9 rounds up: a mood of 7 at an index of 12 gives
    // 84, and 93 / 10 is 9. Mood and drink are raised this way, the remaining need is not.
    needs.mood = (needs.mood * disease.mood_index + 9) / 10;
    needs.drink = (needs.drink * disease.thirsty_index + 9) / 10;
    return needs;
}

}  // namespace

Id addPatient(Hospital& hospital, const Newcomer& newcomer) {
    const auto* const kind = PatientRow::get(newcomer.model);
    const int m = newcomer.m.value_or(kind ? kind->disease : 0);
    const auto* const disease = DiseaseRow::get(m);
    // Both rows are checked before anybody is added, so a failure leaves no half-made person
    // behind and returns an empty id.
    if (!kind || !disease) {
        logError("error model_id " + std::to_string(newcomer.model));
        return {};
    }
    // The face is chosen before the person is added, so newcomers don't count themselves among the
    // faces already seen.
    Person& person =
        hospital.people.add({.kind = Kind::patient,
                             .model = newcomer.model,
                             .face = newcomer.face ? *newcomer.face : rarestFace(hospital, newcomer.model)});
    // This replaces the whole record. The clock, the traits and the land must be set after it, or
    // they would be lost.
    Patient& patient = hospital.patient(person.id) = {
        .m = m, .event = newcomer.event, .needs = needsOf(*disease, newcomer.event)};
    startClock(hospital, patient);
    patient.affixes = newcomer.affixes;
    const Purpose& purpose = purposeOf(newcomer.event);
    patient.z = purpose.land == Land::none ? landFor(hospital) : purpose.land;
    // The very first one is pointed out to the player.
    const bool is_first = hospital.conditions.tutorial && hospital.diseases_met.empty();
    newcomer.way.empty() ? comeFromStreet(hospital, person, is_first)
                         : comeIn(hospital, person, newcomer.way);
    // Reads the traits stored above, so it can't move before them; without this trait it adds
    // nothing.
    needMoreCure(hospital, person, Affix::serious);

    // Diseases of events that are announced are neither reported as new nor remembered. The list
    // may grow only here, after is_first has been worked out from its being empty.
    const bool is_new = !purpose.is_announced && !std::ranges::count(hospital.diseases_met, m);
    if (is_new) hospital.diseases_met.push_back(m);
    announce(hospital, person, is_new);
    if (is_first) hospital.tell(Effect{person.id, Shown::is_first});
    return person.id;
}

Step lifeWith(const Hospital& hospital, int disease) {
    const auto* const row = DiseaseRow::get(disease);
    // An unknown disease and one without a time limit both mean that the patient can wait for
    // ever.
    if (!row || !row->death_cd) return never;
    // In a stage the rate counts in tenths and is rounded up: 25 at a rate of 7 is 175, and 184 /
    // 10 gives 18 seconds.
    return seconds(hospital.conditions.stage ? (row->death_cd * row->death_rate + 9) / 10 : row->death_cd);
}

Step timeSpent(const Hospital& hospital, const Patient& patient) {
    const Step life = lifeWith(hospital, patient.m);
    // Measured from the time that is left, not from the arrival, so that a moved dies_at counts:
    // with a life of 100 steps and 30 left, 70 are spent. Without an end there is only the time
    // since arrival.
    return life == never || patient.dies_at == never ? hospital.now - patient.arrived
                                                     : life - (patient.dies_at - hospital.now);
}

void startClock(Hospital& hospital, Patient& patient, Step spent) {
    const Conditions& now = hospital.conditions;
    const Step life = lifeWith(hospital, patient.m);
    // The arrival is dated back by the time spent, and dies_at follows from it: with a life of 100
    // steps and 70 spent, the patient has 30 left. The rule and toilet times start afresh from
    // now, whatever was spent.
    patient.arrived = hospital.now - spent;
    patient.rule_since = hospital.now;
    patient.toilet_at =
        hospital.now + seconds(firstToiletPause(now.level, hardshipsIn(now.stage).toilet_is_urgent));
    patient.dies_at = life == never ? never : patient.arrived + life;
}

Id restorePatient(Hospital& hospital, int model, const Patient& record, Step spent) {
    const auto* const disease = DiseaseRow::get(record.m);
    // Rows may be missing for an old record; then nobody is added and the id is empty.
    if (!PatientRow::get(model) || !disease) return {};
    Person& person =
        hospital.people.add({.kind = Kind::patient, .model = model, .face = rarestFace(hospital, model)});
    Patient& patient = hospital.patient(person.id) = record;
    // Overwrites the times that came with the record, so it has to follow the copy.
    startClock(hospital, patient, spent);
    // Only a first place to stand: comeAgain moves the patient on to the street. No message is
    // sent from here, that is left to the caller.
    putDown(person, {}, hospital.gate);
    return person.id;
}

Id comeAgain(Hospital& hospital, const SentHome& guest) {
    const Id id = restorePatient(hospital, guest.model, guest.as_it_was);
    if (!id) return {};
    Patient& patient = hospital.patient(id);
    // The row exists, or restorePatient would have returned no id. The needs start anew, while the
    // rest of the record, such as its traits, is kept.
    patient.needs = needsOf(*DiseaseRow::get(patient.m), patient.event);
    patient.z = landFor(hospital);
    Person& person = *hospital.people.find(id);
    comeFromStreet(hospital, person, false);
    announce(hospital, person, false);
    return id;
}

void comeBack(Hospital& hospital, Id id, Id room_id) {
    Person* const patient = hospital.people.find(id);
    const Room* const room = hospital.rooms.find(room_id);
    if (!patient) return;
    // The room may be gone by the time the patient returns; then one of the open gates has to do.
    if (!room) return putDown(*patient, {}, anyGate(hospital));
    putDown(*patient, {}, getWalkableTile(hospital, room->enter).value_or(room->enter));
    // Doing and target are set as for somebody who has walked to the room, and the arrival is then
    // handled at once.
    patient->doing = Doing::to_room;
    patient->target = room->id;
    arrivedAtRoom(hospital, *patient);
}

Id addMember(Hospital& hospital, const Staff& staff, Tile tile) {
    Person& person =
        hospital.people.add({.kind = static_cast<Kind>(staff.kind->tp), .model = staff.kind->image_id});
    Staff& record = hospital.staff(person.id) = staff;
    // The pause starts from now and replaces whatever time came with the given record.
    if (staff.kind->special() == StaffSkill::full_charge) record.charged_at = hospital.now + full_cure_pause;
    // Whoever has never stood anywhere comes in by one of the gates.
    const auto floor = tile == Tile{} ? std::nullopt : getWalkableTile(hospital, tile);
    // A gate also serves if no walkable tile is found for the given one.
    putDown(person, {}, floor ? *floor : anyGate(hospital));
    return person.id;
}

}  // namespace hospital
