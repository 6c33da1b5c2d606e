/*
 * Carries infected rooms, hazards and the waiting times of rescues over a time away from the
 * hospital. remember notes what is left of each in seconds, and bringBack takes off the seconds
 * that have passed on the server's clock and restores what still has time left.
 */
#include "app/people/left_behind.h"

#include <utility>

#include "app/app.h"
#include "app/controls/progress_timer.h"
#include "app/life/on_show.h"
#include "hospital/hazards.h"
#include "hospital/rooms.h"

using hospital::Hospital;

namespace {

// Whole seconds, rounded down: the steps count by the hospital's own clock, the absence by the
// server's.
int secondsUntil(const Hospital& hospital, hospital::Step end) {
    return static_cast<int>((end - hospital.now) / hospital::seconds(1));
}

}  // namespace

void LeftBehind::remember(const Hospital& hospital) {
    using Shut = hospital::Room::Shut;
    *this = {};
    since_ = app().server_time;
    for (const hospital::Room& room : hospital.rooms) {
        if (room.shut == Shut::infected)
            infected_.push_back(
                {OnShow::getInstance().rooms.textOf(room.id), secondsUntil(hospital, room.shut_until)});
    }
    for (const hospital::Hazard& hazard : hospital.hazards)
        hazards_.push_back({hazard.kind, hazard.tile, secondsUntil(hospital, hazard.until)});
}

void LeftBehind::bringBack(Hospital& hospital) {
    if (!since_) return;
    const auto away = static_cast<int>(app().server_time - since_);
    // Taking the notes out empties them, so a second call changes nothing.
    const LeftBehind then = std::exchange(*this, {});
    for (const auto& [id, seconds] : then.infected_) {
        if (seconds > away)
            shutRoom(hospital, OnShow::getInstance().rooms.idOf(id), hospital::Room::Shut::infected,
                     seconds - away);
    }
    for (const auto& [kind, tile, seconds] : then.hazards_) {
        if (seconds <= away) continue;
        const hospital::Id hazard = placeHazard(hospital, kind, tile);
        // With 60 seconds left and 45 away, it goes on for 15.
        hospital.hazards.find(hazard)->until = hospital.now + hospital::seconds(seconds - away);
    }
    for (auto& [id, rescue] : app().record<RescueTimes>().rooms) rescue.cd -= away;
    std::erase_if(app().record<RescueTimes>().rooms,
                  [](const auto& rescue) { return rescue.second.cd <= 0; });
}
