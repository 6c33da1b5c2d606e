#include "app/visits/visit_control_mgr.h"

#include "app/advisor/strategy_mgr.h"
#include "app/net_sock.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "net/events.h"
#include "net/message_handler.h"
#include "net/protoagent.h"

VisitControlMgr::VisitControlMgr() {
    listening_ = protoagent::getInstance().listen(
        *this, {{"get_person_like_resp", &VisitControlMgr::get_person_like_resp}});
    net_sock::getInstance().send("get_person_like");
}

void VisitControlMgr::get_person_like_resp(const Value& answer) {
    likes_ = {answer["like"].whole(), answer["like_num"].whole()};
    MessageHandler::getInstance().sendMsg(g_c_2_c_set_memuLb_when_visit{});
    if (!answer["reward"].boolean()) return;
    constexpr double seconds_to_look_around = 3;
    calling_ = engine::scheduler().once(seconds_to_look_around,
                                        [this] { StrategyMgr::getInstance().thankForLikes(likes_.like); });
}
