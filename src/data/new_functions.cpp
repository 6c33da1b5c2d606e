#include "data/new_functions.h"

#include <algorithm>

#include "data/chat_rules.h"
#include "data/occasion_levels.h"
#include "data/season_pass.h"
#include "data/tournament.h"
#include "data/unions.h"

std::span<const OpenedAt> newFunctions() {
    static constexpr OpenedAt functions[] = {{4, NewFunction::research, 3},
                                             {chat_from_level, NewFunction::chat},
                                             {4, NewFunction::daily_quests},
                                             {4, NewFunction::lucky_wheel},
                                             {perk::activities_from_level, NewFunction::calendar},
                                             {3, NewFunction::donation_box, 5},
                                             {5, NewFunction::ticket_shop},
                                             {6, NewFunction::goals},
                                             {3, NewFunction::experience_cabinet, 6},
                                             {7, NewFunction::friends},
                                             {emergencies_from_level, NewFunction::emergencies},
                                             {9, NewFunction::stages},
                                             {10, NewFunction::offers},
                                             {4, NewFunction::officers, 10},
                                             {season_pass::from_level, NewFunction::season_pass},
                                             {union_founding_level, NewFunction::unions},
                                             {union_founding_level, NewFunction::union_race},
                                             {tournament::from_level, NewFunction::tournament},
                                             {swaps_from_level, NewFunction::experience_exchange}};
    return functions;
}

static OpenedAt rowOf(NewFunction function) {
    const auto functions = newFunctions();
    const auto found = std::ranges::find(functions, function, &OpenedAt::function);
    return found == functions.end() ? OpenedAt{} : *found;
}
int levelOf(NewFunction function) {
    return rowOf(function).level;
}
int toldAt(NewFunction function) {
    return rowOf(function).told;
}
