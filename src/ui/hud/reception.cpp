#include "ui/hud/reception.h"

#include <string>
#include <utility>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/progress/tutorial.h"
#include "app/records/opening.h"
#include "app/views/attention.h"
#include "app/views/greetings.h"
#include "app/views/heralds.h"
#include "engine/action.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/windows/dialog_manager.h"

using engine::widget;

namespace {

Greetings& greetings() {
    return Greetings::getInstance();
}

bool isBroke() {
    return !HospitalInfo::getInstance().canPaySalaries();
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
        received_ = true;
        greetings().takeFirst()();
        show();
    });
    listening_.push_back(greetings().changed.listen([this] { hear(); }));
    listening_.push_back(app().hospital_changed.listen([this] { show(); }));
    const auto greet = [this](int) {
        receive();
        return nullptr;
    };
    // Until all have answered.
    const auto may = [since = 0.0](int) mutable {
        constexpr double last_after = 5;
        const double now = engine::clock().now();
        if (since == 0) since = now;
        return greetings().waiting() || now - since >= last_after;
    };
    listening_.push_back(Attention::getInstance().show(News::greeting, greet, may));
    Attention::getInstance().tell(News::greeting);
}

void Reception::receive() {
    constexpr int newcomers_until = 2;
    // They find the bell when they have learnt the first steps.
    const bool is_new = app().record<Opening>().level <= newcomers_until;
    const bool is_first = !std::exchange(received_, true) && !is_new;
    if ((is_first || isBroke()) && greetings().isWorthOpening()) greetings().takeFirst()();
    hear();
}

// Somebody who can't pay the bills needs at once what there is to be had. With the first thing that helps,
// the others can wait.
void Reception::hear() {
    if (received_ && isBroke() && greetings().waiting() &&
        !Attention::getInstance().isWaiting(News::greeting))
        Attention::getInstance().tell(News::greeting);
    show();
}

void Reception::show() {
    if (!hud_) return;
    auto& bell = widget<engine::Button>(*hud_, "bell");
    // The bell doesn't ring for what one sees at the mailbox.
    const std::size_t waiting = greetings().waiting() - greetings().isWaiting(Greeting::letters);
    const bool is_shown = waiting && app().isMyCity && Tutorial::getInstance().isOver();
    if (is_shown && waiting > counted_) ring(*bell.find("picture"));
    counted_ = is_shown ? waiting : 0;
    widget<engine::Label>(bell, "count").setText(std::to_string(waiting));
    Heralds::getInstance().show(Herald::greeting, bell, is_shown);
    hud_->arrange();
}
