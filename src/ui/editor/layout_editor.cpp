/*
 * Runs the mode in which the player rearranges the hospital, with a tray for everything that is
 * put away. onOpen loads the panel and asks first, while goOn takes up unsaved work without a
 * question; both lead to enter, which hides the usual interface and starts the mode. What is in
 * the tray belongs to EditorData, and showTray draws the cards from it. The mode ends through
 * save, whose outcome arrives in saved, or through quit, and both ways finish in Close.
 */
#include "ui/editor/layout_editor.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/controls/confirm_boxes.h"
#include "app/device.h"
#include "app/devices/device_mgr.h"
#include "app/editor/editor_data.h"
#include "app/people/live_hospital.h"
#include "app/placing/hand.h"
#include "app/placing/warehouse.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/views/answers_cover.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/waiting_veil.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "net/interfaces.h"
#include "ui/hud/booster_clocks.h"
#include "ui/hud/menu_manager.h"
#include "ui/windows/dialog_manager.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr const char* layout = "ui/editor.layout";
constexpr int save_it = 630482, others_first = 630484, put_all_away = 630485, leave_it = 630486,
              begin = 630506, something_moves = 630509, builders_work = 630512, all_right = 502602,
              refused = 675800, no_place_for_devices = 676400, save_and_store = 676402;
constexpr double cool_down = 5, turn_seconds = 0.2;
constexpr float arrows = 50;

// The two kinds have pictures in different places: room type 7 gives cdbar/cdicon_7.png, device
// type 7 gives study/skill_7.png.
std::string pictureOf(interfaces::ItemType kind, int type) {
    return (kind == interfaces::ItemType::room ? "cdbar/cdicon_" : "study/skill_") + std::to_string(type) +
           ".png";
}

// Until the hospital is open again, nobody can be sent anywhere, and no patient can be taken in.
void awaitStaff() {
    coverUntilAnswered();
}

}  // namespace

LayoutEditor::LayoutEditor() {
    // Both registrations are kept in listening_, so the editor can be reached as an interface, and
    // hears about saving, for as long as it exists.
    listening_.push_back(Services::registerInterface<interfaces::Editor>(*this));
    listening_.push_back(EditorData::getInstance().saved.listen([this](bool agreed) { saved(agreed); }));
}

// --- In

bool LayoutEditor::mayOpen() {
    using enum RoomMgr::Readiness;
    const auto rooms = RoomMgr::getInstance().readiness();
    // Zero means that nothing stands in the way. Things that still move are named before busy
    // builders, and the hospital is asked for its own reason when neither applies.
    const int text = rooms == unsettled || !DeviceMgr::getInstance().isSettled() ? something_moves
                     : rooms == busy                                             ? builders_work
                                     : LiveHospital::getInstance().canOpenModifyMode();
    if (text) toast(text);
    if (text == something_moves) Hand::getInstance().showHeld();
    return !text;
}

bool LayoutEditor::load() {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_effect_layer);
    // mayOpen comes last because it can show a toast: during the cool-down after Close, or without
    // a layer, the refusal is silent.
    if (cooling_ || !layer || !mayOpen()) return false;
    Panel& panel = loadLayout(*layer, layout);
    panel_ = panel;
    fitScreen();
    // The panel owns this listening, so it ends together with the panel that fitScreen works on.
    panel.own(engine::engine().resized.listen([this] { fitScreen(); }));
    return true;
}

void LayoutEditor::goOn() {
    // Without unsaved work load isn't tried, so there is neither a panel nor a toast.
    if (EditorData::isUnsaved() && load()) enter();
}

void LayoutEditor::onOpen() {
    if (!load()) return;
    // The hospital lives on behind the question: somebody may have to be rescued by now, or the server has
    // told how the last challenge ended.
    const auto yes = [this] {
        // So far the panel has just carried the question. Each outcome that doesn't enter the mode
        // has to take it away again.
        !DialogManager::getInstance().card() && mayOpen() ? enter() : panel_->remove();
    };
    ask(begin, yes, [this] { panel_->remove(); });
}

void LayoutEditor::ask(int text, std::function<void()> yes, std::function<void()> no) {
    // A new question takes the place of one that still stands. question_ also tells askToLeave
    // whether one is open.
    if (question_) question_->remove();
    question_ = NoticeBox::show(
        *panel_, std::string(getlang(text)), std::string(getlang(all_right)), std::move(yes), std::move(no),
        text == put_all_away || text == leave_it ? ConfirmBox::red : ConfirmBox::green);
}

void LayoutEditor::enter() {
    Panel& panel = *panel_;
    panel.find("controls")->setVisible(true);
    panel.find("kinds")->setVisible(true);
    widget<Button>(panel, "done").onClick([this] { save(); });
    widget<Button>(panel, "packall").onClick([this] { ask(put_all_away, [this] { packAll(); }); });
    widget<Button>(panel, "quit").onClick([this] { ask(leave_it, [this] { quit(); }); });
    widget<Button>(panel, "selectbuild").onClick([this] { update(ItemType::room); });
    widget<Button>(panel, "selectdevice").onClick([this] { update(ItemType::device); });
    widget<Button>(panel, "previous").onClick([this] { turn(-1); });
    widget<Button>(panel, "next").onClick([this] { turn(1); });
    tray().onCard([this](engine::Node&, int place) { takeOut(types_[static_cast<std::size_t>(place)]); });
    tray().onPullUp([this](int place, const engine::Touch& touch) { carry(place, touch); });

    // From here on the usual interface makes room for the editor. Close takes back the menu, the
    // clocks, the mode and the level signs, so a change to these steps needs its counterpart
    // there.
    Hand::getInstance().hidePanels();
    DialogManager::getInstance().hideDialog();
    MenuManager::getInstance().visibleAll(false);
    BoosterClocks::getInstance().show(false);
    LiveHospital::getInstance().intoModifyMode(true);
    EditorData::getInstance().goOn();
    RoomMgr::getInstance().visibleLevelInfo(true);
}

// --- The tray

engine::UIPageView& LayoutEditor::tray() const {
    return widget<engine::UIPageView>(*panel_, "tray");
}

void LayoutEditor::fitScreen() {
    Panel& panel = *panel_;
    // The notch is left free on both sides. With a stage 1000 wide and a notch of 40, the strip
    // gets 920, and the tray between the two arrows gets 820.
    const float sides = notchWidth(), width = engine::stage().size().width - 2 * sides;
    for (const char* side : {"left_notch", "right_notch"}) widget<Panel>(panel, side).setSize({sides, 0});
    auto& strip = widget<Panel>(panel, "strip");
    strip.setSize({width, strip.size().height});
    tray().setSize({width - 2 * arrows, tray().size().height});
    panel.arrange();
    // New widths move the cards, so the tray is laid out again. While the opening question stands,
    // types_ is empty and this is skipped.
    if (!types_.empty()) showTray();
}

void LayoutEditor::showGrey(bool visible) {
    if (panel_) panel_->find("glow")->setVisible(visible);
}

// Everything may be put away at once: the tray is laid out with the next frame.
void LayoutEditor::update(ItemType kind) {
    if (!panel_) return;
    shown_ = kind;
    // Kept in redrawing_, so that Close can end a redraw which is still waiting for its frame.
    redrawing_ = engine::scheduler().once(0, [this] { showTray(); });
}

// An empty kind gives way to the other one.
void LayoutEditor::showTray() {
    if (!panel_) return;
    const auto& data = EditorData::getInstance();
    // If both kinds are empty, shown_ stays as it is, and the hint appears in place of the cards.
    if (data.get(shown_).empty()) {
        const ItemType other = shown_ == ItemType::room ? ItemType::device : ItemType::room;
        if (!data.get(other).empty()) shown_ = other;
    }
    widget<Button>(*panel_, "selectbuild").setEnabled(shown_ != ItemType::room);
    widget<Button>(*panel_, "selectdevice").setEnabled(shown_ != ItemType::device);
    // The level buttons stand above one of the cards that are about to go, so they go as well.
    widget<Panel>(*panel_, "level_list").removeChildren();

    tray().removeAllItems();
    types_.clear();
    for (const auto& [type, levels] : data.get(shown_)) {
        int number = 0;
        // A card stands for one type at all its levels: two rooms at level 1 and one at level 3
        // make 3.
        for (const auto& [level, ids] : levels) number += static_cast<int>(ids.size());
        addCard(type, number);
    }
    tray().arrange();
    panel_->find("hint")->setVisible(types_.empty());
    // The arrows are of use when the row is longer than the tray, that is, when there is some way
    // to scroll.
    const bool turns = tray().reach().x > 0;
    for (const char* arrow : {"previous", "next"}) widget<Button>(*panel_, arrow).setVisible(turns);
}

void LayoutEditor::addCard(int type, int number) {
    // Added in step with the cards: the tray names a card by its place, and takeOut and carry get
    // their type from the same place in types_.
    types_.push_back(type);
    engine::Node& card = tray().addItem(engine::makeFromLayout(layout, "card"));
    auto& picture = widget<engine::Sprite>(card, "packed");
    picture.setImage(pictureOf(shown_, type));
    // Devices are drawn as large as they are beside each other, most of them small.
    if (shown_ == ItemType::device) picture.setRoom({card.size().width, card.size().height});
    auto& count = widget<Label>(card, "count");
    count.setText(number > 1 ? std::to_string(number) : "");
    static_cast<Panel&>(card).arrange();
    auto& levels = widget<Button>(card, "levels");
    // A choice of level is offered for rooms, and not for a single one, where a tap on the card
    // does the same.
    levels.setVisible(shown_ == ItemType::room && number > 1);
    // The card can be held by reference because the button is part of it and doesn't outlive it.
    levels.onClick([this, type, &card] { showLevels(type, card); });
}

void LayoutEditor::turn(int pages) {
    auto& row = tray();
    // A page is as wide as the tray, and the clamp stops at both ends. With a width of 800 and a
    // reach of 1000, a step forward from 800 ends at 1000, not 1600.
    const float to = row.scrolled().x + static_cast<float>(pages) * row.size().width;
    row.scrollTo({std::clamp(to, 0.f, row.reach().x), 0}, turn_seconds);
}

// One button for each level, above the card.
void LayoutEditor::showLevels(int type, const engine::Node& card) {
    auto& column = widget<Panel>(*panel_, "level_list");
    column.removeChildren();
    const auto& rooms = EditorData::getInstance().get(ItemType::room);
    const auto same = rooms.find(type);
    // The last room of this type may have left the tray since the card was drawn. The column then
    // stays empty.
    if (same == rooms.end()) return;
    for (auto level = same->second.rbegin(); level != same->second.rend(); ++level) {
        auto& button = static_cast<Button&>(column.adopt(engine::makeFromLayout(layout, "level")));
        const std::size_t number = level->second.size();
        // Two rooms at level 3 read lv-3(2), a single one just lv-3.
        button.setText("lv-" + std::to_string(level->first) +
                       (number > 1 ? "(" + std::to_string(number) + ")" : ""));
        button.onClick([this, type, wanted = level->first] { takeOut(type, wanted); });
    }
    // The column is arranged before it is placed, since its position below depends on the height
    // this gives it.
    column.arrange();
    const engine::Size size = card.size();
    // Card and column have different parents, so the point 6 above the middle of the card's top
    // goes by way of the screen into the coordinates of the column's parent. Half of the column's
    // height is then added, so that it stands above that point instead of covering the card.
    const engine::Point top = column.parent()->toLocal(card.toScreen({size.width / 2, size.height + 6}));
    column.setPosition({top.x, top.y + column.size().height / 2});
}

void LayoutEditor::takeOut(int type, std::optional<int> level) {
    // As long as a room waits for its door, nothing else leaves the tray, neither by a tap nor by
    // pulling.
    if (RoomMgr::getInstance().isWaitingDoor()) return toast(others_first);
    // A tap on a card gives no level and leaves the choice to EditorData; a level button gives its
    // own.
    EditorData::getInstance().remove(shown_, type, level);
}

// The finger goes on holding what it has pulled out of the tray.
void LayoutEditor::carry(int place, const engine::Touch& touch) {
    if (RoomMgr::getInstance().isWaitingDoor()) return toast(others_first);
    // Out of an empty tray the other kind comes on show.
    const ItemType kind = shown_;
    // remove answers with the id of what it took out, which is then looked up among the rooms or
    // devices. If it isn't found there, the touch goes on with nothing to carry.
    const std::string id = EditorData::getInstance().remove(kind, types_[static_cast<std::size_t>(place)]);
    if (kind == ItemType::room) {
        if (Room* const room = RoomMgr::getInstance().find(id)) room->follow(touch);
    } else if (Device* const device = DeviceMgr::getInstance().find(id)) {
        device->follow(touch);
    }
}

// --- Everything at once

void LayoutEditor::setEndingEnabled(bool enabled) {
    if (!panel_) return;
    for (const char* name : {"done", "quit"}) widget<Button>(*panel_, name).setEnabled(enabled);
}

void LayoutEditor::packAll() {
    // Saving and quitting stay off until setEndingEnabled(true) is called. askToLeave goes by the
    // same state of the quit button.
    setEndingEnabled(false);
    DeviceMgr::getInstance().pack();
    RoomMgr::getInstance().pack();
}

// --- Out

// Tells the player what is still to be done.
bool LayoutEditor::maySave() {
    using enum EditorData::Obstacle;
    // Asked twice for each saving, before the question and after the answer, so both times the
    // player hears what is in the way.
    const auto obstacle = EditorData::getInstance().obstacle();
    if (obstacle == unplaced) {
        toast(others_first);
        Hand::getInstance().showHeld();
    } else if (obstacle == warehouse_full) {
        toast(fillText(no_place_for_devices, Warehouse::getInstance().getRemainingSpace()));
    }
    return obstacle == none;
}

void LayoutEditor::save() {
    if (!maySave()) return;
    // Devices that are still in the tray get a question of their own, as saving will store them.
    const bool some_are_left = !EditorData::getInstance().get(ItemType::device).empty();
    ask(some_are_left ? save_and_store : save_it, [] {
        // The question may have stood for a while, so what held before it is checked again.
        if (!maySave()) return;
        // Nobody leaves before the answer: the hospital would be another one than the screen shows.
        WaitingVeil::getInstance().playReload();
        EditorData::getInstance().placeAll();
        // The veil is lifted whether the saving was agreed to or refused. After a refusal the mode
        // is still on, and the player goes on arranging; once Close has ended it, the staff are
        // awaited.
        ServerLink::getInstance().whenAnswered([] {
            WaitingVeil::getInstance().clearWaiting();
            if (!app().isModify) awaitStaff();
        });
    });
}

void LayoutEditor::saved(bool agreed) {
    // With the panel already gone, there is nothing left to close, and no refusal is shown.
    if (!panel_) return;
    // A refusal leaves the panel and the data untouched, so the player can change something and
    // save again.
    if (!agreed) return toast(refused);
    Close();
}

// Leaving from elsewhere clicks the quit button instead of calling quit, so the player gets the
// same question as with the button itself.
void LayoutEditor::askToLeave() {
    auto& quit = widget<Button>(*panel_, "quit");
    // One question at a time, and none while everything is still being put away.
    if (app().isModify && quit.enabled() && !question_) quit.click();
}

void LayoutEditor::quit() {
    // Has to come before Close, which clears the data of the editor.
    EditorData::getInstance().rebuild();
    Close();
    awaitStaff();
}

void LayoutEditor::Close() {
    EditorData::getInstance().clear();
    // cooling_ stays set for 5 seconds, during which load refuses. The callback then ends it, so
    // that the editor can be opened again.
    cooling_ = engine::scheduler().once(cool_down, [this] { cooling_.end(); });
    redrawing_.end();
    // If types were left over, fitScreen would fill the tray of the next panel while its opening
    // question still stands.
    types_.clear();
    if (panel_) panel_->remove();
    LiveHospital::getInstance().intoModifyMode(false);
    RoomMgr::getInstance().visibleLevelInfo(false);
    MenuManager::getInstance().visibleAll(true);
    BoosterClocks::getInstance().show(true);
}
