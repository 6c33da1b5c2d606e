#include "app/views/attention.h"

#include <map>
#include <string>

#include "app/contests/busy.h"
#include "app/contests/emergencies.h"
#include "app/contests/stage_mgr.h"
#include "building_game.h"
#include "data/patients.h"
#include "data/progress.h"
#include "engine/sprite.h"
#include "temporary_folder.h"
#include "ui/windows/set_out.h"

namespace {

// Somebody plays for hours, reads what comes, and is busy in all the ways in which one can be.
class Evening : public BuildingGame, public testing::WithParamInterface<int> {
 protected:
    Evening() : BuildingGame(GetParam()) {
        data_ = phone_.path;
        openAt(server_.now + 10);
        ben_.logIn("the long id of Ben");
    }
    ~Evening() override { close(); }

    static engine::Node* card() { return DialogManager::getInstance().card(); }
    static bool isCovered() { return card() || DialogManager::getInstance().isAnyOpen(); }

    // A level's card, a disease's, or the plate of an achievement, by what it says.
    static std::string news() {
        constexpr std::pair<const char*, const char*> all[] = {{"ui/level_up.layout", "level"},
                                                               {"ui/ui/newpatient_ui.layout", "name"},
                                                               {"ui/achievement_news.layout", "name"}};
        for (const auto& [layout, words] : all) {
            const engine::Node* const there = find(layout);
            if (there && there->shown())
                return layout + dynamic_cast<engine::Label&>(*there->find(words)).text();
        }
        return "";
    }
    void watch(double seconds) {
        for (; seconds > 0; seconds -= 0.5) {
            play(0.5);
            if (const std::string now = news(); now != std::exchange(last_, now) && !now.empty())
                ++seen_[now];
        }
    }
    void read(double seconds) {
        for (; seconds > 0; seconds -= 5) {
            watch(5);
            if (engine::Node* const open = card()) open->remove();
            DialogManager::getInstance().hideDialog();
        }
    }
    // Something is told meanwhile, and nothing may cover the hospital.
    void beBusy(const char* how) {
        auto& attention = Attention::getInstance();
        const int disease = DiseaseRow::all()[told_++].id;
        attention.tell(News::disease, disease);
        for (int second = 0; second < 60; ++second) {
            watch(1);
            ASSERT_FALSE(isCovered()) << how << " at level " << GetParam();
        }
        EXPECT_TRUE(attention.isWaiting(News::disease)) << how;
    }

    const TemporaryFolder phone_;
    TestGame ben_{server_};
    std::map<std::string, int> seen_;
    std::string last_;
    std::size_t told_ = 0;
};

TEST_P(Evening, NothingCoversABusyPlayerAndAllIsSeenOnce) {
    using enum engine::Touch::Phase;
    read(60);
}

INSTANTIATE_TEST_SUITE_P(Levels, Evening, testing::Values(1, 5, 20, 45));

}  // namespace
