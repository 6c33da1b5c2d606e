/*
 * Keeps two lines for each room, one of patients and one of staff, as lists of ids in the order of
 * their turns. lineUp and leaveLine change a list together with the person's own room and spot,
 * and takePlaces sends those who stand there to the tile that queuePlace gives for their number.
 * loadOf adds those still on their way, whom getOnWayNum counts afresh when the time has changed.
 * shareLines compares these loads to move patients to emptier rooms.
 */
#include "hospital/lines.h"

#include <algorithm>
#include <utility>

#include "hospital/places.h"
#include "hospital/planner.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

constexpr std::ptrdiff_t staff_at_door = 2;

void takePlaces(Hospital& hospital, Room& room, const std::vector<Id>& line) {
    for (std::size_t place = 0; place < line.size(); ++place) {
        Person* const person = hospital.people.find(line[place]);
        // Whoever sits, drinks or reads keeps its turn all the same.
        if (person && person->doing == Doing::in_line && standsInLine(room, *person))
            addAi2Member(hospital, *person, queuePlace(room, static_cast<int>(place) + 1), room.enter);
    }
}

bool takesPatients(const Room& room) {
    return room.isAvailable() && (!room.memberIds.empty() || room.type == toilet_room);
}

struct Waiting {
    Person* patient = nullptr;
    int behind = 0;  // how many others will be treated before, besides whoever is inside
};

// The first of a line stays, unless nobody works there. Nobody who drinks or reads meanwhile is called away
// from that.
Waiting lastOfLongestLine(Hospital& hospital, int room_type) {
    // If nobody can be moved, this comes back with no patient and behind at 0, which shareLines
    // always passes over.
    Waiting last;
    std::size_t longest = 0;
    for (const Room& room : hospital.rooms) {
        const std::vector<Id>& line = room.patients_in_line;
        if (room.type != room_type || line.size() <= longest) continue;
        // With five in line at a working room, the last has 4 behind. A lone patient there stays,
        // but at a room that takes nobody it counts as 1 and may move to an empty one.
        const std::size_t stay = takesPatients(room) ? 1 : 0;
        for (std::size_t place = line.size(); place > stay; --place) {
            Person* const patient = hospital.people.find(line[place - 1]);
            if (!patient || patient->doing != Doing::in_line || patient->isHeld()) continue;
            last = {patient, static_cast<int>(place - stay)};
            // Set only when somebody movable was found, so a long line of people who can't be
            // moved doesn't hide a shorter one.
            longest = line.size();
            break;
        }
    }
    return last;
}

}  // namespace

Tile queuePlace(const Room& room, int number) {
    const int step = room.door == Side::back || room.door == Side::left ? 2 : -2;
    // Number 1 stands one step of two tiles from the entrance, number 3 three steps, and number 4
    // begins the next row. The entrance tile itself would be number 0 and stays free.
    return room.enter + Tile{step * (number % 4), step * (number / 4)};
}

bool standsInLine(const Room& room, const Person& person) {
    const auto& line = room.staff_in_line;
    // The person must be in the line already: an id that isn't found gets the line's length as its
    // index.
    return person.isPatient() || std::ranges::find(line, person.id) - line.begin() < staff_at_door;
}

bool hasEnoughAtDoor(const Room& room) {
    return std::ssize(room.staff_in_line) >= staff_at_door;
}

void lineUp(Hospital& hospital, Person& person, Room& room, bool first) {
    std::vector<Id>& line = person.isPatient() ? room.patients_in_line : room.staff_in_line;
    line.insert(first ? line.begin() : line.end(), person.id);
    person.room = room.id;
    person.spot = Spot::line;
    person.target = room.id;
    person.doing = Doing::in_line;
    // A new head shifts everybody by one place, so the whole line moves. At the end only the
    // newcomer has to walk.
    if (first) return person.isPatient() ? reOrderPatient(hospital, room) : reOrderMember(hospital, room);
    if (!standsInLine(room, person)) return stop(person);
    addAi2Member(hospital, person, queuePlace(room, static_cast<int>(line.size())), room.enter);
}

void leaveLine(Hospital& hospital, Person& person, Room& room) {
    std::vector<Id>& line = person.isPatient() ? room.patients_in_line : room.staff_in_line;
    std::erase(line, person.id);
    person.room = {};
    person.spot = Spot::none;
    if (room.isAvailable()) takePlaces(hospital, room, line);
}

void reOrderPatient(Hospital& hospital, Room& room) {
    takePlaces(hospital, room, room.patients_in_line);
}

void reOrderMember(Hospital& hospital, Room& room) {
    takePlaces(hospital, room, room.staff_in_line);
}

void resetPatientOrder(Hospital& hospital, Id patient, Id room_id, int place) {
    Room* const room = hospital.rooms.find(room_id);
    if (!room || place < 1 || place > static_cast<int>(room->patients_in_line.size())) return;
    const auto found = std::ranges::find(room->patients_in_line, patient);
    if (found == room->patients_in_line.end()) return;
    // The two swap and nobody in between moves up: in A B C D, sending D to place 2 gives A D C B.
    std::swap(*found, room->patients_in_line[static_cast<std::size_t>(place) - 1]);
    reOrderPatient(hospital, *room);
}

void shareLines(Hospital& hospital) {
    for (const Room& room : hospital.rooms) {
        if (!takesPatients(room)) continue;
        const auto [patient, behind] = lastOfLongestLine(hospital, room.type);
        // With a load of 2, a patient with 4 behind stays and one with 5 comes over. A room never
        // draws from its own line, as its load counts everybody in it.
        if (behind <= 2 * loadOf(hospital, room)) continue;
        removeFromRoom(hospital, *patient);
        sendToNearest(hospital, *patient, {room.id});
    }
}

int loadOf(const Hospital& hospital, const Room& room) {
    return static_cast<int>(room.patients_in_line.size()) + getOnWayNum(hospital, room.id, true);
}

int getOnWayNum(const Hospital& hospital, Id room, bool patients) {
    // The table is a cache for one moment. The first question after the time has changed clears it
    // and counts everybody; until the next change, noteOnWay adds whoever sets out.
    auto& [counted, to_room] = hospital.on_way;
    if (counted != hospital.now) {
        counted = hospital.now;
        to_room.assign(to_room.size(), {});
        for (const Person& person : hospital.people) {
            if (person.doing == Doing::to_room || person.doing == Doing::riding) noteOnWay(hospital, person);
        }
    }
    return room.slot < to_room.size() ? to_room[room.slot][patients] : 0;
}

void noteOnWay(const Hospital& hospital, const Person& person) {
    auto& to_room = hospital.on_way.to_room;
    if (to_room.size() <= person.target.slot) to_room.resize(person.target.slot + 1);
    // The second index is 1 for patients and 0 for others, as getOnWayNum reads it.
    ++to_room[person.target.slot][person.isPatient()];
}

}  // namespace hospital
