// A small hospital on the game's own ground, without a server: whoever comes is treated, pays and leaves.
#include <map>
#include <memory>
#include <tuple>
#include <utility>

#include "app/config/game_config.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/people/role_pictures.h"
#include "app/rooms/room_view.h"
#include "data/map/ground.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/staff.h"
#include "engine/engine.h"
#include "hospital/arrivals.h"
#include "hospital/places.h"
#include "hospital/rooms.h"
#include "hospital/sources.h"
#include "ui/people/people_sheet.h"

using hospital::Id;

namespace {

class Life {
 public:
    Life()
        : map_(*MapMgr::getInstance().getMap()),
          walkways_(MapMgr::getInstance().plan()),
          life_(ground_, walkways_, 1) {
        GameConfig::getInstance().begin();
        layGround(ground_, MapMgr::getInstance().plan());
        ground_.unlockLand(Land::home);
        life_.conditions.quota = 1000;
        life_.conditions.level = 5;
        life_.conditions.research = {{200, 7003}, {201, 7103}};
        for (const auto& [type, start, door, worker] : {std::tuple{99, Tile{43, 38}, Side::front, 2},
                                                        {100, Tile{18, 22}, Side::front, 1},
                                                        {201, Tile{31, 22}, Side::front, 1},
                                                        {200, Tile{18, 36}, Side::front, 2},
                                                        {101, Tile{31, 36}, Side::front, 1},
                                                        {300, Tile{18, 50}, Side::front, 0},
                                                        {302, Tile{31, 50}, Side::front, 0}}) {
            const Id room = build(type, start, door);
            if (worker) hire(worker, room);
        }
        hire(3, {});
        openArrivals(life_, hospital::Hospital::normal);
    }

    void step(double seconds) {
        owed_ += seconds * 60;
        for (; owed_ >= 1; --owed_) life_.step();
        pictures_.follow(life_);
        const auto happenings = std::exchange(life_.happenings, {});
        pictures_.show(happenings);
        for (const auto& one : happenings) {
            if (const auto* const door = std::get_if<hospital::DoorOpened>(&one))
                views_[door->room.slot]->openDoor();
            else if (const auto* const device = std::get_if<hospital::DeviceRuns>(&one))
                views_[device->room.slot]->playCure(device->on, device->place);
        }
    }

 private:
    Id build(int type, Tile start, Side door) {
        const RoomTemplate& inside = *GameConfig::getInstance().getRoomTemplate(type);
        const TileRect footprint{start, inside.OfficeSize};
        for (const Tile tile : footprint) ground_.setObjectType(tile, TileType::room);
        const Id id = placeRoom(life_, {type, 0, footprint, door, Land::home, &inside});
        auto& view = static_cast<RoomView&>(map_.adopt(makeRoomView({.type = type, .door = door})));
        view.setPosition(middleOf(start, map_.size().width) - engine::Point{0, 8});
        view.setZ(Tiles::getZorder(start + Tile{0, footprint.size.y - 1}));
        views_[id.slot] = &view;
        return id;
    }

    void hire(int kind, Id room) {
        for (const EmployeeRow& one : EmployeeRow::all()) {
            if (one.tp != kind) continue;
            const Id member =
                addMember(life_, {.kind = &one, .hp = 100, .max_hp = 100, .morale = 100, .max_morale = 100},
                          life_.gate);
            if (room) placeInRoom(life_, member, room);
            return;
        }
    }

    engine::Node& map_;
    Tiles ground_;
    Walkways walkways_;
    hospital::Hospital life_;
    std::map<std::uint32_t, RoomView*> views_;
    RolePictures pictures_{map_, [this](Id room) { return views_[room.slot]; }};
    double owed_ = 0;
};

}  // namespace

void people_sheet::life(engine::Node& screen) {
    constexpr engine::Point home{1346, 658};
    MapMgr::getInstance().moveToFocus(home);
    screen.everyFrame([life = std::make_shared<Life>()](double seconds) { life->step(seconds); });
}
