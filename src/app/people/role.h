#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "app/devices/balance_car.h"
#include "app/people/carried_marks.h"
#include "app/people/head_sign.h"
#include "app/people/over_head.h"
#include "app/people/person_drawings.h"
#include "app/people/player_touches.h"
#include "app/people/poses.h"
#include "app/people/study_mark.h"
#include "app/placing/placing_drag.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "hospital/person.h"

// The picture of one person who is on the screen. It is told where the person stands, what it does and how it
// feels, and sees to the rest: that legs move as far as the body does, and that nobody jumps.
//
// It stands on its feet, in the middle of its lower edge, and is as large as what a finger has to hit.
class Role : public engine::Node {
 public:
    // What it stands on: the map, or the floor of a room.
    struct Standing {
        engine::Node* floor = nullptr;
        engine::Point position;  // on this floor
        int z = 0;
        engine::Point on_map;  // the same place, as a point of the map
    };

    Role(hospital::Id who, int model, std::shared_ptr<PersonDrawings> looks, const PlayerTouches& touches);

    hospital::Id who() const { return who_; }
    int model() const { return model_; }
    // Once a frame. `walked` is how far somebody can have come since the last one.
    void follow(const Pose& pose, const Standing& standing, float walked);
    // What it wants to show over its head, or how much is done; `size` against the map.
    void feel(const HeadSigns& signs, hospital::Step now, std::optional<float> progress, float size = 1);
    // The skill that it learns, by its room type, and for how many seconds yet. 0 for none.
    void learn(int room_type, int seconds_left);
    void carry(const Carried& carried);
    // Has something to say: this picture stands beside its head. Empty for nothing.
    void say(const std::string& picture);
    // An effect has the place over its head for so many seconds.
    void coverHead(double seconds);
    // Rides on a balance car of this type; 0 for none.
    void ride(int car, hospital::Facing facing);
    // A bubble has the place over its head for as long as it stands there.
    void coverHead(engine::Node& bubble) { covered_by_ = bubble; }
    // Is well again, or has helped: stays for a moment in joy, and then hurries after its feet.
    void rejoice(double seconds = 1.5);
    // The player asks who waits for a room.
    void playBlink();
    // Waits for the player to put it somewhere.
    void waitInHand(bool waits);
    // A finger has it.
    bool isHeld() const { return held_; }

    // Its body alone, without what stands around it.
    engine::Sprite& figure() const { return sp_; }
    // The middle of its head's upper edge, or its hat's, for what appears there.
    engine::Point top() const;
    bool hit(engine::Point local) const override;

 private:
    bool hitsSign(engine::Point local) const;
    void tellSight() const;
    // Where something of this size stands over its head, or beside it; or first below its feet.
    void holdUp(engine::Node& over, engine::Size size, bool below = false);
    engine::Point belowFeet(engine::Size size, float apart) const;
    bool isBehindFurniture(engine::Point local) const;
    bool isWanted() const;
    engine::Point leap(const Standing& standing, float leapt);
    engine::Point catchUp(const Standing& standing, float walked, bool stays);
    void play(const Pose& pose, float way);
    void castShadow(std::string_view picture);
    void trail(const Pose& pose);
    bool touched(const engine::Touch& touch) override;
    void tapped();
    void tappedSign(int shown);
    // It feels the finger.
    void hop();
    void dragged(const engine::Touch& touch);
    // Whoever works here is taken up by a finger that rests on it. Others move the map wherever they come
    // down, unless the player has just been asked to take somebody.
    void feelFor(const engine::Touch& touch);
    void lift(engine::Touch touch);
    void showFit();

    const hospital::Id who_;
    const int model_;
    const std::shared_ptr<PersonDrawings> looks_;
    const PlayerTouches& touches_;
    // Where a finger finds its body, also when its room draws it.
    engine::Node& reach_;
    engine::Sprite& sp_;
    OverHead& over_head_;
    SignCycle signs_;
    // Which of the places around its head that has.
    int held_up_ = 0;
    engine::Handle<CarriedMarks> marks_;
    engine::Handle<StudyMark> study_;
    engine::Handle<RiddenCar> car_;
    engine::Handle<engine::Sprite> said_;
    std::string says_;
    engine::Handle<engine::Sprite> shadow_;
    // Behind somebody who hurries, and whether it is drawn from behind.
    engine::Handle<engine::Sprite> streak_;
    bool streak_away_ = false;

    // Where it was seen last, and how far that still is from where it belongs: rooms put people on their
    // places, and they walk there.
    engine::Point seen_, behind_;
    bool is_new_ = true, is_drawn_ = false, stands_ = false;
    // The way it looked last.
    hospital::Facing facing_ = hospital::Facing::down_x;
    // As high as all frames of what it does, so that nothing over its head bobs while it walks.
    float height_;
    // Of what it does.
    std::optional<SoundId> sound_;
    // What its legs have done, in rounds.
    float stride_ = 0;

    // The sign over its head on which a finger came down; 0 for what it learns.
    std::optional<int> touched_sign_;
    double covered_until_ = 0, rejoices_until_ = 0;
    engine::Handle<> covered_by_;

    // While the player places it: the arrows under its feet, the hand that points at it until a finger comes,
    // and whether one holds it.
    engine::Handle<engine::Sprite> arrows_, hand_;
    PlacingDrag drag_;
    bool held_ = false;
    // Taken from what it was doing; until then, the time that a finger has to rest on it.
    bool lifted_ = false;
    // It waited in vain and goes by itself: until then, whoever comes late still catches it.
    double caught_until_ = 0;
    engine::Registration resting_;

    // Where it leapt out of a room from, and when.
    engine::Point leap_;
    double leapt_at_ = -1;
};

// Where one sees somebody who is outside the rooms: in a crowd, people stand beside their places. Nothing for
// whoever isn't in view, or hangs from a finger.
std::optional<engine::Point> seenAt(const engine::Node& map, hospital::Id who);
