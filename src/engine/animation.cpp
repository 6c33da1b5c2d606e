/*
 * Collects pictures from sprite sheets and plays them as actions on a Sprite. framesOf() and
 * wholeSheet() build the list, animate() wraps it in a step, and loop(), addLoop() and addFlash()
 * combine that step with repetition or removal. Both steps keep the elapsed time and ask a Pace
 * which frame is due; AnimateFrames also waits for pictures that are still being read.
 */
#include "engine/animation.h"

#include <algorithm>
#include <string>

#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"

namespace engine {

namespace {

// Puts the number in place of "%04d", or "%d".
std::string numbered(std::string_view pattern, int number) {
    const auto begin = pattern.find('%'), end = pattern.find('d', begin);
    // A pattern without a placeholder is itself the name.
    if (begin == std::string_view::npos || end == std::string_view::npos) return std::string(pattern);
    std::string digits = std::to_string(number);
    // A distance of 3 means a form like "%04d", whose digit is the width: 7 becomes "0007", while
    // 12345 stays whole.
    if (end - begin == 3)
        digits.insert(0, std::max<int>(0, pattern[begin + 2] - '0' - static_cast<int>(digits.size())), '0');
    return std::string(pattern.substr(0, begin)) + digits + std::string(pattern.substr(end + 1));
}

// When each of some pictures is due.
struct Pace {
    double frameSeconds = 0;
    int count = 0;

    double whole() const { return frameSeconds * count; }
    int frameAt(double elapsed) const {
        // Without a duration the last frame is due at once; an empty list gives 0, which show()
        // checks against the count.
        if (count == 0 || frameSeconds <= 0) return std::max(count - 1, 0);
        // With 3 frames of 0.1 s, 0.25 s gives frame 2, and so does any later time. The limit is
        // applied before the cast, so a long time can't overflow the int.
        return static_cast<int>(std::min(elapsed / frameSeconds, count - 1.0));
    }
};

class Animate : public Action::Step {
 public:
    explicit Animate(Animation animation) : animation_(std::move(animation)) {
        // Read from the member, because the argument has been moved from.
        pace_ = {animation_.frameSeconds, static_cast<int>(animation_.frames.size())};
    }

    void start(Action::Run& run) override {
        elapsed_ = 0;
        // Makes a repeated run set its first picture again, even if the sprite has been given
        // another one since.
        shown_ = -1;
        show(run, 0);
    }

    double advance(Action::Run& run, double seconds) override {
        elapsed_ += seconds;
        show(run, pace_.frameAt(elapsed_));
        // -1 means that it goes on; otherwise the time left over is returned. At 0.35 s of a run
        // of 0.3 s that is 0.05.
        return elapsed_ >= pace_.whole() ? elapsed_ - pace_.whole() : -1;
    }

 private:
    void show(Action::Run& run, int frame) {
        auto* sprite = dynamic_cast<Sprite*>(&run.node);
        // On a node that isn't a Sprite, only the time passes.
        if (sprite && frame != shown_ && frame < pace_.count) sprite->setImage(animation_.frames[frame]);
        shown_ = frame;
    }

    Animation animation_;
    Pace pace_;
    double elapsed_ = 0;
    int shown_ = -1;
};

class AnimateFrames : public Action::Step {
 public:
    AnimateFrames(Frames frames, double frameSeconds)
        : frames_(std::move(frames)), pace_{frameSeconds, frames_.count()} {}

    void start(Action::Run& run) override {
        elapsed_ = 0;
        show(run);
    }

    double advance(Action::Run& run, double seconds) override {
        // Time also runs while the frames are missing: if they arrive after 0.25 s at 0.1 s each,
        // frame 2 is the first one shown.
        elapsed_ += seconds;
        const bool there = show(run);
        return there && elapsed_ >= pace_.whole() ? elapsed_ - pace_.whole() : -1;
    }

 private:
    // False while they are still missing.
    bool show(Action::Run& run) {
        auto* sprite = dynamic_cast<Sprite*>(&run.node);
        // Nothing to wait for, so the step ends by its time alone.
        if (!sprite || !frames_) return true;
        const bool there = frames_.there();
        if (there || !sprite->image()) {
            const ImagePtr& image = frames_.at(pace_.frameAt(elapsed_));
            if (sprite->image() != image) sprite->setImage(image);
        }
        return there;
    }

    Frames frames_;
    Pace pace_;
    double elapsed_ = 0;
};

}  // namespace

Animation framesOf(std::string_view pattern, double frameSeconds, int first, int last) {
    Animation animation{{}, frameSeconds};
    if (last == 0) {
        while (auto frame = spriteFrames().find(numbered(pattern, first++)))
            animation.frames.push_back(frame);
        // Keeps the list from being empty, as addLoop() and addFlash() read its front.
        if (animation.frames.empty()) animation.frames.push_back(spriteFrames().get(std::string(pattern)));
        return animation;
    }
    const int step = first <= last ? 1 : -1;
    // Ends one step past `last`, in either direction: from 5 to 3 gives 5, 4, 3.
    for (int number = first; number != last + step; number += step) {
        animation.frames.push_back(spriteFrames().get(numbered(pattern, number)));
    }
    return animation;
}

Animation wholeSheet(const std::string& sheet, double frameSeconds) {
    const auto& all = spriteFrames().sheet(sheet).all();
    if (all.empty()) return framesOf(sheet, frameSeconds);
    const auto& [series, frames] = *all.begin();
    // A series "walk_" with 4 digits becomes "walk_%04d", counted from 1 until a frame is missing.
    return framesOf(series + "%0" + std::to_string(frames.front().digits) + "d", frameSeconds);
}

Animation thereAndBack(Animation animation) {
    // A, B, C becomes A, B, C, B, A: the last picture isn't doubled. Lists of none or one stay as
    // they are.
    for (std::size_t i = animation.frames.size(); i-- > 1;)
        animation.frames.push_back(animation.frames[i - 1]);
    return animation;
}

Action animate(Animation animation) {
    return Action(std::make_unique<Animate>(std::move(animation)));
}

Action animate(Frames frames, double frameSeconds) {
    return Action(std::make_unique<AnimateFrames>(std::move(frames), frameSeconds));
}

Action loop(const std::string& sheet, double frameSeconds) {
    return repeatForever(animate(wholeSheet(sheet, frameSeconds)));
}

Sprite& addLoop(Node& parent, const std::string& sheet, double frameSeconds) {
    Animation frames = wholeSheet(sheet, frameSeconds);
    // Gives the sprite its first picture before any action runs; it has to be read before the list
    // is moved on.
    auto& sprite = parent.add<Sprite>(frames.frames.front());
    sprite.run(repeatForever(animate(std::move(frames))));
    return sprite;
}

Sprite& addFlash(Node& parent, const std::string& sheet, double frameSeconds) {
    Animation frames = wholeSheet(sheet, frameSeconds);
    auto& sprite = parent.add<Sprite>(frames.frames.front());
    sprite.run(sequence(animate(std::move(frames)), removeNode()));
    return sprite;
}

}  // namespace engine
