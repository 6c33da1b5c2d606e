// What cured patients leave for the player, until it is opened.
#pragma once

#include <map>
#include <string>

#include "server/player.h"

namespace server {

struct CuredPatient {
    int kind = 0;  // a row of PatientRow
    std::string id;
    std::map<int, int> traits;  // and how strong each is
};
// How many with traits may come in a day.
int mostWithTraits(const Player& player);

// Chance decides. Nothing once too many lie there.
void leaveGift(const Player& player, const CuredPatient& patient);

}  // namespace server
