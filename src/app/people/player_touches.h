#pragma once

#include <functional>

#include "data/map/tile.h"
#include "hospital/slots.h"

// What the player does to people and on the floor, told to whoever owns the hospital. What nobody has filled
// in can't be done: in another player's hospital most of it.
struct PlayerTouches {
    std::function<void(hospital::Id person)> tapped;
    // Whether somebody can be taken from what it is doing. It goes on with that unless it is put elsewhere.
    std::function<bool(hospital::Id person)> lifted;
    // Staff is dragged over the map. The pictures ask where it may be put, and say where it was let go.
    std::function<bool(hospital::Id member, Tile tile)> fits;
    std::function<void(hospital::Id member, Tile tile)> put;
    // The alarm clock over somebody who sleeps where nobody should.
    std::function<void(hospital::Id patient)> woken;
    // Whether a patient waits for a word of the player on the phone; and the player taps the sign of it.
    std::function<bool(hospital::Id patient)> calls;
    std::function<void(hospital::Id patient)> answered;
    // What somebody learns, over its head; or somebody who has learned it.
    std::function<void(hospital::Id member)> study;
    // Litter that somebody shall sweep up.
    std::function<void(hospital::Id litter)> swept;
    // A fire that was put out, a cloud that was taken in.
    std::function<void(hospital::Id hazard)> cleared;
};
