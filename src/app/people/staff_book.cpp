/*
 * Answers what windows ask about a member of staff and carries out what they order, by way of
 * LiveHospital, the simulation, or the helpers for studies and dormitories. Questions go through
 * personOf() and member(), which look at the hospital on show, while orders that change the
 * simulation directly take the hospital from own() and do nothing without one. The constructor
 * also listens to the server and the roster, so that a raise, a new star or a lesson is passed on
 * to the person in the hospital.
 */
#include "app/people/staff_book.h"

#include <algorithm>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/facilities/dorm_mgr.h"
#include "app/life/on_show.h"
#include "app/people/head_sign.h"
#include "app/people/live_hospital.h"
#include "app/people/study_book.h"
#include "app/staff/lessons.h"
#include "app/staff/staff_roster.h"
#include "app/things/belongings.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/perks.h"
#include "data/rooms.h"
#include "hospital/hand.h"
#include "hospital/places.h"
#include "hospital/planner.h"
#include "hospital/staffing.h"
#include "net/interfaces.h"
#include "net/server_messages.h"

namespace {

constexpr int new_salary = 600151, in_dormitory = 631968, in_coffin = 607016, studies = 609147, busy = 676940,
              no_lounge = 676945;

// Does nothing for somebody who is unknown or in no room, or where own() gives no hospital.
void takeOutOfRoom(const std::string& id) {
    hospital::Hospital* const hospital = OnShow::getInstance().own();
    hospital::Person* const member =
        hospital ? hospital->people.find(OnShow::getInstance().idOf(id)) : nullptr;
    if (member && member->room) removeFromRoom(*hospital, *member);
}

}  // namespace

// The callbacks hold a pointer to this book, so their registrations are kept in listening_, among
// its own members.
StaffBook::StaffBook(LiveHospital& people) : people_(people) {
    listening_.push_back(Services::registerInterface<StaffActions>(*this));
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"study_remove_skill_resp", &StaffBook::onStudyRemoveSkill}}));
    listening_.push_back(
        StaffRoster::getInstance().raised.listen([this](const RosterMember& member) { raised(member); }));
    listening_.push_back(
        StaffRoster::getInstance().gained.listen([this](const RosterMember& member) { learned(member.id); }));
    listening_.push_back(
        StaffRoster::getInstance().risen.listen([this](const RosterMember& member, int from) {
            people_.memberUpgradeStar(member.id, from, member.star);
        }));
}

// Null without a hospital, for an unknown id and for anybody who isn't staff, so callers need only
// one test.
const hospital::Person* StaffBook::personOf(const std::string& id) const {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    const hospital::Person* const person =
        hospital ? hospital->people.find(OnShow::getInstance().idOf(id)) : nullptr;
    return person && person->isStaff() ? person : nullptr;
}

std::optional<StaffState> StaffBook::member(const std::string& id) {
    const hospital::Person* const person = personOf(id);
    if (!person) return std::nullopt;
    const hospital::Hospital& hospital = *OnShow::getInstance().hospital();
    const hospital::Room* const room = hospital.rooms.find(person->room);
    using hospital::Doing;
    const HeadSigns signs = signsOf(hospital, *person);
    const hospital::Staff& staff = hospital.staff(person->id);
    // The room that somebody has left to help out elsewhere. Its type is passed on only while the
    // member is in a room, and is 0 otherwise.
    const hospital::Room* const own = hospital.rooms.find(staff.helps_from);
    return StaffState{.rests = room && room->type == rest_room,
                      .room_type = room ? room->type : 0,
                      .own_room_type = room && own ? own->type : 0,
                      .stays = hospital.conditions.links && room && staff.linked == room->id,
                      .studies = hospital.staff(person->id).studies != 0,
                      .in_bed = person->doing == Doing::to_bed || person->doing == Doing::in_bed ||
                                person->doing == Doing::from_bed,
                      .in_coffin = person->held.why == hospital::Hold::coffin,
                      .tired = isTired(hospital, *person),
                      .wants_raise = std::ranges::find(signs, sign::resigns) != signs.end(),
                      .followed = people_.isFollowed(id)};
}

void StaffBook::find(const std::string& id) {
    if (const hospital::Person* const person = personOf(id)) people_.find(person->id);
}

// A study with no time left is handled as a tap on the study, but only in the player's own city;
// otherwise the window opens.
void StaffBook::showMemberInfo(const std::string& id) {
    const MemberSkillRecord* const study = studyOf(id);
    if (app().isMyCity && study && !study->course->left()) return StudyBook::tapped(id);
    openWindow(DialogId::member, id);
}

// The obstacles are asked in order and the first one gives the answer: somebody in bed who also
// studies hears only of the dormitory. After them, a drag that doesn't start is told as busy.
void StaffBook::pickUp(const std::string& id) {
    const auto state = member(id);
    if (!state) return;
    if (state->in_bed) return toast(in_dormitory);
    if (state->studies) return StudyBook::askToStop(id);
    if (state->in_coffin)
        return ToastTips::getInstance().addBanner(getlang(in_coffin), ToastTips::Banner::force);
    find(id);
    if (!people_.startDrag(id)) toast(busy);
}

void StaffBook::sendTo(const std::string& id, const std::string& room_id) {
    people_.sendTo(id, room_id);
}

void StaffBook::keepInHand(const std::string& id) {
    if (auto* const hospital = OnShow::getInstance().own()) holdOn(*hospital, OnShow::getInstance().idOf(id));
}

// Somebody without a state passes both early checks and is left to sendToRest(). Where own() gives
// no hospital the result counts as goes, which shows no toast.
void StaffBook::rest(const std::string& id) {
    const auto state = member(id);
    if (state && state->in_bed) return toast(in_dormitory);
    if (state && state->studies) return toast(studies);
    hospital::Hospital* const hospital = OnShow::getInstance().own();
    const auto goes = hospital ? sendToRest(*hospital, OnShow::getInstance().idOf(id)) : hospital::Rest::goes;
    if (goes == hospital::Rest::has_no_room) toast(no_lounge);
    if (goes == hospital::Rest::not_now) toast(busy);
}

void StaffBook::goToBed(const std::string& id) {
    DormMgr::getInstance().sendToBed(id);
}

void StaffBook::stopResting(const std::string& id) {
    const auto state = member(id);
    if (state && state->rests) takeOutOfRoom(id);
}

// Whoever has a study in the records stays in the room; others who are studying there are taken
// out.
void StaffBook::leaveStudyRoom(const std::string& id) {
    const hospital::Person* const person = personOf(id);
    if (person && person->doing == hospital::Doing::studying && !studyOf(id)) takeOutOfRoom(id);
}

// Passes on an empty id when the following ends, whatever id came in, and looks for the person
// only when it begins.
void StaffBook::follow(const std::string& id, bool follows) {
    people_.follow(follows ? id : "");
    if (follows) find(id);
}

// A refusal ends here and leaves the window open; a success closes it only if the answer's type is
// "1".
void StaffBook::onStudyRemoveSkill(const Value& answer) {
    constexpr int forgotten = 609451, not_forgotten = 609450;
    constexpr const char* from_map = "1";
    if (!answer["ret"].boolean()) return toast(not_forgotten);
    toast(forgotten);
    if (answer["type"].text() == from_map) closeWindow(DialogId::member);
}

// One sees that a rune helps.
void StaffBook::learned(const std::string& id) const {
    const hospital::Person* const person = personOf(id);
    if (person && Belongings::getInstance().isBoosterOn(perk::lessons.booster))
        people_.play(person->id, hospital::Shown::gains_experience);
}

// Money makes happy.
void StaffBook::raised(const RosterMember& member) {
    toast(fillText(new_salary, member.salary));
    people_.cheerUp(member.id);
}
