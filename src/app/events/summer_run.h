#pragma once

#include <cstdint>

#include "app/contests/brings_patients.h"
#include "data/summer.h"
#include "engine/random.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// How the summer event goes for the player.
struct SummerRecord {
    int star = 0;  // of the run that is on, or 0
    int cured = 0, lost = 0;
};

// How a run has ended.
struct SummerResult {
    int star = 0, cured = 0, lost = 0;

    // The event has ended before the last guests were done.
    bool wasCutShort() const { return cured + lost < summer::patients; }
    int points() const { return star * cured; }
};

// The ten guests of a run, drawn for a hospital of this level.
std::map<std::string, summer::Guest> drawGuests(int hospital_level, int star, engine::Random& chance);

// A run of the summer event. The server keeps it; here its guests come.
class SummerRun : public SessionModule<SummerRun>, BringsPatients {
 public:
    SummerRun();
    void begin();

    const SummerRecord& record() const { return record_; }
    bool isOn() const override { return record_.star > 0; }
    using BringsPatients::setbacks;
    // Today.
    int runsLeft() const { return runs_left_; }

    // How hard the next one is to be, which the device remembers.
    int star() const;
    void choose(int star);
    void start();

    // The server has told something new.
    engine::Signal<> changed;
    engine::Signal<const SummerResult&> ended;

 private:
    void onSummerStart(const Value& message);
    void onSummerUpdate(const Value& message);
    void read(const Value& record);
    void tellEnd(const Value& record) const;
    void letGuestsIn(const Value& guests);
    void second() override;

    SummerRecord record_;
    int runs_left_ = 0;
    int seconds_alone_ = 0;  // since the last guest has left
    engine::Registration listening_, new_day_;
};
