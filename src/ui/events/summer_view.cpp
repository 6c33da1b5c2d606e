/*
 * Runs the window of the summer event, with the run on the first tab and the shop on the second.
 * The buttons only pass wishes on to the run; its changed signal then brings showAll(), which
 * redraws the choice, the guests and the time. A timer repeats showTime() alone, since the clock
 * moves on without any signal.
 */
#include "ui/events/summer_view.h"

#include <string>

#include "app/contests/busy.h"
#include "app/events/seasons.h"
#include "app/events/summer_run.h"
#include "app/views/offer_unless.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/events/summer_guests.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/summer_2022_ui.layout";
constexpr int tabs = 2;

SummerRun& run() {
    return SummerRun::getInstance();
}

void start() {
    // Nothing starts while one of these other activities has the player busy.
    if (!isBusy({Busy::emergency, Busy::stage, Busy::tournament})) run().start();
}

}  // namespace

SummerView::SummerView(Panel& window)
    : window_(window),
      tabs_(window, "tab", tabs, [this](int tab) { showTab(tab); }),
      shop_(window, widget<Panel>(window, "tab_2"), Season::summer) {
    // Neither button checks the range itself: showChoice() disables them at the lowest and the
    // highest star.
    widget<Button>(window, "easier").onClick([] { run().choose(run().star() - 1); });
    widget<Button>(window, "harder").onClick([] { run().choose(run().star() + 1); });
    widget<Button>(window, "start").onClick(start);
    changed_ = run().changed.listen([this] { showAll(); });
    window.every(1, [this] { showTime(); });
    // In the end there is only something to spend.
    const bool has_runs = Seasons::getInstance().runs(Season::summer) || run().isOn();
    showTab(has_runs ? 1 : 2);
    showAll();
}

void SummerView::showTab(int tab) {
    tabs_.show(tab);
    for (int other = 1; other <= tabs; ++other)
        window_.find("tab_" + std::to_string(other))->setVisible(other == tab);
}

void SummerView::showAll() {
    showChoice();
    showRun();
    showTime();
    window_.arrange();
}

void SummerView::showTime() {
    const Seasons& seasons = Seasons::getInstance();
    widget<Label>(window_, "time").setText(seasons.timeText(Season::summer));
    const bool runs = seasons.runs(Season::summer);
    // Exactly one of the three panels shows at a time. A run under way wins over everything;
    // without one, it depends on whether the event still runs.
    window_.find("choice")->setVisible(runs && !run().isOn());
    window_.find("under_way")->setVisible(run().isOn());
    window_.find("ended")->setVisible(!runs && !run().isOn());
}

void SummerView::showChoice() {
    constexpr int runs_left = 632443, no_more_today = 632457;
    const int star = run().star();
    widget<Label>(window_, "star").setText(std::to_string(star));
    widget<Button>(window_, "easier").setEnabled(star > 1);
    widget<Button>(window_, "harder").setEnabled(star < summer::highest_star);
    widget<Label>(window_, "worth").setText("+" + std::to_string(star));
    widget<Label>(window_, "runs").setText(fillText(runs_left, run().runsLeft()));
    // A text of 0 means that nothing stands in the way; otherwise the button is given the reason
    // for the refusal.
    offerUnless(widget<Button>(window_, "start"), run().runsLeft() > 0 ? 0 : no_more_today);
    auto& traits = widget<Panel>(window_, "traits");
    // The traits depend on the star, so the old ones go before those of the present star are
    // added.
    traits.removeChildren();
    for (const int level : summer::traitLevels(star)) {
        engine::Node& trait = traits.adopt(engine::makeFromLayout(layout, "trait"));
        widget<Label>(trait, "level").setText(std::to_string(level));
    }
}

void SummerView::showRun() {
    constexpr int cured_so_far = 632445, lost_so_far = 632446;
    const SummerRecord& now = run().record();
    // The guests keep their full size here, and those neither cured nor lost yet are shown
    // waiting.
    showGuests(widget<Panel>(window_, "guests"), now.cured, now.lost);
    widget<Label>(window_, "all_cured").setText(fillText(cured_so_far, now.cured));
    widget<Label>(window_, "all_lost").setText(fillText(lost_so_far, now.lost));
}
