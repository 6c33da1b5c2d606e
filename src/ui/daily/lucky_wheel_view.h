#pragma once

#include <array>

#include "app/daily/lucky_wheel.h"
#include "app/views/second_tap.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/windows/dialog_screen.h"

// The lucky wheel: it brings its sixteen prizes, one after the other, under the light at its top, and shows
// what the last spin has won.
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
    void turn(double seconds);
    void placePrizes();
    void celebrate();
    void explain(int cell);
    void showChances();
    void blink();

    engine::Panel& window_;
    std::array<engine::Handle<engine::Button>, LuckyWheel::cells> cells_;
    engine::Handle<engine::Sprite> light_;
    engine::Handle<> tip_, sparks_;
    // How many prizes have come by at the top, or will have once the wheel has caught up with its light.
    float turned_ = 0;
    int passed_ = 0;
    bool was_free_ = false, rattles_ = false;
    SecondTap second_tap_;
    std::vector<engine::Registration> listening_;
};
