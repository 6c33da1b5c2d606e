#include "app/scenes/login_data.h"

#include <utility>

#include "app/application.h"
#include "app/device.h"
#include "app/update/update.h"
#include "data/lang.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/store.h"
#include "framework/json.h"
#include "framework/serialize.h"
#include "framework/text.h"
#include "net/interfaces/login_scene.h"
#include "shell/shell.h"

namespace {

constexpr double records_timeout = 30;
// The record under this key is that of the server played last.
constexpr const char* last = "last";

// It may have one name for all, or one for each language. One that stands alone is for all.
std::string nameIn(const Value& name) {
    if (!name.isTable()) return name.text();
    std::string own = name[selectedLanguage()].text();
    if (own.empty()) own = name[readsChinese() ? "cn" : "en"].text();
    for (const auto& [language, other] : name) {
        if (own.empty()) own = other.text();
    }
    return own;
}

interfaces::ServerEntry entryOf(const Value& value) {
    return {value["ip"].text(), nameIn(value["name"]), nameIn(value["location"])};
}
// Nobody can play on another one.
bool isComplete(const interfaces::ServerEntry& server) {
    return !server.ip.empty() && !server.name.empty();
}

interfaces::ServerRecord recordOf(const Value& value) {
    return {value["ip"].text(), value["lv"].whole(), value["name"].text()};
}
Value valueOf(const interfaces::ServerRecord& record, const std::string& name) {
    return {{"ip", record.ip}, {"lv", record.lv}, {"name", name}};
}

// The account under which the hospitals are noted. It is asked for each time: binding an account changes it.
std::string accountKey() {
    return shell().platform() == "ios" ? shell().gameCenterOrDevice() : app().account;
}

std::string storedRecordsKey() {
    return "record_" + engine::md5(accountKey());
}

// Inside the game.
bool hasOwnServer() {
    return app().own_server_port != 0;
}

void toast(const char* text) {
    if (auto* scene = Services::get<interfaces::LoginScene>()) scene->ToastTips(text);
}

}  // namespace

// --- The list of servers

void LoginData::begin() {
    getCountryCode();
    if (const auto version = shell().getAppVersion()) app().version = *version;
    // Somebody who has written a list for others still plays in their own hospital, whatever stands there.
    constexpr int this_computer = 699560;
    const std::string own = MyApp::own_server;
    if (hasOwnServer()) servers_[own] = {own, std::string(getlang(this_computer)), ""};
    const WebHosts hosts = application().hosts();
    const std::string path = "/server_list.json";
    list_.start({.first = hosts.cdn + path, .second = hosts.web + path},
                [this](const engine::HttpResponse& response) {
                    if (!response.ok() || !parse(response.body, true)) {
                        if (const auto stored = engine::store().text(Update::servers_key); !stored.empty())
                            parse(stored, false);
                    }
                    requestRecords();
                });
    if (auto* scene = Services::get<interfaces::LoginScene>()) scene->startAnimation();
}

void LoginData::clean() {
    list_.stop();
    asking_for_records_.end();
    servers_.clear();
    of_country_.clear();
    latest_.reset();
    selected_.reset();
    records_.clear();
}

// Whether the servers of this list are on offer now. One of an earlier start may be older than the app: then
// it is of no use, but nobody has to update.
bool LoginData::parse(const std::string& json, bool is_new) {
    const Value list = parseJson(json);
    if (!list.isTable()) {
        toast("ERROR 102");
        return false;
    }
    const bool inReview = isInReview(list),
               is_whole = list["server"].isTable() && isComplete(entryOf(list["latest"]));
    if (inReview || is_whole) engine::store().setText(Update::servers_key, json);
    if (inReview) {
        ServerEntry server = entryOf(list["serverReview"]);
        if (!isComplete(server)) server = {application().settings().review_server, "vexa", "USA"};
        of_country_ = {{"USA", server}};
        servers_[server.ip] = server;
        latest_ = server;
        return true;
    }
    const Value& version = list[shell().platform() == "ios" ? "versionIOS" : "versionAndroid"];
    if (version != Value(app().version) && !hasOwnServer()) {
        auto* const scene = Services::get<interfaces::LoginScene>();
        if (scene && is_new) scene->checkVersionFailed();
        return false;
    }
    if (!is_whole) return false;
    takeServers(list["server"]);
    latest_ = entryOf(list["latest"]);
    return true;
}

// The platform's own shop plays on a server of its own before it lets a new build out.
bool LoginData::isInReview(const Value& list) const {
    if (!list["serverReview"].isTable()) return false;
    const Value version = app().version;
    if (shell().platform() != "ios") return list["versionReviewAndroid"] == version;
    const auto build = shell().getAppBuild();
    return (build && list["reviewIOSbuild"] == Value(*build)) || list["versionReviewIOS"] == version;
}

void LoginData::takeServers(const Value& groups) {
    for (const auto& [place, group] : groups) {
        if (!group["area"].isTable() || !group["list"].isTable()) continue;
        std::optional<ServerEntry> newest;
        for (const auto& [number, entry] : group["list"]) {
            const ServerEntry server = entryOf(entry);
            if (isComplete(server)) newest = servers_[server.ip] = server;
        }
        for (const auto& [number, country] : group["area"]) of_country_[country.text()] = newest;
    }
}

std::optional<LoginData::ServerEntry> LoginData::getServerByCountryCode() {
    const auto found = of_country_.find(app().country_code.empty() ? getCountryCode() : app().country_code);
    return found == of_country_.end() ? latest_ : found->second;
}

void LoginData::setServerSelected(const ServerEntry& server) {
    selected_ = server;
    if (auto* scene = Services::get<interfaces::LoginScene>()) scene->updateInfo(server);
}

// --- The account's hospitals

void LoginData::requestRecords() {
    const std::string account = accountKey();
    if (account.empty()) return suggestServer();
    // The account's id opens it: in the address, every server on the way would note it.
    const std::string url = application().hosts().web + "/vexa_request_record.cgi";
    asking_for_records_ =
        engine::http().send({.url = url, .body = stringToHex(account), .timeout = records_timeout},
                            [this](const engine::HttpResponse& response) {
                                const bool known = response.ok() && takeRecords(response.body);
                                if (known && selectPlayed()) return;
                                if (!known || !records_.contains(last)) loadStoredRecords();
                                suggestServer();
                            });
}

bool LoginData::takeRecords(const std::string& json) {
    const Value answer = parseJson(json);
    if (!answer.isTable()) return false;
    records_.clear();
    for (const auto& [key, text] : answer) {
        const Value record = unserialize(text.text());
        if (!record.isTable()) continue;
        records_[key.text()] = recordOf(record);
        records_[key.text()].name = hexToString(record["name"].text());
    }
    return true;
}

void LoginData::loadStoredRecords() {
    const std::string key = storedRecordsKey(), text = engine::store().text(key);
    if (text.empty()) return;
    const Value stored = unserialize(text);
    if (!stored.isTable()) return engine::store().remove(key);
    records_.clear();
    for (const auto& [server, record] : stored) records_[server.text()] = recordOf(record);
}

// The server played last, or another one on which the account has a hospital.
bool LoginData::selectPlayed() {
    if (const auto record = records_.find(last); record != records_.end()) {
        if (const auto server = servers_.find(record->second.ip); server != servers_.end()) {
            setServerSelected(server->second);
            return true;
        }
    }
    for (const auto& [ip, record] : records_) {
        if (const auto server = servers_.find(ip); server != servers_.end()) {
            setServerSelected(server->second);
            return true;
        }
    }
    return false;
}

void LoginData::suggestServer() {
    // The login scene waits to hear of it again.
    if (selected_) return setServerSelected(*selected_);
    if (selectPlayed()) return;
    if (hasOwnServer()) return setServerSelected(servers_[MyApp::own_server]);
    auto server = getServerByCountryCode();
    if (!server) server = latest_;
    // Without any, the login scene says so.
    if (server) return setServerSelected(*server);
    if (auto* scene = Services::get<interfaces::LoginScene>()) scene->updateInfo({});
}

void LoginData::updateRecordList(const ServerRecord& record) {
    const std::string key = storedRecordsKey(), text = engine::store().text(key);
    Value stored = text.empty() ? Value::table() : unserialize(text);
    if (stored.isTable()) {
        stored.set(record.ip, valueOf(record, record.name));
        stored.set(last, valueOf(record, record.name));
        engine::store().setText(key, serialize(stored));
        engine::store().flush();
    }
    submitRecord(record, record.ip);
    submitRecord(record, last);
}

void LoginData::submitRecord(const ServerRecord& record, const std::string& key) {
    const std::string account = accountKey();
    if (record.ip.empty() || account.empty() || application().hosts().web.empty()) return;
    const std::string json = writeJson({{"account", stringToHex(account)},
                                        {"ip", key},
                                        {"record", serialize(valueOf(record, stringToHex(record.name)))}});
    engine::http().tell({.url = application().hosts().web + "/vexa_submit_record.cgi",
                         .body = engine::encodeUrl(json),
                         .timeout = records_timeout});
}
