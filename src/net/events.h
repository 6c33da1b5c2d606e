#pragma once

#include <any>
#include <optional>
#include <string>

#include "data/new_functions.h"
#include "net/message_handler.h"

// The client events, one struct for each: MessageHandler::sendMsg posts them.

// A raise was granted.
struct g_c_2_c_addSalary {
    std::string member_id;
    int salary = 0;
};

// How many phone events wait.
struct g_c_2_c_update_strategy_num {
    int count = 0;
};

// Opens or closes a window; dialog -1 is the one on show. What a window needs to know is a struct of its own,
// such as MessageBoxRequest. One that has time opens once the player has read everything else.
struct g_c_2_c_show_dialog {
    int dialog = 0;
    bool open = false;
    std::any extra1;
    std::any extra2;
    bool has_time = false;
};

// Something in a member's pay or gear changed: the staff window draws it anew.
struct g_c_2_c_addSalaryForMember {
    std::string member_id;
};

// The recruit lists have a new countdown.
struct g_c_2_c_reflashRlst {};

// Somebody was hired: the recruit window refreshes its hints.
struct g_c_2_c_change_r_state {};

// The tutorial goes on at a step.
struct g_c_2_c_guide_cmd {
    int step = 0;
};

// The advisor has something to say.
struct g_c_2_c_talk_cmd {
    int type = 0;
};

// After the login: the first look at which buttons the player has.
struct g_c_2_c_show_menus {};

// Presents a button that has just become available, such as "QUEST".
struct g_c_2_c_activate_new_menu {
    std::string button;
};

// Two or more devices are broken, or no longer.
struct g_c_2_c_show_one_key_fixing {
    bool visible = false;
};

// How many room types are unlocked and not built yet.
struct g_c2c_update_unlocked_num {
    int count = 0;
};

// Something may have become ready for research.
struct g_c2c_tech_icon_dengpao {};

// The server told the time.
struct g_c2c_tech_init {};

// Closes the bubble that explains a buff.
struct g_c_2_c_hide_buffer_tips {};

// Whether a seasonal activity runs.
struct g_c_2_c_has_new_active {
    bool running = false;
};

// The buttons of the own hospital leave for a visit, and return.
struct g_c_2_c_show_memu_when_visit {
    bool visible = false;
};

// The numbers on the hospital panel while visiting; without them, the own ones.
struct g_c_2_c_set_memuLb_when_visit {
    struct Visited {
        int level = 0;
        int prestige = 0;
        int experience = 0;
        int likes = 0;
        std::optional<int> head = {};
    };
    std::optional<Visited> visited;
};

// Bag, staff or equipment changed: who could wear something better?
struct g_c_2_c_reflash_can_equip {};

// Whether a member could wear something better.
struct g_c_2_c_showEquipMask {
    bool visible = false;
};

// Opens the settings that close and open the hospital.
struct g_c2c_show_control_view {};

// The emergency car comes to the map.
struct g_c2c_show_car {};

// The sales building on the map shows its icon, with true also a marker that points at it.
struct g_c_2_c_showCardIcon {
    bool marked = false;
};

// Removes the marker with this key.
struct g_c_2_c_hideTipsGuide {
    int key = 0;
};

// The countdown over the research building.
struct g_c2c_show_tech_cd {
    bool visible = false;
};

// The lock that binds staff to their rooms was switched.
struct g_c2c_set_relation {
    bool locked = false;
};

// Opens the map of the challenge stages.
struct g_c2c_show_stage_map {};

// Shows or hides the button with this id, or only its red dot.
struct g_c2c_show_menubtn_byid {
    bool visible = false;
    int button = 0;
    bool only_dot = false;
};

// A blocked room (kind 1) or a rescuer room (kind 2) is free again.
struct g_c2c_handle_progress_over {
    int kind = 0;
    std::string room_id;
};

// A new day of patients begins after one that was full: the first may come.
struct g_c2c_begin_out_patient {};

// The level has brought a function: a bubble introduces it, in its turn.
struct g_c2c_show_unlock_tips {
    NewFunction function = NewFunction::none;
};

// The player has found the way to a function: nobody has to point there any more.
struct g_c2c_function_found {
    NewFunction function = NewFunction::none;
};

// The phone rings.
struct g_c2c_show_Phone_ac {};

// The button that opens the side menu.
struct g_c2c_show_menu {
    bool visible = false;
};

// Builds the side menu.
struct g_c2c_show_menuView {};

// The side menu's button and the chat button.
struct g_c2c_show_left_menu_btn {
    bool visible = false;
};

// A member learned something.
struct g_c2c_relfash_study_skill {};

// Closes the window on this patient.
struct g_c2c_hide_patient_view {
    std::string patient_id;
};

// Experience books were used.
struct g_c_2_c_expbook_star_upgrade {
    std::string member_id;
    int star = 0;
    int experience = 0;
};

// A patient leaves the intensive care before the end.
struct g_c_2_c_icu_stop {
    int slot = 0;
    std::string room_id;
    std::string patient_id;
};

// The red mark on the sales button.
struct g_c_2_c_show_package_red {
    bool visible = false;
};

// Exclusive gear was activated or upgraded.
struct g_c_2_c_reflash_execlv {};
