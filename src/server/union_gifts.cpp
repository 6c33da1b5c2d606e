/*
 * Turns what members give to their union into points, lets the union rise by them, and hands out
 * keys and opens the boxes they fit. All state is in the database: contribute is the one way in
 * and books each gift in the purse, with the giver, in the log and in the week. The purse is what
 * mayRise measures and raise spends, and after each change tellPurse shows it to the union. greet
 * and contribute call each other, so a day's greeting has to count as done before it is booked.
 * Keys go their own way: oweKey notes a debt, giveKeys turns it into keys that the player holds,
 * and openBox spends them.
 */
#include "server/union_gifts.h"

#include <algorithm>
#include <string>
#include <vector>

#include "data/draw.h"
#include "data/items.h"
#include "framework/serialize.h"
#include "server/answers.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/prizes.h"
#include "server/quota.h"
#include "server/until_heard.h"
#include "server/why.h"

namespace server {
namespace {

// The log and the weeks are cut to these sizes in contribute, as each gift is booked, so reading
// them needs no limit.
constexpr int seconds_a_week = 7 * seconds_a_day, weeks_shown = 12, lines_kept = 100;
// Boxes and kinds of key count from 1, this array from 0: whoever looks here takes one off, and
// has to be sure of the range before.
constexpr Count keys[union_boxes] = {Count::union_keys_1, Count::union_keys_2, Count::union_keys_3};

// --- Contribution

// What a hundred of each are worth. The medals of a race are those of the whole union.
int worthOf(UnionGift gift) {
    // contribute multiplies first and then divides by 100, dropping the rest: one gem is 10
    // points, one login 20, and 250 medals are 2 points, while 99 medals are none.
    switch (gift) {
        case UnionGift::quest:
            return 100;
        case UnionGift::race:
            return 1;
        case UnionGift::gems:
            return 1000;
        case UnionGift::transfer:
            return 500;
        case UnionGift::login:
            return 2000;
    }
    return 0;
}

// Reads level and purse afresh, so it has to be called after they were written. The action is left
// out unless there is one to name, as when raise says that the level has gone up.
void tellPurse(World& world, UnionId id, const char* action = nullptr) {
    const auto [experience, gems] = purseOf(world, id);
    Value purse = {{"level", summaryOf(world, id)["level"]}, {"cur_exp", experience}, {"cur_gold", gems}};
    if (action) purse.set("action", action);
    tellUnion(world, id, "update_union_resp", {{"union_gongxian", std::move(purse)}});
}

// Weeks begin on Mondays: the first day of 1970 was a Thursday.
constexpr int since_monday = 3 * seconds_a_day;

// What is heard late belongs to the day in which it was done. Whoever is away has won it in a race, which may
// have ended with the week.
std::int64_t weekOf(const Player& player) {
    // For those away, the second before now decides: at Monday 0:00 sharp a race still counts for
    // the week that ended. With the shift of three days, day 3 of 1970, a Sunday, gives 6 / 7 =
    // week 0, and day 4, a Monday, gives 7 / 7 = week 1.
    const std::int64_t day = player.online() ? player.today() : (player.now - 1) / seconds_a_day;
    return (day * seconds_a_day + since_monday) / seconds_a_week;
}

// The union's level is worth some tickets a week.
void giveTickets(const Player& player, int level) {
    const auto& perks = UnionLevelRow::get(level)->perks;
    Value rewarded = Value::table();
    // A perk of 0 is passed over, and a ticket is in the news only if the exchange went through.
    // If nothing is left to tell, no news is sent.
    for (const auto& [ticket, number] : {std::pair{emergency_ticket, perks[2]}, {spin_ticket, perks[4]}}) {
        if (number && exchange(player, {{item(ticket), number}}, Reason::none))
            rewarded.set(std::to_string(ticket), number);
    }
    if (!rewarded.size()) return;
    const Value news = {{"rewarded", serialize(rewarded)}};
    player.send("notice_rewarded", news, untilHeard(player, "notice_rewarded", news));
}

// Runs again and again while somebody plays, so didAgain has to turn down all but the first call.
// It also ends the circle: contribute below greets an online member once more, and that inner call
// must find the deed done.
void greet(const Player& player) {
    const auto home = unionOf(player);
    if (!home || !didAgain(player, Deed::greeted_union, 1)) return;
    // This has to be looked up before contribute, which writes the row for this week. The row
    // belongs to the player and not to the union, so moving to another union within a week brings
    // no second tickets.
    const bool is_first_this_week = !player.database.has(
        "SELECT 1 FROM union_week WHERE player = ? AND week = ?", player.id, weekOf(player));
    if (is_first_this_week) giveTickets(player, home->level);
    contribute(player, UnionGift::login, 1);
}

// Answers with two lists, oldest first: single gifts with their number and points, and the sums of
// the weeks.
void sendLog(Player& player, const Value&) {
    struct Line {
        int gift;
        std::int64_t number, points, time;
    };
    std::vector<Value> lines, weeks;
    for (const Line& line : player.database.all<Line>(
             "SELECT gift, number, points, time FROM union_gift WHERE player = ? ORDER BY time", player.id)) {
        lines.push_back(
            {{"tp", line.gift}, {"num", line.number}, {"exp", line.points}, {"add_time", line.time}});
    }
    struct Week {
        std::int64_t week, points;
    };
    for (const Week& week : player.database.all<Week>(
             "SELECT week, points FROM union_week WHERE player = ? ORDER BY week", player.id)) {
        // Undoes weekOf to get the second at which the week began: week 1 gives 604800 - 259200 =
        // 345600, which is Monday, 5 January 1970.
        const std::int64_t monday = week.week * seconds_a_week - since_monday;
        weeks.emplace_back(std::to_string(monday) + "|" + std::to_string(week.points));
    }
    player.send("get_gongxian_log_resp",
                {{"rt", Value::list(std::move(lines))}, {"ht", Value::list(std::move(weeks))}});
}

// Starts from the members, so those who have left are not listed, though what they gave stays in
// the purse. The left join keeps members who have given nothing yet, at the end of the list. It
// compares the home too, or somebody's gifts to an earlier union would be shown here.
void sendGivers(Player& player, const Value&) {
    const auto home = unionOf(player);
    struct Giver {
        std::string name;
        std::int64_t points, gems;
    };
    std::vector<Value> givers;
    for (const Giver& giver : player.database.all<Giver>(
             "SELECT name, points, gems FROM union_member"
             " JOIN hospital ON hospital.player = union_member.player"
             " LEFT JOIN union_giver ON union_giver.player = union_member.player AND"
             " union_giver.home = union_member.home WHERE union_member.home = ? ORDER BY points DESC",
             home ? home->id : 0))
        givers.push_back({{"name", giver.name}, {"exp", giver.points}, {"gold", giver.gems}});
    player.send("get_gongxian_history_resp", {{"rt", Value::list(std::move(givers))}});
}

// --- Gems, and the next level

void donate(Player& player, const Value& request) {
    constexpr const char *too_few_gems = "-1", *not_now = "-2";
    const auto home = unionOf(player);
    const auto gems = numberIn<std::int64_t>(request["add_gold"], 1, 1'000'000);
    // Reads the purse when it is called and not before, so the answer after a gift already
    // includes that gift.
    const auto answer = [&](const char* result) {
        const auto [experience, donated] = home ? purseOf(player.world, home->id) : UnionPurse{};
        player.send("gongxian_gold_resp", {{"ret", result},
                                           {"cur_gold", std::to_string(donated)},
                                           {"cur_exp", std::to_string(experience)}});
    };
    const auto* const level = home ? UnionLevelRow::get(home->level) : nullptr;
    if (!level || !gems) return answer(not_now);
    // Gems are taken only up to what this level costs: with a price of 500 and 450 in the purse,
    // 50 are accepted and 51 are not. Experience has no such limit.
    if (*gems > level->diamond - purseOf(player.world, home->id).gems) {
        // Somebody was faster.
        refuse(player, Why::has_changed);
        return answer(not_now);
    }
    // The player pays first; only then is the gift booked, so a refused payment leaves the purse
    // as it was.
    if (!exchange(player, {{Count::gems, -*gems}}, Reason::none)) return answer(too_few_gems);
    contribute(player, UnionGift::gems, *gems);
    answer(done);
}

void rise(Player& player, const Value&) {
    // Asked anew at each request: once one member has raised the level, the purse is smaller and
    // the next price applies, so a second request made at the same moment doesn't raise it twice
    // for one price.
    const bool may = mayRise(player) || refuse(player, Why::has_changed);
    // The game counts on from the level that it knows.
    player.send("union_upgrate_resp", {{"ret", may ? done : refused}});
    if (may) raise(player);
}

// --- Keys, and what they open

constexpr const char* key_earned = "get_union_key_reward_resp";

void giveKeys(Player& player, const Value&) {
    // Elsewhere there is no box that they open.
    if (!unionOf(player)) return;
    struct Due {
        int kind, number;
    };
    // Several keys of one kind are handed over together and announced once; the news names the
    // kind, not how many.
    for (const Due& due : player.database.all<Due>(
             "SELECT kind, number FROM union_key WHERE player = ? ORDER BY kind", player.id)) {
        if (!exchange(player, {{keys[due.kind - 1], due.number}}, Reason::none)) continue;
        const Value news = {{"key_item", std::to_string(due.kind)}};
        player.send(key_earned, news, untilHeard(player, key_earned, news));
    }
    // The debts are struck out here, so that asking again brings no further keys.
    player.database.run("DELETE FROM union_key WHERE player = ?", player.id);
}

// Rolls 1 to 100 against the chances of the box's rows. The row is used at once, so the rows of
// each box must have one for any roll. Gear and boosters are drawn a second time, to settle which
// one it is; the other prizes stand for one item each.
Prize drawFrom(const Player& player, int box) {
    const auto rows = inUnionBox(box);
    const auto row = drawRow(rows, player.world.random.between(1, 100), &UnionBoxRow::chance);
    const int number = row->number;
    switch (row->prize) {
        case UnionPrize::orange_gear:
            return {anyGear(player, 4), number};
        case UnionPrize::red_gear:
            return {anyGear(player, 5), number};
        case UnionPrize::small_booster:
            return {anyBooster(player, false), number};
        case UnionPrize::big_booster:
            return {anyBooster(player, true), number};
        default:
            return {itemOf(row->prize), number};
    }
}

void openBox(Player& player, const Value& request) {
    const auto box = numberIn(request["box"], 1, union_boxes);
    if (!box) return player.send("exchange_unionkey_resp", {{"ret", refused}});
    const Prize prize = drawFrom(player, *box);
    // Price and prize go into the same exchange, so the prize is drawn before it is known whether
    // the player has enough keys. If it is refused, the draw is dropped and the answer doesn't
    // tell what it was.
    const bool opened = exchange(
        player, {{keys[*box - 1], -keys_for_union_box}, {item(prize.item), prize.number}}, Reason::none);
    if (!opened) return player.send("exchange_unionkey_resp", {{"ret", refused}});
    player.send("exchange_unionkey_resp",
                {{"ret", done},
                 {"box", std::to_string(*box)},
                 {"item", std::to_string(prize.item)},
                 {"num", std::to_string(prize.number)}},
                untilSeen(player, {prize}));
}

// Whoever joins is greeted at once and needn't wait for the next minute.
void hear(const Player& player, Deed deed, std::int64_t, int) {
    if (deed == Deed::union_joined) greet(player);
    // There is no box any more to which it leads. The key stays.
    if (deed == Deed::union_left) tellNoMore(player, key_earned);
}

// The statements elsewhere insert without naming columns, so their order here matters, and the
// primary keys are what ON CONFLICT relies on. A giver has one row, for one union at a time. Purse
// and givers vanish with the union; log, weeks and owed keys hang on the player alone and outlast
// it.
const Feature feature({
    .name = "union_gifts",
    .tables =
        {"CREATE TABLE union_purse (home INTEGER PRIMARY KEY REFERENCES players_union ON DELETE CASCADE,"
         " experience INTEGER NOT NULL, gems INTEGER NOT NULL);"
         "CREATE TABLE union_giver (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " home INTEGER NOT NULL REFERENCES players_union ON DELETE CASCADE, points INTEGER NOT NULL,"
         " gems INTEGER NOT NULL);"
         "CREATE INDEX union_giver_home ON union_giver (home);"
         "CREATE TABLE union_gift (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " gift INTEGER NOT NULL, number INTEGER NOT NULL, points INTEGER NOT NULL,"
         " time INTEGER NOT NULL);"
         "CREATE INDEX union_gift_player ON union_gift (player, time);"
         "CREATE TABLE union_week (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " week INTEGER NOT NULL, points INTEGER NOT NULL, PRIMARY KEY (player, week)) WITHOUT ROWID;"
         "CREATE TABLE union_key (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " kind INTEGER NOT NULL, number INTEGER NOT NULL, PRIMARY KEY (player, kind)) WITHOUT ROWID"},
    .handlers = {{"gongxian_gold", donate},
                 {"union_upgrate", rise},
                 {"get_gongxian_history", sendGivers},
                 {"get_gongxian_log", sendLog},
                 {"get_union_key_reward", giveKeys},
                 {"exchange_unionkey", openBox}},
    .hears = hear,
    .comes = greet,
    .minute = greet,
});

}  // namespace

// Does nothing for somebody without a union. The number is in the gift's own unit, such as gems or
// medals, and worthOf makes points of it: 40 gems become 400 points and also add 40 to the gems of
// the purse, which other gifts leave alone.
void contribute(const Player& member, UnionGift gift, std::int64_t number) {
    const auto home = unionOf(member);
    if (!home) return;
    // Whoever plays over midnight is greeted before anything else counts for the new week.
    if (member.online()) greet(member);
    const std::int64_t points = number * worthOf(gift) / 100;
    auto& database = member.database;
    const std::int64_t gems = gift == UnionGift::gems ? number : 0;
    exchange(member, {{Count::union_contribution, points}}, Reason::none);
    database.run(
        "INSERT INTO union_purse VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET"
        " experience = experience + ?2, gems = gems + ?3",
        home->id, points, gems);
    // What somebody gave stays with the union; a new one begins at nothing.
    database.run(
        "INSERT INTO union_giver VALUES (?1, ?2, ?3, ?4) ON CONFLICT DO UPDATE SET"
        " points = iif(home = ?2, points, 0) + ?3, gems = iif(home = ?2, gems, 0) + ?4, home = ?2",
        member.id, home->id, points, gems);
    database.run("INSERT INTO union_gift VALUES (?, ?, ?, ?, ?)", member.id, gift, number, points,
                 member.now);
    // Goes by rowid and not by time, as several gifts may fall in the same second. The gift just
    // written is among the newest hundred and stays.
    database.run(
        "DELETE FROM union_gift WHERE player = ?1 AND rowid NOT IN (SELECT rowid FROM union_gift"
        " WHERE player = ?1 ORDER BY rowid DESC LIMIT ?2)",
        member.id, lines_kept);
    const std::int64_t week = weekOf(member);
    database.run("INSERT INTO union_week VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET points = points + ?3",
                 member.id, week, points);
    // The present week counts as one of the twelve: in week 100, those up to 88 go and 89 to 100
    // remain.
    database.run("DELETE FROM union_week WHERE player = ? AND week <= ?", member.id, week - weeks_shown);
    tellPurse(member.world, home->id);
    // This is what the member holds after the exchange above, not what this gift was worth.
    tellUnion(member.world, home->id, "update_union_resp",
              {{"union_attr",
                {{"pid", std::to_string(member.id)},
                 {"uncontribution", held(member, Count::union_contribution)}}}});
}

// The last row is never left.
bool mayRise(const Player& member) {
    // Both prices must be met, and there must be a row to rise to, which raise relies on.
    const auto home = unionOf(member);
    if (!home || !UnionLevelRow::get(home->level + 1)) return false;
    const auto& level = *UnionLevelRow::get(home->level);
    const auto purse = purseOf(member.world, home->id);
    return purse.experience >= level.exp && purse.gems >= level.diamond;
}

// Only to be called when mayRise has said yes, as it looks at neither the purse nor the end of the
// table. Home is a copy with the old level, whose price is paid. What is over stays: from 1200
// experience and 500 gems, a level that costs 1000 and 500 leaves 200 and none.
void raise(const Player& member) {
    const auto home = *unionOf(member);
    const auto& level = *UnionLevelRow::get(home.level);
    const auto& next = *UnionLevelRow::get(home.level + 1);
    auto& world = member.world;
    // What it brings each day, it brings today.
    for (const PlayerId id : membersOf(world, home.id))
        raiseQuota({world, id}, next.perks[0] - level.perks[0]);
    world.database.run("UPDATE players_union SET level = level + 1 WHERE id = ?", home.id);
    world.database.run("UPDATE union_purse SET experience = experience - ?, gems = gems - ? WHERE home = ?",
                       level.exp, level.diamond, home.id);
    tellPurse(world, home.id, "level_up");
}

// A union has no row until its first gift; until then its purse counts as empty.
UnionPurse purseOf(World& world, UnionId id) {
    return world.database.first<UnionPurse>("SELECT experience, gems FROM union_purse WHERE home = ?", id)
        .value_or(UnionPurse{});
}

// One key for each call: owing kind 2 twice leaves one row with the number 2, until giveKeys hands
// them over. The kind must be from 1 to union_boxes, as giveKeys finds the key by it.
void oweKey(const Player& player, int kind) {
    player.database.run(
        "INSERT INTO union_key VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET number = number + 1", player.id,
        kind);
}

}  // namespace server
