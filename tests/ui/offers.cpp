#include "app/config/dialog_id.h"
#include "app/map/objects_loader.h"
#include "app/offers/sales.h"
#include "hospital_game.h"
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
    give({{Count::level, gift_cards_from_level - held(Count::level)}});
    ASSERT_TRUE(until([] { return Sales::getInstance().giftWaits(); }));
    play(2);
    EXPECT_TRUE(house.visible());
    while (engine::Node* const card = DialogManager::getInstance().card()) card->remove();

    const auto gems = held(Count::gems);
    house.touched({.phase = engine::Touch::Phase::ended});
    play(1);
    ASSERT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::offers); }));
    press("claim", "held");
    ASSERT_TRUE(until([] { return !Sales::getInstance().giftWaits(); }));
    EXPECT_EQ(held(Count::gems), gems + 10);
}

}  // namespace
