// The buttons around the map.
#pragma once

struct ButtonId {
    enum : int {
        staff = 1,
        phone = 2,
        settings = 3,
        hospital = 4,
        gems = 5,
        coins = 6,
        recruit = 7,
        build = 8,
        bag = 12,
        community = 13,
        repair_all = 28,
        friends = 30,
        quest = 31,
        offers = 32,
        warehouse = 33,
        patient_log = 34,
        side_menu = 35,
        chat = 36,
        crystals = 39,
    };
};

struct ButtonType {
    int id = 0;
    // The button itself, and the group that is shown and hidden with it; 0 for none.
    int btn_tag = 0;
    int item = 0;
};
