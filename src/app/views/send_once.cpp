/*
 * Lets one request at a time go to the server. A flag in the session's record is raised before
 * sending and lowered by the callback given to coverUntilAnswered; until then, or without a
 * connection, a request is counted as refused and dropped, not kept for later.
 */
#include "app/views/send_once.h"

#include <utility>

#include "app/app.h"
#include "app/server_link.h"
#include "app/views/answers_cover.h"
#include "app/views/refusals.h"
#include "app/views/toast_tips.h"
#include "app/views/waiting_veil.h"

namespace {

struct SentOnce {
    static constexpr Reset reset = Reset::session;
    bool awaits_answer = false;
};

}  // namespace

bool trySendOnce(std::string_view request, Value fields) {
    constexpr int server_does_not_answer = 602702;
    auto& server = ServerLink::getInstance();
    bool& awaits_answer = app().record<SentOnce>().awaits_answer;
    if (!server.connected() || awaits_answer) {
        // The cover has given up waiting, but the answer may still come.
        if (server.connected() && !WaitingVeil::getInstance().showing()) toast(server_does_not_answer);
        Refusals::getInstance().count();
        return false;
    }
    // Raised first: a callback that came at once would otherwise be overwritten.
    awaits_answer = true;
    server.send(request, std::move(fields));
    coverUntilAnswered([] { app().record<SentOnce>().awaits_answer = false; });
    return true;
}

void sendOnce(std::string_view request, Value fields) {
    trySendOnce(request, std::move(fields));
}
