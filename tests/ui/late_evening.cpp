/*
 * Plays a hospital game against a test server over a line that can hang, slow down or break, and
 * checks that nothing is lost, doubled or moved to the wrong day. Tests act through the game's own
 * singletons, then compare what those show with what the server's database or deed counts say. The
 * fixture's helpers stage the trouble: one holds messages back past midnight, one throws them away
 * and loads the game anew. Both use line_, so playOverLine has to run first, either in the test or
 * within openDormitory.
 */
#include <algorithm>
#include <functional>
#include <iterator>
#include <string>

#include "app/advisor/phone_calls.h"
#include "app/agreement.h"
#include "app/config/dialog_id.h"
#include "app/contests/emergencies.h"
#include "app/daily/lucky_wheel.h"
#include "app/facilities/dorm_mgr.h"
#include "app/hospital_time.h"
#include "app/life/on_show.h"
#include "app/offers/sales.h"
#include "app/progress/hospital_controls.h"
#include "app/records/house_rules.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/views/windows.h"
#include "data/day.h"
#include "data/dormitories.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "hospital/hand.h"
#include "hospital_game.h"
#include "log_lines.h"
#include "server/deeds.h"
#include "server/dormitories.h"

namespace {

// The connection hangs over midnight. What the player does before it belongs to that day, and the next one
// has everything that a day brings.
class LateEvening : public HospitalGame {
 protected:
    LateEvening() : HospitalGame(30) {}

    // Opens 40 seconds before a midnight and acts after at least 20 of them. The 30 seconds that
    // follow end beyond midnight, so the server gets the message on the new day. The line hangs
    // only after openAt because hang() marks just the connections that stand at that moment.
    void hangOverMidnight(const std::function<void()>& act) {
        // The division drops the part of the day that has passed, and two more days keep the
        // opening ahead of the present: from day 100.5 it gives 102, so the game opens 40 seconds
        // before day 102 begins.
        const auto day = static_cast<std::int64_t>(server_.now) / seconds_a_day + 2;
        openAt(static_cast<double>(day * seconds_a_day - 40));
        play(20);
        awaitAnswers();
        line_->hang();
        act();
        play(30);
        line_->goOn();
        play(10);
        awaitAnswers();
    }
    // The server hears of it only from the next connection.
    void loseConnection(const std::function<void()>& act) {
        // Hanging comes before act, or the message would pass at the next update. cut() then
        // discards what was held, so the server can learn of the act only if the game itself says
        // it again.
        line_->hang();
        act();
        play(20);
        line_->cut();
        ServerLink::getInstance().netBroken();
        loadAnew();
        play(1);
    }
    // False when the dormitory hasn't come within the time that until allows, so callers assert
    // it.
    bool openDormitory() {
        give({{server::Count::gems, 10'000}});
        playOverLine();
        agreeTo({.gems = 10'000});
        DormMgr::getInstance().unlock(1);
        return until([] { return DormMgr::getInstance().getDormData(1).len > 0; });
    }
};

TEST_F(LateEvening, LeavesTheNextDayWhole) {
    playOverLine();
    const auto spins = times(player(), server::Deed::wheel_spun);
    hangOverMidnight([] {
        // A failed ASSERT leaves only this lambda; hangOverMidnight still runs to its end.
        ASSERT_TRUE(LuckyWheel::getInstance().isFree());
        LuckyWheel::getInstance().spin(false);
    });
    play(20);
    // Exactly one more: the late spin counts once, and the wheel is free again because the spin
    // wasn't charged to the new day.
    EXPECT_EQ(times(player(), server::Deed::wheel_spun), spins + 1);
    EXPECT_TRUE(LuckyWheel::getInstance().isFree());

    hangOverMidnight([&] {
        ASSERT_TRUE(Sales::getInstance().giftWaits());
        Sales::getInstance().takeGift();
    });
    EXPECT_TRUE(until([&] { return Sales::getInstance().giftWaits(); }));
    Sales::getInstance().takeGift();
    EXPECT_TRUE(until([&] { return !Sales::getInstance().giftWaits(); }));
}

// Where somebody was sent, they also stay after the connection has broken.
TEST_F(LateEvening, WhoStaysInARoomIsToldAgain) {
    playOverLine();
    HospitalControls::getInstance().save(4, 5, true);
    ASSERT_TRUE(until([] { return app().record<HouseRules>().everybodyStays(); }));
    play(1);
    hospital::Hospital& hospital = *OnShow::getInstance().own();
    std::string room_id, member_id;
    loseConnection([&] {
        // Takes the first person whose kind fits a room, who isn't there already and who can be
        // put down in it. startDrag and arrangeMember act on the hospital, so they stand last in
        // the condition, and once room_id is set nobody else is picked up.
        for (const hospital::Room& room : hospital.rooms) {
            for (const hospital::Person& person : hospital.people) {
                if (!room_id.empty() || static_cast<int>(person.kind) != room.profession ||
                    person.room == room.id || !hospital::startDrag(hospital, person.id) ||
                    hospital::arrangeMember(hospital, person.id, room.footprint.start + Tile{2, 2}).what !=
                        hospital::Destination::What::room)
                    continue;
                room_id = OnShow::getInstance().rooms.textOf(room.id);
                member_id = OnShow::getInstance().textOf(person.id);
            }
        }
    });
    // Without a fitting pair the query below would ask for empty names and prove nothing.
    ASSERT_FALSE(room_id.empty());
    EXPECT_TRUE(
        player().database.has("SELECT 1 FROM staff_link WHERE room = ? AND member = ?", room_id, member_id));
}

// And who was sent to bed sleeps.
TEST_F(LateEvening, WhoGoesToBedLiesThereAfterALostConnection) {
    ASSERT_TRUE(openDormitory());
    auto& dormitories = DormMgr::getInstance();
    const std::string member_id = StaffRoster::getInstance().getMembers().begin()->first;
    loseConnection([&] { dormitories.dragRole(member_id, 1); });
    const auto& sleepers = DormMgr::getInstance().getDormData(1).members;
    // One sleeper, not two: the repeated move has been carried out a single time.
    ASSERT_EQ(sleepers.size(), 1u);
    EXPECT_EQ(sleepers.begin()->second.role_id, member_id);
}

// The server names all who sleep, because it has refused a bed to somebody, while another one gets up.
TEST_F(LateEvening, NobodyIsPutToBedAgainByAnOldList) {
    constexpr int last_bed = first_dormitory_rooms * beds_in_room;
    ASSERT_TRUE(openDormitory());
    auto& dormitories = DormMgr::getInstance();
    const auto& staff = StaffRoster::getInstance().getMembers();
    const std::string sleeper = staff.begin()->first, other = std::next(staff.begin())->first;
    dormitories.dragRole(sleeper, 1);
    play(1 + late_);
    // Written straight into the database, so the game doesn't know that this bed is taken when it
    // sends the other one there.
    player().database.run("INSERT INTO bed VALUES (?, 1, ?, 0)", std::stoll(other), last_bed);
    // Each direction now takes a second, so an answer needs at least two. At 2.5 the sleeper gets
    // up, and the server can't hear of it before 3.5; a list written until then still has them in
    // bed.
    line_->delay = 1;
    dormitories.dragRole(other, 1);
    play(2.5);
    dormitories.endReset(sleeper);
    play(10);
    EXPECT_FALSE(server::isInBed(player(), std::stoll(sleeper)));
    for (const auto& [bed, one] : dormitories.getDormData(1).members) EXPECT_NE(one.role_id, sleeper);
}

// However late the server names them.
TEST_F(LateEvening, NoEmergencyIsOfferedWithoutItsPatients) {
    if (late_ > 0) GTEST_SKIP() << "it says itself when the answer comes";
    playOverLine();
    line_->hang();
    openWindow(DialogId::emergency);
    play(1);
    HospitalTime::getInstance().day_began();
    play(1);
    EXPECT_FALSE(find("batch1"));
    line_->goOn();
    EXPECT_TRUE(until([] { return find("batch1"); }));
}

// Who comes is known from before, and so how it would go is known before the cards are there.
TEST_F(LateEvening, AnEmergencyIsTriedOutOnceItIsOnOffer) {
    playOverLine();
    Emergencies::getInstance().askForBatches();
    // The batches must be known before the line hangs; the window then opens with them but without
    // its cards.
    ASSERT_TRUE(until([] { return Emergencies::getInstance().batches().front().kind != 0; }));
    line_->hang();
    const ErrorLines errors;
    openWindow(DialogId::emergency);
    // One second in a hundred small frames, each of which could write an error.
    for (int frames = 0; frames < 100; ++frames) frame(0.01);
    EXPECT_FALSE(find("batch1"));
    EXPECT_TRUE(errors.empty());
    line_->goOn();
    ASSERT_TRUE(until([] { return find("batch1"); }));
    EXPECT_TRUE(until([] { return engine::widget<engine::Label>(*find("batch1"), "cured").text() != "…"; }));
}

// Also when the connection breaks as it rings; and whoever was taken in doesn't call again.
TEST_F(LateEvening, ACallIsAnsweredOnce) {
    playOverLine();
    static constexpr int kind = 307800;
    // Gives the id of the waiting call of this kind, or 0 if there is none, so until and
    // EXPECT_FALSE can use it as a yes or no. kind is static because find takes it by reference
    // and the lambda captures nothing.
    const auto call = [] {
        const auto& calls = PhoneCalls::getInstance().events();
        const auto found = std::ranges::find(calls, kind, &PhoneCall::model);
        return found == calls.end() ? 0 : found->id;
    };
    loseConnection([] { OnShow::getInstance().happened({hospital::Offer{kind, {{1000, 2}}}}); });
    ASSERT_TRUE(until(call)) << "it never rings";
    loseConnection([&] { PhoneCalls::getInstance().answerPatient(call(), true); });
    EXPECT_FALSE(call());
}

// Also what only the next connection tells, after midnight.
TEST_F(LateEvening, WhatIsToldAgainBelongsToItsDay) {
    playOverLine();
    const auto day = static_cast<std::int64_t>(server_.now) / seconds_a_day + 2;
    openAt(static_cast<double>(day * seconds_a_day - 30));
    play(15);
    const auto thanked = times(player(), server::Deed::thanked);
    // 15 of the 30 seconds before midnight are left here, and loseConnection plays 20 before it
    // cuts. The report is therefore repeated on the new day: the total grows by one, while today's
    // count stays 0.
    loseConnection([] { ServerLink::getInstance().report("praise_used"); });
    EXPECT_EQ(times(player(), server::Deed::thanked), thanked + 1);
    EXPECT_EQ(timesToday(player(), server::Deed::thanked), 0);
}

}  // namespace
