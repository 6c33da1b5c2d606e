#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/registration.h"
#include "together/journal.h"

// What a player does with the others: joins their union, talks and writes to them, visits them, hands
// patients over and takes some in, and opens the tournament's doors.
class Company {
 public:
    Company(Journal& journal, int number);

    // Once a frame. False while the player is at somebody else's, and has nothing to do at home.
    bool play();
    void comeHome();

 private:
    void meet();
    void joinUnion();
    void talk();
    void write();
    void visit();
    void handOver();
    void takeIn();
    void fight();
    void race();

    Journal& journal_;
    const int number_;
    double next_deed_, leaves_at_ = 0;
    bool has_searched_ = false;
    std::vector<engine::Registration> listening_;
};
