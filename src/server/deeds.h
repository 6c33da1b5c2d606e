// What players have done, counted in one place: quests, goals, achievements and statistics all read it.
#pragma once

#include <cstdint>
#include <vector>

#include "server/player.h"

namespace server {

// Stored by its number: a new one stands at the end.
enum class Deed : int {
    // Patients. What it is about is the disease.
    received = 1,
    cured,
    died,
    left,
    sent_away,
    fee_earned,
    cured_with_traits,
    cured_of_others,   // of another member of the union
    came_for_contest,  // and has gone home; what it is about is the contest, a PatientEvent
    emergency_ended,
    emergency_mastered,  // everybody was cured
    // Money that came in, but for what comes back; and levels reached.
    money_earned,
    level_reached,
    // Staff. What a hire and a dismissal are about is the kind.
    hired,
    dismissed,
    quit,
    raised,
    applicants_bought,
    dressed,
    book_read,
    member_renamed,
    experience_swapped,
    own_gear_awakened,
    own_gear_perfected,
    polished,
    gear_line_opened,
    study_begun,
    study_ended,
    skill_forgotten,
    dormitory_opened,
    // The hospital.
    device_bought,
    statue_dedicated,
    vehicle_bought,
    trip_made,  // what it is about: 1 with a cured patient, 2 with another one
    own_safe_emptied,
    other_safe_emptied,
    room_upgraded,
    researched,
    hospital_renamed,
    bankrupt,
    rune_used,
    energy_drunk,
    litter_cleared,
    thief_caught,
    inspector_received,
    thanked,
    // The days.
    wheel_spun,
    jackpot_won,
    day_played,
    gift_taken,
    calendar_filled,
    daily_quest_done,
    // What the game alone sees, and reports.
    rescued,
    diagnosed_early,
    treated_fully,
    vampire_bit,
    fire_put_out,
    sleeper_woken,
    possession_ended,
    cloud_cleared,
    // Contests and unions.
    stage_won,
    stage_won_with_three_stars,
    tournament_quest_done = 64,  // 63 is free
    union_joined,
    union_quest_done,
    hard_union_quest_done,  // worth 300 points or more
    union_points_earned,
    // Others.
    visited,
    liked,
    like_received,  // what it is about is 1, where it came from somebody who plays
    spoke_to_world,
    spoke_to_union,
    befriended,
    patient_handed_over,
    // Events. What a box is about is its level; a big one counts as such, too.
    box_opened,
    rabbit_caught,
    easter_good_taken,
    packet_opened,
    sock_good_taken,
    cake_good_taken,
    summer_run_won,  // most were cured; what it is about is its star level
    party_good_taken,
    pass_completed,
    balance_car_ridden,
    video_watched,
    offline_earnings_taken,
    room_built,
    // What brings something only so often a day.
    found,  // what it is about is the item
    drink_sold,
    loot_taken,
    inspection_paid,
    thanks_paid,
    polished_free,
    // Of level 7 or more.
    big_box_received,
    // Without a ticket: each is dearer on the same day.
    wheel_turned,
    greeted_union,
    wrote_letter,
    union_key_earned,
    // Or with three. What it is about is the stage, as with all that are won.
    stage_won_with_two_stars,
    // In this moment: the player still belongs to it.
    union_left,
    stage_tried_free,
    reported_somebody,
    patient_taken_in,  // from another member of the union
    summer_run_begun,
    festival_patient_cured,
    sock_found,
    land_opened,
    // Begun anew, or deleted. In this moment it is still there.
    hospital_given_up,
    // Patients whom the hospital has cured by itself, while its player was away. What it is about is the
    // disease.
    cured_alone,
    patient_looked_at,  // at their sheet; the game alone sees that, too
};

// Says that it has happened, once, to whom it may concern. `what` it was about, where a line above tells.
void did(const Player& player, Deed deed, std::int64_t times = 1, int what = 0);
// Once more, if the day has room for it: false, when it has happened so often today.
bool didAgain(const Player& player, Deed deed, std::int64_t most_a_day);

// All that there ever was; with a `what`, of that alone. Tasks count from when they are given: records.h.
std::int64_t times(const Player& player, Deed deed, int what = 0);
std::int64_t timesToday(const Player& player, Deed deed, int what = 0);
// Everything that it has ever been about.
std::vector<int> subjectsOf(const Player& player, Deed deed);
// Of all days, the one with the most.
std::int64_t timesOnBestDay(const Player& player, Deed deed);
// One after the other: cures without a patient lost between them, days without one left out.
std::int64_t longestRun(const Player& player, Deed deed);
std::int64_t presentRun(const Player& player, Deed deed);
// Whether this ends a run of the other one.
bool endsRun(Deed setback, Deed of);

}  // namespace server
