// What a game tells of its hospital. After a lost connection it tells once more what may not have been heard.
#pragma once

#include <cstdint>
#include <optional>

#include "server/player.h"

namespace server {

// When it was done what this request tells of. Whatever carries no number is done now; nothing for a report
// that has been heard already.
std::optional<std::int64_t> whenDone(const Player& player, const Value& request);

// Whether the connection has hung, so that what was done by this time may still be on its way.
bool mayStillTellOf(const Player& player, std::int64_t time);
bool mayStillTellOfYesterday(const Player& player);

}  // namespace server
