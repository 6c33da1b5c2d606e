/*
 * Reads the hospitals of an account from the server, shows them as rows to choose from, and loads
 * the game anew once another one is accepted. AccountList keeps what the server sent;
 * AccountListView copies that list when it opens and hands the chosen pid back to exchange().
 * BindAccountView is given its list by the caller instead, and waits for its own answer. In both
 * windows a row's index is also the hospital's index, so rows have to be added in the order of the
 * list.
 */
#include "ui/account/account_list.h"

#include <algorithm>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/server_link.h"
#include "app/views/fit_rows.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/windows/keep_up.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr int level_text = 609155, found_one = 609157, nameless = 609158, binding_failed = 670012;

// The game loads anew, without a question.
void startAgain() {
    ServerLink::getInstance().netBroken();
}

// Rows of a list, of which one is chosen: it shows its other picture.
void markChosen(const std::vector<engine::Handle<>>& rows, std::size_t chosen) {
    // All rows but one are enabled again, so an earlier choice is undone in the same pass. A
    // handle whose row is gone gives null, which the cast passes on and the loop skips.
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (auto* row = dynamic_cast<Button*>(rows[i].get())) row->setEnabled(i != chosen);
    }
}

Button& addRow(engine::List& list, const char* layout, std::vector<engine::Handle<>>& rows) {
    // The cast holds only as long as the node named "hospital" in the layout is a Button.
    auto& row = static_cast<Button&>(list.addItem(engine::makeFromLayout(layout, "hospital")));
    rows.emplace_back(row);
    return row;
}

// Players name their hospital when they like.
std::string nameOf(const AccountHospital& hospital) {
    // An empty name and one made of spaces alone both give npos, and so both get the substitute
    // text.
    const bool blank = hospital.name.find_first_not_of(' ') == std::string::npos;
    return blank ? std::string(getlang(nameless)) : hospital.name;
}

}  // namespace

std::vector<AccountHospital> readHospitals(const Value& list) {
    std::vector<AccountHospital> hospitals;
    // The list comes as serialized text. Its keys are dropped, as each entry carries its own pid.
    for (const auto& [key, entry] : unserialize(list)) {
        hospitals.push_back({entry["pid"].text(), entry["name"].text(), entry["level"].whole(),
                             entry["new_account"].integer() != 0});
    }
    return hospitals;
}

std::vector<AccountHospital> AccountList::hospitals() const {
    auto& own = HospitalInfo::getInstance();
    const AccountHospital open{app().player_id, own.getName(), own.getLevel()};
    // This is so before the answer has come, and also when it listed fewer than two.
    if (hospitals_.empty()) return {open};
    // It has grown since the server made its list.
    auto hospitals = hospitals_;
    // The entry with our own pid is replaced by the live one: listed at level 7 and grown to 9
    // since, it shows 9. The stored list stays as it came.
    std::ranges::replace_if(
        hospitals, [&](const auto& one) { return one.pid == open.pid; }, open);
    return hospitals;
}

void AccountList::requestInfo() {
    auto& server = ServerMessages::getInstance();
    // Both listeners are in place before the request goes out below, so its answer finds them. A
    // list of one or none leaves hospitals_ untouched.
    listening_.push_back(server.listen("resp_multi_account", [this](const Value& answer) {
        auto hospitals = readHospitals(answer["list"]);
        if (hospitals.size() > 1) hospitals_ = std::move(hospitals);
    }));
    listening_.push_back(server.listen("resp_exchange_account", [](const Value& answer) {
        // Success is a ret of 0 here, so a missing one must not pass for it. The answer to binding
        // is read the other way round, with a true ret for success.
        if (answer["ret"].exists() && answer["ret"].integer() == 0) startAgain();
    }));
    ServerLink::getInstance().send("multi_account", {{"account", app().account}});
}

void AccountList::exchange(const std::string& pid) {
    sendOnce("exchange_account", {{"account", app().account}, {"wanted", pid}});
}

AccountListView::AccountListView(engine::Panel& window)
    : hospitals_(AccountList::getInstance().hospitals()),
      confirm_(widget<Button>(window, "confirm")),
      chosen_(app().player_id) {
    auto& list = widget<engine::List>(window, "hospitals");
    for (std::size_t i = 0; i < hospitals_.size(); ++i) {
        Button& row = addRow(list, "ui/ui/account_list.layout", rows_);
        widget<Label>(row, "name").setText(nameOf(hospitals_[i]));
        widget<Label>(row, "level").setText(std::to_string(hospitals_[i].level));
        row.onClick([this, i] { choose(i); });
        // The open hospital starts as the chosen one, which is also why the confirm button starts
        // disabled.
        if (hospitals_[i].pid == chosen_) row.setEnabled(false);
    }
    constexpr float one_row = 112;
    fitRows(window, list, one_row);
    widget<Button>(window, "back").onClick([] { openWindow(DialogId::settings); });
    confirm_.onClick([this] { AccountList::getInstance().exchange(chosen_); });
    confirm_.setEnabled(false);
    // The one that is open grows.
    keepUp(window, [this] {
        // The position found in hospitals_ serves as index into rows_. Only the level is
        // refreshed; the name stays as it was when the window opened.
        const auto open = std::ranges::find(hospitals_, app().player_id, &AccountHospital::pid);
        auto& row = *rows_.at(static_cast<std::size_t>(open - hospitals_.begin()));
        widget<Label>(row, "level").setText(std::to_string(HospitalInfo::getInstance().getLevel()));
    });
}

void AccountListView::choose(std::size_t row) {
    markChosen(rows_, row);
    chosen_ = hospitals_[row].pid;
    // The one that is open already can't open next.
    confirm_.setEnabled(chosen_ != app().player_id);
}

void BindAccountView::begin(engine::Node& layer, std::vector<AccountHospital> hospitals) {
    // Kept as a member because the rows' callbacks look hospitals up by index long after this
    // call.
    hospitals_ = std::move(hospitals);
    engine::Panel& panel = addPopup(layer, "ui/ui/bind_account.layout");
    panel_ = panel;

    auto& list = widget<engine::List>(panel, "hospitals");
    for (std::size_t i = 0; i < hospitals_.size(); ++i) {
        // The same layout file provides both the popup and the row that is repeated in it.
        Button& row = addRow(list, "ui/ui/bind_account.layout", rows_);
        const AccountHospital& hospital = hospitals_[i];
        widget<Label>(row, "name")
            .setText(hospital.new_account ? std::string(getlang(found_one)) : nameOf(hospital));
        widget<Label>(row, "level").setText(fillText(level_text, hospital.level));
        row.onClick([this, i] { choose(i); });
    }
    list.arrange();

    answer_ =
        ServerMessages::getInstance().listen(*this, {{"bind_account_resp", &BindAccountView::onBindAccount}});
    widget<Button>(panel, "bind").onClick([this] { sendOnce("bind_account", {{"bind_id", chosen_}}); });
}

void BindAccountView::choose(std::size_t row) {
    markChosen(rows_, row);
    chosen_ = hospitals_[row].pid;
    widget<Button>(*panel_, "bind").setEnabled(true);
}

void BindAccountView::onBindAccount(const Value& answer) {
    // After a refusal the popup stays open and the account is unchanged.
    if (!answer["ret"].boolean()) return toast(binding_failed);
    app().account = answer["account"].text();
    // The panel's parent is removed, and the panel goes with it.
    if (panel_) panel_->parent()->remove();
    startAgain();
}
