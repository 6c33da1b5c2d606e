#include "engine/engine.h"

#include <stdexcept>
#include <utility>

#include "engine/canvas.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/font.h"
#include "engine/http.h"
#include "engine/image_cache.h"
#include "engine/keyboard.h"
#include "engine/kit.h"
#include "engine/random.h"
#include "engine/resolver.h"
#include "engine/scheduler.h"
#include "engine/secrets.h"
#include "engine/sound.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "engine/store.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace engine {

// In the order in which they need each other: the stage goes first, since its nodes use all the rest.
struct Engine::Parts {
    explicit Parts(const Settings& settings)
        : clock(settings.date),
          random(settings.seed),
          files(settings.resources, settings.data),
          store(files.stored("store")),
          secrets(files.stored("secrets")),
          images([this](const std::string& name) { return files.find(name); }, settings.scale),
          spriteFrames([this](const std::string& name) { return files.find(name); }, settings.scale),
          fonts(settings.scale),
          kit(files),
          sound([this](const std::string& name) { return files.find(name); }, settings.sound),
          stage(settings.size) {}

    Clock clock;
    Random random;
    Files files;
    Store store;
    Secrets secrets;
    Http http;
    Resolver resolver;
    ImageCache images;
    SpriteFrameCache spriteFrames;
    Fonts fonts;
    Kit kit;
    Sound sound;
    Keyboard keyboard;
    Scheduler scheduler;
    Stage stage;
    // Nobody hears a game that is in the background.
    Registration silence, soundsAgain;
};

namespace {
Engine* current = nullptr;
}

Engine::Engine(Settings settings) {
    if (current) throw std::logic_error("an engine runs already");
#ifdef __GLIBC__
    // Pictures come and go, and each large one goes back to the system at once: left to itself, the library
    // keeps ever larger ones in reserve, for each thread its own. Some memory stays for the small ones, as
    // asking for it anew takes longer than reading them.
    constexpr int large = 1024 * 1024, reserve = 8 * large;
    mallopt(M_MMAP_THRESHOLD, large);
    mallopt(M_TRIM_THRESHOLD, reserve);
    mallopt(M_ARENA_MAX, 1);
#endif
    current = this;
    parts_ = std::make_unique<Parts>(settings);
    // Whatever takes the screen away takes the fingers, too: nobody tells when they are lifted.
    parts_->silence = toBackground.listen([this] {
        parts_->stage.cancelTouches();
        parts_->sound.pause();
    });
    parts_->soundsAgain = toForeground.listen([this] { parts_->sound.resume(); });
}

Engine::~Engine() {
    // What is on the stage may still need every other part.
    parts_->stage.setScene(make<Node>());
    parts_->stage.bury();
    parts_.reset();
    current = nullptr;
}

void Engine::frame(double seconds) {
    Parts& all = *parts_;
    if (!paused_) all.clock.advance(seconds);
    all.http.update(all.clock.now());
    all.resolver.update();
    all.spriteFrames.update();
    all.sound.advance(seconds);
    if (!paused_) {
        all.scheduler.advance(seconds);
        all.stage.advanceActions(seconds);
    }
    all.stage.bury();
}

void Engine::sleptFor(double seconds) {
    toBackground();
    parts_->clock.advance(seconds);
    toForeground();
}

void Engine::draw(Canvas& canvas) {
    parts_->stage.draw(canvas);
}

void Engine::resize(Size size, float scale) {
    parts_->stage.resize(size);
    if (scale != parts_->images.scale()) {
        parts_->images.setScale(scale);
        parts_->spriteFrames.setScale(scale);
        parts_->fonts.setScale(scale);
        parts_->stage.rescaled();
    }
    resized();
}

void Engine::addContent(const std::filesystem::path& folder) {
    parts_->files.addInFront(folder);
    readAnew();
}

void Engine::dropContent() {
    parts_->files.dropAdded();
    readAnew();
}

void Engine::readAnew() {
    parts_->images.dropAll();
    parts_->spriteFrames.dropAll();
    parts_->kit.readAnew();
}

Engine& engine() {
    if (!current) throw std::logic_error("no engine runs");
    return *current;
}
Clock& clock() {
    return engine().parts().clock;
}
Files& files() {
    return engine().parts().files;
}
Fonts& fonts() {
    return engine().parts().fonts;
}
Http& http() {
    return engine().parts().http;
}
ImageCache& images() {
    return engine().parts().images;
}
Kit& kit() {
    return engine().parts().kit;
}
Keyboard& keyboard() {
    return engine().parts().keyboard;
}
Random& random() {
    return engine().parts().random;
}
Resolver& resolver() {
    return engine().parts().resolver;
}
Scheduler& scheduler() {
    return engine().parts().scheduler;
}
Secrets& secrets() {
    return engine().parts().secrets;
}
Sound& sound() {
    return engine().parts().sound;
}
SpriteFrameCache& spriteFrames() {
    return engine().parts().spriteFrames;
}
Stage& stage() {
    return engine().parts().stage;
}
Store& store() {
    return engine().parts().store;
}

}  // namespace engine
