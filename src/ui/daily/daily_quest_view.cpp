/*
 * Fills the window of the daily quests and shows the popup for what finished quests have paid.
 * show() rebuilds the rows from DailyQuests whenever that raises changed, so the rows keep no
 * state of their own; a timer beside it only moves the clock. A tap on a done row hands the quest
 * in, a tap on another leads to where it is done. The popup is a free function, as it is also
 * wanted while the window is closed: it closes the window, adds up the rewards, and may open the
 * window again when it is left.
 */
#include "ui/daily/daily_quest_view.h"

#include <algorithm>
#include <map>
#include <set>
#include <string>

#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/hospital_time.h"
#include "app/views/claimed.h"
#include "app/views/goods.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "ui/daily/quest_ways.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/popup.h"
#include "ui/windows/state_bar.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/dailyquest_ui.layout";
constexpr const char* popup = "ui/daily_quest_reward.layout";

DailyQuests& quests() {
    return DailyQuests::getInstance();
}

// The layout has one piece for a done quest and one for an open one. Only "claim" is looked up in
// the first and only "go" in the second, so each piece needs just its own button.
engine::NodePtr makeRow(const DailyQuest& quest, int place) {
    auto row = engine::makeFromLayout(layout, quest.isDone() ? "done" : "quest");
    widget<Sprite>(*row, "picture").setImage("dailyquest/" + std::string(quest.kind->quest_img));
    widget<Label>(*row, "name").setText(getlang(quest.kind->quest_name));
    widget<Label>(*row, "words").setText(quest.words());
    showProgress(widget<Panel>(*row, "share"), quest.tally);
    for (const auto& [item, number] : quest.rewards)
        widget<Panel>(*row, "rewards").adopt(makeGoods(item, number));
    if (quest.isDone()) {
        // The place is copied rather than the quest kept by reference, as the list of quests may
        // change while the row still stands.
        widget<Button>(*row, "claim").onClick([place] { quests().handIn(place); });
    } else {
        widget<Button>(*row, "go").onClick([kind = quest.kind->quest_type] {
            closeWindow(DialogId::daily_quests);
            leadToQuest(DailyKind{kind});
        });
    }
    return row;
}

bool isAnyDone() {
    for (int place = 1; place <= DailyQuests::places; ++place) {
        if (const DailyQuest* const quest = quests().quest(place); quest && quest->isDone()) return true;
    }
    return false;
}

// Only where another one has come can there be something new.
void showNewsOfBoard(Panel& paper) {
    // The ids of the quests now on the board, in a std::set because the std::ranges::includes
    // below needs both sides sorted.
    const auto board = [] {
        std::set<std::string> ids;
        for (int place = 1; place <= DailyQuests::places; ++place) {
            if (const DailyQuest* const quest = quests().quest(place)) ids.insert(quest->id);
        }
        return ids;
    };
    auto& news = widget<Label>(paper, "news");
    news.setVisible(false);
    // The ids are taken once, as the popup opens, and compared five times a second. With {5, 6, 7}
    // before, a board of {5, 7} is still included and stays silent, while {5, 7, 8} brings the 8
    // and shows the label, which then stays.
    paper.every(0.2, [&news, board, before = board()] {
        if (!std::ranges::includes(before, board())) news.setVisible(true);
    });
}

}  // namespace

// The listener stands before ask(), so a change that the answer brings is drawn. Until then show()
// draws what is already known, and countDown() fills the clock without waiting for the timer's
// first second.
DailyQuestView::DailyQuestView(Panel& window) : window_(window) {
    changed_ = quests().changed.listen([this] { show(); });
    window.every(1, [this] { countDown(); });
    quests().ask();
    show();
    countDown();
}

void DailyQuestView::show() {
    // This also runs inside the handler of changed, so read() must not raise changed itself, or
    // show() would call itself without end.
    quests().read();
    auto& rows = widget<Panel>(window_, "quests");
    rows.removeChildren();
    for (int place = 1; place <= DailyQuests::places; ++place) {
        if (const DailyQuest* const quest = quests().quest(place)) rows.adopt(makeRow(*quest, place));
    }
    // Somebody looks in and says when there are more.
    if (rows.childCount() < DailyQuests::places) rows.adopt(engine::makeFromLayout(layout, "empty"));
    window_.arrange();
}

void DailyQuestView::countDown() {
    widget<Label>(window_, "clock").setText(clockText(HospitalTime::secondsToNextDay()));
}

void showDailyQuestReward(const std::vector<DailyQuest>& done) {
    // Asked before the window is closed, since afterwards the answer would be no in any case.
    const bool was_on_board = DialogManager::getInstance().isOpen(DialogId::daily_quests);
    closeWindow(DialogId::daily_quests);
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return;
    constexpr float darkness = 51;
    Panel& paper = addPopup(*layer, popup, 0, darkness);
    std::string words;
    std::map<int, std::int64_t> gains;
    for (const DailyQuest& quest : done) {
        words += (words.empty() ? "" : "\n") + quest.words();
        // Rewards of the same item are added up: quests that pay 3600 and 3360 of one item give a
        // single entry of 6960. The map also puts the entries in order of their item numbers.
        for (const auto& [item, number] : quest.rewards) gains[item] += number;
    }
    constexpr float line = 26, gain_width = 122, margins = 60;
    const engine::Size usual = paper.size();
    // The usual height already has room for one line of words, so done must hold at least one
    // quest. Two quests with two kinds of reward need a width of 2 * 122 + 60 = 304, if the layout
    // isn't wider, and 26 more in height.
    paper.setSize({std::max(usual.width, static_cast<float>(gains.size()) * gain_width + margins),
                   usual.height + line * static_cast<float>(done.size() - 1)});
    // In the corner: what is read stands in the middle.
    constexpr engine::Point corner{-38, 62};
    // Comes after setSize(), as the corner is reckoned from the final width: 304 puts the stamp at
    // x = 266.
    stamp(paper, engine::Point{paper.size().width, 0} + corner);
    widget<Label>(paper, "words").setText(words);
    showNewsOfBoard(paper);
    for (const auto& [item, number] : gains) {
        engine::Node& gain = widget<Panel>(paper, "rewards").adopt(engine::makeFromLayout(popup, "reward"));
        widget<Sprite>(gain, "icon").setImage("img/" + iconOf(item));
        widget<Label>(gain, "count").setText("+" + formatNumber(number));
    }
    RewardAnimate::getInstance().takeNamed({gains.begin(), gains.end()});
    paper.arrange();
    // The popup's parent is the veil that darkens what lies behind. Removing the veil takes the
    // paper with it.
    auto& veil = static_cast<Panel&>(*paper.parent());
    const auto leave = [&veil, was_on_board] {
        veil.remove();
        // The next one is claimed there.
        if (was_on_board && isAnyDone()) openWindow(DialogId::daily_quests);
    };
    widget<Button>(paper, "fine").onClick(leave);
    closeOnTouch(veil, leave);
}
