/*
 * Writes over rooms what staff or an upgrade brings in an hour. follow() compares who is carried
 * with the last one and builds its signs anew only when that changes, all under one node, while it
 * fills the set that isWanted() reads. tell() hangs its signs on the map itself, and each of them
 * ends on its own. Both use the same write(), which joins text and icon and asks InSight to keep
 * the sign clear.
 */
#include "app/people/worth_signs.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "app/life/on_show.h"
#include "app/map/heights.h"
#include "app/map/map_view.h"
#include "app/progress/better_rooms.h"
#include "app/progress/usual_staff.h"
#include "app/views/confetti.h"
#include "app/views/goods.h"
#include "app/views/in_sight.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr float icon_size = 20;

constexpr Color better{150, 240, 140, 255}, worse{255, 150, 140, 255}, same{225, 225, 235, 255};

// Over the middle of a room, if nobody's face is there.
Node& write(Node& signs, Point place, const std::string& words, const TextStyle& style, const char* unit) {
    // Text and icon are centred as a pair: beside a label 60 wide the text moves right by 10, and
    // the icon goes to -60 / 2 - 4 = -34.
    auto& sign = signs.add<Node>();
    auto& label = sign.add<Label>(words, style);
    label.setPosition({icon_size / 2, 0});
    auto& icon = sign.add<Sprite>(unit);
    // Brings icons of different sizes to one height: a picture 40 high is scaled by 0.5. The lower
    // bound of 1 avoids a division by zero.
    icon.setScale(icon_size / std::max(icon.size().height, 1.f));
    icon.setPosition({-label.size().width / 2 - 4, 0});
    const float wide = label.size().width + icon_size, high = label.size().height;
    std::vector<Point> places;
    // The middle of the room heads the list, then come places close by, and those farthest up are
    // last.
    for (const Point aside : {Point{0, 0}, {0, 34}, {0, -34}, {44, 17}, {-44, 17}, {0, 62}, {0, 90}})
        places.push_back(place + aside);
    InSight::getInstance().keepClear(sign, {-wide / 2, -high / 2, wide, high}, std::move(places));
    return sign;
}

std::string inAnHour(const std::string& number) {
    constexpr int hour = 606457;
    return number + "/" + std::string(getlang(hour));
}

// Only a gain gets its plus here; other numbers stand as shortNumber() writes them. So 12.4 is
// rounded to 12 and shown with a plus in the better colour, while no difference is written
// smaller, at 17 instead of 22.
Node& write(Node& signs, Point place, const LearnedMore& more) {
    const std::string number = inAnHour(shortNumber(std::llround(more.experience)));
    const Color color = !more ? same : more.experience > 0 ? better : worse;
    return write(signs, place, more && more.experience > 0 ? "+" + number : number,
                 {.size = more ? 22.f : 17.f, .color = color, .outline = 3}, "img/exp_3832.png");
}

// What is soon earned back was bought for that.
Node* writeCoins(Node& map, Point place, const hospital::Room& room, int level_before) {
    // Compares the level before with the one the room has now, so the room must already have been
    // raised when this is called.
    const double coins =
        coinsByUpgrade(OnShow::getInstance().rooms.textOf(room.id), level_before, room.level);
    const auto* const level = RoomLevelRow::of(room.type, room.level);
    // Null means that there is no coin sign, either because the level has no row or because the
    // cost takes too long to come back. The caller has to skip it.
    if (!level || earnedBackIn(level->cost, coins) > soon_earned_back) return nullptr;
    // Both signs of a room start from the same point; 30 lower, this one doesn't cover the
    // experience.
    constexpr Point below_the_first{0, -30};
    return &write(map, place + below_the_first, inAnHour("+" + formatNumber(std::llround(coins))),
                  {.size = 22, .color = {255, 222, 110, 255}, .outline = 3}, "kit/icon_coin.png");
}

}  // namespace

WorthSigns::~WorthSigns() {
    if (signs_) signs_->remove();
}

void WorthSigns::follow(const hospital::Hospital& hospital, hospital::Id carried) {
    // What is told when somebody is picked up stays until it is put down.
    if (carried == carried_ || !map_) return;
    // Remembered before the early return below, or somebody with nothing to tell would be worked
    // out again in each frame. The old signs and wanted rooms go first too, so none of them
    // outlive the person they were meant for.
    carried_ = carried;
    if (signs_) signs_->remove();
    wanted_in_.clear();
    // With nobody carried this starts empty. Unless the figures below fill it, none_of() is true
    // for an empty map and the function ends with the signs cleared.
    auto elsewhere = carried ? moreElsewhere(carried) : std::map<hospital::Id, LearnedMore>();
    // Whoever is new doesn't leave the room yet that is kept for them.
    if (const auto* const worth = UsualStaff::getInstance().worthOfNew(carried)) {
        // These figures replace the others altogether; the two are never mixed.
        elsewhere.clear();
        for (const auto& [room, experience] : *worth) elsewhere[room] = {.experience = experience};
    }
    // Where it makes no difference, there is nothing to tell.
    if (std::ranges::none_of(elsewhere, [](const auto& one) { return bool(one.second); })) return;
    auto& signs = map_->add<Node>();
    signs.setName("worth_signs");
    signs.setZ(over_map::sign);
    signs_ = signs;
    for (const auto& [room_id, more] : elsewhere) {
        const hospital::Room* const room = hospital.rooms.find(room_id);
        // A room that is gone or can't be used gets no sign and doesn't count as wanted either.
        if (!room || !room->isAvailable()) continue;
        write(signs, centreOf(room->footprint, map_->size().width), more);
        // No difference is good enough to be wanted, only a loss is not: rooms with +5 and 0 go
        // in, one with -3 stays out.
        if (!more || more.experience > 0) wanted_in_.insert(room_id);
    }
}

void WorthSigns::tell(const hospital::RoomImproved& improved) {
    constexpr double stays = 6;
    const auto* const hospital = OnShow::getInstance().own();
    const hospital::Room* const room = hospital ? hospital->rooms.find(improved.room) : nullptr;
    if (!room || !map_) return;
    const Point place = centreOf(room->footprint, map_->size().width);
    throwConfetti(*map_, place, {140, 90}).setZ(over_map::sign);
    const LearnedMore more = broughtByUpgrade(improved);
    // Either sign may be missing, hence the null check in the loop; the confetti comes in any
    // case.
    for (Node* const sign : {more ? &write(*map_, place, more) : nullptr,
                             writeCoins(*map_, place, *room, improved.level_before)}) {
        if (!sign) continue;
        sign->setZ(over_map::sign);
        // Text and icon are children of the sign, so without this fadeOut() would not reach them.
        sign->setOpacityPassedOn(true);
        // Starts at half size, and is gone after 0.2 + 1 + 0.3 + 6 + 0.5 = 8 seconds.
        sign->setScale(0.5f);
        // Large for as long as one looks there, and then no larger than it has to be.
        sign->run(sequence(scaleTo(0.2, 2).eased(Ease::backOut), wait(1), scaleTo(0.3, 1.2f), wait(stays),
                           fadeOut(0.5), removeNode()));
    }
}
