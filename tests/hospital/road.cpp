/*
 * Plays whole visits in a hospital with three staffed rooms and judges them by their traces. The
 * first test follows one patient through the happenings that pass() returns; the second lets
 * arrivals run for 600 seconds and compares checksums. The constructor fixes the order of building
 * and hiring, so runs differ by their seed alone.
 */
#include <gtest/gtest.h>

#include "hospital/care.h"
#include "hospital/sources.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

// A desk, a diagnosis room and a pharmacy, staffed.
struct FirstHospital : SmallHospital {
    explicit FirstHospital(std::uint64_t seed = 1) : SmallHospital(seed) {
        hire(Kind::nurse, build(99, {31, 50}));
        hire(Kind::doctor, build(100, {20, 30}));
        hire(Kind::nurse, build(200, {36, 30}));
    }
};

TEST(Road, APatientIsReceivedExaminedTreatedAndGoesHomeCured) {
    FirstHospital first;
    const Id patient = addPatient(first.hospital, {.model = 300000});
    ASSERT_TRUE(patient);
    const auto happened = first.pass(240);

    const auto steps = only<StepDone>(happened);
    // ASSERT stops the test here, since steps[0], steps[1] and back() need entries to read.
    ASSERT_GE(steps.size(), 3u);
    EXPECT_EQ(steps[0].p1, 0);
    EXPECT_EQ(steps[1].p1, 1);
    EXPECT_EQ(steps.back().p1, 8);
    for (const StepDone& step : steps) EXPECT_TRUE(step.fee > 0 || step.failed) << step.p1;
    ASSERT_EQ(only<Left>(happened).size(), 1u);
    ASSERT_EQ(only<Gone>(happened).size(), 1u);
    EXPECT_FALSE(first.hospital.people.find(patient));
    EXPECT_EQ(only<RowChanged>(happened).back().what, RowChanged::What::removed) << "or it would come back";
}

TEST(Road, TheSameSeedEndsInTheSameHospital) {
    std::vector<std::uint64_t> sums;
    for (const int seed : {7, 7, 8}) {
        FirstHospital first(static_cast<std::uint64_t>(seed));
        openArrivals(first.hospital, Hospital::normal);
        first.pass(600);
        sums.push_back(first.hospital.checksum());
    }
    EXPECT_EQ(sums[0], sums[1]);
    // Seeds 7 and 8 must part, or a constant checksum would pass too.
    EXPECT_NE(sums[0], sums[2]);
}

}  // namespace
