/*
 * Works out an inspector's score from the state of the hospital. lookAround() grades plants,
 * warmth, dirt and idle patients by table rows, blame() adds a single fault, and both go through
 * add(). result() and verdict() then read the sum.
 */
#include "app/visitors/inspection.h"

#include <algorithm>

#include "data/life_rules.h"
#include "data/visitors.h"
#include "hospital/visitors.h"

namespace {

const InspectionCriterionRow& rowOf(Criterion criterion) {
    constexpr int first_row = 1000;
    // Criterion 3 has row 1003. The row is used unchecked, so each criterion needs one.
    return *InspectionCriterionRow::get(first_row + static_cast<int>(criterion));
}

// What so many of something bad come to.
int judge(Criterion criterion, int number) {
    const InspectionCriterionRow& row = rowOf(criterion);
    // Searches downwards for the highest bound that is reached: with bounds 0, 5 and 10, the
    // number 7 falls into band 1. The bounds must ascend, and a number below the first still gets
    // band 0.
    std::size_t band = row.min_data.size() - 1;
    while (band > 0 && number < row.min_data[band]) --band;
    return row.data_add_num[band];
}

// The environment board has graded it already.
int judge(Criterion criterion, const ComfortGrade& comfort) {
    // Grades begin at 1, the list at 0.
    return rowOf(criterion).data_add_num[static_cast<std::size_t>(comfort.grade - 1)];
}

}  // namespace

void Inspection::add(Criterion criterion, int tenths) {
    score += tenths;
    // Added to both, so the changes explain the score.
    changes[static_cast<std::size_t>(criterion)] += tenths;
}

void Inspection::blame(Criterion criterion) {
    add(criterion, rowOf(criterion).data_add_num.front());
}

void Inspection::lookAround(const hospital::Hospital& hospital) {
    const int patients = hospital.patientCount();
    int droppings = 0;
    // Of 20 pieces, 6 with t 0 make 6 droppings and leave 14 as litter.
    for (const hospital::Litter& litter : hospital.litter) droppings += litter.t == 0;
    const int litter = static_cast<int>(hospital.litter.size()) - droppings;
    const hospital::Conditions& now = hospital.conditions;
    add(Criterion::plants, judge(Criterion::plants, gradeOf(Comforts::plants, now.plants, patients)));
    add(Criterion::warmth, judge(Criterion::warmth, gradeOf(Comforts::heating, now.heaters, patients)));
    add(Criterion::droppings, judge(Criterion::droppings, droppings));
    add(Criterion::litter, judge(Criterion::litter, litter));
    add(Criterion::idle_patients,
        judge(Criterion::idle_patients, static_cast<int>(idlePatients(hospital).size())));
}

int Inspection::result() const {
    // Only the answer is limited; the score itself may lie outside.
    return std::clamp(score, 0, best);
}

const VerdictRow& Inspection::verdict() const {
    const auto rows = VerdictRow::all();
    // The first row reached wins, so they must run from the highest bound down: with 80, 50 and 0,
    // a result of 60 gets the second. If none is reached, the last one holds.
    const auto reached =
        std::ranges::find_if(rows, [this](const VerdictRow& row) { return result() >= row.happy_min; });
    return reached == rows.end() ? rows.back() : *reached;
}
