#include "data/prices.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cstddef>

#include "data/items.h"

namespace {

// Each started stretch of a countdown costs this many gems.
struct SkipRate {
    int seconds;
    int gems;
};

constexpr SkipRate skip_rates[] = {
    {60, 4},       // build
    {60, 4},       // research
    {300, 2},      // upgrade
    {360, 2},      // study
    {300, 1},      // rescue
    {INT_MAX, 1},  // patient: one gem, whatever is left
};

constexpr int further_study_or_care_room = 1000;
constexpr int dearest_warehouse_slot = 200;

long long dividedUp(long long amount, long long by) {
    return (amount + by - 1) / by;
}

// Where patients are seen to, each further room of a kind costs so many times as much as the first: it treats
// as many more as a new kind does, and there is always one that the next hour could pay. The second clinic
// and the second pharmacy are for beginners, and everybody has to pass a desk.
long long priceOfAnother(const RoomTypeRow& room, int rooms_of_type) {
    constexpr std::array dearer = {1, 3, 8, 20, 40, 60, 80};
    const bool is_for_beginners = room.unlock_lv == 1 && rooms_of_type == 1;
    if (!room.heal_money || isReception(room.id) || is_for_beginners) return room.need_money;
    return 1LL * room.need_money * dearer[std::min<std::size_t>(rooms_of_type, dearer.size() - 1)];
}

bool isForSale(int room_type) {
    return room_type > 98;
}

}  // namespace

Price paidWith(long long money_held, Price price) {
    const long long missing = std::max(0LL, price.money - std::max(0LL, money_held));
    return {price.money - missing, price.gems + gemsForMoney(missing)};
}

long long gemsForMoney(long long missing_money) {
    const ItemRow* money = ItemRow::get(money_item);
    return missing_money > 0 ? dividedUp(missing_money, money ? money->price : 1) : 0;
}

std::optional<long long> gemsForCards(int card, int missing) {
    const ItemRow* row = ItemRow::get(card);
    if (!row || !isLandCard(card)) return std::nullopt;
    return static_cast<long long>(std::max(0, missing)) * row->price;
}

Price priceIn(int item, long long amount, int rate) {
    const long long price = dividedUp(amount * rate, 100);
    return item == gem_item ? Price{0, price} : Price{price, 0};
}

int skipPrice(Wait wait, int seconds_left) {
    const SkipRate rate = skip_rates[static_cast<int>(wait)];
    return static_cast<int>(dividedUp(std::max(0, seconds_left), rate.seconds) * rate.gems);
}

std::optional<Price> roomPrice(int room_type, int rooms_of_type) {
    const RoomTypeRow* room = RoomTypeRow::get(room_type);
    if (!room || !isForSale(room_type)) return std::nullopt;
    const bool study_or_care = room_type == study_room || room_type == care_room;
    if (study_or_care && rooms_of_type > 0) return Price{0, further_study_or_care_room};
    return priceIn(room->item, priceOfAnother(*room, rooms_of_type));
}

Price demolitionRefund(int room_type, long long cost) {
    const RoomTypeRow* room = RoomTypeRow::get(room_type);
    return room && isForSale(room_type) ? Price{(cost ? cost : room->need_money) / 2, 0} : Price{};
}

const RoomLevelRow* nextRoomLevel(int room_type, int level) {
    return level < RoomLevelRow::top_level ? RoomLevelRow::of(room_type, level + 1) : nullptr;
}

const RoomLevelRow* roomUpgrade(int room_type, int level, int hospital_level) {
    const RoomLevelRow* reached = nextRoomLevel(room_type, level);
    while (reached && hospital_level >= RoomLevelRow::leaps_from) {
        const auto* const next = nextRoomLevel(room_type, reached->level());
        if (!next || next->unlock > hospital_level) break;
        reached = next;
    }
    return reached;
}

int buildTime(int room_type) {
    const RoomTypeRow* room = RoomTypeRow::get(room_type);
    return room ? room->build_cd : 0;
}

int upgradeTime(int room_type, int level, int hospital_level) {
    const RoomLevelRow* reached = roomUpgrade(room_type, level, hospital_level);
    return reached ? reached->cd : 0;
}

int builderPrice(int builders, int rate) {
    return static_cast<int>(priceIn(gem_item, 130LL * builders, rate).gems);
}

int warehouseSlotPrice(int capacity) {
    return capacity < 10 ? 20 * (capacity - 1) : dearest_warehouse_slot;
}
