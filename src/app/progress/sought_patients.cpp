/*
 * Brings patients beside the ordinary ones into the player's own hospital. On a steady beat look()
 * notes which types of rooms are new, stops there unless somebody may come, finds new toilets a
 * visitor, sends somebody whose way leads through a waiting room, and last, once the pause is
 * over, somebody with a disease that is sought. Between the beats hear() strikes a type off new_
 * when a step is done in such a room, so both work on that set.
 */
#include "app/progress/sought_patients.h"

#include <algorithm>
#include <set>
#include <variant>

#include "app/app.h"
#include "app/life/on_show.h"
#include "app/progress/goals.h"
#include "app/progress/main_quests.h"
#include "data/care_rules.h"
#include "data/goals.h"
#include "data/patients.h"
#include "data/progress.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "hospital/arrivals.h"
#include "hospital/sources.h"

namespace {

// In seconds. The pause of 50 is held against 50 - 10 / 2 = 45, so a look 49 seconds after the
// last arrival sends somebody, instead of leaving it to the look at 59.
constexpr int looks_every = 10;

// Being a set, it holds a disease once even if the quest and a goal both ask for it, so that
// disease gets no double weight in the draw.
std::set<int> soughtDiseases() {
    std::set<int> diseases;
    const auto& quests = MainQuests::getInstance();
    const auto* const quest = quests.quest();
    const QuestGoal goal{quest ? quest->tp : 0};
    if (!quests.isDone() && (goal == QuestGoal::cure_disease || goal == QuestGoal::cure_rate))
        diseases.insert(quest->target);
    for (const Goals::Part& part : Goals::getInstance().parts()) {
        if (!part.done && part.kind->disease) diseases.insert(part.kind->disease);
    }
    return diseases;
}

// Whom the next goal will ask for counts already.
std::set<int> diseasesOfNextGoal() {
    std::set<int> diseases;
    const GoalRow* const goal = Goals::getInstance().current();
    const GoalRow* const next = goal ? GoalRow::get(goal->id + 1) : nullptr;
    // With no present goal, or none with the following id, the set stays empty and send() finds
    // nobody.
    if (!next) return diseases;
    for (const int tp : next->tp) {
        const GoalKind* const kind = goalKind(tp);
        if (kind && kind->measure == GoalMeasure::cures_ever && kind->disease) diseases.insert(kind->disease);
    }
    return diseases;
}

bool mayCome(const hospital::Conditions& now) {
    return now.takesAnybody() && !now.guided && now.quota > 0;
}

// Nobody comes in vain.
std::vector<int> kindsWith(const std::set<int>& diseases, const hospital::Hospital& hospital) {
    // An empty set of diseases gives an empty list. Only important_patient is barred by its id
    // here, while firstForNewRoom() bars festival_patient too.
    std::vector<int> kinds;
    for (const PatientRow& kind : PatientRow::all()) {
        if (diseases.contains(kind.disease) && kind.unlock_level <= hospital.conditions.level &&
            kind.id != important_patient && isTreatedHere(hospital, kind.id) &&
            !hasEnoughLike(hospital, kind.id))
            kinds.push_back(kind.id);
    }
    return kinds;
}

// Where somebody with this disease goes, from this step on.
std::set<int> roomsOnTheWay(int disease, int step = 1) {
    std::set<int> types;
    for (; step <= treatment_step; ++step) {
        // A step without a room gives 0 and is passed over. The treatment step itself is included.
        if (const int type = getTargetRoom(disease, step)) types.insert(type);
    }
    return types;
}

}  // namespace

void SoughtPatients::begin() {
    // Counts as if somebody had just come, so the first sought patient waits a whole pause too.
    last_ = app().server_time;
    hearing_ = OnShow::getInstance().happened.listen([this](const auto& happenings) { hear(happenings); });
    ticking_ = engine::scheduler().every(looks_every, [this] { look(); });
}

void SoughtPatients::hear(const std::vector<hospital::Happening>& happenings) {
    const auto* const hospital = OnShow::getInstance().own();
    if (!hospital || new_.empty()) return;
    for (const auto& happening : happenings) {
        const auto* const step = std::get_if<hospital::StepDone>(&happening);
        const auto* const room = step ? hospital->rooms.find(step->room) : nullptr;
        if (room) new_.erase(room->type);
    }
}

void SoughtPatients::lookForNewRooms(const hospital::Hospital& hospital) {
    // What stands at the first look is known but not new. If types 1 and 2 are there first and 3
    // is found later, only 3 goes into new_. A type stays known for good, so tearing a room down
    // and building it again brings nobody.
    const bool is_first_look = known_.empty();
    for (const hospital::Room& room : hospital.rooms) {
        if (known_.insert(room.type).second && !is_first_look) new_.insert(room.type);
    }
}

int SoughtPatients::firstForNewRoom(const hospital::Hospital& hospital) const {
    std::set<int> waiting;
    for (const hospital::Room& room : hospital.rooms) {
        // A copy is thinned out here, and new_ stays as it is: the type leaves it only when a step
        // is done there. Until then each look checks again that somebody is on the way.
        if (new_.contains(room.type) && room.isAvailable() && !room.memberIds.empty())
            waiting.insert(room.type);
    }
    for (const hospital::Person& person : hospital.people) {
        if (waiting.empty()) return 0;
        if (!person.isPatient() || person.isGoing()) continue;
        const hospital::Patient& patient = hospital.patient(person.id);
        for (const int type : roomsOnTheWay(patient.m, patient.p1)) waiting.erase(type);
    }
    for (const PatientRow& kind : PatientRow::all()) {
        if (kind.unlock_level > hospital.conditions.level || kind.id == important_patient ||
            kind.id == festival_patient)
            continue;
        const std::set<int> way = roomsOnTheWay(kind.disease);
        // What research opens may follow while somebody is examined.
        const auto isFor = [&](int type) {
            return way.contains(type) &&
                   !isDiseaseLocked(type, kind.disease, hospital.conditions.researchOf(type));
        };
        // The whole way must be built, or the patient would get stuck. std::ranges::includes needs
        // both ranges sorted, which std::set provides. The first fitting row of the table wins.
        if (std::ranges::includes(known_, way) && std::ranges::any_of(waiting, isFor)) return kind.id;
    }
    return 0;
}

// A patient needs them after some minutes, and few stay that long in a young hospital.
void SoughtPatients::tryNewToilets(hospital::Hospital& hospital) {
    if (!new_.contains(toilet_room)) return;
    for (const hospital::Person& person : hospital.people) {
        if (!person.isPatient() || person.isHeld() || person.doing != hospital::Doing::in_line) continue;
        // The need is due from this moment. With nobody in line the type stays in new_, and the
        // next look tries again.
        hospital.patient(person.id).toilet_at = hospital.now;
        new_.erase(toilet_room);
        return;
    }
}

void SoughtPatients::look() {
    auto* const hospital = OnShow::getInstance().own();
    if (!hospital) return;
    lookForNewRooms(*hospital);
    if (!mayCome(hospital->conditions)) return;
    tryNewToilets(*hospital);
    // This leaves last_ alone, so a first patient doesn't put off a sought one.
    if (const int first = firstForNewRoom(*hospital)) addPatient(*hospital, {.model = first});
    // A look may come a little early.
    if (app().server_time - last_ < pause - looks_every / 2) return;
    // The pause starts over only if somebody was really added; otherwise the next look tries
    // again.
    if (send(*hospital)) last_ = app().server_time;
}

bool SoughtPatients::send(hospital::Hospital& hospital) {
    std::vector<int> kinds = kindsWith(soughtDiseases(), hospital);
    if (kinds.empty()) kinds = kindsWith(diseasesOfNextGoal(), hospital);
    // The check for an empty list has to come first, as oneOf needs something to draw from.
    return !kinds.empty() && addPatient(hospital, {.model = hospital.chance.oneOf(kinds)});
}
