// Films that pay tickets or gems, and the shop that takes the tickets. The game shows a film; how long that
// took, and how many of them there were today, is known here.
#include "data/films.h"

#include <algorithm>
#include <string>
#include <utility>

#include "data/staff.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/staff.h"
#include "server/why.h"

namespace server {
namespace {

// Only 1 and 2 name a film. A "pos" of 0 or 3, or none at all, gives nothing, so the cast never
// makes a Film with another number.
std::optional<Film> filmIn(const Value& request) {
    const auto number = numberIn(request["pos"], 1, 2);
    return number ? std::optional(Film{*number}) : std::nullopt;
}

// The game gets the number of a film as text, not as a number.
Value numberOf(Film film) {
    return std::to_string(static_cast<int>(film));
}

// The film is the subject of the deed, so each of the two has a count and a daily limit of its
// own.
std::int64_t watchedToday(const Player& player, Film film) {
    return timesToday(player, Deed::video_watched, static_cast<int>(film));
}

// --- A film, and its reward, which waits until the player takes it.

constexpr std::int64_t none = 0;

// After a lost connection its start is heard together with its end. But none has begun before the last one
// was over.
void begin(Player& player, const Value&) {
    // A bare column name in the update means the row that is already there, so `over` is the end
    // of the last film. With `over` at 500 and a start heard for 480, the film counts as begun at
    // 500. A player's first row gets `over` 0 by default.
    player.database.run(
        "INSERT INTO film (player, began) VALUES (?1, ?2) ON CONFLICT DO UPDATE SET began = max(?2, over)",
        player.id, player.done);
}

// Each counts once, and only if there was the time to see it. Both sides reckon in whole seconds.
bool hasSeen(const Player& player) {
    // The start has to be read before the update below wipes it.
    const auto began =
        player.database.first<std::int64_t>("SELECT began FROM film WHERE player = ?", player.id);
    // Whatever the outcome, this start is used up: a second claim finds `none` and fails until
    // begin is called again. The time now becomes the earliest start of the next film.
    player.database.run("UPDATE film SET began = ?, over = ? WHERE player = ?", none, player.now, player.id);
    // Without the test for `none`, a missing start would count as time 0 and any film as long
    // enough. Cutting both times to whole seconds can lose almost one: if a film took 30 seconds,
    // a difference of 29 would pass and 28 would not.
    return began.value_or(none) != none && player.now - *began >= film_seconds - 1;
}

// The table's key is player and film, so one reward of each film can wait. While it does, the
// insert is ignored, changes no row and gives false.
bool keepReward(const Player& player, Film film) {
    return player.database.run("INSERT OR IGNORE INTO film_reward VALUES (?, ?)", player.id,
                               static_cast<int>(film)) > 0;
}

// The order of the tests matters. hasSeen comes first, so the start is used up even when the film
// is unknown or the day's limit is reached. keepReward comes last because it writes, and may do so
// only when all else holds.
void prepare(Player& player, const Value& request) {
    const auto film = filmIn(request);
    // A refusal has no `ret`.
    if (!hasSeen(player) || !film || watchedToday(player, *film) >= filmsADay(*film) ||
        !keepReward(player, *film))
        return player.send("resp_ad_prepare_reward");
    // The film counts for today from here on, not from when pay hands out the reward, so a reward
    // left waiting has already used its place.
    did(player, Deed::video_watched, 1, static_cast<int>(*film));
    player.send("resp_ad_prepare_reward", {{"pos", numberOf(*film)}, {"ret", "1"}, {"num", "1"}});
}

void pay(Player& player, const Value& request) {
    const auto film = filmIn(request);
    // Deleting the waiting reward is itself the test for it: if no row goes, there is nothing to
    // pay. A repeated request therefore gets the refusal, which again has no `ret`.
    if (!film || !player.database.run("DELETE FROM film_reward WHERE player = ? AND film = ?", player.id,
                                      static_cast<int>(*film)))
        return player.send("resp_ad_gain_reward");
    exchange(player, {{item(paidBy(*film)), 1}}, Reason::video_watched);
    player.send("resp_ad_gain_reward", {{"pos", numberOf(*film)}, {"ret", "1"}});
}

// --- The shop

int takenToday(const Player& player, int good) {
    // There is one row for each good, with the day of its last sale. A row from an earlier day
    // doesn't match and counts as 0, so nothing has to be cleared at midnight.
    return player.database
        .first<int>("SELECT number FROM film_good WHERE player = ? AND good = ? AND day = ?", player.id, good,
                    player.today())
        .value_or(0);
}

// A good that is an employee can be had once. For others `max_all` limits only what is kept as a
// count, and 0 means no limit: with 5, whoever holds 4 may take one more, whoever holds 5 may not.
bool mayHold(const Player& player, const FilmShopRow& good) {
    if (EmployeeRow::get(good.item)) return !employs(player, good.item);
    const Good thing = item(good.item);
    return !good.max_all || thing.kind != GoodKind::count || held(player, Count{thing.id}) < good.max_all;
}

void sell(Player& player, const Value& request) {
    constexpr const char *done = "0", *not_possible = "1", *no_more_today = "6";
    const auto answerNo = [&](const char* why) {
        player.send("resp_ad_to_sundry", {{"ret", why}, {"id", request["id"].whole()}});
    };
    // The search covers only the goods for the player's level, so an id outside them is answered
    // like one that doesn't exist. The list holds pointers, hence the double dereference below.
    const auto goods = adGoodsFor(static_cast<int>(held(player, Count::level)));
    const auto found = std::ranges::find(goods, request["id"].whole(), &FilmShopRow::id);
    if (found == goods.end() || !mayHold(player, **found)) return answerNo(not_possible);
    const FilmShopRow& good = **found;
    const int taken = takenToday(player, good.id);
    if (taken >= good.daily_num) {
        refuse(player, Why::enough_today);
        return answerNo(no_more_today);
    }
    const Good thing = isDevice(good) ? device(good.item) : item(good.item);
    // Price and good go through one exchange. If it fails, neither the deed nor the day's count is
    // written.
    if (!exchange(player, {{Count::ad_tickets, -good.price}, {thing, 1}}, Reason::none))
        return answerNo(not_possible);
    if (isDevice(good)) did(player, Deed::device_bought);
    // This replaces the good's row from whatever day it was: after 3 sold yesterday, `taken` is 0
    // and the row now says today and 1.
    player.database.run("INSERT OR REPLACE INTO film_good VALUES (?, ?, ?, ?)", player.id, good.id,
                        player.today(), taken + 1);
    player.send("resp_ad_to_sundry", {{"ret", done}, {"id", good.id}, {"daily_num", taken + 1}});
}

// --- For a game that begins to play: first what waits, then the day's counts, which have it already.

void tellAll(Player& player, const Value&) {
    // The same message as from prepare, once for each reward still waiting. The rows stay until
    // pay deletes them, so every new start of the game hears of them again.
    for (const int film :
         player.database.all<int>("SELECT film FROM film_reward WHERE player = ?", player.id))
        player.send("resp_ad_prepare_reward", {{"pos", std::to_string(film)}, {"ret", "1"}, {"num", "1"}});
    struct Taken {
        int good, number;
    };
    // Good by good, how many were taken today, sent as serialized text. Goods without a sale today
    // are left out.
    Value taken = Value::table();
    for (const auto& [good, number] : player.database.all<Taken>(
             "SELECT good, number FROM film_good WHERE player = ? AND day = ?", player.id, player.today()))
        taken.set(std::to_string(good), number);
    player.send("resp_ad_sundry_info", {{"possundry", std::to_string(watchedToday(player, Film::tickets))},
                                        {"posdiamond", std::to_string(watchedToday(player, Film::gems))},
                                        {"daily_lst", serialize(taken)}});
}

// The second entry adds `over` to the table that the first one creates. Rows that are there
// already get 0, which leaves the start in begin as it was heard.
const Feature films({
    .name = "films",
    .tables = {"CREATE TABLE film (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " began INTEGER NOT NULL);"
               "CREATE TABLE film_reward (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " film INTEGER NOT NULL, PRIMARY KEY (player, film)) WITHOUT ROWID;"
               "CREATE TABLE film_good (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " good INTEGER NOT NULL, day INTEGER NOT NULL, number INTEGER NOT NULL,"
               " PRIMARY KEY (player, good)) WITHOUT ROWID",
               "ALTER TABLE film ADD COLUMN over INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"get_ad", begin},
                 {"ad_prepare_reward", prepare},
                 {"ad_gain_reward", pay},
                 {"ad_to_sundry", sell},
                 {"ad_sundry_info", tellAll}},
});

}  // namespace
}  // namespace server
