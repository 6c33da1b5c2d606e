/*
 * Shows the exclusive gear of one kind of staff and lets the player activate it or raise its
 * level. What is drawn follows from `shown_level_`, not from the roster directly: a tap only sends
 * a request, and when the roster reports an answer, answered() compares the level shown with the
 * new one and redraws if it rose. Activation costs gems, each further level crystals. Without a
 * member the window is a preview at the top level, with no buttons to pay.
 */
#include "ui/staff/exclusive_view.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "app/app.h"
#include "app/controls/confirm_box.h"
#include "app/controls/confirm_boxes.h"
#include "app/hospital_info.h"
#include "app/offers/sales.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/staff/staff_roster.h"
#include "app/views/answers.h"
#include "app/views/ink.h"
#include "app/views/message_box_request.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/growth_prices.h"
#include "data/lang.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "shell/shell.h"
#include "ui/help/window_help.h"
#include "ui/staff/gear_cells.h"
#include "ui/staff/gear_lines.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/popup.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int confirm = 502602;

std::string words(int id) {
    return std::string(getlang(id));
}

// Cure and work speed are written as percentages, other attributes as plain numbers: 12 becomes
// "+12".
std::string amountOf(int attribute, int amount) {
    const bool in_percent = attribute == static_cast<int>(StaffAttribute::cure) ||
                            attribute == static_cast<int>(StaffAttribute::work_speed);
    return "+" + (in_percent ? asPercent(amount) : std::to_string(amount));
}

void send(const char* request, const std::string& member) {
    sendOnce(request, {{"m_id", member}});
}

}  // namespace

// The kind must have a row of exclusive gear, since `gear_` refers to it from the start. The
// kind's row itself is kept by reference too and has to outlive the window.
ExclusiveView::ExclusiveView(const EmployeeRow& kind, std::string member)
    : kind_(kind),
      member_(std::move(member)),
      gear_(*ExclusiveGearRow::get(kind.id)),
      window_(loadLayout(*this, "ui/ui/exclusive_ui.layout")) {
    setZ(1);
    keepOnScreen(window_);
    widget<Sprite>(window_, "icon").setImage(ownGearOf(kind_));
    widget<Label>(window_, "title").setText(getlang(gear_.ex_name));
    widget<Label>(window_, "effect").setText(gear_.ex_des ? getlang(gear_.ex_des) : "");
    showPrice(widget<Button>(window_, "activate"), {.gems = gear_activation_price});
    widget<Button>(window_, "close").onClick([this] { remove(); });
    constexpr int about = 632063, lines = 3;
    explainWith(widget<Button>(window_, "help"), about, lines);
    // Gems are spent without a box that asks, so the button wants a second tap. The upgrade asks
    // in a box instead.
    onSecondTap(widget<Button>(window_, "activate"), [this] { activate(); });
    widget<Button>(window_, "upgrade").onClick([this] { upgrade(); });
    listening_.push_back(StaffRoster::getInstance().exclusive_answered.listen([this] { answered(); }));
    // A window that opens takes its place.
    listening_.push_back(DialogManager::getInstance().opening.listen([this] { remove(); }));
    // Has to come before refresh(), which draws this level and doesn't look it up.
    shown_level_ = level();
    refresh();
}

// Without a member it is the top level, so that the preview shows the gear at its best. A member
// that the roster no longer finds counts as level 0.
int ExclusiveView::level() const {
    if (member_.empty()) return top_gear_level;
    const auto* const member = StaffRoster::getInstance().find(member_);
    return member ? member->gear_level : 0;
}

void ExclusiveView::refresh() {
    const int level = shown_level_;
    const bool is_top = level >= top_gear_level, preview = member_.empty();
    widget<Label>(window_, "level").setText(std::to_string(level) + "/" + std::to_string(top_gear_level));
    // The float comes first, so that the division isn't cut to whole numbers: level 1 of 4 would
    // give 25, not 0.
    widget<engine::Bar>(window_, "levels").setPercent(100.f * static_cast<float>(level) / top_gear_level);
    showAttribute("first", gear_.ex1_type, gear_.ex1_num);
    showAttribute("second", gear_.ex2_type, gear_.ex2_num);
    widget<Label>(window_, "effect").setColor(is_top ? ink::plain : ink::caption);
    window_.find("asleep")->setVisible(!is_top);

    // What counts below is whether there is a price, not how high it is. Without one the upgrade
    // button is hidden, and the 0 passed to showCrystals() only fills a button that nobody sees.
    const std::optional<int> price = gearPrice(gear_, level);
    window_.find("activate")->setVisible(!preview && level == 0);
    window_.find("upgrade")->setVisible(!preview && price);
    window_.find("max")->setVisible(!preview && is_top);
    window_.find("owned")->setVisible(!preview && price);
    widget<Label>(window_, "crystals").setText(formatNumber(HospitalInfo::getInstance().getCrystals()));
    showCrystals(price.value_or(0));
    arrange();
}

// As `showPrice` does it for coins and gems.
void ExclusiveView::showCrystals(int price) {
    const bool enough = HospitalInfo::getInstance().getCrystals() >= price;
    auto& button = widget<Button>(window_, "upgrade");
    button.setImage(enough ? "kit/button_green.png" : "kit/button_white.png");
    // The button holds two versions of the price, one for each look. Both get the number, but only
    // one is visible.
    button.find("enough")->setVisible(enough);
    button.find("too_dear")->setVisible(!enough);
    for (const char* look : {"enough", "too_dear"})
        widget<Label>(widget<Panel>(button, look), "price").setText(formatNumber(price));
}

// What it adds today, and behind it what the next level makes of it.
void ExclusiveView::showAttribute(const char* name, int attribute, int per_level) {
    auto& row = widget<Panel>(window_, name);
    widget<Sprite>(row, "attribute").setImage(signOf(attribute));
    widget<Label>(row, "name").setText(getlang(nameOf(attribute)));
    // The amount grows evenly with the level: with 5 per level, level 2 shows "+10" now and "+15"
    // next. At level 0 only the next amount, "+5", is visible; at the top only the present one, as
    // there is no level beyond.
    widget<Label>(row, "now").setText(amountOf(attribute, per_level * shown_level_));
    row.find("now")->setVisible(shown_level_ > 0);
    widget<Label>(row, "next").setText(amountOf(attribute, per_level * (shown_level_ + 1)));
    for (const char* const part : {"next", "arrow"})
        row.find(part)->setVisible(shown_level_ < top_gear_level);
}

// Changes nothing on the screen itself; that waits for answered().
void ExclusiveView::activate() {
    if (hasGems(gear_activation_price)) send("active_member_execsive", member_);
}

void ExclusiveView::upgrade() {
    constexpr int question = 632054;
    const int price = gearPrice(gear_, shown_level_).value_or(0);
    const auto crystals = HospitalInfo::getInstance().getCrystals();
    // With a price of 50 and 30 crystals, 20 are missing. The cast comes after the comparison,
    // when the count is known to be below an int.
    if (crystals < price) return tellMissing(price - static_cast<int>(crystals));
    // The function for the box keeps a copy of the member's id and not this view, so it still
    // works if the view has gone by the time the player confirms.
    NoticeBox::show(window_, fillText(question, price, shown_level_ + 1), words(confirm),
                    [member = member_] { send("upgrade_member_execsive", member); });
}

void ExclusiveView::tellMissing(int crystals) {
    constexpr int too_few = 632025, missing = 675604, in_gems = 632026, show_me = 630608;
    // On this channel the box offers to make up the missing crystals with gems. If the gems
    // suffice, it sends the same request as an ordinary upgrade; the request doesn't mention the
    // gems.
    if (shell().platform() == "android" && app().channel == "ysdk") {
        const long long gems = gemsForCrystals(crystals);
        ConfirmBox::show(window_, {.title = words(too_few),
                                   .text = words(in_gems),
                                   .picture = "kit/icon_crystal.png",
                                   .caption = std::to_string(crystals),
                                   .choices = {{words(confirm),
                                                [member = member_, gems] {
                                                    if (hasGems(gems))
                                                        send("upgrade_member_execsive", member);
                                                },
                                                ConfirmBox::blue,
                                                {.gems = gems}}}});
        return;
    }
    ConfirmBox::show(window_, {.title = words(too_few),
                               .text = fillText(missing, crystals),
                               .picture = "kit/icon_crystal.png",
                               .choices = {{words(show_me), [] {
                                                // Where there are some for gems.
                                                Sales::getInstance().open(SalesTab::crystals);
                                            }}}});
}

// The signal doesn't say what came of the request, so the level tells: from 2 to 3 is a success, 2
// and still 2 is a failure. The roster must hold the new level before it signals. A rise from 0 is
// the activation, which gets a box of its own.
void ExclusiveView::answered() {
    const int before = std::exchange(shown_level_, level());
    if (shown_level_ <= before) return toast(did_not_work);
    refresh();
    flash();
    constexpr int activated = 632055, what_next = 632056;
    if (before == 0)
        ConfirmBox::show(*this, {.title = words(activated),
                                 .text = words(what_next),
                                 .picture = ownGearOf(kind_),
                                 .choices = {{words(confirm)}}});
}

void ExclusiveView::flash() {
    auto& icon = widget<Sprite>(window_, "icon");
    auto& light = addFlash(*icon.parent(), "gamble/gamble_listen", 1.0 / 24);
    // The light hangs beside the icon under the same parent, so the icon's position can be taken
    // over as it is.
    light.setPosition(icon.position());
    for (const char* const row : {"first", "second"})
        widget<Label>(widget<Panel>(window_, row), "now")
            .run(sequence(engine::scaleTo(0.12, 1.3f), engine::scaleTo(0.2, 1)));
}
