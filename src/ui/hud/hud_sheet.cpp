#include "ui/hud/hud_sheet.h"

#include "app/app.h"
#include "app/config/button_id.h"
#include "app/dataModel/hospital_info.h"
#include "app/map/map_mgr.h"
#include "app/rooms/worker.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "net/events.h"
#include "net/message_handler.h"
#include "net/protoagent.h"
#include "ui/hud/menu_manager.h"

namespace {

void tellLevel(int level) {
    protoagent::getInstance().DispatchByName("home_main_info",
                                             {{"rt", serialize({{"hl", level},
                                                                {"hm", level < 30 ? 1250 * level : 12840000},
                                                                {"hg", 365},
                                                                {"home_crystal", 40},
                                                                {"h_exp", 20}})}});
}

void showEverything(int level) {
    app().isMyCity = true;
    HospitalInfo::getInstance().InitSocketListener();
    tellLevel(level);
    auto& menu = MenuManager::getInstance();
    menu.InitAllItems();

    MapMgr::getInstance().MoveToFocus({1346, 658});
    worker::getInstance().updateNum();

    auto& events = MessageHandler::getInstance();
    events.sendMsg(g_c_2_c_show_memu_when_visit{true});
    events.sendMsg(g_c2c_show_menuView{});
    events.sendMsg(g_c_2_c_update_strategy_num{3});
    events.sendMsg(g_c_2_c_showEquipMask{true});
    events.sendMsg(g_c2c_update_unlocked_num{12});
    events.sendMsg(g_c_2_c_show_one_key_fixing{true});
    events.sendMsg(g_c2c_show_menubtn_byid{true, ButtonId::PATIENT_RESULT_ICON, true});
    menu.setVisibleIconMsg(true);
    menu.setQuest(true, getlang(640100), "1/5", false);
}

}  // namespace

void hud_sheet::atLevel1(engine::Node&) {
    showEverything(1);
}
void hud_sheet::atLevel3(engine::Node&) {
    showEverything(3);
}
void hud_sheet::atLevel8(engine::Node&) {
    showEverything(8);
}
void hud_sheet::atLevel30(engine::Node&) {
    showEverything(30);
}
