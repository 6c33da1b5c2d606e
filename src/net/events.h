#pragma once

#include <any>
#include <optional>
#include <string>

#include "net/message_handler.h"

// Every client event: post one with MessageHandler::sendMsg. Those without a word of their own are sent by
// nobody.
struct g_c_2_c_test {
    static constexpr int id = 1;
};

// A raise was granted.
struct g_c_2_c_addSalary {
    static constexpr int id = 2;
    std::string member_id;
    int salary = 0;
};

// The player decided on a phone event: its place in the list and the decision code. For an emergency or an
// offered patient, which one, and whether it was accepted.
struct g_c_2_c_strategy_event {
    static constexpr int id = 3;
    int index = 0;
    int decision = 0;
    std::string about;
    bool accepted = false;
};
struct g_c_2_c_send_out_role {
    static constexpr int id = 4;
};
struct g_c_2_c_hide_strategy {
    static constexpr int id = 5;
};

// How many phone events wait.
struct g_c_2_c_update_strategy_num {
    static constexpr int id = 6;
    int count = 0;
};
struct g_c_2_c_update_time {
    static constexpr int id = 7;
};

// Opens or closes a window; dialog -1 is the one on show. What a window needs to know is a struct of its own,
// such as MessageBoxRequest.
struct g_c_2_c_show_dialog {
    static constexpr int id = 8;
    int dialog = 0;
    bool open = false;
    std::any extra1;
    std::any extra2;
};

// Something in a member's pay or gear changed: the staff window draws it anew.
struct g_c_2_c_addSalaryForMember {
    static constexpr int id = 9;
    std::string member_id;
};

// The recruit lists have a new countdown.
struct g_c_2_c_reflashRlst {
    static constexpr int id = 10;
};

// Somebody was hired: the recruit window refreshes its hints.
struct g_c_2_c_change_r_state {
    static constexpr int id = 11;
};

// A phone event is about to leave the list.
struct g_c_2_c_remove_strate_event {
    static constexpr int id = 12;
    int index = 0;
};
struct g_c_2_c_autoUpgrade {
    static constexpr int id = 13;
};
struct g_c_2_c_show_jianzao {
    static constexpr int id = 30;
};
struct g_c_2_c_show_jiedaitai {
    static constexpr int id = 31;
};
struct g_c_2_c_show_zhaopin {
    static constexpr int id = 32;
};
struct g_c_2_c_show_zhaomu {
    static constexpr int id = 33;
};
struct g_c_2_c_handleFuncByGuide {
    static constexpr int id = 40;
};

// The tutorial goes on at a step.
struct g_c_2_c_guide_cmd {
    static constexpr int id = 50;
    int step = 0;
};

// The advisor has something to say about a subject, a device for one.
struct g_c_2_c_talk_cmd {
    static constexpr int id = 60;
    int type = 0;
    std::string subject_id;
};

// The way to another player's hospital.
struct g_c_2_c_visit_other {
    static constexpr int id = 75;
    std::string player_id;
    std::string name;
    std::string social_id;
};
struct g_c_2_c_diamond_to_coin {
    static constexpr int id = 76;
};
struct g_c_2_c_activate_stage_target {
    static constexpr int id = 77;
};

// After the login: the first look at which buttons the player has.
struct g_c_2_c_show_menus {
    static constexpr int id = 78;
};

// Presents a button that has just become available, such as "QUEST".
struct g_c_2_c_activate_new_menu {
    static constexpr int id = 79;
    std::string button;
};

// Two or more devices are broken, or no longer.
struct g_c_2_c_show_one_key_fixing {
    static constexpr int id = 80;
    bool visible = false;
};
struct g_c2c_visitor_added {
    static constexpr int id = 81;
};

// How many room types are unlocked and not built yet.
struct g_c2c_update_unlocked_num {
    static constexpr int id = 82;
    int count = 0;
};
struct g_c2c_show_stage_target {
    static constexpr int id = 83;
};
struct g_c2c_menu_btn_animate {
    static constexpr int id = 84;
    int kind = 0;
};
struct g_c2c_panel_exclusion {
    static constexpr int id = 86;
};
struct g_c2c_info_exclusion {
    static constexpr int id = 87;
};

// A research began.
struct g_c2c_tech_cd_create {
    static constexpr int id = 91;
};

// A research ended.
struct g_c2c_tech_cd_cancel {
    static constexpr int id = 92;
};

// Something may have become ready for research.
struct g_c2c_tech_icon_dengpao {
    static constexpr int id = 93;
};

// The server told the time.
struct g_c2c_tech_init {
    static constexpr int id = 95;
};
struct g_c2c_show_keyBoard {
    static constexpr int id = 100;
};

// Closes the bubble that explains a buff.
struct g_c_2_c_hide_buffer_tips {
    static constexpr int id = 110;
};

struct g_c_2_c_addExpForMember {
    static constexpr int id = 120;
};

// Whether a seasonal activity runs.
struct g_c_2_c_has_new_active {
    static constexpr int id = 130;
    bool running = false;
};

// The buttons of the own hospital leave for a visit, and return.
struct g_c_2_c_show_memu_when_visit {
    static constexpr int id = 140;
    bool visible = false;
};

// The numbers on the hospital panel while visiting; without them, the own ones.
struct g_c_2_c_set_memuLb_when_visit {
    static constexpr int id = 150;
    struct Visited {
        int level = 0;
        int prestige = 0;
        int experience = 0;
        int likes = 0;
    };
    std::optional<Visited> visited;
};

// A piece of equipment changed in the workshop.
struct g_c_2_c_undress {
    static constexpr int id = 160;
};

// Bag, staff or equipment changed: who could wear something better?
struct g_c_2_c_reflash_can_equip {
    static constexpr int id = 170;
};
struct g_c_2_c_reflash_pack {
    static constexpr int id = 180;
};

// Whether a member could wear something better.
struct g_c_2_c_showEquipMask {
    static constexpr int id = 190;
    bool visible = false;
};
struct g_c_2_c_showMemberMgrByMember {
    static constexpr int id = 200;
};
struct g_c_2_c_hidePatientView {
    static constexpr int id = 210;
};

// Opens the settings that close and open the hospital.
struct g_c2c_show_control_view {
    static constexpr int id = 230;
};

struct g_c2c_reflash_icon_text {
    static constexpr int id = 240;
};
struct g_c2c_show_salary_tips {
    static constexpr int id = 250;
};

// The emergency car comes to the map.
struct g_c2c_show_car {
    static constexpr int id = 260;
};

// The officer building on the map shows its icon, or hides it.
struct g_c_2_c_showOfficerIcon {
    static constexpr int id = 280;
    bool visible = false;
};

// The sales building on the map shows its icon, with true also a marker that points at it.
struct g_c_2_c_showCardIcon {
    static constexpr int id = 290;
    bool marked = false;
};

// Removes the marker with this key.
struct g_c_2_c_hideTipsGuide {
    static constexpr int id = 300;
    int key = 0;
};

// The countdown over the research building.
struct g_c2c_show_tech_cd {
    static constexpr int id = 310;
    bool visible = false;
};
struct g_c2c_hide_room_tips {
    static constexpr int id = 320;
};

// The camera button.
struct g_c2c_hide_camera {
    static constexpr int id = 330;
    bool visible = false;
};

// The lock that binds staff to their rooms was switched.
struct g_c2c_set_relation {
    static constexpr int id = 340;
    bool locked = false;
};

// Every 2 s: buildings stop their animation while they are off the screen.
struct g_c2c_check_tech_ac_inside_scene {
    static constexpr int id = 350;
};

// Opens the map of challenge stages.
struct g_c2c_show_stage_map {
    static constexpr int id = 360;
    int step = 0;
};
struct g_c2c_check_plane_ac_inside_scene {
    static constexpr int id = 370;
};

// Closes the list of who waits for a room.
struct g_c2c_hide_patientQueepInfo {
    static constexpr int id = 380;
};

// Death has left the hospital.
struct g_c2c_clean_death {
    static constexpr int id = 390;
    std::string role_id;
};

// The way into the challenge stages may have opened.
struct g_c2c_show_plane {
    static constexpr int id = 400;
    bool open = false;
};

// Shows or hides the button with this id, or only its red dot.
struct g_c2c_show_menubtn_byid {
    static constexpr int id = 410;
    bool visible = false;
    int button = 0;
    bool only_dot = false;
};

// The day's patient quota changed.
struct g_c2c_reflash_patient_limit {
    static constexpr int id = 420;
};

// The same for the window in which extra patients are bought.
struct g_c2c_reflash_patient_limit_child {
    static constexpr int id = 421;
};

// A blocked room (kind 1) or a rescuer room (kind 2) is free again.
struct g_c2c_handle_progress_over {
    static constexpr int id = 422;
    int kind = 0;
    std::string room_id;
};

// A new day of patients begins after one that was full: the first may come.
struct g_c2c_begin_out_patient {
    static constexpr int id = 423;
};

// The bubble on a new function.
struct g_c2c_show_unlock_tips {
    static constexpr int id = 424;
    enum class Change { show, remove, hide };
    int bubble = 0;
    Change change = Change::show;
};

// Closes the small bubble on the tips layer.
struct g_c2c_hide_tips_bg {
    static constexpr int id = 425;
};

// The phone rings.
struct g_c2c_show_Phone_ac {
    static constexpr int id = 426;
};

// The button that opens the side menu.
struct g_c2c_show_menu {
    static constexpr int id = 428;
    bool visible = false;
};

// Builds the side menu.
struct g_c2c_show_menuView {
    static constexpr int id = 429;
};

// The side menu's button and the chat button.
struct g_c2c_show_left_menu_btn {
    static constexpr int id = 430;
    bool visible = false;
};

// Every 2 s: does a union match run?
struct g_c2c_match_state {
    static constexpr int id = 431;
};
struct g_c2c_union_reward_state {
    static constexpr int id = 432;
};

// A member learned something.
struct g_c2c_relfash_study_skill {
    static constexpr int id = 433;
};

// The popup on a phone event was closed.
struct g_c2c_remove_stgeview {
    static constexpr int id = 434;
};

// Closes the reward box.
struct g_c2c_remove_boxview {
    static constexpr int id = 435;
};

// Closes the window on this patient.
struct g_c2c_hide_patient_view {
    static constexpr int id = 436;
    std::string patient_id;
};

// Every 2 s, with the two above; nobody listens.
struct g_c2c_check_Battle {
    static constexpr int id = 438;
};

// Closes the red packet.
struct g_c2c_remove_redview {
    static constexpr int id = 439;
};

// Opens the next red packet.
struct g_c2c_show_redview {
    static constexpr int id = 440;
};

// Experience books were used.
struct g_c_2_c_expbook_star_upgrade {
    static constexpr int id = 441;
    std::string member_id;
    int star = 0;
    int experience = 0;
};

// A patient leaves the intensive care before the end.
struct g_c_2_c_icu_stop {
    static constexpr int id = 442;
    int slot = 0;
    std::string room_id;
    std::string patient_id;
};

// Whether a rewarded video is ready.
struct g_c_2_c_video_staff {
    static constexpr int id = 443;
    bool ready = false;
};

// A vehicle's cooldown as shown, or its end.
struct g_c_2_c_refalsh_vehicle_cd {
    static constexpr int id = 445;
    int slot = 0;
    std::optional<std::string> cooldown;
};

// A patient goes to a vehicle, or has got in.
struct g_c_2_c_lock_vehicle {
    static constexpr int id = 446;
    int slot = 0;
    int patient_model = 0;
    bool locked = false;
};

// A vehicle is back: cured (1) with the tip, or failed (2).
struct g_c_2_c_add_car_log {
    static constexpr int id = 447;
    int vehicle_id = 0;
    int patient_model = 0;
    int event = 0;
    int slot = 0;
    int tip = 0;
};

// The selected member is to be dismissed.
struct g_c_2_c_call_fire {
    static constexpr int id = 448;
};

// The red mark on the sales button.
struct g_c_2_c_show_package_red {
    static constexpr int id = 449;
    bool visible = false;
};

// Exclusive gear was activated or upgraded.
struct g_c_2_c_reflash_execlv {
    static constexpr int id = 450;
};
