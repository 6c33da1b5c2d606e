#pragma once

#include "engine/widgets/panel.h"

// Six pages that explain the tournament.
struct CompetionHelpView {
    static void show(engine::Panel& window);
};
