/*
 * Judges the challenge stages and works out their pay. A StageTally is held against the two goals
 * of a row: isWon needs both met, while isLost looks only at limits. For a stage that was won,
 * starsFor turns the time into stars, and prize turns these into experience and coins. patientsAt
 * takes its factor from StageHardnessRow::of, by how far the hospital has outgrown the stage.
 * Nothing here keeps state: the results follow from the tables and the arguments.
 */
#include "data/stages.h"

#include <algorithm>
#include <cstdint>

#include "data/draw.h"
#include "data/progress.h"

namespace {

// Three digits that count, as all rewards have them.
std::int64_t rounded(std::int64_t amount) {
    // The step grows until at most three digits lie above it: for 12345 it is 100, which gives
    // 12300. Amounts below 1000 stay as they are.
    std::int64_t step = 1;
    while (amount / step >= 1000) step *= 10;
    // Half a step makes it round to the nearest, which may carry over: 9996 becomes 10000.
    return (amount + step / 2) / step * step;
}

// Too much of it loses the stage; everything else has to be reached.
bool isLimit(StageGoal goal) {
    return goal == StageGoal::out || goal == StageGoal::die;
}

}  // namespace

Table<StageRow> StageRow::table = {
    "stage",
    {
        {"name", &Row::name, text_id},
        {"desc", &Row::desc, text_id},
        {"unlock", &Row::unlock},
        {"map", &Row::map, "expansion"},
        {"target1", &Row::target},
        {"num1", &Row::num},
        {"patient_id_1", &Row::patient_id, "disease"},
        {"time1", &Row::time},
        {"reward1", &Row::reward},
        {"type1", &Row::type, IdOf("item", "challengereward")},
        {"number", &Row::number},
        {"frequency", &Row::frequency},
        {"p1", &Row::p, "patient"},
        {"r1", &Row::r},
        {"plant", &Row::plant},
        {"heater", &Row::heater},
        {"bian", &Row::bian},
        {"speed", &Row::speed},
        {"nods", &Row::nods},
    },
};

Table<StageHardnessRow> StageHardnessRow::table = {
    "stageid",
    {
        {"level_index", &Row::level_index},
    },
};

Table<StageBoxRow> StageBoxRow::table = {
    "challengereward",
    {
        {"card_r", &Row::card_r},
        {"cdx_r", &Row::speed_up_books},
        {"equip_black_r", &Row::equip_black_r},
        {"equip_purple_r", &Row::equip_purple_r},
        {"equip_red_r", &Row::equip_red_r},
        {"equip_yellow_r", &Row::equip_yellow_r},
        {"exp_r", &Row::exp_r},
        {"gold_r", &Row::gold_r},
        {"jysm_r", &Row::experience_books},
        {"jysx_r", &Row::large_experience_books},
        {"money_r", &Row::money_r},
        {"rune_big_r", &Row::rune_big_r},
        {"rune_small_r", &Row::rune_small_r},
    },
};

int StageTally::towards(StageGoal goal) const {
    switch (goal) {
        case StageGoal::money:
            return money;
        case StageGoal::cureNum:
            return cured;
        case StageGoal::cureRate:
            // Before the first patient has gone the rate is 0, which also avoids a division by
            // zero. Fractions are dropped: 2 of 3 are 66.
            return ended ? cured * 100 / ended : 0;
        case StageGoal::out:
            return lost;
        case StageGoal::die:
            return died;
        case StageGoal::cure:
            return of_disease;
    }
    // A code outside the enum counts 0, so such a goal is met as long as its number is 0.
    return 0;
}

bool StageRow::isMet(std::size_t which, const StageTally& tally) const {
    const int reached = tally.towards(goal(which)), number = num.at(which);
    // Both ways include the number itself: with a limit of 3, the third loss is still allowed and
    // the fourth is not.
    return isLimit(goal(which)) ? reached <= number : reached >= number;
}

bool StageRow::isLost(const StageTally& tally) const {
    // Other goals that aren't met don't lose the stage, since they may still be reached.
    return (isLimit(goal(0)) && !isMet(0, tally)) || (isLimit(goal(1)) && !isMet(1, tally));
}

bool StageRow::asksFor(int disease) const {
    return std::ranges::count(patient_id, disease) > 0;
}

int StageRow::starsFor(int seconds) const {
    // The shortest time is tested first, and each bound still counts. time[0] plays no part:
    // whatever is slower than time[1] gets one star.
    return seconds <= time[2] ? 3 : seconds <= time[1] ? 2 : 1;
}

StageRow::Prize StageRow::prize(int stars, int hospital_level, int stars_before) const {
    // Three stars earn the experience of two, so going from two to three adds none of it. There
    // must be at least one star, or the index below is out of range.
    const int paid = std::min(stars, 2);
    const auto takes = [](int level) { return HospitalLevelRow::get(level)->exp; };
    const std::int64_t then = reward.at(static_cast<std::size_t>(paid) - 1),
                       won = paid > stars_before ? then * takes(hospital_level) / takes(unlock) : 0;
    // Whoever takes longer than good players do has that from their patients. Who has outgrown it is done
    // sooner; the latest ones are worth the most.
    constexpr int outgrown_by = 15, longest_then = 360;
    // Exactly 15 levels above the unlock level isn't outgrown yet; 16 are.
    const bool is_outgrown = hospital_level - unlock > outgrown_by;
    // With 400 seconds for three stars, 500 are paid, or 360 once the stage is outgrown.
    const std::int64_t seconds = is_outgrown ? std::min(time[2], longest_then) : time[2] * 5 / 4;
    // Of that, each star adds a quarter: also when it was won before.
    const auto meanwhile = [seconds, quarters = 2 + stars](std::int64_t a_minute) {
        // One, two and three stars make 3, 4 and 5 quarters: at 60 a minute over 300 seconds, 225,
        // 300 and 375. Dividing last loses the least.
        return a_minute * seconds * quarters / (60 * 4);
    };
    const MissionPayRow& now = *MissionPayRow::get(hospital_level);
    return {.experience = rounded(won + meanwhile(now.minute_exp)),
            .coins = rounded(meanwhile(now.minute_money))};
}

int StageRow::patientFor(int draw) const {
    // r and p run in parallel: the slot drawn from the chances picks the kind of patient, and no
    // slot gives 0.
    const auto slot = drawSlot(r, draw);
    return slot ? p[*slot] : 0;
}

int StageRow::patientsAt(int hospital_level) const {
    // Tenths, rounded up: 21 patients at a level_index of 12 make 25.2, so 26 come.
    return (number * StageHardnessRow::of(hospital_level, unlock).level_index + 9) / 10;
}

const StageHardnessRow& StageHardnessRow::of(int hospital_level, int base_level) {
    const auto bands = all();
    // Relies on the rows being in ascending order, and on there being at least one. Level 23 for a
    // base of 10 is 13 above, so the third row; levels below the base take the first, and those
    // beyond the table the last.
    return bands[std::clamp((hospital_level - base_level) / 5, 0, int(bands.size()) - 1)];
}

const Hardships& hardshipsIn(int stage) {
    // Static, because the caller gets a reference into it. Whatever an entry doesn't name keeps
    // its default from Hardships.
    static constexpr struct {
        int stage;
        Hardships hardships;
    } stages[] = {{5, {.death_comes_for_each = true}},
                  {28, {.toilet_is_urgent = true}},
                  {31, {.have_traits = true}},
                  {34, {.talk_upsets = 10}},
                  {35, {.clumsy_tire = 100}},
                  {36, {.puddles = 2}},
                  {38, {.sheds_wool = 60}},
                  {39, {.fright_lasts = 20}}};
    static constexpr Hardships elsewhere;
    // Bound by reference: with a copy, the returned reference would dangle.
    for (const auto& [number, hardships] : stages) {
        if (number == stage) return hardships;
    }
    return elsewhere;
}
