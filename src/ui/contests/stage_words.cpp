#include "ui/contests/stage_words.h"

#include "data/lang.h"
#include "data/patients.h"
#include "data/possessions.h"
#include "data/utils.h"

namespace {

int wordsFor(StageGoal goal) {
    constexpr int first = 605011, of_disease = 610005;
    return goal == StageGoal::cure ? of_disease
                                   : first + static_cast<int>(goal) - static_cast<int>(StageGoal::money);
}

std::string figure(StageGoal goal, int number) {
    return goal == StageGoal::cureRate ? asPercent(number) : formatNumber(number);
}

}  // namespace

std::string goalWords(const StageRow& stage, std::size_t which) {
    const StageGoal goal = stage.goal(which);
    const std::string number = figure(goal, stage.num.at(which));
    const auto* const disease = DiseaseRow::get(stage.patient_id.at(which));
    return disease ? fillText(wordsFor(goal), number, getlang(disease->name))
                   : fillText(wordsFor(goal), number);
}

std::string goalCount(const StageRow& stage, std::size_t which, const StageTally& tally) {
    const StageGoal goal = stage.goal(which);
    return figure(goal, tally.towards(goal)) + "/" + figure(goal, stage.num.at(which));
}

int prizeOf(const StageRow& stage, int stars) {
    return stars == 3 ? stageBox(stage.id) : stage.type.at(static_cast<std::size_t>(stars) - 1);
}
