#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "app/people/standing_ground.h"
#include "engine/geometry.h"
#include "hospital/hospital.h"

// Says where people stand outside the rooms, so that one sees every face: in a line, one behind the other;
// all others beside it, with some room around them. Whoever has found a spot keeps it for as long as it does:
// nobody shuffles about because others come and go.
class ElbowRoom {
 public:
    struct Spot {
        engine::Point place;
        // Whoever stands in a line looks along it.
        std::optional<hospital::Facing> ahead;
    };

    // Once a frame, before anybody asks. The map is so wide.
    void follow(const hospital::Hospital& hospital, float width);
    // Where somebody stands on the map, or is about to; null for all others.
    const Spot* find(hospital::Id person) const;

 private:
    struct Taken : Spot {
        hospital::Id who;
        Tile tile;             // where it belongs
        bool is_near = false;  // and goes straight there
    };

    // Before each room there is ground for one line, which stays where it is until somebody builds.
    struct Line {
        hospital::Id room;
        engine::Point door;
        std::vector<engine::Point> places = {};  // the first one at the door
        std::vector<hospital::Id> people = {};
        std::size_t standing = 0;  // so many of them have a place
    };

    Taken& spotOf(const hospital::Person& person);
    void layLines(const hospital::Hospital& hospital);
    void findLines(const hospital::Hospital& hospital);
    void lineUp(const hospital::Hospital& hospital, Line& line);
    void settle(const hospital::Hospital& hospital, const hospital::Person& person);
    engine::Point search(hospital::Id who, engine::Point wanted) const;

    float width_ = 0;
    std::optional<StandingGround> ground_;
    std::vector<Taken> spots_;          // by the person's place
    std::vector<Line> lines_;           // by the place of the room
    std::vector<engine::Point> lined_;  // the ground that lines need
    bool has_grown_ = false;            // a line, in this frame: who stands there makes way
    int times_taken_ = -1;
};

// Where somebody sits: two on neighbouring seats lean apart, so that one sees both faces.
engine::Point seatedAt(const hospital::Hospital& hospital, const TileRect& seat, float width);

// How far from the middle of its tile somebody walks: two who share one are still seen. A line is straight.
engine::Point strayOf(const hospital::Person& person);
