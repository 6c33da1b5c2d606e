/*
 * Buys one thing after another and compares what it costs with the price on its button. priceOn
 * reads the button and purse adds up what is held; buy reads both before the tap, goes through the
 * question or second tap that the game may want, and compares them at the end. The second test
 * lets a sale end between two taps. Anything else that earns or spends meanwhile would spoil the
 * sums, so the fixture keeps the hospital empty.
 */
#include <algorithm>
#include <any>
#include <string>

#include "app/config/dialog_id.h"
#include "app/rooms/new_room_types.h"
#include "app/rooms/room.h"
#include "app/rooms/room_dialog_target.h"
#include "app/rooms/room_mgr.h"
#include "app/rooms/upgrades.h"
#include "app/views/windows.h"
#include "data/perks.h"
#include "engine/sprite.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "net/server_messages.h"
#include "server/deeds.h"

namespace {

using engine::Button;
using server::Count;

// On a day when cars cost less. Nobody comes, so that nobody pays meanwhile.
class Prices : public HospitalGame {
 protected:
    Prices() : HospitalGame(24, 1'700'000'000 + 7 * 86'400.) {}
    void SetUp() override {
        if (late_ > 0) GTEST_SKIP() << "the second tap may come too late";
        // Written before the game is opened below, so that it begins with these rows and not with
        // others.
        player().database.run(
            "INSERT OR REPLACE INTO control (player, speed, rest, state) VALUES (?, 7, 5, 1)", player().id);
        player().database.run("DELETE FROM stock WHERE player = ?",
                              player().id);  // what is held has no price
        openAt(server_.now + 60);
        give({{Count::money, 10'000'000}, {Count::gems, 10'000}});
        did(player(), server::Deed::wheel_turned);  // the first turn of a day is free
        play(3);
        readNews();
    }

    static long long priceOn(Button& button) {
        std::string price = engine::widget<engine::Label>(button, "price").text();
        // Drops all but the digits: "1,200" becomes 1200. A label without digits counts as free
        // and gives 0, which buy then refuses.
        std::erase_if(price, [](char c) { return c < '0' || c > '9'; });
        return price.empty() ? 0 : std::stoll(price);
    }
    // Money and gems together, so that buy needn't know in which of the two a price is paid.
    std::int64_t purse() { return held(Count::money) + held(Count::gems); }
    // Tapped as often as the game asks for it.
    void buy(const char* name, const char* within) {
        const auto before = purse();
        // Read before the tap, after which the button may be gone or show another price.
        const long long price = priceOn(engine::widget<Button>(*find(within), name));
        EXPECT_GT(price, 0);
        press(name, within);
        play(0.7);
        // Either a question is asked, or the button wants a second tap, or it was paid at once.
        // The window may have closed with the payment, so it is looked up again before the second
        // tap.
        if (find("choices")) {
            press("blue", "choices");
        } else if (purse() == before && find(within)) {
            press(name, within);
        }
        // Whoever is in a room leaves it first.
        for (int seconds = 0; seconds < 30 && purse() == before; ++seconds) play(1);
        EXPECT_EQ(before - purse(), price);
    }
};

// What the two sides reckon differently ends as a refusal, or costs something else than the button says.
TEST_F(Prices, AreWhatTheServerTakes) {
    const auto& rooms = RoomMgr::getInstance().getAllRooms();
    // Any room that can be upgraded will do; its window below needs one to be about.
    const auto room = std::ranges::find_if(rooms, [](const auto& one) { return canBeUpgraded(*one.second); });
    ASSERT_NE(room, rooms.end());
    const struct {
        int window;
        const char *layout, *button;
        std::any about = {};
        const char* tab = nullptr;
    } goods[] = {{DialogId::staff, "employee_ui_1", "raise"},
                 {DialogId::recruit, "recruit_ui", "hire"},
                 {DialogId::recruit, "recruit_ui", "refresh"},
                 {DialogId::officer, "officer", "hire"},
                 {DialogId::lucky_wheel, "gamble_ui", "spin"},
                 {DialogId::warehouse, "warehouse_ui", "buy"},
                 {DialogId::buy_builder, "common_spend_ui", "buy"},
                 {DialogId::car_park, "vehicles_ui", "buy", {}, "tab3"},
                 {DialogId::room_upgrade, "construct_upgrade_ui", "confirm",
                  RoomDialogTarget{room->first, room->second->view().look()}}};
    for (const auto& [window, layout, button, about, tab] : goods) {
        SCOPED_TRACE(std::string(layout) + " " + button);
        openWindow(window, about);
        play(1);
        if (tab) press(tab);
        buy(button, ("ui/ui/" + std::string(layout) + ".layout").c_str());
        closeWindow(window);
        play(1);
        readNews();
    }
}

// A sale ends while the player still thinks about it.
TEST_F(Prices, AreAskedAnewWhenTheyRise) {
    // The sale begins now and lasts an hour, so that it holds at once. Sent again with the same
    // activity, it replaces the rate of before.
    const auto sell = [this](int activity, int rate) {
        const Value sale = {{"id", activity},
                            {"start_time", app().server_time},
                            {"stop_time", app().server_time + 3600},
                            {"num", rate}};
        ServerMessages::getInstance().dispatch("get_carnival_list_resp", {{"rs", serialize({{"1", sale}})}});
        play(0.5);
    };
    sell(perk::builder_price, 50);
    openWindow(DialogId::buy_builder);
    play(1);
    const auto before = purse();
    press("buy");
    play(0.5);
    sell(perk::builder_price, 100);
    // At the old price this tap would have paid. The price has risen since the first one, so it
    // only asks again, and the purse stays as it was.
    press("buy");
    play(0.5);
    EXPECT_EQ(purse(), before);
    press("buy");
    EXPECT_TRUE(until([&] { return purse() < before; }));

    sell(perk::booster_price, 50);
    openWindow(DialogId::build_menu, static_cast<int>(BuildTab::runes));
    play(1);
    tap(*find("card"));
    play(1);
    EXPECT_TRUE(find("choices"));
    // Here the question itself goes, as the price it names no longer holds.
    sell(perk::booster_price, 100);
    play(1);
    EXPECT_FALSE(find("choices"));
}

}  // namespace
