/*
 * Announces a new hospital level. When one is reached, the listener set up in the constructor
 * holds what the level brings back from the counters and tells Attention, which has show() as its
 * way to present such news. That builds a party node, fills the plate from the level's row and
 * turns each payment into a Gift, which later flies off and takes its amount out of Uncounted. The
 * touch listener and the end of the light effect are owned by the party, so whatever removes that
 * node ends them too.
 */
#include "ui/progress/level_up_view.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "app/people/live_hospital.h"
#include "app/progress/level_up.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "app/views/confetti.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "app/views/uncounted.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "ui/hud/new_function_bubbles.h"
#include "ui/menu/menu_entries.h"

using engine::Label;
using engine::Node;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

// Holds the plate and also the parts "opened" and "paid", from which addOpened() and addPaid()
// make a fresh copy for each entry.
constexpr const char* layout = "ui/level_up.layout";
// Between the buttons in the corners of a narrow screen there is less room than a level may need.
constexpr float beside_buttons = 170;
// In seconds. Three gifts are under way after 1.3 + 2 * 0.35 = 2.0, long before the party leaves
// by itself.
constexpr double stays = 8, grows = 0.14, cheers = 3;

// The level itself is counted as one piece of hospital_level. Items and amounts come from the same
// columns as the gifts in fill(), and have to: a gift takes out of Uncounted what was put in from
// here. A level without a row brings nothing.
std::vector<std::pair<int, int>> broughtBy(int level) {
    const auto* const row = HospitalLevelRow::get(level);
    if (!row) return {};
    return {{hospital_level, 1}, {row->unlock5, row->num5}, {row->unlock6, row->num6}};
}

// What it pays flies from where the party names it.
struct Gift {
    // A node on the plate, so a gift must not be used after the party is gone.
    Node& sign;
    int item, amount;

    // Marks the flight among the sign's actions: while it runs, the gift hasn't left yet.
    static constexpr int flying = 1;
    bool waits() const { return sign.running(flying); }
    // Whoever was busy for long has it already.
    void flyAfter(double seconds) const {
        // Copies the members instead of keeping this, as the Gift may be gone when its time comes.
        // The action itself belongs to the sign, so that reference holds.
        const auto fly = [&sign = sign, item = item, amount = amount] {
            const engine::Point middle{sign.size().width / 2, sign.size().height / 2};
            if (Uncounted::getInstance().take(item, amount))
                RewardAnimate::getInstance().put_away(item, amount, sign.toScreen(middle));
        };
        sign.run(sequence(engine::wait(seconds), engine::call(fly)), flying);
    }
};

// One after the other, once one has read what it is; at once when the player taps on, who doesn't wait for
// the party either. A tap that comes with it was meant for the hospital.
void handOut(Node& party, const std::vector<Gift>& gifts) {
    // In seconds. Left alone, three gifts go at 1.3, 1.65 and 2.0. After a tap that finds all
    // three waiting, they go 0.1, 0.2 and 0.3 later, and the party begins to fade at 0.4.
    constexpr double is_read = 1.3, apart = 0.35, hurry = 0.1, is_seen = 0.8, goes = 0.15;
    for (std::size_t i = 0; i < gifts.size(); ++i)
        gifts[i].flyAfter(is_read + apart * static_cast<double>(i));
    const double began = engine::clock().now();
    party.own(engine::stage().touchBegan.listen([&party, gifts, began](const engine::Touch&) {
        constexpr int leaving = 1;
        // Once the party is leaving, another tap must not begin the farewell anew, which would put
        // off its removal.
        if (!party.visible() || party.running(leaving) || engine::clock().now() < began + is_seen) return;
        double after = 0;
        for (const Gift& gift : gifts) {
            // The delay grows with waiting gifts alone: if just the third is left, it goes after
            // 0.1 and not after 0.3.
            if (gift.waits()) gift.flyAfter(after += hurry);
        }
        // The signs have to stand until the last gift has left, since their flights run on them
        // and start from their place.
        party.run(sequence(engine::wait(after + hurry), engine::fadeOut(goes), engine::removeNode()),
                  leaving);
    }));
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

// A row may leave a payment empty: without a known item or a positive amount there is neither
// picture nor gift. Otherwise the new picture is also the sign from which the gift flies.
void addPaid(Panel& payments, std::vector<Gift>& gifts, int item, int amount) {
    const auto* const row = ItemRow::get(item);
    if (!row || amount <= 0) return;
    auto& payment = payments.adopt(engine::makeFromLayout(layout, "paid"));
    widget<Sprite>(payment, "icon").setImage("level_prize/" + std::string(row->image) + ".png");
    widget<Label>(payment, "amount").setText("+" + formatNumber(amount));
    gifts.push_back({payment, item, amount});
}

void pop(Node& node, double after, float from) {
    // The layout may have scaled the node already, so from is a share of that: 0.7 of a node at
    // 0.5 starts at 0.35 and ends at 0.5. It takes one scale for both directions.
    const float full = node.scaleX();
    node.setOpacityPassedOn(true);
    node.setOpacity(0);
    node.setScale(from * full);
    node.run(
        sequence(engine::wait(after),
                 together(engine::fadeIn(0.05), engine::scaleTo(grows, full).eased(engine::Ease::backOut))));
}

// The number is there first, and all the rest can be read 0.4 seconds later.
void burst(Panel& plate) {
    auto& star = widget<Panel>(plate, "star");
    star.setOpacityPassedOn(true);
    star.setScale(1.8f);
    star.run(engine::scaleTo(grows, 1).eased(engine::Ease::backOut));
    for (const char* const name : {"ribbon", "card"}) pop(*plate.find(name), 0.05, 0.7f);
    // The payments follow the star: the first begins at 0.14 + 0.06 = 0.20 seconds, the second at
    // 0.26, and that one has its full size at 0.40.
    double after = grows;
    for (Node* const payment : widget<Panel>(plate, "payments").children())
        pop(*payment, after += 0.06, 0.4f);
}

// Over the hospital, and below all buttons: the light goes down, rays turn behind the star, and it rains
// confetti. It goes with the party.
void lightUp(Node& party) {
    Node* const layer = UILayers::getInstance().getLayer(mainui_effect_layer);
    if (!layer) return;
    constexpr engine::Color dusk{24, 27, 52, 255};
    constexpr float darkness = 60, glow = 185, star_above = 90, rays_scale = 2.4f;
    constexpr double dims = 0.2, turns = 60, shines = 3.2, bursts_apart = 0.2;
    auto& sky = layer->add<Node>();
    sky.setAnchor({0, 0});
    sky.setOpacityPassedOn(true);
    const engine::Size screen = engine::stage().size();
    auto& shade = sky.add<engine::ColorLayer>(dusk, screen);
    shade.setOpacity(0);
    shade.run(engine::fadeTo(dims, darkness));
    const engine::Point star{screen.width / 2, screen.height / 2 + star_above};
    auto& rays = sky.add<Sprite>("joy/rays.png");
    rays.setPosition(star);
    rays.setOpacity(glow);
    rays.setScale(0.3f * rays_scale);
    rays.run(engine::scaleTo(2 * grows, rays_scale).eased(engine::Ease::sineOut));
    // Runs beside the growing, which ends after 0.28 seconds, and turns the rays by 6 degrees a
    // second until the sky goes.
    rays.run(engine::rotateBy(turns, 360));
    const struct {
        float aside, above;
        engine::Size reach;
    } bursts[] = {{0, 0, {330, 140}},   {-380, 40, {220, 130}},  {380, 40, {220, 130}},
                  {0, 110, {540, 120}}, {-300, 120, {260, 140}}, {300, 120, {260, 140}},
                  {0, 60, {420, 140}}};
    double after = 0;
    for (const auto& [aside, above, reach] : bursts) {
        // The seventh burst comes at 6 * 0.2 = 1.2 seconds, well within the 3.2 for which the sky
        // shines.
        sky.run(sequence(engine::wait(after),
                         engine::call([&sky, from = star + engine::Point{aside, above}, reach = reach] {
                             throwConfetti(sky, from, reach);
                         })));
        after += bursts_apart;
    }
    const auto goes = [] { return sequence(engine::fadeOut(dims), engine::removeNode()); };
    sky.run(sequence(engine::wait(shines), goes()));
    // Called when the party goes. An undisturbed party outlasts the sky, so the handle is asked
    // whether there is still something to fade; a plain reference would then point at a removed
    // node.
    party.own(engine::Registration([sky = engine::Handle<>(sky), goes] {
        if (sky) sky->run(goes());
    }));
}

// The level must have a row, which show() checks before it calls this.
std::vector<Gift> fill(Panel& plate, int level) {
    const auto& row = *HospitalLevelRow::get(level);
    widget<Label>(plate, "level").setText(std::to_string(level));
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
    // The star stands for the level itself. It is first in the list and so flies first, as
    // handOut() goes by this order.
    std::vector<Gift> gifts{{widget<Panel>(plate, "star"), hospital_level, 1}};
    auto& payments = widget<Panel>(plate, "payments");
    addPaid(payments, gifts, row.unlock5, row.num5);
    addPaid(payments, gifts, row.unlock6, row.num6);
    // With its caption.
    for (Panel* const pictures : {&things, &payments})
        pictures->parent()->setVisible(pictures->childCount() > 0);
    // As wide as what it has to tell, which is known only now.
    plate.arrange();
    // The first arranging gives card and ribbon their widths, the wider one sets the plate's, and
    // the second arranging places the parts within it.
    plate.setSize({std::max(plate.find("card")->size().width, plate.find("ribbon")->size().width),
                   plate.size().height});
    plate.arrange();
    return gifts;
}

}  // namespace

LevelUpView::LevelUpView() {
    auto& attention = Attention::getInstance();
    reached_ = LevelUps::getInstance().reached.listen([&attention](int, int level) {
        // No counter gains what nobody has seen come. But whoever plays a whole contest may need it.
        constexpr double until_the_party = 120;
        for (const auto& [item, amount] : broughtBy(level))
            Uncounted::getInstance().add(item, amount, until_the_party);
        // Told after the amounts are held back, so that no gift can ask for them too early.
        attention.tell(News::level, level);
    });
    showing_ = attention.show(News::level, show);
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
    plate.setOpacityPassedOn(true);
    handOut(party, fill(plate, level));
    // Needs the width that fill() has just settled. On a party 960 wide, a plate of 800 is scaled
    // to (960 - 2 * 170) / 800 = 0.775; one that fits keeps its size.
    plate.setScale(std::min(1.f, (party.size().width - 2 * beside_buttons) / plate.size().width));
    const auto stand = [&plate] {
        const engine::Size screen = engine::stage().size();
        plate.setPosition({screen.width / 2, screen.height / 2});
    };
    stand();
    constexpr double looks_every = 0.2;
    // The stage may change its size while the party stands, so the plate is put back in the middle
    // five times a second.
    plate.every(looks_every, stand);
    burst(plate);
    lightUp(party);
    LiveHospital::getInstance().celebrate(cheers);
    goAfter(party, stays);
    SoundManager::getInstance().playSound(SoundId::upgraded);
    return &party;
}
