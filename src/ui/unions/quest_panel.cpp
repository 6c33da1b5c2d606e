/*
 * Fills the place beside the list with one form for the choice: a quest under way, one on offer, a
 * place that opens later, or a hint when there is none of these. show() looks for a member's quest
 * first and a place on the board second, and builds the form anew; countDown() makes the same
 * choice but mostly rewrites labels in the form that stands. Keys that take, drop or pay for
 * something first put a question through ask() or askForGems(), and only a yes reaches quests().
 * Handing in a finished quest needs no question.
 */
#include "ui/unions/quest_panel.h"

#include <algorithm>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/contests/stage_mgr.h"
#include "app/controls/confirm_boxes.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/unions/union_mgr.h"
#include "app/unions/union_quests.h"
#include "app/views/open_while.h"
#include "app/views/toast_tips.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/union_race.h"
#include "data/unions.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/help/window_help.h"
#include "ui/patients/disease_facts.h"
#include "ui/unions/quest_facts.h"
#include "ui/windows/state_bar.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/union_quests.layout";
constexpr int super_cure = 632847, super_affix = 632848;

UnionQuests& quests() {
    return UnionQuests::getInstance();
}

const UnionRecord& home() {
    return UnionMgr::getInstance().getUnionInfo();
}

// What is in the way of doing it; empty when nothing is.
std::string obstacleTo(const UnionQuestRow& quest) {
    constexpr int others_first = 605032;
    // Each patient that the quest sends counts, cured or not.
    if (quest.sendsPatients()) return obstacleToCure(quest.second_parameter);
    // With highest() at 40, a challenge at 41 is open and one at 42 is closed. Other kinds that
    // send nobody have no obstacle.
    const bool is_closed = quest.kind() == UnionQuestKind::challenge &&
                           quest.first_parameter > StageMgr::getInstance().highest() + 1;
    return is_closed ? std::string(getlang(others_first)) : std::string();
}

// Nobody's quest outlives the race.
std::int64_t secondsFor(const UnionQuestRow& quest) {
    // With 3000 seconds left of the race, a quest of 7200 gets 3000. After the end the difference
    // is below 0, and 0 is given.
    return std::clamp<std::int64_t>(home().race.ends - app().server_time, 0, quest.time);
}

// Why the player can't have it; empty when nothing speaks against it. Others may be further: the board has
// something for each member.
std::string refusalOf(const UnionQuestRow& quest) {
    constexpr int needs_level = 606302, has_one = 691518, has_had_all = 691519;
    // The first reason found is the one told, so the level comes before a quest in hand, and that
    // before the count for this race.
    if (quest.level > HospitalInfo::getInstance().getLevel()) return fillText(needs_level, quest.level);
    if (quests().own()) return std::string(getlang(has_one));
    return home().race.questsLeft() > 0 ? std::string() : std::string(getlang(has_had_all));
}

bool mayBuyAnother() {
    // One more can be bought only when none is left, and not again once bought is set.
    return home().race.questsLeft() <= 0 && !home().race.bought;
}

// Until the race is over, or what it is about.
void ask(Panel& window, std::string question, int button, std::function<void()> yes,
         ConfirmBox::Look look = ConfirmBox::green, std::function<bool()> holds = {}) {
    engine::Node& box =
        NoticeBox::show(window, std::move(question), std::string(getlang(button)), std::move(yes), {}, look);
    // The end is copied when the box opens, so a later race doesn't keep an old question alive.
    // holds may be empty and must be tested, as calling an empty std::function throws.
    openWhile(box, [ends = home().race.ends, holds = std::move(holds)] {
        return app().server_time < ends && (!holds || holds());
    });
}

// Asks before gems are spent, if there are enough.
void askForGems(Panel& window, int question, int price, int button, std::function<void()> yes,
                std::function<bool()> holds = {}) {
    // Without enough gems no question is put, and yes is dropped.
    if (hasGems(price))
        ask(window, fillText(question, price), button, agreeing({.gems = price}, std::move(yes)),
            ConfirmBox::blue, std::move(holds));
}

void showHead(Panel& form, const UnionQuestRow& row, int points, std::int64_t seconds) {
    widget<Sprite>(form, "picture").setImage(pictureOf(row));
    widget<Label>(form, "words").setText(wordsOf(row));
    widget<Label>(form, "points").setText(formatNumber(points));
    widget<Label>(form, "time").setText(formatTime(seconds));
    form.find("super")->setVisible(isSuper(row));
    widget<Label>(form, "title")
        .setText(getlang(row.kind() == UnionQuestKind::super_cure ? super_cure : super_affix));
    constexpr int super_quests = 632849, lines = 3;
    auto& about = widget<Button>(form, "about");
    about.setVisible(isSuper(row));
    explainWith(about, super_quests + 1, lines, super_quests);
}

// Patients earn their points one by one.
void showSteps(Panel& form, const UnionQuest& quest) {
    constexpr int cured = 609362;
    showProgress(widget<Panel>(form, "share"), {.now = quest.finished, .needed = quest.row().goal()});
    auto& healthy = widget<Label>(form, "cured");
    // Hidden while nobody is finished, when it would say "0/0". The second number is those
    // finished, not the goal.
    healthy.setVisible(quest.row().sendsPatients() && quest.finished);
    healthy.setText(fillText(cured, std::to_string(quest.cured) + "/" + std::to_string(quest.finished)));
    // Overwrites the points from showHead(), so it has to run after that: 120 earned of 300 shows
    // as "120/300".
    if (quest.row().sendsPatients())
        widget<Label>(form, "points")
            .setText(formatNumber(quest.score) + "/" + formatNumber(quest.row().score()));
}

// Gives a pointer into quests(), for use at once and not for keeping, as what members do changes.
// Null when nobody has such a quest.
const UnionQuest* questOf(const std::string& pid) {
    const auto& own = quests().own();
    if (own && own->pid == pid) return &*own;
    const auto& others = quests().others();
    const auto found = std::ranges::find(others, pid, &UnionQuest::pid);
    return found == others.end() ? nullptr : &*found;
}

const UnionQuestSlot* slotAt(int pos) {
    const auto found = quests().board().find(pos);
    return found == quests().board().end() ? nullptr : &found->second;
}

}  // namespace

UnionQuestPanel::UnionQuestPanel(Panel& page, Panel& window)
    : page_(page), window_(window), place_(widget<Panel>(page, "chosen")) {}

void UnionQuestPanel::show(const ChosenQuest& chosen) {
    // The explanation may belong to a sign in the old form, so it closes before that form is
    // removed.
    explanation_.close();
    place_.removeChildren();
    if (const UnionQuest* const quest = questOf(chosen.pid)) {
        showRunning(*quest);
    } else if (const UnionQuestSlot* const slot = slotAt(chosen.pos)) {
        slot->isOpen() ? showOffer(*slot) : showComing(*slot);
    } else {
        showNothing();
    }
    place_.arrange();
}

void UnionQuestPanel::countDown(const ChosenQuest& chosen) {
    const UnionQuest* const quest = questOf(chosen.pid);
    const UnionQuestSlot* const slot = slotAt(chosen.pos);
    // These cases must match those of show(), as each label is looked for in the form that show()
    // has built.
    if (quest) {
        widget<Label>(place_, "time").setText(formatTime(quest->secondsLeft()));
        showSteps(place_, *quest);
    } else if (slot && !slot->isOpen()) {
        widget<Label>(place_, "time").setText(formatTime(slot->secondsLeft()));
        // The price goes by the seconds left, so it is worked out anew along with the clock.
        showPrice(widget<Button>(place_, "refresh"), {.gems = openPlacePrice(slot->secondsLeft())});
    } else if (slot && slot->locked_until == app().server_time) {
        // In the second when the place opens, the form for a coming quest has to give way to the
        // offer.
        show(chosen);
    } else if (slot) {
        // Stays the same until the race's end is nearer than quest.time, and only then runs down.
        widget<Label>(place_, "time").setText(formatTime(secondsFor(slot->row())));
    }
}

Panel& UnionQuestPanel::make(const char* form) {
    // show() has emptied place_, so this form is alone in it, and names looked up there can't meet
    // an older one.
    return static_cast<Panel&>(place_.adopt(engine::makeFromLayout(layout, form)));
}

void UnionQuestPanel::showNothing() {
    constexpr int choose_one = 609359, all_done = 609391;
    Panel& form = make("nothing");
    widget<Label>(form, "words").setText(getlang(home().race.questsLeft() > 0 ? choose_one : all_done));
    auto& buy = widget<Button>(form, "buy");
    buy.setVisible(mayBuyAnother());
    showPrice(buy, {.gems = another_quest_price});
    buy.onClick([this] { buyAnother(); });
}

// --- A quest on the board

void UnionQuestPanel::showOffer(const UnionQuestSlot& slot) {
    constexpr int how_hard = 632380;
    const UnionQuestRow& row = slot.row();
    const int level = HospitalInfo::getInstance().getLevel();
    Panel& form = make("offer");
    showHead(form, row, row.score(), secondsFor(row));
    showTraits(form, slot);
    auto& difficulty = widget<Label>(form, "difficulty");
    difficulty.setVisible(isSuper(row));
    // Without a row for the level, the label keeps what the layout gave it.
    if (const auto* const flow = PatientFlowRow::of(level)) {
        const bool cures = row.kind() == UnionQuestKind::super_cure;
        difficulty.setText(fillText(how_hard, cures ? flow->union_cure_value : flow->union_trait_cure_value));
    }
    auto& away = widget<Button>(form, "away");
    away.setVisible(home().mayLead());
    // The slot is copied into the handlers, since the board may have changed by the time the
    // player answers.
    away.onClick([this, slot] {
        constexpr int sure = 609382, yes = 609385;
        ask(
            window_, std::string(getlang(sure)), yes, [slot] { quests().throwAway(slot); }, ConfirmBox::red);
    });
    auto& start = widget<Button>(form, "start");
    auto& buy = widget<Button>(form, "buy");
    // Just one of the two keys is seen: buying replaces starting once no quest is left and one
    // more is still for sale.
    start.setVisible(!mayBuyAnother());
    start.setEnabled(refusalOf(row).empty() && slot.locked_until <= app().server_time);
    start.onClick([this, slot] { take(slot); });
    buy.setVisible(mayBuyAnother());
    buy.setEnabled(row.level <= level);
    showPrice(buy, {.gems = another_quest_price});
    buy.onClick([this] { buyAnother(); });
    for (Button* const button : {&start, &buy}) {
        button->onRefused([&row] {
            // A start that only waits for locked_until has no reason to tell, so nothing pops up
            // then.
            if (const std::string why = refusalOf(row); !why.empty()) toast(why);
        });
    }
}

void UnionQuestPanel::showTraits(Panel& form, const UnionQuestSlot& slot) {
    constexpr int strongest = 3;
    auto& traits = widget<Panel>(form, "traits");
    for (const int trait : slot.traits) {
        auto& sign = traits.adopt(engine::makeFromLayout(layout, "trait"));
        widget<Sprite>(sign, "icon").setImage("affix/interface_affix_" + std::to_string(trait) + ".png");
        static_cast<Button&>(sign).onClick(
            [this, &sign, trait] { explanation_.toggle(page_, sign, meaningOf(trait, strongest)); });
    }
}

void UnionQuestPanel::take(const UnionQuestSlot& slot) {
    constexpr int in_a_stage = 609370, sure = 609383, yes = 502632;
    if (isBusy({Busy::tournament})) return;
    if (slot.row().sendsPatients() && goesOn(Busy::stage)) return toast(in_a_stage);
    // An obstacle doesn't forbid the quest: it becomes the question, in a red box, and a yes still
    // takes it.
    const std::string obstacle = obstacleTo(slot.row());
    ask(
        window_, obstacle.empty() ? std::string(getlang(sure)) : obstacle, yes,
        [slot] { quests().take(slot); }, obstacle.empty() ? ConfirmBox::green : ConfirmBox::red);
}

void UnionQuestPanel::buyAnother() {
    constexpr int sure = 609392, yes = 609393;
    askForGems(window_, sure, another_quest_price, yes, [] { quests().buyAnother(); });
}

void UnionQuestPanel::showComing(const UnionQuestSlot& slot) {
    constexpr int super_quests = 632867;
    Panel& form = make("coming");
    widget<Label>(form, "time").setText(formatTime(slot.secondsLeft()));
    widget<Label>(form, "super_quests")
        .setText(fillText(super_quests, std::to_string(home().race.super_quests) + "/" +
                                            std::to_string(super_quests_a_race)));
    auto& refresh = widget<Button>(form, "refresh");
    showPrice(refresh, {.gems = openPlacePrice(slot.secondsLeft())});
    refresh.setEnabled(HospitalInfo::getInstance().getLevel() >= union_founding_level);
    refresh.onClick([this, slot] {
        constexpr int sure = 609388, yes = 609366;
        // The price is worked out at the tap and not when the form was built, as it goes by the
        // seconds left.
        askForGems(window_, sure, openPlacePrice(slot.secondsLeft()), yes, [slot] { quests().open(slot); });
    });
}

// --- One that a member does

void UnionQuestPanel::showRunning(const UnionQuest& quest) {
    const UnionQuestRow& row = quest.row();
    Panel& form = make(quest.isDone() ? "complete" : "running");
    showHead(form, row, row.score(), quest.secondsLeft());
    showSteps(form, quest);
    constexpr int level = 631538;
    form.find("own")->setVisible(quest.isOwn());
    form.find("other")->setVisible(!quest.isOwn());
    widget<Label>(form, "who").setText(nameOfHospital(quest.name));
    widget<Label>(form, "level").setText(fillText(level, std::to_string(quest.lv)));
    // Knows the quest by its end: if it is gone or another has come, the question no longer holds,
    // and a late yes can't hit the new one. The end is copied, as quest itself may not last that
    // long.
    const auto runs = [ends = quest.ends] { return quests().own() && quests().own()->ends == ends; };
    if (quest.isDone()) {
        widget<Button>(form, "finish").onClick([] { quests().handIn(); });
    } else {
        widget<Button>(form, "leave").onClick([this, runs] {
            constexpr int sure = 609381, yes = 609384;
            ask(
                window_, std::string(getlang(sure)), yes, [] { quests().giveUp(); }, ConfirmBox::red, runs);
        });
    }
    // Also when it is done: too few may have been cured.
    auto& reset = widget<Button>(form, "reset");
    // Offered while points are missing: 210 of 300 shows it, 300 of 300 doesn't.
    reset.setVisible(quest.score < row.score());
    showPrice(reset, {.gems = anotherTryPrice(home().race.resets)});
    reset.onClick([this, runs] {
        constexpr int sure = 630424, yes = 502602;
        // race.resets sets the price and may have changed since the form was built, so it is read
        // again here.
        askForGems(
            window_, sure, anotherTryPrice(home().race.resets), yes, [] { quests().reset(); }, runs);
    });
}
