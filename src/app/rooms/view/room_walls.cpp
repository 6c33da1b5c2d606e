/*
 * Stacks a room's pictures by depth: the floor with the far walls at the bottom, finery over it,
 * then a place for furniture, then the near walls and the doors in them. The wallpaper decides the
 * names of the frames, so changing it rebuilds finery and doors as well. Doors are sprites of
 * their own, and the layers of the walls get gaps where they stand. Opening and pulsing are
 * actions on the leaves of the doors.
 */
#include "app/rooms/view/room_walls.h"

#include <algorithm>
#include <utility>

#include "app/rooms/view/room_plan.h"
#include "app/sound/sound_manager.h"
#include "data/rooms.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/sprite_frames.h"

using namespace engine;

namespace {

constexpr int back_z = 0, front_z = 100, near_door_z = 145;
// The tile on which the middle of a door is drawn.
constexpr int drawn_offset = 4;
// The tag that pulse and openDoor share for their action on the leaves; openDoor looks for it to
// learn whether a door is already in motion.
constexpr int moving = 1;
// Open before whoever comes is through; there is no hurry to close.
constexpr double opening_frame_seconds = 1.0 / 18, closing_frame_seconds = 1.0 / 9;
constexpr double open_seconds = 1, pulse_seconds = 0.5;

bool isFar(Side side) {
    return side == Side::left || side == Side::back;
}
// Doors are drawn in the walls that run to the upper right.
bool isMirrored(Side side) {
    return side == Side::back || side == Side::front;
}

}  // namespace

RoomWalls::RoomWalls(Node& body, int room_type, const RoomPlan& plan, int wallpaper, int level)
    : body_(body),
      room_type_(room_type),
      plan_(plan),
      level_(level),
      back_(body.add<Sprite>()),
      hung_(body.add<RoomLayer>()),
      over_doors_(body.add<RoomLayer>()),
      front_(body.add<RoomLayer>()),
      on_corners_(body.add<RoomLayer>()) {
    back_.setAnchor({0, 0});
    back_.setZ(back_z);
    hung_.setZ(hung_z);
    over_doors_.setZ(hung_z);
    front_.setZ(front_z);
    on_corners_.setZ(front_z + 1);
    // Comes last, because it draws with level_ and with the layers set up above.
    setWallpaper(wallpaper);
}

void RoomWalls::setWallpaper(int wallpaper) {
    // Must be set before the calls below: setLevel takes the dye and the near wall from it,
    // setDoors the names of the leaves.
    pictures_ = WallSetting::wallPicture(wallpaper, plan_.colour);
    spriteFrames().load(pictures_.sheet);
    back_.setImage("#" + pictures_.back);
    setLevel(level_);
    // A copy of the sides, since setDoors empties doors_ before it reads its argument.
    std::vector<Side> sides;
    for (const Door& door : doors_) sides.push_back(door.side);
    setDoors(sides);
}

void RoomWalls::setLevel(int level) {
    level_ = level;
    const auto& plans = RoomPlans::getInstance();
    const auto finery = [&](RoomFinery::Place place) {
        return plans.finery(place, level, pictures_.paper, room_type_);
    };
    hung_.show(finery(RoomFinery::far));
    over_doors_.show(finery(RoomFinery::over_doors));
    on_corners_.show(finery(RoomFinery::corners));
    auto front = finery(RoomFinery::near);
    // The wall itself goes first, so the finery is drawn over it, and being in the same layer both
    // are cut by the same gaps.
    front.insert(front.begin(), {pictures_.front});
    front_.show(std::move(front));
}

// Tiles from the corner to the door, from the row of the room's type, which must exist. A side
// that is not front, back or left counts as right, so setDoors skips none beforehand.
int RoomWalls::offset(Side side) const {
    const auto& row = *RoomTypeRow::get(room_type_);
    return side == Side::front ? row.f : side == Side::back ? row.b : side == Side::left ? row.l : row.r;
}

// Turns a place on the tile grid into points: a step along x goes 16 right and 8 up, one along y
// 16 left and 8 up. In a room of 6 tiles with a left offset of 2, the tile is (2.5, 6) and the
// doorway (40, 68).
Point RoomWalls::doorway(Side side) const {
    const auto size = static_cast<float>(plan_.tiles), along = static_cast<float>(offset(side)) + 0.5f;
    const float across = isFar(side) ? size : 0;
    const Point tile = isMirrored(side) ? Point{across, along} : Point{along, across};
    return {16 * (size + tile.x - tile.y), 8 * (tile.x + tile.y)};
}

const std::string& RoomWalls::leavesOf(Side side) const {
    return isFar(side) ? pictures_.far_door : pictures_.near_door;
}

void RoomWalls::setDoors(const std::vector<Side>& sides) {
    // The light is a child of the leaves and goes with them; both pointers are dropped right
    // after.
    for (const Door& door : doors_) door.leaves->remove();
    doors_.clear();
    hung_.gaps.clear();
    front_.gaps.clear();
    spriteFrames().load("room/lights");
    for (const Side side : sides) {
        if (side == Side::none) continue;
        auto& leaves = body_.add<Sprite>("#" + leavesOf(side) + "0009");
        // The picture already has its door at tile 4, so just the difference is moved: offset 6
        // gives 2 tiles, or (32, 16), and (-32, 16) when mirrored.
        const auto along = static_cast<float>(offset(side) - drawn_offset);
        leaves.setAnchor({0, 0});
        leaves.setFlipped(isMirrored(side));
        leaves.setPosition({(isMirrored(side) ? -16 : 16) * along, 8 * along});
        // Far doors lie below hung_ and are seen through its gaps; near ones stand in front of the
        // near walls.
        leaves.setZ(isFar(side) ? back_z : near_door_z);
        auto& light = leaves.add<Sprite>(isFar(side) ? "#lit_door_far" : "#lit_door_near");
        light.setAnchor({0, 0});
        light.setVisible(lit_);
        doors_.push_back({side, &leaves, &light});
        // A doorway at x = 40 cuts the wall from 16 to 64.
        const float middle = doorway(side).x;
        (isFar(side) ? hung_ : front_).gaps.push_back({middle - 24, middle + 24});
    }
    // RoomLayer::draw walks the gaps from left to right, while the sides may come in any order.
    std::ranges::sort(hung_.gaps);
    std::ranges::sort(front_.gaps);
}

void RoomWalls::setLit(bool on) {
    // Kept for doors that setDoors makes later.
    lit_ = on;
    for (const Door& door : doors_) door.light->setVisible(on);
}

void RoomWalls::pulse() {
    for (const Door& door : doors_)
        door.leaves->run(repeatForever(sequence(fadeTo(pulse_seconds, 60), fadeTo(pulse_seconds, 255))),
                         moving);
}

void RoomWalls::openDoor() {
    spriteFrames().load(pictures_.sheet);
    for (const Door& door : doors_) {
        const auto frames = [&](double each, int first, int last) {
            return framesOf(leavesOf(door.side) + "%04d", each, first, last);
        };
        // One that is open waits for the next person too.
        const bool open = door.leaves->running(moving);
        if (!open) SoundManager::getInstance().playInPassing(SoundId::door, door.leaves->toScreen({}));
        // A closed door runs from frame 9 down to 1 in half a second, stays open for one, and
        // closes in another. One in motion starts at frame 1 and makes no sound.
        door.leaves->run(sequence(animate(frames(opening_frame_seconds, open ? 1 : 9, 1)), wait(open_seconds),
                                  animate(frames(closing_frame_seconds, 1, 9))),
                         moving);
    }
}
