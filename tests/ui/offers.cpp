/*
 * Tests what the offers window and its packs do to a running game: a gift is claimed, a large pack
 * is bought, and a sale on boosters changes a price shown inside the window. The tests act through
 * the game's own singletons and buttons and then poll with until or play on, since the effects
 * take some time to reach the screen.
 */
#include <algorithm>
#include <string>

#include "app/agreement.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/map/objects_loader.h"
#include "app/offers/sales.h"
#include "app/server_link.h"
#include "app/views/ui_layers.h"
#include "data/perks.h"
#include "data/progress.h"
#include "data/utils.h"
#include "engine/sprite.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "net/server_messages.h"
#include "ui/windows/dialog_manager.h"

namespace {

using server::Count;

class Offers : public HospitalGame {
 protected:
    Offers() : HospitalGame(5) {}
};

// The sixth level is left, and a little house stands on the map.
TEST_F(Offers, TheFirstCardComesWithALevelAndItsGiftIsTakenInItsHouse) {
    auto& house = *ObjectsLoader::getInstance().building("monthcard");
    EXPECT_FALSE(house.visible());
    // Only the difference is given, so the level lands on gift_cards_from_level whatever the game
    // began with.
    give({{Count::level, gift_cards_from_level - held(Count::level)}});
    ASSERT_TRUE(until([] { return Sales::getInstance().giftWaits(); }));
    play(2);
    EXPECT_TRUE(house.visible());
    readNews();

    const auto gems = held(Count::gems);
    house.touched({.phase = engine::Touch::Phase::ended});
    play(1);
    ASSERT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::offers); }));
    press("claim", "held");
    ASSERT_TRUE(until([] { return !Sales::getInstance().giftWaits(); }));
    EXPECT_EQ(held(Count::gems), gems + 10);
}

// The experience in a pack raises the level, and with it all packs.
TEST_F(Offers, APackBringsWhatItHasPromised) {
    constexpr int largest_pack = 206;
    const OfferRow& pack = *OfferRow::get(largest_pack);
    const auto level = held(Count::level);
    // Worked out before the purchase, because goodsIn depends on the level and the purchase raises
    // it.
    const auto promised = goodsIn(pack, static_cast<int>(level));
    // One point short of the next level. If a level takes 500 and 120 are held, 379 are given and
    // 499 stand, so the experience in the pack is what crosses the border.
    const auto missing = HospitalLevelRow::get(static_cast<int>(level))->exp - held(Count::experience);
    give({{Count::gems, 1000}, {Count::experience, missing - 1}});
    ASSERT_TRUE(until([&] { return HospitalInfo::getInstance().getGems() >= pack.price; }));
    agreeTo({.gems = pack.price});
    // A new day has just asked what there is.
    ServerLink::getInstance().send("get_package", {{"action", 1}});
    Sales::getInstance().buy(pack);
    ASSERT_TRUE(until([&] { return held(Count::level) > level; }));
    const auto says = [&](const engine::Node* plate) {
        const auto* const amount = dynamic_cast<const engine::Label*>(plate->find("amount"));
        return amount && amount->text() == "+" + formatNumber(promised[1].number);
    };
    bool said = false;
    // A tip may go away again, so the layer is searched every quarter of a second for up to 5
    // seconds, not once at the end.
    for (int look = 0; look < 20 && !said; ++look) {
        play(0.25);
        said = std::ranges::any_of(UILayers::getInstance().getLayer(tips_layer)->children(), says);
    }
    EXPECT_TRUE(said);
}

TEST_F(Offers, KnowThatBoostersAreOnSaleElsewhere) {
    constexpr const char* super_pill = "304";
    Sales::getInstance().open(SalesTab::specials);
    ASSERT_TRUE(until([] { return find(super_pill); }));
    // Finds the label anew on each call, so nothing stale is read if the window rebuilds its rows.
    const auto elsewhere = [] { return engine::widget<engine::Label>(*find(super_pill), "usual").text(); };
    EXPECT_NE(elsewhere().find("120"), std::string::npos) << elsewhere();
    // With num at 80, 80 of every 100 are left to pay: 120 becomes 96, the number looked for
    // below.
    const Value sale = {{"id", perk::booster_price},
                        {"start_time", app().server_time},
                        {"stop_time", app().server_time + 3600},
                        {"num", 80}};
    ServerMessages::getInstance().dispatch("get_carnival_list_resp", {{"rs", serialize({{"1", sale}})}});
    play(0.5);
    EXPECT_NE(elsewhere().find("96"), std::string::npos) << elsewhere();
}

}  // namespace
