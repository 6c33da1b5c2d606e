/*
 * Shows the running stage at the top of the screen. The constructor loads the strip, places it,
 * sets the stars along the bar and unfolds the goals; from then on update() refreshes clock, bar
 * and goals whenever StageMgr reports a move or the language changes. The panel belongs to the
 * layer, so strip_ is only a handle, and the destructor removes the panel if it is still there.
 */
#include "ui/contests/stage_strip.h"

#include <string>

#include "app/app.h"
#include "app/config/layers.h"
#include "app/contests/stage_mgr.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "ui/contests/stage_ends.h"
#include "ui/contests/stage_words.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

// Names of the goal panels in the layout; the index is also the number of the goal in the stage's
// row.
constexpr std::array goals = {"one", "two"};

// 270 seconds, "00:04:30", become "04:30". A time of an hour or more would lose its hours.
std::string shortClock(int seconds) {
    constexpr std::size_t hours = 3;  // "00:"
    return clockText(seconds).substr(hours);
}

}  // namespace

StageStrip::StageStrip() {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    // Without a layer strip_ stays empty and nothing is listened to, which the destructor and
    // update() allow for.
    if (!layer) return;
    Panel& strip = loadLayout(*layer, "ui/ui/challenge_ui_3.layout", below_windows::signs);
    strip_ = strip;
    // The upper edge stays 60 below the top of the screen. The listener belongs to the strip it
    // refers to, so it can't outlive it.
    const auto stand = [&strip] {
        constexpr float below_counters = 60;
        const engine::Size screen = engine::stage().size();
        strip.setPosition({screen.width / 2, screen.height - below_counters - strip.size().height / 2});
    };
    stand();
    strip.own(engine::engine().resized.listen(stand));
    showStars();
    widget<Button>(strip, "fold").onClick([this] { fold(!folded_, 0.25); });
    widget<Button>(strip, "leave").onClick([] { askToLeaveStage(); });
    // Taking no time, this only sets the goals in their open place and tells the toasts where to
    // keep.
    fold(false, 0);
    moved_ = StageMgr::getInstance().moved.listen([this] { update(); });
    language_ = app().language_changed.listen([this] { update(); });
    update();
}

StageStrip::~StageStrip() {
    if (strip_) strip_->remove();
}

// Each stands where its time is up.
void StageStrip::showStars() {
    constexpr float size = 22;
    Panel& way = widget<Panel>(*strip_, "way");
    const auto& time = StageMgr::getInstance().row().time;
    for (const int seconds : time) {
        auto& star = way.add<Sprite>("kit/icon_star.png");
        star.setRoom({size, size});
        way.setSpot(star, {.free = true});
        // time[0] is the full length of the bar. With times of 300, 200 and 100 on a bar 300 wide,
        // the stars stand at 300, 200 and 100, which is where the bar arrives as each time runs
        // out.
        star.setPosition({way.size().width * static_cast<float>(seconds) / static_cast<float>(time[0]),
                          way.size().height / 2});
    }
}

void StageStrip::fold(bool folded, double seconds) {
    folded_ = folded;
    Panel& list = widget<Panel>(*strip_, "goals");
    widget<Sprite>(*strip_, "arrow").setFlipped(false, folded);
    ToastTips::getInstance().keepBelow(folded ? widget<Panel>(*strip_, "face") : *strip_);
    // Unfolded, the list begins 46 below the strip's upper edge; folded, it has slid up by its own
    // height.
    const float shown = strip_->size().height - 46 - list.size().height / 2;
    strip_->setSpot(list, {.free = true});
    const engine::Point place{strip_->size().width / 2, shown + (folded ? list.size().height : 0)};
    constexpr int folding = 1;
    // Shown before it slides down, but hidden only after it has slid up, so that both movements
    // can be seen.
    if (!folded) list.setVisible(true);
    list.run(
        sequence(engine::moveTo(seconds, place), engine::call([&list, folded] { list.setVisible(!folded); })),
        folding);
}

void StageStrip::update() {
    const auto& stages = StageMgr::getInstance();
    // A change of language can come when no stage is being played, and then there is no present
    // stage to read.
    if (!strip_ || !stages.isPlay()) return;
    const StageRow& stage = stages.row();
    const RunningStage& now = stages.present();
    widget<Label>(*strip_, "name").setText(getlang(stage.name));
    widget<Label>(*strip_, "clock").setText(shortClock(stage.time[0] - now.pass_time));
    // The bar grows with the time passed while the clock counts down: 90 of 300 seconds give 30
    // percent and "03:30".
    widget<engine::Bar>(*strip_, "left")
        .setPercent(100.f * static_cast<float>(now.pass_time) / static_cast<float>(stage.time[0]));
    for (std::size_t i = 0; i < goals.size(); ++i) {
        Panel& goal = widget<Panel>(*strip_, goals.at(i));
        const bool met = stage.isMet(i, now.tally);
        goal.find("met")->setVisible(met);
        goal.find("open")->setVisible(!met);
        widget<Label>(goal, "words").setText(goalWords(stage, i));
        widget<Label>(goal, "count").setText(goalCount(stage, i, now.tally));
    }
    // The new texts may be wider or narrower than the old ones.
    strip_->arrange();
}
