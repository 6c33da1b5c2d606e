/*
 * Pins down the numbers that rule daily life in the hospital: how surroundings wear on patients,
 * why they leave, and how long resting, cleaning, walking and the pauses between toilet visits
 * take. Each test runs a table of inputs and exact results through free functions that read the
 * loaded data tables. Many rows sit on both sides of a limit, so a changed row in the data fails
 * here as well as a changed formula.
 */
#include "data/life_rules.h"

#include <gtest/gtest.h>

namespace {

class LifeRules : public testing::Test {
 protected:
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }
};

// A hundred patients, so that points are counted as they are. Where nothing is wrong, only waiting takes a
// point of mood and two of drink.
TEST_F(LifeRules, PatientsSufferFromWhatIsAroundThem) {
    const Surroundings good = {.patients = 100, .plants = 50, .heating = 36};
    // Changes a copy, so each variant differs from the good hospital only in what its lambda sets.
    const auto with = [&](auto change) {
        Surroundings changed = good;
        change(changed);
        return changed;
    };
    const auto bare = with([](Surroundings& s) { s.plants = s.heating = 0; });
    const auto lush = with([](Surroundings& s) { s.plants = 110, s.heating = 90; });
    const auto dirty = with([](Surroundings& s) { s.litter = 36, s.droppings = 1; });
    const auto filthy = with([](Surroundings& s) { s.litter = 301, s.droppings = 60; });
    // Of 34 droppings the stage forgives 5; the 29 left still cost one point of mood.
    const auto stage = with([](Surroundings& s) { s.droppings = 29 + 5, s.stage_droppings = 5; });
    const auto greener = with([](Surroundings& s) { s.stage_plants = 1, s.stage_heating = 1; });
    const Needs well = {50, 50, 50};
    // Complaints hold the mood lost for each reason, gains are not listed. The irritated patient
    // goes from 50 to 48: 1 for waiting and 6 for irritation off, 2 for cheer and 3 for comfort
    // on. Needs stop at their ends: drink 1 stays 1 in the thirsty row, where two points would go
    // below zero. At mood 0 waiting is no longer noted, though litter is.
    const struct {
        const char* what;
        Needs before;
        Temper temper;
        Surroundings around;
        Needs after;
        Complaints complaints;
    } cases[] = {
        {"a good hospital", well, {}, good, {49, 50, 48}, {.waiting = 1}},
        {"a bare one", well, {}, bare, {47, 47, 48}, {.plants = 2, .waiting = 1}},
        {"a lush one", well, {}, lush, {50, 51, 48}, {.waiting = 1}},
        {"litter and droppings", well, {}, dirty, {46, 50, 48}, {.litter = 3, .waiting = 1}},
        {"more litter than is counted", well, {}, filthy, {46, 50, 48}, {.litter = 3, .waiting = 1}},
        {"a stage that forgives droppings", well, {}, stage, {48, 50, 48}, {.litter = 1, .waiting = 1}},
        {"a stage that asks for more", well, {}, greener, {48, 48, 48}, {.plants = 1, .waiting = 1}},
        {"somebody touchy", well, {.disease = 208008}, dirty, {42, 50, 48}, {.litter = 6, .waiting = 2}},
        {"lovesick", well, {.disease = 200001}, good, {48, 50, 48}, {.waiting = 2}},
        {"parched", well, {.kind = 307300}, good, {49, 50, 45}, {.waiting = 1}},
        {"irritated, cheered and comforted",
         well,
         {.irritation = 6, .cheer = 2, .comfort = 3},
         good,
         {48, 50, 48},
         {.waiting = 1, .irritation = 6}},
        {"under treatment", well, {.is_treated = true}, good, {49, 50, 48}, {.treatment = 1}},
        {"cared for: cut to 100 before waiting counts",
         {99, 50, 50},
         {.is_cared = true},
         good,
         {99, 50, 48},
         {.waiting = 1}},
        {"cold and thirsty", {50, 10, 1}, {}, good, {44, 10, 1}, {.thirst = 3, .cold = 2, .waiting = 1}},
        {"as cold as can be", {50, 0, 50}, {}, bare, {45, 0, 48}, {.plants = 2, .cold = 2, .waiting = 1}},
        {"warm and refreshed", {50, 90, 92}, {}, good, {56, 90, 90}, {.waiting = 1}},
        {"unhappy already", {0, 50, 50}, {}, dirty, {0, 50, 48}, {.litter = 3}},
    };
    for (const auto& [what, before, temper, around, after, expected] : cases) {
        Needs needs = before;
        Complaints complaints;
        applySurroundings(needs, complaints, temper, around);
        EXPECT_EQ(needs, after) << what << ": " << needs.mood << ", " << needs.warmth << ", " << needs.drink;
        EXPECT_EQ(complaints, expected) << what;
    }
}

TEST_F(LifeRules, OneReasonIsNamedForLeaving) {
    // The first four reasons are tried in order, each with a limit of its own: 36 for litter, 26
    // for plants, 14 for thirst and for cold. So litter at 36 wins over plants at 90, and at 35 it
    // is passed over. When none reaches its limit, the largest of waiting, treatment and
    // irritation is named.
    const struct {
        Complaints complaints;
        LeaveReason reason;
    } cases[] = {
        {{.litter = 36, .plants = 90}, LeaveReason::litter},
        {{.litter = 35, .plants = 26, .thirst = 50}, LeaveReason::plants},
        {{.plants = 25, .thirst = 14, .cold = 50}, LeaveReason::thirst},
        {{.thirst = 13, .cold = 14}, LeaveReason::cold},
        {{.cold = 13, .waiting = 1}, LeaveReason::waiting},
        {{.waiting = 5, .treatment = 6, .irritation = 5}, LeaveReason::treatment},
        {{.waiting = 5, .treatment = 6, .irritation = 7}, LeaveReason::irritation},
    };
    for (const auto& [complaints, reason] : cases) EXPECT_EQ(leaveReason(complaints), reason);
}

TEST_F(LifeRules, MorePatientsDropMore) {
    // 25 and 26 are the two sides of a step. 301 patients are past the last band, and the result
    // falls to 0 instead of staying at 11.
    const std::pair<int, int> litter[] = {{0, 0}, {1, 2}, {25, 2}, {26, 3}, {81, 11}, {301, 0}};
    for (const auto& [patients, pieces] : litter) EXPECT_EQ(bandOf(9006, patients), pieces) << patients;
}

// The need that is furthest from full decides. From 20 to 100 are 80 points, at 5 in 10 seconds
// that is 160 seconds; the other need would be done after 40.
TEST_F(LifeRules, RestsLastUntilEverythingIsFull) {
    // A new rest room gives 5 of each in 10 seconds, a new intensive care 10.
    EXPECT_EQ(restTime({20, 80}, {100, 100}, 0), 160);
    EXPECT_EQ(restTime({100, 80}, {100, 100}, 0), 40);
    // More than full counts as full and gives no negative time.
    EXPECT_EQ(restTime({120, 100}, {100, 100}, 0), 0);
    // The lowest of the three is 35, so 65 points are missing, at one a second.
    EXPECT_EQ(icuTime({90, 35, 60}, 0), 65);
    // Sitting takes 5 seconds for each point below 100: 60 points are 300 seconds.
    EXPECT_EQ(sitTime(40), 300);
    EXPECT_EQ(sitTime(99), 5);
}

TEST_F(LifeRules, SweepingFollowsWorkSpeed) {
    const EmployeeRow cleaner = {.tp = 3}, officer = {.tp = 3, .type1 = 1, .special_type = 4};
    // Speed counts in ten-thousandths: 2500 takes a quarter off 18 seconds, and 13.5 becomes 14.
    // At 12000 the result is 1 second, not a negative time.
    const std::pair<int, int> times[] = {{0, 18}, {2500, 14}, {10000, 0}, {12000, 1}};
    for (const auto& [speed, seconds] : times) EXPECT_EQ(cleaningTime({cleaner}, speed), seconds) << speed;
    // Same tp as the cleaner; type1 and special_type alone bring it down to 1 second at the
    // default speed.
    EXPECT_EQ(cleaningTime({officer}), 1);
}

TEST_F(LifeRules, ToiletsAreNeededLessOftenInABigHospital) {
    // Both pauses start from 420 seconds and grow by level. At level 15 the first is a tenth
    // longer, 462, and later ones three tenths, 546; at level 86 they are five and nine tenths
    // longer.
    const struct {
        int level, first, later;
    } cases[] = {{14, 420, 420}, {15, 462, 546}, {26, 504, 630},
                 {35, 546, 714}, {56, 588, 756}, {86, 630, 798}};
    for (const auto& [level, first, later] : cases) {
        EXPECT_EQ(firstToiletPause(level), first) << level;
        EXPECT_EQ(toiletPause(level), later) << level;
    }
    EXPECT_EQ(firstToiletPause(15, true), 176);
}

TEST_F(LifeRules, AStepTakesWholeSixtiethsOfASecond) {
    // The usual step of 24 is scaled in percent and rounded up: 70 percent gives 16.8, so 17. A
    // saving is taken off instead, so 30 saved also gives 17. Nothing goes below 9: a pace of 30
    // percent would be 7.2. With wool the own pace of 200 replaces the hospital's 50, hence 48 and
    // not 24.
    const struct {
        const char* what;
        Pace pace;
        int steps;
    } cases[] = {
        {"as usual", {}, 24},
        {"in the tutorial", {.hospital = Rate(50)}, 12},
        {"rounded up", {.hospital = Rate(70)}, 17},
        {"in a hurry", {.own = 30}, 9},
        {"in wool, whatever the hospital does", {.hospital = Rate(50), .own = 200}, 48},
        {"slow on their feet", {.disease = 201009}, 39},
        {"with the activity", {.saved = 30}, 17},
        {"never too fast to see", {.hospital = Rate(50), .saved = 50}, 9},
    };
    for (const auto& [what, pace, steps] : cases) EXPECT_EQ(stepTime(pace), steps) << what;
}

TEST_F(LifeRules, TheBoardGradesWhatThereIsForAHundredPatients) {
    // What counts is points for a hundred patients. 8 plants for 40 are 20, grade 2, and 12 more
    // make 50, where the next grade begins. For 43 patients the same 8 are below 20, and one more
    // is enough. With no patients a single point already earns grade 4.
    const struct {
        Comforts what;
        int points, patients, grade, missing;
    } cases[] = {
        {Comforts::plants, 0, 0, 1, 1},  {Comforts::plants, 1, 0, 4, 0},    {Comforts::plants, 8, 40, 2, 12},
        {Comforts::plants, 8, 43, 1, 1}, {Comforts::heating, 36, 40, 4, 0}, {Comforts::heating, 14, 40, 2, 1},
        {Comforts::heating, 0, 3, 1, 1},
    };
    for (const auto& [what, points, patients, grade, missing] : cases) {
        const ComfortGrade found = gradeOf(what, points, patients);
        EXPECT_EQ(found.grade, grade) << points << " for " << patients;
        EXPECT_EQ(found.missing, missing) << points << " for " << patients;
        // Adding what is missing has to lift the grade. At grade 4 nothing is missing and the
        // grade stays, so both sides of the comparison are false.
        const ComfortGrade then = gradeOf(what, points + missing, patients);
        EXPECT_EQ(then.grade > grade, missing > 0) << points << " for " << patients;
    }
}

}  // namespace
