/*
 * Takes the game's connection through its life: numbering requests, reading messages, heartbeats,
 * loss and loading anew. The test plays the server and moves time on with play() or single frames.
 * What the player would notice is read from the box on the stage, from whether the engine is
 * paused and from whether the application is reloading. Tests that need a connection begin with
 * connect(); those in which nobody answers prepare the box themselves.
 */
#include "app/views/waiting_veil.h"
#include "connected_game.h"
#include "engine/layout.h"
#include "engine/resolver.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "log_lines.h"
#include "net/interfaces.h"
#include "net/interfaces/dialog_manager.h"
#include "net/server_messages.h"

namespace {

// The windows of a game session.
struct Windows final : interfaces::DialogManager {
    void closeDirectly(int) override {}
    engine::Registration registration = Services::registerInterface<interfaces::DialogManager>(*this);
};

class ConnectionTest : public ConnectedGameTest {
 protected:
    using ConnectedGameTest::ConnectedGameTest;
    // What the box says that the player sees, or nothing.
    std::string question() {
        // Searches the whole scene, so it doesn't matter who opened the box. The cast passes a
        // null on, and the result is then an empty text.
        auto* message = dynamic_cast<engine::Label*>(engine::stage().scene().find("message"));
        return message ? message->text() : "";
    }
    void press() {
        engine::widget<engine::Button>(engine::stage().scene(), "ok").click();
        play(0.2);
    }
};

TEST_F(ConnectionTest, NumbersItsRequestsAndSaysWhoAsks) {
    app().player_id = "42";
    ServerLink::getInstance().send(
        "get_time");  // There is no connection yet: it is lost, and takes no number.
    connect();
    ServerLink::getInstance().send("home_main", {{"hr", 1}});
    // A request that brings its own pid keeps it, while the one before gets that of the player.
    // The heartbeat carries no fields at all, not even a pid.
    ServerLink::getInstance().send("get_time", {{"pid", "7"}});
    ServerLink::getInstance().send("heartbeat");
    {
        // One request has no known name and the other is too long to send. Each is logged, and
        // neither uses up a number, so the last get_time is number 4.
        ErrorLines errors;
        ServerLink::getInstance().send("no_such_request");
        ServerLink::getInstance().send("login", {{"id", std::string(70'000, 'x')}});
        EXPECT_EQ(errors.size(), 2u);
    }
    ServerLink::getInstance().send("get_time");
    ASSERT_TRUE(until([&] { return requests_.size() == 4; }));
    EXPECT_EQ(requests_[0].fields, (Value{{"hr", 1}, {"pid", "42"}}));
    EXPECT_EQ(requests_[1].fields["pid"].text(), "7");
    EXPECT_EQ(requests_[2].fields, Value::table());
    for (int i = 0; i < 4; ++i) EXPECT_EQ(requests_[i].heading.session, i + 1);
    EXPECT_EQ(requests(), "home_main get_time heartbeat get_time ");
}

// The game's own server has a port of its own; the others have the usual one.
TEST_F(ConnectionTest, KnocksAtThePortOfTheChosenServer) {
    app().server_ip = "localhost";
    // Nothing of this test listens at port 1. connect() succeeds only if the link takes
    // server_port, which the fixture has set, for a server that isn't the game's own.
    app().own_server_port = 1;
    connect();
}

TEST_F(ConnectionTest, ReadsMessagesHoweverTheyArriveAndPassesOverBadOnes) {
    connect();
    std::string heard;
    auto times = ServerMessages::getInstance().listen("get_time_resp", [&](const Value& fields) {
        heard += fields["now"].text();
        // Thrown only at the first message. The listener must still get the others, so a fault in
        // one feature doesn't end the reading.
        if (heard == "1") throw std::runtime_error("a fault in a feature");
    });
    ErrorLines errors;
    // A proper frame around bytes that are no message. It is one of the two errors expected below;
    // the exception is the other.
    const std::string noise = *frame(Sender::server, "\x11\x22\x33");
    const std::string all = message("get_time_resp", {{"now", "1"}}) + noise +
                            message("get_time_resp", {{"now", "2"}}) +
                            message("get_time_resp", {{"now", "3"}});
    // Cut after 2 bytes and again after 9 more, without regard to where messages end. The frames
    // in between let each piece arrive alone.
    for (const std::string& piece : {all.substr(0, 2), all.substr(2, 9), all.substr(11)}) {
        server_->send(game_, piece);
        for (int i = 0; i < 3; ++i) engine_.frame(0);
    }
    EXPECT_TRUE(until([&] { return heard == "123"; }));
    EXPECT_EQ(errors.size(), 2u);
}

// It still draws and can be closed meanwhile. The last words count, although the server has gone.
TEST_F(ConnectionTest, TakesSomeFramesForAServerThatSaysALotAtOnce) {
    connect();
    constexpr int all = 5000;
    std::string said, answer = message("get_time_resp", {{"now", "1"}});
    for (int i = 0; i < all; ++i) said += answer;
    server_->send(game_, said);
    // Closed straight after sending, so the end of the connection waits behind 5000 unread
    // messages.
    server_->close(game_);
    int heard = 0, most = 0;
    const auto times = ServerMessages::getInstance().listen("get_time_resp", [&](const Value&) { ++heard; });
    EXPECT_TRUE(until([&] {
        // Counts what a single frame passes on. The engine pauses when the loss is noticed, and by
        // then all 5000 must have been heard.
        const int before = heard;
        engine_.frame(0);
        most = std::max(most, heard - before);
        return engine_.paused();
    }));
    EXPECT_EQ(heard, all);
    EXPECT_LT(most, 1000);
}

TEST_F(ConnectionTest, EndsWithAServerThatNeverEndsAWord) {
    connect();
    // Eight times 2 to the 20th, 8,388,608 bytes, and still no complete message. The link has to
    // give up instead of collecting for as long as more arrives.
    const std::string endless = "\xff\xff\xff" + std::string(8 << 20, 'x');
    server_->send(game_, endless);
    EXPECT_TRUE(until([&] { return engine_.paused(); }));
    EXPECT_EQ(question(), getlang(502624));
}

TEST_F(ConnectionTest, GivesUpAfterTwoHeartbeatsWithoutAnAnswer) {
    connect();
    app().login = true;
    Windows windows;
    play(44);
    // Two heartbeats have gone out in 44 seconds without an answer, and the connection still
    // stands.
    ASSERT_TRUE(until([&] { return requests_.size() == 2; }));
    server_->send(game_, message("heartbeat_resp", {{"time", "1700000500"}}));
    ASSERT_TRUE(until([&] { return app().server_time == 1'700'000'500; }));
    // The answer has started the wait anew. The server's time runs on by itself meanwhile: 30
    // whole seconds after 1,700,000,500 it is 1,700,000,530.
    play(30.5);
    EXPECT_EQ(question(), "");
    EXPECT_EQ(app().server_time, 1'700'000'530);
    // With 32.5 seconds since the last answer, the link ends the connection itself; the server has
    // not closed it.
    play(2);
    EXPECT_EQ(question(), getlang(600108));
    EXPECT_TRUE(engine_.paused());
    EXPECT_FALSE(ServerLink::getInstance().connected());
}

TEST_F(ConnectionTest, SaysWhenItsOwnServerCannotStoreAnything) {
    connect();
    // The loss is the same as with any server that dies, but the player reads another text, 670091
    // instead of 502624.
    app().own_server_stores = false;
    server_.reset();
    ASSERT_TRUE(until([&] { return engine_.paused(); }));
    EXPECT_EQ(question(), getlang(670091));
}

TEST_F(ConnectionTest, AsksThePlayerOnceWhenTheServerDiesAndThenLoadsAnew) {
    connect();
    // Read before the server is destroyed, so that the new one can listen where the game will look
    // for it.
    const auto port = server_->port();
    server_.reset();
    ASSERT_TRUE(until([&] { return engine_.paused(); }));
    EXPECT_EQ(question(), getlang(502624));
    start(port);
    press();
    ASSERT_TRUE(until([&] { return application_.reloading(); }));
    // Gives the reload time to finish. The box must not have survived it, and a new connection has
    // to work as the first did.
    play(0.6);
    EXPECT_FALSE(application_.reloading());
    EXPECT_EQ(question(), "");
    connect();
}

TEST_F(ConnectionTest, LoadsAnewWithoutAQuestionWhereTheGameItselfHungUp) {
    connect();
    // The game ends the connection by this call, so the reload begins at once, without a pause or
    // a box.
    ServerLink::getInstance().netBroken();
    EXPECT_TRUE(application_.reloading());
    EXPECT_EQ(question(), "");
}

// What happened in the hospital isn't lost with a connection, and the server can tell that it is the same.
TEST_F(ConnectionTest, ReportsAgainWhatTheServerMayNotHaveHeard) {
    // Sends an answer and waits until the link has taken it in. Reports made before such an
    // exchange count as heard.
    const auto beat = [&] {
        bool answered = false;
        ServerLink::getInstance().whenAnswered([&] { answered = true; });
        server_->send(game_, message("heartbeat_resp"));
        ASSERT_TRUE(until([&] { return answered; }));
    };
    connect();
    ServerLink::getInstance().report("item_grant", {{"m_id", "1"}});
    beat();
    // Nothing answers this one before the connection breaks, so it has to be told again. The first
    // was confirmed and must not be.
    ServerLink::getInstance().report("item_grant", {{"m_id", "2"}});
    // The last of the three is the second report; its number is kept to recognise it later.
    ASSERT_TRUE(until([&] { return requests_.size() == 3; }));
    const auto told = requests_.back().fields["report"].integer();
    ServerLink::getInstance().netBroken();
    // Made while there is no connection: it is kept as well, instead of being lost like an
    // ordinary request.
    ServerLink::getInstance().report("item_grant", {{"m_id", "3"}});
    play(0.6);
    connect();
    // An answer on the new connection doesn't confirm what was reported on the old one, so two
    // reports are still due.
    beat();
    requests_.clear();
    ServerLink::getInstance().reportAgain();
    ASSERT_TRUE(until([&] { return requests_.size() == 2; }));
    EXPECT_EQ(requests_[0].fields["m_id"].text(), "2");
    // The same number as the first time, by which a server can tell a repetition from a second
    // event. The third report has a higher one.
    EXPECT_EQ(requests_[0].fields["report"].integer(), told);
    EXPECT_GT(requests_[1].fields["report"].integer(), told);
}

// Whose clock runs ahead says nothing about when something happened on another server.
TEST_F(ConnectionTest, ReportsFollowTheClockOfTheirOwnServer) {
    connect();
    constexpr std::int64_t now = 1'700'000'000;
    // The first player's clock is a day ahead. If the highest number were carried over to the
    // second, it would be above 1,700,000,000 * 1000, the number expected there.
    for (const auto& [player, time] : {std::pair("1", now + 86400), {"2", now}}) {
        app().player_id = player;
        app().server_time = time;
        requests_.clear();
        ServerLink::getInstance().report("item_grant", {{"m_id", "1"}});
        ASSERT_TRUE(until([&] { return !requests_.empty(); }));
        EXPECT_EQ(requests_.back().fields["report"].integer(), time * 1000);
    }
}

// They are kept and told again, and a server that can't read them lets nobody in.
TEST_F(ConnectionTest, ReportsCanBeReadWhateverTimeAServerHasTold) {
    connect();
    bool answered = false;
    ServerLink::getInstance().whenAnswered([&] { answered = true; });
    // This is 2 to the 53rd, beyond which a double can't hold every whole number. The fixture
    // decodes each request before keeping it, so one that turns up below could be read.
    server_->send(game_, message("heartbeat_resp", {{"time", "9007199254740992"}}));
    ASSERT_TRUE(until([&] { return answered; }));
    requests_.clear();
    ServerLink::getInstance().report("item_grant", {{"m_id", "1"}});
    EXPECT_TRUE(until([&] { return !requests_.empty(); }));
}

TEST_F(ConnectionTest, TellsOnlyThatSomeoneElseLoggedIn) {
    connect();
    // The server says why and then hangs up. The loss that follows must neither replace these
    // words nor pause the game.
    server_->send(game_, message("kick_by_other"));
    server_->close(game_);
    ASSERT_TRUE(until([&] { return !ServerLink::getInstance().connected(); }));
    EXPECT_EQ(question(), getlang(606100));
    EXPECT_FALSE(engine_.paused());
}

TEST_F(ConnectionTest, AsksWhenNobodyAnswersOrTheNameIsUnknown) {
    // The fixture's connect() insists on success, so the box gets its scene here by hand.
    SystemBox::getInstance().initScene(engine::stage().scene());
    server_.reset();
    ServerLink::getInstance().connect();
    ASSERT_TRUE(until([&] { return !engine::resolver().busy(); }));
    // Once the name is resolved, nobody answers for about three seconds: nothing is asked after
    // 2.9, and the question is there after 3.1.
    play(2.9);
    EXPECT_EQ(question(), "");
    play(0.2);
    EXPECT_EQ(question(), getlang(502624));

    // Names ending in .invalid are reserved and never resolve, so this fails at the lookup and not
    // at the connection.
    app().server_ip = "no-such-host.invalid";
    auto& veil = WaitingVeil::getInstance();
    veil.begin(engine::stage().scene());
    // Clicked directly, because press() would also play 0.2 seconds, and the veil has to be seen
    // while the name is being looked up.
    engine::widget<engine::Button>(engine::stage().scene(), "ok").click();
    EXPECT_TRUE(until([&] {
        engine_.frame(0.1);
        return veil.showing();
    })) << "the game seems to go on";
    // The question comes back until the name is known.
    ASSERT_TRUE(until([&] { return question() == getlang(502624); }));
    EXPECT_FALSE(veil.showing());
    EXPECT_FALSE(application_.reloading());
    // The server is still gone. An address that can be resolved is enough for the reload to begin.
    app().server_ip = "127.0.0.1";
    press();
    EXPECT_TRUE(until([&] { return application_.reloading(); }));
}

// Whoever runs the server writes what they like.
TEST_F(ConnectionTest, LongWordsLeaveTheButtonFree) {
    SystemBox::getInstance().initScene(engine::stage().scene());
    std::string words = "Back at ten!";
    // Each round doubles the text, so seven of them make 128 copies, 1663 characters with the
    // spaces between.
    for (int i = 0; i < 7; ++i) words += " " + words;
    SystemBox::getInstance().openBox({}, words);
    const auto find = [](const char* name) -> engine::Node& { return *engine::stage().scene().find(name); };
    engine::Node &body = find("body"), &button = find("ok");
    EXPECT_GT(body.size().height, 300);
    // The lower edge of the text may touch the upper edge of the button but not cover it, and the
    // button itself stays above the bottom of the screen.
    EXPECT_GE(body.toScreen({}).y, button.toScreen({0, button.size().height}).y);
    EXPECT_GT(button.toScreen({}).y, 0);
}

// Whether the device would reload without a word, or the game itself has just done so.
class SilentReload : public ConnectionTest, public testing::WithParamInterface<const char*> {
 protected:
    // GetParam() is static, so it can be used here, before the base class that provides it has
    // been constructed.
    SilentReload() : ConnectionTest({.platform = GetParam()}) { app().is_open_network_tips = false; }
};

TEST_P(SilentReload, HappensOnlyAfterAConnectionThatStood) {
    connect();
    app().login = true;
    server_->send(game_, message("heartbeat_resp", {{"time", "1700000500"}}));
    ASSERT_TRUE(until([&] { return app().server_time == 1'700'000'500; }));
    app().is_open_network_tips = false;
    server_.reset();
    ASSERT_TRUE(until([&] { return application_.reloading(); }));
    EXPECT_EQ(question(), "");
    play(0.6);

    // The game has just reloaded and still finds no server. Now it has to ask, or it would reload
    // again and again without the player learning why.
    SystemBox::getInstance().initScene(engine::stage().scene());
    ServerLink::getInstance().connect();
    ASSERT_TRUE(until([&] { return !engine::resolver().busy(); }));
    play(3.1);
    EXPECT_EQ(question(), getlang(502624));
    EXPECT_FALSE(application_.reloading());
}

// Its disk may be full: it greets everybody, and can let nobody in.
TEST_P(SilentReload, IsNothingForAServerThatLetsNobodyIn) {
    // Unlike in the test above, login is never set. A server that answers heartbeats but has let
    // nobody in doesn't earn a silent reload, so the player is asked.
    connect();
    server_->send(game_, message("heartbeat_resp", {{"time", "1700000500"}}));
    ASSERT_TRUE(until([&] { return app().server_time == 1'700'000'500; }));
    server_.reset();
    ASSERT_TRUE(until([&] { return question() == getlang(502624); }));
    EXPECT_FALSE(application_.reloading());
}

INSTANTIATE_TEST_SUITE_P(On, SilentReload, testing::Values("ios", "android"));

}  // namespace
