#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

struct ResearchRow;

// The hospital's research: each treatment room has a line of levels, and one level at a time is worked on.
// The server keeps all of it; this asks for what the player wants, and for the new level when the time is up.
class Research : public SessionModule<Research> {
 public:
    // Once in a game session, before anybody asks for the time.
    void begin();

    struct Line {
        enum class State { open, closed, running, top };
        State state;
        const ResearchRow* reached;
        const ResearchRow* next;  // null at the top
    };
    // In the order of their rooms; none until the server has told.
    std::vector<Line> lines() const;
    std::optional<Line> line(int room_type) const;
    // Whether it has found out how such a room treats anybody.
    bool isRoomOfUse(int room_type) const;
    // What it takes before such a room treats anybody; null when it does, or will soon. And the same in
    // words.
    const ResearchRow* lackedBy(int room_type) const;
    std::string neededFor(int room_type) const;
    // The levels that are reached, by room type.
    const std::map<int, int>& getLines() const { return reached_; }

    // The level that the present research began from, or null.
    const ResearchRow* getLevel() const;
    int secondsLeft() const;
    // What it takes to have it at once.
    int neededGems() const;

    // --- What the player does

    // Begins the next level. While another one is in work, its end is offered with it.
    void updateResearch(const ResearchRow& from);
    void beginForGems();
    void cancelResearch();
    // A book has been read, and so many seconds are left.
    void setLevel(int left);

    // A line, or what is in work.
    engine::Signal<> changed;
    // A new level has been reached.
    engine::Signal<const ResearchRow&> done;

 private:
    struct Running {
        int from = 0;
        std::int64_t ends = 0;
    };

    void onResearchInfo(const Value& answer);
    void onResearchCreate(const Value& answer);
    void onResearchCancel(const Value& answer);
    void onResearchActive(const Value& answer);
    void answered(const Value& answer);
    void run(const Value& from, const Value& ends);
    void tick();

    std::map<int, int> reached_;
    std::optional<Running> running_;
    // When the server is asked for the new level.
    std::int64_t due_ = 0;
    std::vector<engine::Registration> listening_;
};
