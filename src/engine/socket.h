#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

// One end of a TCP connection. Nothing here ever waits: update() does whatever can be done at once.
class Socket {
 public:
    enum class State { closed, connecting, connected };

    Socket() = default;
    ~Socket() { close(); }
    Socket(Socket&& other) noexcept;
    Socket& operator=(Socket&& other) noexcept;

    // `address` is that of a machine, IPv4 or IPv6; for the addresses of a host name ask the resolver.
    // There is no time-out: whoever has waited long enough closes it.
    void connect(const std::string& address, std::uint16_t port);
    void update();
    State state() const { return state_; }

    // What the peer doesn't take yet waits here, and while connecting all of it.
    void send(std::string_view bytes);
    // What has arrived since the last call. The last words of a peer that has closed are still there.
    std::string receive();
    // At once; what still waits is lost.
    void close();

 private:
    friend class SocketServer;

    void write();
    void read();
    void drop();

    int handle_ = -1;
    State state_ = State::closed;
    std::string incoming_, outgoing_;
    // How much of the outgoing bytes has gone already.
    std::size_t sent_ = 0;
    // A peer that never stops talking must not hold up the frame, nor fill the memory while nobody listens.
    std::size_t readAtOnce_ = 4u << 20;
};

// Listens on a port and serves many connections, in one thread.
class SocketServer {
 public:
    // Never given to a second connection.
    using Id = std::uint64_t;

    // Called inside update(). They may send to and close any connection.
    struct Events {
        std::function<void(Id, const std::string& address)> connected{};
        std::function<void(Id, std::string_view bytes)> received{};
        // The connection is gone, whoever closed it.
        std::function<void(Id)> closed{};
        // All connections are taken, and somebody knocks: dropping one lets them in.
        std::function<void()> full{};
    };
    struct Limits {
        std::size_t connections = 10'000;
        // A peer that doesn't fetch its answers is dropped at this many waiting bytes.
        std::size_t unsent = 32u << 20;
    };

    explicit SocketServer(Events events, Limits limits);
    explicit SocketServer(Events events) : SocketServer(std::move(events), Limits()) {}
    ~SocketServer();

    // Port 0 takes a free one. Without an address, only this machine is heard; at one of its own, IPv4 or
    // IPv6, whoever reaches that, and `everywhere` at all of them. False when the port is taken, or the
    // address is none of this machine's.
    bool listen(std::uint16_t port, const std::string& address = {});
    static constexpr const char* everywhere = "*";
    std::uint16_t port() const;

    // Once a frame, with the engine's time in seconds.
    void update(double now);
    // For a server without a frame loop: returns as soon as one of them has something to do.
    static void wait(std::initializer_list<const SocketServer*> servers, double seconds);

    // A connection that is gone takes nothing.
    void send(Id id, std::string_view bytes);
    // How much of it the peer hasn't taken yet: whoever sends a lot sends the next piece when this is little.
    // Endlessly much for a connection that is gone.
    std::size_t unsent(Id id) const;
    // Of all connections together.
    std::size_t unsent() const;
    // Reads nothing of it for as long as it is held: what the peer says waits on the peer's side.
    void hold(Id id, bool held);
    // Nothing is received any more. What was sent still goes out, if the peer fetches it within a few
    // seconds.
    void close(Id id);
    // At once, whatever still waits.
    void drop(Id id);
    std::size_t connections() const;

 private:
    struct Network;
    std::unique_ptr<Network> network_;
};

}  // namespace engine
