#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <vector>

#include "engine/geometry.h"
#include "engine/signal.h"

namespace engine {

class Canvas;
class Clock;
class Files;
class Fonts;
class Http;
class ImageCache;
class Keyboard;
class Kit;
class Random;
class Resolver;
class Scheduler;
class Secrets;
class Sound;
class SpriteFrameCache;
class Stage;
class Store;

// The running engine: one at a time, for the whole program or for one test. Its parts are reached through the
// functions below the class, from wherever a node is.
class Engine {
 public:
    struct Settings {
        Size size{960, 640};
        // Device pixels a point.
        float scale = 1;
        // Packaged resources, those first looked at in front.
        std::vector<std::filesystem::path> resources;
        // Where the game may write. Without one, nothing is kept.
        std::filesystem::path data;
        // The device's date at the start, in seconds since 1970.
        std::int64_t date = 0;
        std::uint64_t seed = 1;
        bool sound = false;
    };

    explicit Engine(Settings settings);
    ~Engine();
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    // Everything that happens in one frame, but for drawing. While paused, no timer and no action moves;
    // touches and what came over the network are still told.
    void frame(double seconds);
    // The device slept, or the program was stopped: the date goes on, but no timer and no action does.
    // Whoever counts the time hears of it as of any time in the background.
    void sleptFor(double seconds);
    void draw(Canvas& canvas);
    void resize(Size size, float scale);
    // From now on the files of this folder go ahead of others with their names, whatever was read before.
    void addContent(const std::filesystem::path& folder);
    // Back to the packaged files.
    void dropContent();

    void setPaused(bool paused) { paused_ = paused; }
    bool paused() const { return paused_; }
    void quit() { running_ = false; }
    bool running() const { return running_; }

    // A phone puts the application aside, and nothing runs until it returns; lower priorities hear of it
    // first.
    Signal<> toBackground;
    Signal<> toForeground;
    // The back key of a phone, and Escape on a keyboard when there is no window that it could close.
    Signal<> backKey;
    // The mouse wheel: above 0 away from the player, and where the mouse stands.
    Signal<float, Point> wheel;
    Signal<> resized;
    // A finger has come down on something that can be pressed, and it gives way.
    Signal<> touched;
    // The player pressed a button or a check box, which is about to act.
    Signal<> pressed;
    // And one that can't be pressed now.
    Signal<> refused;

    // The words behind a text id of a layout; whoever knows the languages puts it in.
    std::function<std::string(int id)> texts;
    // Layouts opened alone show the sample texts that stand in them.
    bool samples = false;

    struct Parts;
    Parts& parts() { return *parts_; }

 private:
    void readAnew();

    std::unique_ptr<Parts> parts_;
    bool paused_ = false, running_ = true;
};

Engine& engine();
Clock& clock();
Files& files();
Fonts& fonts();
Http& http();
ImageCache& images();
Keyboard& keyboard();
Kit& kit();
Random& random();
Resolver& resolver();
Scheduler& scheduler();
Secrets& secrets();
Sound& sound();
SpriteFrameCache& spriteFrames();
Stage& stage();
Store& store();

}  // namespace engine
