/*
 * Tells in a popup how to get an item. tell() asks waysTo() for the diseases, the wheel and the
 * boxes, shows patients for the first, and shows either a source or the note that there is none.
 */
#include "ui/help/ways_to_item.h"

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

constexpr const char* layout = "ui/ui/howtoget_ui.layout";
constexpr const char* box_icon = "img/bag_challenge_black.png";
constexpr int boxes = 630505;
constexpr int only_in_boxes_from = 6;
constexpr std::size_t most_patients = 6;

// Adds one portrait for each patient whose disease is in the list. With no diseases the row stays
// empty, and tell() shows "no_patients" instead.
void addPatients(Panel& row, const std::vector<int>& diseases) {
    for (const auto& patient : PatientRow::all()) {
        if (std::ranges::count(diseases, patient.disease) == 0) continue;
        // The limit holds for the whole row, not for each disease: with four patients of one and
        // five of another, the last three are left out.
        if (row.childCount() == most_patients) return;
        engine::Node& made = row.adopt(engine::makeFromLayout(layout, "patient"));
        widget<engine::Sprite>(made, "portrait").setImage(portraitOf(patient.id));
        const auto* const disease = DiseaseRow::get(patient.disease);
        widget<Label>(made, "name").setText(getlang(disease->name));
    }
}

}  // namespace

ItemWays waysTo(int item) {
    const auto* const equipment = GearRow::get(item);
    // From grade 6 on the item counts as coming from boxes only, so patient stays empty and spin
    // false whatever the tables say.
    if (equipment && equipment->grade >= only_in_boxes_from) return {.box = true};
    ItemWays ways;
    for (const auto& disease : DiseaseRow::all()) {
        if (disease.drop_item == item) ways.patient.push_back(disease.id);
    }
    // One prize that gives the item is enough, and the search stops there.
    ways.spin = std::ranges::any_of(WheelPrizeRow::all(),
                                    [item](const auto& prize) { return prize.reward_type == item; });
    return ways;
}

void WaysToItem::tell(int item, engine::Node& window) {
    const ItemWays ways = waysTo(item);
    Panel& popup = addPopup(window, layout);
    addPatients(widget<Panel>(popup, "patients"), ways.patient);
    popup.find("no_patients")->setVisible(ways.patient.empty());
    // Exactly one of "source" and "no_source" is visible. An item dropped by patients alone still
    // shows "no_source", as patients have their own row.
    popup.find("source")->setVisible(ways.spin || ways.box);
    popup.find("no_source")->setVisible(!ways.spin && !ways.box);
    // Replaces the words and picture of the layout, which stay as they are for the wheel.
    if (ways.box) {
        widget<Label>(popup, "other").setText(getlang(boxes));
        widget<engine::Sprite>(popup, "source").setImage(box_icon);
    }
    popup.arrange();
}
