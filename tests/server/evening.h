#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "liar.h"
#include "test_server.h"
#include "wealth.h"

// Until the first minute is over of the next time that it runs.
double secondsTo(server::Occasion occasion, TestServer& server);

// Four players who lie to a server, hour after hour: somebody rich, somebody without a coin, somebody new,
// and somebody who has played long. After each request, the test fails when it has done what it should not.
class Evening {
 public:
    // In this folder, which the hospitals have been prepared in.
    Evening(const std::filesystem::path& folder, double date, Liar& liar);
    static void prepare(const std::filesystem::path& folder, Liar& liar);
    static constexpr double first = 1'700'100'000;

    // Nobody plays before it.
    void sleepUntil(server::Occasion occasion);
    void lie();
    double date() const { return server_.now; }

    // What everybody has.
    using Belongings = std::map<server::PlayerId, Wealth>;
    Belongings belongings();
    // Everybody connects anew, and finds everything as it was.
    void enterAll();

    // Hears of each request that has been answered.
    std::function<void()> answered = [] {};

 private:
    struct Somebody {
        TestGame game;
        std::string_view id;
        // What the game knows of the record, as it was told bit by bit.
        std::map<std::string, Value> known = {};
        // What each day has brought, by its requests.
        std::map<std::int64_t, std::map<std::string_view, int>> presents = {};
    };

    server::Player playerOf(const Somebody& somebody) { return server_.player(somebody.game.player); }
    void look();
    void startOver(Somebody& somebody);
    void enter(Somebody& somebody);
    void listen(Somebody& somebody);
    bool tell(Somebody& somebody, const Liar::Request& request);

    TestServer server_;
    Liar& liar_;
    std::deque<Somebody> liars_;
    std::size_t told_ = 0;
};
