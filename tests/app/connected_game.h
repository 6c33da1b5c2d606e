/*
 * Lets the game talk over a real local socket to a server that the test itself plays. What the
 * game sends is cut into messages, decoded and collected in requests_, and a test answers with
 * bytes made by message(). The server only works while it is updated, so waiting has to go through
 * until().
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/server_link.h"
#include "app/views/system_box.h"
#include "engine/socket.h"
#include "engine/stage.h"
#include "game.h"
#include "net/frames.h"

// A game beside a game server that does nothing of its own: a test sees what it is asked, and answers for it.
class ConnectedGameTest : public GameTest {
 protected:
    explicit ConnectedGameTest(DesktopShell::Answers answers = {}) : GameTest(std::move(answers)) {
        start(0);
    }

    // Port 0 lets the system pick a free one, which is then read back for the game. A given port
    // brings a server back where the game last knew it.
    void start(std::uint16_t port) {
        // Each connection gets a fresh reader, so that half a message from the last one isn't
        // joined to the first of the next.
        server_ = std::make_unique<engine::SocketServer>(engine::SocketServer::Events{
            .connected = [this](auto id,
                                const std::string&) { game_ = id, incoming_ = FrameReader(Sender::game); },
            .received =
                [this](auto, std::string_view bytes) {
                    incoming_.add(bytes);
                    // The bytes may end within a message or hold several, so all that are complete
                    // are taken out and the rest stays in the reader. One that can't be decoded
                    // makes value() throw.
                    while (const auto message = incoming_.next()) {
                        requests_.push_back(application_.messages().c2s.decode(*message).value());
                    }
                },
            .closed = [this](auto) { game_ = 0; },
        });
        ASSERT_TRUE(server_->listen(port));
        app().server_ip = "127.0.0.1";
        app().server_port = server_->port();
    }
    bool until(const std::function<bool()>& reached) {
        return GameTest::until([&] {
            // Tests destroy the server to play its death, and go on waiting afterwards.
            if (server_) server_->update(0);
            return reached();
        });
    }
    void connect() {
        SystemBox::getInstance().initScene(engine::stage().scene());
        ServerLink::getInstance().connect();
        // Both sides have to know of the connection, since a test may send from either next.
        ASSERT_TRUE(until([&] { return game_ != 0 && ServerLink::getInstance().connected(); }));
    }
    std::string message(std::string_view name, const Value& fields = Value::table()) {
        return *frame(Sender::server, *application_.messages().s2c.encode(name, fields));
    }
    // What came in since the last call.
    std::string requests() {
        // This empties requests_, so look at their fields before calling it.
        std::string names;
        for (const auto& request : requests_) names += request.message->name + " ";
        requests_.clear();
        return names;
    }

    std::unique_ptr<engine::SocketServer> server_;
    engine::SocketServer::Id game_ = 0;
    FrameReader incoming_{Sender::game};
    std::vector<Schema::Received> requests_;
};
