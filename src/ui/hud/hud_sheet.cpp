#include "ui/hud/hud_sheet.h"

#include "app/app.h"
#include "app/config/button_id.h"
#include "app/dataModel/hospital_info.h"
#include "app/map/map_mgr.h"
#include "app/rooms/builders.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "net/client_events.h"
#include "net/events.h"
#include "net/server_messages.h"
#include "ui/hud/menu_manager.h"

namespace {

void tellLevel(int level) {
    ServerMessages::getInstance().dispatch("home_main_info",
                                           {{"rt", serialize({{"hl", level},
                                                              {"hm", level < 30 ? 1250 * level : 12840000},
                                                              {"hg", 365},
                                                              {"home_crystal", 40},
                                                              {"h_exp", 20}})}});
}

void showEverything(int level) {
    app().isMyCity = true;
    HospitalInfo::getInstance().begin();
    tellLevel(level);
    auto& menu = MenuManager::getInstance();
    menu.initAllItems();

    MapMgr::getInstance().moveToFocus({1346, 658});
    Builders::getInstance().updateNum();

    auto& events = ClientEvents::getInstance();
    events.post(ShowOwnButtons{true});
    events.post(MakeSideMenu{});
    events.post(CallsWaiting{3});
    events.post(ShowGearMark{true});
    events.post(UnbuiltRoomTypes{12});
    events.post(ShowRepairAll{true});
    events.post(ShowButton{true, ButtonId::patient_log, true});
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
