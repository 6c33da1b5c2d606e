// Who sends patients, and how often: the street, an emergency, a contest.
#pragma once

#include <map>

#include "hospital/hospital.h"

namespace hospital {

// An emergency and a quest of the union send patients of one kind, each so many of them. Whoever would have
// come while the player was away is there at once.
struct Batch {
    int kind = 0;
    int m = 0;  // their disease, if not that of their kind
    int most = 0, sent = 0;
    int frequency = 0;  // seconds between two
    int running = 0;    // seconds since the first could come
    std::map<int, int> affixes = {};
};
// A source of patients begins or stops to send them.
void openArrivals(Hospital& hospital, Hospital::Arrivals source, const Batch& batch = {});
void closeArrivals(Hospital& hospital, Hospital::Arrivals source);
// The sources whose turn it is send somebody.
void letIn(Hospital& hospital);
// The first of a new day's patients.
void letInFirstOfDay(Hospital& hospital);
// Those who came in the last minutes before the player did: they are where they would be by now, at a desk, a
// diagnosis or their treatment, or before its door.
void letInEarlier(Hospital& hospital);

// Nobody else comes from the street until somebody leaves. Those of an emergency take no place from others,
// as long as the house holds them all.
bool isFull(const Hospital& hospital);

// There are rooms for this kind of patient, from the first diagnosis on, and research has come as far.
bool isTreatedHere(const Hospital& hospital, int kind);
// They all need the same rooms: more of them would fill the house, and nobody else could come.
bool hasEnoughLike(const Hospital& hospital, int kind);

}  // namespace hospital
