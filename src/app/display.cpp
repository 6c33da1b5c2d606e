#include "app/display.h"

#include <array>

#include "engine/engine.h"
#include "engine/stage.h"
#include "framework/text.h"

namespace {

constexpr engine::Size design{960, 640};

// Pictures of heads have their numbers in another order here and there.
int pictureNumber(int head) {
    constexpr int first = 94;
    constexpr std::array swapped = {92, 91, 93, 94, 97, 96, 95};
    const int place = head - first;
    return place >= 0 && place < static_cast<int>(swapped.size()) ? swapped[place] : head - 3;
}

}  // namespace

std::string getShortName(std::string_view name, int maxWidth, std::optional<int> cutWidth) {
    if (utf8width(name) <= maxWidth) return std::string(name);
    return subUtf8(name, cutWidth.value_or(maxWidth - 3)) + "...";
}

std::string headPicture(int head) {
    const std::string picture = "achievement/achieve_avatar/avatar_";
    if (head <= 1 || head > heads) return picture + "default.png";
    if (head <= 3) return picture + "default_" + std::to_string(head - 1) + ".png";
    const std::string number = std::to_string(pictureNumber(head));
    return picture + std::string(3 - number.size(), '0') + number + ".png";
}

engine::Point adapterPoint(engine::Point point, ScreenAnchor anchor) {
    const engine::Size screen = engine::stage().size();
    const int column = static_cast<int>(anchor) % 3, row = static_cast<int>(anchor) / 3;
    return {point.x + (screen.width - design.width) * static_cast<float>(column) / 2,
            point.y + (screen.height - design.height) * static_cast<float>(2 - row) / 2};
}

float adapterFixWidthX() {
    return engine::stage().size().width / design.width;
}
