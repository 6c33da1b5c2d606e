/*
 * Keeps running totals for a player, a deed and what it was about, one row for each. did() is the
 * way in: it first ends the runs that the deed breaks, then counts, and last calls the features
 * that listen, so that they find the new numbers already stored. Questions about a single number
 * go through counted(), where a missing row reads as zeros.
 */
#include "server/deeds.h"

#include <algorithm>

#include "server/feature.h"

namespace server {
namespace {

// What ends a run of something else.
constexpr struct {
    Deed deed, ends;
} setbacks[] = {{Deed::died, Deed::cured}, {Deed::left, Deed::cured}, {Deed::sent_away, Deed::cured}};

// Takes the run from every row of the deed, whatever it was about; longest_run stays.
void endRun(const Player& player, Deed deed) {
    player.database.run("UPDATE deed SET run = 0 WHERE player = ? AND deed = ?", player.id, deed);
}

// What is told of an earlier day after something of a later one counts for the later: no day comes again.
void count(const Player& player, Deed deed, std::int64_t times, int what) {
    // The right-hand sides all see the row as it was before. With day 10 and today 3, two more on
    // day 11 give today 2; two more told of day 9 give today 5, and the day stays 10.
    player.database.run(
        "INSERT INTO deed VALUES (?1, ?2, ?3, ?4, ?5, ?4, ?4, ?4, ?4)"
        " ON CONFLICT DO UPDATE SET ever = ever + ?4, today = iif(day >= ?5, today, 0) + ?4,"
        " day = max(day, ?5), best_day = max(best_day, iif(day >= ?5, today, 0) + ?4), run = run + ?4,"
        " longest_run = max(longest_run, run + ?4)",
        player.id, deed, what, times, player.today());
}

struct Counted {
    std::int64_t ever = 0, day = 0, today = 0, best_day = 0, run = 0, longest_run = 0;
};
Counted counted(const Player& player, Deed deed, int what) {
    return player.database
        .first<Counted>(
            "SELECT ever, day, today, best_day, run, longest_run FROM deed"
            " WHERE player = ? AND deed = ? AND what = ?",
            player.id, deed, what)
        .value_or(Counted());
}

// count() inserts nine values without naming columns, so their order here is fixed. Its ON
// CONFLICT relies on the primary key.
const Feature deeds({
    .name = "deeds",
    // What is about something counts twice: for that, and under 0 for all of them. The steps of other
    // features write whole rows: another column would stop an older database.
    .tables = {"CREATE TABLE deed (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " deed INTEGER NOT NULL, what INTEGER NOT NULL, ever INTEGER NOT NULL, day INTEGER NOT NULL,"
               " today INTEGER NOT NULL, best_day INTEGER NOT NULL, run INTEGER NOT NULL,"
               " longest_run INTEGER NOT NULL, PRIMARY KEY (player, deed, what)) WITHOUT ROWID"},
});

}  // namespace

void did(const Player& player, Deed deed, std::int64_t times, int what) {
    if (times <= 0) return;
    // Must come before count(), which moves the day on. Last played on day 10, the run goes on at
    // day 11 (10 < 10 is false) but starts again from 1 at day 12.
    if (deed == Deed::day_played && counted(player, deed, 0).day < player.today() - 1) endRun(player, deed);
    for (const auto& setback : setbacks) {
        if (setback.deed == deed) endRun(player, setback.ends);
    }
    count(player, deed, times, 0);
    if (what) count(player, deed, times, what);
    for (const Feature* feature : allFeatures()) {
        if (feature->parts.hears) feature->parts.hears(player, deed, times, what);
    }
}

// With a limit of 3, the third call still counts, as 2 are stored; the fourth changes nothing.
bool didAgain(const Player& player, Deed deed, std::int64_t most_a_day) {
    if (timesToday(player, deed) >= most_a_day) return false;
    did(player, deed);
    return true;
}

std::int64_t times(const Player& player, Deed deed, int what) {
    return counted(player, deed, what).ever;
}

std::int64_t timesToday(const Player& player, Deed deed, int what) {
    const Counted all = counted(player, deed, what);
    // The stored `today` belongs to the stored day: once that has passed, it says nothing of this
    // one.
    return all.day >= player.today() ? all.today : 0;
}

std::vector<int> subjectsOf(const Player& player, Deed deed) {
    return player.database.all<int>("SELECT what FROM deed WHERE player = ? AND deed = ? AND what > 0",
                                    player.id, deed);
}

std::int64_t timesOnBestDay(const Player& player, Deed deed) {
    return counted(player, deed, 0).best_day;
}

std::int64_t longestRun(const Player& player, Deed deed) {
    return counted(player, deed, 0).longest_run;
}

std::int64_t presentRun(const Player& player, Deed deed) {
    return counted(player, deed, 0).run;
}

bool endsRun(Deed setback, Deed of) {
    return std::ranges::any_of(setbacks,
                               [&](const auto& one) { return one.deed == setback && one.ends == of; });
}

}  // namespace server
