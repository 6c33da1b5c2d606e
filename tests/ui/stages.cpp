/*
 * Plays stages in a whole game that talks to a server held by the test, and looks at the outcome
 * on the screen, in the hospital and in the tally. A test starts a stage, lets seconds pass with
 * play, and disturbs it by closing the game, breaking the connection, restarting the stage or
 * moving the map. Both sides count the stage, so several tests load the game anew and compare what
 * was noted before with what is there afterwards. Waiting for isPlay comes first wherever a test
 * needs the stage to be running.
 */
#include "app/advisor/advisor.h"
#include "app/contests/stage_mgr.h"
#include "app/devices/device_mgr.h"
#include "app/hospital_time.h"
#include "app/life/on_show.h"
#include "app/map/first_land.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/map/objects_loader.h"
#include "app/people/live_hospital.h"
#include "app/placing/hand.h"
#include "app/records/running_stage.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/views/greetings.h"
#include "data/lang.h"
#include "engine/sprite.h"
#include "engine/widgets/form.h"
#include "event_patients.h"
#include "hospital/arrivals.h"
#include "hospital/departures.h"
#include "hospital_game.h"
#include "server/deeds.h"
#include "temporary_folder.h"
#include "ui/contests/stage_ends.h"
#include "ui/contests/stage_entry.h"
#include "ui/contests/stage_map.h"
#include "ui/contests/stage_payment.h"
#include "ui/hud/new_function_bubbles.h"
#include "ui/patients/disease_facts.h"
#include "ui/patients/patient_cards.h"

namespace {

class Stages : public HospitalGame {
 protected:
    Stages() : HospitalGame(10) {}

    static StageMgr& stages() { return StageMgr::getInstance(); }
    // Counts the patients who have been at the desk and are still staying. Whoever is going drops
    // out, so the number can fall while nothing is wrong. The patient's record is looked up only
    // once isPatient has held.
    static int whoHasBeenAtTheDesk() {
        const hospital::Hospital& hospital = *OnShow::getInstance().own();
        int number = 0;
        for (const hospital::Person& person : hospital.people)
            number += person.isPatient() && !person.isGoing() && hospital.patient(person.id).was_at_desk;
        return number;
    }
    // The text id of the first patient in line, in the order of the hospital's people, or an empty
    // string when nobody stands there.
    static std::string somebodyInLine() {
        for (const hospital::Person& person : OnShow::getInstance().own()->people)
            if (person.isPatient() && person.spot == hospital::Spot::line)
                return OnShow::getInstance().textOf(person.id);
        return "";
    }
};

// The game is closed in the middle of one, and opened again some minutes later.
TEST_F(Stages, GoOnWhereTheyWereLeft) {
    // The game that is already open has to go first, for data_ is meant for the game that open()
    // begins next.
    close();
    const TemporaryFolder phone;
    data_ = phone.path;
    open();
    stages().startStage(1);
    play(100);
    const StageTally before = stages().present().tally;
    const int here = whoHasBeenAtTheDesk();
    // With at least 3 of them, the bound further down, here - 1, is at least 2. A stage that came
    // back empty can't pass it.
    ASSERT_GT(here, 2);
    close();
    for (int i = 0; i < 10; ++i) server_.pass(0.1);  // it sees that the game has gone
    // These 300 seconds pass for the server alone, while no game is open.
    server_.pass(300);
    open();
    ASSERT_TRUE(until([] { return stages().isPlay(); }));
    // The stage had run for 100 seconds, and the pause must not count: with it the clock would
    // stand near 400, far outside the tolerance.
    EXPECT_NEAR(stages().present().pass_time, 100, 10 + loading_);
    EXPECT_EQ(stages().present().tally.ended, before.ended);
    // Over a slow line, somebody may have paid before the game stood.
    EXPECT_NEAR(stages().present().tally.money, before.money, 100 * late_);
    bool is_covered = false;
    // The greeting does nothing but set the flag, so the flag tells whether it was let through
    // within the next six seconds.
    Greetings::getInstance().add(Greeting::opinion, [&] { is_covered = true; });
    play(6);
    EXPECT_FALSE(is_covered) << "the clock runs";
    EXPECT_GE(whoHasBeenAtTheDesk(), here - 1) << "nobody begins anew";
    EXPECT_FALSE(OnShow::getInstance().own()->sent_home.empty()) << "the day's patients come after it";
    const auto& map = MapMgr::getInstance();
    // Noted before showAll and compared three seconds later: a distance below 1 means that nothing
    // has led the map away a second time.
    const engine::Point seen = map.getPosition();
    RoomMgr::getInstance().showAll();
    play(3);
    EXPECT_LT(engine::distance(map.getPosition(), seen), 1) << "the helicopter has shown itself";

    int ends = 0;
    const auto listening = stages().ended.listen([&](const StageMgr::Result&) { ++ends; });
    // Two things are opened that the end of the stage has to close: the cards of somebody in line
    // and the question about leaving. That both are there is checked first, else finding neither
    // at the end would prove nothing.
    PatientPopups::getInstance().showLine(somebodyInLine());
    askToLeaveStage();
    EXPECT_TRUE(find("heads") && find("choices"));
    // At most 500 seconds in steps of ten, but no longer than the stage lasts.
    for (int i = 0; i < 50 && stages().isPlay(); ++i) play(10);
    EXPECT_FALSE(find("choices")) << "there is nothing to leave any more";
    EXPECT_FALSE(find("heads")) << "nor anybody in line";
    // The listener may hear of the end later than isPlay turns false, hence the waiting.
    EXPECT_TRUE(until([&] { return ends == 1; }));
    // The folder is a local of this test and goes when it returns, before the fixture does. So the
    // game that uses it is closed here.
    close();
}

TEST_F(Stages, NobodySpeaksOverTheTroubleThatThePlayerIsLedTo) {
    stages().startStage(1);
    ASSERT_TRUE(until([] { return stages().isPlay(); }));
    const auto speaks = [] {
        // The node may exist and be hidden, so both are asked.
        const engine::Node* const words = find("ui/advisor.layout");
        return words && words->visible();
    };
    // The words are offered anew each second until they show. After 60 seconds without them the
    // assertion below fails.
    for (int second = 0; second < 60 && !speaks(); ++second) {
        Advisor::getInstance().add({912});
        play(1);
    }
    ASSERT_TRUE(speaks());
    // The trouble alone doesn't silence the advisor. Checking the words once more before the press
    // shows that it is the press that ends them.
    OnShow::getInstance().own()->hazards.add({.tile = {30, 30}});
    play(1);
    ASSERT_TRUE(speaks());
    press("lead");
    play(0.5);
    EXPECT_FALSE(speaks());

    struct : Hand::Owner {
        bool isPlacing() const override { return true; }
        void hidePanel() override {}
        void holdNew(const engine::Touch&) override {}
    } room;
    const auto placing = Hand::getInstance().join(room);
    play(1);
    EXPECT_FALSE(find("lead")) << "the room may have its door there";
}

// The map leads there, and nobody has to find it.
TEST_F(Stages, HaveASignWhoseTapEndsTheTroubleThatItShows) {
    stages().startStage(1);
    ASSERT_TRUE(until([] { return stages().isPlay(); }));
    hospital::Hospital& own = *OnShow::getInstance().own();
    // Both fires burn for ever. If one is gone after the press, it has not simply run out.
    for (const Tile tile : {Tile{65, 83}, Tile{38, 64}}) {
        const auto fire = own.hazards.add({.tile = tile, .until = hospital::never}).id;
        play(1);
        press("lead");
        EXPECT_FALSE(own.hazards.find(fire));
    }
    const hospital::Id sleeper = addPatient(own, {.model = 300000, .event = hospital::Event::stage});
    // Sleep without an end, for the same reason as with the fires: waking can come from the press
    // alone.
    own.people.find(sleeper)->held = {hospital::Hold::asleep, hospital::never};
    play(1);
    press("lead");
    EXPECT_NE(own.people.find(sleeper)->held.why, hospital::Hold::asleep);
    // The sign outlasts its trouble for a moment. It is still there 0.7 seconds after the press,
    // and gone after 2.7.
    play(0.7);
    EXPECT_TRUE(find("lead")) << "a player who taps on would open what lies below";
    play(2);
    EXPECT_FALSE(find("lead"));
}

TEST_F(Stages, LeaveTheHospitalFreeBelowTheirFoldedGoals) {
    stages().startStage(1);
    ASSERT_TRUE(until([] { return stages().isPlay(); }));
    OnShow::getInstance().own()->hazards.add({.tile = {30, 30}});
    play(1);
    // The sign is looked up at each call, so the second measure is right even if folding has built
    // it again.
    const auto height = [] { return find("lead")->toScreen({}).y; };
    const float before = height();
    press("fold");
    play(1);
    EXPECT_GT(height(), before);
}

TEST_F(Stages, BeginAnewWithoutAnybodyAlsoWhenTheGameIsKilledRightThen) {
    close();
    // The running game writes to the first folder. The second takes a copy of it and is what the
    // next game opens.
    const TemporaryFolder phone, killed;
    data_ = phone.path;
    open();
    stages().startStage(1);
    play(60);
    const int came = patientsOf(PatientEvent::stage);
    stages().restart();
    play(1);
    // Whoever copies a folder finds nothing in it that is just being written.
    while (std::filesystem::exists(phone / "store.new"))
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // Copied before close(), so the copy holds nothing that closing might still write. That is
    // what a game leaves behind that is killed one second after the restart.
    std::filesystem::copy(phone.path, killed.path, std::filesystem::copy_options::recursive);
    close();
    data_ = killed.path;
    open();
    ASSERT_TRUE(until([] { return stages().isPlay(); }));
    // The old attempt had 60 seconds for its patients to come. Had it been read back, there would
    // be as many again. The comparison is strict, so it also fails if nobody had come by then.
    EXPECT_LT(patientsOf(PatientEvent::stage), came);
    close();
}

TEST_F(Stages, HaveTheHouseToThemselvesAndGiveItBackAlsoAfterALostConnection) {
    // A minute without a stage lets ordinary patients come, who then have to make way. Without
    // them the assertion on before would fail.
    play(60);
    stages().startStage(1);
    play(30);
    const auto made_way = [] { return OnShow::getInstance().own()->sent_home.size(); };
    const auto before = made_way();
    ASSERT_GT(before, 0u);
    ServerLink::getInstance().netBroken();
    loadAnew();
    play(5);
    EXPECT_EQ(patientsOf(PatientEvent::normal), 0);
    // More would mean that patients were sent home a second time, fewer that some of them were
    // forgotten on loading.
    EXPECT_EQ(made_way(), before);
}

// Behind the box that tells of it, the first game plays on: here until the time is up.
TEST_F(Stages, GoOnWhereAnotherDeviceHasLeftThem) {
    stages().startStage(1);
    play(20);
    // A second game on the same account. The server then drops the first one, which is what the
    // next line waits for.
    TestGame other(server_);
    other.logIn(app().account);
    ASSERT_TRUE(until([] { return !ServerLink::getInstance().connected(); }));
    const Value lost = {{"action", "e"},
                        {"t", "p"},
                        {"t_id", "1"},
                        {"m", 200006},
                        {"event", static_cast<int>(PatientEvent::stage)}};
    // Sent twice, which makes the 2 in the tally below.
    for (int patient = 0; patient < 2; ++patient) other.send("role_event", lost);
    // The first game plays on for as long as the stage lasts and gets patients out at every step.
    // None of that may reach the tally, since it has no connection.
    for (int seconds = 0; seconds < StageRow::get(1)->time[0]; seconds += 10) {
        hospital::getOutStagePatient(*OnShow::getInstance().own());
        play(10);
    }
    application_->replaceScene();
    loadAnew();
    play(5);
    ASSERT_TRUE(stages().isPlay());
    EXPECT_EQ(stages().present().tally.lost, 2);
    // 20 seconds before the other device came and 5 after loading make 25. What the first game
    // played on its own is not in it.
    EXPECT_NEAR(stages().present().pass_time, 25, 3 + 2 * loading_);
}

// What the server says may be older than what the player has begun since.
TEST_F(Stages, GoOnWhateverWasAskedBeforeThem) {
    const int tries = stages().triesLeft();
    int begun = 0;
    // Checked at every change, not just at the end: an old answer that raises the number for a
    // moment fails as well.
    const auto listening =
        stages().tries_changed.listen([&] { EXPECT_LE(stages().triesLeft(), tries - begun); });
    HospitalTime::getInstance().day_began();
    // Raised before the call and not after it, because the listener may be told while the call
    // still runs. The same goes for the restart.
    begun = 1;
    stages().startStage(1);
    begun = 2;
    stages().restart();
    const int attempt = stages().present().attempt;
    play(2);
    // Another attempt here would mean that an answer to an older question has replaced the stage
    // just begun.
    EXPECT_EQ(stages().present().attempt, attempt);
    EXPECT_EQ(stages().triesLeft(), tries - 2);
}

// Whoever stands behind them is seen over their corners.
TEST_F(Stages, LeaveRuinsThatAreTappedWhereTheyStand) {
    const auto& [id, room] = *RoomMgr::getInstance().getAllRooms().begin();
    // The room is entered as lost by hand, which saves playing until one is. opened() then has to
    // put up its ruin.
    app().record<RunningStage>().lost_rooms = {id};
    const auto before = MapMgr::getInstance().getMap()->children();
    OnShow::getInstance().opened();
    const auto after = MapMgr::getInstance().getMap()->children();
    // The ruin is found as the first child of the map that wasn't there before.
    const auto ruin =
        std::ranges::find_if(after, [&](auto* one) { return !std::ranges::count(before, one); });
    ASSERT_NE(ruin, after.end());
    const engine::Size size = (*ruin)->size();
    EXPECT_TRUE((*ruin)->hit({size.width / 2, size.height / 3}));
    // Four points, each 8 inside a corner, where the ruin's picture leaves room for what stands
    // behind.
    for (const float x : {8.f, size.width - 8}) {
        for (const float y : {8.f, size.height - 8}) EXPECT_FALSE((*ruin)->hit({x, y})) << x << ", " << y;
    }
}

TEST_F(Stages, HaveAMapAsWideAsTheScreen) {
    StageMap::getInstance().open();
    // The window stays open while the screen changes under it, first to 1600 and then down to 960,
    // so it has to follow.
    for (const float width : {1600.f, 960.f}) {
        engine::engine().resize({width, 640}, 1);
        play(0.1);
        EXPECT_EQ(find("way")->size().width, width);
        EXPECT_GE(find("hills")->frame().width, width);
    }
}

// Whichever way they have come, as by the board of quests.
TEST_F(Stages, AreIntroducedToNobodyWhoHasSeenTheirMap) {
    constexpr const char* bubble = "ui/new_function.layout";
    NewFunctionBubbles::getInstance().tell(NewFunction::stages);
    constexpr engine::Point place{1328, 1324};
    MapMgr::getInstance().moveToFocus(place);
    // Windows in front are closed each second, since they may keep the bubble from coming.
    for (int second = 0; second < 60 && !find(bubble); ++second) {
        engine::closeFrontWindow();
        play(1);
    }
    ASSERT_TRUE(find(bubble));
    StageMap::getInstance().open();
    play(1);
    EXPECT_FALSE(find(bubble));
}

// The clock runs, and the player would see another stage.
TEST_F(Stages, BeginWithTheHospitalInView) {
    auto& map = MapMgr::getInstance();
    map.moveToFocus(ObjectsLoader::getInstance().building("helicopter")->position());
    play(1);
    StageMap::getInstance().open();
    showStageEntry(*StageRow::get(1));
    ASSERT_TRUE(find("stage1") && find("records"));
    stages().startStage(1);
    play(1);
    EXPECT_FALSE(find("stage1"));
    EXPECT_FALSE(find("records"));
    play(6);
    // Where the map has to lie for first_land to be in the middle of the screen. It is worked out
    // for the map as it is now, after the flight.
    const engine::Point home = map.getMapPosByPosInScreenCenter(first_land);
    EXPECT_NEAR(map.getPosition().x, home.x, 1) << "whoever tapped the helicopter is still there";
    EXPECT_NEAR(map.getPosition().y, home.y, 1);
}

// Every second counts: some furnish before the helicopter is down.
TEST_F(Stages, LeaveInViewWhatIsPlacedAsTheyBegin) {
    auto& map = MapMgr::getInstance();
    map.moveToFocus(ObjectsLoader::getInstance().building("helicopter")->position());
    play(1);
    stages().startStage(1);
    play(1);
    DeviceMgr::getInstance().getAllDevices().begin()->second->view().pressed(DeviceButton::move);
    ASSERT_TRUE(DeviceMgr::getInstance().isPlacing());
    play(1);
    // Taken while the device is already being placed. The usual way back would come within the
    // next six seconds, and the exact comparison allows no movement at all.
    const engine::Point seen = map.getPosition();
    play(6);
    EXPECT_EQ(map.getPosition(), seen);

    // The same for a restart, from another place, so that staying there can't be mistaken for the
    // first result.
    map.moveToFocus(first_land);
    play(1);
    const engine::Point there = map.getPosition();
    stages().restart(false);
    play(8);
    ASSERT_TRUE(DeviceMgr::getInstance().isPlacing());
    EXPECT_EQ(map.getPosition(), there);
}

TEST_F(Stages, LeadBackToWhatThePlayerLookedAt) {
    auto& map = MapMgr::getInstance();
    // 500 to the side of first_land. From there, a way back that always ended at first_land would
    // be noticed.
    map.moveToFocus(first_land - engine::Point{500, 0});
    play(1);
    const engine::Point seen = map.getPosition();
    stages().startStage(1);
    play(1);
    EXPECT_GT(engine::distance(map.getPosition(), seen), 100) << "the helicopter comes first";
    play(6);
    EXPECT_LT(engine::distance(map.getPosition(), seen), 1);
}

TEST_F(Stages, LeadNobodyBackWhoHasGoneElsewhere) {
    auto& map = MapMgr::getInstance();
    stages().startStage(1);
    play(1);
    // The player moves the map one second after the start, before the way back is due. From then
    // on it must stay exactly there.
    map.moveToFocus(first_land - engine::Point{500, 0});
    play(1);
    const engine::Point seen = map.getPosition();
    play(6);
    EXPECT_EQ(map.getPosition(), seen);
}

// Each try is one of the day's four.
TEST_F(Stages, SayBeforehandWhomNobodyCanTreat) {
    constexpr int first = 1, wake_up_call = 6;
    const auto described = [](int stage) {
        showStageEntry(*StageRow::get(stage));
        // Read from the window itself, so the first one has to be closed before the second is
        // opened: both have a label of that name.
        return engine::widget<engine::Label>(engine::stage().scene(), "description").text();
    };
    // The first stage shows its own description. The other one shows what hinders curing its first
    // patient instead.
    EXPECT_EQ(described(first), getlang(StageRow::get(first)->desc));
    engine::closeFrontWindow();
    play(1);
    EXPECT_EQ(described(wake_up_call), obstacleToCure(StageRow::get(wake_up_call)->patient_id[0]));
}

// A free try that the game still counts on may be gone: then nothing is taken.
TEST_F(Stages, CostNothingWhereTheyWereFree) {
    for (int i = 0; i < free_stage_tries; ++i) did(player(), server::Deed::stage_tried_free);
    // Enough gems that a try could be paid for. With none, an unchanged number would say nothing.
    give({{server::Count::gems, 100}});
    const auto gems = held(server::Count::gems);
    payForStage([](bool with_ticket) { stages().startStage(1, with_ticket); });
    // The game begins at once, trusting its own count of free tries. It stops when the server has
    // answered, and neither gems nor tries may have changed hands.
    EXPECT_TRUE(stages().isPlay());
    EXPECT_TRUE(until([] { return !stages().isPlay(); }));
    EXPECT_EQ(held(server::Count::gems), gems);
    EXPECT_EQ(stages().triesLeft(), 0);
}

}  // namespace
