/*
 * Runs one non-blocking TCP connection through two buffers in memory. connect() begins an attempt,
 * and update() looks whether it stands yet, then writes what waits and reads what has come, which
 * receive() hands over. A failure ends in drop(), which gives up the handle and the unsent bytes
 * but keeps what has arrived; close() throws that away too.
 */
#include "engine/socket.h"

#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <memory>
#include <utility>

namespace engine {
namespace {

// What has been sent is thrown away in pieces of this size.
constexpr std::size_t enoughSent = 4u << 20;

// Takes numeric addresses alone, since looking up a name could block. Gives -1 on failure.
int openSocket(const std::string& address, std::uint16_t port) {
    addrinfo wanted{};
    wanted.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (::getaddrinfo(address.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0) return -1;
    const std::unique_ptr<addrinfo, decltype(&::freeaddrinfo)> owner(found, ::freeaddrinfo);
    const int handle = ::socket(found->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (handle < 0) return -1;
    // Requests are small and someone waits for each.
    const int on = 1;
    ::setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    // A non-blocking connect is usually still in progress here; look() finds out how it ends.
    if (::connect(handle, found->ai_addr, found->ai_addrlen) == 0 || errno == EINPROGRESS) return handle;
    ::close(handle);
    return -1;
}

// Whether a connection stands by now, or never will.
enum class Attempt { waiting, succeeded, failed };

// The handle becomes writable when the attempt ends, well or badly, so the socket's error has to
// decide.
Attempt look(int handle) {
    pollfd query{handle, POLLOUT, 0};
    if (::poll(&query, 1, 0) <= 0) return Attempt::waiting;
    int error = 0;
    socklen_t size = sizeof error;
    ::getsockopt(handle, SOL_SOCKET, SO_ERROR, &error, &size);
    return error == 0 ? Attempt::succeeded : Attempt::failed;
}

// A text that is only emptied keeps its memory.
void release(std::string& text) {
    std::string().swap(text);
}

}  // namespace

Socket::Socket(Socket&& other) noexcept {
    *this = std::move(other);
}

Socket& Socket::operator=(Socket&& other) noexcept {
    // Without this, close() would destroy the very connection that is to be kept.
    if (this == &other) return *this;
    close();
    handle_ = std::exchange(other.handle_, -1);
    state_ = std::exchange(other.state_, State::closed);
    incoming_ = std::exchange(other.incoming_, {});
    outgoing_ = std::exchange(other.outgoing_, {});
    sent_ = std::exchange(other.sent_, 0);
    readAtOnce_ = other.readAtOnce_;
    return *this;
}

void Socket::connect(const std::string& address, std::uint16_t port) {
    close();
    handle_ = openSocket(address, port);
    if (handle_ >= 0) state_ = State::connecting;
}

void Socket::update() {
    if (state_ == State::connecting) {
        const auto attempt = look(handle_);
        if (attempt == Attempt::failed) drop();
        if (attempt == Attempt::succeeded) state_ = State::connected;
    }
    if (state_ != State::connected) return;
    // Writing comes first: reading may find the peer gone, and drop() then discards what is
    // unsent.
    write();
    read();
}

void Socket::send(std::string_view bytes) {
    if (state_ == State::closed) return;
    outgoing_ += bytes;
    // While connecting, the bytes only gather; update() writes them once the connection stands.
    if (state_ == State::connected) write();
}

std::string Socket::receive() {
    return std::exchange(incoming_, {});
}

void Socket::close() {
    drop();
    release(incoming_);
}

// What has arrived stays, to be received.
void Socket::drop() {
    if (handle_ >= 0) ::close(handle_);
    handle_ = -1;
    state_ = State::closed;
    release(outgoing_);
    sent_ = 0;
}

void Socket::write() {
    while (sent_ < outgoing_.size()) {
        const auto count = ::send(handle_, outgoing_.data() + sent_, outgoing_.size() - sent_, MSG_NOSIGNAL);
        if (count >= 0) {
            sent_ += static_cast<std::size_t>(count);
        } else if (errno == EAGAIN) {
            // The system's buffer is full; the rest goes with a later call.
            break;
        } else if (errno != EINTR) {
            // The peer has gone. Its last words may still be there: reading tells.
            sent_ = outgoing_.size();
        }
    }
    if (sent_ == outgoing_.size()) {
        release(outgoing_);
        sent_ = 0;
    } else if (sent_ >= enoughSent) {
        // Erasing moves the whole remainder to the front, so it waits until 4 MiB have gone: of 10
        // MiB, 6 are moved once.
        outgoing_.erase(0, sent_);
        sent_ = 0;
    }
}

void Socket::read() {
    std::array<char, 65536> block;
    // Tested before a block is read, so the text can exceed the limit by less than one block.
    while (incoming_.size() < readAtOnce_) {
        const auto count = ::recv(handle_, block.data(), block.size(), 0);
        if (count > 0) {
            incoming_.append(block.data(), static_cast<std::size_t>(count));
            // A block that isn't full means that nothing more is there for now, which saves a
            // call.
            if (static_cast<std::size_t>(count) < block.size()) return;
        } else if (count < 0 && errno == EAGAIN) {
            return;
        } else if (count == 0 || errno != EINTR) {
            return drop();
        }
    }
}

}  // namespace engine
