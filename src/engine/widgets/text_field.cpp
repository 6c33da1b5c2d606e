/*
 * Keeps a text, a cursor in it and what the input method is still composing, and draws them anew
 * through show() after a change. While the field is open, the keyboard's signals lead to insert()
 * and press(); close() drops those listeners. The cursor at_ counts bytes, not characters: it must
 * stand between two whole characters and never beyond the text, since show() and insert() put
 * strings in at that place. Listeners are told last, when the field's own state is settled.
 */
#include "engine/widgets/text_field.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/keyboard.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "engine/utf8.h"
#include "engine/widgets/form.h"

namespace engine {

namespace {

constexpr float margin = 10;
constexpr double double_click = 0.5;
constexpr Color ink{67, 64, 94, 255}, faint{150, 146, 172, 255}, marked{150, 200, 255, 255};

// What was pasted may hold line breaks and worse.
std::string oneLine(std::string text) {
    // Before the control characters go, or the words of two lines would run together. "a\r\nb"
    // becomes "a b", while a tab vanishes.
    std::replace(text.begin(), text.end(), '\n', ' ');
    // Without the cast, the bytes of letters beyond ASCII would be negative where char is signed,
    // and be erased as control characters.
    std::erase_if(text, [](char byte) { return static_cast<unsigned char>(byte) < ' ' || byte == 127; });
    return text;
}

}  // namespace

// The window has to be there before the three nodes that are added to it, so the order of the
// members in the class matters. The marking is added before the label, to lie behind its letters.
TextField::TextField(Size size)
    : background_(&add<NineSlice>("kit/field.png", Borders{12, 12, 12, 12}, size)),
      window_(&add<Node>()),
      selection_(&window_->add<ColorLayer>(marked, Size{})),
      label_(&window_->add<Label>()),
      cursor_(&window_->add<ColorLayer>(ink, Size{2, 20})) {
    background_->setAnchor({0, 0});
    window_->setAnchor({0, 0});
    window_->setClipping(true);
    selection_->setVisible(false);
    cursor_->setVisible(false);
    style_.color = ink;
    setTouchEnabled(true);
    setSize(size);
}

void TextField::setSize(Size size) {
    Node::setSize(size);
    background_->setSize(size);
    window_->setPosition({margin, 0});
    window_->setSize({size.width - 2 * margin, size.height});
    show();
}

// This passes no filter and tells no event. The cursor moves to the end, because its old place may
// lie beyond the new text.
void TextField::setText(const std::string& text) {
    text_ = maxLength_ > 0 ? firstCharacters(text, maxLength_) : text;
    at_ = text_.size();
    proposal_.clear();
    show();
}

void TextField::propose(const std::string& text) {
    setText(text);
    // Taken from text_ after it was cut, not from the argument: with a limit of 3, "abcdef" is
    // kept as "abc", and isProposed() still finds the two equal. setText() has just cleared it, so
    // it can't come earlier.
    proposal_ = text_;
}

void TextField::setPlaceholder(std::string placeholder) {
    placeholder_ = std::move(placeholder);
    show();
}

void TextField::setSecret(bool secret) {
    secret_ = secret;
    show();
}

void TextField::setWraps(bool wraps) {
    wraps_ = wraps;
    show();
}

void TextField::setStyle(const TextStyle& style) {
    style_ = style;
    show();
}

bool TextField::touched(const Touch& touch) {
    if (!touch.ended() || !hit(toLocal(touch.position))) return true;
    if (!open_) engine().pressed();
    // Each tap begins with a count of 1 and adds that of the tap before if it was close enough in
    // time and place: three quick ones count 1, 2, 3. A slow or distant one begins again at 1.
    const Tap before = std::exchange(lastTap_, {clock().now(), touch.position.x});
    // Whoever taps at another letter means that one. An open text may have moved under the finger.
    if (lastTap_.time - before.time < double_click && std::abs(lastTap_.x - before.x) < style_.size / 2)
        lastTap_.inARow += before.inARow;
    // A double click marks it, too.
    if (isProposed() && (!open_ || allSelected_)) return open(), true;
    // Of several lines nobody wants to write all anew.
    if (open_ && lastTap_.inARow > 1 && !wraps_) {
        // In a talk, two clicks mean a word of many: the first has put the cursor there.
        if (!goesOn_ || lastTap_.inARow > 2) press(Keyboard::Key::selectAll);
        return true;
    }
    // First, since an open field shows another part of a long text.
    const std::size_t place = placeAt(touch.position);
    // This puts the cursor at the end, so the tapped place is set only afterwards. Whoever hears
    // of the opening may have changed the text, hence the limit to its size.
    open();
    at_ = std::min(place, text_.size());
    allSelected_ = false;
    show();
    return true;
}

// Between the two letters that are nearest.
std::size_t TextField::placeAt(Point screen) const {
    const Point tapped = label_->toLocal(screen);
    const float down = label_->size().height - tapped.y;
    float left = 0;
    for (std::size_t at = 0; at < text_.size();) {
        const std::size_t next = wholeAfter(text_, at);
        const Size end = endOf(shownAs(text_.substr(0, next)));
        const bool inLine = !wraps_ || down < end.height;
        // A letter that begins a new line ends further left than the one before it. The smaller
        // value keeps the end of the old line out of the middle.
        if (inLine && tapped.x < (std::min(left, end.width) + end.width) / 2) return at;
        // The tapped line has ended before.
        if (wraps_ && down < end.height - style_.size * 1.25f) return at;
        at = next;
        left = end.width;
    }
    return text_.size();
}

void TextField::open() {
    // A second opening would listen twice, and each letter would be written twice. The field must
    // be on a stage by now, as its touches are listened to below.
    if (open_) return;
    open_ = true;
    const Point corner = toScreen({0, 0});
    keyboard().open({corner.x, corner.y, size().width, size().height});
    listening_.push_back(keyboard().typed.listen([this](const std::string& typed) { insert(typed); }));
    listening_.push_back(keyboard().composed.listen([this](const std::string& composed) {
        composed_ = composed;
        show();
    }));
    listening_.push_back(keyboard().pressed.listen([this](Keyboard::Key key) { press(key); }));
    listening_.push_back(stage()->touchBegan.listen([this](const Touch& touch) {
        if (!hit(toLocal(touch.position))) close();
    }));
    listening_.push_back(
        engine::scheduler().every(0.5, [this] { cursor_->setVisible(!cursor_->visible()); }));
    at_ = text_.size();
    allSelected_ = isProposed();
    show();
    tell(Event::opened);
}

void TextField::close() {
    // It stands there, so it counts.
    if (!composed_.empty()) insert(std::string(composed_));
    // Closing twice does nothing more, so left() may call this for a field that was never open.
    // What was being composed is already in the text, and the last filter sees it.
    if (!std::exchange(open_, false)) return;
    listening_.clear();
    composed_.clear();
    allSelected_ = false;
    apply(last_filter_);
    keyboard().close();
    show();
    tell(Event::closed);
}

void TextField::insert(const std::string& typed) {
    if (std::exchange(allSelected_, false)) text_.clear(), at_ = 0;
    std::string fitting = oneLine(typed);
    if (maxLength_ > 0) {
        const std::size_t taken = characters(text_);
        // The larger of the two keeps the unsigned difference from wrapping round: with a limit of
        // 10, 8 characters leave room for 2, and 12, from before the limit was set, for none.
        fitting = firstCharacters(fitting, std::max(maxLength_, taken) - taken);
    }
    composed_.clear();
    text_.insert(at_, fitting);
    at_ += fitting.size();
    apply(filter_);
    show();
    if (!fitting.empty()) tell(Event::inserted);
}

void TextField::apply(const std::function<std::string(const std::string&)>& filter) {
    if (!filter) return;
    text_ = filter(text_);
    if (maxLength_ > 0) text_ = firstCharacters(text_, maxLength_);
    // A character may have become longer or shorter.
    if (at_ < text_.size()) at_ = wholeBefore(text_, at_ + 1);
    // A filter may have shortened the text to less than the cursor's place.
    at_ = std::min(at_, text_.size());
}

void TextField::erase(std::size_t from, std::size_t to) {
    text_.erase(from, to - from);
    at_ = from;
    show();
    // An empty range is drawn anew but tells nobody. No filter runs after erasing.
    if (to > from) tell(Event::deleted);
}

void TextField::press(Keyboard::Key key) {
    // Any key takes the marking away; the keys below still need to know that there was one. Left
    // then goes to the start of the text and right to its end, instead of one character on.
    const bool all = std::exchange(allSelected_, false);
    switch (key) {
        case Keyboard::Key::backspace:
            return all ? erase(0, text_.size()) : erase(wholeBefore(text_, at_), at_);
        case Keyboard::Key::remove:
            return all ? erase(0, text_.size()) : erase(at_, wholeAfter(text_, at_));
        case Keyboard::Key::left:
            at_ = all ? 0 : wholeBefore(text_, at_);
            break;
        case Keyboard::Key::right:
            at_ = all ? text_.size() : wholeAfter(text_, at_);
            break;
        case Keyboard::Key::home:
            at_ = 0;
            break;
        case Keyboard::Key::end:
            at_ = text_.size();
            break;
        case Keyboard::Key::selectAll:
            allSelected_ = !text_.empty();
            at_ = text_.size();
            break;
        case Keyboard::Key::enter:
            if (sendForm(*this)) return;
            // Whoever writes several lines goes on.
            return wraps_ && composed_.empty() ? insert("\n") : close();
        case Keyboard::Key::escape:
            return close();
        case Keyboard::Key::next:
        case Keyboard::Key::previous:
            return editNextField(*this, key == Keyboard::Key::previous);
    }
    show();
}

void TextField::tell(Event event) {
    // Called through a copy, since the listener may set another one with onEvent() while it runs.
    if (auto heard = heard_) heard(event);
}

Size TextField::endOf(const std::string& shown) const {
    return fonts().end(shown, style_, wraps_ ? window_->size().width : 0);
}

std::string TextField::shownAs(const std::string& text) const {
    if (!secret_) return text;
    std::string dots;
    // A dot takes three bytes, so a place in the text is none in the dots. Callers cut the text
    // first and turn the piece into dots afterwards.
    for (std::size_t i = characters(text); i > 0; --i) dots += "•";
    return dots;
}

void TextField::show() {
    // What is marked here can be copied to the clipboard, so a secret text is left out.
    if (open_) keyboard().mark(allSelected_ && !secret_ ? text_ : "");
    std::string all = text_;
    // Only in this copy: the composed letters are no part of text_ until insert() gets them.
    all.insert(at_, composed_);
    const bool empty = all.empty() && !open_;
    TextStyle style = style_;
    if (empty) style.color = faint;
    label_->setStyle(style);
    // With a space behind it a text counts as unfinished: its lines stay as they are while somebody writes.
    label_->setText(empty ? placeholder_ : shownAs(all) + (wraps_ ? " " : ""));

    // The text moves so that the cursor is always seen.
    const Size room = window_->size();
    const Size end = open_ ? endOf(shownAs(all.substr(0, at_ + composed_.size()))) : Size{};
    // In a room of 180, a cursor at 100 moves nothing, while one at 200 shifts the text by -24 and
    // leaves 4 for the cursor itself. A closed field has its end at 0 and shows the beginning.
    const float left = wraps_ ? 0 : std::min(0.f, room.width - 4 - end.width);
    // An empty text has no height.
    const float line = style.size * 1.25f;
    // Several lines hang from the upper margin until the cursor's line would come too low. In a
    // room of 100, an end at 40 gives a top of 90, and one at 100 gives 110, which puts the
    // cursor's foot at 10, just the margin. A single line is centred.
    const float top = wraps_ ? room.height - margin + std::max(0.f, end.height + 2 * margin - room.height)
                             : (room.height + std::max(label_->size().height, line)) / 2;
    label_->setBox({wraps_ ? room.width : 0, 0});
    label_->setAnchor({0, 1});
    label_->setPosition({left, top});
    cursor_->setSize({2, style.size * 1.2f});
    cursor_->setPosition({left + end.width, top - std::max(end.height, line)});
    // Whatever the blinking has just hidden is seen again after each change.
    cursor_->setVisible(open_);
    selection_->setSize(label_->size());
    selection_->setPosition({left, top - label_->size().height});
    selection_->setVisible(allSelected_);
    background_->setImage(open_ ? "kit/field_active.png" : "kit/field.png");
    background_->setSize(size());
}

}  // namespace engine
