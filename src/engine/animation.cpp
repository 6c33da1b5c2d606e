#include "engine/animation.h"

#include <string>

#include "engine/engine.h"
#include "engine/image_cache.h"
#include "engine/sprite.h"

namespace engine {

namespace {

// Puts the number in place of "%04d", or "%d".
std::string numbered(std::string_view pattern, int number) {
    const auto begin = pattern.find('%'), end = pattern.find('d', begin);
    if (begin == std::string_view::npos || end == std::string_view::npos) return std::string(pattern);
    std::string digits = std::to_string(number);
    if (end - begin == 3)
        digits.insert(0, std::max<int>(0, pattern[begin + 2] - '0' - static_cast<int>(digits.size())), '0');
    return std::string(pattern.substr(0, begin)) + digits + std::string(pattern.substr(end + 1));
}

class Animate : public Action::Step {
 public:
    explicit Animate(Animation animation) : animation_(std::move(animation)) {}

    void start(Action::Run& run) override {
        elapsed_ = 0;
        shown_ = 0;
        if (auto* sprite = dynamic_cast<Sprite*>(&run.node); sprite && !animation_.frames.empty()) {
            sprite->setImage(animation_.frames.front());
        }
    }

    double advance(Action::Run& run, double seconds) override {
        elapsed_ += seconds;
        const double whole = animation_.frameSeconds * static_cast<double>(animation_.frames.size());
        const auto due = animation_.frameSeconds > 0
                             ? static_cast<std::size_t>(elapsed_ / animation_.frameSeconds)
                             : animation_.frames.size();
        const auto frame = std::min(due, animation_.frames.size() - 1);
        if (!animation_.frames.empty() && frame != shown_) {
            shown_ = frame;
            if (auto* sprite = dynamic_cast<Sprite*>(&run.node)) sprite->setImage(animation_.frames[frame]);
        }
        return elapsed_ >= whole ? elapsed_ - whole : -1;
    }

 private:
    Animation animation_;
    double elapsed_ = 0;
    std::size_t shown_ = 0;
};

}  // namespace

Animation framesOf(std::string_view pattern, double frameSeconds, int first, int last) {
    Animation animation{{}, frameSeconds};
    if (last == 0) {
        while (auto frame = spriteFrames().find(numbered(pattern, first++)))
            animation.frames.push_back(frame);
        if (animation.frames.empty()) animation.frames.push_back(spriteFrames().get(std::string(pattern)));
        return animation;
    }
    const int step = first <= last ? 1 : -1;
    for (int number = first; number != last + step; number += step) {
        animation.frames.push_back(spriteFrames().get(numbered(pattern, number)));
    }
    return animation;
}

Animation thereAndBack(Animation animation) {
    for (std::size_t i = animation.frames.size(); i-- > 1;)
        animation.frames.push_back(animation.frames[i - 1]);
    return animation;
}

Action animate(Animation animation) {
    return Action(std::make_unique<Animate>(std::move(animation)));
}

}  // namespace engine
