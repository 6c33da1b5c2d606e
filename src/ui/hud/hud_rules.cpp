#include "ui/hud/hud_rules.h"

#include "app/config/game_config.h"

namespace {

constexpr int staff_from = 3, phone_from = 2;

// A new player finds the phone at once; later it takes its level.
std::optional<bool> shownAtLogin(int button, int hospital_level, bool tutorial_over) {
    const bool shown = (button == ButtonId::DOCTOR && hospital_level >= staff_from) ||
                       (button == ButtonId::PHONE && hospital_level >= 1) ||
                       (button == ButtonId::QUEST && tutorial_over);
    return shown ? std::optional(true) : std::nullopt;
}

std::optional<bool> shownAtHome(int button, int hospital_level) {
    switch (button) {
        case ButtonId::DOCTOR:
            return hospital_level >= staff_from;
        case ButtonId::PHONE:
            return hospital_level >= phone_from;
        // The one is offered by events, the other needs broken devices.
        case ButtonId::SALES:
        case ButtonId::REPAIR_ALL:
            return std::nullopt;
        default:
            return true;
    }
}

}  // namespace

std::optional<bool> buttonShown(int button, HudMoment moment, int hospital_level, bool tutorial_over) {
    if (button == ButtonId::SUGGESTED) return std::nullopt;
    switch (moment) {
        case HudMoment::login:
            return shownAtLogin(button, hospital_level, tutorial_over);
        case HudMoment::home:
        case HudMoment::editor_closed:
            return shownAtHome(button, hospital_level);
        // It shows the hospital that is visited.
        case HudMoment::visit:
            return button == ButtonId::HOSPITAL ? std::nullopt : std::optional(false);
        case HudMoment::editor_opened:
            return false;
    }
    return std::nullopt;
}
