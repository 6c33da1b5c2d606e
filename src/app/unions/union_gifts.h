#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/unions.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// What the player gives to the union, and gets for it: gems towards its next level, contribution, and keys
// for its boxes.
class UnionGifts : public SessionModule<UnionGifts> {
 public:
    UnionGifts();

    // --- The next level. How far it is, the union's record tells.

    void donate(int gems);
    engine::Signal<> donated;
    void upgrade();

    // What everybody has given.
    struct Giver {
        std::string name;
        std::int64_t points, gems;
    };
    void askForGivers();
    engine::Signal<const std::vector<Giver>&> givers;

    // --- What the player got contribution for: the last one first, and what each week brought.

    struct Line {
        UnionGift gift;
        std::int64_t number, points, time;
    };
    struct Week {
        std::int64_t begins, points;
    };
    struct Log {
        std::vector<Line> lines;
        std::vector<Week> weeks;
    };
    void askForLog();
    engine::Signal<const Log&> log;

    // --- Keys: 1 iron, 2 silver, 3 gold. Each opens its own box.

    // Those that are due come one by one.
    void collectKeys();
    engine::Signal<int> key_earned;
    static int keysFor(int box);
    static bool canOpen(int box) { return keysFor(box) >= keys_for_union_box; }
    void open(int box);
    engine::Signal<int, int, int> opened;  // the box, the item and how many of it

 private:
    void onDonationGold(const Value& answer);
    void onUnionUpgrade(const Value& answer);
    void onDonationHistory(const Value& answer);
    void onDonationLog(const Value& answer);
    void onUnionKeyReward(const Value& answer);
    void onExchangeUnionKey(const Value& answer);

    engine::Registration listening_;
};
