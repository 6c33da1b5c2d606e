// What the hospital's level opens, for the game and the server alike.
#pragma once

#include <span>

// A bubble introduces each (ui/hud/new_function_bubbles.h). Players' devices remember the numbers.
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
// The game speaks of some at another level: when they are of use.
int toldAt(NewFunction function);

struct OpenedAt {
    int level = 0;
    NewFunction function = NewFunction::none;
    int told = level;
};
// In the order in which the game speaks of them.
std::span<const OpenedAt> newFunctions();
