#pragma once

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// A present beside the mailbox, with somebody who is glad to hand it over: for as long as a gift of the
// server waits to be taken.
class GiftSign : public SessionModule<GiftSign> {
 public:
    void begin();

 private:
    void showGiftBox();

    engine::Handle<> sign_;
    engine::Registration listed_, changed_;
};
