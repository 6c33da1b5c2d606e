#pragma once

#include <optional>

#include "server/player.h"

namespace server {

// Why a request isn't done, in words that tell its player what to do now: texts of the game.
enum class Why : int {
    builders_are_busy = 600000,
    too_few_coins = 600002,
    too_few_gems = 600004,
    storage_is_full = 609497,
    price_has_changed = 690300,
    has_too_little = 691500,
    quest_needs_it = 697320,

    has_changed = 691501,
    is_gone = 609101,
    was_taken_before = 691502,
    likes_are_used_up = 601153,
    likes_it_already = 698040,
    enough_today = 691503,
    level_too_low = 691504,
    is_named_badly = 691505,
    is_unreadable = 676450,

    event_is_over = 611431,
    offer_is_over = 681016,
    season_is_over = 691506,
    tournament_is_over = 691507,
    race_is_over = 691508,
    emergency_runs = 502631,
    challenge_runs = 605023,
    tournament_round_runs = 630105,

    place_is_taken = 691509,
    room_is_worked_on = 691510,
    room_has_students = 691511,
    study_room_is_full = 609148,
    research_runs = 691512,
    booster_runs = 691513,

    works_here = 679602,
    is_asleep_or_studies = 691514,
    applicants_have_changed = 691515,

    is_in_a_union = 609416,
    is_in_no_union = 691516,
    does_not_lead = 691517,
    has_a_union_quest = 691518,
    has_had_all_union_quests = 691519,
};

// Always false, so that it stands where the condition does:
//
//     return hasIdleBuilder(player) || refuse(player, Why::builders_are_busy);
//
// The player reads it with the answer, whatever that looks like. What is paid or given afterwards was done
// after all, and nobody reads anything.
bool refuse(const Player& player, Why why);

// Whom a request names. Who was deleted never comes back: the player reads that there is nobody.
std::optional<Player> findOrRefuse(const Player& player, const Value& id);

}  // namespace server
