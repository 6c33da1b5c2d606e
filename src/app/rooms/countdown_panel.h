#pragma once

#include <functional>

#include "engine/node.h"

namespace engine {
class Panel;
}

// What a builder works on, by the numbers that travel.
enum class CountdownKind { build = 2, upgrade = 7 };

// The small panel over a room that is built or upgraded: what it will be, the time left, and after a tap the
// buttons that end it early or cancel it. It decides nothing, but tells the room what the player wants, and
// once a second that the time is up, until the room takes it away.
class CountdownPanel : public engine::Node {
 public:
    enum class Command { skip, cancel, finished };

    CountdownPanel(CountdownKind kind, int seconds, int room_type, int room_level,
                   std::function<void(Command)> callback);

    // Over a site that begins so far below it.
    void hangOver(float site) { site_ = site; }

    // It shows that the work is ordered, and how long it will take: the time stands still, and nothing can be
    // asked for.
    void standStill() { stands_still_ = true; }

    // The seconds left, by the device's clock.
    int getSecondsLeft() const;
    void updateCountdown(int seconds);
    // Whether more than the time is shown: a new countdown closes the buttons of all others.
    void setPanelVisible(bool visible);
    // On the panel, or on the room under it: the buttons come and go.
    void tapped();

 protected:
    void entered() override;

 private:
    void tickerUpdate();
    void standClear();
    void show();
    void checkCancel();

    const int room_type_;
    bool stands_still_ = false;
    float site_ = 0;
    double end_time_ = 0;
    // Of the whole countdown: the bar shows how much of it is over.
    int all_time_;
    std::function<void(Command)> callback_;
    engine::Panel& panel_;
};
