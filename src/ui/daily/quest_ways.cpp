/*
 * Sends the player from a daily quest to the place where it can be advanced. leadToQuest chooses
 * by kind: a window, a way shared with the main quests, the stage map, or one of the helpers
 * before it. The helpers look through the current rooms, people or calls for something that fits,
 * move the view there and add a spoken hint, or fall back to a toast. They keep nothing between
 * calls, so a second call searches afresh and may end somewhere else.
 */
#include "ui/daily/quest_ways.h"

#include <algorithm>
#include <map>
#include <string>
#include <tuple>

#include "app/advisor/phone_calls.h"
#include "app/chat/chat_line.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/people/person_camera.h"
#include "app/placing/hand.h"
#include "app/progress/better_rooms.h"
#include "app/records/own_union.h"
#include "app/rooms/room_mgr.h"
#include "app/rooms/upgrades.h"
#include "app/staff/lessons.h"
#include "app/views/patient_views.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/workplaces.h"
#include "net/interfaces.h"
#include "ui/contests/stage_map.h"
#include "ui/rooms/room_ways.h"
#include "ui/windows/dialog_manager.h"

namespace {

// Ways that the main quests know as well.
enum MainQuestWay { to_others = 9, to_wheel = 10, to_emergencies = 11 };

constexpr int at_the_desk = 675214, where_they_are_cured = 675215, how_to_upgrade = 675216,
              nothing_to_upgrade = 675217, here_is_one = 675218, nobody_is_tricky = 675219,
              who_should_study = 676501, how_to_transfer = 602413, whom_to_transfer = 699061;
// Both ends belong to the range: a room of type 200 or 299 treats patients, one of type 300 does
// not.
constexpr int first_treatment = 200, last_treatment = 299;

// Gives the first room that passes the test, in the order of the manager's collection, or null
// when none does. The pointer is borrowed; the collection goes on owning the room.
template <class Wanted>
const Room* firstRoom(Wanted wanted) {
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        if (wanted(*room)) return room.get();
    }
    return nullptr;
}

void showDesk() {
    // Without a reception the view stays where it is, and the hint is said all the same.
    if (const Room* const desk = firstRoom([](const Room& room) { return isReception(room.getRoomType()); }))
        lookAt(*desk);
    sayAbove(getlang(at_the_desk));
}

// The busiest one: there, one more doctor helps most.
void showTreatment() {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return;
    const hospital::Room* busiest = nullptr;
    for (const hospital::Room& room : hospital->rooms) {
        const bool treats = room.type >= first_treatment && room.type <= last_treatment;
        // The comparison is strict, so the first of equally long lines wins: with lines of 2, 5
        // and 5 patients the second room is shown. A room with an empty line still counts as long
        // as nothing else has been found.
        if (treats && (!busiest || room.patients_in_line.size() > busiest->patients_in_line.size()))
            busiest = &room;
    }
    if (busiest) {
        // The hospital on show has ids of its own, which become the text ids of the room manager
        // before the lookup. If no room is found there, just the hint remains.
        const std::string id = OnShow::getInstance().rooms.textOf(busiest->id);
        if (const Room* const room = RoomMgr::getInstance().find(id)) lookAt(*room);
    }
    sayAbove(getlang(where_they_are_cured));
}

// The one from which most is learned for what is in the purse. But without its only reception the whole
// hospital waits.
const Room* roomToUpgrade() {
    const auto& all = RoomMgr::getInstance().getAllRooms();
    std::map<std::string, double> lessons;
    for (const Upgrade& one : upgrades()) {
        // A room gets an entry here if the coins suffice for its upgrade. The others read as 0
        // further down, so they rank behind every affordable upgrade that brings experience, but
        // can still be chosen when there is none.
        if (one.cost <= HospitalInfo::getInstance().getCoins()) lessons[one.room_id] = one.more.experience;
    }
    const auto missed = [&](const Room& room) {
        const int type = room.getRoomType(), kind = servesAs(type);
        const auto* const row = RoomTypeRow::get(type);
        // Rooms are counted by what they serve as, not by type, so two types with the same service
        // stand in for each other, and neither is the only one.
        const bool is_only = row && row->employs && std::ranges::count_if(all, [kind](const auto& other) {
                                                        return servesAs(other.second->getRoomType()) == kind;
                                                    }) == 1;
        return std::tuple{is_only && isReception(type), -lessons[room.getRoomId()], is_only};
    };
    const Room* found = nullptr;
    for (const auto& [id, room] : all) {
        if (canBeUpgraded(*room) && (!found || missed(*room) < missed(*found))) found = room.get();
    }
    return found;
}

void showUpgrade() {
    // If this has already led the player somewhere, no room is searched for and no panel opens.
    if (leadToBusyBuilder()) return;
    const Room* const room = roomToUpgrade();
    if (!room) return toast(nothing_to_upgrade);
    // Its buttons would cover those of what the player is placing.
    if (!Hand::getInstance().isFree()) return;
    lookAt(*room);
    RoomMgr::getInstance().showPanel(room->getRoomId());
    sayAbove(getlang(how_to_upgrade));
}

void showStudies() {
    const Room* const room = firstRoom([](const Room& one) { return one.getRoomType() == study_room; });
    // Without such a room, the way leads to getting one, and the rest is left out.
    if (!room) return leadToRoom(study_room);
    lookAt(*room);
    if (!showGraduate(room->getRoomId())) toast(who_should_study);
}

void showTrickyPatient() {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return;
    for (const hospital::Person& person : hospital->people) {
        // The order matters: patient() is asked just for people who are patients.
        if (!person.isPatient() || hospital->patient(person.id).affixes.empty()) continue;
        showOnMap(*hospital, person.id);
        return sayAbove(getlang(here_is_one));
    }
    // Nobody in the hospital fits, so a call of the right kind is the next choice, and the toast
    // comes when there is no such call either.
    const auto& calls = PhoneCalls::getInstance().events();
    const auto asks_to_come = std::ranges::find(calls, PhoneCall::special_patient, &PhoneCall::kind);
    if (asks_to_come != calls.end()) return PhoneCalls::getInstance().answering(asks_to_come->id);
    toast(nobody_is_tricky);
}

// The card has the button. Somebody who waits won't be called away while the player reads it.
void showWhomToTransfer() {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    auto* const patients = Services::get<PatientActions>();
    // This stands before the null checks, so a player without a union gets the hint even while
    // there is no hospital on show.
    if (!ownUnion()) return toast(how_to_transfer);
    if (!hospital || !patients) return;
    for (const hospital::Person& person : hospital->people) {
        const std::string id = OnShow::getInstance().textOf(person.id);
        const auto patient = person.isPatient() ? patients->patient(id) : std::nullopt;
        if (!patient || !patient->transferable || !patient->queues) continue;
        showAboveWindow(*hospital, person.id);
        return openWindow(DialogId::patient, id);
    }
    toast(whom_to_transfer);
}

}  // namespace

// Kinds that are advanced in the same place share a case. There is no default, which lets the
// compiler warn when a new kind has no way yet; a value outside the enumeration does nothing.
void leadToQuest(DailyKind kind) {
    using enum DailyKind;
    switch (kind) {
        case films:
            return openWindow(DialogId::film_shop);
        case wheel:
            return DialogManager::getInstance().leadTo(to_wheel);
        case emergencies:
        case perfect_emergencies:
            return DialogManager::getInstance().leadTo(to_emergencies);
        case visits:
            return DialogManager::getInstance().leadTo(to_others);
        case challenges:
            return StageMap::getInstance().open();
        case joining:
            return openWindow(DialogId::unions);
        case union_talk:
            return openWindow(DialogId::chat, ChatChannel::members);
        case transfers:
            return showWhomToTransfer();
        case better_rooms:
            return showUpgrade();
        case received:
            return showDesk();
        case cured:
        case earned:
            return showTreatment();
        case studies:
        case finished_studies:
            return showStudies();
        case tricky:
            return showTrickyPatient();
    }
}
