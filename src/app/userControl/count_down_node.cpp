/*
 * Shows the time that is left and calls back when it is over, in two ways. TimerLable fixes a date
 * of the device at which it ends and starts by itself; CountDownNode compares the seconds passed
 * with a total and waits for startTicker(). Both are driven by a tick a second from the scheduler,
 * which lasts as long as its registration. Callbacks may change or remove the node that calls
 * them, so they are copied before the call, and afterwards the node is either left alone or asked
 * for through a handle.
 */
#include "app/userControl/count_down_node.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"

namespace {
constexpr engine::Size its_size{50, 50};
}

std::string clockText(int seconds) {
    const auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    // Time that is overdue shows as 00:00:00, without a minus.
    seconds = std::max(seconds, 0);
    return two(seconds / 3600) + ":" + two(seconds / 60 % 60) + ":" + two(seconds % 60);
}

// Keeps the moment of the end, not a counter, so late or lost ticks do no harm: a total of 60 with
// 20 passed ends 40 seconds from now.
TimerLable::TimerLable(int total, int passed, float scale)
    : ends_(static_cast<std::int64_t>(engine::clock().date()) + total - passed),
      label_(&add<engine::Label>(
          clockText(total - passed),
          engine::TextStyle{.font = CountDownNode::white_numbers, .size = engine::numbersSize * scale})) {
    setSize(its_size);
    label_->setPosition({its_size.width / 2, its_size.height / 2});
    startTicker(true);
}

// Every call with false tells the listener, also one from outside before the time is up.
void TimerLable::startTicker(bool run) {
    ticking_.end();
    if (run) {
        ticking_ = engine::scheduler().every(1, [this] { tick(); });
    } else if (const auto ended = ended_) {
        ended();
    }
}

int TimerLable::getLeft_time() const {
    return static_cast<int>(ends_ - static_cast<std::int64_t>(engine::clock().date()));
}

void TimerLable::tick() {
    const int left = getLeft_time();
    label_->setVisible(left > 0);
    if (left > 0) return label_->setText(clockText(left));
    // Has to stay last, since the listener may remove this node.
    startTicker(false);
}

CountDownNode::CountDownNode(int seconds, Style style, float scale, const std::string& font)
    : style_(style),
      label_(&add<engine::Label>("", engine::TextStyle{.font = font, .size = engine::numbersSize * scale})) {
    setSize(its_size);
    label_->setPosition({its_size.width / 2, its_size.height / 2});
    label_->setVisible(false);
    // Gives total_ and since_ their first values. It needs the label, which has to be made before.
    setSeconds(seconds);
}

void CountDownNode::setSeconds(int total) {
    total_ = total;
    restart(0);
}

void CountDownNode::setPassTime(int passed) {
    // One that counts its own seconds ignores what has passed and begins at 0.
    restart(line_type_ == LineType::off_line ? passed : 0);
}

// Leaves running_ alone, so a running countdown goes on with the new numbers.
void CountDownNode::restart(int passed) {
    elapsed_ = passed;
    since_ = app().server_time;
    left_ = std::max(total_ - passed, 0);
    told_ = 0;
    updates_ = 1;
    showTime();
}

void CountDownNode::startTicker(bool run) {
    // The exchange keeps a second start from registering again.
    if (run != std::exchange(running_, run)) run ? resume() : pause();
    if (shows_) label_->setVisible(run);
    showTime();
    // Comes last and with a copy, because the listener may remove the node.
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

// running_ stays as it is, so that entered() can take up the count again.
void CountDownNode::pause() {
    ticking_.end();
    returning_.end();
}

void CountDownNode::entered() {
    // Started before it came on stage, it is ticking already and needs no second registration.
    if (running_ && !ticking_) resume();
}

void CountDownNode::left() {
    pause();
}

int CountDownNode::passed() {
    // Asking counts a second, so this may be called only once a tick.
    if (line_type_ == LineType::online) return ++elapsed_;
    // Started before the server had told the time.
    if (since_ < 0) since_ = app().server_time;
    // With 20 gone before the start, and the server's time moved from 1000 to 1015, 35 have
    // passed.
    return elapsed_ + static_cast<int>(app().server_time - since_);
}

// A listener may stop, restart or remove the countdown.
void CountDownNode::tick() {
    const engine::Handle<CountDownNode> self(*this);
    const int passed = this->passed();
    left_ = std::max(total_ - passed, 0);
    // The server's time may stand still between two ticks; then nobody is told the same second
    // twice.
    if (passed > told_) {
        told_ = passed;
        ++updates_;
        showTime();
        if (auto progress = progress_) progress(left_, total_);
        if (!self || !ticking_) return;
        // updates_ begins at 1, so with an interval of 5 the first call comes at the fourth
        // update, and then at every fifth.
        if (auto interval = interval_; interval && updates_ % interval_seconds_ == 0) interval();
        if (!self || !ticking_) return;
    }
    // Reads left_ afresh: a listener that has just restarted the countdown isn't ended by the old
    // number.
    if (left_ <= 0) finish();
}

void CountDownNode::finish() {
    const engine::Handle<CountDownNode> self(*this);
    elapsed_ = told_ = 0;
    updates_ = 1;
    startTicker(false);
    // startTicker() may have called the progress listener, and the node may be gone.
    if (!self || !ended_) return;
    // Taken out before the call, so that the listener can set a new one which stays.
    const auto ended = keeps_ended_ ? ended_ : std::exchange(ended_, nullptr);
    ended();
}

void CountDownNode::setIntervalCallback(std::function<void()> interval, int seconds) {
    interval_ = std::move(interval);
    // At least 1, as tick() divides by it.
    interval_seconds_ = std::max(seconds, 1);
}

void CountDownNode::clearListener() {
    ended_ = nullptr;
    interval_ = nullptr;
    progress_ = nullptr;
}

void CountDownNode::showCountDownLabel(bool shows) {
    shows_ = shows;
    label_->setVisible(shows && running_);
    // The words weren't kept up while hidden, so they are set again here.
    showTime();
}

// Words that nobody sees would cost a picture a second.
void CountDownNode::showTime() {
    if (!label_->visible()) return;
    label_->setText(style_ == Style::clock ? clockText(left_) : std::to_string(left_));
}
