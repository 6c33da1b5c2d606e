/*
 * Tests windows described in text files, and the widgets and scripted input that work on them. The
 * fixture writes a layout into a temporary folder that its Engine reads from, loads it into the
 * scene and collects the complaints; tests then look at the places of named widgets or at what was
 * complained about. Room for a changed text is made in the next engine_.frame, while touches go
 * straight to the stage. WidgetTest builds on the same fixture but makes its widgets in code.
 */
#include "engine/layout.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/keyboard.h"
#include "engine/kit.h"
#include "engine/layout_file.h"
#include "engine/script.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/text_field.h"
#include "fuzz.h"
#include "log_lines.h"
#include "temporary_folder.h"

using namespace engine;

namespace {

class LayoutTest : public testing::Test {
 protected:
    LayoutTest() : engine_({.resources = {folder_.path}}) {
        // Looked-up texts carry their number, so a test sees which one was asked for.
        engine_.texts = [](int id) { return "text " + std::to_string(id); };
    }
    Panel& load(const std::string& text) {
        writeFile(folder_ / "window.layout", text);
        // The file has the same name each time, so the kit has to read it anew or it could answer
        // with the layout before.
        kit().readAnew();
        return loadLayout(stage().scene(), "window.layout");
    }
    // The order matters: engine_ is built with the path of folder_, so it must come after it, and
    // complaints_ is there before the engine starts and until it has ended.
    ErrorLines complaints_;
    TemporaryFolder folder_;
    Engine engine_;
};

TEST_F(LayoutTest, PlacesByEdgesRowsAndWhatIsLeftOver) {
    Panel& root = load(R"(
panel size=200x100
  color a size=20x10 at=right-5,top-6
  row bar gap=10 at=left,bottom size=200x20
    color b size=20x20
    color c size=20x20 grow=1
    color d size=30x10
  color e size=10x10 at=center+1,40
  button f height=20 pad=5 at=left,top
    color size=30x4
)");
    // Frames are in the parent's coordinates, y upwards. a: 200 - 5 - 20 = 175 and 100 - 6 - 10 =
    // 84. c gets what b, d and two gaps leave: 200 - 20 - 30 - 20 = 130. d is centred in the row:
    // (20 - 10) / 2 = 5. e: (200 - 10) / 2 + 1 = 96. f is as wide as its content and padding: 30 +
    // 2 * 5 = 40.
    const auto place = [&](const char* name) { return root.find(name)->frame(); };
    EXPECT_EQ(place("a"), (Rect{175, 84, 20, 10}));
    EXPECT_EQ(place("c"), (Rect{30, 0, 130, 20}));
    EXPECT_EQ(place("d"), (Rect{170, 5, 30, 10}));
    EXPECT_EQ(place("e"), (Rect{96, 40, 10, 10}));
    EXPECT_EQ(place("f"), (Rect{0, 80, 40, 20}));
    EXPECT_EQ(complaints_, std::vector<std::string>());
}

TEST_F(LayoutTest, WhatStandsBesideATextMakesRoomForIt) {
    Panel& root = load(R"(
panel size=400x100
  label price text=1 at=left+10,bottom
  column at=right-10,top
    row bar
      label time text=1
      color icon size=20x20
)");
    const auto end = [&](const char* name) {
        const Rect place = root.find(name)->frame();
        return place.x + place.width;
    };
    // A long text first and then a short one, so the room must shrink as well as grow.
    for (const char* text : {"23 h 59 min", "1 h"}) {
        for (const char* label : {"time", "price"}) widget<Label>(root, label).setText(text);
        engine_.frame(0);
        EXPECT_FLOAT_EQ(root.find("icon")->frame().x, end("time"));
        // The frame of bar is within the column, whose own x has to be added. The right edge stays
        // at 400 - 10 = 390, and the column grows to the left.
        EXPECT_FLOAT_EQ(root.find("bar")->parent()->frame().x + end("bar"), 390);
        EXPECT_FLOAT_EQ(root.find("price")->frame().x, 10);
    }
    // Also when only the row was arranged.
    widget<Label>(root, "time").setText("nobody new comes in");
    widget<Panel>(root, "bar").arrange();
    engine_.frame(0);
    EXPECT_FLOAT_EQ(root.find("bar")->parent()->frame().x + end("bar"), 390);

    // Nothing is arranged where no text has another size, nor twice where the window did it.
    const Point moved{7, 7};
    widget<Label>(root, "time").setText("2 h 30 min");
    root.arrange();
    // A mark: arranging would put the icon back beside its text, so it stays at 7,7 only if
    // neither frame arranges.
    root.find("icon")->setPosition(moved);
    engine_.frame(0);
    widget<Label>(root, "time").setText("2 h 30 min");
    engine_.frame(0);
    EXPECT_EQ(root.find("icon")->position(), moved);
}

TEST_F(LayoutTest, StylesAndPatternsGiveWhatTheirUseDoesNotSay) {
    Panel& root = load(R"(
style big font=40 color=#ff0000
define box text
  panel size=50x50
    label words text=$text style=big font=30
    slot
box first text=600100 size=80x50 tag=7
  label inside text=1 color=big
)");
    // What the use of box says goes to its outermost widget and wins there: width 80 over 50. Its
    // text takes the place of $text, and its child goes where the slot is.
    EXPECT_EQ(root.tag(), 7);
    EXPECT_EQ(root.size().width, 80);
    const auto& label = widget<Label>(root, "words");
    EXPECT_EQ(label.text(), "text 600100");
    // The label's own font=30 wins over the 40 of its style, while the colour still comes from the
    // style.
    EXPECT_EQ(label.style().size, 30);
    EXPECT_EQ(label.style().color, (Color{255, 0, 0, 255}));
    EXPECT_EQ(widget<Label>(root, "inside").style().color, (Color{255, 0, 0, 255}));
    EXPECT_EQ(complaints_, std::vector<std::string>());
}

// Each mistake is told with its line, and the rest of the window stands.
TEST_F(LayoutTest, TellsEveryMistakeWithItsLine) {
    Panel& root = load(R"(panel size=200x100
  colour a size=20x10
  color b size=20xten
  label c font=12 bold=1
  button d style=purple
define loop
  panel
    loop
    loop
    loop
)");
    EXPECT_NE(root.find("b"), nullptr);
    EXPECT_EQ(complaints_, (std::vector<std::string>{
                               "window.layout:5: there is no style \"purple\"",
                               "window.layout:2: there is no widget \"colour\"",
                               "window.layout:3: expected numbers, found \"ten\"",
                               "window.layout:4: \"label\" has no \"bold\"",
                           }));
    complaints_.clear();
    makeFromLayout("window.layout", "loop");
    EXPECT_EQ(complaints_,
              (std::vector<std::string>{
                  "window.layout:5: there is no style \"purple\"",
                  "window.layout:8: expected an end, found what uses itself, or far too much else",
              }));
    complaints_.clear();
    // Even for a name that isn't there, widget gives something to call, so the caller goes on
    // after the complaint.
    widget<Button>(root, "buy").setEnabled(false);
    loadLayout(stage().scene(), "missing.layout");
    EXPECT_EQ(complaints_, (std::vector<std::string>{
                               "window.layout: expected a widget \"buy\" of its kind, found none",
                               "missing.layout: expected a layout, found no such file",
                           }));
}

TEST_F(LayoutTest, NothingThatAFileSaysBreaksTheGame) {
    const std::string window = R"(style big font=40 color=#ff0000
define box text
  row size=50x50 pad=4 columns=2
    label words text=$text style=big
    slot
box first text=600100 at=center,top-4 tag=7
  list l size=50x20 gap=3
    button b text=abc size=20x20
  bar size=20x4 percent=30
)";
    Canvas canvas;
    canvas.begin(96, 64, 0.1f);
    fuzz({window}, 400, [&](const std::string& text) {
        load(text);
        engine_.frame(0.01);
        engine_.draw(canvas);
        // Windows of earlier rounds would otherwise pile up in the scene and be run and drawn
        // again.
        stage().scene().removeChildren();
    });
}

class WidgetTest : public LayoutTest {
 protected:
    // Goes in five equal steps, the last of them at the end point, before the finger lifts. No
    // frame runs in between.
    void drag(Point from, Point to) {
        stage().touch(0, Touch::Phase::began, from);
        for (int i = 1; i <= 5; ++i)
            stage().touch(0, Touch::Phase::moved, from + (to - from) * (static_cast<float>(i) / 5));
        stage().touch(0, Touch::Phase::ended, to);
    }
};

TEST_F(WidgetTest, AListScrollsUnderAFingerThatWentDownOnAButton) {
    List& list = stage().scene().add<List>();
    list.setAnchor({0, 0});
    list.setSize({100, 100});
    int clicks = 0;
    for (int i = 0; i < 10; ++i) {
        auto button = make<Button>();
        button->setSize({100, 42});
        button->onClick([&] { ++clicks; });
        list.addItem(std::move(button));
    }
    list.arrange();
    // Ten items of 42 and nine gaps of 8 make 492, of which 100 are in view.
    EXPECT_EQ(list.reach(), (Point{0, 10 * 42 + 9 * 8 - 100}));
    // A slip of 2 and 5 is still a tap and scrolls nothing. The way of 50 below belongs to the
    // list, and the button under the finger gets no click.
    drag({50, 90}, {52, 85});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(list.scrolled(), Point{});
    drag({50, 20}, {50, 70});
    EXPECT_EQ(clicks, 1);
    EXPECT_GT(list.scrolled().y, 30);
}

TEST_F(WidgetTest, QuickTurnsOfTheWheelLeadAsFarAsSlowOnes) {
    List& list = stage().scene().add<List>();
    list.setAnchor({0, 0});
    list.setSize({100, 100});
    list.addItem(make<ColorLayer>(Color{}, Size{100, 1000}));
    list.arrange();
    // Four turns of 60 make 240 either way. With 0.025 seconds between them a turn may come while
    // the list is still moving, so it must add to where the list is going, not to where it is.
    for (const double pause : {0.3, 0.025}) {
        list.scrollTo({});
        for (int turn = 0; turn < 4; ++turn) {
            engine_.wheel(-1, {50, 50});
            engine_.frame(pause);
        }
        engine_.frame(0.3);
        EXPECT_FLOAT_EQ(list.scrolled().y, 240) << pause;
    }
}

TEST_F(WidgetTest, AFieldTakesCharactersOfEveryLanguageUpToItsLimit) {
    auto& field = stage().scene().add<TextField>(Size{200, 40});
    field.setPosition({100, 100});
    field.setMaxLength(4);
    Script script("0 tap at 100 100\n0.1 type 阳光医院好\n0.2 key enter");
    for (int i = 0; i < 30; ++i) {
        script.advance(1.0 / 60);
        engine_.frame(1.0 / 60);
    }
    EXPECT_EQ(script.failure(), "");
    // The limit counts characters, not bytes: four of the five stay, though they take 12 bytes in
    // UTF-8.
    EXPECT_EQ(field.text(), "阳光医院");
    EXPECT_FALSE(field.isOpen());
}

TEST_F(WidgetTest, AFilterLooksOverWhatIsTypedIntoAField) {
    auto& field = stage().scene().add<TextField>(Size{200, 40});
    // Without that character find gives npos, and substr keeps the whole text.
    field.setFilter([](const std::string& text) { return text.substr(0, text.find("坏")); });
    field.open();
    keyboard().typed("好");
    keyboard().typed("坏的");
    keyboard().typed("人");
    EXPECT_EQ(field.text(), "好人");

    // A masked word may be longer than before: the field still holds no more than it can.
    field.setMaxLength(4);
    field.setFilter([](const std::string& text) { return text + "***"; });
    keyboard().typed("好");
    // Six characters come out of the filter; the limit of 4 is applied after it.
    EXPECT_EQ(field.text(), "好人好*");

    // Some words can only be told once they are whole.
    field.setFilter({});
    field.setLastFilter([](const std::string& text) { return text == "ass" ? "***" : text; });
    field.setText("as");
    for (const char* const letter : {"s", "e", "t"}) keyboard().typed(letter);
    // The last filter isn't asked while typing, or the word would have been masked on the way. The
    // t is one too many for the limit.
    EXPECT_EQ(field.text(), "asse");
    field.setText("ass");
    EXPECT_EQ(field.text(), "ass");
    field.close();
    EXPECT_EQ(field.text(), "***");
}

TEST(LayoutFile, ScriptsNameTheStepThatCannotBeCarriedOut) {
    Engine engine({});
    // An unknown step is refused when the script is read, but a target that is missing shows only
    // as the script runs.
    EXPECT_THROW(Script("1 dance"), std::runtime_error);
    Script script("# a comment\n0 tap text nobody");
    for (int i = 0; i < 300; ++i) script.advance(1.0 / 60);
    // The comment counts as a line too.
    EXPECT_EQ(script.failure(), "line 2, \"tap text nobody\": it is not there");
}

}  // namespace
