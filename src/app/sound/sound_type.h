#pragma once

#include <string_view>

// Every sound and every piece of music of the game. The numbers are fixed.
enum class SOUND_TYPE {
    BACK_MUSIC = 1,
    BUTTON_MUSIC,
    DOOR_MUSIC,
    BUILDING_MUSIC,
    LOADING_MUSIC,
    UNLOCK_MAP_MUSIC,
    CLICK_BUILDING,
    MOVE_BUILDING,
    CLICK_ROLE,
    ARRANGE_ROLE,
    UPGRADE_SUCCEED,
    PHONE_RING,
    FLOWERS_SOUND,
    SWEEP_SOUND,
    BUY_BEVERAGE,
    DRINKING_SOUND,
    VOMIT_SOUND,
    X_OFFICE,
    INJECTION_OFFICE,
    PHARMACY_OFFICE,
    SPIRIT_OFFICE,
    SURGERY_OFFICE,
    WITCHCRAFT_OFFICE,
    PLASTIC_OFFICE,
    ELECTRIC_OFFICE,
    CHOUJIANG_BG,
    CHOUJIANG_OVER,
    CHOUJIANG_ROUND,
    CAR,
    DEATH_CAME,
    DEATH_LEFT,
    DEATH_ATTR,
    STAGE_BACK_MUSIC,
    EARTH_QUAKE,
    SAME_SOUND,
    FART,
    ACH_POD,
    WARTER,
    COUGH,
    CHATTER,
};

// How a sound is played, and whether it can be stopped by its name.
struct SoundRow {
    enum class Play {
        music,
        once,
        often,    // once as well, but one hears it all evening: it never sounds quite the same
        fanfare,  // once, and the music steps back for it
        again,
        again_always
    };

    std::string_view path;
    Play play = Play::once;
    bool stops = true;
};
const SoundRow& soundRow(SOUND_TYPE sound);
