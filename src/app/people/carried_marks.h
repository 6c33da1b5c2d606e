// What somebody carries about for as long as it lasts: a candy, a fever, the light of a skill.
#pragma once

#include "engine/node.h"
#include "hospital/hospital.h"

struct Carried {
    bool candy = false, heart = false, star = false;
    // Rings under the feet.
    bool glows = false, is_charged = false;
    // Of a hundred, which kills. Nobody else has a temperature.
    int fever = -1;
    // Until a skill is there again, or for as long as its mark shows.
    int seconds = 0;
    // What a patient is up to: until then the player can still send it somewhere.
    const char* plan = nullptr;
    int until_then = 0;
    bool operator==(const Carried&) const = default;
};
Carried carriedBy(const hospital::Hospital& hospital, const hospital::Person& person);

// Their pictures. The node stands between the feet.
class CarriedMarks : public engine::Node {
 public:
    void show(const Carried& carried);

 private:
    void write(int number, engine::Color color);

    Carried shown_;
};
