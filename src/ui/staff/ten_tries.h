#pragma once

#include <vector>

#include "app/staff/gear_bag.h"
#include "engine/widgets/panel.h"
#include "framework/value.h"

// What ten tries at a line of a piece have brought: the player keeps one of them, or none.
class TenTries {
 public:
    static constexpr int number = 10;

    // The page of the polishing window that shows them.
    explicit TenTries(engine::Panel& page);
    // As the server lists them, beside the line as it is now.
    void show(const Value& candidates, const GearPiece::Line& now, int grade);
    // From 1.
    int chosen() const { return chosen_; }

 private:
    void choose(int index);

    engine::Panel& page_;
    GearPiece::Line now_{};
    int grade_ = 1, chosen_ = 1;
    std::vector<GearPiece::Line> lines_;
};
