// The buildings that fill up, and what can be read on them, with sample data: see ui/widget_sheet.h.
#pragma once

#include "engine/node.h"

namespace facility_sheet {

void donationBox(engine::Node& screen);
void boxUpgrade(engine::Node& screen);
void closedUpgrade(engine::Node& screen);
void boxRecord(engine::Node& screen);
void emptyRecord(engine::Node& screen);
void cabinet(engine::Node& screen);
void distribution(engine::Node& screen);
void statue(engine::Node& screen);
void board(engine::Node& screen);

}  // namespace facility_sheet
