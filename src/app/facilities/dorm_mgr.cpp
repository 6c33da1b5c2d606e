/*
 * Keeps the rooms of the dormitories and who lies in which bed, and holds this in step with the
 * people in the hospital and with the server. The player's orders go to the hospital; its news of
 * somebody lying down or getting up is what changes the records and, in the player's own hospital,
 * is reported. In the other direction the server's list replaces the records, and settle() then
 * moves the people to match. Rooms change only by the server's answers.
 */
#include "app/facilities/dorm_mgr.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/life/on_show.h"
#include "app/map/objects_loader.h"
#include "app/records/visited_player.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "hospital/beds.h"
#include "hospital/needs.h"
#include "net/server_messages.h"

namespace {

constexpr int first_name = 631932;
constexpr int is_full = 631946, is_closed = 631951, lies_in = 631948, has_learned = 631949,
              one_moment = 676940;
constexpr int too_few_gems = 602703;

// Dormitories count from 1, while record() takes one off and looks straight into the array without
// a check. Numbers from outside must pass here first.
bool isDormitory(int number) {
    return number >= 1 && number <= dormitories;
}

void request(const char* name, int dormitory) {
    sendOnce(name, {{"dorm_index", dormitory}});
}

// The server, which may not hear any more how the staff feels, does the same.
void refresh(hospital::Id who, std::int64_t slept) {
    hospital::Hospital* const hospital = OnShow::getInstance().own();
    const hospital::Person* const member = hospital ? hospital->people.find(who) : nullptr;
    const int points = recoveredInBed(slept);
    // Nothing happens without a hospital of the player's own, or when this person isn't in it.
    if (member) change(*hospital, *member, points, points);
}

}  // namespace

std::int64_t DormMgr::DormBedRecord::seconds() const {
    // Never below 0, even if the clock stands before the beginning: since 1000 with the clock at
    // 990 gives 0.
    return std::max<std::int64_t>(0, app().server_time - since);
}

void DormMgr::begin() {
    // This may be called again, and a second set of listeners would handle each answer and each
    // bed twice. What follows is done each time.
    if (listening_.empty()) {
        listening_.push_back(ServerMessages::getInstance().listen(
            *this, {{"get_dorm_info_resp", &DormMgr::onDormInfo},
                    {"unlock_dorm_resp", &DormMgr::onUnlockDorm},
                    {"unlock_dorm_room_resp", &DormMgr::onUnlockDormRoom},
                    {"update_dorm_info_resp", &DormMgr::onUpdateDormInfo}}));
        listening_.push_back(
            OnShow::getInstance().happened.listen([this](const auto& happenings) { hear(happenings); }));
    }
    dorms_ = {};
    // Until the list comes, the emptied records don't mean that the dormitories are closed;
    // dragRole() asks for a moment's patience instead.
    is_known_ = false;
    for (int dormitory = 1; dormitory <= dormitories; ++dormitory) changed(dormitory);
    ask();
}

void DormMgr::ask() {
    // Cleared before the question goes out, so that whatever happens from now on marks the coming
    // answer as out of date.
    has_changed_ = false;
    ServerLink::getInstance().send("get_dorm_info", {{"pid", playerOnShow()}});
}

const DormMgr::DormRecord& DormMgr::getDormData(int dormitory) const {
    static const DormRecord none;
    // A number out of range gives an empty, closed dormitory, so isOpen(0) is simply false. That
    // suits the 0 that isPosInDorm() gives for no building.
    return isDormitory(dormitory) ? dorms_[static_cast<std::size_t>(dormitory) - 1] : none;
}

int DormMgr::nameOf(int dormitory) {
    // The names stand one after another in the texts: 1 gives 631932, 3 gives 631934.
    return first_name + dormitory - 1;
}

int DormMgr::isPosInDorm(engine::Point on_map) {
    for (int dormitory = 1; dormitory <= dormitories; ++dormitory) {
        const EntryBuilding* const building = ObjectsLoader::getInstance().building("sushe_point", dormitory);
        // The point goes from the map to the screen and from there into the building's own
        // coordinates, in which hit() is asked.
        if (building && building->hit(building->toLocal(building->parent()->toScreen(on_map))))
            return dormitory;
    }
    return 0;
}

// Somebody on the way to a bed has it already.
int DormMgr::getSpace(int dormitory) const {
    const auto* const hospital = OnShow::getInstance().hospital();
    // Beds are numbered from 1 through all rooms of a dormitory, not anew in each. With no rooms,
    // or no hospital on show, the loop doesn't run and the answer is 0, just as when all are
    // taken.
    const int beds = std::min(getDormData(dormitory).len, most_dormitory_rooms) * beds_in_room;
    for (int bed = 1; hospital && bed <= beds; ++bed) {
        if (!hospital::isTaken(*hospital, {dormitory, bed})) return bed;
    }
    return 0;
}

// --- The player

void DormMgr::unlock(int dormitory) {
    request("unlock_dorm", dormitory);
}

void DormMgr::addRoom(int dormitory) {
    request("unlock_dorm_room", dormitory);
}

void DormMgr::sendToBed(const std::string& member_id) {
    for (int dormitory = 1; dormitory <= dormitories; ++dormitory) {
        const int bed = getSpace(dormitory);
        // A closed dormitory has no beds and is passed over like a full one. The first with a free
        // bed is the only one tried: if the hospital refuses, the player is told and no other is
        // looked for.
        if (!bed) continue;
        hospital::Hospital* const hospital = OnShow::getInstance().own();
        if (!hospital || !goToBed(*hospital, OnShow::getInstance().idOf(member_id), {dormitory, bed}))
            toast(did_not_work);
        return;
    }
    // Reached when no bed is free: either something is open and full, or nothing is open at all.
    if (std::ranges::any_of(dorms_, [](const DormRecord& one) { return one.len > 0; })) return toast(is_full);
    // The window offers to open the first one.
    openWindow(DialogId::dormitory, 1);
}

void DormMgr::dragRole(const std::string& member_id, int dormitory) {
    // "Closed" is said only once the server has told which are open.
    if (!isOpen(dormitory)) return toast(isKnown() ? is_closed : one_moment);
    const int bed = getSpace(dormitory);
    if (!bed) return toast(is_full);
    if (hospital::Hospital* const hospital = OnShow::getInstance().own())
        layDown(*hospital, OnShow::getInstance().idOf(member_id), {dormitory, bed});
    toast(fillText(lies_in, std::string(getlang(nameOf(dormitory)))));
}

// The record stays until the hospital's news arrives; hear() then takes the sleeper out and
// reports it.
void DormMgr::endReset(const std::string& member_id) {
    if (hospital::Hospital* const hospital = OnShow::getInstance().own())
        getUp(*hospital, OnShow::getInstance().idOf(member_id));
}

// --- The hospital

void DormMgr::hear(const std::vector<hospital::Happening>& happenings) {
    for (const auto& one : happenings) {
        if (const auto* const news = std::get_if<hospital::InBed>(&one)) hear(*news);
    }
}

// Whom the server itself has put to bed it need not hear of.
void DormMgr::hear(const hospital::InBed& news) {
    const auto [dormitory, bed] = news.bed;
    if (!isDormitory(dormitory)) return;
    const std::string& member_id = OnShow::getInstance().textOf(news.who);
    auto& beds = record(dormitory).members;
    const auto present = beds.find(bed);
    const bool lies_there = present != beds.end() && present->second.role_id == member_id;
    // News that agrees with the record is dropped, and so settle() can move people without a
    // report to the server. Past this line, somebody getting up is surely in the record, so
    // present can be used and erased below.
    if (news.begins == lies_there) return;
    if (news.begins) {
        beds[bed] = {member_id, app().server_time};
    } else {
        // Before the erase, since the time slept is read from the record that it removes.
        refresh(news.who, present->second.seconds());
        beds.erase(present);
    }
    // Another player's beds are only followed on screen. In the player's own hospital the mark
    // makes onDormInfo() throw away a list that was asked for earlier.
    if (app().isMyCity) {
        has_changed_ = true;
        ServerLink::getInstance().report(
            "update_dorm_info",
            {{"tp", news.begins ? 1 : -1}, {"dorm_index", dormitory}, {"pos", bed}, {"role_id", member_id}});
    }
    changed(dormitory);
}

// --- The server

void DormMgr::onDormInfo(const Value& answer) {
    // Of who has lain down or got up since it was asked, it knows nothing.
    if (has_changed_) return ask();
    dorms_ = {};
    is_known_ = true;
    for (const auto& [number, dormitory] : unserialize(answer["rt"])) {
        if (!isDormitory(number.whole())) continue;
        DormRecord& dorm = record(number.whole());
        dorm.len = std::clamp(dormitory["len"].whole(), 0, most_dormitory_rooms);
        for (const auto& [bed, sleeper] : dormitory["member_lst"]) {
            const std::string member_id = sleeper["role_id"].text();
            // Somebody the hospital on show doesn't know gets no bed in the records, which leaves
            // it free in them.
            if (!OnShow::getInstance().idOf(member_id)) continue;
            // The server sends how long they have slept, the record keeps when it began: with the
            // clock at 5000 and 600 seconds slept it is 4400, and seconds() gives 600 again.
            dorm.members[bed.whole()] = {member_id, app().server_time - sleeper["reset_time"].integer()};
        }
    }
    if (hospital::Hospital* const own = OnShow::getInstance().own()) {
        // Only now, with the new records complete, as settle() takes them for the truth.
        settle(*own);
    } else {
        // Another player's takes orders only from those who live in it.
        settling_ = OnShow::getInstance().lived.listen([this](hospital::Hospital& hospital) {
            settle(hospital);
            // Once is enough: from here on hear() follows what the hospital does.
            settling_.end();
        });
    }
    for (int dormitory = 1; dormitory <= dormitories; ++dormitory) changed(dormitory);
}

// Whoever sleeps is in bed, and nobody of whom the server knows nothing.
void DormMgr::settle(hospital::Hospital& hospital) {
    for (int dormitory = 1; dormitory <= dormitories; ++dormitory) {
        // First all in the list are laid in their beds. The records have them there already, so
        // the news of it changes nothing.
        for (const auto& [bed, sleeper] : getDormData(dormitory).members)
            layDown(hospital, OnShow::getInstance().idOf(sleeper.role_id), {dormitory, bed});
    }
    for (const hospital::Person& person : hospital.people) {
        if (person.doing != hospital::Doing::in_bed) continue;
        const auto [dormitory, bed] = hospital.staff(person.id).bed;
        const std::string member_id = OnShow::getInstance().textOf(person.id);
        const auto& beds = getDormData(dormitory).members;
        const auto present = beds.find(bed);
        // Then whoever lies in a bed that the list leaves empty or gives to another gets up.
        // hear() finds no such sleeper in the records and sends no report.
        if (present == beds.end() || present->second.role_id != member_id) getUp(hospital, person.id);
    }
}

void DormMgr::onUnlockDorm(const Value& answer) {
    // The code for too few gems is 0 here but -1 for a room, so the two lists can't be shared.
    if (!doneOrTold(answer["ret"], {{0, too_few_gems}})) return;
    const int dormitory = answer["dorm_index"].whole();
    if (!isDormitory(dormitory)) return;
    // Set and not added to, so the same answer coming twice leaves the same number of rooms.
    record(dormitory).len = first_dormitory_rooms;
    changed(dormitory);
}

void DormMgr::onUnlockDormRoom(const Value& answer) {
    if (!doneOrTold(answer["ret"], {{-1, too_few_gems}})) return;
    const int dormitory = answer["dorm_index"].whole();
    if (!isDormitory(dormitory)) return;
    int& rooms = record(dormitory).len;
    // No count is read from the answer, so one room is added to what is known, up to the most
    // there can be.
    rooms = std::min(rooms + 1, most_dormitory_rooms);
    changed(dormitory);
}

void DormMgr::onUpdateDormInfo(const Value& answer) {
    // The -1 is what hear() sent for getting up. Only that shows what was learned, and only when
    // there is something; only a refused lying down asks for the list again.
    const bool done = isDone(answer["ret"]), gets_up = answer["tp"].text() == "-1";
    const std::int64_t gained = answer["add_exp"].integer();
    if (done && gets_up && gained > 0) toast(fillText(has_learned, gained));
    // Who may not lie there is sent home by the list.
    if (!done && !gets_up) ask();
}
