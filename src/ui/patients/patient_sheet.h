#pragma once

#include "engine/node.h"

// The windows about patients, with patients who don't exist:
//
//     ./play --widget patient
namespace patient_sheet {

void patient(engine::Node& screen);
// One that is hard to treat.
void patientWithTraits(engine::Node& screen);
void cured(engine::Node& screen);
void lost(engine::Node& screen);
void signOverAHead(engine::Node& screen);
void newDisease(engine::Node& screen);
void line(engine::Node& screen);
void handbook(engine::Node& screen);
void diseaseInHandbook(engine::Node& screen);

}  // namespace patient_sheet
