/*
 * Covers what a player advances in: research, the hospital's name, goals, the parties for new
 * levels and the hints at new functions. Progress and its heir NewLevel play a young hospital,
 * GrownProgress one that is further on. The tests play seconds, wait for the server's answers and
 * then look for a layout by its name or ask the singletons. Several close the game, break the
 * connection or slow it down in the middle, since what is due has to come exactly once even then.
 * News and windows wait for each other, so many tests read the news away first.
 */
#include <algorithm>
#include <set>
#include <string>

#include "app/advisor/phone_calls.h"
#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/placing/hand.h"
#include "app/progress/disease_record.h"
#include "app/progress/goals.h"
#include "app/progress/research.h"
#include "app/progress/tutorial.h"
#include "app/records/opening.h"
#include "app/rooms/builders.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/views/attention.h"
#include "app/views/claimed.h"
#include "app/views/ui_layers.h"
#include "app/views/waiting_veil.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "engine/files.h"
#include "engine/keyboard.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "engine/widgets/text_field.h"
#include "hospital/arrivals.h"
#include "hospital/departures.h"
#include "hospital_game.h"
#include "net/client_events.h"
#include "net/events.h"
#include "net/interfaces.h"
#include "server/deeds.h"
#include "temporary_folder.h"
#include "ui/hud/menu_manager.h"
#include "ui/hud/new_function_bubbles.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/speech.h"

namespace {

class Progress : public HospitalGame {
 protected:
    using Count = server::Count;

    // Gems come last: then all of it has arrived.
    void give(std::vector<server::Change> changes, std::int64_t gems) {
        // The wait below compares with this count, so gems must be more than 0: with 0 it would be
        // over before anything had arrived.
        const auto before = HospitalInfo::getInstance().getGems();
        changes.push_back({Count::gems, gems});
        // Qualified, because the give declared here hides the one of HospitalGame.
        HospitalGame::give(changes);
        ASSERT_TRUE(until([&] { return HospitalInfo::getInstance().getGems() == before + gems; }));
    }
    static Research& research() { return Research::getInstance(); }
    // Needs the lines of research, which aren't there from the start; the first test waits for
    // them.
    static int reached(int room_type) { return research().line(room_type)->reached->id; }
    // 0 while nothing is in work, so that it can be used as a condition.
    static int inWork() { return research().getLevel() ? research().getLevel()->id : 0; }
    // Once nothing covers the screen any more: until then nobody can tap.
    void begin(int from) {
        ASSERT_TRUE(until([] { return !WaitingVeil::getInstance().showing(); }));
        // A research is named by the row it starts from: with 7001 in work the pharmacy still
        // stands at 7001, and it reaches 7002 at the end.
        research().updateResearch(*ResearchRow::get(from));
    }
    static bool isOpen(int dialog) { return DialogManager::getInstance().isOpen(dialog); }
};

constexpr int injections = 201;

TEST_F(Progress, AResearchRunsOutAndItsDiseasesCanBeTreated) {
    using State = Research::Line::State;
    ASSERT_TRUE(until([] { return !research().lines().empty(); }));
    EXPECT_EQ(research().line(pharmacy)->state, State::closed);
    give({{Count::level, 4}, {Count::money, 10000}}, 10);
    ASSERT_EQ(research().line(pharmacy)->state, State::open);

    begin(7001);
    ASSERT_TRUE(until([] { return inWork() == 7001; }));
    EXPECT_EQ(research().line(pharmacy)->state, State::running);
    // It takes 120 seconds. After 110 nothing may have changed, and after 15 more it is over.
    play(110);
    EXPECT_EQ(reached(pharmacy), 7001);
    play(15);
    ASSERT_TRUE(until([] { return reached(pharmacy) == 7002 && !inWork(); }));
    play(1);
    // The hospital's own conditions must follow, for they are what its patients are treated by.
    EXPECT_EQ(OnShow::getInstance().hospital()->conditions.research.at(pharmacy), 7002);
}

TEST_F(Progress, WhoComesBackHearsOfAResearchOverTheHospital) {
    give({{Count::level, 4}, {Count::money, 10000}}, 10);
    begin(7001);
    ASSERT_TRUE(until([] { return inWork() == 7001; }));
    // As long as the hospital is being opened, the end is held back: 130 seconds are more than the
    // 120 it takes, and still 7001 is reached. Once this is false again, the end is told.
    app().record<Opening>().goes_on = true;
    play(130);
    EXPECT_EQ(reached(pharmacy), 7001);
    app().record<Opening>().goes_on = false;
    play(1.5);
    EXPECT_TRUE(until([] { return reached(pharmacy) == 7002; }));
}

TEST_F(Progress, AResearchIsCancelledForItsMoneyOrEndedForGems) {
    give({{Count::level, 5}, {Count::money, 30000}}, 100);
    // Taken before the first research, so that the cancelling is shown to give back all of its
    // money.
    const auto money = held(Count::money), gems = held(Count::gems);
    begin(7001);
    ASSERT_TRUE(until([] { return inWork() == 7001; }));
    EXPECT_LT(held(Count::money), money);
    research().cancelResearch();
    ASSERT_TRUE(until([] { return !inWork(); }));
    EXPECT_EQ(held(Count::money), money);

    begin(7001);
    ASSERT_TRUE(until([] { return inWork() == 7001; }));
    // One at a time: the second ends the first.
    begin(7100);
    ASSERT_TRUE(until([] { return isOpen(DialogId::question); }));
    EXPECT_EQ(inWork(), 7001) << "the player hasn't agreed yet";
    press("pay");
    ASSERT_TRUE(until([] { return inWork() == 7100; }));
    EXPECT_EQ(reached(pharmacy), 7002);
    // Hardly any time has passed since it began, so the whole 120 seconds are paid for.
    EXPECT_EQ(held(Count::gems), gems - skipPrice(Wait::research, 120));
    research().beginForGems();
    ASSERT_TRUE(until([] { return reached(injections) == 7101; }));
}

TEST_F(Progress, AResearchThatEndsWhileThePlayerReadsCostsNoGems) {
    give({{Count::level, 5}, {Count::money, 30000}}, 100);
    begin(7001);
    ASSERT_TRUE(until([] { return inWork() == 7001; }));
    const auto gems = held(Count::gems);
    begin(7100);
    ASSERT_TRUE(until([] { return isOpen(DialogId::question); }));
    // Past the 120 seconds while the question is open. It then has nothing left to sell: the
    // player confirms instead of paying, and the gems stay as they were.
    play(125);
    ASSERT_TRUE(until([] { return !inWork(); }));
    play(1);
    press("confirm");
    ASSERT_TRUE(until([] { return inWork() == 7100; }));
    EXPECT_EQ(held(Count::gems), gems);
}

// The newcomer has dropped the desk in the wood.
TEST_F(Progress, WhereTheHandPointsTheFirstRoomFits) {
    using enum engine::Touch::Phase;
    play(1);
    RoomMgr::getInstance().createRoom(99);
    play(1);
    ASSERT_TRUE(RoomMgr::getInstance().carried());
    constexpr engine::Point pavement{150, 250};
    // One finger, number 0, is put down, moved and lifted in this order. It starts on the carried
    // room; put down elsewhere it wouldn't move the room.
    engine::stage().touch(0, began, fingerOn(RoomMgr::getInstance().carried()->view()));
    engine::stage().touch(0, moved, pavement);
    // Over the pavement the room doesn't fit, so it can't be placed there. The guide's frame below
    // is needed to get it out of the hand.
    EXPECT_FALSE(engine::widget<engine::Button>(engine::stage().scene(), "confirm").enabled());
    engine::stage().touch(0, ended, pavement);
    play(1);
    tap(*find("guide_frame"));
    EXPECT_TRUE(until([] { return !RoomMgr::getInstance().isPlacing(); }));
}

// The newcomer has dragged the ground instead of the desk.
TEST_F(Progress, TheRoomInANewcomersHandComesBackIntoSight) {
    play(1);
    RoomMgr::getInstance().createRoom(99);
    play(1);
    // Looked up once and watched to the end, so the button must be brought back and not be made
    // anew.
    const engine::Node* const tick = find("confirm");
    ASSERT_TRUE(tick && tick->shown());
    MapMgr::getInstance().moveToFocus({2272, 744});
    play(2);
    EXPECT_FALSE(tick->shown());
    // Two seconds after the map has moved the button is still out of sight. Within these twelve
    // the room comes back, together with the words of the guide.
    play(12);
    EXPECT_TRUE(tick->shown() && find("guide_words"));
}

// The server, which knows that it is free, is far away.
TEST_F(Progress, TheFirstNameIsTakenWithOneTap) {
    playOverLine();
    line_->delay = 1;
    openWindow(DialogId::hospital_name);
    // Shorter than the delay of the line, so the tap comes before the server can have said
    // anything about the name.
    play(0.5);
    press("done");
    play(5);
    EXPECT_FALSE(isOpen(DialogId::hospital_name));
}

TEST_F(Progress, EnterGivesTheNameThatCostsNothing) {
    openWindow(DialogId::hospital_name);
    play(2 + late_);
    auto& field = engine::widget<engine::TextField>(engine::stage().scene(), "new_name");
    ASSERT_FALSE(field.text().empty()) << "one is proposed";
    // However the field was opened and tapped before, what is typed replaces the proposal: the
    // name ends as "Seaside", with nothing else in front of it.
    field.open();
    field.close();
    tap(field);
    tap(field);
    engine::keyboard().typed("Seaside");
    engine::keyboard().pressed(engine::Keyboard::Key::enter);
    EXPECT_TRUE(until([] { return !isOpen(DialogId::hospital_name); }));
    EXPECT_EQ(HospitalInfo::getInstance().getName(), "Seaside");
}

TEST_F(Progress, WhoFindsNoNameGetsOneThatIsFree) {
    openWindow(DialogId::hospital_name);
    play(2);
    const auto suggested = [] {
        return engine::widget<engine::TextField>(engine::stage().scene(), "new_name").text();
    };
    // A copy, since the field itself is going to show another name.
    const std::string first = suggested();
    TestGame other(server_);
    other.logIn("another guest's long id");
    // Another player takes the proposed name first. The tap on "done" is then refused and a new
    // proposal appears, which the second tap accepts.
    ASSERT_EQ(other.ask("hospital_name", {{"h_name", first}, {"o_name", ""}}, "hospital_name_resp")["state"],
              Value("1"));
    press("done");
    ASSERT_TRUE(until([&] { return suggested() != first; }));
    press("done");
    EXPECT_TRUE(until([] { return !isOpen(DialogId::hospital_name); }));
    EXPECT_NE(HospitalInfo::getInstance().getName(), first);
}

TEST_F(Progress, AGoalIsReachedPartByPart) {
    auto& goals = Goals::getInstance();
    int told = 0;
    // Must be kept for as long as parts are to be counted in told.
    const auto listening = goals.part_done.listen([&] { ++told; });
    ASSERT_TRUE(until([&] { return goals.current(); }));
    give({{Count::level, 6}}, 1);
    ASSERT_EQ(goals.current()->id, 71001);
    EXPECT_EQ(goals.parts()[2].words(), "0%/50%");
    openWindow(DialogId::goal);
    play(0.5);
    press("go", "parts");
    EXPECT_TRUE(until([] { return !isOpen(DialogId::goal); })) << "one sees where patients are cured";
    goals.askForGoals();
    give({{Count::money, 50000}}, 1);
    ASSERT_TRUE(until([&] { return told == 1; })) << "the game sees at once that the coins are there";
    EXPECT_TRUE(goals.parts()[1].done);

    // Written down on the server's side only, which is why the goals have to be asked for again
    // before all three parts are done.
    did(player(), server::Deed::cured, 100, 200000);
    goals.askForGoals();
    ASSERT_TRUE(until([&] { return goals.partsDone() == 3; }));
    openWindow(DialogId::goal);
    play(0.5);
    // The last character of the title, which is the goal's number: '2' once the second goal has
    // followed.
    const auto title = [] {
        return engine::widget<engine::Label>(engine::stage().scene(), "title").text().back();
    };
    press("claim");
    // The layer that effects are laid on. A stamp is a child of it, so its count of children tells
    // whether one is still to be seen.
    const engine::Node& sky = *UILayers::getInstance().getLayer(window_effect_layer);
    EXPECT_TRUE(sky.childCount()) << "what was claimed is still to be seen";
    ASSERT_TRUE(until([&] { return goals.current()->id == 71002; }));
    EXPECT_EQ(goals.parts().size(), 3u);
    EXPECT_EQ(opensAt(*goals.current(), 0), 10) << "before that, there are no vampires";
    EXPECT_TRUE(goals.isPast(71001));
    EXPECT_EQ(title(), '2');
    play(3);
    EXPECT_FALSE(sky.childCount());
}

TEST_F(Progress, OnlyWhatTheServerPaysIsStamped) {
    const engine::Node& sky = *UILayers::getInstance().getLayer(window_effect_layer);
    for (const bool pays : {true, false}) {
        auto& card = engine::stage().scene().add<engine::Panel>();
        card.setSize({200, 200});
        stampClaimed(card);
        EXPECT_TRUE(sky.childCount()) << "the tap is answered at once";
        // It has no such quest.
        ServerLink::getInstance().send(pays ? "get_questsystem_info" : "get_questsystem_reward",
                                       {{"qid", "1"}});
        // Both cases are looked at after the answer: a refused claim has lost its stamp by then,
        // while a paid one keeps it a little longer.
        awaitServer();
        play(0.4);
        EXPECT_EQ(sky.childCount() > 0, pays);
        play(3);
        EXPECT_FALSE(sky.childCount());
        card.remove();
    }
}

TEST_F(Progress, AClaimDoesntLieOverTheScreenUntilASlowServerAnswers) {
    playOverLine();
    // Longer than the whole test, so no answer comes in time and the stamp can only go because of
    // the tap.
    line_->delay = 20;
    auto& card = engine::stage().scene().add<engine::Panel>();
    card.setSize({200, 200});
    stampClaimed(card);
    play(2);
    const engine::Node& sky = *UILayers::getInstance().getLayer(window_effect_layer);
    EXPECT_TRUE(sky.childCount());
    tap({600, 300});
    play(0.5);
    EXPECT_FALSE(sky.childCount()) << "the player taps on";
}

TEST_F(Progress, NobodyWaitsForTheWordsOfWhoeverHasGone) {
    // The condition gets the age in seconds and lets the words stand for less than 3, so after 4
    // they are gone. The handle is then empty, where a plain pointer would still point to them.
    const engine::Handle<> words = *sayOver({}, "Thank you", [](double age) { return age < 3; });
    play(4);
    EXPECT_FALSE(words);
}

TEST_F(Progress, AReachedGoalIsToldWhenNoWindowLiesBelow) {
    give({{Count::level, 6}}, 1);
    close();
    open();
    auto& goals = Goals::getInstance();
    ASSERT_TRUE(until([&] { return goals.current(); }));
    readNews();
    openWindow(DialogId::staff);
    play(1);
    give({{Count::money, 50000}}, 1);
    ASSERT_TRUE(until([&] { return goals.partsDone() == 1; }));
    const auto banner = [] {
        // Other news use the same plate, so it is known by its text.
        constexpr int one_done = 603062;
        engine::Node* const plate = find("ui/new_thing.layout");
        return plate && engine::widget<engine::Label>(*plate, "words").text() == getlang(one_done);
    };
    play(1);
    EXPECT_FALSE(banner()) << "it lies over the buttons of the window";
    // One window or piece of news after the other is closed until the banner has its turn, for at
    // most a minute.
    for (int seconds = 0; seconds < 60 && !banner(); ++seconds) {
        engine::closeFrontWindow();
        play(1);
    }
    EXPECT_TRUE(banner());
}

// An answer that was on its way meanwhile doesn't know of them.
TEST_F(Progress, WhoLeavesBeforeTheServerHasAnsweredCountsToo) {
    playOverLine();
    // Long enough for a patient to leave between the question and its answer.
    line_->delay = 2;
    constexpr int kind = 300000;
    const int disease = PatientRow::get(kind)->disease;
    auto& record = DiseaseRecord::getInstance();
    auto& goals = Goals::getInstance();
    const auto cures = [&] { return goals.parts()[0].now; };
    play(10);
    const auto cured = record.cured(disease);
    const auto for_goal = cures();
    bool is_answered = false;
    const auto listening = record.changed.listen([&] { is_answered = true; });
    // Asked before the patient leaves, so the answer is reckoned without that cure.
    record.refresh();
    goals.askForGoals();
    hospital::Hospital& own = *OnShow::getInstance().own();
    ASSERT_TRUE(getOutPatient(own, addPatient(own, {.model = kind}), hospital::cured));
    play(1);
    // Proves that the answer was really still on its way when the patient left, or the test would
    // show nothing.
    EXPECT_FALSE(is_answered);
    play(5);
    EXPECT_TRUE(is_answered);
    // Exactly one more: the late answer neither wipes out the cure nor adds it a second time.
    EXPECT_EQ(record.cured(disease), cured + 1);
    EXPECT_EQ(cures(), for_goal + 1);
}

// What the server has never heard of would keep the rate of cures below what it has.
TEST_F(Progress, OnlyWhoIsGoneForTheServerIsGoneForTheGoals) {
    hospital::Hospital& own = *OnShow::getInstance().own();
    constexpr int first_kind = 300000;
    const int disease = PatientRow::get(first_kind)->disease;
    // A disease without an entry counts as 0, since nobody with it may have left yet.
    const auto gone = [&] {
        const auto& all = DiseaseRecord::getInstance().diseases();
        const auto found = all.find(disease);
        return found == all.end() ? 0 : found->second.gone;
    };
    const auto leave = [&](hospital::Ending ending, bool possessed = false) {
        const hospital::Id patient = addPatient(own, {.model = first_kind});
        play(3);
        own.patient(patient).possessed = possessed;
        EXPECT_TRUE(getOutPatient(own, patient, ending));
        play(1);
    };
    // Somebody handed over isn't counted at all, somebody sent away counts once, and a possessed
    // one counts twice. That makes 0, 1 and 3 in a row.
    leave(hospital::handed_over);
    EXPECT_EQ(gone(), 0);
    leave(hospital::sent_away);
    EXPECT_EQ(gone(), 1);
    leave(hospital::sent_away, true);
    EXPECT_EQ(gone(), 3) << "the ghost was a patient as well";
}

TEST_F(Progress, AGoalForgetsABadNight) {
    constexpr int hiccups = 200006;
    const auto cureRate = [&] {
        Goals::getInstance().askForGoals();
        awaitServer();
        // Takes the first part that is a rate, so the current goal must have one.
        return std::ranges::find(Goals::getInstance().parts(), true, &Goals::Part::is_rate)->now;
    };
    did(player(), server::Deed::left, 300, hiccups);
    EXPECT_EQ(cureRate(), 0);
    did(player(), server::Deed::cured, 20, hiccups);
    did(player(), server::Deed::left, 30, hiccups);
    // The rate is in hundredths of a percent: 20 cured of 50 are 40%, or 4000. With the 300 who
    // left first it would be 20 of 350, not even 600.
    EXPECT_EQ(cureRate(), 4000);
}

// While the tutorial runs, nothing else is told.
class NewLevel : public Progress {
 protected:
    // Goes past the tutorial before a test begins. A hospital that is reset starts with it again,
    // so learn is called there once more.
    NewLevel() { learn(); }
    static void learn() {
        constexpr int last_step = 70029;
        Tutorial::getInstance().reach(last_step);
    }
};

TEST_F(NewLevel, EachLevelHasItsPartyAlsoWhenSeveralComeAtOnce) {
    for (int level = 2; level <= 3; ++level) give({{Count::level, 1}}, 1);
    // In this order, as each party waits for the one before. The level on the card is compared, so
    // the first can't be taken for the second.
    for (const char* const level : {"2", "3"}) {
        const auto isCelebrated = [level] {
            engine::Node* const party = find("ui/level_up.layout");
            return party && engine::widget<engine::Label>(*party, "level").text() == level;
        };
        ASSERT_TRUE(inTime(isCelebrated, 15)) << level;
    }
    play(12);
    EXPECT_FALSE(find("ui/level_up.layout"));
}

TEST_F(NewLevel, ALevelHasItsPartyAlsoWhenTheConnectionIsLostBeforeItsTurn) {
    // While this window is open the party can't come. It is still waiting when the connection
    // goes.
    openWindow(DialogId::bag);
    give({{Count::level, 1}}, 1);
    play(4);
    ServerLink::getInstance().netBroken();
    loadAnew();
    play(3);
    EXPECT_TRUE(find("ui/level_up.layout"));
}

// Two plates would lie on each other, and nobody would see the party.
TEST_F(NewLevel, ALevelHasItsPartyWhenThePlayerIsBack) {
    // Away long enough for the plate about the absence to be shown on the return.
    doze(1900);
    ASSERT_TRUE(inTime([] { return find("ui/left_alone.layout") != nullptr; }, 20));
    give({{Count::level, 1}}, 1);
    play(8);
    // The level has come, but the plate lies there still. Only the tap that closes it makes room
    // for the party.
    EXPECT_FALSE(find("ui/level_up.layout"));
    EXPECT_TRUE(find("ui/left_alone.layout"));
    tap({480, 20});
    play(3);
    EXPECT_FALSE(find("ui/left_alone.layout"));
    EXPECT_TRUE(find("ui/level_up.layout"));
}

// Its star has just begun to rise. Whoever is killed keeps nothing more at the end.
TEST_F(NewLevel, ALevelHasItsPartyAlsoWhenTheGameIsClosedBeforeItsTurn) {
    const TemporaryFolder phone;
    data_ = phone.path;
    close();
    open();
    give({{Count::level, 1}}, 1);
    const auto store = phone.path / "store";
    for (const bool comes : {true, false}) {
        // Read before the game is closed and put back afterwards, so whatever closing writes is
        // lost, as for a game that is killed. The party must come in the first round; that it was
        // shown has to be in the file already, or it would come again in the second.
        const auto kept = engine::readFile(store).value();
        close();
        engine::writeFile(store, kept);
        open();
        play(3);
        EXPECT_EQ(find("ui/level_up.layout") != nullptr, comes);
    }
    close();
}

// Those that were waiting belong to the old one.
TEST_F(NewLevel, AHospitalThatBeginsAnewHasEachPartyOnce) {
    openWindow(DialogId::bag);
    give({{Count::level, 1}}, 1);
    play(4);
    TestGame other(server_);
    // The same player on a second device, which starts the hospital anew while a party still waits
    // here.
    other.logIn();
    other.ask("reset_game", {}, "reset_game_resp");
    application_->replaceScene();
    loadAnew();
    learn();
    give({{Count::level, 1}}, 1);
    for (const bool comes : {true, false}) {
        play(4);
        ASSERT_EQ(find("ui/level_up.layout") != nullptr, comes);
        // Long enough for the party to end, so that whatever the next round finds would be a
        // second one.
        if (comes) play(10);
    }
}

// What was played before that is heard with the next one.
TEST_F(NewLevel, ALevelHasItsPartyAlsoWhenItComesWithTheNextConnection) {
    ServerLink::getInstance().netBroken();
    // Given on the server while the game isn't connected, so nothing is told until the hospital
    // has been loaded anew.
    server::exchange(player(), {{Count::level, 1}}, server::Reason::granted);
    loadAnew();
    play(5);
    EXPECT_TRUE(find("ui/level_up.layout"));
}

TEST_F(NewLevel, ANewLevelsPicturesKeepTheirPlacesOnAScreenThatChangesBeforeTheyAreThere) {
    // The distance between the first two things, or 0 with fewer than two, which the assertion
    // below refuses.
    const auto apart = [] {
        const auto things = find("ui/level_up.layout")->find("things")->children();
        return things.size() > 1 ? things[1]->position().x - things[0]->position().x : 0;
    };
    give({{Count::level, 3}}, 1);
    // Small steps, so that the card is caught soon after it appears and the screen changes while
    // its pictures may still be missing.
    for (int i = 0; i < 100 && !find("ui/level_up.layout"); ++i) play(0.1);
    ASSERT_TRUE(find("ui/level_up.layout"));
    const float before = apart();
    ASSERT_GT(before, 0);
    engine::engine().resize({1200, 640}, 1);
    play(3);
    EXPECT_EQ(apart(), before);
}

class GrownProgress : public HospitalGame {
 protected:
    GrownProgress() : HospitalGame(21) {}
    // What is new somewhere else is told at the edge of the screen, and a tap leads there.
    void followNews() {
        constexpr const char* plate = "ui/new_thing.layout";
        readNews();
        // Without a plate only a second passes. With one, it is looked up again after the pause,
        // since it may have gone by itself.
        if (!find(plate)) return play(1);
        play(1.5);
        if (find(plate)) press("read_more", plate);
        play(2);
    }
};

// An update has brought them to a hospital that is past their level.
TEST_F(GrownProgress, NewFunctionsAreToldOnceToWhoeverIsPastTheirLevel) {
    const std::string key = app().player_id + "_last_function";
    // Loads the hospital anew and asks whether a function waits to be told. That is what an update
    // looks like to a returning player.
    const auto isToldOfOne = [&] {
        application_->replaceScene();
        loadAnew();
        return Attention::getInstance().isWaiting(News::function);
    };
    EXPECT_FALSE(isToldOfOne());
    // Written as if the tournament had been the last one told, so what comes after it is new.
    // Before this, nothing is told.
    engine::store().setInteger(key, static_cast<int>(NewFunction::tournament));
    EXPECT_TRUE(isToldOfOne());
    // Once both have been reported as found, a new loading has nothing left to tell.
    for (const NewFunction told : {NewFunction::friends, NewFunction::offers})
        ClientEvents::getInstance().post(FunctionFound{told});
    play(1);
    EXPECT_FALSE(isToldOfOne());
}

// Else the map would move away from under the finger.
TEST_F(GrownProgress, NothingNewIsShownWhileTheButtonsOfARoomAreOpen) {
    const auto isIntroduced = [] { return find("ui/new_function.layout") != nullptr; };
    readNews();
    MapMgr& map = MapMgr::getInstance();
    const auto& [id, room] = *RoomMgr::getInstance().getAllRooms().begin();
    map.moveToFocus(room->view().position());
    play(1);
    RoomMgr::getInstance().showPanel(id);
    NewFunctionBubbles::getInstance().tell(NewFunction::daily_quests);
    // Remembered after the panel is open, so that the minute below shows whether the map has
    // moved.
    const engine::Point seen = map.getPosition();
    for (int second = 0; second < 60; ++second) {
        readNews();
        play(1);
        ASSERT_FALSE(isIntroduced());
    }
    EXPECT_EQ(map.getPosition(), seen);
    // The introduction was only put off: with the panel gone it comes within a minute.
    Hand::getInstance().hidePanels();
    for (int second = 0; second < 60 && !isIntroduced(); ++second) {
        readNews();
        play(1);
    }
    EXPECT_TRUE(isIntroduced());
}

// The map ends there, so that it can't come to the middle of the screen.
TEST_F(GrownProgress, TheHouseOfTheEliteIsIntroducedInWordsWhileAnEventRuns) {
    readNews();
    // From so near, the map can't bring its edge to the middle of the screen.
    MapMgr::getInstance().zoomTo(1.4f);
    NewFunctionBubbles::getInstance().tell(NewFunction::officers);
    const auto bubble = [] { return find("ui/new_function.layout"); };
    for (int second = 0; second < 60 && !bubble(); ++second) {
        // Set in each round, so that the event's button is there whenever the bubble comes. The
        // news of a level is taken as told, so that no party is before it.
        find("season")->setVisible(true);
        Attention::getInstance().told(News::level);
        followNews();
    }
    ASSERT_TRUE(bubble());
    play(1);
    EXPECT_TRUE(find("home")->shown());
    EXPECT_TRUE(bubble()->shown());
}

// One stands at the edge of the map; and from close by, a sentence takes half of the screen.
TEST_F(GrownProgress, WhatIsNewIsIntroducedInWordsHoweverLargeThePlayerSeesTheMap) {
    // A hundred steps of the wheel in either direction, to see the hint from both ends of the
    // zoom.
    constexpr std::pair<float, NewFunction> cases[] = {{-100, NewFunction::stages},
                                                       {100, NewFunction::donation_box}};
    const engine::Size screen = engine::stage().size();
    for (const auto& [steps, function] : cases) {
        readNews();
        engine::engine().wheel(steps, {screen.width / 2, screen.height / 2});
        NewFunctionBubbles::getInstance().tell(function);
        const auto isIntroduced = [] {
            // It isn't enough that the bubble exists: outside the visible screen it would explain
            // nothing.
            const engine::Node* const bubble = find("ui/new_function.layout");
            return bubble && bubble->shown();
        };
        for (int second = 0; second < 60 && !isIntroduced(); ++second) {
            Attention::getInstance().told(News::level);
            followNews();
        }
        play(1);
        EXPECT_TRUE(isIntroduced()) << "at zoom " << app().MapScale;
        // Ends this introduction, so that the next round can't mistake the old bubble for its own.
        ClientEvents::getInstance().post(FunctionFound{function});
        play(1);
    }
}

TEST_F(GrownProgress, APartyCoversNoButton) {
    // Both are compared in screen coordinates, since they hang in different places of the scene.
    // Edges that only touch don't count: one that ends at 100 and one that begins there don't
    // overlap.
    const auto overlap = [](const engine::Node& one, const engine::Node& other) {
        const auto end = [](const engine::Node& node) {
            return node.toScreen({node.size().width, node.size().height});
        };
        const engine::Point low = one.toScreen({}), high = end(one), from = other.toScreen({}),
                            to = end(other);
        return low.x < to.x && from.x < high.x && low.y < to.y && from.y < high.y;
    };
    const auto party = [] { return find("ui/level_up.layout"); };
    // A waiting call, so that the button of the phone is on the screen and can be checked too.
    PhoneCalls::getInstance().add({.kind = PhoneCall::bill});
    for (const float width : {960.f, 1138.f, 1386.f}) {
        engine::engine().resize({width, 640}, 1);
        constexpr int opens_most = 20;
        Attention::getInstance().tell(News::level, opens_most);
        ASSERT_TRUE(inTime([&] { return party() != nullptr; }, 60)) << width;
        play(1);
        ASSERT_TRUE(party());
        for (const char* const name : {"DOCTOR", "RECRUIT", "CONSTRUCTION", "PHONE", "QUEST"}) {
            const engine::Node& button = *MenuManager::getInstance().getMenuItemByName(name);
            // A hidden button would be free of the party for the wrong reason.
            EXPECT_TRUE(button.shown()) << name;
            EXPECT_FALSE(overlap(*party(), button)) << name << " on a screen of " << width;
        }
        // The old party must be gone before the screen changes, or the next round would find it at
        // once.
        ASSERT_TRUE(inTime([&] { return !party(); }, 20));
    }
}

TEST_F(GrownProgress, LevelsThatWereReachedOnAnotherDeviceHaveHadTheirPartiesThere) {
    ServerLink::getInstance().netBroken();
    // Three levels are won on the server while this game is cut off. Loading anew must take them
    // over without a party.
    server::exchange(player(), {{server::Count::level, 3}}, server::Reason::granted);
    loadAnew();
    play(5);
    EXPECT_FALSE(find("ui/level_up.layout"));
}

// Such as by cures that a closed game hadn't told yet.
TEST_F(GrownProgress, ALevelReachedWhileTheHospitalLoadsHasItsParty) {
    ServerLink::getInstance().netBroken();
    app().forgetHospital();  // as a closed game does
    ASSERT_TRUE(until([] { return application().reloading(); }));
    // Asks for the record at each call, since the hospital has just been forgotten and is being
    // made anew.
    const auto loads = [] { return app().record<Opening>().goes_on; };
    // At most two seconds in small frames, stopping as soon as the loading begins, so that the
    // level arrives in the middle of it.
    for (int frames = 0; !loads() && frames < 8; ++frames) frame(0.25);
    ASSERT_TRUE(until(loads));
    give({{server::Count::level, 1}});
    ASSERT_TRUE(until([&] { return !loads(); }));
    const auto card = [] { return find("ui/level_up.layout"); };
    for (int second = 0; second < 60 && !card(); ++second) {
        readNews();
        play(1);
    }
    EXPECT_TRUE(card());
}

TEST_F(GrownProgress, WhomAGoalAsksForComesWhereEveryRoomOnTheirWayStands) {
    constexpr int cold = 300000, frog = 304300, laboratory = 105;
    constexpr int asks_for_frogs = 71004;
    player().database.run("INSERT OR REPLACE INTO goal VALUES (?, ?, 0, 0, 0, 0)", player().id,
                          asks_for_frogs);
    // The goal was written straight into the database, so the game has to ask before it knows of
    // it.
    ServerLink::getInstance().send("get_target_rate");
    static constexpr int surgery = 204, treats_frogs = 7401;
    // Whenever the conditions are asked for, only colds come from home and the surgery can treat
    // frogs. A frog then comes because of the goal.
    const auto others = OnShow::getInstance().asks.listen([](hospital::Conditions& now) {
        now.home_patients = {cold};
        now.research[surgery] = treats_frogs;
    });
    hospital::Hospital& own = *OnShow::getInstance().own();
    const auto frogs = [&] {
        std::set<hospital::Id> all;
        for (const hospital::Person& person : own.people) {
            if (person.model == frog) all.insert(person.id);
        }
        return all;
    };
    // Enough of them may be in the house already.
    const auto comes = [&] {
        const auto before = frogs();
        for (hospital::Person& person : own.people) {
            if (before.contains(person.id)) own.patient(person.id).m = cold;
        }
        play(60);
        // True if somebody is there who wasn't before; whoever has left meanwhile doesn't matter.
        // With 3 and 5 before, a 5 alone says no, while 5 and 9 say yes. Both are sets and so
        // sorted, as includes requires.
        return !std::ranges::includes(before, frogs());
    };
    EXPECT_TRUE(comes());
    for (hospital::Room& room : own.rooms) {
        // Turns the laboratories into wards. Now a room on the way is lacking, and no more frogs
        // may come.
        if (room.type == laboratory) room.type = ward;
    }
    EXPECT_FALSE(comes());
}

TEST_F(GrownProgress, TheNurseSaysWhatAQuestIsGoodForOnceThereIsABuilderForIt) {
    constexpr int upgrade_rooms = 59016;
    const MainQuestRow& quest = *MainQuestRow::get(upgrade_rooms);
    const auto isExplained = [&quest] {
        const auto* const words = dynamic_cast<engine::Label*>(find("guide_words"));
        return words && words->text() == getlang(quest.desc);
    };
    auto& builders = Builders::getInstance();
    const auto& rooms = RoomMgr::getInstance().getAllRooms();
    // Sends each idle builder to a room of its own until none is left. There must be at least as
    // many rooms as builders.
    for (auto room = rooms.begin(); builders.getIdleNum(); ++room)
        builders.isAt(room->first, CountdownKind::upgrade);
    // The upgrades made so far are stored as the count before the quest, so none of them fulfils
    // it. It is marked as not told.
    player().database.run(
        "INSERT OR REPLACE INTO quest (player, id, before, told, goal) VALUES (?, ?, ?, 0, ?)", player().id,
        quest.id, times(player(), server::Deed::room_upgraded), quest.tp);
    ServerLink::getInstance().send("get_questsystem_info");
    for (int second = 0; second < 30; ++second) {
        readNews();
        play(1);
        ASSERT_FALSE(isExplained());
    }
    // One builder is free again, and this is what the nurse has waited for.
    builders.release(rooms.begin()->first);
    for (int second = 0; second < 60 && !isExplained(); ++second) {
        readNews();
        play(1);
    }
    EXPECT_TRUE(isExplained());
    // The builder goes back to work on an upgrade, so the words have nothing to ask for any more.
    builders.isAt(rooms.begin()->first, CountdownKind::upgrade);
    play(0.5);
    EXPECT_FALSE(isExplained()) << "the player is at it";
}

TEST_F(GrownProgress, AQuestSaysFromWhichLevelOnItsPatientsCome) {
    constexpr const char* mummies =
        "INSERT OR REPLACE INTO quest (player, id, before, told) VALUES (?, 59090, 0, 0)";
    constexpr int first_with_them = 38;
    player().database.run(mummies, player().id);
    ServerLink::getInstance().send("get_questsystem_info");
    openWindow(DialogId::main_quest);
    // Finds the level anywhere in the text, so the sentence around it may change. Without the
    // label it is false, and the wait goes on.
    const auto says = [](int level) {
        const auto* const obstacle = dynamic_cast<engine::Label*>(find("obstacle"));
        return obstacle && obstacle->text().find(std::to_string(level)) != std::string::npos;
    };
    EXPECT_TRUE(until([&] { return says(first_with_them); }));
}

}  // namespace
