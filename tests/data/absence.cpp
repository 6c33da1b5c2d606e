/*
 * Checks what an absence is worth: how many patients came, what doubling costs, and what an
 * unattended hospital earns with them. Expected numbers are mostly derived from the loaded tables
 * or from comparing two hospitals that differ in one respect, so many changes to the tables leave
 * them valid.
 */
#include "data/absence.h"

#include <gtest/gtest.h>

#include "data/patients.h"

namespace {

constexpr int minute = 60, day = 86400;

class AbsenceRules : public testing::Test {
 protected:
    // Runs once before the first test; the rows that the tests look up come from here.
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }
};

TEST_F(AbsenceRules, BringsTheDaysPatientsForTwoDaysAtMost) {
    const int cap = PatientFlowRow::of(1)->cap, many = 10 * cap;
    // Patients come by the hour up to one cap, and a second cap is added only past two full days.
    // `left` limits one of these: with 0 left, two days and a second still bring one cap.
    const struct {
        std::int64_t seconds;
        int left, patients;
    } cases[] = {
        {-day, many, 0},      {59, many, 0},        {60 * minute, many, cap / 24}, {day, many, cap},
        {day + 1, many, cap}, {2 * day, many, cap}, {2 * day + 1, many, 2 * cap},  {30 * day, many, 2 * cap},
        {day, 5, 5},          {day, -1, 0},         {2 * day + 1, 0, cap}};
    for (const auto& [seconds, left, patients] : cases)
        EXPECT_EQ(patientsDuring({1, seconds, 1, left}), patients) << seconds << " " << left;
    EXPECT_EQ(patientsDuring({1, day, 9999, many}), 0);
}

// Two gems for each 15 patients begun: 250 make 17 parts, so 34. At 556 that would be 76, but two
// days' worth costs 75 at most. The 31 beyond it make three parts, so 6 more.
TEST_F(AbsenceRules, IsDoubledForTwoGemsAFewPatients) {
    for (const auto& [patients, gems] :
         {std::pair{0, 0}, {1, 2}, {15, 2}, {16, 4}, {250, 34}, {555, 74}, {556, 75}})
        EXPECT_EQ(doublingPrice(patients, 20), gems) << patients;
    // Nobody gathers a month of them, and has it all twice for the price of a night.
    const int two_days = 2 * PatientFlowRow::of(20)->cap;
    EXPECT_EQ(doublingPrice(two_days, 20), 75);
    EXPECT_EQ(doublingPrice(15 * two_days, 20), 15 * 75);
    EXPECT_EQ(doublingPrice(two_days + 31, 20), 75 + 6) << "a short absence that waited beside a long one";
}

// At level 2 two kinds come most, with 45 of a hundred each, and one disease with each.
TEST_F(AbsenceRules, PaysForWhatTheHospitalCanDo) {
    constexpr int lesson = 90;
    const auto earn = [&](std::map<int, int> rooms, std::set<int> professions, int rate, int seconds = day) {
        const Absence absence = {1, seconds, 2, 100000};
        UnattendedHospital hospital = {std::move(rooms), std::move(professions), {}, lesson};
        // Every disease gets the same rate, so 0 and 100 leave no luck in who is cured.
        for (const auto& disease : DiseaseRow::all()) hospital.cure_rates[disease.id] = rate;
        return earnedDuring(absence, hospital);
    };
    const std::map<int, int> both = {{100, 0}, {101, 0}, {200, 0}};
    const Earnings all = earn(both, {1, 2}, 100), none = earn(both, {1, 2}, 0),
                   no_pharmacy = earn({{100, 0}}, {1, 2}, 100), nobody = earn(both, {}, 100);
    EXPECT_EQ(all.came, PatientFlowRow::of(2)->cap);
    EXPECT_EQ(all.cured, all.came);
    EXPECT_EQ(none.cured, 0);
    EXPECT_EQ(no_pharmacy.cured, 0);
    EXPECT_GT(all.money, none.money);
    EXPECT_GT(none.money, 0) << "the diagnosis is paid";
    EXPECT_EQ(nobody.money, 0);
    EXPECT_EQ(nobody.came, all.came);
    EXPECT_GT(earn({{100, 5}, {101, 5}, {200, 5}}, {1, 2}, 100).money, all.money) << "better rooms";
    const Earnings night = earn(both, {1, 2}, 100, day / 3);
    EXPECT_EQ(night.experience, night.cured * lesson / 3);
    // Three times the hours may change the money by only 5 percent, although patients keep coming
    // until the day is full.
    EXPECT_NEAR(all.money, night.money, 0.05 * static_cast<double>(night.money))
        << "a day brings no more than a night";
    for (const auto& [thing, number] : all.things) EXPECT_LE(number, 4);

    // The same absence, the same luck; and nothing is lost on the way.
    EXPECT_EQ(earn(both, {1, 2}, 50).record(), earn(both, {1, 2}, 50).record());
    // Reading a record back and writing it again must give the same record.
    EXPECT_EQ(Earnings::of(all.record()).record(), all.record());
}

}  // namespace
