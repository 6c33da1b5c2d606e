/*
 * Gathers nodes whose size has changed in one shared list, then arranges the panels around them
 * together. Panel::arrange() feeds the list through resized() and thins it through
 * arrangedBelow().
 */
#include "engine/widgets/neighbours.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/widgets/panel.h"

namespace engine {

namespace {

std::vector<Handle<>> waiting;

// The nearest panel around it that is as large as before, whatever stands in it.
Panel* fixedAround(const Node& node) {
    Panel* found = nullptr;
    for (auto* panel = dynamic_cast<Panel*>(node.parent()); panel;
         panel = dynamic_cast<Panel*>(panel->parent())) {
        found = panel;
        const auto& given = panel->arrangement();
        // A side that isn't given never equals a number, so the climb goes on, at most to the
        // outermost panel in an unbroken chain.
        if (given.width == panel->size().width && given.height == panel->size().height) break;
    }
    return found;
}

}  // namespace

void resized(Node& node) {
    if (node.stage() && dynamic_cast<Panel*>(node.parent())) waiting.push_back(node);
}

void arrangedBelow(const Node& panel) {
    std::erase_if(waiting, [&](const auto& node) { return !node || node->isBelow(panel); });
}

void arrangeNeighbours() {
    if (waiting.empty()) return;
    std::vector<Panel*> panels;
    // Emptied first, because arrange() below changes the list itself.
    for (const auto& node : std::exchange(waiting, {})) {
        Panel* const panel = node ? fixedAround(*node) : nullptr;
        if (panel && std::ranges::find(panels, panel) == panels.end()) panels.push_back(panel);
    }
    for (Panel* const panel : panels) panel->arrange();
}

}  // namespace engine
