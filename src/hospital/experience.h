// What the hospital learns from its cures: each room on the patient's way has a share in it, by its level and
// by the stars of whoever mostly works there. Of each kind only the best room counts.
#pragma once

#include <map>
#include <set>
#include <variant>

#include "hospital/hospital.h"

namespace hospital {

// Which part of those who come to a hospital of this level has which disease.
std::map<int, double> diseasesThatCome(int hospital_level);
// Of those who are cured, the part that comes by a room of each type.
using WaysToCure = std::map<int, double>;
// By how many of them had each disease.
WaysToCure waysToCure(const std::map<int, double>& diseases);

// Who mostly works in each room, whoever stands in for an hour.
class Regulars {
 public:
    // Somebody has done a step there; or the player has put them there, and means it.
    void worked(Id member, Id room);
    void moved(Id member, Id room);
    // Where nobody works, or nobody who is still here, somebody will who is somewhere else now.
    void standIn(const Hospital& hospital);
    // Nobody, where that isn't known.
    Id in(const Hospital& hospital, const Room& room) const;

 private:
    struct Regular {
        Id who;
        int lead = 0;  // so many more of the last steps were its own than others'
    };
    std::map<Id, Regular> by_room_;
};

// One thing that might be different.
struct Upgraded {
    Id room;
};
struct AtLevel {
    Id room;
    int level;
};
struct Closed {
    Id room;
};
struct WithStars {
    Id member;
    int star;  // 0: they have never learned anything
};
// Whoever worked there goes where this member comes from.
struct WorksIn {
    Id member, room;
};
// Somebody new with so many stars, in place of whoever works there.
struct SomebodyNew {
    Id room;
    int star;
};
using Change = std::variant<std::monostate, Upgraded, AtLevel, Closed, WithStars, WorksIn, SomebodyNew>;

// The experience that an average cure brings: now, or if that were so. Everything that tells the player what
// a room, a star or a place is worth compares two of these. A room that is being upgraded counts as if that
// were done: nobody is promised twice what only the best room brings.
double learnedFromCure(const Hospital& hospital, const WaysToCure& ways, const Regulars& regulars,
                       const Change& change = {}, const std::set<Id>& being_upgraded = {});

}  // namespace hospital
