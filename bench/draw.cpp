// How long a frame takes to draw: a full background, 300 people on it and the counters above them.
#include <cmath>
#include <memory>
#include <string>

#include "engine/canvas.h"
#include "engine/font.h"
#include "figure.h"

using namespace engine;

namespace {

// Paints the ground and one person into images once, at the scale of the case, and then times
// frames that only put these images together. Each frame lays down the ground, the people over it
// and a counter on top, in this order, since later pictures cover earlier ones. The cases differ
// in size, zoom and number of people, so their costs can be told apart.
Image painted(Size size, float scale, void (*paint)(Canvas& canvas)) {
    Canvas canvas;
    // Rounded up so that no edge is cut off: at scale 1.6875 a person 44 wide needs 74.25 pixels
    // and gets 75. The clear colour is fully transparent, so the ground shows around the figure.
    canvas.begin(static_cast<int>(std::ceil(size.width * scale)),
                 static_cast<int>(std::ceil(size.height * scale)), scale, {0, 0, 0, 0});
    paint(canvas);
    return Image(canvas.pixels(), scale, size, {});
}

void paintGround(Canvas& canvas) {
    // 30 by 20 tiles of 32 fill the 960 x 640 image exactly.
    for (int x = 0; x < 30; ++x) {
        for (int y = 0; y < 20; ++y) {
            const Color tile = (x + y) % 2 ? Color{243, 234, 216, 255} : Color{239, 227, 204, 255};
            canvas.rectangle({}, {x * 32.f, y * 32.f, 32, 32}, tile);
        }
    }
}

void paintPerson(Canvas& canvas) {
    constexpr Color edge{67, 64, 94, 255};
    canvas.roundedRectangle({}, {4, 0, 36, 10}, 5, {43, 43, 74, 51});
    canvas.roundedRectangle({}, {10, 4, 24, 30}, 9, edge);
    canvas.roundedRectangle({}, {11.5f, 5.5f, 21, 27}, 8, {111, 207, 122, 255});
    canvas.roundedRectangle({}, {5, 28, 34, 34}, 16, edge);
    canvas.roundedRectangle({}, {6.5f, 29.5f, 31, 31}, 15, {255, 220, 190, 255});
}

struct Case {
    const char* name;
    int width, height;
    // How far the map is zoomed in.
    float zoom;
    int people;
    double mark;
};

double millisecondsAFrame(const Case& round) {
    // The height alone decides: 640 gives 1, and 1080 gives 1.6875.
    const float scale = static_cast<float>(round.height) / 640;
    const Image ground = painted({960, 640}, scale, paintGround);
    const Image person = painted({44, 64}, scale, paintPerson);
    Fonts fonts(scale);
    Canvas canvas;
    int frame = 0;
    return bestOf(5, 50, [&] {
        canvas.begin(round.width, round.height, scale);
        const Transform map{round.zoom, 0, 0, round.zoom, 0, 0};
        canvas.image(map, ground);
        for (int i = 0; i < round.people; ++i) {
            // Spreads the people without chance, so every run draws the same. Person 12 begins at
            // x = 1164 % 920 = 244 and y = 636 % 590 = 46; x grows by one each frame and starts
            // again at 0 after 919.
            const auto x = static_cast<float>((i * 97 + frame) % 920), y = static_cast<float>(i * 53 % 590);
            canvas.image(map * Transform{1, 0, 0, 1, x, y}, person);
        }
        // The number changes with each frame, so its text is never the one just drawn.
        const ImagePtr money = fonts.draw(std::to_string(128400 + frame), {.size = 20, .outline = 1.5f});
        // Placed without the map's transform, so zooming neither moves nor scales it.
        canvas.image({1, 0, 0, 1, 600, 600}, *money);
        ++frame;
    });
}

}  // namespace

int main(int, char**) {
    constexpr Case rounds[] = {{"drawing 300 people on a full background, 960 x 640", 960, 640, 1, 300, 6},
                               {"drawing the background alone", 960, 640, 1, 0, 0},
                               {"drawing 300 people, zoomed in", 960, 640, 1.3f, 300, 0},
                               {"drawing 300 people, zoomed out", 960, 640, 0.8f, 300, 0},
                               {"drawing 300 people, 1920 x 1080", 1920, 1080, 1, 300, 0}};
    for (const Case& round : rounds) figure(round.name, millisecondsAFrame(round), "ms", round.mark);
    return verdict();
}
