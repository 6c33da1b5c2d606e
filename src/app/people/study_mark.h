#pragma once

#include "engine/node.h"
#include "engine/sprite.h"

// Over the head of somebody in the study room: what it learns and how long that takes, then a badge. It
// stands on the middle of its lower edge.
class StudyMark : public engine::Node {
 public:
    StudyMark();

    void show(int room_type, int seconds_left);
    bool isDone() const { return done_; }

 private:
    engine::Sprite& picture_;
    engine::Label& clock_;
    int room_type_ = 0, seconds_ = -1;
    bool done_ = false;
};
