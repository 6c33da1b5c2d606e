/*
 * Tests what the player owns: opening, using and selling it, and the boosters that change numbers,
 * texts and the corner of the screen while they run. Things come from the server through grant,
 * and the window is worked by tapping its buttons. Several tests of boosters skip the request and
 * dispatch get_rune_list_resp themselves, which maps a booster's id to the server time at which it
 * ends, so one message can set many at once.
 */
#include <cmath>
#include <string>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/staff/gear_bag.h"
#include "app/things/belongings.h"
#include "app/things/money_pop.h"
#include "app/views/waiting_veil.h"
#include "app/views/windows.h"
#include "data/perks.h"
#include "data/possessions.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "net/server_messages.h"
#include "ui/things/bag_facts.h"

namespace {

using server::item;

class BagWindow : public HospitalGame {
 protected:
    static Belongings& things() { return Belongings::getInstance(); }
    // Below 63000 the number owned is compared with what was there before, so the thing has
    // arrived when this returns. From 63000 on it returns at once, and the caller has to wait for
    // GearBag, as the test with the boot does.
    void grant(int thing, int number) {
        const auto before = things().owned(thing);
        give({{item(thing), number}});
        // Each piece of equipment is a thing of its own.
        if (thing >= 63000) return;
        EXPECT_TRUE(until([&] { return things().owned(thing) == before + number; }));
    }
    static engine::Node& scene() { return engine::stage().scene(); }
    void click(const std::string& name) {
        press(name);
        play(0.5);
    }
    static std::string text(const char* name) { return engine::widget<engine::Label>(scene(), name).text(); }
};

TEST_F(BagWindow, SellsOpensAndUses) {
    constexpr int tea = 452, strong_tea = 463, first_box = stageBox(1), boot = 63101;
    grant(first_box, 1);
    grant(tea, 3);
    grant(boot, 1);
    ASSERT_TRUE(until([] { return GearBag::getInstance().pieces().size() == 1; }));
    openWindow(DialogId::bag);
    play(0.5);

    // The box comes first. What was in it is somewhere in the player's things.
    click("use");
    ASSERT_TRUE(until([&] { return things().owned(first_box) == 0; }));
    play(0.5);
    EXPECT_FALSE(scene().find("details")->visible()) << "the next tap would use up something else";

    click("tab2");
    const auto money = HospitalInfo::getInstance().getCoins();
    // Counted only now, since the box opened above may have added pieces; the checks below compare
    // with this number instead of a fixed one.
    const auto pieces = GearBag::getInstance().pieces().size();
    click("sell");
    EXPECT_EQ(GearBag::getInstance().pieces().size(), pieces) << "it asks twice";
    // A patient leaves something meanwhile.
    grant(tea, 1);
    // The arriving tea redraws nothing that matters: the question asked by the first tap must
    // still stand, so that the second one sells.
    play(0.5);
    click("sell");
    ASSERT_TRUE(until([&] { return GearBag::getInstance().pieces().size() == pieces - 1; }));
    EXPECT_GT(HospitalInfo::getInstance().getCoins(), money);
    // The cover goes a moment after the answer.
    ASSERT_TRUE(until([] { return !WaitingVeil::getInstance().showing(); }));

    EXPECT_EQ(things().effectOf(tea), 1);
    EXPECT_TRUE(things().startBooster(tea));
    // A true from startBooster isn't enough to read the effect; it goes from 1 to 0.85 once the
    // booster is seen to run.
    ASSERT_TRUE(until([&] { return things().boosterOn(tea); }));
    EXPECT_EQ(things().effectOf(tea), 0.85);
    EXPECT_FALSE(things().startBooster(strong_tea)) << "its weaker twin runs";
    play(1201);
    EXPECT_FALSE(things().boosterOn(tea));
}

TEST_F(BagWindow, SellsAHeapInParts) {
    constexpr int boot = 63101, heap = 2100;
    const auto left = [] { return GearBag::getInstance().pieces().size(); };
    give({{item(boot), heap}});
    ASSERT_TRUE(until([&] { return left() == heap; }));
    things().sellBelow(6);
    ASSERT_TRUE(until([&] { return left() < heap; }));
    // The wait ends at the first drop, so this sees a single part: 2100 - 1000 = 1100 are left.
    // Pieces sold one by one or all together would give another number.
    EXPECT_EQ(left(), heap - 1000u);
}

// What moods gain is added, not multiplied; more than two counts as one.
TEST_F(BagWindow, BoostersChangeThingsAsTheirTableSays) {
    const Value ends = std::to_string(app().server_time + 100);
    things().forgetBoosters();
    ServerMessages::getInstance().dispatch(
        "get_rune_list_resp",
        {{"rs", serialize({{"451", ends}, {"455", ends}, {"457", ends}, {"458", ends}, {"468", ends}})}});
    // Five boosters go in and four entries come out: 458 has none of its own, and 457 stands at 2.
    const std::map<int, int> expected = {{451, 200}, {455, 1}, {457, 2}, {468, 0}};
    EXPECT_EQ(things().effects(), expected);
}

TEST_F(BagWindow, AllBoostersAtOnceLeaveTheButtonsInTheCornerFree) {
    constexpr int runes[] = {451, 452, 453, 454, 455, 456, 457, 461, 468}, offers = 211114, reports = 211115;
    Value all = Value::table();
    for (const int rune : runes) all.set(std::to_string(rune), std::to_string(app().server_time + 100));
    ServerMessages::getInstance().dispatch("get_rune_list_resp", {{"rs", serialize(all)}});
    play(1);
    for (const int rune : runes) {
        const engine::Point place = fingerOn(*scene().find("booster" + std::to_string(rune)));
        EXPECT_LT(place.x, engine::stage().size().width) << rune;
        for (const int button : {offers, reports}) {
            const engine::Point beside = fingerOn(*scene().find(button)) - place;
            // The straight distance counts, not each axis: 30 across and 40 down make exactly 50,
            // which is still too near.
            EXPECT_GT(std::hypot(beside.x, beside.y), 50) << rune << " on " << button;
        }
    }
}

TEST_F(BagWindow, SaysWhatABookTeachesNow) {
    constexpr int book = 60011;
    grant(book, 1);
    openWindow(DialogId::bag, book);
    play(1);
    const std::string usual = text("description");
    const std::string ends = std::to_string(app().server_time + 4);
    ServerMessages::getInstance().dispatch(
        "get_rune_list_resp", {{"rs", serialize({{std::to_string(perk::lessons.booster), ends}})}});
    // Two seconds in, the booster with its four seconds still runs; after five more it has ended.
    // The window stays open throughout, so it has to change its text by itself, both ways.
    play(2);
    EXPECT_NE(text("description"), usual);
    play(5);
    EXPECT_EQ(text("description"), usual);
}

// Drinks and rides bring no more by it.
TEST_F(BagWindow, ABoosterOfFeesIsToldOfFeesAlone) {
    EXPECT_TRUE(things().startBooster(perk::fees.booster));
    ASSERT_TRUE(until([] { return things().boosterOn(perk::fees.booster); }));
    // Each call pops the money over a fresh node, so its first child is the pop just made. Both
    // calls happen while the booster runs; only the fee may show one part more.
    const auto partsShown = [](bool is_fee) {
        auto& earner = scene().add<engine::Node>();
        popMoney(earner, {}, 10, is_fee);
        return earner.children().front()->childCount();
    };
    EXPECT_EQ(partsShown(true), partsShown(false) + 1);
}

}  // namespace
