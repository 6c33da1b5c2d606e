#pragma once

#include <string>

// Chooses the game server that the next game session connects to. Where players have to prove who they are,
// the form for that opens over the scene on show. False until it has been filled in: the player can't go on.
bool setServerIP(const std::string& address);
