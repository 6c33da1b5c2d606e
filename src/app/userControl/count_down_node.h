#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/node.h"
#include "engine/registration.h"

namespace engine {
class Label;
}

// "01:01:01" for 3661 seconds; the hours go on after 24.
std::string clockText(int seconds);

// A clock that runs from the start, by the time of the device: over somebody who learns a skill, for one.
class TimerLable : public engine::Node {
 public:
    explicit TimerLable(int total, int passed = 0, float scale = 0.5f);

    // When no time is left, or it is stopped before.
    void setCallback(std::function<void()> ended) { ended_ = std::move(ended); }
    void startTicker(bool run);
    // Below 0 once it is over.
    int getLeft_time() const;

 private:
    void tick();

    const std::int64_t ends_;
    std::function<void()> ended_;
    engine::Label* label_;
    engine::Registration ticking_;
};

// Counts a number of seconds down, shows them and tells its owner of every second and of the end:
//
//     auto& left = room.add<CountDownNode>(60);
//     left.setCallBack([this] { open(); });
//     left.startTicker(true);
//
// It counts while it is started, whether or not it is seen, and ends when it leaves the stage. To wait for
// something without showing it, engine::scheduler() is enough.
class CountDownNode : public engine::Node {
 public:
    enum class Style { seconds, clock };
    // What it follows: the clock of the game server, or the seconds that it has run itself.
    enum class LineType { off_line = 1, online = 2 };
    static constexpr const char* white_numbers = "fnt/white_numbers.fnt";

    explicit CountDownNode(int seconds, Style style = Style::seconds, float scale = 0.5f,
                           const std::string& font = white_numbers);

    void setLineType(LineType type) { line_type_ = type; }

    // Both begin anew, started or not: with another total, or with some seconds of the same one gone. Only a
    // countdown that follows the server's clock can have begun before.
    void setSeconds(int total);
    void setPassTime(int passed);
    void startTicker(bool run);
    // 0 when it is over.
    int secondLeft() const { return left_; }

    // At the end; once, or at every end of a countdown that is started again and again.
    void setCallBack(std::function<void()> ended) { ended_ = std::move(ended); }
    void setNotKillCallback(bool keeps) { keeps_ended_ = keeps; }
    // With every second. One that shows plain seconds also says 0 when it is stopped.
    void setProgressCallBack(std::function<void(int left, int total)> progress) {
        progress_ = std::move(progress);
    }
    // With every so many seconds, the start counted as the first.
    void setIntervalCallback(std::function<void()> interval, int seconds);
    void clearListener();

    // Whether its words are seen while it runs.
    void showCountDownLabel(bool shows);
    engine::Label& lbTimer() { return *label_; }

 protected:
    void entered() override;
    void left() override;

 private:
    void restart(int passed);
    void resume();
    void pause();
    int passed();
    void tick();
    void finish();
    void showTime();

    const Style style_;
    LineType line_type_ = LineType::off_line;
    int total_, left_ = 0;
    int elapsed_ = 0;     // by its own seconds, or before the start of the server's
    std::int64_t since_;  // the server's time at the start
    int told_ = 0;        // how many seconds had passed when it last spoke; 0 for not yet
    int updates_ = 1;
    bool running_ = false, shows_ = true, keeps_ended_ = false;
    std::function<void()> ended_, interval_;
    int interval_seconds_ = 1;
    std::function<void(int, int)> progress_;
    engine::Label* label_;
    engine::Registration ticking_, returning_;
};
