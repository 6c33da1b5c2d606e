/*
 * Finds standing rooms that can give up their place for a new one, puts them on their new ground
 * and lets their pictures slide after them. begin() notes the old places in before_ and then
 * checks on every frame whether a room is still carried. Meanwhile tellServer() can report the new
 * places, and agreed() strikes a room from before_. Whatever is left there when the carrying ends
 * goes back.
 */
#include "app/rooms/making_way.h"

#include <ranges>
#include <utility>

#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/staff/lessons.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "data/map/doorways.h"
#include "data/map/making_way.h"
#include "data/map/tiles.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/stage.h"

namespace {

// At a desk, people are served on the map before it.
bool canMove(const Room& room) {
    // A room that is being built, upgraded or moved has another status and stays where it is, as
    // does one that is out of service or has a lesson on.
    return room.getRoomStatus() == RoomStatus::active && !room.getAdditionalStatus() &&
           !isReception(room.getRoomType()) && room.getRoomType() != rescuer_room &&
           !isLessonOn(room.getRoomId());
}

}  // namespace

std::vector<MakingWay::Stand> MakingWay::whoMoves(const Room& wanted) const {
    std::vector<StandingRoom> standing;
    std::vector<std::string> ids;
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        if (!canMove(*room)) continue;
        // Both lists must grow together, because a move names its room by its index in standing.
        // If the second of three rooms is passed over, index 1 means the third room in both.
        standing.push_back({room->getRoomType(), room->footprint(), room->getRoomDoor()});
        ids.push_back(id);
    }
    std::vector<Stand> moves;
    for (const MakesWay& move :
         whoMakesWay(Tiles::getInstance(), standing, wanted.getRoomType(), wanted.footprint().size))
        moves.push_back({ids[move.room], move.start, move.door});
    return moves;
}

bool MakingWay::begin(const Room& wanted) {
    const auto moves = whoMoves(wanted);
    if (moves.empty()) return false;
    for (const Stand& there : moves) {
        const Room& room = *RoomMgr::getInstance().find(there.room);
        // The old place is noted before slide(), which overwrites the room's tile and door.
        before_.push_back({there.room, room.getRoomTile(), room.getRoomDoor()});
        slide(there);
    }
    watching_ = engine::scheduler().everyFrame([this](double) {
        if (!RoomMgr::getInstance().carried()) goBack();
    });
    constexpr int moved_up = 677108;
    constexpr float below_buttons = 70;
    ToastTips::getInstance().addItem(getlang(moved_up),
                                     engine::Point{engine::stage().size().width / 2, below_buttons});
    return true;
}

void MakingWay::slide(const Stand& there) {
    constexpr int sliding = 1;
    constexpr double slide_seconds = 0.6;
    Room* const room = RoomMgr::getInstance().find(there.room);
    if (!room) return;
    RoomView& view = room->view();
    const engine::Point from = view.position();
    // The ground and the door change at once, and only the picture lags behind: it is put back to
    // where it was and glides to the position that standAt() gave it.
    room->standAt(there.start, there.door);
    const engine::Point to = view.position();
    view.setPosition(from);
    view.run(engine::moveTo(slide_seconds, to).eased(engine::Ease::backOut), sliding);
}

void MakingWay::tellServer() const {
    // Only the id comes from before_. Tile, land and door are read from the room itself, which
    // already stands in its new place.
    for (const Stand& before : before_) {
        const Room* const room = RoomMgr::getInstance().find(before.room);
        if (!room) continue;
        ServerLink::getInstance().send("build_update",
                                       {{"id", before.room},
                                        {"tp", std::to_string(room->getRoomType())},
                                        {"px", std::to_string(room->getRoomTile().x)},
                                        {"py", std::to_string(room->getRoomTile().y)},
                                        {"z", std::to_string(static_cast<int>(room->getLandblock()))},
                                        {"dr", letterOf(room->getRoomDoor())},
                                        {"il", "0"}});
    }
}

void MakingWay::agreed(const std::string& room_id) {
    std::erase_if(before_, [&](const Stand& before) { return before.room == room_id; });
}

// The last one first: it may stand where another was.
void MakingWay::goBack() {
    watching_.end();
    for (const Stand& before : std::exchange(before_, {}) | std::views::reverse) slide(before);
}
