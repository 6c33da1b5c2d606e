#pragma once

#include "data/devices.h"

// Whether one of this kind waits for water, or for a repair.
bool isAnyWorn(DeviceKind kind);
