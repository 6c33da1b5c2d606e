#pragma once

#include "app/progress/best_buys.h"
#include "engine/widgets/panel.h"

// Fills the `best_buy` of a window (kit.layout), which is hidden while nothing is worth it: what the coins
// are best spent on, why, and with a tap the way there. So every window that sells something names the same.
std::optional<BestBuy> showBestBuy(engine::Node& window);
// To where it can be had.
void leadTo(const BestBuy& buy);
