#include "app/contests/emergency_outlook.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>
#include <span>
#include <utility>
#include <variant>

#include "hospital/sources.h"

using hospital::Hospital;

namespace {

constexpr hospital::Step settling = hospital::seconds(240);

}  // namespace

EmergencyOutlook::EmergencyOutlook(const Hospital& present, const EmergencyRow& row, int kind, int lives)
    : present_(present), begins_(present.now + settling), row_(row), kind_(kind), lives_(lives) {
    // One may have just begun.
    closeArrivals(present_, Hospital::emergency);
}

void EmergencyOutlook::live(hospital::Step steps) {
    for (; steps > 0 && !isOver(); --steps) {
        if (!now_) begin();
        step(*now_);
        if (!isOver(*now_)) continue;
        lived_.push_back({now_->cured, now_->setbacks.worst(false)});
        now_.reset();
    }
}

void EmergencyOutlook::begin() {
    now_.emplace(present_);
    now_->preview.hospital.chance = engine::Random(lived_.size());
}

void EmergencyOutlook::step(Life& life) const {
    if (life.preview.hospital.now == begins_)
        openArrivals(life.preview.hospital, Hospital::emergency,
                     {.kind = kind_, .most = row_.num, .frequency = row_.frequency});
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
    if (hospital.now > begins_ && hospital.now % hospital::seconds(1) == 0)
        life.setbacks.watch(hospital, PatientEvent::emergency);
}

bool EmergencyOutlook::isOver(const Life& life) const {
    return life.preview.hospital.now >= begins_ + hospital::seconds(row_.time) || life.gone >= row_.num;
}

EmergencyOutlook::Expected EmergencyOutlook::expected() const {
    if (lived_.empty()) return {};
    std::vector<Expected> lived = lived_;
    std::ranges::stable_sort(lived, {}, &Expected::cured);
    Expected usual = lived[lived.size() / 2];
    double cured = 0;
    for (const Expected& one : lived) cured += one.cured;
    usual.cured = static_cast<int>(std::lround(cured / static_cast<double>(lived.size())));
    return usual;
}

std::optional<KnownOutlooks::Expected> KnownOutlooks::find(const Hospital& present, const EmergencyRow& row,
                                                           int kind) const {
    const Means means = meansOf(present);
    const auto same = std::ranges::find_if(known_, [&](const Known& one) {
        return one.row == row.id && one.kind == kind && one.makeup == present.makeup() && one.means == means;
    });
    return same == known_.end() ? std::nullopt : std::optional(same->expected);
}

KnownOutlooks::Expected KnownOutlooks::keep(const Hospital& present, const EmergencyRow& row, int kind,
                                            Expected found) {
    Means means = meansOf(present);
    for (const Known& one : known_) {
        if (one.row == row.id && one.kind == kind && isNoWorse(means, one.means))
            found.cured = std::max(found.cured, one.expected.cured);
    }
    known_.push_back({row.id, kind, present.makeup(), std::move(means), found});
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
    means[calm] = {-static_cast<int>(std::lround(100 * hospital.conditions.flow))};
    for (auto& [what, all] : means) std::ranges::sort(all, std::greater());
    return means;
}

bool KnownOutlooks::isNoWorse(const Means& now, const Means& before) {
    return std::ranges::all_of(before, [&now](const auto& one) {
        const auto& [what, all] = one;
        const auto found = now.find(what);
        return found != now.end() && found->second.size() >= all.size() &&
               std::ranges::equal(all, std::span(found->second).first(all.size()), std::less_equal());
    });
}
