/*
 * Draws a plate with a name on it where a picture is wanted: the words first, as an image of their
 * own, then two rounded rectangles and the words on top.
 */
#include "engine/stand_in.h"

#include "engine/canvas.h"
#include "engine/font.h"

namespace engine {

std::unique_ptr<Image> standIn(const std::string& name, float scale) {
    constexpr Size size{120, 48};
    constexpr Color edge{67, 64, 94, 255}, paper{255, 247, 234, 255};
    const TextStyle style{
        .size = 11, .color = edge, .align = Align::center, .verticalAlign = VerticalAlign::middle};
    std::string lines = name;
    // Each slash gets a line break after it: "effect/walk" turns into "effect/" above "walk". The
    // index ends up behind the break, so that no slash is found twice.
    for (std::size_t i = 0; (i = lines.find('/', i)) != std::string::npos; ++i) lines.insert(++i, 1, '\n');
    const ImagePtr words = Fonts(scale).draw(lines, style, {size.width - 8, size.height});

    Canvas canvas;
    canvas.begin(static_cast<int>(size.width * scale), static_cast<int>(size.height * scale), scale,
                 {0, 0, 0, 0});
    canvas.roundedRectangle({}, {0, 0, size.width, size.height}, 8, edge);
    canvas.roundedRectangle({}, {2, 2, size.width - 4, size.height - 4}, 6, paper);
    canvas.image({1, 0, 0, 1, 4, 0}, *words);
    return std::make_unique<Image>(canvas.pixels(), scale, size, Point{});
}

}  // namespace engine
