#pragma once

#include <memory>
#include <string>

#include "engine/image.h"

namespace engine {

// The frames of one animation, now or as soon as they are there:
//
//     const Frames run("model/patient/patient_300000", "patient_300000_run_a");
//     if (run) sprite.run(repeatForever(animate(run, 1.0 / 12)));
//
// How many there are and how large is known at once. Their pictures are read beside the game when they are
// first asked for, which takes a frame or two; they stay for as long as somebody shows them, and a while
// longer. Cheap to make and to copy, so nobody needs to collect them.
class Frames {
 public:
    // None.
    Frames() = default;
    // Of a sheet, all frames with this name in front of their number. None when it has no such frames.
    Frames(const std::string& sheet, const std::string& animation);

    int count() const;
    explicit operator bool() const { return count() > 0; }
    // With its empty margins, in points.
    Size size() const;
    // How high the highest of them stands: above it, all are empty.
    float top() const;

    // Whether the pictures are there. Asking brings them.
    bool there() const;
    // From 0. While it isn't there, a shadow on the ground of the same size; never null.
    const ImagePtr& at(int number) const;

 private:
    struct Strip;
    std::shared_ptr<Strip> strip_;
};

}  // namespace engine
