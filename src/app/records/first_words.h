#pragma once

// Whether the advisor says this for the first time to this player. From then on it isn't.
bool isSaidFirst(int talk);
