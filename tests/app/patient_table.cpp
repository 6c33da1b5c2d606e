/*
 * Checks that the record of a patient outlives the hospital it was in. A patient is kept with its
 * id and room, and restore() then brings it into a new Hospital and reports it through a callback.
 * Some tests use a second table with a short life, because contest patients are stored when a
 * table goes.
 */
#include "app/people/patient_table.h"

#include "app/app.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/table.h"
#include "game.h"
#include "hospital/arrivals.h"

namespace {

using hospital::Hospital;
using hospital::Patient;

struct PatientTableTest : GameTest {
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }

    // Those who are back in a new hospital.
    std::vector<Patient> restored() {
        Hospital next(ground, walkways, 1);
        std::vector<Patient> patients;
        // The new hospital ends with this function, so the records are copied out. The callback
        // also fails the test if anybody but p1 comes back.
        table.restore(next, [&](hospital::Id who, const std::string& id, const std::string& room) {
            EXPECT_EQ(id, "p1");
            EXPECT_EQ(room, "r7");
            patients.push_back(next.patient(who));
        });
        return patients;
    }

    Tiles ground;
    Walkways walkways;
    PatientTable table;
};

TEST_F(PatientTableTest, KeepsWhatAPatientHasComeTo) {
    const Patient before{.m = 200001,
                         .needs = {60, 50, 40},
                         .p1 = 3,
                         .was_at_desk = true,
                         .rate = 25,
                         .cost = 120,
                         .rooms_done = {99, 100},
                         .affixes = {{1000, 2}, {1006, 1}},
                         .needs_more = 8,
                         .needs_less = 1};
    Hospital first(ground, walkways, 1);
    table.keep(first, restorePatient(first, 300000, before), "p1", "r7");

    const auto patients = restored();
    ASSERT_EQ(patients.size(), 1u);
    const Patient& after = patients.front();
    EXPECT_EQ(after.needs, before.needs);
    EXPECT_EQ(after.rate, before.rate);
    EXPECT_EQ(after.rooms_done, before.rooms_done);
    EXPECT_EQ(after.affixes, before.affixes);
    EXPECT_EQ(after.needs_more, before.needs_more);
    EXPECT_EQ(after.needs_less, before.needs_less);

    app().starts_over = true;
    EXPECT_TRUE(restored().empty()) << "a new game has none of the old patients";
}

TEST_F(PatientTableTest, KeepsThoseOfAContestWhenTheGameIsClosed) {
    Hospital first(ground, walkways, 1);
    {
        // Restored before anything is kept, as when a game has finished loading. The end of this
        // scope stands for closing the game: p1 is in a contest and has to come back, p2 is not
        // and must not.
        PatientTable closed;
        closed.restore(first, [](auto&&...) {});
        closed.keep(first, restorePatient(first, 300000, {.m = 200001, .event = PatientEvent::tournament}),
                    "p1", "r7");
        closed.keep(first, restorePatient(first, 300000, {.m = 200001}), "p2", "r7");
    }
    table.forgetAll();  // nothing else outlives the program
    app().resetData();
    { const PatientTable closed_while_it_loads; }
    EXPECT_EQ(restored().size(), 1u);
    EXPECT_EQ(restored().size(), 1u) << "from now on the table has them";
}

// Neither a visit nor a reload gives anybody a new life, nor takes the protection of who was cared for well.
TEST_F(PatientTableTest, KeepsHowMuchTimeIsLeft) {
    constexpr int deadly = 206000;
    Hospital first(ground, walkways, 1);
    table.keep(first, restorePatient(first, 300000, {.m = deadly, .not_dead = true}, hospital::seconds(700)),
               "p1", "r7");
    const auto patients = restored();
    ASSERT_EQ(patients.size(), 1u);
    // The new hospital starts its clock again, so the time of death is the whole life less the 700
    // seconds already lived.
    EXPECT_EQ(patients.front().dies_at, lifeWith(first, deadly) - hospital::seconds(700));
    EXPECT_TRUE(patients.front().not_dead);
}

}  // namespace
