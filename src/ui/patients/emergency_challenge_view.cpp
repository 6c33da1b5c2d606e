/*
 * Lets the player choose one of the offered emergencies, deal others or try one again. The
 * constructor asks for the batches; when `dealt` fires, show() builds a card for each, and
 * lookAhead() adds what Foresight expects of them once that is found. expected_ holds these
 * figures by kind: lookAhead() fills it and showOutlook() draws from it. accept() starts a batch
 * and closes the window, while refresh() asks for other batches and leaves it open.
 */
#include "ui/patients/emergency_challenge_view.h"

#include <string>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/contests/busy.h"
#include "app/contests/emergencies.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/progress/foresight.h"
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
#include "ui/windows/figures.h"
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
constexpr int about_tickets = 631602, about_restarts = 632378;

// What pays for retries and for other batches, as use_gem counts it.
constexpr const char* a_retry = "1";
constexpr const char* other_batches = "2";

// A ticket, or gems for who has none.
void showCost(Button& button, int tickets, const char* ticket, int gems) {
    // With tickets the gem price goes in as 0, and the ticket's picture and a "1" take its place.
    // That 1 is the cost, not the number left: with 3 tickets it is still 1.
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
    // The handlers hold `this`, so their registrations are kept in the view itself.
    listening_.push_back(
        ServerMessages::getInstance().listen(*this, {{"use_gem_resp", &EmergencyChallengeView::onUseGem}}));
    listening_.push_back(emergencies.dealt.listen([this] { show(); }));
    listening_.push_back(Foresight::getInstance().found.listen([this] { lookAhead(); }));
    widget<Button>(window, "refresh").onClick([this] { refresh(); });
    widget<Button>(*window.find("refreshes"), "about").onClick([] { toast(about_tickets); });
    widget<Button>(*window.find("restarts"), "about").onClick([] { toast(about_restarts); });
    const auto show_reward = [&window] {
        if (const auto* const row = Emergencies::conditions())
            widget<Label>(window, "money")
                .setText(formatNumber(rewardOf({.h_id = row->id, .num = 1}).amount));
    };
    show_reward();
    // expected_ has to be empty before show() runs: lookAhead() passes over a kind that it already
    // holds, so old figures would stay on the new cards.
    keepUp(window, [this, show_reward] {
        show_reward();
        expected_.clear();
        show();
    });
    // The tickets don't depend on the batches, so they are shown at once; the cards have to wait
    // for `dealt`.
    showTickets();
    emergencies.askForBatches();
    coverUntilAnswered();
}

// A row of tickets is hidden at 0, while the refresh button stays and then names its price in
// gems. Arranging comes last, after the rows have been shown or hidden.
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
    // The cards of an earlier deal go first; otherwise the new ones would stand beside them under
    // the same names.
    row.removeChildren();
    for (int place = 1; place <= static_cast<int>(batches.size()); ++place) {
        const EmergencyBatch& batch = batches[static_cast<std::size_t>(place - 1)];
        auto& card = static_cast<Panel&>(row.adopt(engine::makeFromLayout(layout, "batch")));
        // Places count from 1, the list from 0: batches[0] becomes "batch1". lookAhead() finds the
        // cards by these names.
        card.setName("batch" + std::to_string(place));
        widget<Sprite>(card, "portrait").setImage(portraitOf(batch.kind));
        const auto* const kind = PatientRow::get(batch.kind);
        // Either row may be missing; the texts that depend on it then stay as the layout has them.
        const auto* const disease = kind ? DiseaseRow::get(kind->disease) : nullptr;
        if (disease) widget<Label>(card, "name").setText(getlang(disease->name));
        if (const auto* const conditions = Emergencies::conditions(place); kind && conditions) {
            widget<Label>(card, "words").setText(fillText(kind->txt, conditions->num));
            widget<Label>(card, "time").setText(formatTime(conditions->time));
        }
        // A kind whose figures are already in expected_ is drawn only here, since lookAhead()
        // skips it.
        showOutlook(card, batch.kind);

        auto& retry = widget<Button>(card, "retry");
        // Just one of the two buttons shows, by whether the batch was taken before. Both lead to
        // accept(), which works out the cost anew, so the tickets read here serve only the label.
        retry.setVisible(batch.taken > 0);
        showCost(retry, HospitalInfo::getInstance().getEmergencyRestarts(), restart_ticket,
                 emergency_retry_price);
        retry.onClick([this, place] { accept(place); });
        auto& accepting = widget<Button>(card, "accept");
        accepting.setVisible(batch.taken == 0);
        accepting.onClick([this, place] { accept(place); });
    }
    lookAhead();
}

// What has been found out stays while the window is open: figures that move while somebody compares them are
// none.
void EmergencyChallengeView::lookAhead() {
    // Foresight may report before show() has built the cards, and then there is no "batch1" to
    // fill.
    if (!widget<Panel>(window_, "batches").childCount()) return;
    const auto& batches = Emergencies::getInstance().batches();
    for (std::size_t place = 0; place < batches.size(); ++place) {
        const int kind = batches[place].kind;
        if (!kind || expected_.contains(kind)) continue;
        const auto found = Foresight::getInstance().emergency(kind);
        // Without a result nothing is stored: the card stays at "unknown", and the kind is asked
        // for again when `found` fires.
        if (found) expected_.emplace(kind, *found);
        showOutlook(widget<Panel>(window_, "batch" + std::to_string(place + 1)), kind);
    }
    window_.arrange();
}

// Where not everybody will be cured, the card says what would help.
void EmergencyChallengeView::showOutlook(Panel& card, int kind) const {
    // The conditions give the number of patients, expected_ how many of them are cured. If either
    // is missing, the card shows "unknown" and no figures.
    const auto* const row = Emergencies::getInstance().conditionsFor(kind);
    const auto outlook = expected_.find(kind);
    const bool is_known = row && outlook != expected_.end();
    for (const char* const known : {"record", "experience", "all"}) card.find(known)->setVisible(is_known);
    card.find("unknown")->setVisible(!is_known);
    if (!is_known) return;
    const auto& [cured, dead_alone, worst] = outlook->second;
    constexpr int deaths_alone = 690656, all_saved = 690612;
    widget<Label>(card, "alone").setText(dead_alone ? fillText(deaths_alone, dead_alone) : "");
    widget<Label>(card, "cured").setText(std::to_string(cured) + "/" + std::to_string(row->num));
    const auto brings = [row](int number) {
        return roughNumber(static_cast<double>(rewardOf({.h_id = row->id, .num = number}).experience));
    };
    widget<Label>(card, "learned").setText(brings(cured));
    widget<Label>(card, "all").setText(cured < row->num ? fillText(all_saved, brings(row->num)) : "");
    // What follows only adds warnings, and nothing here takes them back. That works because show()
    // makes new cards instead of filling the old ones again.
    if (cured == row->num || !worst) return;
    widget<Label>(card, "words").setColor(ink::lack);
    showSetback(card, worst, [] { closeWindow(DialogId::emergency); });
    // If at least half are cured, the buttons stay as they are. Of 9 patients, 5 cured give 10 >=
    // 9 and return here; 4 give 8 and turn the buttons orange, both of them, whichever is visible.
    if (2 * cured >= row->num) return;
    for (const char* const start : {"accept", "retry"})
        widget<Button>(card, start).setImage("kit/button_orange.png");
}

void EmergencyChallengeView::accept(int place) {
    // However the player came here.
    if (isBusy({Busy::emergency, Busy::summer, Busy::editor, Busy::stage, Busy::tournament})) return;
    // A copy, so that the batch stays as it was chosen, whatever the calls below do to the list.
    const EmergencyBatch batch = Emergencies::getInstance().batches()[static_cast<std::size_t>(place - 1)];
    // A first try costs nothing; a further one takes a restart ticket where there is one, and gems
    // only where there is none. With taken = 2 and no ticket, for_gems is true.
    const bool again = batch.taken > 0,
               with_ticket = again && HospitalInfo::getInstance().getEmergencyRestarts();
    const bool for_gems = again && !with_ticket;
    // Comes before the second tap, so that nobody has to confirm a price that is out of reach.
    if (for_gems && !hasGems(emergency_retry_price)) return;
    // This refusal and the second tap stand before the payment, so no gems are sent for an
    // emergency that is then not started.
    if (app().record<HouseRules>().speed_buffer == -1) return toast(is_closed);
    if (for_gems && !second_tap_.on(place)) return;
    if (for_gems)
        ServerLink::getInstance().send("use_gem",
                                       {{"tp", a_retry}, {"num", std::to_string(emergency_retry_price)}});
    Emergencies::getInstance().create(batch.kind, with_ticket);
    closeWindow(DialogId::emergency);
}

void EmergencyChallengeView::refresh() {
    // One ticket or enough gems will do. The second tap is asked for in both cases, and the
    // message is the same.
    if (!HospitalInfo::getInstance().getEmergencyTickets() && !hasGems(other_batches_price)) return;
    if (second_tap_.on(refresh_button))
        sendOnce("use_gem", {{"tp", other_batches}, {"num", std::to_string(other_batches_price)}});
}

void EmergencyChallengeView::onUseGem(const Value& message) {
    // Brings only the counts and the price up to date; cards for new batches come through `dealt`.
    if (doneOrTold(message["rs"])) showTickets();
}
