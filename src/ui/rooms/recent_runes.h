#pragma once

#include <vector>

#include "framework/session.h"

// The runes that this player takes most often from the build menu, the most used first: they lead its tab of
// runes. The device remembers them for the account that plays on it.
class RecentRuneRecord : public SessionModule<RecentRuneRecord> {
 public:
    RecentRuneRecord() { loadRecord(); }

    std::vector<int> list() const;
    void updateRuneUsed(int rune);

 private:
    struct Use {
        int rune;
        int num;  // how often
    };

    void loadRecord();
    void saveRecord() const;

    std::vector<Use> uses_;
};
