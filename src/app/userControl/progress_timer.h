#pragma once

#include <functional>
#include <map>
#include <string>

#include "app/records.h"
#include "data/prices.h"
#include "engine/node.h"

class CountDownNode;
class Progress;

// The bubble over something that the player waits for: who or what it is, a bar, the seconds left, and a
// button that ends the wait for gems with its second tap. It stands on a marker, which goes with it at the
// end; when the marker is taken away before, the wait is forgotten.
class ProgressTimer : public engine::Node {
 public:
    // A room that is shut for a while after a failed treatment.
    static ProgressTimer& showRoom(engine::Node& marker, const std::string& room_id, int seconds);
    // A machine that brings a patient back from the dead. Its button is seen after a tap on the room.
    static ProgressTimer& showRescue(engine::Node& marker, const std::string& room_id, int patient_model,
                                     int seconds);
    // A patient in treatment, in place of the character's own bar and countdown.
    static ProgressTimer& showPatient(engine::Node& marker, int patient_model, int seconds, Progress& own_bar,
                                      CountDownNode& own_countdown);

    // The wait is over: it ran out, or was paid for.
    void setCallBack(std::function<void()> ended) { ended_ = std::move(ended); }

    // The player taps a room: the bubble of its rescue shows the button.
    static void showInfo(const std::string& room_id);
    // The player taps the map: those buttons hide again, and the bubble over a patient closes.
    static void hideInfo();

 private:
    struct Kind;
    ProgressTimer(const Kind& kind, std::string room_id, int patient_model, int seconds);

    std::function<void()> ended_;
};

// The rescues that run, by room: a new game session goes on with them.
struct zhengjiuzheTimeLst {
    static constexpr Reset reset = Reset::game;
    struct Rescue {
        int cd = 0;
        int model = 0;
        engine::Handle<ProgressTimer> item;
    };
    std::map<std::string, Rescue> rooms;
};
