/*
 * Turns a head's number into the name of its picture, and finds the achievement that carries this
 * name. Both ways rest on the same numbering, so a change to it also changes which achievement
 * unlocks a head.
 */
#include "data/faces.h"

#include <algorithm>
#include <array>

#include "data/quests.h"

namespace {

constexpr int for_everybody = 3;

// The pictures have their numbers in another order here and there.
int pictureNumber(int head) {
    constexpr int first = 94;
    // By place from head 94 on: head 94 has picture 92 instead of 91, and head 98 has 97 instead
    // of 95. From head 101 on, the plain difference of 3 holds again.
    constexpr std::array swapped = {92, 91, 93, 94, 97, 96, 95};
    const int place = head - first;
    return place >= 0 && place < static_cast<int>(swapped.size()) ? swapped[place] : head - for_everybody;
}

}  // namespace

std::string fileOfHead(int head) {
    const std::string file = "avatar_";
    if (head <= 1 || head > heads) return file + "default.png";
    if (head <= for_everybody) return file + "default_" + std::to_string(head - 1) + ".png";
    const std::string number = std::to_string(pictureNumber(head));
    // Filled up to three digits, so head 4 gives avatar_001.png. With more than 999 pictures the
    // unsigned subtraction would wrap around.
    return file + std::string(3 - number.size(), '0') + number + ".png";
}

const AchievementRow* achievementOfHead(int head) {
    if (head <= for_everybody || head > heads) return nullptr;
    const auto all = AchievementRow::all();
    const auto found = std::ranges::find_if(
        all, [file = fileOfHead(head)](const auto& row) { return row.avatar_img == std::string_view(file); });
    return found == all.end() ? nullptr : &*found;
}
