#pragma once

#include <functional>

// Goes on with `play` at once while the player has a free try left today. After that it asks: gems, or a
// ticket.
void payForStage(std::function<void(bool with_ticket)> play);
