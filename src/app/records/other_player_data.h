#pragma once

#include <string>

#include "app/records.h"

// Whose hospital is on show during a visit.
struct other_player_data {
    static constexpr Reset reset = Reset::session;
    std::string player_id = "7";
    std::string player_name = "其他医院";
    std::string player_kid;
};

// Whose hospital is on show, at any time.
const std::string& playerOnShow();
