#include "net/message_handler.h"

engine::Registration MessageHandler::keep(int event_id, std::shared_ptr<const void> handler) {
    if (!handlers_->emplace(event_id, std::move(handler)).second) return {};
    return engine::Registration([all = std::weak_ptr(handlers_), event_id] {
        if (const auto handlers = all.lock()) handlers->erase(event_id);
    });
}

void MessageHandler::update() {
    if (queue_.empty()) return;
    // Taken out first: a handler that fails loses only its own event.
    const auto deliver = std::move(queue_.front());
    queue_.pop_front();
    deliver();
}
