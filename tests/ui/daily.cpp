/*
 * Plays the daily calendar, the daily quests and the lucky wheel in a game that talks to its
 * server, and checks both what the player sees and what the server has stored. The tests change
 * the server's side first, by gifts, deeds or a later clock, and then wait with until() for the
 * news to reach the game's singletons. Closing and opening the game stands for a restart, after
 * which a singleton has to be fetched anew. The last test needs no game, as it only checks the
 * timing of the wheel's steps.
 */
#include "app/config/dialog_id.h"
#include "app/daily/daily_login.h"
#include "app/daily/daily_quests.h"
#include "app/daily/lucky_wheel.h"
#include "app/hospital_info.h"
#include "app/sound/sound_manager.h"
#include "app/views/windows.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "net/server_messages.h"
#include "server/deeds.h"
#include "ui/windows/dialog_manager.h"

namespace {

using server::Count;
using server::Deed;

class Daily : public HospitalGame {
 protected:
    // Who knows the hospital already.
    void becomeExperienced() {
        // Gifts are added to what the player has: eight levels on top of the first make nine. The
        // wait is needed because the game learns its level only from the server's answer.
        give({{Count::level, 8}, {Count::gems, 100}});
        ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getLevel() == 9; }));
    }
    static constexpr int first_book = 60011;
    static bool isOpen(int dialog) { return DialogManager::getInstance().isOpen(dialog); }
};

// The present waits from the first start, but the calendar opens by itself only at a start after
// the tutorial's levels, hence the restart after becomeExperienced().
TEST_F(Daily, APresentThatWaitsOpensTheCalendarUntilItIsTaken) {
    ASSERT_TRUE(until([] { return DailyLogin::getInstance().waiting() == 1; }));
    EXPECT_FALSE(isOpen(DialogId::daily_login)) << "the tutorial goes first";
    becomeExperienced();
    close();
    open();
    play(2);
    ASSERT_TRUE(until([] { return isOpen(DialogId::daily_login); }));
    // Read just before the tap, so that the gift of the new levels can't be mistaken for the
    // present.
    const auto money = held(Count::money);
    press("take");
    ASSERT_TRUE(until([] { return DailyLogin::getInstance().isTaken(1); }));
    EXPECT_EQ(held(Count::money), money + DailyLogin::getInstance().present(1).reward_count);

    close();
    open();
    ASSERT_TRUE(until([] { return DailyLogin::getInstance().day() == 1; }));
    play(2);
    // The first day's present is taken and no other is due, so this start must leave the calendar
    // closed.
    EXPECT_FALSE(isOpen(DialogId::daily_login));
    // 86400 seconds are one day. The server's clock decides which present is due, so day 2 waits
    // after the next start.
    server_.now += 86400;
    close();
    open();
    EXPECT_TRUE(until([] { return DailyLogin::getInstance().waiting() == 2; }));
}

TEST_F(Daily, TheCalendarSaysHowMuchABookTeaches) {
    loadTexts(GAME_RESOURCES "/data/lang");
    becomeExperienced();
    // The search begins with the day after the current one and relies on the calendar to hold this
    // book at some later day.
    int day = DailyLogin::getInstance().day() + 1;
    while (DailyLogin::getInstance().present(day).reward_type != first_book) ++day;
    DialogManager::getInstance().showWindow(DialogId::daily_login, true);
    const auto& days = *find("days");
    // Days count from 1 and the children from 0, so day 5 is child 4.
    press(dynamic_cast<engine::Button&>(*days.children()[static_cast<std::size_t>(day) - 1]));
    EXPECT_EQ(engine::widget<engine::Label>(*find("ui/confirm_box.layout"), "message").text(),
              "Gives a staff member " + formatNumber(bookExperience(first_book, 9)) + " XP.");
}

TEST_F(Daily, AQuestIsHandedInAndAnotherOneComes) {
    auto& quests = DailyQuests::getInstance();
    EXPECT_EQ(quests.quest(1), nullptr);
    becomeExperienced();
    // A third quest means that the list has come. None is there before the level is reached.
    ASSERT_TRUE(until([&] { return quests.quest(3); })) << "with the level";
    EXPECT_TRUE(quests.hasNews());
    DialogManager::getInstance().showWindow(DialogId::daily_quests, true);
    EXPECT_FALSE(quests.hasNews());

    const std::string id = quests.quest(1)->id;
    // Handing in an unfinished quest must change nothing. The time played next lets a refusal
    // arrive before the id is compared.
    quests.handIn(1);
    play(1 + late_);
    EXPECT_EQ(quests.quest(1)->id, id) << "it isn't done";
    // Which kind of quest comes first isn't known here, so many kinds of deed are done, each in an
    // amount large enough to finish it.
    for (const Deed deed :
         {Deed::received, Deed::cured, Deed::money_earned, Deed::cured_with_traits, Deed::emergency_ended,
          Deed::emergency_mastered, Deed::wheel_spun, Deed::video_watched, Deed::room_upgraded,
          Deed::study_begun, Deed::visited, Deed::stage_won})
        did(player(), deed, 100'000);
    ASSERT_TRUE(until([&] { return quests.quest(1)->isDone(); })) << "the game hears of it at once";
    quests.handIn(1);
    // A new id in the same place shows that the server has accepted the quest and sent its
    // successor.
    ASSERT_TRUE(until([&] { return quests.quest(1)->id != id; }));
    EXPECT_FALSE(quests.hasNews());
    play(1);
    EXPECT_FALSE(isOpen(DialogId::daily_quests)) << "what it paid is to be seen";
    tap(*find("ui/daily_quest_reward.layout"));
    EXPECT_TRUE(until([] { return isOpen(DialogId::daily_quests); })) << "there are more to claim";
    closeWindow(DialogId::daily_quests);
    play(0.1);

    // Late in the evening, no other one comes for those that are done.
    const Value left = {{"q_id", quests.quest(1)->id}, {"tp_id", quests.quest(1)->kind->id}};
    // The message names quest 1 alone. It replaces the list, so the places after it become empty
    // instead of keeping their old quests.
    ServerMessages::getInstance().dispatch("daily_quest_list_resp",
                                           {{"rs", serialize({{1, {{"q_data", left}}}})}});
    ASSERT_EQ(quests.quest(2), nullptr);
    EXPECT_FALSE(quests.hasNews());
}

// Whatever it stops on, the server has decided before: nobody loses it, and nobody gets it twice.
TEST_F(Daily, APrizeIsPaidOnceAlsoToWhoeverLeavesInTheMiddle) {
    becomeExperienced();
    // A prize of 0 in the player's row means that nothing is owed. Between the server's decision
    // and the payment, the row holds something else.
    const auto paid = [this] {
        return player().database.first<int>("SELECT prize = 0 FROM wheel WHERE player = ?", player().id) == 1;
    };
    auto* wheel = &LuckyWheel::getInstance();
    ASSERT_TRUE(until([&] { return wheel->isFree() && wheel->prize(16); }));
    wheel->spin(false);
    // The server must have decided before the game closes, or there would be no prize to pay at
    // the next start.
    ASSERT_TRUE(until([&] { return !paid(); }));
    close();
    open();
    EXPECT_TRUE(until(paid));

    // The restart has made a new wheel, so the old pointer mustn't be used any more.
    wheel = &LuckyWheel::getInstance();
    // The free turn was used up before the restart, so the next one costs 7.
    ASSERT_TRUE(until([&] { return wheel->price() == 7; }));
    wheel->collect();  // as after the start, on a slow line
    wheel->spin(false);
    // The second call comes while the wheel is busy and mustn't count. One turn before the restart
    // and one now make the two deeds checked below.
    wheel->spin(false);
    ASSERT_TRUE(until([&] { return !paid(); }));
    play(1);
    EXPECT_TRUE(wheel->isBusy());
    EXPECT_EQ(times(player(), Deed::wheel_spun), 2);
    // Gives the wheel up to 120 times 0.25, that is 30 seconds, but goes on as soon as the prize
    // is known.
    for (int i = 0; i < 120 && !wheel->won(); ++i) play(0.25);
    ASSERT_NE(wheel->won(), nullptr);
    play(2);
    EXPECT_TRUE(until([&] { return paid() && !wheel->isBusy(); }));
    // One paid turn has raised the price from 7 to 9.
    EXPECT_EQ(wheel->price(), 9);
}

TEST_F(Daily, NobodyPaysForATurnWhoStillTapsForTheFreeOne) {
    becomeExperienced();
    const auto& wheel = LuckyWheel::getInstance();
    openWindow(DialogId::lucky_wheel);
    ASSERT_TRUE(until([&] { return wheel.isFree() && wheel.prize(16); }));
    play(1);
    const auto gems = held(Count::gems);
    press("spin");
    const auto tapOn = [this] {
        tap(engine::widget<engine::Button>(*find("ui/ui/gamble_ui.layout"), "spin"));
        play(0.1);
    };
    // Taps through the whole run of the free turn. The limit of 500 only keeps the test from
    // hanging if the wheel never stops.
    for (int taps = 0; taps < 500 && wheel.isBusy(); ++taps) tapOn();
    // Twenty more taps, 0.1 seconds apart, fall on the button that now has a price. None of them
    // may start a turn.
    for (int taps = 0; taps < 20; ++taps) tapOn();
    EXPECT_FALSE(wheel.isBusy());
    // Not an exact comparison, since the free turn may itself have won gems.
    EXPECT_GE(held(Count::gems), gems);
    // After a pause without taps, the next one is meant, and it starts a paid turn.
    play(1);
    press("spin");
    EXPECT_TRUE(wheel.isBusy());
}

TEST_F(Daily, TheWheelIsHeardOnlyWhileItIsSeen) {
    becomeExperienced();
    const auto rattles = [] { return SoundManager::getInstance().isHeard(SoundId::wheel_turns); };
    const auto& wheel = LuckyWheel::getInstance();
    // As during a film: else air and voices lie under everything.
    engine::sound().pauseMusic();
    openWindow(DialogId::lucky_wheel);
    ASSERT_TRUE(until([&] { return wheel.isFree() && wheel.prize(16); }));
    play(1);
    EXPECT_FALSE(rattles());
    press("spin");
    // Waits until the first light is on, as the sound isn't expected before the wheel moves.
    for (int i = 0; i < 100 && !wheel.light(); ++i) play(0.1);
    EXPECT_TRUE(rattles());
    closeWindow(DialogId::lucky_wheel);
    play(0.1);
    EXPECT_FALSE(rattles());
    // The turn goes on behind the closed window, so the sound must come back with it and not only
    // with the next spin.
    openWindow(DialogId::lucky_wheel);
    play(0.1);
    EXPECT_TRUE(rattles());
    for (int i = 0; i < 120 && !wheel.won(); ++i) play(0.25);
    EXPECT_FALSE(rattles());
}

// The highest of them are beside it.
TEST_F(Daily, WhatAPrizeIsStandsInFrontOfTheTitleUntilTheNextTap) {
    becomeExperienced();
    openWindow(DialogId::lucky_wheel);
    ASSERT_TRUE(until([] { return isOpen(DialogId::lucky_wheel) && LuckyWheel::getInstance().prize(16); }));
    play(1);
    press("prize");
    const engine::Node& window = *find("ui/ui/gamble_ui.layout");
    // The words may be nested more deeply. The loop below climbs to the window's own child, whose
    // z decides what covers the title.
    const engine::Node* words = window.find("description");
    ASSERT_TRUE(words);
    while (words->parent() != &window) words = words->parent();
    EXPECT_GT(words->z(), window.find("title")->z());
    press("spin");
    EXPECT_FALSE(window.find("description")) << "it may lie over the price, and the prize changes";
}

// The pause before a step shrinks from 0.3 seconds to 0.01 at step 16, still is 0.01 at step 27,
// and grows again from 0.05 at step 28 to 0.5 at step 43. Checking 27 and 28 side by side fixes
// where the slowing begins.
TEST(LuckyWheelRun, GetsFasterAndSlowsDownBeforeItsEnd) {
    const auto before = [](int step) { return LuckyWheel::secondsBefore(step, 3, 11); };
    EXPECT_DOUBLE_EQ(before(1), 0.3);
    EXPECT_DOUBLE_EQ(before(2), 0.25);
    EXPECT_DOUBLE_EQ(before(16), 0.01);
    EXPECT_DOUBLE_EQ(before(27), 0.01);
    EXPECT_DOUBLE_EQ(before(28), 0.05);
    EXPECT_DOUBLE_EQ(before(42), 0.4);
    EXPECT_DOUBLE_EQ(before(43), 0.5);
}

}  // namespace
