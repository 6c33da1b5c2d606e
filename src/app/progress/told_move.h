#pragma once

#include <string>

// Whom the player was last advised to move to another room. This device remembers it, so that two who would
// bring about as much don't take turns.
std::string toldToMove();
void tellToMove(const std::string& member_id);
// Whoever leaves a colleague where they are has a reason, and hears no more of it for a day.
bool wasToldToday(const std::string& member_id);
