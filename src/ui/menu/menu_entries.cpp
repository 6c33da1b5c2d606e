#include "ui/menu/menu_entries.h"

#include <string_view>

#include "app/config/dialog_id.h"
#include "app/map/objects_loader.h"
#include "app/offers/sales.h"
#include "app/views/send_once.h"
#include "app/views/windows.h"
#include "data/season_pass.h"
#include "data/tournament.h"
#include "net/events.h"
#include "ui/contests/stage_map.h"
#include "ui/menu/menu_view.h"
#include "ui/windows/dialog_manager.h"

namespace {

template <int dialog>
void window() {
    DialogManager::getInstance().SetDialogVisible(dialog, true);
}

void achievements() {
    sendOnce("achievement_finish_lst");
}

// Neither the map nor the layout editor is a window, so the menu doesn't give way by itself.
void stages() {
    StageMap::getInstance().open();
    MenuView::getInstance().showMenu(false);
}

void cardOffers() {
    Sales::getInstance().open(SalesTab::cards);
}

// As if its roof had been tapped.
void enter(std::string_view building) {
    if (EntryBuilding* const there = ObjectsLoader::getInstance().building(building)) there->enter();
}

void unionHall() {
    enter("union_building");
}

void arena() {
    enter("jjc_spawn");
}

void seasonPass() {
    enter("superpass");
}

void carPark() {
    enter("parkinglot");
}

void layoutEditor() {
    openEditor();
    MenuView::getInstance().showMenu(false);
}

}  // namespace

std::span<const MenuEntry> menuEntries(int tab) {
    using enum Busy;
    static const MenuEntry hospital[] = {
        {1, 1, window<DialogId::SETTING>},
        {2, 1, window<DialogId::OffLineView>},
        {3, 1, achievements},
        {4, 1, window<DialogId::FRIEND>, NewFunction::friends},
        {5, 1, window<DialogId::WAREHOUSE>},
        {6, 1, window<DialogId::BAG>},
        {7, 1, window<DialogId::tech_ui_main>},
        {8, 1, window<DialogId::HANDBOOK>},
        {9, 1, window<DialogId::LIMIT>},
        {10, 1, window<DialogId::STATUS_BOARD>},
    };
    static const std::vector<Busy> contests = {emergency, summer, editor, stage, tournament};
    static const MenuEntry more[] = {
        {11, 1, window<DialogId::RANK>, NewFunction::none, {editor, stage, tournament, inspector}},
        {12, 4, window<DialogId::GAMBLE>, NewFunction::lucky_wheel},
        {13, 4, window<DialogId::QUEST>, NewFunction::daily_quests},
        {14, 8, window<DialogId::EMERGENCY>, NewFunction::emergencies, contests},
        {15, 9, stages, NewFunction::stages, {inspector}},
        {26, tournament::from_level, arena, NewFunction::none, {}, 609820},
        {24, 16, unionHall, NewFunction::none, {}, 609440},
        {25, season_pass::from_level, seasonPass, NewFunction::none, {}, 681103},
        {16, 6, window<DialogId::TARGET_INFO>, NewFunction::goals},
        {17, 4, window<DialogId::OFFICER>, NewFunction::officers},
        {18, 1, window<DialogId::EXPANSION>},
        {19, 7, cardOffers, NewFunction::offers},
        {20, 2, window<DialogId::ACTIVES>, NewFunction::calendar},
        {22, 30, window<DialogId::expChange>, NewFunction::experience_exchange, {}, 630462},
        {27, 1, carPark, NewFunction::none, {}, 631268},
        {23, 1, layoutEditor, NewFunction::none, {}, 630490},
    };
    return tab == 1 ? std::span<const MenuEntry>(hospital) : std::span<const MenuEntry>(more);
}

void follow(const MenuEntry& entry) {
    if (isBusy(entry.waits_for)) return;
    MessageHandler::getInstance().sendMsg(g_c2c_function_found{entry.leads_to});
    entry.open();
}
