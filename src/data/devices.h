// What stands on the map besides the rooms: devices, the two facilities that fill up, vehicles, and how the
// surroundings change people.
#pragma once

#include "data/table.h"

// What a device does for people.
enum class DeviceKind {
    none,
    plant,
    heater,
    seat,
    drinks,
    magazines,
    massage,
    rabbit,
    decoration,
    balloons,
    coffee,
    well
};

// A device or decoration that can be bought, won and placed.
struct DeviceRow : TableRow<DeviceRow> {
    int id;
    int name;
    int desc;
    int tp;        // the tab of the build menu: 4, or 0 where it is not for sale
    int order;     // its place in the tab, from 0
    int type_two;  // a DeviceKind
    int item;      // money or gems
    int need_money;
    int unlock_lv;
    int unlock_desc;  // what a locked card says, a format with unlock_lv
    int time;         // seconds from one repair to the next, 0 if it never breaks
    int cost;         // money for a repair
    static Table<DeviceRow> table;

    DeviceKind kind() const { return static_cast<DeviceKind>(type_two); }
};

// A level of the donation box and of the experience cabinet.
struct SafeLevelRow : TableRow<SafeLevelRow> {
    int id;
    int unlock_level;
    int max_money;
    int money_speed;  // in an hour
    int max_exp;
    int exp_speed;
    std::array<int, 6> item;  // the blue, yellow and purple cards for the box, then for the cabinet
    std::array<int, 6> num;
    static Table<SafeLevelRow> table;
};

// A vehicle that takes patients home. The id is the model and a digit for the colour. 1011 and 1101 are
// gifts.
struct VehicleRow : TableRow<VehicleRow> {
    int id;
    int name;
    int attr_speed;
    int attr_money;  // the tip in percent
    int cd_cured;    // seconds of rest after a cured patient, and after one who is not
    int cd_failed;
    int need_num;  // gems
    int item_type;
    static Table<VehicleRow> table;
};

// What the surroundings do to people: four bands of a measured value, and the change that each brings.
// 9000 litter, 9001 plants for 100 patients, 9002 excrement, 9003 warmth and 9004 thirst: mood. 9005 heaters
// for 100 patients: warmth. 9006 patients, 9007 patients without a toilet: what they drop.
struct SurroundingsRow : TableRow<SurroundingsRow> {
    int id;
    std::array<int, 4> min_data;
    std::array<int, 4> max_data;
    std::array<int, 4> data_add_num;
    static Table<SurroundingsRow> table;
};

// Single values of the simulation:
// 9100 what waiting takes from mood, thirst, staff energy and morale; 9103 the energy that a piece of work
// takes; 9104 the morale of a raise; 9106, 9107 and 9112 what a diagnosis without a result, a failure and a
// cure do to morale; 9110 the mood that a seat gives every time seconds; 9113 the seconds of cleaning.
struct LifeValueRow : TableRow<LifeValueRow> {
    int id;
    std::array<int, 4> data_add_num;
    int time;
    static Table<LifeValueRow> table;
};
