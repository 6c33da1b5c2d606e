#pragma once

#include <string>
#include <vector>

#include "engine/widgets/panel.h"

struct HelpPage {
    int title, text;
    // None for a page that only tells.
    std::string picture = {};
};

// Explains a whole feature over its window, page by page. After the last one comes the first.
void showHelpPages(engine::Panel& window, std::vector<HelpPage> pages);
