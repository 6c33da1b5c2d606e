#include "app/update/update.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/engine.h"
#include "engine/log.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "shell/shell.h"

using engine::HttpResponse;

namespace {

constexpr double archive_timeout = 300;
constexpr std::size_t largest_archive = 256u << 20;

// Without a network: how often it is tried before the player is asked, and how long it rests in between.
constexpr int tries_unasked = 3;
constexpr double seconds_between_tries = 2;

std::string describe(const HttpResponse& response) {
    return response.message.empty() ? "status " + std::to_string(response.status) : response.message;
}

// A name with its folders, as part of an address.
std::string encodePath(const std::string& name) {
    std::string path = engine::encodeUrl(name);
    for (auto at = path.find("%2F"); at != path.npos; at = path.find("%2F", at)) path.replace(at, 3, "/");
    return path;
}

}  // namespace

Update::Update(Shell& shell, WebHosts hosts, Screen screen)
    : shell_(shell),
      hosts_(std::move(hosts)),
      screen_(std::move(screen)),
      platform_(shell.platform()),
      app_version_(shell.getAppVersion().value_or("")),
      player_(engine::store().text(player_key)) {}

void Update::start() {
    content_.load();
    if (shell_.isPhone()) wipeAfterAppUpdate();
    wipeFromElsewhere();
    requestVersion(true);
}

void Update::retry() {
    tries_ = 0;
    requestVersion(false);
}

// A new app brings its own content along.
void Update::wipeAfterAppUpdate() {
    auto& store = engine::store();
    const std::string last = store.text("app_version");
    if (!last.empty() && last != app_version_) content_.wipe();
    store.setText("app_version", app_version_);
}

// Its prices and rules are those of the servers there: any other refuses what the player would pay. And
// whoever looks for their hospital where nobody answers isn't sent to those servers.
void Update::wipeFromElsewhere() {
    constexpr const char* from = "content_from";
    auto& store = engine::store();
    if (store.text(from) == hosts_.chosen) return;
    content_.wipe();
    store.remove(servers_key);
    store.setText(from, hosts_.chosen);
    store.flush();
}

// --- What is the newest content, and is it for this app?

void Update::requestVersion(bool from_cdn) {
    const std::string path = "/version.manifest";
    fetch_.start({.first = from_cdn ? hosts_.cdn + path : "", .second = hosts_.web + path},
                 [this](const HttpResponse& response) {
                     if (response.ok()) return decide(response.body);
                     if (response.status == 404) return endProcess("there is no newer content");
                     const bool no_network = response.error == engine::HttpError::hostNotResolved;
                     if (!no_network || !shell_.isPhone())
                         return endProcess("no version manifest: " + describe(response));
                     if (++tries_ == tries_unasked) return screen_.offline();
                     waiting_ =
                         engine::scheduler().once(seconds_between_tries, [this] { requestVersion(false); });
                 });
}

void Update::decide(const std::string& json) {
    const auto version = VersionManifest::read(json);
    if (!version) return endProcess("failed to get version info from server.");
    // A desktop keeps to what it came with.
    if (!shell_.isPhone()) return endProcess("nothing is installed on a desktop");
    const bool ios = platform_ == "ios";
    in_review_ = ios && !version->reviewIOSbuild.empty() && version->reviewIOSbuild == shell_.getAppBuild();
    if (in_review_) return endProcess("app is being reviewed");
    if ((ios ? version->appVersionIOS : version->appVersionAndroid) != app_version_)
        return endProcess("app is being reviewed, or a old version.");
    if (version->updateVersion == content_.installed().updateVersion) return endProcess("already latest.");
    requestNotice(false);
    requestProjectManifest(*version);
}

void Update::requestNotice(bool again) {
    notice_.start({.second = hosts_.web + "/notice.json"}, [this, again](const HttpResponse& response) {
        if (response.ok()) return screen_.notice(response.body);
        if (!again) requestNotice(true);
    });
}

// --- What of it is missing here?

// An address that a document names must be one whose server proves who it is, or one of our own.
bool Update::isSafe(const std::string& address) const {
    return address.starts_with("https://") || address.starts_with(hosts_.cdn + "/") ||
           address.starts_with(hosts_.web + "/");
}

void Update::requestProjectManifest(const VersionManifest& version) {
    const std::string path = "/project.manifest";
    fetch_.start({.first = isSafe(version.remoteManifestUrl) ? version.remoteManifestUrl : hosts_.cdn + path,
                  .second = hosts_.web + path},
                 [this](const HttpResponse& response) {
                     if (response.ok()) return compare(response.body);
                     endProcess("no project manifest: " + describe(response));
                 });
}

void Update::compare(const std::string& json) {
    const auto newest = ProjectManifest::read(json);
    if (!newest) return endProcess("the project manifest can't be read");
    if (newest->updateVersion == content_.installed().updateVersion)
        return endProcess("had been updated to latest version " + newest->updateVersion.value_or(""));
    newest_ = *newest;
    newest_json_ = json;
    needed_ = changedAssets(content_.installed(), newest_, player_);
    if (needed_.empty()) return endProcess("no files in list to be download");
    for (const ManifestAsset& asset : needed_) bytes_all_ += static_cast<double>(asset.size);
    showProgress(0);
    requestNextFile();
}

// --- The archives, one after the other.

void Update::requestNextFile() {
    for (; file_ < needed_.size() && content_.has(needed_[file_]); ++file_) {
        bytes_done_ += static_cast<double>(needed_[file_].size);
    }
    showProgress(0);
    if (file_ == needed_.size()) return updateFiles(0);
    const std::string name = "/" + encodePath(needed_[file_].name);
    const std::string& named = newest_.packageUrl;
    fetch_.start({.first = (isSafe(named) ? named : hosts_.cdn + "/update") + name,
                  .second = hosts_.web + "/update" + name,
                  .timeout = archive_timeout,
                  .last_timeout = archive_timeout,
                  .size_limit = largest_archive,
                  .progress = [this](std::uint64_t received) { showProgress(received); }},
                 [this](const HttpResponse& response) {
                     const ManifestAsset& asset = needed_[file_];
                     if (!response.ok()) return endProcess("no " + asset.name + ": " + describe(response));
                     if (!content_.receive(asset, response.body)) return endProcess("download failed");
                     requestNextFile();
                 });
}

// One archive a frame. The manifest comes last, and only when all went well: otherwise the next start tries
// again.
void Update::updateFiles(std::size_t next) {
    if (next < needed_.size()) {
        if (!content_.unpack(needed_[next])) return endProcess("unpacking failed");
        waiting_ = engine::scheduler().once(0, [this, next] { updateFiles(next + 1); });
        return;
    }
    if (!content_.install(newest_json_)) return endProcess("installing failed");
    engine::store().flush();
    endProcess("update finished");
}

void Update::showProgress(std::uint64_t received) {
    const double part = bytes_all_ > 0 ? (bytes_done_ + static_cast<double>(received)) / bytes_all_ : 1;
    screen_.progress(static_cast<int>(std::clamp(part, 0.0, 1.0) * 100));
}

void Update::endProcess(const std::string& reason) {
    notice_.stop();
    engine::logInfo("execute finished: " + reason);
    screen_.ended();
}
