/*
 * Runs clients and servers in one thread over the loopback addresses. Echo keeps a server that
 * sends back what it hears, and until() gives both sides their turns until a condition holds.
 * Nothing moves without those turns, so a test can leave a client out of the list to make it
 * silent. The server's time is the number handed to update(), which lets a test jump ahead by
 * seconds.
 */
#include "engine/socket.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <algorithm>
#include <functional>
#include <map>
#include <thread>

#include "log_lines.h"
#include "patience.h"

namespace {

using engine::Socket;
using engine::SocketServer;

// A server that repeats what it hears; "bye" closes the connection.
class Echo {
 public:
    // Port 0 lets the system choose a free one; port() tells which.
    Echo() { EXPECT_TRUE(server.listen(0)); }

    // Lets both sides work until something is so, and gives up when it never is.
    bool until(const std::vector<Socket*>& clients, const std::function<bool()>& reached) {
        // The condition is asked before every turn, so one that counts or collects does so once
        // per turn. Waiting a millisecond at most keeps the clients moving when the server has
        // nothing to do.
        for (Patience patience; !reached();) {
            if (patience.ends()) return false;
            for (const auto client : clients) client->update();
            SocketServer::wait({&server}, 0.001);
            server.update(now);
        }
        return true;
    }

    // Connecting already makes an empty entry, so the size counts everyone who ever came. Entries
    // stay after a connection closes.
    std::map<SocketServer::Id, std::string> heard;
    std::size_t closed = 0;
    double now = 0;
    // Declared last, so that it is destroyed first, before the members its callbacks use.
    SocketServer server{{
                            .connected = [this](auto id, const std::string&) { heard[id]; },
                            .received =
                                [this](auto id, std::string_view bytes) {
                                    heard[id] += bytes;
                                    server.send(id, bytes);
                                    // Looks at all that was heard, because "bye" may arrive in
                                    // pieces. The echo was sent just before, so close() must still
                                    // deliver it.
                                    if (heard[id].ends_with("bye")) server.close(id);
                                },
                            .closed = [this](auto) { ++closed; },
                        },
                        {.connections = 2000, .unsent = 8u << 20}};
};

TEST(Socket, TalksOverBothFamilies) {
    for (const auto address : {"127.0.0.1", "::1"}) {
        Echo echo;
        Socket client;
        client.connect(address, echo.server.port());
        if (client.state() == Socket::State::closed) continue;  // This machine has no IPv6.
        // Sent before the connection stands, so the socket has to keep it until then.
        client.send("before ");
        ASSERT_TRUE(echo.until({&client}, [&] { return client.state() == Socket::State::connected; }));
        // Too much for one go, so both sides must cope with partial sends and receives, but less
        // than the 8 MiB that may lie unsent.
        const std::string large(3'000'000, 'x');
        client.send(large);
        std::string answer;
        // receive() hands over only what is new, so the answer is gathered turn by turn. The 7 are
        // the letters of "before ", which nobody has fetched yet.
        ASSERT_TRUE(
            echo.until({&client}, [&] { return (answer += client.receive()).size() == 7 + large.size(); }));
        EXPECT_EQ(answer, "before " + large);

        client.send("last words, bye");
        ASSERT_TRUE(echo.until({&client}, [&] { return client.state() == Socket::State::closed; }));
        // What arrived before the closing can still be fetched after it.
        EXPECT_EQ(client.receive(), "last words, bye");
        ASSERT_TRUE(echo.until({}, [&] { return echo.closed == 1; }));
        EXPECT_EQ(echo.server.connections(), 0u);
    }
}

TEST(Socket, ClosesWhenNobodyAnswers) {
    Echo echo;
    const auto port = echo.server.port();
    Socket client;
    client.connect("127.0.0.1", port);
    ASSERT_TRUE(echo.until({&client}, [&] { return echo.heard.size() == 1; }));
    SocketServer second({});
    // The port is taken, which listen() must report and not hide.
    EXPECT_FALSE(second.listen(port));

    auto gone = std::make_unique<SocketServer>(SocketServer::Events());
    ASSERT_TRUE(gone->listen(0));
    // A port that was free a moment ago and has no listener once its server is gone.
    const auto nobody = gone->port();
    gone.reset();
    client.connect("127.0.0.1", nobody);
    ASSERT_TRUE(echo.until({&client}, [&] { return client.state() == Socket::State::closed; }));
    // Text that is no address fails at once, without an update().
    client.connect("no address", port);
    EXPECT_EQ(client.state(), Socket::State::closed);
    // The first connection went when the second began.
    EXPECT_TRUE(echo.until({}, [&] { return echo.closed == 1; }));
}

TEST(SocketServer, ServesAThousand) {
    Echo echo;
    // Made at full size from the start, since the list below keeps pointers into it.
    std::vector<Socket> clients(1000);
    std::vector<Socket*> all;
    for (auto& client : clients) {
        client.connect("127.0.0.1", echo.server.port());
        client.send("hello");
        all.push_back(&client);
    }
    std::size_t answered = 0;
    ASSERT_TRUE(echo.until(all, [&] {
        for (auto& client : clients) answered += client.receive().size();
        // A thousand times the five letters of "hello", summed over all turns.
        return answered == 5000;
    }));
    EXPECT_EQ(echo.server.connections(), 1000u);
    for (auto& client : clients) client.close();
    EXPECT_TRUE(echo.until({}, [&] { return echo.closed == 1000; }));
}

TEST(SocketServer, DropsWhoeverNeverFetches) {
    Echo echo;
    Socket deaf, polite;
    deaf.connect("127.0.0.1", echo.server.port());
    polite.connect("127.0.0.1", echo.server.port());
    ASSERT_TRUE(echo.until({&deaf, &polite}, [&] { return echo.heard.size() == 2; }));
    // Either of the two will do, as neither client gets a turn from here on.
    const auto first = echo.heard.begin()->first;
    const std::string much(1u << 20, 'x');
    // 30 MiB against a limit of 8 MiB: even with what the system's own buffers take, too much is
    // left over.
    for (int i = 0; i < 30; ++i) echo.server.send(first, much);
    EXPECT_TRUE(echo.until({}, [&] { return echo.closed == 1; }));

    // Nor does one that is asked to go stay for ever.
    const auto second = std::next(echo.heard.begin())->first;
    echo.server.close(second);
    echo.server.update(echo.now);
    // The peer has not closed its side yet, so the connection is still counted.
    EXPECT_EQ(echo.server.connections(), 1u);
    // Ten seconds later the server stops waiting for it.
    echo.now += 10;
    EXPECT_TRUE(echo.until({}, [&] { return echo.closed == 2; }));
}

TEST(SocketServer, TellsOnceThatItIsFull) {
    const ErrorLines errors;
    SocketServer server({}, {.connections = 1});
    ASSERT_TRUE(server.listen(0));
    std::vector<Socket> clients(3);
    for (Socket& client : clients) client.connect("127.0.0.1", server.port());
    // Gives the client its turn as well, so counting is what moves the clients on.
    const auto isTurnedAway = [](Socket& client) {
        client.update();
        return client.state() == Socket::State::closed;
    };
    for (Patience patience; std::ranges::count_if(clients, isTurnedAway) < 2 && !patience.ends();)
        server.update(0);
    // Two were turned away, but only one line is logged.
    EXPECT_EQ(errors.size(), 1u);
}

TEST(SocketServer, LeavesWhatAHeldPeerSaysWithThePeer) {
    Echo echo;
    Socket client;
    client.connect("127.0.0.1", echo.server.port());
    ASSERT_TRUE(echo.until({&client}, [&] { return echo.heard.size() == 1; }));
    const auto id = echo.heard.begin()->first;
    echo.server.hold(id, true);
    client.send("hello");
    // Each call makes a new counter: the first question says 1 and allows a turn, the second says
    // 2 and stops. That makes twenty turns, ample time for "hello" to arrive.
    for (int i = 0; i < 20; ++i) echo.until({&client}, [turn = 0]() mutable { return ++turn > 1; });
    EXPECT_EQ(echo.heard[id], "");
    // It still gets its answers.
    echo.server.send(id, "wait");
    std::string answer;
    EXPECT_TRUE(echo.until({&client}, [&] { return (answer += client.receive()) == "wait"; }));
    echo.server.hold(id, false);
    // The bytes waited while the peer was held; none may be lost.
    EXPECT_TRUE(echo.until({&client}, [&] { return echo.heard[id] == "hello"; }));
    // Whoever goes is noticed all the same.
    echo.server.hold(id, true);
    echo.server.close(id);
    client.close();
    // Holding stops the reading of what a peer says, but must not hide that it has gone.
    EXPECT_TRUE(echo.until({}, [&] { return echo.closed == 1; }));
}

// Whoever knocks keeps knocking: the server must not ask again at once.
TEST(SocketServer, RestsWhileTheMachineHasNoRoom) {
    Echo echo;
    Socket client;
    client.connect("127.0.0.1", echo.server.port());
    rlimit before{};
    ::getrlimit(RLIMIT_NOFILE, &before);
    rlimit none = before;
    // New descriptors must be below 3, and 0 to 2 are normally in use, so accepting fails. Those
    // already open keep working.
    none.rlim_cur = 3;
    ::setrlimit(RLIMIT_NOFILE, &none);
    // Returns as soon as the client knocks; the minute is only an upper bound. The update() after
    // it then fails to let the client in.
    SocketServer::wait({&echo.server}, 60);
    echo.server.update(echo.now);
    const auto start = std::chrono::steady_clock::now();
    SocketServer::wait({&echo.server}, 0.1);
    // The knock is still pending and would end a plain wait at once, over and over. The 10 ms
    // below 0.1 s allow for inexact timers.
    EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(90));
    ::setrlimit(RLIMIT_NOFILE, &before);
    // Descriptors are to be had again, and after two seconds of the server's time it must try once
    // more.
    echo.now += 2;
    EXPECT_TRUE(echo.until({&client}, [&] { return echo.heard.size() == 1; }));
}

}  // namespace
