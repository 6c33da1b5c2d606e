#include "server/origin.h"

#include <arpa/inet.h>

#include <algorithm>

#include "server/player.h"

namespace server {

// A line of IPv6 has as many as 65,536 networks, which begin with the same 48 bits. Where a provider gives
// out less, some neighbours count as one, as they do with IPv4. So does a home
// network whose machines give themselves their addresses: the name of the server's card stands behind those.
std::string lineOf(const std::string& address) {
    constexpr std::size_t bytes_of_a_line = 6;
    in6_addr bytes{};
    if (::inet_pton(AF_INET6, address.substr(0, address.find('%')).c_str(), &bytes) != 1) return address;
    std::fill(std::begin(bytes.s6_addr) + bytes_of_a_line, std::end(bytes.s6_addr), 0);
    std::array<char, INET6_ADDRSTRLEN> text{};
    return ::inet_ntop(AF_INET6, &bytes, text.data(), text.size());
}

bool Origin::take(Share share, std::int64_t now) {
    return shares_.at(static_cast<std::size_t>(share)).take(1, now);
}

bool Origin::mayTry(std::int64_t account, std::int64_t now) {
    constexpr int at_once = 10, dearer_after_many = 4;
    std::erase_if(guesses_by_account_, [now](const auto& known) { return known.second.isFull(now); });
    Allowance& own = guesses_by_account_.try_emplace(account, at_once, 1. / 60).first->second;
    if (!own.take(1, now)) return false;
    if (guesses_.take(1, now) || own.take(dearer_after_many, now)) return true;
    own.give(1);
    return false;
}

void Origin::wasRight(std::int64_t account) {
    guesses_by_account_.erase(account);
    guesses_.give(1);
}

bool Origin::isForgettable(std::int64_t now) const {
    const auto isFull = [now](const Allowance& allowance) { return allowance.isFull(now); };
    return connections.empty() && std::ranges::all_of(shares_, isFull) && isFull(guesses_) &&
           std::ranges::all_of(guesses_by_account_, isFull, [](const auto& known) { return known.second; });
}

bool takeShare(const Player& player, Share share) {
    return player.world.online.at(player.id).origin.take(share, player.now);
}

}  // namespace server
