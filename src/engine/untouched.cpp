#include "engine/untouched.h"

#include <utility>
#include <vector>

#include "engine/node.h"

namespace engine {

namespace {

std::vector<std::pair<Handle<>, std::function<void()>>> changes;

}  // namespace

void onceUntouched(Node& node, std::function<void()> change) {
    changes.emplace_back(node, std::move(change));
}

void changeUntouched() {
    for (const auto& [node, change] : std::exchange(changes, {})) {
        if (node && node->stage()) change();
    }
}

}  // namespace engine
