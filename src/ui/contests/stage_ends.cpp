/*
 * Builds the windows that end a stage, won or lost, and the question put to a player who wants to
 * leave one midway. Both end windows start in addEnd(), which wires the ways out; the won one then
 * adds times, rank, stars and prize, the lost one goals, patients and a setback. Leaving goes to
 * the stage map behind the doors, while playing again goes through payment to StageMgr. A popup's
 * panel sits inside a parent node, and it is this parent that is removed and returned to the
 * caller.
 */
#include "ui/contests/stage_ends.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/config/layers.h"
#include "app/controls/confirm_box.h"
#include "app/controls/feature_reminder.h"
#include "app/views/ink.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/possessions.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/contests/stage_doors.h"
#include "ui/contests/stage_map.h"
#include "ui/contests/stage_payment.h"
#include "ui/contests/stage_words.h"
#include "ui/patients/disease_facts.h"
#include "ui/patients/remedies.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int above_windows = 20;

engine::Node& layer() {
    return *UILayers::getInstance().getLayer(window_layer);
}

void toTheMap() {
    changeBehindDoors([] { StageMap::getInstance().open(); });
}

// Both ends leave by the same ways.
Panel& addEnd(const char* layout, int step) {
    Panel& window = addPopup(layer(), layout, above_windows);
    // The reminder is hidden first because showStageLost() may have put one up for this window.
    // The step to the map comes last and needs nothing from the window, which is gone by then.
    const auto leave = [&window] {
        FeatureReminder::getInstance().hide();
        window.parent()->remove();
        toTheMap();
    };
    widget<Button>(window, "leave").onClick(leave);
    widget<Button>(window, "close").onClick(leave);
    widget<Button>(window, "again").onClick([&window, step] {
        // Payment may call back after the window has gone, so the window is held by a handle and
        // tested. The stage starts in either case.
        payForStage([box = engine::Handle<Panel>(window), step](bool with_ticket) {
            if (box) box->parent()->remove();
            FeatureReminder::getInstance().hide();
            StageMgr::getInstance().startStage(step, with_ticket);
        });
    });
    return window;
}

void value(Panel& window, const char* figure, const std::string& text) {
    widget<Label>(widget<Panel>(window, figure), "value").setText(text);
}

}  // namespace

engine::Node* showStageWon(const StageMgr::Result& result) {
    const auto& stage = *StageRow::get(result.stage.cur_step);
    const int stars = stage.starsFor(result.stage.pass_time);
    Panel& window = addEnd("ui/ui/challenge_ui_5.layout", stage.id);
    widget<Label>(window, "title").setText(getlang(stage.name));
    value(window, "time", formatTime(result.stage.pass_time, true));
    value(window, "best", formatTime(StageMgr::getInstance().bestTime(stage.id), true));
    // Short of three stars, the next star's picture and time limit are shown. With 2 stars these
    // are star_3.png and time.at(2), as the times count from 0. With three there is no next limit
    // to look up, and the mark for the best appears instead.
    const bool can_be_better = stars < 3;
    window.find("best")->setVisible(!can_be_better);
    window.find("next")->setVisible(can_be_better);
    if (can_be_better) {
        widget<Sprite>(window, "stars").setImage("stage/star_" + std::to_string(stars + 1) + ".png");
        value(window, "next", "≤ " + formatTime(stage.time.at(static_cast<std::size_t>(stars)), true));
    }
    constexpr int unranked = 605025;
    // A rank of zero or less means that there is none.
    value(window, "rank", result.rank > 0 ? std::to_string(result.rank) : std::string(getlang(unranked)));
    showPrize(window, stage, stars, result.prize);
    window.arrange();
    for (int star = 1; star <= 3; ++star) {
        // One after the other.
        auto& won = widget<Sprite>(window, "star" + std::to_string(star));
        won.setVisible(star <= stars);
        // The size from the layout is read before the star is shrunk to nothing, because the
        // animation has to end at it. The stars start after 0.3, 0.6 and 0.9 seconds; those not
        // won run as well, but hidden.
        const float size = won.scaleX();
        won.setScale(0);
        won.run(sequence(engine::wait(0.3 * star), engine::scaleTo(0.3, size).eased(engine::Ease::backOut)));
    }
    // The box belongs to a three star result only. Experience is shown in any case, coins only
    // when there are some.
    if (stars == 3) RewardAnimate::getInstance().showReward(stageBox(stage.id), 1);
    RewardAnimate::getInstance().showReward(experience_item, result.prize.experience);
    if (result.prize.coins) RewardAnimate::getInstance().showReward(money_item, result.prize.coins);
    return window.parent();
}

engine::Node* showStageLost(const StageMgr::Result& result) {
    const auto& stage = *StageRow::get(result.stage.cur_step);
    Panel& window = addEnd("ui/ui/challenge_ui_6.layout", stage.id);
    for (const std::size_t i : {0u, 1u}) {
        Panel& goal = widget<Panel>(window, i ? "two" : "one");
        const bool met = stage.isMet(i, result.stage.tally);
        goal.find("met")->setVisible(met);
        goal.find("open")->setVisible(!met);
        widget<Label>(goal, "words").setText(goalWords(stage, i));
        auto& count = widget<Label>(goal, "count");
        count.setText(goalCount(stage, i, result.stage.tally));
        // Only a missed goal has its count coloured; a met one keeps the layout's colour.
        if (!met) count.setColor(ink::lack);
    }
    constexpr std::size_t shown = 6;
    auto& patients = widget<Panel>(window, "patients");
    for (const auto& [id, disease] : result.stage.diseases) {
        // The panel's own child count serves as the counter, so it has to start empty for six
        // patients to fit.
        if (patients.childCount() == shown) break;
        auto patient = engine::makeFromLayout("ui/ui/challenge_ui_6.layout", "patient");
        widget<Sprite>(*patient, "portrait").setImage(portraitOf(disease.model, false));
        widget<Label>(*patient, "cured").setText(std::to_string(disease.cured));
        widget<Label>(*patient, "died").setText(std::to_string(disease.died));
        patients.adopt(std::move(patient));
    }
    // Unlike the leave in addEnd(), this one does not go to the map. It is handed to the setback
    // and to the reminder, either of which may use it when the window is already gone, hence the
    // handle.
    const auto leave = [box = engine::Handle<Panel>(window)] {
        FeatureReminder::getInstance().hide();
        if (box) box->parent()->remove();
    };
    showSetback(widget<Panel>(window, "setback"),
                StageMgr::getInstance().setbacks().worst(stage.isLost(result.stage.tally)), leave);
    window.arrange();
    // Shown last, when the window is complete; the buttons wired in addEnd() hide it again.
    FeatureReminder::getInstance().show(leave);
    return window.parent();
}

// Quitting takes effect at once, restarting only when payForStage() calls back. Resuming has an
// empty action, since the stage was never halted.
void askToLeaveStage() {
    constexpr int resume = 605016, restart = 605017, quit = 605018, clock_goes_on = 678420;
    auto& stages = StageMgr::getInstance();
    engine::Node& box = ConfirmBox::show(
        *app().cur_scene,
        {.title = std::string(getlang(stages.row().name)),
         .text = std::string(getlang(clock_goes_on)),
         .choices =
             {{std::string(getlang(quit)), [&stages] { stages.quit(); }, ConfirmBox::red},
              {std::string(getlang(restart)),
               [&stages] { payForStage([&stages](bool with_ticket) { stages.restart(with_ticket); }); },
               ConfirmBox::white},
              {std::string(getlang(resume)), {}, ConfirmBox::green}},
         .width = 640});
    // If the stage ends while the question is still open, the box removes itself. The box owns
    // this registration, so it is dropped with the box.
    box.own(stages.over.listen([&box] { box.remove(); }));
}
