#include "net/message_handler.h"

#include <exception>
#include <string>

#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/log.h"

MessageHandler::MessageHandler()
    : every_frame_(engine::scheduler().everyFrame([this](double) { deliverOldest(); })) {}

engine::Registration MessageHandler::keep(int event_id, std::shared_ptr<const void> handler) {
    if (!handlers_->emplace(event_id, std::move(handler)).second) return {};
    return engine::Registration([all = std::weak_ptr(handlers_), event_id] {
        if (const auto handlers = all.lock()) handlers->erase(event_id);
    });
}

void MessageHandler::deliverOldest() {
    if (queue_.empty()) return;
    // Taken out first: a handler that fails loses only its own event.
    const Posted oldest = std::move(queue_.front());
    queue_.pop_front();
    try {
        oldest.deliver();
    } catch (const std::exception& error) {
        logError("client event " + std::to_string(oldest.event_id) + " failed: " + error.what());
    }
}
