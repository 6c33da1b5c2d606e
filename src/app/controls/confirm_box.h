#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/prices.h"
#include "engine/node.h"

// Asks the player something, or tells something that has to be read, in the middle of the screen. Everything
// below it waits. It is no window: it has no number, and several may lie on each other. It lies over all
// windows, and goes when it is answered, or with whoever asks.
//
//     ConfirmBox::show(window_, {.text = fillText(610204, 30),
//                                .choices = {{getlang(502602), [this] { learn(); }, ConfirmBox::blue}}});
//
// It takes finished texts. What most screens ask has shorter names in confirm_boxes.h.
class ConfirmBox {
 public:
    // Green acts, red takes something away, blue costs gems, white leaves things as they are.
    enum Look { green = 1, red, blue, white };

    // A button: it closes the box, then it acts. A price stands behind its words, and gives it its colour.
    struct Choice {
        std::string text;
        std::function<void()> action;
        Look look = green;
        Price price;
    };

    struct Question {
        std::string title;
        std::string text;
        // A picture beside the text, and the words below it.
        std::string picture;
        std::string caption;
        // From left to right, the one that acts last. A box without any can only be closed.
        std::vector<Choice> choices;
        // With a button to close it, which then calls `closed`.
        bool closes = true;
        std::function<void()> closed;
        // Any touch closes it, without a word to anybody.
        bool closes_anywhere = false;
        // The first choice waits until the player has typed "yes".
        bool typed_yes = false;
        // More about the choices, on a card that slides out beside the box.
        std::string help_title;
        std::string help;
        float width = 500;
        // Long texts are read from the left.
        bool centered = true;
    };

    // The window, popup or board that asks; the scene for what no part of the screen does. Whoever wants to
    // take the box away again keeps a handle.
    static engine::Node& show(engine::Node& asker, Question question);
};
