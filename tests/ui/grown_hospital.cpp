#include <algorithm>
#include <map>
#include <set>

#include "app/config/dialog_id.h"
#include "app/dataModel/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/in_front.h"
#include "app/map/objects_loader.h"
#include "app/progress/goals.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/views/windows.h"
#include "data/goals.h"
#include "hospital/hand.h"
#include "hospital_game.h"
#include "server/deeds.h"
#include "server/records.h"
#include "ui/all_windows.h"

namespace {

class GrownHospital : public HospitalGame {
 protected:
    GrownHospital() : HospitalGame(30) {}
};

// As it was kept: its staff go to work, and patients are cured and pay.
TEST_F(GrownHospital, GoesOnWhereItWasLeft) {
    EXPECT_GE(held(server::Count::level), 30);
    const auto cured = held(server::Count::patients_cured);
    play(300);
    EXPECT_GT(held(server::Count::patients_cured), cured + 5);
}

// While nobody treats them and they wait all the same, no more come of those whom a goal asks for.
TEST_F(GrownHospital, IsNotFullOfWhatAGoalAsksFor) {
    // The goal has only begun, however far this hospital was.
    player().database.run(
        "UPDATE goal SET before1 = 1000000, before2 = 1000000, before3 = 1000000, reached = 0"
        " WHERE player = ?",
        player().id);
    Goals::getInstance().requestCurrentTargetInfo();
    const auto& parts = Goals::getInstance().parts();
    const auto asksForCures = [](const Goals::Part& part) { return part.kind->disease && !part.done; };
    ASSERT_TRUE(until([&] { return std::ranges::any_of(parts, asksForCures); }));
    const int disease = std::ranges::find_if(parts, asksForCures)->kind->disease;
    hospital::Hospital& hospital = *OnShow::getInstance().own();
    const auto ill = [&] {
        int number = 0;
        for (const hospital::Person& person : hospital.people)
            number += person.isPatient() && hospital.patient(person.id).m == disease;
        return number;
    };
    int most = 0;
    for (int pass = 0; pass < 300; ++pass) {
        for (const hospital::Person& person : hospital.people) {
            if (person.isStaff()) hospital.staff(person.id).hp = 0;
            if (!person.isPatient() || hospital.patient(person.id).m != disease) continue;
            hospital.patient(person.id).needs.mood = 50;
            hospital.patient(person.id).dies_at = hospital.now + hospital::seconds(60);
        }
        play(4);
        most = std::max(most, ill());
    }
    EXPECT_GE(most, 8);
    EXPECT_LE(most, 10);
}

// Whatever one sees earned, found and lost, the server pays and counts, also when the player sends staff from
// room to room and the connection hangs or breaks.
TEST_F(GrownHospital, EarnsWhatTheServerPays) {
    if (late_ > 0) GTEST_SKIP() << "the server would count what was seen before";
    playOverLine();
    using server::Deed;
    constexpr Deed deeds[] = {Deed::fee_earned, Deed::received,       Deed::cured,
                              Deed::died,       Deed::left,           Deed::sent_away,
                              Deed::found,      Deed::litter_cleared, Deed::drink_sold};
    std::map<Deed, std::int64_t> before, seen;
    for (const Deed deed : deeds) before[deed] = server::times(player(), deed);
    const auto count = [&](const hospital::Happening& one) {
        if (const auto* const step = std::get_if<hospital::StepDone>(&one)) {
            seen[Deed::fee_earned] += step->fee;
            seen[Deed::received] += step->p1 == 0;
        } else if (const auto* const left = std::get_if<hospital::Left>(&one)) {
            const std::map<hospital::Ending, Deed> ends = {{hospital::cured, Deed::cured},
                                                           {hospital::dead, Deed::died},
                                                           {hospital::untreated, Deed::left},
                                                           {hospital::sent_away, Deed::sent_away}};
            const auto end = ends.find(left->ending);
            if (end != ends.end() && !left->saved) seen[end->second] += left->possessed ? 2 : 1;
        } else if (const auto* const served = std::get_if<hospital::Served>(&one)) {
            seen[Deed::drink_sold] += served->fee > 0;
        }
        seen[Deed::found] += std::holds_alternative<hospital::Drop>(one);
        seen[Deed::litter_cleared] += std::holds_alternative<hospital::Cleaned>(one);
    };
    engine::Random chance(1);
    const auto sendStaffAround = [&] {
        hospital::Hospital& hospital = *OnShow::getInstance().own();
        for (const hospital::Room& room : hospital.rooms) {
            for (const hospital::Person& person : hospital.people) {
                if (static_cast<int>(person.kind) != room.profession || !chance.happens(3)) continue;
                if (startDrag(hospital, person.id))
                    arrangeMember(hospital, person.id, room.footprint.start + Tile{2, 2});
            }
        }
    };
    for (int session = 0; session < 2; ++session) {
        const auto listening = OnShow::getInstance().happened.listen([&](const auto& happenings) {
            for (const hospital::Happening& one : happenings) count(one);
        });
        for (int minute = 0; minute < 5; ++minute) {
            line_->hang();
            play(20);
            line_->goOn();
            play(40);
            sendStaffAround();
        }
        // Nothing goes on while the player is asked what to do, however long the device sleeps.
        line_->cut();
        play(60);
        doze(900);
        application_->replaceScene();
        loadAnew();
    }
    EXPECT_GT(seen[Deed::fee_earned], 1000);
    for (const Deed deed : deeds)
        EXPECT_EQ(server::times(player(), deed) - before[deed], seen[deed]) << static_cast<int>(deed);
}

// Flowers and machines stand along the whole front, and before them what opens a window.
TEST_F(GrownHospital, HidesNothingThatStandsBeforeIt) {
    for (const char* name : {"quest_board", "mainquest", "patient_quantity", "closeboard", "namestone",
                             "mailbox", "statusboard"}) {
        engine::Node& board = *ObjectsLoader::getInstance().building(name);
        // One of them stands there only while the hospital is closed.
        board.setVisible(true);
        EXPECT_TRUE(isInFront(board, board.toScreen({board.size().width / 2, board.size().height / 2})))
            << name;
    }
}

TEST_F(GrownHospital, HasTheScoreThatTheRankingsShow) {
    const auto isAsRanked = [&] {
        return until([&] {
            return HospitalInfo::getInstance().getPrestige() ==
                   server::measured(player(), server::Standing::score);
        });
    };
    EXPECT_TRUE(isAsRanked());
    auto& rooms = RoomMgr::getInstance();
    const std::string desk = rooms.getAllRooms().begin()->first;
    ServerLink::getInstance().send("build_update", {{"id", desk}, {"il", "1"}});
    ASSERT_TRUE(until([&] { return rooms.getStoredBuildings().contains(desk); }));
    EXPECT_TRUE(isAsRanked());
}

// A picture that was never drawn is told in the log, which fails any test.
TEST_F(GrownHospital, OpensEveryWindow) {
    // Both are about somebody who was caught.
    const std::set<int> about_somebody = {DialogId::verdict, DialogId::caught};
    for (const WindowRow& row : allWindows()) {
        const int dialog = row.id;
        if (about_somebody.contains(dialog)) continue;
        openWindow(dialog);
        play(0.5);
        awaitAnswers();
        closeWindow(dialog);
        play(0.2);
    }
}

}  // namespace
