/*
 * Forecasts of emergencies are stored in the order in which they were made and looked up from the
 * newest backwards. A hospital is compared in two ways: by its makeup, a text that outlives a
 * restart, and by its means, lists of levels and stars that exist only in memory. Looking up
 * accepts either, while a new forecast is first raised to what an earlier one promised to a
 * hospital with no better means. Each new forecast rewrites the whole list in the device's store,
 * from which it is read back by column number.
 */
#include "app/contests/known_emergencies.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <functional>
#include <span>
#include <utility>

#include "app/app.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/game_version.h"
#include "framework/serialize.h"

using hospital::Hospital;

namespace {

// Whole percents keep tiny differences of the flow from making another hospital of it: 0.296 gives
// 30.
int percentOf(double flow) {
    return static_cast<int>(std::lround(100 * flow));
}

std::string keyOnDevice() {
    return app().player_id + "_outlooks";
}

// In another version of the game, the same hospital may do otherwise.
std::string makeupOf(const Hospital& hospital) {
    // The parts are joined into one text, so a difference in any of them makes the whole differ.
    return std::to_string(hospital.makeup()) + " " + std::to_string(percentOf(hospital.conditions.flow)) +
           " " + game_version;
}

// Patients come and go: that changes nothing yet.
bool isAboutAsFull(int patients, int before) {
    // The change may be at most a third of the larger number. From 30 to 20 still passes, as 3 *
    // 10 <= 30; from 30 to 19 doesn't, as 33 > 30. An empty house only resembles another empty
    // one.
    constexpr int part = 3;
    return part * std::abs(patients - before) <= std::max(patients, before);
}

}  // namespace

// Replaces whatever the list held. The means stay empty, so these entries can be found by their
// makeup alone and raise no later forecast in keep().
void KnownEmergencies::remember() {
    known_.clear();
    for (const auto& [place, row] : unserialize(engine::store().text(keyOnDevice()))) {
        // Columns count from 1, in the order in which keepOnDevice() writes them. Both must change
        // together.
        const auto number = [&](int column) { return row[column].whole(); };
        Known one{.row = number(1),
                  .kind = number(2),
                  .makeup = row[3].text(),
                  .patients = number(4),
                  .expected = {.cured = number(5), .dead_alone = number(11)}};
        // Column 6 tells a forecast without a setback from one whose figures are all 0.
        if (number(6))
            one.expected.worst = {.asleep = number(7),
                                  .why = static_cast<LeaveReason>(number(8)),
                                  .room = number(9),
                                  .disease = number(10)};
        known_.push_back(std::move(one));
    }
}

void KnownEmergencies::keepOnDevice() const {
    std::vector<Value> rows;
    for (const Known& one : known_) {
        // Without a setback its columns are still filled, with defaults, so that the last figure
        // stays in column 11.
        const Setbacks::Worst worst = one.expected.worst.value_or(Setbacks::Worst());
        rows.push_back(Value::list({one.row, one.kind, one.makeup, one.patients, one.expected.cured,
                                    one.expected.worst ? 1 : 0, worst.asleep, static_cast<int>(worst.why),
                                    worst.room, worst.disease, one.expected.dead_alone}));
    }
    engine::store().setText(keyOnDevice(), serialize(Value::list(std::move(rows))));
    engine::store().flushBeside();
}

template <class Fits>
std::optional<KnownEmergencies::Expected> KnownEmergencies::lastWith(const EmergencyRow& row, int kind,
                                                                     Fits fits) const {
    // keep() appends, so searching from the end finds the latest forecast that fits.
    const auto same = std::ranges::find_if(known_.rbegin(), known_.rend(), [&](const Known& one) {
        return one.row == row.id && one.kind == kind && fits(one);
    });
    return same == known_.rend() ? std::nullopt : std::optional(same->expected);
}

std::optional<KnownEmergencies::Expected> KnownEmergencies::find(const Hospital& present,
                                                                 const EmergencyRow& row, int kind) const {
    // Who of the same staff works where changes by itself, and the figures would with it.
    return lastWith(row, kind,
                    [makeup = makeupOf(present), means = meansOf(present),
                     patients = present.patientCount()](const Known& one) {
                        // Equal means cover a staff that has only changed places; an equal makeup
                        // covers entries read from the device, which have no means.
                        return (one.makeup == makeup || one.means == means) &&
                               isAboutAsFull(patients, one.patients);
                    });
}

// Stricter than find() about the hospital, as equal means don't suffice, but laxer about its
// patients. So either may succeed where the other fails.
bool KnownEmergencies::isKnownFor(const Hospital& present, const EmergencyRow& row, int kind) const {
    return lastWith(row, kind,
                    [makeup = makeupOf(present)](const Known& one) { return one.makeup == makeup; })
        .has_value();
}

// Raises only the number of cured: if 12 are found now and a hospital no better was promised 15,
// 15 is kept and returned. The other figures stay as found.
KnownEmergencies::Expected KnownEmergencies::keep(const Hospital& present, const EmergencyRow& row, int kind,
                                                  Expected found) {
    Means means = meansOf(present);
    const int patients = present.patientCount();
    for (const Known& one : known_) {
        // Fewer patients than before are no excuse for a lower promise, however few. More are one
        // only beyond the third: 40 after 30 still counts as full alike, 50 doesn't.
        const bool is_as_full = patients < one.patients || isAboutAsFull(patients, one.patients);
        if (one.row == row.id && one.kind == kind && is_as_full && isNoWorse(means, one.means))
            found.cured = std::max(found.cured, one.expected.cured);
    }
    // Each hands on to the next what it was promised.
    constexpr std::size_t latest = 48;
    // One is added for each one dropped, so the list stays at 48.
    if (known_.size() == latest) known_.erase(known_.begin());
    known_.push_back({row.id, kind, makeupOf(present), patients, found, std::move(means)});
    keepOnDevice();
    return found;
}

KnownEmergencies::Means KnownEmergencies::meansOf(const Hospital& hospital) {
    // Behind the types of rooms.
    constexpr int staff = 10000, research = 20000, calm = 30000, gear = 40000, charm = 50000, skills = 60000,
                  devices = 70000, boosters = 80000;
    // The offsets keep kinds apart in one map: rooms of type 3 are under 3, staff of profession 3
    // under 10003. Types and professions must stay below 10000 for that.
    Means means;
    for (const hospital::Room& room : hospital.rooms) {
        if (room.in_service && !room.remove) means[room.type].push_back(room.level);
    }
    for (const hospital::Person& person : hospital.people) {
        // Has to come before the look-up among the staff, which is meant for members only.
        if (person.isPatient()) continue;
        const hospital::Staff& member = hospital.staff(person.id);
        const int profession = member.kind->tp;
        means[staff + profession].push_back(member.star);
        means[gear + profession].push_back(member.gear_level + member.cure_from_equipment +
                                           member.speed_from_equipment + member.union_bonus);
        means[charm + profession].push_back(member.charm);
        for (const auto& [room_type, level] : member.skills) means[skills + room_type].push_back(level);
    }
    // Each device adds a 1, so the length of the list says how many there are.
    for (const hospital::Device& device : hospital.devices) means[devices + device.type].push_back(1);
    for (const auto& [number, percent] : hospital.conditions.buffs) means[boosters + number] = {percent};
    for (const auto& [room_type, reached] : hospital.conditions.research)
        means[research + room_type] = {reached};
    // The fewer others come, the better.
    means[calm] = {-percentOf(hospital.conditions.flow)};
    // isNoWorse() compares place by place, which is only meaningful with the best first.
    for (auto& [what, all] : means) std::ranges::sort(all, std::greater());
    return means;
}

// Each list of before must be matched by one at least as long and as good in every place. With {3,
// 1} before, {3, 2, 1} is no worse, but {5} is too short and {5, 0} too weak. What is only there
// now doesn't matter. Empty means are unknown ones, so the answer is no.
bool KnownEmergencies::isNoWorse(const Means& now, const Means& before) {
    return !before.empty() && std::ranges::all_of(before, [&now](const auto& one) {
        const auto& [what, all] = one;
        const auto found = now.find(what);
        return found != now.end() && found->second.size() >= all.size() &&
               std::ranges::equal(all, std::span(found->second).first(all.size()), std::less_equal());
    });
}
