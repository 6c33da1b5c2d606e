#pragma once

// The first box, or red packet, that cured patients have left: the player opens it, and goes on to the next
// one. Nothing while one of them is open already.
void showBox();
void showRedPacket();
