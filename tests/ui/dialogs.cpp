#include <string>

#include "app/config/dialog_id.h"
#include "app/contests/busy.h"
#include "app/controls/confirm_boxes.h"
#include "app/game.h"
#include "app/views/attention.h"
#include "app/views/message_box_request.h"
#include "app/views/open_while.h"
#include "app/views/ui_layers.h"
#include "app/views/waiting_veil.h"
#include "app/views/windows.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "net/client_events.h"
#include "net/events.h"
#include "ui/all_windows.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/message_box.h"

namespace {

// Writes +name when it is made and -name when it is destroyed, so the log shows which windows
// lived and also in which order they changed.
class Window final : public DialogScreen {
 public:
    Window(std::string& log, std::string name) : log_(log), name_(std::move(name)) { log_ += "+" + name_; }
    ~Window() override { log_ += "-" + name_; }

 private:
    std::string& log_;
    std::string name_;
};

// The windows write in it until the game has ended.
struct Log {
    std::string log_;
};

// Bases are destroyed in reverse order, so Log, named first, outlives GameTest and the windows
// that still write as they go. As a member of this class it would be gone before them.
class Dialogs : protected Log, public GameTest {
 protected:
    Dialogs() {
        UILayers::getInstance().initLayer(engine::stage().scene());
        // The real windows are registered first, and those the tests listen to replace them
        // afterwards. The layers must exist before either.
        dialogs().begin(allWindows());
        add(DialogId::settings, "setting");
        add(DialogId::bag, "bag");
        add(DialogId::recruit, "recruit");
        add(DialogId::out_of_money, "broke");
    }
    void add(int dialog, const std::string& name) {
        dialogs().replace(dialog,
                          [this, name](engine::Panel&) { return std::make_unique<Window>(log_, name); });
    }
    static DialogManager& dialogs() { return DialogManager::getInstance(); }
    void show(int dialog, bool open, std::any extra = {}) {
        // The event is only posted here. The two frames after it let the manager handle it before
        // the test looks.
        ClientEvents::getInstance().post(ShowWindow{dialog, open, std::move(extra)});
        frames(2);
    }
    // In its turn.
    static void tell(int dialog) {
        // The window isn't opened now, but when Attention calls the function, which may be many
        // frames later.
        Attention::getInstance().tell(News::debt, [dialog] {
            openWindow(dialog);
            return nullptr;
        });
    }
    void frames(int count) {
        for (int i = 0; i < count; ++i) engine_.frame(1.0 / 60);
    }
    // Empties the log as it reads it, so each check sees only what has happened since the one
    // before.
    std::string logged() { return std::exchange(log_, {}); }
};

TEST_F(Dialogs, OpeningOneClosesTheOthersButTheBankruptcy) {
    show(DialogId::out_of_money, true);
    show(DialogId::settings, true);
    // Showing a window that is open already must not make a second one, so the log names the
    // setting once.
    show(DialogId::settings, true);
    EXPECT_EQ(logged(), "+broke+setting");
    show(DialogId::bag, true);
    EXPECT_EQ(logged(), "-setting+bag");
    EXPECT_TRUE(dialogs().isOpen(DialogId::out_of_money));
    // A button that would open a window only closes the one that is open.
    frames(40);
    EXPECT_TRUE(dialogs().closeOpenWindow());
    // The bankruptcy is still open, but it isn't one that this call closes, so there is nothing
    // left for it to do.
    EXPECT_FALSE(dialogs().closeOpenWindow());
    EXPECT_EQ(logged(), "-bag");
}

// There is the bag, which may hold enough to pay with.
TEST_F(Dialogs, TheBankruptcyDoesntCoverTheSideMenu) {
    auto& menu = engine::stage().scene().add<engine::Node>();
    // The manager watches the menu from here on. While the menu is visible, the bankruptcy keeps
    // itself hidden though it stays open.
    dialogs().knowMenu(menu);
    show(DialogId::out_of_money, true);
    frames(40);
    const engine::Node& pay = *engine::stage().scene().find("pay");
    EXPECT_FALSE(pay.shown());
    menu.setVisible(false);
    frames(40);
    EXPECT_TRUE(pay.shown());
}

TEST_F(Dialogs, OneThatHasTimeDoesntCloseTheSideMenu) {
    auto& menu = engine::stage().scene().add<engine::Node>();
    dialogs().knowMenu(menu);
    tell(DialogId::bag);
    // Four seconds, plenty for a window that would come of itself. The same span is enough for it
    // to open once the menu is hidden.
    frames(240);
    EXPECT_EQ(logged(), "");
    menu.setVisible(false);
    frames(240);
    EXPECT_EQ(logged(), "+bag");
}

// There every second counts; and the answer to a tap may open something, which would close it.
TEST_F(Dialogs, OneThatHasTimeWaitsForTheEndOfAContestAndForAnAnswer) {
    engine::Registration contest = answerFor(Busy::summer, [] { return true; });
    auto& waiting = WaitingVeil::getInstance();
    waiting.begin(engine::stage().scene().add<engine::Node>());
    tell(DialogId::bag);
    frames(240);
    // The waiting begins before the contest ends, so there is no moment in between in which the
    // window could slip through.
    waiting.playWaiting();
    contest.end();
    frames(240);
    // Covers both spans at once: the log must be empty after the contest and after the waiting.
    EXPECT_EQ(logged(), "");
    waiting.clearWaiting();
    frames(240);
    EXPECT_EQ(logged(), "+bag");
}

TEST_F(Dialogs, TheBankruptcyTakesNoTouchesWhileItIsntSeen) {
    add(DialogId::chat, "chat");
    show(DialogId::out_of_money, true);
    frames(40);
    const engine::Node& pay = *engine::stage().scene().find("pay");
    // The middle of the button on the screen, taken while it can be seen, so that the same point
    // can be asked about under the chat.
    const engine::Point button = pay.toScreen({pay.size().width / 2, pay.size().height / 2});
    // Asks which node would get a touch there. Being open isn't enough, as the window could be
    // covered or hidden.
    const auto pays = [&] { return engine::stage().touchable(button) == &pay; };
    EXPECT_TRUE(pays());
    show(DialogId::chat, true);
    frames(10);
    EXPECT_FALSE(pays());
    show(DialogId::chat, false);
    frames(10);
    EXPECT_TRUE(pays());
    // The button can be reached again, but a tap meant for the chat mustn't pay, so it is refused
    // for a moment.
    EXPECT_TRUE(engine::stage().isTooEarly(pay)) << "the finger was busy with the chat";
}

TEST_F(Dialogs, OneThatHasTimeWaitsForTheOthers) {
    show(DialogId::settings, true);
    tell(DialogId::bag);
    frames(240);
    EXPECT_EQ(logged(), "+setting");
    show(DialogId::settings, false);
    frames(240);
    // The old window is gone before the new one comes, and the waiting one needs no second call.
    EXPECT_EQ(logged(), "-setting+bag");
}

// Who can't pay the bill sees first what the night has earned.
TEST_F(Dialogs, OneThatHasTimePassesNobodyWhoWaits) {
    show(DialogId::settings, true);
    // Told while the settings are open, so it has to wait. The debt is told later and mustn't
    // overtake it.
    Attention::getInstance().tell(News::greeting, [this] {
        log_ += "+earnings";
        return nullptr;
    });
    show(DialogId::settings, false);
    tell(DialogId::out_of_money);
    frames(330);
    EXPECT_EQ(logged(), "+setting-setting+earnings+broke");
}

struct Reader final : DialogScreen {
    struct Memory {
        int page = 1;
    };
    // Refers to a memory that outlives the screen, so a new Reader finds the page the last one
    // left. Without an earlier one, the page is 1.
    Memory& last = remembered<Memory>();
};

TEST_F(Dialogs, AClosedOneIsGoneWithAllItOpenedAndFindsItsPageAgain) {
    // A handle becomes empty when its node is destroyed, which lets the test ask for things that
    // may be gone.
    engine::Handle<engine::Panel> window;
    dialogs().replace(DialogId::recruit, [&](engine::Panel& made) {
        window = made;
        return std::make_unique<Reader>();
    });
    // Fetches the screen anew at each call, because the Reader of the first opening is destroyed
    // before the second.
    const auto page = [] { return &dynamic_cast<Reader&>(*dialogs().screen(DialogId::recruit)).last.page; };
    show(DialogId::recruit, true);
    *page() = 3;
    // Hangs beside the window, not in it, and still has to go when the window is closed.
    const engine::Handle<> beside = window->parent()->add<engine::Node>();
    const engine::Handle<> question = NoticeBox::show(*window, "Really?", "Yes");
    int ticks = 0;
    window->every(0.01, [&] { ++ticks; });
    show(DialogId::recruit, false);
    EXPECT_FALSE(window || beside || question);
    // Set back after the closing, so that only ticks of a timer that outlived its window would
    // count.
    ticks = 0;
    frames(10);
    EXPECT_EQ(ticks, 0);
    show(DialogId::recruit, true);
    EXPECT_EQ(*page(), 3);
}

// Whoever was about to tap it doesn't mean what lay below.
TEST_F(Dialogs, WhereOneHasGoneByItselfNothingIsTappedForAMoment) {
    const engine::Size screen = engine::stage().size();
    const engine::Point middle{screen.width / 2, screen.height / 2};
    show(DialogId::settings, true);
    frames(60);
    show(DialogId::settings, false);
    EXPECT_TRUE(engine::stage().isTooEarly(middle));
    // Forty frames are two thirds of a second. The pause must be over by then, or the player would
    // find the game deaf.
    frames(40);
    EXPECT_FALSE(engine::stage().isTooEarly(middle));

    show(DialogId::settings, true);
    frames(60);
    EXPECT_TRUE(engine::closeFrontWindow());
    frames(2);
    EXPECT_FALSE(dialogs().isOpen(DialogId::settings));
    EXPECT_FALSE(engine::stage().isTooEarly(middle)) << "the player closed it with a key, and taps on";

    show(DialogId::out_of_money, true);
    show(DialogId::settings, true);
    frames(60);
    // The bankruptcy closes underneath the settings. What lies under the finger hasn't changed, so
    // no pause is due.
    show(DialogId::out_of_money, false);
    EXPECT_FALSE(engine::stage().isTooEarly(middle)) << "another window lay over it";
}

// The finger that opened it may tap twice.
TEST_F(Dialogs, ANewWindowTakesNoTapInItsFirstHalfSecond) {
    int clicks = 0;
    engine::Handle<engine::Button> button;
    dialogs().replace(DialogId::recruit, [&](engine::Panel& made) {
        auto& wide = made.add<engine::Button>();
        wide.setSize({100, 100});
        wide.onClick([&] { ++clicks; });
        button = wide;
        return std::make_unique<Reader>();
    });
    frames(1);
    show(DialogId::recruit, true);
    frames(1);
    // Three frames after the request, a twentieth of a second, far within the pause.
    tap(*button);
    EXPECT_EQ(clicks, 0);
    // Closing is held back in the same way: the call reports that it was dealt with, but the
    // window stays.
    EXPECT_TRUE(dialogs().closeOpenWindow());
    EXPECT_TRUE(dialogs().isOpen(DialogId::recruit));
    frames(40);
    tap(*button);
    EXPECT_EQ(clicks, 1);

    // A notice box is no window of the manager, yet its buttons keep the same pause.
    const engine::Handle<> question = NoticeBox::show(engine::stage().scene(), "Really?", "Yes");
    engine::Node& yes = *engine::widget<engine::Panel>(*question, "choices").children().front();
    frames(1);
    tap(yes);
    EXPECT_TRUE(question);
    frames(40);
    tap(yes);
    // The box goes with the next frame, not within the tap itself.
    frames(1);
    EXPECT_FALSE(question);
}

// The first one was free; its answer puts a price on the button, under the finger.
TEST_F(Dialogs, AFreeTryDoesNotBuyTheNextOne) {
    int tries = 0;
    engine::Handle<engine::Button> button;
    dialogs().replace(DialogId::recruit, [&](engine::Panel& made) {
        auto& again = made.add<engine::Button>();
        again.setSize({100, 100});
        again.onClick([&] { ++tries; });
        button = again;
        return std::make_unique<Reader>();
    });
    frames(1);
    show(DialogId::recruit, true);
    frames(60);
    tap(*button);
    ASSERT_EQ(tries, 1);
    frames(10);
    // From now on a tap would cost something, and a new pause begins though the window has been
    // open for long.
    button->setSpends(true);
    frames(40);
    // Forty frames are enough for a new window, but not for a button that has just got a price.
    // Thirty more, seventy in all, are.
    tap(*button);
    EXPECT_EQ(tries, 1);
    frames(30);
    tap(*button);
    EXPECT_EQ(tries, 2);
}

TEST_F(Dialogs, AQuestionGoesWithWhatItAsksAbout) {
    bool runs = true;
    const engine::Handle<> box = NoticeBox::show(engine::stage().scene(), "Stop it?", "Yes");
    // The box asks the function again and again, so runs has to live as long as the box does.
    openWhile(*box, [&] { return runs; });
    frames(60);
    EXPECT_TRUE(box);
    runs = false;
    // Not under a finger that is about to answer.
    engine::stage().touch(0, engine::Touch::Phase::began, {5, 5});
    frames(30);
    EXPECT_TRUE(box);
    // The condition has failed already, and the box was only waiting for the finger to be lifted.
    engine::stage().touch(0, engine::Touch::Phase::ended, {5, 5});
    frames(30);
    EXPECT_FALSE(box);
}

// The coins were there for a moment, until the day's bill.
TEST_F(Dialogs, GoodNewsThatIsOverLeavesTheQuestionAsItWas) {
    bool is_short = true;
    show(DialogId::question, true,
         MessageBoxRequest{.title = "Too few", .keepUp = [&](MessageBoxRequest& now) {
                               // Runs repeatedly while the box is open and may change the request:
                               // with enough coins it goes on, otherwise it names the gems that
                               // are needed.
                               if (!is_short) return now.goOn();
                               now.needGems = 3;
                           }});
    const auto title = [this] {
        // A second has to pass first, so that the box can notice the change before its title is
        // read.
        frames(60);
        return engine::widget<engine::Label>(engine::stage().scene(), "title").text();
    };
    EXPECT_EQ(title(), "Too few");
    is_short = false;
    EXPECT_NE(title(), "Too few");
    is_short = true;
    // The title is back as it was asked, so what the good news wrote over it hasn't been kept.
    EXPECT_EQ(title(), "Too few");
}

TEST_F(Dialogs, ATouchThatNobodyTakesClosesTheWindow) {
    // Called directly instead of by an event, so the window is there at once and no frame is
    // needed.
    dialogs().showWindow(DialogId::recruit, true);
    int outside = 0;
    const auto listening = dialogs().touchedOutside.listen([&] { ++outside; });
    // The veil behind a window keeps touches to itself.
    engine::stage().touch(0, engine::Touch::Phase::began, {5, 5});
    EXPECT_TRUE(dialogs().isOpen(DialogId::recruit));
    dialogs().hideDialog();
    engine::stage().touch(0, engine::Touch::Phase::began, {5, 5});
    // Two touches at the same point, but only the one without a window counts as outside.
    EXPECT_EQ(outside, 1);
}

TEST_F(Dialogs, TheMessageBoxTakesTheNewestQuestionAndAnswersItOnce) {
    std::string answers;
    const auto ask = [&](const char* name) {
        show(DialogId::question, true,
             MessageBoxRequest{
                 .title = name, .content = "?", .callBack = [&answers, name] { answers += name; }});
    };
    ask("first");
    // The box is open already, so the second question takes the place of the first, whose callback
    // must never run.
    ask("second");
    engine::Node* window = engine::stage().scene().find("confirm")->parent();
    EXPECT_EQ(engine::widget<engine::Label>(*window, "title").text(), "second");
    press(engine::widget<engine::Button>(*window, "confirm"));
    frames(2);
    // Each answer adds its name, so a callback run twice or the first one's answer would show in
    // the text.
    EXPECT_EQ(answers, "second");
    EXPECT_FALSE(dialogs().isOpen(DialogId::question));
}

}  // namespace
