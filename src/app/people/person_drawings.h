#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "engine/frames.h"

struct LookRow;

// What a body can be seen doing.
enum class Move : std::uint8_t {
    idle,
    wait,  // stands at ease
    run,
    sit,
    work,
    op,
    clear,
    argue,
    drink,
    die,
    cure,
    medicine,  // swallows a medicine
    liquid,    // hangs in a liquid
    joy,       // is well again
    // Manners of waiting, seen from the front only: manners.cpp.
    phone,
    hips,
    watch,
    yawn,
    folded,
    squat,
    notes,
    coffin,   // has turned into one, for a while
    treated,  // as the furniture of a room has it
    count,
};

// The drawings of everybody who looks alike: for each move a few frames, from behind and from the front. They
// look to the right from behind and to the left from the front; the other two ways are mirrored.
class PersonDrawings {
 public:
    // `face` tells those of one model apart.
    explicit PersonDrawings(int model_id, int face = 0);

    // Who has no drawings of a move stands. `healed` is how a patient looks that is well again.
    const engine::Frames& frames(Move move, bool away, bool healed = false);
    // On the chair, couch or rug of a room; sitting where the room has nothing special.
    const engine::Frames& treated(int room_type);

    // From the lower edge of a frame to the feet.
    float groundHeight() const { return ground_height_; }

 private:
    engine::Frames find(std::string_view file, std::string_view stem, Move move, bool away) const;

    const LookRow* const model_;
    const std::string face_;  // behind the names of its sheets
    float ground_height_ = 10;
    std::array<std::optional<engine::Frames>, static_cast<std::size_t>(Move::count) * 4> frames_;
    std::map<int, engine::Frames> treated_;
};
