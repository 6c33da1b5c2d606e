// The garage, with sample data: see ui/widget_sheet.h.
#pragma once

#include "engine/node.h"

namespace vehicle_sheet {

void parking(engine::Node& screen);
void duty(engine::Node& screen);
void garage(engine::Node& screen);
void emptyGarage(engine::Node& screen);
void dealer(engine::Node& screen);
void log(engine::Node& screen);

}  // namespace vehicle_sheet
