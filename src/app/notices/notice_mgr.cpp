/*
 * Fetches announcements from the web server, keeps the latest of each kind and opens them one at a
 * time. Answers only fill notices_ through getData; the timer that begin starts calls checkNotice,
 * which chooses what to show. show notes the kind in unread_ until closed clears it. begin has to
 * come before setServer, since without the web address request does nothing.
 */
#include "app/notices/notice_mgr.h"

#include "app/app.h"
#include "app/notices/notice_view.h"
#include "app/views/greetings.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "framework/log.h"

namespace {

constexpr double seconds_between_checks = 5;
constexpr std::size_t largest_document = 64 << 10;

// Under which the device remembers the version that it has shown last.
const std::pair<NoticeMgr::Kind, const char*> shown_once[] = {
    {NoticeMgr::notice, "pelmora-game_NoticeVersion"},
    {NoticeMgr::all_server_notice, "pelmora-game_ASNVVersion"},
    {NoticeMgr::server_notice, "pelmora-game_SNVVersion"},
};

}  // namespace

void NoticeMgr::begin(const std::string& web, const std::string& name) {
    web_ = web;
    name_ = name;
    request(notice, "notice");
    request(all_server_notice, "server_notice");
    // While the servers are closed, nobody gets further than the login.
    request(maintain, "maintain");
    checking_ = engine::scheduler().every(seconds_between_checks, [this] { checkNotice(); });
}

void NoticeMgr::setServer() {
    // Who has waited for the servers is in now, and needn't read over their hospital that they are closed.
    if (popup_ && unread_ == maintain) popup_->remove();
    // Dropped before asking again, so that checkNotice can't bring back the old one meanwhile. If
    // unread_ still names it, the next check clears that too.
    notices_.erase(maintain);
    // A server without a number of its own asks for server_notice_300.
    if (app().server_id == 0) app().server_id = shared_notices;
    request(server_notice, "server_notice_" + std::to_string(app().server_id));
    request(maintain, "maintain");
}

void NoticeMgr::request(Kind kind, const std::string& document) {
    if (web_.empty()) return;
    const std::string url = web_ + "/vexa_notice/" + document + ".json";
    // One place for each kind: a new request replaces the earlier one of its kind and leaves the
    // others alone.
    asking_[kind] = engine::http().send(
        {.url = url, .sizeLimit = largest_document}, [this, kind, url](const engine::HttpResponse& answer) {
            if (answer.ok()) return getData(answer.body, kind);
            // Taken down: it's over. A server that only fails to answer hasn't said so.
            constexpr int not_found = 404, gone = 410;
            if (answer.status == not_found || answer.status == gone) notices_.erase(kind);
            logInfo("no notice from " + url + ": " +
                    (answer.message.empty() ? std::to_string(answer.status) : answer.message));
        });
}

void NoticeMgr::getData(const std::string& body, Kind kind) {
    const auto document = NoticeDocument::read(body);
    // What an earlier answer brought stays in notices_.
    if (!document) return logError("notice " + std::to_string(kind) + " can't be shown");
    notices_[kind] = *document;
}

const NoticeDocument* NoticeMgr::find(Kind kind) const {
    const auto found = notices_.find(kind);
    return found == notices_.end() ? nullptr : &found->second;
}

void NoticeMgr::checkNotice() {
    if (isShowIng() || !app().cur_scene) return;
    const auto isOn = [this](Kind kind) {
        const auto* const document = find(kind);
        return document && document->is_on;
    };
    // A notice that went away with its scene comes first, even before maintenance. Its version is
    // already stored by now, so the loop below would pass it over.
    if (unread_ && isOn(*unread_)) return show(*unread_);
    unread_.reset();
    if (isOn(maintain)) return show(maintain);
    for (const auto& [kind, stored_as] : shown_once) {
        if (!isOn(kind)) continue;
        // The name goes on the end: with the name "b" the first key is
        // pelmora-game_NoticeVersionb.
        const std::string key = stored_as + name_;
        const std::string& version = find(kind)->version;
        if (version.empty() || version == engine::store().text(key)) continue;
        // Holds its own copy of key and version, as it may run much later, when the greetings get
        // to it and notices_ may have changed.
        const auto present = [this, kind, key, version] {
            // Stored before it is shown: a notice counts as seen even if the game ends while it is
            // open.
            engine::store().setText(key, version);
            engine::store().flush();
            show(kind);
        };
        // In the hospital it takes its turn.
        if (!app().inMainScene) return present();
        auto& greetings = Greetings::getInstance();
        // The check comes round every five seconds and would otherwise add the same announcement
        // again while it waits.
        if (!greetings.isWaiting(Greeting::announcement)) greetings.add(Greeting::announcement, present);
        return;
    }
}

void NoticeMgr::show(Kind kind) {
    const auto* const document = find(kind);
    if (!document || !app().cur_scene) return;
    if (popup_) popup_->remove();
    // Set until the player closes the notice; if the popup goes in any other way, checkNotice
    // opens it again.
    unread_ = kind;
    popup_ = showNotice(*app().cur_scene, *document, [this, kind] { closed(kind); });
}

void NoticeMgr::closed(Kind kind) {
    // The maintenance notice itself stays in notices_, so the next check may open it again before
    // the new answer is there.
    unread_.reset();
    // It comes back until the maintenance is over.
    if (kind == maintain) request(maintain, "maintain");
}
