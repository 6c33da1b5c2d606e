#pragma once

#include <algorithm>
#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// What asks for a tap around the hospital, what matters most first.
enum class Herald {
    hospital_name,  // there is none yet, and the nurse's hand points at the sign
    film_reward,    // the film has just ended, and the player was told where it waits
    new_function,   // its words go within seconds
    call,           // somebody on the phone
    reward,         // of the quest
    greeting,
    goal_reward,
    server_gift,
    letters,
    reports,   // why patients left
    staff,     // somebody could wear something more, or read until the next star
    research,  // one could begin
    new_room,
    new_button,
    patient_gift,
    day_present,
    daily_quests,
    free_spin,
    union_letters,
    race_prizes,
    season_pass,
    card_gift,
    season,
    chat,
    offers,
    film,
};

// One rule for all marks, bells and signs that bounce: only the three that matter most are seen at once, and
// the next one comes when one of them has been heard. Whoever speaks meanwhile counts as one. So those that a
// tap answers stand before those that may ask for long, and what leads to something leads there without its
// mark, too. During the first steps only the nurse's hand points at something.
//
//     Heralds::getInstance().show(Herald::letters, sign, unread > 0);
class Heralds : public SessionModule<Heralds> {
 public:
    Heralds();
    // `sign` is shown while it `asks`, in its turn.
    void show(Herald what, engine::Node& sign, bool asks);
    // In sight or not.
    bool isAsking(Herald what) const { return std::ranges::count(asking_, what, &Sign::what) > 0; }

 private:
    static int most();
    void arrange();

    struct Sign {
        Herald what;
        engine::Handle<> node;
    };
    // Those that ask, in the order of their weight.
    std::vector<Sign> asking_;
    int most_ = 0;
    engine::Registration looking_;
};
