#pragma once

#include <string>

#include "engine/registration.h"

enum class DeviceKind;
struct Price;

// Somebody who plays sensibly: builds what is new, hires for it, researches, upgrades, claims what was
// earned, and saves for the next thing when the money is short. It does what the windows do when they are
// tapped, so the game and its server are the real ones.
class Newcomer {
 public:
    Newcomer();

    // Once a frame; it thinks once a second.
    void play();

    // What became of the evening so far.
    int cured = 0, lost = 0;
    // What it would buy next, and cannot pay yet.
    const std::string& savesFor() const { return saves_for_; }
    // The longest time, in seconds, without anything to do.
    double longestWait() const;

 private:
    void think();
    void watchFires();
    bool chooseDoor();
    bool claim();
    bool followQuest();
    bool dress();
    bool collect();
    bool settleBill();
    bool answerCalls();
    bool help();
    bool takeOnEmergency();
    bool repair();
    bool expand();
    bool hire();
    bool build();
    bool research();
    bool upgrade();
    bool furnish();
    bool buyDevice(DeviceKind kind);

    bool place(int room_type);
    bool canPay(const Price& price, const std::string& what);

    double next_thought_ = 0, busy_until_ = 0, idle_since_ = 0, longest_wait_ = 0, next_emergency_ = 0;
    std::string saves_for_;
    engine::Registration happenings_;
};
