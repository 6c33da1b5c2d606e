#pragma once

#include <vector>

#include "framework/session.h"

// A level is no item, but it is counted as well.
inline constexpr int hospital_level = -1;

// What the player owns already and hasn't seen arrive. The counters leave it out, whatever the server has
// told them: so nothing is counted before it has landed.
class Uncounted : public SessionModule<Uncounted> {
 public:
    // It is on its way, or waits to be shown, for at most so many seconds.
    void add(int item, long long amount, double seconds);
    // It sets out now. False when it has waited for so long that it was counted.
    bool take(int item, long long amount);
    // The player has paid with it.
    void forget(int item);
    long long of(int item);

 private:
    struct Load {
        int item;
        long long amount;
        double until;
    };
    std::vector<Load> loads_;
};
