/*
 * Finds out how an hour or an emergency would go by living it in copies of the hospital, a few
 * steps per frame. Questions such as compare() or emergency() are answered from what is known, or
 * else noted as asked. live() then picks a trial, by next() or from asked_, gives it steps and,
 * once it is over, lets it keep its result before found is sent; whoever got nothing can then ask
 * again. Two slots hold the trials, so an urgent emergency only halts the usual one and doesn't
 * discard it.
 */
#include "app/progress/foresight.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <utility>

#include "app/contests/busy.h"
#include "app/contests/emergencies.h"
#include "app/life/on_show.h"
#include "app/progress/hospital_controls.h"
#include "app/progress/sought_patients.h"
#include "data/progress.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/scheduler.h"
#include "hospital/rooms.h"
#include "hospital/sources.h"

using hospital::Hospital;

namespace {

// A small house is at the mercy of luck, but living there takes less time: so it is lived this many times as
// often, and as fast.
int easeIn(const Hospital& own) {
    constexpr int many_people = 60, most = 4;
    // 20 people give 3, 15 or fewer give 4, and more than 30 give 1; an empty house counts as one
    // person.
    return std::clamp(many_people / std::max(1, static_cast<int>(own.people.size())), 1, most);
}

// Each life has its own luck: the average of some is believed.
int livesFor(const HourChange& change, const Hospital& own) {
    const bool is_usual = change == HourChange{.arrivals = HospitalControls::chosen()};
    // With 20 people the usual hour takes 9 lives, a change that is alone 3, and another one 6.
    return (is_usual ? 3 : change.alone ? 1 : 2) * easeIn(own);
}

// The worst one.
hospital::Room* loungeIn(Hospital& hospital) {
    hospital::Room* worst = nullptr;
    for (hospital::Room& room : hospital.rooms) {
        if (room.type == rest_room && (!worst || room.level < worst->level)) worst = &room;
    }
    return worst;
}

void apply(const HourChange& change, Hospital& hospital) {
    // The number is the level that the worst lounge gets, not one to add to it; a house without a
    // lounge stays as it is.
    if (hospital::Room* const lounge = change.lounge ? loungeIn(hospital) : nullptr)
        lounge->level = change.lounge;
    if (change.another_room) buildAnother(hospital, change.another_room);
    if (const auto* const reached = ResearchRow::get(change.research))
        hospital.conditions.research[reached->room_type] = reached->id;
}

// As on a day without them: those who are here leave before anything is counted.
Hospital withoutContests(Hospital hospital) {
    for (const Hospital::Arrivals contest : {Hospital::emergency, Hospital::union_quest})
        closeArrivals(hospital, contest);
    hospital.conditions.union_quest = 0;
    return hospital;
}

// The one that is missed least.
Hospital withoutOne(int room_type, Hospital hospital) {
    const hospital::Room* least = nullptr;
    for (const hospital::Room& room : hospital.rooms) {
        if (room.type == room_type && (!least || room.level < least->level)) least = &room;
    }
    // Without a room of this type the copy stays whole, and both sides of the comparison live the
    // same house.
    if (least) loseRoom(hospital, least->id);
    return hospital;
}

}  // namespace

// What copies of the hospital are finding out.
class Foresight::Trial {
 public:
    virtual ~Trial() = default;
    virtual void live(hospital::Step steps) = 0;
    virtual bool isOver() const = 0;
    virtual void keep(Foresight& known) const = 0;
};

class Foresight::HourTrial final : public Trial {
 public:
    // The makeup is taken from the hospital before contests are removed and the change is applied:
    // keep() files the result under the house as it was given.
    HourTrial(const Hospital& own, const HourChange& change, int sureness = 1)
        : makeup_(own.makeup()),
          present_(withoutContests(own)),
          change_(change),
          lives_(sureness * livesFor(change, own)) {
        apply(change, present_);
    }

    void live(hospital::Step steps) override {
        if (!outlook_) {
            // The lives are seeded 0, 1, 2 and so on, so they differ from each other, while every
            // change meets the same seeds and differences owe less to luck.
            present_.chance = engine::Random(static_cast<std::uint64_t>(lived_));
            outlook_.emplace(
                present_, HospitalControls::intervalAt(change_.arrivals),
                hospital::Outlook::Beside{hospital::seconds(SoughtPatients::pause), SoughtPatients::send},
                !change_.alone);
        }
        outlook_->live(steps);
        if (!outlook_->isOver()) return;
        sum_ += outlook_->hour();
        outlook_.reset();
        ++lived_;
    }
    bool isOver() const override { return lived_ == lives_; }
    void keep(Foresight& known) const override { known.hours_.keep(change_, average(), makeup_); }
    // Right only once isOver(), as the sum is divided by all lives, even those still to come.
    hospital::Hour average() const {
        hospital::Hour average = sum_;
        average *= 1. / lives_;
        return average;
    }

 private:
    std::uint64_t makeup_;
    Hospital present_;
    HourChange change_;
    int lives_, lived_ = 0;
    hospital::Hour sum_;
    std::optional<hospital::Outlook> outlook_;
};

class Foresight::RoomTrial final : public Trial {
 public:
    RoomTrial(const Hospital& own, int type)
        : type_(type),
          with_(own, {.arrivals = HospitalControls::chosen()}, twice),
          without_(withoutOne(type, own), {.arrivals = HospitalControls::chosen()}, twice) {}

    // The second trial begins only when the first is over, so its end is the end of both.
    void live(hospital::Step steps) override { (with_.isOver() ? without_ : with_).live(steps); }
    bool isOver() const override { return without_.isOver(); }
    void keep(Foresight& known) const override {
        known.compared_[type_] = {with_.average(), without_.average()};
    }

 private:
    // No later forecast makes it surer.
    static constexpr int twice = 2;
    int type_;
    HourTrial with_, without_;
};

class Foresight::EmergencyTrial final : public Trial {
 public:
    // The row is kept as a reference and must outlive the trial. The hospital is copied, so the
    // result is filed under the house that was lived in, even if the real one changes meanwhile.
    EmergencyTrial(const Hospital& own, const EmergencyRow& row, int kind)
        : present_(own), row_(row), kind_(kind), outlook_(own, row, kind) {}

    void live(hospital::Step steps) override { outlook_.live(steps); }
    bool isOver() const override { return outlook_.isOver(); }
    void keep(Foresight& known) const override {
        known.emergencies_.keep(present_, row_, kind_, outlook_.expected());
        // Takes the kind off the list, which lets live() go on to the next one or back to the
        // usual trial.
        std::erase(known.asked_, kind_);
    }

 private:
    Hospital present_;
    const EmergencyRow& row_;
    int kind_;
    EmergencyOutlook outlook_;
};

Foresight::Foresight() = default;
Foresight::~Foresight() = default;

void Foresight::begin() {
    hours_.remember();
    emergencies_.remember();
    // While the clock stands still, nobody waits for it.
    living_ = engine::scheduler().everyFrame([this](double seconds) {
        if (seconds > 0) live();
    });
}

bool Foresight::isPredictable() {
    const Hospital* const own = OnShow::getInstance().own();
    constexpr std::array by_themselves = {Busy::summer, Busy::stage, Busy::tournament};
    return own && own->conditions.patients_may_come && !own->conditions.guided &&
           std::ranges::none_of(by_themselves, goesOn);
}

hospital::Hour Foresight::hour() const {
    const Hospital* const own = OnShow::getInstance().own();
    if (own && hours_.usual()) return *hours_.usual();
    constexpr double at_first = 35, usual = 100, a_level = 9;
    const double level = own ? own->conditions.level : 1;
    // Level 3 gives 105 cured, as 35 * 3 is less than 127; from level 4 on the second figure is
    // the lower one, there 136.
    return {.cured = std::min(at_first * level, usual + a_level * level)};
}

std::optional<HourMore> Foresight::more(HourChange change) {
    return OnShow::getInstance().own() ? hours_.more(change) : std::nullopt;
}

std::optional<Foresight::Compared> Foresight::compare(int room_type) {
    // The first call leaves an empty entry, which next() takes as a question. A found answer is
    // given out once and its entry erased, hence the copy; another call asks anew.
    const auto asked = compared_.try_emplace(room_type).first;
    const auto known = asked->second;
    if (known) compared_.erase(asked);
    return known;
}

std::optional<EmergencyOutlook::Expected> Foresight::emergency(int kind) {
    const Hospital* const own = OnShow::getInstance().own();
    const EmergencyRow* const row = Emergencies::getInstance().conditionsFor(kind);
    if (!own || !row) return std::nullopt;
    if (const auto known = emergencies_.find(*own, *row, kind)) return known;
    if (!std::ranges::count(asked_, kind)) asked_.push_back(kind);
    return std::nullopt;
}

bool Foresight::isBusy() const {
    const auto isAskedFor = [](const auto& one) { return !one.second; };
    // Questions don't count while nothing can be foretold, since live() then drops the usual trial
    // and they make no headway.
    return isPredictable() && (hours_.isAskedFor() || std::ranges::any_of(compared_, isAskedFor));
}

// The hours that somebody has asked for first, then today's emergencies: what their window will tell is known
// before it opens.
std::unique_ptr<Foresight::Trial> Foresight::next() {
    // Needs a hospital on show: live() calls this only after isPredictable() has made sure of one.
    const Hospital& own = *OnShow::getInstance().own();
    for (const auto& [room_type, compared] : compared_) {
        if (!compared) return std::make_unique<RoomTrial>(own, room_type);
    }
    const auto& emergencies = Emergencies::getInstance();
    // The patients of another contest would count for theirs.
    const bool is_ordinary = !goesOn(Busy::emergency) && !goesOn(Busy::union_quest);
    for (const EmergencyBatch& batch : emergencies.batches()) {
        if (!is_ordinary) break;
        const EmergencyRow* const row = batch.kind ? emergencies.conditionsFor(batch.kind) : nullptr;
        if (!hours_.isAskedFor() && row && !emergencies_.isKnownFor(own, *row, batch.kind))
            return std::make_unique<EmergencyTrial>(own, *row, batch.kind);
    }
    const auto change = hours_.next(own);
    return change ? std::make_unique<HourTrial>(own, *change) : nullptr;
}

// So little that nobody sees the game stutter: a slow device, which has less time to spare, does less, but
// comes to an end as well.
hospital::Step Foresight::stepsNow() const {
    constexpr double usual = 200, at_first = 400, asked_for = 1500, hurried = 2500, least = 0.1;
    const double most = hurries_ || !asked_.empty() ? hurried
                        : isBusy()                  ? asked_for
                        : hours_.isComplete()       ? usual
                                                    : at_first;
    // When asked for, a house of 20 with half the time to spare gets 1500 * 3 * 0.5 = 2250 steps;
    // with nothing to spare, a tenth of the full number remains.
    return static_cast<hospital::Step>(most * easeIn(*OnShow::getInstance().own()) *
                                       std::max(least, engine::clock().spare()));
}

void Foresight::live() {
    constexpr int a_second = 60;
    const Hospital* const own = OnShow::getInstance().own();
    const auto& emergencies = Emergencies::getInstance();
    // Must come first: below, the hospital and the conditions for the first kind asked for are
    // used without a check.
    std::erase_if(asked_, [&](int kind) { return !own || !emergencies.conditionsFor(kind); });
    // Somebody looks at its card: all else waits.
    if (asked_.empty()) urgent_.reset();
    auto& trial = asked_.empty() ? usual_ : urgent_;
    if (!asked_.empty()) {
        const int kind = asked_.front();
        if (!trial) trial = std::make_unique<EmergencyTrial>(*own, *emergencies.conditionsFor(kind), kind);
    } else if (rests_ > 0 && !hurries_) {
        return void(--rests_);
    } else if (!isPredictable()) {
        trial.reset();
    } else if (!trial) {
        trial = next();
    }
    if (!trial) {
        hurries_ = false;
        // For the next 60 frames no usual trial is looked for, unless it hurries; an emergency
        // that is asked for doesn't wait.
        rests_ = a_second;
        return;
    }
    trial->live(stepsNow());
    if (!trial->isOver()) return;
    // The slot is emptied first, so a later frame can fill it; the trial itself lives until keep()
    // has returned.
    std::exchange(trial, nullptr)->keep(*this);
    // What is only to be found out anew can wait.
    if (hours_.isComplete()) hurries_ = false;
    found();
}
