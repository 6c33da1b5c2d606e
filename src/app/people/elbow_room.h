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
        // Whoever stands in a line looks along it, and whoever walks looks where that leads.
        std::optional<hospital::Facing> ahead;
        bool walks = false;
    };

    // Once a frame, before anybody asks. The map is so wide, and somebody in a hurry comes so far.
    void follow(const hospital::Hospital& hospital, float width, float walked);
    // Where one sees somebody on the map who isn't just where the hospital has them.
    const Spot* find(hospital::Id person) const;
    // By how much whoever passes others walks beside its way.
    engine::Point asideOf(hospital::Id person) const;

 private:
    struct Guest : Spot {
        hospital::Id who;
        engine::Point there;  // where the hospital has them
        engine::Point aside;
        bool is_astray = false;
        // Where they are to stand or sit, if they do, and the corners on the way, the next one last.
        std::optional<engine::Point> goal = {};
        std::vector<engine::Point> way = {};
        hospital::Facing heading = hospital::Facing::down_x;
        bool seen = false, sits = false, in_line = false;
        Tile tile = {};  // where the spot belongs
    };

    // Before each room there is ground for one line, which stays where it is until somebody builds.
    struct Line {
        hospital::Id room;
        engine::Point door;
        std::vector<engine::Point> places = {};  // the first one at the door
        std::vector<hospital::Id> people = {};
        std::size_t standing = 0;  // so many of them have a place
    };

    Guest& guestOf(const hospital::Person& person);
    void layLines(const hospital::Hospital& hospital);
    void sitDown(const hospital::Hospital& hospital);
    void findLines(const hospital::Hospital& hospital);
    void lineUp(const hospital::Hospital& hospital, Line& line);
    void settle(const hospital::Person& person);
    void walk(const hospital::Hospital& hospital, const hospital::Person& person, float walked);
    void passBy(float walked);

    float width_ = 0;
    std::optional<StandingGround> ground_;
    std::vector<Guest> guests_;         // by the person's place
    std::vector<Line> lines_;           // by the place of the room
    std::vector<engine::Point> lined_;  // the ground that lines need
    bool has_grown_ = false;            // a line, in this frame: who stands there makes way
    int times_taken_ = -1;

    // Whoever is outside, from left to right.
    struct Passer {
        engine::Point place;
        std::size_t guest;
        bool walks;
    };
    std::vector<Passer> passers_;
    std::size_t turn_ = 0;  // whose it is to look around
};

// How far from the middle of its tile somebody walks: two who share one are still seen. A line is straight.
engine::Point strayOf(const hospital::Person& person);
