#include "app/people/staff_links.h"

#include <utility>

#include "app/app.h"
#include "app/net_sock.h"
#include "app/people/role_manger.h"
#include "data/rooms.h"
#include "framework/serialize.h"
#include "hospital/hospital.h"
#include "hospital/places.h"
#include "net/events.h"

namespace {

void report(const std::string& room, const std::string& member) {
    net_sock::getInstance().send("staff_room_link", {{"key", room}, {"v", member}});
}

// The room that the member had, or nothing.
std::string forget(const std::string& member) {
    auto link = app().relationLstRole.extract(member);
    if (link.empty()) return "";
    app().relationLst.erase(link.mapped());
    return link.mapped();
}

}  // namespace

StaffLinks::StaffLinks(RoleManger& people)
    : people_(people),
      listening_(MessageHandler::getInstance().RegisterCallbackByName<g_c2c_set_relation>(
          [this](const g_c2c_set_relation& event) { switched(event.locked); })) {}

void StaffLinks::switched(bool on) const {
    constexpr int drop = 1, set = 2;
    app().relationLst.clear();
    app().relationLstRole.clear();
    const hospital::Hospital* const hospital = people_.hospital();
    if (!on || !hospital) return net_sock::getInstance().send("resset_relation", {{"cmd", drop}});
    Value links = Value::table();
    for (const hospital::Person& person : hospital->people) {
        const hospital::Room* const room = hospital->rooms.find(person.room);
        if (!person.isStaff() || !room || hospital::isRestful(room->type)) continue;
        const std::string room_id = people_.rooms().textOf(room->id), member = people_.textOf(person.id);
        app().relationLst[room_id] = member;
        app().relationLstRole[member] = room_id;
        links.set(room_id, member);
    }
    if (links.size())
        net_sock::getInstance().send("resset_relation", {{"cmd", set}, {"rt", serialize(links)}});
}

void StaffLinks::follow(hospital::Hospital& hospital) const {
    for (hospital::Room& room : hospital.rooms) room.linked = {};
    for (const hospital::Person& person : hospital.people) {
        if (person.isStaff()) hospital.staff(person.id).linked = {};
    }
    for (const auto& [room_id, member] : app().relationLst) {
        hospital::Room* const room = hospital.rooms.find(people_.rooms().idOf(room_id));
        const hospital::Person* const person = hospital.people.find(people_.idOf(member));
        if (!room || !person) continue;
        room->linked = person->id;
        hospital.staff(person->id).linked = room->id;
    }
}

void StaffLinks::end(const std::string& member) const {
    if (!app().lock || !app().isMyCity) return;
    if (const std::string room = forget(member); !room.empty()) report(room, "-1");
}

void StaffLinks::endOf(const std::string& room) const {
    const auto link = app().relationLst.find(room);
    if (link == app().relationLst.end() || !app().isMyCity) return;
    forget(std::string(link->second));
    report(room, "-1");
}

void StaffLinks::hear(const hospital::Happening& happening) const {
    const auto* const member = std::get_if<hospital::StaffPlaced>(&happening);
    if (member && member->entered && app().lock && app().isMyCity) placed(*member);
}

void StaffLinks::placed(const hospital::StaffPlaced& placed) const {
    const std::string& member = people_.textOf(placed.who);
    const hospital::Room* const room = people_.hospital()->rooms.find(placed.room);
    // From a rest it comes back to its work, but a study takes hours.
    if (room && room->type == rest_room) return;
    const std::string room_id = room ? people_.rooms().textOf(room->id) : "";
    if (const auto link = app().relationLstRole.find(member);
        link != app().relationLstRole.end() && link->second == room_id)
        return;
    if (const std::string before = forget(member); !before.empty()) report(before, "-1");
    if (!room || hospital::isRestful(room->type)) return;
    if (const auto other = app().relationLst.find(room_id); other != app().relationLst.end())
        app().relationLstRole.erase(other->second);
    app().relationLst[room_id] = member;
    app().relationLstRole[member] = room_id;
    report(room_id, member);
}
