/*
 * Runs the patients of one contest in the player's own hospital, from the first arrival to the
 * last exit. letIn keeps the batch or the guest list and begin starts the clock; open then brings
 * the patients in, and does so again whenever a hospital opens, so it has to bear repetition. What
 * happens to them comes back through hear, which counts the exits and calls the virtual methods of
 * the derived contest. What ends while the own hospital isn't at hand is kept in two flags, which
 * open settles later.
 */
#include "app/contests/brings_patients.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/life/on_show.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "hospital/arrivals.h"
#include "hospital/departures.h"

using hospital::Hospital;

namespace {

// Who is on the way out has been counted, or belongs to the last one.
int hereFor(const Hospital& hospital, PatientEvent event) {
    int here = 0;
    for (const hospital::Person& person : hospital.people)
        here += person.isPatient() && !hasLeft(person) && hospital.patient(person.id).event == event;
    return here;
}

// Fills the table where nobody has to go, so that open and sendHome can call `before` and `after`
// without testing for null.
void nobody(Hospital&) {}

// Where each contest's patients come from, who makes way for them, and who goes with the last. Guests need no
// source.
struct Source {
    PatientEvent event;
    Busy is;
    // Hospital::sources means that there is none: open and sendHome compare with it before they
    // open or close arrivals.
    Hospital::Arrivals arrivals;
    void (*before)(Hospital&);
    void (*after)(Hospital&);
};
constexpr Source sources[] = {
    {PatientEvent::emergency, Busy::emergency, Hospital::emergency, nobody, hospital::getOutUrgentPatient},
    {PatientEvent::stage, Busy::stage, Hospital::stage, hospital::makeWayForStage,
     hospital::getOutStagePatient},
    {PatientEvent::union_quest, Busy::union_quest, Hospital::union_quest, nobody,
     hospital::getOutUnionPatient},
    {PatientEvent::tournament, Busy::tournament, Hospital::tournament, hospital::sendNormalPatient,
     hospital::getOutTournamentPatient},
    {PatientEvent::summer, Busy::summer, Hospital::sources, nobody, nobody},
};

const Source& sourceOf(PatientEvent event) {
    // The result is used unchecked, so every event given to a BringsPatients needs its row in the
    // table.
    return *std::ranges::find(sources, event, &Source::event);
}

}  // namespace

BringsPatients::BringsPatients(PatientEvent event) : event_(event) {
    OnShow& on_show = OnShow::getInstance();
    // isOn is virtual and is asked only when somebody wants to know, so the answer is the derived
    // contest's. The registrations hold `this` and are kept in listening_, a member.
    listening_.push_back(answerFor(sourceOf(event).is, [this] { return isOn(); }));
    listening_.push_back(on_show.opened.listen([this] { open(); }));
    listening_.push_back(on_show.happened.listen([this](const auto& happenings) { hear(happenings); }));
    listening_.push_back(on_show.asks.listen([this](hospital::Conditions& now) {
        if (lets_in_ && now.own) tells(now);
    }));
}

void BringsPatients::letIn(const hospital::Batch& patients, const std::string& contest) {
    patients_ = patients;
    contest_ = contest;
    guests_.clear();
    begin();
}

void BringsPatients::letIn(std::vector<Guest> guests) {
    patients_ = {};
    guests_ = std::move(guests);
    begin();
}

void BringsPatients::begin() {
    lets_in_ = true;
    // Cancels an earlier noneIsOn that still waits for the hospital; otherwise open would put out
    // the very patients who are let in now.
    is_none_on_ = false;
    setbacks_ = {};
    ticking_ = engine::scheduler().every(1, [this] {
        const Hospital* const hospital = OnShow::getInstance().own();
        if (!hospital) return;
        // Comes before second(), which may end the contest: the state in its last second still
        // counts.
        setbacks_.watch(*hospital, event_);
        second();
    });
    open();
}

void BringsPatients::open() {
    Hospital* const hospital = OnShow::getInstance().own();
    // Without a hospital the && leaves both flags as they are; with one, exchange clears them, so
    // each clearing out happens once. Both come before the new arrivals, who would have to go too.
    if (hospital && std::exchange(are_left_over_, false)) sourceOf(event_).after(*hospital);
    if (hospital && std::exchange(is_none_on_, false)) getOutPatientsOf(*hospital, event_);
    if (!hospital || !lets_in_) return;
    constexpr double between_guests = 0.5;
    if (!guests_.empty()) sendUnknownGuestsHome(*hospital);
    if (!guests_.empty()) bringing_ = engine::scheduler().every(between_guests, [this] { bringNext(); });
    const Source& source = sourceOf(event_);
    if (source.arrivals == Hospital::sources) return;
    // Comes before the count in hereFor, which leaves out whoever has left.
    sendStrangersHome(*hospital);
    hospital::Batch patients = patients_;
    // Of 10 patients with 4 gone and 3 still here, the source starts at 7 and has 3 more to send.
    // The sum goes into a copy: patients_.sent counts only who has left, so opening again doesn't
    // add those present twice.
    patients.sent += hereFor(*hospital, event_);
    // When the player has closed the game meanwhile, others may have come with its start.
    source.before(*hospital);
    openArrivals(*hospital, source.arrivals, patients);
}

// The device remembers for which one they came, as long as it remembers them: both reach the disk together
// (PatientTable).
void BringsPatients::sendStrangersHome(Hospital& hospital) const {
    if (contest_.empty()) return;
    engine::Store& store = engine::store();
    const std::string key = app().player_id + "_contest_" + std::to_string(static_cast<int>(event_));
    // With nothing stored yet, the contest's own name is the default, so nobody is sent away.
    if (store.text(key, contest_) != contest_) getOutPatientsOf(hospital, event_);
    store.setText(key, contest_);
}

// Those of another run have the same names, but not the same traits.
void BringsPatients::sendUnknownGuestsHome(Hospital& hospital) const {
    for (const hospital::Person& person : hospital.people) {
        if (!person.isPatient() || hasLeft(person) || hospital.patient(person.id).event != event_) continue;
        const std::string id = OnShow::getInstance().textOf(person.id);
        const auto isThis = [&](const Guest& guest) {
            return guest.id == id && guest.affixes == hospital.patient(person.id).affixes;
        };
        // They go silently, and hear passes over such exits. Otherwise countOut would strike the
        // new guest of the same name from the list.
        if (std::ranges::none_of(guests_, isThis)) getOutPatient(hospital, person.id, hospital::silently);
    }
}

void BringsPatients::bringNext() {
    OnShow& on_show = OnShow::getInstance();
    Hospital* const hospital = on_show.own();
    // Who is on the way out was a guest of the last time.
    const auto isMissing = [&](const Guest& guest) {
        const hospital::Person* const here = hospital->people.find(on_show.idOf(guest.id));
        return !here || hasLeft(*here);
    };
    // Has to come before isMissing is used, which reads the hospital. open starts the bringing
    // again when the hospital is back.
    if (!hospital) return bringing_.end();
    const auto next = std::ranges::find_if(guests_, isMissing);
    if (next == guests_.end()) return bringing_.end();
    const hospital::Id guest =
        addPatient(*hospital, {.model = next->model, .event = event_, .affixes = next->affixes});
    if (guest) {
        // countOut finds the guest in the list again by this name.
        on_show.people.name(guest, next->id);
    } else {
        // Nobody was added. The guest is given up, or each later tick would try the same one and
        // those behind would never come.
        guests_.erase(next);
    }
}

void BringsPatients::sendHome() {
    // A second call does nothing. The flag is off before anybody is put out, so hear ignores the
    // exits that this causes.
    if (!std::exchange(lets_in_, false)) return;
    ticking_.end();
    bringing_.end();
    Hospital* const hospital = OnShow::getInstance().own();
    are_left_over_ = !hospital;
    if (!hospital) return;
    const Source& source = sourceOf(event_);
    // The source is closed first, so that nobody new comes while the others are cleared out.
    if (source.arrivals != Hospital::sources) closeArrivals(*hospital, source.arrivals);
    source.after(*hospital);
}

void BringsPatients::noneIsOn() {
    // Ends what still runs here; the flag is for patients of whom this object knows nothing. open
    // deals with it at once if the hospital is there, or else the next time it opens.
    sendHome();
    is_none_on_ = true;
    open();
}

void BringsPatients::hear(const std::vector<hospital::Happening>& happenings) {
    if (!OnShow::getInstance().own()) return;
    for (const hospital::Happening& one : happenings) {
        // One of them may end it.
        if (!lets_in_) return;
        if (const auto* const arrived = std::get_if<hospital::Arrived>(&one)) {
            if (arrived->event == event_) came(*arrived);
        } else if (const auto* const step = std::get_if<hospital::StepDone>(&one)) {
            if (step->event == event_) treated(*step);
        } else if (const auto* const left = std::get_if<hospital::Left>(&one)) {
            if (left->event == event_ && left->ending != hospital::silently) countOut(*left);
        }
    }
}

void BringsPatients::countOut(const hospital::Left& visit) {
    using enum Visit::End;
    // Kept up to date so that the source goes on from here after the next opening. The guest is
    // struck off before left() is called, so hasGuests is already right when the contest asks.
    ++patients_.sent;
    std::erase_if(guests_,
                  [&](const Guest& guest) { return guest.id == OnShow::getInstance().textOf(visit.who); });
    // `saved` is tested first and wins over whatever the ending says. Neither the saved nor the
    // cured count as setbacks.
    const Visit::End end = visit.saved                       ? saved
                           : visit.ending == hospital::cured ? cured
                           : visit.ending == hospital::dead  ? died
                                                             : lost;
    if (end == lost || end == died) setbacks_.count(visit);
    left({end, visit.possessed ? 2 : 1, visit});
}
