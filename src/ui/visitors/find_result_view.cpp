/*
 * Shows the outcome of an inspection and collects what it brings. asked() drives it all: it fills
 * in the findings and totals, takes the two rewards of the verdict, reports the visit as done, and
 * at the end arranges the window and starts the animation. Scores and changes are whole tenths of
 * a point until inPoints() turns them into text.
 */
#include "ui/visitors/find_result_view.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "app/hospital_info.h"
#include "app/server_link.h"
#include "app/views/ink.h"
#include "app/views/reward_animate.h"
#include "app/visitors/inspection.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/utils.h"
#include "data/visitors.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"

using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

// The finding at index i takes the text first_finding + i, so these texts must be numbered in the
// order of Inspection::changes. Nine changes use 632531 to 632539.
constexpr int first_finding = 632531, first_score = 632559, total = 632560;

// 85 is 8.5, 80 is 8.
std::string inPoints(int tenths) {
    // The sign is written separately because integer division drops it for small values: -4 / 10
    // is 0, yet -4 must read -0.4. The absolute value also keeps the remainder from bringing a
    // second minus.
    const std::string whole = (tenths < 0 ? "-" : "") + std::to_string(std::abs(tenths) / 10);
    return tenths % 10 ? asDecimal(whole + "." + std::to_string(std::abs(tenths) % 10)) : whole;
}

// What is won lies on gold, a fine doesn't, and nothing is no prize.
void showAmount(Panel& reward, long long amount) {
    reward.setVisible(amount != 0);
    reward.find("won")->setVisible(amount > 0);
    reward.find("fine")->setVisible(amount < 0);
    auto& label = widget<Label>(reward, "amount");
    label.setText((amount < 0 ? "" : "+") + formatNumber(amount));
    if (amount >= 0) return;
    // Only a fine gets here. The style is copied, changed and set again, so what the label had
    // besides colour and outline stays.
    engine::TextStyle style = label.style();
    style.color = ink::lack;
    style.outline = 0;
    label.setStyle(style);
}

// Returns the cell so that showFindings() can go on to set its marks.
Panel& write(Panel& window, const std::string& place, int text, const std::string& value) {
    auto& cell = widget<Panel>(window, place);
    widget<Label>(cell, "words").setText(fillText(text, ""));
    widget<Label>(cell, "change").setText(value);
    return cell;
}

// One after the other, as he reads them out, and then the mark.
void readOut(Panel& window, std::size_t findings) {
    // Findings start 0.07 seconds apart. With nine, they start from 0.3 to 0.86 and the loop
    // leaves after at 0.93, so the score starts at 1.08, when the last finding has fully appeared
    // at 1.01.
    constexpr double apart = 0.07, appears = 0.15;
    double after = 0.3;
    for (std::size_t i = 1; i <= findings; ++i, after += apart) {
        engine::Node& finding = *window.find("finding" + std::to_string(i));
        // Hidden right away, or the finding would be visible during its wait.
        finding.setOpacity(0);
        finding.run(sequence(engine::wait(after), engine::fadeIn(appears)));
    }
    engine::Node& score = *window.find("score");
    score.setOpacity(0);
    score.setScale(2);
    score.run(
        sequence(engine::wait(after + appears),
                 together(engine::fadeIn(appears), engine::scaleTo(0.25, 1).eased(engine::Ease::backOut))));
}

void showFindings(Panel& window, const Inspection& inspection) {
    for (std::size_t i = 0; i < inspection.changes.size(); ++i) {
        // A change of 12 reads "+1.2" and -4 reads "-0.4". Zero is a bare "-" with neither mark.
        // Cells count from 1, and the window needs one for each change.
        const int change = inspection.changes[i];
        Panel& cell = write(window, "finding" + std::to_string(i + 1), first_finding + static_cast<int>(i),
                            change ? (change > 0 ? "+" : "") + inPoints(change) : "-");
        cell.find("good")->setVisible(change > 0);
        cell.find("bad")->setVisible(change < 0);
    }
    write(window, "first", first_score, "+" + inPoints(Inspection::first_score));
    write(window, "total", total, inPoints(inspection.result()));
}

// The server knows what each verdict is worth.
void take(const VerdictRow& verdict, int item, long long amount) {
    RewardAnimate::getInstance().showReward(item, amount);
    ServerLink::getInstance().report(
        "inspection_reward", {{"action_type", "1"}, {"item_id", std::to_string(item)}, {"id", verdict.id}});
}

}  // namespace

void FindResultView::asked(const std::any& found, const std::any&) {
    const auto inspection = std::any_cast<Inspection>(found);
    const VerdictRow& verdict = inspection.verdict();
    showFindings(window_, inspection);
    widget<Label>(window_, "score").setText(inPoints(inspection.result()));
    widget<Label>(window_, "verdict").setText(getlang(verdict.judge_des));

    // The first reward is taken only if it is above zero, while showAmount() hides its panel at
    // zero.
    if (verdict.reward1_data > 0) take(verdict, verdict.reward1_type, verdict.reward1_data);
    showAmount(widget<Panel>(window_, "prestige"), verdict.reward1_data);

    // Gems are given as the table has them, but coins are multiplied by the hospital's level. With
    // -50 at level 36 the fine is 1800; a hospital with 1000 coins loses 1000, because the larger
    // of -1800 and -1000 is taken.
    const bool is_gems = verdict.reward2_type == gem_item;
    const auto& hospital = HospitalInfo::getInstance();
    // A fine takes what there is.
    const long long amount = is_gems ? verdict.reward2_data
                                     : std::max<long long>(verdict.reward2_data * hospital.getLevel(),
                                                           -static_cast<long long>(hospital.getCoins()));
    // Unlike the first reward, this one is taken whatever its sign, so a fine goes through the
    // same report.
    take(verdict, verdict.reward2_type, amount);
    auto& second = widget<Panel>(window_, "second");
    if (is_gems) widget<engine::Sprite>(second, "icon").setImage("kit/icon_gem.png");
    showAmount(second, amount);
    ServerLink::getInstance().report("expansion_visit_done", {{"type", "1"}});
    window_.arrange();
    readOut(window_, inspection.changes.size());
}
