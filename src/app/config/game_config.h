// The numbers by which the game's windows, buttons, layers and pictures are known, and the layout file or
// picture behind each.
#pragma once

#include <map>
#include <span>
#include <string_view>

#include "data/device_types.h"
#include "data/map/room_template.h"
#include "data/map/tile.h"
#include "framework/session.h"

// --- Windows

// A window is opened and closed by its number: g_c_2_c_show_dialog{DialogId::SETTING, true}.
struct DialogId {
    enum : int {
        DOCTOR = 1,
        PHONE = 2,
        SETTING = 3,
        HOSPITAL = 4,
        RECRUIT = 7,
        CONSTRUCTION = 8,
        UNLOCK_LAND = 9,
        MESSAGEBOX = 10,
        SHAREBOX = 11,
        BAG = 12,
        HOSPITALNAME = 13,
        tech_ui_main = 14,
        tech_ui_update = 15,
        tech_ui_info = 16,
        HOSPITALBROKE = 17,
        MemberInfo = 19,
        PatientInfo = 20,
        LANGUAGE = 21,
        HOSPITALTIPS = 22,
        RANK = 24,
        BILL = 25,
        QUEST = 26,
        ACTIVES = 27,
        REPAIR_ALL = 28,
        OTHER_TECH = 29,
        FRIEND = 30,
        STAGE_TARGET = 31,
        TARGET_INFO = 32,
        GAMBLE = 33,
        QUEST_SYSTEM = 35,
        STATUS_BOARD = 36,
        LEAVEPATIENT = 39,
        DIAMOND_TO_COIN = 40,
        EMERGENCY = 41,
        DONATED_CASE = 43,
        EXP_CABINET = 44,
        EXP_DISTRIBUTE = 46,
        OFFICER = 47,
        HANDBOOK = 49,
        CHRISTMAS = 50,
        WAREHOUSE = 51,
        LIMIT = 52,
        BUILDING_UPGRADE = 53,
        BUY_WORKER = 54,
        BUILDING_TIPS = 55,
        PATIENT_RESULT = 56,
        EXPANSION = 57,
        FINDRESULT = 58,
        CAUGHT = 59,
        FB_INVITE = 60,
        OffLineView = 61,
        SystemReward = 62,
        STUDY = 63,
        STUDYFINISH = 64,
        GRANG_UNION = 67,
        CHAT_VIEW = 68,
        UNION_QUEST = 69,
        PLAYER_INFO = 70,
        EASTER_SHOP = 71,
        Achievement = 72,
        Avatar = 73,
        ACCOUNTLIST = 75,
        GUIDE = 76,
        COMPETION = 77,
        ACCELERATE = 78,
        DAILYLOGIN = 79,
        expChange = 81,
        NOTICE = 84,
        PARTH4TH = 85,
        VIDEOSTAFF = 86,
        STATUE = 87,
        CARVIEW = 88,
        SALL_ALL = 91,
        ZHONGQIU = 92,
        SUPERPASS = 93,
        RESETSPACE = 94,
        REDPACK = 95,
        MAIL = 96,
        SUMMBER = 97,
        SUMMBEROVER = 98,
        SUMMBEROVERPOPO = 99,
    };
};

struct DialogType {
    int id = 0;
    // Its layout, under ui/ui/; empty for a window that its class builds.
    std::string_view file;
};

// --- The buttons around the map

struct ButtonId {
    enum : int {
        DOCTOR = 1,
        PHONE = 2,
        SETTING = 3,
        HOSPITAL = 4,
        JEM = 5,
        MONEY = 6,
        RECRUIT = 7,
        CONSTRUCTION = 8,
        BAG = 12,
        COMMUNITY = 13,
        REPAIR_ALL = 28,
        FRIEND = 30,
        QUEST = 31,
        SALES = 32,
        WAREHOUSE = 33,
        PATIENT_RESULT_ICON = 34,
        MENU = 35,
        CHAT = 36,
        SUGGESTED = 37,
        CRYSTAL = 39,
    };
};

struct ButtonType {
    int id = 0;
    // The button itself, and the group that is shown and hidden with it; 0 for none.
    int btn_tag = 0;
    int item = 0;
    // The layout of the group, under ui/ui/; empty for a button that the menu builds.
    std::string_view file;
};

// --- What lies over what on the screen; a layer's number is its drawing order.

enum LayerType : int {
    mainui_layer = 0,
    mainui_effect_layer = 10,
    window_layer = 20,
    window_effect_layer = 30,
    msgbox_layer = 60,
    msgbox_effect_layer = 70,
    touch_layer = 80,
    guide_layer = 90,
    loading_layer = 100,
    loading_effect_layer = 110,
    tips_layer = 120,
    tips_effect_layer = 130,
};

// --- What stands on the map

// The interior of a room: its layout, and the node in it that is the floor.
struct ConstructionModel {
    int id = 0;  // the room type
    std::string_view file;
};

// What the map shows outside the lands: the map's groups of these names hold the places, and an object's type
// picks the variant.
struct SceneObject {
    std::string_view kind;
    std::string_view variant;
    std::string_view frame;
};

class GameConfig : public SessionModule<GameConfig> {
 public:
    // The row with this number, or null.
    static const DialogType* Get_UI_DIALOG_TYPE(int dialog);
    static const ButtonType* Get_UI_BTN_TYPE(int button);
    static const ObjectType* Get_OBJECTS_TYPE(int device_type);

    static std::span<const ButtonType> Get_UI_BTN_TYPE();
    static std::span<const SceneObject> Get_OBJECTS_IN_SCENE();

    // Reads how the rooms are laid out inside: once in a game session, before its first room is made.
    void Init();
    // Null for a room type without an interior. A room takes a copy, and keeps in it who has which place.
    const RoomTemplate* GetOfficeInfoByType(int room_type) const;

 private:
    std::map<int, RoomTemplate> templates_;
};
