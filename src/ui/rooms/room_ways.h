#pragma once

class Room;

// Moves the camera there.
void lookAt(const Room& room);
// To a room of this type that is being built, or to where it can be had.
void leadToRoom(int type);
// To the room of this type that gains most by its next level, and what that brings.
void leadToUpgrade(int type);
