/*
 * Keeps a folding board on screen while a summer run is on, and announces the result when it ends.
 * show() makes, refreshes or removes the board, and runs after each change of the run, the
 * language or the hospital.
 */
#include "ui/events/summer_signs.h"

#include <string>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/events/summer_run.h"
#include "app/views/attention.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "net/server_messages.h"
#include "ui/windows/doing.h"

using engine::Label;
using engine::widget;

void SummerSigns::begin() {
    SummerRun& run = SummerRun::getInstance();
    listening_.push_back(run.changed.listen([this] { show(); }));
    listening_.push_back(app().language_changed.listen([this] { show(); }));
    listening_.push_back(app().hospital_changed.listen([this] { show(); }));
    listening_.push_back(run.ended.listen([](const SummerResult& result) {
        // The result is captured by value, so the window can still be opened after the signal has
        // returned.
        const auto show = [result] {
            openWindow(DialogId::summer_over, result);
            return nullptr;
        };
        tellResult(show, ServerMessages::getInstance().whenSeen());
    }));
    // The run begins last, so that whatever it signals while beginning already finds its
    // listeners.
    run.begin();
}

void SummerSigns::show() {
    constexpr int level = 632473, cured = 632445, lost = 632446;
    const SummerRun& run = SummerRun::getInstance();
    if (!run.isOn()) return board_.remove();
    // The window where the run was started closes only when the board is first made, so later
    // refreshes leave it alone if the player opens it again.
    if (!board_) {
        if (!board_.make()) return;
        closeWindow(DialogId::summer);
    }
    const auto ofAll = [](int guests) {
        return std::to_string(guests) + "/" + std::to_string(summer::patients);
    };
    const SummerRecord& now = run.record();
    widget<Label>(board_.board(), "level").setText(std::string(getlang(level)) + std::to_string(now.star));
    widget<Label>(board_.board(), "cured").setText(fillText(cured, ofAll(now.cured)));
    widget<Label>(board_.board(), "lost").setText(fillText(lost, ofAll(now.lost)));
    widget<Label>(board_.tab(), "cured").setText(ofAll(now.cured));
    board_.board().arrange();
    board_.tab().arrange();
    // On a visit the board is hidden, not removed, and comes back at home.
    for (engine::Panel* const panel : {&board_.board(), &board_.tab()}) panel->setVisible(app().isMyCity);
}
