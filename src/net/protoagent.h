#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/registration.h"
#include "framework/session.h"
#include "framework/value.h"

// Hands each message of the game server to the one handler that a feature registered for its name:
//
//     build_info_ = protoagent::getInstance().RegisterCallbackByName(
//         "build_info_resp", [this](const Value& message) { load(unserialize(message["rs"])); });
//
// Nested records arrive as table-literal text. A message that comes before its handler is lost.
class protoagent : public SessionModule<protoagent> {
 public:
    using Handler = std::function<void(const Value& message)>;

    // The first handler of a name wins; a second one is logged and never called. Keep what you get back as a
    // member: the handler ends with it.
    engine::Registration RegisterCallbackByName(std::string_view message_name, Handler handler);

    // Calls the handler of a message; false when there is none. An error in it is logged and goes no further.
    bool DispatchByName(std::string_view message_name, const Value& message);

 private:
    using Handlers = std::map<std::string, std::shared_ptr<const Handler>, std::less<>>;
    std::shared_ptr<Handlers> handlers_ = std::make_shared<Handlers>();
};
