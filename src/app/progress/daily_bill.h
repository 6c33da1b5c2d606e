#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// What the hospital costs, once a day. A bill that is paid waits on the phone to be read; one that can't be
// paid opens the window with the ways out.
class DailyBill : public SessionModule<DailyBill> {
 public:
    void begin();

    // In the order in which the bill lists them, the sum last.
    static constexpr std::size_t parts = 7;
    using Costs = std::array<std::int64_t, parts>;
    // Nothing while the server hasn't told.
    const std::optional<Costs>& today() const { return today_; }
    const std::optional<Costs>& yesterday() const { return yesterday_; }
    engine::Signal<> changed;
    // Today's was paid.
    engine::Signal<> paid;
    // What it took, if that was since the player came back; 0 otherwise.
    std::int64_t justPaid() const;
    // What tomorrow's would take by now; 0 while there are none.
    std::int64_t next() const { return next_; }
    // Asks how it stands.
    void ask() const;
    // What it will take as soon as there are enough coins; 0 otherwise.
    std::int64_t unpaid() const;
    // It can't be. The day's presents come first, as they may be enough: whoever has them says when they are
    // offered.
    engine::Signal<> broke;
    void presentsAreOffered();

    // The bill comes, and its window opens.
    void open();

    // --- The ways out of a hospital that can't pay.

    static int supportsLeft();
    void askForHelp() const;
    void payInGems() const;
    void startOver() const;

 private:
    void onEverydayRepairCost(const Value& notice);
    void onRepairCostList(const Value& answer);
    void showDebt();

    std::optional<Costs> today_, yesterday_;
    std::int64_t next_ = 0;
    bool wanted_ = false, just_paid_ = false;
    // The day's presents may pay the bill.
    bool waits_for_presents_ = false;
    std::vector<engine::Registration> listening_;
};
