/*
 * Reads the text file that describes how rooms are furnished and answers questions about it by
 * type, level and colour. The constructor fills the tables once; the other methods just look
 * things up. Finery comes back as frames ready for a RoomLayer, with the dye already chosen.
 */
#include "app/rooms/view/room_plan.h"

#include <sstream>

#include "engine/engine.h"
#include "engine/files.h"
#include "engine/sprite_frames.h"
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
        // The first word chooses the branch. Pieces name no room themselves: they go to the room
        // line read last, so their order in the file matters.
        if (int type = 0; kind == "room" && words >> type) {
            room = &plans_[type];
            words >> room->tiles >> room->colour >> room->sheet;
        } else if (std::string colour; kind == "colour") {
            int r = 0, g = 0, b = 0;
            words >> colour >> r >> g >> b;
            colours_[colour] = {static_cast<std::uint8_t>(r), static_cast<std::uint8_t>(g),
                                static_cast<std::uint8_t>(b)};
        } else if (RoomFinery fine; kind == "finery") {
            words >> fine.frame >> fine.place >> fine.dyed >> fine.first >> fine.last >> fine.kind;
            finery_.push_back(std::move(fine));
        } else if (RoomPlan::Piece piece; kind == "piece" && room) {
            words >> piece.frame >> piece.order >> piece.frames >> piece.tag >> piece.cure >> piece.rest >>
                piece.noble_from;
            room->pieces.push_back(std::move(piece));
        }
        // A missing field or a word in place of a number leaves the stream failed, and so does an
        // empty line. The entry is stored by then, with later fields at their defaults.
        if (!words)
            logError(file + ":" + std::to_string(number) +
                     ": expected a colour, a room, a piece or finery, found \"" + line + "\"");
    }
}

const RoomPlan* RoomPlans::find(int room_type) const {
    // The map is filled in the constructor alone, so the pointer holds as long as this object
    // does.
    const auto found = plans_.find(room_type);
    return found == plans_.end() ? nullptr : &found->second;
}

std::vector<RoomLayer::Frame> RoomPlans::finery(RoomFinery::Place place, int level, const std::string& colour,
                                                int room_type) const {
    engine::spriteFrames().load("room/finery");
    const engine::Color plain, dye = this->colour(colour);
    std::vector<RoomLayer::Frame> frames;
    for (const RoomFinery& one : finery_) {
        // Type 7 gives 7 % 3 + 1 = 2, so it shows finery of kinds 0 and 2.
        const bool is_its_kind = one.kind == 0 || one.kind == room_type % 3 + 1;
        if (one.place == place && one.first <= level && level <= one.last && is_its_kind)
            frames.push_back({one.frame, one.dyed ? dye : plain});
    }
    return frames;
}

std::vector<RoomLayer::Frame> RoomPlans::news(bool on_desk, int before, int level) const {
    std::vector<RoomLayer::Frame> frames;
    // From level 2 to 4 this collects the marks of 3 and 4; without a gain in level the list stays
    // empty.
    for (int one = before + 1; one <= level; ++one) {
        for (auto& frame : finery(on_desk ? RoomFinery::desk_news : RoomFinery::news, one))
            frames.push_back(std::move(frame));
    }
    return frames;
}

engine::Color RoomPlans::colour(const std::string& name) const {
    const auto found = colours_.find(name);
    return found == colours_.end() ? engine::Color{} : found->second;
}
