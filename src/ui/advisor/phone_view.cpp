#include "ui/advisor/phone_view.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/advisor/phone_calls.h"
#include "app/config/dialog_id.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "ui/advisor/phone_call_view.h"
#include "ui/windows/dialog_manager.h"

using engine::Panel;
using engine::widget;

namespace {

constexpr std::size_t most_calls = 5;
// In seconds.
constexpr int left_alone = 10;

// What it is about, in a picture and in a word.
struct Topic {
    const char* picture;
    int word;
};
Topic topicOf(const PhoneCall& event) {
    switch (event.kind) {
        case PhoneCall::no_room:
            return {"kit/icon_hammer.png", 699920};
        case PhoneCall::no_research:
            return {"kit/icon_research.png", 606250};
        case PhoneCall::raise:
            return {"kit/icon_coin.png", 600150};
        case PhoneCall::emergency:
            return {"kit/icon_ambulance.png", 609014};
        case PhoneCall::bill:
            return {"kit/icon_clipboard.png", 699921};
        case PhoneCall::praise:
            return {"kit/icon_heart.png", 679700};
        case PhoneCall::likes:
            return {"kit/icon_thumb.png", 699922};
        case PhoneCall::special_patient:
            break;
    }
    return {"kit/icon_warning.png", 699923};
}

// Who may hang up comes first, then what a glance is enough for, and who would like more pay. The others wait
// for as long as it takes, and would keep all of them out of sight.
int patienceOf(const PhoneCall& event) {
    if (event.kind == PhoneCall::bill || event.kind == PhoneCall::raise) return 1;
    return event.kind == PhoneCall::special_patient || event.kind == PhoneCall::likes ? 2 : 0;
}

}  // namespace

PhoneView::PhoneView(Panel& window) : window_(window) {
    // Others call, or hang up, while a finger answers one.
    changed_ = PhoneCalls::getInstance().changed.listen(
        [this] { engine::stage().onceUntouched(window_, [this] { showCalls(); }); });
    showCalls();
    touched_ = engine::stage().touchBegan.listen([this](const auto&) { at_rest_ = 0; });
    window.every(1, [this] { makeRoom(); });
}

// One looks past this row, at the hospital, while all news wait for it to go.
void PhoneView::makeRoom() {
    at_rest_ = DialogManager::getInstance().card() ? 0 : at_rest_ + 1;
    if (at_rest_ >= left_alone) closeWindow(DialogId::phone);
}

void PhoneView::showCalls() {
    std::vector<PhoneCall> events = PhoneCalls::getInstance().events();
    // Nobody takes another's place under the player's finger.
    std::ranges::stable_sort(events, {}, [this](const PhoneCall& event) {
        const auto place = std::ranges::find(row_, event.id) - row_.begin();
        return place + (place == std::ssize(row_) ? patienceOf(event) : 0);
    });
    window_.setVisible(!events.empty());
    if (events.empty()) return closeWindow(DialogId::phone);
    auto& row = widget<Panel>(window_, "calls");
    std::map<int, engine::Point> before;
    for (const auto& [id, card] : cards_) {
        if (card) before[id] = card->position();
    }
    const bool opens = cards_.empty();
    cards_.clear();
    row_.clear();
    row.removeChildren();
    for (std::size_t i = 0; i < std::min(events.size(), most_calls); ++i) {
        const PhoneCall& event = events[i];
        auto made = engine::makeFromLayout("ui/ui/phone_ui.layout", "call");
        auto& card = static_cast<engine::Button&>(*made);
        card.setName("call" + std::to_string(i + 1));
        widget<engine::Sprite>(card, "portrait").setImage(portraitOf(event));
        const Topic topic = topicOf(event);
        widget<engine::Sprite>(card, "about").setImage(topic.picture);
        widget<engine::Label>(card, "word").setText(getlang(topic.word));
        card.find("many")->setVisible(event.who.size() > 1);
        widget<engine::Label>(card, "count").setText(std::to_string(event.who.size()));
        card.onClick([id = event.id, is_bill = event.kind == PhoneCall::bill] {
            if (is_bill) return PhoneCalls::getInstance().readBill(id);
            showDecision(id);
        });
        cards_[event.id] = row.adopt(std::move(made));
        row_.push_back(event.id);
    }
    window_.arrange();
    if (!opens) moveUp(before);
}

// The others close the gap, and whoever waited behind them comes in.
void PhoneView::moveUp(const std::map<int, engine::Point>& before) {
    constexpr double takes = 0.3;
    constexpr float one_place = 100;
    for (const auto& [id, card] : cards_) {
        const engine::Point place = card->position();
        const auto was = before.find(id);
        if (was == before.end()) {
            card->setOpacityPassedOn(true);
            card->setOpacity(0);
            card->setPosition(place + engine::Point{one_place, 0});
            card->run(together(engine::fadeIn(takes), engine::moveTo(takes, place)));
        } else if (was->second != place) {
            card->setPosition(was->second);
            card->run(engine::moveTo(takes, place));
        }
    }
}
