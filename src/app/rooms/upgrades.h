#pragma once

class Room;

// Whether it can go to its next level now.
bool canBeUpgraded(const Room& room);
