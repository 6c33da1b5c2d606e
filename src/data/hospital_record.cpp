/*
 * Translates between the values of a hospital's record and their text keys. One constant table
 * serves both ways: keyOf() takes the line at the value's number, while hospitalKey() searches the
 * lines for a key. The first way works only while the lines stand in the order of the enum, which
 * a check at compile time enforces.
 */
#include "data/hospital_record.h"

#include <algorithm>
#include <iterator>

namespace {

struct Row {
    HospitalKey value;
    std::string_view key;
};

// A new value needs its line here at the same place as in HospitalKey. The keys must differ from
// one another, because hospitalKey() returns the first match; inOrder() looks at the values only.
constexpr Row rows[] = {
    {HospitalKey::level, "hl"},
    {HospitalKey::experience, "h_exp"},
    {HospitalKey::money, "hm"},
    {HospitalKey::gems, "hg"},
    {HospitalKey::crystals, "home_crystal"},
    {HospitalKey::prestige, "hp"},
    {HospitalKey::honour, "h_ww"},
    {HospitalKey::name, "hn"},
    {HospitalKey::description, "hd"},
    {HospitalKey::blue_cards, "b_card"},
    {HospitalKey::yellow_cards, "y_card"},
    {HospitalKey::purple_cards, "p_card"},
    {HospitalKey::experience_books_1, "home_jysm"},
    {HospitalKey::experience_books_2, "home_jysx"},
    {HospitalKey::experience_books_3, "home_jysz"},
    {HospitalKey::experience_books_4, "home_jysd"},
    {HospitalKey::experience_books_5, "home_jysc"},
    {HospitalKey::small_speed_ups, "home_cdx"},
    {HospitalKey::medium_speed_ups, "home_cdz"},
    {HospitalKey::large_speed_ups, "home_cdd"},
    {HospitalKey::spin_tickets, "home_cjj"},
    {HospitalKey::stage_tickets, "home_tzj"},
    {HospitalKey::ad_tickets, "adtickets"},
    {HospitalKey::emergency_tickets, "home_jjjy"},
    {HospitalKey::emergency_restarts, "home_jjjy_restart"},
    {HospitalKey::revive_cards, "home_revivecard"},
    {HospitalKey::revive_cards_bought, "buy_revivecard"},
    {HospitalKey::balance_car_boxes, "carbox"},
    {HospitalKey::christmas_boxes, "christmas_giftbox"},
    {HospitalKey::boxes, "box_lst"},
    {HospitalKey::moon_cakes, "zq_num"},
    {HospitalKey::party_score, "party_score"},
    {HospitalKey::union_keys_1, "key_1"},
    {HospitalKey::union_keys_2, "key_2"},
    {HospitalKey::union_keys_3, "key_3"},
    {HospitalKey::union_contribution, "uncontribution"},
    {HospitalKey::union_lead, "transform_leader"},
    {HospitalKey::supports_used, "party_help"},
    {HospitalKey::salary_state, "salary_state"},
    {HospitalKey::bankruptcy, "action"},
    {HospitalKey::patient_ids, "home_patient_ids"},
    {HospitalKey::patients, "hpn"},
    {HospitalKey::patients_cured, "hpsn"},
    {HospitalKey::patients_died, "hpdn"},
    {HospitalKey::patients_unserved, "hpen"},
    {HospitalKey::patients_sent_away, "hpgn"},
    {HospitalKey::doctors, "hdn"},
    {HospitalKey::nurses, "hnn"},
    {HospitalKey::cleaners, "hcn"},
    {HospitalKey::doctors_left, "h_e_d_e_num"},
    {HospitalKey::doctors_dismissed, "h_e_d_g_num"},
    {HospitalKey::doctors_died, "h_e_d_d_num"},
    {HospitalKey::nurses_left, "h_e_n_e_num"},
    {HospitalKey::nurses_dismissed, "h_e_n_g_num"},
    {HospitalKey::nurses_died, "h_e_n_d_num"},
    {HospitalKey::cleaners_left, "h_e_c_e_num"},
    {HospitalKey::cleaners_dismissed, "h_e_c_g_num"},
    {HospitalKey::cleaners_died, "h_e_c_d_num"},
    {HospitalKey::hospital_value, "h_val"},
    {HospitalKey::departments, "d_val"},
    {HospitalKey::deaths, "d_num"},
    {HospitalKey::income, "m_val"},
    {HospitalKey::salaries, "s_val"},
    {HospitalKey::logins, "logind_num"},
    {HospitalKey::payments, "pay_num"},
    {HospitalKey::last_payment, "pay_time"},
};

// Compares each line's value with its place, counted from 0, so two swapped lines or one left out
// in the middle fail in the loop.
constexpr bool inOrder() {
    int place = 0;
    for (const Row& row : rows) {
        if (static_cast<int>(row.value) != place++) return false;
    }
    // Lines missing at the end would pass the loop. The count catches them, since number_of_keys
    // comes last and so equals the number of values before it.
    return place == static_cast<int>(HospitalKey::number_of_keys);
}
static_assert(inOrder(), "a line for each value, in the order of their names");

}  // namespace

// Takes the line without a search or a range check: value must be one of the real values, not
// number_of_keys, whose place lies just past the last line.
std::string_view keyOf(HospitalKey value) {
    return rows[static_cast<int>(value)].key;
}

// Compares whole keys, line by line and with case; an unknown key gives an empty optional.
std::optional<HospitalKey> hospitalKey(std::string_view key) {
    const auto row =
        std::find_if(std::begin(rows), std::end(rows), [&](const Row& r) { return r.key == key; });
    // The value is wrapped here so that both branches have a common type.
    return row == std::end(rows) ? std::nullopt : std::optional(row->value);
}
