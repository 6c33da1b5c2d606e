#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <optional>
#include <vector>

#include "app/people/waiting_line.h"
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
    struct Line {
        std::vector<hospital::Id> people;
        std::vector<engine::Point> places;
        std::size_t kept = 0;  // so many places stay free for it
        std::size_t length() const { return std::max(people.size(), kept); }
    };

    Taken& spotOf(const hospital::Person& person);
    void findLines(const hospital::Hospital& hospital, float width);
    // `lined` are the places of all lines.
    void lineUp(const hospital::Hospital& hospital, engine::Point door, Line& line, StandingGround& lined);
    void settle(const hospital::Hospital& hospital, const hospital::Person& person,
                const StandingGround& lined);

    std::vector<Taken> spots_;  // by the person's place
    // Of patients and of staff, by the place of the room for which they wait.
    std::vector<std::array<Line, 2>> lines_;
    bool has_grown_ = false;  // one of them, in this frame: who stands there makes way
    int times_taken_ = 0;
};

// How far from the middle of its tile somebody walks: two who share one are still seen. A line is straight.
engine::Point strayOf(const hospital::Person& person);
