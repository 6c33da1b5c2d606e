/*
 * Turns names and numbers into what the screen shows: shortened names and the paths of pictures.
 */
#include "app/display.h"

#include <functional>

#include "data/faces.h"
#include "framework/text.h"

std::string getShortName(std::string_view name, int maxWidth, std::optional<int> cutWidth) {
    if (utf8width(name) <= maxWidth) return std::string(name);
    // With a limit of 10 and no cutWidth, twelve letters become seven and the three dots, 10 wide
    // again.
    return subUtf8(name, cutWidth.value_or(maxWidth - 3)) + "...";
}

std::string headPicture(int head) {
    return "achievement/achieve_avatar/" + fileOfHead(head);
}

std::string housePicture(const std::string& player, bool awake) {
    constexpr std::size_t houses = 12;
    // The remainder runs from 0 to 11, the pictures from 1 to 12.
    const auto number = 1 + std::hash<std::string>()(player) % houses;
    return "union/house_" + std::to_string(number) + (awake ? ".png" : "_asleep.png");
}
