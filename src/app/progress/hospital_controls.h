#pragma once

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// How the player runs the hospital: how fast patients come, with how little energy staff go to rest, and
// whether everybody keeps to the room where they work. The server remembers it; it stands in
// app().record<HouseRules>(), where the life of the hospital looks it up. While the player is somewhere else,
// nobody new comes.
class HospitalControls : public SessionModule<HospitalControls> {
 public:
    void begin();

    // By their places among the choices, from 1.
    static constexpr int choices = 7, normal = 4, closed = 7;
    static int restsBelow(int place);
    // The time between two patients, as a share of the usual one.
    static double intervalAt(int place);
    // What the player wants, as long as the hospital is open: a closed one opens again some day.
    static int chosen();
    void save(int arrivals, int rest, bool everybody_stays) const;
    // Patients would come, if the player weren't somewhere else.
    bool waitsForPlayer() const;
    // Whether everybody keeps to one room from now on.
    engine::Signal<bool> ties_switched;

 private:
    void onControlBuffer(const Value& answer);
    void onSaveControlBuffer(const Value& answer);
    void take(const Value& settings);
    void showBoard() const;
    bool isAway() const;

    engine::Registration listening_, changed_, touched_, asked_;
    double touched_at_ = 0;
};
