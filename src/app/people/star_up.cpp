#include "app/people/star_up.h"

#include <string>

#include "app/people/role.h"
#include "app/views/attention.h"
#include "data/lang.h"
#include "data/staff.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/panel.h"
#include "framework/log.h"

using namespace engine;

namespace {

constexpr const char* panel_name = "star_up";
constexpr double seconds = 30;
constexpr int panel_z = 5;
// From this star on, people don't get faster: they last longer.
constexpr int lasts_longer_from = 9;
constexpr int energy = 606220;

std::string gain(int now, int before) {
    return "+" + std::to_string(now - before);
}

}  // namespace

void hideUpgradeStar(Role& role) {
    if (Node* const shown = role.find(panel_name)) shown->remove();
}

void playUpgradeStar(Role& role, int star, hospital::Kind kind) {
    hideUpgradeStar(role);
    const auto* const now = StarRow::get(star);
    const auto* const before = StarRow::get(star - 1);
    if (!now || !before) {
        logError("Role:PlayUpgradeStar got invalid star level: " + std::to_string(star));
        return;
    }
    Panel& panel = loadLayout(role, "ui/ui/starup_ui.layout", panel_z);
    panel.setName(panel_name);
    panel.setAnchor({0.5f, 0});
    panel.setPosition(role.top() + Point{0, 10});
    widget<Label>(panel, "star").setText(std::to_string(star));
    auto& cure = *panel.find("cure");
    cure.setVisible(kind != hospital::Kind::cleaner);
    widget<Label>(cure, "value").setText(gain(now->star_rate, before->star_rate));
    auto& second = *panel.find("second");
    auto& value = widget<Label>(second, "value");
    if (star < lasts_longer_from) {
        value.setText("+" + asPercent((now->work_speed_rate - before->work_speed_rate) / 100));
    } else {
        widget<Label>(second, "title").setText(getlang(energy));
        value.setText(gain(now->energy, before->energy));
    }
    panel.arrange();
    role.coverHead(panel);
    // It covers nothing that the player is busy with.
    panel.everyFrame([&panel](double) { panel.setVisible(Attention::getInstance().mayHear()); });
    goAfter(panel, seconds);
}
