// Who counts as one, for everything that strangers share: places, memory, the server's time, passwords, new
// hospitals, the chat. There are three steps:
//
// - An address is whatever its owner likes: a line of IPv6 has endlessly many.
// - An origin is a line, as a provider gives one out. However many addresses and networks it has, it gets no
//   more than any other. A family lives behind it, or a school, a phone network, whoever uses a tunnel.
// - Behind it, each connection and each account counts by itself. Whoever takes most there gives way, so that
//   nobody keeps the others out.
#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <map>
#include <set>
#include <string>
#include <utility>

#include "server/allowance.h"
#include "server/world.h"

namespace server {

class Player;

// The name of the line that an address belongs to.
std::string lineOf(const std::string& address);

// What an origin has so much of, and with time some more. A school that starts to play needs many hospitals
// at once, and nobody needs them day and night. A class says hello, and a crowd fills no page alone. Likes
// bring the liked one coins, and the rabbits are those of somebody else's hospital.
enum class Share { new_hospitals, chat_lines, paid_likes, rabbits };

class Origin {
 public:
    explicit Origin(std::string line) : line(std::move(line)) {}

    const std::string line;
    std::set<ConnectionId> connections;

    // For how many seconds the server has worked for it. Whoever has had least is the next one, and so it is
    // among its connections: those whose requests wait stand here by theirs.
    double served = 0;
    std::set<std::pair<double, ConnectionId>> asking;
    // What the connection whose turn it was last had been served until then.
    double reached = 0;

    // The new hospitals, the oldest first.
    std::deque<PlayerId> founded;

    // False when there is none left.
    bool take(Share share, std::int64_t now);

    // Asked before a password is looked at, and told when it was right. Nobody elsewhere waits for what is
    // guessed here; and whoever comes from here to an account that nobody has guessed at gets in, however
    // much was guessed at others: only fewer tries are left then.
    bool mayTry(std::int64_t account, std::int64_t now);
    void wasRight(std::int64_t account);

    // Nothing of it needs to be remembered.
    bool isForgettable(std::int64_t now) const;

 private:
    std::array<Allowance, 4> shares_ = {{{2000, 0.05}, {30, 0.2}, {100, 1. / 900}, {100, 1. / 900}}};
    Allowance guesses_{200, 0.5};
    std::map<std::int64_t, Allowance> guesses_by_account_;
};

// Whether the player's origin has one more left, which is then taken.
bool takeShare(const Player& player, Share share);

}  // namespace server
