#include "ui/windows/figures.h"

#include <cstdio>

#include "data/utils.h"

std::string shareOf(int part, int whole) {
    if (!part || !whole) return asPercent(0);
    char text[16];
    std::snprintf(text, sizeof text, "%.2f", 100.0 * part / whole);
    return asPercent(std::string(text));
}
