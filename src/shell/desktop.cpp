/*
 * Answers from the settings and hands callbacks and signals to the engine's scheduler with a delay
 * of 0 instead of calling them itself. Only the store login is written to engine::store(); the
 * rest lives in the object.
 */
#include "shell/desktop.h"

#include <utility>

#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/store.h"

namespace {
// The shop "ysdk" remembers who is logged in, from one start to the next.
constexpr const char* store_login = "desktop.store_login";
}  // namespace

engine::Registration DesktopShell::checkNetWork(std::function<void(bool reachable)> done) {
    // The setting is read when the callback runs, not when the question is asked, so a change in
    // between counts.
    return engine::scheduler().once(0, [this, done = std::move(done)] { done(answers.network); });
}

engine::Registration DesktopShell::whenStoreIsReady(std::function<void()> ready) {
    return engine::scheduler().once(0, std::move(ready));
}

Shell::Answer DesktopShell::getLoginInfo() {
    // Both are needed: a remembered login and an account in the settings.
    return engine::store().boolean(store_login) ? answers.store : std::nullopt;
}

bool DesktopShell::login(With) {
    // A refusal leaves the remembered login as it was and raises no signal.
    if (!answers.store) return false;
    engine::store().setBoolean(store_login, true);
    tell(onStoreSdkLogin, answers.store);
    return true;
}

void DesktopShell::loginOut() {
    engine::store().setBoolean(store_login, false);
    telling_ = engine::scheduler().once(0, [this] { onAggregatorLogout(); });
}

std::optional<engine::Registration> DesktopShell::getInvitedFriend(Friends, FriendsFound found) {
    if (!answers.friends) return std::nullopt;
    return engine::scheduler().once(0, [this, found = std::move(found)] { found(*answers.friends); });
}

engine::Registration DesktopShell::fbGameRequest(const std::string&, const std::string&, const std::string&,
                                                 std::function<void(bool)> done) {
    return engine::scheduler().once(0, [this, done = std::move(done)] { done(answers.friends.has_value()); });
}

void DesktopShell::exitApp() {
    engine::engine().quit();
}

void DesktopShell::tell(engine::Signal<const std::string&>& signal, const Answer& text) {
    // The text is copied, so changing the settings afterwards doesn't alter what is told. Without
    // a text nothing is scheduled.
    if (text) telling_ = engine::scheduler().once(0, [&signal, text] { signal(*text); });
}
