/*
 * Draws a single device on the map, with the signs of being held, waiting or worn. The picture,
 * stock or car hangs in body_, so it can be lifted, dimmed and lit apart from the ground colour,
 * the arrows and the bubble. Signs are kept in handles, and a change of state removes the old one
 * before a new one is made. Stocks and cars leave picture_ null, which is why they show no wear.
 * Presses on the buttons and taps on the bubble leave through `pressed` and `repairWanted`; what
 * follows from them is up to the owner.
 */
#include "app/devices/device_view.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

#include "app/app.h"
#include "app/devices/balance_car.h"
#include "app/devices/device_stock.h"
#include "app/map/cutout.h"
#include "app/placing/buttons_around.h"
#include "app/placing/marks.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/sprite_frames.h"

using namespace engine;

namespace {

constexpr int colour_z = -1, bubble_z = 150;
// The tag of the picture's own animation, by which showPicture() stops that one alone.
constexpr int looping = 1;
constexpr int heater = 401, phonograph = 453;
// Pictures have so much room on both sides for what leans out.
constexpr float leaning = 8;
constexpr Color behind_walls{255, 205, 120};
constexpr float lifted_by = 6, arrows_below = 30;
// On the head of a statue.
constexpr Point sparkle_at{3, 50};

// In the layout, in the order of the enumerations.
constexpr const char* panels[] = {"", "device", "placing", "moving", "stored_device", "another"};
constexpr const char* names[] = {"remove", "honour", "store", "move", "cancel", "store_back", "confirm"};

std::string sheetOf(const ObjectType& type) {
    return "ui/ui_building/facilities/" + std::string(type.img);
}

Sprite& standing(Node& parent) {
    auto& sprite = parent.add<Sprite>();
    sprite.setAnchor({0.5f, 0});
    return sprite;
}

// Statues gleam now and then, each in its own time.
void addSparkle(Node& statue) {
    const auto tenths = [](int fewest, int most) { return engine::random().between(fewest, most) / 10.0; };
    spriteFrames().load("gamble/gamble_listen");
    auto& sparkle = statue.add<Sprite>("#gamble_listen_0001");
    sparkle.setPosition(sparkle_at);
    sparkle.setScale(0.5f);
    sparkle.setOpacity(0);
    const auto gleam = framesOf("gamble_listen_%04d", 1.0 / 6, 1, 12);
    // The times are drawn once, when the sequence is built, so a statue keeps its rhythm through
    // all repetitions. The last wait is 15 to 20 seconds.
    sparkle.run(repeatForever(sequence(wait(tenths(3, 10)), fadeIn(tenths(3, 10)), animate(gleam),
                                       animate(gleam), fadeOut(0.3), wait(tenths(150, 200)))));
}

// Two lie before the thing, two behind it.
void turnAmber(Node& arrows) {
    int number = 0;
    for (Node* const arrow : arrows.children())
        static_cast<Sprite*>(arrow)->setImage(number++ < 2 ? "img/setarrow_5.png" : "img/setarrow_6.png");
}

}  // namespace

DeviceView::DeviceView(const ObjectType& type, const std::string& statue) : type_(type), body_(add<Node>()) {
    // The size is that of the footprint's diamond, not of the picture: one tile gives 32 by 16,
    // two by one gives 48 by 24.
    const auto around = static_cast<float>(type.size.x + type.size.y);
    setAnchor({0.5f, 0});
    setSize({16 * around, 8 * around});
    body_.setPosition({size().width / 2, 0});
    body_.setOpacityPassedOn(true);
    addPicture(statue);
}

void DeviceView::addPicture(const std::string& statue) {
    if (DeviceStock::has(type_.id)) {
        stock_ = &body_.add<DeviceStock>(type_.id);
        return;
    }
    if (isBalanceCar(type_.id)) {
        car_ = &body_.add<BalanceCar>(type_.id);
        return;
    }
    picture_ = &standing(body_);
    showPicture(false);
    // Comes after showPicture(), whose image it replaces.
    if (!statue.empty()) showStatue(statue);
    if (type_.id == statue_device) addSparkle(body_);
    if (type_.id == phonograph) standing(body_).run(loop("images/phonograph_music", 1.0 / 12));
}

void DeviceView::showPicture(bool worn) {
    // Without this the old loop would go on setting its frames over the new picture.
    picture_->stop(looping);
    worn_ = worn;
    // A type without a damaged picture goes on looking healthy, animation included.
    if (worn && !type_.damaged.empty()) return picture_->setImage(std::string(type_.damaged));
    if (!type_.frames) return picture_->setImage(std::string(healthy()));
    spriteFrames().load(sheetOf(type_));
    const std::string frames = std::string(type_.img) + look_;
    // The first frame is set at once, so that the picture has the size by which showWorn() places
    // its smoke.
    picture_->setImage("#" + frames + "_01");
    // `frames` is a rate, not a number of pictures: 8 shows each for 0.125 seconds.
    picture_->run(repeatForever(animate(framesOf(frames + "_%02d", 1.0 / type_.frames))), looping);
}

std::string_view DeviceView::healthy() const {
    constexpr int daisies = 400;
    // For daisies a nature_ below 50 keeps the type's own picture, 50 to 74 gives pink and 75 or
    // more blue.
    if (type_.id != daisies || nature_ < 50) return type_.img;
    return nature_ < 75 ? "images/flower_1_pink.png" : "images/flower_1_blue.png";
}

// The looks follow from the tile alone, without random numbers, so a device looks the same
// whenever it stands there again.
void DeviceView::takeRoot(Tile tile) {
    if (type_.id == heater) {
        constexpr const char* looks[] = {"", "_b", "_c"};
        // Neighbours along either axis differ, as a step adds 1 or 2 before the remainder. Tile
        // (2, 1) gives 4 % 3 = 1, thus "_b". Coordinates from zero up keep the index within the
        // three looks.
        look_ = looks[(tile.x + 2 * tile.y) % 3];
        return showPicture(worn_);
    }
    if (!picture_ || !isPlant() || type_.size != Tile{1, 1}) return;
    const unsigned mixed =
        2654435761U * static_cast<unsigned>(tile.x) ^ 2246822519U * static_cast<unsigned>(tile.y);
    // Unsigned numbers may overflow and simply wrap. The result lies between 0 and 99.
    nature_ = (mixed ^ mixed >> 15) * 668265263U / 7 % 100;
    // Scale, flip and colour all come from the one number: 73 gives 0.88 + 3 * 0.05 = 1.03, is odd
    // and so flipped, and makes a daisy pink.
    picture_->setScale(0.88f + 0.05f * static_cast<float>(nature_ % 5));
    picture_->setFlipped(nature_ % 2 == 1);
    // Chosen anew because healthy() depends on nature_; worn_ keeps a withered plant withered.
    showPicture(worn_);
}

// The area is a column on the diamond of the footprint: its lower edge rises and its upper edge
// falls by half the distance from the middle. For a device of one tile it reaches from -4 to
// `tall` in the middle, and from 4 to `tall` - 8 at the sides, 16 away.
bool DeviceView::hit(Point local) const {
    if (bubble_ && bubble_->frame().contains(local)) return true;
    const float width = size().width, aside = std::abs(local.x - width / 2);
    // Nothing stands before what is held, and a small seat is hard to grasp.
    const float tall = !picture_           ? 2 * size().height
                       : fit_ == Fit::none ? heightOf(*picture_->image())
                                           : picture_->size().height;
    return aside <= width / 2 && local.y >= aside / 2 - leaning / 2 && local.y <= tall - aside / 2;
}

// --- While it is placed

void DeviceView::showFit(Fit fit) {
    if (fit == fit_) return;
    fit_ = fit;
    for (const Handle<>& sign : {colour_, arrows_}) {
        if (sign) sign->remove();
    }
    const bool held = fit != Fit::none;
    body_.setPosition({size().width / 2, held ? lifted_by : 0});
    // Behind walls the body stays opaque and takes on amber light instead.
    body_.setOpacity(fit == Fit::free || fit == Fit::taken ? 200 : 255);
    body_.setLight(fit == Fit::hidden ? behind_walls : Color{});
    if (buttons_) buttons_->warn(fit == Fit::hidden);
    if (!held) return;
    constexpr const char* tiles[] = {"", "f", "h", "n"};
    auto& colour = add<Sprite>("ui/ui_building/wall/tile_4x4_" +
                               std::string(tiles[static_cast<std::size_t>(fit)]) + ".png");
    colour.setPosition({size().width / 2, size().height / 2});
    // The same ground picture serves for all footprints, stretched to their width.
    colour.setScale(size().width / colour.size().width);
    colour.setZ(colour_z);
    colour_ = colour;
    Node& arrows = addArrows(*this, fit != Fit::taken, size().height / 2);
    if (fit == Fit::hidden) turnAmber(arrows);
    arrows_ = arrows;
}

void DeviceView::showPanel(DevicePanel panel) {
    if (buttons_) buttons_->remove();
    // The buttons are added to the parent, not to the device, so there is nowhere to put them
    // before the device is on the map.
    if (panel == DevicePanel::none || !parent()) return;
    // How far the picture rises above the footprint. Stocks and cars have no picture and count as
    // 80 high: on one tile, 16 high, that leaves 64.
    const float above = std::max(0.f, (picture_ ? picture_->size().height : 80) - size().height);
    const bool placing = panel != DevicePanel::operation;
    const char* const name =
        !placing && type_.id == statue_device ? "statue" : panels[static_cast<std::size_t>(panel)];
    auto& buttons =
        parent()->add<ButtonsAround>(*this, name, ButtonsAround::Reach{above, placing ? arrows_below : 0});
    for (std::size_t i = 0; i < std::size(names); ++i) {
        buttons.onPress(names[i], [this, button = static_cast<DeviceButton>(i)] {
            // Looked up at the press, so the owner may set it after the panel is open.
            if (pressed) pressed(button);
        });
    }
    if (!placing) buttons.setTitle(getlang(DeviceRow::get(type_.id)->name));
    // showFit() warns only the buttons that are open at that moment, so new ones are told here.
    if (placing) buttons.warn(fit_ == Fit::hidden);
    buttons_ = buttons;
}

void DeviceView::setButtonEnabled(DeviceButton button, bool enabled) {
    if (buttons_) buttons_->setButtonEnabled(names[static_cast<std::size_t>(button)], enabled);
}

void DeviceView::setPrice(const Price& price) {
    if (buttons_) buttons_->setPrice(price);
}

void DeviceView::showWaiting(bool awaited) {
    if (waiting_) waiting_->remove();
    if (awaited) waiting_ = addWaiting(*this);
}

// --- What goes on with it

void DeviceView::showStatue(const std::string& statue) {
    if (picture_)
        picture_->setImage("statue/statue_scene/statue_" + (statue.empty() ? "default" : statue) + ".png");
}

void DeviceView::showWorn(bool worn) {
    if (failure_) failure_->remove();
    if (!picture_) return;
    showPicture(worn);
    // Only animated types smoke; the others have at most their damaged picture to tell of it.
    if (!worn || !type_.frames) return;
    auto& smoke = addLoop(body_, "ui/ui_building/facilities/airconditioner_failed", 0.125);
    smoke.setPosition({0, picture_->size().height - 10});
    failure_ = smoke;
}

bool DeviceView::isPlant() const {
    return DeviceRow::get(type_.id)->kind() == DeviceKind::plant;
}

void DeviceView::askForRepair(std::size_t things) {
    // The old bubble goes in any case, so a call with zero things just clears it.
    if (bubble_) bubble_->remove();
    // Visitors see that something is broken, and can't help it.
    if (!picture_ || things == 0 || !app().isMyCity) return;
    const std::string name = isPlant() ? "jiaoshui_tips" : "service_tips";
    spriteFrames().load("ui/ui_building/article_service/" + name);
    auto& bubble = add<Sprite>("#" + name + "_0001");
    bubble.setName("repair");
    bubble.setAnchor({0.5f, 0});
    // A withered plant hangs its head.
    bubble.setPosition({size().width / 2, picture_->size().height - (isPlant() ? 32 : 10)});
    bubble.setZ(bubble_z);
    // It rests most of the time, each kind in its own rhythm: a large hospital has many of them.
    const double rest = 4 + type_.id % 5;
    // Type 401 rests for 4 + 1 = 5 seconds, type 453 for 4 + 3 = 7.
    bubble.run(repeatForever(sequence(animate(framesOf(name + "_%04d", 0.1)), wait(rest))));
    if (things > 1) {
        // Red is for what calls the player, on the buttons around the map.
        auto& badge = bubble.add<Sprite>("kit/badge.png");
        badge.setGray(true);
        // The picture has room on all sides for the swing.
        badge.setPosition({bubble.size().width - 15, bubble.size().height - 15});
        badge.setScale(0.75f);
        auto& number = badge.add<Label>(std::to_string(things), TextStyle{.size = 19});
        number.setPosition({badge.size().width / 2, badge.size().height / 2});
    }
    // The map can be dragged from here too.
    bubble.setSwallowsTouches(false);
    bubble.onTouch([this, &bubble](const Touch& touch) {
        // Whoever holds the thing moves it, also from here.
        if (touch.began()) return fit_ == Fit::none;
        // A drag that ends here isn't a tap and asks for no repair.
        if (!touch.ended() || !touch.tap || !repairWanted) return true;
        engine::engine().pressed();
        repairWanted();
        return true;
    });
    bubble_ = bubble;
}

void DeviceView::showCost(int money) {
    auto& cost = add<Node>();
    cost.setPosition({size().width, picture_ ? picture_->size().height : size().height});
    cost.setZ(bubble_z);
    // Lets the fading of the node reach the coin and the number in it.
    cost.setOpacityPassedOn(true);
    cost.add<Sprite>("img/cash_0001.png").setScale(0.6f);
    auto& number = cost.add<Label>();
    number.setText("-" + formatNumber(money));
    number.setPosition({34, 0});
    // It sinks from the top of the picture to the ground while it fades, and then removes itself.
    // No handle is kept, so several can be on their way at once.
    cost.run(sequence(together(moveBy(1, {0, -cost.position().y}), fadeOut(1)), removeNode()));
}
