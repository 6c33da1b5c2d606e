#pragma once

#include <string>
#include <utility>

#include "engine/geometry.h"
#include "engine/signal.h"

namespace engine {

// What is typed, with a real keyboard or the system's input method. The text field that is being edited opens
// it.
class Keyboard {
 public:
    enum class Key { backspace, remove, left, right, home, end, enter, escape, next, previous, selectAll };

    // Finished characters, and those that the input method is still putting together.
    Signal<const std::string&> typed;
    Signal<const std::string&> composed;
    Signal<Key> pressed;

    // `place` is where the text stands on the screen: the input method shows its choices beside it.
    void open(Rect place) { open_ = true, place_ = place; }
    void close() { open_ = false, marked_.clear(); }
    bool isOpen() const { return open_; }
    Rect place() const { return place_; }

    // What the player has marked and may copy.
    void mark(std::string text) { marked_ = std::move(text); }
    const std::string& marked() const { return marked_; }

 private:
    bool open_ = false;
    Rect place_;
    std::string marked_;
};

}  // namespace engine
