/*
 * Draws a room and whatever is shown on or around it: fit while it is placed, doors to choose,
 * scaffolds, signs and treatment. The room proper hangs under body_, which can be lifted, hidden,
 * scaled and dimmed as one, while shadow, site and signs are added beside it and stay put. Calls
 * go to the base class first where it keeps the state, then to walls and furniture. Most signs are
 * held by handles and are replaced by removing the old one and adding a new one. Setting a higher
 * level while a site stands prepares the stars that appear when the site is cleared.
 */
#include "app/rooms/view/drawn_room.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "app/config/game_config.h"
#include "app/map/cutout.h"
#include "app/placing/marks.h"
#include "app/rooms/view/building_site.h"
#include "app/rooms/view/room_buttons.h"
#include "app/rooms/view/room_plan.h"
#include "app/rooms/view/room_signs.h"
#include "app/views/confetti.h"
#include "app/views/in_sight.h"
#include "data/rooms.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr int shadow_z = -1, taken_z = 50, site_z = 150, sign_z = 200;
// Separate tags for the actions on body_, so that lifting, growing and dimming can run side by
// side.
constexpr int moving = 1, growing = 2, lamps = 3;
// Where nobody is treated, so that one sees first where somebody is.
constexpr Color resting{232, 229, 240};
constexpr double lamp_seconds = 0.6;
constexpr float lifted_by = 12;
// The point of the room that stays where it is while the room grows.
constexpr Point foot{0.5f, 0.25f};
constexpr Point onto_bed{36, 22}, shadow_corner{-44, -10};
constexpr float wall_height = 48, desk_height = 40;
// From the ground before a door to its middle.
constexpr Point door_middle{0, 30};

// Over the furniture, which would hide them.
class TakenTiles : public Node {
 public:
    // Takes its own list of tiles but keeps a reference to the room, which has to outlive it. As a
    // child of the room's body it goes when the room goes.
    TakenTiles(const RoomView& room, std::vector<Tile> tiles) : room_(room), tiles_(std::move(tiles)) {
        setAnchor({0, 0});
        setSize(room.size());
    }

    void draw(Canvas& canvas, const Transform& world, float) const override {
        constexpr Color red{226, 54, 66, 175};
        for (const Tile tile : tiles_) {
            // A tile is a diamond 32 wide and 16 high about its middle: (100, 50) gives the
            // corners (84, 50), (100, 58), (116, 50) and (100, 42).
            const Point middle = room_.tileToPosition(tile);
            canvas.quad(
                world,
                {middle - Point{16, 0}, middle + Point{0, 8}, middle + Point{16, 0}, middle - Point{0, 8}},
                red);
        }
    }

 private:
    const RoomView& room_;
    const std::vector<Tile> tiles_;
};

}  // namespace

DrawnRoom::DrawnRoom(const RoomLook& look, const RoomPlan& plan)
    : RoomView(look, {plan.tiles, plan.tiles}),
      plan_(plan),
      body_(add<Node>()),
      furniture_(body_.add<RoomFurniture>(look.type, plan, look.level)) {
    body_.setSize(size());
    // Anchor and position name the same point of the room, so the body fills the room exactly. At
    // 320 by 160 both are (160, 40).
    body_.setAnchor(foot);
    body_.setPosition(ground());
    furniture_.setZ(RoomWalls::furniture_z);
    furniture_.setSize(size());
    if (plan.hasWalls()) {
        walls_.emplace(body_, look.type, plan, look.wallpaper, look.level);
        // The furniture decides when the light changes; the walls and the tint of the body follow
        // through this call. A room without walls leaves it empty.
        furniture_.lit = [this](bool on) {
            walls_->setLit(on);
            body_.run(lightTo(lamp_seconds, on ? Color{} : resting), lamps);
        };
        auto& shadow = body_.add<Sprite>("room/cast_shadow.png");
        shadow.setAnchor({0, 0});
        shadow.setPosition(shadow_corner);
        shadow.setZ(shadow_z);
    }
    // Comes last because it hands the side on to walls_, which must exist by then.
    setDoor(look.door);
}

// All that one sees of it: its ground, and what rises from there. The rescue machine does so from the middle.
// Through the glass one taps whoever is seen behind it, unless the room is in the player's hand.
bool DrawnRoom::hit(Point local) const {
    const float width = size().width;
    // For a width of 320 this is x from 80 to 240 and y from 0 to 320, taken before the floor is
    // considered at all.
    if (look().type == rescuer_room && Rect{width / 4, 0, width / 2, width}.contains(local)) return true;
    // The floor is a diamond, so its edges move by half the distance from the middle. At 320 by
    // 160 and x = 100, aside is 60 and the floor runs from y = 30 to 130; walls add 48, up to 178.
    const float aside = std::abs(local.x - width / 2);
    const float over = plan_.hasWalls() ? wall_height : isReception(look().type) ? desk_height : 0;
    const float above_floor = local.y - (size().height - aside / 2);
    return aside <= width / 2 && local.y >= aside / 2 && above_floor <= over &&
           !(above_floor > 0 && plan_.hasWalls() && !swallowsTouches() && isSomebodyBehind(toScreen(local)));
}

bool DrawnRoom::isSomebodyBehind(Point glass) const {
    // The point is on the screen, since map and furniture each turn it into their own coordinates.
    // A visible piece drawn at that point hides the person, and the tap stays with the room.
    // Children that are not sprites are passed over.
    const InSight& sight = InSight::getInstance();
    return sight.map() && sight.isSomebodyAt(sight.map()->toLocal(glass)) &&
           std::ranges::none_of(furniture_.children(), [&](const Node* piece) {
               const auto* const sprite = dynamic_cast<const Sprite*>(piece);
               return sprite && sprite->visible() && sprite->image() &&
                      isDrawnAt(*sprite, sprite->toLocal(glass));
           });
}

// --- How it is built

void DrawnRoom::setWallpaper(int wallpaper) {
    RoomView::setWallpaper(wallpaper);
    if (walls_) walls_->setWallpaper(wallpaper);
}

void DrawnRoom::setLevel(int level) {
    // Read before the base class takes the new level, because showNews compares the two.
    const int before = look().level;
    RoomView::setLevel(level);
    // One from the warehouse only learns which level it has.
    if (site_ && level > before) showNews(before);
    if (walls_) walls_->setLevel(level);
    furniture_.setLevel(level);
    // The sign is made anew to show the new number. Whether it sparkled is read from the old
    // sign's children before showLevel removes it.
    if (level_) showLevel(true, level_->childCount() > 0);
}

// The builders have gone: for a while, stars show what they have brought.
void DrawnRoom::showNews(int level_before) {
    constexpr int over_people = 200;
    constexpr double stay = 7, fade = 1;
    if (look().type == rescuer_room) return;
    // Placed in the body, so it is hidden along with the room under the scaffold and comes into
    // view with it.
    auto& news = body_.add<RoomLayer>();
    news.setZ(over_people);
    news.show(RoomPlans::getInstance().news(isReception(look().type), level_before, look().level));
    news.run(sequence(wait(stay), fadeOut(fade), removeNode()));
}

void DrawnRoom::setDoor(Side side) {
    RoomView::setDoor(side);
    if (walls_) walls_->setDoors({side});
}

// --- While it is placed

void DrawnRoom::showFit(Fit fit, const Hindrance& hindrance) {
    // With nothing changed the signs are kept, so repeated calls do not rebuild them.
    if (fit == fit_ && hindrance == hindrance_) return;
    hindrance_ = hindrance;
    // Lifts or lowers only on a change between none and some fit; going from free to blocked
    // leaves the room in the air.
    if ((fit == Fit::none) != (fit_ == Fit::none)) lift(fit != Fit::none);
    fit_ = fit;
    for (const Handle<>& sign : {floor_colour_, taken_, shadow_, arrows_}) {
        if (sign) sign->remove();
    }
    if (fit == Fit::none) return;

    const std::string tiles = plan_.hasWalls() ? "5x5" : "4x4";
    const Point middle{size().width / 2, size().height / 2};
    // Under a desk it would show only on the ground around it, and in the rooms there.
    if (!isReception(look().type)) {
        // The floor takes the "_n" picture only if the place is not free and no single tile can be
        // blamed. With two taken tiles it stays "_f", and the red diamonds show the trouble.
        const bool is_free = fit == Fit::free || !hindrance.taken.empty();
        auto& colour =
            furniture_.add<Sprite>("ui/ui_building/wall/tile_" + tiles + (is_free ? "_f.png" : "_n.png"));
        colour.setPosition(middle);
        colour.setScale(size().width / colour.size().width);
        floor_colour_ = colour;
    }
    if (!hindrance.taken.empty()) {
        auto& taken = body_.add<TakenTiles>(*this, hindrance.taken);
        taken.setZ(taken_z);
        taken_ = taken;
    }
    // A child of the room and not of the body, so it stays on the ground while the body hangs 12
    // above it.
    auto& shadow = add<Sprite>("room/shadow_" + tiles + ".png");
    shadow.setPosition(middle);
    shadow.setZ(shadow_z);
    shadow_ = shadow;
    arrows_ = addArrows(*this, fit == Fit::free, plan_.hasWalls() ? wall_height : 24, hindrance.way_out);
}

// It hangs in the air over its shadow, and lands with a bounce.
void DrawnRoom::lift(bool lifted) {
    // Remembered for showScaffold, which lets a new building fall only if the room has just been
    // put down. Any scaffold that is put up uses the mark up, an upgrade included.
    is_dropped_ = !lifted;
    body_.run(lifted ? moveTo(0.15, ground() + Point{0, lifted_by}).eased(Ease::backOut)
                     : moveTo(0.35, ground()).eased(Ease::bounceOut),
              moving);
}

Point DrawnRoom::ground() const {
    return {foot.x * size().width, foot.y * size().height};
}

void DrawnRoom::offerDoors(const std::vector<Side>& sides) {
    if (offers_) offers_->remove();
    if (!walls_) return;
    // No choice is left, so the walls go back to the one door the room has.
    if (sides.empty()) return walls_->setDoors({look().door});
    walls_->setDoors(sides);
    walls_->pulse();
    auto& offers = add<Node>();
    offers.setAnchor({0, 0});
    offers.setZ(sign_z);
    offers_ = offers;
    for (const Side side : sides) {
        // The finger finds the door as well as the sign above it.
        auto& target = offers.add<Node>();
        // Reaches from 14 below the doorway to 126 above it: a doorway at y = 100 is touched from
        // 86 to 226.
        target.setSize({84, 140});
        target.setAnchor({0.5f, 0});
        target.setPosition(walls_->doorway(side) - Point{0, 14});
        // The list is copied because the handler lives on after this call. The side is worked out
        // from the finger's position and not from the target that was hit, since targets of near
        // and far doors can overlap.
        target.onTouch([this, sides](const Touch& touch) {
            if (!touch.ended() || !touch.tap || !doorChosen) return true;
            engine::engine().pressed();
            doorChosen(touchedDoor(sides, touch.position));
            return true;
        });
        auto& sign = target.add<Sprite>("room/choose_door.png");
        door_signs_[side] = sign;
        const bool far = side == Side::left || side == Side::back;
        sign.setAnchor({0.5f, 0});
        // The first side in the list is the one put forward, so the caller's order matters.
        sign.setScale(side == sides.front() ? 1.15f : 0.75f);
        sign.setPosition({target.size().width / 2, far ? 62.f : 46.f});
        sign.run(repeatForever(
            sequence(moveBy(0.35, {0, 7}).eased(Ease::sineOut), moveBy(0.35, {0, -7}).eased(Ease::sineIn))));
    }
}

// The sign that was touched wins: those above near doors hang over the far ones.
Side DrawnRoom::touchedDoor(const std::vector<Side>& sides, Point screen) const {
    // Entries from an earlier offer stay in the map, so each handle is tested before use.
    for (const auto& [side, sign] : door_signs_) {
        if (sign && sign->hit(sign->toLocal(screen))) return side;
    }
    // No sign was hit, so the door whose middle is nearest wins. The list must not be empty;
    // offerDoors turns back before it makes targets for an empty one.
    const Point finger = toLocal(screen);
    return *std::ranges::min_element(
        sides, {}, [&](Side side) { return distance(finger, walls_->doorway(side) + door_middle); });
}

void DrawnRoom::showDoorHint(Side side) {
    if (hint_) hint_->remove();
    // Side::none, or a room without walls, just takes the old hint away.
    if (!walls_ || side == Side::none) return;
    auto& hand = addLoop(*this, "newbieguide/hand_up", 1.0 / 9);
    hand.setName("guide_frame");
    hand.setZ(sign_z + 1);
    hand.setPosition(walls_->doorway(side) + Point{20, 24});
    hint_ = hand;
}

void DrawnRoom::showPanel(RoomPanel panel) {
    if (buttons_) buttons_->remove();
    // The buttons are added to the room's parent, so they need one, and they do not take part in
    // what happens to the room node.
    if (panel == RoomPanel::none || !parent()) return;
    buttons_ = parent()->add<RoomButtons>(*this, panel);
}

void DrawnRoom::setButtonEnabled(RoomButton button, bool enabled) {
    if (buttons_) buttons_->setButtonEnabled(button, enabled);
}

// --- What goes on in it

void DrawnRoom::showWaiting(bool awaited) {
    if (waiting_) waiting_->remove();
    if (awaited) waiting_ = addWaiting(*this);
}

void DrawnRoom::showScaffold(Scaffold scaffold) {
    if (scaffold == Scaffold::none) {
        // The builders may have come back by then.
        const auto appear = [this] {
            if (!site_) comeOut();
        };
        // The handle is emptied before clear runs. When the dust calls back, a filled site_
        // therefore means a new scaffold, and the room stays hidden under it.
        if (site_) std::exchange(site_, {})->clear(appear);
        return;
    }
    // A second scaffold replaces the first without dust.
    if (site_) site_->remove();
    const bool upgrade = scaffold == Scaffold::upgrade;
    auto& site = add<BuildingSite>(upgrade ? BuildingSite::Kind::upgrade : BuildingSite::Kind::build, size());
    site.setZ(site_z);
    site_ = site;
    // Those that have been there for long only come into view.
    if (std::exchange(is_dropped_, false) && !upgrade) site.land();
    // The rescue machine is renewed where it stands.
    body_.setVisible(upgrade && look().type == rescuer_room);
}

// Out of the dust.
void DrawnRoom::comeOut() {
    constexpr double grows = 0.2, settles = 0.1;
    body_.setVisible(true);
    // Grows from 0.85 past full size to 1.08 and settles at 1, about the body's foot, so it seems
    // to rise from the ground.
    body_.setScale(0.85f);
    body_.run(sequence(scaleTo(grows, 1.08f).eased(Ease::sineOut), scaleTo(settles, 1)), growing);
    constexpr float far = 0.42f;
    // At 320 by 160 the confetti starts from (160, 104) and the extent passed is about 134 by 67,
    // half as high as wide like the floor.
    throwConfetti(*this, {size().width / 2, size().height / 2 + wall_height / 2},
                  {far * size().width, far / 2 * size().width})
        .setZ(sign_z);
}

void DrawnRoom::showStaffAbsent(bool absent) {
    const auto* const row = RoomTypeRow::get(look().type);
    // Nothing is done if the sign is already as asked, so its press handler stays the one chosen
    // when it was made. In a visited room that handler is null.
    if (absent == static_cast<bool>(absent_)) return;
    if (absent_) absent_->remove();
    if (absent && row && row->employs != 0)
        absent_ = room_signs::staffAbsent(*this, row->employs, look().visited ? nullptr : staffWanted);
}

void DrawnRoom::showLevel(bool visible, bool sparkle) {
    if (level_) level_->remove();
    // Measured from half the room's height, where the floor has its left corner: with walls and a
    // height of 160 the sign is at (1, 126).
    const Point corner = plan_.hasWalls() ? Point{1, 46} : Point{4, 19};
    if (visible)
        level_ = room_signs::level(*this, look().level, sparkle, corner + Point{0, size().height / 2});
}

void DrawnRoom::openDoor() {
    if (walls_ && !look().visited) walls_->openDoor();
}

// The furniture ignores places below 1, so the machine is given 1 whatever the caller passes.
void DrawnRoom::playCure(bool on, int place) {
    // The rescue machine has no places.
    furniture_.playCure(on, look().type == rescuer_room ? 1 : place);
}

// The rescue machine goes on.
void DrawnRoom::stopAllCureAni() {
    // The signs for stopping care go in every type of room, even where the furniture keeps
    // running.
    for (const auto& [bed, sign] : care_) {
        if (sign) sign->remove();
    }
    if (look().type != rescuer_room) furniture_.stopAllCureAni();
    furniture_.MartialArtsRoom(false);
}

void DrawnRoom::MartialArtsRoom(bool inside) {
    furniture_.MartialArtsRoom(inside);
}

void DrawnRoom::showFurniture(bool shown) {
    furniture_.showFurniture(shown);
}

void DrawnRoom::showIcuStop(int bed, bool shown) {
    // The old sign goes first, so showing the same bed twice leaves one sign. Looking up a new bed
    // adds an empty entry, which the test passes over.
    if (care_[bed]) care_[bed]->remove();
    const RoomTemplate* const inside = GameConfig::getInstance().getRoomTemplate(look().type);
    // Beds count from 1: with three places, 1 to 3 are accepted. This has to precede the cast
    // below, where bed 0 would wrap to a huge index.
    if (!shown || !inside || bed < 1 || bed > static_cast<int>(inside->room_pos.size())) return;
    const RoomTemplate::Place& place = inside->room_pos[static_cast<std::size_t>(bed - 1)];
    // Where the place has no tile for the cure, the sign goes by the idle one.
    const Point edge = tileToPosition(place.cure.value_or(place.idle));
    care_[bed] = room_signs::stopCare(*this, edge + onto_bed, [this, bed] {
        if (careStopped) careStopped(bed);
    });
}
