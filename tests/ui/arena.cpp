/*
 * Plays rounds of the tournament against a test server whose clock stands within a match. Nearly
 * every test accepts a door, waits until the server's answer fills getQuestInfo, and then plays
 * on, breaks off or comes back later. What came of it is read from the patients in the hospital,
 * the nodes on the screen and the server's counts or tables. A round lives both in the game and on
 * the server, so many tests ask whether the two still agree after a restart or a lost connection.
 * The test of Setbacks needs no game at all.
 */
#include <algorithm>

#include "app/config/dialog_id.h"
#include "app/contests/busy.h"
#include "app/contests/setbacks.h"
#include "app/contests/tournament_mgr.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/people/live_hospital.h"
#include "app/placing/hand.h"
#include "app/rooms/room.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/views/greetings.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/image_cache.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "event_patients.h"
#include "hospital/departures.h"
#include "hospital/outcome.h"
#include "hospital/places.h"
#include "hospital_game.h"
#include "server/until_heard.h"
#include "temporary_folder.h"
#include "ui/windows/dialog_manager.h"

namespace {

class Arena : public HospitalGame {
 protected:
    // In seconds since 1970 these are 19679 full days and nine hours. Day 0 was a Thursday, and
    // 19679 leaves 2 when divided by 7, so it is a Saturday.
    static constexpr double saturday = 1'700'298'000;

    Arena() : HospitalGame(30) {
        openAt(saturday);
        // A constructor can't use ASSERT_TRUE, which returns from the function, so a match that
        // doesn't begin is only noted here.
        EXPECT_TRUE(until([&] { return arena().getIsMatchBegin(); }));
    }

    static TournamentMgr& arena() { return TournamentMgr::getInstance(); }
    static int here() { return patientsOf(PatientEvent::tournament); }
};

// A lost connection costs time, but not the attempt.
TEST_F(Arena, GoesOnAfterTheGameWasClosed) {
    arena().accept(1);
    // accept only asks. Until the answer is there getQuestInfo is empty and must not be
    // dereferenced.
    ASSERT_TRUE(until([&] { return arena().getQuestInfo().has_value(); }));
    EXPECT_TRUE(goesOn(Busy::tournament));
    play(30);
    const int before = here();
    EXPECT_GT(before, 20);
    player().database.run("UPDATE tournament_round SET gone = 1 WHERE player = ?", player().id);
    openAt(server_.now + 1000);
    ASSERT_TRUE(until([&] { return arena().getQuestInfo() && find("score_board"); }));
    EXPECT_EQ(patientsOf(PatientEvent::normal), 0) << "they had made way";
    // A round takes 200 seconds and 30 were played, so about 170 are left. The 1000 seconds away
    // are not taken off.
    EXPECT_NEAR(arena().getQuestInfo()->secondsLeft(), 170, 10);
    play(100);
    // Those still here and those already counted make up the crowd together, and it may not exceed
    // a hundred after the return.
    EXPECT_LE(here() + arena().getQuestInfo()->accept, 100);
    EXPECT_GT(here() + arena().getQuestInfo()->accept, before + 50) << "the others come too";

    // With the 100 seconds before, this makes 180, which uses up the 170 left even at the far end
    // of the tolerance.
    play(80);
    ASSERT_TRUE(until([&] { return !arena().getQuestInfo(); })) << "the time is up";
    play(1);
    EXPECT_FALSE(find("score_board"));
    EXPECT_EQ(here(), 0);
    EXPECT_FALSE(goesOn(Busy::tournament));
}

// Meanwhile the player has gone on with the next door on another device.
TEST_F(Arena, WhoeverCameToOneDoorIsNotCountedBehindAnother) {
    arena().accept(1);
    ASSERT_TRUE(until([&] { return arena().getQuestInfo().has_value(); }));
    play(30);
    {
        TestGame tablet(server_);
        tablet.logIn();
        // The first round must be given up before another door can be accepted, so each answer is
        // awaited before going on.
        tablet.ask("cancle_competion_quest", Value::table(), "cancle_competion_quest_resp");
        tablet.ask("competion_accept_quest", {{"pos", 2}}, "competion_accept_quest_resp");
    }
    // The application itself stays, so patients of the first door could still be in its memory
    // when the second one is loaded.
    application_->replaceScene();
    loadAnew();
    ASSERT_TRUE(until([&] { return arena().getQuestInfo().has_value(); }));
    EXPECT_EQ(arena().getQuestInfo()->door, 2);
    // After 30 seconds behind one door there are more than 20, as the first test shows. Fewer than
    // ten means that the old ones are gone.
    EXPECT_LT(here(), 10 + 5 * late_);
}

TEST_F(Arena, HangsItsBoardBetweenTheButtonsOfANarrowScreen) {
    // The screen is narrowed before the round begins, so that the board is hung up for this width
    // from the start.
    engine::engine().resize({853, 640}, 1);
    arena().accept(1);
    ASSERT_TRUE(until([] { return find("score_board"); }));
    const auto left = [](const char* name) { return find(name)->toScreen({}).x; };
    const auto right = [](const char* name) { return find(name)->toScreen({find(name)->size().width, 0}).x; };
    EXPECT_GT(left("score_board"), right("builders"));
    EXPECT_LT(right("score_board"), left("sales"));
}

TEST_F(Arena, LeavesTheDoorsOfARoomInSight) {
    arena().accept(1);
    ASSERT_TRUE(until([] { return find("score_board"); }));
    constexpr int general_practice = 100;
    const auto& rooms = RoomMgr::getInstance().getAllRooms();
    // The result is used without a look at the end of the map, so the hospital must have a room of
    // type 100.
    RoomView& view = std::ranges::find(rooms, general_practice, [](const auto& room) {
                         return room.second->getRoomType();
                     })->second->view();
    MapMgr::getInstance().moveToFocus(view.position());
    view.pressed(RoomButton::move);
    awaitServer();
    play(1);
    view.pressed(RoomButton::confirm);
    play(1);
    // The doors to choose from are the children of whichever child of the view lies on top, the
    // one with the greatest z.
    const auto doors = std::ranges::max(view.children(), {}, &engine::Node::z)->children();
    ASSERT_FALSE(doors.empty());
    const auto areInSight = [&] {
        return std::ranges::all_of(doors, [](const engine::Node* door) {
            // The far edge of each door has to stay short of the near edge of the board, both
            // measured on the screen.
            return door->toScreen({0, door->size().height}).y < find("score_board")->toScreen({}).y;
        });
    };
    EXPECT_TRUE(areInSight());
    // The first turn moves the wheel by nothing and the second by six steps, so the doors have to
    // stay in sight at the new scale too.
    for (const float steps : {0.f, 6.f}) {
        engine::engine().wheel(steps, {480, 200});
        EXPECT_FALSE(Hand::getInstance().isFree()) << "it shows the room";
        play(1);
        EXPECT_TRUE(areInSight()) << steps;
    }
}

// In a crowd of a hundred it costs half of them, and the banner is gone after four seconds.
TEST_F(Arena, LeadsToAFireForAsLongAsItBurns) {
    arena().accept(1);
    ASSERT_TRUE(until([&] { return arena().getQuestInfo().has_value(); }));
    const auto fire = OnShow::getInstance().own()->hazards.add({.tile = {30, 30}}).id;
    // Ten seconds are longer than the banner lasts, so what is found now has to be the sign that
    // stays.
    play(10);
    ASSERT_TRUE(find("lead"));
    const auto* const sign = dynamic_cast<const engine::Sprite*>(find("trouble"));
    ASSERT_TRUE(sign);
    EXPECT_EQ(sign->image()->id(), engine::images().get("specialpatient/firehydrant.png")->id())
        << "nobody takes it for one who sleeps";
    // The id kept from add names the fire to put out, and three seconds later the sign has to be
    // gone.
    LiveHospital::getInstance().clear(fire);
    play(3);
    EXPECT_FALSE(find("lead"));
}

TEST_F(Arena, SellsNoTryToWhoeverHasNoRoomForIt) {
    arena().accept(1);
    ASSERT_TRUE(until([&] { return arena().getQuestInfo().has_value(); }));
    // Giving up uses the attempt, and only then does the first door offer another one for gems.
    arena().giveUp();
    ASSERT_TRUE(until([&] { return !arena().getQuestInfo(); }));
    play(1);
    readNews();
    give({{server::Count::gems, 100}});
    const auto gems = held(server::Count::gems);
    const auto tryAgain = [this] {
        openWindow(DialogId::tournament);
        play(1);
        press("retry", "door1");
        awaitAnswers();
        play(1);
    };
    {
        // While this lives, the game takes the player to be in an emergency. It ends with the
        // block, so the second try finds nothing in the way.
        const engine::Registration emergency = answerFor(Busy::emergency, [] { return true; });
        tryAgain();
        EXPECT_EQ(held(server::Count::gems), gems);
    }
    DialogManager::getInstance().hideDialog();
    tryAgain();
    // The same press now costs gems, so it was the emergency that prevented the purchase before.
    EXPECT_LT(held(server::Count::gems), gems);
}

TEST_F(Arena, SaysOnTheReportBoardWhyPatientsLeft) {
    arena().accept(1);
    ASSERT_TRUE(until([&] { return arena().getQuestInfo().has_value(); }));
    play(10);
    hospital::Hospital& hospital = *OnShow::getInstance().own();
    for (const hospital::Person& person : hospital.people) {
        // Not everybody here is a patient, so that is asked before the record is looked up.
        if (!person.isPatient() || hospital.patient(person.id).event != PatientEvent::tournament) continue;
        hospital.patient(person.id).log_data = LeaveReason::thirst;
        ASSERT_TRUE(getOutPatient(hospital, person.id, hospital::untreated));
        // The patient has just been taken out of the hospital that the loop runs through, so it
        // must not go on. One is also what the count below expects.
        break;
    }
    play(1);
    const auto on_board = [&] {
        return player().database.first<int>("SELECT count(*) FROM report WHERE player = ?", player().id);
    };
    EXPECT_TRUE(until([&] { return on_board() == 1; }));
}

// Too tired for another one, say.
TEST_F(Arena, CountsACureAlsoWhenWhoeverGaveItLeavesRightThen) {
    arena().accept(1);
    ASSERT_TRUE(until([&] { return arena().getQuestInfo().has_value(); }));
    int cured = 0;
    // The listener counts for as long as this is kept, so it has to live until the end of the
    // test.
    const auto listening = OnShow::getInstance().happened.listen([&](const auto& happenings) {
        for (const hospital::Happening& one : happenings) {
            const auto* const left = std::get_if<hospital::Left>(&one);
            cured += left && left->event == PatientEvent::tournament && left->ending == hospital::cured;
        }
    });
    hospital::Hospital& hospital = *OnShow::getInstance().own();
    hospital::Person* patient = nullptr;
    for (int seconds = 0; seconds < 200 && !patient; ++seconds) {
        play(1);
        for (hospital::Person& person : hospital.people) {
            const bool is_nearly_done = person.isPatient() && person.doing == hospital::Doing::in_care &&
                                        person.until <= hospital.now + hospital::seconds(1);
            if (!is_nearly_done) continue;
            const hospital::Patient& record = hospital.patient(person.id);
            if (record.event == PatientEvent::tournament && record.p1 == treatment_step) patient = &person;
        }
    }
    ASSERT_TRUE(patient);
    // The member is looked up through the patient's room while the care is still going on, and
    // kept by id for after it.
    const hospital::Id member = hospital.rooms.find(patient->room)->memberIds.front();
    hospital.patient(patient->id).rate = 1'000'000;
    finishCare(hospital, *patient);
    // No time passes between the end of the care and the departure, so both fall into the same
    // moment.
    removeFromRoom(hospital, *hospital.people.find(member));
    play(1);
    // Without this, two counts of zero would agree below and prove nothing.
    EXPECT_GT(cured, 0);
    EXPECT_TRUE(until([&] { return arena().getQuestInfo()->cure == cured; }));
}

TEST(SetbacksTest, WhatDroveMostOfThemAwayComesFirst) {
    Setbacks setbacks;
    // Before anything is counted there is no worst one, so the result has to be checked before it
    // is used.
    EXPECT_FALSE(setbacks.worst(false));
    setbacks.count({.why = LeaveReason::plants});
    ASSERT_TRUE(setbacks.worst(false));
    EXPECT_EQ(setbacks.worst(false)->why, LeaveReason::plants);
}

// A better hospital wouldn't have helped.
TEST_F(Arena, ARoundThatTheEndOfTheMatchCutsShortSaysSo) {
    // The game opens 60 seconds before the match ends, while a round needs 200, so the end is sure
    // to cut it short.
    openAt(static_cast<double>(
        server_.running.world()
            .almanac.running(server::Occasion::tournament, static_cast<std::int64_t>(saturday))
            ->ends -
        60));
    ASSERT_TRUE(until([&] { return arena().getIsMatchBegin(); }));
    // First the player is asked.
    openWindow(DialogId::tournament);
    play(1);
    press("start");
    play(0.5);
    // The press on "start" has only brought up the question. The round begins with the first of
    // the choices.
    EXPECT_FALSE(arena().getQuestInfo());
    ASSERT_TRUE(find("choices"));
    press(dynamic_cast<engine::Button&>(*find("choices")->children().front()));
    ASSERT_TRUE(until([&] { return arena().getQuestInfo().has_value(); }));
    // Seventy seconds go past the sixty that were left.
    play(70);
    // Whatever else greets the player comes first.
    for (int greeting = 0; greeting < 10 && !find("setback"); ++greeting) {
        closeWindow(-1);
        if (engine::Node* const card = DialogManager::getInstance().card()) card->remove();
        play(1);
    }
    ASSERT_TRUE(find("setback"));
    constexpr int event_over = 611431;
    EXPECT_EQ(engine::widget<engine::Label>(*find("setback"), "words").text(), getlang(event_over));
}

TEST_F(Arena, IsOverForWhoComesBackTooLate) {
    arena().accept(1);
    ASSERT_TRUE(until([&] { return arena().getQuestInfo().has_value(); }));
    play(30);
    close();
    // The time passes while the game is closed. 1000 seconds away left the round standing in the
    // first test; 1300 are too many.
    server_.pass(1300);
    open();
    // The next door is the second, so the first one counts although the player wasn't there for
    // its end.
    ASSERT_TRUE(until([&] { return arena().getTournamentInfo().next_door == 2; }));
    play(1);
    EXPECT_FALSE(goesOn(Busy::tournament));
    EXPECT_EQ(here(), 0);
}

// Behind the bell, other things may have come first.
TEST_F(Arena, TellsWhatItHasBroughtUntilThatIsRead) {
    const TemporaryFolder folder;
    data_ = folder.path;
    // The prize is put straight into the table, as if an earlier tournament had left it.
    player().database.run("INSERT INTO tournament_prize VALUES (?, 9000, 3, 1)", player().id);
    const auto waits = [] { return Greetings::getInstance().isWaiting(Greeting::tournament); };
    // Nobody reads it in either start, so it must be waiting again after the second.
    for (int start = 0; start < 2; ++start) {
        openAt(server_.now + 60);
        ASSERT_TRUE(until(waits));
    }
    while (waits()) Greetings::getInstance().takeFirst()();
    // The folder stays the same over all the starts, so the game can know that this prize has been
    // read.
    openAt(server_.now + 60);
    play(1);
    EXPECT_FALSE(waits());
}

// The connection breaks after the game has heard of them, and before the server knows that.
TEST_F(Arena, ItsPrizesAreToldOnceAlsoWhenTheyComeAgain) {
    playOverLine();
    // With the delay, the news arrives while the word that it was heard is still on its way, and
    // the cut then loses that word.
    line_->delay = 2;
    const Value news = {{"rank_reward", {{"score", 3000}}}};
    player().send("competion_reward_resp", news, untilHeard(player(), "competion_reward_resp", news));
    ASSERT_TRUE(until([] { return Greetings::getInstance().isWaiting(Greeting::tournament); }));
    line_->cut();
    line_->delay = 0;
    ServerLink::getInstance().netBroken();
    loadAnew();
    const auto all = Greetings::getInstance().waiting();
    Greetings::getInstance().drop(Greeting::tournament);
    // Other greetings may wait as well, so only those that drop removes are counted: one, although
    // the news was sent twice.
    EXPECT_EQ(all - Greetings::getInstance().waiting(), 1u);
}

}  // namespace
