// The hospital's ground and buildings: lands, room types and their levels, and wallpapers.
#pragma once

#include "data/table.h"

// A part of the map that is opened with land cards.
struct LandRow : TableRow<LandRow> {
    int id;
    std::vector<std::string_view> land;  // its rectangles in the map's object group "land"
    int unlock_level;
    std::array<int, 3> item;  // the blue, yellow and purple card
    std::array<int, 3> num;   // how many of each, always the same
    int unlock_desc;
    static Table<LandRow> table;
};

// A room type: 94 to 99 reception desks (99 is for sale, the others are gifts), 100 to 109 diagnosis, 200 to
// 210 treatment, 300 and up for staff and comfort.
struct RoomTypeRow : TableRow<RoomTypeRow> {
    int id;
    int name;
    int desc;
    int type_desc;  // the caption of its tab in the build menu
    int tp;         // the tab: 1 diagnosis, 2 treatment, 3 other facilities
    int unlock_lv;
    int unlock_desc;  // what a locked room says, a format with unlock_lv
    int need_money;   // its price, in item
    int item;
    int build_cd;            // seconds
    int heal_money;          // what one visit of a patient pays, before all factors
    int exp;                 // the hospital experience of one visit
    int employs;             // who works here: 1 doctor, 2 nurse, 0 nobody
    int lang_id;             // and what they are called
    int skill;               // what staff of another kind are told
    std::vector<int> image;  // the portraits of the patients who are treated here
    int building_x;          // its size in tiles
    int building_y;
    int f;  // where the middle of a door on the front, left, back and right wall stands, in tiles
    int l;
    int b;
    int r;
    static Table<RoomTypeRow> table;
};

// Room types with rules of their own.
constexpr bool isReception(int room_type) {
    return room_type >= 94 && room_type <= 99;
}
// People make no difference between desks: to them each is a room of this type.
inline constexpr int desk_room = 99;
inline constexpr int ward = 103, ultrasound = 107, counselling_room = 109, pharmacy = 200,
                     operating_room = 204, witch_doctor = 205, acupuncture_room = 206, teleporter = 208,
                     wishing_room = 209, clone_room = 210, rest_room = 300, toilet_room = 302,
                     rescuer_room = 303, study_room = 304, care_room = 305;

// A level of a room type. The id is room type x 100 + level, so that the next level is the next id; level 0
// is the room as built.
struct RoomLevelRow : TableRow<RoomLevelRow> {
    int id;
    int work_cd;       // seconds of one visit, before staff and research make it shorter
    int money;         // added to the fee of a visit
    int exp;           // and to its hospital experience
    int ability;       // added to the cure value of a visit
    int energy_staff;  // what staff regain in 10 seconds of rest
    int mood_staff;
    int exp1;          // study experience in a minute
    int patient_mood;  // what a patient regains in 10 seconds of intensive care
    int patient_warm;
    int patient_water;
    int patient_die;  // seconds that death moves away
    int cost;         // what the upgrade to this level takes: money, seconds and the hospital level
    int cd;
    int unlock;
    static Table<RoomLevelRow> table;

    static constexpr int top_level = 20;
    // From this hospital level on, an upgrade leads as far as has opened: GROWN in tools/tables/rooms.py.
    static constexpr int leaps_from = 24;
    static const RoomLevelRow* of(int room_type, int level) { return get(room_type * 100 + level); }
    int level() const { return id % 100; }
};

// What the walls of a room can look like.
struct WallpaperRow : TableRow<WallpaperRow> {
    int id;
    int price;  // in gems
    std::string_view wallpaper_img;
    std::string_view wallpaper_pvr;  // the sheet of its wall pieces
    static Table<WallpaperRow> table;

    static constexpr int of_new_rooms = 480;
};
