#pragma once

#include "app/map/entry_building.h"
#include "engine/registration.h"
#include "framework/session.h"

// The mailbox in front of the hospital: from afar it shows whether there is mail.
class Mailbox : public SessionModule<Mailbox> {
 public:
    void begin();

 private:
    void showGiftBox();

    engine::Handle<EntryBuilding> building_;
    engine::Handle<engine::Sprite> letter_;
    engine::Registration changed_;
};
