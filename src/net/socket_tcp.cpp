#include "net/socket_tcp.h"

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "framework/log.h"

namespace {

constexpr double connect_timeout = 3;

}  // namespace

void SocketTCP::connect(const std::string& host, std::uint16_t port) {
    close();
    port_ = port;
    resolving_ = engine::resolver().resolve(host, [this, host](const engine::Resolver::Addresses& found) {
        if (found.empty()) {
            logInfo("no address for " + host);
            return lose();
        }
        addresses_ = found;
        next_address_ = 0;
        give_up_at_ = engine::clock().now() + connect_timeout;
        tryNextAddress();
        polling_ = engine::scheduler().everyFrame([this](double) { poll(); });
    });
}

void SocketTCP::close() {
    resolving_.end();
    polling_.end();
    socket_.close();
    connected_ = has_more_ = false;
}

void SocketTCP::tryNextAddress() {
    socket_.connect(addresses_[next_address_ % addresses_.size()], port_);
    ++next_address_;
}

void SocketTCP::poll() {
    using State = engine::Socket::State;
    socket_.update();
    if (!connected_) {
        // Who says nothing has only a share of the time: many machines reach nobody over IPv6, whose
        // addresses come first.
        const double left = give_up_at_ - engine::clock().now();
        const double tried = static_cast<double>(next_address_) / static_cast<double>(addresses_.size());
        if (socket_.state() == State::connected) {
            connected_ = true;
            events_.connected();
        } else if (left <= 0) {
            lose();
        } else if (socket_.state() == State::closed || left <= connect_timeout * (1 - tried)) {
            tryNextAddress();
        }
        return;
    }
    // Nothing goes, or moves away, under a finger that taps.
    if (engine::stage().isTapping()) return;
    // The last words of a server that has gone still count. Whoever hears them may close the connection.
    const std::string bytes = has_more_ ? "" : socket_.receive();
    if (has_more_ || !bytes.empty()) has_more_ = !events_.received(bytes);
    if (connected_ && !has_more_ && socket_.state() == State::closed) lose();
}

void SocketTCP::lose() {
    close();
    events_.closed();
}
