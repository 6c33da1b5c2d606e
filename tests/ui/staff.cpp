/*
 * Plays the staff windows against a server in the same process: hiring, dismissing, raises, gear,
 * names, study, skills, sleep and officers. Members are mostly employed as gifts from the server;
 * then a window is opened on one of them and its buttons are pressed. Results are checked in the
 * client's roster and, where it matters, in the server's own records. Many steps depend on the one
 * before having been answered, so until() or awaitAnswers() stands between them.
 */
#include <algorithm>
#include <string>
#include <vector>

#include "app/agreement.h"
#include "app/config/dialog_id.h"
#include "app/facilities/dorm_mgr.h"
#include "app/life/on_show.h"
#include "app/prices/paying.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/staff/gear_bag.h"
#include "app/staff/staff_roster.h"
#include "app/things/belongings.h"
#include "app/views/staff_views.h"
#include "app/views/windows.h"
#include "app/visits/visit_mgr.h"
#include "data/perks.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"
#include "hospital_game.h"
#include "net/interfaces/tutorial.h"
#include "server/staff.h"
#include "ui/dormitory/dorm_item.h"
#include "ui/staff/recruit_view.h"
#include "ui/staff/staff_facts.h"
#include "ui/things/bag_facts.h"
#include "ui/windows/dialog_manager.h"

namespace {

using server::item;

// Helpers that reach the client's roster and find widgets by name anywhere in the scene. What the
// server knows is asked through player() instead, so a test can compare both sides.
class StaffWindow : public HospitalGame {
 protected:
    static StaffRoster& staff() { return StaffRoster::getInstance(); }
    void grant(int thing, int number) { give({{item(thing), number}}); }
    // A member's kind is given like any other thing, by its number. The wait is for an exact size:
    // seven given to an empty roster must make seven. A failure leaves only this helper, not the
    // test.
    void employ(int kind, int number) {
        const auto before = staff().getMembers().size();
        grant(kind, number);
        ASSERT_TRUE(
            until([&] { return staff().getMembers().size() == before + static_cast<std::size_t>(number); }));
    }
    static engine::Node& scene() { return engine::stage().scene(); }
    static engine::Button& button(const std::string& name) {
        return engine::widget<engine::Button>(scene(), name);
    }
    // The only one, or the first, of the question on show.
    void answer() {
        // The cast is to a reference, so it throws if the first of the choices is no button.
        press(dynamic_cast<engine::Button&>(
            *engine::widget<engine::Panel>(scene(), "choices").children().front()));
    }
    static std::string text(const char* name) { return engine::widget<engine::Label>(scene(), name).text(); }
    static int rows() {
        int seen = 0;
        // A page has five rows, named member1 to member5, and those without a member are hidden.
        // Seven members thus fill one page and two rows of the next.
        for (int i = 1; i <= 5; ++i) seen += button("member" + std::to_string(i)).visible();
        return seen;
    }
    void open(const std::string& member) {
        openWindow(DialogId::staff, member);
        play(1);
    }
    // The first press asks and the second one dismisses. The half second between them is needed,
    // as a press that follows too quickly may not count.
    void dismissChosen() {
        press("dismiss");
        play(0.5);
        press("dismiss");
    }
};

TEST_F(StaffWindow, OpensOnAMemberAndTakesLeaveOfIt) {
    constexpr int doctor = 11000;
    employ(doctor, 7);
    open(staff().getMemberListByType(1).front()->id);
    EXPECT_FALSE(button("dismiss").enabled()) << "the tutorial needs everybody";
    // Level 2 brings the tutorial to its end, after which members may be dismissed. Other tests
    // raise the level for the same reason.
    give({{server::Count::level, 2}});
    ASSERT_TRUE(until([] { return !interfaces::tutorialRuns(); }));
    const auto list = staff().getMemberListByType(1);
    // The ids are copied as text, so that they can still be looked up when the member is gone.
    // Index 5 is the sixth doctor, who is alone on the second page once the last has left.
    const std::string last = list.back()->id, before = list[5]->id;
    open(last);
    EXPECT_EQ(text("page"), "2/2");
    EXPECT_EQ(rows(), 2);

    press("dismiss");
    play(0.5);
    EXPECT_EQ(rows(), 2) << "the first tap only asks";
    press("dismiss");
    // Read without waiting: the window drops the row at once, before the server has answered. The
    // roster and the server's count of 6 are checked after that.
    EXPECT_EQ(rows(), 1);
    ASSERT_TRUE(until([&] { return !staff().find(last); }));
    EXPECT_EQ(server::staffSize(player()), 6);

    // Whom the server doesn't let go is back at once.
    player().database.run("DELETE FROM member WHERE id = ?", std::stoll(before));
    dismissChosen();
    EXPECT_EQ(text("page"), "1/1");
    EXPECT_TRUE(until([] { return text("page") == "1/2"; }));
    EXPECT_TRUE(staff().find(before));
}

TEST_F(StaffWindow, ANewcomerWhoWantsOnlyDoctorsKeepsTheCoinsForTheFirstRooms) {
    // Tries to hire every doctor on the list, one after the other. Each attempt is answered before
    // the next, so each decision sees the coins that are really left.
    for (const EmployeeRow* const doctor : staff().getRecruitListByType(1)) {
        hire(*doctor);
        play(0.5);
        awaitAnswers();
    }
    // 19000 for the rooms and 7000 for two nurses: 26000 coins must remain, however many doctors
    // were asked for.
    constexpr int rooms = 3000 + 6000 + 10000, nurses = 2 * 3500;
    EXPECT_GE(server::held(player(), server::Count::money), rooms + nurses);
    EXPECT_GT(staff().getMembers().size(), 1U) << "some can be spared";
}

TEST_F(StaffWindow, WhoeverHasGivenUpAllRoomsKeepsTheCoinsForTheNextCure) {
    using server::Count;
    constexpr int rooms = 3000 + 6000 + 10000, doctor = 3000;
    // Giving the difference to what is held sets the purse to exactly 31000, also when the
    // difference is negative. With 19000 for rooms and 3000 for a doctor to be kept, at most 9000
    // may be spent.
    give({{Count::level, 11}, {Count::money, 31000 - held(Count::money)}});
    ASSERT_TRUE(until([] { return !interfaces::tutorialRuns(); }));
    // The best of those who look for work would take nearly all.
    const auto dear = std::ranges::find_if(EmployeeRow::all(), [](const EmployeeRow& kind) {
        return kind.tp == 2 && kind.star == 3 && looksForWork(kind);
    });
    // Entered as a candidate on the server too, so that a refusal can't come from the server not
    // knowing her.
    player().database.run("INSERT INTO candidate (player, kind) VALUES (?, ?)", player().id, dear->id);
    // The dear one goes first, while the purse is still full; after cheaper ones she would be out
    // of reach anyway. The search has to find somebody, as its result is used unchecked.
    std::vector<const EmployeeRow*> nurses = {&*dear};
    for (const EmployeeRow* const nurse : staff().getRecruitListByType(2)) nurses.push_back(nurse);
    for (const EmployeeRow* const nurse : nurses) {
        hire(*nurse);
        play(0.5);
        awaitAnswers();
    }
    EXPECT_GE(held(Count::money), rooms + doctor);
    EXPECT_GE(staff().getMembers().size(), 1U) << "one is needed";
}

TEST_F(StaffWindow, WhoeverCuresWithLaterRoomsMaySpendEverything) {
    using server::Count;
    constexpr int doctor = 11000, nurse = 21000, all = 31000;
    give({{Count::level, 11}, {Count::money, all - held(Count::money)}});
    ASSERT_TRUE(until([] { return !interfaces::tutorialRuns(); }));
    employ(doctor, 1);
    employ(nurse, 1);
    // Has the server give a room of this type and waits until the client counts it. The type
    // serves as the room's id as well, which is unique as long as each type is given once.
    const auto own = [this](int type) {
        player().send("room_gift_resp", {{"id", std::to_string(type)}, {"tp", type}});
        ASSERT_TRUE(until([type] { return RoomMgr::getInstance().getRoomCountByType(type) > 0; }));
    };
    for (const int type : {99, 101, 103}) own(type);
    EXPECT_FALSE(canSpare(all)) << "there are only desk and diagnosis";
    // The same sum is asked about before and after this room, so the room alone makes the
    // difference.
    own(202);
    EXPECT_TRUE(canSpare(all));
    // Back from a visit, before the rooms and the staff are there again.
    VisitMgr::getInstance().goBackCity();
    EXPECT_TRUE(canSpare(all));
}

TEST_F(StaffWindow, TheOnlyDoctorCanBePaidInGemsToo) {
    using server::Count;
    // The coins are set to exactly 5000, with plenty of gems beside them. There is a nurse and
    // there are rooms but no doctor, so the hire must lead to a question about payment and not
    // just end.
    give({{Count::level, 11}, {Count::gems, 1000}, {Count::money, 5000 - held(Count::money)}});
    ASSERT_TRUE(until([] { return !interfaces::tutorialRuns(); }));
    employ(21000, 1);
    for (const int type : {99, 100, 200}) {
        player().send("room_gift_resp", {{"id", std::to_string(type)}, {"tp", type}});
        ASSERT_TRUE(until([type] { return RoomMgr::getInstance().getRoomCountByType(type) > 0; }));
    }
    hire(*EmployeeRow::get(12000));
    play(0.5);
    EXPECT_TRUE(DialogManager::getInstance().isOpen(DialogId::question));
}

TEST_F(StaffWindow, ADoubleTapPaysForOneRise) {
    constexpr int doctor = 11000;
    employ(doctor, 1);
    give({{server::Count::level, 2}, {server::Count::money, 1'000'000}});
    ASSERT_TRUE(until([] { return !interfaces::tutorialRuns(); }));
    const std::string member = staff().getMemberListByType(1).front()->id;
    open(member);
    play(1);  // to read what it costs
    const int before = staff().find(member)->salary;
    const auto tapAndWait = [this](double seconds) {
        tap(button("raise"));
        play(seconds);
    };
    auto& on_show = OnShow::getInstance();
    // Set in the roster and in the hospital on show, so that both agree that there is room for a
    // raise. At full morale even the first tap would be held back.
    staff().find(member)->morale = on_show.own()->staff(on_show.idOf(member)).morale = 30;
    // Four taps in all. The second follows after 0.15 seconds and is ignored, so one raise is
    // paid. The third meets a member who is cheerful already and pays nothing, and the fourth,
    // made in spite of that, pays the second raise.
    tapAndWait(0.15);
    tapAndWait(1 + 2 * late_);
    EXPECT_EQ(staff().find(member)->salary, before + raisePrice());
    tapAndWait(1 + 2 * late_);
    EXPECT_EQ(staff().find(member)->salary, before + raisePrice()) << "nobody is more than cheerful";
    tapAndWait(1 + 2 * late_);
    EXPECT_EQ(staff().find(member)->salary, before + 2 * raisePrice()) << "but it can be meant";
}

TEST_F(StaffWindow, HiresNobodyWhoHasJustCome) {
    give({{server::Count::level, 2}, {server::Count::gems, 100}, {server::Count::money, 1'000'000}});
    ASSERT_TRUE(until([] { return !interfaces::tutorialRuns(); }));
    openWindow(DialogId::recruit);
    play(1 + late_);
    // The place on the screen is kept, not the button, because the list is about to change under
    // the finger.
    const engine::Point finger = button("hire").toScreen({10, 10});
    const auto before = staff().getMembers().size();
    const auto tapAndWait = [&] {
        tap(finger);
        awaitAnswers();
        play(1);
        return staff().getMembers().size();
    };
    bool are_new = false;
    const auto listening = staff().listed.listen([&] { are_new = true; });
    // The price is agreed to before the request goes out, as when a dormitory is unlocked.
    agreeTo({.gems = 20});
    ServerLink::getInstance().send("recruit_gold");
    ASSERT_TRUE(until([&] { return are_new; }));
    // This tap comes right after the new list and must hire nobody, even once all answers are in.
    // A second later the same tap on the same spot hires one.
    EXPECT_EQ(tapAndWait(), before);
    EXPECT_EQ(tapAndWait(), before + 1);
}

TEST_F(StaffWindow, ChoosesNobodyElseByItself) {
    employ(11000, 2);
    employ(21000, 1);
    const std::string second = staff().getMemberListByType(1).back()->id;
    open(second);
    // First the nurse changes, who isn't among the doctors on show, then the doctor in the row
    // above the chosen one. Either change updates the list, and the choice has to stay on the
    // second doctor.
    for (const int type : {2, 1}) {
        server::learnAnew(
            player(), *server::findMember(player(), staff().getMemberListByType(type).front()->id), {2, 0});
        ASSERT_TRUE(until([&] { return staff().getMemberListByType(type).front()->star == 2; }));
        EXPECT_TRUE(button("member1").enabled());
        // The chosen row is the one that can't be pressed, here and for the lines of a piece of
        // gear.
        EXPECT_FALSE(button("member2").enabled()) << "the chosen one";
    }
}

TEST_F(StaffWindow, DressesAndNames) {
    // Six nurses are one more than a page holds, so the one who can wear the boots is reached only
    // through "next".
    constexpr int nurse = 21000, boots = 63104, more_than_a_page = 6;
    employ(nurse, more_than_a_page);
    const std::string id = staff().getMembers().begin()->first;
    grant(boots, 1);
    ASSERT_TRUE(until([&] { return GearBag::getInstance().isMemberCanEquip(*staff().find(id)); }));
    openWindow(DialogId::staff);
    play(0.5);
    // The marks form a trail: from the doctors' tab to the nurses' tab, and from there to the next
    // page. No mark may point the wrong way.
    EXPECT_FALSE(button("tab1").find("new")->visible());
    EXPECT_TRUE(button("tab2").find("new")->visible()) << "one looks for the nurse among the doctors";
    press("tab2");
    EXPECT_TRUE(button("next").find("new")->visible()) << "one looks for the last nurse among the first";
    EXPECT_FALSE(button("previous").find("new")->visible());
    open(id);
    press("gear3");
    play(0.1);
    auto& pieces = engine::widget<engine::Node>(scene(), "pieces");
    press(engine::widget<engine::Button>(pieces, "piece"));
    // The buttons count from 1 and the list from 0, so "gear3" fills equip[2]. The wait is for the
    // server's answer, as the picker closes and the marks vanish only with it.
    ASSERT_TRUE(until([&] { return !staff().find(id)->equip[2].empty(); }));
    EXPECT_TRUE(until([] { return !scene().find("pieces"); })) << "the picker has done its work";
    EXPECT_FALSE(GearBag::getInstance().isMemberCanEquip(*staff().find(id)));
    for (const char* const way : {"tab2", "previous", "next"})
        EXPECT_FALSE(button(way).find("new")->visible()) << way;

    press("rename");
    play(0.1);
    auto& name = engine::widget<engine::TextField>(scene(), "new_name");
    // Emptied first, so that the typed letters alone make up the name.
    name.setText("");
    name.open();
    // Halfway through, it is a word that nobody may write.
    for (const char* const letter : {"N", "a", "z", "i", "f", "e"}) engine::keyboard().typed(letter);
    press("colour2");
    press("done");
    play(0.5);
    press("done");
    ASSERT_TRUE(until([&] { return staff().find(id)->rename == "Nazife"; }));
    // Read without a wait, so the colour must arrive no later than the name.
    EXPECT_EQ(staff().find(id)->color, 2);
}

TEST_F(StaffWindow, StudiesTheSameAgain) {
    constexpr int doctor = 11000, diagnosis = 100;
    employ(doctor, 1);
    // Set on the client only, which is enough to show that the window greets by the given name.
    staff().getMembers().begin()->second.rename = "Anna";
    // The result is made up by hand, without an hour of study. Its room type 100 must come back as
    // the button "trade100".
    openWindow(DialogId::study_over, StudyResult{.place = {staff().getMembers().begin()->first, "1"},
                                                 .room_type = diagnosis,
                                                 .seconds = 3600,
                                                 .speed = 1});
    play(0.5);
    EXPECT_TRUE(text("words").starts_with("Anna")) << text("words");
    press("again");
    play(0.5);
    EXPECT_TRUE(scene().find("chosen")->visible());
    // The button is disabled because that trade is already chosen, and the member is chosen too:
    // "again" repeats both.
    EXPECT_FALSE(button("trade100").enabled());
}

TEST_F(StaffWindow, ForgetsASkillThatIsTapped) {
    constexpr int specialist = 13000;
    employ(specialist, 1);
    const std::string id = staff().getMembers().begin()->first;
    openWindow(DialogId::member, id);
    play(0.5);
    press("skill1");
    play(0.1);
    press("forget");
    play(0.5);
    // This kind comes with one skill. It is still there after the first tap and gone after the
    // second, and the window closes along with it.
    EXPECT_EQ(staff().getOrderSkillList(id).size(), 1u) << "the first tap only asks";
    press("forget");
    EXPECT_TRUE(until([&] { return staff().getOrderSkillList(id).empty(); }));
    EXPECT_TRUE(until([] { return !DialogManager::getInstance().isOpen(DialogId::member); }));
}

TEST_F(StaffWindow, SleepsInADormitoryAndWakesWiser) {
    constexpr int nurse = 21000;
    employ(nurse, 1);
    const std::string id = staff().getMembers().begin()->first;
    grant(60000, dormitory_price);
    auto& dormitories = DormMgr::getInstance();
    // Tried before the purchase: a closed dormitory must turn the nurse away. The same call
    // succeeds once it is open.
    dormitories.dragRole(id, 1);
    EXPECT_TRUE(dormitories.getDormData(1).members.empty()) << "it is closed";
    agreeTo({.gems = dormitory_price});
    dormitories.unlock(1);
    ASSERT_TRUE(until([&] { return dormitories.isOpen(1); }));

    // As after the layout editor: the server is asked once more.
    dormitories.begin();
    // Called before the wait below, while the answer may still be on its way. In that moment the
    // dormitory must not pass for one that has yet to be bought.
    DormItems::offer(1);
    EXPECT_FALSE(find("ui/confirm_box.layout")) << "nobody pays for it twice";
    ASSERT_TRUE(until([&] { return dormitories.isOpen(1); }));

    dormitories.dragRole(id, 1);
    // Returns a reference into the hospital on show, so the test can set the value as well as read
    // it later.
    const auto energy = [&]() -> int& {
        return OnShow::getInstance().own()->staff(OnShow::getInstance().idOf(id)).hp;
    };
    energy() = 0;
    // Writing the field alone tells nobody. The event names the member whose values have changed,
    // so the server starts from zero as well.
    OnShow::getInstance().own()->tell(hospital::StaffValues{{OnShow::getInstance().idOf(id)}});
    play(120);
    ASSERT_EQ(dormitories.getDormData(1).members.size(), 1u);

    openWindow(DialogId::dormitory, 1);
    play(0.5);
    press("wake");
    // Experience comes with the server's answer. The energy is read right after it, on both sides
    // and without another wait.
    EXPECT_TRUE(until([&] { return staff().find(id)->exp > 0; }));
    EXPECT_GE(energy(), 19);
    EXPECT_GE(server::findMember(player(), id)->energy, 19) << "the game may end a moment later";
    EXPECT_TRUE(dormitories.getDormData(1).members.empty());
}

// Each event brings more of them, and nobody has to dismiss any.
TEST_F(StaffWindow, GrowsToHundredsWhomTheServerHearsOf) {
    constexpr int nurse = 21000;
    employ(nurse, 1);
    const auto who = OnShow::getInstance().idOf(staff().getMembers().begin()->first);
    // The round brackets matter: they make a list of 600 entries, all of them the same nurse. One
    // member is thus enough for a message of the size that hundreds would cause, and the
    // connection has to survive it.
    OnShow::getInstance().own()->tell(hospital::StaffValues{std::vector(600, who)});
    play(2);
    EXPECT_TRUE(ServerLink::getInstance().connected());
}

TEST_F(StaffWindow, PolishesWhatSomebodyWears) {
    constexpr int doctor = 11000, purple_tool = 63402, last_step = 70029;
    // A newcomer keeps the coins for the first rooms.
    Services::get<interfaces::Tutorial>()->goOnFrom(last_step);
    employ(doctor, 1);
    const std::string id = staff().getMembers().begin()->first;
    grant(purple_tool, 1);
    ASSERT_TRUE(until([&] { return GearBag::getInstance().isMemberCanEquip(*staff().find(id)); }));
    open(id);
    press("gear1");
    play(0.1);
    press(engine::widget<engine::Button>(engine::widget<engine::Node>(scene(), "pieces"), "piece"));
    ASSERT_TRUE(until([&] { return !staff().find(id)->equip[0].empty(); }));
    play(0.1);
    const std::string piece = staff().find(id)->equip[0];
    // Looks the piece up anew at each call and returns a copy, so a result that is kept doesn't
    // change with later polishing.
    const auto lines = [&] { return GearBag::getInstance().find(piece)->lines; };

    press("gear1");
    const auto words = [] { return engine::widget<engine::Label>(button("polish"), "words").text(); };
    // The first half must come first: button() can only be asked about a button that is in the
    // scene.
    const auto is_free = [] { return scene().find("polish") && !button("polish").find("price")->visible(); };
    ASSERT_TRUE(until(is_free));
    const auto before = held(server::Count::money);
    // The label on the button counts the free turns. A changed label shows that a turn has been
    // answered, and only then is the next one pressed.
    for (int times = 2; times > 0; --times) {
        press("polish");
        const std::string times_left = words();
        ASSERT_TRUE(until([&] { return words() != times_left; }));
        play(1);
    }
    EXPECT_EQ(held(server::Count::money), before) << "two a day are free";
    EXPECT_FALSE(is_free());
    EXPECT_TRUE(engine::widget<engine::Node>(scene(), "line1").find("before")->visible());
    press("polish");
    // The third turn of the day costs 1500 coins, and the sum must match exactly.
    ASSERT_TRUE(until([&] { return held(server::Count::money) == before - 1500; }));
    // Everything is settled before the next line is unlocked, so that no late answer changes the
    // window between its two taps.
    awaitAnswers();

    auto& second = engine::widget<engine::Node>(scene(), "line2");
    press(engine::widget<engine::Button>(second, "unlock"));
    play(0.5);
    EXPECT_EQ(lines().size(), 1u) << "the first tap only asks";
    press(engine::widget<engine::Button>(second, "unlock"));
    EXPECT_TRUE(until([&] { return lines().size() == 2; }));

    // Missing coins are made up for in gems: the chosen line stays the chosen one.
    play(1);
    // Kept to compare with after the next turn. The second line is the chosen one by then, so the
    // first must keep its value.
    const auto first = lines().front();
    awaitAnswers();
    // Leaves exactly 100 coins, fewer than the 1500 that a turn cost before, and enough gems to
    // make up for them.
    give({{server::Count::money, 100 - held(server::Count::money)}, {server::Count::gems, 500}});
    play(0.5 + late_);
    const auto gems = held(server::Count::gems);
    press("polish");
    ASSERT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::question); }));
    press("pay");
    ASSERT_TRUE(until([&] { return held(server::Count::gems) < gems; }));
    play(1);
    // Looked up again, as the window may have been filled anew after the payment.
    EXPECT_FALSE(
        engine::widget<engine::Button>(engine::widget<engine::Node>(scene(), "line2"), "open").enabled());
    EXPECT_EQ(lines().front().value, first.value);

    play(1);
    press("take_off");
    // Two things have to happen: the roster loses the piece, and the button goes with it.
    EXPECT_TRUE(until([&] { return staff().find(id)->equip[0].empty() && !scene().find("take_off"); }));
}

TEST_F(StaffWindow, AnOfficerIsHiredReadsAndWakesTheGear) {
    grant(60000, 2000);
    // The 40 crystals last until the gear's second level and no further, which the end of the
    // upgrades relies on. The books are for the reading after that.
    give({{server::Count::level, 9}, {server::Count::crystals, 40}, {item(60011), 20}});
    play(1);
    openWindow(DialogId::officer);
    play(0.5);
    press("officer40000");
    press("hire");
    play(0.3);
    answer();
    ASSERT_TRUE(until([] { return staff().getMembers().size() == 1; }));
    const std::string id = staff().getMembers().begin()->first;
    EXPECT_EQ(staff().find(id)->kind->id, 40000);

    readNews();
    open(id);
    press("own_gear");
    play(0.1);
    // Pressed twice, half a second apart, like a dismissal. Waking the gear takes it to level 1,
    // and each upgrade adds one.
    press("activate");
    play(0.5);
    press("activate");
    ASSERT_TRUE(until([&] { return staff().find(id)->gear_level == 1; }));
    play(0.5);
    answer();
    play(0.5);
    press("upgrade");
    play(0.3);
    answer();
    ASSERT_TRUE(until([&] { return staff().find(id)->gear_level == 2; }));
    press("upgrade");
    play(0.3);
    // There are no crystals left: some are on offer.
    answer();
    EXPECT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::offers); }));

    open(id);
    const auto exp = [&] { return staff().find(id)->exp; };
    // It may be enough for a star.
    const auto learned = [&] {
        long long all = exp();
        for (int star = 1; star < staff().find(id)->star; ++star) all += starRow(star).exp;
        return all;
    };
    const auto before = learned();
    // The booster runs before the book is opened, so the promise has to include it. It is still on
    // when the bag describes the same book.
    Belongings::getInstance().startBooster(perk::lessons.booster);
    ASSERT_TRUE(until([] { return Belongings::getInstance().isBoosterOn(perk::lessons.booster); }));
    play(0.1);
    press("read");
    play(0.1);
    // Copied before the book is used, to be compared with what was really learned.
    const std::string promised = text("worth");
    press("use");
    EXPECT_TRUE(until([&] { return learned() > before; }));
    // One sum is checked in two places: the window's promise and the description in the bag must
    // both contain the number that the officer gained.
    EXPECT_NE(promised.find(formatNumber(learned() - before)), std::string::npos) << promised;
    const std::string in_the_bag = factsOf({.id = "60011", .model = 60011, .num = 1}).description;
    EXPECT_NE(in_the_bag.find(formatNumber(learned() - before)), std::string::npos) << in_the_bag;
    engine::Node& window = *find("ui/ui/employee_ui_1.layout");
    const auto& progress = engine::widget<engine::Label>(window, "progress");
    // The label starts with the experience of the current star, not with the total, hence exp()
    // and not learned().
    EXPECT_TRUE(until([&] { return progress.text().starts_with(formatNumber(exp()) + "/"); }))
        << "the staff window below the book knows it too";
}

}  // namespace
