/*
 * Shows the furniture of a room and sets it moving while somebody is treated. A place number
 * selects a group of pieces, start and stop switch that group, and both end in showWork, which
 * derives lamps and sound from whatever is still playing. The pictures depend on the level, and
 * each sprite is matched to its piece in the plan by index, so the two lists must keep the same
 * length and order.
 */
#include "app/rooms/view/room_furniture.h"

#include <algorithm>
#include <map>
#include <optional>

#include "app/sound/sound_manager.h"
#include "data/rooms.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/sprite_frames.h"

using namespace engine;

namespace {

// The first tag marks treatment on the sprites and fading on the light; the second marks the
// repeated sound on this node.
constexpr int playing = 1, heard = 2;
constexpr double lamp_seconds = 0.6, left_on_seconds = 2;
constexpr double frame_seconds = 0.1, heard_again_after = 5;

// Which pieces take part when somebody is treated at the first place, at the second, and so on.
const std::vector<std::vector<int>>& groupsOf(int room_type) {
    // The inner numbers are compared with a piece's cure value, not with its index. In room 103
    // the second place moves the pieces whose cure is 2 or 6.
    static const std::map<int, std::vector<std::vector<int>>> groups = {
        {100, {{1, 2, 3}}},
        {101, {{1, 2, 3, 4}}},
        {102, {{1, 2, 3}}},
        {103, {{1, 5}, {2, 6}, {3, 7}, {4, 8}}},
        {104, {{1, 2, 3, 4, 5, 6, 7}}},
        {105, {{1, 2, 3}}},
        {106, {{1, 2, 3, 4, 5}}},
        {107, {{1}, {2}, {3}}},
        {108, {{1, 2}}},
        {109, {{1, 2, 3}}},
        {200, {{1, 2, 3}}},
        {201, {{1, 2, 3, 4}}},
        {202, {{1, 2, 3, 4, 5, 6, 7}}},
        {203, {{1, 2, 3}}},
        {204, {{1, 2}}},
        {205, {{1, 2, 3, 4, 5, 6, 7, 8}}},
        {206, {{1, 2, 3, 4}}},
        {207, {{1, 2, 3, 4}}},
        {208, {{1, 2}}},
        // One wish, three spirits: chance says who comes.
        {209,
         {{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 15},
          {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 13, 15},
          {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 14, 15}}},
        {210, {{1}}},
        {300, {{1, 5}, {2, 6}, {3, 7}, {4, 8}}},
        {302, {{3, 6}, {4, 7}, {5, 8}, {1, 2}}},
        {303, {{1, 2}}},
        {304, {{1, 2}, {3, 4}, {5, 6}}},
        // Three beds, and the alarm that runs while any of them is taken.
        {305, {{1, 2}, {3, 4}, {5, 6}, {7}}},
    };
    // Static, because a reference to it is returned. An empty result means that nothing here moves
    // for a treatment.
    static const std::vector<std::vector<int>> none;
    const auto found = groups.find(room_type);
    return found == groups.end() ? none : found->second;
}

// What one hears of the work in a room. Where nobody is treated, it is quiet.
std::optional<SoundId> soundOf(int room_type) {
    using enum SoundId;
    static const std::map<int, SoundId> sounds = {
        {100, consultation},
        {101, advanced_clinic},
        {102, xray_room},
        {103, SoundId::ward},
        {104, psychiatry},
        {105, laboratory},
        {106, heart_station},
        {107, ultrasound},
        {108, disinfection},
        {109, counselling},
        {200, SoundId::pharmacy},
        {201, injection_room},
        {202, plastic_surgery},
        {203, electric_room},
        {204, surgery},
        {205, witchcraft_room},
        {206, acupuncture},
        {207, biochemistry},
        {208, SoundId::teleporter},
        {209, SoundId::wishing_room},
        {210, cloning},
        {305, intensive_care},
    };
    const auto found = sounds.find(room_type);
    return found == sounds.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace

RoomFurniture::RoomFurniture(int room_type, const RoomPlan& plan, int level)
    : room_type_(room_type), plan_(plan) {
    setAnchor({0, 0});
    spriteFrames().load(plan.sheet);
    for (const RoomPlan::Piece& piece : plan.pieces) {
        auto& sprite = add<Sprite>();
        sprite.setAnchor({0, 0});
        sprite.setZ(piece.order);
        sprite.setTag(piece.tag);
        sprite.setVisible(piece.rest);
        // One sprite for each piece, even for one hidden at rest; leaving any out would shift the
        // indices that setLevel, start and stop share with the plan.
        sprites_.push_back(&sprite);
    }
    // Stays null for the rescue machine, so later uses test it.
    if (room_type != rescuer_room) finery_ = &add<RoomLayer>();
    if (plan.hasWalls()) {
        spriteFrames().load("room/lights");
        light_ = &add<RoomLayer>();
        light_->show({{"lit_floor"}});
    }
    // Whoever works at a desk is behind it.
    if (finery_ && !plan.hasWalls()) finery_->setZ(plan.tiles * plan.tiles + 1);
    // Gives the sprites their first pictures and fills the finery, so it has to follow the making
    // of both.
    setLevel(level);
}

std::string RoomFurniture::framesNow(const RoomPlan::Piece& piece) const {
    // A noble_from of 0 means there is no noble picture. With 3, levels 1 and 2 use the plain name
    // and level 3 onwards the one with the prefix.
    return (piece.noble_from && level_ >= piece.noble_from ? "noble_" : "") + piece.frame;
}

void RoomFurniture::setLevel(int level) {
    level_ = level;
    for (std::size_t i = 0; i < sprites_.size(); ++i) {
        const RoomPlan::Piece& piece = plan_.pieces[i];
        // A moving piece rests on its first frame: "bed" with six frames shows "#bed0001", with
        // none "#bed".
        sprites_[i]->setImage("#" + framesNow(piece) + (piece.frames ? "0001" : ""));
    }
    if (finery_)
        finery_->show(RoomPlans::getInstance().finery(
            plan_.hasWalls() ? RoomFinery::inside : RoomFinery::on_desk, level, plan_.colour));
}

void RoomFurniture::playCure(bool on, int place) {
    const auto& groups = groupsOf(room_type_);
    if (place < 1 || groups.empty()) return;
    // The place does not matter here. Everything is stopped first, so that two different spirits
    // are not seen together, and the bounds of the draw fit the three groups in the table.
    if (room_type_ == wishing_room) {
        stopAllCureAni();
        if (on) start(groups[static_cast<std::size_t>(engine::random().between(0, 2))]);
        return;
    }
    // A place without a group is ignored, such as the fourth in room 107, which has three.
    if (place > static_cast<int>(groups.size())) return;
    on ? start(groups[static_cast<std::size_t>(place - 1)])
       : stop(groups[static_cast<std::size_t>(place - 1)]);
    if (room_type_ == care_room) {
        // The alarm must remain the last group in the table, as all groups before it are taken for
        // beds. If beds 1 and 2 are in use and 1 is stopped, it runs on; when 2 stops as well, it
        // ends.
        const auto& alarm = groups.back();
        const bool taken = std::any_of(groups.begin(), groups.end() - 1,
                                       [this](const Numbers& bed) { return isPlaying(bed); });
        if (taken != isPlaying(alarm)) taken ? start(alarm) : stop(alarm);
    }
}

void RoomFurniture::stopAllCureAni() {
    for (const auto& group : groupsOf(room_type_)) stop(group);
}

void RoomFurniture::lampsFollowWork(bool follow) {
    if (follow == lamps_follow_work_) return;
    lamps_follow_work_ = follow;
    showWork();
}

void RoomFurniture::showWork() {
    // Asks the sprites alone: the light uses the same tag for its fading and must not count as
    // work.
    const bool works = std::ranges::any_of(sprites_, [](const Sprite* one) { return one->running(playing); });
    const bool on = works || !lamps_follow_work_;
    // Switching on is immediate. Switching off waits two seconds, then tells the room through lit
    // and fades over 0.6 s.
    if (light_ && on != lamps_on_) {
        // Another patient may be at the door.
        light_->run(sequence(wait(on ? 0 : left_on_seconds), call([this, on] {
                                 if (lit) lit(on);
                             }),
                             fadeTo(lamp_seconds, on ? 255 : 0)),
                    playing);
        // Holds what was last asked for, not what is seen yet, so further calls during the wait do
        // not start it over.
        lamps_on_ = on;
    }
    hearWork(works);
}

// For as long as something moves.
void RoomFurniture::hearWork(bool works) {
    const auto sound = soundOf(room_type_);
    // Acts only on a change; otherwise each start of another place would begin the sound again.
    if (!sound || works == running(heard)) return;
    // Named with its class because the stop for groups hides the one for tags.
    if (!works) return Node::stop(heard);
    const auto hear = [this, sound = *sound] {
        // The middle of the room is turned into a screen point at every repeat, so the sound
        // follows the room when the view moves.
        SoundManager::getInstance().playInPassing(sound, toScreen({size().width / 2, size().height / 2}));
    };
    run(repeatForever(sequence(call(hear), wait(heard_again_after))), heard);
}

void RoomFurniture::start(const Numbers& numbers) {
    for (std::size_t i = 0; i < sprites_.size(); ++i) {
        const RoomPlan::Piece& piece = plan_.pieces[i];
        if (!std::ranges::count(numbers, piece.cure)) continue;
        // Moving pieces are shown. A still one swaps its state: hidden if it is seen at rest,
        // shown if it is not, so one picture can take the place of another during treatment.
        sprites_[i]->setVisible(piece.frames > 0 || !piece.rest);
        if (piece.frames == 0) continue;
        spriteFrames().load(plan_.sheet);
        sprites_[i]->run(
            repeatForever(animate(framesOf(framesNow(piece) + "%04d", frame_seconds, 1, piece.frames))),
            playing);
    }
    // After the loop, when all sprites of the group are running; lamps and sound are judged from
    // them.
    showWork();
}

void RoomFurniture::stop(const Numbers& numbers) {
    for (std::size_t i = 0; i < sprites_.size(); ++i) {
        const RoomPlan::Piece& piece = plan_.pieces[i];
        if (!std::ranges::count(numbers, piece.cure)) continue;
        sprites_[i]->stop(playing);
        // Undoes the swap made by start, whatever the piece showed meanwhile.
        sprites_[i]->setVisible(piece.rest);
    }
    showWork();
}

bool RoomFurniture::isPlaying(const Numbers& numbers) const {
    // One moving piece is enough. A group of still pieces never counts as playing, even while its
    // pictures are swapped.
    for (std::size_t i = 0; i < sprites_.size(); ++i) {
        if (std::ranges::count(numbers, plan_.pieces[i].cure) && sprites_[i]->running(playing)) return true;
    }
    return false;
}

void RoomFurniture::showTag(int tag, bool shown) {
    // A plan without a piece of that tag is left alone.
    if (Node* const piece = find(tag)) piece->setVisible(shown);
}

void RoomFurniture::MartialArtsRoom(bool inside) {
    if (room_type_ != witch_doctor) return;
    // The two pieces take turns, so exactly one is asked to show at a time.
    showTag(149, !inside);
    showTag(250, inside);
}

void RoomFurniture::showFurniture(bool shown) {
    if (room_type_ != acupuncture_room) return;
    for (const int tag : {10039, 10044, 10049}) showTag(tag, shown);
    // These wait for the next treatment.
    for (const int tag : {10045, 10048}) showTag(tag, false);
}
