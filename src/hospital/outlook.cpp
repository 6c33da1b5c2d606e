/*
 * Foretells how an hour would go by letting a copy of the hospital live on. Preview::step moves
 * the copy on by one step, stands in for builders, player and server, and hands out what happened.
 * Outlook::live can be called in portions until isOver; it passes these happenings to count and
 * looks at the lines once a second, gathering everything in so_far_. hour scales those sums to a
 * full hour, which holds only once the time is over.
 */
#include "hospital/outlook.h"

#include <algorithm>
#include <limits>
#include <utility>
#include <variant>
#include <vector>

#include "data/care_rules.h"
#include "data/crowd.h"
#include "data/rooms.h"
#include "data/staff_rules.h"
#include "hospital/diseases.h"
#include "hospital/hazards.h"
#include "hospital/lines.h"
#include "hospital/litter.h"

namespace hospital {

namespace {

// Until the lines are as long as this pace makes them, and what is counted after that.
constexpr Step settling = seconds(15 * 60), counted = seconds(45 * 60);

constexpr Step between_taps = seconds(4);

// What the player sees to first.
void tap(Hospital& hospital) {
    // At most one thing is done for each call, in this order: a sleeper is woken, a hazard
    // cleared, an urgent patient called to the front. Later ones wait for the next tap.
    for (const Person& person : hospital.people) {
        if (person.isPatient() && wake(hospital, person.id)) return;
    }
    for (const Hazard& hazard : hospital.hazards) {
        clearHazard(hospital, hazard.id);
        return;
    }
    const auto isUrgent = [&](Id id) { return hospital.patient(id).event == Event::emergency; };
    for (const Room& room : hospital.rooms) {
        const auto& line = room.patients_in_line;
        const auto urgent = std::ranges::find_if(line, isUrgent);
        if (urgent == line.begin() || urgent == line.end()) continue;
        // Copied out of the line first, because the call below rearranges the line that the
        // iterator points into.
        const Id next = *urgent;
        resetPatientOrder(hospital, next, room.id, 1);
        return;
    }
}

// What the server would answer.
void agree(Hospital& hospital, const Happening& one) {
    // Requests that the copy makes are granted on the spot, so that litter comes and goes in it.
    // Other happenings are passed over.
    if (const auto* const wanted = std::get_if<LitterWanted>(&one)) {
        for (const auto& [t, tile, land] : wanted->pieces) placeLitter(hospital, t, tile, land);
    } else if (const auto* const cleaned = std::get_if<Cleaned>(&one)) {
        loseLitter(hospital, cleaned->litter);
    } else if (const auto* const taken = std::get_if<LitterTaken>(&one)) {
        loseLitter(hospital, taken->litter);
    }
}

// What builders are busy with opens in time.
void endUpgrades(Hospital& hospital) {
    for (Room& room : hospital.rooms) {
        if (hospital.now < room.upgraded_at || room.upgraded_at == never) continue;
        // Back to never, or the same upgrade would be applied again every second.
        room.upgraded_at = never;
        room.level = room.upgraded_to;
        room.in_service = true;
        room.remove = false;
    }
}

}  // namespace

Preview::Preview(const Hospital& present, bool is_helped) : hospital(present), is_helped(is_helped) {
    // What was still waiting to be handled belongs to the present hospital and must not be counted
    // in the copy.
    hospital.happenings.clear();
}

std::vector<Happening> Preview::step() {
    hospital.step();
    if (hospital.now % seconds(1) == 0) endUpgrades(hospital);
    if (is_helped && hospital.now % between_taps == 0) tap(hospital);
    // The list is taken out before it is answered. Whatever agree causes lands in the new one and
    // comes out with the next step, without disturbing this loop.
    std::vector<Happening> happened = std::exchange(hospital.happenings, {});
    for (const Happening& one : happened) agree(hospital, one);
    return happened;
}

Outlook::Outlook(const Hospital& present, double pace, Beside beside, bool is_helped)
    : preview_(present, is_helped),
      beside_(beside),
      counts_from_(present.now + settling),
      ends_(counts_from_ + counted) {
    // Both are set, since fees go by counted_flow and lessons by flow.
    preview_.hospital.conditions.flow = preview_.hospital.conditions.counted_flow = pace;
    // How many may come today is another question.
    preview_.hospital.conditions.quota = std::numeric_limits<int>::max();
}

void Outlook::live(Step steps) {
    Hospital& hospital = preview_.hospital;
    for (; steps > 0 && !isOver(); --steps) {
        for (const Happening& one : preview_.step()) {
            const auto* const done = std::get_if<StepDone>(&one);
            // Noted from the first step on, even before counting starts, so that learnedFrom knows
            // the rooms' staff by then. The member may be gone by the time its work is read, hence
            // the search.
            if (done && hospital.people.find(done->staff))
                worked_[done->room] = {hospital.now, hospital.staff(done->staff).star};
            if (hospital.now >= counts_from_) count(one);
        }
        // Without somebody to send, the pause is 0, so send has to be checked before the division.
        if (beside_.send && hospital.now % beside_.pause == 0) beside_.send(hospital);
        if (hospital.now < counts_from_ || hospital.now % seconds(1)) continue;
        for (const Room& room : hospital.rooms) {
            if (room.type != rest_room)  // no patient ever waits there
                so_far_.lines[room.type] += static_cast<double>(room.patients_in_line.size());
        }
    }
}

bool Outlook::isOver() const {
    return preview_.hospital.now >= ends_;
}

void Outlook::count(const Happening& one) {
    if (const auto* const left = std::get_if<Left>(&one)) {
        if (left->ending == cured) {
            ++so_far_.cured;
            ++so_far_.diseases[left->m];
            so_far_.learned +=
                lessonsAt(preview_.hospital.conditions.flow, preview_.hospital.conditions.level) *
                learnedFrom(left->m);
        }
        // Whoever dies but is saved counts as uncured, though not as a death.
        so_far_.deaths += left->ending == dead && !left->saved;
        so_far_.uncured += left->ending == untreated || left->ending == dead;
    } else if (const auto* const step = std::get_if<StepDone>(&one)) {
        so_far_.coins += step->fee;
    } else if (const auto* const served = std::get_if<Served>(&one)) {
        so_far_.coins += served->fee;
    }
}

Hour Outlook::hour() const {
    Hour hour = so_far_;
    // 45 minutes were counted, so the factor is 4/3: 30 cures become 40. The lines are sums of
    // about 2700 looks, scaled to 3600 and then divided by 3600: 2 waiting at each look come out
    // as 2 again.
    hour *= static_cast<double>(seconds(3600)) / counted;
    for (auto& [type, waiting] : hour.lines) waiting /= 3600;
    return hour;
}

// As the server reckons: by whoever was the last to work in each room, if that isn't long ago.
double Outlook::learnedFrom(int disease) const {
    constexpr Step long_ago = seconds(600);
    const Hospital& hospital = preview_.hospital;
    std::map<int, double> lessons = {{desk_room, 0}};
    // Rooms are keyed by type, so one that serves several steps is counted once. A type that the
    // hospital doesn't have keeps its 0.
    for (int step = 1; step <= treatment_step; ++step) lessons[getTargetRoom(disease, step)] = 0;
    for (const Room& room : hospital.rooms) {
        const auto lesson = lessons.find(room.type);
        if (lesson == lessons.end()) continue;
        const auto worked = worked_.find(room.id);
        const bool is_known = worked != worked_.end() && hospital.now - worked->second.at < long_ago;
        // Of several rooms of a type the best one counts: 40 and 60 give 60. If nobody has worked
        // there in the last ten minutes, one star is assumed.
        lesson->second = std::max(
            lesson->second, visitExperience(room.type, room.level) *
                                learnedWith(is_known ? worked->second.star : 1, hospital.conditions.level));
    }
    double learned = 0;
    for (const auto& [type, lesson] : lessons) learned += lesson;
    return learned;
}

// The lines are added up like the rest, though they are averages. After adding four hours,
// multiply by 0.25 to get the average hour.
Hour& Hour::operator+=(const Hour& other) {
    cured += other.cured;
    deaths += other.deaths;
    coins += other.coins;
    learned += other.learned;
    uncured += other.uncured;
    for (const auto& [disease, number] : other.diseases) diseases[disease] += number;
    for (const auto& [type, number] : other.lines) lines[type] += number;
    return *this;
}

Hour& Hour::operator*=(double factor) {
    for (double* const number : {&cured, &deaths, &coins, &learned, &uncured}) *number *= factor;
    for (auto* const numbers : {&diseases, &lines}) {
        for (auto& [what, number] : *numbers) number *= factor;
    }
    return *this;
}

Hour::Line Hour::longestLine() const {
    // Of lines equally long, the one with the lowest room type wins. Without any lines, the result
    // is type 0 with 0 patients.
    const auto longest = std::ranges::max_element(lines, {}, [](const auto& one) { return one.second; });
    return longest == lines.end() ? Line{} : Line{longest->first, longest->second};
}

// So many wait at any time, and so many leave in an hour.
double Hour::minutesInLine() const {
    double waiting = 0;
    for (const auto& [type, patients] : lines) waiting += patients;
    // With 10 waiting and 40 leaving in an hour, each spends 60 * 10 / 40 = 15 minutes in line.
    // The 1 keeps this from dividing by zero when nobody leaves. It needs hourly numbers, as hour
    // gives them.
    return 60 * waiting / std::max(cured + uncured, 1.);
}

}  // namespace hospital
