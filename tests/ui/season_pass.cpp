/*
 * Plays the season pass from the player's side, with a server in the same process. Each test first
 * prepares the server, by deeds reported through did() or by SQL on the season_pass table, then
 * waits with until() for the SeasonPass singleton to catch up, and only then presses widgets by
 * name. Two tests are about time instead: they open the game at a moment counted back from the end
 * of the season and look at what the player is or isn't told.
 */
#include <algorithm>

#include "app/config/dialog_id.h"
#include "app/events/season_pass.h"
#include "app/progress/achievements.h"
#include "app/views/attention.h"
#include "app/views/greetings.h"
#include "data/day.h"
#include "engine/sprite.h"
#include "engine/widgets/form.h"
#include "hospital_game.h"
#include "server/deeds.h"
#include "server/staff.h"
#include "ui/windows/dialog_manager.h"

namespace {

using server::Count;
using server::Deed;

// The constructor returns only once the quests have arrived, so a test may read them at once. The
// gems are there before any purchase is tried.
class SeasonPassWindow : public HospitalGame {
 protected:
    SeasonPassWindow() : HospitalGame(30) {
        give({{Count::gems, 5000}});
        EXPECT_TRUE(until([] { return !pass().quests().empty(); }));
    }

    static SeasonPass& pass() { return SeasonPass::getInstance(); }
    static bool isOpen(int dialog) { return DialogManager::getInstance().isOpen(dialog); }
    // A failed ASSERT leaves only visit() itself, and the calling test goes on without the window.
    // The half second gives the window time before anything in it is pressed.
    void visit() {
        pass().visit();
        ASSERT_TRUE(until([] { return isOpen(DialogId::season_pass); }));
        play(0.5);
    }
};

TEST_F(SeasonPassWindow, AQuestThatIsDoneLeadsToItsPoints) {
    DialogManager::getInstance().hideDialog();
    // Eight kinds of deed in large numbers, because the test doesn't know which quests the season
    // holds. A single finished one is enough for what follows.
    for (const Deed deed : {Deed::received, Deed::cured, Deed::money_earned, Deed::daily_quest_done,
                            Deed::visited, Deed::liked, Deed::polished, Deed::stage_won})
        did(player(), deed, 300'000);
    ASSERT_TRUE(until([] { return std::ranges::any_of(pass().quests(), &PassQuest::is_finished); }));
    // Achievements are told of first.
    const auto isTold = [] { return find("ui/pass_news.layout") != nullptr; };
    // Up to 200 seconds in steps of one, as the news has to wait its turn. The loop stops at the
    // first step that shows it.
    for (int i = 0; i < 200 && !isTold(); ++i) play(1);
    ASSERT_TRUE(isTold());
    play(1);
    press("read_more");
    ASSERT_TRUE(until([] { return isOpen(DialogId::season_pass); }));
    press("tab2");
    press("finished");
    // Compared for equality: a press that brought the points of two quests at once would miss 100.
    EXPECT_TRUE(until([] { return pass().points().now == 100; }));
}

// A window was open until midnight, also while the computer slept, or the game was closed before its turn.
// The new season has quests of its own.
TEST_F(SeasonPassWindow, NobodyHearsOfAQuestOnceItsSeasonIsOver) {
    for (const bool is_closed : {false, true}) {
        // Asked anew in each round. The first round ends after its season is over, so the second
        // one gets a later season.
        const auto season = server_.running.world().almanac.next(server::Occasion::season_pass,
                                                                 static_cast<std::int64_t>(server_.now));
        openAt(static_cast<double>(season->ends) - 320);
        visit();
        did(player(), Deed::cured, 300'000);
        did(player(), Deed::received, 300'000);
        did(player(), Deed::money_earned, 300'000'000);
        // The news has to be waiting before the season ends, or its absence at the end would prove
        // nothing.
        ASSERT_TRUE(until([] { return Attention::getInstance().isWaiting(News::pass); })) << is_closed;
        if (is_closed) {
            openAt(static_cast<double>(season->ends) + 60);
            ASSERT_TRUE(until([] { return !pass().quests().empty(); }));
        } else {
            // 300 and 30 seconds make 330, more than the 320 that were left at the opening, so the
            // end of the season falls within them.
            doze(300);
            play(30 + 2 * late_);
        }
        EXPECT_FALSE(find("ui/pass_news.layout")) << is_closed;
    }
}

// It waited behind the bell while the player took everything.
TEST_F(SeasonPassWindow, NobodyIsRemindedOfWhatTheyHaveTaken) {
    const auto season = server_.running.world().almanac.next(server::Occasion::season_pass,
                                                             static_cast<std::int64_t>(server_.now));
    openAt(static_cast<double>(season->ends) - 2 * seconds_a_day);
    // Written past the running game, which is therefore opened again a minute later before the
    // points are relied on.
    player().database.run("UPDATE season_pass SET points = 600 WHERE player = ?", player().id);
    openAt(server_.now + 60);
    const auto isReminded = [] { return Greetings::getInstance().isWaiting(Greeting::pass_ends); };
    // Seen waiting first, so that its absence below is due to the claiming.
    ASSERT_TRUE(until(isReminded));
    visit();
    press("tab1");
    press("claim_all");
    ASSERT_TRUE(until([] { return !pass().claimable(); }));
    play(2);
    EXPECT_FALSE(isReminded());
}

TEST_F(SeasonPassWindow, ThePremiumPassEndsWithSomebodyNew) {
    // Enough points for the last level, whose premium reward is claimed further down.
    player().database.run("UPDATE season_pass SET points = 12000 WHERE player = ?", player().id);
    visit();
    press("go_premium");
    const auto read = [](const char* layout, const char* label) {
        return engine::widget<engine::Label>(*find(layout), label).text();
    };
    EXPECT_EQ(read("ui/superpass_premium.layout", "ends"), read("ui/ui/superpass_ui.layout", "clock"))
        << "the offer covers the clock";
    press("buy_premium");
    play(1);
    EXPECT_FALSE(pass().isPremium()) << "with the second tap";
    press("buy_premium");
    ASSERT_TRUE(until([] { return pass().isPremium(); }));
    EXPECT_EQ(find("buy_premium"), nullptr);
    press("colleague");
    press("take");
    press("green");
    // Nobody was picked by hand before "take", so this relies on the last of the staff being the
    // one on offer.
    const int chosen = pass().staff().back();
    EXPECT_TRUE(until([] { return pass().isClaimed(season_pass::Track::premium, season_pass::levels); }));
    play(2);
    EXPECT_TRUE(employs(player(), chosen));
    EXPECT_FALSE(isOpen(DialogId::season_pass)) << "the new colleague is to be seen";
    EXPECT_TRUE(engine::closeFrontWindow());

    visit();
    EXPECT_FALSE(find("colleague")->visible());
    press("tab1");
    press("claim_all");
    ASSERT_TRUE(until([] { return isOpen(DialogId::pass_reward); }));
    // The colleague was taken separately before, so "claim_all" deals with the rest. The count is
    // exact and depends on the rewards that 12000 points reach.
    EXPECT_EQ(pass().gains().size(), 64u);
    EXPECT_EQ(pass().claimable(), 0);
}

}  // namespace
