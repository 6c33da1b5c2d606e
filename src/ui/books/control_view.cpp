#include "ui/books/control_view.h"

#include <string>
#include <utility>

#include "app/app.h"
#include "app/progress/hospital_controls.h"
#include "app/records/house_rules.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/widgets/button.h"
#include "net/interfaces/tutorial.h"

using engine::Button;
using engine::Panel;
using engine::widget;

namespace {

constexpr int leave = 1, stay = 2;
// How many patients come, in percent. The other choices are words.
constexpr std::pair<const char*, int> arrivals[] = {
    {"speed1", 145}, {"speed2", 130}, {"speed3", 115}, {"speed5", 85}, {"speed6", 70}};

const HouseRules& now() {
    return app().record<HouseRules>();
}

}  // namespace

ControlView::Choice::Choice(Panel& page, const char* name, int choices, int chosen)
    : chosen_(chosen), buttons_(page, name, choices, [this](int tapped) {
          chosen_ = tapped;
          buttons_.show(tapped);
      }) {
    buttons_.show(chosen);
}

ControlView::ControlView(Panel& page)
    : arrivals_(page, "speed", HospitalControls::choices, now().speed_buffer_index),
      rest_(page, "rest", HospitalControls::choices, now().hp_buffer_index),
      stay_(page, "stay", stay, now().state == stay ? stay : leave) {
    for (const auto& [name, percent] : arrivals) widget<Button>(page, name).setText(asPercent(percent));
    for (int place = 1; place <= HospitalControls::choices; ++place) {
        widget<Button>(page, "rest" + std::to_string(place))
            .setText(std::to_string(HospitalControls::restsBelow(place)));
    }
    page.find("stay_question")->setVisible(!interfaces::tutorialRuns());
    page.find("stay_later")->setVisible(interfaces::tutorialRuns());
    widget<Button>(page, "save").onClick([this] {
        const bool stays = stay_.chosen() == stay && !interfaces::tutorialRuns();
        HospitalControls::getInstance().save(arrivals_.chosen(), rest_.chosen(), stays);
    });
}
