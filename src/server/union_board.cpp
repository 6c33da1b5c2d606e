#include "server/union_board.h"

#include <algorithm>
#include <set>
#include <utility>
#include <vector>

#include "data/patients.h"
#include "data/union_race.h"
#include "data/unions.h"
#include "framework/serialize.h"
#include "server/answers.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/neighbours.h"
#include "server/why.h"

namespace server {
namespace {

using Task = UnionQuestRow;

constexpr int places = 12, seconds_of_rest = 1800;
// What nobody has wanted for so long makes room: each evening there is something to choose from.
constexpr int seconds_of_patience = 43200;

bool isSuper(const Task& task) {
    return task.kind() == UnionQuestKind::super_cure || task.kind() == UnionQuestKind::super_affix;
}

// Those that hang there may be taken as well.
bool hasRoomForSuper(World& world, UnionId home) {
    const auto hanging = world.database.all<int>("SELECT task FROM union_slot WHERE home = ?", home);
    const auto taken_soon = std::ranges::count_if(hanging, [](int id) {
        const Task* const task = Task::get(id);
        return task && isSuper(*task);
    });
    return superQuestsOf(world, home) + taken_soon < super_quests_a_race;
}

const Task& drawTask(const Player& player) {
    const auto level = held(player, Count::level);
    const bool may_be_super = hasRoomForSuper(player.world, unionOf(player)->id);
    // A kind first: of some there are many more rows than of others.
    const auto fits = [&](const Task& task) {
        return task.level <= level && (may_be_super || !isSuper(task));
    };
    std::set<int> kinds;
    for (const Task& task : Task::all()) {
        if (fits(task)) kinds.insert(task.type);
    }
    const int kind = player.world.random.oneOf(std::vector(kinds.begin(), kinds.end()));
    std::vector<const Task*> rows;
    for (const Task& task : Task::all()) {
        if (task.type == kind && fits(task)) rows.push_back(&task);
    }
    // Old diseases pay least: the newer half of what a level has opened is on the board.
    return *rows[static_cast<std::size_t>(
        player.world.random.between(static_cast<int>(rows.size()) / 2, static_cast<int>(rows.size()) - 1))];
}

std::string drawTraits(const Player& player, const Task& task) {
    if (task.kind() != UnionQuestKind::super_affix) return {};
    constexpr std::size_t number = 3;
    // Whoever loses patience so fast is gone before there is time for so many.
    constexpr int irritable = 1005;
    std::vector<int> ids;
    for (const auto& row : AffixRow::all())
        if (row.id != irritable) ids.push_back(row.id);
    std::vector<Value> traits;
    while (traits.size() < number && !ids.empty()) {
        const int drawn = player.world.random.oneOf(ids);
        std::erase(ids, drawn);
        traits.emplace_back(drawn);
    }
    return serialize(Value::list(std::move(traits)));
}

// --- The places

// For one of the members, so that everybody finds something. Neighbours don't look there.
void fill(const Player& player, UnionId home, int place, std::int64_t opens) {
    std::vector<PlayerId> people = membersOf(player.world, home);
    std::erase_if(people, [&](PlayerId id) { return isNeighbour({player.world, id}); });
    const BoardQuest quest = drawQuest({player.world, player.world.random.oneOf(people)});
    player.database.run("INSERT OR REPLACE INTO union_slot VALUES (?, ?, ?, ?, ?)", home, place, quest.task,
                        quest.traits, opens);
}

// Nothing where only a newer game knows what it asks for.
std::optional<BoardQuest> hangingAt(const Player& player, UnionId home, int place) {
    const auto quest = player.database.first<BoardQuest>(
        "SELECT place, task, traits, opens FROM union_slot WHERE home = ? AND place = ?", home, place);
    return quest && Task::get(quest->task) ? quest : std::nullopt;
}

// At the place that a request names, whether it can be taken yet or not.
std::optional<BoardQuest> requested(const Player& player, const Value& place) {
    const auto number = numberIn(place, 1, places);
    return number && raceFor(player) ? hangingAt(player, unionOf(player)->id, *number) : std::nullopt;
}

Value describe(const Player& player, const BoardQuest& quest) {
    Value record = {{"pos", quest.place},
                    {"id", quest.task},
                    {"is_active", quest.opens <= player.now},
                    {"active_time", quest.opens}};
    if (!quest.traits.empty()) record.set("s_data", unserialize(quest.traits));
    return record;
}

void tellPlace(const Player& player, UnionId home, int place) {
    tellUnion(player.world, home, "update_quest_data_resp",
              {{"quest_info", describe(player, *hangingAt(player, home, place))},
               {"pid", std::to_string(player.id)}});
}

void replace(const Player& player, UnionId home, int place) {
    fill(player, home, place, player.now + seconds_of_rest);
    tellPlace(player, home, place);
}

void countSuper(const Player& player, UnionId home, int by) {
    player.database.run(
        "INSERT INTO union_super VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET"
        " number = max(0, iif(begins = ?2, number, 0) + ?3), begins = ?2",
        home, raceFor(player)->begins, by);
    tellUnion(player.world, home, "update_union_resp",
              {{"union_attr", {{"super_num", superQuestsOf(player.world, home)}}}});
}

// --- What the members do there

void sendBoard(Player& player, const Value&) {
    if (!raceFor(player)) return player.send("get_union_quest_resp");
    const UnionId home = unionOf(player)->id;
    Value board = Value::table();
    for (int place = 1; place <= places; ++place) {
        const auto quest = hangingAt(player, home, place);
        const bool is_old = quest && quest->opens <= player.now - seconds_of_patience;
        if (!quest || is_old) fill(player, home, place, player.now);
        // Others may be looking at it.
        if (is_old) tellPlace(player, home, place);
        board.set(std::to_string(place), serialize(describe(player, *hangingAt(player, home, place))));
    }
    player.send("get_union_quest_resp", {{"rt", {{"quest_list", std::move(board)}}}});
}

void endRest(Player& player, const Value& request) {
    const auto quest = requested(player, request["pos"]);
    const auto left = static_cast<int>(quest ? quest->opens - player.now : 0);
    const bool may = mayRace(player) && (left > 0 || refuse(player, Why::has_changed)) &&
                     exchange(player, {{Count::gems, -openPlacePrice(left)}}, Reason::none);
    if (may) {
        const UnionId home = unionOf(player)->id;
        player.database.run("UPDATE union_slot SET opens = ? WHERE home = ? AND place = ?", player.now, home,
                            quest->place);
        tellPlace(player, home, quest->place);
    }
    player.send("kill_quest_cd_resp", {{"ret", may ? done : refused}});
}

void throwAway(Player& player, const Value& request) {
    const auto quest = questAt(player, request["pos"]);
    const auto home = unionLedBy(player);
    // While the player was being asked, another may have come: somebody may have paid for it. An older game
    // doesn't say which one is meant.
    const Value& meant = request["q_id"];
    const bool is_there = quest && (!meant.exists() || meant.whole() == quest->task);
    const bool may = mayRace(player) && home && (is_there || refuse(player, Why::has_changed));
    if (may) replace(player, home->id, quest->place);
    player.send("remove_union_quest_resp", {{"ret", may ? done : refused}});
}

void clear(World& world, const Edition&) {
    world.database.run("DELETE FROM union_slot");
}

const Feature feature({
    // The databases know its tables as those of union_quests.
    .name = "union_board",
    .handlers = {{"get_union_quest", sendBoard},
                 {"kill_quest_cd", endRest},
                 {"remove_union_quest", throwAway}},
    .holds = {{.occasion = Occasion::race, .begins = clear}},
});

}  // namespace

std::optional<BoardQuest> questAt(const Player& player, const Value& place) {
    const auto quest = requested(player, place);
    return quest && quest->opens <= player.now ? quest : std::nullopt;
}

void takeDown(const Player& player, const BoardQuest& quest) {
    const UnionId home = unionOf(player)->id;
    if (isSuper(*Task::get(quest.task))) countSuper(player, home, 1);
    replace(player, home, quest.place);
}

void putBack(const Player& player, const BoardQuest& quest, std::int64_t taken) {
    constexpr int seconds_to_think = 600;
    if (!raceFor(player) || player.now > taken + seconds_to_think) return;
    const UnionId home = unionOf(player)->id;
    // Somebody may have paid for the next one there.
    const auto place = player.database.first<int>(
        "SELECT place FROM union_slot WHERE home = ? AND opens = ? LIMIT 1", home, taken + seconds_of_rest);
    if (!place) return;
    player.database.run("INSERT OR REPLACE INTO union_slot VALUES (?, ?, ?, ?, ?)", home, *place, quest.task,
                        quest.traits, player.now);
    if (isSuper(*Task::get(quest.task))) countSuper(player, home, -1);
    tellPlace(player, home, *place);
}

BoardQuest drawQuest(const Player& player) {
    const Task& task = drawTask(player);
    return {.task = task.id, .traits = drawTraits(player, task)};
}

int superQuestsOf(World& world, UnionId id) {
    const auto race = presentRace(world);
    return world.database
        .first<int>("SELECT number FROM union_super WHERE home = ? AND begins = ?", id,
                    race ? race->begins : 0)
        .value_or(0);
}

}  // namespace server
