#include <gtest/gtest.h>

#include "hospital/departures.h"
#include "hospital/diseases.h"
#include "hospital/hazards.h"
#include "hospital/litter.h"
#include "hospital/ways.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

constexpr int cold = 200001;

TEST(Trouble, StrangePatientsDisturbAHospitalAfterAWhile) {
    const struct {
        int disease, seconds;
        bool (*happens)(const std::vector<Happening>&);
    } cases[] = {
        {sleeper, 60, [](const auto& all) { return only<Trouble>(all).size() == 1; }},
        {ghost, 60,
         [](const auto& all) { return only<Trouble>(all).size() == 1 && only<Gone>(all).size() == 1; }},
        {villain, 90, [](const auto& all) { return !only<HazardChanged>(all).empty(); }},
        {mermaid, 70,
         [](const auto& all) { return only<LitterWanted>(all).front().pieces.front().t == puddle; }},
        {feverish, 110, [](const auto& all) { return only<Left>(all).back().reason == dead; }},
    };
    for (const auto& [disease, seconds, happens] : cases) {
        SmallHospital small;
        small.hospital.patient(small.patientAt(1, disease)).fever = 50;
        // Somebody to haunt, who has better things to do.
        small.hospital.people.find(small.patientAt(1, cold))->held = {Hold::act};
        EXPECT_TRUE(happens(small.pass(seconds))) << disease;
    }
}

TEST(Trouble, TheAlarmClockWakesASleeper) {
    SmallHospital small;
    const Id patient = small.patientAt(1, sleeper);
    small.pass(60);
    EXPECT_EQ(small.hospital.people.find(patient)->held.why, Hold::asleep);
    EXPECT_TRUE(wake(small.hospital, patient));
    EXPECT_FALSE(wake(small.hospital, patient));
    small.pass(3);
    EXPECT_FALSE(small.hospital.people.find(patient)->isHeld());
}

// Somebody walks five tiles over whatever lies on the third.
struct Walk : SmallHospital {
    Id patient = patientAt(1, cold);
    Tile start = hospital.people.find(patient)->walker.tile, third = start + Tile{0, -3};

    const Person& walk() {
        Person& person = *hospital.people.find(patient);
        TilePath way;
        for (int tile = 1; tile <= 5; ++tile) way.push_back(start + Tile{0, -tile});
        setOut(hospital, person, way);
        pass(2);
        return person;
    }
};

TEST(Trouble, AFireKillsAndAPuddleIsSlippery) {
    Walk burning;
    const Id fire = placeHazard(burning.hospital, Hazard::Kind::fire, burning.third);
    EXPECT_EQ(burning.walk().doing, Doing::dying);
    EXPECT_TRUE(clearHazard(burning.hospital, fire));
    EXPECT_FALSE(clearHazard(burning.hospital, fire));

    Walk slipping;
    placeLitter(slipping.hospital, puddle, slipping.third, Land::home);
    const Person& person = slipping.walk();
    EXPECT_EQ(person.held.why, Hold::slipped);
    EXPECT_EQ(person.walker.tile, slipping.third);
    slipping.pass(10);
    EXPECT_FALSE(person.isHeld());
}

TEST(Trouble, ACloudIsSmeltOnce) {
    Walk smelling;
    const int mood = smelling.hospital.patient(smelling.patient).needs.mood;
    placeHazard(smelling.hospital, Hazard::Kind::cloud, smelling.third);
    smelling.walk();
    EXPECT_EQ(smelling.hospital.patient(smelling.patient).needs.mood, mood - 20);
}

TEST(Trouble, WhoNeedsARoomThatIsntThereLeavesInTheEnd) {
    SmallHospital small;
    small.patientAt(8, cold);
    const auto left = only<Left>(small.pass(200));
    ASSERT_EQ(left.size(), 1u);
    EXPECT_EQ(left.front().reason, sent_away);
    EXPECT_EQ(left.front().log.fenxi, 7);
}

}  // namespace
