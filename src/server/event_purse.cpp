/*
 * Counts what players collect in the events of the year and turns what is left over into coins.
 * Some kinds live in the player's record or in the stock, the others in the table event_purse;
 * collected() tells which, and collectedBy() and collect() go by it. The table event_begun keeps
 * the start of the event that a player's things belong to. Once timesOf() gives another start,
 * settleAll() empties the purse, forgets the goods taken and lets payOut() send a letter. That is
 * why collect() and countTaken() call begin() before they write: else old leftovers would count
 * for the new event.
 */
#include "server/event_purse.h"

#include <numeric>
#include <string>
#include <utility>

#include "data/items.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/mail.h"
#include "server/seasons.h"
#include "server/stock.h"

namespace server {
namespace {

// What the record and the stock don't count has a number of its own here.
constexpr int kinds_a_season = 10;
// Season and kind share one number: season 3 with kind 2 makes 32, and tell() takes it apart
// again. A kind must stay below 10, or it runs into the next season. The numbers are stored, so
// the factor and the values of Season can't change without moving the rows.
constexpr int numberOf(Season season, std::size_t kind) {
    return static_cast<int>(season) * kinds_a_season + static_cast<int>(kind);
}

std::int64_t inPurse(const Player& player, int thing) {
    return player.database
        .first<std::int64_t>("SELECT number FROM event_purse WHERE player = ? AND thing = ?", player.id,
                             thing)
        .value_or(0);
}

// Summer's points travel with its run.
void tell(const Player& player, int thing, std::int64_t number) {
    if (Season{thing / kinds_a_season} != Season::easter) return;
    // Kinds count from 0, the colours that the game knows from 1.
    const int colour = thing % kinds_a_season + 1;
    player.send("update_egg_resp",
                {{"egg_type", std::to_string(colour)}, {"egg_num", std::to_string(number)}});
}

bool give(const Player& player, int thing, std::int64_t by) {
    const std::int64_t number = inPurse(player, thing) + by;
    // With too little in the purse nothing is written, and false makes exchange() take back the
    // rest as well.
    if (number < 0) return false;
    player.database.run("INSERT OR REPLACE INTO event_purse VALUES (?, ?, ?)", player.id, thing, number);
    tell(player, thing, number);
    return true;
}

// --- The end

struct Begun {
    int season;
    std::int64_t begins;
};

// What was taken of limited goods is forgotten, too: the next event has them anew.
void settle(const Player& player, Season season) {
    const EventCurrency currency = currencyOf(season);
    // Read before exchange() takes it all away: the sum is still needed for the letter.
    const Collected left = collectedBy(player, season);
    std::vector<Change> changes;
    for (std::size_t kind = 0; kind < currency.kinds; ++kind) {
        if (left[kind]) changes.push_back({collected(season, kind), -left[kind]});
    }
    // These are counted in the record, where deleting from event_taken doesn't reach them.
    if (const auto cards = held(player, Count::revive_cards_bought); season == Season::easter && cards)
        changes.push_back({Count::revive_cards_bought, -cards});
    exchange(player, changes, Reason::none);
    player.database.run("DELETE FROM event_taken WHERE player = ? AND season = ?", player.id, season);
    player.database.run("DELETE FROM event_begun WHERE player = ? AND season = ?", player.id, season);
    payOut(player, season, std::accumulate(left.begin(), left.end(), std::int64_t{0}));
}

// An event of last year may be over although this year's runs.
void settleAll(const Player& player) {
    for (const auto& [season, begins] :
         player.database.all<Begun>("SELECT season, begins FROM event_begun WHERE player = ?", player.id)) {
        if (timesOf(player.world, Season{season}).begins != begins) settle(player, Season{season});
    }
}

void begin(const Player& player, Season season) {
    // First the old, then the new: the row written below replaces the old start, by which
    // settleAll() sees that an event is over.
    settleAll(player);
    player.database.run("INSERT OR REPLACE INTO event_begun VALUES (?, ?, ?)", player.id, season,
                        timesOf(player.world, season).begins);
}

// Settling when a game comes and again while it plays means that the end of an event needs no
// request from the player.
const Feature event_purse({
    .name = "event_purse",
    .tables =
        {"CREATE TABLE event_purse (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " thing INTEGER NOT NULL, number INTEGER NOT NULL, PRIMARY KEY (player, thing)) WITHOUT ROWID;"
         "CREATE TABLE event_begun (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " season INTEGER NOT NULL, begins INTEGER NOT NULL, PRIMARY KEY (player, season)) WITHOUT ROWID;"
         "CREATE TABLE event_taken (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " season INTEGER NOT NULL, good INTEGER NOT NULL, number INTEGER NOT NULL,"
         " PRIMARY KEY (player, season, good)) WITHOUT ROWID"},
    .gives = {{GoodKind::collected, give}},
    .comes = settleAll,
    .minute = settleAll,
});

}  // namespace

Good collected(Season season, std::size_t kind) {
    switch (season) {
        case Season::mid_autumn:
            return Count::moon_cakes;
        case Season::party:
            return Count::party_score;
        case Season::christmas:
            return item(christmas_sock);
        default:
            return {GoodKind::collected, numberOf(season, kind)};
    }
}

Collected collectedBy(const Player& player, Season season) {
    // Kinds that the season doesn't have stay 0, so the whole of it can be summed up or listed.
    Collected all{};
    for (std::size_t kind = 0; kind < currencyOf(season).kinds; ++kind) {
        const Good thing = collected(season, kind);
        all[kind] = thing.kind == GoodKind::count   ? held(player, Count{thing.id})
                    : thing.kind == GoodKind::stock ? inStock(player, thing.id)
                                                    : inPurse(player, thing.id);
    }
    return all;
}

bool collect(const Player& player, Season season, std::int64_t number, std::size_t kind) {
    if (phaseOf(player.world, season) == SeasonPhase::closed) return false;
    begin(player, season);
    return exchange(player, {{collected(season, kind), number}}, Reason::none);
}

void payOut(const Player& player, Season season, std::int64_t number) {
    constexpr int event_over = 10104;
    // With 30 left, 2 coins for each and level 10, 600 coins come. Where the product is 0, no
    // letter is sent.
    const auto coins = number * currencyOf(season).coins * held(player, Count::level);
    if (coins) sendLetter(player, {event_over, money_item, static_cast<int>(coins)});
}

std::int64_t timesTaken(const Player& player, const EventGood& good) {
    return player.database
        .first<std::int64_t>("SELECT number FROM event_taken WHERE player = ? AND season = ? AND good = ?",
                             player.id, good.season, good.number)
        .value_or(0);
}

void countTaken(const Player& player, const EventGood& good) {
    begin(player, good.season);
    // The first time makes a row with 1, later ones add to it; begin() has already removed the
    // rows of an event that is over.
    player.database.run(
        "INSERT INTO event_taken VALUES (?, ?, ?, 1) ON CONFLICT DO UPDATE SET number = number + 1",
        player.id, good.season, good.number);
}

}  // namespace server
