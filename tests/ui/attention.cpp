#include "app/views/attention.h"

#include <iterator>
#include <map>
#include <string>
#include <utility>

#include "app/contests/emergencies.h"
#include "app/contests/stage_mgr.h"
#include "app/people/live_hospital.h"
#include "app/progress/tutorial.h"
#include "building_game.h"
#include "data/occasion_levels.h"
#include "data/progress.h"
#include "engine/sprite.h"
#include "engine/store.h"
#include "engine/widgets/form.h"
#include "framework/serialize.h"
#include "temporary_folder.h"
#include "ui/windows/set_out.h"

namespace {

// Somebody plays for a long time, is busy in all the ways in which one can be, and reads what comes.
class Evening : public BuildingGame, public testing::WithParamInterface<int> {
 protected:
    Evening() : BuildingGame(GetParam()) {
        data_ = phone_.path;
        // Whoever has finished one says so after each start, until the player has seen to it.
        player().database.run("DELETE FROM course");
        restart();
        constexpr int last_step = 70029;
        Tutorial::getInstance().reach(last_step);
        ben_.logIn("the long id of Ben");
        read(60);
    }
    ~Evening() override { close(); }
    void restart() {
        close();
        open();
    }

    static bool isCovered() {
        const auto& windows = DialogManager::getInstance();
        return windows.card() || windows.isAnyOpen();
    }
    // The card of a level or a disease, or the plate of an achievement, by what it says.
    static std::string news() {
        constexpr std::pair<const char*, const char*> all[] = {{"ui/level_up.layout", "level"},
                                                               {"ui/new_thing.layout", "words"},
                                                               {"ui/achievement_news.layout", "name"}};
        for (const auto& [layout, words] : all) {
            if (engine::Node* const there = find(layout))
                return std::string(layout) + " " + engine::widget<engine::Label>(*there, words).text();
        }
        return "";
    }
    void watch(double seconds) {
        for (; seconds > 0; seconds -= 0.5) {
            play(0.5);
            const std::string now = news();
            if (std::exchange(last_, now) != now && !now.empty()) ++seen_[now];
        }
    }
    void read(double seconds) {
        for (; seconds > 0; seconds -= 5) {
            watch(5);
            if (engine::Node* const card = DialogManager::getInstance().card()) card->remove();
            DialogManager::getInstance().hideDialog();
        }
    }

    // One far ahead, so that nobody reaches it meanwhile.
    int expectLevel() {
        const auto levels = HospitalLevelRow::all();
        const int level = levels[levels.size() - ++told_].id;
        ++expected_["ui/level_up.layout " + std::to_string(level)];
        return level;
    }
    void tellNews() { Attention::getInstance().tell(News::level, expectLevel()); }
    // A party covers nothing: it waits only for whoever doesn't see the hospital, or competes.
    void beBusy(const char* how, bool parties = false) {
        constexpr int seconds = 60;
        tellNews();
        for (int second = 0; second < seconds; ++second) {
            watch(1);
            ASSERT_FALSE(isCovered()) << how << " at level " << GetParam();
        }
        EXPECT_EQ(Attention::getInstance().isWaiting(News::level), !parties) << how;
    }

    const TemporaryFolder phone_;
    TestGame ben_{server_};
    std::map<std::string, int> seen_, expected_;
    std::string last_;
    std::size_t told_ = 0;
};

TEST_P(Evening, NothingCoversABusyPlayerAndAllIsSeenOnce) {
    using enum engine::Touch::Phase;
    rooms().createRoom(99);
    frame(0);
    // Where nothing new fits, the game says so, and one that stands there is moved.
    if (!rooms().isPlacing()) {
        engine::closeFrontWindow();
        rooms().getAllRooms().begin()->second->view().pressed(RoomButton::move);
    }
    ASSERT_TRUE(rooms().isPlacing());
    beBusy("with a room in the hand");
    engine::closeFrontWindow();
    ASSERT_FALSE(rooms().isPlacing());
    // Whoever ends the game reads it the next time, also what an older game has kept.
    tellNews();
    engine::store().setText("new_levels" + app().player_id, serialize(Value::list({expectLevel()})));
    restart();
    read(60);

    constexpr engine::Point finger{480, 320};
    engine::stage().touch(0, began, finger);
    beBusy("with a finger that is down", true);
    engine::stage().touch(0, moved, finger + engine::Point{60, 0});
    engine::stage().touch(0, ended, finger + engine::Point{60, 0});
    read(60);

    // A mouse that moves is on its way to something, and what comes unasked would take its tap.
    constexpr News windows[] = {News::result, News::debt, News::limit, News::verdict};
    std::size_t opened = 0;
    for (const News window : windows) {
        Attention::getInstance().tell(window, [&opened]() -> engine::Node* {
            ++opened;
            return nullptr;
        });
    }
    for (int i = 0; i < 40; ++i) {
        engine::stage().touch(0, moved, finger + engine::Point{static_cast<float>(i), 0});
        watch(0.5);
        ASSERT_EQ(opened, 0u);
    }
    read(30);
    EXPECT_EQ(opened, std::size(windows));

    setOut(ben_.player, "Ben's");
    ASSERT_TRUE(until([] { return LiveHospital::getInstance().isStaffThere(); }));
    beBusy("on a visit");
    press("back");
    ASSERT_TRUE(until([] { return app().isMyCity && LiveHospital::getInstance().isStaffThere(); }));
    read(60);

    if (GetParam() >= emergencies_from_level) {
        auto& emergencies = Emergencies::getInstance;
        ASSERT_TRUE(until([&] { return emergencies().batches()[0].kind != 0; }));
        emergencies().create(emergencies().batches()[0].kind, false);
        ASSERT_TRUE(until([&] { return emergencies().present().has_value(); }));
        beBusy("in an emergency");
        restart();
        ASSERT_TRUE(until([&] { return emergencies().present().has_value(); }));
        while (!emergencies().isOver()) {
            watch(1);
            ASSERT_FALSE(isCovered() && !emergencies().isOver()) << "the emergency goes on";
        }
        read(120);

        StageMgr::getInstance().startStage(1);
        ASSERT_TRUE(until([] { return StageMgr::getInstance().isPlay(); }));
        beBusy("in a challenge");
        StageMgr::getInstance().quit();
    }
    read(600);
    for (const auto& [news, times] : seen_) EXPECT_EQ(times, 1) << news;
    for (const auto& [news, times] : expected_) EXPECT_EQ(seen_[news], 1) << news;
}

INSTANTIATE_TEST_SUITE_P(Levels, Evening, testing::Values(1, 5, 20, 45));

}  // namespace
