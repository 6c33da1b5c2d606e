// Which of the staff works where: who leaves an idle post to help out, who comes back, and where somebody is
// missing.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// Too tired to go on, or to begin anything.
bool isTired(const Hospital& hospital, const Person& member);
// Whether somebody does its work: not who is too tired, or waits for a raise.
bool isWilling(const Hospital& hospital, const Person& member);
// Outside, without an aim, and able to act.
bool isIdle(const Person& person);
bool isOnWayToWork(const Hospital& hospital, const Person& member);
bool mayWorkIn(const Hospital& hospital, const Person& member, const Room& room);
// The room to which somebody belongs: whoever helps out has another one than where it is.
Id ownRoom(const Hospital& hospital, const Person& member);

// Sends one of them where patients wait, or back to its own room.
void shareWork(Hospital& hospital);

// A room in which nobody works, nor will soon: whoever could has other work, or is away for hours. Or one
// where patients wait for somebody who rests.
struct Vacancy {
    Id room;
    Id on_strike = {};        // who could, but for the raise that it wants first
    bool comes_back = false;  // somebody does, from a rest
    Step rests = 0;           // for so long; 0 on the way there
};
std::vector<Vacancy> vacancies(const Hospital& hospital);
// Whether somebody who could work there has had nothing to do for a while. Then nobody else has to be hired.
bool anyoneHasTimeFor(const Hospital& hospital, const Room& room);

}  // namespace hospital
