/*
 * Fills the window for a patient who is leaving, in one pass when asked() receives a
 * LeavingPatient. The reason for leaving decides everything: LeaveReason::none counts as cured and
 * brings good news, what was paid and a word of thanks, while any other reason brings the cause
 * and some advice. Parts that don't fit the outcome are hidden before the window is arranged at
 * the end.
 */
#include "ui/patients/leaving_patient_view.h"

#include <algorithm>
#include <string>

#include "app/views/ink.h"
#include "app/views/patient_views.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "ui/patients/disease_facts.h"

using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int good_news = 603274, bad_news = 603275;

// The text goes by the cause and not by the single reason. A cause without a case of its own, such
// as failed_cure, gets the last text.
int reasonText(LeaveReason why) {
    switch (causeOf(why)) {
        case LeaveCause::bad_mood:
            return 603279;
        case LeaveCause::sent_away:
            return 603280;
        case LeaveCause::waited:
            return 606462;
        default:
            return 603281;
    }
}

void show(Panel& window, const char* name, bool visible) {
    window.find(name)->setVisible(visible);
}

}  // namespace

void LeavingPatientView::asked(const std::any& extra1, const std::any&) {
    // This form of any_cast gives null for an empty or different content instead of throwing, and
    // the window then stays as it was.
    const auto* const patient = std::any_cast<LeavingPatient>(&extra1);
    if (!patient) return;
    const bool cured = patient->why == LeaveReason::none;
    widget<engine::Sprite>(window_, "portrait").setImage(portraitOf(patient->kind, cured, patient->face));

    auto& title = widget<Label>(window_, "title");
    title.setText(getlang(cured ? good_news : bad_news));
    title.setColor(cured ? ink::gain : ink::lack);
    const auto* const disease = DiseaseRow::get(patient->disease);
    if (disease) widget<Label>(window_, "disease").setText(getlang(disease->name));

    show(window_, "earned", cured && patient->paid > 0);
    widget<Label>(window_, "money").setText(formatNumber(patient->paid));
    show(window_, "reason", !cured);
    if (!cured) widget<Label>(window_, "reason").setText(getlang(reasonText(patient->why)));
    // How much was missing.
    const bool failed = !cured && causeOf(patient->why) == LeaveCause::failed_cure && patient->needed > 0;
    // Progress is shown for a treatment that was tried and failed, and only if needed is above 0.
    show(window_, "progress", failed);
    if (failed) showCure(widget<Panel>(window_, "cure"), patient->rate, patient->needed);
    const int thanks = disease ? disease->thanks : 0;
    // A lack outweighs the reason: adviceText() is asked only when nothing was lacking.
    const std::string advice = patient->lack == RoomLack::nothing
                                   ? adviceText(patient->why, patient->room_type, patient->disease)
                                   : lackText(patient->room_type, patient->lack);
    widget<Label>(window_, "advice").setText(cured ? std::string(getlang(thanks)) : advice);
    // A stay of 0 seconds is shown as 1.
    widget<Label>(window_, "time").setText(formatTime(std::max(patient->seconds, 1), true));
    window_.arrange();
}
