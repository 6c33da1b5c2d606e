#include "ui/hud/un_lock_view.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <ranges>

#include "app/app.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "net/events.h"
#include "net/message_handler.h"

using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int above_all_of_the_map = 100000000, below_windows = -1;
// From the end at which it stands: the left one, so that the screen's edge stays free, where most of them
// begin, and the right one where the bubble would be cut by the other edge.
constexpr float tail = 31;
// How far what it points at reaches down from its tail.
constexpr float thing_height = 100;

// What each says, and where on the map it stands, or beside which button.
constexpr struct {
    int title, content;
    engine::Point place;
    const char* button = nullptr;
} places[] = {
    {606240, 606241, {624, 701}},                                    // emergencies
    {606242, 606243, {855, 690}},                                    // goals
    {606244, 606245, {963, 626}},                                    // daily quests
    {606246, 606247, {2126, 667}},                                   // the donation box
    {606248, 606249, {2568, 790}},                                   // the experience cabinet
    {606250, 606251, {2262, 866}},                                   // research
    {606252, 606253, {1328, 1344}},                                  // challenge stages
    {606254, 606255, {1232, 1161}},                                  // the lucky wheel
    {609440, 609461, {512, 407}},                                    // unions
    {609372, 609462, {890, 285}},   {630468, 630469, {2543, 920}},   // the experience exchange
    {631293, 631294, {2770, 648}},                                   // the officers
    {681100, 681101, {}, "chat"},   {601549, 681102, {1407, 1046}},  // the calendar
    {681103, 631827, {1200, 184}},                                   // the season pass
    {632207, 630791, {1380, 350}},                                   // the ticket shop
    {609820, 679833, {208, 632}},                                    // the tournament
};

float leftOf(const Panel& bubble) {
    return bubble.position().x - bubble.anchor().x * bubble.size().width;
}

// Or one hides what the other points at.
bool overlap(const Panel& one, const Panel& other) {
    return one.parent() == other.parent() && std::abs(leftOf(one) - leftOf(other)) < one.size().width &&
           std::abs(one.position().y - other.position().y) < one.size().height + thing_height;
}

bool isTurned(const Panel& bubble) {
    return bubble.anchor().x > 0.5f;
}

void setTurned(Panel& bubble, bool turned) {
    const float foot = tail / bubble.size().width;
    bubble.setAnchor({turned ? 1 - foot : foot, 0});
    bubble.find("to_the_right")->setVisible(!turned);
    bubble.find("to_the_left")->setVisible(turned);
}

// It belongs to something on the screen, whose right edge cuts it: on the other side it would be seen whole.
bool isCut(const Panel& bubble) {
    const engine::Node& map = *bubble.parent();
    const engine::Point end = bubble.position() + engine::Point{bubble.size().width - tail, 0};
    const float foot = map.toScreen(bubble.position()).x, reach = map.toScreen(end).x - foot;
    const float edge = engine::stage().size().width;
    return foot < edge && foot + reach > edge && foot >= reach;
}

}  // namespace

UnLockView::UnLockView() {
    changes_ = MessageHandler::getInstance().RegisterCallbackByName<g_c2c_show_unlock_tips>(
        [this](const g_c2c_show_unlock_tips& event) {
            using enum g_c2c_show_unlock_tips::Change;
            if (event.bubble < 1 || event.bubble > static_cast<int>(std::size(places))) return;
            if (event.change == show) return this->show(event.bubble);
            event.change == remove ? this->remove(event.bubble) : this->hide(event.bubble);
        });
    language_ = app().language_changed.listen([this] {
        for (const Bubble& bubble : bubbles_) setTexts(bubble);
    });
}

UnLockView::Bubble* UnLockView::find(int number) {
    const auto found =
        std::ranges::find_if(bubbles_, [&](const Bubble& bubble) { return bubble.number == number; });
    return found == bubbles_.end() ? nullptr : &*found;
}

void UnLockView::show(int number) {
    if (Bubble* const known = find(number)) {
        known->wanted = true;
        return settle();
    }
    Panel* const made = places[number - 1].button ? makeBesideButton(number) : makeOnMap(number);
    if (!made) return;
    Panel& panel = *made;
    setTexts(bubbles_.emplace_back(Bubble{number, panel}));
    turnBack();
    panel.setScale(0.5f);
    panel.setOpacity(10);
    panel.run(engine::scaleTo(0.15, 1));
    panel.run(sequence(engine::wait(0.1), engine::fadeIn(0.15), engine::call([this, &panel, number] {
                           panel.onTouch([this, &panel, number](const engine::Touch& touch) {
                               panel.setScale(touch.began() || touch.moved() ? 1.02f : 1);
                               if (touch.ended() && touch.tap) remove(number);
                               return true;
                           });
                       })));
    settle();
}

Panel* UnLockView::makeOnMap(int number) {
    engine::Node* const map = UILayerInit::getInstance().GetUILayer(mainui_layer);
    if (!map) return nullptr;
    Panel& panel = loadLayout(*map, "ui/new_function.layout", above_all_of_the_map);
    panel.setPosition(places[number - 1].place);
    panel.everyFrame([this, &panel](double) { turn(panel); });
    return &panel;
}

Panel* UnLockView::makeBesideButton(int number) {
    engine::Node* const layer = UILayerInit::getInstance().GetUILayer(window_layer);
    engine::Node* const button = layer ? layer->find(places[number - 1].button) : nullptr;
    if (!button) return nullptr;
    Panel& panel = loadLayout(*layer, "ui/new_button.layout", below_windows);
    panel.setAnchor({0, 0.5f});
    const auto stand = [&panel, there = engine::Handle<>(*button)] {
        if (there) panel.setPosition(there->toScreen({there->size().width, there->size().height / 2}));
    };
    stand();
    panel.own(engine::engine().resized.listen(stand));
    return &panel;
}

void UnLockView::hide(int number) {
    if (Bubble* const known = find(number)) known->wanted = false;
    settle();
}

void UnLockView::remove(int number) {
    const Bubble* const known = find(number);
    if (!known) return;
    const auto panel = known->panel;
    std::erase_if(bubbles_, [&](const Bubble& bubble) { return bubble.number == number; });
    if (panel) panel->remove();
    settle();
}

void UnLockView::showAll(bool visible) {
    for (Bubble& bubble : bubbles_) bubble.wanted = visible;
    turnBack();
    settle();
}

// Makes room for those that come.
void UnLockView::turnBack() {
    for (const Bubble& bubble : bubbles_) {
        if (bubble.panel && !places[bubble.number - 1].button) setTurned(*bubble.panel, false);
    }
}

// As the map moves. Where another one stands in its way, it stays as it is.
void UnLockView::turn(Panel& panel) {
    const bool cut = isCut(panel);
    if (cut == isTurned(panel) || !panel.visible()) return;
    setTurned(panel, cut);
    const auto covers = [&panel](const Bubble& other) {
        return other.panel && other.panel.get() != &panel && other.panel->visible() &&
               overlap(*other.panel, panel);
    };
    if (cut && std::ranges::any_of(bubbles_, covers)) return setTurned(panel, false);
    settle();
}

// From the newest to the oldest: one that would lie under another waits until that has gone.
void UnLockView::settle() {
    std::vector<const Panel*> seen;
    for (const Bubble& bubble : std::views::reverse(bubbles_)) {
        if (!bubble.panel) continue;
        const bool covered =
            std::ranges::any_of(seen, [&](const Panel* other) { return overlap(*other, *bubble.panel); });
        bubble.panel->setVisible(bubble.wanted && !covered);
        if (bubble.panel->visible()) seen.push_back(bubble.panel.get());
    }
}

void UnLockView::setTexts(const Bubble& bubble) {
    if (!bubble.panel) return;
    const auto& words = places[bubble.number - 1];
    widget<Label>(*bubble.panel, "title").setText(getlang(words.title));
    widget<Label>(*bubble.panel, "content").setText(getlang(words.content));
    bubble.panel->arrange();
}
