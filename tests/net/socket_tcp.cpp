#include "net/socket_tcp.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/engine.h"
#include "patience.h"

namespace {

// Somebody stands in its only place, so that whoever else knocks hears nothing.
class SilentPort {
 public:
    SilentPort() {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        // The address names no port, so the system picks a free one, which getsockname then reads
        // back.
        EXPECT_EQ(::bind(handle_, reinterpret_cast<sockaddr*>(&address), size), 0);
        // Nobody ever accepts here. With a queue this short the guest below fills it, and a later
        // attempt gets neither an answer nor a refusal.
        EXPECT_EQ(::listen(handle_, 0), 0);
        ::getsockname(handle_, reinterpret_cast<sockaddr*>(&address), &size);
        number = ntohs(address.sin_port);
        guest_.connect("127.0.0.1", number);
        for (Patience patience; guest_.state() != engine::Socket::State::connected && !patience.ends();)
            guest_.update();
    }
    ~SilentPort() { ::close(handle_); }

    std::uint16_t number = 0;

 private:
    const int handle_ = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    engine::Socket guest_;
};

TEST(SocketTCP, AnAddressThatSaysNothingLeavesTimeForTheNext) {
    engine::Engine engine({});
    // Resolves any name to these two addresses without asking the network, the silent one first.
    engine::resolver() = engine::Resolver([](const std::string&) {
        return engine::Resolver::Addresses{"127.0.0.1", "127.0.0.2"};
    });
    const SilentPort silent;
    engine::SocketServer server({});
    ASSERT_TRUE(server.listen(silent.number, "127.0.0.2"));
    std::string told;
    SocketTCP connection({.connected = [&] { told += "connected"; },
                          .received = [](std::string_view) { return true; },
                          .closed = [&] { told += "closed"; }});
    connection.connect("game.invalid", silent.number);
    for (Patience patience; told.empty() && !patience.ends();) engine.frame(0.01);
    // The first address failing must not be told as closed.
    EXPECT_EQ(told, "connected");
}

}  // namespace
