#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <optional>

#include "hospital/outlook.h"

class Room;

// What might be different in an hour of the own hospital.
struct HourChange {
    int arrivals = 0;      // one of the choices of HospitalControls; 0 for the player's
    int another_room = 0;  // of this type, and new
    int beside = 0;        // so many that stand already
    int research = 0;      // a row of it that has been reached
    bool alone = false;    // nobody wakes patients and puts out fires
    int lounge = 0;        // the level of the staff's worst lounge
    friend auto operator<=>(const HourChange& one, const HourChange& other) = default;
};

// Another room of a type, and the research without which it would treat nobody.
HourChange anotherRoom(int type);

// Where the staff rests the slowest; null while it rests nowhere.
const Room* worstLounge();
// With the next upgrade there; nothing while none is open.
std::optional<HourChange> betterLounge();

// What a change brings in an hour, as far as it stands out from luck.
struct HourMore {
    double percent = 0;  // of what is learned
    double coins = 0, fewer_deaths = 0;
};

// The hours that have been lived in advance, and which is to be next. What was found out last stays known on
// this device until there is something new, and what luck alone has changed in it is nothing new.
class KnownHours {
 public:
    // What this device has kept.
    void remember();

    // With another number of patients; null before that is known.
    const hospital::Hour* with(int arrivals) const;
    // The same, to stand beside others: null while it is that of a hospital which has changed since.
    const hospital::Hour* comparable(int arrivals) const;
    // As the player has chosen.
    const hospital::Hour* usual() const;
    // So many wait for a room of this type on average.
    std::optional<double> lineBefore(int room_type) const;
    // How many die then while the player does nothing.
    std::optional<int> deathsAlone(int arrivals) const;
    // Whoever asks for what isn't known hears it sooner than the rest. Another room is no help where hardly
    // anybody waits: that is known at once.
    std::optional<HourMore> more(HourChange change);

    // First what the player has, then what somebody has asked for, and what isn't known at all.
    std::optional<HourChange> next(const hospital::Hospital& own);
    void keep(const HourChange& change, const hospital::Hour& lived, std::uint64_t makeup);
    bool isAskedFor() const;
    bool isComplete() const;

 private:
    struct Known {
        std::optional<hospital::Hour> hour;
        std::uint64_t makeup = 0;  // of the hospital that it was found out for; 0 once that is another one
        HourMore more;             // than without the change
        bool is_asked_for = false;

        bool isComparable() const { return hour && makeup; }
    };
    void outdateAllBut(std::uint64_t makeup);
    bool isIdle(int room_type) const;
    void lookAtRooms(const hospital::Hospital& own);
    void keepOnDevice() const;

    std::map<HourChange, Known> known_;
};
