#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "app/visits/visit_mgr.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "ui/hud/rolling_number.h"

enum class HospitalKey;
namespace engine {
class Label;
class Meter;
class Panel;
}  // namespace engine

// The numbers around the map: what the player owns, and how the hospital on show is doing.
class HudCounters {
 public:
    explicit HudCounters(engine::Panel& hud);

 private:
    // The hospital that is visited; without one, the own hospital.
    void setHospitalTopLb(const std::optional<VisitMgr::Numbers>& visited);
    void updateMoneyGold(HospitalKey changed);
    void showPurse();
    void showCrystals();
    // What the player was given flies from there to its counter.
    void takeIn(int item, long long amount, engine::Point from);
    void showOwnHospital();
    void showOwnLevel();
    void lookAgain();
    // Whose hospital it is; nobody while that isn't known.
    void showFace(std::optional<int> head);
    void showLevel(int level);
    void showExperience(int level, std::int64_t experience);
    void showRing(float percent);
    void showPrestige(int prestige, std::optional<int> likes);
    // Who sees that it is less after somebody has left wonders why.
    void showFall(int points);

    RollingNumber money_, gems_, crystals_, prestige_;
    engine::Handle<engine::Panel> hud_, hospital_;
    std::vector<engine::Registration> listening_;
    engine::Registration lands_;
    float fills_to_ = 0;  // the ring, while it does
};
