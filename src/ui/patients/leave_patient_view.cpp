/*
 * Tells how a patient's stay ended, from the LeavingPatient given to asked(). One window serves
 * both outcomes: `cured` decides on portrait, title and colour, and on thanks or advice, while
 * parts that don't apply are hidden. The advice goes by what the room lacked or, where it lacked
 * nothing, by the analysis of the stay.
 */
#include "ui/patients/leave_patient_view.h"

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

// Gives the id of a text, or 0 for a cured patient, for whom the line with the reason is hidden.
int reasonOf(LeavingPatient::Why why) {
    using enum LeavingPatient::Why;
    switch (why) {
        case bad_mood:
            return 603279;
        case sent_away:
            return 603280;
        case waited:
            return 606462;
        case not_cured:
            return 603281;
        case cured:
            break;
    }
    return 0;
}

void show(Panel& window, const char* name, bool visible) {
    window.find(name)->setVisible(visible);
}

}  // namespace

void LeavePatientView::asked(const std::any& extra1, const std::any&) {
    // If something else was passed, this is null and the window stays as it is.
    const auto* const patient = std::any_cast<LeavingPatient>(&extra1);
    if (!patient) return;
    const bool cured = patient->why == LeavingPatient::Why::cured;
    show(window_, "cured", cured);
    show(window_, "lost", !cured);
    widget<engine::Sprite>(window_, "portrait").setImage(portraitOf(patient->kind, cured));

    auto& title = widget<Label>(window_, "title");
    title.setText(getlang(cured ? good_news : bad_news));
    title.setColor(cured ? ink::gain : ink::lack);
    const auto* const disease = vexa_table_disease::get_data(patient->disease);
    if (disease) widget<Label>(window_, "disease").setText(getlang(disease->name));

    // A cured patient who paid nothing gets no line about money, rather than a 0.
    show(window_, "earned", cured && patient->paid > 0);
    widget<Label>(window_, "money").setText(formatNumber(patient->paid));
    const int reason = reasonOf(patient->why);
    show(window_, "reason", reason != 0);
    if (reason) widget<Label>(window_, "reason").setText(getlang(reason));
    // How much was missing.
    const bool failed = patient->why == LeavingPatient::Why::not_cured && patient->needed > 0;
    // `rate` is measured against `needed`, so the comparison is shown only where that is above 0.
    show(window_, "progress", failed);
    if (failed) showCure(widget<Panel>(window_, "cure"), patient->rate, patient->needed);
    const int thanks = disease ? disease->thank_txt : 0;
    const std::string advice = patient->lack == RoomLack::nothing
                                   ? adviceText(patient->analysis, patient->room_type)
                                   : lackText(patient->room_type, patient->lack);
    // The advice is put together in either case, but shown only for a patient who wasn't cured.
    widget<Label>(window_, "advice").setText(cured ? std::string(getlang(thanks)) : advice);
    // A stay of 0 seconds counts as 1.
    widget<Label>(window_, "time").setText(formatTime(std::max(patient->seconds, 1), true));
    window_.arrange();
}
