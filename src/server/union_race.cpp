/*
 * Runs the race between unions, from the lanes at its start to the prizes after it. start() sorts
 * the unions into lanes, winMedals() adds what members score and notes them as scorers, and
 * finish() fixes the places and copies each player's best result into union_share. While the race
 * runs, presentShare() works out a player's share from the live tables; afterwards it reads that
 * copy. Prizes can be fetched until the next race begins, and payTheRest() then gives out what is
 * left.
 */
#include "server/union_race.h"

#include <algorithm>
#include <array>
#include <ranges>
#include <string>
#include <vector>

#include "data/union_race.h"
#include "data/unions.h"
#include "framework/serialize.h"
#include "server/all_or_nothing.h"
#include "server/answers.h"
#include "server/chat.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/mail.h"
#include "server/neighbours.h"
#include "server/why.h"

namespace server {
namespace {

// The gems of each member, by the place of the union among all of them.
constexpr struct {
    // The rows have to go up by place, as prizeFor() takes the first that fits. The fifth place
    // falls under {6, 12} and brings 12 gems.
    int last_place;
    int gems;
} prizes[] = {{1, 50}, {2, 40}, {3, 30}, {4, 20}, {6, 12}, {10, 6}};
constexpr int last_paid_place = 10;

// --- Who runs against whom

// How strong a union is thought to be that hasn't run yet: so much wins a member who plays every evening.
constexpr int medals_a_member = 2000;

// Unions that did about as well in the last race run against each other. Each of the town's has a lane of its
// own: they run wherever a runner is missing. So has whoever has won nothing in two races, and has perhaps
// stopped playing: nobody runs against them until they are back. One race may fall into the holidays.
void start(World& world, const Edition& race) {
    // Both values are read before either is written, so the old place moves to before. A place of
    // -1 means that the race isn't over.
    world.database.run("UPDATE union_runner SET before = place, place = -1");
    // A new union is judged by its members: 4 of them make 8000. One that raced is judged by its
    // medals; without any, its old value is divided by 100, so 5000 becomes 50 and then 0. The
    // town's unions, and those that have not yet been in a race that ended, keep their value.
    // SQLite needs the WHERE true to tell ON CONFLICT from a join.
    world.database.run(
        "INSERT INTO union_runner (home, begins, medals, lane, last_medals)"
        " SELECT id, ?1, 0, 0, ?2 * (SELECT count(*) FROM union_member WHERE home = id)"
        " FROM players_union WHERE true ON CONFLICT (home) DO UPDATE SET"
        " last_medals = CASE WHEN of_town OR begins IN (0, ?1) THEN last_medals WHEN medals THEN medals"
        "  ELSE last_medals / 100 END, medals = 0, begins = ?1",
        race.begins, medals_a_member);
    // Dividing whole numbers fills one lane after the other: with 8 to a lane, places 0 to 7 get
    // lane 0 and places 8 to 15 get lane 1.
    std::size_t place = 0;
    for (const UnionId home : world.database.all<UnionId>("SELECT home FROM union_runner WHERE NOT of_town "
                                                          "AND last_medals ORDER BY last_medals DESC, home"))
        world.database.run("UPDATE union_runner SET lane = ? WHERE home = ?", place++ / race_lanes, home);
    // By now place is the number of unions sorted above, which is more than any lane they were
    // given. Adding the union's own id gives each of the others a lane that nobody shares.
    world.database.run("UPDATE union_runner SET lane = ? + home WHERE of_town OR NOT last_medals", place);
    for (const UnionId home : world.database.all<UnionId>("SELECT home FROM union_runner"))
        tellOfRace(world, home, {{"action", 2}});
}

// For whoever comes meanwhile: beside other players whose race lacks runners.
int laneWithRoom(World& world, std::int64_t begins) {
    // Takes the highest lane that has room and somebody with medals, now or before; the town's
    // unions aren't counted. If there is none, a new lane is opened behind the last, or lane 1 in
    // an empty table. The outer query is an aggregate and has a row in any case, so the result can
    // be read unchecked.
    return *world.database.first<int>(
        "SELECT coalesce((SELECT lane FROM union_runner WHERE begins = ? AND NOT of_town"
        "  GROUP BY lane HAVING count(*) < ? AND max(last_medals + medals) ORDER BY lane DESC LIMIT 1),"
        "  max(lane) + 1, 1) FROM union_runner",
        begins, race_lanes);
}

// Whoever is founded takes part at once.
void joinRace(World& world, UnionId home) {
    // Between races a union is entered with 0 as the beginning, by which start() knows that its
    // expected strength still holds.
    const auto race = presentRace(world);
    const std::int64_t begins = race && race->runs ? race->begins : 0;
    // Unions that are in already are left as they are, so this may be called again for each member
    // who joins.
    world.database.run(
        "INSERT OR IGNORE INTO union_runner (home, begins, medals, lane, last_medals)"
        " VALUES (?, ?, 0, ?, ?)",
        home, begins, laneWithRoom(world, begins), medals_a_member);
}

void hear(const Player& player, Deed deed, std::int64_t, int) {
    if (deed == Deed::union_joined) joinRace(player.world, unionOf(player)->id);
}

// Whom the members of a union see run, the first in front.
std::vector<UnionId> runnersWith(World& world, UnionId home, std::int64_t begins) {
    // The union's own lane comes first. If it isn't full, unions of the town fill it up, those
    // nearest to the lane's average strength before others: with 5 in a lane of 8, that makes 3
    // guests. Guests are chosen for each view and don't change their lane. The id settles ties, so
    // the order is the same each time.
    return world.database.all<UnionId>(
        "WITH own AS (SELECT home, last_medals, medals FROM union_runner WHERE begins = ?1 AND"
        "  lane = (SELECT lane FROM union_runner WHERE home = ?2)),"
        " guests AS (SELECT home, medals FROM union_runner WHERE begins = ?1 AND of_town AND"
        "  home NOT IN (SELECT home FROM own)"
        "  ORDER BY abs(last_medals - (SELECT avg(last_medals) FROM own)), home"
        "  LIMIT max(0, ?3 - (SELECT count(*) FROM own)))"
        " SELECT home FROM (SELECT home, medals FROM own UNION ALL SELECT home, medals FROM guests)"
        " ORDER BY medals DESC, home",
        begins, home, race_lanes);
}

// All that have won something, the best first. After the race a place stays, whoever has gone since.
struct Placed {
    // Places count from 0 here and in the tables; prizeFor() counts from 1.
    UnionId home;
    std::int64_t medals;
    int place;
};
// While the race runs, the place is worked out from the medals; once finish() has stored one, that
// is used.
std::vector<Placed> ranking(World& world, std::int64_t begins) {
    return world.database.all<Placed>(
        "SELECT home, medals, iif(place < 0, row_number() OVER (ORDER BY medals DESC, home) - 1, place)"
        " FROM union_runner WHERE begins = ? AND medals ORDER BY medals DESC, home",
        begins);
}

// --- What is told of it

Value runnerRecord(World& world, UnionId id) {
    struct Runner {
        std::int64_t medals;
        int before;
    };
    // The union needs a row in union_runner, as the result is read unchecked. The callers take
    // their ids from that table.
    const auto runner =
        *world.database.first<Runner>("SELECT medals, before FROM union_runner WHERE home = ?", id);
    Value record = summaryOf(world, id);
    record.set("medal", std::to_string(runner.medals));
    // A union without a place in the race before has -1, and the field is left out.
    if (runner.before >= 0) record.set("pre_rank", runner.before);
    return record;
}

void sendRace(Player& player, const Value&) {
    const auto home = unionOf(player);
    const auto race = presentRace(player.world);
    // The last test asks whether the union takes part at all: with 0 medals it still does, and the
    // race is shown.
    if (!home || !race || !medalsOf(player.world, home->id)) return player.send("get_union_match_resp");
    std::vector<Value> entries;
    for (const UnionId id : runnersWith(player.world, home->id, race->begins))
        entries.push_back({{"rank", entries.size()}, {"union_info", runnerRecord(player.world, id)}});
    player.send("get_union_match_resp", {{"rt", Value::list(std::move(entries))}});
}

// Expects the place counted from 1. Beyond the last row there is no prize.
int prizeFor(int place) {
    const auto row = std::ranges::find_if(prizes, [&](const auto& one) { return place <= one.last_place; });
    return row == std::end(prizes) ? 0 : row->gems;
}

// Whoever has scored for a union has a share in what it wins, wherever they are now. Of several, it is the
// one that has won most.
struct Share {
    // The fields stand in the order that shareIn() and keptShare() select.
    std::int64_t begins;
    UnionId home;
    int place;  // -1 while it runs
    std::int64_t medals;
    bool paid;

    // Place 0 is the first and brings 50 gems, place 3 is the fourth and brings 20, and place 10
    // brings none.
    int gems() const { return paid || place < 0 ? 0 : prizeFor(place + 1); }
};
std::optional<Share> shareIn(const Player& player, std::int64_t begins) {
    // Worked out from the live tables, so it is never marked as paid. It needs the union still to
    // be there.
    return player.database.first<Share>(
        "SELECT begins, home, place, medals, 0 FROM union_scorer JOIN union_runner USING (home, begins)"
        " WHERE player = ? AND begins = ? ORDER BY medals DESC, home LIMIT 1",
        player.id, begins);
}
// Of a race that is over: it waits until the next one begins.
std::optional<Share> keptShare(const Player& player) {
    return player.database.first<Share>(
        "SELECT begins, home, place, medals, paid FROM union_share WHERE player = ?", player.id);
}
// The kept share may belong to an older race, if the player didn't score in the last one. It is
// then not the present share, and payTheRest() deals with it.
std::optional<Share> presentShare(const Player& player) {
    const auto race = presentRace(player.world);
    if (!race) return {};
    const auto share = race->runs ? shareIn(player, race->begins) : keptShare(player);
    return share && share->begins == race->begins ? share : std::nullopt;
}

void sendRanking(Player& player, const Value&) {
    constexpr std::size_t most = 50;
    const auto race = presentRace(player.world);
    const auto unions = race ? ranking(player.world, race->begins) : std::vector<Placed>();
    std::vector<Value> entries;
    // Only the list is cut off; the whole ranking is kept to find the player's own union further
    // down.
    for (const Placed& one : unions | std::views::take(most))
        entries.push_back({{"rank", one.place}, {"union_info", runnerRecord(player.world, one.home)}});
    Value own = Value::table();
    const auto share = presentShare(player);
    // A share with a place exists once the race is over. While it runs, the place comes from the
    // ranking below.
    if (share && share->place >= 0) {
        own.set("my_rank", share->place);
        // The game divides it among the members.
        const auto members = std::max<std::size_t>(1, membersOf(player.world, share->home).size());
        std::vector<Value> shared;
        // To have the game show 50 gems to each of 12 members, 600 are sent. At least 1 member is
        // assumed, so that a union nobody is left in doesn't turn the prizes into 0.
        for (const auto& prize : prizes) shared.emplace_back(prize.gems * members);
        own.set("reward_list", Value::list(std::move(shared)));
        own.set("active_num", members);
        own.set("reward", share->paid ? 1 : 0);
    } else if (const auto home = unionOf(player)) {
        // Whoever has no share reads the place alone.
        const auto place = std::ranges::find(unions, home->id, &Placed::home);
        if (place != unions.end()) own.set("my_rank", place->place);
    }
    player.send("get_union_rank_resp",
                {{"rt", Value::list(std::move(entries))}, {"my_rank", std::move(own)}});
}

// --- Prizes

void payPlace(Player& player, const Value&) {
    // There are no gems while the race runs, below the last paid place, or after they have been
    // paid, and all three are refused alike.
    const auto share = presentShare(player);
    const int gems = share ? share->gems() : 0;
    if ((!gems && !refuse(player, Why::was_taken_before)) ||
        !exchange(player, {{Count::gems, gems}}, Reason::none))
        return player.send("get_union_rank_reward_resp", {{"ret", refused}});
    // Marked after the exchange has gone through, so a failed one leaves the prize to be fetched.
    player.database.run("UPDATE union_share SET paid = 1 WHERE player = ?", player.id);
    player.send("get_union_rank_reward_resp", {{"ret", done}, {"hg", std::to_string(gems)}});
}

// The two from which a member chooses, the same for all of a union.
std::array<int, 2> choices(UnionId home, std::int64_t begins, int tier) {
    // Nothing is stored: the pair follows from the union, the day of the race and the tier, so
    // each call has to give the same result. Claims hold just 1 or 2, and another formula would
    // change what they mean.
    std::vector<int> rows;
    for (const auto& row : RacePrizeRow::all()) {
        if (row.id / 1000 == tier) rows.push_back(row.id);
    }
    // With union 5, day 100 and tier 2 this is 35 + 300 + 2 = 337. For a tier of 5 rows the first
    // is 337 % 5 = 2. The second lies 1 + 67 % 4 = 4 further on, which wraps round to row 1.
    const auto number = static_cast<std::size_t>(home * 7 + begins / seconds_a_day * 3 + tier);
    const std::size_t first = number % rows.size();
    // The step lies between 1 and one less than the number of rows, so the two always differ. A
    // tier therefore needs at least two rows.
    return {rows[first], rows[(first + 1 + number / rows.size() % (rows.size() - 1)) % rows.size()]};
}

// The choice is 1 or 2, as the game counts, and not the id of the prize.
struct Claim {
    int tier, choice;
};
std::vector<Claim> claimsOf(const Player& player, std::int64_t begins) {
    return player.database.all<Claim>(
        "SELECT tier, choice FROM union_claim WHERE player = ? AND begins = ? ORDER BY tier", player.id,
        begins);
}

void sendRewards(Player& player, const Value&) {
    // The share is there while the race still runs, so these rewards can be fetched as soon as the
    // medals reach a milestone. The gems for the place have to wait for the end.
    const auto won = presentShare(player);
    if (!won) return player.send("get_union_reward_list_resp");
    Value offers = Value::table(), taken = Value::table();
    for (int tier = 1; tier <= milestonesAt(won->medals); ++tier) {
        const auto [one, other] = choices(won->home, won->begins, tier);
        offers.set(tier, Value::list({one, other}));
    }
    for (const auto& [tier, choice] : claimsOf(player, won->begins)) taken.set(tier, choice);
    player.send("get_union_reward_list_resp", {{"rt",
                                                {{"medal", won->medals},
                                                 {"reward_list", std::move(offers)},
                                                 {"reward_record", std::move(taken)}}}});
}

// All that is asked for, or nothing.
std::optional<std::vector<Value>> handOut(const Player& player, const Share& won, const Value& wanted) {
    std::vector<Change> goods;
    std::vector<Value> paid;
    // Every return before commit() gives up the claims entered so far.
    AllOrNothing all(player.world);
    for (const auto& [place, choice] : wanted) {
        // Only milestones that the union has reached can be claimed.
        const auto tier = numberIn(choice["pos"], 1, milestonesAt(won.medals));
        const auto index = numberIn(choice["index"], 1, 2);
        // A claim that exists already inserts nothing, and that ends the whole request. The same
        // happens when a request names one tier twice.
        if (!tier || !index ||
            !player.database.run("INSERT OR IGNORE INTO union_claim VALUES (?, ?, ?, ?)", player.id,
                                 won.begins, *tier, *index))
            return {};
        const auto& row =
            *RacePrizeRow::get(choices(won.home, won.begins, *tier)[static_cast<std::size_t>(*index) - 1]);
        goods.push_back({item(row.reward), row.num});
        paid.push_back({{"id", row.id}, {"item", row.reward}, {"num", row.num}, {"type", row.type}});
    }
    // The goods are handed over together, after all claims have been entered. An empty request
    // counts as a failure.
    if (paid.empty() || !exchange(player, goods, Reason::none)) return {};
    all.commit();
    return paid;
}

void payRewards(Player& player, const Value& request) {
    const auto won = presentShare(player);
    // A missing share and a failed claim end in the same refusal below.
    auto paid = won ? handOut(player, *won, unserialize(request["pos_list"])) : std::nullopt;
    if (!paid) {
        refuse(player, Why::has_changed);
        return player.send("get_union_reward_resp", {{"ret", refused}});
    }
    player.send("get_union_reward_resp", {{"ret", done}, {"reward_list", Value::list(std::move(*paid))}});
}

// --- Once it is over

// Its prizes wait until the next one begins. What is left then is the player's all the same.
void payTheRest(const Player& player) {
    constexpr int about_it = 10106;
    // Called when the player comes, every minute, and from finish(). It does nothing as long as
    // the kept share belongs to the present race.
    const auto share = keptShare(player);
    const auto race = presentRace(player.world);
    if (!share || !race || race->begins == share->begins) return;
    std::vector<Change> left;
    if (const int gems = share->gems()) left.push_back({Count::gems, gems});
    const auto claims = claimsOf(player, share->begins);
    for (int tier = 1; tier <= milestonesAt(share->medals); ++tier) {
        // For a tier nobody has chosen from, the player gets the first of the two prizes.
        if (std::ranges::count(claims, tier, &Claim::tier)) continue;
        const auto& row = *RacePrizeRow::get(choices(share->home, share->begins, tier).front());
        left.push_back({item(row.reward), row.num});
    }
    // If the exchange fails, the share stays, and the next call tries again. With nothing left to
    // give, the old rows are still cleared away.
    if (!left.empty() && !exchange(player, left, Reason::none)) return;
    // Whoever is away for months reads it once.
    if (!left.empty() && !hasUnread(player, about_it)) sendLetter(player, {about_it});
    player.database.run("DELETE FROM union_share WHERE player = ?", player.id);
    // Older claims go too, but those of a race that has begun since are kept.
    player.database.run("DELETE FROM union_claim WHERE player = ? AND begins <= ?", player.id, share->begins);
}

// Its places and shares are kept, also when a union is no more.
void finish(World& world, const Edition& race) {
    // The places have to be stored before the shares are copied further down. Unions without
    // medals aren't in the ranking and keep -1.
    for (const auto& [home, medals, place] : ranking(world, race.begins)) {
        world.database.run("UPDATE union_runner SET place = ? WHERE home = ?", place, home);
        if (place < 3) winCup(world, home, place);
        tellOfRace(world, home, {{"action", 3}, {"rank", place}, {"medal", medals}});
    }
    // A player may have scored for several unions and is still handled once; shareIn() picks the
    // one share that is kept.
    for (const PlayerId id : world.database.all<PlayerId>(
             "SELECT DISTINCT player FROM union_scorer WHERE begins = ?", race.begins)) {
        const Player player(world, id);
        const auto share = shareIn(player, race.begins);
        if (!share || isNeighbour(player)) continue;
        // There is room for one share per player, so the older one is paid out before the next
        // line replaces it.
        payTheRest(player);
        world.database.run("INSERT OR REPLACE INTO union_share VALUES (?, ?, ?, ?, ?, 0)", id, race.begins,
                           share->home, share->place, share->medals);
    }
    // These have no place to be told of, but they still hear that the race is over.
    for (const UnionId home : world.database.all<UnionId>(
             "SELECT home FROM union_runner WHERE begins = ? AND NOT medals", race.begins))
        tellUnion(world, home, "update_quest_data_resp", {{"message", {{"action", 3}}}});
    // This comes last: the entries of scorers and runners go with their union, while the shares
    // copied above don't refer to it.
    closeEmptyUnions(world);
}

// The key of union_claim allows one choice per player, race and tier, which handOut() relies on.
const Feature feature({
    .name = "union_race",
    .tables =
        {"CREATE TABLE union_runner (home INTEGER PRIMARY KEY REFERENCES players_union ON DELETE CASCADE,"
         " begins INTEGER NOT NULL, medals INTEGER NOT NULL, lane INTEGER NOT NULL,"
         " last_medals INTEGER NOT NULL DEFAULT 0, place INTEGER NOT NULL DEFAULT -1,"
         " before INTEGER NOT NULL DEFAULT -1);"
         "CREATE INDEX union_runner_medals ON union_runner (begins, medals);"
         "CREATE TABLE union_share (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " begins INTEGER NOT NULL, home INTEGER NOT NULL, place INTEGER NOT NULL,"
         " medals INTEGER NOT NULL, paid INTEGER NOT NULL);"
         "CREATE TABLE union_claim (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " begins INTEGER NOT NULL, tier INTEGER NOT NULL, choice INTEGER NOT NULL,"
         " PRIMARY KEY (player, begins, tier)) WITHOUT ROWID",
         "ALTER TABLE union_runner ADD COLUMN of_town INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"get_union_match", sendRace},
                 {"get_union_rank", sendRanking},
                 {"get_union_rank_reward", payPlace},
                 {"get_union_reward_list", sendRewards},
                 {"get_union_reward", payRewards}},
    .hears = hear,
    .comes = payTheRest,
    .holds = {{Occasion::race, start, finish}},
    .minute = payTheRest,
});

}  // namespace

// Between races this is the last one, with runs set to false, so that results and prizes can still
// be found. It is empty only if there has been none.
std::optional<Race> presentRace(const World& world) {
    const auto now = world.almanac.running(Occasion::race, world.now);
    const auto race = now ? now : world.almanac.last(Occasion::race, world.now);
    return race ? std::optional(Race{race->begins, race->ends, now.has_value()}) : std::nullopt;
}

// Stricter than presentRace(): the race has to be running and the player's union has to be in it.
// Having 0 medals is enough for that.
std::optional<Race> raceFor(const Player& player) {
    const auto home = unionOf(player);
    const auto race = home ? presentRace(player.world) : std::nullopt;
    return race && race->runs && medalsOf(player.world, home->id) ? race : std::nullopt;
}

// Besides answering, it tells the player why not. It also compares the player's own time with the
// end of the race.
bool mayRace(const Player& player) {
    const auto race = raceFor(player);
    return (race && player.now < race->ends) ||
           refuse(player, unionOf(player) ? Why::race_is_over : Why::is_in_no_union);
}

// Empty means that the union isn't in the present race, which is not the same as 0 medals.
std::optional<std::int64_t> medalsOf(World& world, UnionId id) {
    const auto race = presentRace(world);
    if (!race) return {};
    return world.database.first<std::int64_t>("SELECT medals FROM union_runner WHERE home = ? AND begins = ?",
                                              id, race->begins);
}

// Joining first makes sure that there is a row to change. The strength stays until it is set
// again, as start() doesn't touch it for the town's unions.
void runForTown(World& world, UnionId id, std::int64_t strength) {
    joinRace(world, id);
    world.database.run(
        "UPDATE union_runner SET of_town = 1, last_medals = ?,"
        " lane = (SELECT max(lane) + 1 FROM union_runner) WHERE home = ?",
        strength, id);
}

// The lane stays as it is until the next start() sorts the union among the others.
void runForItself(World& world, UnionId id) {
    world.database.run("UPDATE union_runner SET of_town = 0 WHERE home = ?", id);
}

Prizes prizesFor(const Player& player) {
    const auto share = presentShare(player);
    if (!share) return {};
    const auto taken = static_cast<int>(claimsOf(player, share->begins).size());
    // Counts the milestones reached and not yet claimed: with 5 reached and 2 claimed, 3 are
    // waiting.
    return {.place = share->gems() > 0, .rewards = std::max(0, milestonesAt(share->medals) - taken)};
}

void winMedals(const Player& member, std::int64_t medals) {
    const auto home = unionOf(member);
    const auto race = presentRace(member.world);
    // A race that is over is accepted too, as finish() in union_quests.cpp still counts quests
    // then. Without medals nobody becomes a scorer.
    if (!home || !race || !medals) return;
    // Whoever had perhaps stopped playing is back, and runs beside others again.
    member.database.run(
        "UPDATE union_runner SET lane = ? WHERE home = ? AND begins = ? AND NOT of_town"
        " AND NOT last_medals AND NOT medals",
        laneWithRoom(member.world, race->begins), home->id, race->begins);
    // Comes after the change of lane, which looks for unions that still have no medals.
    member.database.run("UPDATE union_runner SET medals = medals + ? WHERE home = ? AND begins = ?", medals,
                        home->id, race->begins);
    // One row for each player and union: scoring in a later race moves it there, and scoring for
    // another union adds a second.
    member.database.run("INSERT OR REPLACE INTO union_scorer VALUES (?, ?, ?)", member.id, home->id,
                        race->begins);
}

}  // namespace server
