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
void waited(engine::Node& screen);
void dead(engine::Node& screen);
void signOverAHead(engine::Node& screen);
void newDisease(engine::Node& screen);
void line(engine::Node& screen);
void handbook(engine::Node& screen);
void diseaseInHandbook(engine::Node& screen);
void quota(engine::Node& screen);
void moreQuota(engine::Node& screen);
void emergencies(engine::Node& screen);
void emergency(engine::Node& screen);
void ambulance(engine::Node& screen);
void emergencyOver(engine::Node& screen);
void emergencyLost(engine::Node& screen);

}  // namespace patient_sheet
