#pragma once

#include <functional>

namespace engine {

class Panel;
class TextField;

// What a keyboard does in a window besides typing. A widget counts when a finger could reach it: what lies
// below a veil, or in a hidden part, doesn't.

// Tab: goes on with the next field, or with the one before; from the last to the first.
void editNextField(TextField& field, bool back = false);

// Enter: presses the button that sends what was typed, the one with `enter` in its layout. While that one
// can't be pressed, something is missing, and the next field is edited. False when there is none.
bool sendForm(TextField& field);

// Escape: closes the window in front, by its button "close" or as it says itself (Panel::onEscape). False
// when no window can be closed.
bool closeFrontWindow();

// For what is only looked at: a touch on it takes it away, and so does Escape.
void closeOnTouch(Panel& panel, std::function<void()> close);
void closeOnTouch(Panel& panel);

}  // namespace engine
