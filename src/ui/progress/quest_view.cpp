/*
 * Presents the current main quest: QuestView is its window, and QuestNews does what happens beside
 * the hospital, from the board in the corner and the pointing hand to the guide's words and the
 * walker who reports a finished quest. Both read MainQuests and refresh when its changed signal
 * comes. The helpers at the top work out what stands in the way and where the player should be
 * led, and serve both, so that window and board agree. QuestNews::begin() has to run before a
 * quest changes, as it registers the listeners and the ways to show the news.
 */
#include "ui/progress/quest_view.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/people/person_camera.h"
#include "app/progress/better_rooms.h"
#include "app/progress/goals.h"
#include "app/progress/main_quests.h"
#include "app/progress/research.h"
#include "app/progress/tutorial.h"
#include "app/rooms/builders.h"
#include "app/sound/sound_manager.h"
#include "app/staff/staff_roster.h"
#include "app/things/belongings.h"
#include "app/views/attention.h"
#include "app/views/claimed.h"
#include "app/views/confetti.h"
#include "app/views/goods.h"
#include "app/views/patient_views.h"
#include "app/views/staff_views.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/quests.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "ui/daily/quest_ways.h"
#include "ui/hud/menu_manager.h"
#include "ui/patients/disease_facts.h"
#include "ui/progress/cure_ways.h"
#include "ui/progress/guide_words.h"
#include "ui/rooms/room_ways.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/keep_up.h"
#include "ui/windows/state_bar.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

// After it, players know their way: the board in the corner is shown no more.
constexpr int last_on_board = 59039;
// One below the buttons, so that the walker passes behind them.
constexpr int below_buttons = below_windows::buttons - 1;
// In seconds. The way out takes as long as the way in, and an unclaimed walker turns back after
// 0.8 + 6 = 6.8.
constexpr double rise_seconds = 0.8, rest_seconds = 6;
constexpr float right_of_middle = 40;
// Marks the loops of walker and mark, so that they can be stopped by themselves.
constexpr int running = 1;

MainQuests& quests() {
    return MainQuests::getInstance();
}

// Also false without a quest, so tell() may ask at any time.
bool isOnBoard() {
    return quests().quest() && quests().quest()->numberInLine() <= last_on_board;
}

// One that the player has already, or 0.
int ownBooster() {
    // The first one in stock by the order of the table, whatever else is in the bag.
    for (const auto& rune : RuneRow::all()) {
        if (Belongings::getInstance().inStock(rune.id) > 0) return rune.id;
    }
    return 0;
}

// Whom it wants cured, or null.
const PatientRow* patientOf(const MainQuestRow& quest) {
    const QuestGoal goal{quest.tp};
    // In other quests the target means something else, such as a room or a kind of staff. Looked
    // up as a disease, it could find a patient who has nothing to do with the quest.
    if (goal != QuestGoal::cure_disease && goal != QuestGoal::cure_rate) return nullptr;
    const auto all = PatientRow::all();
    const auto found = std::ranges::find(all, quest.target, &PatientRow::disease);
    return found == all.end() ? nullptr : &*found;
}

// Nobody is cured whom it wants cured, as the hospital is.
bool lacksRoom(const MainQuestRow& quest) {
    // A quest that is done lacks nothing, whatever the hospital looks like by now.
    const auto* const patient = quests().isDone() ? nullptr : patientOf(quest);
    return patient && lackBefore(patient->disease).second != RoomLack::nothing;
}

// What all builders are at, while it asks for one: that may be this very quest. Else null.
const Room* builtBefore(const MainQuestRow& quest) {
    const QuestGoal goal{quest.tp};
    // Other quests need no builder, so they get null even when all builders are busy.
    const bool takes_builder = goal == QuestGoal::have_rooms || goal == QuestGoal::upgrade_room;
    return takes_builder ? Builders::getInstance().nextDone() : nullptr;
}

// Why the player can't get on with it yet; empty when nothing is in the way.
std::string obstacleTo(const MainQuestRow& quest) {
    const QuestGoal goal{quest.tp};
    // A room alone may help nobody yet.
    const std::string research =
        goal == QuestGoal::have_rooms ? Research::getInstance().neededFor(quest.target) : "";
    // Missing research is named even when the quest is done, as the new room can't be used without
    // it. The obstacles below count only until then, and the first that applies is the one shown.
    if (!research.empty() || quests().isDone()) return research;
    if (const auto* const patient = patientOf(quest)) {
        constexpr int opens_at = 605030;
        // If a disease first comes with level 12, a hospital at level 10 reads that it opens at
        // 12; from level 12 on, it reads what the cure still lacks.
        const int level = firstLevelWith(patient->disease);
        return level > HospitalInfo::getInstance().getLevel() ? fillText(opens_at, level)
                                                              : obstacleToCure(patient->disease);
    }
    const Room* const busy = builtBefore(quest);
    return busy ? doneIn(*busy) : "";
}

// To whoever would make the most of a book, else to the best doctor.
void leadToBooks() {
    if (const auto reader = bestReader())
        return openWindow(DialogId::staff, reader->member_id, PointAt::books);
    constexpr int doctors = 1;
    const auto members = StaffRoster::getInstance().getMemberListByType(doctors);
    // Without a doctor there is nobody to point at, and front() of an empty list would be
    // undefined.
    members.empty() ? openWindow(DialogId::staff)
                    : openWindow(DialogId::staff, members.front()->id, PointAt::books);
}

// To the sheet of whoever has most of their cure before them, so that there is time to read it; or to where
// the next one comes in.
void leadToPatient() {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return;
    const hospital::Person* chosen = nullptr;
    const auto stepOf = [&](const hospital::Person& patient) { return hospital->patient(patient.id).p1; };
    for (const hospital::Person& person : hospital->people) {
        if (!person.isPatient() || person.isGoing() || hospital->patient(person.id).cured) continue;
        // The smaller value wins. The comparison is strict, so among equals the one found first
        // stays.
        if (!chosen || stepOf(person) < stepOf(*chosen)) chosen = &person;
    }
    if (!chosen) return leadToQuest(DailyKind::received);
    showAboveWindow(*hospital, chosen->id);
    openWindow(DialogId::patient, OnShow::getInstance().textOf(chosen->id));
}

bool hasWay(const MainQuestRow& quest) {
    // The quest's own way is not enough to go by: one without it can still lead to the room that a
    // cure lacks. The window's buttons and the board's arrow both depend on this answer.
    return quests().way() || lacksRoom(quest);
}

// Whoever looks for a cleaner is led to the cleaners, and whoever has a booster in the bag to that.
void leadOn(const MainQuestRow& quest) {
    // The first case that fits wins, so the special ones stand before the quest's general way.
    if (!hasWay(quest)) return;
    const int way = quests().way();
    const QuestGoal goal{quest.tp};
    // A target of 0 names no particular kind of staff, and the quest then goes its general way.
    if (goal == QuestGoal::employ && quest.target) return openWindow(DialogId::recruit, quest.target);
    if (const int booster = ownBooster(); booster && goal == QuestGoal::use_rune)
        return openWindow(DialogId::bag, booster);
    // These ways are handled here; the other numbers go to leadTo() at the end.
    constexpr int to_board = 12, to_upgrades = 13, to_studies = 14;
    if (way == to_board) return openWindow(DialogId::daily_quests);
    auto& windows = DialogManager::getInstance();
    // The cases above leave the quest window open. Those below lead elsewhere in the hospital, so
    // it is closed before any of them starts.
    windows.closeDirectly(DialogId::main_quest);
    if (goal == QuestGoal::have_rooms && quest.target) return leadToRoom(quest.target);
    if (goal == QuestGoal::read_book) return leadToBooks();
    if (goal == QuestGoal::look_at_patient) return leadToPatient();
    // If this leads nowhere, it says so, and the general way below is tried.
    if (const auto* const patient = patientOf(quest); patient && leadToCure(patient->disease)) return;
    if (way == to_upgrades) return leadToQuest(DailyKind::better_rooms);
    if (way == to_studies) return leadToQuest(DailyKind::studies);
    windows.leadTo(way);
}

// Whoever has begun needs no words any more; a rate changes by itself.
bool isStillAhead(const MainQuestRow& quest, const Tally& before) {
    // Compares with the tally from the quest's start: if 2 were counted then and 3 are now, the
    // player has begun. That an amount was there beforehand doesn't count as a beginning.
    const bool has_begun = !before.is_rate && quests().tally().now != before.now;
    return quests().quest() == &quest && !quests().isDone() && !has_begun && !builtBefore(quest);
}

void go() {
    // Asks for the quest at the moment of the tap, since another may have come after the button
    // was set up.
    if (const auto* const quest = quests().quest()) leadOn(*quest);
}

}  // namespace

QuestView::QuestView(Panel& window) : window_(window) {
    widget<Button>(window, "claim").onClick([&window] {
        // Stamped before the claim, because a changed quest makes show() draw the window anew.
        stampClaimed(window);
        quests().claim();
    });
    widget<Button>(window, "go").onClick(go);
    changed_ = quests().changed.listen([this] { show(); });
    keepUp(window, [this] { show(); });
    // The note may tell how long a builder still takes, which runs down without any change of the
    // quest. Just the note is renewed, so the rewards aren't built again each second.
    window.every(1, [this] { showObstacle(); });
    show();
}

void QuestView::show() {
    const auto* const quest = quests().quest();
    const bool done = quests().isDone();
    widget<Panel>(window_, "quest").setVisible(quest != nullptr);
    window_.find("all_done")->setVisible(quests().isOver());
    widget<Sprite>(window_, "person")
        .setImage(done || !quest ? "newbieguide/assistant_happy.png" : "newbieguide/assistant_calm.png");
    // Everything from here on reads the quest's row.
    if (!quest) return window_.arrange();
    // A disease alone says nothing to whoever hasn't met it.
    const auto* const patient = patientOf(*quest);
    auto& face = widget<Sprite>(window_, "patient");
    face.setVisible(patient);
    if (patient) face.setImage("model/image/patient_" + std::to_string(patient->image_id1) + ".png");
    widget<Label>(window_, "name").setText(quests().task());
    widget<Label>(window_, "description").setText(getlang(quest->desc));
    const Tally tally = quests().tally();
    // A quest with nothing to count has no use for a progress bar.
    window_.find("counted")->setVisible(tally.needed > 0);
    showProgress(widget<Panel>(window_, "counted"), tally);
    showObstacle();

    auto& rewards = widget<Panel>(window_, "rewards");
    // show() runs again at each change, and without this the old rewards would stay beside the
    // new.
    rewards.removeChildren();
    rewards.adopt(makeGoods(quest->reward, quest->pays(HospitalInfo::getInstance().getLevel())));
    // One extra at most: equipment goes before a booster, and with 0 in both there is none.
    if (const int extra = quest->reward_equip ? quest->reward_equip : quest->reward_rune)
        rewards.adopt(makeGoods(extra, 1));

    const bool has_way = hasWay(*quest);
    // Exactly one of the two buttons is visible: "go" while there is a way, else "claim", which
    // stays disabled until the quest is done.
    window_.find("go")->setVisible(has_way);
    window_.find("claim")->setVisible(!has_way);
    widget<Button>(window_, "claim").setEnabled(done);
    window_.arrange();
}

void QuestView::showObstacle() {
    const auto* const quest = quests().quest();
    constexpr int latest_patients_count = 600276;
    // An empty note is set too, so that an obstacle disappears once it is overcome. A rate that is
    // still open and has nothing in its way gets a hint instead.
    std::string note = quest ? obstacleTo(*quest) : "";
    if (note.empty() && quest && !quests().isDone() && QuestGoal{quest->tp} == QuestGoal::cure_rate)
        note = getlang(latest_patients_count);
    widget<Label>(window_, "obstacle").setText(note);
}

// --- Beside the hospital

void QuestNews::begin() {
    // The last function says whether the news may come now. Here it also protects runIn(), which
    // reads the quest's id without asking whether there is one.
    showing_ = Attention::getInstance().show(
        News::quest, [this](int id) { return runIn(id); }, [](int) { return quests().quest() != nullptr; });
    // What takes a builder waits for one.
    explaining_ = Attention::getInstance().show(
        News::purpose, [this](int id) { return explain(id); },
        [](int) { return !quests().quest() || !builtBefore(*quests().quest()); });
    changed_ = quests().changed.listen([this] { tell(); });
    // Once the reward is claimed, the walker has nothing left to report.
    claimed_ = quests().claimed.listen([this] { runOut(); });
    // The board holds finished text, which has to be set again in the new language.
    language_ = app().language_changed.listen([this] { tell(); });
}

void QuestNews::tell() {
    // Runs after a change of language as well as of the quest, so it has to bear repetition:
    // last_, open_ and the stored id keep a quest from being announced twice.
    const auto* const quest = quests().quest();
    MenuManager::getInstance().setQuest(isOnBoard(), isOnBoard() ? quests().task() : "",
                                        quests().tally().words(), quests().isDone());
    // Only the step from one quest to another counts. The first quest after the start finds last_
    // empty, so it isn't explained again to someone who returns.
    if (const auto* const before = std::exchange(last_, quest); before && quest && before != quest) {
        begun_.reset();
        // Stays empty while all builders are busy, so that the wait for them doesn't use up the
        // time that explain() allows.
        if (!builtBefore(*quest)) begun_ = {engine::clock().now(), quests().tally()};
        if (quest->isExplained()) Attention::getInstance().tell(News::purpose, quest->id);
    }
    // Remembers the quest as long as it is seen unfinished. One that was done from the start never
    // gets in here and isn't cheered, and the exchange below empties it, so that a second call
    // doesn't cheer again.
    if (!quests().isDone())
        open_ = quest;
    else if (isOnBoard() && quest == std::exchange(open_, nullptr))
        rejoice();
    showWay();
    help();
    // Kept for each player in the store, so the walker doesn't report the same quest again after a
    // restart.
    const std::string told = app().player_id + "_quest_told";
    // The board says so by itself.
    if (!quest || !quests().isDone() || isOnBoard() || engine::store().integer(told) == quest->id) return;
    engine::store().setInteger(told, quest->id);
    Attention::getInstance().tell(News::quest, quest->id);
}

engine::Node* QuestNews::explain(int id) {
    constexpr double is_read = 8, still_asks = 8;
    constexpr float from_top = 124;
    engine::Node* const layer = UILayers::getInstance().getLayer(guide_layer);
    const auto* const quest = quests().quest();
    // The news may have waited while the player went on to another quest.
    if (!layer || !quest || quest->id != id) return nullptr;
    // Without a recorded start, because the builders were busy then, the comparison starts from
    // now.
    const Tally before = begun_ ? begun_->tally : quests().tally();
    // By then, whoever reads a window has set about it.
    const bool is_late = begun_ && engine::clock().now() - begun_->time > still_asks;
    if (is_late || !isStillAhead(*quest, before)) return nullptr;
    Panel& words = sayAsGuide(*layer, getlang(quest->desc));
    words.setPosition({layer->size().width / 2, layer->size().height - from_top});
    // The words go as soon as the player sets about the quest. The tally is copied, since begun_
    // may be reset while they stand.
    words.everyFrame([&words, quest, before](double) {
        if (!isStillAhead(*quest, before)) words.remove();
    });
    goAfter(words, is_read);
    return &words;
}

// It was done before the player's eyes.
void QuestNews::rejoice() {
    constexpr double grows = 0.15;
    engine::Node* const button = MenuManager::getInstance().getMenuItemByName("QUEST");
    engine::Node* const board = button ? button->find("board") : nullptr;
    engine::Node* const sky = UILayers::getInstance().getLayer(tips_layer);
    if (!board || !sky) return;
    const engine::Point middle{board->size().width / 2, board->size().height / 2};
    // Board and layer have different parents, so the point goes by way of the screen from the
    // one's coordinates into the other's.
    throwConfetti(*sky, sky->toLocal(board->toScreen(middle)), {130, 110});
    board->run(sequence(engine::scaleTo(grows, 1.15f), engine::scaleTo(grows, 1)));
    SoundManager::getInstance().playSound(SoundId::medal);
}

// One tap on the board's arrow leads there.
void QuestNews::showWay() {
    const engine::Node* const button = MenuManager::getInstance().getMenuItemByName("QUEST");
    auto* const way = button ? dynamic_cast<Button*>(button->find("quest_way")) : nullptr;
    if (!way) return;
    // The quest is checked first, as hasWay() needs one.
    way->setVisible(quests().quest() && !quests().isDone() && hasWay(*quests().quest()));
    way->onClick(go);
}

// Who hasn't gone there or claimed anything yet may not know that one has to.
void QuestNews::help() {
    constexpr int last_with_help = 59002;
    constexpr double thinks = 4;
    const auto* const quest = quests().quest();
    const char* const pointed_at = quests().isDone() ? "reward_waits" : "quest_way";
    // When the quest is done, the hand must change from the arrow to the reward. The old one goes
    // here, and a new wait can begin below.
    if (hand_ && hand_->parent()->name() != pointed_at) hand_->remove();
    // Also ends a wait that began with an earlier quest.
    if (!quest || quest->id > last_with_help) return waiting_.end();
    // Calls come with each change: starting over each time would put the hand off by another 4
    // seconds, or add a second one.
    if (waiting_ || hand_) return;
    waiting_ = engine::scheduler().once(thinks, [this] {
        // Emptied first, since help() would otherwise return at once. While the tutorial still
        // goes on, that call begins another 4 seconds.
        waiting_ = {};
        // One hand at a time.
        if (!Tutorial::getInstance().isOver() || Tutorial::asksForName()) return help();
        const engine::Node* const button = MenuManager::getInstance().getMenuItemByName("QUEST");
        // Asks again what to point at, as the quest may have been finished during the wait.
        auto* const there =
            button ? dynamic_cast<Panel*>(button->find(quests().isDone() ? "reward_waits" : "quest_way"))
                   : nullptr;
        if (!there) return;
        constexpr float beside = 30, to_the_left = -90;
        auto& hand = addLoop(*there, "newbieguide/hand_up", 1.0 / 12);
        // Its position is set by hand below, so it is kept out of the panel's arranging.
        there->setSpot(hand, {.free = true});
        // Beside a panel 60 wide the hand stands at 90, halfway up, and the quarter turn makes it
        // point back at the panel.
        hand.setPosition({there->size().width + beside, there->size().height / 2});
        hand.setRotation(to_the_left);
        hand_ = hand;
    });
}

engine::Node* QuestNews::runIn(int id) {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    const bool is_claimed = !quests().isDone() || quests().quest()->id != id;
    if (!layer || is_claimed) return nullptr;
    engine::spriteFrames().load("quest/quest_walker_front.plist");
    Panel& runner = engine::loadLayout(*layer, "ui/quest_done.layout", below_buttons);
    runner_ = runner;
    runner.setAnchor({0.5f, 0});
    // From below: beside it are the buttons.
    const float place = engine::stage().size().width / 2 + right_of_middle;
    // Anchored at its lower edge, a walker 200 high starts at -200, just out of sight, and rises
    // to 0.
    runner.setPosition({place, -runner.size().height});
    auto& person = widget<Sprite>(runner, "person");
    person.setImage("#quest_walker_front_0001");
    person.run(engine::loop("quest/quest_walker_front", 1.0 / 12), running);
    widget<Sprite>(runner, "mark").run(engine::loop("quest/quest_ok", 1.0 / 12), running);
    runner.run(sequence(engine::moveTo(rise_seconds, {place, 0}), engine::call([&runner, &person] {
                            // On arrival both loops stop. The mark gets a fixed picture, as it
                            // would otherwise keep whichever one the loop had reached.
                            person.stop(running);
                            auto& mark = widget<Sprite>(runner, "mark");
                            mark.stop(running);
                            mark.setImage("#quest_ok_0008");
                        })));
    widget<Button>(runner, "open").onClick([] { openWindow(DialogId::main_quest); });
    // The button in the corner goes on asking for it to be claimed.
    goAfter(runner, rise_seconds + rest_seconds, [this] { runOut(); });
    return &runner;
}

void QuestNews::runOut() {
    // Called by the claim and by the timer: whichever comes first empties runner_, and the other
    // finds nothing to do.
    if (!runner_) return;
    Panel& runner = *runner_;
    // Emptied while this walker is still on its way out, so that the next one can take the place
    // without being mistaken for it.
    runner_ = {};
    // It would still come in, and later send away whoever stands here by then.
    runner.stopActions();
    auto& person = widget<Sprite>(runner, "person");
    person.setFlipped(true);
    person.run(engine::loop("quest/quest_walker_front", 1.0 / 12), running);
    runner.run(sequence(engine::moveTo(rise_seconds, {runner.position().x, -runner.size().height}),
                        engine::removeNode()));
}
