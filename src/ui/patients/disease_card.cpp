/*
 * Builds a popup about one disease from the patient's row and the disease's row. The facts and
 * texts come from the helpers in disease_facts, and the rooms appear in the order of stepsOf().
 */
#include "ui/patients/disease_card.h"

#include <map>
#include <string>

#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "data/patients.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/interfaces.h"
#include "ui/patients/disease_facts.h"
#include "ui/windows/popup.h"

using engine::Label;
using engine::Panel;
using engine::widget;

void showDiseaseCard(engine::Node& over, const PatientRow& patient, int z) {
    constexpr const char* layout = "ui/ui/handbook_ui_1.layout";
    constexpr int level_text = 632379, difficulty_text = 632380;
    const auto* const disease = DiseaseRow::get(patient.disease);
    // Checked before the popup is added, so an unknown disease leaves no empty card behind.
    if (!disease) return;
    Panel& card = addPopup(over, layout, z);
    widget<Label>(card, "title").setText(getlang(disease->name));
    widget<Label>(card, "description").setText(getlang(disease->new_desc));
    widget<Label>(card, "level").setText(fillText(level_text, patient.unlock_level));
    widget<Label>(card, "difficulty").setText(fillText(difficulty_text, disease->cure_value));
    widget<engine::Sprite>(card, "portrait").setImage(portraitOf(patient.id));
    auto& steps = widget<Panel>(card, "steps");
    auto* const people = Services::get<PatientActions>();
    // Without the service nothing counts as lacking, and every room looks available.
    const auto lacking = people ? people->lacking(disease->id) : std::map<int, RoomLack>();
    for (const CureStep& step : stepsOf(*disease)) {
        auto& room = static_cast<engine::Button&>(steps.adopt(engine::makeFromLayout(layout, "step")));
        showRoom(room, step.room_type, lacking);
        // The text is made now and copied into the lambda, since the map of lacking rooms is gone
        // when somebody taps.
        room.onClick([about = aboutRoom(step.room_type, lacking)] { toast(about); });
    }
    showDrop(card, *disease);
    card.arrange();
}
