#pragma once

#include <string>
#include <string_view>

class Room;

// Moves the camera there.
void lookAt(const Room& room);
// Above what the map shows in its middle.
void sayAbove(std::string_view words);
// When the builders are done there.
std::string doneIn(const Room& room);
// While no builder is idle, to the one who will be next, and says when. False when one is.
bool leadToBusyBuilder();
// To a room of this type that is being built, or to where it can be had: in the build menu, or at once in the
// player's hand if they have chosen it already. Where it fits nowhere, to what could make way.
void leadToRoom(int type, bool is_chosen = false);
// For the button that does so: "Build it", unless something else comes first.
std::string_view wayToRoom(int type);
// To the room of this type that gains most by its next level, and what that brings.
void leadToUpgrade(int type);
