/*
 * Checks what the numbers, buttons, notices and bubbles over the map show and when. The first test
 * asks the rule for a button's visibility directly; the others run in a small game that the
 * fixture sets up. There a test usually feeds in a record as if the server had sent it, lets time
 * pass with play() or single frames, and then reads the scene through the names of its nodes.
 * Waiting times are part of what is tested: many checks hold only between two moments, so a
 * changed duration in the game can break them without any change in the result.
 */
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/config/button_id.h"
#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/game.h"
#include "app/hospital_info.h"
#include "app/language.h"
#include "app/progress/hospital_score.h"
#include "app/views/attention.h"
#include "app/views/fly_coins.h"
#include "app/views/heralds.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "app/views/uncounted.h"
#include "app/visits/visit_mgr.h"
#include "data/items.h"
#include "data/table.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "net/events.h"
#include "net/server_messages.h"
#include "ui/all_windows.h"
#include "ui/hud/hud_rules.h"
#include "ui/hud/menu_manager.h"
#include "ui/hud/new_function_bubbles.h"
#include "ui/hud/rolling_number.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/news_plate.h"

namespace {

// Pairs of rows stand on both sides of a limit: the chat is hidden at level 2 and shown at level
// 3, the quest button at level 1 depends on the tutorial alone.
TEST(HudRules, WhatIsSeen) {
    using enum HudMoment;
    struct Case {
        int button;
        HudMoment moment;
        int level;
        bool tutorial_over;
        std::optional<bool> shown;
    };
    // An empty answer means that the rule has no opinion and the button stays as it is. That
    // differs from false, which hides it, so the comparison below has to be between optionals.
    const std::optional<bool> as_before;
    // The same button can get different answers at the same level: the hospital button is left
    // alone on a visit, hidden when the editor opens and shown when it closes.
    const Case cases[] = {
        // Whoever comes home finds what the login has shown.
        {ButtonId::chat, home, 2, true, false},
        {ButtonId::chat, home, 3, true, true},
        {ButtonId::phone, home, 9, true, as_before},
        {ButtonId::quest, home, 1, false, false},
        {ButtonId::quest, home, 1, true, true},
        {ButtonId::staff, login, 2, true, false},
        {ButtonId::staff, login, 3, true, true},
        {ButtonId::staff, home, 2, true, false},
        {ButtonId::staff, editor_closed, 3, true, true},
        {ButtonId::quest, login, 1, false, false},
        {ButtonId::quest, login, 1, true, true},
        {ButtonId::build, login, 1, false, as_before},
        {ButtonId::coins, visit, 9, true, false},
        {ButtonId::hospital, visit, 9, true, as_before},
        {ButtonId::hospital, editor_opened, 9, true, false},
        {ButtonId::hospital, editor_closed, 9, true, true},
        {ButtonId::offers, visit, 9, true, false},
        {ButtonId::offers, home, 2, true, false},
        {ButtonId::offers, home, 3, true, true},
        {ButtonId::repair_all, home, 9, true, as_before},
    };
    for (const Case& c : cases) {
        // The values go into the message because a failure in a loop would otherwise not tell
        // which row it came from.
        EXPECT_EQ(buttonShown(c.button, c.moment, c.level, c.tutorial_over), c.shown)
            << "button " << c.button << " moment " << static_cast<int>(c.moment) << " level " << c.level;
    }
}

// Gives the tests a HUD at level 3 with 1000 coins, 50 gems and a half-full ring. The tests count
// from these values, so changing them here changes what they must expect.
class Hud : public GameTest {
 protected:
    // The order matters: tables and layers come before the windows and the objects that listen for
    // news, and the first record comes only after those have begun. The buttons are set up last,
    // when the level is already known.
    Hud() {
        loadTables(std::filesystem::path(GAME_RESOURCES) / "data");
        UILayers::getInstance().initLayer(engine::stage().scene());
        DialogManager::getInstance().begin(allWindows());
        HospitalInfo::getInstance().begin();
        HospitalScore::getInstance().begin();
        receive({{"hl", 3}, {"hm", 1000}, {"hg", 50}, {"h_exp", 250}});
        menu().initAllItems();
    }
    static MenuManager& menu() { return MenuManager::getInstance(); }
    static void receive(const Value& record) {
        // The record is serialized once more inside the message, so it takes the same way as one
        // from the server instead of setting the fields directly.
        ServerMessages::getInstance().dispatch("home_main_info", {{"rt", serialize(record)}});
    }
    static std::string number(const char* name) {
        return engine::widget<engine::Label>(engine::stage().scene(), name).text();
    }
    // What a number shows until it rests.
    std::vector<std::string> rolling(const char* name, double tick, const std::string& end) {
        std::vector<std::string> seen;
        // Ends with the expected text or after 50 frames, so a number that never arrives fails the
        // comparison instead of hanging the test. At least one frame runs, even if the number
        // already shows its end.
        while (seen.size() < 50 && (seen.empty() || seen.back() != end)) {
            engine_.frame(tick);
            seen.push_back(number(name));
        }
        return seen;
    }
};

// Counting frames shows the pace: a difference of 4 takes 4 frames, 15 takes 15, but 600 and 100
// take 10 each. That fits whole steps of a tenth of the difference, and at least one: 600 moves by
// 60, 15 by 1.
TEST_F(Hud, NumbersRollToTheirNewValues) {
    EXPECT_EQ(number("money"), "1000");
    EXPECT_EQ(number("level"), "3");
    EXPECT_EQ(engine::widget<engine::Meter>(engine::stage().scene(), "ring").percent(), 50);

    receive({{"hm", 1004}});
    EXPECT_EQ(rolling("money", 0.1, "1004"), (std::vector<std::string>{"1001", "1002", "1003", "1004"}));
    receive({{"hm", 404}});
    EXPECT_EQ(rolling("money", 0.1, "404").size(), 10u);
    receive({{"hg", 65}});
    EXPECT_EQ(rolling("gems", 0.02, "65").size(), 15u);
    // A change on the way begins where that change began.
    receive({{"hm", 504}});
    engine_.frame(0.02);
    // One frame after 504 was announced, the next value arrives. The number then stands at 504,
    // the aim of the interrupted change, and rolls the remaining 100 to 604 in ten frames.
    receive({{"hm", 604}});
    EXPECT_EQ(number("money"), "504");
    EXPECT_EQ(rolling("money", 0.02, "604").size(), 10u);

    receive({{"hm", 20000}});
    EXPECT_EQ(rolling("money", 0.02, "20,000").back(), "20,000");
    // No record arrives here: the number that already rests has to be written anew with the
    // separator of the other language. English is selected again at the end, so that the choice
    // doesn't reach beyond this test.
    setLanguage("gr", false);
    EXPECT_EQ(number("money"), "20.000");
    setLanguage("en", false);
}

// There experience goes on growing, and no further level takes it.
TEST_F(Hud, TheRingOfTheLastLevelStaysFull) {
    // Nothing and a huge amount must both give 100 percent; a ring worked out from the experience
    // would be empty in the first case.
    for (const int experience : {0, 25'000'000}) {
        receive({{"hl", 200}, {"h_exp", experience}});
        EXPECT_EQ(engine::widget<engine::Meter>(engine::stage().scene(), "ring").percent(), 100);
    }
}

TEST_F(Hud, AVisitShowsTheOtherHospital) {
    // The flag has to change before the signal, since whoever hears the signal may ask at once
    // whose hospital is on the screen.
    app().isMyCity = false;
    app().hospital_changed();
    // Of these numbers, 12 is shown as the level, 3400 as the prestige and 77 as the number. The
    // fifth, left out here, decides whether there is a face to show.
    VisitMgr::getInstance().numbers_told(VisitMgr::Numbers{12, 3400, 0, 77});
    play(1);
    const engine::Node* const face = engine::stage().scene().find("face");
    EXPECT_FALSE(face->visible()) << "nobody has told whose hospital it is";
    VisitMgr::getInstance().numbers_told(VisitMgr::Numbers{12, 3400, 0, 77, 3});
    play(1);
    EXPECT_TRUE(face->visible());
    EXPECT_EQ(number("level") + " " + number("prestige") + " " + number("number"), "12 3400 77");
    // The player's own level rises during the visit. The HUD must go on showing 12, yet keep the
    // news: back home it shows 4 without another record.
    receive({{"hl", 4}});
    EXPECT_EQ(number("level") + " " + number("prestige"), "12 3400");
    EXPECT_FALSE(menu().getMenuItemByName("CONSTRUCTION")->visible());

    app().isMyCity = true;
    app().hospital_changed();
    VisitMgr::getInstance().numbers_told({});
    play(1);
    // Here no hospital stands that could be worth anything.
    EXPECT_EQ(number("level") + " " + number("prestige"), "4 0");
    EXPECT_TRUE(menu().getMenuItemByName("CONSTRUCTION")->visible());
}

// A number grows for a moment when something is added to it; others are arranged meanwhile.
TEST_F(Hud, TheNumbersKeepTheirPlaceWhileARewardIsPutAway) {
    const auto& coins = engine::widget<engine::Label>(engine::stage().scene(), "money");
    // Taken before anything moves, as a point on the screen, so a shift of a parent would be
    // noticed as well.
    const engine::Point place = coins.toScreen({});
    RewardAnimate::getInstance().put_away(crystal_item, 20, {480, 40});
    play(0.95);
    // Comes while the reward is still being put away and makes the HUD arrange itself again. If a
    // passing size were taken for the lasting one, the coins would rest at another place
    // afterwards.
    app().language_changed();
    play(1);
    EXPECT_EQ(coins.toScreen({}), place);
}

TEST_F(Hud, WhatIsEarnedFliesToItsCounter) {
    const engine::Node& sky = *UILayers::getInstance().getLayer(mainui_effect_layer);
    flyCoins({480, 320}, 100);
    // The amount isn't the number of pictures: 100 coins fly as five nodes. They must also remove
    // themselves on arrival, or the layer would fill up during a long game.
    EXPECT_EQ(sky.childCount(), 5u);
    play(1.2);
    EXPECT_EQ(sky.childCount(), 0u);
}

// Whether the news comes before the crystals set off or after that.
TEST_F(Hud, CrystalsCountWhenTheyArrive) {
    const auto fly = [] { RewardAnimate::getInstance().put_away(crystal_item, 20, {480, 40}); };
    // The first ones bring their counter: there is nowhere to fly to before.
    receive({{"home_crystal", 10}});
    play(3);
    fly();
    // The record already contains the 20 that are flying. The counter holds them back until they
    // arrive and then shows 30; adding them again would give 50.
    receive({{"home_crystal", 30}});
    EXPECT_EQ(number("crystals"), "10");
    play(3);
    EXPECT_EQ(number("crystals"), "30");
    // The other order, with no frame between the record and the flight: the counter stays at 30
    // and ends at 50.
    receive({{"home_crystal", 50}});
    fly();
    EXPECT_EQ(number("crystals"), "30");
    play(3);
    EXPECT_EQ(number("crystals"), "50");
}

// Its party has to wait for as long as the player is busy.
TEST_F(Hud, ANewLevelCountsAlsoWhenNobodyCelebratesIt) {
    // Holds back one level for at most 8 seconds. The record says 4, so 3 is shown; nobody takes
    // the level back, and after 9 seconds it counts by itself.
    Uncounted::getInstance().add(hospital_level, 1, 8);
    receive({{"hl", 4}});
    EXPECT_EQ(number("level"), "3");
    play(9);
    EXPECT_EQ(number("level"), "4");
}

TEST_F(Hud, ATapWhileAWindowIsOpenOnlyClosesIt) {
    auto& dialogs = DialogManager::getInstance();
    for (const int dialog : {DialogId::recruit, DialogId::build_menu}) {
        dialogs.replace(dialog, [](engine::Panel& window) {
            // Small enough to leave the buttons free.
            window.removeChildren();
            window.setSize({100, 100});
            return std::make_unique<DialogScreen>();
        });
    }
    const auto press = [this](const char* name) {
        // What has just appeared doesn't take a tap yet, so some time has to pass before each one.
        play(0.6);
        tap(menu().getMenuItemByName(name)->toScreen({50, 60}));
    };
    press("CONSTRUCTION");
    EXPECT_TRUE(dialogs.isOpen(DialogId::build_menu));
    // The first tap on this button is spent on closing the build menu. Only the same tap repeated,
    // with nothing open, opens the window for recruiting.
    press("RECRUIT");
    EXPECT_FALSE(dialogs.isOpen(DialogId::build_menu));
    EXPECT_FALSE(dialogs.isOpen(DialogId::recruit));
    press("RECRUIT");
    EXPECT_TRUE(dialogs.isOpen(DialogId::recruit));
}

// Numbers, words and marks belong to a button, or only keep the tap from a room behind them.
TEST_F(Hud, WhatIsSeenOverTheMapTakesATap) {
    engine::Node& hud = *engine::stage().scene().find("ui/ui/hud.layout");
    // Shows even what is usually hidden, because a picture that appears only now and then must
    // catch taps too. The function calls itself, which is why it has a named type instead of auto.
    const std::function<void(engine::Node&)> show = [&](engine::Node& node) {
        node.setVisible(true);
        for (engine::Node* const child : node.children()) show(*child);
    };
    show(hud);
    // What was hidden until now may have no proper place yet, and the points below are worked out
    // from places and sizes.
    dynamic_cast<engine::Panel&>(hud).arrange();
    const std::function<void(engine::Node&)> look = [&](engine::Node& node) {
        for (engine::Node* const child : node.children()) look(*child);
        if (!dynamic_cast<engine::Sprite*>(&node) && !dynamic_cast<engine::Label*>(&node)) return;
        // Nine points for each picture or text, away from its edges: a node 100 wide is tapped at
        // 20, 50 and 80.
        for (const float x : {0.2f, 0.5f, 0.8f}) {
            for (const float y : {0.2f, 0.5f, 0.8f}) {
                const engine::Size size = node.size();
                const engine::Node* const front =
                    engine::stage().touchable(node.toScreen({x * size.width, y * size.height}));
                // It needn't be the node itself that takes the tap, only something within the HUD.
                // Nothing at all, or a node of the map, fails.
                EXPECT_TRUE(front && front->isBelow(hud))
                    << node.parent()->name() << "/" << node.name() << " at " << x << ", " << y;
            }
        }
    };
    look(hud);
}

TEST_F(Hud, ATapOnTheCoinsSellsSome) {
    play(0.6);
    tap(engine::widget<engine::Label>(engine::stage().scene(), "money"));
    EXPECT_TRUE(DialogManager::getInstance().isOpen(DialogId::coins_for_gems));
}

TEST_F(Hud, ANewButtonFliesInAndSparklesUntilItIsTapped) {
    engine::Node* const staff = menu().getMenuItemByName("DOCTOR");
    // The button isn't there at once: it is still hidden after 2 seconds and has arrived after 5.
    menu().activateNewFunction("DOCTOR");
    play(2);
    EXPECT_FALSE(staff->visible());
    play(3);
    EXPECT_TRUE(staff->visible());
    ASSERT_TRUE(staff->find("sparkle"));
    play(1);
    press(engine::widget<engine::Button>(*staff, 203));
    EXPECT_FALSE(staff->find("sparkle"));
}

// Counts the node itself and all below it, so calling it with the scene finds marks on whatever
// button they sit.
int sparkles(const engine::Node& node) {
    int all = node.name() == "sparkle";
    for (const engine::Node* const child : node.children()) all += sparkles(*child);
    return all;
}

// Two levels came while the player was being asked something.
TEST_F(Hud, PresentsANewButtonOnce) {
    // Starts below level 3, where the rules above still hide the chat and the staff button, so
    // that the next levels have something to bring.
    receive({{"hl", 1}});
    app().hospital_changed();
    play(1);
    auto& windows = DialogManager::getInstance();
    windows.showWindow(DialogId::question, true);
    // Both records arrive while the question is open, with time enough for a presentation after
    // each. None may begin, and afterwards the two must not add up to two sparkling buttons.
    for (const int level : {3, 4}) {
        receive({{"hl", level}});
        play(4);
    }
    EXPECT_EQ(sparkles(engine::stage().scene()), 0);
    windows.showWindow(DialogId::question, false);
    play(2);
    EXPECT_EQ(sparkles(engine::stage().scene()), 1);
}

TEST_F(Hud, WhoPassesSeveralLevelsGetsAllTheirButtons) {
    receive({{"hl", 1}});
    app().hospital_changed();
    play(1);
    const auto shown = [] {
        return std::pair(menu().getBtnVisible(ButtonId::chat), menu().getMenuItemByName("DOCTOR")->visible());
    };
    EXPECT_EQ(shown(), std::pair(false, false));
    // Jumps from 1 to 5 in one record. Both buttons belong to level 3, which is never reported
    // itself, so the game has to look at the levels in between.
    receive({{"hl", 5}});
    // Long enough for one presentation after the other; a single one may take up to 5 seconds.
    play(15);
    EXPECT_EQ(shown(), std::pair(true, true));
    // With everything hidden on purpose, asking for a presentation must not bring a button back.
    menu().visibleAll(false);
    menu().presentNewButton();
    play(5);
    EXPECT_EQ(shown(), std::pair(false, false)) << "the layout editor needs the screen";
    EXPECT_FALSE(engine::stage().scene().find("builders")->shown());
}

TEST_F(Hud, OneSpeaksAfterTheOtherAndNobodyToABusyPlayer) {
    auto& attention = Attention::getInstance();
    // Turns false once the node it refers to is gone. That lets the test tell words that are only
    // hidden from words that were removed.
    engine::Handle<> words;
    const auto speaks = [&](News what) {
        return attention.show(what, [&words](int) {
            auto& said = UILayers::getInstance().getLayer(window_layer)->add<engine::Panel>();
            said.setTouchEnabled(true);
            words = said;
            return words.get();
        });
    };
    // Kept in a variable until the end of the test, so that the speakers stay registered while
    // they are needed.
    const engine::Registration speakers[] = {speaks(News::quest), speaks(News::achievement),
                                             speaks(News::advice)};
    attention.tell(News::achievement);
    play(1.5);
    ASSERT_TRUE(words);
    EXPECT_FALSE(attention.isWaiting(News::achievement));
    auto& windows = DialogManager::getInstance();
    // The words have only just appeared. They are hidden, not removed, and come back between 0.5
    // and 1.3 seconds after the question closes; then the time in which taps are ignored starts
    // again.
    windows.showWindow(DialogId::question, true);
    play(0.2);
    EXPECT_FALSE(words->visible());
    windows.showWindow(DialogId::question, false);
    play(0.5);
    EXPECT_FALSE(words->visible()) << "one breathes in between";
    play(0.8);
    EXPECT_TRUE(words->visible()) << "nobody has had the time to see them";
    EXPECT_TRUE(engine::stage().isTooEarly(*words)) << "a finger means what it covers";

    // Advice is told before the quest but still waits when the quest is spoken of, so the order of
    // telling doesn't decide.
    attention.tell(News::advice);
    attention.tell(News::quest);
    int heard = 0;
    // The same news twice leads to a single speech, but both callbacks must run: heard ends at 2.
    for (int again = 0; again < 2; ++again) attention.tell(News::achievement, 1222, [&heard] { ++heard; });
    play(3);
    EXPECT_TRUE(attention.isWaiting(News::quest));
    words->remove();
    play(0.5);
    EXPECT_FALSE(words) << "one breathes in between";
    play(3);
    EXPECT_TRUE(words && !attention.isWaiting(News::quest) && attention.isWaiting(News::advice));
    words->remove();
    play(3);
    EXPECT_TRUE(words && !attention.isWaiting(News::achievement)) << "what is told twice is said once";
    EXPECT_EQ(heard, 2);
    // Unlike the first time, the words have been on the screen for a while, so opening a window
    // removes them for good.
    windows.showWindow(DialogId::question, true);
    play(0.2);
    EXPECT_FALSE(words) << "what was seen doesn't come again when the window closes";
}

TEST_F(Hud, ATapBesideTheButtonOfANoticeOnlyPutsItAway) {
    bool is_read = false;
    // The callback stands for pressing the button of the notice. The tap goes to the notice
    // itself, which must remove it without running the callback.
    const engine::Handle<> notice =
        *tellOfNew("img/goals_activated.png", "New", "It can be tapped now", [&] { is_read = true; });
    play(2);
    tap(*notice);
    play(0.2);
    EXPECT_FALSE(notice);
    EXPECT_FALSE(is_read);
}

TEST_F(Hud, AtMostThreeSignsWantSomethingAtOnce) {
    auto& heralds = Heralds::getInstance();
    constexpr Herald all[] = {Herald::film, Herald::letters, Herald::call, Herald::research, Herald::reward};
    engine::Node& layer = *UILayers::getInstance().getLayer(window_layer);
    std::map<Herald, engine::Handle<>> signs;
    for (const Herald one : all) heralds.show(one, *(signs[one] = layer.add<engine::Node>()), true);
    // The map is sorted by herald, so the result is in the order of the enumerators, whatever
    // order the signs were added in. The three that come first in it are visible: film and
    // research were added early and still have to wait.
    const auto seen = [&] {
        std::vector<Herald> seen;
        for (const auto& [what, sign] : signs) {
            if (sign && sign->visible()) seen.push_back(what);
        }
        return seen;
    };
    EXPECT_EQ(seen(), (std::vector{Herald::call, Herald::reward, Herald::letters}));
    heralds.show(Herald::call, *signs[Herald::call], false);
    EXPECT_EQ(seen(), (std::vector{Herald::reward, Herald::letters, Herald::research}));
    // Here the sign itself disappears without notice to the heralds. Its place has to become free
    // all the same, which shows once another sign is reported again.
    signs[Herald::reward]->remove();
    play(0.1);
    heralds.show(Herald::research, *signs[Herald::research], true);
    EXPECT_EQ(seen(), (std::vector{Herald::letters, Herald::research, Herald::film}));
}

TEST_F(Hud, NewFunctionsAreIntroducedOneAfterTheOtherWhereThePlayerLooks) {
    auto& scene = engine::stage().scene();
    UILayers::getInstance().initMapLayer(scene, engine::make<engine::Node>());
    engine::Node& map = *UILayers::getInstance().getLayer(mainui_layer);
    // One that is only half on the screen isn't shown.
    constexpr float whole_map_fits = 0.5f;
    map.setScale(whole_map_fits);
    const auto find = [](NewFunction function) { ClientEvents::getInstance().post(FunctionFound{function}); };
    // Where the visible one stands; they come one at a time.
    const auto seen = [&](double within = 43) -> std::optional<engine::Point> {
        // Looks once a second and gives up after 43 seconds by default, with an empty result. A
        // check that nothing appears therefore waits through the whole time.
        for (; within > 0; --within) {
            play(1);
            const auto all = map.children();
            EXPECT_LE(all.size(), 1u);
            if (!all.empty() && all[0]->visible()) return all[0]->position();
        }
        return {};
    };
    const engine::Point goals{855, 690}, daily_quests{963, 626}, emergencies{624, 701};
    // Used for days before its turn.
    DialogManager::getInstance().opened(DialogId::film_shop);
    receive({{"hl", 20}});
    // They are told in another order than they appear in: daily quests, emergencies, goals. The
    // ticket shop comes first here but is never seen, as its window has already been opened.
    for (const NewFunction brought : {NewFunction::ticket_shop, NewFunction::daily_quests,
                                      NewFunction::emergencies, NewFunction::tournament, NewFunction::goals})
        NewFunctionBubbles::getInstance().tell(brought);
    const engine::Point far_off{-5000, 0};
    map.setPosition(far_off);
    EXPECT_FALSE(seen()) << "the player looks elsewhere";
    map.setPosition({});
    EXPECT_EQ(seen(), daily_quests);
    // The bubble is only hidden while the hospital is being modified and must return at the same
    // place, not give way to the next one.
    app().isModify = true;
    EXPECT_FALSE(seen(1));
    app().isModify = false;
    EXPECT_EQ(seen(1), daily_quests);
    // Under a button it couldn't be read.
    map.setPosition(engine::stage().scene().find("chat")->toScreen({}) - daily_quests * whole_map_fits);
    play(0.2);
    EXPECT_FALSE(map.children()[0]->visible());
    map.setPosition({});
    // The function has been found without it.
    find(NewFunction::daily_quests);
    EXPECT_EQ(seen(), emergencies);
    // At first, a tap was meant for what lies below.
    play(1.5);
    // A point a little inside the bubble, turned from map to screen: (624 + 60, 701 + 60) halved
    // is (342, 380.5). This works without an offset because the map was moved back to the origin.
    tap((emergencies + engine::Point{60, 60}) * whole_map_fits);
    EXPECT_EQ(map.childCount(), 0u);
    DialogManager::getInstance().hideDialog();
    play(1);
    DialogManager::getInstance().hideDialog();
    EXPECT_EQ(seen(), goals);
    // The way there doesn't matter.
    DialogManager::getInstance().opened(DialogId::goal);
    EXPECT_FALSE(seen()) << "there is no tournament today";
}

// Beside the chat stand the bell, and what patients have left.
TEST_F(Hud, TheBubbleOfTheChatLiesOverNothing) {
    app().inMainScene = true;
    engine::Node& scene = engine::stage().scene();
    NewFunctionBubbles::getInstance().tell(NewFunction::chat);
    play(5);
    const engine::Node* const bubble = scene.find("content");
    // Stops the test here if there is no bubble, since the loop uses the pointer.
    ASSERT_TRUE(bubble && bubble->shown());
    for (const char* const name : {"bell", "boxes", "packets"}) {
        scene.find(name)->setVisible(true);
        // The bubble has to notice its neighbours by itself, so it gets a little time after each
        // change. It must also return when they go, which means it was hidden and not used up.
        play(0.2);
        EXPECT_FALSE(bubble->shown()) << name;
        scene.find(name)->setVisible(false);
        play(0.2);
        EXPECT_TRUE(bubble->shown()) << name;
    }
}

}  // namespace
