/*
 * Forecasts how an hour of the player's hospital goes, as it is or with one thing changed, by
 * living it on copies of the hospital. live drives the work: begins picks the most pressing entry
 * of known_ as trying_, an Outlook lives its hour one or more times, sum_ gathers the results, and
 * keep stores their average and signals found. more reads the gain of a change and also marks it
 * as asked for, which moves it forward in begins. The makeup of the hospital tells whether an
 * entry is up to date. begin has to run first, since it loads the kept hours and registers live
 * with the scheduler.
 */
#include "app/progress/hours_ahead.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/life/on_show.h"
#include "app/progress/hospital_controls.h"
#include "app/progress/sought_patients.h"
#include "app/records/house_rules.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/workplaces.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "framework/serialize.h"
#include "hospital/rooms.h"

namespace {

// Each has its own luck: the average of some is believed.
int livesFor(const HourChange& change, const HourChange& chosen) {
    // The player's present hour gets three lives, because the gains of rooms and research are
    // measured against it. An hour alone gets one, and the rest get two.
    return change == chosen ? 3 : change.alone ? 1 : 2;
}

void apply(const HourChange& change, hospital::Hospital& hospital) {
    // This writes to the hospital passed in, so live hands over a copy. Without another room, or
    // without a row for the research, that part stays as it is.
    if (change.another_room) buildAnother(hospital, change.another_room);
    if (const auto* const reached = ResearchRow::get(change.research))
        hospital.conditions.research[reached->room_type] = reached->id;
}

// So many patients more or fewer are luck.
bool isLuck(double some, double others, double spread) {
    // Random counts scatter by about the square root of their size, so the allowed gap grows with
    // the larger one. With a spread of 2, 100 against 120 is luck, as 20 is below 2 * sqrt(120),
    // about 21.9; 10 against 30 is not, as 20 is above 10.95. The 1 leaves some room when both are
    // near zero.
    return std::abs(some - others) <= spread * std::sqrt(std::max({some, others, 1.}));
}

bool isLuck(const hospital::Hour& before, const hospital::Hour& now) {
    constexpr double of_all = 2, of_few = 4, of_coins = 0.08;
    const auto isSame = [&](const auto& one) {
        // A disease that the earlier hour lacks counts as 0 there. With a spread of 4, up to 16
        // patients with it are still luck, since 4 * sqrt(16) is 16.
        const auto other = before.diseases.find(one.first);
        return isLuck(one.second, other == before.diseases.end() ? 0 : other->second, of_few);
    };
    // Coins are compared in proportion to the earlier hour: after 1000, 1070 is luck and 1100 is
    // news. One failed test is enough to make the whole hour new.
    return isLuck(before.cured, now.cured, of_all) && isLuck(before.deaths, now.deaths, of_few) &&
           std::abs(before.coins - now.coins) <= of_coins * before.coins &&
           std::ranges::all_of(now.diseases, isSame);
}

// In percent, and of deaths.
constexpr double chance = 5, of_few_deaths = 3;

HourMore differenceOf(const hospital::Hour& usual, const hospital::Hour& changed) {
    // A usual value of 0 gives no base for a percentage, so the change counts as 0 instead of
    // dividing by zero.
    const auto percent = [](double before, double now) { return before > 0 ? 100 * (now / before - 1) : 0; };
    const double learned = percent(usual.learned, changed.learned);
    // Losses and gains below 5 percent both become 0: 208 learned against a usual 200 is 4 percent
    // and gives 0, while 220 gives 10. Coins pass the same test but are returned as an amount.
    // Deaths may differ either way: 16 against 2 gives 14, as that is more than 3 * sqrt(16) = 12.
    return {.percent = learned < chance ? 0 : learned,
            .coins = percent(usual.coins, changed.coins) < chance ? 0 : changed.coins - usual.coins,
            .fewer_deaths =
                isLuck(usual.deaths, changed.deaths, of_few_deaths) ? 0 : usual.deaths - changed.deaths};
}

bool isLuck(const HourMore& before, const HourMore& now, const hospital::Hour& usual) {
    // Taking the gain from the usual deaths gives back the deaths of each changed hour, because
    // the square root rule needs counts and not differences.
    return std::abs(before.percent - now.percent) <= chance &&
           std::abs(before.coins - now.coins) <= chance / 100 * usual.coins &&
           isLuck(usual.deaths - before.fewer_deaths, usual.deaths - now.fewer_deaths, of_few_deaths);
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

}  // namespace

void HoursAhead::begin() {
    remember();
    // operator[] adds an empty entry where remember has loaded none and leaves a loaded one alone,
    // so this comes after it. The empty entries are what begins finds to live on a new device.
    for (int choice = 1; choice < HospitalControls::closed; ++choice) {
        known_[{.arrivals = choice}];
        known_[{.arrivals = choice, .alone = true}];
    }
    // While the clock stands still, nobody waits for it.
    living_ = engine::scheduler().everyFrame([this](double seconds) {
        if (seconds > 0) live();
    });
}

void HoursAhead::remember() {
    // A hospital that has begun anew has hours of its own.
    if (app().starts_over) return engine::store().remove(keyOnDevice());
    for (const auto& [place, row] : unserialize(engine::store().text(keyOnDevice()))) {
        // The values fill HourChange by position and must follow the order of its fields.
        const HourChange change{row["arrivals"].whole(), row["room"].whole(), row["research"].whole(),
                                row["alone"].boolean()};
        // Kept as text, the makeup doesn't lose any of its 64 bits; a double is exact only up to
        // 2^53. It stays 0 if the text holds no number.
        std::uint64_t makeup = 0;
        const std::string text = row["makeup"].text();
        std::from_chars(text.data(), text.data() + text.size(), makeup);
        known_[change] = {.hour = hospital::Hour{.cured = row["cured"].number(),
                                                 .deaths = row["deaths"].number(),
                                                 .coins = row["coins"].number(),
                                                 .learned = row["learned"].number(),
                                                 .diseases = read(row["diseases"]),
                                                 .lines = read(row["lines"])},
                          .makeup = makeup,
                          .more = {.percent = row["percent"].number(),
                                   .coins = row["more_coins"].number(),
                                   .fewer_deaths = row["fewer_deaths"].number()}};
    }
}

void HoursAhead::keepOnDevice() const {
    std::vector<Value> rows;
    for (const auto& [change, known] : known_) {
        if (!known.hour) continue;
        const hospital::Hour& hour = *known.hour;
        Value row = {{"arrivals", change.arrivals},
                     {"room", change.another_room},
                     {"research", change.research},
                     {"alone", change.alone},
                     {"makeup", std::to_string(known.makeup)},
                     {"percent", known.more.percent},
                     {"more_coins", known.more.coins},
                     {"fewer_deaths", known.more.fewer_deaths},
                     {"cured", hour.cured},
                     {"deaths", hour.deaths},
                     {"coins", hour.coins},
                     {"learned", hour.learned}};
        // This holds for the plain hour of a number of patients: not alone, no other room, no
        // research. isIdle reads the lines of such an hour, so they must outlast a restart.
        if (change == HourChange{.arrivals = change.arrivals}) {
            row.set("diseases", written(hour.diseases));
            row.set("lines", written(hour.lines));
        }
        rows.push_back(std::move(row));
    }
    engine::store().setText(keyOnDevice(), serialize(Value::list(std::move(rows))));
    engine::store().flushBeside();
}

bool HoursAhead::isPredictable() {
    // There may be no own hospital, so it is tested before its conditions are read. begins
    // dereferences it without a test and relies on live having asked here first.
    const hospital::Hospital* const own = OnShow::getInstance().own();
    constexpr std::array contests = {Busy::emergency, Busy::summer, Busy::stage, Busy::tournament,
                                     Busy::union_quest};
    return own && own->conditions.patients_may_come && !own->conditions.guided &&
           std::ranges::none_of(contests, goesOn);
}

// A closed hospital opens again some day.
int HoursAhead::chosen() {
    const int choice = app().record<HouseRules>().speed_buffer_index;
    return choice < 1 || choice >= HospitalControls::closed ? HospitalControls::normal : choice;
}

HourChange HoursAhead::asChosen(HourChange change) {
    // Keys in known_ hold a real choice. If 0 were left in, the same change would get a second
    // entry and be lived twice.
    if (!change.arrivals) change.arrivals = chosen();
    return change;
}

hospital::Hour HoursAhead::now() const {
    const hospital::Hour* const known = with(chosen());
    const hospital::Hospital* const own = OnShow::getInstance().own();
    if (known && own) return *known;
    // The lower of two lines: 35 cured per level at first, later 100 plus 9 per level. Level 3
    // gives 105, as 127 is more; level 4 gives 136, as 140 is more.
    constexpr double at_first = 35, usual = 100, a_level = 9;
    const double level = own ? own->conditions.level : 1;
    return {.cured = std::min(at_first * level, usual + a_level * level)};
}

const hospital::Hour* HoursAhead::with(int arrivals) const {
    // The pointer leads into known_. begins doesn't erase plain hours, so it stays valid, but keep
    // may overwrite what it points to.
    const auto found = known_.find({.arrivals = arrivals});
    return found == known_.end() || !found->second.hour ? nullptr : &*found->second.hour;
}

std::optional<int> HoursAhead::deathsAlone(int arrivals) const {
    const hospital::Hour* const helped = with(arrivals);
    const auto found = known_.find({.arrivals = arrivals, .alone = true});
    // Both hours are needed. They have separate luck, so the helped one may show more deaths, and
    // then its number is taken: 3.6 helped and 3.1 alone give 4.
    if (!helped || found == known_.end() || !found->second.hour) return std::nullopt;
    // Help never costs a life.
    return static_cast<int>(std::lround(std::max(helped->deaths, found->second.hour->deaths)));
}

// Another room is no help where hardly anybody waits.
bool HoursAhead::isIdle(int room_type) const {
    constexpr double hardly_anybody = 1;
    const hospital::Hour* const usual = with(chosen());
    // While the lines aren't known, no room is dismissed. The same goes for a room type that has
    // no line.
    if (!usual) return false;
    const auto line = usual->lines.find(room_type);
    return line != usual->lines.end() && line->second < hardly_anybody;
}

std::optional<HourMore> HoursAhead::more(HourChange change) {
    if (!OnShow::getInstance().own() || !with(chosen())) return std::nullopt;
    // One reception is as good as another.
    if (change.another_room) change.another_room = servesAs(change.another_room);
    // An empty HourMore is an answer, no gain, while nullopt means that nothing is known yet.
    if (isIdle(change.another_room)) return HourMore();
    Known& changed = known_[asChosen(change)];
    // This is set even when the hour is known: an outdated gain is returned for now, and begins
    // renews it sooner. keep clears the mark.
    changed.is_asked_for = true;
    return changed.hour ? std::optional(changed.more) : std::nullopt;
}

bool HoursAhead::isBusy() const {
    // makeup_ is renewed in begins, so a change in the hospital shows here only after that has run
    // again.
    return isPredictable() && std::ranges::any_of(known_, [this](const auto& one) {
               const bool is_wanted = one.first == asChosen() || one.second.is_asked_for;
               return is_wanted && (!one.second.hour || one.second.makeup != makeup_);
           });
}

bool HoursAhead::knowsAll() const {
    return std::ranges::all_of(known_, [](const auto& one) { return one.second.hour.has_value(); });
}

// What the build menu will tell is known before it opens.
void HoursAhead::lookAtRooms(const hospital::Hospital& own) {
    if (!with(chosen())) return;
    for (const RoomTypeRow& room : RoomTypeRow::all()) {
        // Of the types that serve alike, this leaves the one that servesAs names. more turns its
        // argument into the same type, so both reach one entry.
        const bool is_for_patients =
            room.employs && servesAs(room.id) == room.id && (room.tp == 1 || room.tp == 2);
        if (is_for_patients && room.unlock_lv <= own.conditions.level && !isIdle(room.id))
            known_[asChosen({.another_room = room.id})];
    }
}

// First what the player has, then what somebody has asked for, and what isn't known at all.
bool HoursAhead::begins() {
    const hospital::Hospital& own = *OnShow::getInstance().own();
    // keep stamps the result with this makeup. If the hospital changes while the hour is being
    // lived, the next call finds the entry outdated and has it lived again.
    makeup_ = own.makeup();
    const auto isUsual = [](const HourChange& one) { return !one.another_room && !one.research; };
    // Research is done some day, and lines grow shorter.
    std::erase_if(known_, [&](const auto& one) {
        const auto& [change, known] = one;
        const bool is_over = change.research && known.makeup != makeup_ && !known.is_asked_for;
        return !isUsual(change) && (is_over || change.arrivals != chosen() || isIdle(change.another_room));
    });
    lookAtRooms(own);
    const auto rank = [&](const auto& one) {
        const auto& [change, known] = one;
        // false sorts before true, so outdated entries come first, and among them the player's own
        // hour, then those asked for, those without an hour, and those without a room or research.
        return std::tuple(known.makeup == makeup_, change != asChosen(), !known.is_asked_for,
                          known.hour.has_value(), !isUsual(change));
    };
    const auto next = std::ranges::min_element(known_, {}, rank);
    // If even the first in rank is up to date, all are.
    if (next == known_.end() || next->second.makeup == makeup_) return false;
    // What is only to be found out anew can wait.
    if (knowsAll()) hurries_ = false;
    trying_ = next->first;
    sum_ = {};
    lives_ = 0;
    return true;
}

// What the player reads changes when something has changed in the hospital, and not by luck.
void HoursAhead::keep(const hospital::Hour& lived) {
    Known& known = known_[trying_];
    const bool is_first = !known.hour;
    // The old hour stays when the new one differs by luck alone, so the numbers shown don't
    // flicker. What is learned is taken over each time.
    if (is_first || !isLuck(*known.hour, lived)) known.hour = lived;
    known.hour->learned = lived.learned;
    if (const hospital::Hour* const usual = with(trying_.arrivals)) {
        const HourMore more = differenceOf(*usual, lived);
        if (is_first || !isLuck(known.more, more, *usual)) known.more = more;
    }
    known.makeup = makeup_;
    known.is_asked_for = false;
    keepOnDevice();
    found();
}

void HoursAhead::live() {
    // So little that nobody sees the game stutter.
    constexpr hospital::Step usual = 200, at_first = 400, asked_for = 700, hurried = 2500;
    constexpr int a_second = 60;
    // Resting saves the search for work in each frame; hurry cuts the rest short.
    if (rests_ > 0 && !hurries_) return void(--rests_);
    if (!isPredictable()) {
        // A life broken off is worthless, and so are the earlier ones of this round: with lives_
        // at 0, begins chooses afresh and clears sum_.
        outlook_.reset();
        lives_ = 0;
        rests_ = a_second;
        return;
    }
    if (!outlook_) {
        if (!lives_ && !begins()) {
            hurries_ = false;
            rests_ = a_second;
            return;
        }
        hospital::Hospital present = *OnShow::getInstance().own();
        // The seed is the number of the life, so each change meets the same series of seeds, 0, 1,
        // 2, and differences come less from the dice.
        present.chance = engine::Random(static_cast<std::uint64_t>(lives_));
        apply(trying_, present);
        outlook_.emplace(
            present, HospitalControls::intervalAt(trying_.arrivals),
            hospital::Outlook::Beside{hospital::seconds(SoughtPatients::pause), SoughtPatients::send},
            !trying_.alone);
    }
    outlook_->live(hurries_ ? hurried : isBusy() ? asked_for : knowsAll() ? usual : at_first);
    if (!outlook_->isOver()) return;
    sum_ += outlook_->hour();
    outlook_.reset();
    // The number of lives is asked for anew each time, as the player may choose otherwise
    // meanwhile. The sum is divided by the lives really lived: 90, 100 and 110 cured give 300 / 3
    // = 100.
    if (++lives_ < livesFor(trying_, asChosen())) return;
    sum_ *= 1. / lives_;
    lives_ = 0;
    keep(sum_);
}
