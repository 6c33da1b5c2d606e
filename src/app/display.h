#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "engine/geometry.h"

// A name as it fits: letters are 1 wide, every other character 2. One that is wider than `maxWidth` is
// cut at the character that reaches `cutWidth`, or three before the limit, and ends with "...".
std::string getShortName(std::string_view name, int maxWidth, std::optional<int> cutWidth = {});

// The colours that a player can give to the name of a member of the staff, by their numbers from 1.
inline constexpr std::array<engine::Color, 4> name_colors = {
    {{176, 95, 0, 255}, {24, 123, 207, 255}, {25, 164, 11, 255}, {226, 51, 51, 255}}};

// The picture of a player's head, by the number that players have for it (data/faces.h).
std::string headPicture(int head);

// The little hospital that stands for another player's: everybody keeps theirs. Without somebody awake in it,
// it sleeps.
std::string housePicture(const std::string& player, bool awake = true);
