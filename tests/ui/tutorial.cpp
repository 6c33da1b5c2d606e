/*
 * Plays the game as a beginner would and checks what the guide shows. The tests let game time
 * pass, look up nodes on the screen by name, such as the pointing frame and the spoken words, and
 * send taps or touches to them. The guide reacts as time goes on, so a check of it usually follows
 * a further play(). The first test walks through the whole guide; the others set up one situation
 * and look at the answer.
 */
#include "app/progress/tutorial.h"

#include <set>
#include <string>

#include "app/advisor/phone_calls.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/objects_loader.h"
#include "app/server_link.h"
#include "app/views/patient_views.h"
#include "app/views/windows.h"
#include "building_game.h"
#include "data/lang.h"
#include "data/progress.h"
#include "engine/widgets/form.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/text_field.h"
#include "net/interfaces.h"
#include "server/staff.h"
#include "ui/advisor/phone_call_view.h"
#include "ui/menu/menu_view.h"

namespace {

// Somebody new, who taps what the hand points at.
class Newcomer : public BuildingGame {
 protected:
    // Time passes in half seconds, and after each the words on show are noted, since words that
    // come and go within one long play() would be missed.
    void look(double seconds) {
        for (double left = seconds; left > 0; left -= 0.5) {
            play(0.5);
            if (const auto* words = dynamic_cast<engine::Label*>(find("guide_words")))
                heard_.insert(words->text());
        }
    }
    bool hasHeard(const GuideRow& step) const { return heard_.contains(std::string(getlang(step.content))); }

    std::set<std::string> heard_;
};

// Now and then they even close the game, for a moment or until the next day.
TEST_F(Newcomer, IsLedThroughEveryStepHoweverLongEachTakes) {
    const double pauses[] = {1, 40, 5, 15, 70, 2}, away[] = {5, 3600, 86400};
    const GuideRow& last = GuideRow::all().back();
    // Ends once the last step's words were heard; the limit of 600 looks stops the test if the
    // guide is stuck.
    for (int looks = 0, taps = 0; looks < 600 && !hasHeard(last); ++looks) {
        look(0.5);
        if (!find("guide_frame")) continue;
        // The frame may go during the pause, so it is looked up anew before the tap. The turn
        // counts as a tap either way.
        look(pauses[taps % 6]);
        if (find("guide_frame")) tap(*find("guide_frame"));
        // The last words are said but once.
        if (++taps % 5 || Tutorial::getInstance().isOver()) continue;
        // They see what their tap has brought. While they are away, a nurse finds her desk by herself.
        look(late_ + 1);
        // Reached after every fifth tap until the guide is over: tap 5 gives 5 / 5 % 3 = 1, an
        // hour away, tap 10 a day, tap 15 five seconds.
        openAt(server_.now + loading_ + away[taps / 5 % 3]);
    }
    for (const GuideRow& step : GuideRow::all()) {
        // Nobody has closed the hospital or taken the wrong room, somebody may be cured soon, and who taps
        // the sign at once needs no words.
        const bool may_miss =
            step.task == "open" || step.task == "cancel" || step.task == "cure" || step.task == "name";
        EXPECT_TRUE(may_miss || hasHeard(step)) << getlang(step.content);
    }
    // A single space is the name of a hospital that has none yet; the next test sends it as
    // o_name.
    EXPECT_NE(HospitalInfo::getInstance().getName(), " ");
}

TEST_F(Newcomer, IsShownTheSignUntilTheHospitalHasAName) {
    play(1);
    Tutorial::getInstance().reachStepOf(1020);
    ASSERT_TRUE(Tutorial::getInstance().isOver());
    play(4);
    EXPECT_FALSE(find("guide_words") || find("guide_frame")) << "the first cure is seen";
    play(30);
    EXPECT_FALSE(find("guide_words"));
    EXPECT_TRUE(find("guide_frame"));
    const engine::Point sign = ObjectsLoader::getInstance().building("namestone")->position();
    MapMgr::getInstance().moveToFocus(sign + engine::Point{0, 1000});
    play(1);
    EXPECT_FALSE(find("guide_frame")) << "there is nothing to point at";
    MapMgr::getInstance().moveToFocus(sign);
    play(1);
    ASSERT_TRUE(find("guide_frame"));
    // The sign leans: this corner of its picture is empty.
    tap(find("guide_frame")->toScreen({24, 24}));
    play(1);
    ASSERT_TRUE(find("new_name"));
    awaitAnswers();
    // With the window open, the frame has moved on from the sign to the name field, and a tap
    // there opens the field.
    tap(*find("guide_frame"));
    EXPECT_TRUE(dynamic_cast<engine::TextField&>(*find("new_name")).isOpen())
        << "the proposed name would be the free one";
    closeWindow(DialogId::hospital_name);
    play(1);
    ServerLink::getInstance().send("hospital_name", {{"h_name", "Sunny Hill"}, {"o_name", " "}});
    settle();
    play(1);
    EXPECT_FALSE(find("guide_frame"));
}

TEST_F(Newcomer, HearsNoMoreOfItOnceTheHospitalHasOutgrownIt) {
    play(2);
    ASSERT_TRUE(find("guide_words"));
    give(server::Count::level, 2);
    play(15);
    ASSERT_TRUE(Tutorial::getInstance().isOver());
    heard_.clear();
    look(60);
    // What follows << is worked out just when the check fails, so begin() is read from a set that
    // has something in it.
    EXPECT_TRUE(heard_.empty()) << *heard_.begin();
}

TEST_F(Newcomer, IsToldToPutDownARoomThatTheyHaveLifted) {
    const std::string desk = build(99, {31, 50}, Side::none);
    ASSERT_TRUE(until([&] { return status(desk) == RoomStatus::building; }));
    play(10);
    ASSERT_EQ(status(desk), RoomStatus::active);
    rooms().find(desk)->enabledMoving();
    play(1);
    EXPECT_EQ(Tutorial::getInstance().next(), (TutorialTask{"place", 99}));
}

TEST_F(Newcomer, IsShownHowToPutBackARoomThatNobodyAskedFor) {
    const std::string desk = build(99, {31, 50}, Side::none);
    ASSERT_TRUE(until([&] { return status(desk) == RoomStatus::building; }));
    play(10);
    // A second room 99 is taken in hand while one already stands, so the guide asks to cancel it
    // and not to place it.
    RoomMgr::getInstance().createRoom(99);
    play(1);
    ASSERT_EQ(Tutorial::getInstance().next(), (TutorialTask{"cancel", 99}));
    ASSERT_TRUE(find("guide_frame"));
    tap(*find("guide_frame"));
    play(1);
    EXPECT_FALSE(RoomMgr::getInstance().carried());
}

// Finds the first person in hand, or null when there is none. The pointer leads into the
// hospital's own list, so it shows later changes to that person.
const hospital::Person* personInHand() {
    for (const hospital::Person& person : OnShow::getInstance().hospital()->people) {
        if (person.doing == hospital::Doing::in_hand) return &person;
    }
    return nullptr;
}

// Nobody has taken her, or somebody has tapped her, which puts her down where she stands.
TEST_F(Newcomer, StillCatchesANurseWhoHasSetOutByHerself) {
    const std::string desk = build(99, {31, 50}, Side::none);
    ASSERT_TRUE(until([&] { return status(desk) == RoomStatus::building; }));
    play(10);
    // The first pass leaves the nurse alone until she sets out; the second taps her first, which
    // puts her down. Each hires from a different employee row.
    for (const bool is_tapped : {false, true}) {
        server::addMember(player(), *EmployeeRow::get(is_tapped ? 21001 : 21000));
        ASSERT_TRUE(until([&] { return find("in_hand"); }));
        // The handle keeps hold of her node, because find() can't reach it by this name once she
        // is out of the hand and the name is empty.
        const engine::Handle<> nurse = *find("in_hand");
        if (is_tapped) {
            play(1);
            const hospital::Person* const person = personInHand();
            ASSERT_TRUE(person);
            const Tile stood = person->walker.tile;
            tap(*nurse);
            EXPECT_EQ(person->walker.tile, stood);
            EXPECT_FALSE(personInHand());
        }
        for (int seconds = 0; seconds < 15 && !nurse->name().empty(); ++seconds) play(1);
        ASSERT_TRUE(nurse->name().empty());
        using enum engine::Touch::Phase;
        // The finger goes down on her and drags 150 to the right. Before it is lifted she must be
        // in hand again; had the map taken the touch, her name would still be empty.
        const engine::Point from = fingerOn(*nurse), to = from + engine::Point{150, 0};
        engine::stage().touch(0, began, from);
        engine::stage().touch(0, moved, to);
        play(0.1);
        EXPECT_EQ(nurse->name(), "in_hand") << "the map was moved";
        engine::stage().touch(0, ended, to);
        ASSERT_TRUE(until([&] { return !find("in_hand"); }));
    }
}

TEST_F(Newcomer, TapsTheWordsAwayAndNothingElse) {
    play(2);
    ASSERT_TRUE(find("guide_words"));
    // Behind their first letters stands the sign with the hospital's name.
    tap(fingerOn(*find("guide_words")) - engine::Point{90, 0});
    play(1);
    EXPECT_FALSE(find("guide_words"));
    // The words lie over the sign at this spot; an open window would mean that the tap had gone
    // through to it.
    EXPECT_FALSE(DialogManager::getInstance().isAnyOpen());
    EXPECT_TRUE(find("guide_frame"));
}

TEST_F(Newcomer, FindsNothingOverTheSideMenu) {
    RoomMgr::getInstance().createRoom(99);
    play(1);
    ASSERT_TRUE(find("guide_words") && find("guide_frame"));
    MenuView::getInstance().showMenu(true);
    play(1);
    EXPECT_FALSE(find("guide_words") || find("guide_frame"));
    MenuView::getInstance().showMenu(false);
    play(1);
    EXPECT_TRUE(find("guide_words") && find("guide_frame"));
}

TEST_F(Newcomer, IsShownTheWayBackToACardThatTheyHaveScrolledAway) {
    openWindow(DialogId::build_menu);
    play(1);
    ASSERT_TRUE(find("guide_hand")->shown());
    auto& cards = engine::widget<engine::UIPageView>(engine::stage().scene(), "strip");
    // Scrolls to the far end, away from the card that the guide means; the hand must still be
    // there to show the way back.
    cards.scrollTo(cards.reach());
    play(1);
    EXPECT_TRUE(find("guide_hand")->shown());
}

// The hand led past the answers, to the cross.
TEST_F(Newcomer, AnswersThePhoneAsTheyLike) {
    play(1);
    ASSERT_TRUE(find("guide_frame"));
    auto& phone = PhoneCalls::getInstance();
    phone.add({.kind = PhoneCall::praise, .disease = 200000, .model = 300000});
    showDecision(phone.events().front().id);
    play(1);
    EXPECT_TRUE(find("yes"));
    EXPECT_FALSE(find("guide_frame"));
}

TEST_F(Newcomer, IsNotLedToANameThatCostsGems) {
    constexpr int named = 70028;
    // Goes on from a step at which the name is no longer asked for. The same window that is framed
    // in an earlier test must stay without a frame here.
    Tutorial::getInstance().goOnFrom(named);
    openWindow(DialogId::hospital_name);
    play(1);
    EXPECT_TRUE(find("new_name"));
    EXPECT_FALSE(find("guide_frame"));
}

}  // namespace
