/*
 * Checks the three ways in which parts of the game reach each other without knowing each other:
 * events on the client's bus, messages from the server, and registered interfaces. Events wait for
 * the next engine frame, while a server message goes to its handler at once unless it came early
 * and was kept. Listening and registering return a handle, which is false if it was refused and
 * whose end() gives the place free. Bus and agent are shared by the whole process, so the tests
 * that use them hold a GameSession.
 */
#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <utility>

#include "engine/engine.h"
#include "engine/scheduler.h"
#include "log_lines.h"
#include "net/client_events.h"
#include "net/interfaces.h"
#include "net/schema.h"
#include "net/server_messages.h"

namespace {

struct Step {
    int step = 0;
};

TEST(ClientEvents, EachFrameDeliversInOrderWhatWasPostedBeforeIt) {
    engine::Engine engine({});
    GameSession session;
    std::string told;
    // Runs ahead of the bus in every frame: what it posts waits for the next one all the same.
    bool posts = true;
    const auto early = engine::scheduler().everyFrame([&](double) {
        // Posts in the first frame only, since the exchange turns the flag off.
        if (std::exchange(posts, false)) ClientEvents::getInstance().post(Step{4});
    });
    auto& bus = ClientEvents::getInstance();
    // Nobody listens yet, but that doesn't matter until a frame delivers.
    for (const int step : {1, 2, 3}) bus.post(Step{step});
    auto first = bus.listen<Step>([&](const Step& event) {
        told += std::to_string(event.step);
        // Posted during the delivery, after the 4 of the same frame. So the first frame tells 123,
        // the second 45 and the third nothing.
        if (event.step == 1) bus.post(Step{5});
        if (event.step == 2) throw std::runtime_error("loses only its own event");
    });
    ErrorLines errors;
    // One type of event has one listener. The second is refused with a logged error, and the first
    // goes on hearing.
    EXPECT_FALSE(bus.listen<Step>([&](const auto&) { told += "second"; }));
    EXPECT_EQ(errors.size(), 1u);

    for (const auto* so_far : {"123", "12345", "12345"}) {
        engine.frame(1. / 60);
        EXPECT_EQ(told, so_far);
    }

    // Who hears an event is settled when it is delivered.
    bus.post(Step{6});
    // The 6 is already posted when the listeners change, and goes to the one who is there in the
    // frame.
    first.end();
    const auto second = bus.listen<Step>([&](const auto&) { told += "second"; });
    engine.frame(1. / 60);
    EXPECT_EQ(told, "12345second");
}

TEST(ServerMessages, KeepsTheFirstHandlerAndAnErrorToItsMessage) {
    GameSession session;
    auto& agent = ServerMessages::getInstance();
    int calls = 0;
    auto first = agent.listen("get_time_resp", [&](const Value& message) {
        ++calls;
        if (message["time"].integer() == 0) throw std::runtime_error("no time");
    });
    // Had this handler been accepted, calls would grow by 100.
    auto second = agent.listen("get_time_resp", [&](const Value&) { calls += 100; });
    // A handler that throws still counts as having got the message, and the next message reaches
    // it as usual.
    EXPECT_TRUE(agent.dispatch("get_time_resp", {{"time", 0}}));
    EXPECT_TRUE(agent.dispatch("get_time_resp", {{"time", 5}}));
    EXPECT_EQ(calls, 2);
    first.end();
    EXPECT_FALSE(agent.dispatch("get_time_resp", {}));
    EXPECT_FALSE(agent.listen("get_time_resp", nullptr));

    // A misspelt name would wait for ever.
    const auto messages = Protocol::load(GAME_RESOURCES);
    ASSERT_TRUE(messages);
    agent.setMessages(messages->s2c);
    ErrorLines errors;
    EXPECT_FALSE(agent.listen("get_tiem_resp", [](const Value&) {}));
    EXPECT_EQ(errors.size(), 1u);
    EXPECT_TRUE(agent.listen("get_time_resp", [](const Value&) {}));
}

// While the game loads, the server speaks to features that don't listen yet.
TEST(ServerMessages, WhatComesEarlyWaitsForWhoeverWillHear) {
    engine::Engine engine({});
    GameSession session;
    auto& agent = ServerMessages::getInstance();
    // From here on a message without a handler is kept instead of lost, until everybodyListens.
    agent.keepEarlyMessages();
    std::string heard;
    const auto tell = [&](const char* name, int number) { agent.dispatch(name, {{"n", number}}); };
    const auto listen = [&](const char* name) {
        return agent.listen(
            name, [&heard, name](const Value& message) { heard += name + message["n"].text() + " "; });
    };
    tell("bill", 1);
    tell("gift", 2);
    tell("bill", 3);
    const auto bills = listen("bill");
    EXPECT_EQ(heard, "") << "who registers may not be ready yet";
    // Delivers the two bills in the order they came. The gift between them has no listener yet and
    // doesn't hold them up.
    engine.frame(1. / 60);
    EXPECT_EQ(heard, "bill1 bill3 ");
    // What is newer never overtakes it.
    const auto gifts = listen("gift");
    // No frame has passed since listen, so the kept gift 2 is handed over first and gift 4
    // directly after it, both within this call.
    tell("gift", 4);
    EXPECT_EQ(heard, "bill1 bill3 gift2 gift4 ");

    tell("nobody", 5);
    // Ends the waiting: what was kept is dropped, so the listener that comes next doesn't hear the
    // 5.
    agent.everybodyListens();
    const auto late = listen("nobody");
    engine.frame(1. / 60);
    tell("unheard", 6);
    EXPECT_EQ(heard, "bill1 bill3 gift2 gift4 ");
}

TEST(ServerMessages, EndlessOnesHoldNothingUpAndFillNoMemory) {
    constexpr std::size_t megabyte = 1 << 20;
    // The first case presses with the number of messages, the second with their size: of 100
    // messages of a megabyte, fewer than 20 may still be there to be heard.
    for (const auto& [number, size] : {std::pair(300'000, std::size_t{1}), {100, megabyte}}) {
        engine::Engine engine({});
        GameSession session;
        auto& agent = ServerMessages::getInstance();
        agent.keepEarlyMessages();
        const std::string words(size, 'x');
        for (int i = 0; i < number; ++i) agent.dispatch("bill", {{"n", words}});
        std::size_t heard = 0;
        const auto bills = agent.listen("bill", [&](const Value&) { ++heard; });
        engine.frame(1. / 60);
        EXPECT_GT(heard, 0u);
        EXPECT_LT(heard * size, 20 * megabyte);
    }
}

struct Greeter {
    virtual std::string greet() = 0;

 protected:
    // Protected, so nobody can delete an implementation through the interface. It belongs to
    // whoever registered it.
    ~Greeter() = default;
};
struct Polite final : Greeter {
    std::string greet() override { return "good morning"; }
};
struct Short final : Greeter {
    std::string greet() override { return "hi"; }
};

TEST(Services, CallsWhoeverRegisteredLast) {
    EXPECT_EQ(Services::get<Greeter>(), nullptr);
    Polite polite;
    Short brief;
    auto first = Services::registerInterface<Greeter>(polite);
    auto second = Services::registerInterface<Greeter>(brief);
    // Ending the older registration must not remove the newer one that has replaced it.
    first.end();
    EXPECT_EQ(Services::get<Greeter>()->greet(), "hi");
    second.end();
    EXPECT_EQ(Services::get<Greeter>(), nullptr);
}

}  // namespace
