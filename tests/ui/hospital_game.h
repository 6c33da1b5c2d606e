#pragma once

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "app/application.h"
#include "app/progress/tutorial.h"
#include "app/records/opening.h"
#include "app/server_link.h"
#include "app/views/waiting_veil.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/unseen.h"
#include "engine/widgets/button.h"
#include "line.h"
#include "patience.h"
#include "server/hospital.h"
#include "shell/desktop.h"
#include "taps.h"
#include "test_server.h"
#include "ui/scenes.h"
#include "ui/windows/dialog_manager.h"

// A whole game on a server of its own, as on a phone: the test begins when the hospital stands, and the
// clock of both is the test's. It is a new player's, or one that has grown: HospitalGame(30) has reached that
// level at least. On another date, other things go on.
//
// SLOW=2 in the environment lets all answers come two seconds late, in any of these tests. With SLOW=0 they
// come in the very frame of the tap, as from the server inside the game.
class HospitalGame : public testing::Test, protected Taps {
 protected:
    explicit HospitalGame(int level = 1, double date = 0) {
        if (date > 0) server_.pass(date - server_.now);
        server_.running.world().first_level = level;
        if (late_ > 0) layLine();
        open();
    }

    void open() {
        engine_.emplace(engine::Engine::Settings{.resources = {GAME_RESOURCES, GAME_ART},
                                                 .data = data_,
                                                 .date = static_cast<std::int64_t>(server_.now),
                                                 .seed = ++starts_});
        application_.emplace(
            shell_, Application::Settings{.messages = TestServer::protocol(), .scenes = allScenes()});
        app().account = app().mac = "a guest's long id";
        app().channel = "demo";
        app().server_ip = "127.0.0.1";
        app().server_port = line_ ? line_->port() : server_.running.port();
        application_->enterScene("GameScene");
        const double begun = server_.now;
        ASSERT_TRUE(until([] { return app().inMainScene; })) << "the game doesn't load";
        loading_ = server_.now - begun;
    }
    // As if the player had killed it.
    void close() {
        application_.reset();
        engine_.reset();
    }

    // From now on the test can disturb the connection.
    void playOverLine() {
        close();
        layLine();
        open();
    }

    // As if the player had closed it and came back: by then the hospital stands.
    void openAt(double date) {
        close();
        server_.pass(date - loading_ - server_.now);
        open();
    }

    // Both go on for so many seconds, and the server answers what it was asked.
    void play(double seconds) override {
        for (double left = seconds; left > 0; left -= 0.25) frame(std::min(left, 0.25));
    }
    // The computer sleeps, but never so long that the game loads anew.
    void doze(double seconds) {
        for (double left = seconds; left > 0; left -= 300) {
            engine_->sleptFor(std::min(left, 300.));
            server_.pass(std::min(left, 300.));
        }
    }
    // With the clock standing still, until something is so. Only what comes late needs time.
    bool until(const std::function<bool()>& reached) {
        Patience patience;
        constexpr double longest = 3600;
        const double begun = server_.now;
        for (auto answered = server_.running.answered(); !reached();) {
            // Somebody answers all the time while the clock runs.
            if ((late_ > 0 && server_.now > begun + longest) ||
                patience.ends(server_.running.busy() || server_.running.answered() != answered))
                return false;
            answered = server_.running.answered();
            frame(line_ && line_->delay > 0 ? 0.25 : 0);
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        return true;
    }
    // What the game asks is answered before time goes on, however busy the machine is.
    void frame(double seconds) {
        if (answers_at_once_) answer();
        engine_->frame(seconds);
        server_.now += seconds;
        answer();
    }
    void answer() {
        for (auto answered = server_.running.answered();;) {
            if (line_) line_->update(server_.now);
            server_.running.update(server_.now);
            if (line_) line_->update(server_.now);
            if (answered == std::exchange(answered, server_.running.answered())) return;
        }
    }

    // Waits until the next game session stands.
    void loadAnew() {
        ASSERT_TRUE(until([] { return application().reloading(); }));
        bool loads = false;
        const auto stands = [&loads] {
            const bool goes_on = !application().reloading() && app().record<Opening>().goes_on;
            return std::exchange(loads, loads || goes_on) && !goes_on;
        };
        // The next one begins after a second.
        for (int frames = 0; !stands() && (frames < 8 || application().reloading()); ++frames) frame(0.25);
        ASSERT_TRUE(until(stands));
    }

    // The player as the server has it: what it counts, and what a test gives or takes.
    server::Player player() { return server_.player(app().player_id); }
    std::int64_t held(server::Count count) { return server::held(player(), count); }
    void give(const std::vector<server::Change>& changes) {
        server::exchange(player(), changes, server::Reason::granted);
    }

    // Until then the screen takes no touches.
    void awaitAnswers() {
        EXPECT_TRUE(until([] { return !WaitingVeil::getInstance().showing(); }));
    }
    // Until all that the game has asked is answered.
    void awaitServer() {
        bool heard = false;
        ServerLink::getInstance().whenAnswered([&heard] { heard = true; });
        EXPECT_TRUE(until([&heard] { return heard; }));
    }
    // Something on the screen by its name, or null; and a button, of the whole screen or of one part of it.
    static engine::Node* find(const char* name) { return engine::stage().scene().find(name); }
    // What comes unasked waits for its turn, and for a player who has finished the tutorial.
    bool inTime(const std::function<bool()>& reached, int seconds = 60) {
        for (; seconds > 0 && !reached(); --seconds) play(1);
        return reached();
    }
    static void finishTutorial() {
        constexpr int last_step = 70029;
        Tutorial::getInstance().reach(last_step);
    }
    // News, such as a new colleague, lies over everything until it is read.
    void readNews() {
        while (engine::Node* const card = DialogManager::getInstance().card()) {
            card->remove();
            play(1);
        }
    }
    using Taps::press;
    void press(const std::string& button, const char* within = nullptr) {
        awaitAnswers();
        engine::Node& part = within ? *find(within) : engine::stage().scene();
        ASSERT_TRUE(part.find(button)) << "nowhere is there a " << button;
        press(engine::widget<engine::Button>(part, button));
    }

    void layLine() {
        line_.emplace(server_.running.port());
        line_->delay = late_ / 2;
    }

    // In seconds: how late answers come, and how long the game has loaded.
    const double late_ = std::getenv("SLOW") ? std::atof(std::getenv("SLOW")) : 0;
    const bool answers_at_once_ = std::getenv("SLOW") && late_ == 0;
    double loading_ = 0;
    // Each start has chances of its own.
    std::uint64_t starts_ = 0;
    // Where the game keeps something from one start to the next, if a test wants that.
    std::filesystem::path data_;
    TestServer server_;
    std::optional<Line> line_;
    DesktopShell shell_{{.platform = "android"}};
    engine::Unseen pictures_;
    std::optional<engine::Engine> engine_;
    std::optional<Application> application_;
};
