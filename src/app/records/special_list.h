#pragma once

#include <array>
#include <map>
#include <string>

#include "app/records.h"
#include "engine/geometry.h"

// Where on the map something waits for the special cleaner, by its id.
struct special_list {
    static constexpr Reset reset = Reset::session;

    enum Kind { fires, sleeping_patients, fart_clouds, slipped_patients, scared_patients, rubbish, kinds };
    std::array<std::map<std::string, engine::Point>, kinds> places;
};
