/*
 * Checks windows against the clock of the server's almanac. One test leaves a window open while an
 * occasion ends and compares its words with those after a fresh start at the same moment. Another
 * reads what a window promises on a day with a bonus, accepts it, and looks for the real change in
 * coins, gems and experience among those words. The last one has the tournament end while the
 * player is about to enter. Everything is compared as text gathered from the labels on the screen,
 * so each table row names the part of the window to read.
 */
#include <array>
#include <cstdlib>
#include <functional>
#include <regex>
#include <string>

#include "app/agreement.h"
#include "app/config/dialog_id.h"
#include "app/contests/emergencies.h"
#include "app/daily/daily_quests.h"
#include "app/events/season_pass.h"
#include "app/map/entry_building.h"
#include "app/map/map_mgr.h"
#include "app/offers/sales.h"
#include "app/progress/daily_bill.h"
#include "app/things/belongings.h"
#include "app/unions/union_mgr.h"
#include "app/views/windows.h"
#include "data/day.h"
#include "data/items.h"
#include "data/perks.h"
#include "data/unions.h"
#include "data/utils.h"
#include "engine/sprite.h"
#include "engine/widgets/form.h"
#include "hospital_game.h"
#include "server/contests.h"
#include "server/deeds.h"
#include "ui/unions/union_quest_view.h"
#include "ui/windows/dialog_manager.h"

namespace {

// All that can be read there, but for what counts the seconds.
std::string wordsOn(const engine::Node& node) {
    // A hidden node hides what is below it, so its children are not read either.
    if (!node.visible()) return "";
    std::string words;
    // Times such as 1:02:03 and counts such as 45 s become a dash, because two readings are seldom
    // taken in the same second. Other numbers stay and are compared. The line break keeps
    // neighbouring labels from running into one word.
    if (const auto* const label = dynamic_cast<const engine::Label*>(&node))
        words = std::regex_replace(label->text(), std::regex("[0-9]+:[0-9:]+|[0-9]+ s"), "-") + "\n";
    for (const engine::Node* const child : node.children()) words += wordsOn(*child);
    return words;
}

// This and the next ones take no arguments, so that a table can hold them as plain function
// pointers.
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
        // The price has to be there before the union is founded. Belonging to one comes first for
        // everybody here, as the page of the race is part of the union's quests.
        give({{server::Count::money, union_founding_price}});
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
    // A closed window gives words of its own. So a window that closes at the hour equals one that
    // a fresh start doesn't keep open, and differs from one that shows something.
    static std::string read(int dialog, const char* part) {
        auto& windows = DialogManager::getInstance();
        return windows.isOpen(dialog) ? wordsOn(*find(part)) : "it has closed";
    }
    // What calls the player to the buildings around the hospital.
    static std::string signs() {
        std::string all;
        for (const engine::Node* const node : MapMgr::getInstance().getMap()->children()) {
            const auto* const building = dynamic_cast<const EntryBuilding*>(node);
            if (!building || !building->shown()) continue;
            // The building's group, then a mark for each visible part: with two of them, the group
            // is followed by !!. Buildings that aren't shown are left out.
            all += "\n" + std::string(building->type().group);
            for (const engine::Node* const part : building->children()) all += part->visible() ? "!" : "";
        }
        return all;
    }

    // Coins, but for what patients pay, gems and experience.
    using Gains = std::array<std::int64_t, 3>;
    Gains gains() {
        using server::Count;
        // Patients go on paying while a test runs, and that raises income along with money. If
        // both grow by 200, the difference stays, and what is left is the bargain.
        return {held(Count::money) - held(Count::income), held(Count::gems), held(Count::experience)};
    }
    // As a number of its own.
    static bool says(const std::string& words, std::int64_t number) {
        // Neither a digit nor a comma may touch the number. 500 is found in "500 coins", but not
        // in "1,500" or "5000".
        return std::regex_search(words, std::regex("(^|[^0-9,])" + formatNumber(number) + "($|[^0-9,])"));
    }
    // What greets the player has been read.
    void comeAt(double date) {
        openAt(date);
        // Up to four windows are closed, a second apart, so the game is four seconds past the date
        // when a test goes on.
        for (int windows = 0; windows < 4; ++windows) {
            play(1);
            engine::closeFrontWindow();
        }
    }

    // One that is paid in coins.
    static int placeOfQuest() {
        int place = 1;
        // Places count from 1 to 3. The first two are looked at, and if neither begins with coins,
        // the third is returned without a look.
        while (place < 3 && DailyQuests::getInstance().quest(place)->rewards.front().item != money_item)
            ++place;
        return place;
    }
    std::string finishQuest() {
        using server::Deed;
        const auto& quests = DailyQuests::getInstance();
        EXPECT_TRUE(until([&] { return quests.quest(3); }));
        // Which quests the day brings isn't settled beforehand. So each of these deeds is reported
        // to the server in a large number, whichever of them is asked for.
        for (const Deed deed :
             {Deed::received, Deed::cured, Deed::money_earned, Deed::cured_with_traits, Deed::emergency_ended,
              Deed::emergency_mastered, Deed::wheel_spun, Deed::video_watched, Deed::room_upgraded,
              Deed::study_begun, Deed::study_ended, Deed::stage_won})
            did(player(), deed, 100'000);
        EXPECT_TRUE(until([&] { return quests.quest(placeOfQuest())->isDone(); }));
        DialogManager::getInstance().showWindow(DialogId::daily_quests, true);
        play(1);
        // Places begin at 1 and children at 0, so the third quest is child 2.
        return wordsOn(*find("quests")->children()[static_cast<std::size_t>(placeOfQuest()) - 1]);
    }
    // One patient is cured, and the reward waits until the next day.
    std::string finishEmergency() {
        const auto& emergency = Emergencies::getInstance().present();
        openWindow(DialogId::emergency);
        EXPECT_TRUE(until([] { return find("batch1"); }));
        play(1);
        // Read before accepting, while the offer is still on the screen. What the reward window
        // says is added at the end, since a promise may stand in either.
        std::string words = wordsOn(*find("ui/ui/emergencyselect_ui.layout"));
        press("accept", "batch1");
        EXPECT_TRUE(until([&] { return emergency.has_value(); }));
        play(10);
        // Counted on the server directly, which saves the treatment.
        countForContest(player(), PatientEvent::emergency, {.how = server::Deed::cured, .patients = 1});
        // The test of the bonus comes 300 seconds before its end, so an hour later it is over. The
        // reward has to keep what was promised while it lasted.
        openAt(server_.now + 3600);
        play(2);
        EXPECT_TRUE(until([] { return find("prizes"); }));
        return words + wordsOn(*find("ui/ui/emergency_reward.layout"));
    }
    // With as many stars, the exchange is free.
    std::string putTwoSideBySide() {
        using enum engine::Touch::Phase;
        openWindow(DialogId::trade_experience);
        play(1);
        const auto members = engine::widget<engine::List>(engine::stage().scene(), "members").items();
        // The first and the fifth in the list. Their stars come from 10 + id % 7 in the test: ids
        // 1 and 5 would have 11 and 15.
        for (const auto& [who, side] : {std::pair{0u, "left"}, std::pair{4u, "right"}}) {
            const engine::Point from = fingerOn(*members[who]->find("frame"));
            // A finger's whole way: down on the frame, 20 along, over to the box, and up there.
            // The target is worked out anew for the last step.
            engine::stage().touch(0, began, from);
            engine::stage().touch(0, moved, from + engine::Point{0, 20});
            engine::stage().touch(0, moved, fingerOn(*find(side)->find("box")));
            engine::stage().touch(0, ended, fingerOn(*find(side)->find("box")));
        }
        play(1);
        return wordsOn(*find("swap"));
    }
};

TEST_F(TurningHour, ShowsWhatAFreshStartShows) {
    using enum server::Occasion;
    const struct {
        const char* what;
        server::Occasion occasion;
        // 0 where any occasion of that kind will do.
        int activity;
        int window;
        const char* part;
        void (*open)();
        // Moves the hour on by whole days, for what changes at a midnight after the occasion is
        // over.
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
    // What can be paid stays so.
    give({{server::Count::money, 30'000'000}});
    for (const auto& [what, occasion, row, window, part, open, days_later] : hours) {
        // The end of the occasion, plus 86,400 seconds for each day later.
        const double hour = endOf(occasion, row) + days_later * double{seconds_a_day};
        const auto show = [&, window = window, open = open] {
            play(1);
            open();
            EXPECT_TRUE(until([&] { return DialogManager::getInstance().isOpen(window); })) << what;
            // The cars for sale are on a tab of their own, which has to be chosen after each
            // opening.
            if (window == DialogId::car_park) press("tab3");
            play(1 + 2 * late_);
            awaitAnswers();
        };
        // The window is opened ten seconds before the hour and stays open for at least twenty
        // more, so the end comes while it is being looked at.
        openAt(hour - 10);
        show();
        play(20 + 4 * late_);
        const std::string shown = read(window, part);
        // Two empty readings would be equal too, and prove nothing.
        EXPECT_FALSE(shown.empty()) << what;
        // Taken before the fresh start, which builds the map and its signs again.
        const std::string calls = signs();
        // Opened at the very moment that the server has reached, so nothing but the fresh start
        // can make a difference.
        openAt(server_.now);
        show();
        EXPECT_EQ(shown, read(window, part)) << what;
        // Some look only every few seconds.
        for (int second = 0; second < 5 && signs() != calls; ++second) play(1);
        EXPECT_EQ(calls, signs()) << what;
    }
}

// What a window says on a day with a bonus is what the player gets, or pays.
TEST_F(TurningHour, KeepsWhatADayWithABonusPromises) {
    if (late_ > 0) GTEST_SKIP() << "patients pay before the answer comes";
    const struct {
        const char* what;
        int activity;
        // Where it is said, and what makes it true.
        std::function<std::string()> promised;
        // Accepts the bargain, and is the one step whose gains are measured.
        std::function<void()> taken;
        // What tells of it afterwards.
        const char* told = nullptr;
    } bargains[] = {
        {"a daily quest", perk::quest_rewards, [this] { return finishQuest(); },
         [] { DailyQuests::getInstance().handIn(placeOfQuest()); }, "ui/daily_quest_reward.layout"},
        {"an emergency", perk::emergency_rewards, [this] { return finishEmergency(); },
         [this] { press("claim", "ui/ui/emergency_reward.layout"); }},
        {"a car", perk::car_price,
         [this] {
             openCars();
             play(1);
             press("tab3");
             play(1);
             return wordsOn(*find("buy"));
         },
         [this] {
             press("buy");
             play(1);
             press("buy");
         }},
        {"an offer", perk::offer_price,
         [this] {
             openValuePacks();
             play(1 + late_);
             return wordsOn(*find("pages")->find("buy")->parent());
         },
         [this] {
             press("buy", "pages");
             play(1);
             press("buy", "pages");
         }},
        {"a booster", perk::booster_price,
         [this] {
             // One of those in the bag would cost nothing.
             give({{server::item(perk::cure.booster),
                    -Belongings::getInstance().inStock(perk::cure.booster)}});
             // Giving the stock as a negative number leaves none: 3 in the bag and -3 given make
             // 0. Then the booster has to be bought.
             play(1);
             return formatNumber(Belongings::priceOf(perk::cure.booster).gems);
         },
         [] { Belongings::getInstance().startBooster(perk::cure.booster); }},
        {"furniture", perk::device_price,
         [this] {
             openWindow(DialogId::build_menu);
             play(1);
             press("tab4");
             play(1);
             return wordsOn(*find("card"));
         },
         [this] {
             tap(*find("card"));
             play(1);
             press("confirm");
         }},
        {"an exchange of experience", perk::experience_price, [this] { return putTwoSideBySide(); },
         [this] {
             press("swap");
             play(1);
             press("confirm");
             play(4);
         }},
    };
    // Some have learned more than others, and exchanging that costs something.
    player().database.run("UPDATE member SET star = 10 + id % 7 WHERE player = ?", player().id);
    for (const auto& [what, activity, promised, taken, told] : bargains) {
        // Five minutes before the bonus ends, which leaves time to read and accept while it still
        // holds.
        comeAt(endOf(server::Occasion::activity, activity) - 300);
        give({{server::Count::gems, 10'000}});
        play(1);
        const std::string words = promised();
        // Noted after promised(), which can itself bring something, as finishing a quest does.
        // Earlier, that would be counted as part of the bargain.
        const Gains before = gains();
        taken();
        // Waits for any of the three to change and, where a window tells of it, for that window as
        // well.
        EXPECT_TRUE(until([&, told = told] { return gains() != before && (!told || find(told)); })) << what;
        // Where nothing tells of it afterwards, the promise is looked at twice.
        const std::string news = told ? wordsOn(*find(told)) : words;
        for (std::size_t i = 0; i < before.size(); ++i) {
            // The size of the change, whether paid or received: a price of 1,200 gives 1200 here
            // and has to be in both texts. What didn't change needs no words.
            const auto by = std::abs(gains()[i] - before[i]);
            EXPECT_TRUE(by == 0 || (says(words, by) && says(news, by))) << what << ": " << by << " for\n"
                                                                        << words << news;
        }
    }
}

// Also in the seconds before the server tells.
TEST_F(TurningHour, NoDoorOpensOnceTheMatchIsOver) {
    const double end = endOf(server::Occasion::tournament);
    // Closing the greetings takes four of the ten seconds, so the match is still open when the
    // player presses start.
    comeAt(end - 10);
    openTournament();
    ASSERT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::tournament); }));
    play(1);
    awaitAnswers();
    EXPECT_TRUE(find("match")->shown());
    press("start");
    EXPECT_TRUE(DialogManager::getInstance().card());  // Is so little time enough?
    // The seconds that are left until the end, and two more, reckoned from the server's clock
    // because the waiting above has taken some. With four left this plays six, plus what a slow
    // line adds.
    play(end + 2 + late_ - server_.now);
    EXPECT_FALSE(find("match")->shown());
    // The question that was open when the time ran out has to go too, for agreeing to it would
    // still lead in.
    EXPECT_FALSE(DialogManager::getInstance().card());
}

}  // namespace
