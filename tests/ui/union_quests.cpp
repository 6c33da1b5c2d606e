/*
 * Checks the quests of a union's race by playing a client against a test server. The fixture
 * founds a union and waits for its board; the tests then put a chosen quest on the board, take it
 * and watch the patients, windows and medals that follow. States that would take long to reach are
 * written straight into the server's database. The client doesn't know of such a write until it
 * asks again, so a refresh, a reload or a wait for the window's own asking comes before the check.
 */
#include "app/unions/union_quests.h"

#include <algorithm>
#include <string>

#include "app/agreement.h"
#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/contests/busy.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/unions/union_gifts.h"
#include "app/unions/union_mgr.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/unions.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "event_patients.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "net/server_messages.h"
#include "server/accounts.h"
#include "server/deeds.h"
#include "server/union.h"
#include "server/union_race.h"
#include "ui/patients/disease_facts.h"
#include "ui/unions/union_quest_view.h"

namespace {

// Gives the id of the first quest of that kind, or 0 if the table has none. The tests use the id
// without a check, so they count on a row for the kinds they ask for.
int firstTask(UnionQuestKind kind) {
    for (const auto& task : UnionQuestRow::all()) {
        if (task.kind() == kind) return task.id;
    }
    return 0;
}

// A member of a union that takes part in the race of the week.
class UnionQuestGame : public HospitalGame {
 protected:
    UnionQuestGame() : HospitalGame(30) {
        give({{server::Count::money, union_founding_price}});
        agreeTo({.money = union_founding_price});
        unions().create("Night Owls", {}, {});
        until([] { return !quests().board().empty(); });
    }

    static UnionMgr& unions() { return UnionMgr::getInstance(); }
    static UnionQuests& quests() { return UnionQuests::getInstance(); }

    // Writes the quest into the slot on the server, then refreshes and waits until the client's
    // board shows it. A failed ASSERT_TRUE leaves just this helper; the test itself goes on.
    void offer(int place, int task) {
        player().database.run("UPDATE union_slot SET task = ?, traits = '' WHERE place = ?", task, place);
        quests().refresh();
        ASSERT_TRUE(until([&] { return quests().board().at(place).id == task; }));
    }
    // The first place on the board offers this one.
    void take(int task) {
        offer(1, task);
        quests().take(quests().board().at(1));
        ASSERT_TRUE(until([&] { return quests().own() && unions().getUnionInfo().race.taken; }));
    }
    // Once it is handed in, the union passes its first milestone.
    void fulfilOneBeforeTheFirstMilestone() {
        const int task = firstTask(UnionQuestKind::cure);
        take(task);
        did(player(), server::Deed::cured, UnionQuestRow::get(task)->goal());
        // One medal short of the milestone, so a quest worth a single medal is enough to pass it.
        // The goal is met already, but handing in is left to the test.
        player().database.run("UPDATE union_runner SET medals = ? WHERE home = ?", union_milestones[0] - 1,
                              unionOf(player())->id);
        ASSERT_TRUE(until([] { return quests().own()->isDone(); }));
    }
};

TEST_F(UnionQuestGame, BringsItsPatientsUntilItIsOver) {
    take(firstTask(UnionQuestKind::patients));
    EXPECT_TRUE(goesOn(Busy::union_quest));
    const auto here = [] {
        int patients = 0;
        const auto& hospital = *OnShow::getInstance().own();
        // The order matters: patient() is asked just for those who are patients, not for the
        // staff.
        for (const auto& person : hospital.people)
            patients +=
                person.isPatient() && hospital.patient(person.id).event == hospital::Event::union_quest;
        return patients;
    };
    play(60);
    const int came = here();
    EXPECT_GT(came, 1);

    // Whoever comes back after some hours finds no crowd that is as good as cured: they still come one by
    // one.
    openAt(server_.now + 3 * 3600);
    ASSERT_TRUE(until([] { return goesOn(Busy::union_quest); }));
    EXPECT_LE(here(), came);

    // Whoever gives it up has lost the try, and its patients leave.
    const int left = unions().getUnionInfo().race.questsLeft();
    quests().giveUp();
    ASSERT_TRUE(until([&] { return !quests().own() && !quests().log().empty(); }));
    EXPECT_FALSE(goesOn(Busy::union_quest));
    EXPECT_EQ(unions().getUnionInfo().race.questsLeft(), left);
    play(60);
    EXPECT_EQ(here(), 0);
}

TEST_F(UnionQuestGame, IsInNobodysWayOnceAllItsPatientsHaveGone) {
    const int task = firstTask(UnionQuestKind::patients);
    take(task);
    ASSERT_TRUE(goesOn(Busy::union_quest));
    player().database.run("UPDATE union_quest SET finished = ?", UnionQuestRow::get(task)->num);
    quests().refresh();
    ASSERT_TRUE(until([] { return quests().own()->isDone(); }));
    // Until it is handed in, the board asks again and again.
    for (int look = 0; look < 2; ++look) {
        // The first look follows the refresh above, the second a further answer with the same
        // finished quest, which must not make it go on again.
        play(2);
        EXPECT_FALSE(goesOn(Busy::union_quest));
        quests().refresh();
        awaitAnswers();
    }
}

// As on another device, in the middle of it.
TEST_F(UnionQuestGame, LeavesNobodyBehindWhenThePlayerHasLeftTheUnion) {
    take(firstTask(UnionQuestKind::patients));
    play(60);
    ASSERT_GT(patientsOf(PatientEvent::union_quest), 0);
    // A second client on the same account leaves the union through the server. The first one takes
    // no part in this and learns of it when it loads anew.
    TestGame tablet(server_);
    tablet.logIn(app().account);
    tablet.ask("quit_union", {}, "quit_union_resp");
    application_->replaceScene();
    loadAnew();
    EXPECT_TRUE(until([] { return patientsOf(PatientEvent::union_quest) == 0; }));
}

// There its patients were cured, or it made way for one that sends none.
TEST_F(UnionQuestGame, LeavesNobodyBehindWhenItIsOverOnAnotherDevice) {
    const int task = firstTask(UnionQuestKind::patients), other = firstTask(UnionQuestKind::cure);
    take(task);
    play(60);
    ASSERT_GT(patientsOf(PatientEvent::union_quest), 0);
    // The first pass leaves the same quest with its full number finished, the second puts a quest
    // to cure in its place with 0 finished. In both, the patients that came before must go.
    for (const auto& [now, finished] : {std::pair(task, UnionQuestRow::get(task)->num), {other, 0}}) {
        // Puts the patients' quest back unfinished, since the first pass has left it finished, and
        // gives new patients a minute to come.
        player().database.run("UPDATE union_quest SET task = ?, finished = 0", task);
        quests().refresh();
        play(60);
        ASSERT_GT(patientsOf(PatientEvent::union_quest), 0);
        player().database.run("UPDATE union_quest SET task = ?, finished = ?", now, finished);
        application_->replaceScene();
        loadAnew();
        EXPECT_TRUE(until([] { return patientsOf(PatientEvent::union_quest) == 0; })) << now;
    }
}

// It is one of sixteen: nobody takes one for nothing that they can't do yet.
TEST_F(UnionQuestGame, SaysBeforehandWhatIsInItsWay) {
    constexpr int start_it = 609383, earlier_stages_first = 605032;
    constexpr int injection_room = 201, witch_doctor = 205;
    // Finds a super_cure quest whose disease is healed in the given room. The second parameter is
    // looked up as a disease, which may give null, so that is checked before heal is read. The
    // result is used without a check, so such a quest must be in the table.
    const auto toughTaskFor = [](int room_type) {
        return std::ranges::find_if(UnionQuestRow::all(),
                                    [room_type](const UnionQuestRow& row) {
                                        const auto* const disease = DiseaseRow::get(row.second_parameter);
                                        return row.kind() == UnionQuestKind::super_cure && disease &&
                                               disease->heal == room_type;
                                    })
            ->id;
    };
    player().database.run("DELETE FROM stage_best");
    application_->replaceScene();
    loadAnew();
    offer(3, firstTask(UnionQuestKind::challenge));
    offer(2, toughTaskFor(injection_room));
    offer(1, toughTaskFor(witch_doctor));
    openWindow(DialogId::union_quests);
    auto& scene = engine::stage().scene();
    play(1 + late_);
    // Presses start for the slot and gives back the words of the message that appears. They are
    // copied before the window closes, as the label goes with it.
    const auto question = [&](const char* slot) {
        press(slot);
        play(0.5);
        press("start");
        play(1);
        const std::string words = engine::widget<engine::Label>(scene, "message").text();
        engine::closeFrontWindow();
        play(1);
        return words;
    };
    EXPECT_EQ(question("slot1"), lackText(witch_doctor, RoomLack::both));
    EXPECT_EQ(question("slot2"), getlang(start_it));
    EXPECT_EQ(question("slot3"), getlang(earlier_stages_first));
}

// The board has something for those who are further, too.
TEST_F(UnionQuestGame, SellsNobodyAnotherForWhichTheirLevelIsTooLow) {
    const auto hardest = std::ranges::max_element(UnionQuestRow::all(), {}, &UnionQuestRow::level);
    ASSERT_GT(hardest->level, HospitalInfo::getInstance().getLevel());
    offer(2, firstTask(UnionQuestKind::cure));
    offer(1, hardest->id);
    unions().count(unions().getUnionInfo().race.questsLeft(), 0, 0);
    openWindow(DialogId::union_quests);
    play(1 + late_);
    // Slot 1 holds the quest whose level is too high, so its buy button is off; slot 2 has one
    // within reach and can be bought.
    for (const auto& [slot, sells] : {std::pair{"slot1", false}, {"slot2", true}}) {
        press(slot);
        play(0.5);
        EXPECT_EQ(engine::widget<engine::Button>(engine::stage().scene(), "buy").enabled(), sells) << slot;
    }
}

TEST_F(UnionQuestGame, WhatCanBeTakenStandsAboveWhatOthersDo) {
    // Ben plays on the server alone, without a client. His quest is written into the database with
    // an hour to run, so that others() has something to show.
    const server::Player ben(server_.running.world(), server::newPlayer(server_.running.world()));
    const auto home = unionOf(player())->id;
    enter(ben, home);
    ben.database.run("INSERT INTO union_quest VALUES (?, ?, ?, '', ?, ?, 0, 0)", ben.id, home,
                     firstTask(UnionQuestKind::cure), ben.now, ben.now + 3600);
    openWindow(DialogId::union_quests);
    ASSERT_TRUE(until([] { return !quests().others().empty(); }));
    play(1);
    const engine::Node& offers = *find("slot1")->parent();
    EXPECT_EQ(&*offers.parent()->children().front(), &offers);
}

TEST_F(UnionQuestGame, ARaceRunsAlsoBeforeTheFirstMedal) {
    constexpr int no_race = 609379;
    openWindow(DialogId::union_quests, RacePage::ranking);
    ASSERT_TRUE(until([] { return find("nobody") && find("nobody")->shown(); }));
    EXPECT_NE(engine::widget<engine::Label>(*find("nobody")->parent(), "nobody").text(), getlang(no_race));
    // The page shows them without being opened anew.
    player().database.run("UPDATE union_runner SET medals = 50 WHERE home = ?", unionOf(player())->id);
    // One second more than the fifteen between two askings of the window, so that one of them
    // falls into this time.
    play(16);
    EXPECT_TRUE(until([] { return !find("nobody")->shown(); }));
}

TEST_F(UnionQuestGame, ItsQuestionsGoWithTheRace) {
    // Twenty seconds before the race ends, which leaves time to open the question; the 25 seconds
    // further down then go past the end.
    openAt(static_cast<double>(unions().getUnionInfo().race.ends) - 20);
    openWindow(DialogId::union_quests);
    play(1 + late_);
    press("slot1");
    play(0.5);
    const auto time = [] { return engine::widget<engine::Label>(*find("chosen"), "time").text(); };
    const std::string before = time();
    press("start");
    play(2);
    EXPECT_NE(time(), before);
    ASSERT_TRUE(find("message"));
    play(25 + late_);
    EXPECT_FALSE(find("message"));
}

TEST_F(UnionQuestGame, ItsQuestionsGoWithTheQuest) {
    take(firstTask(UnionQuestKind::cure));
    player().database.run("UPDATE union_quest SET ends = ?", static_cast<std::int64_t>(server_.now) + 20);
    quests().refresh();
    openWindow(DialogId::union_quests);
    play(2 + late_);
    press("reset");
    play(1);
    ASSERT_TRUE(find("message"));
    // The window asks anew every fifteen seconds.
    play(40 + late_);
    EXPECT_FALSE(find("message"));
}

TEST_F(UnionQuestGame, WhoeverWatchesTheRaceSeesHowItEnded) {
    openAt(static_cast<double>(unions().getUnionInfo().race.ends) - 20);
    openWindow(DialogId::union_quests, RacePage::race);
    play(1 + late_);
    EXPECT_FALSE(find("standing"));
    play(90 + late_);
    EXPECT_TRUE(until([] { return find("standing"); }));
}

TEST_F(UnionQuestGame, ItsRunnersGoOnWhileThePlayerWatches) {
    openWindow(DialogId::union_quests, RacePage::race);
    ASSERT_TRUE(until([] { return find("lanes") && find("lanes")->find("medals"); }));
    // Without a WHERE this sets all runners to 300, so it doesn't matter whose lane comes first.
    player().database.run("UPDATE union_runner SET medals = 300");
    play(20 + late_);
    EXPECT_EQ(engine::widget<engine::Label>(*find("lanes")->children()[0], "medals").text(), "300");
}

TEST_F(UnionQuestGame, ItsSignLeadsToWhereItIsHandedIn) {
    take(firstTask(UnionQuestKind::cure));
    // The window was last open at another page, yet the sign must lead to the player's own quest.
    openWindow(DialogId::union_quests, RacePage::ranking);
    closeWindow(DialogId::union_quests);
    play(1);
    press("union_quest_bubble");
    EXPECT_TRUE(until([] { return find("own_quest"); }));
}

TEST_F(UnionQuestGame, ItsRewardsOpenWhileTheyAreLookedAt) {
    fulfilOneBeforeTheFirstMilestone();
    openWindow(DialogId::union_quests, RacePage::rewards);
    play(1 + late_);
    // A choice among the tiers marks a reward that can be taken. It must appear while the page
    // stays open, once handing in has passed the milestone.
    const auto isOpen = [] { return find("tiers")->find("choice1") != nullptr; };
    ASSERT_FALSE(isOpen());
    quests().handIn();
    EXPECT_TRUE(until(isOpen));
}

// In this race, the player has been in another union, which had won more.
TEST_F(UnionQuestGame, ItsSignGoesWhereNothingIsLeftToTake) {
    // The claim hangs on the player and the start of the race. As the first reward is claimed
    // already, the milestone passed here brings nothing to take, and rewards_wait has to go.
    player().database.run("INSERT INTO union_claim VALUES (?, ?, 1, 1)", player().id,
                          server::presentRace(server_.running.world())->begins);
    fulfilOneBeforeTheFirstMilestone();
    quests().handIn();
    ASSERT_TRUE(until([] { return unions().getUnionInfo().race.medals >= union_milestones[0]; }));
    openWindow(DialogId::union_quests, RacePage::rewards);
    EXPECT_TRUE(until([] { return !unions().getUnionInfo().race.rewards_wait; }));
}

TEST_F(UnionQuestGame, EarnsMedalsAndContribution) {
    const int task = firstTask(UnionQuestKind::cure);
    take(task);
    EXPECT_FALSE(goesOn(Busy::union_quest)) << "it brings nobody";
    // Who leaves now loses it, or the whole union, and is told so.
    constexpr int sure_to_dissolve = 609329, sure_during_a_quest = 690205;
    openWindow(DialogId::unions);
    ASSERT_TRUE(until([] { return find("leave"); }));
    const auto question = [this] {
        press("leave");
        const std::string words = engine::widget<engine::Label>(*find("choices")->parent(), "message").text();
        engine::closeFrontWindow();
        return words;
    };
    // The quest is running already, yet the question is about the union: for its last member,
    // dissolving it comes first.
    EXPECT_EQ(question(), getlang(sure_to_dissolve));
    const server::Player other(server_.running.world(), newPlayer(server_.running.world()));
    ASSERT_EQ(enter(other, unionOf(player())->id), server::Joining::done);
    // Neighbours of the town don't keep it.
    player().database.run("INSERT INTO neighbour VALUES (1, ?, 0, 1)", other.id);
    unions().askAgain();
    ASSERT_TRUE(until([] { return unions().getUnionInfo().member_list.size() == 2; }));
    EXPECT_EQ(question(), getlang(sure_to_dissolve));
    player().database.run("DELETE FROM neighbour");
    unions().askAgain();
    // Once the other is a member who is not of the town, the union outlives the player, and the
    // question turns to the quest that would be lost.
    ASSERT_TRUE(
        until([&] { return !unions().getUnionInfo().member_list.at(std::to_string(other.id)).of_town; }));
    EXPECT_EQ(question(), getlang(sure_during_a_quest));
    closeWindow(DialogId::unions);
    const auto& row = *UnionQuestRow::get(task);
    did(player(), server::Deed::cured, row.goal());
    ASSERT_TRUE(until([] { return quests().own()->isDone(); }));
    const int medals = unions().getUnionInfo().race.medals;
    openWindow(DialogId::union_quests, RacePage::race);
    ASSERT_TRUE(until([] { return find("lanes") && find("lanes")->find("medals"); }));
    // An invented answer: a rival with one medal more stands first, the player's union second. It
    // is passed in as a message from the server would be, so the open page shows it.
    const Value ahead = {{"rank", 0}, {"union_info", {{"union_id", "0"}, {"medal", medals + 1}}}},
                own = {{"rank", 1},
                       {"union_info", {{"union_id", unions().getUnionInfo().union_id}, {"medal", medals}}}};
    ServerMessages::getInstance().dispatch("get_union_match_resp",
                                           {{"rt", serialize(Value::list({ahead, own}))}});
    const auto places = [] {
        const auto lanes = find("lanes")->children();
        return engine::widget<engine::Label>(*lanes[0], "place").text() +
               engine::widget<engine::Label>(*lanes[1], "place").text();
    };
    EXPECT_EQ(places(), "12");
    int earned = 0;
    const int keys = UnionGifts::keysFor(1);
    const auto listening = UnionGifts::getInstance().key_earned.listen([&](int key) { earned = key; });
    quests().handIn();
    ASSERT_TRUE(until([] { return !quests().own(); }));
    // The medals may have grown by more than the score, so this is a lower bound; the points must
    // match the score exactly.
    EXPECT_GE(unions().getUnionInfo().race.medals, medals + row.score());
    EXPECT_EQ(unions().getUnionInfo().race.points, row.score());
    EXPECT_EQ(unions().getUnionInfo().race.taken, 1);
    // Whoever watches the race sees the union run on, past the one that was ahead.
    play(2);
    // The lanes stay where they are and the numbers swap: the rival in the first lane now reads 2,
    // the player's union in the second reads 1.
    EXPECT_EQ(places(), "21");
    EXPECT_EQ(engine::widget<engine::Label>(*find("lanes")->children()[1], "medals").text(),
              formatNumber(unions().getUnionInfo().race.medals));

    // The first quest of a day earns a key, and the player hears of it at once.
    EXPECT_TRUE(until([&] { return earned == 1 && UnionGifts::keysFor(1) == keys + 1; }));
}

}  // namespace
