/*
 * Draws buttons and check boxes and turns touches into calls. A button picks one of three skins in
 * show, which each touch and each change of skin or state goes through; where a picture is
 * missing, it makes do with the normal one, tinted or gray. A finger lifted inside leads to click
 * when the button is enabled, or else to the refusal.
 */
#include "engine/widgets/button.h"

#include <algorithm>
#include <utility>

#include "engine/action.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/kit.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/shake_head.h"

namespace engine {

namespace {

// Under a finger, what has no picture of its own for it.
constexpr Color inShadow{218, 214, 226, 255}, darker{240, 240, 240, 255};
// How large the whole button is drawn while pressed; its size() is not set by this.
constexpr float pressedIn = 0.96f;

std::unique_ptr<Sprite, Retire> makeBackground(const Skin& skin) {
    if (!skin.stretches) return make<Sprite>(skin.image);
    return make<NineSlice>(skin.image, skin.borders, Size{});
}

// Empty where there is no such picture.
std::string variant(const std::string& image, const std::string& letter, const std::string& word) {
    const auto dot = image.rfind('.');
    if (dot == std::string::npos) return {};
    std::string stem = image.substr(0, dot);
    const std::string ending = image.substr(dot);
    // "play_n.png" with the letter "c" becomes "play_c.png", while "play.png" with the word
    // "pressed" becomes "play_pressed.png".
    const std::string other =
        stem.ends_with("_n") ? stem.substr(0, stem.size() - 1) + letter : stem + "_" + word;
    return files().exists(other + ending) ? other + ending : std::string();
}

}  // namespace

Skin Button::skinOf(const std::string& image) {
    return {image, kit().borders(image), kit().stretches(image)};
}

// A variant without a file yields a skin with an empty image, which show takes as a sign to fall
// back. The sink stays 0.
Button::Skins Button::skinsOf(const std::string& image) {
    return {skinOf(image), skinOf(variant(image, "c", "pressed")), skinOf(variant(image, "g", "disabled"))};
}

Button::Button(Skins skins) {
    setTouchEnabled(true);
    setSkins(std::move(skins));
}

// Can be called again at any time: the old background goes first, and without a normal picture
// none takes its place.
void Button::setSkins(Skins skins) {
    skins_ = std::move(skins);
    if (background_) background_->remove();
    background_ = nullptr;
    if (skins_.normal.image.empty()) return;
    auto background = makeBackground(skins_.normal);
    background_ = background.get();
    background->setAnchor({0, 0});
    // Has to be asked before the background is moved away.
    const Size natural = background->size();
    adopt(std::move(background), -1);
    if (skins_.normal.stretches) {
        setBackground(*background_);
    } else {
        setSpot(*background_, {.free = true});
    }
    // Only a button without a size takes that of its picture; one that has been laid out keeps its
    // own.
    if (size() == Size{}) setSize(natural);
    show(false);
}

void Button::setImage(const std::string& image) {
    if (image == skins_.normal.image) return;
    Skins skins = skinsOf(image);
    // skinsOf knows nothing of the sink, so it is carried over by hand.
    skins.sink = skins_.sink;
    setSkins(std::move(skins));
}

// A button that is disabled while pressed comes up again here, and its children with it.
void Button::setEnabled(bool enabled) {
    enabled_ = enabled;
    show(false);
}

// Style and lift count when the words are first made, so set them before setText; the margin is
// read at each setText.
void Button::setTextStyle(const TextStyle& style, float margin, float lift) {
    wordsStyle_ = style;
    wordsMargin_ = margin;
    wordsLift_ = lift;
}

void Button::setText(std::string_view text) {
    // Made at the first text, and again if the label has gone since.
    if (!words_) {
        Label& words = add<Label>("", wordsStyle_);
        words.setPosition({size().width / 2, size().height / 2 + wordsLift_});
        setSpot(words, {.offset = {0, wordsLift_}});
        words_ = words;
    }
    // At a width of 120 and margins of 12 the words get 96.
    words_->setWidestLine(size().width - 2 * wordsMargin_);
    words_->setText(text);
}

void Button::click() {
    clicking();
    // The window may close, and the button go, while this runs.
    if (auto clicked = clicked_) clicked();
}

bool Button::touched(const Touch& touch) {
    const bool inside = hit(toLocal(touch.position));
    if (touch.began() && enabled_) engine().touched();
    // A finger that slides off lets the button up, and one that comes back presses it again.
    if (touch.began() || touch.moved()) show(inside && enabled_);
    // Before the click, so that the children stand in their places when the handler runs.
    if (touch.ended() || touch.cancelled()) show(false);
    if (touch.ended() && inside && enabled_) {
        engine().pressed();
        click();
    } else if (touch.ended() && inside) {
        // What is chosen already, such as a tab, has a look of its own: there is nothing wrong with it.
        const std::string& off = skins_.disabled.image;
        // A disabled picture other than the one that belongs to the normal picture by name marks
        // the button as chosen. "tab.png" with "tab_disabled.png" shakes its head; with
        // "tab_on.png" it sounds like a press.
        const bool is_chosen = !off.empty() && off != variant(skins_.normal.image, "g", "disabled");
        if (is_chosen) {
            engine().pressed();
        } else {
            engine().refused();
            shakeHead(*this);
        }
        if (auto refused = refused_) refused();
    }
    return true;
}

void Button::show(bool pressed) {
    // True only when the state changes. A moving finger calls this again and again, and the
    // children would otherwise sink further each time.
    const bool sinks = pressed != std::exchange(pressed_, pressed);
    if (background_) {
        const Skin& wanted = pressed ? skins_.pressed : enabled_ ? skins_.normal : skins_.disabled;
        // The new picture may be of another size, but the background must go on filling the same
        // space.
        const Size kept = background_->size();
        background_->setImage(wanted.image.empty() ? skins_.normal.image : wanted.image);
        background_->setSize(kept);
        background_->setGray(!enabled_ && skins_.disabled.image.empty());
        background_->setTint(!pressed ? Color{} : skins_.pressed.image.empty() ? inShadow : darker);
    }
    setDrawnScale(pressed ? pressedIn : 1);
    if (!sinks) return;
    // With a sink of 4 the children go down by 4 and later up by 4, which brings them back to
    // where they were.
    const Point way{0, pressed ? -skins_.sink : skins_.sink};
    for (Node* child : children()) {
        if (child != background_) child->setPosition(child->position() + way);
    }
}

// The picture is made from off_, not from the parameter, which has been moved from by then; this
// relies on off_ being declared before picture_.
CheckBox::CheckBox(std::string on, std::string off)
    : on_(std::move(on)), off_(std::move(off)), picture_(&add<Sprite>(off_)) {
    setTouchEnabled(true);
    picture_->setAnchor({0, 0});
    setSize(picture_->size());
}

// Doesn't call changed_; only touched does.
void CheckBox::setSelected(bool selected) {
    selected_ = selected;
    picture_->setImage(selected ? on_ : off_);
}

bool CheckBox::touched(const Touch& touch) {
    const bool inside = hit(toLocal(touch.position));
    if (touch.began()) engine().touched();
    picture_->setTint(inside && (touch.began() || touch.moved()) ? inShadow : Color{});
    if (touch.ended() && inside) {
        engine().pressed();
        setSelected(!selected_);
        // Comes after the switch, so the handler gets the new state. A copy is called, which lasts
        // even if the handler replaces changed_.
        if (auto changed = changed_) changed(selected_);
    }
    return true;
}

}  // namespace engine
