/*
 * Keeps the signs on the hospital's buildings in step with the calendar, the daily quests and the
 * lucky wheel. begin() hangs the signs on those buildings that exist and listens to the three
 * modules; show() then decides anew which signs are seen, after each change and every two seconds.
 * Handles of signs whose building is missing stay empty, and are tested before use. Rewards that
 * arrive while the quests' window is closed are collected and told in one greeting.
 */
#include "ui/daily/day_signs.h"

#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/daily/daily_login.h"
#include "app/daily/lucky_wheel.h"
#include "app/hospital_info.h"
#include "app/map/objects_loader.h"
#include "app/progress/tutorial.h"
#include "app/views/attention.h"
#include "app/views/greetings.h"
#include "app/views/heralds.h"
#include "data/lang.h"
#include "data/new_functions.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "net/server_messages.h"
#include "ui/daily/daily_quest_view.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/news_plate.h"

using engine::Point;
using engine::Sprite;

namespace {

// In seconds. The timer catches what show() depends on but no listener here reports.
constexpr double look_again = 2;

// From the upper left of the board's picture.
constexpr std::array<Point, DailyQuests::places> paper_places = {
    {{17, -29}, {30.3f, -35.6f}, {43.6f, -42.3f}}};
constexpr Point news_place{58, -22};

// Null where no such building stands, so callers test the result.
EntryBuilding* building(std::string_view group) {
    return ObjectsLoader::getInstance().building(group);
}

// Its reward waits at the board.
bool isAnyDone() {
    // Places count from 1, and a place without a quest gives null.
    for (int place = 1; place <= DailyQuests::places; ++place) {
        const DailyQuest* const quest = DailyQuests::getInstance().quest(place);
        if (quest && quest->isDone()) return true;
    }
    return false;
}

}  // namespace

void DaySigns::begin() {
    if (EntryBuilding* const calendar = building("dailylogin")) {
        calendar->onTap([] { DailyLogin::getInstance().visit(); });
        // At its side: from the front door one sees it below the counters.
        present_ = calendar->addSign("dailylogin/present_waits.png", {8, calendar->size().height / 2});
    }
    if (EntryBuilding* const machine = building("gb_house")) {
        auto& lamps = addLoop(*machine, "quest/lucky_slots", 0.125);
        lamps.setPosition({machine->size().width / 2, machine->size().height / 2});
        free_spin_ =
            machine->addSign("gamble/free_spin.png", {machine->size().width / 2, machine->size().height - 8});
    }
    if (EntryBuilding* const board = building("quest_board")) dressBoard(*board);
    listening_.push_back(DailyLogin::getInstance().changed.listen([this] { show(); }));
    listening_.push_back(DailyQuests::getInstance().changed.listen([this] { show(); }));
    // With the window open, the reward is shown at once and nothing is collected.
    listening_.push_back(DailyQuests::getInstance().rewarded.listen([this](const DailyQuest& quest) {
        // What was done by midnight has been paid by itself.
        if (DialogManager::getInstance().isOpen(DialogId::daily_quests)) return showDailyQuestReward({quest});
        // Added before asking whether a greeting waits, so a later reward joins the one already
        // waiting. Of three rewards in a row, the first adds the greeting and the other two only
        // lengthen the list.
        paid_.push_back(quest);
        // Fetched now, while this reward is being reported, and kept until the greeting calls its
        // second function.
        paid_seen_.push_back(ServerMessages::getInstance().whenSeen());
        auto& greetings = Greetings::getInstance();
        if (greetings.isWaiting(Greeting::quest)) return;
        greetings.add(
            Greeting::quest, [this] { showDailyQuestReward(std::exchange(paid_, {})); },
            [this] {
                // The exchange empties the list, so no callback runs twice. An empty std::function
                // would throw when called, hence the test.
                for (const auto& seen : std::exchange(paid_seen_, {})) {
                    if (seen) seen();
                }
            });
    }));
    listening_.push_back(LuckyWheel::getInstance().changed.listen([this] { show(); }));
    // The tutorial ends, or the player has read the board.
    listening_.push_back(engine::scheduler().every(look_again, [this] { show(); }));
}

void DaySigns::dressBoard(EntryBuilding& board) {
    // The upper left corner, as y grows upwards. On a board 90 high the first paper stands at (17,
    // 61).
    const Point corner{0, board.size().height};
    for (std::size_t i = 0; i < papers_.size(); ++i) {
        // Starts with the picture of an empty place, which it keeps until showBoard() finds a
        // quest for it.
        auto& paper = board.add<Sprite>("dailyquest/dailyquest_b.png");
        paper.setPosition(corner + paper_places[i]);
        papers_[i] = paper;
    }
    auto& news = board.add<Sprite>("dailyquest/newdailyquest.png");
    news.setScale(0.6f);
    news.setPosition(corner + news_place);
    // It stands out from the board.
    news.setSwallowsTouches(false);
    // A touch on the sign is handed on to the board, so that it counts as one on the board itself.
    news.onTouch([&board](const engine::Touch& touch) { return board.touched(touch); });
    news_ = news;
}

void DaySigns::show() {
    // The signs for the present and the free spin are wanted only on the player's own grounds and
    // after the tutorial.
    const bool is_home = app().isMyCity && Tutorial::getInstance().isOver();
    const int level = HospitalInfo::getInstance().getLevel();
    auto& heralds = Heralds::getInstance();
    if (present_)
        heralds.show(Herald::day_present, *present_, is_home && DailyLogin::getInstance().waiting());
    if (free_spin_)
        heralds.show(
            Herald::free_spin, *free_spin_,
            is_home && level >= levelOf(NewFunction::lucky_wheel) && LuckyWheel::getInstance().isFree());
    // Below this level the papers are left as dressBoard() made them, and no news is shown.
    if (level >= levelOf(NewFunction::daily_quests)) showBoard();
}

void DaySigns::showBoard() {
    const auto& quests = DailyQuests::getInstance();
    for (int place = 1; place <= DailyQuests::places; ++place) {
        // Places count from 1, the array from 0. The handle is empty if there is no board.
        auto& paper = papers_[static_cast<std::size_t>(place) - 1];
        if (!paper) continue;
        const DailyQuest* const quest = quests.quest(place);
        paper->setImage(!quest            ? "dailyquest/dailyquest_b.png"
                        : quest->isDone() ? "dailyquest/dailyquest_done.png"
                                          : "dailyquest/dailyquest_a.png");
    }
    // A done quest keeps the sign up even after the news has been read, since its reward still
    // waits.
    const bool pays = isAnyDone();
    if (news_)
        Heralds::getInstance().show(Herald::daily_quests, *news_,
                                    app().isMyCity && (quests.hasNews() || pays));
    if (pays && app().isMyCity && Tutorial::getInstance().isOver()) tellOfFirstDone();
}

// Patients do them by themselves, and whoever has never been at the board wouldn't know.
void DaySigns::tellOfFirstDone() {
    const std::string key = app().player_id + "_knows_quest_board";
    // The flag is set at the first call whatever the store says, so the store is read once and
    // show() may come here every two seconds. The flag goes with this object; the stored key, one
    // for each player, outlasts it.
    if (std::exchange(has_told_of_board_, true) || engine::store().boolean(key)) return;
    Attention::getInstance().tell(
        News::quest,
        []() -> engine::Node* {
            constexpr int daily_quests = 606244, one_is_done = 698477;
            // Looked up when the message is to be made, not when it was asked for: by then the
            // quest may have been handed in, and there is nothing left to tell.
            EntryBuilding* const board = building("quest_board");
            if (!board || !isAnyDone()) return nullptr;
            return tellOfNew(std::string(board->type().picture), getlang(daily_quests), getlang(one_is_done),
                             [] {
                                 // Found again at the tap, so that no pointer to the building has
                                 // to outlive the message.
                                 if (EntryBuilding* const there = building("quest_board")) there->enter();
                             });
        },
        [key] {
            // Written only in this second function, so a message that was asked for but never got
            // this far can be told in a later session.
            engine::store().setBoolean(key, true);
            engine::store().flush();
        });
}
