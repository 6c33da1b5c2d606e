#include "app/progress/tutorial.h"

#include <algorithm>
#include <variant>

#include "app/app.h"
#include "app/dataModel/hospital_info.h"
#include "app/dataModel/staff_roster.h"
#include "app/life/on_show.h"
#include "app/progress/given_up.h"
#include "app/progress/wages.h"
#include "app/records/house_rules.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "data/patients.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/workplaces.h"

namespace {

// The second level comes with the first diagnoses, before the first cure.
constexpr int outgrown_at = 3;
// What the player has done, whatever else happened before.
constexpr int cured = 1020;
// The place of the first room with a choice of doors is confirmed, and that of the second.
constexpr int doors_offered[] = {1012, 1018};

hospital::Kind staffOf(int room_type) {
    return static_cast<hospital::Kind>(RoomTypeRow::get(room_type)->employs);
}

// New, or lifted from its place.
const Room* roomInHand() {
    const auto& rooms = RoomMgr::getInstance();
    if (const Room* const room = rooms.carried()) return room;
    for (const auto& [id, room] : rooms.getAllRooms()) {
        if (room->isMoving()) return room.get();
    }
    return nullptr;
}

// In the player's hand, or at its place and without a door.
TutorialTask placing(const Room& room) {
    const RoomStatus status = room.getRoomStatus();
    const bool chooses_door =
        status == RoomStatus::choosingDoorNew || status == RoomStatus::choosingDoorAgain;
    return {chooses_door ? "door" : "place", room.getRoomType()};
}

long long freePeople(const hospital::Hospital& hospital, hospital::Kind staff) {
    long long free = 0;
    for (const hospital::Person& person : hospital.people) free += person.kind == staff && !person.room;
    return free;
}

TutorialTask missing(const hospital::Hospital& hospital, int type) {
    bool stands = false;
    for (const hospital::Room& room : hospital.rooms) {
        if (room.type != type) continue;
        if (!room.memberIds.empty()) return {};
        stands = true;
    }
    if (stands) return {freePeople(hospital, staffOf(type)) ? "assign" : "recruit", type};
    // In the warehouse it helps nobody.
    const auto same = [&](const auto& room) { return room.second->getRoomType() == type; };
    const auto& rooms = RoomMgr::getInstance();
    const bool is_built = std::ranges::any_of(rooms.underConstruction(), same) ||
                          std::ranges::any_of(rooms.getAllRooms(), same);
    return {is_built ? "wait" : "build", type};
}

TutorialTask stillMissing(int type) {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    const bool runs = hospital && app().isMyCity && !Tutorial::getInstance().isOver();
    return runs ? missing(*hospital, type) : TutorialTask{};
}

// How many of this job the first rooms need, beyond those who are free.
long long peopleMissing(hospital::Kind staff) {
    if (std::ranges::count(givenUp().professions, static_cast<int>(staff))) return 1;
    const auto needed = std::ranges::count_if(
        first_rooms, [&](int type) { return staffOf(type) == staff && !stillMissing(type).what.empty(); });
    return needed ? std::max(0LL, needed - freePeople(*OnShow::getInstance().hospital(), staff)) : 0;
}

}  // namespace

const GuideRow* TutorialTask::step() const {
    const auto steps = GuideRow::all();
    const auto found = std::ranges::find_if(
        steps, [this](const auto& row) { return row.task == what && (!row.room || row.room == room); });
    return found == steps.end() ? nullptr : &*found;
}

Tutorial::Tutorial() {
    interface_ = Services::registerInterface<interfaces::Tutorial>(*this);
    cures_ = OnShow::getInstance().happened.listen([this](const auto& happenings) {
        for (const auto& one : happenings) {
            const auto* const step = std::get_if<hospital::StepDone>(&one);
            if (step && step->cured && app().isMyCity) reachStepOf(cured);
        }
    });
}

TutorialTask Tutorial::next() const {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital || !app().isMyCity || app().isModify) return {};
    if (const Room* const room = roomInHand()) return placing(*room);
    for (const int type : first_rooms) {
        if (const TutorialTask task = missing(*hospital, type); task != TutorialTask{}) return task;
    }
    if (app().record<HouseRules>().speed_buffer < 0) return {"open"};
    return {asksForName() ? "name" : "cure"};
}

bool Tutorial::asksForName() {
    const std::string name = HospitalInfo::getInstance().getName();
    return (name.empty() || name == " ") && HospitalInfo::getInstance().getLevel() < outgrown_at;
}

void Tutorial::reach(int step) {
    if (isOver() || step <= step_) return;
    step_ = step;
    ServerLink::getInstance().report("set_newbie_progress", {{"num", step}});
}

bool Tutorial::isOver() {
    return step_ >= tutorial_is_over || HospitalInfo::getInstance().getLevel() >= outgrown_at;
}

bool Tutorial::isPast(int trigger) {
    const auto* const row = GuideTriggerRow::get(trigger);
    return row && row->step <= step_;
}

void Tutorial::reachStepOf(int trigger) {
    if (isOver()) return;
    if (const auto* const row = GuideTriggerRow::get(trigger)) reach(row->step);
    if (std::ranges::count(doors_offered, trigger)) RoomMgr::getInstance().showGuideSelectDoor();
}

void Tutorial::goOnFrom(int step) {
    step_ = step;
}

long long Tutorial::coinsNeeded() {
    long long coins = 0;
    for (const auto staff : {hospital::Kind::nurse, hospital::Kind::doctor})
        coins += peopleMissing(staff) * wageSetAside(static_cast<int>(staff));
    for (const int type : first_rooms) {
        if (asksToBuild(type)) coins += roomPrice(type, 0)->money;
    }
    return coins;
}

bool Tutorial::asksToBuild(int room_type) {
    return std::ranges::count(first_rooms, room_type) &&
           (stillMissing(room_type).what == "build" || std::ranges::count(givenUp().rooms, room_type));
}

bool Tutorial::asksFor(int job) {
    return peopleMissing(static_cast<hospital::Kind>(job)) > 0;
}
