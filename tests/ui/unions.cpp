/*
 * Plays the game against a server in the same process and checks that the union window, the game's
 * own record of the union and the server's books agree. Ben, and in some tests further guests, are
 * separate games on that server: they send raw requests, while the player presses buttons or calls
 * UnionMgr. News takes time to arrive, so a test waits with until or awaitAnswers before it looks,
 * and a check that something has not happened needs such a wait in front of it. Helpers build on
 * one another: a union is founded, looked at, then joined. Some tests write to the database
 * directly, which tells no game.
 */
#include <array>
#include <deque>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "app/agreement.h"
#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_time.h"
#include "app/life/let_in.h"
#include "app/life/on_show.h"
#include "app/people/live_hospital.h"
#include "app/people/patient_transfer_mgr.h"
#include "app/people/reports.h"
#include "app/records/patient_limit.h"
#include "app/server_link.h"
#include "app/unions/union_gifts.h"
#include "app/unions/union_letters.h"
#include "app/unions/union_mgr.h"
#include "app/unions/union_quests.h"
#include "app/views/greetings.h"
#include "app/views/windows.h"
#include "data/patient_gifts.h"
#include "data/patients.h"
#include "data/staff_rules.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/random.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/text_field.h"
#include "framework/serialize.h"
#include "hospital/departures.h"
#include "hospital_game.h"
#include "net/server_messages.h"
#include "server/patient_gifts.h"
#include "server/quota.h"
#include "server/staff.h"
#include "server/transfers.h"
#include "server/union.h"
#include "server/union_applicants.h"
#include "temporary_folder.h"
#include "ui/daily/quest_ways.h"
#include "ui/unions/member_list.h"
#include "ui/unions/union_details.h"
#include "ui/windows/set_out.h"

namespace {

using engine::Button;
using engine::widget;

// Titles say who may do what with whom.
TEST(MemberDeeds, GoByTitle) {
    using enum MemberDeed;
    using enum UnionTitle;
    // The deeds are compared as vectors, so their order counts as well as their presence. A deputy
    // about a plain member gets four, but about another deputy just write and visit. In somebody
    // else's union, write is gone even for a deputy.
    const struct {
        UnionTitle own;
        bool is_own_union;
        UnionTitle member;
        std::vector<MemberDeed> deeds;
    } cases[] = {
        {leader, true, deputy, {write, visit, demote, hand_over, send_away, ban}},
        {leader, true, member, {write, visit, promote, hand_over, send_away, ban}},
        {deputy, true, member, {write, visit, send_away, ban}},
        {deputy, true, deputy, {write, visit}},
        {member, true, leader, {write, visit}},
        {deputy, false, leader, {visit, ban}},
        {member, false, member, {visit}},
    };
    UnionRecord own;
    own.union_id = "1";
    for (const auto& one : cases) {
        own.title = one.own;
        EXPECT_EQ(deedsFor(own, one.is_own_union, {.title = one.member}), one.deeds)
            << static_cast<int>(one.own) << " about " << static_cast<int>(one.member);
    }
    EXPECT_EQ(deedsFor({}, false, {}), std::vector{visit}) << "without a union";
    own.title = leader;
    // Compared with the leader's row for a plain member in the table, a neighbour lacks hand_over
    // and nothing else.
    EXPECT_EQ(deedsFor(own, true, {.title = member, .of_town = true}),
              (std::vector{write, visit, promote, send_away, ban}))
        << "a neighbour of the town";
}

// The player has a grown hospital, and so has Ben, who plays as well.
class UnionWindow : public HospitalGame {
 protected:
    // Both get a million because founding a union costs money, and each of the two founds one in
    // some tests. The body can log Ben in because ben_ is built before it runs.
    UnionWindow() : HospitalGame(30) {
        ben_.logIn("the long id of Ben");
        ben_.give({{server::Count::level, 40}, {server::Count::money, 1'000'000}});
        give({{server::Count::money, 1'000'000}});
    }

    static UnionMgr& unions() { return UnionMgr::getInstance(); }
    static engine::Node& scene() { return engine::stage().scene(); }
    // A node that is missing and one that is hidden both count as not seen, so a test that expects
    // false doesn't tell whether a window was removed or just covered up. The search covers the
    // whole scene by name, which is why tests look below a parent when a name occurs twice.
    static bool sees(const char* name) {
        const engine::Node* const node = scene().find(name);
        return node && node->shown();
    }
    static std::size_t rows(const char* list) { return widget<engine::List>(scene(), list).items().size(); }

    // Without an id the window gets an empty std::any and opens on the player's own union; with
    // one it opens on that union. A failing ASSERT here ends this helper, not the test that called
    // it.
    void openUnions(const std::string& id = {}) {
        openWindow(DialogId::unions, id.empty() ? std::any() : std::any(id));
        ASSERT_TRUE(until([] { return sees("content"); }));
    }
    // All three are in Ben's union, and look at its members.
    void meetInBens(TestGame& third, int level) {
        third.logIn("the long id of Clara");
        third.give({{server::Count::level, level}});
        joinBen();
        // Type 2 with one's own id walks in by oneself; type 1, used elsewhere, is a leader
        // letting somebody else in. It has to come after joinBen, because that founds the union
        // whose id is asked for here.
        third.ask("join_union", {{"type", 2}, {"union_id", unionOfBen()}, {"apply_pid", third.player}},
                  "join_union_resp");
        ASSERT_TRUE(until([] { return unions().getUnionInfo().member_list.size() == 3; }));
        openUnions();
        play(1);
    }
    // join takes no id: it is meant for the union that look has fetched last, so the answer to
    // look must be there first. The player is in at once because foundBy creates the union with an
    // open door.
    void joinBen() {
        foundByBen();
        unions().look(unionOfBen());
        ASSERT_TRUE(until([&] { return unions().getOtherUnion().summary.union_id == unionOfBen(); }));
        awaitAnswers();
        unions().join();
        ASSERT_TRUE(until([] { return unions().getUnionInfo().exists(); }));
    }
    // Ben hands the union over while the player looks at something else.
    void leadWhileBusy() {
        // The bag has to be open before Ben hands over, or the message would come up straight
        // away. send doesn't wait for an answer as ask does, hence the wait for the new title.
        openWindow(DialogId::bag);
        play(1);
        ben_.send("switch_leader", {{"m_pid", app().player_id}});
        ASSERT_TRUE(until([] { return unions().getUnionInfo().title == UnionTitle::leader; }));
    }
    void foundByBen() { foundBy(ben_, "Larks"); }
    static void foundBy(TestGame& leader, const char* name) {
        // Type 1 is the open door; tests that want applications change it to 2 with edit_union
        // afterwards. The info travels as one serialized string inside the request.
        const Value info = {{"name", name}, {"des", ""}, {"type", 1},    {"level_limit", 1},
                            {"lang", 1},    {"icon", 3}, {"icon_bg", 4}, {"icon_color", 2}};
        leader.ask("create_union", {{"info", serialize(info)}}, "create_union_resp");
    }
    // Their leader wants to be asked, and is.
    void applyAtBens() {
        // The door must be closed before the window opens, so that join sends an application
        // instead of walking in. On return, why_not has taken the place of join, and the
        // application waits at the server.
        foundByBen();
        ben_.ask("edit_union", {{"info", serialize({{"type", 2}})}}, "edit_union_resp");
        openUnions(unionOfBen());
        ASSERT_TRUE(until([] { return sees("join"); }));
        press("join");
        ASSERT_TRUE(until([] { return sees("why_not"); }));
    }
    // The tab is looked up below the chat's own node, found as the parent of "world", so a tab2 of
    // some other window can't be pressed by mistake.
    engine::Node& openUnionChat() {
        openWindow(DialogId::chat);
        play(1);
        engine::Node& chat = *scene().find("world")->parent();
        press(widget<Button>(chat, "tab2"));
        awaitServer();
        return chat;
    }
    // The last of what Ben offers, as everybody sees it in the chat.
    std::string offerOfBen(int model) {
        // ask waits for the answer, so by then the new offer is the last in the server's list. The
        // player must already be in Ben's union, since offers reads the union's id from the
        // player's record.
        ben_.ask("transfer_patient_send", {{"model_id", model}}, "transfer_patient_info_resp");
        return std::to_string(offers().back().id);
    }
    // Reads the server's books, not what the game believes. std::stoll throws on an empty id, so
    // this needs a game that knows its union, which it doesn't while it loads anew.
    std::vector<server::Offer> offers() {
        return server::offersIn(server_.running.world(), std::stoll(unions().getUnionInfo().union_id));
    }
    // Whoever has left can still be in the list of people for a while, so hasLeft keeps them out.
    // It counts in the hospital on show, so two counts can be compared only if the player is in
    // the same place for both.
    static int patients(int model) {
        int there = 0;
        for (const hospital::Person& person : OnShow::getInstance().hospital()->people)
            there += person.isPatient() && person.model == model && !hasLeft(person);
        return there;
    }
    // What the game has heard of the union.
    static std::string known() {
        // Puts the record into one string, so that two states can be compared with == and a
        // failure prints both. Without a union it is empty. A field added to the record is covered
        // by the two tests that compare the game with the server only if it is added here, too.
        const UnionRecord& now = unions().getUnionInfo();
        if (!now.exists()) return {};
        const UnionRace& race = now.race;
        std::string words = now.union_id + " " + now.name + now.rules.description;
        for (const int number :
             {static_cast<int>(now.title), static_cast<int>(now.rules.door), now.rules.language,
              now.badge.icon, now.num, now.level, static_cast<int>(now.cur_exp),
              static_cast<int>(now.cur_gold), race.medals, race.taken, race.bought, race.resets, race.points})
            words += " " + std::to_string(number);
        for (const auto& [id, member] : now.member_list)
            words += " " + id + member.name + std::to_string(static_cast<int>(member.title)) + "/" +
                     std::to_string(member.score) + "/" + std::to_string(member.unspent_contribution);
        for (const auto& [id, name] : now.apply_info) words += " " + id + name;
        for (const auto& [place, slot] : UnionQuests::getInstance().board())
            words += " " + std::to_string(slot.id) + "@" + std::to_string(slot.opens);
        return words;
    }

    std::string unionOfBen() { return unionOf(ben_); }
    // The result of the server's lookup is dereferenced unchecked, so the member must be in a
    // union when this is called.
    std::string unionOf(const TestGame& member) {
        return std::to_string(server::unionOf(server_.player(member.player))->id);
    }

    // As a member of this class it is built after HospitalGame, whose server_ it needs, and is
    // gone before that server is.
    TestGame ben_{server_};
};

TEST_F(UnionWindow, ShowsWhoWantsToJoin) {
    agreeTo({.money = union_founding_price});
    unions().create("Night Owls", {.door = UnionDoor::by_application}, {});
    ASSERT_TRUE(until([] { return unions().getUnionInfo().exists(); }));
    openUnions();
    EXPECT_EQ(rows("list"), 1u);
    // The mark is looked up below its tab, because own4 has a "new" of its own for letters.
    EXPECT_FALSE(scene().find("own3")->find("new")->visible());
    ben_.ask("apply_union", {{"union_id", unions().getUnionInfo().union_id}}, "apply_union_resp");
    ASSERT_TRUE(until([] { return scene().find("own3")->find("new")->visible(); }));
    EXPECT_TRUE(Greetings::getInstance().isWaiting(Greeting::applicants));
    press("own3");
    press("accept");
    // The second member is the sign that the answer has arrived. The checks below don't wait
    // again: the row, the mark and the greeting have to go together with it.
    ASSERT_TRUE(until([] { return unions().getUnionInfo().member_list.size() == 2; }));
    EXPECT_EQ(rows("applicants"), 0u);
    EXPECT_FALSE(scene().find("own3")->find("new")->visible());
    EXPECT_FALSE(Greetings::getInstance().isWaiting(Greeting::applicants));

    // A letter from the new member is marked until it is read.
    ben_.ask("reply_msg", {{"m_id", app().player_id}, {"msg", "Hello"}}, "reply_msg_resp");
    ASSERT_TRUE(until([] { return scene().find("own4")->find("new")->visible(); }));
    press("own4");
    EXPECT_TRUE(until([] { return !UnionLetters::getInstance().unread(); }));
}

// Two more would like to join. The window shows them, in the order of their ids.
class ApplicantsWindow : public UnionWindow {
 protected:
    // A reference into the live record, so it shows what the game has heard by now, not what it
    // knew when a test began.
    static const auto& applicants() { return unions().getUnionInfo().apply_info; }

    void SetUp() override {
        UnionWindow::SetUp();
        agreeTo({.money = union_founding_price});
        unions().create("Night Owls", {.door = UnionDoor::by_application}, {});
        ASSERT_TRUE(until([] { return unions().getUnionInfo().exists(); }));
        cleo_.logIn("another guest's long id");
        cleo_.give({{server::Count::level, 20}});
        for (TestGame* const game : {&ben_, &cleo_})
            game->ask("apply_union", {{"union_id", unions().getUnionInfo().union_id}}, "apply_union_resp");
        ASSERT_TRUE(until([] { return applicants().size() == 2; }));
        openUnions();
        press("own3");
        play(1);
    }

    // Gives a place on the screen rather than the button, because the tests are about a finger
    // that stays where it is while the rows move. The point lies 10 by 10 inside the button; at
    // throws if there is no such row.
    static engine::Point accept(std::size_t row) {
        return widget<engine::List>(scene(), "applicants")
            .items()
            .at(row)
            ->find("accept")
            ->toScreen({10, 10});
    }
    // A deputy does.
    void refuseTheFirst() {
        // Which of the two guests comes first depends on their ids, so it is looked up. The
        // application is dropped at the server, not by the player's game, which therefore has to
        // hear of it as news.
        const TestGame& first = applicants().begin()->first == ben_.player ? ben_ : cleo_;
        server::forgetApplication(server_.player(first.player), std::stoll(unions().getUnionInfo().union_id));
    }
    // The founder alone makes 1, so 2 means that the tap has let somebody in. The second that is
    // played also matters to the next tap: by then the rows have been in their new place long
    // enough.
    std::size_t membersThen() {
        awaitAnswers();
        play(1);
        return unions().getUnionInfo().member_list.size();
    }

    TestGame cleo_{server_};
};

TEST_F(ApplicantsWindow, AcceptsNobodyElseWhenTheRowsHaveMoved) {
    // This place is on the first row's button. Once the first applicant is gone, the second one's
    // button lies there. A tap right after the move must therefore count for nobody, leaving 1
    // member, while the same tap a second later is meant for whoever is there now and makes 2.
    const engine::Point finger = accept(0);
    refuseTheFirst();
    ASSERT_TRUE(until([] { return applicants().size() == 1; }));
    tap(finger);
    EXPECT_EQ(membersThen(), 1u);
    tap(finger);
    EXPECT_EQ(membersThen(), 2u);
}

TEST_F(ApplicantsWindow, MovesNoRowUnderAFinger) {
    const engine::Point finger = accept(1);
    // The finger goes down on the second row and the first applicant vanishes while it rests
    // there. The rows have to stay put until it is lifted: had the second moved up, the finger
    // would be released over an empty place and the count would stay at 1.
    engine::stage().touch(0, engine::Touch::Phase::began, finger);
    refuseTheFirst();
    play(0.5);
    engine::stage().touch(0, engine::Touch::Phase::ended, finger);
    EXPECT_EQ(membersThen(), 2u);
}

// Each time fifty rows would be made anew.
TEST_F(ApplicantsWindow, ShowsACrowdThatComesAndGoesAtOnce) {
    // Counts how often the game announces a change. It is declared before the listener that refers
    // to it, so it outlives it.
    int times = 0;
    const auto listening = unions().changed.listen([&times] { ++times; });
    // Hands the message straight to the game, past the server, so applicant 123 needs no account
    // there.
    const auto say = [](const char* action) {
        const Value applicant = {{"pid", "123"}, {"p_name", "Seaside"}, {"action", action}};
        ServerMessages::getInstance().dispatch("update_union_resp", {{"apply_info", serialize(applicant)}});
    };
    // A hundred times there and back, then once more to stay, makes 201 messages in a row. The
    // list must end with three rows, Ben, Cleo and the newcomer, and fewer than five announcements
    // may have been made for it.
    for (int i = 0; i < 100; ++i) say("add"), say("delete");
    say("add");
    play(0.1);
    EXPECT_EQ(rows("applicants"), 3u);
    EXPECT_LT(times, 5);
}

// The next letter opens where the last one was, and nobody has read it yet.
TEST_F(UnionWindow, ThrowsOneLetterAwayWithTwoQuickTaps) {
    joinBen();
    for (int letter = 0; letter < 3; ++letter)
        ben_.ask("reply_msg", {{"m_id", app().player_id}, {"msg", "Hello"}}, "reply_msg_resp");
    play(late_);
    openUnions();
    press("own4");
    ASSERT_TRUE(until([] { return rows("letters") == 3; }));
    play(1);
    // Inside its own initializer, tap would mean this lambda, so the inherited one has to be named
    // in full. The button is looked up for each tap, as the letter that opens next may bring a new
    // one.
    const auto tap = [&] {
        HospitalGame::tap(*scene().find("remove"));
        awaitAnswers();
        return rows("letters");
    };
    // The first tap takes 3 letters to 2. The second hits the letter that has just opened in its
    // place and must do nothing, so there are still 2. After a second of play a tap counts again
    // and leaves 1.
    EXPECT_EQ(tap(), 2u);
    EXPECT_EQ(tap(), 2u);
    play(1);
    EXPECT_EQ(tap(), 1u);
}

// In a full mailbox, an old letter makes room for the next.
TEST_F(UnionWindow, ShowsNoLetterThatHasGone) {
    joinBen();
    const auto write = [&](const char* words) {
        ben_.ask("reply_msg", {{"m_id", app().player_id}, {"msg", words}}, "reply_msg_resp");
    };
    const auto& letters = UnionLetters::getInstance().getMsg();
    write("Hello");
    ASSERT_TRUE(until([&] { return letters.size() == 1; }));
    // Emptying the table stands in for a full mailbox that drops its oldest letter. The next one
    // is then the only one the server has, so the game must end with one letter and not with two.
    server_.player(ben_.player).database.run("DELETE FROM union_letter");
    write("Good night");
    ASSERT_TRUE(until([&] { return letters.begin()->second.text == "Good night"; }));
    EXPECT_EQ(letters.size(), 1u);
}

// What is made anew while somebody reads it stays where it was, and what isn't sent can be sent again.
TEST_F(UnionWindow, KeepsThePlaceAndTheWords) {
    joinBen();
    for (int letter = 0; letter < 10; ++letter)
        ben_.ask("reply_msg", {{"m_id", app().player_id}, {"msg", "Hello"}}, "reply_msg_resp");
    play(late_);
    openUnions();
    press("own4");
    ASSERT_TRUE(until([] { return rows("letters") == 10; }));
    auto& letters = widget<engine::List>(scene(), "letters");
    // reach is as far as the list can scroll. Pressing the last letter marks it as read, and the
    // list must not jump back to the top when it shows that.
    letters.scrollTo(letters.reach());
    press(*static_cast<Button*>(letters.items().back()));
    // Of ten letters, one opens by itself with the tab and one has just been pressed, which leaves
    // eight.
    ASSERT_TRUE(until([] { return UnionLetters::getInstance().unread() == 8; }));
    EXPECT_EQ(letters.scrolled(), letters.reach());

    const auto send = [this] {
        awaitAnswers();
        press("send");
        awaitAnswers();
    };
    // Looked up on each call, because the form is closed and opened again in between. The return
    // type is spelled out since a lambda would otherwise return a copy of the field instead of a
    // reference.
    const auto words = []() -> engine::TextField& {
        return widget<engine::TextField>(*scene().find("send")->parent(), "words");
    };
    press("reply");
    words().open();
    engine::keyboard().typed("Hello yourself");
    // Ben shuts the player out, so the server refuses the letter. The form has to stay open, and
    // after it is closed and opened again the words must still be there.
    ben_.ask("shield_persion", {{"t_pid", app().player_id}}, "shield_persion_resp");
    send();
    ASSERT_TRUE(sees("send"));
    press(widget<Button>(*scene().find("send")->parent(), "close"));
    press("reply");
    EXPECT_EQ(words().text(), "Hello yourself");
    // Lifts Ben's refusal at the server, so the same words go through this time. That the form
    // closes is the sign that they were sent.
    server_.player(ben_.player).database.run("DELETE FROM unwanted_writer");
    send();
    EXPECT_FALSE(sees("send"));
}

TEST_F(UnionWindow, AsksForGemsOnlyWhoHasSome) {
    joinBen();
    openUnions();
    press("own5");
    const auto donate = [this] {
        awaitAnswers();
        play(1 + late_);
        press("donate");
        play(1);
        return sees("amount");
    };
    // Takes away exactly as many gems as the player holds, which leaves none. Instead of the form
    // with the amount, something that says why must open, and closeFrontWindow confirms it by
    // having a window to close.
    give({{server::Count::gems, -held(server::Count::gems)}});
    EXPECT_FALSE(donate());
    EXPECT_TRUE(engine::closeFrontWindow()) << "nothing says why";
    give({{server::Count::gems, 100}});
    EXPECT_TRUE(donate());
    EXPECT_TRUE(engine::closeFrontWindow());
    EXPECT_FALSE(sees("amount"));
    EXPECT_TRUE(sees("content")) << "the window below has gone, too";
}

TEST_F(UnionWindow, AKeyLiesOverNothingElse) {
    constexpr double first_greeting = 20;
    play(first_greeting);
    // Calling the signal stands in for earning a key. Outside the union's window the key isn't
    // shown but kept as a greeting; inside it, it opens within the call, which is why no time is
    // played before the last check.
    const auto& earned = UnionGifts::getInstance().key_earned;
    earned(1);
    play(1);
    EXPECT_FALSE(sees("key"));
    EXPECT_TRUE(Greetings::getInstance().isWaiting(Greeting::union_key));
    joinBen();
    openUnions();
    earned(1);
    EXPECT_TRUE(sees("open")) << "whoever is in the union's window asks for it";
}

TEST_F(UnionWindow, OpensOnAnotherUnionAndLosesItsOwn) {
    foundByBen();
    openUnions(unionOfBen());
    ASSERT_TRUE(until([] { return sees("join"); }));
    awaitAnswers();
    press("join");
    ASSERT_TRUE(until([] { return unions().getUnionInfo().exists(); }));
    EXPECT_TRUE(sees("own1"));
    EXPECT_TRUE(sees("leave"));
    EXPECT_FALSE(sees("edit")) << "a member has no say in it";
    ben_.ask("kick_member", {{"m_pid", app().player_id}}, "kick_member_resp");
    ASSERT_TRUE(until([] { return !unions().getUnionInfo().exists(); }));
    // The window has followed the player from Ben's union as a guest to the same union as a
    // member. With no union left, it may show neither the own tabs nor those of the union it was
    // opened on.
    EXPECT_TRUE(until([] { return !sees("own1") && !sees("other1"); }));
}

// Two unions at once: the first has said yes by the time the player enters the second.
TEST_F(UnionWindow, ShowsWhoHasJustBeenTakenInTheirOwnUnion) {
    foundByBen();
    ben_.ask("edit_union", {{"info", serialize({{"type", 2}})}}, "edit_union_resp");
    unions().look(unionOfBen());
    awaitAnswers();
    unions().join();
    awaitAnswers();
    TestGame clara(server_);
    clara.logIn("the long id of Clara");
    clara.give({{server::Count::level, 40}, {server::Count::money, 1'000'000}});
    foundBy(clara, "Owls");
    openUnions(unionOf(clara));
    ASSERT_TRUE(until([] { return sees("join"); }));
    awaitAnswers();
    // Ben says yes at the server while the player's window still shows Clara's union with its open
    // door. The join that follows thus comes from somebody who already has a union: the player
    // must end up in Ben's, and the window must show that one, with leave.
    ben_.ask("join_union", {{"type", 1}, {"apply_pid", app().player_id}}, "join_union_resp");
    unions().join();
    awaitAnswers();
    EXPECT_EQ(unions().getUnionInfo().union_id, unionOfBen());
    EXPECT_TRUE(sees("leave"));
}

TEST_F(UnionWindow, LooksForNoOtherUnionBehindWhoLeaves) {
    joinBen();
    openUnions();
    awaitAnswers();
    bool has_searched = false;
    const auto searches = unions().listed.listen([&] { has_searched = true; });
    unions().quit();
    ASSERT_TRUE(until([] { return !unions().getUnionInfo().exists(); }));
    // Without this wait the check would pass even if a search had been sent, as its answer
    // wouldn't be there yet.
    awaitAnswers();
    EXPECT_FALSE(has_searched) << "the screen would be covered until it is answered";
}

// The leader wants to be asked from now on: who has just been refused can ask, and needn't look again.
TEST_F(UnionWindow, ShowsTheDoorThatHasJustClosed) {
    foundByBen();
    openUnions(unionOfBen());
    ASSERT_TRUE(until([] { return sees("join"); }));
    awaitAnswers();
    // The window was opened while the door stood open and still offers to walk in. The first press
    // is refused and only brings the new door; the second, with no look in between, sends the
    // application.
    ben_.ask("edit_union", {{"info", serialize({{"type", 2}})}}, "edit_union_resp");
    press("join");
    ASSERT_TRUE(
        until([] { return unions().getOtherUnion().summary.rules.door == UnionDoor::by_application; }));
    press("join");
    EXPECT_TRUE(until([] { return unions().getOtherUnion().summary.has_applied; }));
}

TEST_F(UnionWindow, WhoIsRefusedWaitsNoLonger) {
    applyAtBens();
    ben_.ask("refuse_apply", {{"apply_pid", app().player_id}}, "refuse_apply_resp");
    EXPECT_TRUE(until([] { return sees("join"); }));
}

TEST_F(UnionWindow, WhoHasAskedWalksInOnceTheDoorIsOpen) {
    applyAtBens();
    ben_.ask("edit_union", {{"info", serialize({{"type", 1}})}}, "edit_union_resp");
    // Fetches the union with its door open again. join then lets the player in at once, although
    // their application is still unanswered.
    unions().look(unionOfBen());
    ASSERT_TRUE(until([] { return sees("join"); }));
    press("join");
    EXPECT_TRUE(until([] { return unions().getUnionInfo().exists(); }));
}

TEST_F(UnionWindow, OffersNobodyAUnionThatIsGone) {
    foundByBen();
    openUnions(unionOfBen());
    ASSERT_TRUE(until([] { return sees("join"); }));
    awaitAnswers();
    // Ben is the sole member, so the union ends with him while the window still offers it.
    // Pressing join must turn that offer into a reason why not.
    ben_.ask("quit_union", Value::table(), "quit_union_resp");
    press("join");
    EXPECT_TRUE(until([] { return !sees("join") && sees("why_not"); }));
}

TEST_F(UnionWindow, OffersADeputyNoBanOfTheLeader) {
    joinBen();
    ben_.ask("promote_member", {{"m_pid", app().player_id}, {"title", "2"}}, "promote_member_resp");
    ASSERT_TRUE(until([] { return unions().getUnionInfo().title == UnionTitle::deputy; }));
    openUnions();
    press("own3");
    press("log");
    ASSERT_TRUE(until([] { return scene().find("tips"); }));
    const auto passages = widget<engine::List>(*scene().find("tips")->parent(), "entries").items();
    // Makes sure that there is something to check: with an empty list the loop below would pass
    // without looking at anything.
    ASSERT_EQ(passages.size(), 2u);
    for (const engine::Node* const passage : passages) EXPECT_FALSE(passage->find("act")->shown());
}

TEST_F(UnionWindow, LetsALeaderGoWithoutTheOthers) {
    agreeTo({.money = union_founding_price});
    unions().create("Night Owls", {.door = UnionDoor::open}, {});
    ASSERT_TRUE(until([] { return unions().getUnionInfo().exists(); }));
    const std::string id = unions().getUnionInfo().union_id;
    ben_.ask("join_union", {{"type", 2}, {"union_id", id}, {"apply_pid", ben_.player}}, "join_union_resp");
    ASSERT_TRUE(until([] { return unions().getUnionInfo().member_list.size() == 2; }));
    openUnions();
    press("leave");
    // Here the last of the choices is the one that leaves. The cast to a reference throws if that
    // child is no button. Afterwards the server's books must name Ben as the leader, although
    // nobody chose him.
    press(dynamic_cast<Button&>(*scene().find("choices")->children().back()));
    ASSERT_TRUE(until([] { return !unions().getUnionInfo().exists(); }));
    const auto home = server::unionOf(server_.player(ben_.player));
    ASSERT_TRUE(home);
    EXPECT_EQ(home->title, UnionTitle::leader);
}

// Ben hands it over while the player is about to leave.
TEST_F(UnionWindow, TellsNobodyThatTheyLeadAUnionTheyHaveLeft) {
    joinBen();
    ben_.send("switch_leader", {{"m_pid", app().player_id}});
    ASSERT_TRUE(
        inTime([] { return unions().getUnionInfo().title == UnionTitle::leader && sees("message"); }));
    // The message is already on the screen, so leaving the union has to take it down again, not
    // merely keep it from coming up.
    unions().quit();
    ASSERT_TRUE(until([] { return !unions().getUnionInfo().exists(); }));
    EXPECT_FALSE(sees("message"));
}

// Until then it would lie over what they do.
TEST_F(UnionWindow, TellsWhoLeadsOnceThePlayerHasTime) {
    joinBen();
    leadWhileBusy();
    play(1);
    EXPECT_FALSE(sees("message"));
    closeWindow(DialogId::bag);
    play(2);
    EXPECT_TRUE(sees("message"));
}

TEST_F(UnionWindow, TellsNobodyThatTheyLeadAUnionTheyHaveHandedOn) {
    // Hands the union back to Ben and waits until the player's title is member again. It is used
    // twice: while the news waits for a free moment, and while it waits behind the bell.
    const auto handOn = [this] {
        unions().handOver(ben_.player);
        ASSERT_TRUE(until([] { return unions().getUnionInfo().title == UnionTitle::member; }));
    };
    joinBen();
    leadWhileBusy();
    handOn();
    closeWindow(DialogId::bag);
    play(2);
    EXPECT_FALSE(sees("message"));

    // It waits behind the bell.
    ben_.socket.close();
    // With Ben gone for 31 days, the server passes the union on to the player, who learns of it as
    // a greeting after the start. Handing the union on must withdraw that greeting as well.
    openAt(server_.now + 31 * seconds_a_day);
    ASSERT_TRUE(Greetings::getInstance().isWaiting(Greeting::union_news));
    handOn();
    EXPECT_FALSE(Greetings::getInstance().isWaiting(Greeting::union_news));
}

TEST_F(UnionWindow, TellsWhoLeadsAlsoWhenTheConnectionIsLostBeforeThePlayerHasTime) {
    joinBen();
    leadWhileBusy();
    play(130);
    // So far the news was known only to the running game, which had no moment to show it. It must
    // not be lost with the connection, but wait as a greeting once the game has loaded.
    ServerLink::getInstance().netBroken();
    loadAnew();
    EXPECT_TRUE(Greetings::getInstance().isWaiting(Greeting::union_news));
}

TEST_F(UnionWindow, WhoeverFollowsALeaderWhoStaysAwayHearsOfIt) {
    joinBen();
    ben_.socket.close();
    openAt(server_.now + 31 * seconds_a_day);
    ASSERT_EQ(unions().getUnionInfo().title, UnionTitle::leader);
    EXPECT_TRUE(Greetings::getInstance().isWaiting(Greeting::union_news));
}

// Something else is told first, and the player closes the game.
TEST_F(UnionWindow, TellsWhoLeadsUntilThePlayerHasReadIt) {
    joinBen();
    ben_.socket.close();
    // A reference to the function, not to the object: each greetings() asks for the instance of
    // the game that is open by then, as openAt starts it anew in between.
    auto& greetings = Greetings::getInstance;
    // The first start, after 31 days, makes the player the leader. The second, a day later, finds
    // the news unread and has to bring it again.
    for (const int days : {31, 1}) {
        openAt(server_.now + days * seconds_a_day);
        play(70);
        EXPECT_TRUE(greetings().isWaiting(Greeting::union_news)) << days;
    }
    while (greetings().isWaiting(Greeting::union_news)) greetings().takeFirst()();
    // The loop has taken greetings one after the other until the one about the union was among
    // them. The game then gets a second, and late_ on top for slow answers, before it is started
    // again. From now on the news counts as read.
    play(1 + late_);
    openAt(server_.now + seconds_a_day);
    EXPECT_FALSE(greetings().isWaiting(Greeting::union_news));
}

// The second comes down before the first has opened anything.
TEST_F(UnionWindow, TwoThumbsOpenOneMenu) {
    TestGame clara(server_);
    meetInBens(clara, 40);
    std::vector<engine::Point> others;
    // The middles of the rows are noted before anything is touched, since a menu may change what
    // lies there. Of the three rows, the first and the last are used.
    for (const engine::Node* const row : widget<engine::List>(scene(), "list").items())
        others.push_back(row->toScreen({row->size().width / 2, row->size().height / 2}));
    using Phase = engine::Touch::Phase;
    for (const Phase phase : {Phase::began, Phase::ended}) {
        engine::stage().touch(0, phase, others.at(0));
        engine::stage().touch(1, phase, others.at(2));
    }
    ASSERT_TRUE(sees("keys"));
    // Changing the tab closes one menu. If the second thumb had opened another, its keys would
    // still be there.
    press("own2");
    play(1);
    EXPECT_FALSE(sees("keys")) << "it belongs to nobody any more";
}

// Members score while somebody decides whom to send away.
TEST_F(UnionWindow, MovesNobodyAwayFromTheirMenu) {
    TestGame clara(server_);
    meetInBens(clara, 5);
    // The levels from top to bottom stand for the order of the rows: members of different levels
    // that change places change this list.
    const auto levels = [] {
        std::vector<std::string> all;
        for (engine::Node* const row : widget<engine::List>(scene(), "list").items())
            all.push_back(widget<engine::Label>(*row, "level").text());
        return all;
    };
    const auto before = levels();
    const auto place = std::ranges::find(before, "35") - before.begin();
    const std::string last = before.back() == "35" ? clara.player : app().player_id;
    // Sends the news from the server to the whole union and waits until the game's record has it.
    // When the rows are compared afterwards, the score is known already, and only the list may be
    // holding back.
    const auto score = [&](int points) {
        server::tellUnion(server_.running.world(), std::stoll(unionOfBen()), "update_union_resp",
                          {{"union_attr", {{"pid", last}, {"score", points}}}});
        ASSERT_TRUE(until([&] { return unions().getUnionInfo().member_list.at(last).score == points; }));
    };
    press(*static_cast<Button*>(
        widget<engine::List>(scene(), "list").items().at(static_cast<std::size_t>(place))));
    ASSERT_TRUE(sees("keys"));
    score(100);
    EXPECT_EQ(levels(), before);
    // A touch in the corner, away from the menu, closes it. The next score may move the rows
    // again, which also shows that the scores do decide their order.
    engine::stage().touch(0, engine::Touch::Phase::began, {1, 1});
    engine::stage().touch(0, engine::Touch::Phase::ended, {1, 1});
    score(200);
    EXPECT_NE(levels(), before);
}

// All that others do meanwhile arrives in pieces. Together they make what the server would tell anew.
TEST_F(UnionWindow, KnowsWhatTheServerKnows) {
    TestGame clara(server_);
    clara.logIn("the long id of Clara");
    clara.give({{server::Count::level, 40}, {server::Count::gems, 1000}});
    joinBen();
    const Value home = unionOfBen(), own = app().player_id;
    const std::string door = "{des=\"Knock\",type=2,level_limit=1,lang=3}";
    // The order counts, as one deed makes the next possible: the door has to ask before Clara can
    // apply, she must be in before she can give gold, and the player must lead before Ben can
    // leave them the union.
    const struct {
        TestGame* who;
        const char* request;
        Value fields;
    } deeds[] = {{&ben_, "edit_union", {{"info", door}}},
                 {&ben_, "rename_union", {{"name", "Owls"}}},
                 {&clara, "apply_union", {{"union_id", home}}},
                 {&ben_, "promote_member", {{"m_pid", own}, {"title", "2"}}},
                 {&ben_, "join_union", {{"type", 1}, {"union_id", home}, {"apply_pid", clara.player}}},
                 {&clara, "gongxian_gold", {{"add_gold", "700"}}},
                 {&ben_, "kick_member", {{"m_pid", clara.player}}},
                 {&ben_, "switch_leader", {{"m_pid", own}}},
                 {&ben_, "quit_union", {}}};
    std::string before = known();
    for (const auto& [who, request, fields] : deeds) {
        // First the deed alone, and what the game makes of the news about it. Then askAgain has
        // the server tell everything, and the two must be the same.
        who->send(request, fields);
        who->hearAll();
        awaitServer();
        const std::string heard = known();
        // Checks and moves on in one go: exchange stores the new state for the next round and
        // returns the old one. They must differ, or the deed would have gone unnoticed and the
        // comparison below would prove nothing.
        EXPECT_NE(heard, std::exchange(before, heard)) << request;
        unions().askAgain();
        awaitServer();
        EXPECT_EQ(known(), heard) << request;
    }
}

// Four others do what they like, up to three of them at once, and the player comes back whenever they can.
TEST_F(UnionWindow, KnowsItAmidEverything) {
    // A deque, because games keeps pointers to its elements: emplace_back at the end of a deque
    // leaves them valid, whereas a vector would move them when it grows.
    std::deque<TestGame> others;
    std::vector<TestGame*> games = {&ben_};
    for (const char* const name : {"Clara", "Dora", "Emil"}) {
        games.push_back(&others.emplace_back(server_));
        games.back()->logIn(std::string("the long id of ") + name);
        games.back()->give({{server::Count::level, 40}, {server::Count::gems, 100'000}});
    }
    joinBen();
    const std::string home = unionOfBen();
    ben_.ask("edit_union", {{"info", "{type=2}"}}, "edit_union_resp");

    // Seeded with a constant rather than the time, so the choices don't depend on when the test
    // runs.
    engine::Random chance(1);
    // Prefers people who make something happen. While somebody waits at the door, half of the
    // draws name the first of them; of the rest, a fifth name the player, which is 10 in 100, and
    // the other 40 are shared by the four games. With nobody waiting, it is 20 and 80.
    const auto somebody = [&] {
        const auto& waiting = unions().getUnionInfo().apply_info;
        if (!waiting.empty() && chance.happens(50)) return waiting.begin()->first;
        return chance.happens(20) ? app().player_id : chance.oneOf(games)->player;
    };
    for (int round = 0; round < 100; ++round) {
        std::string deeds;
        for (int at_once = chance.between(1, 3); at_once > 0; --at_once) {
            TestGame& who = *chance.oneOf(games);
            const int place = chance.between(1, 12);
            const auto& board = UnionQuests::getInstance().board();
            // Built anew for each deed, so that somebody is drawn again. Titles are not looked at:
            // many of these requests are for the server to refuse, and that must not confuse the
            // game either. place has to be one that the board knows, from 1 to 12, because at
            // throws otherwise.
            const std::vector<std::pair<const char*, Value>> all = {
                {"join_union", {{"type", 1}, {"apply_pid", somebody()}}},
                {"refuse_apply", {{"apply_pid", somebody()}}},
                {"promote_member", {{"m_pid", somebody()}, {"title", chance.between(2, 3)}}},
                {"switch_leader", {{"m_pid", somebody()}}},
                {"kick_member", {{"m_pid", somebody()}}},
                {"quit_union", {}},
                {"gongxian_gold", {{"add_gold", 100}}},
                {"start_gang_quest", {{"pos", place}, {"q_id", board.empty() ? 0 : board.at(place).id}}},
                {"reset_quest", {}},
                {"kill_quest_cd", {{"pos", place}}},
                {"remove_union_quest", {{"pos", place}}}};
            // Goes by the server's books, not by what the other game believes. Whoever has no
            // union applies for the first one, so it fills up again after people were sent away or
            // left.
            const auto [request, fields] = server::unionOf(server_.player(who.player))
                                               ? chance.oneOf(all)
                                               : std::pair{"apply_union", Value{{"union_id", home}}};
            who.send(request, fields);
            deeds += std::string(" ") + request;
        }
        // Who leads lets somebody in, or somebody else lead.
        const UnionRecord& own = unions().getUnionInfo();
        // own refers to the live record, so the title counts as the player's game knows it. The
        // others' deeds of this round are already sent and may have changed it at the server.
        if (own.mayLead()) {
            chance.happens(70) ? unions().accept(somebody()) : unions().handOver(somebody());
        } else if (chance.happens(10)) {
            unions().quit();
        }
        for (TestGame* const game : games) game->hearAll();
        awaitServer();
        awaitServer();  // the board comes after that
        // The state that has grown from the news of all rounds so far. It is compared with what
        // askAgain brings, and the first difference ends the test with the round and its requests.
        const std::string heard = known();
        unions().askAgain();
        awaitServer();
        awaitServer();
        ASSERT_EQ(known(), heard) << "in round " << round << ", after" << deeds;
        if (own.exists()) continue;
        // The player is out and has to come back for the next round. The door asks, so join just
        // applies; then each of the others tries to let them in, since it isn't tracked here who
        // leads by now.
        unions().look(home);
        awaitServer();
        unions().join();
        awaitServer();
        for (TestGame* const game : games)
            game->ask("join_union", {{"type", 1}, {"apply_pid", app().player_id}}, "join_union_resp");
    }
}

TEST_F(UnionWindow, BringsItsPatientsAtOnce) {
    foundByBen();
    // The level is raised before the player joins, so the higher limit must come with joining
    // itself. The game's number is checked against the one the server works out.
    server_.running.world().database.run("UPDATE players_union SET level = 15");
    joinBen();
    awaitServer();
    EXPECT_TRUE(until([&] { return app().record<PatientLimit>().left == server::patientsLeft(player()); }));
}

// What the window promises, everybody in the hospital has, as the server reckons it.
TEST_F(UnionWindow, ItsLevelHelpsInTheHospital) {
    constexpr int highest = 15;
    joinBen();
    openWindow(DialogId::staff);
    play(1);
    const auto bonus = [] {
        engine::Node& cure = *find("ui/ui/employee_ui_1.layout")->find("cure");
        return engine::widget<engine::Label>(cure, "from_hospital").text();
    };
    const std::string before = bonus();
    // Written past the server's messages, so the game hears nothing of it until askAgain. The
    // staff window is open all along and has to change its words without being opened again.
    server_.running.world().database.run("UPDATE players_union SET level = ?", highest);
    unions().askAgain();
    ASSERT_TRUE(until([] { return unions().getUnionInfo().level == highest; }));
    play(2);
    const hospital::Hospital& hospital = *OnShow::getInstance().own();
    EXPECT_EQ(mostWithTraits(hospital.conditions.level, hospital.conditions.union_level),
              server::mostWithTraits(player()));
    // Counts the staff whose ability owes something to the union. Without the check after the
    // loop, an empty staff or a bonus of zero on both sides would pass as agreement.
    int staff = 0;
    for (const server::Member& member : server::staffOf(player())) {
        const hospital::Id id = OnShow::getInstance().idOf(std::to_string(member.id));
        const CureAbility ability = cureAbility(server::abilities(player(), member));
        EXPECT_EQ(cureAbility(hospital.staff(id).member()).total(), ability.total());
        staff += ability.from_union > 0;
    }
    EXPECT_GT(staff, 0);
    EXPECT_NE(bonus(), before) << "the open window says so";
}

TEST_F(UnionWindow, LeavesNoQuestsBehind) {
    joinBen();
    openWindow(DialogId::union_quests);
    ASSERT_TRUE(until([] { return sees("medals"); }));
    ben_.ask("kick_member", {{"m_pid", app().player_id}}, "kick_member_resp");
    ASSERT_TRUE(until([] { return !unions().getUnionInfo().exists(); }));
    EXPECT_TRUE(until([] { return !sees("medals"); }));
}

// A patient who is taken in is lost to all others.
TEST_F(UnionWindow, TakesInOnlyWhoCanCome) {
    constexpr int cough = 300100;
    joinBen();
    // The offer is made once, when the lambda is created, and its id kept, so both calls are about
    // the same patient.
    const auto accept = [id = offerOfBen(cough)] {
        PatientTransferMgr::getInstance().acceptTransfer(cough, id, "");
    };
    // Set by hand, as if the player were visiting. The two seconds let a request reach the server
    // if one was sent; the offer must still be there after them.
    app().isMyCity = false;
    accept();
    play(2);
    EXPECT_EQ(offers().size(), 1u);
    app().isMyCity = true;
    accept();
    EXPECT_TRUE(until([&] { return offers().empty(); }));
}

// The connection breaks before the game hears that the server has agreed: nobody is here and there, and
// nobody is lost.
TEST_F(UnionWindow, PatientsChangeHandsWithoutAnAnswer) {
    if (late_ > 0) GTEST_SKIP() << "it says itself when the answer comes";
    constexpr int cough = 300100, flu = 300000;
    joinBen();
    const std::string offer = offerOfBen(cough);
    // Until the game has loaded anew, it doesn't know its union.
    const server::UnionId home = std::stoll(unions().getUnionInfo().union_id);
    // Hides the member of the same name, which would ask the game for the union's id. This one
    // goes on working while the game loads.
    const auto offers = [&] { return server::offersIn(server_.running.world(), home); };
    // Runs the server alone until it has agreed, so the game gets no chance to take in the answer
    // before the connection breaks. What it shows after loading must then come from what the
    // server remembers. Patience puts an end to the wait if no request was ever sent.
    const auto breakOff = [&](const std::function<bool()>& agreed) {
        for (Patience patience; !agreed();) {
            ASSERT_FALSE(patience.ends()) << "the server wasn't asked";
            server_.running.update(server_.now);
        }
        // Midnight passes: what was counted today was counted yesterday.
        server_.running.world().database.run("UPDATE deed SET day = day - 1");
        ServerLink::getInstance().netBroken();
        loadAnew();
        play(2);
    };
    awaitAnswers();
    const auto coughing = patients(cough);
    PatientTransferMgr::getInstance().acceptTransfer(cough, offer, "");
    breakOff([&] { return offers().empty(); });
    EXPECT_EQ(patients(cough), coughing + 1);

    letIn(flu, {});
    play(1);
    const auto ill = patients(flu);
    awaitAnswers();
    hospital::Hospital& own = *OnShow::getInstance().own();
    // Offers the first patient with flu and stops there. That patient is also made free and given
    // a mood of zero, so they are about to walk out while the offer is still on its way.
    for (hospital::Person& person : own.people) {
        if (!person.isPatient() || person.model != flu) continue;
        PatientTransferMgr::getInstance().transfer(OnShow::getInstance().textOf(person.id));
        // It has had enough, and would go by itself.
        person.doing = hospital::Doing::free;
        own.patient(person.id).needs.mood = 0;
        break;
    }
    const auto lost = held(server::Count::patients_unserved);
    // Three seconds in which the patient could walk out. After loading, exactly one must be
    // missing: two would mean that somebody was lost, none that the patient is both here and on
    // offer. Nor may it count as a patient who went unserved.
    for (int seconds = 0; seconds < 3; ++seconds) engine_->frame(1);
    breakOff([&] { return offers().size() == 1; });
    EXPECT_EQ(patients(flu), ill - 1);
    EXPECT_EQ(held(server::Count::patients_unserved), lost);
}

// The game asks how many were handed over on the new day while the answer about one is on its way.
TEST_F(UnionWindow, TakesInNobodyWhoHasJustBeenOffered) {
    constexpr int cough = 300100;
    joinBen();
    auto& lines = widget<engine::List>(openUnionChat(), "lines");
    // Waits for the line in the chat and not just for the server, as the tests taps on what the
    // list shows.
    const auto offer = [&] {
        const auto before = lines.items().size();
        offerOfBen(cough);
        ASSERT_TRUE(until([&] { return lines.items().size() > before; }));
    };
    offer();
    offer();
    play(2);
    const engine::Node& take = *lines.items().back()->find("take");
    const engine::Point finger = take.toScreen({10, 10});
    // Now the next one is there.
    offer();
    // The finger was on the second offer, and the third has just moved the lines. A tenth of a
    // second later a tap must take nobody, so 3 offers remain. After another second the same tap
    // counts, and 2 are left.
    play(0.1);
    tap(finger);
    awaitServer();
    EXPECT_EQ(offers().size(), 3u);
    play(1);
    tap(finger);
    awaitServer();
    EXPECT_EQ(offers().size(), 2u);
}

// Whoever is taken in is gone for all others.
TEST_F(UnionWindow, AsksBeforeItTakesInWhomNobodyCanTreat) {
    constexpr int needs_a_witch_doctor = 305100;
    joinBen();
    openUnionChat();
    offerOfBen(needs_a_witch_doctor);
    ASSERT_TRUE(until([] { return sees("take"); }));
    play(2);
    press("take");
    play(1);
    EXPECT_EQ(offers().size(), 1u);
    ASSERT_TRUE(sees("choices"));
    // Here the first choice is the one that goes ahead, while it is the last one when a leader
    // leaves the union.
    press(dynamic_cast<Button&>(*scene().find("choices")->children().front()));
    EXPECT_TRUE(until([&] { return offers().empty(); }));
}

TEST_F(UnionWindow, APatientLeavesAtMidnightToo) {
    constexpr int flu = 300000;
    joinBen();
    awaitAnswers();
    letIn(flu, {});
    play(1);
    const int ill = patients(flu);
    std::string patient;
    for (const hospital::Person& person : OnShow::getInstance().own()->people)
        if (person.isPatient() && person.model == flu) patient = OnShow::getInstance().textOf(person.id);
    // Midnight is announced by hand, and the transfer follows with no frame in between, so it
    // meets whatever the new day has just set going.
    HospitalTime::getInstance().day_began();
    PatientTransferMgr::getInstance().transfer(patient);
    ASSERT_TRUE(until([&] { return offers().size() == 1; }));
    awaitAnswers();
    play(2);
    EXPECT_EQ(patients(flu), ill - 1);
}

TEST_F(UnionWindow, AQuestLeadsToAPatientWhomOthersMayHave) {
    joinBen();
    awaitAnswers();
    // The condition acts as well as looks: each try follows the quest again and plays a second,
    // until a patient who can be passed on is there to be shown.
    ASSERT_TRUE(until([this] {
        leadToQuest(DailyKind::transfers);
        play(1);
        return sees("transfer");
    })) << "as soon as somebody waits";
    press("transfer");
    press("green", "choices");
    EXPECT_TRUE(until([&] { return offers().size() == 1; }));
}

// The answer comes so late that the player has set out for another hospital. There, the connection breaks.
TEST_F(UnionWindow, WhoIsTakenInWaitsForThePlayer) {
    constexpr int cough = 300100;
    joinBen();
    const std::string offer = offerOfBen(cough);
    awaitAnswers();
    const int coughing = patients(cough);
    // The request is out, and setOut follows without a pause, so the answer finds the player in
    // Ben's hospital. The patient can't be put there and has to wait. The count from before was
    // taken at home, and so is the one at the end.
    PatientTransferMgr::getInstance().acceptTransfer(cough, offer, "");
    setOut(ben_.player, "Ben's");
    ASSERT_FALSE(app().isMyCity);
    ASSERT_TRUE(until([] { return LiveHospital::getInstance().isStaffThere(); }));
    awaitAnswers();
    ASSERT_TRUE(offers().empty());
    application_->replaceScene();
    loadAnew();
    play(2);
    EXPECT_EQ(patients(cough), coughing + 1);
}

// Nobody else can have them any more.
TEST_F(UnionWindow, WhoIsTakenInOutlivesTheGame) {
    constexpr int cough = 300100;
    const TemporaryFolder phone;
    // The game must be closed while its folder changes. It keeps this one for the rest of the
    // test, so what one run saves, the next one finds.
    close();
    data_ = phone.path;
    open();
    joinBen();
    // Counts by how the patient came, not by illness. While a hospital is loading there is none,
    // which counts as zero, so that until can keep asking.
    const auto here = [] {
        int guests = 0;
        const hospital::Hospital* const own = OnShow::getInstance().own();
        if (!own) return guests;
        for (const hospital::Person& person : own->people)
            guests += person.isPatient() && own->patient(person.id).event == PatientEvent::transferred;
        return guests;
    };
    const std::string offer = offerOfBen(cough);
    awaitAnswers();
    PatientTransferMgr::getInstance().acceptTransfer(cough, offer, "");
    ASSERT_TRUE(until([&] { return here() == 1; }));
    application_->replaceScene();
    loadAnew();
    play(2);
    EXPECT_EQ(here(), 1) << "a lost connection keeps everybody";
    // Goes into the layout editor and straight out again, after which the hospital is loaded anew;
    // until then own returns null.
    for (const bool edits : {true, false}) LiveHospital::getInstance().intoModifyMode(edits);
    ASSERT_TRUE(until([] { return OnShow::getInstance().own() != nullptr; }));
    play(3);
    EXPECT_EQ(here(), 1) << "the layout editor sends only the day's patients home";
    close();
    open();
    EXPECT_TRUE(until([&] { return here() == 1; }));
    // One guest is there, but a second copy could still arrive, once from what was saved and once
    // from the server. The count is therefore taken again after two seconds.
    play(2);
    EXPECT_EQ(here(), 1);
}

// Otherwise they would be here again after the next start.
TEST_F(UnionWindow, WhoIsTakenInAndRescuedHasGoneHome) {
    constexpr int cough = 300100;
    joinBen();
    const std::string offer = offerOfBen(cough);
    awaitAnswers();
    PatientTransferMgr::getInstance().acceptTransfer(cough, offer, "");
    awaitAnswers();
    // How many patients the server still holds for this player as the taker. As long as a row is
    // there, the patient would be handed out again.
    const auto expected = [this] {
        return *player().database.first<int>("SELECT count(*) FROM patient_of_others WHERE taker = ?",
                                             player().id);
    };
    ASSERT_EQ(expected(), 1);
    // Just the report is sent, as a departure would cause it; nobody is removed from the hospital.
    // What counts is that the server strikes the patient off for this ending as well.
    reportToServer({hospital::Left{.model = cough,
                                   .m = PatientRow::get(cough)->disease,
                                   .event = PatientEvent::transferred,
                                   .ending = hospital::dead,
                                   .saved = true}});
    EXPECT_TRUE(until([&] { return expected() == 0; }));
}

// The player has two devices, and goes on with the one whose game was open all the time. Of those who are
// there, one has gone home without the server having heard of it.
TEST_F(UnionWindow, WhoIsTakenInOnAnotherDeviceIsHereToo) {
    constexpr int cough = 300100;
    joinBen();
    for (int guests = 0; guests < 2; ++guests) {
        awaitAnswers();
        PatientTransferMgr::getInstance().acceptTransfer(cough, offerOfBen(cough), "");
        awaitAnswers();
    }
    const std::string offer = offerOfBen(cough);
    const int coughing = patients(cough);
    hospital::Hospital& own = *OnShow::getInstance().own();
    bool has_left = false;
    // Sends home one of the two guests and no more: once has_left is true, the condition isn't
    // evaluated further and getOutPatient isn't called again. The server isn't told.
    for (const hospital::Person& person : own.people) {
        has_left =
            has_left || (person.isPatient() && own.patient(person.id).event == PatientEvent::transferred &&
                         getOutPatient(own, person.id, hospital::sent_away));
    }
    ASSERT_EQ(patients(cough), coughing - 1);
    ServerLink::getInstance().netBroken();
    {
        // The same account on a second device takes the third offer while the first is cut off.
        // The block closes the tablet before the first device loads again.
        TestGame tablet(server_);
        tablet.logIn(app().account);
        tablet.ask("transfer_patient_accept", {{"transfer_id", offer}}, "transfer_patient_info_resp");
        ASSERT_TRUE(offers().empty());
    }
    loadAnew();
    play(2);
    // One guest left, which made it one fewer, and the tablet's guest makes up for it. One more
    // would mean that the guest who went home has come back; one fewer, that the tablet's is
    // missing.
    EXPECT_EQ(patients(cough), coughing);
}

TEST_F(UnionWindow, LiesOverOthersAsDetails) {
    foundByBen();
    // A bare panel is enough to hold the details, and the player belongs to no union here. show
    // has to wait for the server, so getIsShow turns true later; clean takes effect at once.
    auto& window = scene().add<engine::Panel>();
    window.setSize({900, 560});
    UnionDetails details(window);
    details.show(unionOfBen());
    ASSERT_TRUE(until([&] { return details.getIsShow(); }));
    EXPECT_EQ(rows("list"), 1u);
    details.clean();
    EXPECT_FALSE(details.getIsShow());
    window.remove();
}

}  // namespace
