#include "ui/hud/reception.h"

#include <string>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/dataModel/hospital_info.h"
#include "app/progress/tutorial.h"
#include "app/records/opening.h"
#include "app/views/greetings.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/windows/dialog_manager.h"

using engine::widget;

namespace {

// By then all have answered; and whoever has played for so long is no newcomer.
constexpr double look_every = 0.25, first_after = 1, last_after = 5;

Greetings& greetings() {
    return Greetings::getInstance();
}

// It swings a little, and hangs still.
void ring(engine::Node& bell) {
    constexpr double swing = 0.12;
    constexpr float far = 16;
    bell.run(
        sequence(engine::repeat(3, sequence(engine::rotateTo(swing, far), engine::rotateTo(swing, -far))),
                 engine::rotateTo(swing, 0)),
        1);
}

}  // namespace

Reception::Reception(engine::Panel& hud) : hud_(hud) {
    widget<engine::Button>(hud, "bell").onClick([this] {
        if (!greetings().waiting() || DialogManager::getInstance().closeOpenWindow()) return;
        greetings().takeFirst()();
        show();
    });
    listening_.push_back(greetings().changed.listen([this] { hear(); }));
    listening_.push_back(app().hospital_changed.listen([this] { show(); }));
    receiving_ = engine::scheduler().every(look_every, [this] { receive(); });
}

void Reception::receive() {
    if (app().record<Opening>().goes_on || (seconds_ += look_every) < first_after) return;
    // Newcomers find the bell when they have learnt the first steps.
    if (!Tutorial::getInstance().isOver()) {
        is_new_ = true;
        return;
    }
    // Whoever comes back in the middle of a contest has no time for it, and what lies there already is
    // greeting enough.
    const bool is_racing = goesOn(Busy::stage) || goesOn(Busy::tournament) || goesOn(Busy::summer);
    const bool is_free = !is_new_ && !is_racing && app().isMyCity && DialogManager::getInstance().isFree();
    if (is_free && !greetings().waiting() && seconds_ < last_after) return;
    // What the player has just tapped would open over it, and close it.
    if (is_free && greetings().waiting() && !DialogManager::getInstance().hasTime()) return;
    receiving_.end();
    received_ = true;
    if (is_free && greetings().waiting()) greetings().takeFirst()();
    show();
}

void Reception::hear() {
    // Somebody who can't pay the bills needs at once what there is to be had. With the first thing that
    // helps, the others can wait.
    const auto is_broke = [] { return !HospitalInfo::getInstance().canPaySalaries(); };
    while (is_broke() && coming_ < greetings().waiting()) {
        ++coming_;
        DialogManager::getInstance().showWhenFree([this, is_broke] {
            --coming_;
            if (is_broke() && greetings().waiting()) greetings().takeFirst()();
            show();
        });
    }
    show();
}

void Reception::show() {
    if (!hud_) return;
    auto& bell = widget<engine::Button>(*hud_, "bell");
    const std::size_t waiting = greetings().waiting();
    const bool is_shown = received_ && waiting && app().isMyCity && Tutorial::getInstance().isOver();
    if (is_shown && waiting > counted_) ring(*bell.find("picture"));
    counted_ = is_shown ? waiting : 0;
    widget<engine::Label>(bell, "count").setText(std::to_string(waiting));
    bell.setVisible(is_shown);
    hud_->arrange();
}
