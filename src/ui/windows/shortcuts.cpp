// The numbered ways by which the main quest leads a player to a feature.
#include <algorithm>
#include <iterator>

#include "app/config/dialog_id.h"
#include "app/map/map_mgr.h"
#include "app/views/windows.h"
#include "net/interfaces.h"
#include "net/interfaces/guide_mgr.h"
#include "ui/books/hospital_statistics_ui.h"
#include "ui/windows/busy.h"
#include "ui/windows/dialog_manager.h"

namespace {

// The tabs of the build menu, and of the recruiting window.
enum Page { diagnosis = 1, treatment, special, devices, runes };
enum Candidates { doctors = 1, nurses };

constexpr engine::Point research{2272, 744}, rankings{1584, 1200}, lucky_wheel{1248, 1048},
    ambulance{624, 624};

// A window opens at a page; or it opens while the camera goes to its building.
struct QuestWay {
    int command, dialog, page = 0;
    engine::Point building{};
};
constexpr QuestWay quest_ways[] = {
    {1, DialogId::CONSTRUCTION, treatment},  {2, DialogId::RECRUIT, nurses},
    {3, DialogId::CONSTRUCTION, devices},    {4, DialogId::CONSTRUCTION, diagnosis},
    {5, DialogId::CONSTRUCTION, runes},      {6, DialogId::DOCTOR},
    {7, DialogId::CONSTRUCTION, special},    {8, DialogId::tech_ui_main, 0, research},
    {9, DialogId::RANK, 0, rankings},        {10, DialogId::GAMBLE, 0, lucky_wheel},
    {11, DialogId::EMERGENCY, 0, ambulance},
};

}  // namespace

void DialogManager::openPage(int dialog, int page) {
    SetDialogVisible(dialog, true);
    if (auto* const open = screen(dialog)) open->asked(page, {});
}

void DialogManager::handleFuncByMainQuest(int command) {
    const auto way = std::find_if(std::begin(quest_ways), std::end(quest_ways),
                                  [&](const QuestWay& row) { return row.command == command; });
    if (way == std::end(quest_ways)) return;
    if (way->page) return openPage(way->dialog, way->page);
    if (way->dialog == DialogId::EMERGENCY &&
        isBusy({Busy::emergency, Busy::summer, Busy::editor, Busy::stage, Busy::tournament}))
        return;
    openWindow(way->dialog);
    if (way->building != engine::Point{}) MapMgr::getInstance().MoveToFocus(way->building);
}

void DialogManager::listenToShortcuts() {
    auto& events = MessageHandler::getInstance();
    listening_.push_back(
        events.RegisterCallbackByName<g_c_2_c_guide_cmd>([&events](const g_c_2_c_guide_cmd& event) {
            if (auto* guide = EventDelegate::get<interfaces::GuideMgr>()) guide->openGuideOnLogin(event.step);
            events.sendMsg(g_c_2_c_show_menus{});
        }));
    listening_.push_back(events.RegisterCallbackByName<g_c2c_show_control_view>(
        [this](auto&) { openPage(DialogId::HOSPITAL, HospitalStatisticsUI::control); }));
}
