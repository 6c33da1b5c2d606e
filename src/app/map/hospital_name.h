#pragma once

#include "engine/node.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"

// The words on the sign, wherever it is shown.
engine::Label& addSignWords(engine::Node& sign);

// Writes the name of the hospital on show on the sign in front of it. In the evening the sign shines, and
// only the hedge below it gets dark.
class HospitalNameSign : public SessionModule<HospitalNameSign> {
 public:
    // The map has placed the sign.
    void gainObject(engine::Node& sign);
    // It has another name.
    void refreshHospitalName();

 private:
    void showHedge();

    engine::Handle<engine::Label> name_;
    engine::Handle<engine::Sprite> hedge_;
    engine::Registration renamed_, language_, changed_, scenes_;
};
