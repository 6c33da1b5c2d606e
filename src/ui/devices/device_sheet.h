#pragma once

#include "engine/node.h"

// All devices that can be bought or won on one picture, as they are and as they wear:
//
//     ./play --headless --widget devices --size 1920x1280 --picture devices.png
void showDevices(engine::Node& screen);
