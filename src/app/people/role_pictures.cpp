#include "app/people/role_pictures.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/people/head_sign.h"
#include "app/people/map_view.h"
#include "app/people/poses.h"
#include "app/rooms/room_view.h"
#include "data/map/tiles.h"

using engine::Point;
using hospital::Hospital;
using hospital::Id;
using hospital::Person;

namespace {

// In points for each step of the hospital's time. People take 24 of them for a tile, in a hurry 9.
constexpr float fastest = 2;
Point between(Point from, Point to, double part) {
    return from + (to - from) * static_cast<float>(part);
}

}  // namespace

RolePictures::RolePictures(engine::Node& map, FindRoom rooms)
    : map_(map), find_room_(std::move(rooms)), floor_(map, touches) {}

RolePictures::~RolePictures() {
    for (const auto& role : roles_) {
        if (role) role->remove();
    }
}

void RolePictures::follow(const Hospital& hospital) {
    if (!map_) return;
    const MapView view(*map_);
    floor_.follow(hospital, view);
    const float walked = fastest * static_cast<float>(hospital.now - std::exchange(shown_, hospital.now));
    for (const auto& role : roles_) {
        if (role && !hospital.people.find(role->who())) role->remove();
    }
    for (const Person& person : hospital.people) {
        const Role::Standing standing = standingOf(hospital, person);
        if (view.shows(standing.on_map)) {
            Role& role = roleOf(person, standing);
            role.waitInHand(person.doing == hospital::Doing::in_hand);
            role.follow(poseOf(hospital, person), standing, walked);
            role.feel(signsOf(hospital, person).at(hospital.now), progressOf(hospital, person));
        } else if (Role* const role = find(person.id)) {
            role->remove();
        }
    }
}

Role* RolePictures::find(Id person) const {
    Role* const role = person.slot < roles_.size() ? roles_[person.slot].get() : nullptr;
    return role && role->who() == person ? role : nullptr;
}

std::size_t RolePictures::count() const {
    return static_cast<std::size_t>(
        std::ranges::count_if(roles_, [](const auto& role) { return bool(role); }));
}

// Between two tiles, a person belongs to the nearer one.
Role::Standing RolePictures::standingOf(const Hospital& hospital, const Person& person) {
    const hospital::Walker& walker = person.walker;
    const double done = walker.progress(hospital.now);
    const Tile near = done < 0.5 ? walker.from : walker.tile;
    const hospital::Room* const room = hospital.rooms.find(walker.floor);
    const Tile corner = room ? room->footprint.start : Tile{};
    const float width = map_->size().width;
    const Point from = middleOf(corner + walker.from, width), to = middleOf(corner + walker.tile, width);
    const Point on_map = between(from, to, done);

    // The last step out of a room leads onto the map.
    if (room && TileRect{{0, 0}, room->footprint.size}.contains(near)) {
        if (RoomView* const view = roomOf(room->id)) {
            const float wide = view->size().width;
            return {&view->floor(), between(middleOf(walker.from, wide), middleOf(walker.tile, wide), done),
                    room->tile[static_cast<std::size_t>(near.x)][static_cast<std::size_t>(near.y)].zorder,
                    on_map};
        }
    }
    // Whoever is nearer to the lower edge of the screen stands in front.
    const int behind = tiles::getZorder(corner + walker.from), front = tiles::getZorder(corner + walker.tile);
    return {map_.get(), on_map, behind + static_cast<int>(std::lround((front - behind) * done)), on_map};
}

Role& RolePictures::roleOf(const Person& person, const Role::Standing& standing) {
    if (Role* const role = find(person.id)) return *role;
    if (roles_.size() <= person.id.slot) roles_.resize(person.id.slot + 1);
    auto& looks = looks_[person.model];
    if (!looks) looks = std::make_unique<AniactionMgr>(person.model);
    Role& role = standing.floor->add<Role>(person, *looks, touches);
    roles_[person.id.slot] = role;
    return role;
}

RoomView* RolePictures::roomOf(Id room) {
    return find_room_ ? find_room_(room) : nullptr;
}
