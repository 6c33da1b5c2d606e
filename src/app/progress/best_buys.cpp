/*
 * Gathers what coins can buy, which is upgrades, applicants, rooms with the land they may need,
 * and research, and ranks it twice: by experience and by coins earned. The add functions fill one
 * list, allBuys marks what can be had now, and rankedFor filters and sorts it for one aim.
 * bestBuys then joins the two rankings into the list that the other questions are answered from.
 * Two records are kept between calls: what was named first for each aim, and for which room sizes
 * a place was found.
 */
#include "app/progress/best_buys.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>
#include <set>
#include <tuple>
#include <utility>

#include "app/app.h"
#include "app/devices/device_mgr.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/tile_mgr.h"
#include "app/placing/warehouse.h"
#include "app/progress/foresight.h"
#include "app/progress/missed_research.h"
#include "app/progress/research.h"
#include "app/rooms/builders.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/staff_roster.h"
#include "app/views/goods.h"
#include "data/applicants.h"
#include "data/characters.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "data/workplaces.h"
#include "engine/engine.h"

using hospital::Hour;

namespace {

using What = BestBuy::What;

enum class Aim { experience, coins };

// Written by keepFirst at the end of a ranking and read at the next one, separately for each aim.
// An aim without an entry gets an empty BestBuy.
struct LastNamed {
    static constexpr Reset reset = Reset::session;
    std::map<Aim, BestBuy> buys = {};
};

// The answers in known hold just as long as whatStands() returns the same list as standing.
// isPlaceLeftFor replaces both together.
struct PlacesLeft {
    static constexpr Reset reset = Reset::session;
    std::vector<Tile> standing = {};
    std::map<Tile, bool> known = {};  // by the size of the room
};

// All that decides whether another room finds a place: the lands, where rooms and devices stand, and which of
// them could make way.
std::vector<Tile> whatStands() {
    const auto& rooms = RoomMgr::getInstance();
    // The list is a fingerprint that is only compared with an earlier one, so Tile serves as a
    // plain pair of numbers here: this first entry holds the count of lands and the space in the
    // warehouse, and further down a door or a yes or no is packed in the same way.
    std::vector<Tile> all{{static_cast<int>(TileMgr::getInstance().getUnlockedLands().size()),
                           Warehouse::getInstance().getRemainingSpace()}};
    for (const auto* const some : {&rooms.getAllRooms(), &rooms.underConstruction()}) {
        for (const auto& [id, room] : *some) {
            all.push_back(room->footprint().start);
            all.push_back({static_cast<int>(room->getRoomDoor()), 0});
        }
    }
    for (const auto& one : rooms.whoCanMove()) all.push_back(one.stands.footprint.start);
    for (const auto& [id, device] : DeviceMgr::getInstance().getAllDevices()) {
        all.push_back(device->footprint().start);
        all.push_back({device->canMove(), 0});
    }
    return all;
}

// Rooms from which everybody is still coming out pay for their upgrade in a moment.
long long coinsLeft() {
    const auto& hospital = HospitalInfo::getInstance();
    long long coins = hospital.getCoins();
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        // An upgrade whose time is running no longer counts against the purse; one that has the
        // status but no seconds left does. With 5000 coins and such an upgrade for 3000, 2000 are
        // left. The result doesn't fall below 0.
        if (room->getRoomStatus() != RoomStatus::upgrading || room->getSecondsLeft() > 0) continue;
        const auto* const next = roomUpgrade(room->getRoomType(), room->getRoomLevel(), hospital.getLevel());
        if (next) coins -= next->cost;
    }
    return std::max(coins, 0LL);
}

void addUpgrades(std::vector<BestBuy>& all) {
    // upgrades() also lists rooms that wait for a higher hospital level. Those can't be bought
    // yet, so they are left out here.
    for (const Upgrade& one : upgrades()) {
        if (one.can_begin)
            all.push_back({.what = What::upgrade,
                           .subject = one.kind,
                           .cost = one.cost,
                           .more = one.more,
                           .coins = one.coins,
                           .room_id = one.room_id,
                           .level = one.level});
    }
}

// Whoever can be hired for coins, by the price.
std::vector<std::pair<long long, int>> applicants(int job) {
    const auto& staff = StaffRoster::getInstance();
    std::vector<std::pair<long long, int>> all;
    for (const EmployeeRow* const one : staff.getRecruitListByType(job)) {
        const Price price = applicantPrice(*one, staff.starOfRecruit(*one));
        if (!price.gems && !std::ranges::count(staff.getRecruited(), one->id))
            all.emplace_back(price.money, one->id);
    }
    // Pairs sort by price and then by id, so the first is the cheapest, and equal prices come in
    // the same order at each call. addApplicants and lackingFor both rely on this order.
    std::ranges::sort(all);
    return all;
}

// What somebody brings goes by the stars: of those who are alike, the cheapest.
void addApplicants(std::vector<BestBuy>& all) {
    auto& staff = StaffRoster::getInstance();
    const auto* const limits = PatientFlowRow::of(HospitalInfo::getInstance().getLevel());
    if (!limits || static_cast<int>(staff.getMembers().size()) >= limits->max_staff) return;
    for (const int job : {1, 2}) {
        std::map<int, std::pair<long long, int>> cheapest;
        // The applicants arrive by rising price and try_emplace keeps the first entry, so whoever
        // comes later with the same stars is passed over.
        for (const auto& who : applicants(job))
            cheapest.try_emplace(staff.starOfRecruit(*EmployeeRow::get(who.second)), who);
        for (const auto& [stars, who] : cheapest) {
            if (const auto place = bestPlaceFor(job, stars))
                all.push_back({.what = What::hire,
                               .subject = job,
                               .cost = who.first,
                               .more = place->more,
                               .applicant = who.second});
        }
    }
}

// That the player has the cards for.
Land landToOpen() {
    constexpr std::array cards = {HospitalKey::blue_cards, HospitalKey::yellow_cards,
                                  HospitalKey::purple_cards};
    for (const TileMgr::PlotLock& lock : TileMgr::getInstance().plotLocks()) {
        const auto* const row = LandRow::get(static_cast<int>(lock.land));
        bool is_paid = row && lock.ready;
        // The numbers in row->num are read in the order of the cards array, so the two have to
        // match. The first colour that falls short ends the loop, and the next land is tried.
        for (std::size_t colour = 0; is_paid && colour < cards.size(); ++colour)
            is_paid = HospitalInfo::getInstance().held(cards[colour]) >= row->num[colour];
        if (is_paid) return lock.land;
    }
    return Land::none;
}

// The two aims have separate thresholds, so something may pass for one and fail for the other. For
// coins it is the number of hours until the price has come back.
bool isWorthIt(const BestBuy& buy, Aim aim) {
    return aim == Aim::experience ? buy.more.isWorthIt()
                                  : earnedBackIn(buy.cost, buy.coins) < soon_earned_back;
}

// What copies of the hospital have found out; nothing before that.
std::optional<BestBuy> foreseen(BestBuy buy, const HourChange& change) {
    // An empty result means that the figures aren't there yet or that the purchase is worth it for
    // neither aim. One that passes for a single aim is kept, and rankedFor sorts it out of the
    // other ranking.
    const auto brought = broughtBy(change);
    if (!brought) return std::nullopt;
    buy.more = brought->learned;
    buy.coins = brought->coins;
    return isWorthIt(buy, Aim::experience) || isWorthIt(buy, Aim::coins) ? std::optional(buy) : std::nullopt;
}

void addRooms(std::vector<BestBuy>& all) {
    const auto& building = RoomMgr::getInstance().underConstruction();
    for (const RoomTypeRow& type : RoomTypeRow::all()) {
        // The price depends on how many rooms of the type there are already. Types that cost gems,
        // are still locked, make no cures or have one under construction are skipped before the
        // costlier questions are asked.
        const auto price = roomPrice(type.id, RoomMgr::getInstance().getRoomCountByType(type.id));
        if (!makesCures(type.id) || type.unlock_lv > HospitalInfo::getInstance().getLevel() || !price ||
            price->gems || std::ranges::any_of(building, [&](const auto& one) {
                return one.second->getRoomType() == type.id;
            }))
            continue;
        auto room = foreseen({.what = What::room, .subject = type.id, .cost = costWithResearch(type.id)},
                             anotherRoom(type.id));
        if (!room) continue;
        // Asked after the forecast, because the search for a place takes time and is wasted on a
        // room that isn't worth it. Without a place the room becomes a purchase of land; the cost
        // stays that of the room, since land is opened with cards.
        if (!isPlaceLeftFor(type.id)) {
            room->what = What::land;
            room->land = landToOpen();
            if (room->land == Land::none) continue;
        }
        all.push_back(*room);
    }
}

void addResearch(std::vector<BestBuy>& all) {
    // The cost and the room come from the step that is reached, while the forecast is asked about
    // the id of the next one.
    const auto missed = missedResearch();
    const auto research = missed ? foreseen({.what = What::research,
                                             .subject = missed->reached->room_type,
                                             .cost = missed->reached->upgrade_money},
                                            {.research = missed->next->id})
                                 : std::nullopt;
    if (research) all.push_back(*research);
}

// Somebody has to work in a new room, too.
long long lackingFor(const BestBuy& buy) {
    // Above zero it is what is missing, at zero or below the purse has enough. A room for 8000
    // whose cheapest applicant asks 500, with 6000 coins left, lacks 2500. Where nobody can be
    // hired for coins, the room's own cost stands alone.
    long long cost = buy.cost;
    if (buy.what == What::room || buy.what == What::land) {
        const auto staff = applicants(RoomTypeRow::get(buy.subject)->employs);
        if (!staff.empty()) cost += staff.front().first;
    }
    return cost - coinsLeft();
}

bool needsBuilder(const BestBuy& buy) {
    return buy.what != What::hire && buy.what != What::research;
}

bool isWithinReach(const BestBuy& buy) {
    return lackingFor(buy) <= 0 && (!needsBuilder(buy) || Builders::getInstance().getIdleNum());
}

// It is worth waiting for what an hour's patients pay for (with all rewards, that takes half as long), and
// for a builder who is nearly done.
bool isSoonWithinReach(const BestBuy& buy) {
    // In seconds, so five minutes. If the usual hour isn't known, its coins count as 0, and then
    // just what the purse can already pay for passes.
    constexpr int nearly_done = 300;
    const Room* const busy = needsBuilder(buy) ? Builders::getInstance().nextDone() : nullptr;
    const Hour* const usual = Foresight::getInstance().hours().usual();
    return (!busy || busy->getSecondsLeft() <= nearly_done) &&
           static_cast<double>(lackingFor(buy)) <= (usual ? usual->coins : 0);
}

// First what can be had now, or soon if one learns by it. Nobody waits but for what clearly brings more for
// each coin.
std::pair<bool, double> rankOf(const BestBuy& buy, Aim aim) {
    // Pairs compare the yes or no first and the rate second. Something to be had now at 0.10 stays
    // ahead of something to wait for at 0.14, which counts as 0.093, but falls behind one at 0.18,
    // which counts as 0.12. For coins, what is out of reach comes after all that is within it.
    constexpr double clearly_more = 1.5;
    const double by_coin =
        aim == Aim::experience ? buy.more.byCoin(buy.cost) : 1 / earnedBackIn(buy.cost, buy.coins);
    if (buy.is_within_reach) return {true, by_coin};
    return {aim == Aim::experience && isSoonWithinReach(buy), by_coin / clearly_more};
}

bool isSame(const BestBuy& one, const BestBuy& other) {
    // Prices and gains are left out because they change between calls while the purchase stays the
    // same. The level is in the key, so the next upgrade of the same room is a new purchase.
    const auto key = [](const BestBuy& buy) {
        return std::tie(buy.what, buy.subject, buy.room_id, buy.level, buy.applicant);
    };
    return key(one) == key(other);
}

using Ranked = std::vector<std::pair<std::pair<bool, double>, BestBuy>>;

// Figures differ by luck, and more is found out all the time: what the player has been told stays the first
// until something is clearly better.
void keepFirst(Ranked& ranked, Aim aim) {
    constexpr double clearly_better = 1.25;
    if (ranked.empty()) return;
    auto& named = app().record<LastNamed>().buys[aim];
    const auto before =
        std::ranges::find_if(ranked, [&](const auto& one) { return isSame(one.second, named); });
    const auto [can_be_had, by_coin] = ranked.front().first;
    // What was named at 0.09 counts as 0.1125 and so stays before a newcomer at 0.10, but gives
    // way to one at 0.13. It has to be in the same group, within reach or not. The rotation moves
    // it to the front and leaves the others in their order.
    if (before != ranked.end() && before->first.first == can_be_had &&
        clearly_better * before->first.second > by_coin)
        std::rotate(ranked.begin(), before, before + 1);
    named = ranked.front().second;
}

// A cheap one is soon earned back, but nobody notices what it brings beside the others.
void dropUnnoticed(Ranked& earners) {
    // If the best earner brings 2000 coins an hour, whatever brings less than 200 is dropped,
    // however quickly it pays for itself.
    constexpr double unnoticed = 0.1;
    double most = 0;
    for (const auto& [rank, one] : earners) most = std::max(most, one.coins);
    std::erase_if(earners, [&](const auto& one) { return one.second.coins < unnoticed * most; });
}

std::vector<BestBuy> rankedFor(Aim aim, const std::vector<BestBuy>& all) {
    Ranked ranked;
    for (const BestBuy& one : all) {
        if (isWorthIt(one, aim)) ranked.emplace_back(rankOf(one, aim), one);
    }
    if (aim == Aim::coins) dropUnnoticed(ranked);
    // Highest rank first. Equal ranks keep the order in which allBuys added them. keepFirst needs
    // the sorted list, since it compares with the front.
    std::ranges::stable_sort(ranked, std::greater(), [](const auto& one) { return one.first; });
    keepFirst(ranked, aim);
    std::vector<BestBuy> buys;
    for (auto& [rank, one] : ranked) buys.push_back(std::move(one));
    return buys;
}

std::vector<BestBuy> allBuys() {
    std::vector<BestBuy> all;
    for (const auto add : {addUpgrades, addApplicants, addRooms, addResearch}) add(all);
    // The add functions leave this false. It has to be set before the ranking, because rankOf
    // reads it.
    for (BestBuy& one : all) one.is_within_reach = isWithinReach(one);
    return all;
}

}  // namespace

std::vector<BestBuy> bestBuys() {
    std::vector<BestBuy> all = allBuys();
    std::vector<BestBuy> buys = rankedFor(Aim::experience, all);
    std::set<What> kinds;
    // The list is sorted, so the first of a kind is its best; insert fails for the later ones, and
    // they go.
    std::erase_if(buys, [&](const BestBuy& one) { return !kinds.insert(one.what).second; });
    if (!buys.empty()) {
        buys.front().teaches_most = true;
        // Two names that are alike would be no choice.
        std::erase_if(all, [&](const BestBuy& one) {
            return one.what == buys.front().what && one.subject == buys.front().subject;
        });
    }
    const std::vector<BestBuy> earners = rankedFor(Aim::coins, all);
    if (!earners.empty()) {
        // The best earner may already stand in the list as the best of its kind. It is removed
        // first so that it appears once, and the position is taken afterwards because erasing
        // invalidates iterators. It goes second, or first if nothing else is there.
        std::erase_if(buys, [&](const BestBuy& one) { return isSame(one, earners.front()); });
        const auto place = buys.begin() + (buys.empty() ? 0 : 1);
        buys.insert(place, earners.front())->is_earned_back_first = true;
    }
    return buys;
}

std::vector<BestBuy> namedBuys() {
    std::vector<BestBuy> buys = bestBuys();
    std::erase_if(buys, [](const BestBuy& one) { return !one.teaches_most && !one.is_earned_back_first; });
    return buys;
}

std::optional<BestBuy> bestBuy() {
    const std::vector<BestBuy> named = namedBuys();
    // If nothing is worth it for its lessons, the first of the named buys is the one for coins,
    // and that is no answer here.
    return !named.empty() && named.front().teaches_most ? std::optional(named.front()) : std::nullopt;
}

bool isStillOffered(const BestBuy& buy) {
    // Asks the unranked list, so the purchase remembered by keepFirst isn't touched. What was
    // within reach must still be; what wasn't may have come within reach meanwhile.
    return std::ranges::any_of(allBuys(), [&](const BestBuy& one) {
        return isSame(one, buy) && one.is_within_reach >= buy.is_within_reach;
    });
}

bool isTooDear(const BestBuy& buy) {
    // Compares the bare cost, without the newcomer whom lackingFor adds for a room.
    return buy.cost > coinsLeft();
}

std::string nameOf(const BestBuy& buy) {
    constexpr int upgrade = 691800, hire = 691801, build = 699606, research = 699610, new_land = 691802;
    if (buy.what == What::hire) {
        // A member made up for the moment, just to get the name in the form that the roster uses.
        RosterMember newcomer;
        newcomer.kind = EmployeeRow::get(buy.applicant);
        return fillText(hire, newcomer.name());
    }
    const int text = buy.what == What::upgrade    ? upgrade
                     : buy.what == What::room     ? build
                     : buy.what == What::research ? research
                                                  : new_land;
    return fillText(text, getlang(RoomTypeRow::get(buy.subject)->name));
}

std::string reasonFor(const BestBuy& buy) {
    constexpr int brings_for = 691803;
    return fillText(brings_for, "+" + shortNumber(std::llround(buy.more.experience)), formatNumber(buy.cost));
}

long long costWithResearch(int room_type) {
    const auto price = roomPrice(room_type, RoomMgr::getInstance().getRoomCountByType(room_type));
    const auto* const lacks = Research::getInstance().lackedBy(room_type);
    // A room for 4000 that lacks research for 1500 costs 5500. A missing price or no lacking
    // research adds 0.
    return (price ? price->money : 0) + (lacks ? lacks->upgrade_money : 0);
}

bool isPlaceLeftFor(int room_type) {
    const auto* const row = RoomTypeRow::get(room_type);
    if (!row) return false;
    auto& places = app().record<PlacesLeft>();
    // The assignment replaces the whole record, so the known answers are dropped together with the
    // old list.
    if (auto standing = whatStands(); standing != places.standing) places = {std::move(standing)};
    // Two types that both measure 3 by 2 share one entry. The search runs just for a new entry,
    // which starts as false.
    const auto [place, is_new] = places.known.try_emplace({row->building_x, row->building_y});
    if (is_new) place->second = RoomMgr::getInstance().hasPlaceFor(room_type);
    return place->second;
}
