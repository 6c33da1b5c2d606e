/*
 * Asks the server to use a book on a countdown, and passes the time left from its answer on to
 * research or to a room. init() has to come first, or the answer isn't heard.
 */
#include "app/rooms/accelerate.h"

#include "app/progress/system_tech_logic.h"
#include "app/rooms/constructs_mgr.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "net/protoagent.h"

void Accelerate::init() {
    answer_ =
        protoagent::getInstance().listen(*this, {{"response_update_cd", &Accelerate::response_update_cd}});
}

void Accelerate::read(const SpeedUpTarget& target, const std::string& book) {
    sendOnce("update_cd", {{"tp", static_cast<int>(target.kind)}, {"id", target.id}, {"item", book}});
}

void Accelerate::response_update_cd(const Value& answer) {
    const Value& remain = answer["remain"];
    // An incomplete answer or a negative time changes no countdown and raises no signal; 0 is
    // accepted.
    if (!answer["tp"].exists() || !answer["id"].exists() || !remain.exists() || remain.integer() < 0)
        return toast("ERROR! code: " + remain.text());
    if (answer["tp"].integer() == static_cast<int>(SpeedUpKind::research)) {
        system_tech_logic::getInstance().set_tech_prog(remain.whole());
    } else {
        ConstructsMgr::getInstance().updateCD(answer["id"].text(), remain.whole());
    }
    // Comes after the new time is handed over, so that listeners don't ask too early.
    shortened();
}
