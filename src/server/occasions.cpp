/*
 * Reads the almanac from a file and tells features when the occasions they hold begin, change or
 * end. Each look takes in a changed file, catches up on time that was missed, notes what has begun
 * and then compares what each feature was last told with what is running now. The tables carry
 * this across restarts: one has the last good file, one what each feature has been told, one the
 * latest edition of each occasion. Catching up and late endings set the world's clock back for a
 * while, so whatever they call must take the time from the world.
 */
#include "server/occasions.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>
#include <string>
#include <system_error>
#include <utility>

#include "engine/files.h"
#include "engine/log.h"
#include "server/feature.h"

namespace server {
namespace {

constexpr std::int64_t seconds_between_looks = 60;

// Offers at most one entry for each occasion, and only if it begins within seven days, the soonest
// first.
void sendNext(Player& player, const Value&) {
    constexpr std::int64_t week = 7 * seconds_a_day;
    std::vector<Value> all;
    for (std::size_t i = 0; i < occasion_names.size(); ++i) {
        const auto next = player.world.almanac.next(static_cast<Occasion>(i), player.now);
        if (next && next->begins - player.now <= week)
            all.push_back({{"name", occasion_names[i]},
                           {"begins", next->begins},
                           {"activity", next->activity},
                           {"num", next->strength}});
    }
    std::ranges::sort(all, {}, [](const Value& one) { return one["begins"].integer(); });
    player.send("whats_next_resp", {{"rs", Value::list(std::move(all))}});
}

const Feature occasions({
    .name = "occasions",
    // The last good file, and what has begun and not been settled.
    .tables =
        {"CREATE TABLE almanac (words TEXT NOT NULL);"
         "CREATE TABLE occasion (feature TEXT NOT NULL, occasion TEXT NOT NULL, begins INTEGER NOT NULL,"
         " ends INTEGER NOT NULL, activity INTEGER NOT NULL, strength INTEGER NOT NULL,"
         " PRIMARY KEY (feature, occasion)) WITHOUT ROWID",
         // The last of each that has begun.
         "CREATE TABLE edition (occasion INTEGER PRIMARY KEY, begins INTEGER NOT NULL, ends INTEGER NOT "
         "NULL)"},
    .handlers = {{"whats_next", sendNext}},
});

// An end of 0 stands for an occasion that has never begun.
struct Begun {
    std::int64_t begins = 0, ends = 0;
    bool operator==(const Begun&) const = default;
};

std::string_view nameOf(const Held& held) {
    return occasion_names[static_cast<std::size_t>(held.occasion)];
}

// What this feature was last told, kept for each feature apart: two that hold the same occasion
// are told independently.
std::optional<Edition> begunOf(World& world, const Feature& feature, const Held& held) {
    return world.database.first<Edition>(
        "SELECT begins, ends, activity, strength FROM occasion WHERE feature = ? AND occasion = ?",
        feature.parts.name, nameOf(held));
}

// It may have been over for days: what is still to be counted counts as of then, in the world of then.
void end(World& world, const Held& held, const Edition& begun) {
    const std::int64_t now = world.now;
    // With an end at 500 and a look at 900, such a feature counts as of 500. The clock is put
    // right again on both ways out, also when the feature throws.
    if (held.counts_first) world.now = std::min(now, begun.ends);
    try {
        held.ends(world, begun);
    } catch (...) {
        world.now = now;
        throw;
    }
    world.now = now;
}

// Two editions with the same begin are the same occasion, even if end, activity or strength
// differ: the feature hears that it moves. With another begin, the old one is ended before the new
// one begins.
void change(World& world, const Feature& feature, const Held& held, const std::optional<Edition>& begun,
            const std::optional<Edition>& on) {
    const bool goes_on = begun && on && begun->begins == on->begins;
    if (begun && !goes_on) {
        world.database.run("DELETE FROM occasion WHERE feature = ? AND occasion = ?", feature.parts.name,
                           nameOf(held));
        if (held.ends) end(world, held, *begun);
    }
    if (!on) return;
    if (goes_on && held.moves) held.moves(world, *on);
    world.database.run("INSERT OR REPLACE INTO occasion VALUES (?, ?, ?, ?, ?, ?)", feature.parts.name,
                       nameOf(held), on->begins, on->ends, on->activity, on->strength);
    if (!goes_on && held.begins) held.begins(world, *on);
}

// An earlier version may have taken a line that this one doesn't: all others still hold.
std::string linesThatHold(const std::string& words) {
    // Each line is tried as an almanac by itself, so one that is refused doesn't take the others
    // with it.
    std::string held;
    std::istringstream lines(words);
    for (std::string line; std::getline(lines, line);) {
        try {
            const Almanac holds{line};
            held += line + "\n";
        } catch (const std::invalid_argument&) {
            continue;
        }
    }
    return held;
}

}  // namespace

Occasions::Occasions(World& world, std::filesystem::path file) : world_(world), file_(std::move(file)) {}

// Does nothing until the time that the last look has set. The file is read before the missed time
// is made up, so that is gone through with the new almanac.
bool Occasions::look() {
    if (world_.now < next_look_) return false;
    bool is_changed = !file_.empty() && readFile();
    // makeUp() takes over the news of a changed file and it is cleared here, so features aren't
    // told twice.
    if (world_.now - next_look_ > seconds_between_looks) makeUp(std::exchange(is_changed, false));
    rememberBegun();
    // The next look is a minute away, or sooner if something begins or ends before that.
    next_look_ = std::min(world_.now + seconds_between_looks, tellFeatures(is_changed));
    return true;
}

// Goes through the missed time from event to event, not minute by minute. If it missed 1000 to
// 5000 and an occasion ran from 2000 to 3000, it stops at 1000, 2000 and 3000. The present itself
// is left to look(), which goes on with the same steps.
void Occasions::makeUp(bool is_changed) {
    // Nobody finds a letter that is older.
    constexpr std::int64_t longest = 60 * seconds_a_day;
    const std::int64_t now = world_.now;
    // Without an earlier look, the time comes from the database; if that has none either, nothing
    // was missed.
    const std::int64_t since =
        next_look_ ? next_look_
                   : world_.database.first<std::int64_t>("SELECT until FROM lived").value_or(now);
    for (std::int64_t then = std::max(since, now - longest); then < now;) {
        world_.now = then;
        rememberBegun();
        then = tellFeatures(std::exchange(is_changed, false));
    }
    world_.now = now;
}

bool Occasions::readFile() {
    std::error_code fault;
    const auto written = std::filesystem::last_write_time(file_, fault);
    // The time is noted before the file is read, so a faulty one is reported once and not tried
    // again until it is written anew.
    const auto before = std::exchange(read_, written);
    if (written == before) return false;
    const auto words = engine::readFile(file_);
    try {
        if (!words) throw std::invalid_argument("it can't be read");
        // On a full disk, that is left of what was written. One for a town without events has a remark.
        if (words->empty()) throw std::invalid_argument("it is empty");
        world_.almanac = Almanac(*words);
        // The fixed rowid keeps a single row: each good file replaces the one before.
        world_.attempt("keeping the almanac", [&] {
            world_.database.run("INSERT OR REPLACE INTO almanac (rowid, words) VALUES (1, ?)", *words);
        });
    } catch (const std::invalid_argument& wrong) {
        engine::logError(file_.filename().string() + ", " + wrong.what());
        world_.attempt("going on with the last almanac", [&] {
            const auto last = world_.database.first<std::string>("SELECT words FROM almanac");
            // A new server has no other one yet.
            world_.almanac = Almanac(linesThatHold(last ? *last : words.value_or("")));
        });
    }
    // The first reading is no change, as there was nothing before it to differ from.
    return before != std::filesystem::file_time_type();
}

// What the table knows is told to the almanac before it is asked what is running. If an occasion
// from 100 to 500 is gone from the almanac at 300, it is kept as 100 to 300. One that simply ran
// out keeps its 500, equals what is known, and isn't written again.
void Occasions::rememberBegun() {
    for (std::size_t i = 0; i < occasion_names.size(); ++i) {
        const auto occasion = static_cast<Occasion>(i);
        const auto known =
            world_.database.first<Begun>("SELECT begins, ends FROM edition WHERE occasion = ?", i);
        if (known) world_.almanac.began(occasion, {known->begins, known->ends});
        const auto on = world_.almanac.running(occasion, world_.now);
        // One that was taken out of the almanac is over: what comes later is another.
        const Begun now = on      ? Begun{on->begins, on->ends}
                          : known ? Begun{known->begins, std::min(known->ends, world_.now)}
                                  : Begun{};
        if (!now.ends || now == known) continue;
        world_.almanac.began(occasion, {now.begins, now.ends});
        world_.attempt("remembering what has begun", [&] {
            world_.database.run("INSERT OR REPLACE INTO edition VALUES (?, ?, ?)", i, now.begins, now.ends);
        });
    }
}

// Returns when something next begins or ends, or INT64_MAX if nothing is ahead. It doesn't wait
// for events but compares the stored state with the almanac, so a change that wasn't stored shows
// up again at the next call.
std::int64_t Occasions::tellFeatures(bool is_changed) {
    std::int64_t next = INT64_MAX;
    std::vector<std::pair<const Feature*, Held>> all;
    for (const Feature* const feature : allFeatures()) {
        for (const Held& held : feature->parts.holds) all.emplace_back(feature, held);
    }
    // Those that count go before all others, whichever feature they belong to; within both groups
    // the order stays.
    std::ranges::stable_partition(all, [](const auto& one) { return one.second.counts_first; });
    for (const auto& [feature, held] : all) {
        const auto begun = begunOf(world_, *feature, held);
        const auto on = world_.almanac.running(held.occasion, world_.now);
        // Compares whole editions, so a new end or strength is enough to call change(), which
        // sorts out what has happened.
        if (begun != on) {
            world_.attempt(
                std::string(feature->parts.name) + ": the " + std::string(nameOf(held)),
                [&, &feature = feature, &held = held] { change(world_, *feature, held, begun, on); });
        } else if (is_changed && !on && held.moves) {
            // The last one may be over for another time than was said: some shops close only days later.
            world_.attempt(std::string(feature->parts.name), [&, &held = held] { held.moves(world_, {}); });
        }
        const auto later = world_.almanac.next(held.occasion, world_.now);
        // The last deeds of some are heard after their end.
        const auto ends = on ? std::max(on->ends, world_.now + 1) : next;
        // An occasion that is still on past its end is looked at again one second later. That
        // keeps the result ahead of now, which the loop in makeUp() needs to get on.
        next = std::min({next, ends, later ? later->begins : next});
    }
    return next;
}

}  // namespace server
