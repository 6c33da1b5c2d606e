#pragma once

#include <optional>
#include <string_view>

// Everything that the record of a hospital holds: what it owns, and what it has been through. Server and game
// know each value by this name, and tell each other of it under its key.
enum class HospitalKey {
    level,
    experience,
    money,
    gems,
    crystals,
    prestige,
    honour,
    name,
    description,
    blue_cards,
    yellow_cards,
    purple_cards,
    experience_books_1,
    experience_books_2,
    experience_books_3,
    experience_books_4,
    experience_books_5,
    small_speed_ups,
    medium_speed_ups,
    large_speed_ups,
    spin_tickets,
    stage_tickets,
    ad_tickets,
    emergency_tickets,
    emergency_restarts,
    revive_cards,
    revive_cards_bought,
    balance_car_boxes,
    christmas_boxes,
    boxes,
    moon_cakes,
    party_score,
    union_keys_1,
    union_keys_2,
    union_keys_3,
    union_contribution,
    // How handing over the lead of the union went.
    union_lead,
    // A bankruptcy: how often the server has helped, whether the salaries can be paid, and how it ended.
    supports_used,
    salary_state,
    bankruptcy,
    // The kinds of patients that were bought.
    patient_ids,
    patients,
    patients_cured,
    patients_died,
    patients_unserved,
    patients_sent_away,
    doctors,
    nurses,
    cleaners,
    doctors_left,
    doctors_dismissed,
    doctors_died,
    nurses_left,
    nurses_dismissed,
    nurses_died,
    cleaners_left,
    cleaners_dismissed,
    cleaners_died,
    hospital_value,
    departments,
    deaths,
    income,
    salaries,
    logins,
    // In real money: how often, and when last.
    payments,
    last_payment,
    number_of_keys,
};

// The key under which a value travels in home_main_info, and is stored.
std::string_view keyOf(HospitalKey value);
std::optional<HospitalKey> hospitalKey(std::string_view key);
