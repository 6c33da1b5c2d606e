/*
 * Taps places on the map and cards in windows to open land, buy and wear scenes and enter
 * buildings, and counts the gems and cards that this takes. tapMap brings a place into view and
 * turns it into a touch on the screen, while button finds what to press within one card of a
 * window. Buying takes two taps, the first of which only asks, so several tests check the state
 * between them. What was bought must still be there after a restart.
 */
#include <string>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/map/expansion_mgr.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/map/tile_mgr.h"
#include "app/placing/placing.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "hospital_game.h"
#include "net/events.h"
#include "ui/windows/dialog_manager.h"

namespace {

class Grounds : public HospitalGame {
 protected:
    // Gems come last: then all of it has arrived.
    void give(std::vector<server::Change> changes, std::int64_t gems) {
        // The player begins with 50 gems, so the wait is for 50 plus the gift. This holds for the
        // first gift in a test; further ones go through HospitalGame::give.
        changes.push_back({server::Count::gems, gems});
        HospitalGame::give(changes);
        ASSERT_TRUE(until([&] { return HospitalInfo::getInstance().getGems() == 50 + gems; }));
    }
    // A point of the map; the finger may slip away from it.
    void tapMap(engine::Point place, engine::Point slip = {}) {
        // The map is moved before the point is turned into a screen position, as the move changes
        // where it lies. A slip adds a movement between the touch and its end, which makes a drag
        // of it.
        MapMgr::getInstance().moveToFocus(place);
        play(0.5);
        const engine::Point screen = MapMgr::getInstance().getMap()->toScreen(place);
        engine::stage().touch(0, engine::Touch::Phase::began, screen);
        if (slip != engine::Point{}) engine::stage().touch(0, engine::Touch::Phase::moved, screen + slip);
        engine::stage().touch(0, engine::Touch::Phase::ended, screen + slip);
        play(0.5);
    }
    void openStore() {
        ClientEvents::getInstance().post(ShowWindow{DialogId::expansions, true});
        ASSERT_TRUE(until([] { return isOpen(DialogId::expansions); }));
    }
    static bool isOpen(int dialog) { return DialogManager::getInstance().isOpen(dialog); }
    // A button of the window that is open, on the card of that name.
    static engine::Button& button(const char* name, const char* card = "") {
        engine::Node& scene = engine::stage().scene();
        // The cards have buttons of the same name, so the search has to begin at the card that is
        // meant.
        return engine::widget<engine::Button>(*card ? *scene.find(card) : scene, name);
    }
};

TEST_F(Grounds, ALandIsOpenedWithCardsAndStaysOpen) {
    constexpr Land second{91};
    const auto nextLand = [] { return TileMgr::getInstance().plotLocks().front().land; };
    // Taken before anything is opened. The first lock in the list is another one afterwards.
    const engine::Point lock =
        TileMgr::getInstance().tileToPixel(TileMgr::getInstance().plotLocks().front().tile);
    ASSERT_EQ(nextLand(), second);
    tapMap(lock);
    EXPECT_FALSE(isOpen(DialogId::unlock_land)) << "the hospital is too small for it";

    using server::Count;
    give({{Count::level, 9}, {Count::blue_cards, 25}, {Count::yellow_cards, 7}}, 1000);
    // Whoever has no room left hears how many cards are missing.
    constexpr int ward = 640103, or_open_new_land = 697700;
    offerToMakeRoom(ward);
    ASSERT_TRUE(until([] { return isOpen(DialogId::question); }));
    // Nine of each colour are needed. Of 7 yellow cards 2 are missing and of purple ones all 9,
    // while the 25 blue ones are enough, which gives 2 + 9.
    EXPECT_EQ(engine::widget<engine::Label>(engine::stage().scene(), "message").text(),
              fillText(or_open_new_land, getlang(ward), 2 + 9));
    closeWindow(DialogId::question);
    play(1);
    tapMap(lock);
    ASSERT_TRUE(isOpen(DialogId::unlock_land));
    // Blue needs no buying, so its card has no such button.
    EXPECT_FALSE(button("buy", "b").visible());
    EXPECT_FALSE(button("confirm").enabled());
    // Goes round this fixture's give, which would wait for gems that don't come. With 8 yellow
    // cards, one is left to buy.
    HospitalGame::give({{Count::yellow_cards, 1}});
    EXPECT_TRUE(until([] { return engine::widget<engine::Label>(*find("y"), "have").text() == "8"; }))
        << "a patient has left one";
    // Each colour takes two taps in a row, and the answer before the next one.
    for (const char* card : {"y", "p", "y", "y", "p", "p"}) {
        press("buy", card);
        play(0.5);
        awaitAnswers();
    }
    ASSERT_TRUE(until([&] { return button("confirm").enabled(); }));
    // The first y and p only ask, and changing the colour drops the question. Then y twice buys
    // one card for 12 and p twice buys nine for 18 each: 1050 - 12 - 162 = 876.
    EXPECT_EQ(HospitalInfo::getInstance().getGems(), 1050 - 1 * 12 - 9 * 18);
    press("confirm");
    const auto opened = [&] { return TileMgr::getInstance().getUnlockedLands().size() == 2; };
    ASSERT_TRUE(until(opened));
    // 25 blue cards less the 9 that the land takes.
    EXPECT_EQ(HospitalInfo::getInstance().held(HospitalKey::blue_cards), 16);
    EXPECT_NE(nextLand(), second);

    close();
    open();
    EXPECT_TRUE(until(opened));
}

TEST_F(Grounds, ASceneIsBoughtWornAndKept) {
    give({}, 200);
    openStore();
    const auto scene = [] { return ExpansionMgr::getInstance().getData().current_scene; };
    // Two things have to follow: the scene changes, and the window closes by itself.
    const auto wearing = [&](int wanted) {
        return until([&] { return scene() == wanted; }) &&
               until([] { return !isOpen(DialogId::expansions); });
    };
    // There are 50 + 200 = 250 gems, too few for this one. What opens in front is closed again,
    // and the purchase after it has to go on undisturbed.
    press("buy", "1002");  // for 399 gems
    play(0.5);
    engine::closeFrontWindow();
    press("buy", "1003");
    // One tap hasn't bought anything yet. The second does, and 250 - 100 leaves the 150 checked
    // below.
    EXPECT_EQ(scene(), 1001);
    play(0.5);
    press("buy", "1003");
    ASSERT_TRUE(wearing(1003));
    EXPECT_EQ(HospitalInfo::getInstance().getGems(), 150);

    close();
    open();
    EXPECT_EQ(scene(), 1003);
    openStore();
    // A scene that is worn can't be put on again.
    EXPECT_FALSE(button("use", "1003").visible());
    // Snow lies on the roofs, until it thaws.
    const auto house = [] { return ObjectsLoader::getInstance().building("research")->image(); };
    // The image is kept and compared with the one after the change, as the same building has
    // another picture in each scene.
    const auto snowy = house();
    press("use", "1001");
    EXPECT_TRUE(wearing(1001));
    EXPECT_NE(house(), snowy);
}

TEST_F(Grounds, NothingIsBoughtTwiceByQuickTaps) {
    give({}, 600);
    openStore();
    ClientEvents::getInstance().post(ShowWindow{DialogId::expansions, true, 4});
    ASSERT_TRUE(until([] { return engine::stage().scene().find("1010") != nullptr; }));
    press("buy", "1010");
    play(0.5);
    // The first tap above has asked. Of these three, with no frame between them, the first buys
    // and the others must do nothing.
    for (int taps = 0; taps < 3; ++taps) press("buy", "1010");
    ASSERT_TRUE(until([&] { return HospitalInfo::getInstance().getGems() < 650; }));
    // The wait ends at the first drop in gems, so a second payment gets another second to show.
    // Paid twice, 290 would be left in place of 470.
    play(1);
    EXPECT_EQ(HospitalInfo::getInstance().getGems(), 650 - 180);
}

TEST_F(Grounds, BuildingsLeadToTheirFeatures) {
    const auto building = [](const char* group) -> EntryBuilding& {
        return *ObjectsLoader::getInstance().building(group);
    };
    EXPECT_FALSE(building("helicopter").visible());
    give({{server::Count::level, 8}}, 1);
    EXPECT_TRUE(building("helicopter").visible());
    // A new button presents itself first.
    play(6);

    const engine::Point door = building("expansionshop").position();
    // The checks that expect a closed window come first, and the tap that opens it last. Once
    // open, it would spoil each of them.
    tapMap(door, {40, 0});
    EXPECT_FALSE(isOpen(DialogId::expansions)) << "the map was dragged";
    const float before = app().MapScale;
    // The point is the middle of the screen, which tapMap has just brought the building to. Four
    // steps of the wheel make 0.2.
    engine::engine().wheel(4, {480, 320});
    EXPECT_FLOAT_EQ(app().MapScale, before + 0.2f) << "the wheel works above a building too";
    tapMap(door + engine::Point{-90, -40});
    EXPECT_FALSE(isOpen(DialogId::expansions)) << "the grass beside it was tapped";
    // Stands for a visit. It is set back before the last tap, which must find the player at home.
    app().isMyCity = false;
    tapMap(door);
    EXPECT_FALSE(isOpen(DialogId::expansions)) << "it is a hospital of others";
    app().isMyCity = true;
    tapMap(door);
    EXPECT_TRUE(isOpen(DialogId::expansions));
}

// While somebody looks around, they say what they are called.
TEST_F(Grounds, BuildingsAnswerToTheirNames) {
    EntryBuilding& store = *ObjectsLoader::getInstance().building("expansionshop");
    MapMgr::getInstance().moveToFocus(store.position());
    play(0.5);
    store.showName(true);
    const engine::Node& plate = *store.find("words")->parent();
    // How long one unit of the plate is on the screen. At a zoom of 1.8 it must still be 1, so the
    // plate undoes the scale of the map.
    const auto width = [&plate] { return plate.toScreen({1, 0}).x - plate.toScreen({}).x; };
    MapMgr::getInstance().zoomTo(1.8f);
    // Holds the places already taken. The first call finds none and enters the plate's own, so the
    // second call, with the same list, finds its place occupied and hides the plate. The list is
    // cleared to bring it back for the tap.
    std::vector<engine::Rect> buttons;
    store.keepNameClear(buttons);
    EXPECT_NEAR(width(), 1, 0.01) << "it doesn't grow with the map";
    store.keepNameClear(buttons);
    EXPECT_FALSE(plate.visible()) << "something else lies there";
    buttons.clear();
    store.keepNameClear(buttons);
    tap(*store.find("words"));
    play(1);
    EXPECT_TRUE(isOpen(DialogId::expansions));
}

}  // namespace
