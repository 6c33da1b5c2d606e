/*
 * Keeps what the server says about owned expansions and the scene in use, and dresses the map
 * accordingly. Requests go out without waiting, and the answers arrive in the handlers, which
 * update the record and pass the scene to one method that changes ground and objects. That method
 * lets a lent scene win over the recorded one, and a cover replace the first scene. After a switch
 * or a purchase, a flag keeps the next record from changing the ground again.
 */
#include "app/map/expansion_mgr.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/hospital_time.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/server_link.h"
#include "app/views/chest_show.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/expansions.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/widgets/veil.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr int switch_failed = 670020, purchase_failed = 670021, car_box_bought = 630455;
// So long the ground needs to change its look.
constexpr double changing = 1.5;
constexpr float cover_darkness = 127;

bool isScene(int expansion) {
    const auto* const row = ExpansionRow::get(expansion);
    if (row && kindOf(*row) == ExpansionKind::scene) return true;
    logError("the server names a scene that doesn't exist: " + std::to_string(expansion));
    return false;
}

void askForRecord() {
    ServerLink::getInstance().send("get_expansion");
}

void closeStore() {
    closeWindow(DialogId::expansions);
}

void present(const Bundle& goods) {
    // The chest is for the buyer's own hospital; if the player has gone visiting before the answer
    // came, nothing is shown.
    if (!app().isMyCity) return;
    ToastTips::getInstance().cleanNow();
    ChestShow::getInstance().show(goods.items, goods.number);
}

}  // namespace

ExpansionMgr::ExpansionMgr() {
    // Listens before it asks, so that no answer can come too early. The visits are asked for now
    // and again whenever a day begins.
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_expansion_resp", &ExpansionMgr::onExpansion},
                {"get_switch_scene_resp", &ExpansionMgr::onSwitchScene},
                {"get_expansion_buy_resp", &ExpansionMgr::onExpansionBuy},
                {"get_expansion_times_resp", &ExpansionMgr::onExpansionTimes},
                {"update_expansion_times_resp", &ExpansionMgr::onUpdateExpansionTimes}});
    askForRecord();
    const auto ask = [] { ServerLink::getInstance().send("get_expansion_times"); };
    new_day_ = HospitalTime::getInstance().day_began.listen(ask);
    ask();
}

// The answers reach the same handlers as the player's own, so record_ and the visits then tell of
// that player, and owns() with them.
void ExpansionMgr::askFor(const std::string& player_id) const {
    ServerLink::getInstance().send("get_expansion", {{"pid", player_id}});
    ServerLink::getInstance().send("get_expansion_times", {{"pid", player_id}});
}

bool ExpansionMgr::owns(int expansion) const {
    return std::ranges::count(record_.lst, expansion) > 0;
}

void ExpansionMgr::lend(int scene) {
    // Set before wear(), which prefers it. A record that arrives meanwhile is kept, but the lent
    // scene stays on.
    lent_ = scene;
    wear(scene);
}

void ExpansionMgr::takeBack() {
    // Cleared first, or wear() would put the lent scene on again.
    lent_ = 0;
    wear(record_.current_scene);
}

void ExpansionMgr::coverFirst(int scene) {
    // Changes what is seen only while the first scene is the one to wear.
    if (std::exchange(covered_, scene) != scene) wear(record_.current_scene);
}

// The ground and what stands on it always change together.
void ExpansionMgr::wear(int scene) const {
    // This order matters: a lent first scene is covered as well. As 0 means that nothing is lent,
    // it can't be the number of a lent scene.
    if (lent_) scene = lent_;
    if (scene == first_scene) scene = covered_;
    MapMgr::getInstance().setMap(scene);
    ObjectsLoader::getInstance().changeObject(scene);
}

// Of the own hospital, or of the one that the player visits.
void ExpansionMgr::onExpansion(const Value& answer) {
    const Value record = unserialize(answer["rs"]);
    record_.lst.clear();
    for (const auto& [place, id] : record[1]) record_.lst.push_back(id.whole());
    record_.current_scene = record[2].whole();
    // An unknown scene discards the whole record, owned list included, and leaves the first scene
    // as the one thing owned.
    if (!isScene(record_.current_scene)) record_ = {{first_scene}, first_scene};
    loaded_ = true;
    // Holds back one answer and sets itself again. The record is stored, but the ground stays as
    // the switch or the purchase left it.
    if (!std::exchange(apply_, true)) return;
    wear(record_.current_scene);
    told();
}

void ExpansionMgr::onSwitchScene(const Value& answer) {
    const int scene = answer["map_id"].whole();
    if (!answer["ret"].boolean() || !isScene(scene)) return toast(switch_failed);
    // The scene is put on below without waiting for the record that is asked for here.
    apply_ = false;
    coverScreen();
    askForRecord();
    wear(scene);
    closeStore();
    uncoverLater();
}

void ExpansionMgr::onExpansionBuy(const Value& answer) {
    const int id = answer["id"].whole();
    const auto* const row = ExpansionRow::get(id);
    if (!answer["ret"].boolean() || !row) return toast(purchase_failed);
    apply_ = false;
    // This request leaves before the switch below, so its answer may still name the old scene; the
    // flag keeps that one off the ground.
    askForRecord();
    if (kindOf(*row) == ExpansionKind::scene) {
        wear(id);
        ServerLink::getInstance().send("get_switch_scene", {{"id", std::to_string(id)}});
        uncoverLater();
        return closeStore();
    }
    if (id == equipment_box) {
        // What was in this box is known from the answer alone, while bundles are looked up by
        // number.
        present({{answer["equip_id"].whole()}, 1});
    } else if (const Bundle* const bundle = bundleOf(id)) {
        present(*bundle);
    } else if (id == car_box) {
        toast(car_box_bought);
    } else {
        bought(id);
    }
    // Of boxes and bags the player may want more; a set is for trying on.
    constexpr int first_set = 1020;
    // Goods numbered 1019 leave the store open, goods numbered 1020 close it, and anything that
    // isn't goods closes it whatever its number.
    if (kindOf(*row) != ExpansionKind::goods || id >= first_set) closeStore();
}

// --- While the ground changes, nothing can be touched.

void ExpansionMgr::coverScreen() {
    engine::Node* const layer = UILayers::getInstance().getLayer(tips_layer);
    if (!layer || cover_) return;
    auto cover = engine::make<engine::Veil>(cover_darkness);
    // The handle is taken before the layer becomes the owner, as the pointer is empty after the
    // move.
    cover_ = *cover;
    layer->adopt(std::move(cover), -1);
}

void ExpansionMgr::uncoverLater() {
    uncovering_ = engine::scheduler().once(changing, [this] {
        // The cover may have gone with its layer by then, or never have been laid.
        if (cover_) cover_->remove();
    });
}

// --- How often the special visitors have come

void ExpansionMgr::onExpansionTimes(const Value& answer) {
    // A count that the answer leaves out stays as it was.
    if (answer["t_1"].exists()) inspector_visits_ = answer["t_1"].whole();
    if (answer["t_2"].exists()) thief_visits_ = answer["t_2"].whole();
}

void ExpansionMgr::onUpdateExpansionTimes(const Value& message) {
    // Kind 1 is the inspector, and any other number counts for the thief. The message brings the
    // new total, not a step to add.
    int& visits = message["t"].integer() == 1 ? inspector_visits_ : thief_visits_;
    visits = message["num"].whole();
}
