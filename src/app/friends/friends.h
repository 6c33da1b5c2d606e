#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "shell/shell.h"

// Who comes by, and whom the player knows from the platform's social network, if the device has one.
class Friends : public SessionModule<Friends> {
 public:
    void begin();

    // --- Who has been in the hospital, the last one first

    struct Guest {
        std::string pid, name;
        int level = 0, head = 0;
        std::int64_t time = 0;
        bool likes = false;
    };
    const std::vector<Guest>& guests() const { return guests_; }
    void askForGuests();
    engine::Signal<> guests_came;

    // --- Friends of the social network. Without one, there are none to ask for.

    // Those who play, or those who could be invited. They come with the signal.
    bool ask(Shell::Friends which);
    const std::vector<Shell::Friend>& friends() const { return friends_; }
    engine::Signal<> friends_came;
    // To the hospital of one who plays.
    void visit(const Shell::Friend& known);

    // How many of them have been invited, so far.
    std::size_t invited() const { return invited_.size(); }
    void invite(const std::vector<Shell::Friend>& chosen);

 private:
    void onPersonGuest(const Value& answer);
    void onFriend(const Value& answer);
    void onFriendFindByName(const Value& answer);
    void onFriendInvited(const Value& answer);

    std::vector<Guest> guests_;
    std::vector<Shell::Friend> friends_;
    std::set<std::string> invited_;
    // By which others find the player there, as the server knows it.
    std::string bound_;
    std::vector<engine::Registration> listening_;
    engine::Registration looking_, sending_;
};
