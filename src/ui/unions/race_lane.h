#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <string>

#include "app/unions/union_match.h"
#include "engine/frames.h"
#include "engine/sprite.h"
#include "engine/widgets/panel.h"

// The lane of one union in the race. Its runner begins where this device last saw it, and runs to the medals
// that the union has by now. At each milestone there is medicine, and with it the runner gets faster.
class RaceLane {
 public:
    explicit RaceLane(engine::Panel& lane) : lane_(lane) {}

    // One on which nobody runs has a town and a road, too.
    void decorate(bool is_own);
    void enter(const UnionMatch::Runner& runner, std::function<void()> tapped);

    bool runs() const { return medals_ < goal_; }
    void runTo(std::int64_t medals) { goal_ = std::max(goal_, static_cast<double>(medals)); }
    void showPlace(int place);
    // Where the runner is on the way, in points.
    float place() const;
    void advance(double seconds);
    // What passes at the left edge of the lane.
    void look(float from);

 private:
    void addFlags();
    void passFlags();
    void transform();
    void showRunner();
    void arrive();

    struct Flag {
        int milestone;
        engine::Handle<engine::Sprite> cloth;
        engine::Handle<> number, medicine;
    };

    engine::Panel& lane_;
    engine::Handle<> town_, road_, way_;
    engine::Handle<engine::Sprite> runner_;
    engine::Handle<> badge_;
    engine::Handle<engine::Panel> count_;
    std::array<Flag, union_milestones.size()> flags_{};
    std::string remembered_;  // under which key
    double medals_ = 0, rests_ = 0;
    double goal_ = 0;
    int form_ = 0, colour_ = 1;
    bool is_own_ = false, moves_ = false;
};
