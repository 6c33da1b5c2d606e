// Patients go from one member of a union to another: offers stand in the union's chat, and whoever is first
// takes the patient in.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "server/union.h"

namespace server {

struct Offer {
    std::int64_t id = 0;
    PlayerId sender = 0;
    int patient_kind = 0;
    std::string traits = {};
    std::int64_t time = 0;
};
// Those of today that nobody has answered yet, the oldest first.
std::vector<Offer> offersIn(World& world, UnionId home);
// Whether the hospital has the room for it, and knows the disease.
bool canCure(const Player& player, int patient_kind);

// How many more patients the member may hand over today.
int transfersLeft(const Player& member);
// False when the member has handed over enough for today.
bool offerPatient(const Player& sender, int patient_kind, const std::string& traits = {}, int face = 0);
void takeIn(const Player& taker, const Offer& offer);

}  // namespace server
