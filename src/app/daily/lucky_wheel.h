#pragma once

#include <vector>

#include "data/prices.h"
#include "data/shops.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// The lucky wheel: a light runs around sixteen prizes and stops on one. The server has decided which before
// the light sets off, and pays it once; whoever leaves in the middle has it at the next start.
class LuckyWheel : public SessionModule<LuckyWheel> {
 public:
    static constexpr int cells = WheelPrizeRow::cells;

    void begin();
    // What the next spin costs may have changed.
    void ask();
    // Once the hospital is on show: takes what a spin won that nobody saw to its end.
    void collect();

    // From 1 to 16, in the order in which the light runs; null until the server has told.
    const WheelPrizeRow* prize(int cell) const;
    // In percent.
    double chanceOf(int cell) const;
    bool isFree() const { return price_ == 0; }
    int price() const { return price_; }
    // Some prizes are gone, and nobody plays for the others.
    bool canDealAnew() const { return used_ && !busy_; }
    // From the tap until what was won is there.
    bool isBusy() const { return busy_; }
    // Where the light is; 0 while there is none.
    int light() const { return light_; }
    // What the last spin has won; null from the next one on.
    const WheelPrizeRow* won() const { return won_; }

    // With a ticket, or for gems unless it is free.
    void spin(bool with_ticket);
    void dealAnew();

    engine::Signal<> changed;
    engine::Signal<> lightMoved;
    engine::Signal<> stopped;

    // How long the light rests before a step of its way, which ends on a cell of the last lap: it gets
    // faster on the first lap, and slower towards the end.
    static double secondsBefore(int step, int laps, int last_cell);

 private:
    void onWheelInfo(const Value& answer);
    void onWheelState(const Value& answer);
    void onSetWheelInfo(const Value& answer);
    void onWheelRandomSeed(const Value& answer);
    void onStartWheel(const Value& answer);
    void onWheelReward(const Value& answer);

    void takeState(const Value& answer, int spins_today);
    void takePrizes(const Value& list);
    void step();
    void stop();
    void end();

    std::vector<int> prizes_;
    bool used_ = false, busy_ = false;
    int price_ = 1;
    std::string token_;
    int light_ = 0, steps_ = 0, laps_ = 0, last_cell_ = 0;
    const WheelPrizeRow* won_ = nullptr;
    std::vector<engine::Registration> listening_;
    engine::Registration running_;
};
