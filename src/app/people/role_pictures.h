#pragma once

#include <functional>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "app/people/cures.h"
#include "app/people/elbow_room.h"
#include "app/people/floor_pictures.h"
#include "app/people/line_plates.h"
#include "app/people/person_drawings.h"
#include "app/people/player_touches.h"
#include "app/people/role.h"
#include "app/people/way_line.h"
#include "app/people/worth_signs.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "hospital/hospital.h"

class RoomView;
struct MapView;

// Shows the life of a hospital: everybody who is in view has a Role, nobody else.
//
//     RolePictures pictures(map, [&](hospital::Id room) { return viewOf(room); });
//     pictures.follow(hospital);      // in each frame
class RolePictures {
 public:
    // The picture of a room, or null while it has none.
    using FindRoom = std::function<RoomView*(hospital::Id)>;

    RolePictures(engine::Node& map, FindRoom rooms);
    ~RolePictures();

    void follow(const hospital::Hospital& hospital);
    // What has happened since then, as far as one sees it on people: effects, cures, and what they paid.
    void show(const std::vector<hospital::Happening>& happenings);
    // Nothing when nobody sees the person.
    void play(hospital::Id person, hospital::Shown shown, int parameter = 0);
    void cheer(hospital::Id patient, hospital::Id healer);
    // An arrow points at somebody, as soon as one sees it.
    void point(hospital::Id person, hospital::Shown arrow) { looked_for_ = person, arrow_ = arrow; }
    // Whom the player is to put somewhere, if anybody; and whether a room says that it is the right one.
    hospital::Id carried() const { return worth_.carried(); }
    bool isWantedIn(hospital::Id room) const { return worth_.isWanted(room); }
    // Where somebody is going, as a line.
    void showWay(const hospital::Person& person) { way_.show(person); }

    // What the player does to them.
    PlayerTouches touches;

    // Null for somebody who is out of view.
    Role* find(hospital::Id person) const;
    std::size_t count() const;

 private:
    Role::Standing standingOf(const hospital::Hospital& hospital, const hospital::Person& person);
    Role::Standing standingAt(engine::Point on_map) const;
    Role& roleOf(const hospital::Hospital& hospital, const hospital::Person& person,
                 const Role::Standing& standing);
    RoomView* roomOf(hospital::Id room);
    std::vector<engine::Rect> signsOn(const hospital::Hospital& hospital) const;
    void showClock(const Role& role);
    void pointAt(Role& role, const hospital::Person& person);

    engine::Handle<> map_, urgent_;
    const FindRoom find_room_;
    FloorPictures floor_;
    LinePlates lines_;
    WorthSigns worth_;
    WayLine way_;
    Cures cures_;
    ElbowRoom elbow_room_;
    // By model and face, for as long as somebody shows it.
    std::map<std::pair<int, int>, std::weak_ptr<PersonDrawings>> looks_;
    std::vector<engine::Handle<Role>> roles_;  // by the person's place
    std::map<hospital::Id, engine::Handle<UrgentSign>> clocks_;
    hospital::Step shown_ = 0;
    hospital::Id looked_for_;
    hospital::Shown arrow_ = hospital::Shown::nothing;

    // What was earned by whom, until the server has booked it; and who is well now.
    struct Fee {
        hospital::Id who;
        int amount;
        hospital::Id cured = {};
    };
    void showFees(const std::vector<Fee>& fees);
    std::vector<Fee> fees_;
    // The last one who got well, and what the hospital knew before that.
    hospital::Id cured_;
    std::int64_t experience_ = 0;
    engine::Registration booked_;
};
