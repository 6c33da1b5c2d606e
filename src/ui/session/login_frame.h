#pragma once

#include <string>
#include <string_view>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"
#include "framework/value.h"

namespace engine {
class Panel;
}

// The desktop's way in: choose a server, then log in with a name and a password, or register.
class LoginFrame : public SessionModule<LoginFrame> {
 public:
    void begin(engine::Node& layer);

 private:
    void chooseServer(std::string_view name, const std::string& host);
    void loginAccount();
    void onRegister();
    void show(bool registering);
    void checkInput();
    void onSignup(const Value& answer);
    void onLogin(const Value& answer);

    engine::Handle<engine::Panel> form_;
    engine::Registration listening_;
};

// Everything but letters, digits, "_", "@" and "." as "%" and two hexadecimal digits for each byte.
std::string emailEncode(std::string_view email);
