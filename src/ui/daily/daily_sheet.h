#pragma once

#include "engine/node.h"

// The calendar, the daily quests and the lucky wheel with sample data:
//
//     ./play --headless --widget calendar --language en --picture calendar.png
namespace daily_sheet {

void calendar(engine::Node& screen);
void calendarTaken(engine::Node& screen);
void quests(engine::Node& screen);
void questsDone(engine::Node& screen);
void questReward(engine::Node& screen);
void wheel(engine::Node& screen);
void wheelRuns(engine::Node& screen);

}  // namespace daily_sheet
