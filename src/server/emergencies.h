// An emergency: a batch of patients with one illness, within a time.
#pragma once

#include "server/player.h"

namespace server {

// The player pays for other batches, or for taking the same one once more.
bool dealBatches(const Player& player);
bool payRetry(const Player& player);

// The land card that a perfect emergency brings, once for each.
bool takeCard(const Player& player);

}  // namespace server
