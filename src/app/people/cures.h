#pragma once

#include "engine/node.h"
#include "hospital/person.h"

class Role;

// Somebody is well: that is what the whole hospital is for. What was wrong jumps off, and a heart is there.
// The first of several has the stage: it and whoever has helped stand in a light of their own, before
// everybody else, and what it pays is written on the heart before it flies to the purse.
class Cures {
 public:
    explicit Cures(engine::Node& map) : map_(map) {}
    ~Cures();

    void show(Role& patient, Role* healer);
    // The server has booked it. False when there is no heart on which it could be read.
    bool pay(hospital::Id patient, int amount);

 private:
    bool mayHaveStage(const Role& patient) const;

    engine::Handle<> map_, stage_, heart_;
    hospital::Id on_stage_;
    double next_ = 0;
};
