/*
 * Lets the player set how many patients come, when staff rest and whether patients stay, and shows
 * what each number of arrivals would bring. The choices start from HouseRules; taps change only
 * the screen until the save button hands all three to HospitalControls. Where Foresight can
 * predict, showOutlook() fills in the offers and runs again when found fires. It ends in
 * showLine(), which explains the chosen number and also runs on each tap on it. A lower choice
 * means more patients, and closed means none.
 */
#include "ui/books/control_view.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/progress/better_rooms.h"
#include "app/progress/foresight.h"
#include "app/progress/hospital_controls.h"
#include "app/records/house_rules.h"
#include "data/crowd.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/layout.h"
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
// How many patients are let in, of the usual number: crowdAt() counts them.
std::string arrivalsAt(int choice) {
    // A slower pace lets in fewer: a pace of 1 gives 100%, 1.25 gives 75%.
    return asPercent(std::lround(100 * (2 - paceOf(choice))));
}

const HouseRules& now() {
    return app().record<HouseRules>();
}

// What an hour would bring in coins, or nothing before that is known.
double coinsWith(int choice) {
    const hospital::Hour* const hour = Foresight::getInstance().hours().comparable(choice);
    return hour ? hour->coins : 0;
}

// Which brings most, of equals the one with more patients; 0 before all are known.
int bestChoice(double (*brings)(int choice)) {
    // Starting from 0 with a strict comparison, equals leave the earlier choice in place, and
    // where no choice brings more than 0 the answer is 0 as well.
    std::pair<double, int> best;
    for (int choice = 1; choice < HospitalControls::closed; ++choice) {
        if (!Foresight::getInstance().hours().comparable(choice)) return 0;
        if (const double much = brings(choice); much > best.first) best = {much, choice};
    }
    return best.second;
}

// Two digits, or one more where two neighbours would look the same: else nobody sees why one has the medal.
int digitsOfCoins() {
    constexpr int usual = 2;
    // Pairs with an hour still unknown are passed over. One pair that looks the same is enough to
    // give all the amounts the third digit.
    for (int choice = 2; choice < HospitalControls::closed; ++choice) {
        const auto& hours = Foresight::getInstance().hours();
        if (hours.comparable(choice - 1) && hours.comparable(choice) &&
            roughNumber(coinsWith(choice - 1), usual) == roughNumber(coinsWith(choice), usual))
            return usual + 1;
    }
    return usual;
}

// What more patients than now, or fewer, would meet with; nothing where the most of them teach most.
std::string whyFewerTeachMore(int chosen) {
    constexpr int many_and_few = 690657;
    // Compares the chosen number with the best one, or with the most patients if the choice is
    // already as calm as the best. Chosen 2 with best 4 sets 2 against 4; chosen 4 with best 2
    // sets 1 against 4.
    const int best = bestChoice(learnedInAnHour), few = std::max(chosen, best),
              many = chosen < best ? chosen : 1;
    const auto& hours = Foresight::getInstance().hours();
    const hospital::Hour *const crowded = hours.comparable(many), *const calm = hours.comparable(few);
    // The order counts: both hours must be known before learnedInAnHour() is asked about them.
    if (!best || few == many || !crowded || !calm || learnedInAnHour(many) >= learnedInAnHour(few)) return "";
    // The uncured among all who were finished with, in percent: 6 beside 18 cured gives 25. The
    // lower bound of 1 avoids dividing by zero in an hour without patients.
    const auto uncured = [](const hospital::Hour& hour) {
        return std::lround(100 * hour.uncured / std::max(hour.cured + hour.uncured, 1.));
    };
    const auto waiting = [](const hospital::Hour& hour) {
        return std::max(1L, std::lround(hour.minutesInLine()));
    };
    // Less is luck, and no reason.
    constexpr long clearly_more = 3;
    // Both reasons must hold in the rounded figures that the sentence prints. Against 10% uncured,
    // 12% says nothing and 13% is enough, provided the wait isn't shorter.
    if (uncured(*crowded) < uncured(*calm) + clearly_more || waiting(*crowded) < waiting(*calm)) return "";
    const auto minutes = [&waiting](const hospital::Hour& hour) { return formatTime(60 * waiting(hour)); };
    return fillText(many_and_few, arrivalsAt(many), asPercent(uncured(*crowded)), minutes(*crowded),
                    arrivalsAt(few), asPercent(uncured(*calm)), minutes(*calm));
}

}  // namespace

// The handler holds this, so a Choice must not move once it is made. It stores the tapped number
// before it calls changed(), because showLine() reads it back through chosen(). An empty changed
// would throw on the first tap.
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
    for (int choice = 1; choice < HospitalControls::closed; ++choice)
        widget<Button>(page, "speed" + std::to_string(choice)).setText(arrivalsAt(choice));
    for (int place = 1; place <= HospitalControls::choices; ++place) {
        widget<Button>(page, "rest" + std::to_string(place))
            .setText(std::to_string(HospitalControls::restsBelow(place)));
    }
    // During the tutorial a note takes the place of the question. The save button checks the
    // tutorial again, so a stay_ that began on remains isn't saved as such.
    page.find("stay_question")->setVisible(!interfaces::tutorialRuns());
    page.find("stay_later")->setVisible(interfaces::tutorialRuns());
    widget<Button>(page, "save").onClick([this] {
        const bool stays = stay_.chosen() == remains && !interfaces::tutorialRuns();
        HospitalControls::getInstance().save(arrivals_.chosen(), rest_.chosen(), stays);
    });
    // Making the choices doesn't call their handlers, so the first line is shown from here.
    showLine();
    if (!Foresight::isPredictable()) return;
    showOutlook();
    found_ = Foresight::getInstance().found.listen([this] { showOutlook(); });
}

void ControlView::showOutlook() {
    constexpr const char* being_worked_out = "…";
    // The player waits for them.
    Foresight::getInstance().hurry();
    const int learns_most = bestChoice(learnedInAnHour), earns_most = bestChoice(coinsWith);
    constexpr int two_digits = 2;
    const int digits_earned = digitsOfCoins();
    page_.find("about_outlook")->setVisible(true);
    for (int choice = 1; choice < HospitalControls::closed; ++choice) {
        engine::Node& offer = *page_.find("offer" + std::to_string(choice));
        // Whoever asks hears it sooner.
        Foresight::getInstance().more({.arrivals = choice});
        const bool is_known = Foresight::getInstance().hours().comparable(choice);
        const auto show = [&](const char* name, const char* medal, double (*brings)(int), int best,
                              int digits) {
            auto& label = widget<Label>(offer, name);
            label.setVisible(true);
            label.setText(is_known ? roughNumber(brings(choice), digits) : being_worked_out);
            // While any hour is unknown best is 0, which matches no choice, so no medal shows
            // early.
            offer.find(medal)->setVisible(choice == best);
        };
        show("outlook", "most_learned", learnedInAnHour, learns_most, two_digits);
        show("coins", "most_coins", coinsWith, earns_most, digits_earned);
    }
    page_.arrange();
    showLine();
}

// What the chosen number of patients means for them, and why it brings what it does.
void ControlView::showLine() {
    constexpr int longest_line = 690614, hardly_any = 690615, nobody_new = 690616, deaths_an_hour = 690655;
    const int chosen = arrivals_.chosen();
    const bool is_closed = chosen == HospitalControls::closed;
    auto& ahead = Foresight::getInstance();
    // Null when closed, when nothing can be predicted, or while this hour is still unknown; the
    // parts below then hide or fall back to 0.
    const auto* const tried =
        !is_closed && Foresight::isPredictable() ? ahead.hours().comparable(chosen) : nullptr;
    auto& row = widget<Panel>(page_, "waits");
    row.setVisible(is_closed || tried);
    const std::string reason = tried ? whyFewerTeachMore(chosen) : "";
    widget<Label>(page_, "why").setText(reason);
    page_.find("why")->setVisible(!reason.empty());
    const auto deaths = tried ? static_cast<int>(std::lround(tried->deaths)) : 0;
    // Without a figure of its own this takes the rounded deaths. It alone decides whether the
    // panel shows.
    const int alone = tried ? ahead.hours().deathsAlone(chosen).value_or(deaths) : 0;
    auto& dying = widget<Panel>(page_, "dying");
    dying.setVisible(alone > 0);
    widget<Label>(dying, "deaths").setText(fillText(deaths_an_hour, deaths, alone));
    if (!row.visible()) return;
    auto& words = widget<Label>(row, "line");
    if (is_closed) {
        words.setText(getlang(nobody_new));
    } else {
        // The row is visible only if closed or tried, so tried can't be null here.
        const auto [type, waiting] = tried->longestLine();
        const auto* const room = RoomTypeRow::get(type);
        const auto patients = static_cast<int>(std::lround(waiting));
        // Counts after rounding: 1.4 waiting becomes 1 and reads as hardly any, 1.6 becomes 2 and
        // names the room. An unknown room type also reads as hardly any.
        words.setText(room && patients > 1 ? fillText(longest_line, getlang(room->name), patients)
                                           : std::string(getlang(hardly_any)));
    }
    // As long as it is now, the row has another place.
    page_.arrange();
}
