#include "ui/contests/stage_words.h"

#include "app/views/goods.h"
#include "data/items.h"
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

void showPrize(engine::Node& place, const StageRow& stage, int stars, int experience) {
    const bool has_box = stars == 3;
    engine::Node& lesson = *place.find("lesson");
    lesson.setVisible(has_box && experience > 0);
    showGoods(lesson, experience_item, experience);
    showGoods(*place.find("thing"), has_box ? stageBox(stage.id) : experience_item, has_box ? 1 : experience);
}
