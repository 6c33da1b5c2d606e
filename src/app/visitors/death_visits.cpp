/*
 * Counts the dead from what happens in the own hospital and sends a visitor when enough have died.
 * count() only sets called_; live() picks that up and drives the visit from hunting to striking
 * and leaving, or straight to leaving when nobody was caught. In each of the last two states,
 * next_ holds the time at which it ends. The prey is held from lookAround() until take() releases
 * it.
 */
#include "app/visitors/death_visits.h"

#include <utility>

#include "app/app.h"
#include "app/life/on_show.h"
#include "app/sound/sound_manager.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "data/stages.h"
#include "hospital/departures.h"
#include "hospital/visitors.h"
#include "hospital/ways.h"

using hospital::Hold;
using hospital::Hospital;
using hospital::Id;
using hospital::Person;
using hospital::seconds;
using hospital::Step;

namespace {

constexpr int model = 999, is_here = 603289;
constexpr int deaths_until_it_comes = 10;

constexpr Step a_tile = hospital::milliseconds(400), a_gesture = hospital::milliseconds(670);
constexpr Step stays = seconds(30), looks_every = seconds(2), after_a_strike = seconds(2);
constexpr Step farewell = seconds(1), fades = seconds(2);
constexpr std::size_t sight = 10;

void play(SoundId sound) {
    SoundManager::getInstance().playSound(sound);
}

std::vector<Id> whoStrolls(const Hospital& hospital) {
    std::vector<Id> found = idlePatients(hospital);
    std::erase_if(found, [&](Id id) { return !hospital.people.find(id)->strolling; });
    return found;
}

}  // namespace

DeathVisits::DeathVisits()
    : counting_(OnShow::getInstance().happened.listen([this](const auto& all) { count(all); })) {}

// Those whom it took itself don't call for it.
void DeathVisits::count(const std::vector<hospital::Happening>& happenings) {
    const Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital || !hospital->conditions.own) return;
    const hospital::Conditions& now = hospital->conditions;
    // The new stage is stored and compared with the old one in a single step; a change starts the
    // count anew.
    if (std::exchange(stage_, now.stage) != now.stage) death_num_ = 0;
    for (const auto& one : happenings) {
        const auto* const left = std::get_if<hospital::Left>(&one);
        if (!left || left->ending != hospital::dead || left->why == LeaveReason::death) continue;
        // The number grows before the other conditions are looked at, so deaths during a
        // tournament count, but a tenth one then calls nobody.
        const bool tenth = ++death_num_ % deaths_until_it_comes == 0 && !now.tournament && !now.union_quest;
        // Stays set until live() uses it, however many die in between.
        called_ = called_ || tenth || hardshipsIn(now.stage).death_comes_for_each;
    }
}

void DeathVisits::comeIn(Hospital& hospital) {
    death_.emplace(model, besideTheLines(hospital), a_tile);
    doing_ = Doing::hunts;
    patience_ = hospital.now + stays;
    // The last time may have been in another hospital, whose clock was far ahead.
    looks_ = hospital.now;
}

void DeathVisits::addDeathRole(Hospital& hospital) {
    // A call during a visit is used up without effect.
    if (death_) return;
    comeIn(hospital);
    death_->actOnce(hospital, Move::cure, a_gesture);
    play(SoundId::death_comes);
    ToastTips::getInstance().addBanner(getlang(is_here), ToastTips::Banner::death, [this] {
        // The banner may outlast the visitor, so this is checked at the tap.
        if (death_) death_->focus();
    });
}

// The layout editor only hides it.
void DeathVisits::leave() {
    // Has to be worked out before the reset. Only a hunt in the own hospital is taken up again; at
    // the regular end the state is leaves, so this becomes false.
    hides_ = app().isMyCity && death_ && doing_ == Doing::hunts;
    death_.reset();
    pid_ = {};
}

void DeathVisits::live(Hospital& hospital) {
    // It returns without banner, gesture or sound. A call waiting at the same time then finds it
    // here already.
    if (std::exchange(hides_, false)) comeIn(hospital);
    if (std::exchange(called_, false)) addDeathRole(hospital);
    if (!death_) return;
    switch (doing_) {
        case Doing::hunts:
            return hunt(hospital);
        case Doing::strikes:
            if (hospital.now >= next_) fadeAway(hospital);
            return;
        case Doing::leaves:
            if (hospital.now >= next_) leave();
            return;
    }
}

// With somebody in its sight it doesn't go until it has that one.
void DeathVisits::hunt(Hospital& hospital) {
    if (hospital.now == patience_ && !pid_) return fadeAway(hospital);
    // The gesture of its arrival has to end before it looks or walks.
    if (death_->isBusy(hospital)) return;
    if (hospital.now >= looks_ && !pid_) lookAround(hospital);
    death_->walk(hospital);
    if (death_->isWalking()) return;
    if (pid_) return take(hospital);
    // Only at multiples of 400 milliseconds, the time for one tile.
    if (hospital.now % a_tile == 0) death_->stroll(hospital);
}

// The nearest of those who stroll stands still from now on.
void DeathVisits::lookAround(Hospital& hospital) {
    // Set whether or not somebody is found, so an empty look is repeated after 2 seconds.
    looks_ = hospital.now + looks_every;
    pid_ = death_->approach(hospital, whoStrolls(hospital), sight, Hold::death);
    if (pid_) stop(*hospital.people.find(pid_));
}

void DeathVisits::take(Hospital& hospital) {
    // Cleared first: if the prey is no longer there, the hunt goes on without one.
    const Id prey = std::exchange(pid_, {});
    if (!hospital.people.find(prey)) return;
    release(hospital, prey, Hold::death);
    // The reason is set before the patient is sent out, since count() leaves out those who left
    // for it.
    hospital.patient(prey).log_data = LeaveReason::death;
    getOutPatient(hospital, prey, hospital::dead);
    death_->actOnce(hospital, Move::op, a_gesture);
    play(SoundId::death_strikes);
    doing_ = Doing::strikes;
    next_ = hospital.now + after_a_strike;
}

void DeathVisits::fadeAway(const Hospital& hospital) {
    death_->stop();
    // Begun at second 40, the fading lasts from 41 to 43, and at 43 live() lets it leave. The
    // gesture is held just as long.
    death_->act(Move::die, hospital.now + farewell + fades);
    death_->fade(hospital.now + farewell, fades);
    play(SoundId::death_leaves);
    doing_ = Doing::leaves;
    next_ = hospital.now + farewell + fades;
}
