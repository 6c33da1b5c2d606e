/*
 * Brings up the buttons and counters around the map for a chosen level, filled with sample values.
 * showEverything does the work: the record learns its level from a dispatched message, the menu is
 * built, and then marks, a call and a quest are switched on by hand. The public functions only
 * choose the level.
 */
#include "ui/hud/hud_sheet.h"

#include "app/advisor/phone_calls.h"
#include "app/advisor/report_mark.h"
#include "app/app.h"
#include "app/config/button_id.h"
#include "app/hospital_info.h"
#include "app/map/map_mgr.h"
#include "app/rooms/builders.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/hud/menu_manager.h"
#include "ui/menu/menu_view.h"

namespace {

void tellLevel(int level) {
    ServerMessages::getInstance().dispatch("home_main_info",
                                           {{"rt", serialize({{"hl", level},
                                                              {"hm", level < 30 ? 1250 * level : 12840000},
                                                              {"hg", 365},
                                                              {"home_crystal", 40},
                                                              {"h_exp", 20}})}});
}

void mark(const char* button, const char* count) {
    // Neither lookup is checked: the name must be one that getMenuItemByName knows, and
    // initAllItems must have run.
    engine::Node* const badge = MenuManager::getInstance().getMenuItemByName(button)->find("new");
    badge->setVisible(true);
    engine::widget<engine::Label>(*badge, "count").setText(count);
}

void showEverything(int level) {
    app().isMyCity = true;
    HospitalInfo::getInstance().begin();
    tellLevel(level);
    auto& menu = MenuManager::getInstance();
    menu.initAllItems();

    MapMgr::getInstance().moveToFocus({1346, 658});
    Builders::getInstance().updateNum();

    MenuView::getInstance().begin();
    // The menu sorts its buttons for home on this event. It therefore comes after initAllItems,
    // which subscribes to it, and before the single buttons and marks that are forced on below.
    app().hospital_changed();
    PhoneCalls::getInstance().add({.kind = PhoneCall::bill});
    mark("CONSTRUCTION", "12");
    menu.getMenuItemByName("DOCTOR")->find("new")->setVisible(true);
    menu.setBtnVisible(ButtonId::repair_all, true);
    ReportMark::getInstance().add(LeaveReason::waiting, 0);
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
