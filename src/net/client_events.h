#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <typeindex>
#include <utility>

#include "engine/registration.h"
#include "framework/session.h"

// How modules tell each other of something without knowing each other: a module posts a client event
// (events.h), and a later frame hands it to the one who registered for it.
//
//     ClientEvents::getInstance().post(ShowWindow{3, true});
//     show_dialog_ = ClientEvents::getInstance().listen<ShowWindow>(
//         [this](const ShowWindow& event) { showDialog(event); });
class ClientEvents : public SessionModule<ClientEvents> {
 public:
    ClientEvents();

    // Each frame delivers what was posted before it, the oldest first: whoever posts never runs inside
    // another module's code. Without a handler by then, an event is dropped.
    template <class Event>
    void post(Event event) {
        post(typeid(Event), [this, event = std::move(event)] {
            const auto found = handlers_->find(typeid(Event));
            if (found == handlers_->end()) return;
            // Held while it runs: a handler may end its own registration.
            const auto handler = std::static_pointer_cast<const Handler<Event>>(found->second);
            (*handler)(event);
        });
    }

    // The first handler of an event wins; a second one is logged and never called. Keep what you get back as
    // a member: the handler ends with it.
    template <class Event>
    engine::Registration listen(std::function<void(const Event&)> handler) {
        return keep(typeid(Event), std::make_shared<const Handler<Event>>(std::move(handler)));
    }

 private:
    template <class Event>
    using Handler = std::function<void(const Event&)>;
    using Handlers = std::map<std::type_index, std::shared_ptr<const void>>;

    void post(std::type_index event, std::function<void()> deliver);
    engine::Registration keep(std::type_index event, std::shared_ptr<const void> handler);
    void deliver();

    struct Posted {
        std::uint64_t frame;
        std::type_index event;
        std::function<void()> deliver;
    };
    std::deque<Posted> queue_;
    std::shared_ptr<Handlers> handlers_ = std::make_shared<Handlers>();
    engine::Registration every_frame_;
};
