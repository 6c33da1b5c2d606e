#pragma once

#include "engine/node.h"

// The windows of research, the main quest and the goals, with sample data:
//
//     ./play --headless --widget research --language en --picture research.png
namespace progress_sheet {

void research(engine::Node& screen);
void nextLevel(engine::Node& screen);
void fasterTreatment(engine::Node& screen);
void firstLevel(engine::Node& screen);
void closedLine(engine::Node& screen);
void line(engine::Node& screen);
void quest(engine::Node& screen);
void questDone(engine::Node& screen);
void questsOver(engine::Node& screen);
void levelUp(engine::Node& screen);
void goal(engine::Node& screen);
void earlyGoal(engine::Node& screen);
void allGoals(engine::Node& screen);

}  // namespace progress_sheet
