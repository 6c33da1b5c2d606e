#include <regex>
#include <string>

#include "app/agreement.h"
#include "app/config/dialog_id.h"
#include "app/daily/daily_quests.h"
#include "app/events/season_pass.h"
#include "app/offers/sales.h"
#include "app/progress/daily_bill.h"
#include "app/unions/union_mgr.h"
#include "app/views/windows.h"
#include "data/day.h"
#include "data/items.h"
#include "data/perks.h"
#include "data/unions.h"
#include "engine/sprite.h"
#include "hospital_game.h"
#include "server/deeds.h"
#include "ui/unions/union_quest_view.h"
#include "ui/windows/dialog_manager.h"

namespace {

// All that can be read there, but for what counts the seconds.
std::string wordsOn(const engine::Node& node) {
    if (!node.visible()) return "";
    std::string words;
    if (const auto* const label = dynamic_cast<const engine::Label*>(&node))
        words = std::regex_replace(label->text(), std::regex("[0-9]+:[0-9:]+|[0-9]+ s"), "-") + "\n";
    for (const engine::Node* const child : node.children()) words += wordsOn(*child);
    return words;
}

void openCars() {
    openWindow(DialogId::car_park);
}
void openValuePacks() {
    Sales::getInstance().open(SalesTab::value);
}
void openPass() {
    SeasonPass::getInstance().visit();
}
void openRace() {
    openWindow(DialogId::union_quests, RacePage::ranking);
}
void openTournament() {
    openWindow(DialogId::tournament);
}
void openEvents() {
    openWindow(DialogId::events);
}
void openNotices() {
    openWindow(DialogId::notices);
}
void openBill() {
    DailyBill::getInstance().open();
}

// The game stays open, and with it a window, while something ends for everybody. Then the window says what a
// fresh start does.
class TurningHour : public HospitalGame {
 protected:
    TurningHour() : HospitalGame(30) {
        agreeTo({.money = union_founding_price});
        UnionMgr::getInstance().create("Night Owls", {}, {});
        EXPECT_TRUE(until([] { return UnionMgr::getInstance().getUnionInfo().exists(); }));
    }

    // When the next of them is over that fits.
    double endOf(server::Occasion occasion, int activity = 0) {
        const auto& almanac = server_.running.world().almanac;
        auto next = almanac.next(occasion, static_cast<std::int64_t>(server_.now));
        while (activity && next->activity != activity) next = almanac.next(occasion, next->begins);
        return static_cast<double>(next->ends);
    }
    static std::string read(int dialog, const char* part) {
        auto& windows = DialogManager::getInstance();
        return windows.isOpen(dialog) ? wordsOn(*find(part)) : "it has closed";
    }
};

TEST_F(TurningHour, ShowsWhatAFreshStartShows) {
    using enum server::Occasion;
    const struct {
        const char* what;
        server::Occasion occasion;
        int activity;
        int window;
        const char* part;
        void (*open)();
        int days_later = 0;
    } hours[] = {{"a sale of cars", activity, perk::car_price, DialogId::car_park, "dealer", openCars},
                 {"a day", race, 0, DialogId::offers, "pages", openValuePacks},
                 {"a match", tournament, 0, DialogId::tournament, "tab_1", openTournament},
                 {"a race", race, 0, DialogId::union_quests, "content", openRace},
                 {"an event", christmas, 0, DialogId::events, "rows", openEvents},
                 {"the day before a match", race, 0, DialogId::events, "rows", openEvents, 1},
                 {"what is on", race, 0, DialogId::notices, "rows", openNotices},
                 {"a day's bill", race, 0, DialogId::bill, "cost7", openBill},
                 {"a season", season_pass, 0, DialogId::season_pass, "track", openPass}};
    for (const auto& [what, occasion, row, window, part, open, days_later] : hours) {
        const double hour = endOf(occasion, row) + days_later * double{seconds_a_day};
        const auto show = [&, window = window, open = open] {
            play(1);
            open();
            EXPECT_TRUE(until([&] { return DialogManager::getInstance().isOpen(window); })) << what;
            if (window == DialogId::car_park) press("tab3");
            play(1 + 2 * late_);
            awaitAnswers();
        };
        openAt(hour - 10);
        show();
        play(20 + 4 * late_);
        const std::string shown = read(window, part);
        EXPECT_FALSE(shown.empty()) << what;
        openAt(server_.now);
        show();
        EXPECT_EQ(shown, read(window, part)) << what;
    }
}

TEST_F(TurningHour, AQuestPromisesWhatItPaysOnADayWithABonus) {
    using server::Deed;
    openAt(endOf(server::Occasion::activity, perk::quest_rewards) - 3600);
    auto& quests = DailyQuests::getInstance();
    ASSERT_TRUE(until([&] { return quests.quest(3); }));
    for (const Deed deed : {Deed::received, Deed::cured, Deed::money_earned, Deed::cured_with_traits,
                            Deed::emergency_ended, Deed::emergency_mastered, Deed::wheel_spun,
                            Deed::video_watched, Deed::room_upgraded, Deed::study_begun, Deed::study_ended})
        did(player(), deed, 100'000);
    int place = 1;
    while (place < 3 && quests.quest(place)->rewards.front().item != money_item) ++place;
    ASSERT_TRUE(until([&] { return quests.quest(place)->isDone(); }));
    play(1);
    DialogManager::getInstance().showWindow(DialogId::daily_quests, true);
    const std::string promised = wordsOn(*find("quests")->children()[static_cast<std::size_t>(place) - 1]);
    const std::string id = quests.quest(place)->id;
    quests.handIn(place);
    ASSERT_TRUE(until([&] { return quests.quest(place)->id != id && find("ui/daily_quest_reward.layout"); }));
    for (const engine::Node* const reward : find("ui/daily_quest_reward.layout")->find("rewards")->children())
        EXPECT_NE(promised.find(wordsOn(*reward).substr(1)), std::string::npos) << promised;
}

// Also in the seconds before the server tells.
TEST_F(TurningHour, NoDoorOpensOnceTheMatchIsOver) {
    const double end = endOf(server::Occasion::tournament);
    openAt(end - 5);
    play(1);
    openTournament();
    ASSERT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::tournament); }));
    play(1);
    awaitAnswers();
    EXPECT_TRUE(find("match")->shown());
    play(end + 2 - server_.now);
    EXPECT_FALSE(find("match")->shown());
}

}  // namespace
