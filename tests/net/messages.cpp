#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

#include "engine/engine.h"
#include "framework/log.h"
#include "framework/pending.h"
#include "net/events.h"
#include "net/interfaces.h"
#include "net/protoagent.h"

namespace {

TEST(MessageHandler, DeliversOneEventAFrameToTheFirstWhoRegistered) {
    engine::Engine engine({});
    GameSession session;
    auto& bus = MessageHandler::getInstance();
    std::string told;
    bus.sendMsg(g_c_2_c_guide_cmd{1});
    auto first = bus.RegisterCallbackByName<g_c_2_c_guide_cmd>([&](const g_c_2_c_guide_cmd& event) {
        told += std::to_string(event.step);
        if (event.step == 1) bus.sendMsg(g_c_2_c_guide_cmd{3});
    });
    auto second =
        bus.RegisterCallbackByName<g_c_2_c_guide_cmd>([&](const g_c_2_c_guide_cmd&) { told += "second"; });
    bus.sendMsg(g_c_2_c_show_menus{});
    bus.sendMsg(g_c_2_c_guide_cmd{2});

    const std::string expected[] = {"1", "1", "12", "123", "123"};
    for (const auto& so_far : expected) {
        engine.frame(1. / 60);
        EXPECT_EQ(told, so_far);
    }

    // Who hears an event is settled when it is delivered.
    bus.sendMsg(g_c_2_c_guide_cmd{4});
    first.end();
    second =
        bus.RegisterCallbackByName<g_c_2_c_guide_cmd>([&](const g_c_2_c_guide_cmd&) { told += "second"; });
    engine.frame(1. / 60);
    EXPECT_EQ(told, "123second");
}

TEST(protoagent, KeepsTheFirstHandlerAndAnErrorToItsMessage) {
    GameSession session;
    auto& agent = protoagent::getInstance();
    int calls = 0;
    auto first = agent.RegisterCallbackByName("get_time_resp", [&](const Value& message) {
        ++calls;
        if (message["time"].integer() == 0) throw std::runtime_error("no time");
    });
    auto second = agent.RegisterCallbackByName("get_time_resp", [&](const Value&) { calls += 100; });
    EXPECT_TRUE(agent.DispatchByName("get_time_resp", {{"time", 0}}));
    EXPECT_TRUE(agent.DispatchByName("get_time_resp", {{"time", 5}}));
    EXPECT_EQ(calls, 2);
    first.end();
    EXPECT_FALSE(agent.DispatchByName("get_time_resp", {}));
    EXPECT_FALSE(agent.RegisterCallbackByName("get_time_resp", nullptr));
}

struct Greeter {
    virtual std::string greet() = 0;

 protected:
    ~Greeter() = default;
};
struct Polite final : Greeter {
    std::string greet() override { return "good morning"; }
};
struct Short final : Greeter {
    std::string greet() override { return "hi"; }
};

TEST(EventDelegate, CallsWhoeverRegisteredLast) {
    EXPECT_EQ(EventDelegate::get<Greeter>(), nullptr);
    Polite polite;
    Short brief;
    auto first = EventDelegate::registerInterface<Greeter>(polite);
    auto second = EventDelegate::registerInterface<Greeter>(brief);
    first.end();
    EXPECT_EQ(EventDelegate::get<Greeter>()->greet(), "hi");
    second.end();
    EXPECT_EQ(EventDelegate::get<Greeter>(), nullptr);
}

TEST(Pending, SaysOnceWhatIsMissing) {
    int lines = 0;
    const auto listening = logLines().listen([&](LogLevel, std::string_view) { ++lines; });
    pending("Test::once");
    pending("Test::once");
    EXPECT_EQ(lines, 1);
}

}  // namespace
