// The numbered ways by which the main quest and the tutorial lead a player to a feature.
#include <algorithm>
#include <iterator>

#include "app/config/game_config.h"
#include "app/logic/sound_manager.h"
#include "app/map/map_mgr.h"
#include "app/views/windows.h"
#include "framework/pending.h"
#include "net/interfaces.h"
#include "net/interfaces/guide_mgr.h"
#include "ui/rooms/constructs_dialog.h"
#include "ui/staff/recruit_view.h"
#include "ui/windows/busy.h"
#include "ui/windows/dialog_manager.h"

namespace {

// The pages of the build menu, and of the recruiting window.
enum Page { diagnosis = 1, treatment, special, shop, service };
// The first three rooms of a hospital.
constexpr int reception = 99, general_practice = 100, pharmacy = 200;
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
    {3, DialogId::CONSTRUCTION, shop},       {4, DialogId::CONSTRUCTION, diagnosis},
    {5, DialogId::CONSTRUCTION, service},    {6, DialogId::DOCTOR},
    {7, DialogId::CONSTRUCTION, special},    {8, DialogId::tech_ui_main, 0, research},
    {9, DialogId::RANK, 0, rankings},        {10, DialogId::GAMBLE, 0, lucky_wheel},
    {11, DialogId::EMERGENCY, 0, ambulance},
};

}  // namespace

void DialogManager::openPage(int dialog, int page) {
    SetDialogVisible(dialog, true);
    if (auto* const open = screen(dialog)) open->asked(page, {});
}

void DialogManager::recruit(int place) {
    InitItem(DialogId::RECRUIT);
    if (auto* const candidates = dynamic_cast<RecruitView*>(screen(DialogId::RECRUIT)))
        candidates->recruitFirstMember(place);
}

void DialogManager::handleFuncByMainQuest(int command) {
    const auto way = std::find_if(std::begin(quest_ways), std::end(quest_ways),
                                  [&](const QuestWay& row) { return row.command == command; });
    if (way == std::end(quest_ways)) return;
    if (way->page) return openPage(way->dialog, way->page);
    if (way->dialog == DialogId::EMERGENCY && isBusy({Busy::emergency, Busy::stage, Busy::summer})) return;
    openWindow(way->dialog);
    if (way->building != engine::Point{}) MapMgr::getInstance().MoveToFocus(way->building);
}

void DialogManager::handleFuncByGuide(int command) {
    constexpr int choose_rate = 13;
    if (command != choose_rate) hideDialog();
    const auto openWithSound = [this](int dialog, int page) {
        openPage(dialog, page);
        SoundManager::getInstance().playSound(SOUND_TYPE::BUTTON_MUSIC);
    };
    switch (command) {
        case 1:
        case 8:
            return openWithSound(DialogId::CONSTRUCTION, diagnosis);
        case 10:
            return openWithSound(DialogId::CONSTRUCTION, treatment);
        case 2:
            return ConstructsDialog::CreateOfficeByGuide(reception);
        case 9:
            return ConstructsDialog::CreateOfficeByGuide(general_practice);
        case 11:
            return ConstructsDialog::CreateOfficeByGuide(pharmacy);
        case 3:
            return openWithSound(DialogId::RECRUIT, nurses);
        case 6:
            return openWithSound(DialogId::RECRUIT, doctors);
        case 4:
        case 7:
        case 15:
            return recruit(command == 15 ? 2 : 1);
        case 5:
            SetDialogVisible(DialogId::HOSPITALNAME, true);
            return pending("HospitalNameUILogic::hideCloseButton");
        case 12:
            SetDialogVisible(DialogId::HOSPITAL, true);
            return pending("HospitalStatisticsUI::showControlView");
        case choose_rate:
            return pending("ControlView::selectTag");
        case 14:
        case 16:
            return pending("ControlView::save");
        default:
            return;
    }
}

void DialogManager::listenToShortcuts() {
    auto& events = MessageHandler::getInstance();
    listening_.push_back(
        events.RegisterCallbackByName<g_c_2_c_guide_cmd>([&events](const g_c_2_c_guide_cmd& event) {
            if (auto* guide = EventDelegate::get<interfaces::GuideMgr>()) {
                guide->openGuideOnLogin(event.step);
            } else {
                pending("GuideMgr::openGuideOnLogin");
            }
            events.sendMsg(g_c_2_c_show_menus{});
        }));
    listening_.push_back(events.RegisterCallbackByName<g_c2c_show_control_view>([this](auto&) {
        SetDialogVisible(DialogId::HOSPITAL, true);
        pending("HospitalStatisticsUI::showControlView");
    }));
}
