#pragma once

#include "engine/node.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"

// The words on the sign, wherever it is shown.
engine::Label& addSignWords(engine::Node& sign);

// Writes the name of the hospital on show on the sign in front of it.
class HospitalNameSign : public SessionModule<HospitalNameSign> {
 public:
    // The map has placed the sign.
    void gainObject(engine::Node& sign);
    // It has another name.
    void refreshHospitalName();

 private:
    engine::Handle<engine::Label> name_;
    engine::Registration renamed_, language_, changed_;
};
