// What the hospital's level opens, for the game and the server alike.
#pragma once

// A bubble introduces each (ui/hud/new_function_bubbles.cpp). Players' devices remember the numbers.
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
int levelOf(NewFunction function);
