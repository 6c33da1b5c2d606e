/*
 * Works out what a change in the hospital brings in an hour, as experience and as coins. OnShow
 * supplies a model of the hospital and Cures the patients of an hour; learned computes the
 * experience with a Change applied, and compare takes the difference between two such results.
 * Where a change would alter the hour itself, as a better lounge does, broughtBy takes the figures
 * from Foresight instead. The rest tries out changes this way and picks the best: moves, readers,
 * places for newcomers, upgrades. Without a hospital on show the answers are empty or zero.
 */
#include "app/progress/better_rooms.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <utility>

#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/life/rate_now.h"
#include "app/progress/foresight.h"
#include "app/progress/hospital_controls.h"
#include "app/progress/told_move.h"
#include "app/progress/usual_staff.h"
#include "app/rooms/room_mgr.h"
#include "app/rooms/upgrades.h"
#include "app/staff/staff_roster.h"
#include "data/crowd.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "data/staff_rules.h"
#include "data/workplaces.h"
#include "hospital/cure_chance.h"
#include "hospital/hand.h"

using namespace hospital;

namespace {

// Whom it cures in an hour, by which rooms they come, and how much this many patients leave time to learn.
struct Cures {
    // The pace of the chosen arrivals applies to the player's own hospital; for another one it is
    // 1. If the hour names no diseases, those that come at the hospital's level take their place.
    explicit Cures(const Hospital& hospital, int arrivals = HospitalControls::chosen())
        : hour(hourWith(arrivals)),
          ways(waysToCure(hour.diseases.empty() ? diseasesThatCome(hospital.conditions.level)
                                                : hour.diseases)),
          lessons(lessonsAt(hospital.conditions.own ? paceOf(arrivals) : 1, hospital.conditions.level)) {}
    static Hour hourWith(int arrivals) {
        const Hour* const known = Foresight::getInstance().hours().with(arrivals);
        // If no hour is known for this number of arrivals, the general one stands in, so there is
        // something to reckon with.
        return known ? *known : Foresight::getInstance().hour();
    }
    // Members are initialised in the order of their declaration, and ways reads hour.diseases, so
    // hour has to stay before it.
    Hour hour;
    WaysToCure ways;
    double lessons;
};

std::set<Id> beingUpgraded() {
    std::set<Id> found;
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        if (room->getRoomStatus() == RoomStatus::upgrading)
            found.insert(OnShow::getInstance().rooms.idOf(id));
    }
    return found;
}

double learnedFromOne(const Hospital& hospital, const Cures& cures, const Change& change = {},
                      const std::set<Id>& being_upgraded = {}) {
    // The figure for a single cured patient. The change acts here, while the number of cured
    // patients in learned stays the same before and after.
    return cures.lessons * learnedFromCure(hospital, cures.ways, UsualStaff::getInstance().regulars(), change,
                                           being_upgraded);
}

// In an hour.
double learned(const Hospital& hospital, const Cures& cures, const Change& change = {}) {
    return cures.hour.cured * learnedFromOne(hospital, cures, change, beingUpgraded());
}

// Nobody knows more than two digits of what is only expected. So it stays the same until something has
// changed.
double rounded(double number) {
    double step = 1;
    while (std::abs(number) / step >= 100) step *= 10;
    // 1234 becomes 1200, because the step grows to 100 before less than 100 steps are left; 56.7
    // becomes 57. Small changes in the forecast therefore don't show.
    return std::round(number / step) * step;
}

LearnedMore compare(double before, double after) {
    // From 5000 to 5430 gives 430 and 8.6 percent. The percentage isn't rounded, and it is 0 where
    // there was nothing before, which avoids a division by zero.
    return {.experience = rounded(after - before),
            .percent = before > 0 ? 100 * (after - before) / before : 0};
}

Id roomNamed(const std::string& room_id) {
    // The game names rooms by text, the model by number. Results of the model have to be asked for
    // with the number.
    return OnShow::getInstance().rooms.idOf(room_id);
}

// Patients pay in whichever room of its kind they are treated, so each has its share of them.
double coinsByUpgrade(const Hospital& hospital, const Cures& cures, int type, int from, int to) {
    const int kind = servesAs(type);
    const auto *const before = RoomLevelRow::of(type, from), *const now = RoomLevelRow::of(type, to);
    const auto share = cures.ways.find(kind);
    int rooms = 0;
    for (const hospital::Room& one : hospital.rooms) rooms += one.type == kind;
    if (!before || !now || share == cures.ways.end() || !rooms) return 0;
    // If a treatment pays 20 now and 26 after the upgrade, the kind's share is 0.5, two rooms
    // serve it and 40 patients are cured in an hour, that is 6 * 0.5 / 2 * 40 = 60 coins. An
    // unknown level, or a kind to which nobody comes, gives 0.
    return rounded((now->money - before->money) * share->second / rooms * cures.hour.cured);
}

// In all the books that the staff could read now.
long long unreadExperience() {
    const auto& info = HospitalInfo::getInstance();
    long long all = 0;
    for (int book = first_book; book <= last_book; ++book)
        all += 1LL * info.getExpBookByType(book - first_book + 1) * bookExperience(book, info.getLevel());
    return rateNow(perk::lessons).down(all);
}

// By a better lounge the whole hospital changes: copies of it find out what that brings.
std::optional<HourBrought> broughtByRest(const std::string& room_id) {
    // Both the game and the hospital namespace have a Room, so the name is qualified throughout.
    // For a room other than the worst lounge the result is empty, and the callers go on with the
    // ordinary comparison.
    const ::Room* const worst = worstLounge();
    const auto better = worst && worst->getRoomId() == room_id ? betterLounge() : std::nullopt;
    return better ? broughtBy(*better) : std::nullopt;
}

// With one change instead of another.
LearnedMore compare(const Change& before, const Change& after) {
    const auto* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return {};
    // Both sides use the same hour and the same ways, so the difference comes from the change
    // alone.
    const Cures cures(*hospital);
    return compare(learned(*hospital, cures, before), learned(*hospital, cures, after));
}

}  // namespace

double LearnedMore::byCoin(long long cost) const {
    // The coins in the purse are added to the price, so a full purse makes prices matter less.
    // With no coins, 100 experience for 100 beats 300 for 1000 (1 against 0.3); with 1000 coins
    // the second wins (0.15 against 0.09). The divisor is at least 1.
    return experience / static_cast<double>(std::max(1LL, cost + HospitalInfo::getInstance().getCoins()));
}

double learnedNow() {
    const auto* const hospital = OnShow::getInstance().hospital();
    // For one cured patient, not for an hour, and without regard to rooms that are being upgraded.
    return hospital ? learnedFromOne(*hospital, Cures(*hospital)) : 0;
}

double learnedInAnHour(int arrivals) {
    const auto* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return 0;
    // 0 arrivals stand for the number that is chosen now.
    return rounded(learned(*hospital, Cures(*hospital, arrivals ? arrivals : HospitalControls::chosen())));
}

LearnedMore moreWith(const HourChange& change) {
    const auto more = broughtBy(change);
    return more ? more->learned : LearnedMore();
}

std::optional<HourBrought> broughtBy(const HourChange& change) {
    const auto more = Foresight::getInstance().more(change);
    if (!more) return std::nullopt;
    // Just the percentage is taken from the forecast and applied to the experience of the present
    // hour, so the result fits the other figures here: 5 percent of 12000 is 600.
    return HourBrought{
        .learned = {.experience = rounded(more->percent / 100 * learnedInAnHour()), .percent = more->percent},
        .coins = rounded(more->coins),
        .fewer_deaths = static_cast<int>(std::lround(more->fewer_deaths))};
}

HourBrought moreByUpgrade(const std::string& room_id) {
    // The lounge has to be asked about first, since its gain comes from the forecast and not from
    // a comparison of single cures.
    if (const auto rested = broughtByRest(room_id)) return *rested;
    const ::Room* const room = RoomMgr::getInstance().find(room_id);
    const auto* const next =
        room ? roomUpgrade(room->getRoomType(), room->getRoomLevel(), HospitalInfo::getInstance().getLevel())
             : nullptr;
    return {.learned = compare({}, Upgraded{roomNamed(room_id)}),
            .coins = next ? coinsByUpgrade(room_id, room->getRoomLevel(), next->level()) : 0};
}

LearnedMore broughtByUpgrade(const RoomImproved& improved) {
    // Looks back: the room at its former level is the before, the hospital as it stands is the
    // after. broughtByRoom does the same with the room closed.
    return compare(AtLevel{improved.room, improved.level_before}, {});
}

LearnedMore broughtByRoom(const std::string& room_id) {
    return compare(Closed{roomNamed(room_id)}, {});
}

LearnedMore moreByNextStar(const std::string& member_id) {
    const auto* const hospital = OnShow::getInstance().hospital();
    const Id member = OnShow::getInstance().idOf(member_id);
    if (!hospital || !hospital->people.find(member)) return {};
    // Somebody with the most stars keeps them, so the two sides are the same then.
    return compare({}, WithStars{member, std::min(hospital->staff(member).star + 1, top_star)});
}

std::optional<LearnedMore> broughtByStars(const std::string& member_id) {
    const auto* const hospital = OnShow::getInstance().hospital();
    const auto* const member =
        hospital ? hospital->people.find(OnShow::getInstance().idOf(member_id)) : nullptr;
    if (!member || !starsTeach(static_cast<int>(member->kind))) return std::nullopt;
    // Measured against the same member without stars. For professions whose stars teach nothing
    // there is no answer at all, rather than a zero.
    return compare(WithStars{member->id, 0}, {});
}

bool starsTeach(int profession) {
    const auto* const hospital = OnShow::getInstance().hospital();
    if (!hospital || profession == static_cast<int>(Kind::cleaner)) return false;
    const int level = hospital->conditions.level;
    // One star is compared with two at the hospital's level; if both teach the same, stars make no
    // difference there.
    return learnedWith(1, level) != learnedWith(2, level);
}

std::map<Id, LearnedMore> moreElsewhere(Id id) {
    std::map<Id, LearnedMore> more;
    const auto* const hospital = OnShow::getInstance().hospital();
    const auto* const member = hospital ? hospital->people.find(id) : nullptr;
    if (!member) return more;
    const Cures cures(*hospital);
    const double now = learned(*hospital, cures);
    for (const hospital::Room& room : hospital->rooms) {
        // Rooms of the member's profession to which patients come. The gain may be zero or
        // negative; whoever asks has to sort that out.
        if (room.profession == static_cast<int>(member->kind) && cures.ways.contains(room.type))
            more[room.id] = compare(now, learned(*hospital, cures, WorksIn{id, room.id}));
    }
    return more;
}

BetterPlace betterPlaceFor(const std::string& member_id) {
    BetterPlace place;
    const auto* const hospital = OnShow::getInstance().hospital();
    const Id member = OnShow::getInstance().idOf(member_id);
    if (!hospital || !hospital->people.find(member)) return place;
    for (const hospital::Room& room : hospital->rooms) {
        if (UsualStaff::getInstance().regulars().in(*hospital, room) == member) place.works_in = room.type;
    }
    place.is_on_the_way = place.works_in && Cures(*hospital).ways.contains(place.works_in);
    for (const auto& [room, more] : moreElsewhere(member)) {
        // A room has to bring more than the best so far, so of equal ones the first stays. If
        // nothing passes, better_in and more keep their initial values.
        if (!more || more.experience <= place.more.experience) continue;
        place.better_in = hospital->rooms.find(room)->type;
        place.more = more;
    }
    return place;
}

std::optional<BestMove> bestMove() {
    const auto* const hospital = OnShow::getInstance().own();
    if (!hospital) return std::nullopt;
    const Cures cures(*hospital);
    const Regulars& regulars = UsualStaff::getInstance().regulars();
    const std::set<Id> upgraded = beingUpgraded();
    // Does what learned does, but with the set of upgraded rooms built once, because it is called
    // for many pairs of person and room.
    const auto learnedWith = [&](const Change& change) {
        return cures.hour.cured * learnedFromOne(*hospital, cures, change, upgraded);
    };
    const double now = learnedWith({});
    // Only somebody with more stars is better there.
    const auto isBetter = [&](Id member, const hospital::Room& room) {
        const Id regular = regulars.in(*hospital, room);
        // A room without a regular takes anybody of the right profession.
        return !hospital->people.find(regular) ||
               hospital->staff(member).star > hospital->staff(regular).star;
    };
    const Id told = OnShow::getInstance().idOf(toldToMove());
    BestMove best, known;
    for (const Person& person : hospital->people) {
        if (!canPickUp(*hospital, person.id)) continue;
        for (const hospital::Room& room : hospital->rooms) {
            if (room.profession != static_cast<int>(person.kind) || !cures.ways.contains(room.type) ||
                !room.isAvailable() || !isBetter(person.id, room))
                continue;
            const LearnedMore more = compare(now, learnedWith(WorksIn{person.id, room.id}));
            // Two results are kept: the best move of all, and the best for the member whom the
            // player has already been told to move.
            if (more.experience > best.more.experience) best = {person.id, room.id, more};
            if (person.id == told && more.experience > known.more.experience)
                known = {person.id, room.id, more};
        }
    }
    constexpr double clearly_better = 1.25;
    // The advice stays with that member unless another move is clearly better: 450 against 500
    // counts as 562.5 and stays, 350 counts as 437.5 and gives way. If nobody was named, known is
    // empty and can't win.
    if (clearly_better * known.more.experience > best.more.experience) best = known;
    return best.more && best.more.isWorthIt() ? std::optional(best) : std::nullopt;
}

std::optional<BestReader> bestReader() {
    const auto* const hospital = OnShow::getInstance().own();
    const long long unread = hospital ? unreadExperience() : 0;
    if (!unread) return std::nullopt;
    const Cures cures(*hospital);
    const double now = learned(*hospital, cures);
    BestReader best;
    for (const auto& [id, member] : StaffRoster::getInstance().getMembers()) {
        const Id reader = OnShow::getInstance().idOf(id);
        // Each member is tried as if all the unread books went to them alone. Whoever gains no
        // star by that is skipped, since the books would change nothing in the comparison.
        const int star = withExperience({member.star, member.exp}, unread).star;
        if (star == member.star || !hospital->people.find(reader)) continue;
        const LearnedMore more = compare(now, learned(*hospital, cures, WithStars{reader, star}));
        if (more.experience > best.more.experience) best = {id, more};
    }
    return best.more && best.more.isWorthIt() ? std::optional(best) : std::nullopt;
}

bool hasBooksForAStar() {
    const long long unread = unreadExperience();
    // The quick question: it asks whether a star can be gained, without reckoning what it would
    // bring.
    return unread && std::ranges::any_of(StaffRoster::getInstance().getMembers(), [unread](const auto& one) {
               const RosterMember& member = one.second;
               return starsTeach(member.kind->tp) &&
                      withExperience({member.star, member.exp}, unread).star > member.star;
           });
}

std::optional<CureRates> cureRates(const std::string& room_id, int disease) {
    const auto* const hospital = OnShow::getInstance().hospital();
    const auto* const room = RoomMgr::getInstance().find(room_id);
    if (!hospital || !room) return std::nullopt;
    const auto& regulars = UsualStaff::getInstance().regulars();
    const auto rate = [&](int more_levels) {
        const Id id = roomNamed(room_id);
        // A disease of 0 asks for the room as a whole. The chance is rounded to full percent, so
        // 0.876 becomes 88.
        const auto chance = disease ? cureChance(*hospital, regulars, disease, id, more_levels)
                                    : cureChanceIn(*hospital, regulars, id, more_levels);
        return chance ? std::optional(static_cast<int>(std::lround(100 * *chance))) : std::nullopt;
    };
    const auto now = rate(0);
    if (!now) return std::nullopt;
    const int level = room->getRoomLevel();
    const auto* const reached = roomUpgrade(room->getRoomType(), level, hospital->conditions.level);
    // rate wants the number of levels to add, so from level 3 to 4 it gets 1. If no upgrade can be
    // had or its chance isn't known, the present rate stands for both.
    return CureRates{*now, reached ? rate(reached->level() - level).value_or(*now) : *now};
}

std::optional<int> expectedCureRate(int disease) {
    const auto* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return std::nullopt;
    // A copy, so that standIn works on it and not on the staff that the other functions read.
    Regulars staff = UsualStaff::getInstance().regulars();
    staff.standIn(*hospital);
    const auto chance = cureChance(*hospital, staff, disease);
    return chance ? std::optional(static_cast<int>(std::lround(100 * *chance))) : std::nullopt;
}

std::optional<SkillWorth> worthOfSkill(const std::string& member_id, int room_type, int level) {
    const auto* const hospital = OnShow::getInstance().hospital();
    // Type and level form the key: level 3 for type 12 is row 1203.
    const auto* const skill = SkillLevelRow::get(room_type * 100 + level);
    const Id member = OnShow::getInstance().idOf(member_id);
    if (!hospital || !skill || !hospital->people.find(member)) return std::nullopt;
    const Cures cures(*hospital);
    int rooms = 0;
    for (const hospital::Room& room : hospital->rooms) rooms += room.type == room_type;
    for (const hospital::Room& room : hospital->rooms) {
        if (room.type != room_type || !cures.ways.contains(room_type)) continue;
        // Also a copy: the member is put into this room just for the comparison, wherever they
        // usually work.
        Regulars regulars = UsualStaff::getInstance().regulars();
        regulars.moved(member, room.id);
        const auto usual = cureChanceIn(*hospital, regulars, room.id),
                   better = cureChanceIn(*hospital, regulars, room.id, 0, skill->extra_ability);
        if (!usual || !better) continue;
        // The first room with both chances known decides. From 0.8 to 0.9, with a skill that works
        // in 30 of 100 cases, 12000 experience an hour, a share of 0.5 and two rooms: 0.1 * 0.3 *
        // 12000 * 0.5 / 2 = 90.
        return SkillWorth{static_cast<int>(std::lround(100 * *usual)),
                          rounded((*better - *usual) * skill->skill_chance / 100 * learnedInAnHour() *
                                  cures.ways.at(room_type) / rooms)};
    }
    return std::nullopt;
}

std::optional<BestPlace> bestPlaceFor(int profession, int star, const std::string& room_id) {
    const auto* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return std::nullopt;
    const Cures cures(*hospital);
    const Regulars& regulars = UsualStaff::getInstance().regulars();
    const hospital::Room* const wanted = hospital->rooms.find(roomNamed(room_id));
    // The search is limited to the named room just if that room employs this profession; otherwise
    // the suitable rooms compete.
    const bool is_for_one = wanted && wanted->profession == profession;
    const double now = learned(*hospital, cures);
    const hospital::Room* best = nullptr;
    LearnedMore most;
    for (const hospital::Room& room : hospital->rooms) {
        if (room.profession != profession || !cures.ways.contains(room.type)) continue;
        if (is_for_one && room.id != wanted->id) continue;
        // Where nobody works, all that the room brings is theirs.
        const bool is_empty = is_for_one && !regulars.in(*hospital, room);
        // Without this the comparison would start from a room that is open but has nobody in it.
        // Closed takes the room out, so its whole yield counts for the newcomer.
        const double before = is_empty ? learned(*hospital, cures, Closed{room.id}) : now;
        const LearnedMore more = compare(before, learned(*hospital, cures, SomebodyNew{room.id, star}));
        if (!more || more.experience <= most.experience) continue;
        best = &room;
        most = more;
    }
    if (!best) return std::nullopt;
    const Id regular = regulars.in(*hospital, *best);
    return BestPlace{best->type, regular ? OnShow::getInstance().textOf(regular) : "", most};
}

double coinsByUpgrade(const std::string& room_id, int from, int to) {
    const auto* const hospital = OnShow::getInstance().hospital();
    const ::Room* const room = RoomMgr::getInstance().find(room_id);
    // Builds its own Cures for a single question. upgrades() calls the other overload, which
    // shares one among all rooms.
    return hospital && room ? coinsByUpgrade(*hospital, Cures(*hospital), room->getRoomType(), from, to) : 0;
}

double earnedBackIn(long long cost, double coins) {
    // In hours, as the coins are those of an hour. The lower bound avoids a division by zero: 500
    // for no gain gives 50000 hours, which is far behind everything useful.
    return static_cast<double>(cost) / std::max(coins, 0.01);
}

std::vector<Upgrade> upgrades() {
    const auto* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return {};
    const Cures cures(*hospital);
    const double now = learned(*hospital, cures);
    // How soon each opens, and what a coin brings there.
    std::vector<std::pair<std::pair<int, double>, Upgrade>> found;
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        const int type = room->getRoomType(), level = room->getRoomLevel();
        const auto* const next = roomUpgrade(type, level, hospital->conditions.level);
        if (!next) continue;
        const bool can_begin = canBeUpgraded(*room);
        // A level that opens at 8 leaves 2 for a hospital at 6. A room that can't begin although
        // no level is missing waits for something else and is left out.
        const int levels_left = std::max(0, next->unlock - hospital->conditions.level);
        if (!can_begin && !levels_left) continue;
        const auto rested = broughtByRest(id);
        const LearnedMore more =
            rested ? rested->learned : compare(now, learned(*hospital, cures, Upgraded{roomNamed(id)}));
        const double coins =
            rested ? rested->coins : coinsByUpgrade(*hospital, cures, type, level, next->level());
        if (more.experience <= 0 && coins <= 0) continue;
        // The rate is negative because the sort is ascending: (0, -0.2) comes before (0, -0.1),
        // and both before (1, -0.5). So what is open now comes first, and within that what brings
        // most for a coin.
        found.push_back({{levels_left, -more.byCoin(next->cost)},
                         {id, servesAs(type), next->level(), next->cost, more, coins, can_begin}});
    }
    std::ranges::stable_sort(found, {}, [](const auto& one) { return one.first; });
    std::vector<Upgrade> all;
    for (auto& [rank, upgrade] : found) all.push_back(std::move(upgrade));
    return all;
}

std::optional<Upgrade> bestUpgrade(int kind) {
    const std::vector<Upgrade> all = upgrades();
    // upgrades() is already sorted, so the first match is the best. It may be one that can't begin
    // yet; can_begin tells.
    const auto best = std::ranges::find_if(
        all, [kind](const Upgrade& one) { return one.more.isWorthIt() && one.kind == kind; });
    return best == all.end() ? std::nullopt : std::optional(*best);
}
