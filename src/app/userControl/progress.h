#pragma once

#include <any>
#include <optional>
#include <string>
#include <utility>

#include "engine/sprite.h"
#include "engine/widgets/bar.h"

// How far something is that takes its time: a bar over a character or a room. It also remembers the seconds
// that its owner last showed with it. In a window, the `bar` of its layout is enough.
class Progress : public engine::Bar {
 public:
    explicit Progress(engine::Size size = {64, 12}, const std::string& filling = "kit/bar_green.png")
        : Bar("kit/bar_track_dark.png", filling, size) {}

    // From 0 to 100.
    void setProgress(float percent) { setPercent(percent); }
    float getProgress() const { return percent(); }
    void setCd(int seconds) { seconds_ = seconds; }
    int getCd() const { return seconds_; }

 private:
    int seconds_ = 0;
};

// A round picture over which a shade turns: how much of a buff has passed. It remembers the seconds that are
// left, and whatever its owner wants to find again, such as the buff.
class BufferProgress : public engine::Sprite {
 public:
    BufferProgress(const std::string& picture, const std::string& shade);

    // From 0 to 100.
    void setProgress(float percent) { shade_->setPercent(percent); }
    float getProgress() const { return shade_->percent(); }
    void setCd(int seconds) { seconds_ = seconds; }
    std::optional<int> getCd() const { return seconds_; }
    void setData(std::any record) { record_ = std::move(record); }
    const std::any& getData() const { return record_; }

 private:
    engine::Meter* shade_;
    std::optional<int> seconds_;
    std::any record_;
};
