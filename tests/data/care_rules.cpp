/*
 * Pins down the care formulas: fees, treatment time, needed cure value, cure progress, arrivals
 * and drops. The game's own tables are loaded once for the whole suite, and each test then feeds
 * the functions a local list of cases and compares exact numbers. Many expected values are worked
 * out from table rows, so a change of game data can fail a test although the code is unchanged.
 * Where that matters, the test reads the figure from the row or asserts it first, so that a wrong
 * base is reported before the results built on it.
 */
#include "data/care_rules.h"

#include <gtest/gtest.h>

#include "data/stages.h"
#include "data/unions.h"

namespace {

class CareRules : public testing::Test {
 protected:
    // gtest runs this once before the first test of the suite. The tests dereference rows without
    // checking for null, so the tables must be in place by then.
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }

    // A member of staff who has nothing of their own but what a case gives.
    static EmployeeRow plain(int cure = 0, int speed = 0) {
        // Fields not named here keep their defaults, so whatever a case finds beyond the room's
        // own figures comes from cure, speed or the gear and conditions that it adds itself.
        return {.id = 11003, .image_id = 3000, .care_rate = cure, .speed_rate = speed};
    }
};

TEST_F(CareRules, AStepPaysByRoomDiseaseAndStaff) {
    // The two officers differ in special_type alone. That isolates its effect: in the same gear
    // one brings 275, five times the plain 55, and the other stays at 55.
    const EmployeeRow nobody = plain(), officer = {.type1 = 1, .special_type = 3},
                      other = {.type1 = 1, .special_type = 4};
    // Read from the table because the expected fee of the raised room is the level 0 fee plus this
    // amount.
    const int raised = RoomLevelRow::of(202, 5)->money;
    // The fields are room type, room level, disease, step and patient kind. Step 8 is the
    // treatment; the desk leaves step and kind at their defaults.
    const CareStep step = {202, 0, 202007, 8}, high = {202, 5, 202007, 8}, slow = {200, 0, 202007, 8, 300010},
                   desk = {99, 0, 202007};
    CareStep contest = step;
    contest.event = PatientEvent::tournament;
    // The fractions show when rounding happens. 42 x 1.3 is 54.6, which gives 55. With a buff of
    // 150 it is 81.9, so 82, whereas rounding first would lead to 82.5 and 83. With both buffs it
    // is 163.8, so 164 and not 3 x 55 = 165. A failed long treatment brings a fifth: 165 becomes
    // 33.
    const struct {
        const char* what;
        CareStep care;
        StaffMember staff;
        bool cured;
        Rate buffs;
        long long coins;
    } cases[] = {
        {"42 x 1.3, rounded up", step, {nobody}, true, {}, 55},
        {"rounded once, after the buffs", step, {nobody}, false, Rate(150), 82},
        {"buffs multiply", step, {nobody}, false, Rate(150) * Rate(200), 164},
        {"an officer who earns", step, {officer}, false, {}, 165},
        {"in full gear", step, {officer, 1, 10}, false, {}, 275},
        {"an officer of another kind", step, {other, 1, 10}, false, {}, 55},
        {"the room's level comes on top", high, {officer}, true, {}, 165 + raised},
        {"a long treatment", slow, {nobody}, true, {}, 165},
        {"which failed", slow, {nobody}, false, {}, 33},
        {"at the desk", desk, {nobody}, false, {}, 7},
        {"in a tournament", contest, {nobody}, true, {}, 0},
    };
    // The names are bound by position, so a field that is added to the struct or moved in it must
    // be moved here too.
    for (const auto& [what, care, staff, cured, buffs, coins] : cases)
        EXPECT_EQ(fee(care, staff, cured, buffs), coins) << what;
}

TEST_F(CareRules, EachStepHasItsRoom) {
    // Steps count from 1 through the rooms of the diagnosis, and 8 is the room that heals. Disease
    // 200001 has two diagnosis rooms, so step 3 gives 0, as do steps outside the range and an
    // unknown disease.
    const struct {
        int disease, step, room;
    } cases[] = {{200001, 1, 100}, {200001, 2, 101}, {200001, 3, 0}, {200001, 8, 200},
                 {200001, 0, 0},   {200001, 9, 0},   {1, 1, 0}};
    for (const auto& [disease, step, room] : cases)
        EXPECT_EQ(getTargetRoom(disease, step), room) << disease << ", " << step;
}

TEST_F(CareRules, ResearchOpensDiseases) {
    // 200001 opens with research 7002 and is still locked at 7001, so the boundary lies between
    // them. 200011 needs no research at all. The last case asks about 200001 in room 100, where it
    // is diagnosed: there the missing research locks nothing.
    const struct {
        int room, disease, research;
        bool locked;
    } cases[] = {{200, 200000, 7001, false}, {200, 200001, 7001, true}, {200, 200001, 7002, false},
                 {200, 200000, 0, true},     {200, 200011, 0, false},   {210, 210001, 0, true},
                 {100, 200001, 0, false}};
    for (const auto& [room, disease, research, locked] : cases)
        EXPECT_EQ(isDiseaseLocked(room, disease, research), locked) << disease << " by " << research;
}

// The speeds of staff and research are hundredths of a percent.
TEST_F(CareRules, WorkTakesLessTimeWithSpeedAndResearch) {
    // The seconds below are worked out from 30, so the test stops here if the table says
    // otherwise. The cloning time is taken as it comes, since its cases expect either the whole of
    // it or 0.
    const int base = RoomLevelRow::of(100, 0)->work_cd, clone = RoomLevelRow::of(210, 0)->work_cd;
    ASSERT_EQ(base, 30);
    ASSERT_EQ(RoomLevelRow::of(200, 0)->work_cd, 30);
    // 1500 is 15 percent, which turns 30 seconds into 25.5, and 10000 takes away the whole time.
    const EmployeeRow slow = plain(), fast = plain(0, 1500), flash = plain(0, 10000),
                      instant = {.special_type = 4}, guest = {.special_type = 11};
    const CareStep diagnosis = {100, 0, 200001, 1}, treatment = {200, 0, 200001, 8},
                   cloning = {210, 0, 210001, 8};
    // Speeds are added before they are applied: 15 percent of the member and 5 of the equipment
    // leave 24 seconds. A hidden illness is added at the end, 24 + 20 = 44. Buffs come before it
    // and drop the fraction: 50 and 90 percent make 0.45, which leaves 11 seconds, and the illness
    // of 10 makes 21. The officer who needs a second keeps it even with an illness of 30.
    const struct {
        const char* what;
        CareStep care;
        StaffMember staff;
        WorkConditions conditions;
        int seconds;
    } cases[] = {
        {"as the room says", diagnosis, {slow}, {}, 30},
        {"25.5, rounded up", diagnosis, {fast}, {}, 26},
        {"with equipment", diagnosis, {fast}, {.from_equipment = 500}, 24},
        {"with a hidden illness", diagnosis, {fast}, {.from_equipment = 500, .hidden_illness = 20}, 44},
        {"buffs round down, before the illness",
         diagnosis,
         {fast},
         {.hidden_illness = 10, .buffs = Rate(50) * Rate(90)},
         21},
        {"no time at all takes a second", diagnosis, {flash}, {}, 1},
        {"research of 5 percent", treatment, {fast}, {.research = 7003}, 24},
        {"without research, a statue doesn't help", treatment, {fast, 1, 0, true}, {}, 26},
        {"with research it does", treatment, {fast, 1, 0, true}, {.research = 7001}, 25},
        {"cloning knows no research", cloning, {slow}, {.research = 8003}, clone},
        {"nor a least time", cloning, {flash}, {}, 0},
        {"an officer who needs a second", diagnosis, {instant}, {.hidden_illness = 30}, 1},
        {"a guest without gear", diagnosis, {guest}, {}, 30},
        {"in full gear", diagnosis, {guest, 1, 10}, {}, 1},
        {"with the mark", diagnosis, {guest}, {.has_heal_mark = true}, 1},
    };
    for (const auto& [what, care, staff, conditions, seconds] : cases)
        EXPECT_EQ(calculateCd(care, staff, conditions), seconds) << what;

    // One copy is changed step by step, so the order of these lines matters: each check builds on
    // the fields set before it.
    CareStep patient = treatment;
    EXPECT_EQ(careCountdown(patient, 30, true), 7);
    patient.patient_kind = 300010;
    EXPECT_EQ(careCountdown(patient, 30, false), 150);
    // The patient kind that made 30 seconds into 150 is still set. The desk's 15 stay 15, so the
    // room decides before the kind does.
    patient.room_type = 99;
    EXPECT_EQ(careCountdown(patient, 15, false), 15);
}

TEST_F(CareRules, ContestsMakePatientsHarder) {
    // All fixed results below start from 110, so it is asserted first.
    const int cure_value = DiseaseRow::get(202003)->cure_value;
    ASSERT_EQ(cure_value, 110);
    const auto stage = StageRow::get(1);
    const auto& task = *UnionQuestRow::get(1);
    ASSERT_EQ(task.kind(), UnionQuestKind::patients);
    // Finds the first quest of a kind, so that the super cases don't depend on fixed ids. It gives
    // 0 if the table has none of that kind.
    const auto questOf = [](UnionQuestKind kind) {
        for (const auto& quest : UnionQuestRow::all()) {
            if (quest.kind() == kind) return quest.id;
        }
        return 0;
    };
    const PatientFlowRow& flow = *PatientFlowRow::get(8020);
    const auto quest = PatientEvent::union_quest;
    // Affixes are added before the reduction: 110 + 15 = 125, less 5 percent is 118.75, rounded up
    // to 119, and less 10 percent is 112.5, so 113. An outgrown stage adds a tenth, 121. Levels
    // are given relative to the stage's or the quest's own, so the cases survive a change of those
    // levels.
    const struct {
        const char* what;
        PatientEvent event;
        int level;
        Contest contest;
        int added, reduction, needed;
    } cases[] = {
        {"as it is", {}, 20, {}, 0, 0, 110},
        {"with affixes", {}, 20, {}, 15, 0, 125},
        {"made easier by 5 percent of 125", {}, 20, {}, 15, 1, 119},
        {"and by 10", {}, 20, {}, 15, 2, 113},
        {"in a stage of the own level", {}, stage->unlock, {.stage = 1}, 0, 0, 110},
        {"in one that was outgrown by 15 levels", {}, stage->unlock + 15, {.stage = 1}, 0, 0, 121},
        // Level index 12 counts 10 in a union's quest, 15 counts 13.
        {"a union's quest, 30 levels on", quest, task.level + 30, {.union_quest = 1}, 0, 0, 110},
        {"a union's quest, 15 levels on", quest, task.level + 15, {.union_quest = 1}, 0, 0, 121},
        {"a union's quest, 75 levels on", quest, task.level + 75, {.union_quest = 1}, 0, 0, 143},
        {"which others don't know", {}, task.level + 75, {.union_quest = 1}, 0, 0, 110},
        {"super patients",
         quest,
         20,
         {.union_quest = questOf(UnionQuestKind::super_cure)},
         0,
         0,
         flow.union_cure_value},
        {"super affixes",
         quest,
         20,
         {.union_quest = questOf(UnionQuestKind::super_affix)},
         0,
         0,
         flow.union_trait_cure_value},
        {"the second door", PatientEvent::tournament, 20, {.tournament_door = 2}, 0, 0, 133},
        {"no tournament", PatientEvent::tournament, 20, {}, 0, 0, 110},
    };
    // The second door raises the value twice by this percentage: 110 becomes 121, then 133.1, and
    // 133 is expected.
    ASSERT_EQ(flow.tournament_cure_percent, 110);
    for (const auto& [what, event, level, contest, added, reduction, needed] : cases)
        EXPECT_EQ(neededCureValue(202003, event, level, contest, added, reduction), needed) << what;
}

TEST_F(CareRules, EveryStepBringsThePatientFurther) {
    // Gives the same care rate of 41 as the plain nurse, so a different result comes from the
    // skill alone.
    const auto skilled = [](StaffSkill skill) {
        EmployeeRow kind = plain(41);
        kind.special_type = static_cast<int>(skill);
        return kind;
    };
    const EmployeeRow nurse = plain(41), helper = skilled(StaffSkill::odd_cases),
                      needles = skilled(StaffSkill::silver_needles),
                      chemist = skilled(StaffSkill::guardian_light);
    const int ability = RoomLevelRow::of(202, 5)->ability;
    // Steps 1 and 8 tell diagnosis from treatment. That decides whether resistance counts: 30
    // percent of 41 leaves 12 in the treatment, while the diagnosis keeps 41.
    const CareStep diagnosis = {100, 0, 202003, 1}, treatment = {202, 0, 202003, 8},
                   high = {202, 5, 202003, 8}, pharmacy = {200, 0, 200001, 8},
                   acupuncture = {206, 0, 206000, 8}, easy = {200, 0, 200010, 8};
    CareStep emergency = diagnosis, marked = diagnosis;
    emergency.event = PatientEvent::emergency;
    marked.has_affixes = true;
    // The rate drops fractions and the percentage is rounded to the nearest, halves upwards: 41 x
    // 1.5 = 61.5 gives 61, and 61 of 200 is 30.5, so 31 percent. The + 5 before the division by 10
    // does the same for a need of 1000.
    const struct {
        const char* what;
        CareStep care;
        StaffMember staff;
        CureConditions conditions;
        CureProgress progress;
    } cases[] = {
        {"by the member's ability", diagnosis, {nurse}, {.needed = 200}, {41, 21}},
        {"on top of what there is", diagnosis, {nurse}, {.rate = 50, .needed = 200}, {91, 46}},
        {"never further than needed", diagnosis, {nurse}, {.rate = 180, .needed = 200}, {200, 100}},
        {"with equipment and the room",
         high,
         {nurse},
         {.needed = 1000, .from_equipment = 9},
         {50 + ability, (50 + ability + 5) / 10}},
        {"buffs drop fractions", diagnosis, {nurse}, {.needed = 200, .buffs = Rate(150)}, {61, 31}},
        {"a bonus", diagnosis, {nurse}, {.needed = 200, .bonus = 20}, {61, 31}},
        {"a bonus of 1 is none", diagnosis, {nurse}, {.needed = 200, .bonus = 1}, {41, 21}},
        {"resistance", treatment, {nurse}, {.needed = 200, .resistance = Rate(30)}, {12, 6}},
        {"which diagnosis doesn't meet",
         diagnosis,
         {nurse},
         {.needed = 200, .resistance = Rate(30)},
         {41, 21}},
        {"a miracle",
         treatment,
         {nurse},
         {.needed = 200, .resistance = Rate(30), .is_miracle = true},
         {200, 100}},
        {"an easy one", easy, {nurse}, {.needed = 430}, {205, 48}},
        {"odd cases with ordinary patients", diagnosis, {helper}, {.needed = 200}, {41, 21}},
        {"with emergencies", emergency, {helper}, {.needed = 200}, {61, 31}},
        {"with affixes, in full gear", marked, {helper, 1, 10}, {.needed = 200}, {65, 33}},
        {"needles at home", acupuncture, {needles}, {.needed = 200}, {65, 33}},
        {"elsewhere", treatment, {needles}, {.needed = 200}, {41, 21}},
        {"the guardian at home", pharmacy, {chemist}, {.needed = 200}, {49, 25}},
    };
    for (const auto& [what, care, staff, conditions, progress] : cases) {
        const CureProgress found = calculateRate(care, staff, conditions);
        EXPECT_EQ(found, progress) << what << ": " << found.rate << ", " << found.percent << " %";
    }
    // A draw equal to the percentage still succeeds, one above it fails.
    const CureProgress third = {74, 37};
    EXPECT_TRUE(third.succeeds(37) && !third.succeeds(38) && !third.isComplete());
}

TEST_F(CareRules, PatientsComeInTheirTime) {
    // 55 percent of 8 is 4.4, which gives 4. The second call would come to 0.275 and is kept at 1,
    // so the period doesn't drop to 0.
    EXPECT_EQ(arrivalPeriod(8, Rate(55)), 4);
    EXPECT_EQ(arrivalPeriod(1, Rate(55) * Rate(50)), 1);

    // At level 1: up to 5 levels 85 %, up to 10 levels 15 %, then nothing.
    const std::vector<OpenPatient> kinds = {{1, 0}, {2, 5}, {3, 6}, {4, 60}, {5, 95}};
    // The third argument is the draw. 85 still belongs to the first band, 86 to the second. When
    // the drawn band has no kinds, the first one is used instead; kinds beyond both bands leave
    // the result empty.
    EXPECT_EQ(arrivingKinds(1, kinds, 85), (std::vector{1, 2}));
    EXPECT_EQ(arrivingKinds(1, kinds, 86), std::vector{3});
    EXPECT_EQ(arrivingKinds(1, {{1, 0}, {2, 5}}, 100), (std::vector{1, 2})) << "nobody in the second band";
    EXPECT_TRUE(arrivingKinds(1, {{4, 60}}, 100).empty());

    // The last argument is the draw: 45 is still the first slot, 46 the second. With only one slot
    // open, the same 46 hits nobody and gives 0 instead of falling back to the first.
    EXPECT_EQ(drawKind(2, 25, 45), 300000);
    EXPECT_EQ(drawKind(2, 25, 46), 300001);
    EXPECT_EQ(drawKind(2, 25, 100), 300600);
    EXPECT_EQ(drawKind(2, 1, 46), 0) << "only the first slot";
}

TEST_F(CareRules, ACureMayDropSomething) {
    // One disease drops a card and the other a piece of equipment. Buffs raise the first chance
    // and leave the second as the table has it.
    const int card = 202007, equipment = 202003;
    const int rate = DiseaseRow::get(card)->drop_rate;
    // Adding 9 before dividing by 10 rounds up in whole numbers: 41 gives 5, 40 gives 4.
    const int in_stage = (rate * DiseaseRow::get(card)->drop_index + 9) / 10;
    EXPECT_EQ(dropChance(card, false), rate);
    EXPECT_EQ(dropChance(card, false, Rate(200)), rate * 2);
    EXPECT_EQ(dropChance(card, true), in_stage);
    EXPECT_EQ(dropChance(equipment, false, Rate(200)), DiseaseRow::get(equipment)->drop_rate);
    EXPECT_EQ(dropChance(200006, false), 0) << "nothing to drop";
    EXPECT_EQ(litterCap(1), 2);
}

}  // namespace
