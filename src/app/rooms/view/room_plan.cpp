#include "app/rooms/view/room_plan.h"

#include <sstream>

#include "engine/engine.h"
#include "engine/files.h"
#include "framework/log.h"

RoomPlans::RoomPlans() {
    const std::string file = "room/rooms.txt";
    std::istringstream lines(engine::files().read(file).value_or(""));
    RoomPlan* room = nullptr;
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        std::istringstream words(line);
        std::string kind;
        words >> kind;
        if (int type = 0; kind == "room" && words >> type) {
            room = &plans_[type];
            words >> room->tiles >> room->colour >> room->sheet;
        } else if (RoomPlan::Piece piece; kind == "piece" && room) {
            words >> piece.frame >> piece.order >> piece.frames >> piece.tag >> piece.cure >> piece.rest;
            room->pieces.push_back(std::move(piece));
        }
        if (!words)
            logError(file + ":" + std::to_string(number) + ": expected a room or a piece, found \"" + line +
                     "\"");
    }
}

const RoomPlan* RoomPlans::find(int room_type) const {
    const auto found = plans_.find(room_type);
    return found == plans_.end() ? nullptr : &found->second;
}
