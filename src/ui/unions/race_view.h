#pragma once

#include <string>
#include <vector>

#include "engine/registration.h"
#include "engine/touch.h"
#include "engine/widgets/panel.h"
#include "ui/unions/race_lane.h"
#include "ui/unions/union_details.h"
#include "ui/windows/dialog_screen.h"

// The race of the week: five unions on their lanes. What has happened since the player last looked happens
// now, and the view goes with the own runner. Then the lanes can be dragged.
class UnionMatchView final : public DialogScreen {
 public:
    UnionMatchView(engine::Panel& page, engine::Panel& window);

 private:
    void hearOfRace();
    void build();
    void hearOfMedals();
    void advance(double seconds);
    bool drag(const engine::Touch& touch);
    void look(float from);

    engine::Panel& page_;
    UnionDetails details_;
    std::vector<RaceLane> lanes_;
    std::vector<std::string> unions_;  // on the lanes
    std::size_t own_ = 0;
    float from_ = 0, reach_ = 0;
    engine::Registration raced_, changed_;
};
