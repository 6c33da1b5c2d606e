#include "ui/progress/level_up_view.h"

#include <array>
#include <string>

#include "app/progress/level_up.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/veil.h"
#include "ui/windows/joy.h"
#include "ui/windows/popup.h"

using engine::Label;
using engine::Node;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/level_up.layout";
constexpr int new_level = 600266;
constexpr int above_windows = 21;
constexpr float darkness = 165;
// Nobody has to be there: then it goes by itself.
constexpr double stays = 20;
// For so long each of its pictures does.
constexpr double grows = 0.25;

void addOpened(Panel& things, int name, const std::string& picture) {
    auto& thing = things.adopt(engine::makeFromLayout(layout, "opened"));
    widget<Sprite>(thing, "icon").setImage("level_prize/" + picture + ".png");
    widget<Label>(thing, "name").setText(getlang(name));
}

void addPaid(Panel& payments, int item, int amount) {
    const auto* const row = ItemRow::get(item);
    if (!row || amount <= 0) return;
    auto& payment = payments.adopt(engine::makeFromLayout(layout, "paid"));
    widget<Sprite>(payment, "icon").setImage("level_prize/" + std::string(row->image) + ".png");
    widget<Label>(payment, "amount").setText("+" + formatNumber(amount));
}

bool bringsSomething(const HospitalLevelRow& level) {
    return level.unlock_room != std::array<int, 3>{} || level.unlock4 || level.unlock5 || level.unlock6;
}

}  // namespace

LevelUpView::LevelUpView() {
    auto& attention = Attention::getInstance();
    reached_ = LevelUps::getInstance().reached.listen([&attention](int level) {
        // One that brings nothing is not worth a card.
        const auto* const row = HospitalLevelRow::get(level);
        if (row && bringsSomething(*row)) attention.tell(News::level, level);
    });
    showing_ = attention.show(News::level, [this](int level) { return show(level); });
}

Node* LevelUpView::show(int level) {
    Node* const layer = UILayers::getInstance().getLayer(window_layer);
    // Newer content may know more levels.
    if (!layer || !HospitalLevelRow::get(level)) return nullptr;
    auto& veil = layer->add<engine::Veil>(darkness);
    veil.setZ(above_windows);
    addJoy(veil);
    Panel& card = engine::loadLayout(veil, layout);
    veil.setSpot(card, {.offset = {0, -110}});
    fitWidth(card);
    fill(card, level);
    veil.arrange();
    surprise(card);
    veil.onTouch([this](const engine::Touch& touch) {
        if (touch.ended()) showAll();
        return true;
    });
    widget<engine::Button>(card, "close").onClick([&veil] { veil.remove(); });
    veil.once(stays, [&veil] { veil.remove(); });
    SoundManager::getInstance().playSound(SoundId::upgraded);
    return &veil;
}

void LevelUpView::fill(Panel& card, int level) {
    const auto& row = *HospitalLevelRow::get(level);
    widget<Label>(card, "level").setText(std::to_string(level));
    widget<Label>(card, "words").setText(fillText(new_level, level));
    auto& things = widget<Panel>(card, "things");
    for (const int room : row.unlock_room) {
        if (const auto* const type = RoomTypeRow::get(room))
            addOpened(things, type->name, "level_build_" + std::to_string(room));
    }
    if (const auto* const research = ResearchRow::get(row.unlock4))
        addOpened(things, research->tech_name, std::string(research->image));
    auto& payments = widget<Panel>(card, "payments");
    addPaid(payments, row.unlock5, row.num5);
    addPaid(payments, row.unlock6, row.num6);
    widget<Panel>(card, "gains").setVisible(payments.childCount() > 0);
}

void LevelUpView::surprise(Panel& card) {
    appearing_.clear();
    double after = 0;
    for (const char* part : {"star", "ribbon"}) appear(*card.find(part), after += 0.15);
    for (const char* pictures : {"things", "payments"}) {
        for (Node* const picture : card.find(pictures)->children()) appear(*picture, after += 0.15);
    }
    // On a screen that has another size since, those that were still small left each other no room.
    card.once(after + 2 * grows, [&card] { card.arrange(); });
}

void LevelUpView::appear(Node& part, double after) {
    part.setScale(0);
    part.run(sequence(engine::wait(after), engine::scaleTo(grows, 1).eased(engine::Ease::backOut)));
    appearing_.push_back(part);
}

void LevelUpView::showAll() {
    for (const auto& part : appearing_) {
        if (!part) continue;
        part->stopActions();
        part->setScale(1);
    }
}
