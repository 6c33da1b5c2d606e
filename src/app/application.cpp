/*
 * Runs the game as a chain of sessions within one Application, which app() and shell() reach
 * through a single pointer. The constructor begins the first session and run shows the first
 * scene. A reload ends the session, begins another and enters the game scene, while the
 * Application and the rest of its state stay. Coming back from the background either tells the
 * listeners how long it took or, after a long absence, breaks the connection.
 */
#include "app/application.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "app/controls/confirm_box.h"
#include "app/device.h"
#include "app/language.h"
#include "app/leaving.h"
#include "app/records/woken.h"
#include "app/server_link.h"
#include "app/views/waiting_veil.h"
#include "data/absence.h"
#include "data/lang.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/image_cache.h"
#include "engine/scheduler.h"
#include "engine/sound.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "framework/text.h"
#include "net/server_messages.h"
#include "shell/shell.h"

namespace {

// For the waiting animation to be seen before the game is busy with itself.
constexpr double reload_delay = 0.5;

Application* running = nullptr;

}  // namespace

Application& application() {
    if (!running) throw std::logic_error("no application runs");
    return *running;
}
MyApp& app() {
    return application().state;
}
Shell& shell() {
    return application().shell();
}

Application::Application(Shell& shell, Settings settings) : shell_(shell), settings_(std::move(settings)) {
    if (running) throw std::logic_error("an application runs already");
    // Set before the steps below, because app() and shell() throw without it.
    running = this;
    engine::engine().texts = [](int id) { return std::string(getlang(id)); };
    readBuild();
    diagnostics.start(settings_.web);
    identity_.start(settings_.web);
    listenToBackground();
    if (shell.platform() == "android" && state.channel == "ysdk") listenToShop();
    beginSession();
}

Application::~Application() {
    // The session ends while the pointer is still set, so whatever is torn down can still call
    // app().
    endSession();
    running = nullptr;
}

void Application::run(const std::string& language) {
    setLanguage(language, true);
    notices.begin(settings_.web, settings_.chosen_web);
    enterScene(firstScene());
}

std::string Application::firstScene() {
    const std::string platform = shell_.platform();
    // A desktop build without an account skips the login and goes straight to the game.
    if (platform == "windows" && state.PC_ACCOUNT_FROM_DEVICES.empty()) return "GameScene";
    return platform == "android" && state.channel == "offical" ? "LoginSceneEx" : "LoginScene";
}

void Application::enterScene(const std::string& name) {
    // The question whether to leave goes with the scene that asked.
    state.isShowExitApp = false;
    const auto& rows = settings_.scenes;
    // A name without a row gives an empty node, not an error.
    const auto row = std::find_if(rows.begin(), rows.end(), [&](const auto& r) { return r.name == name; });
    // Tests do without scenes.
    auto scene = row == rows.end() ? engine::make<engine::Node>() : row->make();
    // Taken before the move below, which leaves the local pointer empty.
    state.cur_scene = *scene;
    engine::stage().setScene(std::move(scene));
}

void Application::replaceScene() {
    // One reload at a time: further requests during the delay do nothing.
    if (reload_) return;
    state.reload = true;
    WaitingVeil::getInstance().playReload();
    // A paused engine would never come to it.
    engine::engine().setPaused(false);
    reload_ = engine::scheduler().once(reload_delay, [this] {
        // Ended first, so that replaceScene finds nothing pending and can start the next reload.
        reload_.end();
        endSession();
        beginSession();
        enterScene("GameScene");
    });
}

void Application::beginSession() {
    session_.emplace();
    ServerMessages::getInstance().setMessages(settings_.messages.s2c);
}

// The order matters: scene, then session modules, then sounds and images, and the state last. Both
// a reload and the destructor come through here.
void Application::endSession() {
    Leaving::getInstance().begins();
    // First what is on the screen: it may still use the modules behind it.
    engine::stage().setScene(engine::make<engine::Node>());
    engine::stage().bury();
    session_.reset();
    engine::sound().stopMusic();
    engine::sound().stopEffects();
    engine::spriteFrames().dropAll();
    engine::images().dropAll();
    // Clears the session's part of the state, such as login and cur_scene; the player and the
    // server stay. Which records go depends on starts_over.
    state.resetData();
}

void Application::listenToBackground() {
    auto& engine = engine::engine();
    listening_.push_back(engine.toBackground.listen([this] {
        onBackgroundBegin_ = engine::clock().date();
        Leaving::getInstance().begins();
    }));
    listening_.push_back(engine.toForeground.listen([this] {
        // Taking the time out also clears it, so a return without a departure before it is
        // ignored.
        const auto begin = std::exchange(onBackgroundBegin_, std::nullopt);
        if (!begin) return;
        // The date can be set back in the meantime; the absence then counts as 0 seconds, not as a
        // negative time.
        const double seconds = std::max(0.0, engine::clock().date() - *begin);
        // So long an absence is one, whether the game was closed or asleep: it loads anew, and finds what the
        // hospital has earned.
        auto& server = ServerLink::getInstance();
        if (seconds >= static_cast<double>(Absence::shortest) && state.inMainScene && server.connected()) {
            // Noted before the connection is broken. Listeners to background_time hear nothing of
            // such an absence, since the function returns here.
            state.record<Woken>().asleep = state.server_time;
            return server.netBroken();
        }
        // A shorter absence, or one outside the connected game, is only passed on, for countdowns
        // to catch up.
        state.background_time(seconds);
    }));
}

// The shop "ysdk" has messages for its players: a number and a text. With a 1, the game ends once it is read.
void Application::listenToShop() {
    constexpr int read = 600463;
    listening_.push_back(shell_.messages.listen([this](const std::string& message) {
        constexpr std::string_view separator = "$$$$";
        const auto end = message.find(separator);
        // A message without the separator is dropped.
        if (end == std::string::npos) return;
        // "1$$$$Good night" shows "Good night" and ends the game after the tap; with another
        // number in front, the game goes on.
        const bool ends_game = toNumber(std::string_view(message).substr(0, end)) == 1;
        // Between two sessions there is no scene to carry the box, and the message is passed over.
        if (!app().cur_scene) return;
        ConfirmBox::show(*app().cur_scene, {.text = message.substr(end + separator.size()),
                                            .choices = {{std::string(getlang(read)),
                                                         [this, ends_game] {
                                                             if (ends_game) shell_.exitApp();
                                                             shell_.setMsgState();
                                                         }}},
                                            .closes = false});
    }));
}
