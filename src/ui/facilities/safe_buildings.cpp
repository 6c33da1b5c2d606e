/*
 * Brings the donation box and the experience cabinet on the map to life. Each begin() looks up its
 * building, hangs the signs and the panel of buttons on it, subscribes to the events of Safes and
 * then draws the first state. From then on the changed event leads to updateInfo(), which reads
 * the fill from Safes again, as these classes keep no amounts of their own. Taps lead the other
 * way, to a request to Safes or to a window. If the building isn't found, begin() sets up nothing.
 */
#include "ui/facilities/safe_buildings.h"

#include <cmath>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/map/objects_loader.h"
#include "app/views/confetti.h"
#include "app/views/reward_animate.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "engine/widgets/tap.h"
#include "ui/facilities/safe_view.h"

using engine::Point;
using engine::Sprite;

namespace {

constexpr int box_name = 603302, cabinet_name = 603307, busy_editing = 630507;

Safes& safes() {
    return Safes::getInstance();
}

// A part of a building that does something of its own when it is tapped.
void onPartTapped(engine::Node& part, std::function<void()> tapped) {
    // The touch also reaches what lies beneath the part, so a sign does not block the map or the
    // building under it.
    part.setSwallowsTouches(false);
    engine::onTap(part, std::move(tapped));
}

void showLevelUp() {
    engine::Node* const layer = UILayers::getInstance().getLayer(tips_effect_layer);
    if (!layer) return;
    auto& burst = addFlash(*layer, "donateandexp/donatebox_levelup", 1.0 / 15);
    const engine::Size screen = engine::stage().size();
    burst.setPosition({screen.width / 2, screen.height / 2});
}

// Safes tells of both safes through one event, so the listener lets through just the one asked
// for. The caller has to keep the Registration; here they all go into listening_.
engine::Registration whenChanged(Safe safe, std::function<void()> changed) {
    return safes().changed.listen([safe, changed = std::move(changed)](Safe other) {
        if (other == safe) changed();
    });
}

engine::Registration whenUpgraded(Safe safe) {
    return safes().upgraded.listen([safe](Safe other) {
        if (other == safe) showLevelUp();
    });
}

// More than so many tenths.
bool isFuller(const Safes& data, int tenths) {
    // Both sides are multiplied instead of divided, so no fraction is lost, and the 64-bit type
    // keeps the products from overflowing an int. The comparison is strict: 1000 of 2000 gives
    // 10000 > 10000, which is not more than five tenths.
    const std::int64_t most = Safes::capacity(Safe::box, data.row(Safe::box));
    return data.info(Safe::box).Filled * 10 > tenths * most;
}

}  // namespace

std::string boxPicture(const Safes& data, const char* size) {
    int picture = 1;
    // Each threshold passed adds one, so the pictures run from 1 to 6. With 600 of 1000 the box is
    // above 1, 3 and 5 tenths but not above 7, which gives picture 4; an empty box gives 1.
    for (const int tenths : {1, 3, 5, 7, 9}) picture += isFuller(data, tenths);
    return std::string("donateandexp/donationbox_") + size + "_" + std::to_string(picture) + ".png";
}

// --- The donation box

void DonatedCase::begin() {
    EntryBuilding* const building = ObjectsLoader::getInstance().building("DonatedCase");
    if (!building) return;
    building_ = *building;
    // Makes one handler per tab; the tab is copied into it, since the handler runs long after
    // begin().
    const auto open = [](SafeTab tab) { return [tab] { openWindow(DialogId::donation_box, tab); }; };
    const auto collect = [] { safes().requestToCollectCoins(); };
    panel_.emplace(*building, "donation_box", box_name,
                   std::vector<SafePanel::Button>{{"info", open(SafeTab::info)},
                                                  {"upgrade", open(SafeTab::upgrade)},
                                                  {"record", open(SafeTab::record)},
                                                  {"collect", collect}});
    building->onTap([this] { panel_->show(); });

    auto& money = addLoop(*building, "donateandexp/money_tips", 0.125);
    money.setName("money_tips");
    money.setAnchor({0.5f, 0});
    money.setPosition({building->size().width / 2, building->size().height - 12});
    // The sign collects at once, while a tap on the building itself first shows the buttons.
    onPartTapped(money, collect);
    money_ = money;

    listening_.push_back(whenChanged(Safe::box, [this] { updateInfo(); }));
    listening_.push_back(whenUpgraded(Safe::box));
    listening_.push_back(safes().collected.listen([this](std::int64_t) {
        constexpr float slot = 60;
        // The event can come after the building has left the map, hence the check. The point is in
        // the building's own coordinates and has to be turned into screen coordinates for the
        // reward, while the confetti takes it as it is.
        if (!building_) return;
        const engine::Point middle{building_->size().width / 2, slot};
        RewardAnimate::getInstance().comesFrom(building_->toScreen(middle));
        throwConfetti(*building_, middle, {90, 60});
    }));
    updateInfo();
}

void DonatedCase::updateInfo() {
    if (!building_) return;
    building_->setImage(boxPicture(safes()));
    // A visitor may always ask for a share.
    money_->setVisible(safes().isVisiting() || 10 * safes().info(Safe::box).Filled >=
                                                   3LL * Safes::capacity(Safe::box, safes().row(Safe::box)));
}

// --- The experience cabinet

void ExpCabinet::begin() {
    EntryBuilding* const building = ObjectsLoader::getInstance().building("ExpCabinet");
    if (!building) return;
    building_ = *building;
    const auto distribute = [] { openWindow(DialogId::give_experience); };
    const auto open = [](SafeTab tab) { return [tab] { openWindow(DialogId::experience_cabinet, tab); }; };
    panel_.emplace(
        *building, "exp_cabinet", cabinet_name,
        std::vector<SafePanel::Button>{
            {"info", open(SafeTab::info)}, {"upgrade", open(SafeTab::upgrade)}, {"distribute", distribute}});
    building->onTap([this] { panel_->show(); });

    auto& lesson = addLoop(*building, "donateandexp/exp_zhongxin", 0.1);
    lesson.setPosition({building->size().width / 2 + 16, building->size().height - 4});
    lesson_ = lesson;

    // What is in it, as a column of light beside the books.
    auto& column = building->add<Sprite>("donateandexp/exp_collect_bg.png");
    column.setName("exp_collect");
    column.setPosition({building->size().width / 2 - 40, building->size().height - 6});
    // The meter is added between the column's background and its cover, so the cover is drawn over
    // the light.
    auto& progress =
        column.add<engine::Meter>("donateandexp/exp_collect_progress.png", engine::Meter::Kind::bottomToTop);
    progress.setPosition({column.size().width / 2, column.size().height / 2 + 6});
    column.add<Sprite>("donateandexp/exp_collect_cover.png")
        .setPosition({column.size().width / 2, column.size().height / 2});
    // While isModify is set, a tap on the column gives a message instead of opening the window.
    onPartTapped(column, [distribute] { app().isModify ? toast(busy_editing) : distribute(); });
    column_ = column;
    progress_ = progress;

    listening_.push_back(whenChanged(Safe::cabinet, [this] { updateInfo(); }));
    listening_.push_back(whenUpgraded(Safe::cabinet));
    // Comes last because updateInfo() checks only building_ and uses progress_, lesson_ and
    // column_ without asking.
    updateInfo();
}

void ExpCabinet::updateInfo() {
    if (!building_) return;
    // Rounded down, so the column is full only when the cabinet is: a share of 0.999 gives 99.
    progress_->setPercent(std::floor(100 * safes().share(Safe::cabinet)));
    // Visitors have nobody to teach here.
    for (const auto& part : {lesson_, column_}) part->setVisible(!safes().isVisiting());
}
