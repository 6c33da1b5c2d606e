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

constexpr int above_all_of_the_map = 100000000;
// From the end at which it stands: the left one, so that the screen's edge stays free, where most of them
// begin, and the right one where the bubble would be cut by the other edge.
constexpr float tail = 31;

// What each says, and where on the map it stands.
constexpr struct {
    int title, content;
    engine::Point place;
} places[] = {
    {606240, 606241, {624, 701}},                                   // emergencies
    {606242, 606243, {855, 690}},                                   // goals
    {606244, 606245, {963, 626}},                                   // daily quests
    {606246, 606247, {2126, 667}},                                  // the donation box
    {606248, 606249, {2560, 808}},                                  // the experience cabinet
    {606250, 606251, {2262, 866}},                                  // research
    {606252, 606253, {1328, 1344}},                                 // challenge stages
    {606254, 606255, {1232, 1161}},                                 // the lucky wheel
    {609440, 609461, {512, 407}},                                   // unions
    {609372, 609462, {890, 285}},   {630468, 630469, {2543, 920}},  // the experience exchange
    {631293, 631294, {2770, 648}},                                  // the officers
};

float leftOf(const Panel& bubble) {
    return bubble.position().x - bubble.anchor().x * bubble.size().width;
}

bool overlap(const Panel& one, const Panel& other) {
    return std::abs(leftOf(one) - leftOf(other)) < one.size().width &&
           std::abs(one.position().y - other.position().y) < one.size().height;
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
    engine::Node* const map = UILayerInit::getInstance().GetUILayer(mainui_layer);
    if (!map) return;
    Panel& panel = loadLayout(*map, "ui/new_function.layout", above_all_of_the_map);
    setTexts(bubbles_.emplace_back(Bubble{number, panel}));
    panel.setPosition(places[number - 1].place);
    turnBack();
    panel.everyFrame([this, &panel](double) { turn(panel); });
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
        if (bubble.panel) setTurned(*bubble.panel, false);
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
    const auto& [title, content, place] = places[bubble.number - 1];
    widget<Label>(*bubble.panel, "title").setText(getlang(title));
    widget<Label>(*bubble.panel, "content").setText(getlang(content));
    bubble.panel->arrange();
}
