/*
 * Asks the server for the time, the staff and the progress of the tutorial, and passes the answers
 * on. Once init has registered the handlers, some here and some in ModelPlayerMemberInfo, it sends
 * the questions. The handlers here hand a message to the class that keeps its data before they
 * tell anybody else, so that whoever is told finds the new state.
 */
#include "app/logic/Role/role_manger.h"

#include "app/app.h"
#include "app/config/game_config.h"
#include "app/dataModel/model_player_member_info.h"
#include "app/hospital_time.h"
#include "app/map/map_mgr.h"
#include "app/net_sock.h"
#include "app/userControl/tips_control.h"
#include "app/views/waiting_shader.h"
#include "app/views/windows.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/pending.h"
#include "net/events.h"
#include "net/interfaces.h"
#include "net/interfaces/constructs_mgr.h"
#include "net/protoagent.h"

namespace {
constexpr int first_step_of_tutorial = 70000;
// The middle of the land that everybody starts with.
constexpr engine::Point first_view{1346, 658};
}  // namespace

void RoleManger::init() {
    MapMgr::getInstance().MoveToFocus(first_view);
    auto& messages = protoagent::getInstance();
    // What listen returns is kept in listening_, together with the timer below, for as long as
    // this object lives.
    listening_.push_back(
        messages.listen(*this, {{"get_time_resp", &RoleManger::get_time_resp},
                                {"get_memberlist_resp", &RoleManger::get_memberlist_resp},
                                {"get_recruit_resp", &RoleManger::get_recruit_resp},
                                {"get_newbie_progress_resp", &RoleManger::get_newbie_progress_resp}}));
    using Staff = ModelPlayerMemberInfo;
    listening_.push_back(messages.listen(Staff::getInstance(),
                                         {{"get_recruitlist_resp", &Staff::get_recruitlist_resp},
                                          {"get_member_update_resp", &Staff::get_member_update_resp},
                                          {"offline_member_data_resp", &Staff::offline_member_data_resp},
                                          {"expbook_member_data_resp", &Staff::expbook_member_data_resp}}));

    TipsControl::getInstance().initEvent();

    auto& server = net_sock::getInstance();
    // Sent only after the listening above, so that no answer comes before somebody hears it.
    server.send("get_time");
    server.send("get_recruitlist");
    server.send("get_memberlist");
    server.send("get_newbie_progress");
    // The side menu slides in when the rest has settled.
    listening_.push_back(
        engine::scheduler().once(1, [] { MessageHandler::getInstance().sendMsg(g_c2c_show_menuView{}); }));
}

void RoleManger::get_time_resp(const Value& message) {
    // The answer goes in before the display is set up.
    HospitalTime::getInstance().getTimeResp(message);
    HospitalTime::getInstance().initHospitalTimeUI();
}

void RoleManger::get_memberlist_resp(const Value& message) {
    ModelPlayerMemberInfo::getInstance().get_memberlist_resp(message);
    pending("RoleManger::startLoadRole");
    // Set last: whoever waits for this flag may read the staff at once.
    app().loadMember = true;
}

void RoleManger::get_recruit_resp(const Value& message) {
    // The waiting ends with the answer, whatever it says.
    WaitingShader::getInstance().ClearWaiting();
    ModelPlayerMemberInfo::getInstance().get_recruit_resp(message);
    pending("StageTarget::HospitalStaffChanged");
    pending("RoleManger::addMember");
    MessageHandler::getInstance().sendMsg(g_c_2_c_reflash_can_equip{});
    closeWindow(DialogId::SUPERPASS);
}

void RoleManger::get_newbie_progress_resp(const Value& message) {
    const int step = message["prog"].whole();
    // A progress of 0 means that there is none yet: 0 becomes 70000, while any other step is sent
    // on as it is.
    MessageHandler::getInstance().sendMsg(g_c_2_c_guide_cmd{step ? step : first_step_of_tutorial});
}

void RoleManger::removeRoom(const std::string& room_id) {
    // Nobody walks about, so the room counts as empty at once and IfPatientOut hears of it before
    // this returns. While no ConstructsMgr is registered, nothing happens.
    if (auto* rooms = EventDelegate::get<interfaces::ConstructsMgr>()) rooms->IfPatientOut(room_id);
}
