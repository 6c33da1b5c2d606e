#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "app/contests/brings_patients.h"
#include "data/patients.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// A batch of patients with one illness, which the player has taken on: as many as possible are to go home
// cured before the time is up.
struct Emergency {
    std::int64_t id = 0;
    int h_id = 0;            // its row in EmergencyRow
    int d_id = 0;            // the kind of its patients
    int num = 0, f_num = 0;  // cured, and gone, cured or not
    std::int64_t create_time = 0;
    // What the day on which it began makes of its reward, in percent. Nothing before it has begun.
    std::optional<int> rate;

    const EmergencyRow& row() const;
    int secondsLeft() const;
    // Everybody went home cured.
    bool isPerfect() const;
};

// One of the three that are on offer for today.
struct EmergencyBatch {
    int kind = 0;   // of its patients
    int taken = 0;  // how often
};

// What one brings.
struct EmergencyReward {
    int item = 0;
    long long amount = 0, experience = 0;
};
EmergencyReward rewardOf(const Emergency& emergency);

// The emergency that the player has taken on, from its first patient to its reward. The server keeps it; here
// its patients come and are counted.
class Emergencies : public SessionModule<Emergencies>, BringsPatients {
 public:
    Emergencies();
    using BringsPatients::setbacks;

    // Nothing when there is none. There can't be a second one before the reward is claimed.
    const std::optional<Emergency>& present() const { return present_; }
    bool isOver() const { return over_; }

    // The conditions at the hospital's level: for the first, second or third batch. Null while it is too low.
    static const EmergencyRow* conditions(int place = 1);
    // Those of the batch with these patients: the harder ones pay more.
    const EmergencyRow* conditionsFor(int kind) const;
    // The batches of today. `dealt` says when they are there, or other ones that the player has paid for.
    void askForBatches();
    const std::array<EmergencyBatch, emergency_batches>& batches() const { return batches_; }
    engine::Signal<> dealt;
    // The patients of one that could begin at once, and for nothing; or 0.
    int calling();

    // Takes one on. A ticket may pay for it.
    void create(int kind, bool with_ticket);
    void claim();

    // It has begun, a patient has gone, or it is no more.
    engine::Signal<> changed;
    // The reward waits.
    engine::Signal<> ended;
    // The player has it.
    engine::Signal<const EmergencyReward&> rewarded;

 private:
    void onUrgentHelpList(const Value& message);
    void onUrgentHelpCreate(const Value& message);
    void onUrgentCount(const Value& message);
    void onUrgentHelpReward(const Value& message);
    void onUrgentHelp(const Value& message);

    void deal(const std::vector<int>& kinds);
    bool isOn() const override { return present_.has_value(); }
    void left(const Visit& visit) override;
    void second() override;
    void end();

    std::optional<Emergency> present_;
    bool over_ = false;
    std::array<EmergencyBatch, emergency_batches> batches_;
    std::int64_t asked_on_ = -1;  // for the batches: a day
    std::vector<engine::Registration> listening_;
};
