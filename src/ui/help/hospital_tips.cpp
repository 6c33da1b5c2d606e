/*
 * Shows questions and answers by groups, with a legend of signs below them in some groups. Each
 * change of group goes through showGroup(), which empties the list, adds the rows of the table
 * that belong to the group and then the matching lines of the legend.
 */
#include "ui/help/hospital_tips.h"

#include <string>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/views/windows.h"
#include "data/help.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "shell/shell.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/setting_help.layout";
// There are five tabs, so account_elsewhere is no group of its own but only a category in the
// table that can stand in for account.
constexpr int groups = 5, patients = 3, beginners = 4, account = 5, account_elsewhere = 6;

// What the signs over people's heads mean, at the end of a group.
struct Line {
    int group, text;
    // The pattern names the piece of the layout to build; an empty icon means that the line has
    // none.
    const char *pattern, *icon = "";
};
// Lines appear in this order, so a heading has to stand before the signs it belongs to.
constexpr Line legend[] = {
    {patients, 602414, "heading"},
    {patients, 602415, "sign", "sleepy_1"},
    {patients, 602416, "sign", "tire_1"},
    {patients, 602418, "sign", "resignation_1"},
    {patients, 602426, "heading"},
    {patients, 602427, "plain"},
    {beginners, 602508, "sign", "cold_1"},
    {beginners, 602509, "sign", "drink_normal_1"},
    {beginners, 602510, "sign", "angry_1"},
    {beginners, 602511, "sign", "out_1"},
    {beginners, 602512, "sign", "toilet_1"},
    {beginners, 602513, "sign", "died_1"},
    {beginners, 602514, "sign", "cure_1"},
    {beginners, 602515, "sign", "phone_1"},
    {beginners, 602516, "sign", "emergency_1"},
};

// Accounts work in another way there.
int categoryOf(int group) {
    // On ios group 5 reads category 5, elsewhere category 6; the other groups are their own
    // category.
    return group == account && shell().platform() != "ios" ? account_elsewhere : group;
}

}  // namespace

HospitalTips::HospitalTips(engine::Panel& window)
    : window_(window), groups_(window, "group", groups, [this](int group) { showGroup(group); }) {
    engine::spriteFrames().load("status_icon/status.plist");
    showGroup(1);
    widget<Button>(window, "back").onClick([] { openWindow(DialogId::settings); });
}

void HospitalTips::showGroup(int group) {
    groups_.show(group);
    auto& list = widget<engine::List>(window_, "entries");
    list.clear();
    for (const auto& row : HelpRow::all()) {
        if (row.category != categoryOf(group)) continue;
        engine::Node& entry = list.addItem(engine::makeFromLayout(layout, "entry"));
        widget<Label>(entry, "question").setText(getlang(row.question));
        widget<Label>(entry, "answer").setText(getlang(row.answer));
    }
    for (const Line& line : legend) {
        // Compares the group itself, not its category, so the legend is the same on every
        // platform.
        if (line.group != group) continue;
        engine::Node& made = list.addItem(engine::makeFromLayout(layout, line.pattern));
        // The piece may be a Label itself or hold one named "text"; the cast finds out which.
        auto* const label = dynamic_cast<Label*>(&made);
        (label ? *label : widget<Label>(made, "text")).setText(getlang(line.text));
        // Looks at the first character, which is the terminating zero when there is no icon.
        if (*line.icon) widget<engine::Sprite>(made, "icon").setImage("#" + std::string(line.icon));
    }
    list.arrange();
    // A new group begins at the top, not where the last one was left.
    list.scrollTo({0, 0});
}
