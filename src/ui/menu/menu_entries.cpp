/*
 * Holds the two tables behind the side menu and carries out a tap on one of their entries. Each
 * entry pairs a number and a level with a plain function that opens a window, sends a request,
 * enters a building on the map or starts another screen. menuEntries() hands out a table as a
 * span, and follow() checks what the entry waits for before it runs the function.
 */
#include "ui/menu/menu_entries.h"

#include <string_view>

#include "app/config/dialog_id.h"
#include "app/map/objects_loader.h"
#include "app/offers/sales.h"
#include "app/views/send_once.h"
#include "app/views/windows.h"
#include "net/events.h"
#include "ui/contests/stage_map.h"
#include "ui/menu/menu_view.h"
#include "ui/windows/dialog_manager.h"

namespace {

// MenuEntry::open is a bare function pointer and can't capture a dialog id, so the id is a
// template argument and each dialog gets a function of its own.
template <int dialog>
void window() {
    DialogManager::getInstance().showWindow(dialog, true);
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
    // Where the map has no such building, the tap does nothing.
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
    // The tables are static because callers keep spans and references into them after the call.
    static const MenuEntry hospital[] = {
        {1, 1, window<DialogId::settings>},
        {2, 1, window<DialogId::away_mode>},
        {3, 1, achievements},
        {4, 1, window<DialogId::friends>, NewFunction::friends},
        {5, 1, window<DialogId::warehouse>},
        {6, 1, window<DialogId::bag>},
        {7, 1, window<DialogId::research>},
        {8, 1, window<DialogId::handbook>},
        {9, 1, window<DialogId::patient_limit>},
        {10, 1, window<DialogId::status_board>},
    };
    // It has to stand before the table below, which copies it into entry 14.
    static const std::vector<Busy> contests = {emergency, summer, editor, stage, tournament};
    // A level of 0 defers to levelOf() of the function the entry leads to. A last number replaces
    // the usual text: entry 11 is named by 609000 + 11 = 609011, entry 22 by 630462.
    static const MenuEntry more[] = {
        {11, 1, window<DialogId::rankings>, NewFunction::none, {editor, stage, tournament, inspector}},
        {12, 0, window<DialogId::lucky_wheel>, NewFunction::lucky_wheel},
        {13, 0, window<DialogId::daily_quests>, NewFunction::daily_quests},
        {14, 0, window<DialogId::emergency>, NewFunction::emergencies, contests},
        {15, 0, stages, NewFunction::stages, {inspector}},
        {26, levelOf(NewFunction::tournament), arena, NewFunction::none, {}, 609820},
        {24, levelOf(NewFunction::unions), unionHall, NewFunction::none, {}, 609440},
        {25, levelOf(NewFunction::season_pass), seasonPass, NewFunction::none, {}, 681103},
        {16, 0, window<DialogId::goal>, NewFunction::goals},
        {17, 0, window<DialogId::officer>, NewFunction::officers},
        {18, 1, window<DialogId::expansions>},
        {19, 7, cardOffers, NewFunction::offers},
        {20, 2, window<DialogId::events>, NewFunction::calendar},
        {22, 0, window<DialogId::trade_experience>, NewFunction::experience_exchange, {}, 630462},
        {27, 1, carPark, NewFunction::none, {}, 631268},
        {23, 1, layoutEditor, NewFunction::none, {}, 630490},
    };
    return tab == 1 ? std::span<const MenuEntry>(hospital) : std::span<const MenuEntry>(more);
}

void follow(const MenuEntry& entry) {
    // While something in the list is still going on the tap ends here, before the function counts
    // as found.
    if (isBusy(entry.waits_for)) return;
    ClientEvents::getInstance().post(FunctionFound{entry.leads_to});
    entry.open();
}
