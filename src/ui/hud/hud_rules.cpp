#include "ui/hud/hud_rules.h"

#include "app/config/button_id.h"

namespace {

constexpr int staff_from = 3, sales_from = 3;

// Those that a new player finds one after the other.
std::optional<bool> shownByNow(int button, int hospital_level, bool tutorial_over) {
    switch (button) {
        case ButtonId::DOCTOR:
            return hospital_level >= staff_from;
        case ButtonId::SALES:
            return hospital_level >= sales_from;
        case ButtonId::PHONE:
            return true;
        case ButtonId::QUEST:
            return tutorial_over;
        default:
            return std::nullopt;
    }
}

std::optional<bool> shownAtHome(int button) {
    switch (button) {
        // It needs broken devices.
        case ButtonId::REPAIR_ALL:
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
            return by_now ? by_now : shownAtHome(button);
        // It shows the hospital that is visited.
        case HudMoment::visit:
            return button == ButtonId::HOSPITAL ? std::nullopt : std::optional(false);
        case HudMoment::editor_opened:
            return false;
    }
    return std::nullopt;
}
