#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "engine/action.h"

namespace engine {

// The actions of one node, as node and stage share them; `node` is null once it has left the stage.
struct RunningActions {
    struct Entry {
        Action action;
        int tag;
        Action::Run run;
        bool started = false;
    };

    Node* node = nullptr;
    std::vector<std::unique_ptr<Entry>> entries;

    void stop(int tag) {
        for (auto& entry : entries) {
            if (entry->tag == tag) entry->run.stopped = true;
        }
    }
    void stopAll() {
        for (auto& entry : entries) entry->run.stopped = true;
    }
    bool running(int tag) const {
        return std::any_of(entries.begin(), entries.end(),
                           [tag](const auto& entry) { return entry->tag == tag && !entry->run.stopped; });
    }

    // An action that is started meanwhile begins with the next frame.
    void advance(double seconds) {
        const auto count = entries.size();
        for (std::size_t i = 0; i < count; ++i) {
            Entry& entry = *entries[i];
            if (!entry.run.stopped && !entry.started) {
                entry.started = true;
                entry.action.start(entry.run);
            }
            if (!entry.run.stopped && entry.action.advance(entry.run, seconds) >= 0) entry.run.stopped = true;
        }
        std::erase_if(entries, [](const auto& entry) { return entry->run.stopped; });
    }
};

}  // namespace engine
