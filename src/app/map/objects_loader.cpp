/*
 * Turns the object groups of the map's plan into sprites and entry buildings on the map node, and
 * dresses them anew when the scene changes. What add() makes is remembered in pieces_ by its frame
 * name, so changeObject() can set the same frame again from another scene's sheets; those sheets
 * must be loaded before either does its work. Buildings go another way: they are kept in
 * buildings_ by group and number, shown or hidden by the hospital's level, and named while the map
 * is dragged. The map node takes over the nodes, and the members here keep only handles, which are
 * tested before later use.
 */
#include "app/map/objects_loader.h"

#include <algorithm>
#include <array>
#include <utility>

#include "app/config/game_config.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/map/daylight.h"
#include "app/map/expansion_mgr.h"
#include "app/map/hospital_name.h"
#include "app/map/map_mgr.h"
#include "app/map/plot_locks.h"
#include "app/map/snowfall.h"
#include "app/map/stirring.h"
#include "app/map/tile_mgr.h"
#include "app/views/free_place.h"
#include "data/map/ground.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite_frames.h"
#include "engine/tilemap.h"

using engine::MapObject;
using engine::Point;
using engine::Sprite;

namespace {

// A fence stands on an edge of its tiles, a piece on each: 1 and 4 run along y, 2 and 3 along x; 3 and 4 are
// in front. The place counts from the middle of the tile.
struct WallKind {
    // Compared with the type of the plan's objects, and also a part of the frame's name: "1" gives
    // wall_1, and wall_1_link for a link.
    std::string_view type;
    // Chooses the side of the area that is counted; the other side adds no pieces.
    bool along_y;
    // The offset is in pixels and is added to the place of the tile. Pieces along y hang by their
    // right end, the others by their left.
    Point anchor, offset;
};
constexpr std::array<WallKind, 4> walls = {{{"1", true, {1, 0}, {14, -3}},
                                            {"2", false, {0, 0}, {-18, -3}},
                                            {"3", false, {0, 0}, {-2, -11}},
                                            {"4", true, {1, 0}, {-2, -11}}}};

// The posts between them: a type's first digit names the picture, its length the corner that it stands in.
struct WallPillar {
    std::string_view type;
    Point offset;
};
constexpr std::array<WallPillar, 11> wall_pillars = {{{"1", {-5, -9}},
                                                      {"11", {1, -13}},
                                                      {"111", {6, -9}},
                                                      {"1111", {-5, -12}},
                                                      {"11111", {-14, -4}},
                                                      {"111111", {-5, -12}},
                                                      {"1111111", {-6, -14}},
                                                      {"2", {10, -6}},
                                                      {"22", {-7, -13}},
                                                      {"3", {-14, -5}},
                                                      {"33", {3, -13}}}};

constexpr std::array snowy_scenes = {1003, 1012}, night_scenes = {1008, 1013};
bool isSnowy(int scene) {
    return std::ranges::count(snowy_scenes, scene) > 0;
}

// Named without "snow/", which inScene() puts in front where it is wanted.
constexpr const char* calendar = "time/calendar_board.png";
// Names of frames, without the "#" that add() puts before them. They are compared with the table's
// frames and with those kept in pieces_.
constexpr std::string_view fountain = "spring", lamp = "pillar_2";
// Counted from the lower left corner of the lamp's picture, which is where its sprite is anchored.
constexpr Point lamp_foot{20, 9}, lamp_head{20, 65};

bool isAlwaysNight(int scene) {
    return std::ranges::count(night_scenes, scene) > 0;
}

const engine::TileMap& plan() {
    return MapMgr::getInstance().plan();
}

const std::vector<MapObject>& objectsOf(std::string_view group) {
    return neededGroup(plan(), group).objects;
}

// Scene 1003 gives images/devices_1003.plist and images/wall_1003.plist. Loading and dropping both
// take their names from here, so what is dropped is what was loaded.
std::array<std::string, 2> sheetsOf(int scene) {
    return {"images/devices_" + std::to_string(scene) + ".plist",
            "images/wall_" + std::to_string(scene) + ".plist"};
}

void loadSheets(int scene) {
    for (const std::string& sheet : sheetsOf(scene)) engine::spriteFrames().load(sheet);
}

// In winter it stands still.
void play(Sprite& water) {
    // changeObject() calls this again on the same sprite. Without the stop, the endless animation
    // of the scene before would go on beside the new one.
    water.stopActions();
    water.run(repeatForever(animate(engine::framesOf("spring_%04d", 0.12))));
}

}  // namespace

// The order matters: scene_ is read by inScene() while the calendar is made, the sheets hold the
// frames for add(), and Daylight has to have begun before the objects and the meadows of PlotLocks
// are handed to it.
void ObjectsLoader::begin() {
    scene_ = ExpansionMgr::getInstance().getData().current_scene;
    loadSheets(scene_);
    Daylight::getInstance().begin();
    initWalls();
    initWallPillars();
    initObjectsByTable();
    initTime();
    initBuildings();
    PlotLocks::getInstance().begin(scene_);
    Snowfall::getInstance().show(isSnowy(scene_));
    Daylight::getInstance().setAlwaysNight(isAlwaysNight(scene_));
}

void ObjectsLoader::changeObject(int scene) {
    // Before begin() nothing has been placed, and begin() reads the current scene by itself, so
    // there is nothing to change yet.
    if (scene == scene_ || pieces_.empty()) return;
    // The exchange hands back the old scene, whose sheets are dropped, while scene_ already takes
    // the new one. So inScene() answers for the new scene further down.
    for (const std::string& sheet : sheetsOf(std::exchange(scene_, scene)))
        engine::spriteFrames().drop(sheet);
    loadSheets(scene);
    for (const Piece& piece : pieces_) {
        // The sprite may have gone with its map; then its handle is empty.
        if (!piece.sprite) continue;
        piece.sprite->setImage("#" + piece.frame);
        // The fountain still runs through frames of the old scene, so its animation is built again
        // from the new sheets.
        if (piece.frame == fountain) play(*piece.sprite);
    }
    if (calendar_) calendar_->setImage(inScene(calendar));
    PlotLocks::getInstance().changeScene(scene);
    Snowfall::getInstance().show(isSnowy(scene));
    Daylight::getInstance().setAlwaysNight(isAlwaysNight(scene));
    // Told last, so that whoever listens finds the new scene when it asks inScene().
    scene_changed();
}

// In a snowy scene "time/calendar_board.png" becomes "snow/time/calendar_board.png", but only if
// that file exists; otherwise the plain picture serves. In other scenes the files aren't asked at
// all.
std::string ObjectsLoader::inScene(const std::string& picture) const {
    const std::string snowy = "snow/" + picture;
    return isSnowy(scene_) && engine::files().exists(snowy) ? snowy : picture;
}

Sprite& ObjectsLoader::add(Tile tile, std::string frame, Point anchor, Point offset) {
    const auto& tiles = TileMgr::getInstance();
    auto made = engine::make<Sprite>("#" + frame);
    Sprite& sprite = *made;
    sprite.setAnchor(anchor);
    // The offset moves only the picture. The drawing order below comes from the tile alone, so
    // offsets can be tuned without changing what covers what.
    sprite.setPosition(tiles.tileToPixel(tile) + offset);
    MapMgr::getInstance().getMap()->adopt(std::move(made), tiles.getZOrder(tile));
    // The frame is moved away only here, after its name has been used for the picture. The sprite
    // itself belongs to the map by now.
    pieces_.push_back({sprite, std::move(frame)});
    return sprite;
}

void ObjectsLoader::initWalls() {
    const auto &segments = objectsOf("wall"), &links = objectsOf("wall_link");
    for (const WallKind& kind : walls) {
        const std::string frame = "wall_" + std::string(kind.type);
        for (const MapObject& wall : segments) {
            if (wall.type != kind.type) continue;
            const auto [start, size] = tilesOf(wall, plan());
            // An area of type "1" that starts at (10, 4) and is 1 by 5 tiles gets five pieces, at
            // (10, 4) to (10, 8). For types "2" and "3" size.x is counted instead.
            for (int i = 0; i < (kind.along_y ? size.y : size.x); ++i)
                add(start + (kind.along_y ? Tile{0, i} : Tile{i, 0}), frame, kind.anchor, kind.offset);
        }
    }
    // A link is a single piece on the first tile of its area, however large that is, with the
    // anchor and offset of the wall it belongs to.
    for (const WallKind& kind : walls) {
        for (const MapObject& link : links) {
            if (link.type == kind.type)
                add(tilesOf(link, plan()).start, "wall_" + link.type + "_link", kind.anchor, kind.offset);
        }
    }
}

void ObjectsLoader::initWallPillars() {
    for (const MapObject& pillar : objectsOf("wall_pillar")) {
        // The whole type is compared, so "11" isn't taken for "1". Type "111" gets the picture
        // wall_pillar_1 with the offset (6, -9); a type that isn't in the table is left out.
        const auto* const kind = std::ranges::find(wall_pillars, pillar.type, &WallPillar::type);
        if (kind == wall_pillars.end()) continue;
        add(tilesOf(pillar, plan()).start, "wall_pillar_" + pillar.type.substr(0, 1), {0.5f, 0},
            kind->offset);
    }
}

void ObjectsLoader::initObjectsByTable() {
    std::string_view group;
    const std::vector<MapObject>* objects = nullptr;
    for (const SceneObject& kind : GameConfig::sceneObjects()) {
        // The group is looked up only when the kind differs from that of the row before. Rows of
        // one kind that stand together share one lookup; in another order the result is the same,
        // with more lookups.
        if (kind.kind != group) objects = &objectsOf(group = kind.kind);
        for (const MapObject& object : *objects) {
            if (object.type != kind.variant) continue;
            Sprite& sprite = add(tilesOf(object, plan()).start, std::string(kind.frame), {0, 0}, {});
            // It is enough that the property is there; its value isn't read.
            sprite.setFlipped(object.properties.contains("flipx"));
            Stirring::getInstance().add(sprite, kind.kind);
            // A lamp gives light instead of receiving it: it gets a glow at its head and a pool at
            // its foot. The pool is placed on the map, not in the sprite, so a lamp at (500, 300)
            // has it at (520, 309).
            if (kind.frame == lamp) {
                Daylight::getInstance().shines(sprite, "lit/lamp.png", lamp_head);
                Daylight::getInstance().shinesBelow("lit/pool.png", sprite.position() + lamp_foot);
            } else {
                Daylight::getInstance().fallsOn(sprite);
            }
            if (kind.frame == fountain) play(sprite);
        }
    }
}

// --- The buildings

void ObjectsLoader::initTime() {
    const auto& tiles = TileMgr::getInstance();
    for (const MapObject& object : objectsOf("time")) {
        const Tile tile = tilesOf(object, plan()).start;
        engine::Panel& board = engine::loadLayout(*MapMgr::getInstance().getMap(),
                                                  "ui/ui_building/time_ui.layout", tiles.getZOrder(tile));
        board.setAnchor({1, 0});
        board.setPosition(tiles.tileToPixel(tile));
        HospitalTime::getInstance().gainObject(board);
        // The board isn't in pieces_, so its picture is kept apart for changeObject() to find.
        calendar_ = engine::widget<Sprite>(board, "board");
        calendar_->setImage(inScene(calendar));
    }
}

void ObjectsLoader::initBuildings() {
    const auto& tiles = TileMgr::getInstance();
    for (const EntryType& type : entryTypes()) {
        if (!isOpenHere(type)) continue;
        const auto& objects = objectsOf(type.group);
        // They are numbered from the last one of the map's file.
        for (int number = 1; number <= static_cast<int>(objects.size()); ++number) {
            // Of three objects, number 1 is objects[2] and number 3 is objects[0]. Features ask
            // for buildings by these numbers, so the order in the map's file matters.
            const Tile tile = tilesOf(objects[objects.size() - number], plan()).start;
            auto made = engine::make<EntryBuilding>(type);
            // The handle is taken while `made` still holds the building; further down it moves
            // into the map.
            buildings_.push_back({type.group, number, *made});
            made->setPosition(tiles.tileToPixel(tile) + type.offset);
            // A z of 0 in the table means that the tile decides.
            const int z = type.z ? type.z : tiles.getZOrder(tile);
            MapMgr::getInstance().getMap()->adopt(std::move(made), z);
        }
    }
    levels_ = HospitalInfo::getInstance().listen(HospitalKey::level,
                                                 [this](std::int64_t, int) { updateBuildings(); });
    // Sets what is seen at the present level; the listener is there for later changes.
    updateBuildings();
    looking_around_ = MapMgr::getInstance().dragged.listen([this] { showNames(true); });
    // Has to follow the loop, as building() searches the list that it fills.
    if (EntryBuilding* sign = building("namestone")) HospitalNameSign::getInstance().gainObject(*sign);
}

// For as long as the map moves, and a moment more.
void ObjectsLoader::showNames(bool shown) {
    constexpr double moment = 2;
    for (const Building& building : buildings_) {
        if (building.node) building.node->showName(shown);
    }
    // Names that are hidden need no place, so the work on each frame ends with them.
    if (!shown) return names_follow_.end();
    // Each drag sets the timer anew, so the names go two seconds after the last one.
    names_go_ = engine::scheduler().once(moment, [this] { showNames(false); });
    names_follow_ = engine::scheduler().everyFrame([this](double) { keepNamesClear(); });
    // Done at once too, so that the names don't wait for the next frame to find their places.
    keepNamesClear();
}

// Of the buttons, and of each other.
void ObjectsLoader::keepNamesClear() {
    // Asked for anew on each call, because the map and what lies over it may have moved since the
    // last frame. The one list then goes from building to building, in the order in which they
    // were made.
    std::vector<engine::Rect> taken = takenOverMap();
    for (const Building& building : buildings_) {
        if (building.node) building.node->keepNameClear(taken);
    }
}

// Also null when the type isn't open here, as it was never added, or when the building's node has
// gone. Callers have to test it.
EntryBuilding* ObjectsLoader::building(std::string_view group, int number) const {
    for (const Building& building : buildings_) {
        if (building.group == group && building.number == number) return building.node.get();
    }
    return nullptr;
}

void ObjectsLoader::updateBuildings() {
    const int level = HospitalInfo::getInstance().getLevel();
    for (const Building& building : buildings_) {
        // Whether these are seen is left to their feature; setting it here would undo that at the
        // next change of level.
        if (!building.node || building.node->type().seen == EntryType::Seen::by_feature) continue;
        const EntryType& type = building.node->type();
        // With a levelOf() of 12 the building is hidden at level 11 and seen from 12 on.
        building.node->setVisible(type.seen == EntryType::Seen::always || level >= levelOf(type.function));
    }
}
