/*
 * Maps each function to the hospital level that opens it. Some levels are plain numbers in the
 * switch, the others are constants of the headers included here, so changing such a constant moves
 * the opening along with it.
 */
#include "data/new_functions.h"

#include "data/chat_rules.h"
#include "data/occasion_levels.h"
#include "data/season_pass.h"
#include "data/tournament.h"
#include "data/unions.h"

int levelOf(NewFunction function) {
    // There is no default, so that compilers can warn when a new function has no case.
    switch (function) {
        using enum NewFunction;
        case none:
            return 0;
        case donation_box:
        case experience_cabinet:
            return 3;
        case research:
        case daily_quests:
        case lucky_wheel:
        case officers:
            return 4;
        case ticket_shop:
            return 5;
        case goals:
            return 6;
        case friends:
            return 7;
        case stages:
            return 9;
        case offers:
            return 10;
        case chat:
            return chat_from_level;
        case calendar:
            return perk::activities_from_level;
        case emergencies:
            return emergencies_from_level;
        case season_pass:
            return season_pass::from_level;
        case unions:
        case union_race:
            return union_founding_level;
        case tournament:
            return tournament::from_level;
        case experience_exchange:
            return swaps_from_level;
    }
    // Only a number outside the enumeration gets here.
    return 0;
}
