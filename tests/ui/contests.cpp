/*
 * Puts every kind of contest that brings its own patients through the same trial: the game is
 * closed, the connection breaks, the player goes visiting. Each test describes its contest as a
 * set of functions, and goOnWhateverComesBetween begins it, interrupts it three times and ends it.
 * After each interruption it compares the patients who are here and those who have left with the
 * numbers from before, to see that nobody is lost, doubled or set back. The patients are changed
 * directly in the player's own hospital.
 */
#include <algorithm>
#include <functional>
#include <string>

#include "app/agreement.h"
#include "app/app.h"
#include "app/contests/busy.h"
#include "app/contests/emergencies.h"
#include "app/contests/stage_mgr.h"
#include "app/contests/tournament_mgr.h"
#include "app/events/seasons.h"
#include "app/events/summer_run.h"
#include "app/life/on_show.h"
#include "app/people/live_hospital.h"
#include "app/server_link.h"
#include "app/unions/union_mgr.h"
#include "app/unions/union_quests.h"
#include "app/visits/visit_mgr.h"
#include "data/unions.h"
#include "event_patients.h"
#include "hospital/departures.h"
#include "hospital_game.h"
#include "server/accounts.h"
#include "temporary_folder.h"
#include "ui/windows/set_out.h"

namespace {

// What all share that bring patients of their own: whatever comes between, they go on.
class Contests : public HospitalGame {
 protected:
    // Both are seconds since 1970: the first falls on a Saturday morning, the second on a day in
    // July, both in UTC. The tournament and the summer run are opened at these times because they
    // aren't always on.
    static constexpr double saturday = 1'700'298'000, in_july = 1'721'476'800;

    // The game is closed before its data folder is changed. phone_ is a member and so exists
    // before this body runs; with a folder that outlives each closing, the game finds its data
    // when it opens again.
    Contests() : HospitalGame(20) {
        close();
        data_ = phone_.path;
    }
    // Has to close here: phone_ is destroyed right after this body and before the base class, so a
    // game still open would lose its folder.
    ~Contests() override { close(); }

    static Emergencies& emergencies() { return Emergencies::getInstance(); }
    static TournamentMgr& arena() { return TournamentMgr::getInstance(); }
    static UnionQuests& quests() { return UnionQuests::getInstance(); }
    static SummerRun& run() { return SummerRun::getInstance(); }

    // begin and end may play time and wait. gone must rise by one for each patient that leaves, as
    // it is read before and after every departure.
    struct Contest {
        PatientEvent event;
        Busy is;
        std::function<void()> begin;
        // How many of its patients have been here and left.
        std::function<int()> gone;
        std::function<void()> end;
    };

    // Sends away at most as many as asked for. Only departures that getOutPatient reports are
    // subtracted, so somebody who can't be sent off doesn't use up the number; at 0 the rest are
    // passed over.
    static void sendAway(PatientEvent event, int patients) {
        hospital::Hospital& hospital = *OnShow::getInstance().own();
        for (const hospital::Person& person : hospital.people) {
            if (patients && person.isPatient() && hospital.patient(person.id).event == event)
                patients -= getOutPatient(hospital, person.id, hospital::sent_away);
        }
    }

    // One of them has paid so much that one knows them again.
    static constexpr int fortune = 77'777;
    // Takes the last one of the event who hasn't left. Telling the hospital of the changed row is
    // part of it: a cost set silently would not be noticed by those who listen for changes.
    static void makeOnePay(PatientEvent event) {
        hospital::Hospital& hospital = *OnShow::getInstance().own();
        hospital::Id last;
        for (const hospital::Person& person : hospital.people) {
            if (person.isPatient() && !hasLeft(person) && hospital.patient(person.id).event == event)
                last = person.id;
        }
        hospital.patient(last).cost = fortune;
        hospital.tell(hospital::RowChanged{last, hospital::RowChanged::What::changed});
    }
    static bool hasOnePaid() {
        const hospital::Hospital& hospital = *OnShow::getInstance().own();
        for (const hospital::Person& person : hospital.people) {
            // At least the fortune, not exactly, because a patient may pay for more treatment in
            // the meantime.
            if (person.isPatient() && hospital.patient(person.id).cost >= fortune) return true;
        }
        return false;
    }

    void goOnWhateverComesBetween(const Contest& contest) {
        const auto here = [&] { return patientsOf(contest.event); };
        // Patients of the day who were sent home count too, so that sending them off for the
        // contest doesn't look like losing them.
        const auto ofDay = [] {
            return patientsOf(PatientEvent::normal) +
                   static_cast<int>(OnShow::getInstance().own()->sent_home.size());
        };
        const auto isOn = [&] { return goesOn(contest.is); };
        const auto oneLeaves = [&] {
            const int before = contest.gone();
            sendAway(contest.event, 1);
            play(0.25);
            EXPECT_TRUE(until([&] { return contest.gone() > before; })) << "its numbers go on";
        };
        // Taken before the contest begins, to compare with at the very end.
        const int day = ofDay();
        contest.begin();
        ASSERT_TRUE(until(isOn));
        play(100);
        oneLeaves();

        const struct {
            const char* what;
            std::function<void()> happens;
        } between[] = {
            {"the game is closed",
             [&] {
                 close();
                 openAt(server_.now + 30 + loading_);
             }},
            {"the connection is lost",
             [&] {
                 ServerLink::getInstance().netBroken();
                 loadAnew();
             }},
            {"a visit",
             [&] {
                 // A challenge or a tournament keeps the player at home, so there the journey must
                 // not take place and isMyCity stays true. With the others the player leaves,
                 // stays 30 seconds and returns, and the staff has to be back before anything is
                 // checked.
                 setOut(std::to_string(newPlayer(server_.running.world())), "Ben's");
                 const bool needs_the_player = contest.is == Busy::stage || contest.is == Busy::tournament;
                 ASSERT_EQ(app().isMyCity, needs_the_player);
                 if (needs_the_player) return;
                 play(30);
                 VisitMgr::getInstance().goBackCity();
                 ASSERT_TRUE(until([] { return LiveHospital::getInstance().isStaffThere(); }));
             }},
        };
        for (const auto& [what, happens] : between) {
            SCOPED_TRACE(what);
            // Marks one patient before each interruption. Finding the fortune afterwards shows
            // that the same patients were brought back, not new ones in their place.
            makeOnePay(contest.event);
            play(0.25);
            const int were_here = here(), had_gone = contest.gone();
            happens();
            ASSERT_TRUE(until(isOn));
            EXPECT_GE(here(), were_here - 1) << "they are back at once";
            EXPECT_TRUE(hasOnePaid()) << "as far as they were";
            EXPECT_GE(contest.gone(), had_gone);
            play(5);
            // Those here and those gone together may grow by only a few newcomers. With 6 here, 10
            // gone and late_ at 0, up to 18 are allowed; if all 6 came a second time, it would be
            // 22.
            EXPECT_LE(here() + contest.gone(), were_here + had_gone + 2 + late_) << "nobody comes twice";
            oneLeaves();
        }

        contest.end();
        ASSERT_TRUE(until([&] { return !isOn(); }));
        play(5);
        EXPECT_EQ(here(), 0);
        // Most of the day's patients must have stayed or been sent home in order. The division is
        // in whole numbers: from 10 at the start, 30 / 4 gives 7, so at least 8 are needed.
        EXPECT_GT(ofDay(), day * 3 / 4);
    }

    const TemporaryFolder phone_;
};

TEST_F(Contests, AnEmergencyGoesOn) {
    open();
    goOnWhateverComesBetween({.event = PatientEvent::emergency,
                              .is = Busy::emergency,
                              .begin =
                                  [&] {
                                      // Batches come from the server, so the first one has no kind
                                      // to create until the answer is there.
                                      emergencies().askForBatches();
                                      ASSERT_TRUE(until([] { return emergencies().batches()[0].kind > 0; }));
                                      emergencies().create(emergencies().batches()[0].kind, false);
                                  },
                              .gone = [] { return emergencies().present()->f_num; },
                              .end =
                                  [&] {
                                      // An emergency ends by its time running out: the seconds
                                      // left are slept through, and two more are played. The claim
                                      // comes only once it is over, and closes it.
                                      doze(emergencies().present()->secondsLeft());
                                      play(2);
                                      ASSERT_TRUE(until([] { return emergencies().isOver(); }));
                                      emergencies().claim();
                                  }});
}

TEST_F(Contests, AChallengeGoesOn) {
    // The only contest here that needs no preparation: it starts and quits by one call each, and
    // its visits count those who have left.
    open();
    goOnWhateverComesBetween({.event = PatientEvent::stage,
                              .is = Busy::stage,
                              .begin = [] { StageMgr::getInstance().startStage(1); },
                              .gone = [] { return StageMgr::getInstance().present().visits; },
                              .end = [] { StageMgr::getInstance().quit(); }});
}

TEST_F(Contests, ARoundOfATournamentGoesOn) {
    openAt(saturday);
    // Accepting has to wait until the match is known to have begun, even though the clock already
    // stands on a Saturday.
    ASSERT_TRUE(until([] { return arena().getIsMatchBegin(); }));
    goOnWhateverComesBetween({.event = PatientEvent::tournament,
                              .is = Busy::tournament,
                              .begin = [] { arena().accept(1); },
                              .gone = [] { return arena().getQuestInfo()->accept; },
                              .end = [] { arena().giveUp(); }});
}

TEST_F(Contests, AQuestOfTheUnionGoesOn) {
    open();
    goOnWhateverComesBetween(
        {.event = PatientEvent::union_quest,
         .is = Busy::union_quest,
         .begin =
             [&] {
                 // Founding a union costs money, so the price is agreed to beforehand; only with a
                 // union does a board of quests appear.
                 agreeTo({.money = union_founding_price});
                 UnionMgr::getInstance().create("Night Owls", {}, {});
                 ASSERT_TRUE(until([] { return !quests().board().empty(); }));
                 const auto patients =
                     std::ranges::find(UnionQuestRow::all(), UnionQuestKind::patients, &UnionQuestRow::kind);
                 // Which quests lie on the board isn't up to the test, and some bring no patients.
                 // The one at place 1 is therefore exchanged in the database, and the board is
                 // asked for again.
                 player().database.run("UPDATE union_slot SET task = ?, traits = '' WHERE place = 1",
                                       patients->id);
                 quests().refresh();
                 // Until the new board has arrived, place 1 still holds the old quest, and that
                 // one would be taken.
                 ASSERT_TRUE(until([&] { return quests().board().at(1).id == patients->id; }));
                 quests().take(quests().board().at(1));
             },
         .gone = [] { return quests().own()->finished; },
         .end = [] { quests().giveUp(); }});
}

TEST_F(Contests, ASummerRunGoesOn) {
    openAt(in_july);
    // The season is awaited before the run starts. A run has no giving up here: its patients are
    // sent away until it is over, and the cured and the lost together are those who have left.
    ASSERT_TRUE(until([] { return Seasons::getInstance().runs(Season::summer); }));
    goOnWhateverComesBetween({.event = PatientEvent::summer,
                              .is = Busy::summer,
                              .begin = [] { run().start(); },
                              .gone = [] { return run().record().cured + run().record().lost; },
                              .end = [] { sendAway(PatientEvent::summer, summer::patients); }});
}

}  // namespace
