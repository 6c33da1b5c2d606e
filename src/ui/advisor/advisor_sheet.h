#pragma once

#include "engine/node.h"

// What the hospital tells its owner, and asks on the phone:
//
//     ./play --widget advisor
namespace advisor_sheet {

void advisor(engine::Node& screen);
void happyAdvisor(engine::Node& screen);
// Everybody calls at once.
void phone(engine::Node& screen);
void missingRoom(engine::Node& screen);
void missingResearch(engine::Node& screen);
void raise(engine::Node& screen);
void emergency(engine::Node& screen);
void likes(engine::Node& screen);
void thanks(engine::Node& screen);
void patientWithTraits(engine::Node& screen);
// Why patients left, and what the advisor has said.
void reports(engine::Node& screen);

}  // namespace advisor_sheet
