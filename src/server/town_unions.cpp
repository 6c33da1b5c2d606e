// The unions that neighbours found, so that nobody is without company: everybody may join them, and they run
// in every race that lacks runners. To all features they are unions like others.
#include <algorithm>
#include <numeric>
#include <set>
#include <vector>

#include "data/patients.h"
#include "data/town_unions.h"
#include "server/chat.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/neighbours.h"
#include "server/rivals.h"
#include "server/transfers.h"
#include "server/union_applicants.h"
#include "server/union_gifts.h"
#include "server/union_members.h"
#include "server/union_news.h"
#include "server/union_quests.h"
#include "server/union_race.h"
#include "server/union_record.h"
#include "server/welcome.h"

namespace server {
namespace {

using Row = TownUnionRow;

// What a neighbour gives on an open-handed day.
constexpr int gems_a_day = 12;
// A quest scores so much for whoever cures everybody.
constexpr int best_score = 300;
// Whoever founds a union has company, one neighbour a day, until so many play there. They do some quests.
constexpr int company = 5;
constexpr int quests_of_a_guest = 3;
// Nobody is done with one sooner.
constexpr std::int64_t seconds_for_a_quest = 3600;
constexpr std::int64_t seconds_to_first_guest = 300;
// They catch up with the time that has passed no more often.
constexpr int seconds_between_looks = 30;

struct TownUnion {
    int number;  // of its row
    UnionId id;
};
std::vector<TownUnion> all(World& world) {
    return world.database.all<TownUnion>("SELECT number, home FROM town_union ORDER BY number");
}

// Nothing for a union of players.
const Row* rowOf(World& world, UnionId home) {
    const auto number = world.database.first<int>("SELECT number FROM town_union WHERE home = ?", home);
    return number ? Row::get(*number) : nullptr;
}

// --- Founding

std::vector<PlayerId> foundersOf(World& world, const Row& row) {
    std::vector<PlayerId> founders;
    for (const int number : row.members) {
        const auto founder = neighbour(world, number);
        if (founder && !unionOf({world, *founder})) founders.push_back(*founder);
    }
    return founders;
}

std::vector<int> scores(const Player& neighbour, int quests, const Term& race) {
    return reached(neighbour, race, std::vector(static_cast<std::size_t>(std::max(quests, 0)), best_score));
}

// The race knows what its members will win, so that it finds them rivals whom they can beat, and who can beat
// them.
void prepare(World& world, const Row& row, UnionId id) {
    const Term last_race{0, world.now - 4 * seconds_a_day, world.now};
    std::int64_t medals = 0;
    for (const PlayerId member : membersOf(world, id)) {
        const Player neighbour(world, member);
        if (!isNeighbour(neighbour)) continue;
        const auto won = scores(neighbour, row.quests, last_race);
        medals += std::accumulate(won.begin(), won.end(), 0);
    }
    runForTown(world, id, medals);
}

void found(World& world, const Row& row, const std::vector<PlayerId>& founders) {
    const auto id =
        foundUnion({world, founders.front()}, std::string(row.name), row.rules(), row.badge(), row.level);
    // A player was faster.
    if (!id) return;
    for (const PlayerId founder : founders) enter({world, founder}, *id);
    if (founders.size() > 1) giveTitle({world, founders[1]}, UnionTitle::deputy);
    giveNotice({world, founders.front()}, std::string(row.notice));
    world.database.run("INSERT INTO town_union VALUES (?, ?)", row.id, *id);
    prepare(world, row, *id);
}

void settle(World& world) {
    // Where the neighbours who led one have moved out, it belongs to the players who were in it.
    for (const auto& [number, id] : all(world)) {
        const auto members = membersOf(world, id);
        if (members.empty() || isNeighbour({world, members.front()})) continue;
        world.database.run("DELETE FROM town_union WHERE home = ?", id);
        runForItself(world, id);
        tellWhoLeads({world, members.front()}, true);
    }
    const auto there = all(world);
    for (const Row& row : Row::all()) {
        const auto founders = foundersOf(world, row);
        if (!founders.empty() && !std::ranges::count(there, row.id, &TownUnion::number))
            found(world, row, founders);
    }
}

// --- Who belongs where

bool plays(const Player& member) {
    return lastSeen(member) > member.now - longest_absence;
}

// Where somebody plays alone, or nearly so, a neighbour comes each day. The last places are for players.
std::vector<PlayerId> guestsFor(World& world, UnionId home, const std::vector<PlayerId>& members) {
    const auto isHere = [&](PlayerId id) { return world.online.contains(id); };
    const auto isPlaying = [&](PlayerId id) { return plays({world, id}); };
    const auto due = *world.database.first<std::int64_t>(
        "SELECT coalesce(time + ?, founded + ?) FROM players_union LEFT JOIN town_guest ON home = id"
        " WHERE id = ?",
        seconds_a_day, seconds_to_first_guest, home);
    const auto rules = *rulesOf(world, home);
    if (rules.door != UnionDoor::open || world.now < due || std::ranges::none_of(members, isHere)) return {};
    if (members.size() >= most_union_members - company) return {};
    if (std::ranges::count_if(members, isPlaying) >= company) return {};
    for (const PlayerId id : neighbours(world)) {
        const Player guest(world, id);
        if (!unionOf(guest) && held(guest, Count::level) >= rules.fromLevel() && !isBanned(guest, home))
            return {id};
    }
    return {};
}

// Whoever has stopped playing would close the town's unions for good. So they keep a place as long as they
// have used it, but for some days, and for a month at most.
std::int64_t keepsPlaceUntil(const Player& member) {
    constexpr std::int64_t some_days = 2 * seconds_a_day;
    const auto home = unionOf(member);
    const std::int64_t seen = lastSeen(member), used = home ? seen - home->joined : 0;
    return seen + std::clamp(used, some_days, longest_absence);
}

// Players come first: in a full union, the neighbour who came last makes room, unless the town can part from
// somebody absent. Whoever leads stays, so that the door does.
std::optional<PlayerId> whoMakesRoom(World& world, const std::vector<PlayerId>& members, bool is_of_town) {
    if (members.size() < most_union_members) return {};
    const auto until = [&](PlayerId id) { return keepsPlaceUntil({world, id}); };
    const PlayerId absent = std::ranges::min(members, {}, until);
    if (is_of_town && until(absent) <= world.now) return absent;
    const auto last = std::find_if(members.rbegin(), members.rend() - 1, [&](PlayerId id) {
        return isNeighbour({world, id});
    });
    return last == members.rend() - 1 ? std::nullopt : std::optional(*last);
}

// Who belongs to a union: its members, but for those who go, and the neighbours who come. The town's are home
// to those who founded them.
std::vector<PlayerId> belongingTo(World& world, UnionId home) {
    const Row* const row = rowOf(world, home);
    auto members = membersOf(world, home);
    const auto isGuest = [&](PlayerId id) { return isNeighbour({world, id}); };
    const auto hasStopped = [&](PlayerId id) { return !plays({world, id}); };
    // The town hasn't enough of them for everybody who has ever founded one.
    const auto needsNobody = [&](PlayerId id) { return isGuest(id) || hasStopped(id); };
    if (!row && std::ranges::all_of(members, needsNobody)) {
        std::erase_if(members, isGuest);
        return members;
    }
    if (const auto leaves = whoMakesRoom(world, members, row)) std::erase(members, *leaves);
    // A place stays open.
    for (const PlayerId guest : row ? foundersOf(world, *row) : guestsFor(world, home, members)) {
        const auto absent = std::ranges::find_if(members, hasStopped);
        if (members.size() + 1 < most_union_members) {
            members.push_back(guest);
        } else if (absent != members.end()) {
            *absent = guest;
        }
    }
    return members;
}

void arrange(World& world, UnionId home) {
    const auto before = membersOf(world, home), now = belongingTo(world, home);
    for (const PlayerId id : before) {
        if (std::ranges::count(now, id)) continue;
        quitUnion({world, id});
        writeOfFate({world, id}, home, UnionFate::sent_away);
    }
    for (const PlayerId id : now) {
        if (std::ranges::count(before, id) || enter({world, id}, home) != Joining::done) continue;
        welcome({world, id}, home);
        world.database.run("INSERT OR REPLACE INTO town_guest VALUES (?, ?)", home, world.now);
    }
}

// Somebody is at the door of one of the town's. Whoever isn't taken in by now may try elsewhere.
void answerApplicant(const Player& player) {
    if (unionOf(player)) return;
    for (const auto& [number, id] : all(player.world)) {
        if (!hasApplied(player, id)) continue;
        if (enter(player, id) == Joining::done) return welcome(player, id);
        forgetApplication(player, id);
        writeOfFate(player, id, UnionFate::refused);
    }
}

// --- What they do, once somebody is there to see it

void visit(const Player& neighbour, const Union& home) {
    if (!didAgain(neighbour, Deed::greeted_union, 1)) return;
    contribute(neighbour, UnionGift::login, 1);
    const auto* const level = UnionLevelRow::get(home.level);
    const Term today{neighbour.now / seconds_a_day, neighbour.now - seconds_a_day, neighbour.now};
    const auto gems = std::min<std::int64_t>(given(neighbour, today, gems_a_day),
                                             level->diamond - purseOf(neighbour.world, home.id).gems);
    if (gems > 0) contribute(neighbour, UnionGift::gems, gems);
}

// Since then it has run with its union. Whoever comes late does no more than there is time for, and whoever
// comes after the race has no part in it.
void run(const Player& neighbour, std::int64_t since, int quests, const Race& race) {
    const std::int64_t begins = std::max(since, race.begins);
    quests = std::min(quests, static_cast<int>((race.ends - begins) / seconds_for_a_quest));
    if (quests <= 0) return;
    const auto won = scores(neighbour, quests, {race.begins / seconds_a_day, begins, race.ends});
    const auto begun = won.begin() + std::min<std::ptrdiff_t>(runnerOf(neighbour).taken, std::ssize(won));
    const auto still_to_come = std::find(begun, won.end(), 0);
    if (begun != still_to_come) {
        countQuests(neighbour, static_cast<int>(still_to_come - begun),
                    std::accumulate(begun, still_to_come, 0));
        did(neighbour, Deed::union_quest_done, still_to_come - begun);
    }
    // Whoever is done early rests until the next one is due.
    const std::int64_t for_each = (race.ends - begins) / std::ssize(won);
    const bool is_due = neighbour.now - begins >= (still_to_come - won.begin()) * for_each;
    if (still_to_come != won.end() && is_due) showAtWork(neighbour, for_each);
}

void catchUp(World& world) {
    const auto race = presentRace(world);
    std::set<UnionId> homes;
    for (const PlayerId id : neighbours(world)) {
        const Player neighbour(world, id);
        const auto home = unionOf(neighbour);
        if (!home) continue;
        homes.insert(home->id);
        const Row* const row = rowOf(world, home->id);
        visit(neighbour, *home);
        // Where the host has ended it early, nobody makes up for the days that are missing.
        if (race && race->runs && medalsOf(world, home->id))
            run(neighbour, row ? race->begins : home->joined, row ? row->quests : quests_of_a_guest, *race);
        if (row && mayRise(neighbour)) raise(neighbour);
    }
    for (const UnionId home : homes) arrange(world, home);
}

void look(const Player& somebody) {
    if (somebody.database.run("UPDATE town_look SET time = ?1 WHERE time <= ?1 - ?2", somebody.now,
                              seconds_between_looks))
        catchUp(somebody.world);
}

// What they have done since somebody last looked counts.
void finishRace(World& world, const Edition&) {
    catchUp(world);
}

void prepareAll(World& world, const Edition&) {
    for (const auto& [number, id] : all(world)) {
        const Row* const row = Row::get(number);
        const auto members = membersOf(world, id);
        if (!row || members.empty()) continue;
        arrange(world, id);
        prepare(world, *row, id);
        // Nobody listens to what was said a year ago.
        giveNotice({world, members.front()}, std::string(row->notice));
    }
}

// --- Patients whom one passes on to the other

// A few a day, spread over it, whom somebody can cure who is there.
void handOver(const std::vector<PlayerId>& neighbours, const Player& somebody) {
    constexpr std::int64_t a_day = 5;
    std::int64_t due = 1 + somebody.now % seconds_a_day * a_day / seconds_a_day;
    for (const PlayerId id : neighbours) due -= timesToday({somebody.world, id}, Deed::patient_handed_over);
    if (neighbours.empty() || due <= 0) return;
    std::vector<int> kinds;
    for (const OpenPatient& kind : initPatient(static_cast<int>(held(somebody, Count::level)))) {
        if (canCure(somebody, kind.id)) kinds.push_back(kind.id);
    }
    auto& chance = somebody.world.random;
    if (!kinds.empty()) offerPatient({somebody.world, chance.oneOf(neighbours)}, chance.oneOf(kinds));
}

// Players come first: neighbours look at what nobody has wanted for some minutes.
void takePatients(World& world, UnionId home, const std::vector<PlayerId>& neighbours) {
    constexpr std::int64_t patience = 180;
    for (const Offer& offer : offersIn(world, home)) {
        if (offer.time > world.now - patience || isNeighbour({world, offer.sender})) continue;
        const auto taker = std::ranges::find_if(neighbours, [&](PlayerId id) {
            return canCure({world, id}, offer.patient_kind);
        });
        if (taker != neighbours.end()) takeIn({world, *taker}, offer);
    }
}

void sharePatients(const Player& somebody) {
    const auto home = unionOf(somebody);
    if (!home) return;
    std::vector<PlayerId> neighbours = membersOf(somebody.world, home->id);
    std::erase_if(neighbours, [&](PlayerId id) { return !isNeighbour({somebody.world, id}); });
    handOver(neighbours, somebody);
    takePatients(somebody.world, home->id, neighbours);
}

const Feature feature({
    .name = "town_unions",
    .tables = {"CREATE TABLE town_union (number INTEGER PRIMARY KEY,"
               " home INTEGER NOT NULL UNIQUE REFERENCES players_union ON DELETE CASCADE);"
               "CREATE TABLE town_look (time INTEGER NOT NULL);"
               "INSERT INTO town_look VALUES (0)",
               "CREATE TABLE town_guest (home INTEGER PRIMARY KEY REFERENCES players_union ON DELETE CASCADE,"
               " time INTEGER NOT NULL)"},
    .hears =
        [](const Player& player, Deed deed, std::int64_t, int) {
            if (deed == Deed::union_joined && !isNeighbour(player))
                arrange(player.world, unionOf(player)->id);
        },
    .comes = look,
    .holds = {{.occasion = Occasion::race, .begins = prepareAll, .ends = finishRace, .counts_first = true}},
    .minute =
        [](const Player& player) {
            answerApplicant(player);
            look(player);
            if (const auto home = unionOf(player)) arrange(player.world, home->id);
            sharePatients(player);
        },
    .starts = settle,
});

}  // namespace
}  // namespace server
