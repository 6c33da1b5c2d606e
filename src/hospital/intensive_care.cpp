/*
 * Moves patients into rooms of type care_room and lets time in bed raise their needs and put off
 * their death. findIcuPath picks the rooms with a bed to spare and sends the patient to the
 * nearest. From then on icuRecover gives a round of recovery for each ten seconds of the stay,
 * while patientOverFromIcu gives up to ten rounds at once and frees the bed.
 */
#include "hospital/intensive_care.h"

#include <algorithm>

#include "data/rooms.h"
#include "hospital/arrivals.h"
#include "hospital/lines.h"
#include "hospital/needs.h"
#include "hospital/places.h"
#include "hospital/planner.h"

namespace hospital {

namespace {

constexpr int beds = 3;
constexpr Needs all_well{100, 100, 100};

std::vector<Id> getIntensiveCareRooms(const Hospital& hospital) {
    std::vector<Id> rooms;
    for (const Room& room : hospital.rooms) {
        if (room.type != care_room || !room.isAvailable() || room.memberIds.empty()) continue;
        // Those in line or on their way count too, else more would set out than there are beds.
        // One inside and one on the way make 2, so one more may come; at 3 the room is full.
        const int load = loadOf(hospital, room) + static_cast<int>(room.patientIds.size());
        if (load < beds) rooms.push_back(room.id);
    }
    return rooms;
}

bool isOnItsWay(const Hospital& hospital, const Person& patient) {
    // Whoever goes to a device or uses it has that device as its target, so the room is looked up
    // instead.
    const bool uses_device = patient.doing == Doing::to_device || patient.doing == Doing::at_device;
    const Room* const room = hospital.rooms.find(uses_device ? patient.room : patient.target);
    return room && room->type == care_room;
}

// What ten seconds in a bed give back.
void recoverOnce(Hospital& hospital, const Person& person) {
    const Room* const room = hospital.rooms.find(person.room);
    const auto* const level = room ? RoomLevelRow::of(care_room, room->level) : nullptr;
    if (!level) return;
    Patient& patient = hospital.patient(person.id);
    improve(patient.needs, {level->patient_mood, level->patient_warm, level->patient_water});
    const Step whole_life = lifeWith(hospital, patient.m);
    if (patient.dies_at == never || whole_life == never) return;
    // Life never exceeds a whole one from now: with 50 seconds left, 30 to gain and a whole life
    // of 60, the patient ends up with 60, not 80.
    patient.dies_at = std::min(patient.dies_at + seconds(level->patient_die), hospital.now + whole_life);
}

}  // namespace

bool canSendToIcu(const Hospital& hospital, const Person& patient) {
    return patient.isPatient() && patient.isAtLarge() && patient.spot != Spot::inside &&
           patient.doing != Doing::to_exit && !isOnItsWay(hospital, patient);
}

bool findIcuPath(Hospital& hospital, Id id, bool silently) {
    Person* const patient = hospital.people.find(id);
    if (!patient || !canSendToIcu(hospital, *patient)) return false;
    const auto rooms = getIntensiveCareRooms(hospital);
    if (rooms.empty()) {
        if (!silently) hospital.tell(Notice{Notice::no_bed});
        return false;
    }
    // Done only once a bed is found, so that a patient without one keeps its place in a line.
    if (patient->room) removeFromRoom(hospital, *patient);
    return sendToNearest(hospital, *patient, rooms);
}

void icuStop(Hospital& hospital, Id id) {
    Person* const patient = hospital.people.find(id);
    if (patient && isInIcu(hospital, *patient)) removeFromRoom(hospital, *patient);
}

bool isInIcu(const Hospital& hospital, const Person& patient) {
    const Room* const room = patient.spot == Spot::inside ? hospital.rooms.find(patient.room) : nullptr;
    return room && room->type == care_room && patient.isPatient();
}

void patientOverFromIcu(Hospital& hospital, Person& patient) {
    const Needs& needs = hospital.patient(patient.id).needs;
    constexpr int rounds_at_most = 10;
    int round = 0;
    // The rounds need person.room, so the patient leaves the room only afterwards. The limit of
    // ten ends the loop even if a need can't reach 100.
    do {
        recoverOnce(hospital, patient);
    } while (needs != all_well && ++round < rounds_at_most);
    removeFromRoom(hospital, patient);
}

void icuRecover(Hospital& hospital) {
    for (const Person& person : hospital.people) {
        if (person.doing != Doing::in_care || !isInIcu(hospital, person)) continue;
        const Step stayed = (hospital.now - person.since) / seconds(1);
        if (stayed != 0 && stayed % 10 == 0) recoverOnce(hospital, person);
    }
}

}  // namespace hospital
