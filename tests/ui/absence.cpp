#include "app/progress/offline_rewards.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "ui/windows/dialog_manager.h"

namespace {

using server::Count;

class Absent : public HospitalGame {
 protected:
    Absent() : HospitalGame(20) {}

    void sleep(double seconds) {
        play(5);
        close();
        for (int round = 0; round < 2; ++round) server_.running.update(server_.now);
        server_.running.update(server_.now += seconds);
        open();
        // Others may greet the player first.
        auto& windows = DialogManager::getInstance();
        for (int greetings = 0; greetings < 5 && !find("claim"); ++greetings, play(1)) {
            if (engine::Node* const card = windows.card()) card->remove();
            windows.hideDialog();
        }
    }
};

TEST_F(Absent, ReadsWhatTheNightHasEarnedAndTakesIt) {
    sleep(8 * 3600);
    ASSERT_TRUE(until([] { return find("claim"); }));
    const Earnings& earned = OfflineRewards::getInstance().earnings();
    const auto stored =
        player().database.first<std::string>("SELECT earned FROM absence WHERE player = ?", player().id);
    EXPECT_EQ(serialize(earned.record()), stored) << "the game and the server reckon alike";

    const auto money = held(Count::money);
    press("claim");
    ASSERT_TRUE(until([] { return !find("claim"); }));
    EXPECT_GE(held(Count::money), money + earned.money);
}

// Two devices: the other one was faster.
TEST_F(Absent, FindsAWayOutWhenNothingIsLeft) {
    sleep(8 * 3600);
    ASSERT_TRUE(until([] { return find("claim"); }));
    const auto money = held(Count::money);
    player().database.run("DELETE FROM absence WHERE player = ?", player().id);
    press("claim");
    play(1);
    ASSERT_TRUE(find("claim"));
    press("close");
    EXPECT_FALSE(find("claim"));
    EXPECT_EQ(held(Count::money), money);
}

}  // namespace
