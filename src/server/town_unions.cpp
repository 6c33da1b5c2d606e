// The unions that neighbours found, so that nobody is without company: everybody may join them, and they run
// in every race that lacks runners. To all features they are unions like others.
#include <algorithm>
#include <numeric>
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

// Where the neighbours who led one have moved out, it belongs to the players who were in it.
void giveAway(World& world) {
    for (const auto& [number, id] : all(world)) {
        const auto members = membersOf(world, id);
        if (members.empty() || isNeighbour({world, members.front()})) continue;
        world.database.run("DELETE FROM town_union WHERE home = ?", id);
        runForItself(world, id);
        tellWhoLeads({world, members.front()}, true);
    }
}

void settle(World& world) {
    giveAway(world);
    const auto there = all(world);
    for (const Row& row : Row::all()) {
        const auto founders = foundersOf(world, row);
        if (!founders.empty() && !std::ranges::count(there, row.id, &TownUnion::number))
            found(world, row, founders);
    }
}

// --- What they do, once somebody is there to see it

// Somebody is at the door of one of them. Whoever isn't taken in by now may try elsewhere.
void answerApplicant(const Player& player) {
    if (unionOf(player)) return;
    for (const auto& [number, id] : all(player.world)) {
        if (!hasApplied(player, id)) continue;
        if (enter(player, id) == Joining::done) return welcome(player, id);
        forgetApplication(player, id);
        writeOfFate(player, id, UnionFate::refused);
    }
}

void sayGoodbye(const Player& member, UnionId home) {
    writeDown(member, home, Passage::went);
    leave(member);
    tellOfMember(member, home, "quit");
}

bool staysAway(const Player& member) {
    return lastSeen(member) <= member.now - longest_absence;
}

// No neighbour sends anybody away. Else whoever has stopped playing would close the town's unions for good.
bool partFromAbsent(World& world, UnionId home) {
    const auto seen = [&](PlayerId id) { return lastSeen({world, id}); };
    const Player member(world, std::ranges::min(membersOf(world, home), {}, seen));
    if (!staysAway(member)) return false;
    sayGoodbye(member, home);
    writeOfFate(member, home, UnionFate::sent_away);
    return true;
}

// Players come first: in a full union, the neighbour who came last makes room, unless the town can part from
// somebody absent. Whoever leads stays, so that the door does.
void makeRoom(const Player& newcomer) {
    const UnionId home = unionOf(newcomer)->id;
    const auto members = membersOf(newcomer.world, home);
    if (members.size() < most_union_members) return;
    const bool is_of_town = std::ranges::count(all(newcomer.world), home, &TownUnion::id);
    if (is_of_town && partFromAbsent(newcomer.world, home)) return;
    const auto last = std::find_if(members.rbegin(), members.rend() - 1, [&](PlayerId id) {
        return isNeighbour({newcomer.world, id});
    });
    if (last == members.rend() - 1) return;
    sayGoodbye({newcomer.world, *last}, home);
}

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

// The player who led it has gone: the next one does, and neighbours keep no union of players for themselves.
void giveBack(const Player& neighbour, UnionId home) {
    const auto members = membersOf(neighbour.world, home);
    const auto next = std::ranges::find_if(members, [&](PlayerId id) {
        return !isNeighbour({neighbour.world, id});
    });
    if (next == members.end()) return leave(neighbour);
    const Player leader(neighbour.world, *next);
    giveTitle(leader, UnionTitle::leader);
    tellOfMember(leader, home, "transform");
    tellOfMember(neighbour, home, "transform");
    tellWhoLeads(leader, true);
}

void catchUp(World& world) {
    const auto race = presentRace(world);
    const auto of_town = all(world);
    for (const PlayerId id : neighbours(world)) {
        const Player neighbour(world, id);
        const auto home = unionOf(neighbour);
        if (!home) continue;
        const auto own = std::ranges::find(of_town, home->id, &TownUnion::id);
        const Row* const row = own == of_town.end() ? nullptr : Row::get(own->number);
        visit(neighbour, *home);
        // Where the host has ended it early, nobody makes up for the days that are missing.
        const bool runs = race && race->runs && medalsOf(world, home->id);
        if (runs && row) run(neighbour, race->begins, row->quests, *race);
        if (runs && !row) run(neighbour, home->joined, quests_of_a_guest, *race);
        if (row && mayRise(neighbour)) raise(neighbour);
        if (!row && home->title == UnionTitle::leader) giveBack(neighbour, home->id);
    }
    for (const auto& [number, id] : of_town) {
        if (membersOf(world, id).size() >= most_union_members) partFromAbsent(world, id);
    }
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

// --- Unions of players

// All players who were in it have stopped playing.
bool isDeserted(World& world, UnionId home) {
    const auto members = membersOf(world, home);
    const auto isThere = [&](PlayerId id) {
        const Player member(world, id);
        return !isNeighbour(member) && !staysAway(member);
    };
    return !isNeighbour({world, members.front()}) && std::ranges::none_of(members, isThere);
}

// The town hasn't enough of them for everybody who has ever founded one.
bool mayMove(const Player& neighbour) {
    const auto home = unionOf(neighbour);
    return !home || isDeserted(neighbour.world, home->id);
}

void moveOver(const Player& neighbour, UnionId home) {
    if (const auto before = unionOf(neighbour)) sayGoodbye(neighbour, before->id);
    if (enter(neighbour, home) == Joining::done) welcome(neighbour, home);
}

void keepCompany(const Player& somebody) {
    auto& world = somebody.world;
    const auto home = unionOf(somebody);
    if (!home || std::ranges::count(all(world), home->id, &TownUnion::id)) return;
    const auto rules = *rulesOf(world, home->id);
    const auto members = membersOf(world, home->id);
    // The last places are for players.
    const bool has_room = members.size() < most_union_members - company;
    const auto plays = [&](PlayerId id) { return !staysAway({world, id}); };
    if (rules.door != UnionDoor::open || !has_room || std::ranges::count_if(members, plays) >= company)
        return;
    const auto last =
        world.database.first<std::int64_t>("SELECT time FROM town_guest WHERE home = ?", home->id);
    if (world.now < (last ? *last + seconds_a_day : home->joined + seconds_to_first_guest)) return;
    for (const PlayerId id : neighbours(world)) {
        const Player neighbour(world, id);
        if (held(neighbour, Count::level) < rules.fromLevel() || isBanned(neighbour, home->id) ||
            !mayMove(neighbour))
            continue;
        world.database.run("INSERT OR REPLACE INTO town_guest VALUES (?, ?)", home->id, world.now);
        return moveOver(neighbour, home->id);
    }
}

// Whoever has made room for players comes back for a race when those have stopped playing.
void bringBack(World& world, const Row& row, UnionId home) {
    for (const int number : row.members) {
        const auto founder = neighbour(world, number);
        if (!founder || !mayMove({world, *founder})) continue;
        // A place stays open.
        while (membersOf(world, home).size() + 1 >= most_union_members) {
            if (!partFromAbsent(world, home)) return;
        }
        moveOver({world, *founder}, home);
    }
}

void prepareAll(World& world, const Edition&) {
    for (const auto& [number, id] : all(world)) {
        const Row* const row = Row::get(number);
        const auto members = membersOf(world, id);
        if (!row || members.empty()) continue;
        bringBack(world, *row, id);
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
            if (deed == Deed::union_joined) makeRoom(player);
        },
    .comes = look,
    .holds = {{.occasion = Occasion::race, .begins = prepareAll, .ends = finishRace, .counts_first = true}},
    .minute =
        [](const Player& player) {
            answerApplicant(player);
            keepCompany(player);
            sharePatients(player);
            look(player);
        },
    .starts = settle,
});

}  // namespace
}  // namespace server
