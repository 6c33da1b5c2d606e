#pragma once

#include <optional>
#include <vector>

#include "app/visitors/visitor.h"
#include "engine/registration.h"
#include "framework/session.h"
#include "hospital/happenings.h"

// Death. It comes to a hospital in which many die, strolls about, and takes somebody who strolls near it.
// Whoever is busy, waits in a line or sits down is safe from it.
class DeathVisits : public SessionModule<DeathVisits>, private VisitorController {
 public:
    DeathVisits();

 private:
    enum class Doing { hunts, strikes, leaves };

    void live(hospital::Hospital& hospital) override;
    void leave() override;

    void count(const std::vector<hospital::Happening>& happenings);
    void comeIn(hospital::Hospital& hospital);
    void addDeathRole(hospital::Hospital& hospital);
    void hunt(hospital::Hospital& hospital);
    void lookAround(hospital::Hospital& hospital);
    void take(hospital::Hospital& hospital);
    void fadeAway(const hospital::Hospital& hospital);

    std::optional<Visitor> death_;
    Doing doing_ = Doing::hunts;
    hospital::Id pid_;  // whom it goes for
    hospital::Step next_ = 0, patience_ = 0, looks_ = 0;

    // How many have died without it, in the present stage or outside of all.
    int death_num_ = 0, stage_ = 0;
    bool called_ = false, hides_ = false;
    engine::Registration counting_;
};
