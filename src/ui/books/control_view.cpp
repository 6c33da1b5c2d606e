#include "ui/books/control_view.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/life/on_show.h"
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

// What an hour would bring, by the choices of arrivals.
struct Forecasts {
    static constexpr Reset reset = Reset::game;
    std::uint64_t hospital = 0;  // its makeup
    struct Hour {
        double learned = 0, coins = 0;
        int deaths = 0;
        hospital::Outlook::Line line;
    };
    std::map<int, Hour> hours;
};

Forecasts& forecasts() {
    return app().record<Forecasts>();
}

// Less of a difference is chance: such choices show one figure, the greatest of theirs.
double withoutChance(int choice, double Forecasts::Hour::*what) {
    constexpr double chance = 0.05;
    std::vector<double> all;
    for (const auto& one : forecasts().hours) all.push_back(one.second.*what);
    std::ranges::sort(all, std::greater());
    double shown = all.front();
    for (const double number : all) {
        if (number < (1 - chance) * shown) shown = number;
        if (number <= forecasts().hours.at(choice).*what) break;
    }
    return shown;
}

// Which brings most of what is known by now. Of those that are as good, the one that brings more of the
// other.
int bestChoice(double Forecasts::Hour::*what, double Forecasts::Hour::*other) {
    std::pair<std::pair<double, double>, int> best;
    for (const auto& one : forecasts().hours)
        best = std::max(best, {{withoutChance(one.first, what), withoutChance(one.first, other)}, one.first});
    return best.second;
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
    if (const auto makeup = OnShow::getInstance().own()->makeup(); forecasts().hospital != makeup)
        forecasts() = {makeup, {}};
    for (int choice = 1; choice < HospitalControls::closed; ++choice) showOutlook(choice);
    page.arrange();
    showLine();
    looking_ = engine::scheduler().everyFrame([this](double) { lookAhead(); });
}

void ControlView::lookAhead() {
    const hospital::Hospital* const own = OnShow::getInstance().own();
    auto& hours = forecasts().hours;
    if (!own || hours.size() + 1 == HospitalControls::choices) return looking_.end();
    if (!outlook_) {
        for (trying_ = arrivals_.chosen(); trying_ == HospitalControls::closed || hours.contains(trying_);)
            trying_ = trying_ % HospitalControls::choices + 1;
        outlook_.emplace(
            *own, HospitalControls::intervalAt(trying_),
            hospital::Outlook::Beside{hospital::seconds(SoughtPatients::pause), SoughtPatients::send});
    }
    outlook_->live(steps_a_frame);
    if (!outlook_->isOver()) return;
    hours[trying_] = {outlook_->learnedAnHour(), outlook_->coinsAnHour(),
                      static_cast<int>(std::lround(outlook_->deathsAnHour())), outlook_->longestLine()};
    outlook_.reset();
    for (int choice = 1; choice < HospitalControls::closed; ++choice) showOutlook(choice);
    showLine();
}

void ControlView::showOutlook(int choice) {
    constexpr int soon = 698473;
    const bool isKnown = forecasts().hours.contains(choice);
    const auto show = [&](const char* name, double Forecasts::Hour::*what, std::string_view until_then) {
        auto& label = widget<Label>(page_, name + std::to_string(choice));
        label.setVisible(true);
        label.setText(isKnown ? roughNumber(withoutChance(choice, what)) : std::string(until_then));
    };
    show("outlook", &Forecasts::Hour::learned, "");
    show("coins", &Forecasts::Hour::coins, getlang(soon));
    // One alone is no choice.
    const bool can_compare = forecasts().hours.size() > 1;
    const auto mark = [&](const char* name, int best) {
        page_.find(name + std::to_string(choice))->setVisible(can_compare && choice == best);
    };
    mark("most_learned", bestChoice(&Forecasts::Hour::learned, &Forecasts::Hour::coins));
    mark("most_coins", bestChoice(&Forecasts::Hour::coins, &Forecasts::Hour::learned));
}

// What the chosen number of patients means for them.
void ControlView::showLine() {
    constexpr int longest_line = 690614, hardly_any = 690615, nobody_new = 690616, deaths_an_hour = 690655;
    const int chosen = arrivals_.chosen();
    const auto& hours = forecasts().hours;
    const auto tried = hours.find(chosen);
    auto& row = widget<Panel>(page_, "waits");
    row.setVisible(chosen == HospitalControls::closed || tried != hours.end());
    const auto [learned, coins, deaths, line] = tried == hours.end() ? Forecasts::Hour() : tried->second;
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
