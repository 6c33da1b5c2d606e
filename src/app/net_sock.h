#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "framework/session.h"
#include "framework/value.h"

// The connection to the game server; each game session has one:
//
//     net_sock::getInstance().send("home_main", {{"hr", 1}});
//
// Answers come as messages: register for them with protoagent. There is no second connection within a game
// session: when it is lost, the player is asked, and the whole session starts anew.
class net_sock : public SessionModule<net_sock> {
 public:
    net_sock();
    ~net_sock();

    static constexpr std::uint16_t game_port = 52718;
    // To a host name or an address.
    void connect(const std::string& host, std::uint16_t port = game_port);
    bool connected() const;

    // Sends a request under the name that res/proto/c2s.sproto gives it. Its `pid` is the player's id unless
    // it says another. A request made while there is no connection is lost.
    void send(std::string_view request, Value fields = Value::table());

    // Drops the connection as if it had been lost: the game reloads. Set is_open_network_tips to false
    // before, or the player is asked.
    void netBroken();
};
