/*
 * Builds the pages for diseases and staff out of the hospital's records. Both work alike: asked()
 * draws what is already known, then tells the record to refresh, and the listener set in the
 * constructor draws again when the record announces a change. Each drawing throws away the old
 * entries and makes new ones from patterns in the layout, so nothing in an entry has to be kept up
 * to date.
 */
#include "ui/books/record_pages.h"

#include <algorithm>
#include <array>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "app/progress/disease_record.h"
#include "app/progress/staff_history.h"
#include "app/staff/staff_roster.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/staff.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/scroll.h"
#include "ui/patients/disease_facts.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/figures.h"
#include "ui/windows/keep_up.h"
#include "ui/windows/scenery.h"
#include "ui/windows/state_bar.h"

using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

// The books load these same layouts for the pages themselves; here single patterns are taken out
// of them for cards, rows and photographs.
constexpr const char *diseases_layout = "ui/ui/hospitalinfo_ui_3.layout",
                     *staff_layout = "ui/ui/hospitalinfo_ui_4.layout";

using Disease = std::pair<int, DiseaseRecord::Count>;

// The best earner first.
std::vector<Disease> diseasesByMoney() {
    const auto& all = DiseaseRecord::getInstance().diseases();
    std::vector<Disease> list(all.begin(), all.end());
    // The sort is stable, so diseases that earned the same keep the order of the record and don't
    // change places from one drawing to the next.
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

// The three that earn most have a card each, the others a row.
constexpr std::size_t large_ones = 3;

// Place counts from 0, and what is shown is one more: place 0 gets the medal for rank 1, place 3
// the row with rank 4. Both patterns must hold every name filled in below, since what is found is
// used without a check.
engine::NodePtr makeDisease(const Disease& disease, std::size_t place) {
    const auto& [id, count] = disease;
    const bool is_large = place < large_ones;
    auto made = engine::makeFromLayout(diseases_layout, is_large ? "best" : "disease");
    const auto show = [&made](const char* name, const std::string& text) {
        auto& figure = *made->find(name);
        // The name may belong to the label itself or to a panel with a "value" label inside, so
        // cards and rows can be filled by the same calls.
        auto* const label = dynamic_cast<Label*>(&figure);
        (label ? *label : widget<Label>(figure, "value")).setText(text);
    };
    if (is_large) {
        widget<Sprite>(*made, "medal").setImage("img/statistic_rank_" + std::to_string(place + 1) + ".png");
    } else {
        show("rank", std::to_string(place + 1));
        // Every other row has a ground, so that the eye keeps to its line.
        made->find("bar")->setVisible(place % 2 == 1);
    }
    const auto* const kind = DiseaseRow::get(id);
    // A disease without a row in the table keeps its figures and is called "0".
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

// Green says that somebody has come, red that somebody has gone.
engine::NodePtr makeStamped(const char* came, const char* went, int event) {
    constexpr int joined = 601016;
    // One event alone picks the first pattern; all others, 0 included, take the second. The
    // event's number is also the number of its text, which is why it goes straight to getlang().
    auto made = engine::makeFromLayout(staff_layout, event == joined ? came : went);
    // Whoever works here needs no stamp on the photograph.
    if (auto* const stamp = dynamic_cast<Panel*>(made->find("what"))) {
        stamp->setVisible(event != 0);
        if (event) widget<Label>(*stamp, "words").setText(getlang(event));
    }
    return made;
}

engine::NodePtr makePhoto(const StaffHistory::Entry& event) {
    constexpr std::array kinds = {"doctor", "nurse", "cleaner"};
    auto made = makeStamped("came", "went", event.event);
    // Kinds 1 to 3 become places 0 to 2. A number outside is drawn to the nearest end, so that it
    // can't reach past the array: 0 gives a doctor, 7 a cleaner.
    const auto kind = static_cast<std::size_t>(std::clamp(event.who->tp, 1, 3) - 1);
    widget<Sprite>(*made, "face").setImage(portraitOf(*event.who));
    widget<Sprite>(*made, "kind").setImage("img/statistic_" + std::string(kinds[kind]) + ".png");
    widget<Label>(*made, "name").setText(getlang(event.who->name));
    widget<Label>(*made, "star").setText(std::to_string(event.star));
    widget<Label>(*made, "date").setText(formatDate(event.time));
    return made;
}

}  // namespace

// --- Diseases

DiseasesPage::DiseasesPage(Panel& page) : page_(page) {
    changed_ = DiseaseRecord::getInstance().changed.listen([this] { showDiseases(); });
}

void DiseasesPage::asked(const std::any&, const std::any&) {
    // What is known is drawn first, so the page isn't left blank while the record refreshes.
    showDiseases();
    DiseaseRecord::getInstance().refresh();
}

void DiseasesPage::showDiseases() {
    auto& list = widget<engine::List>(page_, "entries");
    list.clear();
    const auto diseases = diseasesByMoney();
    engine::Node* podium = nullptr;
    for (std::size_t place = 0; place < diseases.size(); ++place) {
        // The podium is made with the first disease, so it is there for each of the cards, and an
        // empty record gets none. Five diseases give a podium with three cards, then the captions,
        // then two rows; three or fewer give no captions.
        if (place == 0) podium = &list.addItem(engine::makeFromLayout(diseases_layout, "podium"));
        if (place == large_ones) list.addItem(engine::makeFromLayout(diseases_layout, "captions"));
        auto made = makeDisease(diseases[place], place);
        place < large_ones ? podium->adopt(std::move(made)) : list.addItem(std::move(made));
    }
    page_.find("nobody")->setVisible(diseases.empty());
    list.arrange();
    page_.arrange();
    showRoomLeft(page_, list);
}

// --- Staff

StaffPage::StaffPage(Panel& page) : page_(page) {
    changed_ = StaffHistory::getInstance().changed.listen([this] { showEvents(); });
    // This goes through asked(), so each call draws what is known and then refreshes the record,
    // just as opening the page does.
    keepUp(page, [this] { asked({}, {}); });
}

void StaffPage::asked(const std::any&, const std::any&) {
    showEvents();
    StaffHistory::getInstance().refresh();
}

void StaffPage::showEvents() {
    constexpr std::size_t latest = 10;
    const auto& all = StaffHistory::getInstance().entries();
    // The map is sorted by event number, which gives the sums a steady order whatever the order of
    // the entries.
    std::map<int, int> times;
    for (const auto& one : all) ++times[one.event];
    auto& sums = widget<Panel>(page_, "sums");
    sums.removeChildren();
    for (const auto& [event, count] : times) {
        // Entries with event 0 tell of nobody coming or going. They have a photograph but no sum.
        if (!event) continue;
        auto made = makeStamped("times_came", "times_went", event);
        widget<Label>(*made, "value").setText(formatNumber(count));
        sums.adopt(std::move(made));
    }
    const auto& members = StaffRoster::getInstance().getMembers();
    for (const auto& [name, kind] : {std::pair{"doctors", 1}, {"nurses", 2}, {"cleaners", 3}}) {
        // Members whose kind is missing are passed over, so the three numbers can add up to less
        // than the roster. The kinds are numbered as in makePhoto().
        const auto here = std::ranges::count_if(members, [kind](const auto& member) {
            return member.second.kind && member.second.kind->tp == kind;
        });
        widget<Label>(widget<Panel>(page_, name), "value").setText(formatNumber(here));
    }
    auto& photos = widget<Panel>(page_, "entries");
    photos.removeChildren();
    // The smaller number is taken off, because an unsigned size would wrap around below 0. With 25
    // entries the photographs start at entry 15, with 4 at entry 0.
    const std::size_t first = all.size() - std::min(all.size(), latest);
    for (std::size_t i = first; i < all.size(); ++i) photos.adopt(makePhoto(all[i]));
    // Staff without any entries still count: then the page is shown with the note about missing
    // photographs. The other note needs both the record and the roster to be empty.
    const bool has_staff = !all.empty() || !members.empty();
    page_.find("all")->setVisible(has_staff);
    page_.find("no_photos")->setVisible(all.empty());
    page_.find("nobody")->setVisible(!has_staff);
    page_.arrange();
}
