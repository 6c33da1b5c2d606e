/*
 * Goes through the open research lines and picks the one whose next level would let the hospital
 * treat the most additional patients, provided that nothing is in research and the player's own
 * hospital is there.
 */
#include "app/progress/missed_research.h"

#include "app/life/on_show.h"
#include "app/progress/research.h"
#include "hospital/cure_chance.h"

std::optional<MissedResearch> missedResearch() {
    constexpr double few = 0.5;
    const auto* const hospital = OnShow::getInstance().own();
    if (!hospital || Research::getInstance().getLevel()) return std::nullopt;
    std::optional<MissedResearch> best;
    for (const Research::Line& line : Research::getInstance().lines()) {
        if (line.state != Research::Line::State::open) continue;
        const auto more = treatedMore(*hospital, *line.next);
        if (more.lacks || more.from_level > hospital->conditions.level) continue;
        // A gain must exceed 0.5 to count at all; of equal gains the first one stays.
        if (more.percent > (best ? best->percent : few)) best = {line.reached, line.next, more.percent};
    }
    return best;
}
