/*
 * Holds client events back until a later frame: post queues each with the frame it was posted in,
 * and a callback run every frame hands over, oldest first, those of earlier frames. An event
 * posted by a handler therefore waits for a later frame, which also lets the loop in deliver end.
 * The table that keep fills stands apart from this queue and allows one handler for an event id.
 */
#include "net/message_handler.h"

#include <exception>
#include <string>
#include <utility>

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/log.h"

MessageHandler::MessageHandler()
    : every_frame_(engine::scheduler().everyFrame([this](double) { deliver(); })) {}

void MessageHandler::post(int event_id, std::function<void()> deliver) {
    queue_.push_back({engine::clock().frame(), event_id, std::move(deliver)});
}

engine::Registration MessageHandler::keep(int event_id, std::shared_ptr<const void> handler) {
    if (!handlers_->emplace(event_id, std::move(handler)).second) {
        logError("client event " + std::to_string(event_id) + " has a handler already");
        return {};
    }
    // The table is held weakly, so a registration that outlives this object finds nothing to
    // erase.
    return engine::Registration([all = std::weak_ptr(handlers_), event_id] {
        if (const auto handlers = all.lock()) handlers->erase(event_id);
    });
}

void MessageHandler::deliver() {
    const auto frame = engine::clock().frame();
    while (!queue_.empty() && queue_.front().frame < frame) {
        // Taken out first: a handler that fails loses only its own event.
        const Posted oldest = std::move(queue_.front());
        queue_.pop_front();
        try {
            oldest.deliver();
        } catch (const std::exception& error) {
            logError("client event " + std::to_string(oldest.event_id) + " failed: " + error.what());
        }
    }
}
