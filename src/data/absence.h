// What a hospital does while its player is away.
#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <set>

#include "data/day.h"
#include "framework/value.h"

struct Absence {
    // Nobody is welcomed back after less.
    static constexpr std::int64_t shortest = 600;
    // What comes after two days doesn't count.
    static constexpr std::int64_t longest = 2 * seconds_a_day;

    // The same luck finds the same things. Nobody knows it before they are back: who did would stay away for
    // as long as it takes to find most.
    std::int64_t luck = 0;
    std::int64_t seconds = 0;
    int level = 1;  // of the hospital
    int left = 0;   // how many patients it may still receive that day
};

// How many come meanwhile. After two days they are no more than two days bring.
int patientsDuring(const Absence& absence);
// What it costs in gems to have their earnings twice. They may come from several absences that wait together:
// it has a highest price for each two days of them.
int doublingPrice(int patients, int level);

// How a hospital is left.
struct UnattendedHospital {
    std::map<int, int> rooms;       // by type, the level of the best
    std::set<int> professions;      // of the staff: 1 doctors, 2 nurses
    std::map<int, int> cure_rates;  // by disease, in percent, so far
    std::int64_t lesson = 0;        // what a cure teaches while the player is there

    void addRoom(int type, int level) { rooms[type] = std::max(rooms[type], level); }
};

struct Earnings {
    struct Patients {
        int kind = 0;  // the first that came with this disease shows its face
        int came = 0, cured = 0, died = 0;
    };

    long long money = 0;
    long long experience = 0;
    std::map<int, Patients> diseases;
    // How many of each: gear, and everything else.
    std::map<int, int> gear, things;
    int came = 0, cured = 0;

    // Patients came, and nothing of them stayed.
    bool isEmpty() const { return !money && !experience && gear.empty() && things.empty(); }
    // What an earlier absence has earned.
    void add(const Earnings& earlier);

    // As it travels and is stored.
    Value record() const;
    static Earnings of(const Value& record);
};
Earnings earnedDuring(const Absence& absence, const UnattendedHospital& hospital);
