/*
 * Implements Shell on top of a plain struct of values. Simple questions return a field at once,
 * logins by signal go through tell, and questions with a callback are answered by way of the
 * scheduler. The settings are public and read anew at each call, so they can be changed while the
 * program runs. Calls that would lead out of the game are counted or do nothing.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "shell/shell.h"

// Stands in for any device: what it answers is settings, and an answer that is taken away is a refusal. Tests
// let it speak through its signals.
class DesktopShell : public Shell {
 public:
    // A field of type Answer without a default is unset, and its getter then returns nothing.
    struct Answers {
        std::string platform = "android";
        Answer channel = "demo";
        Answer version = "1.0";
        Answer build = "1";
        Answer manufacturer = "desktop";
        Answer device;
        Answer country = "CN";
        Answer gameCenterId;
        Answer vendorId;
        std::string language = "cn";
        bool network = true;

        // Who logs in, as the signals tell it.
        Answer guest;
        // getMAC returns this directly; no signal carries it.
        Answer mac;
        Answer weChat;
        // Decides whether login(With) succeeds. getLoginInfo returns it only while the stored flag
        // is set.
        Answer store;
        Answer aggregator;
        bool asks_before_exit = false;

        // Nothing: there is no social network.
        std::optional<std::vector<Friend>> friends;
    };

    explicit DesktopShell(Answers answers) : answers(std::move(answers)) {}

    std::string platform() const override { return answers.platform; }
    Answer getChannel() override { return answers.channel; }
    Answer getAppVersion() override { return answers.version; }
    Answer getAppBuild() override { return answers.build; }
    Answer manufacturer() override { return answers.manufacturer; }
    Answer deviceName() override { return answers.device; }
    Answer getCountryCode() override { return answers.country; }
    std::string language() override { return answers.language; }
    Answer getGameCenterId() override { return answers.gameCenterId; }
    Answer getVendorId() override { return answers.vendorId; }
    engine::Registration checkNetWork(std::function<void(bool reachable)> done) override;

    Answer loginGuest() override { return answers.guest; }
    Answer getMAC() override { return answers.mac; }
    // Without an account in the settings tell schedules nothing, so the caller hears neither
    // success nor failure.
    void loginToWeChat(const std::string&) override { tell(onWeChatLogin, answers.weChat); }
    engine::Registration whenStoreIsReady(std::function<void()> ready) override;
    // Which app is asked for makes no difference here. True means that onStoreSdkLogin has been
    // scheduled, not that it has been raised.
    bool login(With app) override;
    Answer getLoginInfo() override;
    // value_or gives tell a text even when no aggregator is set, so this signal is scheduled in
    // either case, unlike the one for WeChat.
    void setLoginCallback() override { tell(onAggregatorLogin, answers.aggregator.value_or("")); }
    void login() override { tell(onAggregatorLogin, answers.aggregator.value_or("")); }
    void loginOut() override;

    bool isShowExitDialog() override { return answers.asks_before_exit; }
    void exitApp() override;
    void openStorePage() override { ++store_pages_opened; }
    void setMsgState() override { ++messages_read; }
    // A desktop has none of these.
    void sayGood() override {}
    void gotoFb() override {}
    void showPolicy(Policy) override {}
    void askForPermission() override {}

    // Nothing is returned, and `found` is not called, when the settings have no friends; an empty
    // list is still an answer.
    std::optional<engine::Registration> getInvitedFriend(Friends which, FriendsFound found) override;
    engine::Registration fbGameRequest(const std::string& ids, const std::string& title,
                                       const std::string& text,
                                       std::function<void(bool went_out)> done) override;

    // A desktop has nobody to tell.
    void setPushTagAndAlias(const std::string&, const std::string&) override {}
    void setUserInfo(const std::string&, int) override {}
    void logEvent(int, const std::string&) override {}
    void currencyChanged(const std::string&, const std::string&, std::int64_t, std::int64_t) override {}
    void itemUsed(const std::string&, const std::string&, std::int64_t, std::int64_t) override {}
    void itemBought(const std::string&, const std::string&, int, int, const std::string&,
                    const std::string&) override {}

    Answers answers;
    // Grows by one with each openStorePage, which has no other effect here.
    int store_pages_opened = 0;
    int messages_read = 0;

 private:
    void tell(engine::Signal<const std::string&>& signal, const Answer& text);

    // One place for both tell and loginOut: a later announcement replaces the registration of the
    // one before.
    engine::Registration telling_;
};
