#include "engine/widgets/text_field.h"

#include <algorithm>
#include <utility>

#include "engine/engine.h"
#include "engine/keyboard.h"
#include "engine/scheduler.h"
#include "engine/stage.h"

namespace engine {

namespace {

constexpr float margin = 10;
constexpr Color ink{67, 64, 94, 255}, faint{150, 146, 172, 255};

bool startsCharacter(char byte) {
    return (static_cast<unsigned char>(byte) & 0xc0) != 0x80;
}

int length(std::string_view text) {
    return static_cast<int>(std::count_if(text.begin(), text.end(), startsCharacter));
}

std::size_t before(const std::string& text, std::size_t at) {
    while (at > 0 && !startsCharacter(text[--at])) {
    }
    return at;
}

std::size_t after(const std::string& text, std::size_t at) {
    while (at < text.size() && !startsCharacter(text[++at])) {
    }
    return std::min(at, text.size());
}

std::string firstCharacters(const std::string& text, int count) {
    std::size_t end = 0;
    for (; count > 0 && end < text.size(); --count) end = after(text, end);
    return text.substr(0, end);
}

}  // namespace

TextField::TextField(Size size)
    : background_(&add<NineSlice>("kit/field.png", Borders{12, 12, 12, 12}, size)),
      window_(&add<Node>()),
      label_(&window_->add<Label>()),
      cursor_(&window_->add<ColorLayer>(ink, Size{2, 20})) {
    background_->setAnchor({0, 0});
    window_->setAnchor({0, 0});
    window_->setClipping(true);
    label_->setAnchor({0, 0.5f});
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

void TextField::setText(const std::string& text) {
    text_ = maxLength_ > 0 ? firstCharacters(text, maxLength_) : text;
    at_ = text_.size();
    show();
}

void TextField::setPlaceholder(std::string placeholder) {
    placeholder_ = std::move(placeholder);
    show();
}

void TextField::setSecret(bool secret) {
    secret_ = secret;
    show();
}

void TextField::setStyle(const TextStyle& style) {
    style_ = style;
    show();
}

bool TextField::touched(const Touch& touch) {
    if (touch.ended() && hit(toLocal(touch.position))) open();
    return true;
}

void TextField::open() {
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
    show();
    tell(Event::opened);
}

void TextField::close() {
    if (!std::exchange(open_, false)) return;
    listening_.clear();
    composed_.clear();
    keyboard().close();
    show();
    tell(Event::closed);
}

void TextField::insert(const std::string& typed) {
    std::string fitting = typed;
    if (maxLength_ > 0) fitting = firstCharacters(typed, maxLength_ - length(text_));
    composed_.clear();
    text_.insert(at_, fitting);
    at_ += fitting.size();
    if (filter_) {
        text_ = filter_(text_);
        // A character may have become longer or shorter.
        at_ = std::min(at_, text_.size());
        while (at_ > 0 && at_ < text_.size() && !startsCharacter(text_[at_])) --at_;
    }
    show();
    if (!fitting.empty()) tell(Event::inserted);
}

void TextField::press(Keyboard::Key key) {
    const auto remove = [this](std::size_t from, std::size_t to) {
        text_.erase(from, to - from);
        at_ = from;
        show();
        if (to > from) tell(Event::deleted);
    };
    switch (key) {
        case Keyboard::Key::backspace:
            return remove(before(text_, at_), at_);
        case Keyboard::Key::remove:
            return remove(at_, after(text_, at_));
        case Keyboard::Key::left:
            at_ = before(text_, at_);
            break;
        case Keyboard::Key::right:
            at_ = after(text_, at_);
            break;
        case Keyboard::Key::home:
            at_ = 0;
            break;
        case Keyboard::Key::end:
            at_ = text_.size();
            break;
        case Keyboard::Key::enter:
            return close();
    }
    show();
}

void TextField::tell(Event event) {
    if (auto heard = heard_) heard(event);
}

void TextField::show() {
    const auto shown = [this](std::string text) {
        if (!secret_) return text;
        std::string dots;
        for (int i = length(text); i > 0; --i) dots += "•";
        return dots;
    };
    std::string all = text_;
    all.insert(at_, composed_);
    const bool empty = all.empty() && !open_;
    TextStyle style = style_;
    if (empty) style.color = faint;
    label_->setStyle(style);
    label_->setText(empty ? placeholder_ : shown(all));

    // The text moves so that the cursor is always seen.
    const float width = window_->size().width, middle = size().height / 2;
    const float cursor =
        open_ ? fonts().measure(shown(all.substr(0, at_ + composed_.size())), style).width : 0;
    const float left = std::min(0.f, width - 4 - cursor);
    label_->setPosition({left, middle});
    cursor_->setSize({2, style.size * 1.2f});
    cursor_->setPosition({left + cursor, middle - style.size * 0.6f});
    cursor_->setVisible(open_);
    background_->setImage(open_ ? "kit/field_active.png" : "kit/field.png");
    background_->setSize(size());
}

}  // namespace engine
