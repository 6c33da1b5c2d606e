/*
 * Tests conditions that tie rows of several tables together. Patients may only come once the rooms
 * and the research for their disease are open, research may only grow until it covers what its
 * room heals, and devices for sale have to fill their places. The fixture loads the shipped tables
 * before each test, and the bodies follow ids from one table to the next. Many of those lookups
 * are dereferenced at once, so they rely on the ids being there.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "data/devices.h"
#include "data/patients.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/visitors.h"

// Rules that the shipped rows keep with each other, which no single column can tell.

namespace {

class Rules : public testing::Test {
 protected:
    Rules() { loadTables(GAME_RESOURCES "/data"); }
};

TEST_F(Rules, PatientsComeOnlyWhenTheyCanBeTreated) {
    for (const vexa_table_patient& patient : vexa_table_patient::get_all_data()) {
        const vexa_table_disease& disease = *vexa_table_disease::get_data(patient.disease);
        // The rooms of a patient in order, with the treatment room last. A 0 marks an unused step
        // and is skipped before the lookup, as it has no room to compare.
        std::vector<int> route(disease.lv.begin(), disease.lv.end());
        route.push_back(disease.heal);
        for (const int room_type : route) {
            EXPECT_TRUE(!room_type ||
                        vexa_table_build::get_data(room_type)->unlock_lv <= patient.unlock_level)
                << "patient " << patient.id << " needs room " << room_type;
        }
        // One row has to meet all three conditions together: it belongs to the treating room, is
        // open at the patient's level and lists the disease. Two rows that each meet a part don't
        // count.
        const bool is_open =
            std::ranges::any_of(vexa_table_tech::get_all_data(), [&](const vexa_table_tech& tech) {
                return tech.room_type == disease.heal && tech.unlock_lv <= patient.unlock_level &&
                       std::ranges::count(tech.disease_all, disease.id);
            });
        EXPECT_TRUE(is_open) << "no research opens disease " << disease.id << " for patient " << patient.id;
    }
}

TEST_F(Rules, EachLevelOpensItsPatientsAndNoneThatComeByThemselves) {
    const auto first = initPatient(1), later = initPatient(30);
    ASSERT_FALSE(first.empty());
    EXPECT_GT(later.size(), first.size());
    for (const OpenPatient& patient : first) {
        // p is the given level minus the one that unlocks the patient, so a patient of level 1 has
        // 0 at level 1. A negative value would mean that somebody came too early.
        EXPECT_EQ(patient.p, 1 - vexa_table_patient::get_data(patient.id)->unlock_level);
        EXPECT_GE(patient.p, 0);
    }
    // The level is set high so that it isn't what keeps this patient out.
    EXPECT_TRUE(std::ranges::none_of(initPatient(500), [](const auto& open) { return open.id == 300011; }));
}

TEST_F(Rules, ResearchOnlyAddsAndEndsWithEveryDiseaseOfItsRoom) {
    for (const vexa_table_tech& tech : vexa_table_tech::get_all_data()) {
        const std::set<int> now(tech.disease_all.begin(), tech.disease_all.end());
        // Stages of a room's research have consecutive ids, and a missing id ends the chain. With
        // {1, 2} now and {3, 0} unlocked next, the next row must list exactly {1, 2, 3}; the 0 is
        // an unused place and is taken out again.
        if (const vexa_table_tech* next = vexa_table_tech::get_data(tech.id + 1)) {
            std::set<int> expected = now;
            for (const int added : next->unlock_disease) expected.insert(added);
            expected.erase(0);
            EXPECT_EQ(std::set<int>(next->disease_all.begin(), next->disease_all.end()), expected)
                << next->id;
            EXPECT_LE(tech.unlock_lv, next->unlock_lv) << next->id;
        } else {
            // This is the last stage, so a disease that the room heals and that is still missing
            // here could never be researched.
            for (const vexa_table_disease& disease : vexa_table_disease::get_all_data()) {
                EXPECT_TRUE(disease.heal != tech.room_type || now.contains(disease.id))
                    << tech.id << " lacks " << disease.id;
            }
        }
    }
}

// The build menu reads the devices of a tab by their places, up to the first gap.
TEST_F(Rules, DevicesForSaleStandWithoutGaps) {
    std::set<int> places;
    for (const vexa_table_shop& device : vexa_table_shop::get_all_data()) {
        // insert tells whether the place was still free. Devices with tp 0 are let through before
        // it and take no place.
        const bool is_free = !device.tp || places.insert(device.order).second;
        EXPECT_TRUE(is_free) << "two devices at place " << device.order;
        EXPECT_TRUE(!device.cost || device.time) << device.id << " costs repairs but never breaks";
    }
    // With distinct places from 0 on, the highest plus one equals their number only if none is
    // left out: 0, 1, 2 gives 3 for three places, but 0, 1, 3 gives 4.
    EXPECT_EQ(*places.rbegin() + 1, static_cast<int>(places.size()));
}

}  // namespace
