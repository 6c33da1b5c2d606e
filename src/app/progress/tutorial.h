#pragma once

#include <string_view>

#include "engine/registration.h"
#include "framework/session.h"
#include "net/interfaces/tutorial.h"

struct GuideRow;

// Something that the tutorial wants done, as its table has it, and the type of the room that it is about.
struct TutorialTask {
    std::string_view what;
    int room = 0;
    friend bool operator==(const TutorialTask&, const TutorialTask&) = default;

    // What is said about it; null for nothing.
    const GuideRow* step() const;
};

// The tutorial: three rooms with somebody in each, the first cure, and a name for the hospital. It keeps no
// script, but looks at what is still missing: the player may do things in any order, leave and come back.
class Tutorial final : public SessionModule<Tutorial>, public interfaces::Tutorial {
 public:
    Tutorial();

    // What comes next: "build", "place" or "door" for a room, "cancel" for one that nobody has asked for,
    // "wait" for the builders, "recruit" and "assign" for whoever works in it, "open" if the player has
    // closed the hospital, and "cure" at the end. Nothing while there is no hospital to look at.
    TutorialTask next() const;
    // The first cure comes before the name, and whoever thinks about that for long is not done with it.
    static bool asksForName();
    // The server remembers the last step that was reached.
    void reach(int step);

    bool isOver() override;
    bool isPast(int trigger) override;
    void reachStepOf(int trigger) override;
    void goOnFrom(int step) override;
    long long coinsNeeded() override;
    bool asksToBuild(int room_type) override;
    // Whether the first rooms need more people of this job than are free.
    static bool asksFor(int job);

 private:
    int step_ = -1;  // nothing is known yet
    engine::Registration interface_, cures_;
};
