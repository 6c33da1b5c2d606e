/*
 * Signs the player in by the way that the build's channel offers: as a guest, through WeChat,
 * through a store or through an aggregator of shops. begin picks the way; answers from the shell
 * arrive later as text, are split into fields and written to app(), and then the screen is told.
 * Guest and WeChat logins are also stored, so that the next start can repeat them. The
 * aggregator's account is a separate record that goes on listening during play, where a change of
 * player reloads the game.
 */
#include "app/scenes/channel_login.h"

#include <array>
#include <map>
#include <string_view>
#include <utility>

#include "app/app.h"
#include "app/server_link.h"
#include "app/stored_login.h"
#include "app/views/privacy_view.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "engine/engine.h"

namespace {

constexpr int no_WeChat = 606625, no_qq = 606626, guest = 606624;

// The first four fields; those that are missing are empty.
std::array<std::string, 4> fieldsOf(std::string_view text, std::string_view separator) {
    std::array<std::string, 4> fields;
    for (std::string& field : fields) {
        // Without a separator the rest of the text is the field: "a$b" split at "$" gives "a", "b"
        // and two empty ones. Clamping to the size keeps remove_prefix within the text.
        const auto end = std::min(text.find(separator), text.size());
        field = text.substr(0, end);
        text.remove_prefix(std::min(end + separator.size(), text.size()));
    }
    return fields;
}

bool isApple() {
    return shell().platform() == "ios";
}

std::string idOfDevice() {
    return (isApple() ? shell().getVendorId() : shell().getMAC()).value_or("");
}

// Comes before the screen is told or the game reloads, since both go by what app() holds.
void setPlayer(std::string account, std::string nickname, std::string picture, std::string device,
               std::string channel) {
    app().account = std::move(account);
    app().nickname = std::move(nickname);
    app().picture = std::move(picture);
    app().mac = std::move(device);
    app().login_channel = std::move(channel);
}

// On the first start, the window with the privacy policy comes before the device's own questions.
void askForConsent() {
    // Until the policy is accepted, its window is shown and the device's permissions are not asked
    // for here.
    if (!PrivacyView::accepted()) return PrivacyView::getInstance().show();
    shell().askForPermission();
}

bool isInHospital() {
    return ServerLink::getInstance().connected();
}

// The connection was lost on purpose: the game reloads without a word, as whoever plays now.
void reload() {
    ServerLink::getInstance().netBroken();
}

}  // namespace

ChannelLogin::ChannelLogin(Screen screen) : screen_(std::move(screen)) {
    // The handlers point to this object, so their listeners are kept in its own list.
    listening_.push_back(
        shell().onWeChatLogin.listen([this](const std::string& text) { onWeChatLogin(text); }));
    listening_.push_back(
        shell().onStoreSdkLogin.listen([this](const std::string& text) { onStoreSdkLogin(text); }));
}

void ChannelLogin::begin() {
    if (app().channel == "offical") return beginOfficial();
    if (app().channel == "ysdk") return beginStore();
    if (app().channel == "quicksdk") return beginAggregator();
    const auto last = StoredLogin::load();
    // On other channels, a guest who played before goes straight in; anybody else gets the choice.
    last.kind == "guest" && !last.account.empty() ? loginGuest() : screen_.choice();
}

void ChannelLogin::beginOfficial() {
    const auto last = StoredLogin::load();
    if (last.kind == "guest" && !last.account.empty()) {
        loginGuest();
    } else {
        // It stays while WeChat answers, and if WeChat never does.
        screen_.choice();
        // A stored WeChat login is tried again by itself, with the choice still on the screen.
        // Apart from Apple devices, that waits until the shell reports the store ready.
        if (last.kind == "wx" && !last.account.empty()) {
            if (isApple()) {
                loginChannel();
            } else {
                listening_.push_back(shell().whenStoreIsReady([this] { loginChannel(); }));
            }
        }
    }
    if (!isApple()) askForConsent();
}

void ChannelLogin::beginStore() {
    askForConsent();
    // A login that the store still has goes the same way as a fresh answer. With no information
    // the status is not "1", and the choice appears.
    onStoreSdkLogin(shell().getLoginInfo().value_or(""));
}

void ChannelLogin::beginAggregator() {
    screen_.choice();
    // Listening starts before the callback is set, so an answer that comes at once is heard. The
    // same listener brings back the choice after a logout.
    listening_.push_back(app().record<AggregatorAccount>().changed.listen(
        [this](bool logged_in) { logged_in ? screen_.signed_in(app().nickname) : screen_.choice(); }));
    shell().setLoginCallback();
    shell().askForPermission();
}

void ChannelLogin::loginGuest() {
    // The stored account comes first, so that a returning player gets the same one; then the
    // device's shell is asked. If that gives nothing either, the screen stays as it is.
    std::string account = StoredLogin::load().account;
    if (account.empty()) account = (isApple() ? shell().getVendorId() : shell().loginGuest()).value_or("");
    if (account.empty()) return;
    setPlayer(account, isApple() ? std::string(getlang(guest)) : "", "", account, "guest");
    // Stored as a guest, which lets begin skip the choice next time.
    StoredLogin{account, "guest"}.save();
    screen_.signed_in("");
}

void ChannelLogin::loginChannel(Shell::With with) {
    if (app().channel == "quicksdk") return shell().login();
    // The token was saved by onWeChatLogin after an earlier login. The answer comes back there,
    // not from this call.
    if (app().channel != "ysdk") return shell().loginToWeChat(StoredLogin::load().refresh_token);
    // Here the call itself tells whether the login could begin; if not, the player reads which app
    // is the matter. `with` counts on this channel alone.
    if (shell().login(with)) return;
    toast(with == Shell::With::WeChat ? no_WeChat : no_qq);
}

void ChannelLogin::onWeChatLogin(const std::string& text) {
    const auto [token, account, name, picture] = fieldsOf(text, "$$$$");
    // No account means no login: the stored one and the screen are left alone.
    if (account.empty()) return;
    setPlayer(account, name, picture, idOfDevice(), "wx");
    // Saved with its token, which the next loginToWeChat hands back.
    StoredLogin{account, "wx", token}.save();
    screen_.signed_in(name);
}

// The shop itself remembers the login.
void ChannelLogin::onStoreSdkLogin(const std::string& text) {
    const auto [status, account, name, picture] = fieldsOf(text, "$$$$");
    // Both are needed, a status of "1" and an account; otherwise the player chooses again.
    if (status != "1" || account.empty()) return screen_.choice();
    setPlayer(account, name, picture, idOfDevice(), "ysdk");
    screen_.signed_in(name);
}

void ChannelLogin::logOut() {
    // This shop tells when it is done.
    if (app().channel == "quicksdk") return shell().loginOut();
    if (app().channel == "ysdk") {
        shell().loginOut();
    } else {
        // Overwrites the stored login with a blank one; otherwise the next start would sign the
        // same player in again.
        StoredLogin().save();
    }
    screen_.choice();
}

// --- quicksdk

AggregatorAccount::AggregatorAccount() {
    // Takes signals with and without text alike, and keeps each listener with the record.
    const auto on = [this](auto& signal, auto handler) { listening_.push_back(signal.listen(handler)); };
    on(shell().onAggregatorLogin, [this](const std::string& text) { onAggregatorLogin(text); });
    on(shell().onAggregatorSwitch, [this](const std::string& text) { onAggregatorSwitch(text); });
    on(shell().onAggregatorLogout, [this] { onAggregatorLogout(); });
}

void AggregatorAccount::onAggregatorLogin(const std::string& text) {
    // An empty answer is a login that did not come about, and the player already in app() stays.
    if (text.empty()) return changed(false);
    const auto [account, name, device, code] = fieldsOf(text, "$");
    setPlayer(account, name, "", device, shopName(code));
    // During play the game must load the new player's hospital; before it, the signal lets the
    // login screen go on, which reads the nickname set just above.
    isInHospital() ? reload() : changed(true);
}

void AggregatorAccount::onAggregatorSwitch(const std::string& text) {
    const auto [account, name, device, channel] = fieldsOf(text, "$");
    setPlayer(account, name, "", device, channel);
    if (isInHospital()) reload();
}

void AggregatorAccount::onAggregatorLogout() {
    // In play a new login is asked for at once, and its answer reaches onAggregatorLogin, which
    // reloads. Outside, the login screen takes over.
    isInHospital() ? shell().login() : changed(false);
}

std::string shopName(const std::string& code) {
    // Codes are compared as text, and several may lead to one shop. The names go into
    // login_channel as they stand, so their spelling matters.
    static const std::map<std::string_view, std::string_view> shops = {
        {"9", "UC"},
        {"12", "360"},
        {"14", "百度"},
        {"15", "小米"},
        {"17", "vivo"},
        {"23", "OPPO"},
        {"24", "华为"},
        {"4", "当乐"},
        {"6", "应用汇"},
        {"11", "豌豆荚"},
        {"16", "拇指玩"},
        {"19", "木蚂蚁"},
        {"21", "爱游戏"},
        {"26", "金立"},
        {"70", "魅族"},
        {"20", "悠悠村"},
        {"18", "3G"},
        {"10", "安智"},
        {"7", "优酷"},
        {"5", "PPTV"},
        {"3", "37玩"},
        {"22", "益玩"},
        {"27", "4399"},
        {"28", "搜狗"},
        {"29", "联想"},
        {"44", "海马"},
        {"33", "爱奇艺"},
        {"91", "安趣"},
        {"92", "易娱"},
        {"93", "玉米"},
        {"121", "九玩"},
        {"140", "啪啪游戏大厅"},
        {"409", "葫芦侠"},
        {"43", "酷派"},
        {"77", "迅雷"},
        {"298", "迅雷"},
        {"51", "果盘"},
        {"52", "果盘"},
        // The blank belongs to it: the server knows it so.
        {"53", "联通小沃 "},
        {"54", "乐盟"},
        {"67", "机锋"},
        {"74", "XY助手"},
        {"39", "XY助手"},
        {"81", "iTools Android"},
        {"95", "卓易"},
    };
    const auto found = shops.find(code);
    // A code that is not in the table gets the aggregator's own name, so the channel is never
    // empty.
    return std::string(found == shops.end() ? "quicksdk" : found->second);
}
