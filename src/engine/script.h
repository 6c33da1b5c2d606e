#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/finger.h"
#include "engine/geometry.h"

namespace engine {

class Canvas;
class Node;

// Plays by itself: one step a line, a time in seconds and what happens then, as docs/playing.md tells. Steps
// keep their order and their distance: where one had to wait, those after it wait as long.
//
// The game adds targets of its own, such as "tile 31 40". A step that can't be carried out ends the run.
class Script {
 public:
    // Where on the screen something is, or nothing while it isn't there.
    using Target = std::function<std::optional<Point>(const std::vector<std::string>& words)>;

    // Throws std::runtime_error that names the line.
    explicit Script(const std::string& text);

    void addTarget(const std::string& kind, Target target) { targets_[kind] = std::move(target); }
    void setPicture(std::function<bool(const std::string& file)> save) { savePicture_ = std::move(save); }

    // Once a frame, before the engine's own.
    void advance(double seconds);
    bool done() const { return steps_.empty() && !drag_ && !finger_.isDown(); }
    // Why a step could not be carried out; empty while all is well.
    const std::string& failure() const { return failure_; }

 private:
    struct Step {
        double time;
        std::vector<std::string> words;
        int line;
    };
    struct Drag {
        Point from, to;
        double seconds, elapsed;
    };

    // Whether the step is done; it is asked again in a moment otherwise.
    bool carryOut(const Step& step);
    bool tap(const Step& step);
    bool drag(const Step& step);
    bool waitFor(const Step& step);
    bool follow(const Step& step);
    bool pressKey(const Step& step);
    void moveDrag(double seconds);
    std::optional<Point> find(const Step& step, std::size_t first, std::size_t last);
    void fail(const Step& step, const std::string& why);

    std::deque<Step> steps_;
    std::map<std::string, Target> targets_;
    std::function<bool(const std::string&)> savePicture_;
    std::optional<Drag> drag_;
    Finger finger_;
    double now_ = 0, late_ = 0, nextTap_ = 0, nextLook_ = 0;
    std::string failure_;
};

}  // namespace engine
