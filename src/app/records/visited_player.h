#pragma once

#include <string>

#include "app/records.h"
#include "data/unions.h"

// Whose hospital is on show during a visit.
struct VisitedPlayer {
    static constexpr Reset reset = Reset::session;
    std::string player_id = "7";
    std::string player_name = "其他医院";
    // The union that the player belongs to, or nothing.
    std::string union_id = {};
    UnionBadge union_badge = {};
    int union_level = 1;
};

// Whose hospital is on show, at any time.
const std::string& playerOnShow();
// The level of the union to which they belong, which makes their staff better.
int unionLevelOnShow();
