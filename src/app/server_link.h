#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/registration.h"
#include "framework/session.h"
#include "framework/value.h"
#include "net/frames.h"
#include "net/socket_tcp.h"

// The connection to the game server; each game session has one:
//
//     ServerLink::getInstance().send("home_main", {{"hr", 1}});
//
// Answers come as messages: register for them with ServerMessages. There is no second connection within a
// game session: when it is lost, the player is asked, and the whole session starts anew.
class ServerLink : public SessionModule<ServerLink> {
 public:
    ServerLink();
    ~ServerLink();

    // To app().server_ip.
    void connect();
    bool connected() const { return socket_.isConnected(); }

    // Sends a request under the name that res/proto/c2s.sproto gives it. Its `pid` is the player's id unless
    // it says another. A request made while there is no connection is lost.
    void send(std::string_view request, Value fields = Value::table());
    // The same for what has happened in the hospital. It is kept until the server has surely heard it, also
    // when the player closes the game: a lost connection only delays it. The server counts it once, and as of
    // now, whenever it hears of it.
    void report(std::string_view request, Value fields = Value::table());
    // After the login, before anything is asked: what the last connection may have lost.
    void reportAgain();
    // Once the server has answered all that was sent so far. It answers in order, so a heartbeat tells.
    void whenAnswered(std::function<void()> then);

    // Drops the connection on purpose: the game reloads without a question.
    void netBroken();
    // The server doesn't say what the game needs to go on: the player is asked.
    void giveUp();

 private:
    enum class Loss { connection, heartbeat };

    void begin();
    void forgetWhenHeard(std::int64_t report);
    bool receive(std::string_view bytes);
    void beat();
    void onHeartBeat(const Value& answer);
    void onLoggedInElsewhere();
    void lost(Loss loss);
    void ask(int text, bool pause);
    void checkNetwork();
    void Reload();

    SocketTCP socket_{{
        .connected = [this] { begin(); },
        .received = [this](std::string_view bytes) { return receive(bytes); },
        .closed = [this] { lost(Loss::connection); },
    }};
    FrameReader frames_{Sender::server};
    std::int64_t session_ = 1;  // the number of the next request
    int unanswered_beats_ = 0;
    // Of all heartbeats on this connection, and who waits for the answer to which.
    std::int64_t beats_sent_ = 0, beats_answered_ = 0;
    // How many the device has slept through: their answers tell an old time.
    std::int64_t beats_slept_ = 0;
    std::multimap<std::int64_t, std::function<void()>> waiting_;
    // The server has said something: until then, a lost connection would be lost again after every reload.
    bool heard_ = false;
    // The player knows already why the connection will close.
    bool told_ = false;
    // Somebody has logged in on another device.
    bool is_elsewhere_ = false;
    // By the engine's clock.
    std::optional<double> lost_at_;
    engine::Registration heartbeat_, heartbeat_answers_, returning_, leaving_, kicks_, checking_, resolving_;
};
