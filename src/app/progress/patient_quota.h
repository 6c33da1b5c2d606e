#pragma once

#include <cstdint>
#include <vector>

#include "data/prices.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// How many patients may still come today. The server counts them, and tells it whenever one has gone home;
// here it goes into app().record<PatientLimit>(). With the last one its window opens, where the player gets
// more.
class PatientQuota : public SessionModule<PatientQuota> {
 public:
    // The hospital stands: asks for the day, and from then on for each new one.
    void begin();
    void ask() const;

    // Any of the record's numbers.
    engine::Signal<> changed;
    // A new day begins after one that was full: the first may come.
    engine::Signal<> renewed;

    // Three ways to be better known: two cost coins, the third gems.
    static constexpr int offers = 3;
    // While more than this are still to come today, nobody new would come through them.
    static constexpr int enough = 100;
    // Its name; also what the player is told when they come.
    static int nameOf(int offer);
    static Price priceOf(int offer);
    void buy(int offer) const;

    // Until the next day begins.
    int secondsLeft() const;

 private:
    void onLimitData(const Value& message);
    void onAddMorePatient(const Value& message);
    // Only what is another number now.
    void onCounters(const Value& message);

    std::int64_t renewed_at_ = 0;
    std::vector<engine::Registration> listening_;
};
