// What a frame costs without drawing: a thousand nodes with actions running. And how soon the first one is
// seen.
#include "engine/action.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/node.h"
#include "engine/stage.h"
#include "figure.h"

int main(int, char**) {
    const auto start = Stopwatch::now();
    engine::Engine engine({.resources = {GAME_RESOURCES, GAME_ART}});
    loadLayout(engine::stage().scene(), "ui/kit_sheet.layout");
    engine::Canvas canvas;
    canvas.begin(960, 640, 1, {174, 217, 130, 255});
    engine.draw(canvas);
    figure("the engine's start to its first frame", milliseconds(start), "ms", 500);

    engine::stage().setScene(engine::make<engine::Node>());
    for (int i = 0; i < 1000; ++i) {
        engine::stage().scene().add<engine::Node>().run(repeatForever(sequence(
            engine::moveBy(0.7, {30, 0}), engine::moveBy(0.7, {-30, 0}).eased(engine::Ease::sineInOut))));
    }
    figure("a frame of 1,000 moving nodes, not drawn", bestOf(10, 1000, [&] { engine.frame(1.0 / 60); }),
           "ms", 0.1);
    return verdict();
}
