/*
 * Looks up the frames of a move when they are first asked for and keeps the result, found or not,
 * so that a later call returns the stored entry. A healed look falls back to the ordinary one, and
 * that to idle; what a room lacks falls back to sitting. Without a look row the entries stay
 * empty.
 */
#include "app/people/person_drawings.h"

#include <string_view>

#include "data/characters.h"

using engine::Frames;

namespace {

// How the frames of a move are named, and whether there are some for each side.
struct Part {
    std::string_view name;
    bool two_sides = true;
};
// The move is the index, so the rows must keep the order of the enum.
constexpr std::array<Part, static_cast<std::size_t>(Move::count)> parts = {{
    {"idle"},          {"wait", false},  {"run"},          {"sit"},         {"work"},         {"op"},
    {"clear"},         {"jiaohua"},      {"drink"},        {"die"},         {"cure", false},  {"200", false},
    {"207", false},    {"joy", false},   {"phone", false}, {"hips", false}, {"watch", false}, {"yawn", false},
    {"folded", false}, {"squat", false}, {"notes", false}, {"", false},     {"", false},
}};

}  // namespace

// Cleaners need the room for their brooms.
PersonDrawings::PersonDrawings(int model_id, int face)
    : model_(LookRow::get(model_id)), face_(faceName(model_id, face)) {
    if (model_ && model_->path.find("cleaner") != std::string_view::npos) ground_height_ = 20;
}

// Needs model_ to be set, which the callers check first. Sitting gives "_sit_a" from behind and
// "_sit_b" from the front; waiting gives "_wait" for both.
Frames PersonDrawings::find(std::string_view file, std::string_view stem, Move move, bool away) const {
    const Part& part = parts[static_cast<std::size_t>(move)];
    const char* const side = !part.two_sides ? "" : away ? "_a" : "_b";
    return {std::string(model_->path) + std::string(file) + face_,
            std::string(stem) + "_" + std::string(part.name) + side};
}

const Frames& PersonDrawings::frames(Move move, bool away, bool healed) {
    // Four slots a move: running, which is 2, from behind and healed is 2 * 4 + 2 + 1 = 11.
    auto& frames = frames_[static_cast<std::size_t>(move) * 4 + (away ? 2 : 0) + (healed ? 1 : 0)];
    if (frames) return *frames;
    frames.emplace();
    if (!model_) return *frames;
    if (move == Move::coffin) return *frames = Frames("model/becomecoffin", "becomecoffin");
    if (healed) {
        *frames = find(model_->file_heal, model_->action_file_heal, move, away);
        if (!*frames) *frames = this->frames(move, away);
    } else {
        *frames = find(model_->file, model_->action_file, move, away);
        // Idle ends the chain: if it has no frames either, the entry stays empty.
        if (!*frames && move != Move::idle) *frames = this->frames(Move::idle, away);
    }
    return *frames;
}

const Frames& PersonDrawings::treated(int room_type) {
    const auto [place, is_new] = treated_.try_emplace(room_type);
    Frames& frames = place->second;
    if (!is_new || !model_) return frames;
    frames = {std::string(model_->path) + std::string(model_->file) + face_,
              std::string(model_->action_file) + "_" + std::to_string(room_type)};
    if (!frames) frames = this->frames(Move::sit, false);
    return frames;
}
