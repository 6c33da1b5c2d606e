// What many share for a time begins and ends for all of them at once. Features that hold such an occasion
// hear of it here (`.holds`), and ask `world.almanac` for everything else.
#pragma once

#include <cstdint>
#include <filesystem>

#include "server/world.h"

namespace server {

class Occasions {
 public:
    // The almanac's file is read anew when it has changed. When something is wrong with it, the log says
    // what, and the last good one stays, also for a server that starts with the wrong one.
    Occasions(World& world, std::filesystem::path file);

    // Before anybody asks for something: whoever comes first after an end finds everything settled. What
    // ended while no server ran is settled as well. True when it has looked: unless that time is remembered,
    // the next server tells all of it again.
    bool look();

 private:
    // What began or ended while no server ran, or the computer slept, does so now, each in its turn: the town
    // has raced, and its members have their prizes.
    void makeUp(bool is_changed);
    // True when it has changed since the server started.
    bool readFile();
    void rememberBegun();
    // Says when something changes next.
    std::int64_t tellFeatures(bool is_changed);

    World& world_;
    const std::filesystem::path file_;
    std::filesystem::file_time_type read_{};
    std::int64_t next_look_ = 0;
};

}  // namespace server
