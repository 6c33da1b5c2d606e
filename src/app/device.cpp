/*
 * Answers the game's questions about the device by asking shell(), and chooses by platform where
 * the answer comes from. readBuild has to run before makerOfPhone, which reads the build number
 * that it leaves in app(). getCountryCode also stores its answer in app().
 */
#include "app/device.h"

#include <algorithm>
#include <cctype>

#include "app/app.h"
#include "app/stored_login.h"
#include "engine/engine.h"
#include "framework/log.h"
#include "framework/text.h"
#include "shell/shell.h"

namespace {

constexpr std::string_view with_notch[] = {
    "iPhone10,3", "iPhone10,6", "iPhone11,2", "iPhone11,4", "iPhone11,6", "iPhone11,8",
    "iPhone12,1", "iPhone12,3", "iPhone12,5", "iPhone13,1", "iPhone13,2", "iPhone13,3",
    "iPhone13,4", "iPhone14,2", "iPhone14,3", "iPhone14,4", "iPhone14,5", "iPhone14,6",
    "iPhone14,7", "iPhone14,8", "iPhone15,2", "iPhone15,3",
};

std::string accountOfApple() {
    // The account in use comes first, then the stored one, and only without both does the platform
    // answer.
    if (!app().account.empty()) return app().account;
    if (const auto stored = StoredLogin::load().account; !stored.empty()) return stored;
    return shell().gameCenterOrDevice();
}

}  // namespace

void readBuild() {
    const bool ios = shell().platform() == "ios";
    app().channel = ios ? "offical" : shell().getChannel().value_or("ysdk");
    app().version = shell().getAppVersion().value_or("");
    app().build_number = shell().getAppBuild().value_or("");
    // There it is written with dots, and compared as a number.
    if (ios) std::erase(app().build_number, '.');
}

std::string getDeviceID() {
    const std::string platform = shell().platform();
    if (platform == "ios" || platform == "mac") return accountOfApple();
    if (platform == "android") return StoredLogin::load().account;
    if (platform == "steam") return shell().getGameCenterId().value_or("");
    return platform == "windows" ? app().PC_ACCOUNT_FROM_DEVICES : "";
}

std::string getCountryCode() {
    const std::string platform = shell().platform();
    if (shell().isPhone()) {
        const auto code = shell().getCountryCode();
        // A failure leaves app().country_code as it was.
        if (!code) {
            logInfo("error: get country_code failed ");
            return {};
        }
        return app().country_code = *code;
    }
    if (platform == "steam") return app().country_code = "HK";
    return app().country_code = app().PC_ACCOUNT_FROM_DEVICES.empty() ? "US" : "CN";
}

bool hasNotch() {
    if (shell().platform() != "ios") return false;
    const auto model = shell().deviceName();
    // Only a model in the list, letter for letter, counts as one with a notch.
    return model && std::ranges::find(with_notch, *model) != std::end(with_notch);
}

float notchWidth() {
    return hasNotch() ? 38 : 0;
}

std::optional<std::string> makerOfPhone(std::string_view login_channel) {
    // Build 10 still gives no maker, 11 does; a build that is no number counts as 0.
    if (login_channel != "华为" || toNumber(app().build_number).value_or(0) <= 10) return std::nullopt;
    std::string maker = shell().manufacturer().value_or("");
    // tolower is undefined for most negative values, hence the unsigned char.
    std::ranges::transform(maker, maker.begin(), [](unsigned char c) { return std::tolower(c); });
    return maker;
}
