#pragma once

#include <string>

// Visits another hospital, unless the own one can't be left alone now: the player is told why.
void setOut(const std::string& player_id, const std::string& name);
