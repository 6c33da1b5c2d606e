/*
 * Moves the game's clock to chosen moments around an event and checks what the player is told of
 * it, what opens and what closes by itself. Most tests call openAt for the time, hand out items or
 * a server message, let the game play on, and then look at the "season" button, the waiting
 * greetings or the open dialogs. Times are counted in days from one moment in December.
 */
#include "ui/events/whats_on.h"

#include <algorithm>

#include "app/config/dialog_id.h"
#include "app/events/event_purse.h"
#include "app/events/seasons.h"
#include "app/map/map_mgr.h"
#include "app/placing/warehouse.h"
#include "app/views/attention.h"
#include "app/views/greetings.h"
#include "app/views/windows.h"
#include "data/items.h"
#include "data/perks.h"
#include "engine/image_cache.h"
#include "engine/sprite.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "net/server_messages.h"
#include "server/stock.h"
#include "ui/windows/dialog_manager.h"

namespace {

class AtChristmas : public HospitalGame {
 protected:
    // In seconds; the start is 23 December 2023, noon UTC. Day 15 is then noon on 7 January, and
    // day 17.5 the midnight that begins 10 January.
    static constexpr double day = 86400, in_december = 1'703'332'800;

    AtChristmas() : HospitalGame(30) { openAt(in_december); }

    // Whether the player hears of it, and has a short way there.
    bool isTold() {
        // The button and the waiting greeting have to agree. If they don't, the test fails but
        // runs on with what the button says.
        play(0.5);
        EXPECT_EQ(find("season")->shown(), Greetings::getInstance().isWaiting(Greeting::occasion));
        return find("season")->shown();
    }
};

TEST_F(AtChristmas, TellsOfTheEventAndThenOfWhatIsLeftToSpend) {
    EXPECT_TRUE(isTold());
    const double over = in_december + 15 * day;
    openAt(over);
    EXPECT_FALSE(isTold());
    give({{server::item(christmas_sock), 3}});
    openAt(over + 60);
    // The socks have to reach the purse first, or isTold would ask too early.
    ASSERT_TRUE(until([] { return EventPurse::getInstance().has(Season::christmas)[0] == 3; }));
    EXPECT_TRUE(isTold());
    constexpr int time_to_trade = 681116;
    EXPECT_EQ(WhatsOn::today().front().title, time_to_trade) << "there are no more socks to be had";
    // Day 19, which is past the closing of the shop at day 17.5, so socks in hand are no reason to
    // call any more.
    openAt(over + 4 * day);
    EXPECT_FALSE(isTold());
}

TEST_F(AtChristmas, SnowLiesUntilItIsOver) {
    const auto snow_lies = [] {
        // Found by comparing image pointers, which relies on the cache giving out the same image
        // for the same name. Only direct children of the map are searched.
        const engine::ImagePtr snow = engine::images().get("map/map_1003_01.png");
        return std::ranges::any_of(MapMgr::getInstance().getMap()->children(), [&](engine::Node* node) {
            const auto* const ground = dynamic_cast<engine::Sprite*>(node);
            return ground && ground->image() == snow;
        });
    };
    EXPECT_TRUE(until(snow_lies));
    openAt(in_december + 15 * day);
    play(1);
    EXPECT_FALSE(snow_lies());
}

TEST_F(AtChristmas, TellsNobodyOfWhatTheyHaveFound) {
    EXPECT_TRUE(isTold());
    // The comma keeps both calls in the loop, so each window gets a second of play before the next
    // one opens.
    for (const WhatsOn::Occasion& occasion : WhatsOn::today()) openWindow(occasion.window), play(1);
    EXPECT_FALSE(Greetings::getInstance().isWaiting(Greeting::occasion));
}

// The game asks for the list whenever a price was another one.
TEST_F(AtChristmas, TellsOfABonusDayUntilItIsFound) {
    const auto isWaiting = [] { return Greetings::getInstance().isWaiting(Greeting::activity); };
    // A bonus of one hour from now. This local name hides the fixture's day of 86400 seconds.
    const Value day = {{"id", perk::car_price},
                       {"start_time", app().server_time},
                       {"stop_time", app().server_time + 3600},
                       {"num", 80}};
    // The second, identical list arrives with nothing opened yet, so the greeting must still be
    // waiting.
    for (int times = 0; times < 2; ++times) {
        ServerMessages::getInstance().dispatch("get_carnival_list_resp", {{"rs", serialize({{"1", day}})}});
        EXPECT_TRUE(isWaiting()) << times;
    }
    openWindow(DialogId::events);
    play(1);
    EXPECT_FALSE(isWaiting());
}

// For a moon cake or two there is nothing.
TEST_F(AtChristmas, CallsNobodyToAShopWhereTheyCanBuyNothing) {
    const double over = 1'727'006'400;  // 22 September 2024
    openAt(over);
    for (const auto& [cakes, is_of_use] : {std::pair{3, false}, {20, true}}) {
        give({{server::Count::moon_cakes, cakes}});
        play(1 + late_);
        EXPECT_EQ(find("season")->shown(), is_of_use) << cakes;
    }
    // Written straight to the database, so the game is opened again before the space is checked. A
    // full warehouse must not silence the call.
    player().database.run("UPDATE estate SET slots = 0");
    openAt(over + 60);
    ASSERT_EQ(Warehouse::getInstance().getRemainingSpace(), 0);
    EXPECT_TRUE(isTold()) << "there is time to make room for it";
}

TEST_F(AtChristmas, NobodyStaysInAShopThatCloses) {
    // Opened 10 seconds before closing: after 5 the shop must still be there, and after 7 more it
    // is at least 2 seconds past the time.
    const double closes = in_december + 17.5 * day;
    openAt(closes - 10);
    openWindow(DialogId::christmas_shop);
    play(5);
    EXPECT_TRUE(DialogManager::getInstance().isOpen(DialogId::christmas_shop));
    play(7 + late_);
    EXPECT_FALSE(DialogManager::getInstance().isOpen(DialogId::christmas_shop));
}

TEST_F(AtChristmas, TheCardOfAnEventGoesWithIt) {
    openAt(in_december + 17.5 * day - 10);
    WhatsOn::getInstance().showCard(Season::christmas);
    // A handle rather than a reference, because it can still be asked once the card is gone.
    const engine::Handle<> card = *find("ui/ui/4th_1_ui.layout");
    play(5);
    EXPECT_TRUE(card);
    play(7 + late_);
    EXPECT_FALSE(card);
}

// The board of notices stands wherever the player goes.
TEST_F(AtChristmas, LeadsToNothingThatNeedsTheOwnHospital) {
    const auto openFirst = [&] {
        const auto all = WhatsOn::today();
        ASSERT_FALSE(all.empty());
        all.front().open();
        play(1);
    };
    // Away from home, neither the first occasion nor the tournament may cover the hospital. At
    // home the same call opens the shop, which shows that there was something to open.
    app().isMyCity = false;
    openFirst();
    WhatsOn::later("tournament", 0)->open();
    play(1);
    EXPECT_TRUE(Attention::getInstance().seesHospital());
    app().isMyCity = true;
    openFirst();
    EXPECT_TRUE(DialogManager::getInstance().isOpen(DialogId::christmas_shop));
}

}  // namespace
