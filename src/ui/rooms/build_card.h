#pragma once

#include <string>

#include "app/rooms/new_room_types.h"
#include "engine/node.h"
#include "engine/registration.h"

// A card of the build menu. It shows how things are when it is made, and decides nothing.
class BuildCard : public engine::Node {
 public:
    BuildCard(BuildTab tab, int id);

    // Its other side tells what the thing is for.
    void playRotate();
    bool showsInfo() const;
    // It can't be had yet, and says from when.
    bool isLocked() const;
    void refuse();

 private:
    struct Facts;
    static Facts factsOf(BuildTab tab, int id);
    void fill(const Facts& facts);
    void showPatients();
    void showWorth();
    std::string useOfAnother() const;

    engine::Node* card_;
    const int room_type_;  // 0 for anything else
    long long cost_ = 0;   // in coins, with its research
    int waiting_ = 0;      // patients
    engine::Registration found_;
};
