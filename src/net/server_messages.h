#pragma once

#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/registration.h"
#include "framework/session.h"
#include "framework/value.h"

class Schema;

// Hands each message of the game server to the one handler that a feature registered for its name:
//
//     listening_ = ServerMessages::getInstance().listen(*this, {{"get_worker_resp", &Builders::onWorker},
//                                                               {"add_worker_resp",
//                                                               &Builders::onAddWorker}});
//
// Nested records arrive as table-literal text. While a hospital loads, its features begin to listen one after
// the other: what the server says meanwhile waits for them. Later a message that nobody hears is lost.
class ServerMessages : public SessionModule<ServerMessages> {
 public:
    using Handler = std::function<void(const Value& message)>;

    // What the server may say: a handler for anything else is logged, since it would wait for ever.
    void setMessages(const Schema& messages) { messages_ = &messages; }

    // The first handler of a name wins; a second one is logged and never called. Keep what you get back as a
    // member: the handler ends with it.
    engine::Registration listen(std::string_view message_name, Handler handler);
    // The same for several messages that one object hears: all of them end together.
    template <class Object>
    engine::Registration listen(
        Object& object,
        std::initializer_list<std::pair<std::string_view, void (Object::*)(const Value& message)>> handlers) {
        auto all = std::make_shared<std::vector<engine::Registration>>();
        for (const auto& [name, handler] : handlers) {
            all->push_back(
                listen(name, [&object, handler](const Value& message) { (object.*handler)(message); }));
        }
        return engine::Registration([all] { all->clear(); });
    }

    // From the connection on, until the hospital runs and everybody listens who ever will.
    void keepEarlyMessages() { keeps_early_ = true; }
    void everybodyListens();

    // Tells the server that a message was heard: it isn't told again. Or that it waits until the player has
    // time for it.
    using Heard = std::function<void(bool waits)>;
    // Calls the handler of a message, and then `heard`; false when there is none. An error in it is logged
    // and goes no further.
    bool dispatch(std::string_view message_name, const Value& message, Heard heard = {});
    // For whoever hears a message now and shows it later: to be called then. Should the connection be lost
    // before that, it comes again with the next one.
    std::function<void()> whenSeen();

 private:
    using Handlers = std::map<std::string, std::shared_ptr<const Handler>, std::less<>>;
    struct Early {
        std::string name;
        Value message;
        Heard heard;
    };
    void deliverEarly();
    void call(std::string_view message_name, const Value& message, Heard heard);

    const Schema* messages_ = nullptr;
    std::shared_ptr<Handlers> handlers_ = std::make_shared<Handlers>();
    bool keeps_early_ = false;
    std::vector<Early> early_;
    std::size_t early_size_ = 0;
    // Of the message whose handler runs.
    Heard heard_;
    engine::Registration delivering_;
};
