#include "server/quests.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <string>
#include <variant>

#include "data/items.h"
#include "server/daily_quests.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/rankings.h"
#include "server/records.h"
#include "server/rooms.h"
#include "server/why.h"

namespace server {
namespace {

struct Asked {
    QuestGoal goal;
    Measure measure;
    // A day has only so many of them, or the player may just have bought them: all of today's count.
    bool from_morning = false;
    // What counts as well.
    std::optional<Deed> also = {};
};
constexpr Asked asked[] = {{QuestGoal::cure, Deed::cured, false, Deed::cured_alone},
                           {QuestGoal::cure_disease, Standing::cures, false, Deed::cured_alone},
                           {QuestGoal::earn_money, Deed::money_earned},
                           {QuestGoal::rescue, Deed::emergency_mastered, true},
                           {QuestGoal::look_at_patient, Deed::patient_looked_at, true},
                           {QuestGoal::finish_daily_quest, Deed::daily_quest_done, true},
                           {QuestGoal::visit, Deed::visited, true},
                           {QuestGoal::empty_box, Deed::own_safe_emptied, true},
                           {QuestGoal::dress, Deed::dressed},
                           {QuestGoal::polish, Deed::polished},
                           {QuestGoal::upgrade_room, Deed::room_upgraded},
                           {QuestGoal::read_book, Deed::book_read},
                           {QuestGoal::buy_device, Deed::device_bought, true},
                           {QuestGoal::study, Deed::study_ended},
                           {QuestGoal::spin_wheel, Deed::wheel_spun, true},
                           {QuestGoal::use_rune, Deed::rune_used},
                           {QuestGoal::win_stage, Deed::stage_won, true},
                           {QuestGoal::reach_level, Standing::level},
                           {QuestGoal::have_rooms, Standing::rooms},
                           {QuestGoal::cure_rate, Standing::recent_cure_rate},
                           {QuestGoal::reach_research, Standing::research},
                           {QuestGoal::open_lands, Standing::lands},
                           {QuestGoal::collect_stars, Standing::stage_stars},
                           {QuestGoal::employ, Standing::staff}};

// Null for what nobody counts: nobody is sent there.
const Asked* askedBy(const MainQuestRow& quest) {
    const auto* const found = std::ranges::find(asked, QuestGoal{quest.tp}, &Asked::goal);
    return found == std::end(asked) ? nullptr : found;
}

std::int64_t countedFor(const Player& player, const Asked& what, int target) {
    return measured(player, what.measure, target) + (what.also ? times(player, *what.also, target) : 0);
}

constexpr int first_quest = 59001;

struct Quest {
    int id = first_quest;
    // What had been counted when it was given, and what the game knows of its progress.
    std::int64_t before = 0, told = 0;
    // Stays so, whatever it asks for since the last version.
    bool done = false;
};
Quest questOf(const Player& player) {
    return player.database
        .first<Quest>("SELECT id, before, told, done FROM quest WHERE player = ?", player.id)
        .value_or(Quest());
}
void keep(const Player& player, const Quest& quest) {
    player.database.run("INSERT OR REPLACE INTO quest VALUES (?, ?, ?, ?, ?)", player.id, quest.id,
                        quest.before, quest.told, quest.done);
}

// The game counts cure rates in whole percents.
std::int64_t told(const MainQuestRow& quest, std::int64_t number) {
    return QuestGoal{quest.tp} == QuestGoal::cure_rate ? number / 100 : number;
}

bool isDone(const MainQuestRow& quest, std::int64_t progress) {
    return progress >= told(quest, quest.number);
}

// Then there is no room left whose upgrade a quest could still ask for.
bool hasTopRooms(const Player& player) {
    const auto rooms = roomsOf(player);
    return !rooms.empty() &&
           std::ranges::none_of(rooms, [](const Room& room) { return nextRoomLevel(room.type, room.level); });
}

// What the player has been told is done stays so, whoever dies or leaves afterwards.
std::int64_t progressOf(const Player& player, const Quest& quest) {
    const auto* const row = MainQuestRow::get(quest.id);
    if (!row) return 0;
    if (isDone(*row, quest.told)) return quest.told;
    if (quest.done) return told(*row, row->number);
    if (QuestGoal{row->tp} == QuestGoal::upgrade_room && hasTopRooms(player)) return row->number;
    // A new server may have nobody whom one could visit.
    if (QuestGoal{row->tp} == QuestGoal::visit && !isAnybodyElseRanked(player)) return row->number;
    const Asked* const what = askedBy(*row);
    if (!what) return 0;
    // The number may have been that of another quest before the last update.
    const auto before = std::holds_alternative<Standing>(what->measure) ? 0 : quest.before;
    // Whoever has done one needn't find out that it has to be handed in.
    const auto unpaid = what->goal == QuestGoal::finish_daily_quest ? countUnpaidQuests(player) : 0;
    return told(*row, countedFor(player, *what, row->target) + unpaid - before);
}

void tell(const Player& player, Quest quest) {
    const auto* const row = MainQuestRow::get(quest.id);
    quest.told = progressOf(player, quest);
    quest.done = row && isDone(*row, quest.told);
    keep(player, quest);
    player.send(
        "get_questsystem_info_resp",
        {{"qid", std::to_string(quest.id)}, {"num", std::to_string(quest.told)}, {"state", quest.done}});
}

void tellProgress(const Player& player, Deed, std::int64_t, int) {
    const Quest quest = questOf(player);
    if (progressOf(player, quest) != quest.told) tell(player, quest);
}

// Where a quest stands in the line: what came between two others later has two more digits than they.
int placeOf(int id) {
    return id < 100'000 ? id * 100 : id;
}

// What was counted before this quest and doesn't count for it. Who has upgraded a room before anybody asked
// for it has done what the first such quest asks for.
std::int64_t countedBefore(const Player& player, const MainQuestRow& quest) {
    const Asked& what = *askedBy(quest);
    if (!std::holds_alternative<Deed>(what.measure)) return 0;
    const auto isEarlier = [&](const MainQuestRow& one) {
        return one.tp == quest.tp && placeOf(one.id) < placeOf(quest.id);
    };
    if (what.goal == QuestGoal::upgrade_room && std::ranges::none_of(MainQuestRow::all(), isEarlier))
        return 0;
    const auto todays = what.from_morning ? timesToday(player, std::get<Deed>(what.measure)) : 0;
    return countedFor(player, what, quest.target) - todays;
}

// The one at this place or the next after it. Behind the last one there is none.
void begin(const Player& player, int place) {
    const MainQuestRow* next = nullptr;
    for (const auto& quest : MainQuestRow::all()) {
        if (placeOf(quest.id) >= place && askedBy(quest) && (!next || placeOf(quest.id) < placeOf(next->id)))
            next = &quest;
    }
    if (!next) return keep(player, {place});
    keep(player, {.id = next->id, .before = countedBefore(player, *next)});
}

void sendQuest(Player& player, const Value&) {
    // Whoever had come to the end may find that it goes on. And what the quest asks for may be something else
    // since the last version: then it begins anew.
    const Quest now = questOf(player);
    if (!MainQuestRow::get(now.id) || progressOf(player, now) < 0) begin(player, placeOf(now.id));
    tell(player, questOf(player));
}

// The game asks for the next one when it has its answer.
void reward(Player& player, const Value& request) {
    const Quest quest = questOf(player);
    const auto* const row = rowIn<MainQuestRow>(request["qid"]);
    std::vector<Change> rewards;
    if (row && row->id == quest.id && isDone(*row, progressOf(player, quest))) {
        rewards.push_back({item(row->reward), row->pays(static_cast<int>(held(player, Count::level)))});
        if (const int extra = row->reward_equip ? row->reward_equip : row->reward_rune)
            rewards.push_back({item(extra), 1});
    }
    // Meanwhile there is none: what the reward brings belongs to no quest.
    keep(player, {0});
    const Reason reason = row && row->reward == gem_item ? Reason::quest_gems : Reason::none;
    const bool done =
        (!rewards.empty() || refuse(player, Why::has_changed)) && exchange(player, rewards, reason);
    if (done) {
        begin(player, placeOf(quest.id) + 1);
    } else {
        keep(player, quest);
    }
    player.send("get_questsystem_reward_resp", {{"result", done}});
}

const Feature quests({
    .name = "quests",
    .tables = {"CREATE TABLE quest (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL, before INTEGER NOT NULL, told INTEGER NOT NULL)",
               // One that stood before these comes behind them now.
               "UPDATE quest SET id = id - 1 WHERE id BETWEEN 59063 AND 59080",
               // From level 20 on, they ask for something else: whoever stands there begins anew.
               "UPDATE quest SET before = 1000000000000000, told = 0 WHERE id BETWEEN 5906801 AND 5909699",
               // Some of the first evening have changed places.
               "UPDATE quest SET before = 1000000000000000, told = 0 WHERE id IN"
               " (59017, 59019, 59020, 59024, 59025, 59026, 59028, 5902801, 5902802, 5902803)",
               // From level 50 on, there are more of them.
               "UPDATE quest SET before = 1000000000000000, told = 0 WHERE id BETWEEN 5921101 AND 5999999",
               // And there, more of them ask for what nobody does by waiting.
               "UPDATE quest SET before = 1000000000000000, told = 0 WHERE id BETWEEN 59211 AND 59999"
               " OR id BETWEEN 5921101 AND 5999999",
               "ALTER TABLE quest ADD COLUMN done INTEGER NOT NULL DEFAULT 0",
               // From level 6 to 18, some ask for a decision instead of a number.
               "UPDATE quest SET before = 1000000000000000, told = 0, done = 0 WHERE id IN"
               " (5902801, 5903001, 5903004, 59032, 5903201, 59033, 59036, 59047, 59057)",
               // None of the first evening counts any more what comes by itself. One wants a book read that
               // the quest before it brings.
               "UPDATE quest SET id = 59028 WHERE id = 5902801;"
               "UPDATE quest SET before = 1000000000000000, told = 0, done = 0 WHERE id IN"
               " (59001, 59007, 59010, 59016, 59028, 5900901, 5900902, 5901901, 5902401, 5902802, 5902803,"
               " 5903003, 5903004, 5904102, 5904103, 5904105, 5904701, 5904703)",
               // From level 30 on, some ask for trades instead, and from level 40 on for coins. What is done
               // stays so.
               "UPDATE quest SET before = 1000000000000000, told = 0 WHERE"
               " id / 100 IN (59084, 59086, 59101, 59201, 59204, 59206, 59207)"
               " OR id BETWEEN 5908101 AND 5908112 OR id BETWEEN 5908201 AND 5908204"
               " OR id BETWEEN 5921103 AND 5921105 OR id IN (59099, 59101, 59201, 59204, 59206, 59207,"
               " 5908702, 5909003, 5909304, 5909801, 5909904)"},
    .handlers = {{"get_questsystem_info", sendQuest}, {"get_questsystem_reward", reward}},
    .hears = tellProgress,
});

}  // namespace

bool isAskedFor(const Player& player, QuestGoal goal) {
    const Quest quest = questOf(player);
    const auto* const row = MainQuestRow::get(quest.id);
    return row && QuestGoal{row->tp} == goal && !isDone(*row, progressOf(player, quest));
}

}  // namespace server
