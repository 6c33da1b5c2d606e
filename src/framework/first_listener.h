#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/registration.h"

// Something that one listener hears of: the first one stays until its registration ends, and whoever comes
// meanwhile is never called.
template <class... Arguments>
class FirstListener {
 public:
    using Listener = std::function<void(Arguments...)>;

    engine::Registration listen(Listener listener) {
        if (*listener_) return {};
        *listener_ = std::move(listener);
        return engine::Registration([slot = std::weak_ptr(listener_)] {
            if (const auto held = slot.lock()) *held = nullptr;
        });
    }

    void operator()(Arguments... arguments) const {
        // A copy: the listener may end its own registration.
        if (const Listener listener = *listener_) listener(arguments...);
    }

 private:
    std::shared_ptr<Listener> listener_ = std::make_shared<Listener>();
};
