/*
 * Plays the buildings that fill with time, the teaching of staff and the honouring by a statue
 * through the taps and windows a player uses, and checks what the game holds once the server has
 * answered. Time goes by in pass, fills and levels are read through info, and hire supplies a
 * member of staff. Requests are answered late, so steps that need an answer wait with until before
 * the next one. The tests about quick taps do the opposite and act again before the answer is
 * there. For them the fixture's own tap won't do, because it waits first; they call the one of
 * HospitalGame.
 */
#include <string>

#include "app/agreement.h"
#include "app/config/dialog_id.h"
#include "app/devices/device_mgr.h"
#include "app/facilities/safes.h"
#include "app/hospital_info.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/map/tile_mgr.h"
#include "app/staff/staff_roster.h"
#include "app/things/belongings.h"
#include "app/views/windows.h"
#include "app/visits/visit_mgr.h"
#include "data/perks.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "hospital_game.h"
#include "ui/windows/dialog_manager.h"

namespace {

// The buildings that fill up, on a real server.
class Facilities : public HospitalGame {
 protected:
    using Phase = engine::Touch::Phase;

    static const Safes::Info& info(Safe safe) { return Safes::getInstance().info(safe); }
    // An hour goes by in four frames of 900 seconds, so pass(3) makes twelve. The short play after
    // each frame gives answers that come late the time to arrive before the next jump.
    void pass(int hours) {
        for (int i = 0; i < hours * 4; ++i) {
            frame(900);
            play(late_);
        }
    }
    // Returns the id of the first member in the map's order, so it suits a roster that was empty
    // before: with somebody there already, the wait would end at once. ASSERT can't be used in a
    // function that returns a value, so a failed wait is only recorded, and the empty id keeps
    // begin() of an empty map from being read.
    std::string hire() {
        give({{server::item(11000), 1}});
        auto& members = StaffRoster::getInstance().getMembers();
        EXPECT_TRUE(until([&] { return !members.empty(); }));
        return members.empty() ? "" : members.begin()->first;
    }
    // Hides the tap of HospitalGame and puts a wait before it and half a second after it. A test
    // that needs two taps before one answer has to name HospitalGame::tap.
    void tap(const engine::Node& node) {
        awaitAnswers();
        HospitalGame::tap(node);
        play(0.5);
    }
    // Hides the open of HospitalGame that starts the game again. A failed ASSERT leaves this
    // helper, not the test that called it.
    void open(int dialog) {
        openWindow(dialog);
        ASSERT_TRUE(until([&] { return DialogManager::getInstance().isOpen(dialog); }));
        play(0.5);
    }
    static engine::Button& button(const char* name) {
        return engine::widget<engine::Button>(engine::stage().scene(), name);
    }
};

TEST_F(Facilities, AVisitShowsTheOtherDonationBoxAndNoCabinet) {
    const auto& money = *ObjectsLoader::getInstance().building("DonatedCase")->find("money_tips");
    const auto& cabinet = *ObjectsLoader::getInstance().building("ExpCabinet")->find("exp_collect");
    // Without an hour gone by, the own box would hold nothing, and the comparison after the visit
    // would prove nothing.
    pass(1);
    ASSERT_TRUE(until([&] { return info(Safe::box).Filled > 0; }));
    const auto own = info(Safe::box).Filled;
    auto& safes = Safes::getInstance();
    // The hospital visited is the player's own, so the server surely has a filled box to tell of.
    // Until it does, the fill must read 0 and not the amount known from home.
    safes.visitOthers(true, app().player_id);
    EXPECT_EQ(info(Safe::box).Filled, 0) << "unknown yet";
    EXPECT_TRUE(money.visible());
    EXPECT_FALSE(cabinet.visible());
    EXPECT_TRUE(until([&] { return info(Safe::box).Filled > 0; }));
    safes.visitOthers(false);
    // At least as much, not the same: the box goes on filling during the visit.
    EXPECT_GE(info(Safe::box).Filled, own);
    EXPECT_FALSE(money.visible());
    EXPECT_TRUE(cabinet.visible());
}

// There they would show the neighbour's box, and raise the own one.
TEST_F(Facilities, TheButtonsAroundABoxStayAtHome) {
    // A second game on the same server, logged in so that there is another player to visit.
    TestGame ben(server_);
    ben.logIn("the long id of Ben");
    tap(*ObjectsLoader::getInstance().building("DonatedCase"));
    // Looks for the node anew at each call, because what is tested is whether it is still there.
    const auto buttons = [] { return MapMgr::getInstance().getMap()->find("collect"); };
    ASSERT_TRUE(buttons());
    VisitMgr::getInstance().visitOtherPlayer(ben.player, "Ben's");
    EXPECT_FALSE(buttons());
}

// Follows one box from empty through three hours of filling, the emptying and two upgrades. The
// steps build on each other: the last part needs the cards given before the double tap.
TEST_F(Facilities, TheDonationBoxFillsIsEmptiedAndGrows) {
    EntryBuilding& box = *ObjectsLoader::getInstance().building("DonatedCase");
    engine::Node& money = *box.find("money_tips");
    EXPECT_FALSE(money.visible());
    pass(3);
    ASSERT_TRUE(until([&] { return info(Safe::box).Filled >= 900; }));
    ASSERT_TRUE(money.visible());

    MapMgr::getInstance().moveToFocus(box.position());
    play(1);
    // Both amounts are read before the tap. More than filled may be paid, since the box can gain a
    // little until the server empties it, hence the comparison with at least.
    const auto filled = info(Safe::box).Filled;
    const auto before = held(server::Count::money);
    tap(money);
    ASSERT_TRUE(until([&] { return info(Safe::box).Filled == 0; }));
    EXPECT_FALSE(money.visible());
    EXPECT_GE(held(server::Count::money), before + filled);

    // Blue and yellow are given but no purple, so the upgrade can't be confirmed until the missing
    // colour is bought. That takes two taps on the same button.
    give({{server::Count::blue_cards, 1}, {server::Count::yellow_cards, 1}});
    tap(box);
    press("upgrade");
    ASSERT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::donation_box); }));
    EXPECT_FALSE(button("confirm").enabled());
    auto& purple = engine::widget<engine::Panel>(engine::stage().scene(), "p");
    for (int taps = 0; taps < 2; ++taps) {
        press(engine::widget<engine::Button>(purple, "buy"));
        play(0.5);
    }
    ASSERT_TRUE(until([] { return button("confirm").enabled(); }));
    // Enough for more: a second tap before the answer buys nothing.
    give(
        {{server::Count::blue_cards, 9}, {server::Count::yellow_cards, 9}, {server::Count::purple_cards, 9}});
    // The cards have to be there before the double tap. Otherwise a second upgrade would fail for
    // want of cards, and the test would pass for the wrong reason.
    play(1);
    // The point is worked out once and touched twice with no frame between, so the second tap
    // comes before the first can be answered.
    const engine::Point finger = fingerOn(button("confirm"));
    for (int taps = 0; taps < 2; ++taps) HospitalGame::tap(finger);
    EXPECT_TRUE(until([&] { return info(Safe::box).Level == 2; }));
    // Level 2 would also be passed on the way to 3. Another second gives a second upgrade the time
    // to show.
    play(1);
    EXPECT_EQ(info(Safe::box).Level, 2);
    press("confirm");
    EXPECT_TRUE(until([&] { return info(Safe::box).Level == 3; }));
}

TEST_F(Facilities, WhoeverHoldsThePlusGivesMoreExperience) {
    const std::string id = hire();
    // Finds the member again at each call, so what is read is the roster's present entry.
    const auto member = [&]() -> const RosterMember& { return *StaffRoster::getInstance().find(id); };
    pass(8);
    ASSERT_TRUE(until([] { return info(Safe::cabinet).Filled == 1200; }));
    open(DialogId::give_experience);
    engine::Node& plus = *engine::stage().scene().find("plus");
    // The middle of the button on the screen. Later touches go to this point directly, as the
    // finger has to stay down over several frames.
    const engine::Point there = plus.toScreen({plus.size().width / 2, plus.size().height / 2});

    // A tap gives a tenth of what the star takes.
    HospitalGame::tap(there);
    ASSERT_TRUE(until([&] { return member().exp == 200; }));
    // The finger is held for 20 frames of 0.2 seconds, four seconds in all. After the tap 1200 -
    // 200 = 1000 are left in the cabinet, and holding gives all of them.
    engine::stage().touch(0, Phase::began, there);
    for (int i = 0; i < 20; ++i) frame(0.2);
    engine::stage().touch(0, Phase::ended, there);
    EXPECT_TRUE(until([&] { return member().exp == 1200; })) << "all that there was";
    // Not exactly 0, because the cabinet has begun to fill again.
    EXPECT_TRUE(until([&] { return info(Safe::cabinet).Filled < 10; }));

    // With a booster it is worth more, and the star takes less of it.
    pass(8);
    ASSERT_TRUE(until([] { return info(Safe::cabinet).Filled == 1200; }));
    // The booster has to be in stock before it can be started, and running before the next tap, or
    // that tap would still be worth 200.
    give({{server::item(perk::lessons.booster), 1}});
    auto& things = Belongings::getInstance();
    ASSERT_TRUE(until([&] { return things.inStock(perk::lessons.booster) == 1; }));
    things.startBooster(perk::lessons.booster);
    ASSERT_TRUE(until([&] { return things.isBoosterOn(perk::lessons.booster); }));
    awaitAnswers();
    HospitalGame::tap(there);
    const auto promised = [&] { return engine::widget<engine::Label>(*plus.parent(), "progress").text(); };
    // From 1200 to 1500 makes 300 for one tap, half as much again as the 200 it gave without the
    // booster.
    ASSERT_TRUE(until([&] { return member().exp == 1500; }));
    engine::stage().touch(0, Phase::began, there);
    for (int i = 0; i < 20; ++i) frame(0.2);
    // Read while the finger is still down: the label counts ahead and stops at the 2000 that the
    // star takes, 500 more than the member has.
    EXPECT_EQ(promised(), "2000/2000");
    engine::stage().touch(0, Phase::ended, there);
    EXPECT_TRUE(until([&] { return member().star == 2; }));
    // The star uses up its 2000. Rounding with the booster may leave a point over.
    EXPECT_LT(member().exp, 2);
}

// Until the answer is there, nobody sees that it was given.
TEST_F(Facilities, WhoeverTapsThePlusAgainBeforeTheAnswerGivesOnce) {
    playOverLine();
    const std::string id = hire();
    pass(8);
    ASSERT_TRUE(until([] { return info(Safe::cabinet).Filled == 1200; }));
    open(DialogId::give_experience);
    const engine::Point there = fingerOn(*engine::stage().scene().find("plus"));
    // Answers now take a second and the taps are half a second apart, so the second tap falls
    // before the first answer. Given twice, it would come to 400. The delay is set after the
    // window is open, so that it affects the taps alone.
    line_->delay = 1;
    for (int taps = 0; taps < 2; ++taps) {
        HospitalGame::tap(there);
        play(0.5);
    }
    play(5);
    EXPECT_EQ(StaffRoster::getInstance().find(id)->exp, 200);
}

TEST_F(Facilities, TwoWhoAreTaughtOneRightAfterTheOtherBothLearn) {
    playOverLine();
    give({{server::item(11000), 1}, {server::item(11001), 1}});
    auto& members = StaffRoster::getInstance().getMembers();
    ASSERT_TRUE(until([&] { return members.size() == 2; }));
    pass(8);
    ASSERT_TRUE(until([] { return info(Safe::cabinet).Filled == 1200; }));
    open(DialogId::give_experience);
    // Both points are collected before the first tap, so that nothing but half a second lies
    // between the two gifts.
    std::vector<engine::Point> there;
    for (const engine::Node* row : engine::widget<engine::List>(engine::stage().scene(), "members").items())
        there.push_back(fingerOn(*row->find("plus")));
    line_->delay = 1;
    for (const engine::Point plus : there) {
        HospitalGame::tap(plus);
        play(0.5);
    }
    play(5);
    // Guarding against a repeated tap mustn't swallow a gift to somebody else: both have their
    // 200.
    for (const auto& [id, member] : members) EXPECT_EQ(member.exp, 200);
}

TEST_F(Facilities, AStatueHonoursWhomThePlayerChooses) {
    const std::string member = hire();
    give({{server::Count::level, 48}, {server::Count::money, 1'000'000}});
    ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getCoins() > 900'000; }));
    auto& devices = DeviceMgr::getInstance();
    // The agreement to the price comes before the statue is confirmed, since the confirmation is
    // what buys it.
    agreeTo({.money = 1'000'000});
    devices.addItem(statue_device, false);
    DeviceView& view = devices.carried()->view();
    view.setPosition(TileMgr::getInstance().tileToPixel({24, 34}) - engine::Point{0, 8});
    view.pressed(DeviceButton::confirm);
    ASSERT_TRUE(until([&] { return !devices.getAllDevices().empty(); }));
    devices.dropNew();
    Device& statue = *devices.getAllDevices().begin()->second;
    statue.view().pressed(DeviceButton::honour);
    ASSERT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::statue); }));
    EXPECT_TRUE(button("confirm").enabled()) << "the best one is chosen at once";
    auto& strip = engine::widget<engine::Node>(engine::stage().scene(), "strip");
    // The face itself isn't the button, its parent is. The cast to a reference throws if that ever
    // changes, so the test fails there.
    press(dynamic_cast<engine::Button&>(*strip.find("face")->parent()));
    press("confirm");
    ASSERT_TRUE(until([&] { return !statue.statue().empty(); }));
    // The link has to hold from both ends: the statue names its id, and the member carries the
    // same one.
    EXPECT_EQ(StaffRoster::getInstance().find(member)->statue_id, statue.statue());
}

}  // namespace
