/*
 * Shows one card for each disease, spread over pages, and opens the details of the one that is
 * tapped or asked for. loadPatient() has to fill and sort cards_ before createPageView() builds
 * the pages from it. goToPage() works out the page from the place in the same list, so its order
 * mustn't change once the pages stand.
 */
#include "ui/patients/handbook_view.h"

#include <algorithm>
#include <string>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/patients.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/patients/disease_card.h"
#include "ui/windows/tabs.h"

using engine::Button;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/handbook_ui.layout";
constexpr std::size_t cards_on_page = 24;
constexpr int opens_at = 603512;

bool isLocked(const PatientRow& patient) {
    return patient.unlock_level > HospitalInfo::getInstance().getLevel();
}

}  // namespace

HandbookView::HandbookView(Panel& window) : window_(window) {
    widget<Button>(window, "back").onClick([] { openWindow(DialogId::settings); });
    loadPatient();
    createPageView();
}

void HandbookView::asked(const std::any& extra1, const std::any&) {
    if (const auto* disease = std::any_cast<int>(&extra1)) goToPage(*disease);
}

void HandbookView::loadPatient() {
    // Several kinds of patients can share a disease; the first in the table stands for it. The
    // festival patient is passed over, so another kind with its disease can still get the card.
    // Pointers to the rows are kept, so the table has to stay in place.
    for (const auto& patient : PatientRow::all()) {
        const bool known =
            std::ranges::any_of(cards_, [&](const auto* card) { return card->disease == patient.disease; });
        if (!known && patient.id != festival_patient) cards_.push_back(&patient);
    }
    // Stable, so that diseases with the same level keep the order of the table.
    std::ranges::stable_sort(cards_, {}, &PatientRow::unlock_level);
}

void HandbookView::createPageView() {
    auto& pages = widget<engine::PageView>(window_, "pages");
    // With 50 cards, `first` runs through 0, 24 and 48, and the last page gets 2, as std::min
    // stops at the end of the list.
    for (std::size_t first = 0; first < cards_.size(); first += cards_on_page) {
        auto& leaf = pages.addPage(engine::makeFromLayout(layout, "leaf"));
        auto& cards = widget<Panel>(leaf, "cards");
        for (std::size_t i = first; i < std::min(first + cards_on_page, cards_.size()); ++i) {
            const PatientRow& patient = *cards_[i];
            auto& card = static_cast<Button&>(cards.adopt(engine::makeFromLayout(layout, "disease")));
            // Settled while the page is built, for both the picture and the tap; a rise in level
            // doesn't change a card that already stands.
            const bool locked = isLocked(patient);
            widget<Sprite>(card, "picture")
                .setImage("handbook/handbook_" + std::to_string(patient.image_id1) +
                          (locked ? "_b.png" : "_a.png"));
            widget<Sprite>(card, "new").setVisible(patient.is_marked == 1);
            card.onClick([this, &patient, locked] {
                if (!locked) return showDiseaseCard(window_, patient);
                toast(fillText(opens_at, patient.unlock_level));
            });
        }
    }
    pages.arrange();
    addDots(window_, pages);
}

void HandbookView::goToPage(int disease) {
    const auto card = std::ranges::find(cards_, disease, &PatientRow::disease);
    // A disease without a card opens nothing.
    if (card == cards_.end()) return;
    const auto place = static_cast<std::size_t>(card - cards_.begin());
    // The card at place 30 is on page 30 / 24 = 1, the second one.
    widget<engine::PageView>(window_, "pages").showPage(static_cast<int>(place / cards_on_page), 0);
    showDiseaseCard(window_, **card);
}
