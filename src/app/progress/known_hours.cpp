/*
 * Keeps the hours that were lived in advance, decides which one is worth living next, and answers
 * what a change would bring. next drops entries of known_ that no longer fit the hospital, adds
 * those the menus may ask for and returns the most pressing; its result is handed back through
 * keep, which blends it with the older forecast and writes everything to the device. more
 * discounts a gain by the luck in it only when it is read, so the stored gains stay raw. remember
 * has to come first, since it fills known_ with the entries that next ranks. A makeup of 0 marks
 * an hour that still can be shown but not compared.
 */
#include "app/progress/known_hours.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/progress/hospital_controls.h"
#include "app/progress/research.h"
#include "app/rooms/room.h"
#include "app/rooms/room_mgr.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/workplaces.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/game_version.h"
#include "framework/serialize.h"

namespace {

// So many patients more or fewer are luck.
bool isLuck(double some, double others, double spread) {
    // The gap allowed is measured in square roots of the larger count: with a spread of 2, 16
    // against 25 is luck, as 9 is within 2 * 5, but 16 against 36 is not, as 20 is more than 12.
    return std::abs(some - others) <= spread * std::sqrt(std::max({some, others, 1.}));
}

bool isLuck(const hospital::Hour& before, const hospital::Hour& now) {
    constexpr double of_all = 2, of_few = 4, of_coins = 0.08;
    const auto isSame = [&](const auto& one) {
        // Diseases are looked up from the later hour, and one that is new there is weighed against
        // 0.
        const auto other = before.diseases.find(one.first);
        return isLuck(one.second, other == before.diseases.end() ? 0 : other->second, of_few);
    };
    // The deaths and single diseases are small counts and get twice the spread of all the cured.
    // Coins may move by 8 percent of the earlier hour.
    return isLuck(before.cured, now.cured, of_all) && isLuck(before.deaths, now.deaths, of_few) &&
           std::abs(before.coins - now.coins) <= of_coins * before.coins &&
           std::ranges::all_of(now.diseases, isSame);
}

// So many percent luck adds to what is learned, or takes away from it, once that has been found out some
// times. It is about as much in each hospital, since a small one is lived more often. The usual coins are
// those that were found out first, and so they differ by more.
constexpr double luck = 1.5, luck_in_coins = 5;

HourMore differenceOf(const hospital::Hour& usual, const hospital::Hour& changed) {
    // Nothing is cut off here and losses stay negative, because keep averages these values over
    // several forecasts. Cutting small ones first would bend that average.
    return {.percent = usual.learned > 0 ? 100 * (changed.learned / usual.learned - 1) : 0,
            .coins = changed.coins - usual.coins,
            .fewer_deaths = usual.deaths - changed.deaths};
}

// The less a gain stands out from luck, the less of it is believed: so none is hidden or jumps in, and the
// best of many rooms isn't the luckiest.
double believed(double gain, double by_luck) {
    // With luck at 1.5, a gain of 1.5 gives 0, 3 gives 3 - 2.25 / 3 = 2.25, and 10 gives about
    // 9.8. It starts from 0 without a jump. Losses end up as 0 too, and as by_luck isn't negative,
    // the division only meets a gain above 0.
    return gain <= by_luck ? 0 : gain - by_luck * by_luck / gain;
}

std::string keyOnDevice() {
    return app().player_id + "_hours";
}

Value written(const std::map<int, double>& numbers) {
    Value all = Value::table();
    for (const auto& [what, number] : numbers) all.set(what, std::round(100 * number) / 100);
    return all;
}

std::map<int, double> read(const Value& numbers) {
    std::map<int, double> all;
    for (const auto& [what, number] : numbers) all[what.whole()] = number.number();
    return all;
}

HourChange asChosen(HourChange change = {}) {
    if (!change.arrivals) change.arrivals = HospitalControls::chosen();
    return change;
}

bool isUsual(const HourChange& one) {
    // Neither the number of patients nor alone matters here, so the entries made in remember all
    // count as usual.
    return !one.another_room && !one.research && !one.lounge;
}

}  // namespace

HourChange anotherRoom(int type) {
    // One reception is as good as another.
    const int room = servesAs(type);
    const auto& research = Research::getInstance();
    const auto& rooms = RoomMgr::getInstance().getAllRooms();
    // The number of such rooms is part of the key: once one more is built, the old forecast no
    // longer matches and next drops it.
    const auto isAlike = [room](const auto& one) { return servesAs(one.second->getRoomType()) == room; };
    // A room that can't be used yet is weighed together with the next row of its research line; 0
    // means that it needs none.
    return {.another_room = room,
            .beside = static_cast<int>(std::ranges::count_if(rooms, isAlike)),
            .research = research.isRoomOfUse(room) ? 0 : research.line(room)->next->id};
}

const Room* worstLounge() {
    const Room* worst = nullptr;
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        // Among lounges of the same level the first one found stays, as only a lower level
        // replaces it.
        if (room->getRoomType() == rest_room && (!worst || room->getRoomLevel() < worst->getRoomLevel()))
            worst = room.get();
    }
    return worst;
}

std::optional<HourChange> betterLounge() {
    const Room* const worst = worstLounge();
    const int level = HospitalInfo::getInstance().getLevel();
    const auto* const next = worst ? roomUpgrade(rest_room, worst->getRoomLevel(), level) : nullptr;
    // An upgrade that the hospital's level hasn't unlocked counts as none.
    if (!next || next->unlock > level) return std::nullopt;
    // Counting the lounges that have reached the new level makes the key change with each upgrade.
    // With levels 1, 1 and 2 and an upgrade to 2, beside is 1; after the upgrade it is 2, and the
    // old forecast is over.
    const auto isAsGood = [next](const auto& one) {
        return one.second->getRoomType() == rest_room && one.second->getRoomLevel() >= next->level();
    };
    const auto& rooms = RoomMgr::getInstance().getAllRooms();
    return HourChange{.beside = static_cast<int>(std::ranges::count_if(rooms, isAsGood)),
                      .lounge = next->level()};
}

void KnownHours::remember() {
    // The empty entries come before the return below, so a hospital that has begun anew has hours
    // to live as well. Rows that are read afterwards replace them.
    for (int choice = 1; choice < HospitalControls::closed; ++choice) {
        known_[{.arrivals = choice}];
        known_[{.arrivals = choice, .alone = true}];
    }
    // A hospital that has begun anew has hours of its own.
    if (app().starts_over) return engine::store().remove(keyOnDevice());
    for (const auto& [place, row] : unserialize(engine::store().text(keyOnDevice()))) {
        // In another version of the game, an hour may go otherwise.
        if (row["version"].text() != game_version) continue;
        // Filled by position: the order must be that of the fields in HourChange, where beside and
        // research are both whole numbers and would be swapped unnoticed.
        const HourChange change{row["arrivals"].whole(), row["room"].whole(),    row["beside"].whole(),
                                row["research"].whole(), row["alone"].boolean(), row["lounge"].whole()};
        std::uint64_t makeup = 0;
        const std::string text = row["makeup"].text();
        // If this reads no number, makeup stays 0, and the hour counts as outdated.
        std::from_chars(text.data(), text.data() + text.size(), makeup);
        known_[change] = {.hour = hospital::Hour{.cured = row["cured"].number(),
                                                 .deaths = row["deaths"].number(),
                                                 .coins = row["coins"].number(),
                                                 .uncured = row["uncured"].number(),
                                                 .learned = row["learned"].number(),
                                                 .diseases = read(row["diseases"]),
                                                 .lines = read(row["lines"])},
                          .makeup = makeup,
                          .more = {.percent = row["percent"].number(),
                                   .coins = row["more_coins"].number(),
                                   .fewer_deaths = row["fewer_deaths"].number()}};
    }
}

void KnownHours::keepOnDevice() const {
    std::vector<Value> rows;
    for (const auto& [change, known] : known_) {
        // What has no hour is left out; a mark that somebody asked for it isn't kept either.
        if (!known.hour) continue;
        const hospital::Hour& hour = *known.hour;
        Value row = {{"version", game_version},
                     {"arrivals", change.arrivals},
                     {"room", change.another_room},
                     {"beside", change.beside},
                     {"research", change.research},
                     {"alone", change.alone},
                     {"lounge", change.lounge},
                     {"makeup", std::to_string(known.makeup)},
                     {"percent", known.more.percent},
                     {"more_coins", known.more.coins},
                     {"fewer_deaths", known.more.fewer_deaths},
                     {"cured", hour.cured},
                     {"deaths", hour.deaths},
                     {"coins", hour.coins},
                     {"uncured", hour.uncured},
                     {"learned", hour.learned}};
        // Lines are read from plain hours alone, through lineBefore, so the other rows do without
        // them.
        if (change == HourChange{.arrivals = change.arrivals}) {
            row.set("diseases", written(hour.diseases));
            row.set("lines", written(hour.lines));
        }
        rows.push_back(std::move(row));
    }
    engine::store().setText(keyOnDevice(), serialize(Value::list(std::move(rows))));
    engine::store().flushBeside();
}

const hospital::Hour* KnownHours::with(int arrivals) const {
    // An outdated hour is returned as well: for display, an old number is better than none.
    const auto found = known_.find({.arrivals = arrivals});
    return found == known_.end() || !found->second.hour ? nullptr : &*found->second.hour;
}

const hospital::Hour* KnownHours::comparable(int arrivals) const {
    const auto found = known_.find({.arrivals = arrivals});
    return found == known_.end() || !found->second.isComparable() ? nullptr : &*found->second.hour;
}

const hospital::Hour* KnownHours::usual() const {
    return with(HospitalControls::chosen());
}

std::optional<int> KnownHours::deathsAlone(int arrivals) const {
    const hospital::Hour* const helped = with(arrivals);
    const auto found = known_.find({.arrivals = arrivals, .alone = true});
    if (!helped || found == known_.end() || !found->second.hour) return std::nullopt;
    // Help never costs a life.
    return static_cast<int>(std::lround(std::max(helped->deaths, found->second.hour->deaths)));
}

std::optional<double> KnownHours::lineBefore(int room_type) const {
    const hospital::Hour* const now = usual();
    // Nothing is returned both while the usual hour isn't known and when it has no line for this
    // type.
    if (!now) return std::nullopt;
    const auto line = now->lines.find(room_type);
    return line == now->lines.end() ? std::nullopt : std::optional(line->second);
}

// Another room is no help where hardly anybody waits.
bool KnownHours::isIdle(int room_type) const {
    constexpr double hardly_anybody = 0.5;
    // An unknown line is taken as exactly the limit, which isn't below it, so such a room isn't
    // idle and still gets its forecast. A line of 0.4 is idle.
    return lineBefore(room_type).value_or(hardly_anybody) < hardly_anybody;
}

std::optional<HourMore> KnownHours::more(HourChange change) {
    if (!usual()) return std::nullopt;
    // This is tested before the entry is made, so an idle room adds nothing to known_.
    if (isIdle(change.another_room)) return HourMore();
    // The change has to come from anotherRoom or betterLounge if it is about a room or a lounge.
    // With another beside or research, next would take it for outdated and erase it, even though
    // it was asked for.
    Known& changed = known_[asChosen(change)];
    changed.is_asked_for = true;
    if (!changed.hour) return std::nullopt;
    // Luck in deaths is taken as the square root of the usual ones: with 16 deaths it is 4, and 8
    // fewer are believed as 8 - 16 / 8 = 6.
    return HourMore{.percent = believed(changed.more.percent, luck),
                    .coins = believed(changed.more.coins, luck_in_coins / 100 * usual()->coins),
                    .fewer_deaths = believed(changed.more.fewer_deaths, std::sqrt(usual()->deaths))};
}

bool KnownHours::isAskedFor() const {
    // Until the usual hour is known, everybody waits for it. After that, an entry counts only if
    // it has no hour at all; an outdated one does for the time being.
    return !usual() || std::ranges::any_of(known_, [](const auto& one) {
        return one.second.is_asked_for && !one.second.hour;
    });
}

bool KnownHours::isComplete() const {
    // This asks for a makeup other than 0, not for the present one, so an hour may be due again
    // and still count here.
    return std::ranges::all_of(known_, [](const auto& one) { return one.second.isComparable(); });
}

// What the build menu will tell is known before it opens.
void KnownHours::lookAtRooms(const hospital::Hospital& own) {
    // Without the usual hour there are no lines to tell which rooms are idle, and each of them
    // would be lived.
    if (!usual()) return;
    if (const auto lounge = betterLounge()) known_[asChosen(*lounge)];
    for (const RoomTypeRow& room : RoomTypeRow::all()) {
        const HourChange another = anotherRoom(room.id);
        // Types that serve alike give the same key, so they share one entry.
        if (makesCures(room.id) && room.unlock_lv <= own.conditions.level && !isIdle(another.another_room))
            known_[asChosen(another)];
    }
}

std::optional<HourChange> KnownHours::next(const hospital::Hospital& own) {
    const std::uint64_t makeup = own.makeup();
    const auto lounge = betterLounge();
    // Research is done some day, rooms are built, and lines grow shorter.
    std::erase_if(known_, [&](const auto& one) {
        const auto& [change, known] = one;
        // Usual hours stay for each choice, which also keeps the pointers from with and comparable
        // valid.
        if (isUsual(change)) return false;
        // Rooms and lounges are over when the same question asked today gives another key: a third
        // room had beside 2, and once it stands, the key says 3. Research alone has no such count,
        // so it goes with the makeup, unless somebody waits for it.
        const bool is_over = change.another_room ? change != asChosen(anotherRoom(change.another_room))
                             : change.lounge     ? !lounge || change != asChosen(*lounge)
                                                 : known.makeup != makeup && !known.is_asked_for;
        return is_over || change.arrivals != HospitalControls::chosen() || isIdle(change.another_room);
    });
    // This follows the erasing, so a change whose key has moved on gets its new entry in the same
    // call.
    lookAtRooms(own);
    const auto rank = [&](const auto& one) {
        const auto& [change, known] = one;
        // The lowest tuple wins and false is below true: outdated first, then the player's own
        // hour, what was asked for, what can't be compared, usual hours, and helped before alone.
        // The line is negated so that the room with the longest one comes first.
        return std::tuple(known.makeup == makeup, change != asChosen(), !known.is_asked_for,
                          known.isComparable(), !isUsual(change), change.alone,
                          -lineBefore(change.another_room).value_or(0));
    };
    const auto next = std::ranges::min_element(known_, {}, rank);
    // Entries that are up to date sort last, so if the first is one of them, there is nothing to
    // do.
    if (next == known_.end() || next->second.makeup == makeup) return std::nullopt;
    return next->first;
}

// The hospital has really changed: another number of patients would find all of it different, too.
void KnownHours::outdateAllBut(std::uint64_t makeup) {
    for (auto& [change, known] : known_) {
        // The hour itself stays for with, while comparable gives null and next ranks the entry as
        // one that is missing. Rooms and lounges are left alone, since next judges them by their
        // keys.
        if (isUsual(change) && known.makeup != makeup) known.makeup = 0;
    }
}

void KnownHours::keep(const HourChange& change, const hospital::Hour& lived, std::uint64_t makeup) {
    Known& known = known_[change];
    const bool is_first = !known.hour;
    const bool is_new = is_first || !isLuck(*known.hour, lived);
    // The entry being kept may be reset here, too; it gets its new makeup further down, so that
    // has to come later.
    if (is_new && isUsual(change)) outdateAllBut(makeup);
    if (is_new) known.hour = lived;
    // What is learned is renewed even if the rest is luck, because differenceOf divides by it. For
    // a usual hour it must be in place before the comparison below.
    known.hour->learned = lived.learned;
    if (const hospital::Hour* const before = with(change.arrivals)) {
        // Mostly somebody has only learned something: then each new forecast makes the old one surer.
        constexpr double really_new = 7.5, counts = 1. / 3;
        const HourMore last = known.more, now = differenceOf(*before, lived);
        // The percentage decides for all three values. After 6, a forecast of 9 is within 7.5 and
        // moves the gain a third of the way, to 7; a forecast of 15 replaces it at once. A first
        // forecast counts in full, as there is nothing to blend it with.
        const bool is_surer = !is_first && std::abs(now.percent - last.percent) <= really_new;
        const double part = is_surer ? counts : 1;
        known.more = {.percent = std::lerp(last.percent, now.percent, part),
                      .coins = std::lerp(last.coins, now.coins, part),
                      .fewer_deaths = std::lerp(last.fewer_deaths, now.fewer_deaths, part)};
    }
    known.makeup = makeup;
    known.is_asked_for = false;
    keepOnDevice();
}
