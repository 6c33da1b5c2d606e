#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "data/map/astar_ex.h"
#include "data/map/tile.h"
#include "engine/random.h"
#include "hospital/conditions.h"
#include "hospital/happenings.h"
#include "hospital/person.h"
#include "hospital/room.h"
#include "hospital/slots.h"

class Tiles;
class Walkways;

namespace hospital {

// Who or what waits until somebody finds its way: the planner fills these lists, and in each step one entry
// of each is served. The cursor moves on although the entry goes, so that a sweep serves every second one.
struct WorkList {
    std::vector<Id> entries;
    std::size_t cursor = 0;

    void addOnce(Id id);
};

// A source of patients.
struct Source {
    bool open = false;
    Step period = seconds(1), next = never;
    int sent = 0, most = 0;
    int kind = 0, m = 0;  // who comes, where the source says so
    int frequency = 0;    // and how often, in seconds
    std::map<int, int> affixes;
};

// Who had to make way for a contest, and how far its treatment was.
struct SentHome {
    int model = 0;
    Patient as_it_was;
};

// The life of a hospital: plain data, and the rules that move it on. It knows no picture, no server and no
// clock but its own, so the same seed and the same commands end in the same hospital.
//
//     Hospital hospital(ground, walkways, seed);
//     const Id room = placeRoom(hospital, {...});      // what happens to it from outside
//     hospital.step();                                 // a sixtieth of a second
//     for (const Happening& one : hospital.happenings) report(one);
//     hospital.happenings.clear();
//
// The rules are functions in the file of their theme: ways (walking), places (a stay in a room), lines
// (waiting before it), care, planner (who goes where), sources and arrivals, departures, clock. What follows
// when a walk or a countdown ends, what_next tells. Everybody is named by an id; whoever keeps one asks
// `people.find(id)` again.
struct Hospital {
    Hospital(const Tiles& ground, const Walkways& walkways, std::uint64_t seed);

    void step();

    // --- Who and what is here.

    Slots<Person> people;
    Slots<Room> rooms;
    Slots<Device> devices;
    Slots<Litter> litter;
    Slots<Hazard> hazards;

    // What only staff or only patients have, for somebody who is there.
    Staff& staff(Id id) { return record(staff_, id); }
    Patient& patient(Id id) { return record(patients_, id); }
    const Staff& staff(Id id) const { return const_cast<Hospital*>(this)->staff(id); }
    const Patient& patient(Id id) const { return const_cast<Hospital*>(this)->patient(id); }

    // Those who are not on their way out.
    int patientCount() const;

    // --- What its owner hands in and reads.

    Conditions conditions;
    std::vector<Happening> happenings;
    void tell(Happening happening) { happenings.push_back(std::move(happening)); }

    // --- What the rules work with.

    const Tiles& ground;
    const Walkways& walkways;
    engine::Random chance;
    AStarEx room_search;
    Step now = 0;
    // Where those wait who have nowhere to go.
    Tile gate;

    enum Work {
        rooms_for_patients,
        rooms_for_staff,
        people_for_devices,
        toilets,
        litter_for_cleaners,
        patients_for_staff,
        patients_for_rooms,
        staff_for_rooms,
        work_lists
    };
    std::array<WorkList, work_lists> work;

    enum Arrivals { normal, emergency, stage, union_quest, tournament, sources };
    std::array<Source, sources> arrivals;
    std::vector<SentHome> sent_home;  // they come back when it is over
    std::vector<int> diseases_met;
    std::map<int, int> cards_dropped;  // land cards, since the doors opened
    Step next_sleeper = 0;             // in a contest nobody falls asleep before
    int death_protections = 0;         // treatments that special staff may still save

    // How many staff and patients are on their way to each room, by its place: counted once a step, when
    // somebody asks.
    struct OnWay {
        Step counted = -1;
        std::vector<std::array<int, 2>> to_room;
    };
    mutable OnWay on_way;

    // How often the ground had been taken when everybody last gave way.
    int ground_taken;

    // The last ones that were sent for a stroll.
    std::size_t staff_stroll = 0, patient_stroll = 0;

    // A number that two equal hospitals share.
    std::uint64_t checksum() const;
    // One that stays the same until somebody builds, hires, learns or changes the rules: patients come and
    // go.
    std::uint64_t makeup() const;

 private:
    template <class Record>
    static Record& record(std::deque<Record>& records, Id id) {
        if (records.size() <= id.slot) records.resize(id.slot + 1);
        return records[id.slot];
    }
    std::deque<Staff> staff_;
    std::deque<Patient> patients_;
};

}  // namespace hospital
