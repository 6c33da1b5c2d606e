/*
 * Sends the player several kinds of news while a window is open, then breaks the connection and
 * watches how often each is shown. Each kind has a message for the server to send and a layout by
 * which the test knows it on the screen. After a first loading it should come once, after a second
 * not again. Between looks, readOn clears the screen step by step, since one piece of news can
 * hide the next.
 */
#include <iterator>
#include <string>

#include "app/config/dialog_id.h"
#include "app/server_link.h"
#include "app/views/attention.h"
#include "app/views/greetings.h"
#include "app/views/windows.h"
#include "data/items.h"
#include "data/quests.h"
#include "data/shops.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "server/until_heard.h"

namespace {

class ToldOnce : public HospitalGame {
 protected:
    ToldOnce() : HospitalGame(30) {}

    // As a player does who looks at one thing after the other.
    static void readOn() {
        // One step at a time: a card lies over the windows and goes first, then a window, and only
        // with neither open is the next greeting taken.
        auto& windows = DialogManager::getInstance();
        if (engine::Node* const card = windows.card()) return card->remove();
        if (windows.isAnyOpen()) return windows.hideDialog();
        if (Attention::getInstance().mayBeCovered() && Greetings::getInstance().waiting())
            Greetings::getInstance().takeFirst()();
    }
};

// The player reads something else when it comes, and the connection is lost before they have closed that.
TEST_F(ToldOnce, WaitsForThePlayerAlsoOverALostConnection) {
    const int achievement = AchievementRow::all().front().id, pass_quest = PassQuestRow::all().front().id,
              daily_quest = DailyQuestRow::all().front().id;
    const struct {
        const char* message;
        Value news;
        const char* shown;
        bool waits = true;  // what is only told while it is fresh may stand in its book by then
    } all[] = {
        {"achievement_update",
         {{"id", std::to_string(achievement)}, {"data", serialize({{"id", achievement}, {"time", 1}})}},
         "ui/achievement_news.layout",
         false},
        {"update_pass_quest_resp",
         {{"finish_lst", serialize(Value::list({pass_quest}))}},
         "ui/pass_news.layout"},
        {"summer_update_resp",
         {{"rt", {{"complete", 1}, {"level", 4}, {"succ", 5}, {"failed", 5}}}},
         "ui/ui/summertip_2022_ui.layout"},
        {"competion_info_resp",
         {{"rt", {{"quest_record", {{"pos", 1}, {"score", 9}}}}}},
         "ui/ui/jjc_settlement_ui.layout"},
        {"daily_quest_reward_resp",
         {{"q_data",
           {{"tp_id", daily_quest},
            {"reward1_type", money_item},
            {"reward2_type", money_item},
            {"reward3_type", money_item}}}},
         "ui/daily_quest_reward.layout"},
        {"get_union_key_reward_resp", {{"key_item", "1"}}, "ui/ui/key_ui.layout"},
    };
    // Only what waits to be collected is news.
    constexpr int finished = 2;
    player().database.run(
        "UPDATE pass_quest SET quest = ?, state = ? WHERE id IN"
        " (SELECT min(id) FROM pass_quest WHERE player = ?)",
        pass_quest, finished, player().id);
    // Nor does the hospital finish another one meanwhile.
    player().database.run("DELETE FROM pass_quest WHERE player = ? AND state <> ?", player().id, finished);
    // The other achievements count as reached already. A new one would use the same layout and be
    // counted as a second showing.
    for (const AchievementRow& other : AchievementRow::all()) {
        if (other.id != achievement)
            player().database.run("INSERT OR IGNORE INTO achievement VALUES (?, ?, 1)", player().id,
                                  other.id);
    }
    // The open window keeps the news waiting. It is still open when the connection breaks.
    openWindow(DialogId::bag);
    play(1);
    for (const auto& one : all)
        player().send(one.message, one.news, untilHeard(player(), one.message, one.news));
    play(3 + late_);
    // The number of times that each piece of news may come in this round.
    for (const int times : {1, 0}) {
        ServerLink::getInstance().netBroken();
        loadAnew();
        bool was_there[std::size(all)] = {};
        int came[std::size(all)] = {};
        // 80 seconds, looked at twice a second.
        for (int half_seconds = 0; half_seconds < 160; ++half_seconds) {
            play(0.5);
            for (std::size_t i = 0; i < std::size(all); ++i) {
                const bool is_there = find(all[i].shown);
                // Counts comings, not looks: news that stays for three looks is counted at the
                // first. The screen is read before readOn closes anything, so nothing is cleared
                // away unseen.
                came[i] += is_there && !was_there[i];
                was_there[i] = is_there;
            }
            readOn();
        }
        // In the first round 1 is right and in the second 0. News that doesn't wait may also be
        // missing in the first, but two comings are wrong for it too.
        for (std::size_t i = 0; i < std::size(all); ++i)
            EXPECT_TRUE(came[i] == times || (!came[i] && !all[i].waits)) << all[i].message;
    }
}

}  // namespace
