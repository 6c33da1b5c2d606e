// Whether new rooms were worth it: once each has been open for a few minutes, copies of the hospital live an
// hour with and without it. So whatever else has changed meanwhile counts for both.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/advisor/complaints.h"

class NewRooms {
 public:
    void opened(int type);
    // Once a second: what there is to tell of them, until that has been told.
    std::vector<TalkEvent> look();
    void isTold(const TalkEvent& message);
    // What was told, in words; empty when that was another day.
    std::string brought(const TalkEvent& message) const;

 private:
    struct Verdict {
        int talk = 0, text = 0;
        std::string names = {};  // how much more, or another room
    };
    struct Room {
        int seconds = 0;
        std::optional<Verdict> verdict = {};
    };
    static std::optional<Verdict> judge(int type);

    // By their type: of each, the last one counts.
    std::map<int, Room> rooms_;
    std::map<int, Verdict> told_;
};
