/*
 * Takes a hospital through days with bills to pay, and through the window of its books, where
 * level, achievements and working rules are found. Changes are mostly made on the server's side,
 * then time is played until the game shows them. For bills the order matters: grow makes a
 * hospital that owes something, workADay earns fees and ends the day, and the calendar has to be
 * dealt with before the window for those who can't pay is expected.
 */
#include <algorithm>

#include "app/advisor/phone_calls.h"
#include "app/config/dialog_id.h"
#include "app/daily/daily_login.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/people/live_hospital.h"
#include "app/placing/hand.h"
#include "app/progress/achievements.h"
#include "app/progress/daily_bill.h"
#include "app/records/patient_limit.h"
#include "app/staff/staff_roster.h"
#include "app/views/attention.h"
#include "app/views/windows.h"
#include "building_game.h"
#include "data/lang.h"
#include "data/progress.h"
#include "data/staff.h"
#include "data/workplaces.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "hospital/hand.h"
#include "server/deeds.h"
#include "server/staff.h"
#include "ui/windows/dialog_manager.h"

namespace {

class Books : public BuildingGame {
 protected:
    using Count = server::Count;

    // A hospital that has to pay bills, after its first day, which is free. It can cure somebody: else it
    // would get coins for that.
    void grow(std::int64_t gems) {
        for (const int type : first_rooms) {
            player().database.run("INSERT INTO room (player, type, stored) VALUES (?, ?, 1)", player().id,
                                  type);
        }
        for (const int kind : {11000, 21000, 21001}) addMember(player(), *EmployeeRow::get(kind));
        give({{Count::level, 4}, {Count::gems, gems}});
        play(61);
    }
    // A day's work, and the night after it.
    void workADay(std::int64_t fees) {
        // The fees are noted before the clock moves, so they belong to the day that ends; 86400
        // seconds are one day. The deed itself brings no money: in the first test only the bill
        // changes what is held.
        did(player(), server::Deed::fee_earned, fees);
        server_.now += 86400;
        play(61);
    }
    void spendAll() {
        // Takes away exactly what is held, leaving 0. A failed ASSERT in a helper like this leaves
        // the helper alone; the test that called it runs on.
        ASSERT_TRUE(exchange(player(), {{Count::money, -held(Count::money)}}, server::Reason::granted));
    }
    // Somebody who waits is put down.
    static void arrange(const std::string& member) {
        // In the test of a room's own staff this tile lies beside {20, 30}, where the desk is
        // built, so whoever is put down here gets to work in it.
        arrangeMember(*OnShow::getInstance().own(), OnShow::getInstance().idOf(member), {21, 31});
    }
    static bool isOpen(int dialog) { return DialogManager::getInstance().isOpen(dialog); }
    // By itself, when nothing else lies over the hospital: what is on from that day, or the calendar, which
    // comes once more when the bill is late.
    bool comes(int dialog) {
        // Tries for up to 90 seconds, one at a time, and clears away what may lie in front. The
        // window that is looked for is spared, so asking for the calendar doesn't close it. A
        // false means it never opened in that time.
        for (int second = 0; second < 90 && !isOpen(dialog); ++second) {
            for (const int other : {DialogId::events, DialogId::daily_login}) {
                if (other != dialog && isOpen(other)) closeWindow(other);
            }
            // A new patient introduces itself.
            if (DialogManager::getInstance().card()) engine::closeFrontWindow();
            play(1);
        }
        return isOpen(dialog);
    }
    // The day's present comes first.
    void leaveCalendar() {
        ASSERT_TRUE(comes(DialogId::daily_login));
        EXPECT_FALSE(isOpen(DialogId::out_of_money));
        closeWindow(DialogId::daily_login);
    }
};

TEST_F(Books, TheDailyBillIsPaidAndWaitsOnThePhone) {
    grow(0);
    const auto before = held(Count::money);
    workADay(20000);
    const auto& calls = PhoneCalls::getInstance().events();
    // Counts in the live list of calls at each use, so the same lambda can be waited on and
    // checked again later.
    const auto bills = [&] { return std::ranges::count(calls, PhoneCall::bill, &PhoneCall::kind); };
    ASSERT_TRUE(until([&] { return bills() == 1; }));
    // A bill is 15 percent of the day's fees: 20000 make 3000, and the 10000 of the next day make
    // 1500, so 4500 are gone after both.
    EXPECT_EQ(held(Count::money), before - 3000);
    workADay(10000);
    ASSERT_TRUE(until([&] { return held(Count::money) == before - 4500; }));
    EXPECT_EQ(bills(), 1) << "two bills are read together";

    // Reading takes the call off the list and opens the bill, which shows both days. The last
    // entry of each day is its sum: 1500 for today, 3000 for yesterday.
    PhoneCalls::getInstance().readBill(std::ranges::find(calls, PhoneCall::bill, &PhoneCall::kind)->id);
    ASSERT_TRUE(until([] { return isOpen(DialogId::bill); }));
    EXPECT_EQ(bills(), 0);
    const DailyBill& bill = DailyBill::getInstance();
    EXPECT_EQ(bill.today()->back(), 1500);
    EXPECT_EQ(bill.yesterday()->back(), 3000);

    // Mostly it comes while the hospital loads.
    did(player(), server::Deed::fee_earned, 10000);
    close();
    // The day ends while the game is closed, so the call has to come from loading and not from a
    // message to a running game.
    server_.now += 86400;
    open();
    EXPECT_TRUE(until([] {
        return std::ranges::count(PhoneCalls::getInstance().events(), PhoneCall::bill, &PhoneCall::kind) == 1;
    }));
}

TEST_F(Books, WhoCantPayFindsThreeWaysOut) {
    // Young hospitals can always pay.
    give({{Count::level, 15}});
    grow(100);
    const auto gems = held(Count::gems);
    spendAll();
    workADay(20000);
    ASSERT_TRUE(comes(DialogId::daily_login));
    // With nothing in hand, 3000 are owed. The present brings 5000, the bill is paid from it
    // without being asked for, and 2000 stay.
    DailyLogin::getInstance().take(1);
    ASSERT_TRUE(until([&] { return held(Count::money) == 2000; })) << "a present of 5000 pays 3000";
    closeWindow(DialogId::daily_login);
    play(5);
    EXPECT_FALSE(isOpen(DialogId::out_of_money));

    spendAll();
    workADay(20000);
    leaveCalendar();
    ASSERT_TRUE(comes(DialogId::out_of_money));
    // Somebody new waits in the middle of the screen, to be placed.
    const auto& members = StaffRoster::getInstance().getMembers();
    // Searches the roster anew at each call, because she isn't in it until the server's news has
    // arrived; an iterator taken earlier would still point to the end.
    const auto anna = [&] {
        return std::ranges::find_if(members, [](const auto& one) { return one.second.kind->id == 21009; });
    };
    addMember(player(), *EmployeeRow::get(21009));
    ASSERT_TRUE(until([&] { return anna() != members.end(); }));
    play(2);
    readNews();
    ASSERT_TRUE(Hand::getInstance().isSomebodyWaiting());
    // The window is open all this time but hides while somebody waits to be placed. Only after she
    // is put down can its buttons be pressed.
    EXPECT_FALSE(find("pay")->shown());
    EXPECT_FALSE(Attention::getInstance().mayBeCovered()) << "nor does anything else lie over her";
    arrange(anna()->first);
    play(1);
    press("support");
    ASSERT_TRUE(until([&] { return held(Count::supports_used) == 1; }));
    EXPECT_FALSE(isOpen(DialogId::out_of_money));

    workADay(20000);
    leaveCalendar();
    ASSERT_TRUE(comes(DialogId::out_of_money));
    EXPECT_EQ(DailyBill::supportsLeft(), 4);
    press("pay");
    ASSERT_TRUE(until([&] { return held(Count::gems) == gems - 30; }));

    // 100 coins are too few for a bill of 3000, and nothing is taken in part: they are still there
    // after the restart and after the first tap on bust.
    give({{Count::money, 100}});
    workADay(20000);
    leaveCalendar();
    ASSERT_TRUE(comes(DialogId::out_of_money));
    close();
    open();
    ASSERT_TRUE(comes(DialogId::out_of_money)) << "leaving is no way out";
    press("bust");
    play(1);
    EXPECT_EQ(held(Count::money), 100) << "a single tap only asks";
    press("bust");
    // The second tap gives up the hospital's money, and the game loads again. Two minutes of play
    // then show that the debt is gone with it.
    loadAnew();
    EXPECT_EQ(held(Count::money), 0);
    play(120);
    EXPECT_FALSE(isOpen(DialogId::out_of_money)) << "nothing is owed any more";
}

TEST_F(Books, TheLastLevelPromisesNoOther) {
    const auto& levels = HospitalLevelRow::all();
    // What is given is added to the level the player has. A new one starts at 1, so one less than
    // the last id lands exactly on the last level.
    give({{Count::level, levels.back().id - 1}});
    ASSERT_TRUE(until([&] { return HospitalInfo::getInstance().getLevel() == levels.back().id; }));
    DialogManager::getInstance().showWindow(DialogId::hospital_books, true);
    constexpr int top = 631511;
    // Where a fraction of the experience would stand, the label holds the text for the top level.
    EXPECT_EQ(engine::widget<engine::Label>(*find("experience"), "fraction").text(), getlang(top));
}

TEST_F(Books, AchievementsOfSeasonsAreThereForWhoHasntBegunWithThem) {
    constexpr int album = 5, a_whole_pass = 2011;
    const auto list = Achievements::getInstance().listOf(album);
    // Counting to exactly 1 also catches a record that is listed twice.
    EXPECT_EQ(1, std::ranges::count(list, a_whole_pass, &AchievementRecord::id));
}

TEST_F(Books, HowTheHospitalIsRunIsSavedAndHolds) {
    DialogManager::getInstance().showWindow(DialogId::hospital_books, true);
    for (const char* button : {"tab4", "speed7", "rest2", "save"}) press(button);
    ASSERT_TRUE(until([] { return !isOpen(DialogId::hospital_books); }));
    play(1);
    const auto& conditions = OnShow::getInstance().hospital()->conditions;
    // Read from the hospital that is running, not from the window, so it shows that the saved
    // choice has taken hold.
    EXPECT_EQ(conditions.flow, -1) << "nobody is let in";
    EXPECT_EQ(conditions.resetHp, 60);
}

TEST_F(Books, ARoomKeepsItsOwnStaff) {
    give({{Count::level, 4}});
    const std::string desk = build(99, {20, 30}, Side::none);
    play(20);
    ASSERT_TRUE(until([&] { return status(desk) == RoomStatus::active; }));
    constexpr int anna = 21009, zoe = 22005;
    // Waits for the roster to grow and then looks for the kind, which is enough as each kind is
    // hired once here. The id is returned as a string of its own, independent of the roster.
    const auto employ = [&](int kind) {
        const auto& members = StaffRoster::getInstance().getMembers();
        const auto before = members.size();
        give({{server::item(kind), 1}});
        EXPECT_TRUE(until([&] { return members.size() > before; }));
        return std::ranges::find_if(members, [&](const auto& one) { return one.second.kind->id == kind; })
            ->first;
    };
    const auto work = [&](const std::string& member) {
        // A member is picked up before being put down, as a player would do it.
        LiveHospital::getInstance().startDrag(member);
        arrange(member);
        play(3);
    };
    const std::string first = employ(anna), second = employ(zoe);
    work(first);
    readNews();
    DialogManager::getInstance().showWindow(DialogId::hospital_books, true);
    for (const char* button : {"tab4", "stay2", "save"}) press(button);
    ASSERT_TRUE(until([] { return !isOpen(DialogId::hospital_books); }));
    play(2);
    // Goes from the room's text id to its number and to the member linked with it on every call.
    // After close and open the hospital is another object, so nothing may be kept from before.
    const auto keptBy = [&] {
        const hospital::Id room = OnShow::getInstance().rooms.idOf(desk);
        return OnShow::getInstance().textOf(OnShow::getInstance().hospital()->rooms.find(room)->linked);
    };
    EXPECT_EQ(keptBy(), first);
    work(second);
    // As soon as nobody is served.
    for (int seconds = 0; seconds < 60 && keptBy() != second; ++seconds) play(1);
    EXPECT_EQ(keptBy(), second) << "the player has put somebody else there";
    close();
    open();
    play(2);
    EXPECT_EQ(keptBy(), second);
}

}  // namespace
