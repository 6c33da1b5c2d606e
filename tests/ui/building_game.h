#pragma once

#include <string>

#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/rooms/builders.h"
#include "app/rooms/room_mgr.h"
#include "hospital_game.h"

// A game in which rooms are built.
class BuildingGame : public HospitalGame {
 protected:
    using HospitalGame::HospitalGame;

    static RoomMgr& rooms() { return RoomMgr::getInstance(); }
    static Builders& builders() { return Builders::getInstance(); }

    // Messages and answers arrive, and no time goes by that they don't need.
    void settle() {
        play(late_);
        for (int i = 0; i < 20; ++i) frame(0);
    }
    using HospitalGame::give;
    void give(server::Count count, std::int64_t number) {
        give({{count, number}});
        settle();
    }

    // What is in the player's hand: above everything else on the map.
    template <class View = RoomView>
    static View& inHand() {
        engine::Node* highest = nullptr;
        for (engine::Node* node : MapMgr::getInstance().getMap()->children()) {
            if (dynamic_cast<View*>(node) && (!highest || node->z() > highest->z())) highest = node;
        }
        return dynamic_cast<View&>(*highest);
    }
    static void put(RoomView& view, Tile to, Side door) {
        view.setPosition(TileMgr::getInstance().tileToPixel(to) - engine::Point{0, 8});
        view.pressed(RoomButton::confirm);
        if (door != Side::none) view.doorChosen(door);
    }
    // The id of the room that stands there.
    std::string build(int type, Tile to, Side door) {
        rooms().createRoom(type);
        put(inHand(), to, door);
        until([&] { return !rooms().isPlacing(); });
        return rooms().isPointInRoom(to);
    }
    static RoomStatus status(const std::string& id) {
        const Room* const room = rooms().find(id);
        return room ? room->getRoomStatus() : RoomStatus::loading;
    }
};
