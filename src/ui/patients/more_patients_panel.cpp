/*
 * Offers extra patients in a popup and buys them through PatientQuota. Each change of the quota
 * redraws prices, counts and buttons, and an offer can be taken only while few patients are left.
 * Offers below the last number go through afford() after a second tap, and the last one asks for
 * gems in a box. Both ways check again before they buy, because the day may have changed since the
 * tap.
 */
#include "ui/patients/more_patients_panel.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/controls/confirm_boxes.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/progress/patient_quota.h"
#include "app/records/patient_limit.h"
#include "app/views/open_while.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr int above_windows = 100;
constexpr int came_by_television = 606211, spend_gems = 610204, yes = 502602;
constexpr int many_come_anyway = 690501;

// Read anew on each call, so it can serve as a condition long after the tap.
bool hardlyAnybodyComes() {
    return app().record<PatientLimit>().left <= PatientQuota::enough;
}

}  // namespace

MorePatientsPanel::MorePatientsPanel(engine::Node& layer) {
    engine::Panel& card = addPopup(layer, "ui/ui/limit_extra_ui.layout", above_windows);
    card_ = card;
    widget<Button>(card, "close").onClick([] { closeWindow(DialogId::patient_limit); });
    // The card's parent is removed, not the card alone, so that the whole popup goes. The owner's
    // object stays, with an empty card_.
    widget<Button>(card, "back").onClick([&card] { card.parent()->remove(); });
    card.onEscape([&card] { card.parent()->remove(); });
    for (int offer = 1; offer <= PatientQuota::offers; ++offer) {
        auto& buy = widget<Button>(*card.find("offer" + std::to_string(offer)), "buy");
        // Offers count from 1, and the one numbered PatientQuota::offers is the one for gems.
        buy.onClick([this, offer] { offer == PatientQuota::offers ? buyForGems() : buyForMoney(offer); });
        buy.onRefused([] { toast(many_come_anyway); });
    }
    listening_ = PatientQuota::getInstance().changed.listen([this] { refreshUi(); });
    refreshUi();
}

MorePatientsPanel::~MorePatientsPanel() {
    // The player may have closed the popup already.
    if (card_) card_->parent()->remove();
}

void MorePatientsPanel::refreshUi() {
    if (!card_) return;
    const auto& today = app().record<PatientLimit>();
    for (int offer = 1; offer <= PatientQuota::offers; ++offer) {
        auto& buy = widget<Button>(*card_->find("offer" + std::to_string(offer)), "buy");
        showPrice(buy, PatientQuota::priceOf(offer));
        buy.setEnabled(hardlyAnybodyComes());
    }
    widget<Label>(*card_, "left").setText(std::to_string(std::max(0, today.left)));
    widget<Label>(*card_, "television").setText(fillText(came_by_television, today.extra_patients));
    card_->arrange();
}

void MorePatientsPanel::buyForMoney(int offer) {
    // The tap is remembered per offer, so a tap on another one doesn't confirm this one.
    if (!second_tap_.on(offer)) return;
    afford(PatientQuota::priceOf(offer), [offer](bool) {
        // Asked again here, since this runs only when afford() calls back.
        hardlyAnybodyComes() ? PatientQuota::getInstance().buy(offer) : toast(many_come_anyway);
    });
}

void MorePatientsPanel::buyForGems() {
    // A tap begun on a money offer must not count as the first of two after this.
    second_tap_.forget();
    // Kept by value, so the amount checked on the answer is the amount the box named.
    const auto gems = PatientQuota::priceOf(PatientQuota::offers).gems;
    // A new day, or a new level, brings patients enough.
    openWhile(NoticeBox::show(
                  *card_, fillText(spend_gems, gems), std::string(getlang(yes)),
                  [gems] {
                      if (hasGems(gems)) PatientQuota::getInstance().buy(PatientQuota::offers);
                  },
                  {}, ConfirmBox::blue),
              hardlyAnybodyComes);
}
