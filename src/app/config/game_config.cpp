/*
 * Holds fixed tables for the buttons, the room interiors and the objects on the map, and reads the
 * layouts of the rooms from files. The tables are part of the program and can be asked at any time
 * through the static methods. The layouts belong to a session: begin reads them into templates_,
 * and getRoomTemplate finds nothing until it has run.
 */
#include "app/config/game_config.h"

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <string>
#include <utility>

#include "engine/engine.h"
#include "engine/files.h"
#include "engine/tilemap.h"
#include "framework/log.h"

namespace {

// Rows are found by their id, so their order doesn't matter to the lookup. The chat has 0 as its
// last number: no group is shown and hidden with it.
constexpr ButtonType buttons[] = {
    {ButtonId::staff, 203, 233},         {ButtonId::phone, 214, 234},
    {ButtonId::settings, 205, 237},      {ButtonId::hospital, 230, 230},
    {ButtonId::gems, 213, 232},          {ButtonId::coins, 260, 231},
    {ButtonId::recruit, 202, 236},       {ButtonId::build, 201, 5099},
    {ButtonId::bag, 238, 261},           {ButtonId::community, 2900, 240},
    {ButtonId::repair_all, 3831, 3830},  {ButtonId::friends, 211113, 211113},
    {ButtonId::quest, 5097, 5098},       {ButtonId::offers, 211114, 211114},
    {ButtonId::warehouse, 99999, 99999}, {ButtonId::patient_log, 211115, 211115},
    {ButtonId::side_menu, 10200, 10200}, {ButtonId::chat, 211116, 0},
    {ButtonId::crystals, 302, 300},
};

// Each id should stand here once: begin stores by id, so a second row would replace the layout of
// the first.
constexpr RoomInterior constructions[] = {
    {94, "keshi_reception_8th.tmx"}, {95, "keshi_reception_7th.tmx"},  {96, "keshi_reception_6th.tmx"},
    {97, "keshi_reception_5th.tmx"}, {98, "keshi_reception_4th.tmx"},  {99, "keshi_reception.tmx"},
    {100, "keshi_diagnosis.tmx"},    {101, "keshi_gaojizhenduan.tmx"}, {102, "keshi_xray.tmx"},
    {103, "keshi_ward.tmx"},         {104, "keshi_jingshen.tmx"},      {105, "keshi_lab.tmx"},
    {106, "keshi_heart.tmx"},        {107, "keshi_ultrasound.tmx"},    {108, "keshi_disinfection.tmx"},
    {109, "keshi_counselling.tmx"},  {200, "keshi_pharmacy.tmx"},      {201, "keshi_zhushe.tmx"},
    {202, "keshi_zhengrong.tmx"},    {203, "keshi_dianji.tmx"},        {204, "keshi_shoushu.tmx"},
    {205, "keshi_wushu.tmx"},        {206, "keshi_acupuncture.tmx"},   {207, "keshi_shenghua.tmx"},
    {208, "keshi_chuansong.tmx"},    {209, "keshi_wishing.tmx"},       {210, "keshi_clone.tmx"},
    {300, "keshi_lounge.tmx"},       {302, "keshi_toilet.tmx"},        {304, "keshi_study.tmx"},
    {305, "keshi_icu.tmx"},
};

// The frame can't be worked out from kind and variant: pillars 1 and 3 share pillar_1, and pillar
// 5 shows pillar_3.
constexpr SceneObject scene_objects[] = {
    {"spring", "1", "spring"},    {"pillar", "1", "pillar_1"},  {"pillar", "2", "pillar_2"},
    {"pillar", "3", "pillar_1"},  {"pillar", "4", "pillar_4"},  {"pillar", "5", "pillar_3"},
    {"flower", "1", "flowers_1"}, {"flower", "2", "flowers_2"}, {"stone", "1", "stone_1"},
    {"stone", "2", "stone_2"},    {"stone", "3", "stone_3"},    {"chair", "2", "chair_2"},
    {"chair", "3", "chair_1"},    {"chair", "4", "chair_2"},    {"grass", "1", "grass_1"},
    {"tree", "1", "tree_1"},      {"tree", "2", "tree_2"},      {"tree", "3", "tree_3"},
    {"tree", "4", "tree_4"},      {"tree", "5", "tree_5"},
};

// Works for plain arrays, whose iterators are pointers: only so can the result be either a row or
// nullptr. The first row with the id wins.
template <class Rows>
auto find(const Rows& rows, int id) {
    const auto row =
        std::find_if(std::begin(rows), std::end(rows), [&](const auto& r) { return r.id == id; });
    return row == std::end(rows) ? nullptr : row;
}

}  // namespace

// The pointer leads into the fixed table, so it stays good as long as the program runs; callers
// must check for null.
const ButtonType* GameConfig::buttonRows(int button) {
    return find(buttons, button);
}
const ObjectType* GameConfig::deviceType(int device_type) {
    return ObjectType::get(device_type);
}
std::span<const ButtonType> GameConfig::buttonRows() {
    return buttons;
}
std::span<const SceneObject> GameConfig::sceneObjects() {
    return scene_objects;
}

// A file that is missing or can't be read costs only its own room type: the loop goes on, and
// getRoomTemplate later returns null for that type. Type 105, for example, is read from
// ui/ui_building/keshi_lab.tmx.
void GameConfig::begin() {
    for (const RoomInterior& model : constructions) {
        const auto file = "ui/ui_building/" + std::string(model.file);
        const auto text = engine::files().read(file);
        if (!text) {
            logError("no room can be of type " + std::to_string(model.id) + ": " + file + " is missing");
            continue;
        }
        const auto map = engine::readTileMap(*text, file);
        if (!map) continue;
        if (auto room = readRoomTemplate(*map, file)) templates_[model.id] = std::move(*room);
    }
}

const RoomTemplate* GameConfig::getRoomTemplate(int room_type) const {
    const auto found = templates_.find(room_type);
    // The pointer leads into the map itself, so it must not be kept beyond the session.
    return found == templates_.end() ? nullptr : &found->second;
}
