/*
 * Checks what a client keeps and what it drops when its hospital is loaded again: after a plain
 * reload, a lost connection, a new start of the game, a change of account or a reset. A test puts
 * something into the app's records and singletons or reports it to the server, disturbs the
 * connection or the account, and then lets loadAnew() bring the hospital back. The result is read
 * on the client's side from those records, and on the server's side through held() or the
 * database. Where a report is counted, the count is compared with one taken beforehand, so that
 * both a lost and a doubled report show up.
 */
#include <map>

#include "app/app.h"
#include "app/contests/stage_mgr.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/life/let_in.h"
#include "app/life/on_show.h"
#include "app/people/live_hospital.h"
#include "app/people/reports.h"
#include "app/progress/tutorial.h"
#include "app/records/running_stage.h"
#include "app/server_link.h"
#include "app/views/greetings.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "event_patients.h"
#include "framework/serialize.h"
#include "hospital/departures.h"
#include "hospital_game.h"
#include "net/server_messages.h"
#include "temporary_folder.h"
#include "ui/hud/new_function_bubbles.h"
#include "ui/settings/reset_game_view.h"

namespace {

using Reload = HospitalGame;

TEST_F(Reload, OnlyANewStartForgetsTheStageThatIsPlayed) {
    // A reference into the record, so the same name shows the value after either load: 1 after the
    // plain one, 0 after the reset. It relies on the record being changed in place.
    const int& stage = app().record<RunningStage>().cur_step;
    give({{server::Count::level, 10}});
    ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getLevel() > 10; }));
    StageMgr::getInstance().startStage(1);
    play(2);
    application_->replaceScene();
    loadAnew();
    EXPECT_EQ(stage, 1);
    // The result is dropped, so the call matters for what getInstance() itself does, and it has to
    // be done before the request goes out.
    ResetGameView::getInstance();
    ServerLink::getInstance().send("reset_game");
    loadAnew();
    EXPECT_EQ(stage, 0);
}

// The device knows what still had to be read and introduced.
TEST_F(Reload, ANewStartTellsNothingOfTheOldHospital) {
    NewFunctionBubbles::getInstance().tell(NewFunction::stages);
    // Dispatched by hand as if the server had sent it. The reward is serialized text inside the
    // message, not a nested object. It makes the tournament greeting wait, which the next
    // assertion makes sure of; without that, the check after the reset would pass with nothing to
    // forget.
    ServerMessages::getInstance().dispatch("competion_reward_resp",
                                           {{"rank_reward", serialize({{"score", 3000}})}});
    ASSERT_TRUE(Greetings::getInstance().isWaiting(Greeting::tournament));
    ResetGameView::getInstance();
    ServerLink::getInstance().send("reset_game");
    loadAnew();
    EXPECT_FALSE(Greetings::getInstance().isWaiting(Greeting::tournament));
    constexpr int last_step = 70029;
    // The step is written past the client, straight into the database, so another load is needed
    // before the client can know of it. The REPLACE makes this work whether or not the player has
    // such a row already.
    player().database.run("INSERT OR REPLACE INTO tutorial VALUES (?, ?)", player().id, last_step);
    application_->replaceScene();
    loadAnew();
    // A bubble could be waiting behind news or a dialog. Both are cleared in each of the sixty
    // rounds, so that it would get its turn and be found.
    for (int second = 0; second < 60; ++second) {
        readNews();
        DialogManager::getInstance().hideDialog();
        play(1);
        ASSERT_FALSE(find("ui/new_function.layout"));
    }
}

// There the player has another device in their hand, and this one has seen much of the old hospital.
TEST_F(Reload, AHospitalThatBeganAnewOnAnotherDeviceHasNobodyOfTheOldOne) {
    give({{server::Count::level, 10}});
    ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getLevel() > 10; }));
    letIn(300000, {});
    play(5);
    TestGame other(server_);
    other.logIn();
    other.ask("reset_game", {}, "reset_game_resp");
    // It has come as far by now.
    other.give({{server::Count::level, 10}});
    // Both hospitals have been given the same level, so the level can't show this device that it
    // is loading a different one.
    application_->replaceScene();
    loadAnew();
    EXPECT_EQ(patientsOf(PatientEvent::normal), 0);
    EXPECT_TRUE(OnShow::getInstance().own()->diseases_met.empty());
}

// The connection breaks just then, and only the next login tells whether the server has heard.
TEST_F(Reload, WhoeverStartsOverAsTheConnectionBreaksKeepsTheHospitalThatIsThere) {
    // Puts line_ between game and server; the tests here that hang, delay or cut the line call
    // this first.
    playOverLine();
    letIn(300000, {});
    play(5);
    // The order matters. In the first round the server hears nothing, so the patients must still
    // be there, and the second round then has somebody to lose. The other way round, the hospital
    // would already be empty when the first case is checked.
    for (const bool is_heard : {false, true}) {
        ResetGameView::getInstance().begin(engine::stage().scene());
        play(1);
        auto& confirm = engine::widget<engine::Button>(engine::stage().scene(), "red");
        confirm.setEnabled(true);  // "yes" is typed
        confirm.click();
        // The line hangs after the click but before the next frame, so the request gets no
        // further. In the other round it has late_ seconds to arrive before the line is cut.
        if (!is_heard) line_->hang();
        frame(0);
        play(late_);
        line_->cut();
        application_->replaceScene();
        loadAnew();
        // Compares two truths: with is_heard false there must be patients left, with is_heard true
        // there must be none.
        EXPECT_EQ(patientsOf(PatientEvent::normal) == 0, is_heard);
    }
}

// What the device had kept for the next start of the game was about the old one.
TEST_F(Reload, AHospitalThatBeganAnewElsewhereWhileTheGameWasClosedHasNoNewsOfTheOldOne) {
    give({{server::Count::level, 10}});
    ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getLevel() > 10; }));
    ServerMessages::getInstance().dispatch("competion_reward_resp",
                                           {{"rank_reward", serialize({{"score", 3000}})}});
    TestGame other(server_);
    other.logIn();
    other.ask("reset_game", {}, "reset_game_resp");
    application_->replaceScene();
    // Plays the part of the closed game: what the app holds in memory is dropped between the
    // change of scene and the load, without close() and open().
    app().forgetHospital();
    loadAnew();
    EXPECT_FALSE(Greetings::getInstance().isWaiting(Greeting::tournament));
}

TEST_F(Reload, AHospitalThatBeganAnewElsewhereIsStillNewWhenTheGameIsClosedWhileItLoads) {
    const TemporaryFolder phone;
    close();
    // Set between close() and open(), so the game that opens next works in this folder. The second
    // close() and open() below keep it, and so find what the interrupted load has left there.
    data_ = phone.path;
    open();
    ServerMessages::getInstance().dispatch("competion_reward_resp",
                                           {{"rank_reward", serialize({{"score", 3000}})}});
    TestGame other(server_);
    // The account is named so that both clients log in to one hospital.
    other.logIn(app().account);
    other.ask("reset_game", {}, "reset_game_resp");
    application_->replaceScene();
    play(1.5);
    // The load is caught halfway: the game closes as soon as the record says that the opening goes
    // on, and loadAnew() is not called before that.
    ASSERT_TRUE(until([] { return app().record<Opening>().goes_on; }));
    close();
    open();
    EXPECT_FALSE(Greetings::getInstance().isWaiting(Greeting::tournament));
}

// What a connection that hung for long has left unheard comes with the next one, all at once.
TEST_F(Reload, NobodyHasTooMuchToReportToGetIn) {
    // Broken first, so that the 3000 reports pile up on the client and go out with the login that
    // follows. The server must not drop the player for that flood, hence the check after five more
    // seconds.
    ServerLink::getInstance().netBroken();
    for (int i = 0; i < 3000; ++i)
        ServerLink::getInstance().report("item_grant", {{"m_id", "60005"}, {"m_num", 1}});
    loadAnew();
    play(5);
    EXPECT_TRUE(ServerLink::getInstance().connected());
}

// A record made for this test. Its reset value says at which occasion it falls back to its
// defaults: the test expects 3 rescues to outlast a plain reload and to be 0 once the account is
// another.
struct GoesOn {
    static constexpr Reset reset = Reset::game;
    int rescues = 0;
};

// Its shop has another account now, and the game hears of it by nothing but the login.
TEST_F(Reload, WhatGoesOnInAHospitalIsForgottenInAnotherOne) {
    // The assignment yields the field itself, so the reference follows the record and is not a
    // copy of the 3.
    const int& rescues = app().record<GoesOn>().rescues = 3;
    application_->replaceScene();
    loadAnew();
    EXPECT_EQ(rescues, 3);
    app().account = app().mac = "another guest's long id";
    application_->replaceScene();
    loadAnew();
    EXPECT_EQ(rescues, 0);
    // A zero would prove little if the other hospital had not loaded at all.
    EXPECT_TRUE(app().cur_scene);
}

// Whoever never closes the game would else find none any more.
TEST_F(Reload, BringsLandCardsAgain) {
    constexpr int card = 60001, most = 16;
    // The count for this card is put at 16; a plain reload, without any reset, has to empty the
    // whole map.
    OnShow::getInstance().own()->cards_dropped[card] = most;
    application_->replaceScene();
    loadAnew();
    EXPECT_TRUE(OnShow::getInstance().own()->cards_dropped.empty());
}

// One call is one unserved patient: when the report reaches the server, held(patients_unserved)
// rises by exactly one.
void leave() {
    ServerLink::getInstance().report("role_event",
                                     {{"action", "e"}, {"t", "p"}, {"t_id", "p1"}, {"m", 200006}});
}

// The game learns of a lost connection when it has said something into it.
TEST_F(Reload, WhatThePatientsDidCountsWithTheNextConnection) {
    const auto lost = held(server::Count::patients_unserved);
    leave();
    play(1 + late_);
    EXPECT_EQ(held(server::Count::patients_unserved), lost + 1);
    server::World& world = server_.running.world();
    // The server's end is closed directly, so the client isn't told by the test. The id is text on
    // the client and a number on the server, and at() throws if the player isn't online.
    world.close(world.online.at(std::stoll(app().player_id)).connection);
    server_.running.update(server_.now);
    leave();
    ASSERT_TRUE(until([&] { return engine_->paused(); }));
    application_->replaceScene();
    loadAnew();
    play(1 + late_);
    // The first report had arrived and the second went into the dead connection: two in all, so
    // none is lost and the first isn't sent again.
    EXPECT_EQ(held(server::Count::patients_unserved), lost + 2);
}

// The connection was lost with the change to another hospital.
TEST_F(Reload, WhatThePatientsDidCountsWhenThePlayerIsBackInTheirHospital) {
    const auto lost = held(server::Count::patients_unserved);
    ServerLink::getInstance().netBroken();
    leave();
    app().account = app().mac = "another guest's long id";
    loadAnew();
    // The waiting report belongs to the first hospital. It must neither count here nor be thrown
    // away, as the last check finds it back home.
    EXPECT_EQ(held(server::Count::patients_unserved), 0);
    // Has to be the id the test began with, since the last check compares with the count of that
    // hospital.
    app().account = app().mac = "a guest's long id";
    application_->replaceScene();
    loadAnew();
    play(1 + late_);
    EXPECT_EQ(held(server::Count::patients_unserved), lost + 1);
}

// Whoever finds no connection any more closes the game.
TEST_F(Reload, WhatThePatientsDidCountsWithTheNextStart) {
    const TemporaryFolder folder;
    data_ = folder.path;
    close();
    open();
    const auto lost = held(server::Count::patients_unserved);
    ServerLink::getInstance().netBroken();
    leave();
    // Eight hours later the report must still be there to send. The start after it, a minute
    // later, must not send it once more, so the count stays at one above the old one.
    openAt(server_.now + 8 * 3600);
    play(1 + late_);
    EXPECT_EQ(held(server::Count::patients_unserved), lost + 1);
    openAt(server_.now + 60);
    play(1 + late_);
    EXPECT_EQ(held(server::Count::patients_unserved), lost + 1);
    // The folder is destroyed at the end of this body, before the fixture is torn down, so the
    // game is closed while its files still exist.
    close();
}

TEST_F(Reload, WhatThePatientsDidCountsWithTheNextStartAlsoWhenTheGameIsKilled) {
    const TemporaryFolder folder, killed;
    data_ = folder.path;
    playOverLine();
    const auto lost = held(server::Count::patients_unserved);
    line_->hang();
    leave();
    play(1);
    line_->cut();
    ServerLink::getInstance().netBroken();
    // A killed game gets no chance to save. The copy is taken while the game is still running, so
    // it holds what had been written by then; taken after close(), it would also hold whatever
    // closing writes.
    std::filesystem::copy(folder.path, killed.path, std::filesystem::copy_options::recursive);
    close();
    data_ = killed.path;
    openAt(server_.now + 60);
    play(1 + late_);
    EXPECT_EQ(held(server::Count::patients_unserved), lost + 1);
    close();
}

// The game starts, and the guest who has played on this device has an account now.
TEST_F(Reload, WhatThePatientsDidCountsWhenTheHospitalGetsAnAccount) {
    const auto lost = held(server::Count::patients_unserved);
    ServerLink::getInstance().netBroken();
    leave();
    // Unlike the tests with another guest, this changes the account and leaves mac as it is: the
    // device stays the same, and its guest's hospital can be picked from the list and bound to the
    // account.
    app().account = "an account's long id";
    app().reload = false;
    play(2);
    ASSERT_TRUE(until([] { return find("bind"); }));
    auto& hospitals = engine::widget<engine::List>(engine::stage().scene(), "hospitals");
    press(static_cast<engine::Button&>(*hospitals.items().front()));
    press("bind");
    loadAnew();
    play(1 + late_);
    EXPECT_EQ(held(server::Count::patients_unserved), lost + 1);
}

// A step of the tutorial, and a disease that is new here.
TEST_F(Reload, WhatIsToldOnceIsToldAgainAfterALostConnection) {
    constexpr int step = 70004, flu = 200006;
    ServerLink::getInstance().netBroken();
    Tutorial::getInstance().reach(step);
    reportToServer({hospital::Arrived{.m = flu, .new_disease = true}});
    loadAnew();
    play(1 + late_);
    auto& database = player().database;
    // Asked of the database, because the client may know of both by itself even if the server
    // never heard.
    EXPECT_TRUE(database.has("SELECT 1 FROM tutorial WHERE player = ? AND step = ?", player().id, step));
    EXPECT_TRUE(database.has("SELECT 1 FROM disease_met WHERE player = ? AND disease = ?", player().id, flu));
}

TEST_F(Reload, AfterAMaintenanceATapGoesOnWithTheGame) {
    server_.running.setOpen(false);
    play(1 + late_);
    ASSERT_TRUE(find("ok"));
    press("ok");
    play(1 + late_);
    ASSERT_TRUE(find("ok")) << "nobody gets past it";
    server_.running.setOpen(true);
    // The server is open again, but the tap waits until the client counts itself as disconnected.
    // The login that follows the tap then meets an open server.
    ASSERT_TRUE(until([] { return !ServerLink::getInstance().connected(); }));
    press("ok");
    play(0.5);
    loadAnew();
    EXPECT_FALSE(find("ok"));
}

// Else what happens in the next seconds would count for the time before it.
TEST_F(Reload, AnAnswerFromBeforeASleepDoesntTurnTheClockBack) {
    playOverLine();
    line_->delay = 1;
    ServerLink::getInstance().send("heartbeat");
    // With a delay of 1 the answer is still under way after 1.25 seconds. It arrives after the
    // sleep of 300 seconds with a time about that old, far outside the tolerance of 5.
    play(1.25);
    doze(300);
    play(1);
    EXPECT_NEAR(static_cast<double>(app().server_time), server_.now, 5);
}

// Loading keeps a slow computer for seconds, which looks like a sleep.
TEST_F(Reload, ASlowStartKnowsTheTime) {
    // Makes each frame look like a return from the background, for as long as the load takes.
    const auto slow = engine::scheduler().everyFrame([](double) { app().background_time(0); });
    // Not a time at all, so the check can pass only if the load has set the clock.
    app().server_time = -1;
    application_->replaceScene();
    loadAnew();
    EXPECT_NEAR(static_cast<double>(app().server_time), server_.now, 5);
}

TEST_F(Reload, PatientsComeBackWithTheirTraitsAndGhosts) {
    const std::map<int, int> traits = {{1002, 1}, {1004, 3}};
    // Finds the first patient whose traits equal the whole map, values included, and gives back
    // whether a ghost has them. True thus means that traits and ghost both came back; without such
    // a patient it is false.
    const auto isThere = [&] {
        const hospital::Hospital& hospital = *OnShow::getInstance().hospital();
        for (const hospital::Person& person : hospital.people) {
            if (!person.isPatient() || hospital.patient(person.id).affixes != traits) continue;
            return hospital.patient(person.id).possessed;
        }
        return false;
    };
    letIn(300000, traits);
    for (const hospital::Person& person : OnShow::getInstance().own()->people)
        if (person.isPatient()) OnShow::getInstance().own()->patient(person.id).possessed = true;
    // Gives the change a second to be passed on before the scene goes.
    play(1);
    application_->replaceScene();
    loadAnew();
    EXPECT_TRUE(isThere());
    ResetGameView::getInstance();
    ServerLink::getInstance().send("reset_game");
    loadAnew();
    EXPECT_FALSE(isThere());
}

// After a short break, the server's clock may show the same second, and the hospital has the same places.
TEST_F(Reload, PatientsOfTheSameSecondAreNotMistakenForEachOther) {
    const auto arrive = [](int trait) {
        // Set anew for each arrival, so that all three patients come in the very same second.
        HospitalTime::getInstance().setServerTime(1'800'000'000);
        letIn(300000, {{trait, 1}});
        LiveHospital::getInstance().tell();
    };
    const auto withTrait = [](int trait) {
        const hospital::Hospital& hospital = *OnShow::getInstance().own();
        for (const hospital::Person& person : hospital.people)
            if (person.isPatient() && hospital.patient(person.id).affixes.contains(trait)) return person.id;
        // An empty id counts as false, which is how the checks below read "not there".
        return hospital::Id{};
    };
    arrive(1001);
    arrive(1002);
    // Frees the place of 1001 for 1004, who comes in the same second. If second and place were all
    // that told patients apart, 1004 could be taken for the one who left and go missing after the
    // load.
    ASSERT_TRUE(getOutPatient(*OnShow::getInstance().own(), withTrait(1001), hospital::silently));
    application_->replaceScene();
    loadAnew();
    arrive(1004);
    application_->replaceScene();
    loadAnew();
    EXPECT_TRUE(withTrait(1002));
    EXPECT_TRUE(withTrait(1004));
}

}  // namespace
