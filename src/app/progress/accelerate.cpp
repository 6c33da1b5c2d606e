/*
 * Asks the server to spend a book on a countdown, and passes the time left in its answer to the
 * research or the room concerned. begin() has to come before read(), or nothing here hears the
 * answer.
 */
#include "app/progress/accelerate.h"

#include "app/progress/research.h"
#include "app/rooms/room_mgr.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "net/server_messages.h"

void Accelerate::begin() {
    answer_ =
        ServerMessages::getInstance().listen(*this, {{"response_update_cd", &Accelerate::onUpdateCountdown}});
}

void Accelerate::read(const SpeedUpTarget& target, const std::string& book) {
    sendOnce("update_cd", {{"tp", static_cast<int>(target.kind)}, {"id", target.id}, {"item", book}});
}

void Accelerate::onUpdateCountdown(const Value& answer) {
    const Value& remain = answer["remain"];
    // An incomplete answer or a negative rest changes no countdown and doesn't raise `shortened`;
    // 0 is passed on.
    if (!answer["tp"].exists() || !answer["id"].exists() || !remain.exists() || remain.integer() < 0)
        return toast("ERROR! code: " + remain.text());
    if (answer["tp"].integer() == static_cast<int>(SpeedUpKind::research)) {
        Research::getInstance().setLevel(remain.whole());
    } else {
        RoomMgr::getInstance().updateCD(answer["id"].text(), remain.whole());
    }
    shortened();
}
