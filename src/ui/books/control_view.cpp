#include "ui/books/control_view.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "app/app.h"
#include "app/progress/hospital_controls.h"
#include "app/progress/hours_ahead.h"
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

const HouseRules& now() {
    return app().record<HouseRules>();
}

// What an hour would bring, by the choices of arrivals: as far as it is known.
std::map<int, const hospital::Hour*> hours() {
    std::map<int, const hospital::Hour*> known;
    for (int choice = 1; choice < HospitalControls::closed; ++choice) {
        if (const auto* const hour = HoursAhead::getInstance().with(choice)) known[choice] = hour;
    }
    return known;
}

// Less of a difference is chance: such choices show one figure, the greatest of theirs.
double withoutChance(int choice, double hospital::Hour::*what) {
    constexpr double chance = 0.05;
    std::vector<double> all;
    for (const auto& one : hours()) all.push_back(one.second->*what);
    std::ranges::sort(all, std::greater());
    double shown = all.front();
    for (const double number : all) {
        if (number < (1 - chance) * shown) shown = number;
        if (number <= hours().at(choice)->*what) break;
    }
    return shown;
}

// Which brings most of what is known by now. Of those that are as good, the one that brings more of the
// other.
int bestChoice(double hospital::Hour::*what, double hospital::Hour::*other) {
    std::pair<std::pair<double, double>, int> best;
    for (const auto& one : hours())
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
    if (!HoursAhead::isPredictable()) return;
    page.find("about_outlook")->setVisible(true);
    showOutlook();
    found_ = HoursAhead::getInstance().found.listen([this] { showOutlook(); });
    looking_ = engine::scheduler().everyFrame([](double) { HoursAhead::getInstance().hurry(); });
}

void ControlView::showOutlook() {
    constexpr int soon = 698473;
    const auto known = hours();
    const int learns_most = bestChoice(&hospital::Hour::learned, &hospital::Hour::coins),
              earns_most = bestChoice(&hospital::Hour::coins, &hospital::Hour::learned);
    for (int choice = 1; choice < HospitalControls::closed; ++choice) {
        engine::Node& offer = *page_.find("offer" + std::to_string(choice));
        const auto show = [&](const char* name, double hospital::Hour::*what, std::string_view until_then) {
            auto& label = widget<Label>(offer, name);
            label.setVisible(true);
            label.setText(known.contains(choice) ? roughNumber(withoutChance(choice, what))
                                                 : std::string(until_then));
        };
        show("outlook", &hospital::Hour::learned, "");
        show("coins", &hospital::Hour::coins, getlang(soon));
        // One alone is no choice.
        const auto mark = [&](const char* name, int best) {
            offer.find(name)->setVisible(known.size() > 1 && choice == best);
        };
        mark("most_learned", learns_most);
        mark("most_coins", earns_most);
    }
    page_.arrange();
    showLine();
}

// What the chosen number of patients means for them.
void ControlView::showLine() {
    constexpr int longest_line = 690614, hardly_any = 690615, nobody_new = 690616, deaths_an_hour = 690655;
    const int chosen = arrivals_.chosen();
    const auto* const tried = HoursAhead::isPredictable() ? HoursAhead::getInstance().with(chosen) : nullptr;
    auto& row = widget<Panel>(page_, "waits");
    row.setVisible(chosen == HospitalControls::closed || tried);
    const auto deaths = tried ? static_cast<int>(std::lround(tried->deaths)) : 0;
    auto& dying = widget<Panel>(page_, "dying");
    dying.setVisible(deaths > 0);
    widget<Label>(dying, "deaths").setText(fillText(deaths_an_hour, deaths));
    if (!row.visible()) return;
    auto& words = widget<Label>(row, "line");
    if (chosen == HospitalControls::closed) {
        words.setText(getlang(nobody_new));
    } else {
        const auto [type, waiting] = tried->longestLine();
        const auto* const room = RoomTypeRow::get(type);
        const auto patients = static_cast<int>(std::lround(waiting));
        words.setText(room && patients > 1 ? fillText(longest_line, getlang(room->name), patients)
                                           : std::string(getlang(hardly_any)));
    }
    row.arrange();
}
