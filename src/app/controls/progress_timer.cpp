/*
 * Builds a bubble for three kinds of wait and counts its seconds down on a marker. Each second
 * goes through showTime(), which renews clock, bar and price and calls end() when nothing is left;
 * skip() reaches end() sooner, by paying. Running rescues are also kept by room in a record, where
 * showInfo() and hideInfo() find their timers, and a second record holds the one bubble over a
 * patient.
 */
#include "app/controls/progress_timer.h"

#include <utility>

#include "app/app.h"
#include "app/map/map_mgr.h"
#include "app/prices/paying.h"
#include "app/views/send_once.h"
#include "data/characters.h"
#include "data/patients.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"

using namespace engine;

struct ProgressTimer::Kind {
    const char* request;
    Wait price;
    bool hours;  // it is long: its time is shown as on a clock
};

namespace {

constexpr Point time_in_bubble{116, 52};

// The open bubble over a patient.
struct PatientCd {
    static constexpr Reset reset = Reset::session;
    Handle<ProgressTimer> bubble;
};

auto& rescues() {
    return app().record<RescueTimes>().rooms;
}

constexpr const char* of_a_room = "specialpatient/specialnotion_force.png";

std::string pictureOf(int patient_model, int face = 0) {
    const auto* patient = PatientRow::get(patient_model);
    // A model without a row in the table gets the picture of a room instead.
    if (!patient) return of_a_room;
    return "model/image/patient_" + std::to_string(patient->image_id1) + faceName(patient_model, face) +
           ".png";
}

}  // namespace

ProgressTimer& ProgressTimer::showRoom(Node& marker, const std::string& room_id, int seconds) {
    // Static, because the timer keeps a reference to its kind and not a copy.
    static constexpr Kind kind{"3", Wait::patient, false};
    return marker.add<ProgressTimer>(kind, room_id, of_a_room, seconds);
}

ProgressTimer& ProgressTimer::showRescue(Node& marker, const std::string& room_id, int patient_model,
                                         int seconds) {
    static constexpr Kind kind{"4", Wait::rescue, true};
    auto& timer = marker.add<ProgressTimer>(kind, room_id, pictureOf(patient_model), seconds);
    // showTime() finds this entry by its room and keeps `cd` up to date from then on.
    rescues()[room_id] = {seconds, patient_model, timer};
    // The constructor opens the whole bubble; a rescue starts with its countdown alone.
    timer.showProgress(false);
    return timer;
}

ProgressTimer& ProgressTimer::showPatient(Node& marker, int patient_model, int face, int seconds) {
    static constexpr Kind kind{"5", Wait::patient, false};
    // Closes the earlier patient's bubble while the record still points to it; the handle is
    // overwritten below.
    hideInfo();
    auto& timer = marker.add<ProgressTimer>(kind, "", pictureOf(patient_model, face), seconds);
    app().record<PatientCd>().bubble = timer;
    return timer;
}

ProgressTimer::ProgressTimer(const Kind& kind, std::string room_id, const std::string& picture, int seconds)
    : kind_(kind),
      room_id_(std::move(room_id)),
      total_(seconds),
      left_(seconds),
      bubble_(&loadLayout(*this, "ui/skip_bubble.layout")),
      clock_(&add<Label>("", TextStyle{.font = "fnt/white_numbers.fnt", .size = numbersSize / 2})) {
    setSize(bubble_->size());
    bubble_->setPosition({size().width / 2, size().height / 2});
    widget<Sprite>(*bubble_, "picture").setImage(picture);
    widget<Button>(*bubble_, "skip").onClick([this] { skip(); });
    touching_ = MapMgr::getInstance().released.listen(hideInfo);
    // The time left is worked out from `passed_` at each tick, so seconds added by the listener
    // below count at the next one. With 10 of 60 passed and 30 spent in the background, the next
    // tick makes 41 and shows 19.
    every(1, [this] { showTime(total_ - ++passed_); });
    // Its own seconds stand still while the game is in the background.
    returning_ =
        app().background_time.listen([this](double seconds) { passed_ += static_cast<int>(seconds); });
    showProgress(true);
    showTime(seconds);
    bubble_->arrange();
}

// Each time that the button is shown, the next tap is a first one.
void ProgressTimer::showProgress(bool whole) {
    second_tap_.forget();
    bubble_->setVisible(whole);
    // The clock is a child of the timer and not of the bubble, so it stays visible when the bubble
    // is hidden and moves to the middle.
    clock_->setPosition(whole ? time_in_bubble : Point{size().width / 2, size().height / 2});
}

void ProgressTimer::showTime(int left) {
    if (left <= 0) return end();
    left_ = left;
    clock_->setText(kind_.hours ? clockText(left) : std::to_string(left));
    // 30 seconds left of 120 fill 25 percent. `left` is above 0 here, and with it `total_`, so
    // nothing is divided by zero.
    widget<Bar>(*bubble_, "left").setPercent(100.f * static_cast<float>(left) / static_cast<float>(total_));
    widget<Label>(*bubble_, "price").setText(std::to_string(skipPrice(kind_.price, left)));
    if (const auto rescue = rescues().find(room_id_); rescue != rescues().end()) rescue->second.cd = left;
}

void ProgressTimer::skip() {
    if (!stage()) return;
    const int price = skipPrice(kind_.price, left_);
    // The gems are checked first: a tap without enough of them doesn't count as the first of the
    // two.
    if (!hasGems(price) || !second_tap_.on()) return;
    // The wait ends only if it is really paid for.
    if (trySendOnce("use_gem", {{"tp", kind_.request}, {"num", std::to_string(price)}})) end();
}

void ProgressTimer::end() {
    if (!stage()) return;
    rescues().erase(room_id_);
    // Removing the marker takes this timer along, so the callback is moved into a local first. The
    // room's entry is gone by then too, and the callback can start a new rescue there.
    const auto ended = std::exchange(ended_, nullptr);
    parent()->remove();
    if (ended) ended();
}

void ProgressTimer::showInfo(const std::string& room_id) {
    const auto rescue = rescues().find(room_id);
    // An entry can outlast its timer, when the marker was taken away by somebody else; then there
    // is no bubble to open.
    if (rescue != rescues().end() && rescue->second.item) rescue->second.item->showProgress(true);
}

void ProgressTimer::hideInfo() {
    for (const auto& [room_id, rescue] : rescues()) {
        if (rescue.item) rescue.item->showProgress(false);
    }
    // The marker goes without end(), so the callback of this wait isn't called.
    if (auto& over_patient = app().record<PatientCd>().bubble) over_patient->parent()->remove();
}
