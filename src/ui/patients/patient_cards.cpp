/*
 * Puts three kinds of cards over the hospital: a disease seen for the first time, diseases that
 * research has made curable, and the line before a room. The first two wait their turn in
 * Attention, which calls back to build them. The line is opened by showLine() and rebuilt by
 * drawLine() after every move. Its buttons act on chosen_, while heads_ and first_place_ translate
 * a place in the line into a head on the card, so the three must change together.
 */
#include "ui/patients/patient_cards.h"

#include <algorithm>
#include <utility>

#include "app/contests/stage_mgr.h"
#include "app/progress/research.h"
#include "app/views/attention.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/interfaces.h"
#include "ui/patients/disease_card.h"
#include "ui/patients/disease_facts.h"
#include "ui/windows/keys.h"
#include "ui/windows/news_plate.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* line_layout = "ui/ui/queue_ui.layout";
constexpr int above_windows = 21;
constexpr int shown_at_once = 5;
constexpr double apart = 45;

PatientActions* actions() {
    return Services::get<PatientActions>();
}

// Places count from 1: whoever stands at index 2 has place 3. A patient who isn't in the line gets
// the place after the last.
int placeIn(const RoomLine& line, const std::string& patient) {
    const auto found = std::ranges::find(line.waiting, patient, &RoomLine::Waiting::patient_id);
    return static_cast<int>(found - line.waiting.begin()) + 1;
}

}  // namespace

PatientPopups::PatientPopups() {
    // The registrations are kept in listening_, which ties them to the life of this object.
    listening_.push_back(Services::registerInterface<PatientCards>(*this));
    // In a new hospital, every other patient brings one.
    const auto may = [this](int) { return engine::clock().now() - new_disease_at_ >= apart; };
    listening_.push_back(Attention::getInstance().show(
        News::disease, [this](int disease) { return tellOfDisease(disease); }, may));
    listening_.push_back(
        Research::getInstance().done.listen([this](const ResearchRow& level) { tellOfResearch(level); }));
}

// --- A disease that is new here

engine::Node* PatientPopups::tellOfDisease(int disease) {
    constexpr int new_patient = 603506;
    const auto kinds = PatientRow::all();
    const auto kind = std::ranges::find(kinds, disease, &PatientRow::disease);
    const auto* const row = DiseaseRow::get(disease);
    // Without a row for the disease or a patient who has it there is nothing to show. This returns
    // before the time is noted, so the next disease needn't wait for one that was never told.
    if (!row || kind == kinds.end()) return nullptr;
    // From here the condition given to Attention holds back the next one: told at 100, another may
    // follow from 145 on. The start value of -1000 lets the very first through at once.
    new_disease_at_ = engine::clock().now();
    return tellOfNew(portraitOf(kind->id), getlang(new_patient), getlang(row->name), [kind] {
        showDiseaseCard(*UILayers::getInstance().getLayer(window_layer), *kind, above_windows);
    });
}

// Who can be cured from now on jumps for joy; a level that only makes the rooms faster is told in a line.
void PatientPopups::tellOfResearch(const ResearchRow& level) {
    constexpr int next_level_reached = 642223, cured_now = 677112;
    const std::string reached = fillText(next_level_reached, getlang(level.tech_name), level.level);
    std::string names;
    // Names are joined with commas, and a disease without a row is left out.
    for (const int disease : level.unlock_disease) {
        const auto* const row = DiseaseRow::get(disease);
        if (row) names += (names.empty() ? "" : ", ") + std::string(getlang(row->name));
    }
    const auto kinds = PatientRow::all();
    const auto kind = std::ranges::find(kinds, level.unlock_disease.front(), &PatientRow::disease);
    if (names.empty() || kind == kinds.end()) return toast(reached);
    // The plate is built when Attention calls back, perhaps after this method has returned, so the
    // lambda takes copies of the texts.
    Attention::getInstance().tell(News::function, [=] {
        return tellOfNew(portraitOf(kind->id, true), reached, fillText(cured_now, names),
                         [] { openWindow(DialogId::research); });
    });
}

// --- The line before a room: five of those who wait, the chosen one among them

void PatientPopups::showLine(const std::string& patient_id) {
    // If nobody can tell the line, a card that is already open stays untouched.
    const auto line = actions() ? actions()->lineOf(patient_id) : std::nullopt;
    if (!line) return;
    // There is one such card at a time, and line_ points to the newest.
    if (line_) line_->parent()->remove();
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return;
    Panel* const card = &addPopup(*layer, line_layout, above_windows);
    line_ = *card;
    chosen_ = patient_id;
    if (const auto* room = RoomTypeRow::get(line->room_type))
        widget<Label>(*card, "room_name").setText(getlang(room->name));
    widget<Sprite>(*card, "room").setImage("img/build_" + std::to_string(line->room_type) + ".png");
    // Each button gives only a rule for the new place. move() applies it to the place the patient
    // has at that moment, not to the one drawn.
    widget<Button>(*card, "first").onClick([this] { move([](int) { return 1; }); });
    widget<Button>(*card, "forward").onClick([this] { move([](int place) { return place - 1; }); });
    widget<Button>(*card, "back").onClick([this] { move([](int place) { return place + 1; }); });
    // Nobody of a challenge waits any more when it is over, and its result comes.
    card->own(StageMgr::getInstance().over.listen([card] { card->parent()->remove(); }));
    drawLine();
}

void PatientPopups::drawLine() {
    const auto line = actions() ? actions()->lineOf(chosen_) : std::nullopt;
    // Called into the room meanwhile.
    if (!line) return line_->parent()->remove();
    const auto& waiting = line->waiting;
    waiting_ = static_cast<int>(waiting.size());
    const int place = placeIn(*line, chosen_);
    // The chosen one stands in the middle where possible, and the window of five stops at both
    // ends. With 12 waiting, place 7 gives min(5, 8) = 5 and shows 5 to 9; place 12 gives min(10,
    // 8) = 8 and shows 8 to 12; place 1 gives -1, raised to 1. A line shorter than five also
    // starts at 1.
    first_place_ = std::max(1, std::min(place - 2, waiting_ - shown_at_once + 1));

    auto& heads = widget<Panel>(*line_, "heads");
    heads.removeChildren();
    // Emptied along with the heads on the card, so that index n in heads_ stays the n-th head
    // drawn.
    heads_.clear();
    for (int at = first_place_; at < first_place_ + shown_at_once && at <= waiting_; ++at) {
        const auto& patient = waiting[static_cast<std::size_t>(at - 1)];
        auto& head = static_cast<Button&>(heads.adopt(engine::makeFromLayout(line_layout, "waiting")));
        widget<Sprite>(head, "portrait").setImage(portraitOf(patient.kind, false, patient.face));
        widget<Label>(head, "order").setText(std::to_string(at));
        widget<Sprite>(head, "emergency").setVisible(patient.emergency);
        head.onClick([this, at] { choose(at); });
        heads_.push_back(patient.patient_id);
    }
    constexpr std::size_t heads_beside_picture = 3;
    line_->find("room_left")->setVisible(heads_.size() <= heads_beside_picture);
    widget<Label>(*line_, "count").setText(std::to_string(waiting_));
    // Only now, because choose() looks the patient up in heads_ and marks one of the heads just
    // made.
    choose(place);
    line_->arrange();
}

void PatientPopups::choose(int place) {
    // With the card starting at place 5, place 7 is heads_[2]. A place outside the card makes at()
    // throw, so callers pass only places that are drawn.
    chosen_ = heads_.at(static_cast<std::size_t>(place - first_place_));
    int at = first_place_;
    for (engine::Node* head : widget<Panel>(*line_, "heads").children())
        widget<Sprite>(*head, "chosen").setVisible(at++ == place);
    // At place 1 nobody is ahead, and at the last place nobody is behind. These keys keep move()
    // from asking for a place beyond the line, as it has no limits of its own.
    enableKey(widget<Button>(*line_, "first"), place > 1);
    enableKey(widget<Button>(*line_, "forward"), place > 1);
    enableKey(widget<Button>(*line_, "back"), place < waiting_);
}

// The line may have moved on since the card was drawn, or the patient has been called into the room.
void PatientPopups::move(int (*to)(int place)) {
    if (const auto line = actions() ? actions()->lineOf(chosen_) : std::nullopt)
        actions()->resetPatientOrder(chosen_, to(placeIn(*line, chosen_)));
    // Redrawn even if nothing was moved: drawLine() asks for the line again and takes the card
    // away if the patient no longer waits.
    drawLine();
}
