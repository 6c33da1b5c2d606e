/*
 * Shows the hospital's costs for two days, and the ways on when it can't pay them. Both screens
 * read DailyBill afresh when its changed fires and once at the end of their constructors, so
 * neither keeps figures of its own. The buttons act on DailyBill and close the window by its
 * DialogId.
 */
#include "ui/books/bill_view.h"

#include <string>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/progress/daily_bill.h"
#include "app/views/windows.h"
#include "data/bills.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int costs = 601302, yesterday = 601303, total = 601310, already_paid = 601313;
constexpr int requests_left = 600802;

DailyBill& bill() {
    return DailyBill::getInstance();
}

}  // namespace

// --- The bill

BillView::BillView(Panel& window) : window_(window) {
    widget<Label>(window, "before")
        .setText(std::string(getlang(costs)) + " (" + std::string(getlang(yesterday)) + ")");
    widget<Button>(window, "done").onClick([] { closeWindow(DialogId::bill); });
    changed_ = bill().changed.listen([this] { showCosts(); });
    showCosts();
}

void BillView::showCosts() {
    // A day without a bill becomes a default Costs(), so the rows below are filled in either case.
    const auto today = bill().today().value_or(DailyBill::Costs());
    const auto before = bill().yesterday().value_or(DailyBill::Costs());
    for (std::size_t i = 0; i < DailyBill::parts; ++i) {
        // The layout counts its rows from 1: part 0 goes to cost1, part 1 to cost2.
        auto& row = widget<Panel>(window_, "cost" + std::to_string(i + 1));
        widget<Label>(row, "today").setText(formatNumber(today[i]));
        widget<Label>(row, "yesterday").setText(formatNumber(before[i]));
    }
    widget<Label>(window_, "total").setText(getlang(bill().unpaid() ? total : already_paid));
    window_.arrange();
}

// --- Three ways out

OutOfMoneyView::OutOfMoneyView(Panel& window) : window_(window) {
    widget<Button>(window, "support").onClick([] {
        bill().askForHelp();
        closeWindow(DialogId::out_of_money);
    });
    auto& pay = widget<Button>(window, "pay");
    showPrice(pay, {.gems = gems_for_salaries});
    pay.onClick([] {
        // With too few gems nothing is paid and the window stays open, so the other ways out
        // remain.
        if (!hasGems(gems_for_salaries)) return;
        bill().payInGems();
        closeWindow(DialogId::out_of_money);
    });
    onSecondTap(widget<Button>(window, "bust"), [] {
        bill().startOver();
        closeWindow(DialogId::out_of_money);
    });
    // Both lambdas hold this, so their registrations are kept as members of the screen.
    listening_.push_back(bill().changed.listen([this] { showWays(); }));
    listening_.push_back(
        HospitalInfo::getInstance().getSupportNumberCallbackFunc([this](HospitalKey) { showWays(); }));
    showWays();
}

void OutOfMoneyView::showWays() {
    const int supports = DailyBill::supportsLeft();
    widget<Label>(window_, "supports").setText(fillText(requests_left, supports));
    widget<Button>(window_, "support").setEnabled(supports > 0);
    const auto today = bill().today();
    window_.find("owed")->setVisible(today.has_value());
    // The debt is the last entry of the costs, so this depends on their order.
    if (today) widget<Label>(window_, "debt").setText(formatNumber(today->back()));
    window_.arrange();
}
