#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// Every sound and every piece of music of the game. The numbers are fixed.
enum class SoundId {
    hospital_music = 1,
    button,
    door,
    building,
    loading_music,
    land_opens,
    room_tapped,
    room_moved,
    person_tapped,
    person_placed,
    upgraded,
    phone,
    flowers,
    sweeping,
    drink_bought,
    drinking,
    vomiting,
    xray_room,
    injection_room,
    pharmacy,
    psychiatry,
    surgery,
    witchcraft_room,
    plastic_surgery,
    electric_room,
    wheel_music,
    wheel_stops,
    wheel_turns,
    car,
    death_comes,
    death_leaves,
    death_strikes,
    stage_music,
    earthquake,
    same_again,
    fart,
    medal,
    water,
    cough,
    chatter,
    reward,
    fee,
    payment,
    refusal,
    title_music,
    murmur,
    birds,
    room_ready,
    cured,
    window_opens,
    window_closes,
    till,
    air,
    far_away,
    consultation,
    purse,
    advanced_clinic,
    ward,
    laboratory,
    heart_station,
    ultrasound,
    disinfection,
    counselling,
    acupuncture,
    biochemistry,
    teleporter,
    wishing_room,
    cloning,
    intensive_care,
    knock,
    another_medal,
    touch,
    large_payment,
    dear_payment,
    ground,
    crickets,
    another_cure,
    welcome,
};

// How a sound is played, and whether it can be stopped by its name.
struct SoundRow {
    enum class Play {
        music,
        once,
        often,    // once as well, but one hears it all evening: it never sounds quite the same
        sings,    // often, but with notes: they move along the scale of the music (Refrain)
        climbs,   // once; what comes soon after it is a step higher, as coins on a heap (Heap)
        around,   // once, and nearer while no music plays: what lies under all the rest
        tuned,    // once, in the key of the music (Keys)
        fanfare,  // tuned as well, and nobody else begins meanwhile
        again,
        again_always
    };

    std::string_view path;
    Play play = Play::once;
    bool stops = true;
    // No coin falls twice in the same way: coin.mp3, coin_2.mp3 and so on are heard in turn.
    std::size_t takes = 1;
    // What is given or won takes the stage: for so many seconds, the music steps back.
    float leads = 0;

    std::string take(std::size_t number) const;
};
const SoundRow& soundRow(SoundId sound);
