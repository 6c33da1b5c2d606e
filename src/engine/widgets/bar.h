#pragma once

#include <string>

#include "engine/canvas.h"
#include "engine/node.h"

namespace engine {

// A track that fills up with a percentage. The rounded end of the filling keeps its shape.
class Bar : public Node {
 public:
    Bar() : Bar("kit/bar_track.png", "kit/bar_green.png", {120, 16}) {}
    Bar(const std::string& track, const std::string& filling, Size size);

    // From 0 to 100; what lies outside counts as the nearer end.
    void setPercent(float percent);
    float percent() const { return percent_; }
    void setSize(Size size) override;

 private:
    Node* track_;
    Node* window_;
    Node* filling_;
    float percent_ = 0;
};

}  // namespace engine
