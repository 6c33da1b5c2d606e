/*
 * Listens to the log and passes lines on to the web service. Errors become JSON records, which are
 * sent once per run and up to a limit, while the device's own log goes out line by line on one
 * platform and channel. Both ways end in send(), which needs the address that start() stores.
 */
#include "app/diagnostics.h"

#include <utility>

#include "app/app.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "framework/json.h"
#include "framework/log.h"
#include "shell/shell.h"

namespace {

// What kind of report it is.
constexpr int script_error = 2;

// Whoever makes the game complain, such as a server that lies, may have new words for ever.
constexpr std::size_t most_errors = 50;

std::string playerId() {
    return app().player_id.empty() ? "nil" : app().player_id;
}

}  // namespace

void Diagnostics::start(const std::string& web) {
    web_ = web;
    if (web.empty()) return;
    errors_ = logLines().listen([this](LogLevel level, std::string_view line) {
        if (level == LogLevel::error) reportError(std::string(line));
    });
    if (shell().platform() == "android" && app().channel == "offical") {
        device_log_ = shell().logLines.listen([this](const std::string& line) { logOfDevice(line); });
    }
}

void Diagnostics::reportError(const std::string& text) {
    // Text that fails on Android for player 42 becomes "[android][pid:42]:text"; without a player
    // the middle part is missing.
    const std::string player = app().player_id.empty() ? "" : "[pid:" + app().player_id + "]:";
    const Value record = {{"cmd", script_error}, {"err", "[" + shell().platform() + "]" + player + text}};
    const std::string json = writeJson(record);
    // The limit is tested first: after 50 different errors even new ones are dropped until the
    // next run. The digest covers the player's id too, so the same error counts anew for another
    // player.
    if (reported_.size() < most_errors && reported_.insert(engine::md5(json)).second) report(json);
}

void Diagnostics::report(const std::string& record) {
    send("/qvberrors/qvberrors.php?pid=" + engine::encodeUrl(playerId()), "msg=" + engine::encodeUrl(record));
}

void Diagnostics::logOfDevice(std::string line) {
    if (!app().player_id.empty()) line = "pid:" + app().player_id + "->" + line;
    send("/qvblog.php?log=" + engine::encodeUrl(line));
    logInfo(line);
}

void Diagnostics::send(const std::string& path, std::optional<std::string> form) {
    if (web_.empty()) return;
    engine::http().tell({.url = web_ + path, .body = std::move(form)});
}
