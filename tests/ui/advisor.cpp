/*
 * Plays scenes of the running game and checks who is on the phone, what the advisor says, and
 * where both stand on the screen. A test puts something in, be it a happening, a talk event or a
 * changed row in the database, lets time pass with play or until, and then asks the singletons or
 * the scene what came of it. Advisor, PhoneCalls and OnShow belong to the running game as well, so
 * calls of its own may mix in. Tests that change rows in the database close and open the game
 * afterwards, so that it loads them.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "app/advisor/advisor.h"
#include "app/advisor/phone_calls.h"
#include "app/advisor/report_mark.h"
#include "app/agreement.h"
#include "app/app.h"
#include "app/config/button_id.h"
#include "app/config/dialog_id.h"
#include "app/contests/emergencies.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/people/live_hospital.h"
#include "app/placing/hand.h"
#include "app/progress/research.h"
#include "app/rooms/room_mgr.h"
#include "app/things/belongings.h"
#include "app/views/heralds.h"
#include "app/views/windows.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/perks.h"
#include "data/rooms.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "hospital_game.h"
#include "server/deeds.h"
#include "server/staff.h"
#include "ui/advisor/decisions.h"
#include "ui/hud/menu_manager.h"
#include "ui/windows/dialog_manager.h"

namespace {

class Phone : public HospitalGame {
 protected:
    // It goes through happened and not straight to PhoneCalls::add, so whoever listens there
    // decides whether a call comes of it: ThanksCountByTheDay sends seven and finds five.
    static void thank() { OnShow::getInstance().happened({hospital::Praise{.m = 200000, .model = 300000}}); }
    // This refers to the live list. Once a call is answered, index 0 is somebody else, so an id
    // needed later has to be copied first.
    static const std::vector<PhoneCall>& calls() { return PhoneCalls::getInstance().events(); }
};

class RingingPhone : public HospitalGame {
 protected:
    RingingPhone() : HospitalGame(12) {}
};

}  // namespace

TEST_F(RingingPhone, IsThereWhileSomebodyCalls) {
    play(2);
    auto& phone = PhoneCalls::getInstance();
    const auto isThere = [] { return MenuManager::getInstance().getBtnVisible(ButtonId::phone); };
    // Somebody may have called by himself in the first two seconds, so the button is compared with
    // the list and not simply expected to be hidden.
    EXPECT_EQ(isThere(), !phone.events().empty());
    phone.add({.kind = PhoneCall::bill});
    EXPECT_TRUE(isThere()) << "it is answered with a tap while it rings";
    // Whoever comes home from a visit finds it again.
    MenuManager::getInstance().visibleAll(false);
    // The call still waits here: the button is hidden with the others, and showing them all again
    // has to bring it back.
    EXPECT_FALSE(isThere());
    MenuManager::getInstance().visibleAll(true);
    EXPECT_TRUE(isThere());
    // The bill was added last, so back() is that one. Others may remain after it, hence the
    // comparison with the list again.
    phone.readBill(phone.events().back().id);
    EXPECT_EQ(isThere(), !phone.events().empty());
}

TEST_F(RingingPhone, AsksFirstForAnEmergencyThatCanBeCured) {
    auto& emergencies = Emergencies::getInstance();
    // 0 means that nobody calls, and the number is used as a patient's id below, so it must be
    // there first.
    ASSERT_TRUE(until([&] { return emergencies.calling() != 0; }));
    const int first = emergencies.calling();
    // The way from the caller to the room is patient, disease, then the type of room that heals
    // it.
    const int treated_in = DiseaseRow::get(PatientRow::get(first)->disease)->heal;
    // Every room that could cure the caller turns into a rest room. No time passes before the next
    // question, so calling() has to look at the rooms as they are now.
    for (hospital::Room& room : OnShow::getInstance().own()->rooms) {
        if (room.type == treated_in) room.type = rest_room;
    }
    EXPECT_NE(emergencies.calling(), first);
}

TEST_F(Phone, APatientWithTraitsWaitsForAnAnswerAndThenComes) {
    const std::map<int, int> traits = {{1000, 2}, {1003, 1}};
    OnShow::getInstance().happened({hospital::Offer{307800, traits}});
    ASSERT_TRUE(until([] { return calls().size() == 1; }));

    // Tomorrow it is still on the phone.
    openAt(server_.now + 86400);
    // The list is filled anew after a start, so the call has to be waited for before its traits
    // are compared.
    ASSERT_TRUE(until([] { return calls().size() == 1; }));
    EXPECT_EQ(calls()[0].affixes, traits);

    // What is promised counts a booster, as what is paid does.
    const std::string promised = decisionAbout(calls()[0]).gain;
    give({{server::item(perk::fees.booster), 1}});
    // Each step needs the one before: the booster must be in stock to be started, and must be on
    // before the promise is read again.
    ASSERT_TRUE(until([] { return Belongings::getInstance().inStock(perk::fees.booster) == 1; }));
    Belongings::getInstance().startBooster(perk::fees.booster);
    ASSERT_TRUE(until([] { return Belongings::getInstance().isBoosterOn(perk::fees.booster); }));
    play(0.1);
    EXPECT_NE(decisionAbout(calls()[0]).gain, promised);

    auto& phone = PhoneCalls::getInstance();
    const int id = calls()[0].id;
    // Nobody on the phone has this id, so the answer must leave the list as it is.
    phone.answerPatient(id + 1, true);
    EXPECT_EQ(calls().size(), 1u);
    phone.answerPatient(id, true);
    // The second answer finds the call gone. That it brings no second patient shows in the count
    // of one below.
    phone.answerPatient(id, true);
    EXPECT_TRUE(calls().empty());
    int here = 0;
    // Other patients may be here too, so only those with exactly these traits are counted.
    for (const hospital::Person& person : OnShow::getInstance().hospital()->people)
        here += person.isPatient() && OnShow::getInstance().hospital()->patient(person.id).affixes == traits;
    EXPECT_EQ(here, 1);

    // The game runs on for a second, then starts anew: an answered call must not come back from
    // what the server keeps.
    play(1);
    close();
    open();
    play(2);
    EXPECT_TRUE(calls().empty());
}

TEST_F(Phone, ThanksCountByTheDay) {
    using server::Count;
    constexpr int day = 86400;
    // This opens the game ten seconds before midnight. With now at 260200, fmod gives 1000, and
    // 260200 + 86400 - 10 - 1000 is 345590, ten short of four full days.
    openAt(server_.now + day - 10 - std::fmod(server_.now, day));
    // What is given is added to what is there, so the difference brings the level to 4.
    give({{Count::level, 4 - held(Count::level)}});
    did(player(), server::Deed::cured, 5, 200000);
    auto& phone = PhoneCalls::getInstance();
    for (int i = 0; i < 7; ++i) thank();
    // Seven say thanks, and five get through: that is the limit for a day.
    EXPECT_EQ(calls().size(), 5u);
    // Index 0 is the next one each time, as the one before has gone. Four of the five are taken,
    // and one stays for midnight.
    for (int i = 0; i < 4; ++i) phone.takeThanks(calls()[0].id, money_item);
    play(1);

    // Whoever is still on the phone at midnight counts for the new day.
    play(15);
    // Sixteen seconds have passed since the start, and midnight was ten away.
    ASSERT_EQ(calls().size(), 1u);
    const auto money = held(Count::money);
    phone.takeThanks(calls()[0].id, money_item);
    EXPECT_TRUE(until([&] { return held(Count::money) > money; }));
    for (int i = 0; i < 7; ++i) thank();
    // The one taken after midnight has used up one of the new day's five, so four of these seven
    // get through.
    EXPECT_EQ(calls().size(), 4u);
}

TEST_F(Phone, TheAdvisorRepeatsItselfLessAndLess) {
    // The remark is added and asked for at once, so the answer is true only if the advisor was
    // willing to take it.
    const auto says = [] {
        const TalkEvent bare{912};
        Advisor::getInstance().add(bare);
        return Advisor::getInstance().getNextMsg() == bare;
    };
    EXPECT_TRUE(says());
    EXPECT_FALSE(says());
    play(301);
    EXPECT_TRUE(says());
    // The pause grows with each time. After the first remark 301 seconds were enough; after the
    // second they are too few, and 601 in all are enough.
    play(301);
    EXPECT_FALSE(says());
    play(300);
    EXPECT_TRUE(says());
}

TEST_F(Phone, TheAdvisorSaysFirstWhatStopsACure) {
    constexpr int died = 909, plants_are_dry = 948, no_research = 941, broken_heart = 200001;
    auto& advisor = Advisor::getInstance();
    for (const TalkEvent& one : {TalkEvent{plants_are_dry}, {died, 200000}, {no_research, broken_heart}})
        advisor.add(one);
    // They were added as 948, 909, 941 and come out as 941, 909, 948, so weight counts and not the
    // order of arrival.
    for (const int first : {no_research, died, plants_are_dry}) {
        const auto said = advisor.getNextMsg();
        ASSERT_TRUE(said);
        EXPECT_EQ(said->type, first);
    }
}

TEST_F(Phone, TheAdvisorAsksFirstForResearchThatCanBegin) {
    using server::Count;
    constexpr int long_line = 935, no_research = 941, broken_heart = 200001;
    give({{Count::level, 4 - held(Count::level)}, {Count::money, 100'000}});
    // The line is looked up anew at each use and may be null at first, which is why the wait below
    // checks it before its state.
    const auto line = [] { return Research::getInstance().line(pharmacy); };
    ASSERT_TRUE(until([&] { return line() && line()->state == Research::Line::State::open; }));
    auto& advisor = Advisor::getInstance();
    const TalkEvent research{no_research, broken_heart, 1};
    const auto saysNext = [&] {
        // The long line is added first, and still the research comes out first.
        for (const TalkEvent& one : {TalkEvent{long_line, pharmacy, 9}, research}) advisor.add(one);
        return advisor.getNextMsg();
    };
    EXPECT_EQ(saysNext(), research);
    // The same two are added again, but the research has just been said, so it has to stand back.
    EXPECT_NE(saysNext(), research);
    // The agreement comes before the step that costs money, as it does with the raise further
    // down.
    agreeTo({.money = 100'000});
    Research::getInstance().updateResearch(*line()->reached);
    ASSERT_TRUE(until([] { return Research::getInstance().getLevel() != nullptr; }));
    play(1);
    advisor.add(research);
    // No long pause has been played since the research was last said. It may be said again at once
    // because one has begun in between.
    EXPECT_EQ(advisor.getNextMsg(), research) << "the last time it was heeded";
}

TEST_F(RingingPhone, TheAdvisorAsksSoonForANurseAtTheDesk) {
    constexpr int no_nurse = 945;
    // The staff is removed in the database behind the game's back, so the game has to start anew
    // to notice.
    player().database.run("DELETE FROM member");
    close();
    open();
    const TalkEvent wish{no_nurse, desk_room};
    const auto isMissed = [&] {
        return std::ranges::count(obstaclesIn(*OnShow::getInstance().own()), wish) > 0;
    };
    // First the hospital itself must miss the nurse. Otherwise a silent advisor below would prove
    // nothing.
    ASSERT_TRUE(inTime(isMissed, 120));
    bool is_said = false;
    // Other remarks may come before the wish, so the queue is emptied each second and one hit is
    // enough.
    for (int second = 0; second < 30 && !is_said; ++second) {
        play(1);
        while (const auto said = Advisor::getInstance().getNextMsg()) is_said |= *said == wish;
    }
    EXPECT_TRUE(is_said);
}

TEST_F(Phone, TheAdvisorSaysWhyPatientsStormOff) {
    constexpr int lost_patience = 936, dirty = 911;
    auto& advisor = Advisor::getInstance();
    const auto leave = [](LeaveReason why) {
        OnShow::getInstance().happened({hospital::Left{.ending = hospital::untreated, .why = why}});
    };
    for (int i = 0; i < 3; ++i) leave(LeaveReason::litter);
    // Three who leave because of litter are no reason to speak yet; the fourth is.
    EXPECT_EQ(advisor.getNextMsg(), std::nullopt);
    leave(LeaveReason::litter);
    EXPECT_EQ(advisor.getNextMsg(), TalkEvent{dirty});
    // Eleven who are tired of waiting are enough for a remark, though it isn't shown whether fewer
    // would be.
    for (int i = 0; i < 11; ++i) leave(LeaveReason::waiting);
    EXPECT_EQ(advisor.getNextMsg(), TalkEvent{lost_patience});
}

// Who stands in the same line for the same reason is no news to somebody who has read of it.
TEST_F(Phone, TheBoardOfReportsCallsOnlyForWhatIsNew) {
    const auto calls = [] { return Heralds::getInstance().isAsking(Herald::reports); };
    const auto leave = [this](LeaveReason why) {
        ReportMark::getInstance().add(why, pharmacy);
        // A frame without any time lets the board notice the report, so nothing changes merely
        // because time passes.
        frame(0);
    };
    const auto readBoard = [&] {
        openWindow(DialogId::patient_log);
        play(1 + late_);
        closeWindow(DialogId::patient_log);
        play(1);
    };
    leave(LeaveReason::litter);
    EXPECT_TRUE(calls());
    readBoard();
    EXPECT_FALSE(calls());
    leave(LeaveReason::litter);
    EXPECT_FALSE(calls());
    leave(LeaveReason::cold);
    EXPECT_TRUE(calls());
    // From here two about litter and one about cold are known. A third about litter is no news,
    // but with five more there are eight, four times as many as were read.
    readBoard();
    leave(LeaveReason::litter);
    EXPECT_FALSE(calls());
    for (int more = 0; more < 5; ++more) leave(LeaveReason::litter);
    EXPECT_TRUE(calls()) << "it has grown worse";
}

TEST_F(Phone, TheAdvisorsOfferWaitsForWhoIsBusy) {
    const TalkEvent more_patients{947};
    Advisor::getInstance().add(more_patients);
    play(5);
    EXPECT_EQ(Advisor::getInstance().getNextMsg(), more_patients);

    // The board of reports keeps it, with the way there.
    openWindow(DialogId::patient_log);
    play(1 + late_);
    ASSERT_TRUE(find("leads"));
    // The cast isn't checked at run time, so whatever holds "leads" has to be a button.
    press(static_cast<engine::Button&>(*find("leads")->parent()));
    play(1);
    EXPECT_TRUE(DialogManager::getInstance().isOpen(DialogId::hospital_books));
}

// Else they would make way for the words, under the finger.
TEST_F(RingingPhone, TheAdvisorIsSilentWhileTheButtonsOfARoomAreOpen) {
    // The layout can exist without being shown, so both are asked.
    const auto speaks = [] {
        const engine::Node* const words = find("ui/advisor.layout");
        return words && words->shown();
    };
    // The remark is offered anew each second, since an earlier offer may have been turned down or
    // may have passed unseen. The loop ends as soon as the words are there.
    const auto speaksWithin = [&](int seconds) {
        for (int second = 0; second < seconds && !speaks(); ++second) {
            readNews();
            Advisor::getInstance().add({912});
            play(1);
        }
        return speaks();
    };
    const auto openButtons = [this] {
        const auto& [id, room] = *RoomMgr::getInstance().getAllRooms().begin();
        MapMgr::getInstance().moveToFocus(room->view().position());
        play(1);
        RoomMgr::getInstance().showPanel(id);
    };
    openButtons();
    EXPECT_FALSE(speaksWithin(30));
    Hand::getInstance().hidePanels();
    // That the advisor speaks once the panel is hidden shows that the panel had kept it silent.
    ASSERT_TRUE(speaksWithin(60));
    const engine::Node& words = *find("ui/advisor.layout");
    // The place is given in the coordinates of the words and turned into one on the screen, where
    // the stage names the node that would get the tap.
    const auto takesTapAt = [&words](engine::Point place) {
        const engine::Node* const front = engine::stage().touchable(words.toScreen(place));
        return front && front->isBelow(words);
    };
    EXPECT_TRUE(takesTapAt({100, words.size().height / 2}));
    const engine::Node& balloon = *words.find("balloon");
    // Three units outside the balloon's edge the tap must pass. The point goes from the balloon
    // over the screen into the coordinates that takesTapAt expects.
    EXPECT_FALSE(takesTapAt(words.toLocal(balloon.toScreen({100, -3})))) << "one sees the map there";
    openButtons();
    play(0.5);
    EXPECT_FALSE(speaks());
}

// The calendar stands right where the words would be.
TEST_F(RingingPhone, TheAdvisorsWordsCoverNoBuildingThatOneCouldTap) {
    const engine::Node& calendar = *ObjectsLoader::getInstance().building("dailylogin");
    const engine::Size screen = engine::stage().size();
    // The calendar is to stand 300 from the side and 110 from the edge. On a screen of 960 by 640
    // that is 180 and 210 from the middle; divided by the scale, it becomes a distance on the map.
    const engine::Point from_middle{screen.width / 2 - 300, screen.height / 2 - 110};
    MapMgr::getInstance().moveToFocus(calendar.position() - from_middle * (1 / app().MapScale));
    const auto words = []() -> const engine::Node* {
        const engine::Node* const balloon = find("ui/advisor.layout");
        return balloon && balloon->shown() ? balloon : nullptr;
    };
    for (int second = 0; second < 90 && !words(); ++second) {
        readNews();
        Advisor::getInstance().add({912});
        play(1);
    }
    ASSERT_TRUE(words());
    play(0.5);
    const engine::Point place = calendar.toScreen({calendar.size().width / 2, calendar.size().height / 2});
    // If the edge of the map stopped the view earlier, the calendar would stand elsewhere, and the
    // check below would mean nothing.
    ASSERT_GT(place.x, screen.width / 2) << "the map doesn't reach so far";
    const engine::Node* const front = engine::stage().touchable(place);
    EXPECT_TRUE(front && !front->isBelow(*words()));
}

TEST_F(Phone, TheAdvisorAsksForNothingThatWasDoneMeanwhile) {
    constexpr int no_toilet = 925, long_line = 935, closed = 950;
    for (const TalkEvent& wish : {TalkEvent{no_toilet}, TalkEvent{long_line, pharmacy}, TalkEvent{closed}}) {
        Advisor::getInstance().add(wish);
        // Two seconds give the advisor time to see that the wish no longer holds. Elsewhere here,
        // what is asked for right after add does come out.
        play(2);
        EXPECT_EQ(Advisor::getInstance().getNextMsg(), std::nullopt) << wish.type;
    }
}

TEST_F(Phone, WhoGetsARaiseIsContent) {
    addMember(player(), *EmployeeRow::get(11003));
    player().database.run("UPDATE member SET morale = 10");
    close();
    open();
    play(2);
    ASSERT_EQ(calls().size(), 1u);
    EXPECT_EQ(calls()[0].kind, PhoneCall::raise);
    const auto money = held(server::Count::money);
    agreeTo({.money = 100});
    EXPECT_TRUE(PhoneCalls::getInstance().raise(calls()[0].id));
    // The price is exactly the 100 agreed to, and it is the server's count that shows it.
    EXPECT_TRUE(until([&] { return held(server::Count::money) == money - 100; }));
    play(200);
    EXPECT_TRUE(calls().empty());
}

// There, others have the places in memory that these have now.
TEST_F(Phone, WhoWantsARaiseIsStillTheSameAfterTheLayoutEditor) {
    for (int members = 0; members < 3; ++members) addMember(player(), *EmployeeRow::get(11003));
    player().database.run("UPDATE member SET morale = 10");
    close();
    open();
    play(2);
    ASSERT_EQ(calls().size(), 3u);
    // One of three leaves, so those who remain no longer match a plain count from the first member
    // on.
    PhoneCalls::getInstance().dismiss(calls()[0].id);
    play(1 + late_);
    auto& people = LiveHospital::getInstance();
    people.intoModifyMode(true);
    people.intoModifyMode(false);
    // The staff is put up again after the editor, and only then can the calls be matched with
    // people.
    ASSERT_TRUE(until([&] { return people.isStaffThere(); }));
    play(2);
    EXPECT_EQ(calls().size(), 2u);
    for (const PhoneCall& call : calls())
        EXPECT_EQ(OnShow::getInstance().textOf(call.who.front()), call.member);
}

TEST_F(Phone, FiveWithTheSameDiseaseSayThanksInFiveWays) {
    std::set<int> words;
    for (int i = 0; i < 5; ++i) {
        // All five are added with the same values and past the limit for a day, so only the choice
        // of words can tell them apart.
        PhoneCalls::getInstance().add({.kind = PhoneCall::praise, .disease = 200000, .model = 300000});
        words.insert(calls().back().words);
    }
    EXPECT_EQ(words.size(), 5u);
}

TEST_F(Phone, WhoMayHangUpStandsInFrontAndNobodyMovesBack) {
    constexpr int thanks = 601401, likes = 676084;
    const auto call = [](PhoneCall::Kind kind) {
        PhoneCalls::getInstance().add({.kind = kind, .disease = 200000, .model = 300000});
    };
    engine::Node& scene = engine::stage().scene();
    // The card is opened, its title read and the window closed again. The frame afterwards brings
    // the list up to date before the next look.
    const auto titleOf = [&](const char* card) {
        press(card);
        const std::string title = engine::widget<engine::Label>(scene, "title").text();
        engine::closeFrontWindow();
        frame(0);
        return title;
    };
    call(PhoneCall::likes);
    call(PhoneCall::praise);
    openWindow(DialogId::phone);
    ASSERT_TRUE(until([&] { return scene.find("call2"); }));
    // The praise came second but stands first, because it may be hung up on.
    EXPECT_EQ(titleOf("call1"), getlang(thanks));
    const engine::Point place = scene.find("call1")->toScreen({});
    // Another praise now goes behind the likes and not before them: whoever is already in sight
    // keeps his place.
    call(PhoneCall::praise);
    EXPECT_EQ(titleOf("call2"), getlang(likes));
    EXPECT_EQ(scene.find("call1")->toScreen({}), place);

    // Nor does anybody who calls now take the call from under the finger.
    play(1);
    // The finger goes down on the likes, a call comes in while it is held, and it is lifted at the
    // same point. The card opened must be the one first touched.
    const engine::Point finger = scene.find("call2")->toScreen({20, 20});
    engine::stage().touch(0, engine::Touch::Phase::began, finger);
    call(PhoneCall::praise);
    play(0.1);
    engine::stage().touch(0, engine::Touch::Phase::ended, finger);
    ASSERT_TRUE(scene.find("title"));
    EXPECT_EQ(engine::widget<engine::Label>(scene, "title").text(), getlang(likes));
    engine::closeFrontWindow();

    // Whoever watches the hospital meanwhile hears the news.
    play(12);
    EXPECT_FALSE(scene.find("call1"));
}
