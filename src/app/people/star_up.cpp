/*
 * Shows a sign over a person's head with what a new star brings. playUpgradeStar subtracts the
 * StarRow of the earlier star from that of the new one and writes the differences into a loaded
 * layout. The sign hangs on the role under a fixed name, which is how hideUpgradeStar and the next
 * call find it again.
 */
#include "app/people/star_up.h"

#include <algorithm>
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
constexpr double seconds = 4;
constexpr int panel_z = 5;
// From this star on, people don't get faster: they last longer.
constexpr int lasts_longer_from = 9;
constexpr int energy = 606220;

std::string gain(int now, int before) {
    return "+" + std::to_string(now - before);
}

struct StarUp : Node {
    // Keeps the star that the shown gains count from, so that a further rise can start there.
    explicit StarUp(int first) : from(first) {}
    int from;
};

}  // namespace

void hideUpgradeStar(Role& role) {
    if (Node* const shown = role.find(panel_name)) shown->remove();
}

void playUpgradeStar(Role& role, int from, int star, hospital::Kind kind) {
    // Must be read before the old sign is removed. If a sign for 3 to 4 is still up and 4 to 5
    // follows, from becomes 3 and the new sign tells the gain of both.
    if (const auto* const shown = dynamic_cast<StarUp*>(role.find(panel_name)))
        from = std::min(from, shown->from);
    hideUpgradeStar(role);
    const auto* const now = StarRow::get(star);
    const auto* const before = StarRow::get(from);
    if (!now || !before) {
        logError("Role:PlayUpgradeStar got invalid star level: " + std::to_string(star));
        return;
    }
    auto& sign = role.add<StarUp>(from);
    sign.setName(panel_name);
    sign.setZ(panel_z);
    sign.setOpacityPassedOn(true);
    Panel& panel = loadLayout(sign, "ui/ui/starup_ui.layout");
    panel.setOpacityPassedOn(true);
    panel.setAnchor({0.5f, 0});
    panel.setPosition(role.top() + Point{0, 10});
    widget<Label>(panel, "star").setText(std::to_string(star));
    auto& cure = *panel.find("cure");
    cure.setVisible(kind != hospital::Kind::cleaner);
    widget<Label>(cure, "value").setText(gain(now->star_rate, before->star_rate));
    auto& second = *panel.find("second");
    auto& value = widget<Label>(second, "value");
    // Only the star reached decides: a joined rise from 7 to 9 shows energy, not speed.
    if (star < lasts_longer_from) {
        value.setText("+" + asPercent((now->work_speed_rate - before->work_speed_rate) / 100));
    } else {
        widget<Label>(second, "title").setText(getlang(energy));
        value.setText(gain(now->energy, before->energy));
    }
    panel.arrange();
    role.coverHead(panel);
    // It covers nothing that the player is busy with.
    sign.everyFrame([&sign](double) { sign.setVisible(Attention::getInstance().mayHear()); });
    goAfter(sign, seconds);
}
