#pragma once

#include "engine/registration.h"
#include "framework/session.h"
#include "framework/value.h"

// What the server says of itself: whether it is open and takes this version of the game, and its notices.
// Some bring a box that comes back whenever it is closed: then the player can't go on.
class ServerNotices : public SessionModule<ServerNotices> {
 public:
    // Starts to listen; once in a game session.
    void begin();

 private:
    void onCypherVerify(const Value& verdict);
    void onCheckVersion(const Value& verdict);
    void sendMinorAway(const Value& notice);
    void onSystemNotice(const Value& notice);

    engine::Registration listening_;
};
