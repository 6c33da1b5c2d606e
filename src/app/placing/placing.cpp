#include "app/placing/placing.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <map>
#include <ranges>
#include <span>
#include <utility>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/place_check.h"
#include "app/map/tile_mgr.h"
#include "app/placing/hand.h"
#include "app/sound/sound_manager.h"
#include "app/views/message_box_request.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/map/clinging.h"
#include "data/map/doorways.h"
#include "data/map/placement.h"
#include "data/map/plots.h"
#include "data/map/tiles.h"
#include "data/rooms.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "hospital/lines.h"
#include "net/interfaces.h"
#include "net/interfaces/editor.h"
#include "net/interfaces/tutorial.h"

namespace {
// The lowest part of the screen, where the layout editor has its tray.
constexpr float tray = 1.f / 7;
// In tiles.
constexpr int smallest_room = 9;
// What is offered doesn't lie under the buttons beside the hospital.
constexpr float side = 120;

// Where the thing in the hand came to stand, beside where the player had dropped it.
struct Slipped {
    static constexpr Reset reset = Reset::session;
    std::optional<Tile> to = {};

    bool isPushedBack(Tile start) const {
        constexpr int a_push = 3;
        return to && std::abs(start.x - to->x) <= a_push && std::abs(start.y - to->y) <= a_push;
    }
};

struct NextLand {
    TileMgr::PlotLock lock;
    std::int64_t cards_missing = 0;
};
// Of those for which the player has the level, the one that lacks the fewest cards.
std::optional<NextLand> nextLand() {
    constexpr HospitalKey cards[] = {HospitalKey::blue_cards, HospitalKey::yellow_cards,
                                     HospitalKey::purple_cards};
    std::optional<NextLand> next;
    for (const TileMgr::PlotLock& lock : TileMgr::getInstance().plotLocks()) {
        const auto* const row = LandRow::get(static_cast<int>(lock.land));
        if (!lock.ready || !row) continue;
        std::int64_t missing = 0;
        for (std::size_t colour = 0; colour < std::size(cards); ++colour) {
            const std::int64_t held = HospitalInfo::getInstance().held(cards[colour]);
            missing += std::max<std::int64_t>(0, row->num[colour] - held);
        }
        if (!next || missing < next->cards_missing) next = {lock, missing};
    }
    return next;
}

// What stands on its own ground goes aside for it.
bool hidesFurniture(TileRect room) {
    const Tiles& ground = Tiles::getInstance();
    for (const Tile tile : room) {
        for (int far = 1; far <= hidden_by_walls; ++far) {
            const Tile behind = tile + Tile{far, far};
            if (!room.contains(behind) && ground.getTileType(behind) == TileType::device) return true;
        }
    }
    return false;
}

// Or whoever works or waits at a desk.
bool hidesDesk(TileRect there) {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital || there.size.x * there.size.y < smallest_room) return false;
    for (const hospital::Room& room : hospital->rooms) {
        if (room.type == desk_room && hides(there, room.footprint)) return true;
    }
    return false;
}

// Where the first wait before a door.
std::vector<TileRect> lineBefore(const hospital::Room& room, int as_many = 4) {
    std::vector<TileRect> line;
    for (int number = 1; number <= as_many; ++number) line.push_back({queuePlace(room, number), {1, 1}});
    return line;
}

// How many of those who wait before its own door a room there would put out of sight; of those before others'
// doors, each counts twice.
int hiddenInLines(TileRect there, Side door) {
    hospital::Room planned;
    planned.door = door;
    planned.enter = doorwayOf(pharmacy, there, door).enter;
    int hidden = 0;
    for (const TileRect one : lineBefore(planned))
        hidden += hides(there, one) || isHidden(Tiles::getInstance(), one);
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return hidden;
    for (const hospital::Room& room : hospital->rooms) {
        // At a desk people stand all round.
        if (room.door == Side::none || room.type == desk_room || hospital::isRestful(room.type)) continue;
        for (const TileRect one : lineBefore(room)) hidden += hides(there, one) ? 2 : 0;
    }
    return hidden;
}

// Where people come out of a room, and wait.
bool isBeforeDoor(TileRect thing) {
    constexpr int long_line = 8;
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return false;
    for (const hospital::Room& room : hospital->rooms) {
        if (room.type == desk_room && overlap(lineGroundOf(room.footprint.start), thing)) return true;
        if (room.door == Side::none) continue;
        const TileRect front = doorwayOf(room.type, room.footprint, room.door).front;
        if (overlap(widened(front, free_around_doors), thing)) return true;
        for (const TileRect one : lineBefore(room, long_line)) {
            if (overlap(one, thing)) return true;
        }
    }
    return false;
}

// The drawback of a place that puts others' lines out of sight.
constexpr int a_line = 4;

// Whoever waits is to be seen: a line that reaches behind a corner is well enough, but no more.
int drawbackOf(const Plot& plot) {
    constexpr int few = 3, its_yard = 2, furniture = 3, desk = 100;
    const TileRect there{plot.start, plot_size};
    return std::max(0, hiddenInLines(there, plot.door) - few) + (plot.start == yard.start ? its_yard : 0) +
           (hidesFurniture(there) ? furniture : 0) + (hidesDesk(there) ? desk : 0);
}

std::vector<Plot> allPlots() {
    std::vector<Plot> all(std::begin(home_plots), std::end(home_plots));
    all.insert(all.end(), std::begin(later_plots), std::end(later_plots));
    return all;
}

}  // namespace

std::vector<Plot> goodPlots() {
    std::multimap<int, Plot> by_drawback;
    for (const Plot& plot : allPlots()) {
        if (isBlocked(Tiles::getInstance(), {plot.start, plot_size})) continue;
        if (const int drawback = drawbackOf(plot); drawback < a_line) by_drawback.emplace(drawback, plot);
    }
    const auto good = by_drawback | std::views::values;
    return {good.begin(), good.end()};
}

void offerToMakeRoom(int name, const std::optional<Spare>& spare) {
    constexpr int no_room_left = 677101, move_things = 677102, edit_layout = 630490;
    constexpr int land_waits = 690401, show_me = 630608, cards_are_missing = 697700, one_could_go = 690650,
                  store = 600024;
    const auto next = nextLand();
    if (next && !next->cards_missing) {
        return askPlayer({.title = std::string(getlang(no_room_left)),
                          .content = fillText(land_waits, getlang(name)),
                          .callBack =
                              [lock = next->lock] {
                                  MapMgr::getInstance().moveToFocus(
                                      TileMgr::getInstance().tileToPixel(lock.tile));
                                  openWindow(DialogId::unlock_land, lock.land);
                              },
                          .confirmText = std::string(getlang(show_me))});
    }
    if (spare) {
        return askPlayer({.title = std::string(getlang(no_room_left)),
                          .content = fillText(one_could_go, getlang(name), getlang(spare->name)),
                          .callBack = spare->lead,
                          .confirmText = std::string(getlang(spare->is_stored ? store : show_me))});
    }
    askPlayer({.title = std::string(getlang(no_room_left)),
               .content = next ? fillText(cards_are_missing, getlang(name), next->cards_missing)
                               : fillText(move_things, getlang(name)),
               .callBack = [] { openEditor(); },
               .confirmText = std::string(getlang(edit_layout))});
}

Placing::Placing(engine::Node& thing, Tile size, TileType kind, std::function<void(bool fits)> tested,
                 Suits suits, Usual usual)
    : thing_(thing),
      size_(size),
      kind_(kind),
      tested_(std::move(tested)),
      suits_(std::move(suits)),
      usual_(std::move(usual)),
      drag_(thing, [this] { fits(); }) {}

// A room in the middle of a land leaves none for others. What is offered stands on one of the plots while any
// is free, or leaves them alone; later it takes no more places than it needs.
class Placing::Thrift {
 public:
    explicit Thrift(Tile size) : size_(size) {
        for (const Plot& plot : allPlots())
            (isBlocked(Tiles::getInstance(), {plot.start, plot_size}) ? taken_ : free_).push_back(plot);
        if (size_ != plot_size || free_.empty()) return;
        const int least = std::ranges::min(free_ | std::views::transform(drawbackOf));
        std::erase_if(free_, [least](const Plot& plot) { return drawbackOf(plot) != least; });
    }
    std::vector<TileRect> worthClearing() const {
        std::vector<TileRect> better;
        if (size_ != plot_size || free_.empty() || drawbackOf(free_.front()) < a_line) return better;
        for (const Plot& plot : taken_) {
            if (drawbackOf(plot) < a_line) better.push_back({plot.start, plot_size});
        }
        return better;
    }
    bool allows(Tile start) {
        const TileRect there{start, size_};
        if (!free_.empty() && size_ == plot_size) return std::ranges::count(free_, start, &Plot::start) > 0;
        if (hidesDesk(there) || overlap(there, lobby)) return false;
        if (!free_.empty()) {
            return std::ranges::none_of(free_, [&](const Plot& plot) { return isInTheWay(there, plot); });
        }
        const Tiles& ground = Tiles::getInstance();
        const Land land = ground.getLandID(start);
        const auto known = lands_.try_emplace(land, ground, land).first;
        const int needed = size_.x * size_.y / 100;
        return known->second.leftBeside(there) >= known->second.leftBeside({}) - needed;
    }

 private:
    // On it, or on the aisle before its door; or a room there would hide it. A desk keeps some tiles free
    // before it, too.
    static bool isInTheWay(TileRect thing, const Plot& plot) {
        constexpr int aisle = 2;
        const bool is_small = thing.size.x * thing.size.y < smallest_room;
        TileRect kept{plot.start, plot_size};
        if (is_small && !overlap(kept, thing) && hides(kept, thing)) return true;
        if (is_small && plot.start == yard.start) return false;
        if (plot.door == Side::right) kept.start.y -= aisle;
        if (plot.door == Side::front) kept.start.x -= aisle;
        (plot.door == Side::front ? kept.size.x : kept.size.y) += aisle;
        if (!is_small) {
            kept.start.x -= aisle;
            kept.size.x += 2 * aisle;
        }
        return overlap(thing, kept);
    }

    const Tile size_;
    std::vector<Plot> free_, taken_;
    std::map<Land, RoomPlaces> lands_;
};

std::vector<Tile> Placing::usualPlaces() const {
    return usual_ ? usual_() : std::vector<Tile>();
}

std::vector<TileRect> Placing::worthClearing() const {
    const bool has_usual = std::ranges::any_of(usualPlaces(), [&](Tile start) {
        return couldStand({start, size_});
    });
    return has_usual ? std::vector<TileRect>() : Thrift(size_).worthClearing();
}

bool Placing::standInView() {
    const auto place = placeInView();
    if (!place) return false;
    drag_.standOn(place->start);
    auto& map = MapMgr::getInstance();
    place->on_screen ? map.bringIntoView(*thing_) : map.moveToFocus(thing_->position());
    return true;
}

bool Placing::couldStand(TileRect there) const {
    return !isBlocked(Tiles::getInstance(), there) && (!suits_ || suits_(there));
}

std::optional<Placing::Place> Placing::placeInView() {
    for (const Tile start : usualPlaces()) {
        if (couldStand({start, size_})) return Place{start, true};
    }
    drag_.standInView();
    const Tile middle = drag_.tile();
    // Lines form between rooms. Where the hospital is full, there is still a way to the door, and at last
    // they stand wall to wall.
    const bool is_room = size_.x * size_.y >= smallest_room;
    const Tile grid = Tiles::getInstance().area().size;
    Thrift thrift(size_);
    // Nobody finds a small thing again behind a room, and before a door it is in the way: it stands there
    // only where no other place is left.
    const Suits isInSight = [&](TileRect here) {
        return is_room ||
               (!isHidden(Tiles::getInstance(), here) && !overlap(here, behind_sign) && !isBeforeDoor(here));
    };
    const Suits isBest = [&](TileRect here) { return isInSight(here) && thrift.allows(here.start); };
    // A room never stands before the gate.
    const Suits isAside = [&](TileRect here) { return !is_room || !overlap(here, lobby); };
    const Suits isGood = [&](TileRect here) { return isInSight(here) && isAside(here); };
    if (!is_room) {
        const auto start = freePlaceNear(middle, 0, 30, true, [&](TileRect here) {
            return isBest(here) && standsAside(Tiles::getInstance(), here);
        });
        if (start) return Place{*start, true};
    }
    for (const Suits& wish : {isBest, isGood, isAside}) {
        for (const bool on_screen : {true, false}) {
            for (const int around : {is_room ? 3 : 1, 1, 0}) {
                const int farthest = on_screen ? 30 : std::max(grid.x, grid.y);
                const auto start = freePlaceNear(middle, around, farthest, on_screen, wish);
                if (start) return Place{*start, on_screen};
            }
        }
    }
    return std::nullopt;
}

// With so many free tiles all around.
std::optional<Tile> Placing::freePlaceNear(Tile middle, int around, int farthest, bool on_screen,
                                           const Suits& wish) const {
    const Tiles& ground = Tiles::getInstance();
    const engine::Size screen = engine::stage().size();
    const engine::Node& map = *MapMgr::getInstance().getMap();
    const auto isSeen = [&](Tile start) {
        if (!on_screen) return true;
        const engine::Point foot = map.toScreen(TileMgr::getInstance().tileToPixel(start));
        return foot.x > side && foot.x < screen.width - side && foot.y > 0 &&
               foot.y < screen.height - thing_->size().height;
    };
    const auto isFree = [&](Tile start) {
        const TileRect needed = {start - Tile{around, around}, size_ + Tile{2 * around, 2 * around}};
        return !isBlocked(ground, needed) && (!suits_ || suits_({start, size_})) &&
               (!wish || wish({start, size_}));
    };
    for (int far = 0; far <= farthest; ++far) {
        for (int x = -far; x <= far; ++x) {
            const int next = std::abs(x) == far ? 1 : 2 * far;
            for (int y = -far; y <= far; y += next) {
                if (isSeen(middle + Tile{x, y}) && isFree(middle + Tile{x, y})) return middle + Tile{x, y};
            }
        }
    }
    return std::nullopt;
}

void Placing::stand() {
    leaveGround();
    start_ = drag_.tile();
    Tiles& ground = Tiles::getInstance();
    for (const Tile tile : footprint()) ground.setObjectType(tile, kind_);
    ground_ = engine::Registration([&ground, taken = footprint()] {
        for (const Tile tile : taken) ground.setObjectType(tile, TileType::floor);
    });
    thing_->setZ(Tiles::getZorder(start_ + Tile{0, size_.y - 1}));
}

void Placing::leaveGround() {
    ground_.end();
    if (home_mark_) home_mark_->remove();
    if (thing_) thing_->setZ(over_map::in_hand);
}

bool Placing::isShutIn() const {
    constexpr int shut_in = 503013;
    const bool is_shut_in = !isReachable(Tiles::getInstance(), footprint());
    if (is_shut_in) toast(shut_in);
    return is_shut_in;
}

void Placing::pickUp(std::optional<Tile> home) {
    home_ = home;
    in_hand_ = true;
    showHome();
    app().record<Slipped>() = {};
    fits();
}

void Placing::letGo() {
    in_hand_ = false;
    if (home_mark_) home_mark_->remove();
    drag_.letGo();
}

// In the layout editor others may stand there by now.
bool Placing::isHome() const {
    return !app().isModify && drag_.tile() == home_;
}

// Its buttons have none to call the move off.
void Placing::showHome() {
    if (home_mark_) home_mark_->remove();
    if (!home_ || app().isModify) return;
    const engine::Point held = thing_->position();
    goHome();
    home_mark_ = addHome(*thing_, [] { Hand::getInstance().putBack(); });
    thing_->setPosition(held);
}

void Placing::goHome() {
    if (home_) drag_.standOn(*home_);
}

void Placing::moveTo(Tile start) {
    drag_.standOn(start);
    SoundManager::getInstance().playSound(SoundId::room_moved);
    fits();
}

bool Placing::fits() {
    const bool fits = isHome() || !PlaceCheck::isBlocked(thing_->position(), size_);
    if (home_mark_) home_mark_->setVisible(!isHome());
    tested_(fits);
    return fits;
}

Hindrance Placing::hindrance() const {
    constexpr int near = 12;
    Hindrance found{takenTiles(Tiles::getInstance(), here())};
    const Tile start = here().start;
    for (Tile& tile : found.taken) tile = tile - start;
    if (const auto place = freePlaceNear(start, 0, near, false)) found.way_out = *place - start;
    return found;
}

bool Placing::touched(const engine::Touch& touch) {
    drag_.touched(touch);
    if (touch.ended() && !touch.tap) {
        slipIntoPlace();
        constexpr int closes_the_way = 699620;
        if (!fits() && hindrance().taken.empty()) toast(closes_the_way);
    }
    if (!app().isModify) return false;
    const bool over = !touch.tap && touch.position.y <= engine::stage().size().height * tray;
    if (auto* editor = Services::get<interfaces::Editor>()) editor->showGrey(over && touch.moved());
    return over && touch.ended();
}

// Nobody sees to the tile where there is room enough, or leaves gaps between rooms on purpose. Whoever does
// pushes it back, and there it stays. The tutorial points at the tick next, so that has to work.
void Placing::slipIntoPlace() {
    const bool stays = fits(), is_small = size_.x * size_.y < smallest_room;
    auto& slipped = app().record<Slipped>();
    if (stays && (is_small || app().isModify || isHome() || slipped.isPushedBack(here().start))) return;
    const bool hides_desk = hidesDesk(here());
    const Tile start = clingingPlace(Tiles::getInstance(), here(), [&](TileRect there) {
        return couldStand(there) && (hides_desk || !hidesDesk(there));
    });
    if (start != here().start) {
        slipped.to = start;
        drag_.standOn(start);
        SoundManager::getInstance().playSound(SoundId::room_moved);
    } else if (stays || !interfaces::tutorialRuns() || !standInView()) {
        return;
    }
    fits();
}

void Placing::follow(const engine::Touch& touch) {
    // Under the finger the map keeps still.
    MapMgr::getInstance().stay();
    drag_.hold(touch);
    engine::stage().takeOver(touch.finger, *thing_);
}
