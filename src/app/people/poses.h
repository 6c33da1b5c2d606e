// What one sees of somebody, worked out from what the hospital knows of them. No pictures here: the rules
// alone.
#pragma once

#include <optional>
#include <string_view>

#include "app/people/person_drawings.h"
#include "app/sound/sound_id.h"
#include "engine/geometry.h"
#include "hospital/hospital.h"

// How a body looks at this moment.
struct Pose {
    Move move = Move::idle;
    hospital::Facing facing = hospital::Facing::down_x;
    // Whose furniture a patient sits or lies on while it is treated.
    int room_type = 0;
    // Some are out of sight: in a toilet, under a blanket, in a machine.
    bool hidden = false;
    // From the middle of the tile, and how far it is turned in degrees: somebody in a bed lies.
    engine::Point shift;
    float turned = 0;
    // Among the furniture: that many tiles further to the front.
    int forward = 0;
    // Moves its head a little: under a needle nobody sits still, and nobody talks without it.
    bool sways = false;
    // Well again; or staff whose skill shows its mark.
    bool healed = false;
    // Runs faster than its legs could.
    bool hurries = false;
    // It has traits that make it hard to treat, and now and then it turns green.
    bool affected = false;
    // How much is done of what happens only once: it stays as it is at 1. Everything else goes on and on.
    std::optional<float> done = {};
    // Of somebody in the air: its picture.
    std::string_view shadow = {};
    // From 0 to 1: nothing is left.
    float faded = 0;
    // What one hears when it begins.
    std::optional<SoundId> sound = {};

    friend bool operator==(const Pose&, const Pose&) = default;
};

// `is_there`: it stands where it wants to be, even if it has a few steps left. In a line it looks `ahead`.
Pose poseOf(const hospital::Hospital& hospital, const hospital::Person& person, bool is_there = false,
            std::optional<hospital::Facing> ahead = {});
// The type of the balance car on which somebody rides, or 0.
int carUnder(const hospital::Hospital& hospital, const hospital::Person& person);
// The ground of the seat on which somebody sits, or null.
const TileRect* seatOf(const hospital::Hospital& hospital, const hospital::Person& person);
