// How the measured player builds: which rooms and devices, and where they stand.
#include <algorithm>
#include <functional>
#include <limits>
#include <map>
#include <optional>
#include <span>
#include <utility>
#include <vector>

#include "app/contests/busy.h"
#include "app/devices/device_mgr.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/progress/best_buys.h"
#include "app/progress/better_rooms.h"
#include "app/progress/main_quests.h"
#include "app/rooms/builders.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/lessons.h"
#include "data/care_rules.h"
#include "data/device_types.h"
#include "data/devices.h"
#include "data/life_rules.h"
#include "data/map/doorways.h"
#include "data/map/placement.h"
#include "data/patients.h"
#include "data/prices.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "engine/clock.h"
#include "engine/random.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "evening/newcomer.h"
#include "evening/plan.h"

namespace {

constexpr int toilet = 302;
// From this level on the player has seen which rooms are needed most.
constexpr int knows_what_is_needed = 10;
// What earns its price back by then comes before what is saved for.
constexpr double hours_to_wait = 2;

RoomMgr& rooms() {
    return RoomMgr::getInstance();
}

int level() {
    return HospitalInfo::getInstance().getLevel();
}

// So that everybody can walk round it.
bool isOpen(TileRect area) {
    for (const Tile tile : area) {
        if (!isWalkable(Tiles::getInstance().getTileType(tile))) return false;
    }
    return true;
}

// On the later lands a room stands where one can walk all round it.
std::optional<Tile> findPlaceOnLaterLands(int room_type, Tile size) {
    const Tiles& ground = Tiles::getInstance();
    for (const Tile tile : ground.area()) {
        const TileRect footprint{tile, size};
        if (ground.getLandID(tile) == Land::home || ground.isLandLocked(tile) || isBlocked(ground, footprint))
            continue;
        if (isOpen({tile - Tile{1, 1}, size + Tile{2, 2}}) &&
            !availableSides(ground, room_type, footprint).empty())
            return tile;
    }
    return std::nullopt;
}

// Not every room has its door in the same place.
bool isFree(const Plot& plot, int room_type, Tile size) {
    const Tiles& ground = Tiles::getInstance();
    const TileRect footprint{plot.start, size};
    return !isBlocked(ground, footprint) &&
           std::ranges::count(availableSides(ground, room_type, footprint), plot.door);
}

// Where a room of this size could stand now.
std::vector<Tile> freePlots(std::span<const Plot> plots, int room_type, Tile size) {
    std::vector<Tile> free;
    for (const Plot& plot : plots) {
        if (isFree(plot, room_type, size)) free.push_back(plot.start);
    }
    return free;
}

// The first ones stand where the guide has them. After that it is one of the next few, away from rooms of the
// same kind. Before those that nobody treats in, few wait: they stand at the street and leave
// the court to the others.
std::optional<Tile> findPlotFor(const RoomTypeRow& type, Tile size) {
    std::vector<Tile> free = freePlots(first_plots, type.id, size);
    if (free.empty()) free = freePlots(later_plots, type.id, size);
    if (free.empty()) return findPlaceOnLaterLands(type.id, size);
    const auto isAtStreet = [](Tile plot) { return plot.x == lobby.start.x; };
    const bool is_for_comfort = type.id == rest_room || type.id == toilet;
    std::ranges::stable_partition(free, [&](Tile plot) { return isAtStreet(plot) == is_for_comfort; });
    constexpr int guided = 3;
    if (level() < guided || is_for_comfort) return free.front();
    free.resize(std::min<std::size_t>(free.size(), 3));
    const auto toItsLike = [&](Tile tile) {
        int least = std::numeric_limits<int>::max();
        for (const auto& [id, room] : rooms().getAllRooms()) {
            if (room->getRoomType() == type.id)
                least = std::min(least, squaredDistance(tile, room->getRoomTile()));
        }
        return least;
    };
    if (rooms().getRoomCountByType(type.id)) return std::ranges::max(free, {}, toItsLike);
    return engine::random().oneOf(free);
}

std::optional<Tile> findPlace(const RoomTypeRow& type) {
    const Tile size{type.building_x, type.building_y};
    if (size.x >= plot_size.x) return findPlotFor(type, size);
    constexpr Tile beside_entrance{28, 79};
    const Tiles& ground = Tiles::getInstance();
    if (type.id == rescuer_room)
        return isBlocked(ground, {beside_entrance, size})
                   ? placeForDevice(DeviceKind::none, size, lobby.start)
                   : std::optional(beside_entrance);
    // A desk, so that who comes in finds it. Whoever is next stands before it.
    for (const Tile tile : desk_places) {
        if (!isBlocked(ground, {tile, size}) && receptionSide(ground, {tile, size}) != Side::none)
            return tile;
    }
    return std::nullopt;
}

// Where a room is that the player carries over the map.
Tile standsOn(const Room& room) {
    const auto& map = TileMgr::getInstance();
    return map.positionToTile(room.view().position() + engine::Point{0, map.getTileSize().height / 2});
}

// Nothing can be dragged beyond the screen: the map comes along.
bool dragToPlot(Room& room) {
    const auto to = findPlace(room.row());
    if (!to) return false;
    const auto& map = TileMgr::getInstance();
    engine::Node& ground = *MapMgr::getInstance().getMap();
    ground.setPosition(MapMgr::getInstance().getMapPosByPosInScreenCenter(map.tileToPixel(*to)));
    // On the border between two tiles it would stand on one or the other.
    engine::Point finger = map.tileToPixel(*to) + engine::Point{0, map.getTileSize().height / 4};
    engine::Touch touch;
    touch.phase = engine::Touch::Phase::moved;
    touch.tap = false;
    // It is held somewhere in its middle, so it stands lower than the finger.
    for (int looks = 0; looks < 3; ++looks) {
        touch.position = ground.toScreen(finger);
        room.follow(touch);
        finger = finger + map.tileToPixel(*to) - map.tileToPixel(standsOn(room));
    }
    return standsOn(room) == *to;
}

// Whether somebody may come soon who goes there.
bool isNeeded(int room_type) {
    const int soon = level() + (level() < knows_what_is_needed ? 1 : 3);
    return std::ranges::any_of(PatientRow::all(), [&](const PatientRow& patient) {
        const auto* const disease = DiseaseRow::get(patient.disease);
        return patient.unlock_level <= soon && disease &&
               (disease->heal == room_type || std::ranges::count(disease->lv, room_type));
    });
}

// Whether there is a place for one more of what stands already: some are kept for the kinds that open before
// the next lands do.
bool hasPlaceToSpare() {
    // How many rooms fit before a hospital level, when the lands open with theirs.
    constexpr struct {
        int before, rooms;
    } grounds[] = {{7, 10}, {20, 13}, {30, 18}, {50, 23}, {80, 27}, {201, 33}};
    constexpr int looks_ahead = 19;
    for (const auto& [before, places] : grounds) {
        if (before <= level() || before > level() + looks_ahead) continue;
        int taken = 0;
        for (const RoomTypeRow& row : RoomTypeRow::all()) {
            const bool is_for_all = row.id == rest_room || row.id == toilet;
            if (row.building_x < 10 || (row.id > 300 && !is_for_all)) continue;
            taken += std::max(rooms().getRoomCountByType(row.id), row.unlock_lv < before ? 1 : 0);
        }
        if (taken >= places) return false;
    }
    return true;
}

// How much more a hundred patients would teach with the next level of this room. A cure counts the best room
// of each kind on its way, so the others can wait.
double lessonsFrom(const Room& room, const RoomLevelRow& next) {
    const int type = room.getRoomType();
    const bool is_best = std::ranges::none_of(rooms().getAllRooms(), [&](const auto& other) {
        return other.second->getRoomType() == type && other.second->getRoomLevel() > room.getRoomLevel();
    });
    const auto* const now = RoomLevelRow::of(type, room.getRoomLevel());
    if (!is_best || !now) return 0;
    double patients = 0;
    for (int roll = 1; roll <= 100; roll += 3) {
        for (const int kind : arrivingKinds(level(), initPatient(level()), roll)) {
            const auto* const disease = DiseaseRow::get(PatientRow::get(kind)->disease);
            patients += type == desk_room ||
                        (disease && (disease->heal == type || std::ranges::count(disease->lv, type)));
        }
    }
    return patients * (next.exp - now->exp);
}

}  // namespace

bool Newcomer::build(bool only_missing) {
    const bool somebody_is_free = Builders::getInstance().getIdleNum() > 0;
    if (!somebody_is_free && !only_missing) return false;
    struct Wish {
        int type;
        double urgency;
    };
    std::vector<Wish> wishes;
    for (const RoomTypeRow& row : RoomTypeRow::all()) {
        const bool treats = row.id == 99 || (row.id >= 100 && row.id < 300);
        const auto* const quest = MainQuests::getInstance().quest();
        const int number = rooms().getRoomCountByType(row.id);
        const bool is_asked_for = quest && QuestGoal{quest->tp} == QuestGoal::have_rooms &&
                                  quest->target == row.id && number < quest->number;
        const bool helps = row.id == rescuer_room || row.id == study_room || row.id == care_room;
        if (row.unlock_lv > level() ||
            (!treats && !is_asked_for && !helps && row.id != rest_room && row.id != toilet))
            continue;
        const bool can_be_had = number == 0 && row.need_money <= HospitalInfo::getInstance().getCoins();
        // The level that opens a room pays for it: that is gone soon.
        const bool is_paid =
            can_be_had && level() >= knows_what_is_needed && (findPlace(row) || spareRoom(false));
        if (helps && !is_paid && !is_asked_for) continue;
        // Everybody passes a desk, and it costs next to nothing. But after a rush, who sits there has time.
        const bool is_another_desk = row.id == 99 && number < 4 && busy_[row.id] > 0.7 * number;
        const int long_line = row.id == 99 ? 1 : 2;
        // Without it some can't be treated at all. Of the others, one more where most wait for the least
        // money.
        // Later hundreds come at once.
        if ((row.id == 99 && number < 4 && level() >= 50) || is_asked_for ||
            (number == 0 && (!treats || is_paid || row.id == 99 || isNeeded(row.id)))) {
            wishes.push_back({row.id, 1.0 / static_cast<double>(row.need_money) + 1});
        } else if (only_missing) {
            continue;
        } else if (can_be_had) {
            wishes.push_back({row.id, 0});
        } else if (lines_[row.id] >= long_line * std::max(1, number) &&
                   (row.id == 99
                        ? is_another_desk
                        : hasPlaceToSpare() || place_for_ == row.id || isWorthPlaceOfAnother(row.id))) {
            const auto price = roomPrice(row.id, number);
            wishes.push_back({row.id, lines_[row.id] / static_cast<double>(price ? price->money : 1)});
        }
    }
    std::ranges::stable_sort(wishes, std::greater{}, &Wish::urgency);
    return std::ranges::any_of(wishes, [this, somebody_is_free](const Wish& wish) {
        const auto price = roomPrice(wish.type, rooms().getRoomCountByType(wish.type));
        const std::string name = "room " + std::to_string(wish.type);
        if (!price || !canPay(*price, name)) return false;
        if (!somebody_is_free) {
            // Its money stays where it is until somebody is free.
            saves_for_ = name;
            saved_ = std::max<std::int64_t>(saved_, price->money);
            return false;
        }
        const bool is_extra = rooms().getRoomCountByType(wish.type) > 0 && wish.type != 99;
        const auto& row = *RoomTypeRow::get(wish.type);
        const bool has_place = findPlace(row) && (!is_extra || place_for_ == wish.type || hasPlaceToSpare());
        lacks_place_ = lacks_place_ || !has_place;
        // No room goes for one more desk.
        if (!has_place) return wish.type != 99 && makePlaceFor(wish.type);
        if (!place(wish.type)) return false;
        saved_ = savesForGoal() ? std::max<std::int64_t>(0, saved_ - price->money) : 0;
        place_for_ = 0;
        lines_[wish.type] = 0;  // whether that is enough shows when it is open
        return true;
    });
}

// How many wait for each room of a type.
double Newcomer::waitingAt(int room_type) {
    return lines_[room_type] / std::max(1, rooms().getRoomCountByType(room_type));
}

// Of the rooms of which there are several, one of those with the least to do. `missed`: even if the others of
// its kind can't do all the work.
Room* Newcomer::spareRoom(bool missed) {
    if ((!missed && engine::clock().now() < knows_house_at_) || goesOn(Busy::stage)) return nullptr;
    Room* spare = nullptr;
    double least = std::numeric_limits<double>::max();
    for (const auto& [id, room] : rooms().getAllRooms()) {
        const int type = room->getRoomType();
        // One that isn't open yet helps nobody.
        const auto others = std::ranges::count_if(rooms().getAllRooms(), [&](const auto& other) {
            return other.first != id && other.second->getRoomType() == type &&
                   other.second->getRoomStatus() == RoomStatus::active;
        });
        if (type < 100 || others < 1 || room->getRoomStatus() != RoomStatus::active) continue;
        if (!missed && (waitingAt(type) > 0.2 || busy_[type] > 0.6 * static_cast<double>(others))) continue;
        const double work = waitingAt(type) + busy_[type] / static_cast<double>(others);
        if (work > least || (work == least && room->getRoomLevel() >= spare->getRoomLevel())) continue;
        spare = room.get();
        least = work;
    }
    return spare;
}

bool Newcomer::isWorthPlaceOfAnother(int room_type) {
    return level() >= knows_what_is_needed && waitingAt(room_type) > 4 && spareRoom(false);
}

// Where no place is left for what is missing or many wait for, a spare room goes.
bool Newcomer::makePlaceFor(int room_type) {
    Room* const spare = spareRoom(rooms().getRoomCountByType(room_type) == 0);
    if (!spare) return false;
    place_for_ = room_type;
    removed_ = spare->getRoomId();
    spare->view().pressed(RoomButton::move);
    return true;
}

// It is lifted when everybody has left it, and then the player is asked whether it really goes.
bool Newcomer::pullDown() {
    Room* const room = removed_.empty() ? nullptr : rooms().find(removed_);
    if (!room || room->getRoomStatus() != RoomStatus::moving) {
        removed_.clear();
        return false;
    }
    if (auto* const yes = dynamic_cast<engine::Button*>(engine::stage().scene().find("red"));
        yes && yes->shown()) {
        yes->click();
    } else {
        room->view().pressed(RoomButton::remove);
    }
    return true;
}

// Gems have no better use.
bool Newcomer::takeOnBuilder() {
    const int number = Builders::getInstance().getWorkerNum();
    if (level() < 5 || number >= 4 || builderPrice(number) > HospitalInfo::getInstance().getGems())
        return false;
    Builders::getInstance().buyBuilder();
    return true;
}

bool Newcomer::upgrade() {
    // In a challenge every room is needed.
    if (Builders::getInstance().getIdleNum() == 0 || goesOn(Busy::stage)) return false;
    Room* best = nullptr;
    const RoomLevelRow* to = nullptr;
    double least = 0;
    const auto& quests = MainQuests::getInstance();
    const bool is_asked_for =
        quests.quest() && !quests.isDone() && QuestGoal{quests.quest()->tp} == QuestGoal::upgrade_room;
    for (const auto& [id, room] : rooms().getAllRooms()) {
        const auto* const next = roomUpgrade(room->getRoomType(), room->getRoomLevel(), level());
        if (!next || next->unlock > level() || room->getRoomStatus() != RoomStatus::active ||
            (room->getRoomType() == toilet && !is_asked_for) || isLessonOn(id))
            continue;
        // Of the cheap ones first that from which most is learned, once it is known what is needed.
        const double lessons = level() < knows_what_is_needed ? 1 : lessonsFrom(*room, *next);
        const double price = next->cost / (0.1 + lessons);
        if (to && price >= least) continue;
        // What takes long is for the night: the builder is needed for new rooms, and the only one of its kind
        // is closed meanwhile, so that nobody can be treated there. One of several is hardly missed.
        const auto money = HospitalInfo::getInstance().getCoins();
        const bool is_rich = saves_for_.empty() && money > 2 * next->cost;
        const bool has_nothing_else = saves_for_.empty() && money > 4 * next->cost;
        const bool is_only_one = rooms().getRoomCountByType(room->getRoomType()) == 1;
        const bool is_hardly_missed =
            !is_only_one && level() >= knows_what_is_needed && waitingAt(room->getRoomType()) < 1;
        const int longest = is_hardly_missed || has_nothing_else ? 1800
                            : is_rich                            ? 780
                            : is_only_one                        ? 180
                                                                 : 300;
        if (next->cd > longest && !isLate()) continue;
        best = room.get();
        to = next;
        least = price;
    }
    if (!to || !canPay({to->cost, 0}, "upgrade of " + std::to_string(best->getRoomType()))) return false;
    rooms().upgrade(best->getRoomId());
    return true;
}

// What the game names, in its order: the first of them is saved for, unless another is soon earned back.
bool Newcomer::buyBest() {
    using enum BestBuy::What;
    constexpr double looks_again = 15;
    const double now = engine::clock().now();
    // In a challenge every room is needed.
    if (now < compares_at_ || goesOn(Busy::stage)) {
        if (saves_for_.empty()) saves_for_ = wish_;
        return false;
    }
    compares_at_ = now + looks_again;
    wish_.clear();
    for (const BestBuy& buy : bestBuys()) {
        // Research and land have their own turn, and so do rooms that were never there.
        const bool can_do = buy.what == upgrade ? !skips("upgrade") && !isLessonOn(buy.room_id)
                            : buy.what == hire
                                ? !skips("staff")
                                : buy.what == room && !skips("second") && !place_for_ && removed_.empty();
        if (!can_do || (!saves_for_.empty() && earnedBackIn(buy.cost, buy.coins) > hours_to_wait)) continue;
        if (!buy.is_within_reach) {
            if (saves_for_.empty()) saves_for_ = wish_ = nameOf(buy) + " for " + std::to_string(buy.cost);
        } else if (buy.what == upgrade) {
            rooms().upgrade(buy.room_id);
            return true;
        } else if (buy.what == hire ? replaceBy(buy.applicant) : place(buy.subject)) {
            return true;
        }
    }
    return false;
}

// What the board of surroundings asks for first; then seats and drinks.
bool Newcomer::furnish() {
    const auto* const life = OnShow::getInstance().hospital();
    if (!life) return false;
    const Comfort& comfort = DeviceMgr::getInstance().comfort();
    const auto lacks = [&](Comforts what, int points) {
        constexpr int good_enough = 3;  // from there on nobody suffers
        return gradeOf(what, points, life->patientCount()).grade < good_enough;
    };
    std::map<int, int> owned;
    for (const auto& [id, device] : DeviceMgr::getInstance().getAllDevices())
        ++owned[DeviceRow::get(device->getDeviceType())->type_two];
    if (lacks(Comforts::plants, comfort.plants) && buyDevice(DeviceKind::plant)) return true;
    if (lacks(Comforts::heating, comfort.air) && buyDevice(DeviceKind::heater)) return true;
    // Where they are thirsty, or in a bad mood from waiting, there is no machine or no seat near enough.
    const int patients = life->patientCount();
    for (const DeviceKind kind : {DeviceKind::drinks, DeviceKind::seat}) {
        const int most = std::max(level() / 3, patients / (kind == DeviceKind::seat ? 3 : 8));
        if (owned[static_cast<int>(kind)] > most) continue;
        std::optional<Tile> where;
        for (const hospital::Person& person : life->people) {
            if (!person.isPatient() ||
                (person.doing != hospital::Doing::in_line && (kind == DeviceKind::seat || !person.strolling)))
                continue;
            const Needs& needs = life->patient(person.id).needs;
            if (kind == DeviceKind::seat ? needs.mood < 50 : needs.drink < 10) where = person.walker.tile;
        }
        if ((where || owned[static_cast<int>(kind)] == 0) && buyDevice(kind, where)) return true;
    }
    return buyNovelty();
}

bool Newcomer::decorate() {
    if (engine::clock().now() < furnished_until_) return false;
    auto missing = nextOrnament();
    if (!missing) missing = nextCentrepiece();
    constexpr double looks_again = 120;
    if (!missing) furnished_until_ = engine::clock().now() + looks_again;
    return missing && buyDevice(*missing->type, missing->place);
}

// Whoever has seen nothing new for a while buys some: the cheapest thing that the hospital doesn't have yet.
bool Newcomer::buyNovelty() {
    constexpr double bored_after = 480;
    if (diary_.nothing_new_for < bored_after) return false;
    const DeviceRow* cheapest = nullptr;
    for (const DeviceRow& row : DeviceRow::all()) {
        if (row.tp != 4 || row.unlock_lv > level() || priceIn(row.item, 1).gems ||
            diary_.known.contains("device " + std::to_string(row.id)))
            continue;
        if (!cheapest || row.need_money < cheapest->need_money) cheapest = &row;
    }
    if (!cheapest) return false;
    const auto place = findPlaceFor(cheapest->kind(), footprintOfDevice(cheapest->id, {}).size, lobby.start);
    return place && buyDevice(*cheapest, *place);
}

// In a full house, an old plant makes way for the new one.
bool Newcomer::furnishForQuest() {
    auto& devices = DeviceMgr::getInstance();
    if (cleared_) {
        // It asks for a second tap, and nobody has read that sooner than the next turn.
        if (const Device* const old = devices.find(cleared_->first)) {
            old->view().pressed(DeviceButton::remove);
            return true;
        }
        const Tile place = std::exchange(cleared_, std::nullopt)->second;
        return buyDevice(*deviceFor(DeviceKind::plant, place), place);
    }
    if (buyDevice(DeviceKind::plant)) return true;
    if (findPlaceFor(DeviceKind::plant, {1, 1}, lobby.start)) return false;
    for (const auto& [id, device] : devices.getAllDevices()) {
        const Tile place = device->getDevicePos();
        const DeviceRow* const type = deviceFor(DeviceKind::plant, place);
        if (DeviceRow::get(device->getDeviceType())->kind() != DeviceKind::plant ||
            !isRemovableDevice(device->getDeviceType()) || device->footprint().size != Tile{1, 1} ||
            !device->canMove() || !isReachable(Tiles::getInstance(), device->footprint()) || !type ||
            !canPay(priceIn(type->item, type->need_money), "a device"))
            continue;
        cleared_.emplace(id, place);
        device->view().pressed(DeviceButton::remove);
        return true;
    }
    return false;
}

bool Newcomer::buyDevice(DeviceKind kind, std::optional<Tile> near) {
    const auto place = findPlaceFor(kind, {1, 1}, near.value_or(lobby.start));
    const DeviceRow* const type = place ? deviceFor(kind, *place) : nullptr;
    return type && buyDevice(*type, *place);
}

// Whoever has looked everywhere in vain doesn't do it again at once.
std::optional<Tile> Newcomer::findPlaceFor(DeviceKind kind, Tile size, Tile near) {
    double& full_until = no_place_for_[{kind, size.x}];
    const double now = engine::clock().now();
    if (now < full_until) return std::nullopt;
    const auto place = placeForDevice(kind, size, near);
    if (!place) full_until = now + 300;
    return place;
}

bool Newcomer::buyDevice(const DeviceRow& type, Tile place) {
    if (!canPay(priceIn(type.item, type.need_money), "a device")) return false;
    DeviceMgr::getInstance().addItem(type.id, false, place);
    if (const Device* device = DeviceMgr::getInstance().carried())
        device->view().pressed(DeviceButton::confirm);
    return true;
}

// What came from an event waits in the warehouse.
bool Newcomer::unpack() {
    auto& devices = DeviceMgr::getInstance();
    for (const auto& [type, ids] : devices.getStoredDevices()) {
        const auto place =
            findPlaceFor(DeviceRow::get(type)->kind(), footprintOfDevice(type, {}).size, lobby.start);
        if (!place) continue;
        devices.loadFromStorage(type, *place);
        if (const Device* const device = devices.carried()) device->view().pressed(DeviceButton::confirm);
        return true;
    }
    return false;
}

// Takes a room out of the menu, and drags it to its plot.
bool Newcomer::place(int room_type) {
    rooms().createRoom(room_type);
    Room* const room = rooms().carried();
    if (!room) return false;
    if (!dragToPlot(*room)) {
        rooms().dropNew();
        return false;
    }
    room->view().pressed(RoomButton::confirm);
    return true;
}

// The room has its place and waits for its door.
bool Newcomer::chooseDoor() {
    Room* const room = rooms().carried();
    if (!room || room->getRoomStatus() != RoomStatus::choosingDoorNew) return false;
    const TileRect footprint{standsOn(*room), room->footprint().size};
    const auto sides = availableSides(Tiles::getInstance(), room->getRoomType(), footprint);
    Side door = sides.empty() ? Side::none : sides.front();
    for (const std::span<const Plot> plots : all_plots) {
        for (const Plot& plot : plots) {
            if (plot.start == footprint.start && std::ranges::count(sides, plot.door)) door = plot.door;
        }
    }
    if (door == Side::none) {
        rooms().dropNew();
    } else {
        room->view().doorChosen(door);
    }
    return true;
}
