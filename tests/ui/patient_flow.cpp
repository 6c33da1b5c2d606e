/*
 * Plays the game against its server and follows patients through emergencies, the quota of a day,
 * a treatment and a festival. takeOnFirst, cure and passItsTime carry an emergency from its offer
 * to the window with its result; around them the tests compare what the screen shows with the
 * game's singletons and with what is held. Some changes are made straight in the server's
 * database, as if another device had caused them. Answers take time, so a test waits with until
 * before it reads what they bring.
 */
#include "app/contests/emergencies.h"

#include <string>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/life/let_in.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/progress/patient_quota.h"
#include "app/records/patient_limit.h"
#include "app/views/greetings.h"
#include "app/views/windows.h"
#include "data/patients.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "event_patients.h"
#include "hospital/departures.h"
#include "hospital/ways.h"
#include "hospital_game.h"
#include "server/contests.h"
#include "server/deeds.h"
#include "server/quota.h"
#include "temporary_folder.h"
#include "ui/patients/disease_facts.h"
#include "ui/windows/dialog_manager.h"

namespace {

using server::Count;

class PatientFlow : public HospitalGame {
 protected:
    // Empty until an offer has been accepted, and again after the claim. Whoever reads through it
    // has to be between the two.
    static const std::optional<Emergency>& emergency() { return Emergencies::getInstance().present(); }
    static const hospital::Source& coming() {
        return OnShow::getInstance().hospital()->arrivals[hospital::Hospital::emergency];
    }

    // The new hospital stands at level 1, so 7 more give the 8 that is waited for. It returns
    // nothing because ASSERT_TRUE leaves a method with a plain return.
    void takeOnFirst() {
        give({{Count::level, 7}});
        ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getLevel() == 8; }));
        // What there is to be greeted with on that day.
        awaitServer();
        // Comes after the server's answer: a greeting that arrived later would escape this call.
        Greetings::getInstance().drop(Greeting::activity);
        openWindow(DialogId::emergency);
        ASSERT_TRUE(until([] { return find("batch1") != nullptr; }));
        press("accept", "batch1");
        ASSERT_TRUE(until([] { return emergency().has_value(); }));
    }
    // One of its patients goes home cured, as the server sees it.
    void cure() {
        // Counted on the server's side alone. Nobody in the hospital is touched, so the game
        // learns of it from the server.
        ASSERT_TRUE(
            countForContest(player(), PatientEvent::emergency, {.how = server::Deed::cured, .patients = 1}));
    }
    // Plays the whole time and two seconds more, however much was played before, so the end is
    // surely passed. The prizes are waited for even where nobody was cured. An emergency must be
    // running, since its row is read here.
    void passItsTime() {
        play(emergency()->row().time + 2);
        ASSERT_TRUE(until([] { return find("prizes") != nullptr; }));
    }
};

TEST_F(PatientFlow, AnEmergencyBringsItsPatientsAndItsReward) {
    takeOnFirst();
    // Still read after the claim, when emergency() is empty, so the row has to outlive it.
    const auto& row = emergency()->row();
    EXPECT_EQ(coming().most, row.num);
    play(30);
    cure();
    cure();
    passItsTime();
    EXPECT_EQ(emergency()->num, 2);
    EXPECT_EQ(coming().most, 0);

    // Taken just before the claim, so that nothing earned while the time passed is mixed in. Each
    // cured patient brings item_num: with two cures and an item_num of 50, it would be 100 more.
    const auto money = held(Count::money);
    press("claim");
    ASSERT_TRUE(until([] { return !emergency(); }));
    EXPECT_EQ(held(Count::money), money + 2 * row.item_num);
    play(1);
    EXPECT_EQ(find("prizes"), nullptr);

    // The same one again costs gems, and a second tap.
    give({{Count::gems, 100}});
    ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getGems() >= 100; }));
    const auto gems = held(Count::gems);
    openWindow(DialogId::emergency);
    ASSERT_TRUE(until([] { return find("batch1") != nullptr; }));
    press("retry", "batch1");
    play(0.5);
    press("retry", "batch1");
    ASSERT_TRUE(until([] { return emergency().has_value(); }));
    // Two taps, one payment: the first only asks, so 15 gems are gone and not 30.
    EXPECT_EQ(held(Count::gems), gems - 15);
    EXPECT_EQ(coming().sent, 0) << "who is still on its way out belongs to the last one";
}

TEST_F(PatientFlow, AnEmergencyThatNobodyCouldTreatSaysWhatWasMissing) {
    takeOnFirst();
    const std::string lack = obstacleToCure(PatientRow::get(emergency()->d_id)->disease);
    // Were nothing lacking at this level, the comparison with the label below would prove nothing.
    ASSERT_FALSE(lack.empty());
    passItsTime();
    EXPECT_EQ(engine::widget<engine::Label>(*find("setback"), "words").text(), lack);
    press("remedy", "setback");
    EXPECT_TRUE(until([] { return find("setback") == nullptr; })) << "what it opens lies below";
}

// Its reward waits for a player who was away when it ended.
TEST_F(PatientFlow, AnEmergencyOutlivesTheGame) {
    // Goes at the end of the test, which is why the last line closes the game by hand first. Both
    // games get the same folder through data_, so it is set before the first is opened.
    const TemporaryFolder phone;
    data_ = phone.path;
    openAt(server_.now + 60);
    takeOnFirst();
    play(100);
    cure();
    ASSERT_GT(patientsOf(PatientEvent::emergency), 0);
    // Copied while the game is open, for the emergency can't be asked once it is closed.
    const int time = emergency()->row().time;
    const auto died = held(Count::patients_died);
    close();
    // The whole time passes with no game open, on top of the 100 seconds played, so the end falls
    // into the absence.
    server_.pass(time);
    open();
    ASSERT_TRUE(inTime([] { return find("prizes") != nullptr; }));
    EXPECT_EQ(emergency()->num, 1);
    EXPECT_EQ(patientsOf(PatientEvent::emergency), 0);
    EXPECT_EQ(held(Count::patients_died), died) << "nobody dies before the player's eyes";
    close();
}

TEST_F(PatientFlow, AnEmergencyThatHasEndedOnAnotherDeviceLeavesNobodyBehind) {
    takeOnFirst();
    play(40);
    ASSERT_GT(patientsOf(PatientEvent::emergency), 0);
    // What the other device did is seen only as a missing row. The hospital that is loaded anew
    // has to notice that its patients belong to nothing.
    player().database.run("DELETE FROM emergency");
    application_->replaceScene();
    loadAnew();
    EXPECT_TRUE(until([] { return patientsOf(PatientEvent::emergency) == 0; }));
}

TEST_F(PatientFlow, WhomAnotherDeviceHasSeenToDoesNotDieWithTheEmergency) {
    takeOnFirst();
    play(100);
    // All but one are gone for the server: of 6, it would be 5. The next one to leave ends the
    // emergency, although several still stand in this hospital.
    player().database.run("UPDATE emergency SET gone = ?", emergency()->row().num - 1);
    application_->replaceScene();
    loadAnew();
    ASSERT_TRUE(until([] { return emergency().has_value(); }));
    std::vector<hospital::Id> here;
    hospital::Hospital& hospital = *OnShow::getInstance().own();
    for (const hospital::Person& person : hospital.people) {
        if (person.isPatient() && hospital.patient(person.id).event == PatientEvent::emergency)
            here.push_back(person.id);
    }
    // One is sent out below, and at least one more must be left who could die.
    ASSERT_GT(here.size(), 1);
    int died = 0;
    const auto hearing = OnShow::getInstance().happened.listen([&](const auto& happenings) {
        for (const hospital::Happening& one : happenings) {
            const auto* const left = std::get_if<hospital::Left>(&one);
            // Adds 1 for a patient of the emergency who left dead, and 0 for anything else. left
            // is null for other happenings, and then the rest isn't looked at.
            died += left && left->event == PatientEvent::emergency && left->ending == hospital::dead;
        }
    });
    // Leaves untreated, not dead, so it isn't counted in died itself. It is the last one the
    // server was waiting for.
    ASSERT_TRUE(getOutPatient(hospital, here.front(), hospital::untreated));
    play(2);
    ASSERT_TRUE(until([] { return Emergencies::getInstance().isOver(); }));
    play(1);
    EXPECT_EQ(died, 0);
}

TEST_F(PatientFlow, WhenTheDayIsFullThePlayerBringsMorePatients) {
    finishTutorial();
    // A reference to the record itself, so the conditions below see each new count without asking
    // for it again.
    const auto& today = app().record<PatientLimit>();
    ASSERT_TRUE(until([&] { return today.left > 0; }));
    const auto price = PatientQuota::priceOf(1).money;
    const auto money = held(Count::money);
    // Takes away all but one: from 20 left, 19 go. The window must stay closed at 1 and come at 0.
    server::lowerQuota(player(), today.left - 1);
    ASSERT_TRUE(until([&] { return today.left == 1; }));
    play(1);
    EXPECT_FALSE(DialogManager::getInstance().isOpen(DialogId::patient_limit));
    ASSERT_TRUE(letIn(300000, {}));
    play(1);
    auto& hospital = *OnShow::getInstance().own();
    hospital::Id patient{};
    for (const hospital::Person& one : hospital.people) {
        // Keeps the last patient of the list, as later ones overwrite earlier ones.
        if (one.isPatient()) patient = one.id;
    }
    ASSERT_TRUE(getOutPatient(hospital, patient, hospital::untreated));
    play(0.25);
    ASSERT_TRUE(until([&] { return today.left == 0; }));
    // Nobody has met this disease before: the window waits until that is read.
    readNews();
    ASSERT_TRUE(inTime([] { return DialogManager::getInstance().isOpen(DialogId::patient_limit); }));
    press("add");
    press("buy", "offer1");
    play(0.5);
    press("buy", "offer1");
    ASSERT_TRUE(until([&] { return today.left > 0; }));
    EXPECT_EQ(held(Count::money), money - price);
    // The server counts the same.
    const int left = today.left;
    // No real count, so that the wait below can tell the server's answer from the old number.
    app().record<PatientLimit>().left = -1;
    PatientQuota::getInstance().ask();
    ASSERT_TRUE(until([&] { return today.left != -1; }));
    EXPECT_EQ(today.left, left);
}

// While somebody thinks about the price of more patients, the next day begins.
TEST_F(PatientFlow, NobodyPaysForPatientsOnceEnoughCome) {
    const auto& today = app().record<PatientLimit>();
    ASSERT_TRUE(until([&] { return today.left > 0; }));
    server::lowerQuota(player(), today.left - 1);
    ASSERT_TRUE(until([&] { return today.left == 1; }));
    openWindow(DialogId::patient_limit);
    ASSERT_TRUE(until([] { return find("add"); }));
    press("add");
    press("buy", "offer3");
    play(1);
    // The question must stand before the quota rises, or its absence at the end would mean
    // nothing.
    ASSERT_TRUE(find("choices"));
    server::raiseQuota(player(), 2 * PatientQuota::enough);
    PatientQuota::getInstance().ask();
    ASSERT_TRUE(until([&] { return today.left > PatientQuota::enough; }));
    play(1);
    EXPECT_FALSE(find("choices")) << "the question is still asked";
}

// A gem would buy nothing any more.
TEST_F(PatientFlow, TheBubbleOverATreatmentGoesWithIt) {
    ASSERT_TRUE(letIn(300000, {}));
    play(30);
    readNews();
    hospital::Person* patient = nullptr;
    // Kept for the length of the test, and sets the pointer anew each time it is told. The first
    // person of the list is taken, so somebody has to be in the house by then.
    const auto looking = OnShow::getInstance().lived.listen(
        [&](hospital::Hospital& hospital) { patient = &*hospital.people.begin(); });
    play(0.25);
    ASSERT_TRUE(patient);
    hospital::putDown(*patient, {}, patient->walker.tile);
    // A treatment made by hand: in care from now on and for 60 seconds, without a room. Setting
    // the same fields back to free and never ends it below.
    patient->doing = hospital::Doing::in_care;
    patient->since = OnShow::getInstance().hospital()->now;
    patient->until = patient->since + hospital::seconds(60);
    const engine::Point place = TileMgr::getInstance().tileToPixel(patient->walker.tile);
    MapMgr::getInstance().moveToFocus(place);
    play(1);
    tap(MapMgr::getInstance().getMap()->toScreen(place + engine::Point{0, 20}));
    play(0.25);
    // Looked up at each call, since a kept pointer would outlive the bubble.
    const auto bubble = [] { return MapMgr::getInstance().getMap()->find("skip"); };
    ASSERT_TRUE(bubble());
    patient->doing = hospital::Doing::free;
    patient->until = hospital::never;
    play(0.25);
    EXPECT_FALSE(bubble());
}

class AtMidAutumn : public HospitalGame {
 protected:
    AtMidAutumn() : HospitalGame(20, 1'726'574'400) {}
};

TEST_F(AtMidAutumn, AGuestOfTheFestivalComesForWhoeverStaysForMinutes) {
    play(15);
    int guests = 0;
    for (const hospital::Person& person : OnShow::getInstance().hospital()->people)
        guests += person.model == festival_patient;
    EXPECT_EQ(guests, 1);
}

}  // namespace
