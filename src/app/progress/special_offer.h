#pragma once

#include <cstdint>

#include "engine/registration.h"
#include "framework/session.h"
#include "framework/value.h"

// In one shop for phones, the button that leads to the offers comes and goes: it is there for whoever has
// never paid, and for others while an offer runs, if their last payment is some days ago.
class SpecialOffer : public SessionModule<SpecialOffer> {
 public:
    SpecialOffer();

    // Decides anew whether the button is there.
    void payActive();

 private:
    void onPaySalesTime(const Value& answer);
    void onSetPaySalesTime(const Value& answer);

    engine::Registration listening_;
};
