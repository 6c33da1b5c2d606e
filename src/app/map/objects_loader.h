#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/map/entry_building.h"
#include "data/map/tile.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "engine/sprite.h"
#include "framework/session.h"

namespace engine {
struct MapObject;
}

// Sets up what stands on the hospital's grounds and is never built: the fence, the trees and benches, and the
// buildings through which the features are entered. They are only seen: where people walk and what can be
// built is up to the tiles.
class ObjectsLoader : public SessionModule<ObjectsLoader> {
 public:
    // Once in a game session, when it is known which scene the hospital wears.
    void begin();
    // The look of another scene.
    void changeObject(int scene);
    engine::Signal<> scene_changed;
    // The picture of a building as the scene has it: where snow lies, most have some on their roofs.
    std::string inScene(const std::string& picture) const;

    // The building that stands for a feature, by its group in the map's plan, for the feature to take over.
    // Of several of a kind, the number that the feature has for it. Null when the map has none.
    EntryBuilding* building(std::string_view group, int number = 1) const;

 private:
    void initWalls();
    void initWallPillars();
    void initObjectsByTable();
    void initTime();
    void initBuildings();
    void updateBuildings();
    void showNames(bool shown);
    void keepNamesClear();

    // What changes its look with the scene: the frame is the same in every scene's sheets.
    struct Piece {
        engine::Handle<engine::Sprite> sprite;
        std::string frame;
    };
    engine::Sprite& add(Tile tile, std::string frame, engine::Point anchor, engine::Point offset);

    struct Building {
        std::string_view group;
        int number;
        engine::Handle<EntryBuilding> node;
    };

    int scene_ = 0;
    engine::Handle<engine::Sprite> calendar_;
    std::vector<Piece> pieces_;
    std::vector<Building> buildings_;
    engine::Registration levels_, looking_around_, names_go_, names_follow_;
};
