#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/registration.h"
#include "engine/signal.h"

// The device that the game runs on, and the shop that the game came from. A phone build brings its own class;
// shell/desktop.h stands in for every device.
class Shell {
 public:
    // Nothing where the device refuses, or has no such thing: whoever asked keeps what it had.
    using Answer = std::optional<std::string>;

    virtual ~Shell() = default;

    // The platform's own word: android, ios, windows, mac or steam.
    virtual std::string platform() const = 0;
    // The shop's name: demo, offical, ysdk, quicksdk and others.
    virtual Answer getChannel() = 0;

    // The game as it was built: 1.2 is a version, 1.2.3 a build.
    virtual Answer getAppVersion() = 0;
    virtual Answer getAppBuild() = 0;

    // The device: who made it (huawei), which model it is (iPhone10,3), and where it was sold (CN).
    virtual Answer manufacturer() = 0;
    virtual Answer deviceName() = 0;
    virtual Answer getCountryCode() = 0;
    // The language that the device speaks, by a code of its own.
    virtual std::string language() = 0;

    // Who plays on it: the account of the platform's game centre or shop, and the device's own id.
    virtual Answer GetGCID() = 0;
    virtual Answer GetIDFV() = 0;

    // Tells, a little later, whether any network can be reached.
    virtual engine::Registration checkNetWork(std::function<void(bool reachable)> done) = 0;

    // What the platform is told: the language for its notices, the player, and moments of the game for its
    // statistics.
    virtual void setPushTagAndAlias(const std::string& server, const std::string& language) = 0;
    virtual void setUserInfo(const std::string& player, int level) = 0;
    virtual void logEvent(int kind, const std::string& json) = 0;

    // What the platform tells: messages for the player, each a flag and a text with "$$$$" between them, and
    // lines of its own log.
    engine::Signal<const std::string&> messages;
    engine::Signal<const std::string&> logLines;
};
