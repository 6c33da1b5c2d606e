/*
 * Plays summer runs and disturbs them: the game is closed, the line hangs or breaks, midnight
 * passes, or the server's tables change underneath. A run is started, its guests come within some
 * seconds, and sendAway or a cure gets them out by their names. The server counts lost and cured
 * guests and the runs of the day, so after loading anew the tests compare its record with the
 * guests who are in the hospital.
 */
#include "app/config/dialog_id.h"
#include "app/contests/busy.h"
#include "app/events/seasons.h"
#include "app/events/summer_run.h"
#include "app/life/on_show.h"
#include "app/server_link.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/sprite.h"
#include "event_patients.h"
#include "framework/serialize.h"
#include "hospital/departures.h"
#include "hospital_game.h"
#include "ui/windows/dialog_manager.h"

namespace {

class SummerGame : public HospitalGame {
 protected:
    // Twelve hours before a midnight, in seconds. Adding 12 * 3600 - 30 = 43,170 opens the game
    // thirty seconds before the day turns.
    static constexpr double in_july = 1'721'476'800;

    SummerGame() : HospitalGame(30) {
        openAt(in_july);
        // EXPECT and not ASSERT, because the latter returns from the function, which a constructor
        // doesn't allow.
        EXPECT_TRUE(until([&] { return Seasons::getInstance().runs(Season::summer); }));
    }

    static SummerRun& run() { return SummerRun::getInstance(); }
    static int here() { return patientsOf(PatientEvent::summer); }
    // Guests are numbered from 1. The name leads to the id in the present hospital, so the same
    // number still finds its guest after loading, when ids may differ.
    static void sendAway(int guest) {
        OnShow& on_show = OnShow::getInstance();
        getOutPatient(*on_show.own(), on_show.idOf(summer::nameOfGuest(guest)), hospital::sent_away);
    }
};

TEST_F(SummerGame, GoesOnWithTheSameGuestsAfterTheGameWasClosed) {
    run().choose(4);
    run().start();
    ASSERT_TRUE(until([&] { return run().isOn(); }));
    EXPECT_TRUE(goesOn(Busy::summer));
    play(8);
    ASSERT_EQ(here(), summer::patients);
    sendAway(3);
    ASSERT_TRUE(until([&] { return run().record().lost == 1; }));

    close();
    open();
    ASSERT_TRUE(until([&] { return run().isOn() && find("summer_board"); }));
    play(8);
    // Each guest is counted once, as present, lost or cured. With one lost and nobody cured,
    // patients - 1 have to be here: a missing guest or one who came twice breaks the sum.
    EXPECT_EQ(here() + run().record().lost + run().record().cured, summer::patients);

    std::optional<SummerResult> result;
    const auto ended = run().ended.listen([&](const SummerResult& one) { result = one; });
    for (int guest = 1; guest <= summer::patients; ++guest) sendAway(guest);
    ASSERT_TRUE(until([&] { return result.has_value(); }));
    // The 4 chosen before the game was closed.
    EXPECT_EQ(result->star, 4);
    play(1);
    EXPECT_FALSE(find("summer_board"));
    EXPECT_FALSE(goesOn(Busy::summer));
    // Going on after the opening has not taken a second run.
    EXPECT_EQ(run().runsLeft(), summer::runs_a_day - 1);
}

// The connection is lost before midnight, and the server hears of them only after it.
TEST_F(SummerGame, GuestsOfYesterdayTakeNoneOfTodaysRuns) {
    playOverLine();
    openAt(in_july + 12 * 3600 - 30);
    run().start();
    ASSERT_TRUE(until([] { return run().isOn(); }));
    play(8);
    // From here on, the news of the first guest is held up. 8 and 30 seconds of play carry the
    // game over the midnight that was 30 seconds away, and then the line is cut.
    line_->hang();
    sendAway(1);
    play(30);
    line_->cut();
    ServerLink::getInstance().netBroken();
    loadAnew();
    play(5);
    // The guest still counts for the run, while the run itself counts for the day on which it
    // began.
    EXPECT_EQ(run().record().lost, 1);
    EXPECT_EQ(run().runsLeft(), summer::runs_a_day);
}

// Else nobody would learn what would help the next time.
TEST_F(SummerGame, ARunRemembersAfterMidnightWhatHasGoneWrong) {
    openAt(in_july + 12 * 3600 - 30);
    run().start();
    ASSERT_TRUE(until([] { return run().isOn(); }));
    play(8);
    for (int guest = 1; guest <= 6; ++guest) sendAway(guest);
    play(1);
    const auto before = run().setbacks().worst(true);
    ASSERT_TRUE(before && before->why == LeaveReason::sent_away);
    // With the 9 seconds before, this is well past midnight.
    play(30);
    const auto after = run().setbacks().worst(true);
    EXPECT_TRUE(after && after->why == before->why);
    EXPECT_EQ(run().runsLeft(), summer::runs_a_day) << "today's";
}

// Meanwhile the player has begun another one on another device. Its guests have the same names.
TEST_F(SummerGame, GuestsOfOneRunAreNotCountedInTheNext) {
    run().choose(2);
    run().start();
    ASSERT_TRUE(until([] { return run().isOn(); }));
    play(8);
    // Three traits for each guest, written straight into the server's table. They stand for the
    // guests of the other run.
    const std::string traits = serialize({{1000, 3}, {1001, 3}, {1002, 3}});
    player().database.run("UPDATE summer_guest SET traits = ? WHERE player = ?", traits, player().id);
    application_->replaceScene();
    loadAnew();
    play(8);
    EXPECT_EQ(here(), summer::patients);
    const hospital::Hospital& hospital = *OnShow::getInstance().own();
    for (const hospital::Person& person : hospital.people) {
        if (!person.isPatient() || hospital.patient(person.id).event != PatientEvent::summer) continue;
        // The names are the same in both runs, so the number of guests can't tell them apart.
        // Three traits show that the old guests were replaced and not kept.
        EXPECT_EQ(hospital.patient(person.id).affixes.size(), 3);
    }

    // That one ends there as well.
    player().database.run("DELETE FROM summer_guest WHERE player = ?", player().id);
    // Without a run on the server, loading must leave no guest behind.
    player().database.run("DELETE FROM summer_run WHERE player = ?", player().id);
    application_->replaceScene();
    loadAnew();
    EXPECT_TRUE(until([] { return here() == 0; }));
}

// A better hospital wouldn't have helped.
TEST_F(SummerGame, ARunThatTheLastDayCutsShortSaysSo) {
    // The window gets its result directly: three guests in all, two cured and one lost, with
    // nobody having to play until the season ends.
    openWindow(DialogId::summer_over, SummerResult{.star = 4, .cured = 2, .lost = 1});
    ASSERT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::summer_over); }));
    constexpr int event_over = 611431;
    EXPECT_EQ(engine::widget<engine::Label>(*find("setback"), "words").text(), getlang(event_over));
}

// The server has heard of the last guest, and the connection breaks before the game hears of the end.
TEST_F(SummerGame, HowARunHasEndedIsToldOnceAlsoAfterALostConnection) {
    playOverLine();
    openAt(in_july);
    run().start();
    ASSERT_TRUE(until([] { return run().isOn(); }));
    play(8);
    for (int guest = 2; guest <= summer::patients; ++guest) sendAway(guest);
    ASSERT_TRUE(until([] { return run().record().lost == summer::patients - 1; }));
    // With a delay of 2, the news arrives after 2 seconds and the answer would need until 4.
    // Cutting at 3 falls between the two.
    line_->delay = 2;
    sendAway(1);
    play(3);
    line_->cut();
    line_->delay = 0;
    // The first loading tells of the end, the second no longer does. The run is taken from the
    // day's once, whichever loading it is.
    for (const bool is_told : {true, false}) {
        application_->replaceScene();
        loadAnew();
        play(5);
        EXPECT_EQ(DialogManager::getInstance().isOpen(DialogId::summer_over), is_told);
        EXPECT_EQ(run().runsLeft(), summer::runs_a_day - 1);
    }
}

// The server may not believe in a cure for which it knows no time: nobody waits for that guest for ever.
TEST_F(SummerGame, GuestsOfWhomTheServerHasNotHeardComeOnceMore) {
    run().start();
    ASSERT_TRUE(until([&] { return run().isOn(); }));
    play(8);
    for (int guest = 2; guest <= summer::patients; ++guest) sendAway(guest);
    OnShow& on_show = OnShow::getInstance();
    // The game has the guest cured at once, without the treatment that the server would have heard
    // of.
    getOutPatient(*on_show.own(), on_show.idOf(summer::nameOfGuest(1)), hospital::cured);
    play(5);
    // All but one are lost, and the cure has not been counted, so the run can't end yet.
    EXPECT_EQ(run().record().lost, summer::patients - 1);
    play(15);
    // The guest is back under the same name, and sending them away settles the last one.
    EXPECT_TRUE(on_show.idOf(summer::nameOfGuest(1)));
    sendAway(1);
    EXPECT_TRUE(until([&] { return !run().isOn(); }));
}

}  // namespace
