#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// A gift of the server, to everybody or to this player.
struct SystemGift {
    // The numbers travel.
    enum Receiver { everybody = 1, player = 2 } receiver = player;
    int letter = 0;  // a row of LetterRow
    int item = 0;
    std::int64_t number = 0;
    std::string kind;  // by which the server knows it
};

// The gifts that wait to be taken.
class SystemGifts : public SessionModule<SystemGifts> {
 public:
    void begin();

    const std::vector<SystemGift>& gifts() const { return gifts_; }
    void ask() const;
    void take(const SystemGift& gift);

    // The server has told which there are.
    engine::Signal<> listed;

 private:
    void onSystemRewardList(const Value& answer);
    void onSystemReward(const Value& answer);
    void add(const Value& gift, SystemGift::Receiver receiver);

    std::vector<SystemGift> gifts_;
    // What was asked for, until the server has answered.
    SystemGift taken_;
    engine::Registration listening_;
};
