// What it costs to pan over the hospital's grounds with all that stands on them. With the name of a picture,
// and perhaps the number of a scene, it shows the whole of them instead: bench_map grounds.png 1003
#include <cmath>
#include <cstdlib>
#include <string>

#include "app/application.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/map/tile_mgr.h"
#include "data/table.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/stage.h"
#include "figure.h"
#include "shell/desktop.h"

namespace {

// The first is the size of the full picture and also the stretch of map that the panning is
// reckoned in; the second is the size of an ordinary window.
constexpr engine::Size whole{3072, 1536}, part{960, 640};

void setUp() {
    engine::stage().setScene(engine::make<engine::Node>());
    // The scene must be there before it can adopt the map, and the map must be finished before its
    // plan is handed to the tiles. The frames in between last no time, so they move the loading on
    // but not the clock.
    engine::stage().scene().adopt(MapMgr::getInstance().begin());
    while (!MapMgr::getInstance().getIsMapInitFinish()) engine::engine().frame(0);
    TileMgr::getInstance().begin(MapMgr::getInstance().plan(), "1", engine::random());
    ObjectsLoader::getInstance().begin();
}

void draw(engine::Canvas& canvas, engine::Size size) {
    canvas.begin(static_cast<int>(size.width), static_cast<int>(size.height));
    engine::engine().draw(canvas);
}

// Gives the exit code of the program: 0 if the picture was written, 1 if not.
int savePicture(const char* file, int scene) {
    MapMgr::getInstance().setMap(scene);
    ObjectsLoader::getInstance().changeObject(scene);
    // After this the scene gets 20 frames of 0.1 seconds, two seconds of its own time, to settle
    // before it is drawn once.
    MapMgr::getInstance().moveToFocus({whole.width / 2, whole.height / 2});
    for (int frame = 0; frame < 20; ++frame) engine::engine().frame(0.1);
    engine::Canvas canvas;
    draw(canvas, whole);
    return canvas.savePng(file) ? 0 : 1;
}

// Milliseconds a frame, on a way through all corners of the map.
double pan(bool draws) {
    engine::Canvas canvas;
    constexpr int frames = 600;
    int frame = 0;
    return bestOf(3, frames, [&] {
        // One full turn in 600 frames. The counter runs on from try to try, so each try begins at
        // the same point of the way.
        const float way = static_cast<float>(frame++) * 6.2832f / frames;
        // A figure of eight between 0.1 and 0.9 of the width and height. At frame 75 the cosine is
        // 0.71 and the sine of twice the angle is 1, which gives about {2405, 1382}; at frame 150
        // both are about 0, and the view is back in the middle.
        MapMgr::getInstance().moveToFocus(
            {whole.width * (0.5f + 0.4f * std::cos(way)), whole.height * (0.5f + 0.4f * std::sin(way * 2))});
        engine::engine().frame(1.0 / 60);
        if (draws) draw(canvas, part);
    });
}

}  // namespace

int main(int count, char** words) {
    engine::Engine engine({.size = count > 1 ? whole : part, .resources = {GAME_RESOURCES, GAME_ART}});
    loadTables(GAME_RESOURCES "/data");
    DesktopShell shell({});
    Application application(shell, {.messages = *Protocol::load(GAME_RESOURCES)});
    setUp();
    // With a picture asked for, nothing is measured. Scene 1001 is shown if no number is given.
    if (count > 1) return savePicture(words[1], count > 2 ? std::atoi(words[2]) : 1001);

    const std::size_t number = MapMgr::getInstance().getMap()->childCount();
    require(number > 100, "the grounds are empty");
    const std::string things = "panning over " + std::to_string(number) + " things";
    figure((things + ", a frame not drawn").c_str(), pan(false), "ms", 0.05);
    // The wheel turns on from where the last round left it, not from the first zoom. That is why
    // the caption reads the scale back after the panning instead of working it out from the steps.
    for (const int steps : {0, -4, 10}) {
        engine::engine().wheel(static_cast<float>(steps), {480, 320});
        const double drawn = pan(true);
        char zoom[40];
        std::snprintf(zoom, sizeof zoom, "  a frame drawn at zoom %.2f", app().MapScale);
        figure(zoom, drawn, "ms", 16);
    }
    return verdict();
}
