/*
 * Remembers which member of staff belongs to which room, tells the server of changes and marks the
 * pairs in the simulation. member_in_ and room_of_ hold the same links from both sides and have to
 * change together. What happens in the hospital comes in through hear() and clears(), and where it
 * makes a link, it ends in keep(), which replaces older links and reports the new one. follow()
 * copies the links into the hospital, and comesBack() and keepTheBetter() read them there, not in
 * the maps.
 */
#include "app/people/staff_links.h"

#include <utility>

#include "app/app.h"
#include "app/life/on_show.h"
#include "app/progress/hospital_controls.h"
#include "app/progress/usual_staff.h"
#include "app/records/house_rules.h"
#include "app/server_link.h"
#include "data/rooms.h"
#include "framework/serialize.h"
#include "hospital/hospital.h"
#include "hospital/staffing.h"

namespace {

// The member "-1" stands for nobody and ends the room's link.
void report(const std::string& room, const std::string& member) {
    ServerLink::getInstance().report("staff_room_link", {{"key", room}, {"v", member}});
}

}  // namespace

StaffLinks::StaffLinks()
    : listening_(
          HospitalControls::getInstance().ties_switched.listen([this](bool locked) { switched(locked); })) {}

std::string StaffLinks::memberIn(const std::string& room) const {
    const auto link = member_in_.find(room);
    return link == member_in_.end() ? "" : link->second;
}

void StaffLinks::take(const Value& links) {
    member_in_.clear();
    room_of_.clear();
    for (const auto& [room, member] : links) link(room.text(), member.text());
}

// Writes both sides but removes no older partner. If A had the room and B is linked to it,
// room_of_ would still lead A there, so such links have to be dropped first.
void StaffLinks::link(const std::string& room, const std::string& member) {
    member_in_[room] = member;
    room_of_[member] = room;
}

std::string StaffLinks::forget(const std::string& member) {
    auto link = room_of_.extract(member);
    if (link.empty()) return "";
    member_in_.erase(link.mapped());
    return link.mapped();
}

// Starts from nothing either way. Switched on, it links staff to their own rooms, except restful
// ones, and sends the whole table in one message, or none if it is empty. Switched off, or without
// a hospital, it sends only the order to drop.
void StaffLinks::switched(bool on) {
    constexpr int drop = 1, set = 2;
    member_in_.clear();
    room_of_.clear();
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!on || !hospital) return ServerLink::getInstance().send("resset_relation", {{"cmd", drop}});
    Value links = Value::table();
    for (const hospital::Person& person : hospital->people) {
        const hospital::Room* const room =
            person.isStaff() ? hospital->rooms.find(ownRoom(*hospital, person)) : nullptr;
        if (!room || hospital::isRestful(room->type)) continue;
        const std::string room_id = OnShow::getInstance().rooms.textOf(room->id),
                          member = OnShow::getInstance().textOf(person.id);
        link(room_id, member);
        links.set(room_id, member);
    }
    if (links.size())
        ServerLink::getInstance().send("resset_relation", {{"cmd", set}, {"rt", serialize(links)}});
}

// Old marks are wiped first, so that a link that has ended doesn't linger. A pair whose room or
// person isn't in this hospital is skipped but stays in the maps.
void StaffLinks::follow(hospital::Hospital& hospital) const {
    for (hospital::Room& room : hospital.rooms) room.linked = {};
    for (const hospital::Person& person : hospital.people) {
        if (person.isStaff()) hospital.staff(person.id).linked = {};
    }
    for (const auto& [room_id, member] : member_in_) {
        hospital::Room* const room = hospital.rooms.find(OnShow::getInstance().rooms.idOf(room_id));
        const hospital::Person* const person = hospital.people.find(OnShow::getInstance().idOf(member));
        if (!room || !person) continue;
        room->linked = person->id;
        hospital.staff(person->id).linked = room->id;
    }
}

void StaffLinks::end(const std::string& member) {
    if (!app().record<HouseRules>().everybodyStays() || !app().isMyCity) return;
    if (const std::string room = forget(member); !room.empty()) report(room, "-1");
}

void StaffLinks::clears(const std::string& room_id) {
    const hospital::Hospital* const hospital = OnShow::getInstance().own();
    if (!hospital) return;
    if (!app().record<HouseRules>().everybodyStays()) {
        const hospital::Room* const room = hospital->rooms.find(OnShow::getInstance().rooms.idOf(room_id));
        if (room && !room->memberIds.empty()) comesBack(room->memberIds.front());
    } else if (const auto link = member_in_.find(room_id); link != member_in_.end()) {
        // The entry behind link is erased by forget(), so the name is copied first and the report
        // uses room_id.
        forget(std::string(link->second));
        report(room_id, "-1");
    }
}

void StaffLinks::hear(const hospital::Happening& happening) {
    const auto* const bed = std::get_if<hospital::InBed>(&happening);
    if (bed && bed->begins) return end(OnShow::getInstance().textOf(bed->who));
    const auto* const member = std::get_if<hospital::StaffPlaced>(&happening);
    const hospital::Hospital* const hospital = OnShow::getInstance().own();
    if (!member || !hospital || !hospital->people.find(member->who)) return;
    // Somebody who helps out elsewhere gains no claim to the room it helps in; only word about the
    // room it came from leads to comesBack().
    if (const hospital::Id own = hospital->staff(member->who).helps_from) {
        if (own == member->room) comesBack(member->who);
        return;
    }
    if (!member->entered) return;
    if (app().record<HouseRules>().everybodyStays()) return keep(member->who, member->room);
    keepTheBetter(member->who, member->room);
}

// The member must be in the hospital on show, as it is looked up here without a test.
void StaffLinks::comesBack(hospital::Id member) {
    const hospital::Hospital& hospital = *OnShow::getInstance().hospital();
    const hospital::Room* const own = hospital.rooms.find(ownRoom(hospital, *hospital.people.find(member)));
    // Whoever was dismissed and whatever was pulled down no longer belong to each other there.
    if (own && !own->linked && !hospital.staff(member).linked) keep(member, own->id);
}

void StaffLinks::keepTheBetter(hospital::Id stand_in, hospital::Id room_id) {
    const hospital::Hospital& hospital = *OnShow::getInstance().hospital();
    const hospital::Room* const room = hospital.rooms.find(room_id);
    if (!room || hospital::isRestful(room->type) || !hospital.people.find(stand_in)) return;
    const hospital::Id regular = UsualStaff::getInstance().regulars().in(hospital, *room);
    if (!hospital.people.find(regular)) return;
    const int stars = hospital.staff(regular).star, others = hospital.staff(stand_in).star;
    const hospital::Id better = stars > others ? regular : stand_in;
    if (stars != others && !hospital.staff(better).linked) keep(better, room_id);
}

void StaffLinks::keep(hospital::Id member_id, hospital::Id chosen) {
    const std::string& member = OnShow::getInstance().textOf(member_id);
    const hospital::Room* const room = OnShow::getInstance().hospital()->rooms.find(chosen);
    // From a rest it comes back to its work, but a study takes hours.
    if (room && room->type == rest_room) return;
    // Another restful room gets past the check above: it ends the old link below but makes no new
    // one. No room at all gives an empty id and does the same.
    const std::string room_id = room ? OnShow::getInstance().rooms.textOf(room->id) : "";
    if (const auto link = room_of_.find(member); link != room_of_.end() && link->second == room_id) return;
    if (const std::string before = forget(member); !before.empty()) report(before, "-1");
    if (!room || hospital::isRestful(room->type)) return;
    // If A holds r1 and B moves there from r2, r2 is reported as free, A loses its side of the
    // link, and one report names B for r1.
    if (const auto other = member_in_.find(room_id); other != member_in_.end()) room_of_.erase(other->second);
    link(room_id, member);
    report(room_id, member);
}
