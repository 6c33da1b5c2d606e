#include "engine/widgets/neighbours.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/widgets/panel.h"

namespace engine {

namespace {

std::vector<Handle<>> resized;

// The nearest panel around it that is as large as before, whatever stands in it.
Panel* fixedAround(const Node& text) {
    Panel* found = nullptr;
    for (auto* panel = dynamic_cast<Panel*>(text.parent()); panel;
         panel = dynamic_cast<Panel*>(panel->parent())) {
        found = panel;
        const auto& given = panel->arrangement();
        if (given.width == panel->size().width && given.height == panel->size().height) break;
    }
    return found;
}

}  // namespace

void textResized(Node& text) {
    if (text.stage() && dynamic_cast<Panel*>(text.parent())) resized.push_back(text);
}

void arrangedBelow(const Node& panel) {
    std::erase_if(resized, [&](const auto& text) { return !text || text->isBelow(panel); });
}

void arrangeNeighbours() {
    if (resized.empty()) return;
    std::vector<Panel*> panels;
    for (const auto& text : std::exchange(resized, {})) {
        Panel* const panel = text ? fixedAround(*text) : nullptr;
        if (panel && std::ranges::find(panels, panel) == panels.end()) panels.push_back(panel);
    }
    for (Panel* const panel : panels) panel->arrange();
}

}  // namespace engine
