/*
 * Runs the thief's visit, advanced by live with each step of the hospital. He strolls until
 * chooseVictim finds somebody, steal counts the coins on arrival, and rob follows when his three
 * seconds are over. A tap or enough thefts lead to flee, which ends in goAway when he gets out, or
 * in beCaught when he is tapped again. flees_, victim_ and robbed_now_ hold the stage he is at. In
 * the player's own hospital, leave only hides him, and comeBack goes on from there.
 */
#include "app/visitors/thief.h"

#include <utility>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/life/on_show.h"
#include "app/map/expansion_mgr.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/expansions.h"
#include "data/lang.h"
#include "data/patients.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "hospital/visitors.h"
#include "hospital/ways.h"

using hospital::Hold;
using hospital::Hospital;
using hospital::Id;
using hospital::Person;
using hospital::seconds;

namespace {

constexpr int model = 799, is_here = 607009;
constexpr double minutes_between = 8;
constexpr std::size_t farthest_victim = 100;
constexpr hospital::Step walks = hospital::milliseconds(400), runs = hospital::milliseconds(200);

// Richer patients come to larger hospitals.
int purseOf(const Person& patient) {
    // A model without a row has an empty purse: the theft counts, but brings no coins.
    const auto* const row = PatientRow::get(patient.model);
    return row ? row->unlock_level * coins_for_each_level : 0;
}

}  // namespace

void Thief::show() {
    if (!appearing_) appearing_ = engine::scheduler().every(minutes_between * 60, [this] { lookRound(); });
}

void Thief::lookRound() {
    if (!OnShow::getInstance().own() || goesOn(Busy::stage) || thief_) return;
    // Enough for today: the timer ends, and show has to start it again.
    if (ExpansionMgr::getInstance().thiefVisits() >= thieves_a_day) return appearing_.end();
    if (comesThisTime(percent_)) addRole();
}

void Thief::leave() {
    if (!app().isMyCity && (thief_ || hides_)) return goAway();
    // flees_, thefts_ and earn_money_ are kept, so he comes back with his loot and, if he was
    // running, goes on running.
    if (thief_) hides_ = thief_->tile();
    thief_.reset();
    victim_ = robbed_now_ = {};
}

void Thief::live(Hospital& hospital) {
    if (std::exchange(is_expected_, false) && !thief_ && !hides_) comeIn(hospital);
    if (hides_) comeBack(hospital);
    if (!thief_) return;
    if (thief_->takeTap()) {
        if (flees_) return beCaught();
        flee(hospital);
    }
    // An arrival means escape when he flees, and otherwise, with a victim, the moment to steal.
    if (thief_->walk(hospital)) {
        if (flees_) return goAway();
        if (victim_) steal(hospital);
    }
    if (thief_->isBusy(hospital)) return;
    // Stands before the check for flees_, so a theft that has begun is finished even if he was
    // tapped in the middle of it.
    if (robbed_now_) {
        rob(hospital, std::exchange(robbed_now_, {}));
        looks_at_ = hospital.now + seconds(5);
    }
    if (flees_) return;
    if (!victim_ && hospital.now >= looks_at_) {
        looks_at_ = hospital.now + seconds(5);
        // Checked when the next victim is due, so he runs up to five seconds after his last theft.
        if (thefts_ == thefts_at_most) return flee(hospital);
        chooseVictim(hospital);
    }
    if (!victim_ && !thief_->isWalking() && hospital.now % seconds(1) == 0) thief_->stroll(hospital);
}

void Thief::comeIn(Hospital& hospital) {
    appearing_.end();
    appear(besideTheLines(hospital));
    earn_money_ = 0;
    looks_at_ = hospital.now + seconds(5);
    ToastTips::getInstance().addBanner(getlang(is_here), ToastTips::Banner::thief, [this] {
        if (thief_) thief_->focus();
    });
}

void Thief::appear(Tile tile) {
    thief_ = std::make_unique<Visitor>(model, tile, walks);
    thief_->comeFirst();
}

void Thief::comeBack(Hospital& hospital) {
    // The exchange empties hides_, so that live brings him back just once.
    appear(backAgain(hospital, std::exchange(hides_, {})));
    looks_at_ = hospital.now + seconds(5);
    // appear made a new Visitor at walking pace; flee sets the running pace again and finds a new
    // way out.
    if (flees_) flee(hospital);
}

// He stops beside the patient, who waits for him without knowing it.
void Thief::chooseVictim(Hospital& hospital) {
    std::vector<Id> patients = idlePatients(hospital);
    // robbed_ isn't cleared in goAway, so a later thief spares these patients too.
    std::erase_if(patients, [this](Id one) { return robbed_.contains(OnShow::getInstance().textOf(one)); });
    victim_ = thief_->approach(hospital, patients, farthest_victim, Hold::thief);
}

void Thief::steal(Hospital& hospital) {
    const Id victim = std::exchange(victim_, {});
    // Ends the hold that approach placed, before anything can return early; otherwise the patient
    // would go on waiting.
    release(hospital, victim, Hold::thief);
    const Person* const patient = hospital.people.find(victim);
    // The patient may be gone by now. Then nothing is counted, and live looks for another.
    if (!patient) return;
    ++thefts_;
    earn_money_ += purseOf(*patient);
    robbed_.insert(OnShow::getInstance().textOf(victim));
    robbed_now_ = victim;
    thief_->play(hospital::Shown::steals);
    thief_->act(Move::op, hospital.now + seconds(3));
}

void Thief::flee(Hospital& hospital) {
    release(hospital, std::exchange(victim_, {}), Hold::thief);
    flees_ = true;
    thief_->setPace(runs);
    if (auto way = wayOut(hospital, thief_->tile())) return thief_->follow(hospital, std::move(*way));
    if (!thief_->goTo(hospital, hospital.gate)) thief_->follow(hospital, {});
}

void Thief::beCaught() {
    // goAway doesn't touch earn_money_, so the window can still be given the sum; comeIn sets it
    // to 0 for the next thief.
    goAway();
    openWindow(DialogId::caught, earn_money_);
}

void Thief::goAway() {
    thief_.reset();
    hides_.reset();
    flees_ = false;
    victim_ = robbed_now_ = {};
    thefts_ = 0;
    percent_ = first_percent;
}
