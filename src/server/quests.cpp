// The main line of quests: one at a time, each with something for the next step.
#include <algorithm>
#include <iterator>
#include <string>

#include "data/items.h"
#include "data/quests.h"
#include "framework/pending.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/lands.h"
#include "server/records.h"
#include "server/research.h"
#include "server/rooms.h"
#include "server/staff.h"

namespace server {
namespace {

// What is counted from the moment the quest is given.
struct Counted {
    QuestGoal goal;
    Deed deed;
};
constexpr Counted counted[] = {{QuestGoal::cure, Deed::cured},
                               {QuestGoal::cure_disease, Deed::cured},
                               {QuestGoal::earn_money, Deed::money_earned},
                               {QuestGoal::rescue, Deed::emergency_mastered},
                               {QuestGoal::win_stage, Deed::stage_won},
                               {QuestGoal::finish_daily_quest, Deed::daily_quest_done},
                               {QuestGoal::dress, Deed::dressed},
                               {QuestGoal::polish, Deed::polished},
                               {QuestGoal::upgrade_room, Deed::room_upgraded},
                               {QuestGoal::read_book, Deed::book_read},
                               {QuestGoal::buy_device, Deed::device_bought},
                               {QuestGoal::study, Deed::study_ended},
                               {QuestGoal::spin_wheel, Deed::wheel_spun},
                               {QuestGoal::use_rune, Deed::rune_used}};

constexpr int first_quest = 59001;

struct Quest {
    int id = first_quest;
    // What had been counted when it was given, and what the game knows of its progress.
    std::int64_t before = 0, told = 0;
};
Quest questOf(const Player& player) {
    return player.database.first<Quest>("SELECT id, before, told FROM quest WHERE player = ?", player.id)
        .value_or(Quest());
}
void keep(const Player& player, const Quest& quest) {
    player.database.run("INSERT OR REPLACE INTO quest VALUES (?, ?, ?, ?)", player.id, quest.id, quest.before,
                        quest.told);
}

std::int64_t employed(const Player& player, int profession) {
    if (profession == 0) return staffSize(player);
    constexpr Count professions[] = {Count::doctors, Count::nurses, Count::cleaners};
    return held(player, professions[std::clamp(profession, 1, 3) - 1]);
}

std::int64_t roomsBuilt(const Player& player, int type) {
    return std::ranges::count_if(
        roomsOf(player), [&](const Room& room) { return room.type == type && room.built <= player.now; });
}

// As far as the hospital is, or all that has ever been done.
std::int64_t stateOf(const Player& player, const vexa_table_questsystem& quest) {
    const QuestGoal goal{quest.tp};
    const auto* const deed = std::ranges::find(counted, goal, &Counted::goal);
    if (deed != std::end(counted)) return times(player, deed->deed, quest.target);
    switch (goal) {
        case QuestGoal::reach_level:
            return held(player, Count::level);
        case QuestGoal::have_rooms:
            return roomsBuilt(player, quest.target);
        case QuestGoal::cure_rate:
            return cureRate(player, quest.target) / 100;
        case QuestGoal::reach_research:
            return levelsResearched(player, quest.target);
        case QuestGoal::open_lands:
            return landsOpened(player);
        case QuestGoal::employ:
            return employed(player, quest.target);
        default:
            return 0;
    }
}

bool isDone(const vexa_table_questsystem& quest, std::int64_t progress) {
    const int needed = QuestGoal{quest.tp} == QuestGoal::cure_rate ? quest.number / 100 : quest.number;
    return progress >= needed;
}

// What the player has been told is done stays so, whoever dies or leaves afterwards.
std::int64_t progressOf(const Player& player, const Quest& quest) {
    const auto* const row = vexa_table_questsystem::get_data(quest.id);
    if (!row) return 0;
    return isDone(*row, quest.told) ? quest.told : stateOf(player, *row) - quest.before;
}

void tell(const Player& player, Quest quest) {
    const auto* const row = vexa_table_questsystem::get_data(quest.id);
    quest.told = progressOf(player, quest);
    keep(player, quest);
    player.send("get_questsystem_info_resp", {{"qid", std::to_string(quest.id)},
                                              {"num", std::to_string(quest.told)},
                                              {"state", row && isDone(*row, quest.told)}});
}

void tellProgress(const Player& player, Deed, std::int64_t, int) {
    const Quest quest = questOf(player);
    if (progressOf(player, quest) != quest.told) tell(player, quest);
}

// Nobody is sent where there is nothing yet: such quests are left out.
bool canBeDone(const vexa_table_questsystem& quest) {
    constexpr QuestGoal not_yet[] = {QuestGoal::win_stage, QuestGoal::collect_stars};
    if (!std::ranges::count(not_yet, QuestGoal{quest.tp})) return true;
    pending("server::quests of stages");
    return false;
}

// The one with this number or the next after it. Numbers have gaps; behind the last one there is none.
void begin(const Player& player, int id) {
    const auto rows = vexa_table_questsystem::get_all_data();
    const auto row = std::ranges::find_if(
        rows, [&](const vexa_table_questsystem& quest) { return quest.id >= id && canBeDone(quest); });
    if (row == rows.end()) return keep(player, {rows.back().id + 1});
    const bool is_counted = std::ranges::count(counted, QuestGoal{row->tp}, &Counted::goal) > 0;
    keep(player, {.id = row->id, .before = is_counted ? stateOf(player, *row) : 0});
}

void sendQuest(Player& player, const Value&) {
    // Whoever had come to the end may find that it goes on.
    const int id = questOf(player).id;
    if (!vexa_table_questsystem::get_data(id)) begin(player, id);
    tell(player, questOf(player));
}

// The game asks for the next one when it has its answer.
void reward(Player& player, const Value& request) {
    const Quest quest = questOf(player);
    const auto* const row = rowIn<vexa_table_questsystem>(request["qid"]);
    std::vector<Change> rewards;
    if (row && row->id == quest.id && isDone(*row, progressOf(player, quest))) {
        rewards.push_back({item(row->reward), row->num});
        if (const int extra = row->reward_equip ? row->reward_equip : row->reward_rune)
            rewards.push_back({item(extra), 1});
    }
    // Meanwhile there is none: what the reward brings belongs to no quest.
    keep(player, {0});
    const Reason reason = row && row->reward == gem_item ? Reason::quest_gems : Reason::none;
    const bool done = !rewards.empty() && exchange(player, rewards, reason);
    if (done) {
        begin(player, quest.id + 1);
    } else {
        keep(player, quest);
    }
    player.send("get_questsystem_reward_resp", {{"result", done}});
}

const Feature quests({
    .name = "quests",
    .tables = {"CREATE TABLE quest (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL, before INTEGER NOT NULL, told INTEGER NOT NULL)"},
    .handlers = {{"get_questsystem_info", sendQuest}, {"get_questsystem_reward", reward}},
    .hears = tellProgress,
});

}  // namespace
}  // namespace server
