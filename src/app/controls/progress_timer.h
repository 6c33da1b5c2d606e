#pragma once

#include <functional>
#include <map>
#include <string>

#include "app/records.h"
#include "app/views/second_tap.h"
#include "data/prices.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "engine/widgets/panel.h"

// The bubble over something that the player waits for: who or what it is, a bar, the seconds left, and a
// button that ends the wait for gems with its second tap. It stands on a marker, which goes with it at the
// end; when somebody else takes the marker away, the wait is forgotten.
class ProgressTimer : public engine::Node {
    struct Kind;

 public:
    // A room that is shut for a while after a failed treatment.
    static ProgressTimer& showRoom(engine::Node& marker, const std::string& room_id, int seconds);
    // A machine that brings a patient back from the dead. It shows only its countdown until the player taps
    // the room.
    static ProgressTimer& showRescue(engine::Node& marker, const std::string& room_id, int patient_model,
                                     int seconds);
    // A patient in treatment, with their own face. There is one.
    static ProgressTimer& showPatient(engine::Node& marker, int patient_model, int face, int seconds);

    // The wait is over: it ran out, or was paid for.
    void setCallBack(std::function<void()> ended) { ended_ = std::move(ended); }

    // The player taps a room: the bubble of its rescue opens.
    static void showInfo(const std::string& room_id);
    // The player taps the map: those bubbles shrink to their countdowns, and the one over a patient closes.
    static void hideInfo();

    ProgressTimer(const Kind& kind, std::string room_id, const std::string& picture, int seconds);

 private:
    void showProgress(bool whole);
    void showTime(int left);
    void skip();
    void end();

    const Kind& kind_;
    const std::string room_id_;
    const int total_;
    int passed_ = 0, left_;
    SecondTap second_tap_;
    std::function<void()> ended_;
    engine::Panel* bubble_;
    engine::Label* clock_;
    engine::Registration touching_, returning_;
};

// The rescues that run, by room: a new game session goes on with them.
struct RescueTimes {
    static constexpr Reset reset = Reset::game;
    struct Rescue {
        int cd = 0;
        int model = 0;
        engine::Handle<ProgressTimer> item;
    };
    std::map<std::string, Rescue> rooms;
};
