/*
 * Plays through a small form with three text fields and two buttons, using the same keyboard and
 * touch calls for each test. The fixture writes a layout into a temporary folder, lets an engine
 * load it, and has the buttons write their names into a string that tests compare. Keys go to
 * whichever field is open, so a test opens a field before it types. Where time matters, as between
 * clicks or in an animation, the test moves it with engine_.frame.
 */
#include "engine/widgets/form.h"
#include "engine/action.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/files.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"
#include "engine/widgets/veil.h"
#include "temporary_folder.h"

using namespace engine;

namespace {

// The order of the members matters: the folder has to exist before the engine gets its path, and
// it outlives the engine. pressed_ collects the name of each button pressed, with a blank behind
// it, so order and number can be checked in one comparison.
class FormTest : public testing::Test {
 protected:
    FormTest() : engine_({.resources = {folder_.path}}) {
        writeFile(folder_ / "form.layout", R"(
panel size=400x300
  field name size=200x40 at=center,220
  field unseen size=200x40 at=center,180 hidden
  field password size=200x40 at=center,140
  button send enter size=100x40 at=center,60
  button close size=40x40 at=right,top
)");
        form_ = &loadLayout(stage().scene(), "form.layout");
        form_->setPosition({480, 320});
        for (const std::string name : {"send", "close"}) {
            // The name is captured by value, because the handler runs long after the loop variable
            // is gone.
            widget<Button>(*form_, name).onClick([this, name] { pressed_ += name + " "; });
        }
    }
    TextField& field(const char* name) { return widget<TextField>(*form_, name); }
    void press(Keyboard::Key key) { keyboard().pressed(key); }

    TemporaryFolder folder_;
    Engine engine_;
    Panel* form_ = nullptr;
    std::string pressed_;
};

TEST_F(FormTest, TabGoesFromFieldToField) {
    field("name").open();
    // The hidden field lies between the two others in the layout and has to be passed over. After
    // the last field comes the first again, and going back from the first leads to the last.
    press(Keyboard::Key::next);
    EXPECT_TRUE(field("password").isOpen());
    EXPECT_FALSE(field("name").isOpen());
    press(Keyboard::Key::next);
    EXPECT_TRUE(field("name").isOpen());
    press(Keyboard::Key::previous);
    keyboard().typed("secret");
    EXPECT_EQ(field("password").text(), "secret");
}

TEST_F(FormTest, EnterSendsWhatIsCompleteAndElseGoesOn) {
    auto& send = widget<Button>(*form_, "send");
    // Enter depends on the button: while it is disabled, the key moves on to the next field and
    // presses nothing. Once it is enabled, the same key presses it and the keyboard closes.
    send.setEnabled(false);
    field("name").open();
    press(Keyboard::Key::enter);
    EXPECT_TRUE(field("password").isOpen());
    EXPECT_EQ(pressed_, "");
    send.setEnabled(true);
    press(Keyboard::Key::enter);
    EXPECT_EQ(pressed_, "send ");
    EXPECT_FALSE(keyboard().isOpen());
}

// Whoever copies their letter, looks elsewhere and writes on has lost nothing. Only what was proposed goes,
// however the field was closed.
TEST_F(FormTest, OnlyWhatWasProposedIsWrittenOver) {
    TextField& letter = field("name");
    // Marks everything twice and leaves once by escape and once by close(), so both ways have to
    // drop the mark. Only then is a letter typed: it is added to the user's own text, but replaces
    // a proposed one.
    const auto markAndComeBack = [&] {
        letter.open();
        press(Keyboard::Key::selectAll);
        press(Keyboard::Key::escape);
        letter.open();
        press(Keyboard::Key::selectAll);
        letter.close();
        letter.open();
        keyboard().typed("!");
        letter.close();
    };
    letter.setText("Dear Ben");
    markAndComeBack();
    EXPECT_EQ(letter.text(), "Dear Ben!");
    letter.propose("Dear Ben");
    markAndComeBack();
    EXPECT_EQ(letter.text(), "!");
}

TEST_F(FormTest, EnterGoesOnInALetter) {
    // Without this the button would take the key. Now it goes to the field, where it shows up as a
    // blank between the two pieces of text.
    widget<Button>(*form_, "send").setTakesEnter(false);
    TextField& letter = field("name");
    letter.setWraps(true);
    letter.open();
    keyboard().typed("Dear Ben,");
    press(Keyboard::Key::enter);
    keyboard().typed("thank you!");
    EXPECT_EQ(letter.text(), "Dear Ben, thank you!");
}

TEST_F(FormTest, EscapeClosesOnlyWhatIsInFront) {
    // A card without a button that closes it.
    Panel& card = stage().scene().add<Panel>();
    card.setSize({200, 50});
    card.setPosition({480, 100});
    card.setTouchEnabled(true);
    // Removes the card from within its own handler, so the reference must not be used after the
    // first closeFrontWindow() below.
    card.onEscape([&card] { card.remove(); });
    EXPECT_TRUE(closeFrontWindow());
    EXPECT_EQ(pressed_, "");
    // With the card gone, the form is in front, and its close button is pressed. The form stays,
    // since the handler only writes down the name.
    EXPECT_TRUE(closeFrontWindow());
    EXPECT_EQ(pressed_, "close ");
    // A question that has to be answered.
    stage().scene().add<Veil>(100.f);
    // The form with its close button still lies behind, but the veil keeps it from being reached.
    EXPECT_FALSE(closeFrontWindow());
}

TEST_F(FormTest, AVeilCoversTheScreenHoweverHighItsWindowBecomes) {
    Panel& window = stage().scene().add<Panel>();
    window.setSize({400, 300});
    window.setPosition({480, 320});
    const Veil& veil = window.add<Veil>();
    // The veil was made for a window 300 high. It has to follow the new height, or its corner
    // would no longer be that of the screen.
    window.setSize({400, 100});
    engine_.frame(0.1);
    EXPECT_EQ(veil.toScreen({0, 0}), (Point{0, 0}));
    EXPECT_EQ(veil.size(), stage().size());
    // And while it opens.
    window.run(sequence(scaleTo(0.1, 1.05f), scaleTo(0.1, 1)));
    // Scaling the window scales its children too. The shade may stick out over the screen but must
    // not leave an edge free. Ten frames of 0.025 make 0.25 seconds, so the whole animation of 0.2
    // is seen.
    const Node& shade = *veil.children().front();
    for (int frame = 0; frame < 10; ++frame) {
        engine_.frame(0.025);
        const Point from = shade.toScreen({0, 0}),
                    to = shade.toScreen({shade.size().width, shade.size().height});
        EXPECT_TRUE(from.x <= 0 && from.y <= 0 && to.x >= stage().size().width &&
                    to.y >= stage().size().height)
            << frame;
    }
}

TEST_F(FormTest, TheCursorOfAnEmptyFieldStandsWhereTheFirstLetterComes) {
    TextField& name = field("name");
    // Relies on the order of children within the field: the cursor is the last child of its last
    // child.
    const Node& cursor = *name.children().back()->children().back();
    name.open();
    const float before = cursor.position().y;
    keyboard().typed("a");
    EXPECT_NEAR(cursor.position().y, before, 0.5);
}

TEST_F(FormTest, WhatIsMarkedIsReplacedAndAClickPutsTheCursorBetweenLetters) {
    TextField& name = field("name");
    name.open();
    keyboard().typed("draft");
    press(Keyboard::Key::selectAll);
    // The line break turns into a blank and the tab at the end is dropped.
    keyboard().typed("AN\nNA\t");  // pasted
    EXPECT_EQ(name.text(), "AN NA");
    press(Keyboard::Key::selectAll);
    press(Keyboard::Key::backspace);
    EXPECT_EQ(name.text(), "");
    keyboard().typed("阳光医院");
    name.close();

    // The text starts 10 points into the field, so adding the width of two signs gives the place
    // between the second and the third.
    const float before = fonts().measure("阳光", TextStyle{.size = 18}).width;
    const Point at = name.toScreen({10 + before, 20});
    const auto click = [](Point where) {
        stage().touch(0, Touch::Phase::began, where);
        stage().touch(0, Touch::Phase::ended, where);
    };
    click(name.toScreen({10, 20}));
    // Follows the first click at once, but at another place, so it sets the cursor instead of
    // marking everything.
    click(at);
    keyboard().typed("好");
    EXPECT_EQ(name.text(), "阳光好医院") << "the second click was a better one";
    // Lets a second pass, so that the next clicks are not counted together with the earlier ones.
    engine_.frame(1);
    click(at);
    click(at);
    keyboard().typed("医院");
    EXPECT_EQ(name.text(), "医院") << "a double click marks it all";
    name.setText("a line that is much longer than the field in which somebody has written it");
    engine_.frame(1);
    for (int clicks = 0; clicks < 3; ++clicks) click(at);
    keyboard().typed("医院");
    EXPECT_EQ(name.text(), "医院") << "so do three, also where the first one moves a long line";
}

// Most of it stands outside the field, and moves with the first click.
TEST_F(FormTest, ADoubleClickOnAWordOfATalkKeepsTheRest) {
    TextField& words = field("name");
    words.setGoesOn(true);
    words.open();
    const auto writtenAfterClicks = [&](int number) {
        words.setText("Who of you would lend me a good nurse until tomorrow?");
        engine_.frame(1);
        for (int clicks = 0; clicks < number; ++clicks) {
            for (const auto phase : {Touch::Phase::began, Touch::Phase::ended})
                stage().touch(0, phase, words.toScreen({100, 20}));
        }
        keyboard().typed("!");
        return words.text();
    };
    const std::string once = writtenAfterClicks(1);
    // The sentence has 53 characters, so more than 50 means that the typed one was added and
    // nothing was replaced. Two clicks must give the same, and only three mark it all.
    EXPECT_GT(once.size(), 50u);
    EXPECT_EQ(writtenAfterClicks(2), once);
    EXPECT_EQ(writtenAfterClicks(3), "!");
}

TEST_F(FormTest, WhatIsDrawnAsOneIsErasedAsOneAndNeverCutInTwo) {
    TextField& name = field("name");
    // In code points, "Dr" is two and the emoji four, which makes six. The flag needs two more and
    // would pass the limit of seven by one, so it is left out whole.
    name.setMaxLength(7);
    name.open();
    keyboard().typed("Dr👩‍⚕️🇫🇷");
    EXPECT_EQ(name.text(), "Dr👩‍⚕️") << "half a flag would be a letter";
    // Zero lifts the limit, so that more can be typed.
    name.setMaxLength(0);
    // One step passes the whole emoji, so the accented letter lands behind "Dr". One backspace
    // then takes the letter together with its accent, and one remove takes the emoji.
    press(Keyboard::Key::left);
    keyboard().typed("e\u0301");
    press(Keyboard::Key::backspace);
    EXPECT_EQ(name.text(), "Dr👩‍⚕️");
    press(Keyboard::Key::remove);
    EXPECT_EQ(name.text(), "Dr");
}

}  // namespace
