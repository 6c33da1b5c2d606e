#include "ui/progress/level_up_view.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "app/progress/level_up.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "app/views/uncounted.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "ui/hud/new_function_bubbles.h"
#include "ui/menu/menu_entries.h"
#include "ui/windows/news_plate.h"

using engine::Label;
using engine::Node;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/level_up.layout";
// Between the buttons in the corners of a narrow screen there is less room than a level may need.
constexpr float beside_buttons = 170;
constexpr double stays = 12, one_by_one = 0.2, grows = 0.12;

std::vector<std::pair<int, int>> broughtBy(int level) {
    const auto* const row = HospitalLevelRow::get(level);
    if (!row) return {};
    return {{hospital_level, 1}, {row->unlock5, row->num5}, {row->unlock6, row->num6}};
}

// From where the party names it, once one has read that. Whoever was busy for long has it already.
void letFly(Node& sign, int item, int amount) {
    constexpr double is_read = 1.5;
    sign.run(sequence(engine::wait(is_read), engine::call([&sign, item, amount] {
                          const engine::Point middle{sign.size().width / 2, sign.size().height / 2};
                          if (Uncounted::getInstance().take(item, amount))
                              RewardAnimate::getInstance().put_away(item, amount, sign.toScreen(middle));
                      })));
}

void addOpened(Panel& things, int name, const std::string& picture) {
    auto& thing = things.adopt(engine::makeFromLayout(layout, "opened"));
    widget<Sprite>(thing, "icon").setImage(picture + ".png");
    widget<Label>(thing, "name").setText(getlang(name));
}

// Those that the menu has.
void addFunctions(Panel& things, int level) {
    for (const int tab : {1, 2}) {
        for (const MenuEntry& entry : menuEntries(tab)) {
            if (toldAt(entry.leads_to) == level)
                addOpened(things, entry.text(), "menu/menu_list_" + std::to_string(entry.number));
        }
    }
}

void addPaid(Panel& payments, int item, int amount) {
    const auto* const row = ItemRow::get(item);
    if (!row || amount <= 0) return;
    auto& payment = payments.adopt(engine::makeFromLayout(layout, "paid"));
    widget<Sprite>(payment, "icon").setImage("level_prize/" + std::string(row->image) + ".png");
    widget<Label>(payment, "amount").setText("+" + formatNumber(amount));
    letFly(payment, item, amount);
}

// It rises from behind the plate, bursts over the ribbon, and the star with the new level is there.
void addStar(Panel& plate) {
    engine::spriteFrames().load("level_up/hospital_level_fly.plist");
    engine::spriteFrames().load("level_up/hospital_level_start.plist");
    auto& level = widget<Panel>(plate, "star");
    const engine::Point place = level.position();
    auto& confetti = plate.add<Sprite>("joy/confetti.png");
    plate.setSpot(confetti, {.free = true});
    confetti.setPosition(place);
    confetti.setZ(-1);
    confetti.setOpacity(0);
    confetti.setScale(0.5f);
    // It bursts, and then falls until it is gone.
    const float fall = place.y;
    confetti.run(sequence(engine::wait(1), engine::fadeIn(0.1),
                          together(engine::scaleTo(0.6, 2.4f).eased(engine::Ease::sineOut),
                                   engine::moveBy(2.2, {0, -fall}).eased(engine::Ease::sineIn),
                                   sequence(engine::wait(0.9), engine::fadeOut(1.3))),
                          engine::removeNode()));
    auto& star = plate.add<Sprite>("#levelup_fly_star_0001");
    plate.setSpot(star, {.free = true});
    star.setPosition({place.x, 0});
    star.setZ(-1);
    star.run(sequence(together(engine::moveTo(1, place),
                               repeat(2, animate(engine::framesOf("levelup_fly_star_%04d", 0.125, 1, 4)))),
                      animate(engine::framesOf("levelup_start_%04d", 1.0 / 3, 1, 3)), engine::removeNode()));
    level.setOpacityPassedOn(true);
    level.setOpacity(0);
    level.run(sequence(engine::wait(1), engine::fadeIn(0.1), engine::scaleTo(grows, 1.2f),
                       engine::scaleTo(grows, 1)));
}

}  // namespace

LevelUpView::LevelUpView() {
    auto& attention = Attention::getInstance();
    reached_ = LevelUps::getInstance().reached.listen([&attention](int, int level) {
        // No counter gains what nobody has seen come. But whoever plays a whole contest may need it.
        constexpr double until_the_party = 600;
        for (const auto& [item, amount] : broughtBy(level))
            Uncounted::getInstance().add(item, amount, until_the_party);
        attention.tell(News::level, level);
    });
    // Nobody has an eye for it in a contest, whose board stands above.
    const auto may = [&attention](int) { return attention.doing() >= Attention::Doing::taps; };
    showing_ = attention.show(News::level, show, may);
}

Node* LevelUpView::show(int level) {
    Node* const layer = UILayers::getInstance().getLayer(window_layer);
    // Newer content may know more levels.
    if (!layer || !HospitalLevelRow::get(level)) return nullptr;
    auto& party = layer->add<Node>();
    party.setZ(below_windows::news);
    party.setAnchor({0, 0});
    party.setSize(layer->size());
    party.setOpacityPassedOn(true);
    Panel& plate = engine::loadLayout(party, layout);
    fill(plate, level);
    plate.setScale(std::min(1.f, (party.size().width - 2 * beside_buttons) / plate.size().width));
    rise(plate, Edge::lower);
    addStar(plate);
    goAfter(party, stays);
    SoundManager::getInstance().playSound(SoundId::upgraded);
    return &party;
}

void LevelUpView::fill(Panel& plate, int level) {
    const auto& row = *HospitalLevelRow::get(level);
    widget<Label>(plate, "level").setText(std::to_string(level));
    letFly(widget<Panel>(plate, "star"), hospital_level, 1);
    auto& things = widget<Panel>(plate, "things");
    for (const int room : row.unlock_room) {
        if (const auto* const type = RoomTypeRow::get(room))
            addOpened(things, type->name, "level_prize/level_build_" + std::to_string(room));
    }
    // That there is something to learn in a new room is no second news.
    const auto* const research = ResearchRow::get(row.unlock4);
    if (research && !std::ranges::count(row.unlock_room, research->room_type))
        addOpened(things, research->tech_name, "level_prize/" + std::string(research->image));
    addFunctions(things, level);
    auto& payments = widget<Panel>(plate, "payments");
    addPaid(payments, row.unlock5, row.num5);
    addPaid(payments, row.unlock6, row.num6);
    double after = 0;
    for (Panel* const pictures : {&things, &payments}) {
        pictures->setVisible(pictures->childCount() > 0);
        for (Node* const picture : pictures->children()) {
            // Those that are still small would leave each other no room.
            picture->setOpacityPassedOn(true);
            picture->setOpacity(0);
            picture->run(sequence(engine::wait(after += one_by_one), engine::fadeIn(0.1),
                                  engine::scaleTo(grows, 1.2f), engine::scaleTo(grows, 1)));
        }
    }
    // As wide as what it has to tell, which is known only now.
    plate.arrange();
    plate.setSize({std::max(plate.find("card")->size().width, plate.find("ribbon")->size().width),
                   plate.size().height});
    plate.arrange();
}
