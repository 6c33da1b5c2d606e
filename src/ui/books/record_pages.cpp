#include "ui/books/record_pages.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>
#include <vector>

#include "app/progress/disease_record.h"
#include "app/progress/staff_history.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/staff.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/scroll.h"
#include "ui/patients/disease_facts.h"
#include "ui/windows/figures.h"
#include "ui/windows/state_bar.h"

using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char *diseases_layout = "ui/ui/hospitalinfo_ui_3.layout",
                     *staff_layout = "ui/ui/hospitalinfo_ui_4.layout";

// Every other row has a ground, so that the eye keeps to its line.
void shade(engine::Node& made, std::size_t row) {
    made.find("bar")->setVisible(row % 2 == 0);
}

using Disease = std::pair<int, DiseaseRecord::Count>;

// The best earner first.
std::vector<Disease> diseasesByMoney() {
    const auto& all = DiseaseRecord::getInstance().diseases();
    std::vector<Disease> list(all.begin(), all.end());
    std::ranges::stable_sort(list, std::greater<>(), [](const Disease& one) { return one.second.money; });
    return list;
}

// Whoever comes with it first.
void showPatient(Sprite& portrait, int disease) {
    const auto& kinds = PatientRow::all();
    const auto found = std::ranges::find(kinds, disease, &PatientRow::disease);
    portrait.setVisible(found != kinds.end());
    if (found != kinds.end()) portrait.setImage(portraitOf(found->id));
}

engine::NodePtr makeDisease(const Disease& disease, std::size_t row) {
    const auto& [id, count] = disease;
    auto made = engine::makeFromLayout(diseases_layout, "disease");
    const auto show = [&made](const char* name, const std::string& text) {
        widget<Label>(*made, name).setText(text);
    };
    shade(*made, row);
    constexpr std::size_t medals = 3;
    show("rank", std::to_string(row + 1));
    auto& medal = widget<Sprite>(*made, "medal");
    medal.setVisible(row < medals);
    if (row < medals) medal.setImage("img/statistic_rank_" + std::to_string(row + 1) + ".png");
    const auto* const kind = DiseaseRow::get(id);
    show("name", kind ? std::string(getlang(kind->name)) : "0");
    showPatient(widget<Sprite>(*made, "portrait"), id);
    show("visitors", formatNumber(count.gone));
    show("cured", formatNumber(count.cured));
    show("died", formatNumber(count.died));
    show("money", formatNumber(count.money));
    auto& rate = widget<Panel>(*made, "rate");
    showState(rate, count.cured, count.gone);
    widget<Label>(rate, "words").setText(shareOf(count.cured, count.gone));
    return made;
}

engine::NodePtr makeEvent(const StaffHistory::Entry& event, std::size_t row) {
    constexpr std::array kinds = {"doctor", "nurse", "cleaner"};
    auto made = engine::makeFromLayout(staff_layout, "event");
    const auto kind = static_cast<std::size_t>(std::clamp(event.who->tp, 1, 3) - 1);
    shade(*made, row);
    widget<Sprite>(*made, "kind").setImage("img/statistic_" + std::string(kinds[kind]) + ".png");
    widget<Label>(*made, "name").setText(getlang(event.who->name));
    widget<Label>(*made, "star").setText(std::to_string(event.star));
    widget<Label>(*made, "what").setText(event.event ? getlang(event.event) : "");
    widget<Label>(*made, "date").setText(formatDate(event.time));
    return made;
}

}  // namespace

// --- Diseases

DiseasesPage::DiseasesPage(Panel& page) : page_(page) {
    changed_ = DiseaseRecord::getInstance().changed.listen([this] { showDiseases(); });
}

void DiseasesPage::asked(const std::any&, const std::any&) {
    showDiseases();
    DiseaseRecord::getInstance().refresh();
}

void DiseasesPage::showDiseases() {
    auto& list = widget<engine::List>(page_, "entries");
    list.clear();
    std::size_t row = 0;
    for (const Disease& disease : diseasesByMoney()) list.addItem(makeDisease(disease, row++));
    page_.find("nobody")->setVisible(row == 0);
    page_.find("captions")->setVisible(row > 0);
    list.arrange();
    page_.arrange();
}

// --- Staff

StaffPage::StaffPage(Panel& page) : page_(page) {
    changed_ = StaffHistory::getInstance().changed.listen([this] { showEvents(); });
}

void StaffPage::asked(const std::any&, const std::any&) {
    showEvents();
    StaffHistory::getInstance().refresh();
}

void StaffPage::showEvents() {
    constexpr std::size_t latest = 10;
    const auto& all = StaffHistory::getInstance().entries();
    auto& list = widget<Panel>(page_, "entries");
    list.removeChildren();
    const std::size_t first = all.size() - std::min(all.size(), latest);
    for (std::size_t i = first; i < all.size(); ++i) list.adopt(makeEvent(all[i], i - first));
    page_.find("nobody")->setVisible(all.empty());
    page_.find("captions")->setVisible(!all.empty());
    page_.arrange();
}
