/*
 * Runs a countdown in steps of a second. setSeconds() and setPassTime() go through restart(),
 * which sets the count back, while startTicker() switches the scheduler's tick on and off. Each
 * tick asks passed() how far the time is, works out `left_`, tells the progress listener and, at
 * zero, goes through finish() to the end callback.
 */
#include "app/controls/count_down_node.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"

namespace {
constexpr engine::Size its_size{50, 50};
}

std::string clockText(int seconds) {
    const auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    seconds = std::max(seconds, 0);
    // 3725 gives 3725 / 3600 = 1, 62 % 60 = 2 and 3725 % 60 = 5, so "01:02:05".
    return two(seconds / 3600) + ":" + two(seconds / 60 % 60) + ":" + two(seconds % 60);
}

CountDownNode::CountDownNode(int seconds, Style style, float scale, const std::string& font)
    : style_(style),
      label_(&add<engine::Label>("", engine::TextStyle{.font = font, .size = engine::numbersSize * scale})) {
    setSize(its_size);
    label_->setPosition({its_size.width / 2, its_size.height / 2});
    label_->setVisible(false);
    setSeconds(seconds);
}

void CountDownNode::setSeconds(int total) {
    total_ = total;
    restart(0);
}

void CountDownNode::setPassTime(int passed) {
    restart(line_type_ == LineType::off_line ? passed : 0);
}

void CountDownNode::restart(int passed) {
    elapsed_ = passed;
    since_ = app().server_time;
    left_ = std::max(total_ - passed, 0);
    told_ = 0;
    showTime();
}

void CountDownNode::startTicker(bool run) {
    if (run != std::exchange(running_, run)) run ? resume() : pause();
    label_->setVisible(run);
    showTime();
    if (!run && style_ == Style::seconds && progress_) {
        auto progress = progress_;
        progress(0, total_);
    }
}

void CountDownNode::resume() {
    ticking_ = engine::scheduler().every(1, [this] { tick(); });
    // Its own seconds stood still while the game was in the background.
    returning_ = app().background_time.listen([this](double seconds) {
        if (line_type_ == LineType::online) elapsed_ += static_cast<int>(seconds);
    });
}

void CountDownNode::pause() {
    ticking_.end();
    returning_.end();
}

void CountDownNode::entered() {
    // left() ends the tick but keeps `running_`, so a started countdown resumes when it enters
    // again.
    if (running_ && !ticking_) resume();
}

void CountDownNode::left() {
    pause();
}

int CountDownNode::passed() {
    // This counts the calls, so it may be asked once a tick and no more.
    if (line_type_ == LineType::online) return ++elapsed_;
    // Started before the server had told the time.
    if (since_ < 0) since_ = app().server_time;
    // With 20 seconds gone at the start and the server's clock 5 further on, 25 have passed.
    return elapsed_ + static_cast<int>(app().server_time - since_);
}

// A listener may stop, restart or remove the countdown.
void CountDownNode::tick() {
    const engine::Handle<CountDownNode> self(*this);
    const int passed = this->passed();
    left_ = std::max(total_ - passed, 0);
    // The server's clock may stand still between two ticks; without this check the same second
    // would be told twice.
    if (passed > told_) {
        told_ = passed;
        showTime();
        if (auto progress = progress_) progress(left_, total_);
        if (!self || !ticking_) return;
    }
    if (left_ <= 0) finish();
}

void CountDownNode::finish() {
    const engine::Handle<CountDownNode> self(*this);
    elapsed_ = told_ = 0;
    startTicker(false);
    if (!self || !ended_) return;
    // The callback is taken out before it is called, so it can set a new one for another round.
    std::exchange(ended_, nullptr)();
}

// Words that nobody sees would cost a picture a second.
void CountDownNode::showTime() {
    if (!label_->visible()) return;
    label_->setText(style_ == Style::clock ? clockText(left_) : std::to_string(left_));
}
