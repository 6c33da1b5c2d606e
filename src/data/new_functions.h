#pragma once

// What the hospital's level opens, and a bubble introduces in its turn (ui/hud/un_lock_view.h). Players'
// devices remember the numbers.
enum class NewFunction {
    none,
    emergencies,
    goals,
    daily_quests,
    donation_box,
    experience_cabinet,
    research,
    stages,
    lucky_wheel,
    unions,
    union_race,
    experience_exchange,
    officers,
    chat,
    calendar,
    season_pass,
    ticket_shop,
    tournament,
    friends,
    offers
};
