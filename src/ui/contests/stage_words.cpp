/*
 * Turns the goals and prizes of a stage into words and pictures. Goals are read by index, and
 * goalWords() and goalCount() both format through figure(), so a rate is a percentage in either.
 */
#include "ui/contests/stage_words.h"

#include "app/views/goods.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/possessions.h"
#include "data/utils.h"

namespace {

// The texts follow the order of StageGoal from `money` on: `money` takes 605011, the next one
// 605012. A goal inserted in between shifts all after it. Only `cure` has a text of its own, which
// names the disease.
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
    // A goal without a known disease fills in the number alone.
    return disease ? fillText(wordsFor(goal), number, getlang(disease->name))
                   : fillText(wordsFor(goal), number);
}

std::string goalCount(const StageRow& stage, std::size_t which, const StageTally& tally) {
    const StageGoal goal = stage.goal(which);
    return figure(goal, tally.towards(goal)) + "/" + figure(goal, stage.num.at(which));
}

void showPrize(engine::Node& place, const StageRow& stage, int stars, const StageRow::Prize& prize) {
    const auto show = [&place](const char* name, int item, std::int64_t number) {
        engine::Node& shown = *place.find(name);
        shown.setVisible(number > 0);
        showGoods(shown, item, number);
    };
    // The comparison counts as 1 or 0, so the box is there only for three stars.
    show("box", stageBox(stage.id), stars == 3);
    show("lesson", experience_item, prize.experience);
    show("coins", money_item, prize.coins);
}
