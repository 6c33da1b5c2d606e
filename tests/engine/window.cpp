/*
 * Pushes SDL events into the queue and checks what the window makes of them for text fields,
 * touches, scrolling and the back key. Events wait until window_.poll hands them to the engine, so
 * a test pushes first, polls next and looks last. SDL's dummy video driver stands in for a screen.
 * The last test runs the whole loop instead, with pauses that look like a stopped process.
 */
#include "engine/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <thread>

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/text_field.h"
#include "temporary_folder.h"

namespace {

class WindowTest : public testing::Test {
 protected:
    // A screen that nobody sees, and hands that nobody has.
    WindowTest() : engine_({.resources = {folder_.path}}), window_(onNoScreen()) { window_.poll(engine_); }

    static engine::Window::Settings onNoScreen() {
        ::setenv("SDL_VIDEODRIVER", "dummy", 1);
        return {};
    }
    // Held for so long that it comes again.
    void press(SDL_Keycode key, int times) {
        for (int i = 0; i < times; ++i) {
            SDL_Event event{};
            event.type = SDL_KEYDOWN;
            // Only the first event is a fresh press; the others are marked as repeats, as SDL does
            // for a held key.
            event.key.repeat = i > 0;
            event.key.keysym.sym = key;
            SDL_PushEvent(&event);
        }
        window_.poll(engine_);
    }

    // The order matters: the engine takes its resources from the folder and the window comes after
    // the engine. They are destroyed the other way round, so the folder goes last.
    const TemporaryFolder folder_;
    engine::Engine engine_;
    engine::Window window_;
};

TEST_F(WindowTest, HeldKeyErasesOnButGoesBackOnce) {
    int back = 0;
    const auto heard = engine_.backKey.listen([&back] { ++back; });
    auto& field = engine::stage().scene().add<engine::TextField>();
    field.setText("Anna");
    field.open();
    press(SDLK_BACKSPACE, 3);
    // Repeats count for erasing: three of the four letters go.
    EXPECT_EQ(field.text(), "A");
    press(SDLK_ESCAPE, 5);
    EXPECT_FALSE(field.isOpen());
    // The first press closes the field. Its four repeats must not count as going back, or the
    // player would leave the screen by the same key press.
    EXPECT_EQ(back, 0);
    press(SDLK_ESCAPE, 5);
    EXPECT_EQ(back, 1);
}

TEST_F(WindowTest, CopiesAndPastesAlsoWithAKeyboardOfAnotherScript) {
    auto& field = engine::stage().scene().add<engine::TextField>();
    field.open();
    window_.poll(engine_);
    const auto pressWithCtrl = [this](SDL_Scancode key, SDL_Keycode letter, const char* written) {
        SDL_Event pressed{}, typed{};
        pressed.type = SDL_KEYDOWN;
        // The scancode tells the place of the key, the keycode the letter that the layout puts
        // there. With a Cyrillic layout the V key gives м, so a shortcut found by letter alone
        // would be missed.
        pressed.key.keysym = {.scancode = key, .sym = letter, .mod = KMOD_LCTRL, .unused = 0};
        SDL_PushEvent(&pressed);
        // The letter arrives as text too, and must not be written: the field has to hold "Anna",
        // not "Annaм".
        typed.type = SDL_TEXTINPUT;
        SDL_strlcpy(typed.text.text, written, sizeof typed.text.text);
        SDL_PushEvent(&typed);
        window_.poll(engine_);
    };
    const auto paste = [&] { pressWithCtrl(SDL_SCANCODE_V, 0x43c, "м"); };
    SDL_SetClipboardText("Anna");
    paste();
    EXPECT_EQ(field.text(), "Anna");
    pressWithCtrl(SDL_SCANCODE_A, 0x444, "ф");
    SDL_SetClipboardText("");
    paste();
    // Pasting nothing leaves the marked text alone. It also stays marked, since the next paste
    // gives "Berta" and not "AnnaBerta".
    EXPECT_EQ(field.text(), "Anna");
    SDL_SetClipboardText("Berta");
    paste();
    EXPECT_EQ(field.text(), "Berta");

    const auto copied = [] {
        char* const text = SDL_GetClipboardText();
        // SDL hands over memory that has to be freed with SDL_free, so the text is copied first.
        std::string copy = text;
        SDL_free(text);
        return copy;
    };
    field.setText("Clara");
    const auto copy = [&] { pressWithCtrl(SDL_SCANCODE_C, 0x441, "с"); };
    copy();
    EXPECT_EQ(copied(), "Berta") << "nothing is marked";
    pressWithCtrl(SDL_SCANCODE_A, 0x444, "ф");
    copy();
    EXPECT_EQ(copied(), "Clara");
    EXPECT_EQ(field.text(), "Clara");
    pressWithCtrl(SDL_SCANCODE_X, 0x447, "ч");
    EXPECT_EQ(field.text(), "");
    field.setText("secret");
    field.setSecret(true);
    pressWithCtrl(SDL_SCANCODE_A, 0x444, "ф");
    copy();
    // A secret field gives nothing to the clipboard, which still has the text from before.
    EXPECT_EQ(copied(), "Clara");
}

TEST_F(WindowTest, WritesKoreanAndJapaneseInTheirOrder) {
    auto& field = engine::stage().scene().add<engine::TextField>();
    const auto write = [this](std::initializer_list<std::pair<SDL_EventType, const char*>> all) {
        for (const auto& [type, text] : all) {
            SDL_Event event{};
            event.type = type;
            if (type == SDL_KEYDOWN) event.key.keysym.sym = SDLK_SPACE;
            if (type == SDL_TEXTINPUT) SDL_strlcpy(event.text.text, text, sizeof event.text.text);
            if (type == SDL_TEXTEDITING) SDL_strlcpy(event.edit.text, text, sizeof event.edit.text);
            SDL_PushEvent(&event);
        }
        window_.poll(engine_);
    };
    field.open();
    window_.poll(engine_);
    write({{SDL_TEXTEDITING, "녕"}});
    // The space that ends the syllable is told before the syllable itself, yet has to stand after
    // it.
    write({{SDL_KEYDOWN, ""}, {SDL_TEXTINPUT, " "}, {SDL_TEXTINPUT, "녕"}, {SDL_TEXTEDITING, ""}});
    EXPECT_EQ(field.text(), "녕 ");
    write({{SDL_TEXTEDITING, "요"}});
    field.close();
    // Closing keeps the syllable that was still being composed.
    EXPECT_EQ(field.text(), "녕 요");
    // The word that was left open is told as soon as somebody types again.
    window_.poll(engine_);
    field.setText("");
    field.open();
    window_.poll(engine_);
    // The input method delivers the 요 that closing has already written. Taking it again would put
    // it into a field that was just emptied.
    write({{SDL_TEXTINPUT, "요"}, {SDL_TEXTEDITING, ""}});
    EXPECT_EQ(field.text(), "");
    write({{SDL_TEXTEDITING, "3人のお医者さんが病院に来た"}});
    // An SDL text event holds 32 bytes with the closing zero. The first part fills it exactly, 1 +
    // 10 * 3 + 1, so the rest comes as a second event and has to follow it.
    write({{SDL_TEXTINPUT, "3人のお医者さんが病院"}, {SDL_TEXTINPUT, "に来た"}, {SDL_TEXTEDITING, ""}});
    EXPECT_EQ(field.text(), "3人のお医者さんが病院に来た");
}

// Takes every touch.
struct TouchSheet : engine::Node {
    TouchSheet() {
        setTouchEnabled(true);
        setSize({2000, 2000});
    }
    bool touched(const engine::Touch& touch) override {
        last = touch.phase;
        // Counts the touch and is true each time, which claims it for this node.
        return ++touches > 0;
    }
    int touches = 0;
    engine::Touch::Phase last{};
};

TEST_F(WindowTest, MouseDoesNotMoveTheFirstFinger) {
    auto& sheet = engine::stage().scene().add<TouchSheet>();
    SDL_Event finger{}, mouse{};
    finger.type = SDL_FINGERDOWN;
    // SDL gives finger positions as parts of the window from 0 to 1, so this is the middle.
    finger.tfinger.x = finger.tfinger.y = 0.5f;
    SDL_PushEvent(&finger);
    mouse.type = SDL_MOUSEMOTION;
    mouse.motion.x = 100;
    SDL_PushEvent(&mouse);
    window_.poll(engine_);
    // No mouse button is down, so the movement must not be taken for one of the finger that is.
    EXPECT_EQ(sheet.touches, 1);
}

TEST_F(WindowTest, NothingSticksToAMouseThatIsLiftedOverAnotherWindow) {
    const auto& sheet = engine::stage().scene().add<TouchSheet>();
    SDL_Event pressed{}, left{}, moved{};
    pressed.type = SDL_MOUSEBUTTONDOWN;
    pressed.button.button = SDL_BUTTON_LEFT;
    left.type = SDL_WINDOWEVENT;
    left.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    moved.type = SDL_MOUSEMOTION;
    for (SDL_Event* event : {&pressed, &left, &moved}) SDL_PushEvent(event);
    window_.poll(engine_);
    // One call for the press and one for the cancelling; the movement afterwards belongs to no
    // touch.
    EXPECT_EQ(sheet.touches, 2);
    EXPECT_EQ(sheet.last, engine::Touch::Phase::cancelled);
}

TEST_F(WindowTest, TwoFingersOnATouchPadPushARowSideways) {
    auto& row = engine::stage().scene().add<engine::List>(engine::ScrollArea::Direction::horizontal);
    row.setAnchor({0, 0});
    row.setSize({2000, 640});
    // The item is 3000 wider than the row, so neither push reaches an end that would cut it short.
    row.addItem(engine::make<engine::ColorLayer>(engine::Color{}, engine::Size{5000, 640}));
    row.arrange();
    const auto push = [this](float right) {
        SDL_Event event{};
        event.type = SDL_MOUSEWHEEL;
        event.wheel.preciseX = right;
        SDL_PushEvent(&event);
        window_.poll(engine_);
        engine_.frame(0.3);
    };
    push(2.5f);
    // One unit of the wheel moves the row by 60: 2.5 gives 150, and one back leaves 90. Only
    // preciseX is set, so the half unit counts.
    EXPECT_FLOAT_EQ(row.scrolled().x, 150);
    push(-1);
    EXPECT_FLOAT_EQ(row.scrolled().x, 90);
}

// Stopped in the middle of a picture, as with Ctrl-Z.
TEST(Loop, ShowsWhatGoesOnSoonAfterAStop) {
    struct Stopped : engine::Node {
        void draw(engine::Canvas&, const engine::Transform&, float) const override {
            // Below zero only before the first picture, so just that one takes 2.5 seconds.
            if (drawn < 0) std::this_thread::sleep_for(std::chrono::milliseconds(2500));
            drawn = engine::clock().now();
        }
        mutable double drawn = -1;
    };
    ::setenv("SDL_VIDEODRIVER", "dummy", 1);
    const TemporaryFolder folder;
    engine::Engine engine({.resources = {folder.path}});
    const auto& stopped = engine::stage().scene().add<Stopped>();
    int stops = 0;
    // What is stored then takes long, too.
    const auto stores = engine.toBackground.listen([&stops] {
        ++stops;
        std::this_thread::sleep_for(std::chrono::milliseconds(2100));
    });
    engine::run(engine, {.seconds = 4});
    EXPECT_GT(stopped.drawn, 2);
    // The listener's own 2.1 seconds must not be taken for another stop, which would call it
    // again.
    EXPECT_EQ(stops, 1);
}

}  // namespace
