#pragma once

#include <utility>

enum class RoomLack;

// The room without which nobody is cured who has this disease, and what that lacks: nothing while none comes.
std::pair<int, RoomLack> lackBefore(int disease);
// Leads there, else to the upgrade by which most of them are cured. False where neither would help.
bool leadToCure(int disease);
