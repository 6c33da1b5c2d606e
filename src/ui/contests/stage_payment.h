#pragma once

#include <functional>

// Refuses while something else goes on in the hospital. Goes on with `play` at once while the player has a
// free try left today. After that it asks: gems, or a ticket.
void payForStage(std::function<void(bool with_ticket)> play);
