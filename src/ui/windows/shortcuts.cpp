// The numbered ways by which the main quest leads a player to a feature.
#include <algorithm>
#include <iterator>

#include "app/config/dialog_id.h"
#include "app/contests/busy.h"
#include "app/map/map_mgr.h"
#include "app/views/windows.h"
#include "ui/windows/dialog_manager.h"

namespace {

// The tabs of the build menu, and of the recruiting window.
enum Page { diagnosis = 1, treatment, special, devices, runes };
enum Candidates { doctors = 1, nurses };

constexpr engine::Point research{2272, 744}, rankings{1584, 1200}, lucky_wheel{1248, 1048},
    ambulance{606, 567}, donations{2126, 667};

// A window opens at a page; or it opens while the camera goes to its building.
struct QuestWay {
    int command, dialog, page = 0;
    engine::Point building{};
};
constexpr QuestWay quest_ways[] = {
    {1, DialogId::build_menu, treatment},    {2, DialogId::recruit, nurses},
    {3, DialogId::build_menu, devices},      {4, DialogId::build_menu, diagnosis},
    {5, DialogId::build_menu, runes},        {6, DialogId::staff},
    {7, DialogId::build_menu, special},      {8, DialogId::research, 0, research},
    {9, DialogId::rankings, 0, rankings},    {10, DialogId::lucky_wheel, 0, lucky_wheel},
    {11, DialogId::emergency, 0, ambulance}, {16, DialogId::donation_box, 0, donations},
};

}  // namespace

void DialogManager::openPage(int dialog, int page) {
    showWindow(dialog, true);
    if (auto* const open = screen(dialog)) open->asked(page, {});
}

void DialogManager::leadTo(int command) {
    const auto way = std::find_if(std::begin(quest_ways), std::end(quest_ways),
                                  [&](const QuestWay& row) { return row.command == command; });
    if (way == std::end(quest_ways)) return;
    if (way->page) return openPage(way->dialog, way->page);
    if (way->dialog == DialogId::emergency &&
        isBusy({Busy::emergency, Busy::summer, Busy::editor, Busy::stage, Busy::tournament}))
        return;
    openWindow(way->dialog);
    // Until the window is closed.
    constexpr double a_moment = 1;
    if (way->building != engine::Point{}) MapMgr::getInstance().glance(way->building, a_moment);
}
