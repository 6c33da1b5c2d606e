/*
 * Shows the trip to another hospital or back home, and the bar that names the hospital being
 * visited. Each signal from VisitMgr runs travel() while the trip lasts and arrive() otherwise.
 * travel() lays clouds over the screen and, away from home, puts up a new bar; arrive() fades the
 * clouds out and completes the bar. The two share the handles clouds_ and bar_, which are tested
 * because either node may be absent.
 */
#include "ui/visits/visit_view.h"

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/hospital_info.h"
#include "app/map/objects_loader.h"
#include "app/records/visited_player.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "app/visits/visit_mgr.h"
#include "data/hospital_name.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/interfaces/tutorial.h"
#include "ui/unions/union_signs.h"
#include "ui/windows/dialog_manager.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int over_windows = 110, behind_windows = -1;
constexpr double clears = 0.5;

engine::Node* screen() {
    return UILayers::getInstance().getLayer(window_layer);
}

// The clouds drift while one waits.
void drift(engine::Node& cloud, float way) {
    constexpr double there = 3;
    // Each leg takes 3 seconds and the second undoes the first, so a cloud is back at its start
    // every 6 seconds and doesn't wander off.
    cloud.run(repeatForever(sequence(engine::moveBy(there, {way, 0}).eased(engine::Ease::sineInOut),
                                     engine::moveBy(there, {-way, 0}).eased(engine::Ease::sineInOut))));
}

}  // namespace

void VisitView::begin() {
    moved_ = VisitMgr::getInstance().moved.listen([this] { moved(); });
    // Most visits begin at the board of the rankings, and some things don't let one go.
    if (EntryBuilding* const board = ObjectsLoader::getInstance().building("ranking")) {
        board->onTap([] {
            // The tutorial is asked first and blocks the board silently; isBusy() would tell the
            // player what is in the way.
            if (interfaces::tutorialRuns() || isBusy({Busy::stage, Busy::inspector, Busy::tournament}))
                return;
            openWindow(DialogId::rankings);
        });
    }
}

void VisitView::moved() {
    VisitMgr::getInstance().isOnTheWay() ? travel() : arrive();
}

void VisitView::travel() {
    // Both layouts below are hung on this layer, here and in showBanner(), and both dereference
    // it.
    if (!screen()) return;
    DialogManager::getInstance().hideDialog();
    // The old bar goes on every trip. On the way home no new one follows, which is why arrive()
    // has to test bar_.
    if (bar_) bar_->remove();
    if (!app().isMyCity) showBanner();
    if (clouds_) clouds_->remove();
    Panel& clouds = engine::loadLayout(*screen(), "ui/travel.layout", over_windows);
    clouds_ = clouds;
    clouds.setOpacityPassedOn(true);
    widget<Label>(clouds, "name")
        .setText(nameOfHospital(app().isMyCity ? HospitalInfo::getInstance().getName()
                                               : app().record<VisitedPlayer>().player_name));
    // The sign flips after each cloud: the first and third set out by 40, the second and fourth by
    // -40.
    float way = 40;
    for (const char* cloud : {"cloud1", "cloud2", "cloud3", "cloud4"}) {
        drift(*clouds.find(cloud), way);
        way = -way;
    }
    widget<engine::Sprite>(clouds, "robot").run(engine::loop("visit_hospital/visit_loading_robot", 1.0 / 12));
}

void VisitView::arrive() {
    if (clouds_) clouds_->run(sequence(engine::fadeOut(clears), engine::removeNode()));
    if (!bar_) return;
    widget<Label>(*bar_, "name").setText(nameOfHospital(app().record<VisitedPlayer>().player_name));
    for (const char* button : {"profile", "like", "back"}) bar_->find(button)->setVisible(true);
    showUnion();
}

void VisitView::showUnion() {
    const auto& owner = app().record<VisitedPlayer>();
    auto& sign = widget<Button>(*bar_, "union");
    // The sign needs a foreign hospital, an owner with a union and a player of sufficient level.
    sign.setVisible(!app().isMyCity && !owner.union_id.empty() &&
                    HospitalInfo::getInstance().getLevel() >= union_founding_level);
    if (!sign.visible()) return;
    showBadge(sign, owner.union_badge);
    // The id is copied into the handler, so a later change of the record doesn't alter where this
    // tap leads.
    sign.onClick([id = owner.union_id] { openWindow(DialogId::unions, id); });
}

void VisitView::showBanner() {
    Panel& bar = engine::loadLayout(*screen(), "ui/visit.layout", behind_windows);
    bar_ = bar;
    widget<Label>(bar, "name").setText(nameOfHospital(app().record<VisitedPlayer>().player_name));
    widget<Button>(bar, "like").onClick([] { VisitMgr::getInstance().sayGood(); });
    widget<Button>(bar, "profile").onClick([] { openWindow(DialogId::player, playerOnShow()); });
    widget<Button>(bar, "back").onClick([] { VisitMgr::getInstance().goBackCity(); });
}
