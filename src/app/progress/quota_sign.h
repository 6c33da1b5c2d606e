#pragma once

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

class EntryBuilding;

// The board on the house at the gate says how many patients may still come today.
class QuotaSign : public SessionModule<QuotaSign> {
 public:
    // From then on it follows.
    void begin();

 private:
    void show();

    engine::Handle<EntryBuilding> house_;
    engine::Registration listening_;
};
