// The buttons around the map.
#pragma once

#include <string_view>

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
