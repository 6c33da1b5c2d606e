#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/registration.h"

namespace engine {

// Something that happens, and everyone who wants to hear of it: lower priorities first, then in the order of
// registration. A listener may end itself or others, or register new ones, while it is called.
template <class... Arguments>
class Signal {
 public:
    using Listener = std::function<void(Arguments...)>;

    Registration listen(Listener listener, int priority = 0) {
        auto entry = std::make_shared<Entry>(Entry{std::move(listener), priority});
        auto& entries = *entries_;
        auto later = [](int wanted, const std::shared_ptr<Entry>& other) { return wanted < other->priority; };
        entries.insert(std::upper_bound(entries.begin(), entries.end(), priority, later), entry);
        return Registration([list = std::weak_ptr(entries_), entry] {
            entry->listener = nullptr;
            if (auto all = list.lock()) std::erase(*all, entry);
        });
    }

    void operator()(Arguments... arguments) const {
        const auto listeners = *entries_;
        for (const auto& entry : listeners) {
            if (auto listener = entry->listener) listener(arguments...);
        }
    }

    bool empty() const { return entries_->empty(); }

 private:
    struct Entry {
        Listener listener;
        int priority;
    };
    std::shared_ptr<std::vector<std::shared_ptr<Entry>>> entries_ =
        std::make_shared<std::vector<std::shared_ptr<Entry>>>();
};

}  // namespace engine
