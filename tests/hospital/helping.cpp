/*
 * Lets a small hospital run second by second and checks when a doctor without work goes to an
 * empty room, and when it goes back. Each test starts from fresh Clinics, lets half a minute pass,
 * sends a crowd and waits with isIn for the idle doctor to walk over. Waiting moves the clock, so
 * whatever must be seen at a given moment, such as the sign of a room, is read before the next
 * isIn.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "hospital/beds.h"
#include "hospital/lines.h"
#include "hospital/staffing.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

constexpr int cold = 200001;

// One doctor has more to do than it can, and another nothing, while a room like that of the first stands
// empty.
struct Clinics {
    SmallHospital small;
    // Members are set up in the order in which they stand: the hospital is part of small, the
    // doctors need the rooms, and helper needs the idle doctor.
    Hospital& hospital = small.hospital;
    const Id busy = small.build(100, {30, 44}), empty = small.build(100, {18, 44}),
             own = small.build(101, {40, 44});
    const Id other = small.hire(Kind::doctor, busy), idle = small.hire(Kind::doctor, own);
    const Person& helper = *hospital.people.find(idle);

    void belongsTo(Id member, Id room) {
        hospital.rooms.find(room)->linked = member;
        hospital.staff(member).linked = room;
    }
    void manyCome() {
        for (int patient = 0; patient < 12; ++patient) small.patientAt(1, cold);
    }
    void comesTo(Id room) {
        lineUp(hospital, *hospital.people.find(small.patientAt(1, cold)), *hospital.rooms.find(room));
    }
    bool isIn(Id room) {
        // Stops in the second the helper arrives. When it doesn't come the whole 75 seconds are
        // spent, so an expected false also leaves the hospital that much older.
        for (int second = 0; second < 75 && helper.room != room; ++second) small.pass(1);
        return helper.room == room;
    }
    bool hasSign(Id room) const { return std::ranges::count(vacancies(hospital), room, &Vacancy::room) > 0; }
};

TEST(Helping, WhoHasNothingToDoHelpsUnlessEverybodyIsToStay) {
    for (const bool stays : {false, true}) {
        Clinics clinics;
        // Both rounds link the two doctors to their rooms; this switch is the only difference
        // between them.
        clinics.hospital.conditions.links = stays;
        clinics.belongsTo(clinics.other, clinics.busy);
        clinics.belongsTo(clinics.idle, clinics.own);
        clinics.small.pass(30);
        const Room& empty = *clinics.hospital.rooms.find(clinics.empty);
        EXPECT_EQ(anyoneHasTimeFor(clinics.hospital, empty), !stays);
        clinics.manyCome();
        EXPECT_EQ(clinics.isIn(clinics.empty), !stays);
    }
}

// What happens while somebody helps out, whether their own room then says that nobody works there, and
// whether they come back.
TEST(Helping, EndsWhenItsOwnRoomIsNeeded) {
    const struct {
        const char* what;
        std::function<void(Clinics&)> happens;
        bool has_sign, comes_back;
    } cases[] = {
        {"a patient comes to its room", [](Clinics& clinics) { clinics.comesTo(clinics.own); }, true, true},
        {"and nobody else does the work where it helps",
         [](Clinics& clinics) {
             layDown(clinics.hospital, clinics.other, {1, 1});
             clinics.comesTo(clinics.own);
         },
         true, false},
        {"it sleeps",
         [](Clinics& clinics) {
             layDown(clinics.hospital, clinics.idle, {1, 1});
         },
         true, false},
        {"everybody is to stay in their room",
         [](Clinics& clinics) {
             // Asked before links count, since the answer is the room that the helper is then
             // linked to.
             const Id belongs = ownRoom(clinics.hospital, clinics.helper);
             EXPECT_EQ(belongs, clinics.own);
             clinics.hospital.conditions.links = true;
             clinics.belongsTo(clinics.other, clinics.busy);
             clinics.belongsTo(clinics.idle, belongs);
         },
         false, true},
    };
    for (const auto& [what, happens, has_sign, comes_back] : cases) {
        SCOPED_TRACE(what);
        Clinics clinics;
        clinics.small.pass(30);
        clinics.manyCome();
        ASSERT_TRUE(clinics.isIn(clinics.empty));
        EXPECT_FALSE(clinics.hasSign(clinics.own)) << "nobody misses it";
        happens(clinics);
        // Read before the test lets time go on, so the sign has to follow at once; only coming
        // back gets its 75 seconds.
        EXPECT_EQ(clinics.hasSign(clinics.own), has_sign);
        EXPECT_EQ(clinics.isIn(clinics.own), comes_back);
    }
}

TEST(Helping, NobodyElseIsSentWhereSomebodyComesBack) {
    Clinics clinics;
    clinics.small.pass(30);
    clinics.manyCome();
    ASSERT_TRUE(clinics.isIn(clinics.empty));
    const Person& another =
        *clinics.hospital.people.find(clinics.small.hire(Kind::doctor, clinics.small.build(102, {40, 24})));
    clinics.small.pass(5);
    clinics.comesTo(clinics.own);
    for (int second = 0; second < 75 && clinics.helper.room != clinics.own; ++second) {
        clinics.small.pass(1);
        // Asked in every second of the way back, because a look at the end would overlook a doctor
        // who set out and turned round.
        ASSERT_NE(another.target, clinics.own);
    }
    EXPECT_EQ(clinics.helper.room, clinics.own);
}

}  // namespace
