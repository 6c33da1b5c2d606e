#include "ui/patients/disease_facts.h"

#include "data/lang.h"
#include "data/patients.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"

using engine::widget;

namespace {

constexpr int treatment = 8;
constexpr int rarely = 603508, now_and_then = 603509, often = 603510;

// In hundredths of a percent.
int chanceText(int drop_rate) {
    return drop_rate <= 800 ? rarely : drop_rate <= 2000 ? now_and_then : often;
}

}  // namespace

std::string portraitOf(int patient_kind, bool cured) {
    const auto* kind = vexa_table_patient::get_data(patient_kind);
    if (!kind) return "";
    return "model/image/patient_" + std::to_string(cured ? kind->image_feal : kind->image_id1) + ".png";
}

std::vector<CureStep> stepsOf(const vexa_table_disease& disease) {
    std::vector<CureStep> steps;
    int place = 0;
    for (const int room_type : disease.lv) {
        ++place;
        if (room_type) steps.push_back({place, room_type});
    }
    if (disease.heal) steps.push_back({treatment, disease.heal});
    return steps;
}

std::string roomSign(int room_type) {
    return "img/patient_process_" + std::to_string(room_type) + ".png";
}

void showDrop(engine::Panel& card, const vexa_table_disease& disease) {
    card.find("drop")->setVisible(disease.drop_item != 0);
    if (!disease.drop_item) return;
    widget<engine::Sprite>(card, "drop_icon").setImage("img/" + getIconLst(disease.drop_item));
    widget<engine::Label>(card, "chance").setText(getlang(chanceText(disease.drop_rate)));
}
