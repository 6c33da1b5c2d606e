/*
 * Shows either a bubble with a status or a progress bar over a head, and explains a sign in words.
 * show() decides between the two: progress brings the bar and sets the sign to 0, otherwise the
 * bar goes and change() swaps the bubble. change() also keeps the former sign and the time, from
 * which seen() tells which sign a player can have meant.
 */
#include "app/people/over_head.h"

#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <utility>

#include "app/people/head_sign.h"
#include "app/people/tip_card.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/characters.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/sprite_frames.h"

using namespace engine;

namespace {

constexpr const char* sheet = "status_icon/status";
constexpr double frame_seconds = 1.0 / 3, pop_seconds = 0.25, bounce_seconds = 0.1;
constexpr float bubble_size = 38;
constexpr Size bar_size{42, 11};
constexpr int moving = 1, popping = 2;

// What the table of statuses doesn't have: its picture, and what a tap says.
struct Extra {
    int sign;
    std::string_view picture;
    int text;
};
constexpr std::array<Extra, 4> extras = {{
    {sign::slipped, "slide.png", 631907},
    {sign::scared, "scared.png", 631908},
    {sign::possessed, "specialpatient/possessed.png", 607015},
    {sign::suspended, "status_icon/1minute_fire.png", 631402},
}};

const Extra* extra(int sign) {
    const auto found = std::ranges::find(extras, sign, &Extra::sign);
    return found == extras.end() ? nullptr : &*found;
}

}  // namespace

OverHead::OverHead() {
    setAnchor({0.5f, 0});
}

void OverHead::show(int sign, std::optional<float> progress) {
    if (progress && !bar_) {
        bar_ = add<Bar>("kit/bar_track_dark.png", "kit/bar_green.png", bar_size);
        bar_->setAnchor({0.5f, 0});
    } else if (!progress && bar_) {
        bar_->remove();
    }
    if (progress) bar_->setPercent(*progress);
    change(progress ? 0 : sign);
}

Size OverHead::shownSize() const {
    return bar_ ? bar_size : bubble_ ? Size{bubble_size, bubble_size} : Size{};
}

int OverHead::seen() const {
    constexpr double unread = 0.3;
    // For 0.3 seconds the former sign still counts: after a change from 3 to 5 at 10.0, the answer
    // is 3 at 10.2 and 5 at 10.4. If either is 0, the present sign counts at once.
    return sign_ && before_ && engine::clock().now() < changed_ + unread ? before_ : sign_;
}

void OverHead::change(int sign) {
    // show() may be called again with the same sign without the bubble popping up anew.
    if (sign == sign_) return;
    before_ = std::exchange(sign_, sign);
    changed_ = engine::clock().now();
    if (bubble_) bubble_->remove();
    const auto* const row = StatusBubbleRow::get(sign);
    const Extra* const other = extra(sign);
    // The old bubble is gone already, so a sign without a picture leaves the head bare.
    if (!row && !other) return;
    if (row) spriteFrames().load(sheet);

    auto& bubble =
        row ? add<Sprite>("#" + std::string(row->file) + "_1") : add<Sprite>(std::string(other->picture));
    bubble_ = bubble;
    bubble.setAnchor({0.5f, 0});
    if (row && row->action_work > 1) {
        bubble.run(repeatForever(
                       animate(framesOf(std::string(row->file) + "_%d", frame_seconds, 1, row->action_work))),
                   moving);
    }
    // Brings pictures of any height to the same size: one 76 high gets 38 / 76 = 0.5 and grows
    // from a third of that. The lower bound of 1 prevents a division by zero.
    bubble_scale_ = bubble_size / std::max(bubble.size().height, 1.f);
    bubble.setScale(bubble_scale_ / 3);
    bubble.run(scaleTo(pop_seconds, bubble_scale_).eased(Ease::backOut), popping);
}

void OverHead::bounce() {
    if (!bubble_) return;
    bubble_->run(
        sequence(scaleTo(bounce_seconds, 0.9f * bubble_scale_), scaleTo(bounce_seconds, bubble_scale_)),
        popping);
}

void explainSign(int sign, int model) {
    if (const Extra* const other = extra(sign)) return toast(other->text);
    const auto* const row = StatusBubbleRow::get(sign);
    if (!row) return;
    // A positive number is a text, a negative one means the guide, and 0 says nothing.
    if (row->says > 0) return showTipCard(getlang(row->says));
    if (row->says < 0) openWindow(DialogId::guide, sign, model);
}
