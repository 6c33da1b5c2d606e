// What lies over the page on which members give to their union.
#pragma once

#include <vector>

#include "app/unions/union_gifts.h"
#include "engine/widgets/panel.h"

// Asks how many gems the player gives.
void askForDonation(engine::Panel& page);
void showGivers(engine::Panel& page, const std::vector<UnionGifts::Giver>& givers);
void showLog(engine::Panel& page, const UnionGifts::Log& log);
