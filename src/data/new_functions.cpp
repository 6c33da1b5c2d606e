#include "data/new_functions.h"

#include "data/chat_rules.h"
#include "data/occasion_levels.h"
#include "data/season_pass.h"
#include "data/tournament.h"
#include "data/unions.h"

std::span<const OpenedAt> newFunctions() {
    static constexpr OpenedAt functions[] = {{chat_from_level, NewFunction::chat},
                                             {3, NewFunction::donation_box},
                                             {3, NewFunction::experience_cabinet},
                                             {4, NewFunction::daily_quests},
                                             {4, NewFunction::research},
                                             {4, NewFunction::lucky_wheel},
                                             {4, NewFunction::officers},
                                             {perk::activities_from_level, NewFunction::calendar},
                                             {6, NewFunction::goals},
                                             {7, NewFunction::friends},
                                             {emergencies_from_level, NewFunction::emergencies},
                                             {9, NewFunction::stages},
                                             {10, NewFunction::offers},
                                             {season_pass::from_level, NewFunction::season_pass},
                                             {union_founding_level, NewFunction::unions},
                                             {union_founding_level, NewFunction::union_race},
                                             {17, NewFunction::ticket_shop},
                                             {tournament::from_level, NewFunction::tournament},
                                             {swaps_from_level, NewFunction::experience_exchange}};
    return functions;
}

int levelOf(NewFunction function) {
    for (const OpenedAt& opened : newFunctions()) {
        if (opened.function == function) return opened.level;
    }
    return 0;
}
