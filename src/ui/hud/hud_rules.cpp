/*
 * Decides from the moment, the level and the tutorial whether a button appears, disappears or is
 * left alone. buttonShown first asks shownByNow about buttons with a condition of their own, and
 * at home shownAtHome answers for the others. Nothing is remembered between calls.
 */
#include "ui/hud/hud_rules.h"

#include "app/config/button_id.h"
#include "data/chat_rules.h"

namespace {

constexpr int staff_from = 3, sales_from = 3;

// Those that a new player finds one after the other.
std::optional<bool> shownByNow(int button, int hospital_level, bool tutorial_over) {
    switch (button) {
        case ButtonId::staff:
            return hospital_level >= staff_from;
        case ButtonId::chat:
            return hospital_level >= chat_from_level;
        case ButtonId::offers:
            return hospital_level >= sales_from;
        case ButtonId::quest:
            return tutorial_over;
        default:
            return std::nullopt;
    }
}

std::optional<bool> shownAtHome(int button) {
    switch (button) {
        // They need broken devices, and somebody who calls.
        case ButtonId::repair_all:
        case ButtonId::phone:
            return std::nullopt;
        default:
            return true;
    }
}

}  // namespace

std::optional<bool> buttonShown(int button, HudMoment moment, int hospital_level, bool tutorial_over) {
    const auto by_now = shownByNow(button, hospital_level, tutorial_over);
    switch (moment) {
        case HudMoment::login:
            return by_now;
        case HudMoment::home:
        case HudMoment::editor_closed:
            // This tests whether there is an answer, not whether it is yes: staff at level 2
            // yields false and stays hidden, without shownAtHome being asked.
            return by_now ? by_now : shownAtHome(button);
        // It shows the hospital that is visited.
        case HudMoment::visit:
            return button == ButtonId::hospital ? std::nullopt : std::optional(false);
        case HudMoment::editor_opened:
            return false;
    }
    return std::nullopt;
}
