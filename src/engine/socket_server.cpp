/*
 * Serves many connections in one thread, with epoll telling which handles are ready. listen()
 * registers the listening handles; update() takes the events, lets newcomers in at listeners,
 * serves connections and finishes with clear(). A connection that ends is only marked and queued
 * until clear() removes it, so callbacks may send, close or drop without invalidating a reference
 * in use. After a change to unsent bytes, look() brings the total, the limit and what epoll
 * watches up to date.
 */
#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/epoll.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstring>
#include <deque>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/log.h"
#include "engine/socket.h"

namespace engine {
namespace {

// How long a peer may take to fetch what was sent before its connection was closed.
constexpr double partingSeconds = 5;

// Of one peer, before the others have their turn.
constexpr std::size_t readAtOnce = 64u << 10;
constexpr int acceptedAtOnce = 100;

// How long nobody is let in once the machine has no room for another connection.
constexpr double restingSeconds = 1;

// The handles that the rest of the process needs.
constexpr rlim_t otherHandles = 64;

// A process gets few handles at first, and each connection is one. Gives how many connections there can be.
std::size_t raiseHandles(std::size_t connections) {
    rlimit limit{};
    if (::getrlimit(RLIMIT_NOFILE, &limit) != 0) return connections;
    // Raises the soft limit as far as the hard one permits, and doesn't lower it. With 1024 and
    // 4096, a wish for 10,000 connections gives 4096 handles, and so 4032 connections.
    limit.rlim_cur = std::max(limit.rlim_cur, std::min<rlim_t>(limit.rlim_max, connections + otherHandles));
    ::setrlimit(RLIMIT_NOFILE, &limit);
    ::getrlimit(RLIMIT_NOFILE, &limit);
    // The limit was read again because raising it may have failed. The inner minimum keeps the
    // unsigned difference from wrapping below 64 handles.
    return std::min<rlim_t>(connections, limit.rlim_cur - std::min(limit.rlim_cur, otherHandles));
}

struct Address {
    sockaddr_storage bytes{};
    socklen_t size = 0;
};

// Of size 0 when the text is none.
Address read(const std::string& text, std::uint16_t port) {
    Address address;
    addrinfo wanted{};
    wanted.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (::getaddrinfo(text.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0) return address;
    std::memcpy(&address.bytes, found->ai_addr, found->ai_addrlen);
    address.size = found->ai_addrlen;
    ::freeaddrinfo(found);
    return address;
}

// IPv4 and IPv6 get a handle each, so both need their own address here.
std::vector<std::string> ownAddresses(const std::string& address) {
    if (address.empty()) return {"127.0.0.1", "::1"};
    if (address == SocketServer::everywhere) return {"0.0.0.0", "::"};
    return {address};
}

int listenOn(const std::string& text, std::uint16_t port) {
    const auto address = read(text, port);
    // Stays 0 when the text is no address; socket() then fails, and so does this.
    const int family = address.bytes.ss_family;
    const int handle = ::socket(family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (handle < 0) return -1;
    const int on = 1;
    // A server that was just ended leaves its port busy for a minute; this one may have it at once.
    ::setsockopt(handle, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    if (family == AF_INET6) ::setsockopt(handle, IPPROTO_IPV6, IPV6_V6ONLY, &on, sizeof on);
    if (::bind(handle, reinterpret_cast<const sockaddr*>(&address.bytes), address.size) == 0 &&
        ::listen(handle, SOMAXCONN) == 0) {
        return handle;
    }
    // close() may change errno, which listen() still needs to recognise a busy port.
    const int error = errno;
    ::close(handle);
    errno = error;
    return -1;
}

// Serves for IPv6 too: the port lies at the same place in both kinds of address, and a longer one
// is cut off.
std::uint16_t portOf(int handle) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    ::getsockname(handle, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

std::string textOf(const Address& address) {
    std::array<char, NI_MAXHOST> text{};
    ::getnameinfo(reinterpret_cast<const sockaddr*>(&address.bytes), address.size, text.data(), text.size(),
                  nullptr, 0, NI_NUMERICHOST);
    return text.data();
}

}  // namespace

struct SocketServer::Network {
    struct Connection {
        Socket socket;
        // A closing connection passes on nothing it receives. The next two mirror what epoll was
        // told, and one that is gone waits for clear().
        bool closing = false, watchesSending = false, held = false, gone = false;
        // As it counts in the sum of all.
        std::size_t counted = 0;

        // Bytes already sent may still stand at the front of the text, so its size alone would be
        // too much.
        std::size_t unsent() const { return socket.outgoing_.size() - socket.sent_; }
    };

    Network(Events events, Limits limits) : events(std::move(events)), limits(limits) {}
    ~Network() {
        for (const int handle : listeners) ::close(handle);
        ::close(poll);
    }

    void watch(int handle, Id id, int operation, std::uint32_t what) {
        epoll_event event{};
        event.events = what;
        event.data.u64 = id;
        ::epoll_ctl(poll, operation, handle, &event);
    }
    // Builds the events from the flags, so these must be changed before the call.
    void watch(Id id, const Connection& connection, int operation) {
        watch(connection.socket.handle_, id, operation,
              (connection.held ? 0u : EPOLLIN) | (connection.watchesSending ? EPOLLOUT : 0u));
    }

    // Queues the id once, however often the connection is lost; open() relies on that. The total
    // is corrected by look().
    void lose(Id id, Connection& connection) {
        connection.socket.drop();
        if (!std::exchange(connection.gone, true)) gone.push_back(id);
    }

    // After a change to what a connection still has to send.
    void look(Id id, Connection& connection) {
        auto& socket = connection.socket;
        if (connection.unsent() > limits.unsent || socket.state() == Socket::State::closed)
            lose(id, connection);
        const auto unsent = connection.unsent();
        // A falling number wraps around in the unsigned difference, and the sum still comes out
        // right: from 500 to 200 takes 300 off.
        allUnsent += unsent - std::exchange(connection.counted, unsent);
        if (connection.gone) return;
        // Only the sending half ends here. Closing the handle with unread bytes in it could reset
        // the connection and cost the peer the end of what was sent.
        if (connection.closing && unsent == 0) ::shutdown(socket.handle_, SHUT_WR);
        // Watched only while something waits: a handle with room to write would otherwise be
        // reported at each update.
        if (connection.watchesSending != (unsent > 0)) {
            connection.watchesSending = unsent > 0;
            watch(id, connection, EPOLL_CTL_MOD);
        }
    }

    std::size_t open() const { return all.size() - gone.size(); }

    void tellOfCrowd(const std::string& why) {
        if (!std::exchange(told, true))
            logError("somebody can't connect: " + why + ", with " + std::to_string(open()) +
                     " connections open");
    }

    // Whoever knocks all the time keeps nobody from what else there is to do.
    void accept(int listener) {
        for (int left = acceptedAtOnce; left > 0; --left) {
            Address peer;
            // Tells the system how much room there is; it puts the address's real size in its
            // place.
            peer.size = sizeof peer.bytes;
            const int handle = ::accept4(listener, reinterpret_cast<sockaddr*>(&peer.bytes), &peer.size,
                                         SOCK_NONBLOCK | SOCK_CLOEXEC);
            // Mostly this just means that nobody is waiting any more.
            if (handle < 0) {
                // Whoever knocks keeps knocking: without a rest, that would take the whole processor.
                if (errno == EMFILE || errno == ENFILE || errno == ENOBUFS || errno == ENOMEM) {
                    tellOfCrowd(std::strerror(errno));
                    rest(true);
                }
                return;
            }
            // The callback may drop a connection, which lowers open() at once. With 100 of 100
            // taken, one drop gives 99, and the second test lets the newcomer in.
            if (open() >= limits.connections && events.full) events.full();
            if (open() >= limits.connections) {
                tellOfCrowd("there is no place left");
                ::close(handle);
                // Taken and closed rather than left waiting, where it would be reported again and
                // again.
                continue;
            }
            const int on = 1;
            ::setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
            const auto id = nextId++;
            auto& connection = all[id];
            connection.socket.handle_ = handle;
            connection.socket.state_ = Socket::State::connected;
            // Equal to one block of Socket::read(), so a busy peer gets one block in its turn;
            // epoll reports the rest at the next update.
            connection.socket.readAtOnce_ = readAtOnce;
            watch(id, connection, EPOLL_CTL_ADD);
            // Comes last, when the connection is complete, so the callback can already send to it
            // or drop it.
            if (events.connected) events.connected(id, textOf(peer));
        }
    }

    // Listeners that watch for nothing leave newcomers in the system's queue, while open
    // connections are served as before.
    void rest(bool resting) {
        restsUntil = resting ? now + restingSeconds : 0;
        for (std::size_t place = 0; place < listeners.size(); ++place)
            watch(listeners[place], place, EPOLL_CTL_MOD, resting ? 0u : EPOLLIN);
    }

    void serve(Id id, std::uint32_t what) {
        const auto found = all.find(id);
        // A callback for an earlier event of the same batch may have dropped this one.
        if (found == all.end() || found->second.gone) return;
        auto& connection = found->second;
        // Errors and hang-ups are reported even when nothing is watched. They go on to the reading
        // below, which notices the end; otherwise they would return at each update.
        if (connection.held && !(what & (EPOLLERR | EPOLLHUP))) {
            connection.socket.write();
            return look(id, connection);
        }
        connection.socket.update();
        // Even if update() has just found the peer gone, its last words are here, and are passed
        // on before look() loses the connection.
        const auto bytes = connection.socket.receive();
        if (!bytes.empty() && !connection.closing && events.received) events.received(id, bytes);
        // In the remaining case nothing was waiting before, and a send() from the callback has
        // looked by itself.
        if (connection.socket.state() == Socket::State::closed || connection.watchesSending)
            look(id, connection);
    }

    void drop(Id id, Connection& connection) {
        lose(id, connection);
        // Takes the discarded bytes out of the total.
        look(id, connection);
    }

    // Connections are taken out here alone: no event finds its connection gone.
    void clear() {
        // The same delay is added for all, so the earliest stands in front. Closed at second 10, a
        // connection is dropped by the first update from 15 on, unless it went before.
        while (!parting.empty() && parting.front().first <= now) {
            const auto id = parting.front().second;
            parting.pop_front();
            if (const auto found = all.find(id); found != all.end()) drop(id, found->second);
        }
        while (!gone.empty()) {
            // Taken out before the callback, which may drop others: they join the list, and this
            // loop reaches them too.
            const auto id = gone.back();
            gone.pop_back();
            if (all.erase(id) && events.closed) events.closed(id);
        }
    }

    Events events;
    Limits limits;
    int poll = ::epoll_create1(EPOLL_CLOEXEC);
    // Their ids are their places here; those of connections follow.
    std::vector<int> listeners;
    // Adding an entry leaves references to the others valid; only erasing one ends its own.
    std::unordered_map<Id, Connection> all;
    // Starts above the places 0 and 1, which two listeners take, since both kinds of id arrive in
    // the same field of an event.
    Id nextId = 2;
    std::vector<Id> gone;
    std::deque<std::pair<double, Id>> parting;
    std::size_t allUnsent = 0;
    double now = 0;
    // Until then nobody is let in; 0 while everybody is.
    double restsUntil = 0;
    // The log knows that there was no room.
    bool told = false;
};

SocketServer::SocketServer(Events events, Limits limits)
    : network_(std::make_unique<Network>(std::move(events), limits)) {}
SocketServer::~SocketServer() = default;

bool SocketServer::listen(std::uint16_t port, const std::string& address) {
    auto& network = *network_;
    network.limits.connections = raiseHandles(network.limits.connections);
    for (const std::string& own : ownAddresses(address)) {
        // With port 0 the first handle gets a free port, and the second has to ask for that same
        // one.
        const int handle = listenOn(own, network.listeners.empty() ? port : this->port());
        // Machines without IPv6 do without it; but nobody else may answer on half of our port.
        if (handle < 0 && (network.listeners.empty() || errno == EADDRINUSE)) {
            // Closing a handle also takes it out of epoll.
            for (const int listener : std::exchange(network.listeners, {})) ::close(listener);
            return false;
        }
        if (handle < 0) continue;
        // The id is the place that the next line fills, so the order of the two matters.
        network.watch(handle, network.listeners.size(), EPOLL_CTL_ADD, EPOLLIN);
        network.listeners.push_back(handle);
    }
    return true;
}

std::uint16_t SocketServer::port() const {
    return network_->listeners.empty() ? 0 : portOf(network_->listeners.front());
}

void SocketServer::update(double now) {
    auto& network = *network_;
    network.now = now;
    if (network.restsUntil > 0 && now >= network.restsUntil) network.rest(false);
    std::array<epoll_event, 1024> ready;
    // Doesn't wait. Handles that are ready beyond the 1024 that fit are reported by a later
    // update.
    const int count = ::epoll_wait(network.poll, ready.data(), ready.size(), 0);
    for (int i = 0; i < count; ++i) {
        const Id id = ready[i].data.u64;
        if (id < network.listeners.size()) {
            network.accept(network.listeners[id]);
        } else {
            network.serve(id, ready[i].events);
        }
    }
    network.clear();
}

// An epoll handle is itself readable once it has events, so one poll() can watch several servers.
// Parts of a millisecond are cut off: 0.0005 seconds don't wait at all.
void SocketServer::wait(std::initializer_list<const SocketServer*> servers, double seconds) {
    std::vector<pollfd> handles;
    for (const auto server : servers) handles.push_back({server->network_->poll, POLLIN, 0});
    ::poll(handles.data(), handles.size(), static_cast<int>(seconds * 1000));
}

void SocketServer::send(Id id, std::string_view bytes) {
    const auto found = network_->all.find(id);
    if (found == network_->all.end() || found->second.closing) return;
    found->second.socket.send(bytes);
    // Watches for room to write if something is left, or loses the connection if too much is.
    network_->look(id, found->second);
}

std::size_t SocketServer::unsent(Id id) const {
    const auto found = network_->all.find(id);
    // The largest number there is, so a test for little unsent fails for a connection that is
    // gone.
    return found == network_->all.end() || found->second.gone ? std::string::npos : found->second.unsent();
}

std::size_t SocketServer::unsent() const {
    return network_->allUnsent;
}

void SocketServer::hold(Id id, bool held) {
    const auto found = network_->all.find(id);
    // One that is gone has no handle left whose events could be changed.
    if (found == network_->all.end() || found->second.gone || found->second.held == held) return;
    found->second.held = held;
    network_->watch(id, found->second, EPOLL_CTL_MOD);
}

void SocketServer::close(Id id) {
    const auto found = network_->all.find(id);
    if (found == network_->all.end() || found->second.closing) return;
    hold(id, false);  // to hear when the peer has gone
    found->second.closing = true;
    // Bounds the wait for a peer that neither fetches the rest nor closes its side.
    network_->parting.emplace_back(network_->now + partingSeconds, id);
    network_->look(id, found->second);
}

// The closed event doesn't come from here but from clear(), at the end of an update.
void SocketServer::drop(Id id) {
    const auto found = network_->all.find(id);
    if (found != network_->all.end()) network_->drop(id, found->second);
}

std::size_t SocketServer::connections() const {
    return network_->open();
}

}  // namespace engine
