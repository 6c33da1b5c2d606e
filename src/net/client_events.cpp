/*
 * Keeps posted events in a queue and hands them to their handlers from a callback that the
 * scheduler runs each frame. post() notes the frame, and deliver() compares it with the present
 * one.
 */
#include "net/client_events.h"

#include <exception>
#include <string>
#include <utility>

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/log.h"

ClientEvents::ClientEvents() : every_frame_(engine::scheduler().everyFrame([this](double) { deliver(); })) {}

void ClientEvents::post(std::type_index event, std::function<void()> deliver) {
    queue_.push_back({engine::clock().frame(), event, std::move(deliver)});
}

engine::Registration ClientEvents::keep(std::type_index event, std::shared_ptr<const void> handler) {
    if (!handlers_->emplace(event, std::move(handler)).second) {
        logError("client event " + std::string(event.name()) + " has a handler already");
        return {};
    }
    // Holds the handlers weakly, since a registration may outlive this object; ending it then does
    // nothing.
    return engine::Registration([all = std::weak_ptr(handlers_), event] {
        if (const auto handlers = all.lock()) handlers->erase(event);
    });
}

void ClientEvents::deliver() {
    const auto frame = engine::clock().frame();
    // An event posted in frame 7 goes out in frame 8 at the earliest. What a handler posts
    // meanwhile bears the present frame and ends the loop, so handlers that answer each other
    // can't keep it running.
    while (!queue_.empty() && queue_.front().frame < frame) {
        // Taken out first: a handler that fails loses only its own event.
        const Posted oldest = std::move(queue_.front());
        queue_.pop_front();
        try {
            oldest.deliver();
        } catch (const std::exception& error) {
            logError("client event " + std::string(oldest.event.name()) + " failed: " + error.what());
        }
    }
}
