#include "app/progress/sought_patients.h"

#include <set>

#include "app/app.h"
#include "app/life/on_show.h"
#include "app/progress/goals.h"
#include "app/progress/main_quests.h"
#include "data/goals.h"
#include "data/patients.h"
#include "data/progress.h"
#include "data/quests.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/scheduler.h"
#include "hospital/arrivals.h"
#include "hospital/sources.h"

namespace {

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
    std::vector<int> kinds;
    for (const PatientRow& kind : PatientRow::all()) {
        if (diseases.contains(kind.disease) && kind.unlock_level <= hospital.conditions.level &&
            kind.id != important_patient && isTreatedHere(hospital, kind.id) &&
            !hasEnoughLike(hospital, kind.id))
            kinds.push_back(kind.id);
    }
    return kinds;
}

}  // namespace

void SoughtPatients::begin() {
    last_ = app().server_time;
    ticking_ = engine::scheduler().every(10, [this] { look(); });
}

void SoughtPatients::look() {
    constexpr int seconds_between_two = 45;
    auto* const hospital = OnShow::getInstance().own();
    if (!hospital || app().server_time - last_ < seconds_between_two || !mayCome(hospital->conditions))
        return;
    std::vector<int> kinds = kindsWith(soughtDiseases(), *hospital);
    if (kinds.empty()) kinds = kindsWith(diseasesOfNextGoal(), *hospital);
    if (!kinds.empty() && addPatient(*hospital, {.model = engine::random().oneOf(kinds)}))
        last_ = app().server_time;
}
