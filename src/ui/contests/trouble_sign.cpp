#include "ui/contests/trouble_sign.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <string>

#include "app/app.h"
#include "app/config/layers.h"
#include "app/contests/busy.h"
#include "app/contests/emergencies.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/people/live_hospital.h"
#include "app/people/person_camera.h"
#include "app/placing/hand.h"
#include "app/views/attention.h"
#include "app/views/free_place.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "hospital/ways.h"

using engine::Panel;
using engine::widget;
using hospital::Hazard;
using hospital::Hospital;
using hospital::Person;

namespace {

bool sleeps(const Person& person) {
    return person.held.why == hospital::Hold::asleep;
}

// Whoever sleeps at the head of a line keeps all others waiting. Of two, it is the one who has slept longer.
const Person* mostUrgentSleeper(const Hospital& hospital) {
    const auto isFirstInLine = [&](const Person& person) {
        const hospital::Room* const room = hospital.rooms.find(person.room);
        return room && !room->patients_in_line.empty() && room->patients_in_line.front() == person.id;
    };
    const Person* found = nullptr;
    for (const Person& person : hospital.people) {
        if (!sleeps(person)) continue;
        const bool comes_first = found && isFirstInLine(person) != isFirstInLine(*found)
                                     ? isFirstInLine(person)
                                     : !found || person.held.until < found->held.until;
        if (comes_first) found = &person;
    }
    return found;
}

const Hazard* oldest(const Hospital& hospital, Hazard::Kind kind) {
    const Hazard* found = nullptr;
    for (const Hazard& hazard : hospital.hazards) {
        if (hazard.kind == kind && (!found || hazard.until < found->until)) found = &hazard;
    }
    return found;
}

// Where a tap on the sign leads, and what it does there. It shows what hangs there: whoever takes a fire for
// somebody who sleeps lets it burn.
struct Trouble {
    const char* picture;
    Tile tile;
    std::function<void()> end;
};

std::optional<Trouble> worstIn(const Hospital& hospital) {
    const Hazard* const fire = oldest(hospital, Hazard::Kind::fire);
    if (const Person* const sleeper = fire ? nullptr : mostUrgentSleeper(hospital))
        return Trouble{"specialpatient/alarm_clock.png", mapTile(hospital, *sleeper),
                       [id = sleeper->id] { LiveHospital::getInstance().wake(id); }};
    const Hazard* const hazard = fire ? fire : oldest(hospital, Hazard::Kind::cloud);
    if (!hazard) return {};
    return Trouble{fire ? "specialpatient/firehydrant.png" : "specialpatient/inhale_button.png", hazard->tile,
                   [id = hazard->id] { LiveHospital::getInstance().clear(id); }};
}

const Hospital* inSight() {
    return app().inMainScene && !app().isModify ? OnShow::getInstance().own() : nullptr;
}

bool isContest() {
    const auto& emergencies = Emergencies::getInstance();
    return goesOn(Busy::stage) || goesOn(Busy::tournament) ||
           (emergencies.present() && !emergencies.isOver());
}

// Where the clock runs, each of them counts; at other times only what kills whoever walks into it.
int troublesIn(const Hospital& hospital) {
    const bool all_count = isContest();
    int number = 0;
    for (const Hazard& hazard : hospital.hazards) number += all_count || hazard.kind == Hazard::Kind::fire;
    for (const Person& person : hospital.people) number += all_count && sleeps(person);
    return number;
}

// What calls for a tap stands so high above its tile.
constexpr float sign_above = 110;
// The action of a sign that goes.
constexpr int leaving = 1;

std::string hasWokenKey() {
    return app().player_id + "_has_woken";
}

}  // namespace

TroubleSign::TroubleSign() {
    constexpr double look_every = 0.5;
    looking_ = engine::scheduler().every(look_every, [this] { look(); });
}

void TroubleSign::look() {
    // It would hang over the signs for a room's door.
    if (!Hand::getInstance().isEmpty()) {
        if (sign_) sign_->remove();
        return;
    }
    const Hospital* const hospital = inSight();
    const int number = hospital ? troublesIn(*hospital) : 0;
    if (hospital && isContest()) teach(*hospital);
    show(number);
    const auto worst = number ? worstIn(*hospital) : std::nullopt;
    if (worst && sign_) widget<engine::Sprite>(*sign_, "trouble").setImage(worst->picture);
}

void TroubleSign::show(int number) {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return;
    if (!number) {
        if (sign_ && !sign_->running(leaving)) leave();
        return;
    }
    if (sign_) sign_->stop(leaving);
    if (!sign_) {
        sign_ = loadLayout(*layer, "ui/trouble_sign.layout", below_windows::signs);
        widget<engine::Button>(*sign_, "lead").onClick([this] { lead(); });
        sign_->setScale(0.5f);
        sign_->run(engine::scaleTo(0.25, 1).eased(engine::Ease::backOut));
    }
    // Along the upper edge, in the middle or else beside the numbers there.
    const engine::Size size = sign_->size();
    const float width = engine::stage().size().width, low = ToastTips::getInstance().ceiling() - size.height;
    const engine::Point place = freePlace({(width - size.width) / 2, low}, size,
                                          {0, low - 1, width, size.height + 1}, takenOverMap(&*sign_));
    sign_->setPosition(place + engine::Point{size.width / 2, size.height / 2});
    widget<engine::Label>(*sign_, "number").setText(std::to_string(number));
}

// Whoever taps on where the last one was woken means nothing that lies below.
void TroubleSign::leave() const {
    constexpr double still_tapped = 1;
    widget<engine::Label>(*sign_, "number").setText("0");
    sign_->stop(leaving);
    sign_->run(sequence(engine::wait(still_tapped), engine::removeNode()), leaving);
}

void TroubleSign::lead() const {
    const Hospital* const hospital = inSight();
    const auto worst = hospital && troublesIn(*hospital) ? worstIn(*hospital) : std::nullopt;
    if (!worst) {
        if (sign_) leave();
        return;
    }
    // Whoever speaks would stand right where the map leads.
    if (sign_) {
        constexpr double time_to_tap = 8;
        auto& silence = sign_->add<engine::Node>();
        silence.run(sequence(engine::wait(time_to_tap), engine::removeNode()));
        Attention::getInstance().interrupt(silence);
    }
    bringIntoSight(worst->tile, sign_above);
    worst->end();
}

// Once in each contest, until somebody was woken.
void TroubleSign::teach(const Hospital& hospital) {
    constexpr int tap_the_clock = 690602;
    if (engine::store().boolean(hasWokenKey())) return;
    if (shown_to_newcomer_) {
        const Person* const sleeper = hospital.people.find(shown_to_newcomer_);
        if (sleeper && sleeps(*sleeper)) return;
        shown_to_newcomer_ = {};
        if (sleeper) engine::store().setBoolean(hasWokenKey(), true);
        return;
    }
    const Person* const sleeper = mostUrgentSleeper(hospital);
    if (!sleeper) return;
    shown_to_newcomer_ = sleeper->id;
    ToastTips::getInstance().addBanner(getlang(tap_the_clock), ToastTips::Banner::napping,
                                       [this] { lead(); });
}
