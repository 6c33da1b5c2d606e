/*
 * Works out where an item comes from and tells it in a popup. waysTo() searches the tables for
 * diseases that drop it and for a prize on the wheel, or names boxes alone for high grades;
 * OnOpenDialog() turns the result into portraits and a source.
 */
#include "ui/help/how.h"

#include <algorithm>

#include "data/items.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/shops.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "ui/patients/disease_facts.h"
#include "ui/windows/popup.h"

using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/howtoget_ui.json";
constexpr const char* box_icon = "img/bag_challenge_black.png";
constexpr int boxes = 630505;
constexpr int only_in_boxes_from = 6;
constexpr std::size_t most_patients = 6;

// Goes through the patients rather than the diseases, so two patients with the same disease each
// get a portrait, in the order of their table.
void addPatients(Panel& row, const std::vector<int>& diseases) {
    for (const auto& patient : vexa_table_patient::get_all_data()) {
        if (std::ranges::count(diseases, patient.disease) == 0) continue;
        // Counts what is already in the row, so it has to start empty for all six to fit.
        if (row.childCount() == most_patients) return;
        engine::Node& made = row.adopt(engine::makeFromLayout(layout, "patient"));
        widget<engine::Sprite>(made, "portrait").setImage(portraitOf(patient.id));
        const auto* const disease = vexa_table_disease::get_data(patient.disease);
        widget<Label>(made, "name").setText(getlang(disease->name));
    }
}

}  // namespace

ItemWays waysTo(int item) {
    const auto* const equipment = vexa_table_equip::get_data(item);
    // Grade 6 and above ends here, without a look at the drops or the wheel; grade 5 is searched
    // for below.
    if (equipment && equipment->grade >= only_in_boxes_from) return {.box = true};
    ItemWays ways;
    for (const auto& disease : vexa_table_disease::get_all_data()) {
        if (disease.drop_item == item) ways.patient.push_back(disease.id);
    }
    ways.spin = std::ranges::any_of(vexa_table_gamble1::get_all_data(),
                                    [item](const auto& prize) { return prize.reward_type == item; });
    return ways;
}

void how::OnOpenDialog(int item, engine::Node& window) {
    const ItemWays ways = waysTo(item);
    Panel& popup = addPopup(window, layout);
    addPatients(widget<Panel>(popup, "patients"), ways.patient);
    popup.find("no_patients")->setVisible(ways.patient.empty());
    popup.find("source")->setVisible(ways.spin || ways.box);
    popup.find("no_source")->setVisible(!ways.spin && !ways.box);
    // Only boxes bring their own words and picture; for the wheel those of the layout remain.
    if (ways.box) {
        widget<Label>(popup, "other").setText(getlang(boxes));
        widget<engine::Sprite>(popup, "source").setImage(box_icon);
    }
    popup.arrange();
}
