#include "app/contests/emergency_outlook.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <functional>
#include <span>
#include <tuple>
#include <utility>
#include <variant>

#include "app/app.h"
#include "app/contests/emergencies.h"
#include "app/life/on_show.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "framework/serialize.h"
#include "hospital/sources.h"

using hospital::Hospital;

namespace {

int percentOf(double flow) {
    return static_cast<int>(std::lround(100 * flow));
}

// By what the advice on the card differs.
auto adviceIn(const EmergencyOutlook::Expected& one) {
    const Setbacks::Worst worst = one.worst.value_or(Setbacks::Worst());
    return std::tuple(one.worst.has_value(), worst.asleep > 0, worst.why, worst.room, worst.disease);
}

std::string keyOnDevice() {
    return app().player_id + "_outlooks";
}

std::string makeupOf(const Hospital& hospital) {
    return std::to_string(hospital.makeup()) + " " + std::to_string(percentOf(hospital.conditions.flow));
}

// Patients come and go: that changes nothing yet.
bool isAboutAsFull(int patients, int before) {
    constexpr int part = 8;
    return part * std::abs(patients - before) <= std::max(patients, before);
}

}  // namespace

EmergencyOutlook::EmergencyOutlook(const Hospital& present, const EmergencyRow& row, int kind, int lives)
    : present_(present), row_(row), kind_(kind), lives_(lives), lives_alone_((lives + 1) / 2) {
    // One may have just begun.
    closeArrivals(present_, Hospital::emergency);
}

void EmergencyOutlook::live(hospital::Step steps) {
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
    if (hospital.now % hospital::seconds(1) == 0) life.setbacks.watch(hospital, PatientEvent::emergency);
}

bool EmergencyOutlook::isOver(const Life& life) const {
    return life.preview.hospital.now >= present_.now + hospital::seconds(row_.time) || life.gone >= row_.num;
}

EmergencyOutlook::Expected EmergencyOutlook::expected() const {
    if (!isOver()) return {};
    const std::span all(lived_);
    const auto helped = all.first(static_cast<std::size_t>(lives_)), alone = all.subspan(helped.size());
    Expected usual = *std::ranges::max_element(
        helped, {}, [&](const Expected& one) { return std::ranges::count(helped, adviceIn(one), adviceIn); });
    const auto mean = [](std::span<const Expected> lives) {
        double cured = 0;
        for (const Expected& one : lives) cured += one.cured;
        return static_cast<int>(std::lround(cured / static_cast<double>(lives.size())));
    };
    usual.cured = mean(helped);
    usual.dead_alone = row_.num - std::min(mean(alone), usual.cured);
    return usual;
}

KnownOutlooks::KnownOutlooks() {
    for (const auto& [place, row] : unserialize(engine::store().text(keyOnDevice()))) {
        const auto number = [&](int column) { return row[column].whole(); };
        Known one{.row = number(1),
                  .kind = number(2),
                  .makeup = row[3].text(),
                  .patients = number(4),
                  .expected = {.cured = number(5), .dead_alone = number(11)}};
        if (number(6))
            one.expected.worst = {.asleep = number(7),
                                  .why = static_cast<LeaveReason>(number(8)),
                                  .room = number(9),
                                  .disease = number(10)};
        known_.push_back(std::move(one));
    }
}

void KnownOutlooks::keepOnDevice() const {
    constexpr std::ptrdiff_t latest = 12;
    std::vector<Value> rows;
    for (auto one = known_.end() - std::min(std::ssize(known_), latest); one != known_.end(); ++one) {
        const Setbacks::Worst worst = one->expected.worst.value_or(Setbacks::Worst());
        rows.push_back(Value::list({one->row, one->kind, one->makeup, one->patients, one->expected.cured,
                                    one->expected.worst ? 1 : 0, worst.asleep, static_cast<int>(worst.why),
                                    worst.room, worst.disease, one->expected.dead_alone}));
    }
    engine::store().setText(keyOnDevice(), serialize(Value::list(std::move(rows))));
    engine::store().flushBeside();
}

std::optional<KnownOutlooks::Expected> KnownOutlooks::ask(int kind) {
    const Hospital* const own = OnShow::getInstance().own();
    const EmergencyRow* const row = Emergencies::getInstance().conditionsFor(kind);
    if (!own || !row) return std::nullopt;
    if (const auto known = find(*own, *row, kind)) return known;
    if (!std::ranges::count(asked_, kind)) asked_.push_back(kind);
    if (asked_.size() == 1) living_ = engine::scheduler().everyFrame([this](double) { live(); });
    return std::nullopt;
}

void KnownOutlooks::live() {
    constexpr hospital::Step steps_a_frame = 3000;
    const Hospital* const own = OnShow::getInstance().own();
    const EmergencyRow* const row =
        asked_.empty() ? nullptr : Emergencies::getInstance().conditionsFor(asked_.front());
    if (!own || !row) {
        asked_.clear();
        trying_.reset();
        return living_.end();
    }
    if (!trying_) trying_.emplace(*own, *row, asked_.front());
    trying_->live(steps_a_frame);
    if (!trying_->isOver()) return;
    keep(*own, *row, asked_.front(), trying_->expected());
    trying_.reset();
    asked_.erase(asked_.begin());
    if (asked_.empty()) living_.end();
    found();
}

std::optional<KnownOutlooks::Expected> KnownOutlooks::find(const Hospital& present, const EmergencyRow& row,
                                                           int kind) const {
    const std::string makeup = makeupOf(present);
    const int patients = present.patientCount();
    // The latest counts.
    const auto same = std::ranges::find_if(known_.rbegin(), known_.rend(), [&](const Known& one) {
        return one.row == row.id && one.kind == kind && one.makeup == makeup &&
               isAboutAsFull(patients, one.patients);
    });
    return same == known_.rend() ? std::nullopt : std::optional(same->expected);
}

KnownOutlooks::Expected KnownOutlooks::keep(const Hospital& present, const EmergencyRow& row, int kind,
                                            Expected found) {
    Means means = meansOf(present);
    const int patients = present.patientCount();
    for (const Known& one : known_) {
        const bool is_as_full = patients < one.patients || isAboutAsFull(patients, one.patients);
        if (one.row == row.id && one.kind == kind && is_as_full && isNoWorse(means, one.means))
            found.cured = std::max(found.cured, one.expected.cured);
    }
    known_.push_back({row.id, kind, makeupOf(present), patients, found, std::move(means)});
    keepOnDevice();
    return found;
}

KnownOutlooks::Means KnownOutlooks::meansOf(const Hospital& hospital) {
    // Behind the types of rooms.
    constexpr int staff = 10000, research = 20000, calm = 30000, gear = 40000, charm = 50000, skills = 60000,
                  devices = 70000, boosters = 80000;
    Means means;
    for (const hospital::Room& room : hospital.rooms) {
        if (room.in_service && !room.remove) means[room.type].push_back(room.level);
    }
    for (const hospital::Person& person : hospital.people) {
        if (person.isPatient()) continue;
        const hospital::Staff& member = hospital.staff(person.id);
        const int profession = member.kind->tp;
        means[staff + profession].push_back(member.star);
        means[gear + profession].push_back(member.gear_level + member.cure_from_equipment +
                                           member.speed_from_equipment + member.union_bonus);
        means[charm + profession].push_back(member.charm);
        for (const auto& [room_type, level] : member.skills) means[skills + room_type].push_back(level);
    }
    for (const hospital::Device& device : hospital.devices) means[devices + device.type].push_back(1);
    for (const auto& [number, percent] : hospital.conditions.buffs) means[boosters + number] = {percent};
    for (const auto& [room_type, reached] : hospital.conditions.research)
        means[research + room_type] = {reached};
    // The fewer others come, the better.
    means[calm] = {-percentOf(hospital.conditions.flow)};
    for (auto& [what, all] : means) std::ranges::sort(all, std::greater());
    return means;
}

bool KnownOutlooks::isNoWorse(const Means& now, const Means& before) {
    return !before.empty() && std::ranges::all_of(before, [&now](const auto& one) {
        const auto& [what, all] = one;
        const auto found = now.find(what);
        return found != now.end() && found->second.size() >= all.size() &&
               std::ranges::equal(all, std::span(found->second).first(all.size()), std::less_equal());
    });
}
