#include "net/server_messages.h"

#include <algorithm>
#include <exception>
#include <utility>

#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/log.h"
#include "net/schema.h"

namespace {

// Far more than a server has to say while a hospital loads: so many bytes, or some thousand short messages.
// One that never ends only wastes its own words.
constexpr std::size_t most_early = 16u << 20;

std::size_t sizeOf(const Value& message) {
    std::size_t size = most_early / 4000;
    for (const auto& [field, value] : message) size += value.bytes().size();
    return size;
}

}  // namespace

engine::Registration ServerMessages::listen(std::string_view message_name, Handler handler) {
    const std::string name(message_name);
    if (!handler) {
        logError("register " + name + " ERROR, listener mustn't be nil");
        return {};
    }
    if (messages_ && !messages_->find(name)) {
        logError("register " + name + " ERROR, the server has no such message");
        return {};
    }
    const auto kept = std::make_shared<const Handler>(std::move(handler));
    if (!handlers_->emplace(name, kept).second) {
        logError("register function ERROR, protol " + name + " has been already registered before");
        return {};
    }
    // In the next frame: whoever begins to listen may still be on the way to being ready.
    if (std::ranges::count(early_, name, &Early::name))
        delivering_ = engine::scheduler().once(0, [this] { deliverEarly(); });
    return engine::Registration([all = std::weak_ptr(handlers_), name] {
        if (const auto handlers = all.lock()) handlers->erase(name);
    });
}

bool ServerMessages::dispatch(std::string_view message_name, const Value& message, Heard heard) {
    if (delivering_) deliverEarly();
    if (handlers_->contains(message_name)) {
        call(message_name, message, std::move(heard));
        return true;
    }
    if (keeps_early_) {
        const std::size_t size = sizeOf(message);
        if (early_size_ + size > most_early) return false;
        early_size_ += size;
        early_.push_back({std::string(message_name), message, std::move(heard)});
    } else {
        logInfo("protocol is not registered " + std::string(message_name));
    }
    return false;
}

void ServerMessages::everybodyListens() {
    deliverEarly();
    keeps_early_ = false;
    for (const Early& early : std::exchange(early_, {})) logInfo("protocol is not registered " + early.name);
}

// In the order in which they came. A handler may lead to others, so each search begins anew.
void ServerMessages::deliverEarly() {
    delivering_.end();
    const auto next = [this] {
        return std::ranges::find_if(early_,
                                    [this](const Early& one) { return handlers_->contains(one.name); });
    };
    for (auto heard = next(); heard != early_.end(); heard = next()) {
        const Early early = std::move(*heard);
        early_.erase(heard);
        early_size_ -= sizeOf(early.message);
        call(early.name, early.message, early.heard);
    }
}

void ServerMessages::call(std::string_view message_name, const Value& message, Heard heard) {
    const auto found = handlers_->find(message_name);
    // Held while it runs: a handler may end its own registration.
    const auto handler = found->second;
    heard_ = std::move(heard);
    try {
        (*handler)(message);
    } catch (const std::exception& error) {
        logError(std::string(message_name) + " failed: " + error.what());
    }
    if (heard_) std::exchange(heard_, {})(false);
}

std::function<void()> ServerMessages::whenSeen() {
    if (!heard_) return [] {};
    heard_(true);
    return [heard = std::exchange(heard_, {})] { heard(false); };
}
