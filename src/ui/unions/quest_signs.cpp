/*
 * Keeps the map's signs of the union quests in step with the game. At the start the flag and the
 * present are hung on the quest building and the listeners are set; a change then leads to
 * showRace or showBubble, which read the present state afresh. The bubble is made when there is an
 * own quest, filled again each second by its own timer, and slides out when the quest is gone. The
 * bubble's handle is what tells the methods whether there is one to fill.
 */
#include "ui/unions/quest_signs.h"

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/map/objects_loader.h"
#include "app/unions/union_mgr.h"
#include "app/unions/union_quests.h"
#include "app/views/greetings.h"
#include "app/views/heralds.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/unions.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "ui/unions/quest_facts.h"
#include "ui/unions/union_quest_view.h"

using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

// Beside the number of builders. On a narrow screen an emergency tells there of its patients: then below what
// waits to be told.
constexpr float beside_builders = 132, below_top = 90;
// A screen 1000 wide is under 1120, so the bubble stands 80 from the left and 212 below the top.
// From 1120 on it stands at 132 and 90.
constexpr float narrow = 1120, beside_menu = 80, below_news = 212;
constexpr double slide_seconds = 0.3;

const std::optional<UnionQuest>& own() {
    return UnionQuests::getInstance().own();
}

void openQuests() {
    constexpr int join_first = 609418;
    if (!UnionMgr::getInstance().getUnionInfo().exists()) return toast(join_first);
    openWindow(DialogId::union_quests);
}

void openPrizes() {
    const UnionRace& race = UnionMgr::getInstance().getUnionInfo().race;
    // When a place and rewards both wait, the ranking page wins.
    openWindow(DialogId::union_quests, race.place_waits ? RacePage::ranking : RacePage::rewards);
}

}  // namespace

void UnionQuestSigns::begin() {
    // Without the building both handles stay empty, which showRace tests for. The greeting and the
    // bubble do not need it.
    if (EntryBuilding* const building = ObjectsLoader::getInstance().building("task_building")) {
        building->onTap(openQuests);
        auto& flag = building->add<Sprite>("task/race_flag_finish.png");
        flag.setPosition({building->size().width / 2, building->size().height - 12});
        flag_ = flag;
        prize_ = building->addSign("dailylogin/present_waits.png",
                                   {building->size().width / 2, building->size().height}, openPrizes);
    }
    listening_.push_back(UnionMgr::getInstance().changed.listen([this] { showRace(); }));
    listening_.push_back(UnionQuests::getInstance().changed.listen([this] { showBubble(); }));
    // The present and the bubble both depend on isMyCity, so both are worked out again.
    listening_.push_back(app().hospital_changed.listen([this] {
        showBubble();
        showRace();
    }));
    // The listeners hear only of later changes, so what holds already is shown here.
    showRace();
    showBubble();
}

void UnionQuestSigns::showRace() {
    const UnionRace& race = UnionMgr::getInstance().getUnionInfo().race;
    // Either kind alone is enough to swap the flag for the present, even while the race runs. With
    // one of each, the greeting counts 2 once the race has ended.
    const int prizes = race.place_waits + race.rewards_wait;
    if (flag_) flag_->setVisible(race.runs && !prizes);
    if (prize_) Heralds::getInstance().show(Herald::race_prizes, *prize_, app().isMyCity && prizes);
    // While it runs, there are more to come.
    Greetings::getInstance().count(Greeting::race_prizes, race.runs ? 0 : static_cast<std::size_t>(prizes),
                                   openPrizes);
}

void UnionQuestSigns::showBubble() {
    if (!own()) return slideOut();
    if (!bubble_) makeBubble();
    // The handle is still empty if the layer was missing. The next change tries again.
    if (!bubble_) return;
    bubble_->setVisible(app().isMyCity);
    fillBubble();
}

void UnionQuestSigns::makeBubble() {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return;
    Panel& bubble = loadLayout(*layer, "ui/ui/union_quest_bubble.layout", below_windows::signs);
    bubble.setName("union_quest_bubble");
    bubble_ = bubble;
    const auto place = [&bubble] {
        const engine::Size screen = engine::stage().size();
        const engine::Point corner = screen.width < narrow ? engine::Point{beside_menu, below_news}
                                                           : engine::Point{beside_builders, below_top};
        // Heights count from the bottom: on a screen 640 high, a bubble 60 high at the wide place
        // gets 640 - 90 - 30 = 520.
        return engine::Point{corner.x + bubble.size().width / 2,
                             screen.height - corner.y - bubble.size().height / 2};
    };
    // It starts beyond the left edge: at the wide place its middle is at 132 + half - width - 132,
    // so its right side just touches 0.
    bubble.setPosition(place() - engine::Point{bubble.size().width + beside_builders, 0});
    bubble.run(engine::moveTo(slide_seconds, place()));
    // The bubble owns this registration because the callback refers to it and must not outlive it.
    bubble.own(engine::engine().resized.listen([&bubble, place] { bubble.setPosition(place()); }));
    bubble.every(1, [this] { fillBubble(); });
    static_cast<engine::Button&>(bubble).onClick(
        [] { openWindow(DialogId::union_quests, RacePage::quests); });
}

void UnionQuestSigns::fillBubble() {
    constexpr int done = 609411, too_late = 609412;
    // The timer of a bubble that is sliding out still calls this, when the handle is already
    // empty.
    if (!own() || !bubble_) return;
    widget<Sprite>(*bubble_, "icon").setImage(pictureOf(own()->row()));
    widget<Label>(*bubble_, "progress").setText(progressOf(*own()));
    widget<Label>(*bubble_, "time")
        .setText(own()->isOver() ? std::string(getlang(own()->isDone() ? done : too_late))
                                 : formatTime(own()->secondsLeft()));
    auto& mark = widget<Sprite>(*bubble_, "mark");
    mark.setImage(own()->isDone() ? "kit/check_on.png" : "kit/icon_no.png");
    // Asked before setVisible below, so the pulse starts when the mark appears and not again with
    // each second. A restart would also take a size from the middle of a pulse for the normal one.
    if (own()->isOver() && !mark.visible()) {
        const float size = mark.scaleX();
        mark.run(repeatForever(sequence(engine::scaleTo(0.4, 1.2f * size), engine::scaleTo(0.4, size))));
    }
    mark.setVisible(own()->isOver());
}

void UnionQuestSigns::slideOut() {
    if (!bubble_) return;
    Panel& bubble = *bubble_;
    // Emptied before the slide, so a second call does nothing and a new quest meanwhile gets a
    // bubble of its own. The actions keep the old one by reference until it removes itself.
    bubble_ = {};
    const engine::Point away = bubble.position() - engine::Point{bubble.size().width + beside_builders, 0};
    bubble.run(sequence(engine::moveTo(slide_seconds, away), engine::call([&bubble] { bubble.remove(); })));
}
