#include "ui/patients/emergency_challenge_view.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/contests/busy.h"
#include "app/contests/emergencies.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/progress/better_rooms.h"
#include "app/records/house_rules.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/answers_cover.h"
#include "app/views/ink.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/server_messages.h"
#include "ui/patients/disease_facts.h"
#include "ui/patients/remedies.h"
#include "ui/windows/keep_up.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/emergencyselect_ui.layout";
constexpr int refresh_button = 0;  // for the second tap; the batches are counted from 1
constexpr int is_closed = 603271;
constexpr int with_treatment = 690612;
constexpr int about_tickets = 631602, about_restarts = 632378;

// What pays for retries and for other batches, as use_gem counts it.
constexpr const char* a_retry = "1";
constexpr const char* other_batches = "2";

// A ticket, or gems for who has none.
void showCost(Button& button, int tickets, const char* ticket, int gems) {
    showPrice(button, {.gems = tickets ? 0 : gems});
    if (!tickets) return;
    auto& picture = widget<Sprite>(button, "paid_with");
    picture.setImage(ticket);
    picture.setVisible(true);
    auto& count = widget<Label>(button, "price");
    count.setText("1");
    count.setVisible(true);
    button.arrange();
}

constexpr const char* refresh_ticket = "grang/union_contribution/box_emergency.png";
constexpr const char* restart_ticket = "img/emergency_restart.png";

}  // namespace

EmergencyChallengeView::EmergencyChallengeView(Panel& window) : window_(window) {
    auto& emergencies = Emergencies::getInstance();
    listening_.push_back(
        ServerMessages::getInstance().listen(*this, {{"use_gem_resp", &EmergencyChallengeView::onUseGem}}));
    listening_.push_back(emergencies.dealt.listen([this] { show(); }));
    widget<Button>(window, "refresh").onClick([this] { refresh(); });
    widget<Button>(*window.find("refreshes"), "about").onClick([] { toast(about_tickets); });
    widget<Button>(*window.find("restarts"), "about").onClick([] { toast(about_restarts); });
    const auto show_reward = [&window] {
        const auto* const row = Emergencies::conditions();
        if (!row) return;
        const EmergencyReward each = rewardOf({.h_id = row->id, .num = 1});
        widget<Label>(window, "money").setText(formatNumber(each.amount));
        widget<Label>(window, "experience").setText(formatNumber(each.experience));
        widget<Label>(window, "time").setText(formatTime(row->time));
    };
    show_reward();
    keepUp(window, [this, show_reward] {
        show_reward();
        show();
    });
    showTickets();
    emergencies.askForBatches();
    coverUntilAnswered();
}

void EmergencyChallengeView::showTickets() {
    auto& player = HospitalInfo::getInstance();
    showCost(widget<Button>(window_, "refresh"), player.getEmergencyTickets(), refresh_ticket,
             other_batches_price);
    const auto count = [this](const char* row, int tickets) {
        auto& shown = widget<Panel>(window_, row);
        shown.setVisible(tickets > 0);
        widget<Label>(shown, "count").setText(std::to_string(tickets));
    };
    count("refreshes", player.getEmergencyTickets());
    count("restarts", player.getEmergencyRestarts());
    window_.arrange();
}

void EmergencyChallengeView::show() {
    const auto& batches = Emergencies::getInstance().batches();
    // Before the server has told them, there is nothing to choose.
    if (!batches.front().kind) return;
    auto& row = widget<Panel>(window_, "batches");
    row.removeChildren();
    const auto* const conditions = Emergencies::conditions();
    for (int place = 1; place <= static_cast<int>(batches.size()); ++place) {
        const EmergencyBatch& batch = batches[static_cast<std::size_t>(place - 1)];
        auto& card = static_cast<Panel&>(row.adopt(engine::makeFromLayout(layout, "batch")));
        card.setName("batch" + std::to_string(place));
        widget<Sprite>(card, "portrait").setImage(portraitOf(batch.kind));
        const auto* const kind = PatientRow::get(batch.kind);
        const auto* const disease = kind ? DiseaseRow::get(kind->disease) : nullptr;
        if (disease) widget<Label>(card, "name").setText(getlang(disease->name));
        auto& description = widget<Label>(card, "description");
        if (kind && conditions) description.setText(fillText(kind->txt, conditions->num));
        if (disease) showChance(card, disease->id);

        auto& retry = widget<Button>(card, "retry");
        retry.setVisible(batch.taken > 0);
        showCost(retry, HospitalInfo::getInstance().getEmergencyRestarts(), restart_ticket,
                 emergency_retry_price);
        retry.onClick([this, place] { accept(place); });
        auto& accepting = widget<Button>(card, "accept");
        accepting.setVisible(batch.taken == 0);
        accepting.onClick([this, place] { accept(place); });
    }
    window_.arrange();
}

// Nobody should take on patients who can't be cured here, or hardly: then the card says what would help.
void EmergencyChallengeView::showChance(Panel& card, int disease) {
    constexpr int worth_trying = 50;
    const bool is_impossible = !obstacleToCure(disease).empty();
    const int rate = is_impossible ? 0 : expectedCureRate(disease).value_or(0);
    widget<Label>(card, "cure_rate").setText(asPercent(rate));
    // The reward is the same for all. But the more rooms, the more there is to learn.
    const auto* const row = Emergencies::conditions();
    if (row && !is_impossible) {
        const long long reward = rewardOf({.h_id = row->id, .num = 1}).experience;
        widget<Label>(card, "learned")
            .setText(fillText(with_treatment, formatNumber(reward + std::llround(learnedFrom(disease)))));
    }
    if (rate >= worth_trying) return;
    const LeaveReason why = is_impossible ? LeaveReason::no_room : LeaveReason::failed_cure;
    auto& description = widget<Label>(card, "description");
    description.setText(adviceText(why, 0, disease));
    description.setColor(ink::lack);
    offerRemedy(widget<Button>(card, "remedy"), why, 0, disease, [] { closeWindow(DialogId::emergency); });
    for (const char* const start : {"accept", "retry"})
        widget<Button>(card, start).setImage("kit/button_orange.png");
}

void EmergencyChallengeView::accept(int place) {
    // However the player came here.
    if (isBusy({Busy::emergency, Busy::summer, Busy::editor, Busy::stage, Busy::tournament})) return;
    const EmergencyBatch batch = Emergencies::getInstance().batches()[static_cast<std::size_t>(place - 1)];
    const bool again = batch.taken > 0,
               with_ticket = again && HospitalInfo::getInstance().getEmergencyRestarts();
    const bool for_gems = again && !with_ticket;
    if (for_gems && !hasGems(emergency_retry_price)) return;
    if (app().record<HouseRules>().speed_buffer == -1) return toast(is_closed);
    if (for_gems && !second_tap_.on(place)) return;
    if (for_gems)
        ServerLink::getInstance().send("use_gem",
                                       {{"tp", a_retry}, {"num", std::to_string(emergency_retry_price)}});
    Emergencies::getInstance().create(batch.kind, with_ticket);
    closeWindow(DialogId::emergency);
}

void EmergencyChallengeView::refresh() {
    if (!HospitalInfo::getInstance().getEmergencyTickets() && !hasGems(other_batches_price)) return;
    if (second_tap_.on(refresh_button))
        sendOnce("use_gem", {{"tp", other_batches}, {"num", std::to_string(other_batches_price)}});
}

void EmergencyChallengeView::onUseGem(const Value& message) {
    if (doneOrTold(message["rs"])) showTickets();
}
