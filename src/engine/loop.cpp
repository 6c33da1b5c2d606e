#include "engine/loop.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <memory>
#include <thread>
#include <utility>

#include "engine/canvas.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/image_cache.h"
#include "engine/log.h"
#include "engine/resolver.h"
#include "engine/script.h"
#include "engine/since_boot.h"
#include "engine/sound.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"

namespace engine {

namespace {

// A little less than a frame: the screen itself does the rest, where it can.
constexpr std::chrono::microseconds shortestFrame(15'500);
// After a longer one (the window was dragged) the game doesn't run after the time.
constexpr double longestFrame = 0.25;
// Between two pictures, on however slow a machine.
constexpr std::chrono::milliseconds longestRest(500);
// Longer than any frame takes: the computer slept, or the program was stopped.
constexpr double shortestSleep = 2;

class Loop;
Loop* running = nullptr;  // see showNow

class Loop {
 public:
    Loop(Engine& engine, const RunSettings& settings) : engine_(engine), settings_(settings) {
        running = this;
        if (!settings.headless) window_ = std::make_unique<Window>(settings.window);
        if (settings.script) {
            settings.script->setPicture([this](const std::string& file) { return savePicture(file); });
        }
    }

    ~Loop() { running = nullptr; }
    Loop(const Loop&) = delete;
    Loop& operator=(const Loop&) = delete;

    bool run() {
        while (engine_.running() && !timeIsUp()) {
            if (window_) window_->poll(engine_);
            // All steps are alike: one more for what is left over would be as much work as any other, and a
            // slow machine would never catch up.
            const double seconds = pace() * settings_.speed;
            const int steps = std::max(1, static_cast<int>(std::lround(seconds / settings_.step)));
            const auto start = std::chrono::steady_clock::now();
            for (int i = 0; i < steps && engine_.running(); ++i) step(seconds / steps);
            worked_ = std::chrono::steady_clock::now() - start;
            if (window_) {
                window_->seen() ? show() : hush();
                clock().worked(worked_ / std::chrono::duration<double>(shortestFrame));
            }
            if (settings_.script && !settings_.script->failure().empty()) {
                logError("the script ended: " + settings_.script->failure());
                return false;
            }
        }
        return settings_.picture.empty() || savePicture(settings_.picture);
    }

    ImagePtr showNow(const PixelBox& part) {
        if (window_ && window_->seen() && !hushed_) draw(std::chrono::steady_clock::now());
        // Without a window, only now and then somebody asks for a picture.
        if (!window_) drawOnce(canvas_);
        Pixels pixels(part.width(), part.height());
        const PixelBox there = part.common({0, 0, canvas_.width(), canvas_.height()});
        for (int y = there.top; y < there.bottom && there.left < there.right; ++y)
            std::copy_n(canvas_.pixels().row(y) + there.left, there.width(),
                        pixels.row(y - part.top) + there.left - part.left);
        return std::make_shared<Image>(std::move(pixels), images().scale());
    }

 private:
    bool timeIsUp() const { return settings_.seconds > 0 && clock().now() >= settings_.seconds; }

    void step(double seconds) {
        if (settings_.beside) settings_.beside();
        if (settings_.script) settings_.script->advance(seconds);
        engine_.frame(seconds);
    }

    // How much time the next frames have to cover.
    double pace() {
        const bool realTime = window_ || (settings_.realTime && settings_.realTime());
        if (!realTime) {
            // Servers of the outside take their time whatever our clock says.
            const bool waits = settings_.waits && settings_.waits();
            if (!waits && !http().busy() && !resolver().busy()) return settings_.step / settings_.speed;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            return 0;
        }
        std::this_thread::sleep_until(last_ + shortestFrame);
        last_ = std::chrono::steady_clock::now();
        const double now = secondsSinceBoot(), elapsed = now - std::exchange(awake_, now);
        if (elapsed > shortestSleep) {
            engine_.sleptFor((elapsed - longestFrame) * settings_.speed);
            // Much is stored then: that a busy disk takes long for it is no further sleep.
            awake_ = secondsSinceBoot();
        }
        return std::min(elapsed, longestFrame);
    }

    // The game goes on while its window is away, and in each frame something else may begin to sound.
    void hush() {
        sound().pause();
        hushed_ = true;
    }

    struct PictureSize {
        int width, height;
    };
    static PictureSize sizeOfPicture() {
        const float scale = images().scale();
        return {static_cast<int>(stage().size().width * scale + 0.5f),
                static_cast<int>(stage().size().height * scale + 0.5f)};
    }

    // On a slow machine not every frame: drawing takes half of the time at most. While nothing moves, every
    // other one is enough to see what begins to.
    void show() {
        if (std::exchange(hushed_, false)) sound().resume();
        constexpr int rests = 10;
        const auto start = std::chrono::steady_clock::now();
        if (start - shownAt_ < showingTook_) return;
        if (unchanged_ > rests && start - shownAt_ < shortestFrame * 3 / 2) return;
        draw(start);
    }

    void draw(std::chrono::steady_clock::time_point start) {
        const auto [width, height] = sizeOfPicture();
        const auto& changed =
            canvas_.update(width, height, images().scale(), [this] { engine_.draw(canvas_); });
        // The screen may make the game wait for it: that is no work.
        worked_ += std::chrono::steady_clock::now() - start;
        unchanged_ = changed.empty() ? unchanged_ + 1 : 0;
        window_->show(canvas_, changed);
        stage().shown();
        shownAt_ = std::chrono::steady_clock::now();
        // Whoever was stopped meanwhile would else see nothing move for as long again.
        showingTook_ = std::min<std::chrono::steady_clock::duration>(shownAt_ - start, longestRest);
    }

    void drawOnce(Canvas& picture) const {
        const auto [width, height] = sizeOfPicture();
        picture.begin(width, height, images().scale());
        engine_.draw(picture);
    }

    bool savePicture(const std::string& file) {
        Canvas picture;
        drawOnce(picture);
        // Nobody is to be a mere shadow on it, and some pictures are asked for only when they are drawn.
        while (spriteFrames().finish()) {
            engine_.frame(0);
            drawOnce(picture);
        }
        return picture.savePng(file);
    }

    Engine& engine_;
    const RunSettings& settings_;
    std::unique_ptr<Window> window_;
    // What the window shows.
    Canvas canvas_;
    std::chrono::steady_clock::time_point last_ = std::chrono::steady_clock::now(), shownAt_;
    std::chrono::steady_clock::duration showingTook_{};
    std::chrono::duration<double> worked_{};  // in this frame
    int unchanged_ = 0;                       // so many pictures in a row
    double awake_ = secondsSinceBoot();
    bool hushed_ = false;
};

}  // namespace

bool run(Engine& engine, const RunSettings& settings) {
    return Loop(engine, settings).run();
}

ImagePtr showNow(const PixelBox& part) {
    return running ? running->showNow(part) : nullptr;
}

}  // namespace engine
