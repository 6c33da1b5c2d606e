#include "hospital/outlook.h"

#include <algorithm>
#include <limits>
#include <utility>
#include <variant>
#include <vector>

#include "hospital/diseases.h"
#include "hospital/hazards.h"
#include "hospital/litter.h"

namespace hospital {

namespace {

// Until the lines are as long as this pace makes them, and what is counted after that.
constexpr Step settling = seconds(15 * 60), counted = seconds(45 * 60);

constexpr Step between_taps = seconds(4);

// What the player sees to first.
void tap(Hospital& hospital) {
    for (const Person& person : hospital.people) {
        if (person.isPatient() && wake(hospital, person.id)) return;
    }
    for (const Hazard& hazard : hospital.hazards) {
        clearHazard(hospital, hazard.id);
        return;
    }
}

// What the server would answer.
void agree(Hospital& hospital, const Happening& one) {
    if (const auto* const wanted = std::get_if<LitterWanted>(&one)) {
        for (const auto& [t, tile, land] : wanted->pieces) placeLitter(hospital, t, tile, land);
    } else if (const auto* const cleaned = std::get_if<Cleaned>(&one)) {
        loseLitter(hospital, cleaned->litter);
    } else if (const auto* const taken = std::get_if<LitterTaken>(&one)) {
        loseLitter(hospital, taken->litter);
    }
}

}  // namespace

Preview::Preview(const Hospital& present) : hospital(present) {
    hospital.happenings.clear();
}

std::vector<Happening> Preview::step() {
    hospital.step();
    if (hospital.now % between_taps == 0) tap(hospital);
    std::vector<Happening> happened = std::exchange(hospital.happenings, {});
    for (const Happening& one : happened) agree(hospital, one);
    return happened;
}

Outlook::Outlook(const Hospital& present, double pace, Beside beside)
    : preview_(present),
      beside_(beside),
      counts_from_(present.now + settling),
      ends_(counts_from_ + counted) {
    preview_.hospital.conditions.flow = pace;
    // How many may come today is another question.
    preview_.hospital.conditions.quota = std::numeric_limits<int>::max();
}

void Outlook::live(Step steps) {
    Hospital& hospital = preview_.hospital;
    for (; steps > 0 && !isOver(); --steps) {
        for (const Happening& one : preview_.step()) {
            if (hospital.now >= counts_from_) count(one);
        }
        if (beside_.send && hospital.now % beside_.pause == 0) beside_.send(hospital);
        if (hospital.now < counts_from_ || hospital.now % seconds(1)) continue;
        for (const Room& room : hospital.rooms)
            waited_[room.type] += static_cast<int>(room.patients_in_line.size());
    }
}

bool Outlook::isOver() const {
    return preview_.hospital.now >= ends_;
}

void Outlook::count(const Happening& one) {
    if (const auto* const left = std::get_if<Left>(&one)) {
        if (left->ending == cured) ++cured_[left->m];
        dead_ += left->ending == dead && !left->saved;
    } else if (const auto* const step = std::get_if<StepDone>(&one)) {
        coins_ += step->fee;
    } else if (const auto* const served = std::get_if<Served>(&one)) {
        coins_ += served->fee;
    }
}

double Outlook::inAnHour(double counted_in_all) {
    return counted_in_all * seconds(3600) / counted;
}

std::map<int, double> Outlook::curedAnHour() const {
    std::map<int, double> cures;
    for (const auto& [disease, patients] : cured_) cures[disease] = inAnHour(patients);
    return cures;
}

Outlook::Line Outlook::longestLine() const {
    constexpr int length = counted / seconds(1);
    const auto longest = std::ranges::max_element(waited_, {}, [](const auto& one) { return one.second; });
    return longest == waited_.end() ? Line{} : Line{longest->first, (longest->second + length / 2) / length};
}

}  // namespace hospital
