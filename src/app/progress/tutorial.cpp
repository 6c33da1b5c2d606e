#include "app/progress/tutorial.h"

#include <algorithm>
#include <variant>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/progress/wages.h"
#include "app/records/house_rules.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "data/next_cure.h"
#include "data/progress.h"
#include "data/workplaces.h"

namespace {

// The second level comes with the first diagnoses, before the first cure.
constexpr int outgrown_at = 3;
// What the player has done, whatever else happened before.
constexpr int cured = 1020;
// The place of the first room with a choice of doors is confirmed, and that of the second.
constexpr int doors_offered[] = {1012, 1018};

// Lifted from its place.
const Room* movedRoom() {
    const auto& rooms = RoomMgr::getInstance();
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

bool isAnyFree(const hospital::Hospital& hospital, hospital::Kind staff) {
    for (const hospital::Person& person : hospital.people) {
        if (person.kind == staff && !person.room) return true;
    }
    return false;
}

TutorialTask missing(const hospital::Hospital& hospital, int type) {
    bool stands = false;
    for (const hospital::Room& room : hospital.rooms) {
        if (room.type != type) continue;
        if (!room.memberIds.empty()) return {};
        stands = true;
    }
    const auto staff = static_cast<hospital::Kind>(RoomTypeRow::get(type)->employs);
    if (stands) return {isAnyFree(hospital, staff) ? "assign" : "recruit", type};
    // In the warehouse it helps nobody.
    const auto same = [&](const auto& room) { return room.second->getRoomType() == type; };
    const auto& rooms = RoomMgr::getInstance();
    const bool is_built = std::ranges::any_of(rooms.underConstruction(), same) ||
                          std::ranges::any_of(rooms.getAllRooms(), same);
    return {is_built ? "wait" : "build", type};
}

// What the player must get before anybody can be cured, or be cured again. In somebody else's hospital
// nothing is missing; nor on the way home or in the layout editor, where not everything is at its place; nor,
// after the first cure, while there are no coins that could be kept for it.
NextCure missingForCure() {
    const auto& hospital = HospitalInfo::getInstance();
    const bool is_first = !Tutorial::getInstance().isOver();
    if (!OnShow::getInstance().own() || (!is_first && (hospital.getLevel() <= 1 || hospital.getCoins() <= 0)))
        return {};
    RoomsAndStaff there;
    const auto& rooms = RoomMgr::getInstance();
    for (const auto* const some : {&rooms.getAllRooms(), &rooms.underConstruction()}) {
        for (const auto& [id, room] : *some) there.rooms.insert(room->getRoomType());
    }
    // The first steps lead past the warehouse: what lies there is to be built, as next() says.
    if (!is_first) {
        for (const auto& [id, room] : rooms.getStoredBuildings()) there.rooms.insert(room.tp);
    }
    for (const auto& [id, member] : StaffRoster::getInstance().getMembers()) ++there.people[member.kind->tp];
    return missingForNextCure(there, hospital.getLevel(), is_first);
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
    if (const Room* const room = RoomMgr::getInstance().carried()) {
        // Whoever has put it down all the same only needs a door.
        const TutorialTask task = placing(*room);
        const bool is_wanted = std::ranges::count(missingForCure().rooms, task.room) > 0;
        return task.what == "place" && !is_wanted ? TutorialTask{"cancel", task.room} : task;
    }
    if (const Room* const room = movedRoom()) return placing(*room);
    for (const int type : first_rooms) {
        if (const TutorialTask task = missing(*hospital, type); task != TutorialTask{}) return task;
    }
    if (app().record<HouseRules>().speed_buffer < 0) return {"open"};
    return {"cure"};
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
    const NextCure missing = missingForCure();
    long long coins = missing.priceOfRooms();
    for (const auto& [job, number] : missing.people) coins += 1LL * number * wageSetAside(job);
    return coins;
}

bool Tutorial::asksToBuild(int room_type) {
    return std::ranges::count(missingForCure().rooms, room_type) > 0;
}

bool Tutorial::asksFor(int job) {
    return missingForCure().people.contains(job);
}
