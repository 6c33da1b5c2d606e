#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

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
    bool isPhone() const {
        const std::string name = platform();
        return name == "android" || name == "ios";
    }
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
    virtual Answer getGameCenterId() = 0;
    virtual Answer getVendorId() = 0;
    // The first of the two that there is, or an empty text.
    std::string gameCenterOrDevice() {
        const Answer account = getGameCenterId();
        return account && !account->empty() ? *account : getVendorId().value_or("");
    }

    // Tells, a little later, whether any network can be reached.
    virtual engine::Registration checkNetWork(std::function<void(bool reachable)> done) = 0;

    // --- Logging in, by the shop that the game came from. Who has logged in is told by the signals below, a
    // little later and sometimes without having been asked.

    // An account for a guest, which nobody can guess. A device always gives the same one: a guest who logs
    // out finds the hospital again.
    virtual Answer loginGuest() = 0;
    virtual Answer getMAC() = 0;
    // WeChat, with the token of the last login, if there was one. On a phone it can take a moment until
    // WeChat is there: whenStoreIsReady calls back then.
    virtual void loginToWeChat(const std::string& refresh_token) = 0;
    virtual engine::Registration whenStoreIsReady(std::function<void()> ready) = 0;
    // The shop "ysdk" logs in with WeChat or with QQ; false when that app is not on the device. It also
    // remembers who is logged in.
    enum class With { WeChat = 1, QQ = 2 };
    virtual bool login(With app) = 0;
    virtual Answer getLoginInfo() = 0;
    // The shop "quicksdk" has screens of its own. It begins once it knows that the game listens.
    virtual void setLoginCallback() = 0;
    virtual void login() = 0;
    // Both shops.
    virtual void loginOut() = 0;

    // The fields of a login are joined by "$$$$", those of "quicksdk" by "$".
    engine::Signal<const std::string&> onWeChatLogin;
    engine::Signal<const std::string&> onStoreSdkLogin;
    // Empty: nobody is logged in.
    engine::Signal<const std::string&> onAggregatorLogin;
    engine::Signal<const std::string&> onAggregatorSwitch;
    engine::Signal<> onAggregatorLogout;

    // --- Leaving the game, and its page in the platform's own shop.

    // The shop asks the player itself.
    virtual bool isShowExitDialog() = 0;
    virtual void exitApp() = 0;
    virtual void openStorePage() = 0;
    // The platform's own pages: where players rate the game, the game's page in the social network, and what
    // the shop "quicksdk" has the player agree to.
    virtual void sayGood() = 0;
    virtual void gotoFb() = 0;
    enum class Policy { agreement = 1, privacy = 2 };
    virtual void showPolicy(Policy policy) = 0;
    // Asks the player for what the game needs on this device.
    virtual void askForPermission() = 0;

    // The player has read a message of the shop "ysdk".
    virtual void setMsgState() = 0;

    // --- Friends in the platform's social network. A device without one refuses, and there is nobody.

    struct Friend {
        std::string id, name, picture;
    };
    enum class Friends { to_invite = 1, playing };
    using FriendsFound = std::function<void(std::vector<Friend>)>;
    virtual std::optional<engine::Registration> getInvitedFriend(Friends which, FriendsFound found) = 0;
    // Writes to those with these ids, and tells whether that went out.
    virtual engine::Registration fbGameRequest(const std::string& ids, const std::string& title,
                                               const std::string& text,
                                               std::function<void(bool went_out)> done) = 0;
    // The player had to log in there first, and is this one.
    engine::Signal<const Friend&> onFbLogin;

    // What the platform is told: the language for its notices, the player, and moments of the game for its
    // statistics.
    virtual void setPushTagAndAlias(const std::string& server, const std::string& language) = 0;
    virtual void setUserInfo(const std::string& player, int is_new) = 0;
    virtual void logEvent(int kind, const std::string& json) = 0;
    // Of coins and gems, why they came (above 0) or went; of things, how many were used; and what is left.
    virtual void currencyChanged(const std::string& reason, const std::string& currency, std::int64_t by,
                                 std::int64_t now) = 0;
    virtual void itemUsed(const std::string& item, const std::string& name, std::int64_t used,
                          std::int64_t now) = 0;
    virtual void itemBought(const std::string& item, const std::string& name, int number, int price,
                            const std::string& currency, const std::string& reason) = 0;

    // What the platform tells: messages for the player, each a flag and a text with "$$$$" between them, and
    // lines of its own log.
    engine::Signal<const std::string&> messages;
    engine::Signal<const std::string&> logLines;
};
