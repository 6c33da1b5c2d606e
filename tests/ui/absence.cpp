/*
 * Sends the player away and looks at what the game shows on the return. Mostly the game is closed,
 * the server's clock moved on and the game opened again; where a computer merely sleeps, it stays
 * open. The tests then wait for the button "claim", the sign that the window about the absence is
 * there, and compare what they find with the server's state. Several first write to the database
 * behind the game's back, to bring about the books or losses they need.
 */
#include <cmath>

#include "app/config/dialog_id.h"
#include "app/progress/daily_bill.h"
#include "app/progress/offline_rewards.h"
#include "app/progress/untried_cure.h"
#include "app/views/greetings.h"
#include "app/views/heralds.h"
#include "app/views/windows.h"
#include "data/patients.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "hospital_game.h"
#include "server/deeds.h"
#include "server/mail.h"
#include "ui/windows/dialog_manager.h"

namespace {

using server::Count;

class Absent : public HospitalGame {
 protected:
    explicit Absent(int level = 20) : HospitalGame(level) {}

    void sleep(double seconds, double looks_round = 2) {
        play(5);
        comeBackAfter(seconds, looks_round);
    }
    // The bell may wait for its turn, until a call is answered or a finished quest is handed in.
    static bool somethingWaits() { return Heralds::getInstance().isAsking(Herald::greeting); }
    // The two updates at the old time let the server notice the closed connection before its clock
    // jumps. Without them it could learn of the leaving only at the hour of the return.
    void comeBackAfter(double seconds, double looks_round) {
        close();
        for (int round = 0; round < 2; ++round) server_.running.update(server_.now);
        server_.running.update(server_.now += seconds);
        open();
        play(looks_round);
    }
    // As the books stood after the last one.
    void setBill(int day, std::int64_t fees, std::int64_t debt = 0) {
        player().database.run(
            "INSERT OR REPLACE INTO bill (player, day, fees, debt, bill, bill_before)"
            " VALUES (?, ?, ?, ?, '', '')",
            player().id, day, fees, debt);
    }
};

TEST_F(Absent, ReadsWhatTheNightHasEarnedAndTakesIt) {
    sleep(8 * 3600);
    ASSERT_TRUE(until([] { return find("claim"); }));
    const Earnings& earned = OfflineRewards::getInstance().earnings();
    EXPECT_GT(earned.money, 0);
    const auto money = held(Count::money);
    press("claim");
    ASSERT_TRUE(until([] { return !find("claim"); }));
    // At least that much, since the hospital may have earned more in the meantime.
    EXPECT_GE(held(Count::money), money + earned.money);
}

// However many illnesses there were.
TEST_F(Absent, IsLedToWhatWouldHaveHelpedMost) {
    player().database.run("DELETE FROM research WHERE player = ?", player().id);
    sleep(86400);
    ASSERT_TRUE(until([] { return find("claim"); }));
    ASSERT_GT(OfflineRewards::getInstance().earnings().diseases.size(), 10U);
    press("remedy");
    EXPECT_TRUE(
        until([] { return !find("claim") && DialogManager::getInstance().isOpen(DialogId::research); }));
}

class AbsentFromAYoungHospital : public Absent {
 protected:
    AbsentFromAYoungHospital() : Absent(6) {}
};

TEST_F(AbsentFromAYoungHospital, WasToldTheEveningBeforeWhomNobodyWouldCure) {
    const auto* const untried = untriedCure();
    ASSERT_TRUE(untried);
    // Not through sleep, which would play five seconds more between the forecast and the leaving.
    comeBackAfter(8 * 3600, 2);
    ASSERT_TRUE(until([] { return find("claim"); }));
    const auto& alike = OfflineRewards::getInstance().earnings().diseases.at(untried->disease);
    EXPECT_GT(alike.came, 0);
    EXPECT_EQ(alike.cured, 0);
}

// Twice nothing is nothing.
TEST_F(Absent, PaysNoGemsWhereNobodyWorked) {
    player().database.run("DELETE FROM member WHERE player = ?", player().id);
    give({{Count::gems, 1000}});
    sleep(8 * 3600);
    ASSERT_TRUE(until([] { return find("claim"); }));
    EXPECT_FALSE(find("double")->visible());
    const auto gems = held(Count::gems);
    // Called directly, since the hidden button can't be pressed. With 1000 gems in hand, a lack of
    // them can't be why nothing is taken.
    OfflineRewards::getInstance().makeDouble();
    play(2);
    EXPECT_EQ(held(Count::gems), gems);
}

// The cover gives up before the connection does, and then there is another tap.
TEST_F(Absent, SeesWhatIsPaidForHoweverLateTheAnswer) {
    give({{Count::gems, 1000}});
    layLine();
    sleep(8 * 3600);
    ASSERT_TRUE(until([] { return find("claim"); }));
    line_->hang();
    // Each round is a tap, one second, another tap and eleven seconds: 24 seconds and four taps in
    // all while the line hangs. The answer that comes afterwards must still count.
    for (int attempt = 0; attempt < 2; ++attempt) {
        press("double");
        play(1);
        press("double");
        play(11);
    }
    line_->goOn();
    EXPECT_TRUE(until([] { return OfflineRewards::getInstance().isDoubled(); }));
}

// What comes in is less than it says: the rest of it has paid the bill.
TEST_F(Absent, SaysThatABillIsStillOpen) {
    // An old one that nobody can pay.
    setBill(0, 0, 150'000'000);
    sleep(8 * 3600);
    ASSERT_TRUE(until([] { return find("claim") && DailyBill::getInstance().unpaid(); }));
    const auto& words = engine::widget<engine::Label>(engine::stage().scene(), "bill").text();
    EXPECT_NE(words.find(formatNumber(DailyBill::getInstance().unpaid())), std::string::npos) << words;

    give({{Count::money, 1'000'000'000}});
    // The game stays open, so it has to learn of the payment without another return.
    play(70);
    EXPECT_TRUE(DailyBill::getInstance().justPaid()) << "what was a debt is news again once it is paid";
}

TEST_F(Absent, HearsOnceADayWhatTheBillHasTaken) {
    constexpr double day = 86400, morning = 8 * 3600;
    play(5);
    // The books hold the total of fees at the last bill. Set 100,000 below the present total, they
    // look as if that much had come in since.
    const auto fees = times(player(), server::Deed::fee_earned);
    setBill(player().today(), fees - 100'000);
    // Ends at eight in the morning of the next day by the server's clock. At 1'700'000'000, for
    // example, the remainder is 80'000, and 86'400 + 28'800 - 80'000 gives 35'200 seconds.
    sleep(day + morning - std::fmod(server_.now, day));
    ASSERT_TRUE(until([] { return find("claim") && DailyBill::getInstance().justPaid(); }));
    press("claim");
    ASSERT_TRUE(until([] { return !find("claim"); }));
    // Around one in the afternoon of the same day: today's bill is still known, but is no longer
    // news.
    sleep(5 * 3600);
    ASSERT_TRUE(until([] { return find("claim") && DailyBill::getInstance().today(); }));
    EXPECT_FALSE(DailyBill::getInstance().justPaid());
}

// The lid was closed with the game open. What the night has earned opens by itself when all is loaded.
TEST_F(Absent, ANightAsleepIsANightAway) {
    playOverLine();
    line_->delay = 0.5;
    play(5);
    // The game isn't closed here, so the engine and the server are each told of the eight hours.
    engine_->sleptFor(8 * 3600);
    server_.pass(8 * 3600);
    ASSERT_TRUE(until([] { return find("claim"); }));
    EXPECT_NEAR(static_cast<double>(OfflineRewards::getInstance().seconds()), 8 * 3600, 120);
}

// Who plays there goes on, until the player wants to play here.
TEST_F(Absent, AComputerThatWakesPushesNoOtherDeviceOut) {
    play(5);
    server_.pass(3600);
    TestGame phone(server_);
    phone.logIn();
    // The phone learns that its connection has ended only when it listens, so each look plays a
    // little and then lets it read.
    const auto isOut = [&] {
        play(0.25);
        phone.listen();
        return phone.closed();
    };
    engine_->sleptFor(3600);
    ASSERT_TRUE(until([&] { return isOut() || find("choices"); }));
    ASSERT_FALSE(phone.closed());
    // The first choice is to play here. The cast to a reference throws if that child isn't a
    // button.
    press(dynamic_cast<engine::Button&>(*find("choices")->children().front()));
    EXPECT_TRUE(until(isOut));
}

TEST_F(Absent, NothingElseOpensByItselfAndNothingIsLost) {
    sleep(86400);
    ASSERT_TRUE(until([] { return find("claim"); }));
    press("claim");
    ASSERT_TRUE(until([] { return !find("claim"); }));
    play(5);
    auto& windows = DialogManager::getInstance();
    EXPECT_FALSE(windows.isAnyOpen() || windows.card());
    const auto presentIsThere = [&] { return windows.isOpen(DialogId::daily_login); };
    // Other greetings may stand before the present. Each tap on the bell brings one, and a card
    // that isn't the present is removed to make room for the next, five taps at most.
    for (int taps = 0; taps < 5 && somethingWaits() && !presentIsThere(); ++taps) {
        engine::widget<engine::Button>(engine::stage().scene(), "bell").click();
        play(1);
        if (engine::Node* const card = windows.card(); card && !presentIsThere()) card->remove();
    }
    EXPECT_TRUE(presentIsThere());
}

// What a building opens comes after its hop, and would close a greeting that has opened meanwhile.
TEST_F(Absent, WhoTapsAtOnceLosesNoGreeting) {
    const auto waits = [] { return Greetings::getInstance().isWaiting(Greeting::present); };
    // Looks round for 0.75 seconds instead of 2, so that the tap comes early. With the absence
    // dropped, the test can wait for the present alone.
    sleep(86400, 0.75);
    Greetings::getInstance().drop(Greeting::absence);
    ASSERT_TRUE(until(waits));
    const engine::Size screen = engine::stage().size();
    tap(engine::Point{screen.width / 2, screen.height / 2});
    play(0.3);
    openWindow(DialogId::research);
    play(1);
    EXPECT_TRUE(waits());
}

// Also where a letter arrives before it.
TEST_F(Absent, OnceTheNightHasPaidTheBillNothingElseOpens) {
    play(5);
    constexpr int about_a_race = 10106;
    server::sendLetter(player(), {about_a_race});
    const auto fees = times(player(), server::Deed::fee_earned);
    setBill(0, fees - 100'000);
    // Takes exactly what is held. With no money left the bill stays unpaid until the claim brings
    // some in.
    give({{Count::money, -held(Count::money)}});
    sleep(86400);
    ASSERT_TRUE(until([] { return find("claim") && DailyBill::getInstance().unpaid(); }));
    press("claim");
    ASSERT_TRUE(until([] { return !find("claim") && !DailyBill::getInstance().unpaid(); }));
    play(5);
    auto& windows = DialogManager::getInstance();
    EXPECT_FALSE(windows.isAnyOpen() || windows.card());
    EXPECT_TRUE(somethingWaits());
}

// Two devices: the other one was faster.
TEST_F(Absent, FindsAWayOutWhenNothingIsLeft) {
    sleep(8 * 3600);
    ASSERT_TRUE(until([] { return find("claim"); }));
    const auto money = held(Count::money);
    // Takes the absence away on the server while the window still shows it, as a claim from
    // another device would. The claim must then leave the window open and the money as it was.
    player().database.run("DELETE FROM absence WHERE player = ?", player().id);
    press("claim");
    play(1);
    ASSERT_TRUE(find("claim"));
    press("close");
    EXPECT_FALSE(find("claim"));
    EXPECT_EQ(held(Count::money), money);
}

}  // namespace
