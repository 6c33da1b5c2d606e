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
    // Whoever has only a short evening, in seconds, does one thing right after the other.
    Company(Journal& journal, int number, double evening);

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
    const double between_deeds_;
    double next_deed_, leaves_at_ = 0;
    bool has_searched_ = false;
    // What is still to be done, before all of it comes again.
    std::vector<void (Company::*)()> round_;
    std::vector<engine::Registration> listening_;
};
