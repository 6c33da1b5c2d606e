/*
 * Routes a server message by its name to the handler kept for it. Registering puts the handler
 * into a shared table and gives back the object that takes it out again; dispatching looks the
 * name up and calls what it finds. The answer of DispatchByName tells only whether there was a
 * handler, so it is true even when that handler threw.
 */
#include "net/protoagent.h"

#include <exception>
#include <utility>

#include "framework/log.h"
#include "net/schema.h"

engine::Registration protoagent::RegisterCallbackByName(std::string_view message_name, Handler handler) {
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
    // A refusal gives back an empty registration, so dropping it leaves the first handler in
    // place.
    if (!handlers_->emplace(name, kept).second) {
        logError("register function ERROR, protol " + name + " has been already registered before");
        return {};
    }
    return engine::Registration([all = std::weak_ptr(handlers_), name] {
        if (const auto handlers = all.lock()) handlers->erase(name);
    });
}

bool protoagent::DispatchByName(std::string_view message_name, const Value& message) {
    const auto found = handlers_->find(message_name);
    if (found == handlers_->end()) {
        logInfo("protocol is not registered " + std::string(message_name));
        return false;
    }
    // Held while it runs: a handler may end its own registration.
    const auto handler = found->second;
    try {
        (*handler)(message);
    } catch (const std::exception& error) {
        logError(std::string(message_name) + " failed: " + error.what());
    }
    return true;
}
