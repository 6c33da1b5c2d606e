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

constexpr int first_quest = 59001, no_quest = 0;

struct Quest {
    int id = first_quest;
    // What had been counted when it was given, and what the game knows of its progress.
    std::int64_t before = 0, told = 0;
    // Stays so, whatever it asks for since the last version.
    bool done = false;
    // What it asked for when the game was told last, as its row said it. Older servers kept no goal.
    int goal = 0, target = 0;
};
void keep(const Player& player, const Quest& quest) {
    player.database.run("INSERT OR REPLACE INTO quest VALUES (?, ?, ?, ?, ?, ?, ?)", player.id, quest.id,
                        quest.before, quest.told, quest.done, quest.goal, quest.target);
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
    // Whoever has done one needn't find out that it has to be handed in.
    const auto unpaid = what->goal == QuestGoal::finish_daily_quest ? countUnpaidQuests(player) : 0;
    return told(*row, countedFor(player, *what, row->target) + unpaid - quest.before);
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
Quest begin(const Player& player, int place) {
    const MainQuestRow* next = nullptr;
    for (const auto& quest : MainQuestRow::all()) {
        if (placeOf(quest.id) >= place && askedBy(quest) && (!next || placeOf(quest.id) < placeOf(next->id)))
            next = &quest;
    }
    const Quest quest = next ? Quest{.id = next->id,
                                     .before = countedBefore(player, *next),
                                     .goal = next->tp,
                                     .target = next->target}
                             : Quest{place};
    keep(player, quest);
    return quest;
}

// Whether the tables still ask for what they did when it was given. Where only figures were kept, these can't
// have fallen since, nor did more count before it than would by now.
bool goesOn(const Player& player, const Quest& quest) {
    const auto* const row = MainQuestRow::get(quest.id);
    if (!row || quest.done) return row;
    return quest.goal
               ? quest.goal == row->tp && quest.target == row->target
               : progressOf(player, quest) >= quest.told && quest.before <= countedBefore(player, *row);
}

// Whoever stands at one that asks for something else now begins it anew. One that has gone leads to the next,
// and so does the end, when it isn't the end any more.
Quest questOf(const Player& player) {
    const auto kept = player.database.first<Quest>(
        "SELECT id, before, told, done, goal, target FROM quest WHERE player = ?", player.id);
    if (!kept) return begin(player, placeOf(first_quest));
    return kept->id == no_quest || goesOn(player, *kept) ? *kept : begin(player, placeOf(kept->id));
}

void tell(const Player& player, Quest quest) {
    const auto* const row = MainQuestRow::get(quest.id);
    quest.told = progressOf(player, quest);
    quest.done = row && isDone(*row, quest.told);
    if (row) quest.goal = row->tp, quest.target = row->target;
    keep(player, quest);
    player.send(
        "get_questsystem_info_resp",
        {{"qid", std::to_string(quest.id)}, {"num", std::to_string(quest.told)}, {"state", quest.done}});
}

void tellProgress(const Player& player, Deed, std::int64_t, int) {
    const Quest quest = questOf(player);
    if (progressOf(player, quest) != quest.told) tell(player, quest);
}

void sendQuest(Player& player, const Value&) {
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
    keep(player, {no_quest});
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

// Databases count the steps that they have seen.
constexpr Sql taken_out = "";

const Feature quests({
    .name = "quests",
    .tables = {"CREATE TABLE quest (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL, before INTEGER NOT NULL, told INTEGER NOT NULL)",
               // These led on, by hand, whoever stood at a quest that had changed.
               taken_out, taken_out, taken_out, taken_out, taken_out,
               "ALTER TABLE quest ADD COLUMN done INTEGER NOT NULL DEFAULT 0", taken_out, taken_out,
               taken_out,
               "ALTER TABLE quest ADD COLUMN goal INTEGER NOT NULL DEFAULT 0;"
               "ALTER TABLE quest ADD COLUMN target INTEGER NOT NULL DEFAULT 0"},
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
