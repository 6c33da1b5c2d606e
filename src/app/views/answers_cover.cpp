/*
 * Keeps a veil up by counting the callbacks still due, so that covers may overlap and the last
 * answer lifts it.
 */
#include "app/views/answers_cover.h"

#include <utility>

#include "app/app.h"
#include "app/server_link.h"
#include "app/views/waiting_veil.h"

namespace {

struct Awaited {
    static constexpr Reset reset = Reset::session;
    int answers = 0;
};

}  // namespace

void coverUntilAnswered(std::function<void()> then) {
    auto& server = ServerLink::getInstance();
    // Without a connection `then` is dropped, not called.
    if (!server.connected()) return;
    WaitingVeil::getInstance().playWaiting();
    ++app().record<Awaited>().answers;
    server.whenAnswered([then = std::move(then)] {
        // Runs before the count drops: a cover begun in here keeps the veil up without a gap.
        if (then) then();
        if (--app().record<Awaited>().answers == 0) WaitingVeil::getInstance().clearWaiting();
    });
}
