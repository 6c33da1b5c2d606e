#include "ui/books/control_view.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/life/on_show.h"
#include "app/progress/better_rooms.h"
#include "app/progress/hospital_controls.h"
#include "app/progress/sought_patients.h"
#include "app/records/house_rules.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/interfaces/tutorial.h"
#include "ui/windows/figures.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int goes = 1, remains = 2;
// How many patients come, in percent. The other choices are words.
constexpr std::pair<const char*, int> arrivals[] = {
    {"speed1", 145}, {"speed2", 130}, {"speed3", 115}, {"speed5", 85}, {"speed6", 70}};

// So little that nobody sees the game stutter.
constexpr hospital::Step steps_a_frame = 1000;

// In a contest everything is different, and soon over.
bool isPredictable() {
    const hospital::Hospital* const own = OnShow::getInstance().own();
    constexpr std::array contests = {Busy::emergency, Busy::summer, Busy::stage, Busy::tournament,
                                     Busy::union_quest};
    return own && own->conditions.patients_may_come && !own->conditions.guided &&
           std::ranges::none_of(contests, goesOn);
}

const HouseRules& now() {
    return app().record<HouseRules>();
}

}  // namespace

ControlView::Choice::Choice(Panel& page, const char* name, int choices, int chosen,
                            std::function<void()> changed)
    : chosen_(chosen), buttons_(page, name, choices, [this, changed = std::move(changed)](int tapped) {
          chosen_ = tapped;
          buttons_.show(tapped);
          changed();
      }) {
    buttons_.show(chosen);
}

ControlView::ControlView(Panel& page)
    : page_(page),
      arrivals_(page, "speed", HospitalControls::choices, now().speed_buffer_index, [this] { showLine(); }),
      rest_(page, "rest", HospitalControls::choices, now().hp_buffer_index),
      stay_(page, "stay", remains, now().state == remains ? remains : goes) {
    for (const auto& [name, percent] : arrivals) widget<Button>(page, name).setText(asPercent(percent));
    for (int place = 1; place <= HospitalControls::choices; ++place) {
        widget<Button>(page, "rest" + std::to_string(place))
            .setText(std::to_string(HospitalControls::restsBelow(place)));
    }
    page.find("stay_question")->setVisible(!interfaces::tutorialRuns());
    page.find("stay_later")->setVisible(interfaces::tutorialRuns());
    widget<Button>(page, "save").onClick([this] {
        const bool stays = stay_.chosen() == remains && !interfaces::tutorialRuns();
        HospitalControls::getInstance().save(arrivals_.chosen(), rest_.chosen(), stays);
    });
    showLine();
    if (!isPredictable()) return;
    page.find("about_outlook")->setVisible(true);
    for (int choice = 1; choice <= HospitalControls::choices; ++choice) {
        if (choice != HospitalControls::closed)
            widget<Label>(page, "outlook" + std::to_string(choice)).setText("…");
    }
    looking_ = engine::scheduler().everyFrame([this](double) { lookAhead(); });
}

void ControlView::lookAhead() {
    const hospital::Hospital* const own = OnShow::getInstance().own();
    if (!own) return looking_.end();
    if (!outlook_) {
        const auto isKnown = [this](int choice) {
            return choice == HospitalControls::closed || tried_.contains(choice);
        };
        for (trying_ = arrivals_.chosen(); isKnown(trying_);)
            trying_ = trying_ % HospitalControls::choices + 1;
        outlook_.emplace(
            *own, HospitalControls::intervalAt(trying_),
            hospital::Outlook::Beside{hospital::seconds(SoughtPatients::pause), SoughtPatients::send});
    }
    outlook_->live(steps_a_frame);
    if (!outlook_->isOver()) return;
    double learned = 0;
    for (const auto& [disease, patients] : outlook_->curedAnHour())
        learned += patients * learnedFrom(disease);
    const std::string choice = std::to_string(trying_);
    widget<Label>(page_, "outlook" + choice).setText(roughNumber(learned));
    widget<Label>(page_, "coins" + choice).setText(roughNumber(outlook_->coinsAnHour()));
    tried_[trying_] = {outlook_->longestLine(), static_cast<int>(std::lround(outlook_->deathsAnHour()))};
    outlook_.reset();
    showLine();
    if (tried_.size() + 1 == HospitalControls::choices) looking_.end();
}

// What the chosen number of patients means for them.
void ControlView::showLine() {
    constexpr int longest_line = 690614, hardly_any = 690615, nobody_new = 690616, deaths_an_hour = 690655;
    const int chosen = arrivals_.chosen();
    const auto tried = tried_.find(chosen);
    auto& row = widget<Panel>(page_, "waits");
    row.setVisible(chosen == HospitalControls::closed || tried != tried_.end());
    const auto [line, deaths] = tried == tried_.end() ? Tried() : tried->second;
    auto& dying = widget<Panel>(page_, "dying");
    dying.setVisible(deaths > 0);
    widget<Label>(dying, "deaths").setText(fillText(deaths_an_hour, deaths));
    if (!row.visible()) return;
    auto& words = widget<Label>(row, "line");
    if (chosen == HospitalControls::closed) {
        words.setText(getlang(nobody_new));
    } else {
        const auto* const room = RoomTypeRow::get(line.room_type);
        words.setText(room && line.patients > 1 ? fillText(longest_line, getlang(room->name), line.patients)
                                                : std::string(getlang(hardly_any)));
    }
    row.arrange();
}
