#pragma once

#include <functional>
#include <string>

#include "engine/keyboard.h"
#include "engine/sprite.h"

namespace engine {

// A line to type in, or several. A tap on it opens the keyboard, between the letters that were tapped; two at
// once mark a single line, and what is typed then takes its place. A tap elsewhere or Escape closes it, Enter
// sends the form, if anything does, and Tab goes on to the next field.
class TextField : public Node {
 public:
    enum class Event { opened, inserted, deleted, closed };

    TextField() : TextField({200, 40}) {}
    explicit TextField(Size size);

    void setText(const std::string& text);
    // Whoever begins to write doesn't want this one.
    void propose(const std::string& text);
    const std::string& text() const { return text_; }
    // Shown while it is empty.
    void setPlaceholder(std::string placeholder);
    // In characters; 0 for no limit.
    void setMaxLength(std::size_t characters) { maxLength_ = characters; }
    // Looks over the whole text after every insertion, and may change it.
    void setFilter(std::function<std::string(const std::string&)> filter) { filter_ = std::move(filter); }
    // The same once it is written: until then, each word may still become another.
    void setLastFilter(std::function<std::string(const std::string&)> filter) {
        last_filter_ = std::move(filter);
    }
    // Shows a dot for each character.
    void setSecret(bool secret);
    // A long text is broken into lines, instead of being one that moves.
    void setWraps(bool wraps);
    // As in a talk: after Enter it is open for the next line, which three clicks mark.
    void setGoesOn(bool goes_on) { goesOn_ = goes_on; }
    bool goesOn() const { return goesOn_; }
    void setStyle(const TextStyle& style);
    void onEvent(std::function<void(Event)> heard) { heard_ = std::move(heard); }

    void open();
    void close();
    bool isOpen() const { return open_; }

    void setSize(Size size) override;
    bool touched(const Touch& touch) override;

 protected:
    void left() override { close(); }

 private:
    // Also when somebody has looked at it and gone again.
    bool isProposed() const { return !text_.empty() && text_ == proposal_; }
    void insert(const std::string& typed);
    void press(Keyboard::Key key);
    void erase(std::size_t from, std::size_t to);
    void apply(const std::function<std::string(const std::string&)>& filter);
    std::string shownAs(const std::string& text) const;
    std::size_t placeAt(Point screen) const;
    void show();
    // Where the cursor stands behind these letters, from the upper left of the text.
    Size endOf(const std::string& shown) const;
    void tell(Event event);

    std::string text_, placeholder_, composed_, proposal_;
    TextStyle style_;
    std::function<void(Event)> heard_;
    std::function<std::string(const std::string&)> filter_, last_filter_;
    std::vector<Registration> listening_;
    NineSlice* background_;
    Node* window_;
    ColorLayer* selection_;
    Label* label_;
    ColorLayer* cursor_;
    std::size_t at_ = 0, maxLength_ = 0;
    struct Tap {
        double time = -1;
        float x = 0;
        int inARow = 1;
    } lastTap_;
    bool secret_ = false, wraps_ = false, goesOn_ = false, open_ = false;
    bool allSelected_ = false;
};

}  // namespace engine
