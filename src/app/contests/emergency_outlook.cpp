/*
 * Estimates how an emergency would go by playing it through several times in previews of the
 * present hospital. live spends a given number of steps and can be called again until all runs are
 * done; only then does expected sum them up. The first lives_ runs are the helped ones, the later
 * ones go alone, and comparing the two shows how many would die without help.
 */
#include "app/contests/emergency_outlook.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <tuple>
#include <utility>
#include <variant>

#include "hospital/sources.h"

using hospital::Hospital;

namespace {

// By what the advice on the card differs.
auto adviceIn(const EmergencyOutlook::Expected& one) {
    // Without a worst setback the defaults are compared, so all such runs count as alike. How many
    // were asleep doesn't matter, only whether anybody was.
    const Setbacks::Worst worst = one.worst.value_or(Setbacks::Worst());
    return std::tuple(one.worst.has_value(), worst.asleep > 0, worst.why, worst.room, worst.disease);
}

}  // namespace

// Half as many runs go alone, rounded up: 5 lives bring 3 more. Even a single life so has one to
// compare with.
EmergencyOutlook::EmergencyOutlook(const Hospital& present, const EmergencyRow& row, int kind, int lives)
    : present_(present), row_(row), kind_(kind), lives_(lives), lives_alone_((lives + 1) / 2) {
    // One may have just begun.
    closeArrivals(present_, Hospital::emergency);
}

void EmergencyOutlook::live(hospital::Step steps) {
    // A run that isn't finished when the steps are used up stays in now_ and goes on with the next
    // call.
    for (; steps > 0 && !isOver(); --steps) {
        if (!now_) begin();
        step(*now_);
        if (!isOver(*now_)) continue;
        lived_.push_back({.cured = now_->cured, .worst = now_->setbacks.worst(false)});
        now_.reset();
    }
}

void EmergencyOutlook::begin() {
    now_.emplace(present_, std::ssize(lived_) < lives_);
    Hospital& hospital = now_->preview.hospital;
    // The run's number is the seed, so the runs differ from each other but repeat for the same
    // hospital.
    hospital.chance = engine::Random(lived_.size());
    openArrivals(hospital, Hospital::emergency,
                 {.kind = kind_, .most = row_.num, .frequency = row_.frequency});
}

void EmergencyOutlook::step(Life& life) const {
    for (const hospital::Happening& one : life.preview.step()) {
        const auto* const left = std::get_if<hospital::Left>(&one);
        if (!left || left->event != PatientEvent::emergency || left->ending == hospital::silently) continue;
        ++life.gone;
        if (left->ending == hospital::cured) {
            ++life.cured;
        } else {
            life.setbacks.count(*left);
        }
    }
    const Hospital& hospital = life.preview.hospital;
    // Once per second of the preview's own time, as in the running contest.
    if (hospital.now % hospital::seconds(1) == 0) life.setbacks.watch(hospital, PatientEvent::emergency);
}

bool EmergencyOutlook::isOver(const Life& life) const {
    return life.preview.hospital.now >= present_.now + hospital::seconds(row_.time) || life.gone >= row_.num;
}

EmergencyOutlook::Expected EmergencyOutlook::expected() const {
    if (!isOver()) return {};
    const std::span all(lived_);
    const auto helped = all.first(static_cast<std::size_t>(lives_)), alone = all.subspan(helped.size());
    // The run whose advice most others share stands for all; in a tie, the earliest. Its own
    // number of cured then gives way to the mean.
    Expected usual = *std::ranges::max_element(
        helped, {}, [&](const Expected& one) { return std::ranges::count(helped, adviceIn(one), adviceIn); });
    const auto mean = [](std::span<const Expected> lives) {
        double cured = 0;
        for (const Expected& one : lives) cured += one.cured;
        return static_cast<int>(std::lround(cured / static_cast<double>(lives.size())));
    };
    usual.cured = mean(helped);
    // Of 10 patients, 8 cured with help and 6 alone make 4 dead alone. Should chance give 9 alone,
    // min takes 8, so going alone never looks better than help.
    usual.dead_alone = row_.num - std::min(mean(alone), usual.cured);
    return usual;
}
