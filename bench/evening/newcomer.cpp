#include "evening/newcomer.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <vector>

#include "app/advisor/strategy_mgr.h"
#include "app/daily/daily_login.h"
#include "app/daily/daily_quests.h"
#include "app/daily/lucky_wheel.h"
#include "app/dataModel/gear_bag.h"
#include "app/dataModel/hospital_info.h"
#include "app/dataModel/model_player_member_info.h"
#include "app/devices/device_mgr.h"
#include "app/emergencies/emergencies.h"
#include "app/facilities/donate_and_cabinet_data.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/net_sock.h"
#include "app/people/role_manger.h"
#include "app/progress/stage_target.h"
#include "app/progress/system_quest.h"
#include "app/progress/system_tech_logic.h"
#include "app/rooms/constructs_mgr.h"
#include "app/rooms/worker.h"
#include "app/things/tool_mgr.h"
#include "app/views/windows.h"
#include "data/device_types.h"
#include "data/devices.h"
#include "data/life_rules.h"
#include "data/map/doorways.h"
#include "data/map/placement.h"
#include "data/possessions.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "data/staff_rules.h"
#include "engine/clock.h"
#include "engine/node.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "ui/staff/recruit_view.h"

namespace {

// How long a player looks, thinks and taps for one deed.
constexpr double deed = 4;
constexpr int doctor = 1, nurse = 2, cleaner = 3;

ConstructsMgr& rooms() {
    return ConstructsMgr::getInstance();
}

int level() {
    return HospitalInfo::getInstance().GetLevel();
}

// Where rooms stand on the first land, and where their doors lead: to two aisles. The desk and what patients
// use share the place behind the entrance.
struct Plot {
    Tile start;
    Side door;
};
constexpr std::array plots = {
    Plot{{17, 55}, Side::right}, Plot{{28, 43}, Side::left},  Plot{{17, 43}, Side::left},
    Plot{{17, 33}, Side::right}, Plot{{28, 33}, Side::right}, Plot{{39, 43}, Side::left},
    Plot{{39, 55}, Side::right}, Plot{{39, 33}, Side::right}, Plot{{17, 21}, Side::left},
    Plot{{28, 21}, Side::left},  Plot{{39, 21}, Side::left}};
constexpr TileRect lobby{{28, 55}, {10, 9}};

// So that everybody can walk round it.
bool isOpen(TileRect area) {
    for (const Tile tile : area) {
        if (!isWalkable(tiles::getInstance().getTileType(tile))) return false;
    }
    return true;
}

// On the later lands a room stands where one can walk all round it.
std::optional<Tile> findPlaceOnLaterLands(Tile size) {
    const tiles& ground = tiles::getInstance();
    for (const Tile tile : ground.area()) {
        const TileRect footprint{tile, size};
        if (ground.getLandID(tile) == Land::home || ground.isLandLocked(tile) || isBlocked(ground, footprint))
            continue;
        if (isOpen({tile - Tile{1, 1}, size + Tile{2, 2}})) return tile;
    }
    return std::nullopt;
}

std::optional<Tile> findPlace(Tile size) {
    const tiles& ground = tiles::getInstance();
    if (size.x >= 10) {
        const auto* const free = std::ranges::find_if(plots, [&](const Plot& plot) {
            const TileRect footprint{plot.start, size};
            return !isBlocked(ground, footprint) &&
                   std::ranges::count(availableSides(ground, 100, footprint), plot.door);
        });
        return free == plots.end() ? findPlaceOnLaterLands(size) : std::optional(free->start);
    }
    const auto fits = [&](Tile tile) {
        return !isBlocked(ground, {tile, size}) && isOpen({tile - Tile{1, 1}, size + Tile{2, 2}});
    };
    for (const Tile tile : TileRect{lobby.start, lobby.size - size}) {
        if (fits(tile)) return tile;
    }
    // Then along the aisles, and wherever no room can stand.
    const auto isKept = [](Tile tile) {
        return std::ranges::any_of(plots, [&](const Plot& plot) {
            return TileRect{plot.start, {11, 11}}.contains(tile);
        });
    };
    const bool is_full = !findPlaceOnLaterLands({10, 10});
    for (const Tile tile : ground.area()) {
        if (ground.isLandLocked(tile) || isKept(tile)) continue;
        if ((ground.getLandID(tile) == Land::home || is_full) && fits(tile)) return tile;
    }
    return std::nullopt;
}

// Where a room is that the player carries over the map.
Tile standsOn(const Room& room) {
    const auto& map = TileMgr::getInstance();
    return map.PosToTile(room.view().position() + engine::Point{0, map.GetTileSize().height / 2});
}

}  // namespace

Newcomer::Newcomer() {
    happenings_ = RoleManger::getInstance().happened.listen([this](const auto& happenings) {
        for (const auto& happening : happenings) {
            const auto* const left = std::get_if<hospital::Left>(&happening);
            if (left) ++(left->reason == 5 ? cured : lost);
        }
    });
}

double Newcomer::longestWait() const {
    return std::max(longest_wait_, engine::clock().now() - idle_since_);
}

void Newcomer::play() {
    const double now = engine::clock().now();
    if (now < next_thought_ || now < busy_until_) return;
    next_thought_ = now + 1;
    think();
}

void Newcomer::think() {
    watchFires();
    if (takeOnEmergency() || engine::closeFrontWindow()) return;
    // The next one of the same kind is offered at once; somebody else decides first.
    auto& devices = DeviceMgr::getInstance();
    if (devices.carried() && devices.carried()->GetDeviceStatus() == DeviceStatus::creating)
        devices.dropNew();
    if (chooseDoor() || !Hand::getInstance().isEmpty()) return;
    saves_for_.clear();
    if (!(settleBill() || claim() || followQuest() || dress() || collect() || answerCalls() || help() ||
          repair() || expand() || hire() || build() || research() || upgrade() || furnish()))
        return;
    const double now = engine::clock().now();
    longest_wait_ = std::max(longest_wait_, now - idle_since_);
    busy_until_ = idle_since_ = now + deed;
}

// One sees a fire, or a cloud, some seconds after it has come.
void Newcomer::watchFires() {
    auto& people = RoleManger::getInstance();
    if (!people.hospital()) return;
    constexpr int notices_after = 5;
    std::vector<hospital::Id> seen;
    for (const hospital::Hazard& hazard : people.hospital()->hazards) {
        const int lasts = hazard.kind == hospital::Hazard::Kind::fire ? 60 : 30;
        if (hazard.until - people.hospital()->now < hospital::seconds(lasts - notices_after))
            seen.push_back(hazard.id);
    }
    for (const hospital::Id hazard : seen) people.clear(hazard);
}

// What is wanted most is bought first; meanwhile only small things are.
bool Newcomer::canPay(const Price& price, const std::string& what) {
    const auto money = HospitalInfo::getInstance().GetMoney();
    if (price.gems > 0 && price.gems > HospitalInfo::getInstance().GetGold()) return false;
    if (price.money <= money && (saves_for_.empty() || price.money * 5 <= money)) return true;
    if (saves_for_.empty()) saves_for_ = what + " for " + std::to_string(price.money);
    return false;
}

bool Newcomer::claim() {
    auto& quests = system_quest::getInstance();
    if (quests.quest() && quests.isDone()) {
        quests.claim();
        return true;
    }
    auto& goals = StageTarget::getInstance();
    if (level() >= StageTarget::opens_at && goals.current() && goals.partsDone() == 3) {
        goals.RequestTargetReward();
        return true;
    }
    return false;
}

// What the quest asks for, where nothing else would lead there.
bool Newcomer::followQuest() {
    const auto* const quest = system_quest::getInstance().quest();
    if (!quest || system_quest::getInstance().isDone()) return false;
    auto& wheel = LuckyWheel::getInstance();
    switch (QuestGoal{quest->tp}) {
        case QuestGoal::use_rune:
            return ToolMgr::getInstance().AddConsumeItem(whirlwind);
        case QuestGoal::spin_wheel:
            if (wheel.isBusy() || !canPay({0, wheel.price()}, "a spin")) return false;
            wheel.spin(false);
            return true;
        default:
            return false;
    }
}

// Clothes are for wearing.
bool Newcomer::dress() {
    for (const auto& [id, member] : ModelPlayerMemberInfo::getInstance().getMembers()) {
        for (int slot = 1; slot <= 3; ++slot) {
            const GearBag& bag = GearBag::getInstance();
            const auto pieces = bag.fitting(member, slot);
            if (pieces.empty() || bag.find(member.equip[static_cast<std::size_t>(slot) - 1])) continue;
            net_sock::getInstance().send("equip_dress",
                                         {{"equip", pieces.front()->id}, {"member", id}, {"pos", slot}});
            return true;
        }
    }
    return false;
}

// What each day brings by itself.
bool Newcomer::collect() {
    auto& calendar = DailyLogin::getInstance();
    if (const int day = calendar.waiting()) {
        calendar.take(day);
        return true;
    }
    auto& quests = DailyQuests::getInstance();
    for (int place = 1; level() >= DailyQuests::from_level && place <= DailyQuests::places; ++place) {
        const DailyQuest* const quest = quests.quest(place);
        if (!quest || !quest->isDone()) continue;
        quests.handIn(place);
        return true;
    }
    auto& wheel = LuckyWheel::getInstance();
    if (level() >= LuckyWheel::from_level && wheel.prize(1) && wheel.isFree() && !wheel.isBusy()) {
        wheel.spin(false);
        return true;
    }
    auto& safes = DonateAndCabinetData::getInstance();
    if (safes.share(Safe::box) < 0.5f) return false;
    safes.RequestToCollectCoins();
    return true;
}

// Who can't pay the bill asks for help.
bool Newcomer::settleBill() {
    engine::Node* const way_out = engine::stage().scene().find("support");
    auto* const support = dynamic_cast<engine::Button*>(way_out);
    if (!support || !support->shown()) return false;
    support->click();
    return true;
}

// Whoever is on the phone and wants something that is not a room or a research.
bool Newcomer::answerCalls() {
    auto& phone = StrategyMgr::getInstance();
    for (const StrategyEvent& call : phone.events()) {
        switch (call.kind) {
            case StrategyEvent::raise:
                if (HospitalInfo::getInstance().GetMoney() < raisePrice(level())) continue;
                phone.raise(call.id);
                return true;
            case StrategyEvent::bill:
                phone.readBill(call.id);
                return true;
            case StrategyEvent::praise:
                phone.takeThanks(call.id, 1);
                return true;
            case StrategyEvent::likes:
                phone.takeLikes(call.id);
                return true;
            default:
                continue;
        }
    }
    return false;
}

// What is broken or withered helps nobody.
bool Newcomer::repair() {
    auto& devices = DeviceMgr::getInstance();
    const auto worn = devices.wornDevices();
    if (worn.empty() || !canPay({DeviceMgr::repairPrice(worn), 0}, "repairs")) return false;
    devices.repair(worn);
    return true;
}

// The next land, as soon as the cards are there.
bool Newcomer::expand() {
    auto& player = HospitalInfo::getInstance();
    const std::array held = {player.GetBlueCard(), player.GetYellowCard(), player.GetPurpleCard()};
    for (const vexa_table_land& land : vexa_table_land::get_all_data()) {
        const bool is_open =
            std::ranges::count(TileMgr::getInstance().GetUnlockedLands(), static_cast<Land>(land.id)) > 0;
        if (is_open || land.unlock_level > level()) continue;
        if (!std::ranges::equal(held, land.num, std::ranges::greater_equal{})) continue;
        net_sock::getInstance().send("zone_unlock", {{"z_id", std::to_string(land.id)}});
        return true;
    }
    return false;
}

// One emergency an hour, as long as it costs nothing.
bool Newcomer::help() {
    auto& emergencies = Emergencies::getInstance();
    if (emergencies.isOver()) {
        emergencies.claim();
        return true;
    }
    const double now = engine::clock().now();
    if (level() < 8 || emergencies.present() || now < next_emergency_) return false;
    next_emergency_ = now + 3600;
    openWindow(DialogId::EMERGENCY);
    return true;
}

bool Newcomer::takeOnEmergency() {
    for (const char* const batch : {"batch1", "batch2", "batch3"}) {
        engine::Node* const card = engine::stage().scene().find(batch);
        auto* const accept = card ? dynamic_cast<engine::Button*>(card->find("accept")) : nullptr;
        if (!accept || !accept->shown()) continue;
        accept->click();
        return true;
    }
    return false;
}

bool Newcomer::hire() {
    // One for each room, and one more of a kind for every three, since they rest; then cleaners.
    std::map<int, int> wanted;
    for (const auto& [id, room] : rooms().GetAllOfficeObject()) ++wanted[room->row().employ_worktype];
    for (const int kind : {doctor, nurse}) wanted[kind] += wanted[kind] / 3;
    wanted[cleaner] = level() >= 3 ? 1 + level() / 4 : 0;
    auto& staff = ModelPlayerMemberInfo::getInstance();
    for (const int kind : {nurse, doctor, cleaner}) {
        if (static_cast<int>(staff.getMemberListByType(kind).size()) >= wanted[kind]) continue;
        const auto& taken = staff.get_r_recruitList();
        const vexa_table_employee* best = nullptr;
        for (const vexa_table_employee* candidate : staff.getRecruitListByType(kind)) {
            if (std::ranges::find(taken, candidate->id) != taken.end()) continue;
            if (hiringPrice(*candidate).money > HospitalInfo::getInstance().GetMoney() / 2 && best) continue;
            if (!best || candidate->care_rate > best->care_rate) best = candidate;
        }
        if (!best || !canPay(hiringPrice(*best), "somebody of kind " + std::to_string(kind))) continue;
        ::hire(*best);
        return true;
    }
    return false;
}

bool Newcomer::build() {
    if (worker::getInstance().getIdleNum() == 0) return false;
    // A toilet, a rest room and one of each kind first, in the order in which they open; then more of what
    // patients wait for.
    std::vector<const vexa_table_build*> kinds;
    for (const vexa_table_build& row : vexa_table_build::get_all_data()) {
        const bool wanted = row.id == 99 || (row.id >= 100 && row.id < 300) || row.id == 300 || row.id == 302;
        if (wanted && row.unlock_lv <= level()) kinds.push_back(&row);
    }
    std::ranges::stable_sort(kinds, {}, [](const auto* row) { return std::pair(row->unlock_lv, -row->id); });
    const auto buy = [this](int type) {
        const auto price = roomPrice(type, rooms().getRoomCountByType(type));
        return price && canPay(*price, "room " + std::to_string(type)) && place(type);
    };
    // Where many wait, one more helps at once.
    std::map<int, int> waiting;
    if (const auto* const life = RoleManger::getInstance().hospital()) {
        for (const hospital::Person& person : life->people) {
            if (person.doing != hospital::Doing::in_line) continue;
            if (const auto* room = life->rooms.find(person.room)) ++waiting[room->type];
        }
    }
    for (const auto* row : kinds) {
        if (rooms().getRoomCountByType(row->id) == 0 && buy(row->id)) return true;
    }
    // The pharmacy treats half of all patients.
    for (const auto* row : kinds) {
        const int number = rooms().getRoomCountByType(row->id);
        const int most = row->id == 200 ? 3 : 2;
        const bool wanted = (row->id == 200 && level() >= 3 && number < 2) || waiting[row->id] >= 3 * number;
        if (wanted && number < most && buy(row->id)) return true;
    }
    if (!saves_for_.empty()) return false;
    // A second one of each, once there is money for it, so that the first can be upgraded.
    return std::ranges::any_of(kinds, [&](const auto* row) {
        const auto price = roomPrice(row->id, 1);
        return row->id < 300 && rooms().getRoomCountByType(row->id) == 1 && price &&
               price->money <= HospitalInfo::getInstance().GetMoney() && buy(row->id);
    });
}

bool Newcomer::research() {
    auto& techs = system_tech_logic::getInstance();
    if (techs.get_tech_prog()) return false;
    for (const auto& line : techs.lines()) {
        if (line.state != system_tech_logic::Line::State::open || !line.next) continue;
        if (rooms().getRoomCountByType(line.reached->room_type) == 0) continue;
        if (!canPay({line.reached->upgrade_money, 0}, "research " + std::to_string(line.reached->id)))
            continue;
        techs.tech_update_logic(*line.reached);
        return true;
    }
    return false;
}

bool Newcomer::upgrade() {
    if (worker::getInstance().getIdleNum() == 0) return false;
    Room* cheapest = nullptr;
    const vexa_table_buildup* to = nullptr;
    for (const auto& [id, room] : rooms().GetAllOfficeObject()) {
        const auto* const next = nextRoomLevel(room->GetOfficeType(), room->GetRoomLevel());
        if (!next || next->unlock > level() || room->GetConstructionStatus() != RoomStatus::active) continue;
        if (to && next->cost >= to->cost) continue;
        // The only one of its kind is closed meanwhile, and nobody can be treated: that is for a minute, or
        // for when money is left and nothing else is wanted.
        const bool is_rich = saves_for_.empty() && HospitalInfo::getInstance().GetMoney() > 2 * next->cost;
        if (rooms().getRoomCountByType(room->GetOfficeType()) == 1 && next->cd > (is_rich ? 720 : 60))
            continue;
        cheapest = room.get();
        to = next;
    }
    if (!to || !canPay({to->cost, 0}, "upgrade of " + std::to_string(cheapest->GetOfficeType())))
        return false;
    rooms().upgrade(cheapest->GetOfficeID());
    return true;
}

// What the board of surroundings asks for first; then seats and drinks.
bool Newcomer::furnish() {
    const auto* const life = RoleManger::getInstance().hospital();
    if (!life) return false;
    const Comfort& comfort = DeviceMgr::getInstance().comfort();
    const auto lacks = [&](Comforts what, int points) {
        return gradeOf(what, points, life->patientCount()).missing > 0;
    };
    std::map<int, int> owned;
    for (const auto& [id, device] : DeviceMgr::getInstance().GetAllDevice())
        ++owned[vexa_table_shop::get_data(device->GetDeviceType())->type_two];
    if (lacks(Comforts::plants, comfort.plants) && buyDevice(DeviceKind::plant)) return true;
    if (lacks(Comforts::heating, comfort.air) && buyDevice(DeviceKind::heater)) return true;
    for (const DeviceKind kind : {DeviceKind::drinks, DeviceKind::seat}) {
        if (owned[static_cast<int>(kind)] <= level() / 3 && buyDevice(kind)) return true;
    }
    return false;
}

bool Newcomer::buyDevice(DeviceKind kind) {
    const vexa_table_shop* cheapest = nullptr;
    for (const vexa_table_shop& row : vexa_table_shop::get_all_data()) {
        if (row.tp != 4 || row.type_two != static_cast<int>(kind) || row.unlock_lv > level() ||
            priceIn(row.item, 1).gems)
            continue;
        if (!cheapest || row.need_money < cheapest->need_money) cheapest = &row;
    }
    if (!cheapest || !canPay(priceIn(cheapest->item, cheapest->need_money), "a device")) return false;
    const auto place = findPlace(footprintOfDevice(cheapest->id, {}).size);
    if (!place) return false;
    DeviceMgr::getInstance().AddItem(cheapest->id, false, *place);
    if (const Device* device = DeviceMgr::getInstance().carried())
        device->view().pressed(DeviceButton::confirm);
    return true;
}

// Takes a room out of the menu and drags it to where it fits.
bool Newcomer::place(int room_type) {
    rooms().CreateNewConstruction(room_type);
    Room* const room = rooms().carried();
    if (!room) return false;
    const auto to = findPlace(room->footprint().size);
    if (!to) {
        rooms().dropNew();
        return false;
    }
    const auto& map = TileMgr::getInstance();
    engine::Touch touch;
    touch.phase = engine::Touch::Phase::moved;
    touch.tap = false;
    touch.position = MapMgr::getInstance().GetMap()->toScreen(map.TileToPix(*to));
    room->follow(touch);
    // The finger holds it in its middle, so it stands lower than the finger.
    touch.position =
        MapMgr::getInstance().GetMap()->toScreen(map.TileToPix(*to) * 2.f - map.TileToPix(standsOn(*room)));
    room->follow(touch);
    room->view().pressed(RoomButton::confirm);
    return true;
}

// The room has its place and waits for its door.
bool Newcomer::chooseDoor() {
    Room* const room = rooms().carried();
    if (!room || room->GetConstructionStatus() != RoomStatus::choosingDoorNew) return false;
    const auto* const plot = std::ranges::find(plots, standsOn(*room), &Plot::start);
    const auto sides = availableSides(tiles::getInstance(), room->GetOfficeType(),
                                      {standsOn(*room), room->footprint().size});
    if (plot != plots.end() && std::ranges::count(sides, plot->door)) {
        room->view().doorChosen(plot->door);
    } else if (plot == plots.end() && !sides.empty()) {
        room->view().doorChosen(sides.front());
    } else {
        rooms().dropNew();
    }
    return true;
}
