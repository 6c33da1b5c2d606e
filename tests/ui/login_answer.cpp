/*
 * Checks what the game sends when it logs in or signs up, and what it does when no useful answer
 * comes. The tests stand in for the server: they read the messages collected in requests_ and send
 * replies by hand. A login starts with networkConnected, which takes the account, channel and
 * build from app(), so these are set before it.
 */
#include <algorithm>

#include "../app/connected_game.h"
#include "engine/layout.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"
#include "ui/session/loading_frame.h"
#include "ui/session/login_frame.h"

namespace {

// What the phone's login asks of the server, by the shop that the game came from.
class LoginRequest : public ConnectedGameTest {
 protected:
    // Empties requests_ first, so the front one belongs to this login. If none comes in time, an
    // empty Value is returned and the comparisons fail.
    Value asked() {
        requests_.clear();
        LoadingFrame::getInstance().networkConnected();
        return until([&] { return !requests_.empty(); }) ? requests_.front().fields : Value();
    }
};

TEST_F(LoginRequest, CarriesWhatEachShopNeeds) {
    connect();
    app().account = "anna";
    app().mac = "mac";
    shell_.answers.manufacturer = "HUAWEI";
    app().login_channel = "华为";
    struct Case {
        const char *channel, *build, *told_channel, *mac, *model;
    };
    // The login channel is told only for quicksdk, the mac is left out for ysdk, and the maker's
    // name goes along, in small letters, only for quicksdk with build 11, not 10.
    for (const Case& c :
         {Case{"demo", "11", "demo", "mac", ""}, Case{"ysdk", "11", "ysdk", "", ""},
          Case{"quicksdk", "10", "华为", "mac", ""}, Case{"quicksdk", "11", "华为", "mac", "huawei"}}) {
        app().channel = c.channel;
        app().build_number = c.build;
        const Value request = asked();
        EXPECT_EQ(request["id"].text(), "anna");
        EXPECT_EQ(request["channel"].text(), c.told_channel);
        EXPECT_EQ(request["mac"].text(), c.mac) << c.channel;
        EXPECT_EQ(request["model"].text(), c.model) << c.channel << c.build;
    }
    // Without an account nothing may be sent, so this waits a short while instead of calling
    // asked().
    app().account.clear();
    requests_.clear();
    LoadingFrame::getInstance().networkConnected();
    play(0.2);
    EXPECT_TRUE(requests_.empty());
}

// A second one would hear that the account is taken: by the first.
TEST_F(LoginRequest, SignsUpOnceHoweverLateTheAnswerIs) {
    LoginFrame::getInstance().begin(engine::stage().scene());
    connect();
    auto& form = engine::stage().scene();
    for (const char* const field : {"new_account", "new_password", "email"})
        engine::widget<engine::TextField>(form, field).setText("anna");
    for (int second = 0; second < 2; ++second) {
        engine::widget<engine::Button>(form, "register").click();
        play(1);
    }
    ASSERT_TRUE(until([&] { return requests_.size() > 1; }));
    // Counted by name, because requests_ holds another message besides the signup.
    EXPECT_EQ(std::ranges::count(requests_, "signup", [](const auto& one) { return one.message->name; }), 1);
}

// The server is there, and has no answer for this player.
class NoAnswer : public LoginRequest {
 protected:
    // Four rounds of 15.1 seconds make 60.4, just over the minute. A heartbeat in each shows that
    // the server is alive, so it is the missing login answer that pauses the game and ends the
    // connection.
    void expectQuestionAfterAMinute() {
        for (int seconds = 0; seconds < 60; seconds += 15) {
            EXPECT_FALSE(engine_.paused()) << seconds;
            server_->send(game_, message("heartbeat_resp", {{"time", std::to_string(seconds + 1)}}));
            // The times are 1, 16, 31 and 46, all different, so an earlier heartbeat can't pass
            // for this one.
            ASSERT_TRUE(until([&] { return app().server_time == seconds + 1; }));
            play(15.1);
        }
        EXPECT_TRUE(engine_.paused());
        EXPECT_FALSE(ServerLink::getInstance().connected());
    }
};

TEST_F(NoAnswer, ToTheLogin) {
    connect();
    app().account = "anna";
    LoadingFrame::getInstance().networkConnected();
    expectQuestionAfterAMinute();
}

// It doesn't greet the game, or says what is no answer.
TEST_F(NoAnswer, ThatAGameUnderstands) {
    LoadingFrame::getInstance().begin(engine::stage().scene());
    connect();
    server_->send(game_, message("login_response", {{"login_state", "99999"}}));
    expectQuestionAfterAMinute();
}

}  // namespace
