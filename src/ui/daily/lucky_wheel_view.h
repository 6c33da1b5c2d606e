#pragma once

#include <array>

#include "app/daily/lucky_wheel.h"
#include "app/views/second_tap.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/windows/dialog_screen.h"

// The lucky wheel: sixteen prizes around a light that runs, and what the last spin has won.
class LuckyWheelView final : public DialogScreen {
 public:
    explicit LuckyWheelView(engine::Panel& window);
    void closing() override;

 private:
    void spin();
    void placeCells();
    void show();
    void showSpin();
    void showWords();
    void moveLight();
    void celebrate();
    void explain(int cell);
    void showChances();
    void blink();

    engine::Panel& window_;
    std::array<engine::Handle<engine::Button>, LuckyWheel::cells> cells_;
    engine::Handle<engine::Sprite> light_;
    engine::Handle<> tip_, sparks_;
    bool was_free_ = false, rattles_ = false;
    SecondTap second_tap_;
    std::vector<engine::Registration> listening_;
};
