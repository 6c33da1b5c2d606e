/*
 * Opens confirmation boxes over a plain window and answers them by touch, click, Escape or typing.
 * It checks that an answer counts once, that a box disappears along with whatever asked for it,
 * and that its text and buttons stay within reach. Handles show whether a box still exists; they
 * are read after another frame, in which closed boxes go.
 */
#include "app/controls/confirm_boxes.h"
#include "engine/keyboard.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "engine/widgets/text_field.h"
#include "game.h"

namespace {

using engine::Button;
using engine::Node;

class ConfirmBoxTest : public GameTest {
 protected:
    // Counts the buttons from 0 in the order of the choices. The cast is unchecked, so "choices"
    // may hold nothing but buttons.
    static Button& choice(Node& box, int place = 0) {
        return static_cast<Button&>(*engine::widget<engine::Panel>(box, "choices").children().at(place));
    }

    Node& window_ = engine::stage().scene().add<Node>();
};

TEST_F(ConfirmBoxTest, ActsOnceAndMayAskTheNextQuestion) {
    int paid = 0;
    // Declared outside the action, which fills it while the first box is being answered.
    engine::Handle<> second;
    const engine::Handle<> first = NoticeBox::show(window_, "Buy it?", "Yes", [&] {
        ++paid;
        second = NoticeBox::show(window_, "Really?", "Yes");
    });
    play(0.6);
    Button& button = choice(*first);
    const engine::Point at = button.toScreen({20, 20});
    // Two fingers press the button before either is lifted, so both could complete a click. Only
    // one may pay, and the box opened by the action must outlive the closing of the first.
    for (int tap = 0; tap < 2; ++tap) {
        engine::stage().touch(tap, engine::Touch::Phase::began, at);
    }
    for (int tap = 0; tap < 2; ++tap) {
        engine::stage().touch(tap, engine::Touch::Phase::ended, at);
    }
    engine_.frame(0);
    EXPECT_EQ(paid, 1);
    EXPECT_FALSE(first);
    EXPECT_TRUE(second);
}

TEST_F(ConfirmBoxTest, KeepsTouchesFromWhatLiesBelowAndGoesWithWhoAsks) {
    int touched = 0;
    // The window covers the whole stage and takes any touch, so the tap in the corner would be
    // counted if the box let it through.
    window_.setSize(engine::stage().size());
    window_.setAnchor({0, 0});
    window_.onTouch([&](const engine::Touch&) { return ++touched > 0; });
    const engine::Handle<> box = NoticeBox::show(window_, "Leave?", "Yes");
    tap({5, 5});
    EXPECT_EQ(touched, 0);
    window_.remove();
    engine_.frame(0);
    EXPECT_FALSE(box);

    // This box belongs to the scene itself, so replacing the scene has to take it away.
    const engine::Handle<> exit = NoticeBox::show(engine::stage().scene(), "Leave the game?", "Yes");
    engine::stage().setScene(engine::make<Node>());
    engine_.frame(0);
    EXPECT_FALSE(exit) << "the scene that asked has gone";
}

TEST_F(ConfirmBoxTest, WhatATouchAnywhereClosesEscapeClosesToo) {
    // It has neither a cross nor a choice, so that closing by a touch anywhere is all that Escape
    // can follow.
    const engine::Handle<> box =
        ConfirmBox::show(window_, {.text = "A medal", .closes = false, .closes_anywhere = true});
    EXPECT_TRUE(engine::closeFrontWindow());
    engine_.frame(0);
    EXPECT_FALSE(box);
}

// On a keyboard there is no other way out.
TEST_F(ConfirmBoxTest, EscapeSaysNoWhereThereIsNoCross) {
    bool agreed = false, refused = false;
    const engine::Handle<> box = ConfirmBox::show(
        window_,
        {.text = "Build it?",
         .choices = {{"No", [&] { refused = true; }, ConfirmBox::white}, {"Yes", [&] { agreed = true; }}},
         .closes = false});
    EXPECT_EQ(box->find("close"), nullptr);
    EXPECT_TRUE(engine::closeFrontWindow());
    engine_.frame(0);
    // Neither may be true: the box has gone, and Escape has not been taken for a yes.
    EXPECT_FALSE(box || agreed);
    EXPECT_TRUE(refused);
}

TEST_F(ConfirmBoxTest, OnlyATypedYesConfirms) {
    Node& box = ConfirmBox::show(window_, {.text = "Type yes", .choices = {{"Dismiss"}}, .typed_yes = true});
    Button& button = choice(box);
    auto& field = engine::widget<engine::TextField>(box, "answer");
    field.open();
    // Empties the field first, so that each word is judged alone. Capitals don't matter, but a
    // space in front does.
    const auto type = [&](const char* text) {
        field.setText("");
        engine::keyboard().typed(text);
        return button.enabled();
    };
    EXPECT_FALSE(button.enabled());
    EXPECT_TRUE(type("yEs"));
    EXPECT_FALSE(type(" yes"));
    EXPECT_TRUE(type("YES"));
    // What is left is "YE": the button is judged again with each change and doesn't stay enabled.
    engine::keyboard().pressed(engine::Keyboard::Key::backspace);
    EXPECT_FALSE(button.enabled());
}

// In whatever language: nothing is cut off, and what is longer than the screen scrolls.
TEST_F(ConfirmBoxTest, GrowsWithItsTextAndStaysOnTheScreen) {
    // The text is kept between the rounds, and each adds only the lines that are missing: 1, then
    // 5, then 54.
    std::string text;
    for (const int lines : {1, 6, 60}) {
        while (std::count(text.begin(), text.end(), '\n') < lines) text += "A line of the notice.\n";
        Node& box = ConfirmBox::show(window_, {.text = text, .choices = {{"OK"}}, .centered = false});
        const auto* panel = box.find("choices")->parent()->parent();
        EXPECT_LE(panel->size().height, engine::stage().size().height - 60);
        // Heights are measured from below, so the top of the message may not be greater than that
        // of the panel, nor the button's lower edge less than the panel's.
        const Node& message = *box.find("message");
        const auto top = message.toScreen({0, message.size().height}).y;
        EXPECT_LE(top, panel->toScreen({0, panel->size().height}).y) << lines;
        EXPECT_GE(choice(box).toScreen({0, 0}).y, panel->toScreen({0, 0}).y) << lines;
        box.remove();
    }
}

}  // namespace
