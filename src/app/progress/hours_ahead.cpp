#include "app/progress/hours_ahead.h"

#include <algorithm>
#include <array>
#include <tuple>
#include <utility>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/life/on_show.h"
#include "app/progress/hospital_controls.h"
#include "app/progress/sought_patients.h"
#include "app/records/house_rules.h"
#include "data/progress.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/scheduler.h"
#include "hospital/rooms.h"

namespace {

// Each has its own luck. What is compared closely is the average of two.
int livesFor(const HourChange& change, const HourChange& chosen) {
    return change.arrivals == chosen.arrivals ? 2 : 1;
}

void apply(const HourChange& change, hospital::Hospital& hospital) {
    if (change.another_room) buildAnother(hospital, change.another_room);
    if (const auto* const reached = ResearchRow::get(change.research))
        hospital.conditions.research[reached->room_type] = reached->id;
}

}  // namespace

void HoursAhead::begin() {
    for (int choice = 1; choice < HospitalControls::closed; ++choice) known_[{.arrivals = choice}];
    living_ = engine::scheduler().everyFrame([this](double) { live(); });
}

bool HoursAhead::isPredictable() {
    const hospital::Hospital* const own = OnShow::getInstance().own();
    constexpr std::array contests = {Busy::emergency, Busy::summer, Busy::stage, Busy::tournament,
                                     Busy::union_quest};
    return own && own->conditions.patients_may_come && !own->conditions.guided &&
           std::ranges::none_of(contests, goesOn);
}

// A closed hospital opens again some day.
HourChange HoursAhead::asChosen(HourChange change) const {
    const int chosen = app().record<HouseRules>().speed_buffer_index;
    if (!change.arrivals)
        change.arrivals =
            chosen < 1 || chosen >= HospitalControls::closed ? HospitalControls::normal : chosen;
    return change;
}

hospital::Hour HoursAhead::now() const {
    const hospital::Hour* const known = with(asChosen().arrivals);
    const hospital::Hospital* const own = OnShow::getInstance().own();
    if (known && own) return *known;
    constexpr double usual = 400, a_level = 35;
    return {.cured = own ? std::min(usual, a_level * own->conditions.level) : usual};
}

const hospital::Hour* HoursAhead::with(int arrivals) const {
    const auto found = known_.find({.arrivals = arrivals});
    return found == known_.end() || !found->second.hour ? nullptr : &*found->second.hour;
}

std::optional<double> HoursAhead::more(HourChange change) {
    const Known& usual = known_[asChosen()];
    Known& changed = known_[asChosen(change)];
    changed.is_asked_for = true;
    if (!usual.hour || !changed.hour || usual.makeup != changed.makeup || usual.hour->learned <= 0)
        return std::nullopt;
    // Less of a difference is chance.
    constexpr double chance = 4;
    const double percent = 100 * (changed.hour->learned / usual.hour->learned - 1);
    return percent < chance ? 0 : percent;
}

bool HoursAhead::isBusy() const {
    return isPredictable() && std::ranges::any_of(known_, [this](const auto& one) {
               const bool is_wanted = one.first == asChosen() || one.second.is_asked_for;
               return is_wanted && (!one.second.hour || one.second.makeup != makeup_);
           });
}

bool HoursAhead::knowsAll() const {
    return std::ranges::all_of(known_, [](const auto& one) { return one.second.hour.has_value(); });
}

// First what the player has, then what somebody has asked for.
bool HoursAhead::begins() {
    const hospital::Hospital& own = *OnShow::getInstance().own();
    makeup_ = own.makeup();
    // What nobody has asked for since the hospital was another one is no question any more.
    std::erase_if(known_, [this](const auto& one) {
        const bool is_usual = one.first == HourChange{.arrivals = one.first.arrivals};
        return !is_usual && one.second.makeup && one.second.makeup != makeup_ && !one.second.is_asked_for;
    });
    const auto rank = [this](const auto& one) {
        return std::tuple(one.second.makeup == makeup_, one.first != asChosen(), !one.second.is_asked_for);
    };
    const auto next = std::ranges::min_element(known_, {}, rank);
    if (next == known_.end() || next->second.makeup == makeup_) return false;
    trying_ = next->first;
    sum_ = {};
    lives_ = 0;
    return true;
}

void HoursAhead::live() {
    // So little that nobody sees the game stutter.
    constexpr hospital::Step usual = 200, at_first = 400, asked_for = 700, hurried = 1000;
    constexpr int a_second = 60;
    const bool hurries = std::exchange(hurries_, false);
    if (rests_ > 0 && !hurries) return void(--rests_);
    if (!isPredictable()) {
        outlook_.reset();
        lives_ = 0;
        rests_ = a_second;
        return;
    }
    if (!outlook_) {
        if (!lives_ && !begins()) return void(rests_ = a_second);
        hospital::Hospital present = *OnShow::getInstance().own();
        present.chance = engine::Random(static_cast<std::uint64_t>(lives_));
        apply(trying_, present);
        outlook_.emplace(
            present, HospitalControls::intervalAt(trying_.arrivals),
            hospital::Outlook::Beside{hospital::seconds(SoughtPatients::pause), SoughtPatients::send});
    }
    outlook_->live(hurries ? hurried : isBusy() ? asked_for : knowsAll() ? usual : at_first);
    if (!outlook_->isOver()) return;
    sum_ += outlook_->hour();
    outlook_.reset();
    if (++lives_ < livesFor(trying_, asChosen())) return;
    sum_ *= 1. / lives_;
    known_[trying_] = {sum_, makeup_};
    lives_ = 0;
    found();
}
