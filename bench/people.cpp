// What 200 people cost who walk over the screen, with their signs: to follow them, and to draw them.
#include <iterator>
#include <utility>

#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/people/role_pictures.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/table.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "figure.h"
#include "lone_game.h"

using namespace engine;

int main(int, char**) {
    LoneGame game;
    Node& map = stage().scene().adopt(MapMgr::getInstance().begin());
    while (!MapMgr::getInstance().getIsMapInitFinish()) game.engine.frame(1.0 / 60);
    map.setScale(1);
    // The map's position is that of its middle, so the way from the tile {40, 40} to that middle
    // is added to the middle of the window. This puts the tile at {480, 320}, and holds for scale
    // 1, as set above.
    map.setPosition(Point{480, 320} + Point{map.size().width / 2, map.size().height / 2} -
                    middleOf({40, 40}, map.size().width));

    // Both may stay empty: the hospital just holds the people here, and its own step is never
    // called.
    const Tiles ground;
    const Walkways walkways;
    hospital::Hospital hospital(ground, walkways, 1);
    constexpr int people = 200, models[] = {300600, 301000, 301400, 302000, 303300, 303600, 3001, 4001, 5001};
    for (int i = 0; i < people; ++i) {
        const int model = models[i % std::size(models)];
        // Ten rows of 20, two tiles apart. Person 45 gets model 300600, as 45 % 9 is 0, and stands
        // at {33, 36}.
        const Tile tile{28 + i % 20, 32 + i / 20 * 2};
        auto& person = hospital.people.add(
            {.kind = model > 10000 ? hospital::Kind::patient : hospital::Kind::doctor, .model = model});
        person.walker = {.from = tile, .tile = tile + Tile{1, 0}, .moving = true};
        // Every third person, if a patient, has 5 instead of 50 for the first need, so that not
        // all of them look alike.
        if (person.isPatient()) hospital.patient(person.id) = {.needs = {i % 3 ? 50 : 5, 50, 50}};
    }
    RolePictures pictures(map, nullptr);
    Canvas canvas;
    const auto follow = [&] {
        ++hospital.now;
        // There and back.
        for (auto& person : hospital.people) {
            hospital::Walker& walker = person.walker;
            // Whoever is still on the way is left alone. Otherwise the two ends are swapped and a
            // new walk of 24 steps begins: set off at 48, arrive at 72.
            if (hospital.now < walker.arrives) continue;
            std::swap(walker.from, walker.tile);
            walker.set_off = hospital.now, walker.arrives = hospital.now + 24;
        }
        pictures.follow(hospital);
        game.engine.frame(1.0 / 60);
    };
    // Five rounds ahead of the measurement, each with the sprite frames finished, so that
    // first-time loading does not count as following.
    for (int i = 0; i < 5; ++i) follow(), spriteFrames().finish();
    require(pictures.count() == people, "not everybody is on the screen");
    figure("following 200 people on the screen", bestOf(5, 100, follow), "ms", 0.5);
    figure("the same, drawn, 960 x 640",
           bestOf(5, 100,
                  [&] {
                      // Following is part of this figure as well; what drawing alone costs is the
                      // difference from the one above.
                      follow();
                      canvas.begin(960, 640, 1);
                      game.engine.draw(canvas);
                  }),
           "ms", 4);
    return verdict();
}
