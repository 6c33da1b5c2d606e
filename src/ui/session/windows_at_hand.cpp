/*
 * Fills a list of jobs, each of which lays out one layout or build card under a node that this
 * module keeps, and does one job per tick of a timer. begin() fixes the order, layOutNext() takes
 * from the end of the list and stops the timer once nothing is left.
 */
#include "ui/session/windows_at_hand.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "app/views/attention.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "engine/unseen.h"
#include "ui/rooms/build_card.h"

namespace {

// In the order in which most players open them.
constexpr const char* layouts[] = {
    "build_ui",          "recruit_ui",   "employee_ui_1",    "hospitalinfo_ui_1",
    "hospitalinfo_ui_2", "mainquest_ui", "research_ui_1",    "patientresult_ui",
    "sales_all_ui",      "pay",          "challenge_ui_map", "menu_functions_ui"};

constexpr double between_two = 0.1;

}  // namespace

void WindowsAtHand::begin() {
    // Without a screen, no picture is read before it is drawn.
    if (engine::Unseen::exists()) return;
    unseen_ = engine::make<engine::Node>();
    for (const char* const layout : layouts) {
        left_.emplace_back(
            [this, layout] { engine::loadLayout(*unseen_, "ui/ui/" + std::string(layout) + ".layout"); });
    }
    // The first tab of the build menu comes before all others.
    for (const RoomTypeRow& room : RoomTypeRow::all()) {
        const BuildTab tab{room.tp};
        if (tab > BuildTab::special || !roomPrice(room.id, 0)) continue;
        // Diagnosis cards go in front of the layouts, each new one before those already there; the
        // cards of other tabs follow after the layouts.
        left_.insert(tab == BuildTab::diagnosis ? left_.begin() : left_.end(),
                     [this, tab, id = room.id] { unseen_->adopt(engine::make<BuildCard>(tab, id)); });
    }
    // Jobs are taken from the back, where removal moves nothing, so what comes first has to stand
    // last.
    std::ranges::reverse(left_);
    working_ = engine::scheduler().every(between_two, [this] { layOutNext(); });
}

void WindowsAtHand::layOutNext() {
    if (left_.empty()) return working_.end();
    // A skipped tick loses nothing: the job stays in the list for the next one.
    if (engine::stage().isTouched() || !Attention::getInstance().seesHospital()) return;
    left_.back()();
    left_.pop_back();
}
