#pragma once

#include "engine/node.h"

// The shops of the year's events with sample data, for ui/widget_sheet.
namespace shop_sheet {
void christmas(engine::Node& screen);
void easter(engine::Node& screen);
void easterGood(engine::Node& screen);
void easterStaff(engine::Node& screen);
void easterMissing(engine::Node& screen);
void midAutumn(engine::Node& screen);
void party(engine::Node& screen);
}  // namespace shop_sheet
