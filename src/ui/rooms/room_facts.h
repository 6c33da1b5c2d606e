#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/rooms/room_view.h"
#include "data/rooms.h"
#include "engine/widgets/panel.h"

// What the upgrade window and the information tell of a room.

// The room itself, in the middle of its place. Stars show what is new since the level before, if there is
// one.
void showRoom(engine::Panel& place, const RoomLook& look, std::optional<int> level_before = {});
// The picture of a shield with its level.
std::string badgeOf(int level);

// One value of a room: what it is now, and what the next level makes of it, if there is one.
struct RoomFigure {
    int label = 0;
    const char* icon = "";
    std::string now, next, gain;
    int change = 0;
};
// All that it has at the level `listed`.
std::vector<RoomFigure> figuresOf(const RoomLevelRow& listed, const RoomLevelRow& now,
                                  const RoomLevelRow* next);
void addFigure(engine::Panel& column, const RoomFigure& figure, const char* pattern);
