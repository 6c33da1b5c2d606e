#include "app/display.h"

#include "data/faces.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "framework/text.h"

namespace {

constexpr engine::Size design{960, 640};

}  // namespace

std::string getShortName(std::string_view name, int maxWidth, std::optional<int> cutWidth) {
    if (utf8width(name) <= maxWidth) return std::string(name);
    return subUtf8(name, cutWidth.value_or(maxWidth - 3)) + "...";
}

std::string headPicture(int head) {
    return "achievement/achieve_avatar/" + fileOfHead(head);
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
