/*
 * Holds one table that says for each SoundId which recording is played and in what manner. A
 * caller takes the row from soundRow, goes by its play, stops and leads, and asks the row's take
 * for the file that the engine is to play. The table is constant, so a reference to a row stays
 * good as long as the game runs. Only the order of the rows ties them to the enum.
 */
#include "app/sound/sound_id.h"

#include <array>

namespace {

using enum SoundRow::Play;

// The index is the sound's number less one: land_opens is 6 and reads index 5, unlock_map.mp3. A
// new row goes at the end, as its name does in the enum; one put in between would shift all that
// follow. What a row leaves out takes the defaults of SoundRow. Rows that are tuned or a fanfare
// need their two takes, as SoundManager picks between them by the key and not in turn.
constexpr std::array<SoundRow, 78> rows = {{
    {"sound/city_sound.mp3", music, true, 11},
    {"sound/building_button.mp3", often, true, 3},
    {"sound/door_open.mp3", often, true, 4},
    {"sound/build_building.mp3"},
    {"sound/loading_sound.mp3"},
    {"sound/unlock_map.mp3", fanfare, true, 2, 2},
    {"sound/click_build.mp3", sings, false, 3},
    {"sound/moving_build.mp3", often, false, 3},
    {"sound/click_build.mp3", sings, false, 3},
    {"sound/create_role_success.mp3", tuned, false, 2},
    {"sound/level_success.mp3", fanfare, false, 2, 2.7f},
    {"sound/strategy_phone.mp3", once, false, 3},
    {"sound/clear_jiaohua.mp3", often, false},
    {"sound/clear_saodi.mp3", often, false, 2},
    {"sound/buy_drink.mp3", often, false},
    {"sound/employee_drink.mp3", often, false},
    {"sound/paitent_vomit.mp3", often, false},
    {"sound/build_x_room.mp3", again_always, true, 3},
    {"sound/build_injection_room.mp3", again_always, true, 3},
    {"sound/build_pharmacy.mp3", again_always, true, 4},
    {"sound/build_jingshen_room.mp3", again_always, true, 3},
    {"sound/build_operating_center.mp3", again_always, true, 3},
    {"sound/build_wushu_room.mp3", again_always, true, 3},
    {"sound/build_face_lifting.mp3", again_always, true, 3},
    {"sound/build_lightning_room.mp3", again_always, true, 3},
    {"sound/choujiang_bg.mp3", music, false},
    {"sound/choujiang_over.mp3", fanfare, true, 2, 1.6f},
    {"sound/choujiang_round.mp3", again},
    {"sound/emergency_car.mp3"},
    {"sound/deathcame.mp3"},
    {"sound/deathleft.mp3"},
    {"sound/deathattack.mp3"},
    {"sound/challenge_bgm.mp3", music},
    {"sound/earthquake.mp3"},
    {"sound/samsound.mp3", sings},
    {"sound/fart.mp3", often},
    {"sound/achievement_pop.mp3", fanfare, true, 2, 1.6f},
    {"sound/water_slip.mp3", often},
    {"sound/cough.mp3", often, true, 4},
    {"sound/chatter.mp3", often, true, 8},
    {"sound/coin.mp3", climbs, true, 4, 0.5f},
    {"sound/fee.mp3", often, true, 5},
    {"sound/paid.mp3", often, true, 3},
    {"sound/refused.mp3", once, true, 3},
    {"sound/title.mp3", music},
    {"sound/murmur.mp3", around, true, 7},
    {"sound/birds.mp3", around, true, 4},
    {"sound/room_ready.mp3", fanfare, true, 2, 1.4f},
    {"sound/cured.mp3", sings, true, 4},
    {"sound/window_opens.mp3", sings, true, 3},
    {"sound/window_closes.mp3", sings, true, 3},
    {"sound/till.mp3", once, true, 3, 1.2f},
    {"sound/air.mp3", around, true, 2},
    {"sound/far_away.mp3", around, true, 9},
    {"sound/consultation.mp3", often, true, 4},
    {"sound/purse.mp3", sings, true, 2, 0.8f},
    {"sound/advanced_clinic.mp3", often, true, 3},
    {"sound/ward.mp3", often, true, 3},
    {"sound/laboratory.mp3", often, true, 3},
    {"sound/heart_station.mp3", often, true, 3},
    {"sound/ultrasound.mp3", often, true, 3},
    {"sound/disinfection.mp3", often, true, 3},
    {"sound/counselling.mp3", often, true, 3},
    {"sound/acupuncture.mp3", often, true, 3},
    {"sound/biochemistry.mp3", often, true, 3},
    {"sound/teleporter.mp3", often, true, 3},
    {"sound/wishing_room.mp3", often, true, 3},
    {"sound/cloning.mp3", often, true, 3},
    {"sound/intensive_care.mp3", often, true, 3},
    {"sound/knock.mp3", often, true, 3},
    {"sound/another_medal.mp3", tuned, true, 2},
    {"sound/touch.mp3", often, true, 4},
    {"sound/paid_much.mp3", often, true, 2},
    {"sound/paid_dearly.mp3", often, true, 2},
    {"sound/ground.mp3", often, true, 3},
    {"sound/crickets.mp3", around, true, 4},
    {"sound/another_cure.mp3", sings, true, 4},
    {"sound/welcome.mp3", tuned, true, 2},
}};

}  // namespace

std::string SoundRow::take(std::size_t number) const {
    std::string name(path);
    // Numbers beyond the last take start over: with 4 takes, 0 and 4 give coin.mp3 and 5 gives
    // coin_2.mp3. This needs takes to be at least 1 and a dot in the path.
    if (number % takes > 0) name.insert(name.rfind('.'), "_" + std::to_string(number % takes + 1));
    return name;
}

const SoundRow& soundRow(SoundId sound) {
    // The enum counts from 1 and the array from 0. The sound has to be one that the enum names, as
    // the index isn't checked.
    return rows[static_cast<std::size_t>(sound) - 1];
}
