#include "ui/hud/un_lock_view.h"

#include <iterator>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "net/events.h"
#include "net/message_handler.h"

using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int above_all_of_the_map = 100000000;

// What each says, and where on the map it stands.
constexpr struct Bubble {
    int title, content;
    engine::Point place;
} bubbles[] = {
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

}  // namespace

UnLockView::UnLockView() {
    changes_ = MessageHandler::getInstance().RegisterCallbackByName<g_c2c_show_unlock_tips>(
        [this](const g_c2c_show_unlock_tips& event) {
            using enum g_c2c_show_unlock_tips::Change;
            if (event.bubble < 1 || event.bubble > static_cast<int>(std::size(bubbles))) return;
            if (event.change == show) return this->show(event.bubble);
            event.change == remove ? this->remove(event.bubble) : this->hide(event.bubble);
        });
    language_ = app().language_changed.listen([this] {
        for (const auto& [bubble, panel] : bubbles_) setTexts(bubble);
    });
}

void UnLockView::show(int bubble) {
    if (const auto& known = bubbles_[bubble]) return known->setVisible(true);
    engine::Node* const map = UILayerInit::getInstance().GetUILayer(mainui_layer);
    if (!map) return;
    Panel& panel = loadLayout(*map, "ui/new_function.layout", above_all_of_the_map);
    bubbles_[bubble] = panel;
    setTexts(bubble);
    panel.setAnchor({0.5f, 0});
    panel.setPosition(bubbles[bubble - 1].place);
    panel.setScale(0.5f);
    panel.setOpacity(10);
    panel.run(engine::scaleTo(0.15, 1));
    panel.run(sequence(engine::wait(0.1), engine::fadeIn(0.15), engine::call([this, &panel, bubble] {
                           panel.onTouch([this, &panel, bubble](const engine::Touch& touch) {
                               panel.setScale(touch.began() || touch.moved() ? 1.02f : 1);
                               if (touch.ended() && touch.tap) remove(bubble);
                               return true;
                           });
                       })));
}

void UnLockView::hide(int bubble) {
    if (const auto found = bubbles_.find(bubble); found != bubbles_.end() && found->second)
        found->second->setVisible(false);
}

void UnLockView::remove(int bubble) {
    if (const auto node = bubbles_.extract(bubble); !node.empty() && node.mapped()) node.mapped()->remove();
}

void UnLockView::showAll(bool visible) {
    for (const auto& [bubble, panel] : bubbles_) {
        if (panel) panel->setVisible(visible);
    }
}

void UnLockView::setTexts(int bubble) {
    const auto& panel = bubbles_[bubble];
    if (!panel) return;
    widget<Label>(*panel, "title").setText(getlang(bubbles[bubble - 1].title));
    widget<Label>(*panel, "content").setText(getlang(bubbles[bubble - 1].content));
    panel->arrange();
}
