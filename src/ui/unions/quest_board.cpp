/*
 * Keeps the page of quests up to date: a list with the player's own quest, the places on the
 * board, what other members do and the log, and beside it a panel about the chosen one. Events and
 * choices lead to showAll(), which either puts up a notice that there is no race to play or
 * rebuilds both parts. Between those, countDown() rewrites the clocks in place once a second and
 * asks for a rebuild when the number of open places has changed. chosen_ links the two parts: a
 * cell sets it, showList() marks it, and panel_ tells about it.
 */
#include "ui/unions/quest_board.h"

#include <algorithm>
#include <ranges>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/unions/union_match.h"
#include "app/unions/union_mgr.h"
#include "app/unions/union_quests.h"
#include "app/views/goods.h"
#include "app/views/toast_tips.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/unions.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/unions/quest_facts.h"

using engine::Button;
using engine::Label;
using engine::List;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/union_quests.layout";

UnionQuests& quests() {
    return UnionQuests::getInstance();
}

void showMembers() {
    UnionMatch::getInstance().askForMembers();
}

bool isLocked(const UnionQuestSlot& slot) {
    return slot.row().level > HospitalInfo::getInstance().getLevel();
}

// Places may open by the clock alone, so countDown() compares this with the count that the last
// showList() kept in open_.
int openSlots() {
    return static_cast<int>(
        std::ranges::count_if(quests().board(), [](const auto& place) { return place.second.isOpen(); }));
}

engine::NodePtr makeCell(const UnionQuestSlot& slot) {
    const UnionQuestRow& row = slot.row();
    const bool locked = isLocked(slot);
    // The first that applies wins: a place that isn't open rests whatever the player's level, and
    // a super quest above that level still looks locked.
    const char* const form = !slot.isOpen() ? "resting" : locked ? "locked" : isSuper(row) ? "super" : "open";
    auto cell = engine::makeFromLayout(layout, form);
    // countDown() finds the cell again by this name, such as "slot3" for pos 3.
    cell->setName("slot" + std::to_string(slot.pos));
    if (!slot.isOpen()) {
        widget<Label>(*cell, "clock").setText(formatTime(slot.secondsLeft()));
        return cell;
    }
    widget<Sprite>(*cell, "picture").setImage(pictureOf(row));
    if (locked) {
        widget<Label>(*cell, "level").setText(std::to_string(row.level));
    } else {
        widget<Label>(*cell, "goal").setText(shortNumber(row.goal()));
        widget<Label>(*cell, "points").setText(std::to_string(row.score()));
    }
    return cell;
}

engine::NodePtr makeCell(const UnionQuest& quest) {
    auto cell = engine::makeFromLayout(layout, !quest.isOwn() ? "other" : quest.isDone() ? "done" : "own");
    widget<Sprite>(*cell, "picture").setImage(pictureOf(quest.row()));
    widget<Label>(*cell, "progress").setText(progressOf(quest));
    if (quest.isOwn()) cell->setName("own_quest");
    if (!quest.isOwn()) widget<Label>(*cell, "name").setText(nameOfHospital(quest.name));
    return cell;
}

engine::NodePtr makeLine(const UnionQuestLine& line) {
    const UnionQuestRow& row = *UnionQuestRow::get(line.id);
    using Outcome = UnionQuestLine::Outcome;
    const bool done = line.outcome == Outcome::done, goes_on = line.outcome == Outcome::doing;
    const bool given_up = line.outcome == Outcome::given_up;
    // A quest that still runs has the form of a success and differs by its clock. What is neither
    // done, running nor given up gets the plain no.
    auto node = engine::makeFromLayout(layout, done || goes_on ? "success" : "failure");
    widget<Sprite>(*node, "picture").setImage(pictureOf(row));
    widget<Label>(*node, "words").setText(wordsOf(row));
    widget<Label>(*node, "points").setText(std::to_string(line.score));
    widget<Sprite>(*node, "mark")
        .setImage(goes_on    ? "kit/icon_clock.png"
                  : done     ? "kit/icon_yes.png"
                  : given_up ? "kit/icon_flag.png"
                             : "kit/icon_no.png");
    return node;
}

Panel& addCells(List& list) {
    return static_cast<Panel&>(list.addItem(engine::makeFromLayout(layout, "cells")));
}

}  // namespace

UnionQuestBoard::UnionQuestBoard(Panel& page, Panel& window) : page_(page), panel_(page, window) {
    listening_.push_back(quests().listed.listen([this] { showAll(); }));
    // Time runs out by itself.
    listening_.push_back(
        quests().changed.listen([this] { engine::stage().onceUntouched(page_, [this] { showAll(); }); }));
    listening_.push_back(UnionMgr::getInstance().changed.listen([this] { showAll(); }));
    page.every(1, [this] { countDown(); });
    // Others take quests as well, and get on with them.
    constexpr double between_looks = 15;
    page.every(between_looks, [] { quests().refresh(); });
    if (const auto& own = quests().own()) chosen_ = {.pid = own->pid};
    // A quest that was there before the page opened counts as seen. Only one that turns up later,
    // when had_own_ is false, moves the choice to itself in showAll().
    had_own_ = quests().own().has_value();
    quests().refresh();
    showAll();
}

void UnionQuestBoard::showAll() {
    constexpr int next_race = 609394, missed = 609395, race_is_over = 609380;
    const UnionRace& race = UnionMgr::getInstance().getUnionInfo().race;
    auto& waiting = widget<Panel>(page_, "waiting");
    // wait() adds a form on each call, so the last one has to go first.
    waiting.removeChildren();
    const bool waits = !race.runs || !race.takes_part;
    for (Panel* const part : {&widget<Panel>(page_, "board"), &widget<Panel>(page_, "details")})
        part->setVisible(!waits);
    waiting.setVisible(waits);
    if (!race.runs) {
        // Never tells less than a minute: with race.next at 1000 and the server at 1010 the
        // difference is -10, and 60 seconds are shown.
        const auto left = std::max<std::int64_t>(60, race.next - app().server_time);
        return wait(race.next ? fillText(next_race, formatTime(left)) : std::string(getlang(race_is_over)));
    }
    if (!race.takes_part) return wait(std::string(getlang(missed)));

    // Whoever has taken one wants to see it.
    const auto& own = quests().own();
    if (own && !had_own_) chosen_ = {.pid = own->pid};
    had_own_ = own.has_value();
    showList();
    panel_.show(chosen_);
}

void UnionQuestBoard::wait(const std::string& words) {
    auto& waiting = widget<Panel>(page_, "waiting");
    Panel& shown = static_cast<Panel&>(waiting.adopt(engine::makeFromLayout(layout, "waiting")));
    widget<Label>(shown, "words").setText(words);
    widget<Button>(shown, "members").onClick(showMembers);
    waiting.arrange();
}

void UnionQuestBoard::showList() {
    open_ = openSlots();
    auto& list = widget<List>(page_, "list");
    list.clear();
    const auto add = [this](Panel& cells, engine::NodePtr made, const ChosenQuest& quest) {
        auto& cell = static_cast<Button&>(cells.adopt(std::move(made)));
        if (quest == chosen_) cell.setImage("kit/card_blue.png");
        // The callers pass temporaries, so the handler keeps its own copy of quest.
        cell.onClick([this, quest] { choose(quest); });
    };
    const auto& own = quests().own();
    // Each group has its own panel of cells, and an empty group adds none.
    if (own) add(addCells(list), makeCell(*own), {.pid = own->pid});
    if (!quests().board().empty()) {
        Panel& cells = addCells(list);
        for (const UnionQuestSlot& slot : std::views::values(quests().board()))
            add(cells, makeCell(slot), {.pos = slot.pos});
    }
    // A full union has more of them than fit.
    if (!quests().others().empty()) {
        Panel& cells = addCells(list);
        for (const UnionQuest& quest : quests().others()) add(cells, makeCell(quest), {.pid = quest.pid});
    }
    auto& heading = list.addItem(engine::makeFromLayout(layout, "log_heading"));
    widget<Button>(heading, "members").onClick(showMembers);
    // The quest under way is put on top of the log, as a line made up here from own.
    if (own) list.addItem(makeLine({UnionQuestLine::Outcome::doing, own->id, own->score}));
    for (const UnionQuestLine& line : quests().log()) list.addItem(makeLine(line));
    list.arrange();
}

void UnionQuestBoard::choose(const ChosenQuest& quest) {
    constexpr int opens_later = 502420;
    // A locked quest says why on every tap, even when it is chosen already, since this comes
    // before the comparison. It may be chosen all the same.
    const auto slot = quests().board().find(quest.pos);
    if (slot != quests().board().end() && slot->second.isOpen() && isLocked(slot->second))
        toast(fillText(opens_later, slot->second.row().level));
    if (quest == chosen_) return;
    // Copied first: showAll() clears the cells, and quest lives in the handler of one of them, so
    // it may not be used after that.
    chosen_ = quest;
    showAll();
}

void UnionQuestBoard::countDown() {
    // The rebuild waits until the page isn't touched, so that no cell goes from under a finger.
    // Until then the clocks stand still.
    if (open_ != openSlots()) return engine::stage().onceUntouched(page_, [this] { showAll(); });
    for (const UnionQuestSlot& slot : std::views::values(quests().board())) {
        // Only closed places have a clock. There may be no cell for one, as when no race has run
        // since the page opened.
        engine::Node* const cell = slot.isOpen() ? nullptr : page_.find("slot" + std::to_string(slot.pos));
        if (cell) widget<Label>(*cell, "clock").setText(formatTime(slot.secondsLeft()));
    }
    engine::Node* const own = quests().own() ? page_.find("own_quest") : nullptr;
    if (own) widget<Label>(*own, "progress").setText(progressOf(*quests().own()));
    panel_.countDown(chosen_);
}
