#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <optional>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "hospital/outlook.h"

// What might be different in it.
struct HourChange {
    int arrivals = 0;      // one of the choices of HospitalControls; 0 for the player's
    int another_room = 0;  // of this type, and new
    int research = 0;      // a row of it that has been reached
    bool alone = false;    // nobody wakes patients and puts out fires
    friend auto operator<=>(const HourChange& one, const HourChange& other) = default;
};

// What a change brings in an hour. Less of a difference than luck makes is none.
struct HourMore {
    double percent = 0;  // of what is learned
    double coins = 0, fewer_deaths = 0;
};

// How an hour of the own hospital goes, as it is or with one thing changed: copies of it live that hour in
// advance, a little in each frame. So whatever the player could change is weighed by what it really brings.
// What was found out last stays known on this device until there is something new, and what luck alone has
// changed in it is nothing new.
class HoursAhead : public SessionModule<HoursAhead> {
 public:
    void begin();

    // As the player has chosen. Before anything is known, about what hospitals of its level do: without
    // diseases and lines.
    hospital::Hour now() const;
    // With another number of patients; null before that is known.
    const hospital::Hour* with(int arrivals) const;
    // How many die then while the player does nothing; nothing before that is known.
    std::optional<int> deathsAlone(int arrivals) const;
    // Whoever asks hears it as soon as it is found out: at once, of another room where hardly anybody waits.
    std::optional<HourMore> more(HourChange change);

    // Somebody has asked for what isn't known yet.
    bool isBusy() const;
    // The player waits for it: all that isn't known yet comes sooner.
    void hurry() { hurries_ = true; }
    // By the choice of HospitalControls, as long as the hospital is open.
    static int chosen();
    // In a contest everything is different, and soon over.
    static bool isPredictable();
    engine::Signal<> found;

 private:
    struct Known {
        std::optional<hospital::Hour> hour;
        std::uint64_t makeup = 0;  // of the hospital that it was found out for
        HourMore more;             // than without the change
        bool is_asked_for = false;
    };
    void live();
    bool begins();
    bool knowsAll() const;
    bool isIdle(int room_type) const;
    void lookAtRooms(const hospital::Hospital& own);
    void keep(const hospital::Hour& lived);
    void remember();
    void keepOnDevice() const;
    static HourChange asChosen(HourChange change = {});

    std::map<HourChange, Known> known_;
    // Whose hour is being lived, for which hospital, and what its first lives have brought.
    HourChange trying_;
    std::uint64_t makeup_ = 0;
    int lives_ = 0;
    hospital::Hour sum_;
    std::optional<hospital::Outlook> outlook_;
    bool hurries_ = false;
    int rests_ = 0;  // frames
    engine::Registration living_;
};
