/*
 * Looks up addresses and checks that the answers come out of update() and not out of resolve(),
 * and that a resolver may be destroyed with a lookup under way or from within its own callback.
 * The callbacks run in the test's thread, so they share plain variables with it.
 */
#include "engine/resolver.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

using engine::Resolver;

TEST(Resolver, AnswersInsideAnUpdate) {
    Resolver resolver;
    std::vector<Resolver::Addresses> answers;
    const auto keep = [&](const Resolver::Addresses& addresses) { answers.push_back(addresses); };
    const auto name = resolver.resolve("localhost", keep);
    const auto address = resolver.resolve("::1", keep);
    auto dropped = resolver.resolve("127.0.0.1", [](const auto&) { FAIL(); });
    dropped.end();
    // Even an address that needs no lookup must wait for update().
    EXPECT_TRUE(answers.empty());
    // busy() has to hold until the answers are delivered, or the loop would end with fewer than
    // two.
    while (resolver.busy()) {
        std::this_thread::yield();
        resolver.update();
    }
    ASSERT_EQ(answers.size(), 2u);
    for (const auto& answer : answers) {
        ASSERT_FALSE(answer.empty());
        EXPECT_TRUE(answer.front() == "127.0.0.1" || answer.front() == "::1") << answer.front();
    }
}

// A reload drops the resolver while the system still thinks.
TEST(Resolver, MayGoBeforeTheAnswerComes) {
    const auto slow = [](const std::string& host) {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        return Resolver::Addresses{host};
    };
    auto resolver = std::make_unique<Resolver>(slow);
    const auto early = resolver->resolve("a", [](const auto&) { FAIL(); });
    // The first resolver goes here, with its lookup still asleep for 20 ms; its callback must
    // never run, though its registration lives on.
    resolver = std::make_unique<Resolver>(slow);
    bool done = false;
    const auto last = resolver->resolve("b", [&](const Resolver::Addresses& addresses) {
        EXPECT_EQ(addresses, Resolver::Addresses{"b"});
        // update() is still running on this resolver, so it must not touch it after the callback.
        // The loop outside sees done before it would use the empty pointer.
        resolver.reset();
        done = true;
    });
    while (!done) resolver->update();
}

}  // namespace
