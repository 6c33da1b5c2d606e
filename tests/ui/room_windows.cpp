/*
 * Opens the windows around rooms as a player would, through events, cards, quests and advice, and
 * checks which window follows, what it says and what it costs. Most tests first set level, coins
 * and gems, then act, let the screen settle and ask DialogManager, the widgets, the rooms or
 * held() for the outcome. Windows and balances are shared by the steps of a test, so a step often
 * closes its window or puts the gems back before the next one begins. give() adds to a balance,
 * which is why exact amounts are given as a difference from held().
 */
#include <algorithm>
#include <functional>

#include "app/advisor/phone_calls.h"
#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/map/map_mgr.h"
#include "app/placing/warehouse.h"
#include "app/progress/tutorial.h"
#include "app/records/patient_limit.h"
#include "app/rooms/room_dialog_target.h"
#include "app/views/windows.h"
#include "building_game.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/perks.h"
#include "data/rooms.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "net/client_events.h"
#include "net/events.h"
#include "ui/advisor/phone_call_view.h"
#include "ui/daily/quest_ways.h"
#include "ui/patients/disease_facts.h"
#include "ui/patients/remedies.h"
#include "ui/rooms/purchases.h"
#include "ui/rooms/recent_runes.h"
#include "ui/windows/dialog_manager.h"

using engine::Button;
using engine::widget;
using server::Count;

namespace {

// The windows around rooms, as the player uses them.
class RoomWindows : public BuildingGame {
 protected:
    static bool isOpen(int dialog) { return DialogManager::getInstance().isOpen(dialog); }
    static engine::Node& scene() { return engine::stage().scene(); }
    // Narrows a search to one panel, for names that occur more than once on the screen, such as
    // the "use" buttons of the speed-ups.
    static engine::Node& part(const char* name) { return widget<engine::Panel>(scene(), name); }

    // The window gets its extra as std::any, which can be read back only as the exact type put in:
    // an int for a tab or a status, a RoomDialogTarget for an upgrade.
    void show(int dialog, std::any extra = {}) {
        // News that is still waiting is read first, so that it doesn't get in the way of the
        // window.
        readNews();
        ClientEvents::getInstance().post(ShowWindow{dialog, true, std::move(extra)});
        settle();
    }
    void click(const char* button) {
        press(button);
        settle();
    }
    // Its cards have fallen into their places.
    void openMenu(int tab = 1) {
        show(DialogId::build_menu, tab);
        play(1);
    }
    // Places count from 0 along the whole strip; at() throws if the page has fewer cards.
    void tapCard(int place) {
        auto& strip = widget<engine::UIPageView>(scene(), "strip");
        tap(*strip.content().children().at(static_cast<std::size_t>(place)));
        settle();
    }
};

TEST_F(RoomWindows, TheMenuPutsARoomInThePlayersHandOrSaysWhatIsMissing) {
    openMenu();
    // These are places in the strip, not room types; the tests below that name a general practice
    // by its type use 100.
    constexpr int general_practice = 1, locked = 2;
    tapCard(locked);
    EXPECT_TRUE(isOpen(DialogId::build_menu));
    EXPECT_FALSE(rooms().isPlacing());
    tapCard(general_practice);
    EXPECT_FALSE(isOpen(DialogId::build_menu));
    EXPECT_TRUE(rooms().isPlacing());
    // Empties the hand, so that the second half doesn't find the first room still being placed.
    rooms().dropNew();

    // Leaves exactly 5999 coins whatever was there: with 8000 held, this gives -2001. That is too
    // little for the room, so the tap opens the question, and gems stay untouched until "pay".
    give(Count::money, 5999 - held(Count::money));
    const auto gems = held(Count::gems);
    openMenu();
    tapCard(general_practice);
    EXPECT_TRUE(isOpen(DialogId::question));
    EXPECT_FALSE(rooms().isPlacing());
    EXPECT_EQ(held(Count::gems), gems);
    click("pay");
    EXPECT_TRUE(rooms().isPlacing());
}

TEST_F(RoomWindows, WhoIsSentToBuildARoomSeesItsCard) {
    for (const int room_type : {105, 99}) {
        openBuildMenu(room_type);
        settle();
        play(1);
        auto& strip = widget<engine::UIPageView>(scene(), "strip");
        engine::Node* card = nullptr;
        // A card is recognised by the name written on it. Children without a name label are passed
        // over.
        for (engine::Node* const one : strip.content().children()) {
            if (one->find("name") &&
                widget<engine::Label>(*one, "name").text() == getlang(RoomTypeRow::get(room_type)->name))
                card = one;
        }
        ASSERT_TRUE(card);
        // A point on the card, half its width across and 50 up, goes from the card to the screen
        // and into the strip. The strip is hit only if the menu has scrolled far enough to show
        // the card there.
        EXPECT_TRUE(strip.hit(strip.toLocal(card->toScreen({card->size().width / 2, 50})))) << room_type;
    }
}

TEST_F(RoomWindows, TheMenuAsksBeforeGemsPayForADeviceOrARune) {
    constexpr int device_tab = 4, rune_tab = 5, last_step = 70029;
    // A newcomer keeps the coins for the first rooms.
    Tutorial::getInstance().goOnFrom(last_step);
    // No coins, but the gems are still there, so the question shows what is missing. For the rune
    // below it is the gems that are gone, and that line has to stay hidden.
    give(Count::money, -held(Count::money));
    openMenu(device_tab);
    tapCard(0);
    ASSERT_TRUE(isOpen(DialogId::question));
    EXPECT_TRUE(scene().find("missing")->visible());
    // Closes the question without an answer, so nothing is bought.
    DialogManager::getInstance().closeDirectly(DialogId::question);

    const auto gems = held(Count::gems);
    give(Count::gems, -gems);
    openMenu(rune_tab);
    tapCard(0);
    ASSERT_TRUE(isOpen(DialogId::question));
    EXPECT_FALSE(scene().find("missing")->visible());
    DialogManager::getInstance().closeDirectly(DialogId::question);

    // With enough gems, the tap on a rune doesn't open the question: the menu stays and shows
    // choices, and the press on the first of them spends the gems.
    give(Count::gems, gems);
    openMenu(rune_tab);
    tapCard(0);
    EXPECT_TRUE(isOpen(DialogId::build_menu));
    ASSERT_TRUE(scene().find("choices"));
    // A copy from before the purchase, to compare with the list afterwards.
    const auto known = RecentRuneRecord::getInstance().list();
    press(static_cast<Button&>(*scene().find("choices")->children().front()));
    settle();
    EXPECT_FALSE(isOpen(DialogId::build_menu));
    EXPECT_LT(held(Count::gems), gems);
    EXPECT_NE(RecentRuneRecord::getInstance().list(), known) << "what was used is offered first";
}

TEST_F(RoomWindows, WhatBringsPatientsSaysWhenNobodyMayComeAnyMore) {
    constexpr int still_today = 609105, rune = perk::time_between_patients.booster;
    show(DialogId::build_menu, 5);
    // Set on the client alone, so that no more patients may come today. The message must then have
    // a second line with that number, below the description of the rune.
    app().record<PatientLimit>().left = 0;
    useRune(widget<engine::Panel>(scene(), "strip"), rune);
    EXPECT_EQ(widget<engine::Label>(scene(), "message").text(),
              std::string(getlang(RuneRow::get(rune)->desc)) + "\n" + fillText(still_today, 0));
}

TEST_F(RoomWindows, AnUpgradeFollowsTheJobThatWasEndedForIt) {
    give(Count::level, 9);
    give(Count::gems, 100);
    const std::string desk = build(99, {20, 30}, Side::none);
    // Long enough for the desk to be finished, so that the builder is free for the next room.
    play(12);
    readNews();
    const std::string other = build(100, {30, 40}, Side::front);
    // The test needs the builder to be at work; otherwise the upgrade would start without asking.
    ASSERT_EQ(status(other), RoomStatus::building);

    show(DialogId::room_upgrade, RoomDialogTarget{desk, rooms().find(desk)->view().look()});
    click("confirm");
    // Confirming changes nothing yet, as the question about the other job comes first.
    EXPECT_EQ(status(desk), RoomStatus::active);
    ASSERT_TRUE(isOpen(DialogId::question));
    play(0.5);
    click("pay");
    EXPECT_TRUE(until([&] { return status(desk) == RoomStatus::upgrading; }));
    // Paying ends the other job, and the upgrade then goes on by itself, without a second
    // "confirm" and without the speed-up window.
    EXPECT_EQ(status(other), RoomStatus::active);
    EXPECT_FALSE(isOpen(DialogId::speed_up));
}

TEST_F(RoomWindows, AnUpgradeIsOfferedAsSoonAsTheLevelIsReached) {
    const std::string desk = build(99, {20, 30}, Side::none);
    play(12);
    readNews();
    show(DialogId::room_upgrade, RoomDialogTarget{desk, rooms().find(desk)->view().look()});
    EXPECT_FALSE(widget<Button>(scene(), "confirm").enabled());
    // The window stays open meanwhile, so its button has to follow the new level without being
    // opened again.
    give(Count::level, 9);
    EXPECT_TRUE(widget<Button>(scene(), "confirm").enabled());
}

TEST_F(RoomWindows, AnUpgradeWarnsWhenNoOtherRoomServesMeanwhile) {
    constexpr int carousel_desk = 95;
    // Opens the upgrade window of a room, notes whether the warning shows, and closes it again, so
    // that it can be asked for one room after the other.
    const auto warns = [&](const std::string& room) {
        show(DialogId::room_upgrade, RoomDialogTarget{room, rooms().find(room)->view().look()});
        const bool warned = scene().find("only")->visible();
        closeWindow(DialogId::room_upgrade);
        settle();
        return warned;
    };
    give(Count::level, 9);
    const std::string desk = build(99, {20, 30}, Side::none);
    play(12);
    EXPECT_TRUE(warns(desk));
    const std::string from_shop = build(99, {20, 38}, Side::none);
    play(12);
    // The second desk is built as type 99 and turned into type 95 in the database; the client
    // learns of it by closing and opening. Its id is text in the game and a number in the table.
    player().database.run("UPDATE room SET type = ? WHERE id = ?", carousel_desk, std::stoll(from_shop));
    close();
    open();
    ASSERT_EQ(rooms().find(from_shop)->getRoomType(), carousel_desk);
    // Two different types that do the same work: each desk can stand in for the other, so neither
    // window warns any more.
    EXPECT_FALSE(warns(from_shop));
    EXPECT_FALSE(warns(desk));

    constexpr int for_nothing = 697930;
    rooms().find(from_shop)->view().pressed(RoomButton::move);
    play(1);
    // A room can be removed only from the hand, so it is picked up with move first. The message
    // must be the one for this type, with its name filled in.
    inHand().pressed(RoomButton::remove);
    settle();
    EXPECT_EQ(widget<engine::Label>(scene(), "message").text(),
              fillText(for_nothing, getlang(RoomTypeRow::get(carousel_desk)->name)));
}

// Nobody is told to build once more what is on its way.
TEST_F(RoomWindows, WhoeverTakesInPatientsReadsThatTheirRoomIsBeingBuilt) {
    constexpr int flu = 200006, not_built = 676350, is_being_built = 630512;
    EXPECT_EQ(obstacleToCure(flu), fillText(not_built, getlang(RoomTypeRow::get(100)->name)));
    build(100, {20, 30}, Side::front);
    // No time has passed since build(), so the room is still under construction, and the text
    // changes from the name of the missing room to the news that it is on its way.
    EXPECT_EQ(obstacleToCure(flu), getlang(is_being_built));
    EXPECT_EQ(lackText(100, RoomLack::room), getlang(is_being_built)) << "so does whoever taps a patient";
}

// What the report board advises can be done.
TEST_F(RoomWindows, ACureThatFellShortLeadsToAnUpgradeOrElseToTheStaff) {
    constexpr int pharmacy = 200;
    // The first disease that is healed in the pharmacy; the test depends on there being one.
    const int disease = std::ranges::find(DiseaseRow::all(), pharmacy, &DiseaseRow::heal)->id;
    const auto follow = [&] {
        // remedyFor() hands back a function, and the second pair of brackets calls it. Where there
        // is nothing to do it tests as false, so it may be called like this only when a remedy is
        // expected.
        remedyFor(LeaveReason::failed_cure, 0, disease)();
        settle();
    };
    const std::string room = build(pharmacy, {20, 30}, Side::front);
    play(12);
    readNews();
    follow();
    EXPECT_TRUE(isOpen(DialogId::staff)) << "the next room level needs another hospital level";
    closeWindow(DialogId::staff);
    // Now the next room level can be had, and the same advice leads to the upgrade instead of the
    // staff.
    give(Count::level, 9);
    readNews();
    follow();
    ASSERT_TRUE(isOpen(DialogId::room_upgrade));

    click("confirm");
    ASSERT_TRUE(until([&] { return status(room) == RoomStatus::upgrading; }));
    follow();
    EXPECT_TRUE(isOpen(DialogId::staff)) << "the builders are at it";
    closeWindow(DialogId::staff);
    settle();
    leadToQuest(DailyKind::better_rooms);
    settle();
    // The only room is already being upgraded, so the quest must not open the buttons of that
    // room; "wallpaper" is one of them.
    EXPECT_FALSE(scene().find("wallpaper")) << "its buttons, as if it could be upgraded now";
}

// Without it, nobody would come in.
TEST_F(RoomWindows, TheQuestForBetterRoomsLeadsToTheOnlyReceptionLast) {
    constexpr int desk = 99, pharmacy = 200;
    const std::string reception = build(desk, {20, 30}, Side::none);
    play(12);
    const std::string other = build(pharmacy, {30, 40}, Side::front);
    play(12);
    give(Count::level, 9);
    readNews();
    leadToQuest(DailyKind::better_rooms);
    // Time for the map to travel to the room it was led to.
    play(2);
    const auto farFrom = [this](const std::string& room) {
        return engine::distance(MapMgr::getInstance().middle(), rooms().find(room)->view().position());
    };
    // The quest names no room to the test, so the map tells: its middle must lie nearer to the
    // pharmacy than to the reception.
    EXPECT_LT(farFrom(other), farFrom(reception));
}

TEST_F(RoomWindows, TheMapComesBackFromTheBuildingToWhichAQuestHasLed) {
    constexpr int to_wheel = 10, last_step = 70029;
    const MapMgr& map = MapMgr::getInstance();
    Tutorial::getInstance().goOnFrom(last_step);
    readNews();
    // A copy that stays put, while map refers to the living one and moves on.
    const engine::Point before = map.middle();
    DialogManager::getInstance().leadTo(to_wheel);
    play(10);
    // Makes sure that the map did leave; without this, the check for the way back would also pass
    // if it had never moved.
    EXPECT_GT(engine::distance(map.middle(), before), 100);
    closeWindow(DialogId::lucky_wheel);
    play(3);
    EXPECT_LT(engine::distance(map.middle(), before), 2);
}

TEST_F(RoomWindows, EachWayLeadsToThePageThatItNames) {
    const auto healedIn = [](int room) {
        return std::ranges::find(DiseaseRow::all(), room, &DiseaseRow::heal)->id;
    };
    const auto remedy = [](LeaveReason why, int room = 0, int disease = 0) {
        // The advice is looked up when the row is followed, not when the table is built. The
        // values are copied because the parameters are gone by then.
        return [=] { remedyFor(why, room, disease)(); };
    };
    const auto quest = [](int way) { return [way] { DialogManager::getInstance().leadTo(way); }; };
    // Goes by way of the guide: shows its page for a status and presses "go" there.
    const auto sign = [this](int status) {
        return [this, status] {
            show(DialogId::guide, status);
            press("go");
        };
    };
    constexpr int needs_nurses = 200, needs_doctors = 202, desk = 99, general_practice = 100;
    constexpr int tired = 700, cold = 800, in_danger = 808;
    // Each row holds words for a failure, the way to follow, the window it must open and the
    // button of the page that must be on show. The same reason can lead to different pages:
    // no_staff at the desk (99) opens tab2, in the general practice (100) tab1.
    const struct {
        const char* words;
        std::function<void()> follow;
        int dialog;
        const char* page;
    } ways[] = {
        {"nobody at the desk", remedy(LeaveReason::no_staff, desk), DialogId::recruit, "tab2"},
        {"nobody in the practice", remedy(LeaveReason::no_staff, general_practice), DialogId::recruit,
         "tab1"},
        {"dirty floors", remedy(LeaveReason::litter), DialogId::recruit, "tab3"},
        {"quest for nurses", quest(2), DialogId::recruit, "tab2"},
        {"better nurses", remedy(LeaveReason::failed_cure, 0, healedIn(needs_nurses)), DialogId::staff,
         "tab2"},
        {"better doctors", remedy(LeaveReason::failed_cure, 0, healedIn(needs_doctors)), DialogId::staff,
         "tab1"},
        {"quicker nurses", remedy(LeaveReason::treatment, desk), DialogId::staff, "tab2"},
        {"the best doctor", sign(in_danger), DialogId::staff, "tab1"},
        {"a lounge", sign(tired), DialogId::build_menu, "tab3"},
        {"heaters", sign(cold), DialogId::build_menu, "tab4"},
        {"plants", remedy(LeaveReason::plants), DialogId::build_menu, "tab4"},
        {"quest for a cure", quest(1), DialogId::build_menu, "tab2"},
        {"quest for a diagnosis", quest(4), DialogId::build_menu, "tab1"},
        {"quest for boosters", quest(5), DialogId::build_menu, "tab5"},
    };
    for (const auto& way : ways) {
        way.follow();
        settle();
        ASSERT_TRUE(isOpen(way.dialog)) << way.words;
        EXPECT_FALSE(widget<Button>(scene(), way.page).enabled())
            << way.words << ": the page on show can't be chosen";
        // Closed before the next row, which may lead to the same window and would else find it
        // open already.
        closeWindow(way.dialog);
        settle();
    }
}

TEST_F(RoomWindows, TheBoardAsksOnlyForWhatCanBeHadAndIsntThereYet) {
    constexpr int flu = 200006, general_practice = 100, pharmacy = 200;
    constexpr int not_built = 676350, is_there_now = 676683, build_a_pod = 606476, death_follows = 699060;
    const auto says = [](LeaveReason why) { return adviceText(why, 0, flu); };
    EXPECT_EQ(says(LeaveReason::no_room),
              fillText(not_built, getlang(RoomTypeRow::get(general_practice)->name)));
    build(general_practice, {20, 30}, Side::front);
    // Lets the first room be finished before the second is begun.
    play(25);
    readNews();
    build(pharmacy, {30, 40}, Side::front);
    play(25);
    // Both the practice and the pharmacy stand now, so the board has nothing left to ask for and
    // offers no way to follow.
    EXPECT_EQ(says(LeaveReason::no_room), getlang(is_there_now));
    EXPECT_FALSE(remedyFor(LeaveReason::no_room, 0, flu));

    EXPECT_EQ(says(LeaveReason::death), getlang(death_follows)) << "the pod opens at a later level";
    EXPECT_FALSE(remedyFor(LeaveReason::death, 0, flu));
    // High enough for the pod, so the same reason now gives advice that can be followed.
    give(Count::level, 40);
    readNews();
    EXPECT_EQ(says(LeaveReason::death), getlang(build_a_pod));
    EXPECT_EQ(roomToBuild(LeaveReason::death, 0, flu), rescuer_room);
    // The room depends on the reason and not on the disease alone: the same flu asks for
    // rescuer_room after a death and for care_room when time ran out.
    EXPECT_EQ(roomToBuild(LeaveReason::no_time, 0, flu), care_room);
}

// A second one would cost as much again.
TEST_F(RoomWindows, AMissingRoomThatIsInStorageLeadsThere) {
    constexpr int flu = 200006, general_practice = 100;
    const std::string room = build(general_practice, {20, 30}, Side::front);
    play(25);
    const auto follow = [&] {
        remedyFor(LeaveReason::no_room, 0, flu)();
        settle();
    };
    rooms().find(room)->view().pressed(RoomButton::move);
    play(1);
    inHand().pressed(RoomButton::store);
    // The room is in storage only once this list has it; the advice given earlier could still be
    // the one to build.
    ASSERT_TRUE(until([&] { return !rooms().getStoredBuildings().empty(); }));
    follow();
    EXPECT_TRUE(isOpen(DialogId::warehouse));
}

// Two upgrades are wanted while there are coins for one: the second one asks again when its room is empty.
TEST_F(RoomWindows, AnUpgradeAsksBeforeItTakesGems) {
    give(Count::level, 9);
    const std::string desk = build(99, {20, 30}, Side::none);
    play(12);
    readNews();
    give(Count::money, -held(Count::money));
    const auto gems = held(Count::gems);
    // Called directly, as happens when the room has emptied. The coins are gone by now, so it must
    // ask before it touches the gems.
    rooms().find(desk)->readyToUpgrade();
    settle();
    EXPECT_EQ(status(desk), RoomStatus::active);
    ASSERT_TRUE(isOpen(DialogId::question));
    EXPECT_EQ(held(Count::gems), gems);
    click("pay");
    // A countdown above 0 shows that the upgrade has really begun.
    EXPECT_TRUE(until([&] { return rooms().getCD(desk) > 0; }));
    EXPECT_LT(held(Count::gems), gems);
}

// Gems would free a builder, and the player would read only then that the room itself is too dear.
TEST_F(RoomWindows, ABuilderIsOfferedOnlyToWhoCanPayForTheRoomAsWell) {
    constexpr int last_step = 70029;
    Tutorial::getInstance().goOnFrom(last_step);
    // Keeps the builder busy, so that the next room raises the question of freeing one.
    build(100, {20, 30}, Side::front);
    rooms().createRoom(101);
    settle();
    ASSERT_TRUE(isOpen(DialogId::question));
    EXPECT_TRUE(scene().find("pay")->visible());
    DialogManager::getInstance().closeDirectly(DialogId::question);
    give(Count::money, -held(Count::money));
    // Leaves exactly the price of ending the busy job and no coins. The builder could be paid, but
    // then nothing would be left for the room, so "pay" must be hidden. The job has to be still
    // running here, or there would be no busy room to ask for its price.
    give(Count::gems, Builders::getInstance().getBusyRoom()->price - held(Count::gems));
    // Far from where there is room for it.
    auto& map = MapMgr::getInstance();
    map.moveToFocus({});
    play(2);
    const engine::Point looked_at = map.middle();
    rooms().createRoom(101);
    play(2);
    ASSERT_TRUE(isOpen(DialogId::question));
    EXPECT_FALSE(scene().find("pay")->visible());
    // Compared exactly: the map must not stir, not even a little.
    EXPECT_EQ(map.middle(), looked_at) << "the player stays where they are";
}

// The builder went to work elsewhere while the room emptied.
TEST_F(RoomWindows, AnUpgradeAsksAgainForABuilder) {
    give(Count::level, 9);
    const std::string desk = build(99, {20, 30}, Side::none);
    play(12);
    readNews();
    // Takes the builder before the desk is ready, so the desk has to stay active and ask.
    build(100, {30, 40}, Side::front);
    rooms().find(desk)->readyToUpgrade();
    settle();
    EXPECT_EQ(status(desk), RoomStatus::active);
    EXPECT_TRUE(isOpen(DialogId::question));
}

TEST_F(RoomWindows, ABookEndsACountdown) {
    give(Count::small_speed_ups, 1);
    const std::string room = build(100, {20, 30}, Side::front);
    rooms().find(room)->onHurry();
    settle();
    // None of the large kind was given, so its button is off while the small one can be used.
    EXPECT_FALSE(widget<Button>(part("large"), "use").enabled());
    press(widget<Button>(part("small"), "use"));
    EXPECT_TRUE(until([&] { return rooms().getCD(room) == 0; }));
    // Time for the finished room to be reported and for the window to close by itself.
    play(2 + late_);
    EXPECT_EQ(status(room), RoomStatus::active);
    EXPECT_FALSE(isOpen(DialogId::speed_up));
    EXPECT_EQ(held(Count::small_speed_ups), 0);
}

TEST_F(RoomWindows, TheWarehouseGrowsAndGivesBack) {
    const std::string desk = build(99, {20, 30}, Side::none);
    play(12);
    readNews();
    rooms().find(desk)->view().pressed(RoomButton::move);
    rooms().find(desk)->view().pressed(RoomButton::store);
    ASSERT_TRUE(until([&] { return rooms().getStoredBuildings().contains(desk); }));

    auto& places = Warehouse::getInstance();
    // One room lies in storage and one place is left. Buying must turn this into 2.
    EXPECT_EQ(places.getRemainingSpace(), 1);
    show(DialogId::warehouse);
    const auto gems = held(Count::gems);
    give(Count::gems, -gems);
    click("buy");
    ASSERT_TRUE(isOpen(DialogId::question)) << "nobody is asked twice about what they can't pay";
    DialogManager::getInstance().closeDirectly(DialogId::question);
    // The refusal leaves the button usable, so that gems that arrive later can be spent without
    // opening the window again.
    EXPECT_TRUE(widget<Button>(scene(), "buy").enabled()) << "there may be enough later";
    give(Count::gems, gems);
    click("buy");
    // With enough gems, the first press takes nothing. The second one, half a second later, buys
    // the place for 20.
    EXPECT_EQ(held(Count::gems), gems);
    play(0.5);
    click("buy");
    EXPECT_TRUE(until([&] { return places.getRemainingSpace() == 2; }));
    EXPECT_EQ(held(Count::gems), gems - 20);
    // The card of a new patient may lie on the screen, and tells of a thing too.
    press(widget<Button>(*scene().find("pages"), "thing"));
    settle();
    EXPECT_TRUE(rooms().isPlacing());
    EXPECT_FALSE(isOpen(DialogId::warehouse));

    // Patients who call for the room bring the player there as well.
    rooms().dropNew();
    auto& phone = PhoneCalls::getInstance();
    phone.add({.kind = PhoneCall::no_room, .room_type = 99, .model = 300000});
    // The call that was just added is the last in the list. It is about type 99, the type of the
    // desk in storage, so saying yes must put a room in the hand again.
    showDecision(phone.events().back().id);
    // At once: nobody really waits there, and the call would end.
    widget<Button>(scene(), "yes").click();
    settle();
    EXPECT_TRUE(rooms().isPlacing());
}

// One thumb rests on a kind of furniture while the other goes on to the rooms.
TEST_F(RoomWindows, ShowNoFurnitureAmongTheRooms) {
    openMenu(4);
    // Touches the middle of a button with the given finger, so that two presses can overlap, which
    // press() can't show.
    const auto touch = [](int finger, engine::Touch::Phase phase, const char* button) {
        const engine::Node& node = *find(button);
        engine::stage().touch(finger, phase, node.toScreen({node.size().width / 2, node.size().height / 2}));
    };
    touch(0, engine::Touch::Phase::began, "tab1");
    touch(1, engine::Touch::Phase::began, "sort6");
    // The first finger lifts and the menu turns to the rooms while the second still holds a
    // furniture button. When that one lifts too, its choice is out of date and must not fill the
    // strip.
    touch(0, engine::Touch::Phase::ended, "tab1");
    touch(1, engine::Touch::Phase::ended, "sort6");
    play(1);
    EXPECT_FALSE(find("sorts")->visible());
    // The strip must not end up empty either: the cards of the rooms are there.
    EXPECT_TRUE(find("strip")->find("card"));
}

}  // namespace
