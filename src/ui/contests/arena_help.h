#pragma once

#include "engine/widgets/panel.h"

// Six pages that explain the tournament.
struct TournamentHelpView {
    static void show(engine::Panel& window);
};
