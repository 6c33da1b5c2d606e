#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "app/contests/known_emergencies.h"
#include "app/progress/known_hours.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"

// The one place that knows the future: how an hour of the own hospital goes, as it is or with one thing
// changed, and how an emergency would. Copies of the hospital live that in advance, one after the other, a
// little in each frame. So whatever the player could change is weighed by what it really brings.
class Foresight : public SessionModule<Foresight> {
 public:
    Foresight();
    ~Foresight();
    void begin();

    // As the player has chosen. Before anything is known, about what hospitals of its level do: without
    // diseases and lines.
    hospital::Hour hour() const;
    const KnownHours& hours() const { return hours_; }
    // Nothing is known yet: `found` tells.
    std::optional<HourMore> more(HourChange change);

    // What a room is good for: an hour as it is, and the same without one room of this type. Nothing while
    // that is being found out; whoever asks again then takes it along, for the hospital will change.
    struct Compared {
        hospital::Hour with, without;
    };
    std::optional<Compared> compare(int room_type);

    // Of today's with these patients, if it began now.
    std::optional<EmergencyOutlook::Expected> emergency(int kind);

    // Somebody has asked for what isn't known yet.
    bool isBusy() const;
    // The player waits for it: all that isn't known yet comes sooner.
    void hurry() { hurries_ = true; }
    // Where a contest sends the day's patients away, everything is different, and soon over.
    static bool isPredictable();
    engine::Signal<> found;

 private:
    class Trial;
    class HourTrial;
    class RoomTrial;
    class EmergencyTrial;
    void live();
    std::unique_ptr<Trial> next();
    hospital::Step stepsNow() const;

    KnownHours hours_;
    KnownEmergencies emergencies_;
    std::map<int, std::optional<Compared>> compared_;  // by the type of the room
    std::vector<int> asked_;                           // emergencies with these patients
    std::unique_ptr<Trial> usual_, urgent_;
    bool hurries_ = false;
    int rests_ = 0;  // frames
    engine::Registration living_;
};
