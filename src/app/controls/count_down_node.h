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

    // Once, at the end.
    void setCallBack(std::function<void()> ended) { ended_ = std::move(ended); }
    // With every second. One that shows plain seconds also says 0 when it is stopped.
    void setProgressCallBack(std::function<void(int left, int total)> progress) {
        progress_ = std::move(progress);
    }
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
    bool running_ = false;
    std::function<void()> ended_;
    std::function<void(int, int)> progress_;
    engine::Label* label_;
    engine::Registration ticking_, returning_;
};
