// Three small quests on the board, new ones each day.
#include "server/daily_quests.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <string>

#include "data/care_rules.h"
#include "data/films.h"
#include "data/items.h"
#include "data/new_functions.h"
#include "data/patients.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "data/stages.h"
#include "server/boosts.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/patient_gifts.h"
#include "server/quota.h"
#include "server/records.h"
#include "server/rooms.h"
#include "server/skills.h"
#include "server/transfers.h"
#include "server/union.h"
#include "server/until_heard.h"
#include "server/why.h"

namespace server {
namespace {

constexpr int places = 3;
// Whoever is quick gets others for those that are done.
constexpr int quests_a_day = 18;

// Kinds of quests, with the deed that each counts. What a hospital can't do yet, nobody asks of it.
struct Kind {
    int quest_type;
    Deed deed;
    // How long each takes: late in the evening nobody is asked for what only tomorrow can bring.
    int minutes;
    // Where the quest leaves it open: how many, and how many more with each hospital level.
    int number = 0, with_level = 0;
};
constexpr Kind kinds[] = {{2, Deed::video_watched, 2},
                          {3, Deed::wheel_spun, 1},
                          {4, Deed::emergency_ended, 20},
                          {5, Deed::visited, 2},
                          {6, Deed::stage_won, 15},
                          {8, Deed::union_joined, 2},
                          {9, Deed::spoke_to_union, 1},
                          {11, Deed::patient_handed_over, 2},
                          {13, Deed::room_upgraded, 60},
                          {14, Deed::study_begun, 1},
                          {15, Deed::received, 0, 20, 2},
                          {16, Deed::cured, 0, 15, 2},
                          {17, Deed::money_earned, 0, 10000, 3500},
                          {18, Deed::cured_with_traits, 15},
                          {19, Deed::study_ended, 240},
                          {20, Deed::emergency_mastered, 20}};

const Kind* kindOf(const DailyQuestRow& row) {
    const auto* const kind = std::ranges::find(kinds, row.quest_type, &Kind::quest_type);
    return kind == std::end(kinds) ? nullptr : kind;
}

struct Quest {
    std::int64_t id;
    int place;  // 0 when it is done
    int row;
    std::int64_t needed;
    // What had been counted when it was dealt.
    std::int64_t before;
    int level;  // and how far the hospital was
    std::int64_t day;
    std::int64_t minutes;  // of the hour's work that it was measured for
};

// What a newer game has hung there is nothing that can be done here.
std::vector<Quest> known(std::vector<Quest> quests) {
    std::erase_if(quests, [](const Quest& quest) {
        const auto* const row = DailyQuestRow::get(quest.row);
        return !row || !kindOf(*row);
    });
    return quests;
}

std::vector<Quest> questsOf(const Player& player) {
    return known(player.database.all<Quest>(
        "SELECT id, place, quest, needed, before, level, day, minutes FROM daily_quest WHERE player = ? AND "
        "day = ?",
        player.id, player.today()));
}

const DailyQuestRow& rowOf(const Quest& quest) {
    return *DailyQuestRow::get(quest.row);
}

// A day's quest ends with its day. Whoever has finished studying by then may wait for the player until the
// next one.
std::int64_t progressOf(const Player& player, const Quest& quest) {
    const Deed deed = kindOf(rowOf(quest))->deed;
    const auto done = times(player, deed) - quest.before;
    if (quest.day == player.today()) return std::min(quest.needed, done);
    const auto waiting = deed == Deed::study_ended ? countGraduates(player, quest.day) : 0;
    return std::min(quest.needed, done - timesToday(player, deed) + waiting);
}

// Those that the server measures out pay more in a larger hospital. What they teach follows it as it grows:
// from level 20 on, two levels later it would be half as much of one.
std::int64_t rewardOf(const Player& player, const Quest& quest, std::size_t place) {
    const auto& row = rowOf(quest);
    const std::int64_t number = row.reward_num[place].value_or(0);
    const int type = row.reward_type[place].value_or(0);
    const auto& pay = *MissionPayRow::get(static_cast<int>(held(player, Count::level)));
    if (row.id > 11000 && (type == money_item || type == experience_item))
        return number * (type == money_item ? MissionPayRow::get(quest.level)->quest_money : pay.quest_exp) *
               quest.minutes / 60;
    constexpr int grows_from = 20;
    return type == experience_item ? number * std::max(grows_from, pay.exp_level) / grows_from : number;
}

// What its day makes of that, whenever it is paid.
std::int64_t paidFor(const Player& player, const Quest& quest, std::size_t place) {
    const auto number = rewardOf(player, quest, place);
    const auto type = rowOf(quest).reward_type[place];
    if (place > 1 || (type != money_item && type != experience_item)) return number;
    const Player then(player.world, player.id, player.now, quest.day * seconds_a_day);
    return Rate(rate(then, perk::quest_rewards)).down(number);
}

Value described(const Player& player, const Quest& quest) {
    Value data = {{"q_id", quest.id},
                  {"tp_id", quest.row},
                  {"num", quest.needed},
                  {"finish_num", progressOf(player, quest)}};
    for (std::size_t i = 0; i < 3; ++i) {
        if (!rowOf(quest).reward_type[i]) continue;
        const std::string reward = "reward" + std::to_string(i + 1);
        data.set(reward + "_type", *rowOf(quest).reward_type[i]);
        data.set(reward + "_num", rewardOf(player, quest, i));
        data.set(reward + "_paid", paidFor(player, quest, i));
    }
    return data;
}

// --- What is on the board

// How many rooms could go up a level now.
std::int64_t upgradesOpen(const Player& player) {
    const auto level = held(player, Count::level);
    return std::ranges::count_if(roomsOf(player), [&](const Room& room) {
        const auto* const next = nextRoomLevel(room.type, room.level);
        return !room.stored && next && next->unlock <= level;
    });
}

// Those where somebody can begin today: others are full until tomorrow.
std::int64_t studyRooms(const Player& player) {
    const auto midnight = player.now + player.secondsToNextDay();
    return std::ranges::count_if(roomsOf(player), [&](const Room& room) {
        return room.type == study_room && room.stands(player.now) &&
               countStudents(player, room.id, midnight) < study_places;
    });
}

// Whoever stands in the rankings. On the same day, a second look at a hospital is no new visit.
std::int64_t hospitalsToVisit(const Player& player) {
    const auto seen = timesToday(player, Deed::visited);
    return *player.database.first<std::int64_t>(
               "SELECT count(*) FROM (SELECT DISTINCT player FROM ranked WHERE player <> ? LIMIT ?)",
               player.id, seen + 1) -
           seen;
}

bool anyStageToWin(const Player& player) {
    constexpr int most_stars = 3;
    const auto level = held(player, Count::level);
    return std::ranges::any_of(StageRow::all(), [&](const StageRow& stage) {
        return stage.unlock <= level && starsOf(player, stage.id) < most_stars;
    });
}

// Of some there are only so many in a day, unless the player buys more.
std::int64_t leftToday(const Player& player, Deed deed) {
    switch (deed) {
        case Deed::emergency_ended:
        case Deed::emergency_mastered:
            return emergency_batches - timesToday(player, Deed::emergency_ended);
        case Deed::wheel_spun:
            return 1 - timesToday(player, Deed::wheel_turned);
        case Deed::video_watched:
            return filmsADay(Film::tickets) + filmsADay(Film::gems) - timesToday(player, deed);
        case Deed::visited:
            return hospitalsToVisit(player);
        // Nobody is sent into those that they have won as well as can be.
        case Deed::stage_won:
            return anyStageToWin(player) ? free_stage_tries - timesToday(player, Deed::stage_tried_free) : 0;
        // Whoever left one has found out already.
        case Deed::union_joined:
            return !unionOf(player) && !times(player, deed);
        case Deed::spoke_to_union:
            return unionOf(player).has_value();
        case Deed::patient_handed_over:
            return std::min(transfersLeft(player), patientsLeft(player));
        case Deed::received:
        case Deed::cured:
            return patientsLeft(player);
        case Deed::cured_with_traits:
            return std::min<std::int64_t>(mostWithTraits(player) - timesToday(player, deed),
                                          patientsLeft(player));
        case Deed::room_upgraded:
            return upgradesOpen(player);
        case Deed::study_begun:
        case Deed::study_ended:
            return studyRooms(player);
        default:
            return std::numeric_limits<std::int64_t>::max();
    }
}

std::int64_t minutesLeft(const Player& player) {
    return player.secondsToNextDay() / 60;
}

// Within an hour one has done all that is asked for, and of the last hour there may be a part left: so much
// is asked for then, and paid.
std::int64_t minutesToWork(const Player& player) {
    return std::min<std::int64_t>(60, minutesLeft(player));
}

// How many the quest takes; 0 when the day is too short for it.
std::int64_t neededFor(const Player& player, const DailyQuestRow& row) {
    const Kind& kind = *kindOf(row);
    if (row.require_num) {
        const bool is_possible = row.require_num <= leftToday(player, kind.deed) &&
                                 row.require_num * kind.minutes <= minutesLeft(player);
        return is_possible ? row.require_num : 0;
    }
    // The second one of a day asks for twice as many.
    const auto before = std::ranges::count_if(
        questsOf(player), [&](const Quest& quest) { return rowOf(quest).quest_type == kind.quest_type; });
    const auto all = (before + 1) * (kind.number + kind.with_level * held(player, Count::level));
    const auto number = all * minutesToWork(player) / 60;
    return number <= leftToday(player, kind.deed) ? number : 0;
}

// Only the hospital's own work is measured out.
bool isOwnWork(const DailyQuestRow& row) {
    return !row.require_num;
}

// On the board hangs one of a kind. The hospital's own work comes again on the same day, when there is
// nothing else, and one place is always for it: whoever doesn't care to go out isn't left with errands alone.
void deal(const Player& player, int place) {
    const auto today = questsOf(player);
    if (today.size() >= quests_a_day) return;
    const int level = static_cast<int>(held(player, Count::level));
    const bool has_errands_alone = std::ranges::count_if(today, [place](const Quest& quest) {
                                       return quest.place && quest.place != place && !isOwnWork(rowOf(quest));
                                   }) == places - 1;
    std::vector<const DailyQuestRow*> fresh, again, errands;
    for (const auto& row : DailyQuestRow::all()) {
        if (!kindOf(row) || row.trigger_lv > level || !neededFor(player, row)) continue;
        const auto is_alike = [&](const Quest& quest) { return rowOf(quest).quest_type == row.quest_type; };
        const auto same = std::ranges::find_if(today, is_alike);
        if (same == today.end()) {
            (has_errands_alone && !isOwnWork(row) ? errands : fresh).push_back(&row);
        } else if (isOwnWork(row) && std::ranges::none_of(today, [&](const Quest& quest) {
                       return quest.place && is_alike(quest);
                   })) {
            again.push_back(&row);
        }
    }
    const auto& fitting = !fresh.empty() ? fresh : !again.empty() ? again : errands;
    if (fitting.empty()) return;
    const auto& row = *player.world.random.oneOf(fitting);
    player.database.run("UPDATE daily_quest SET place = 0 WHERE player = ? AND place = ?", player.id, place);
    player.database.run(
        "INSERT INTO daily_quest (player, day, place, quest, needed, before, level, minutes)"
        " VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
        player.id, player.today(), place, row.id, neededFor(player, row), times(player, kindOf(row)->deed),
        level, row.require_num ? 60 : minutesToWork(player));
}

void reward(const Player& player, const Quest& quest) {
    const Value news = {{"q_data", described(player, quest)}};
    std::vector<Change> rewards;
    for (std::size_t i = 0; i < 3; ++i) {
        if (const auto type = rowOf(quest).reward_type[i])
            rewards.push_back({item(*type), paidFor(player, quest, i)});
    }
    exchange(player, rewards, Reason::daily_mission);
    did(player, Deed::daily_quest_done);
    player.send("daily_quest_reward_resp", news, untilHeard(player, "daily_quest_reward_resp", news));
}

// What was done in time is paid, also when nobody came to hand it in.
void clearOldBoard(const Player& player) {
    const auto old = known(player.database.all<Quest>(
        "SELECT id, place, quest, needed, before, level, day, minutes FROM daily_quest WHERE player = ? AND "
        "day < ?",
        player.id, player.today()));
    player.database.run("DELETE FROM daily_quest WHERE player = ? AND day < ?", player.id, player.today());
    for (const Quest& quest : old) {
        if (quest.place && progressOf(player, quest) >= quest.needed) reward(player, quest);
    }
}

// Whoever has left their union can't do there any more what was asked of them.
void takeDownUnionQuests(const Player& player) {
    if (unionOf(player)) return;
    for (const Quest& quest : questsOf(player)) {
        const Deed deed = kindOf(rowOf(quest))->deed;
        const bool takes_a_union = deed == Deed::spoke_to_union || deed == Deed::patient_handed_over;
        if (takes_a_union && progressOf(player, quest) < quest.needed)
            player.database.run("UPDATE daily_quest SET place = 0 WHERE id = ?", quest.id);
    }
}

// The game asks with each day, each level and each change of the union: all may bring something for an empty
// place.
void sendQuests(Player& player, const Value&) {
    clearOldBoard(player);
    takeDownUnionQuests(player);
    const int open_places = held(player, Count::level) < levelOf(NewFunction::daily_quests) ? 0 : places;
    for (int place = 1; place <= open_places; ++place) {
        if (!std::ranges::count(questsOf(player), place, &Quest::place)) deal(player, place);
    }
    Value list = Value::table();
    for (const Quest& quest : questsOf(player)) {
        if (quest.place) list.set(quest.place, {{"q_data", described(player, quest)}});
    }
    player.send("daily_quest_list_resp", {{"rs", std::move(list)}});
}

void handIn(Player& player, const Value& request) {
    const auto place = numberIn(request["pos"], 1, places);
    const auto all = questsOf(player);
    const auto quest = std::ranges::find(all, place.value_or(-1), &Quest::place);
    // The game shows a board that is no more.
    if (quest == all.end() || progressOf(player, *quest) < quest->needed) {
        refuse(player, Why::has_changed);
        return sendQuests(player, request);
    }
    player.database.run("UPDATE daily_quest SET place = 0 WHERE id = ?", quest->id);
    reward(player, *quest);

    deal(player, *place);
    const auto now = questsOf(player);
    const auto next = std::ranges::find(now, *place, &Quest::place);
    player.send(
        "remove_daily_quest_resp",
        {{"pos", std::to_string(*place)},
         {"new_quest", next == now.end() ? Value::table() : Value{{"q_data", described(player, *next)}}}});
}

void hear(const Player& player, Deed deed, std::int64_t, int) {
    if (!std::ranges::count(kinds, deed, &Kind::deed)) return;
    Value progress = Value::table();
    for (const Quest& quest : questsOf(player)) {
        if (quest.place && kindOf(rowOf(quest))->deed == deed)
            progress.set(quest.place, progressOf(player, quest));
    }
    if (progress.size()) player.send("update_daily_quest_resp", {{"list", std::move(progress)}});
}

const Feature daily_quests({
    .name = "daily_quests",
    .tables = {"CREATE TABLE daily_quest (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, day INTEGER NOT NULL,"
               " place INTEGER NOT NULL, quest INTEGER NOT NULL, needed INTEGER NOT NULL,"
               " before INTEGER NOT NULL, level INTEGER NOT NULL);"
               "CREATE INDEX daily_quest_player ON daily_quest (player, day)",
               "ALTER TABLE daily_quest ADD COLUMN minutes INTEGER NOT NULL DEFAULT 60"},
    .handlers = {{"daily_quest_list", sendQuests}, {"daily_quest_reward", handIn}},
    .hears = hear,
});

}  // namespace

std::int64_t countUnpaidQuests(const Player& player) {
    return std::ranges::count_if(questsOf(player), [&player](const Quest& quest) {
        return quest.place && progressOf(player, quest) >= quest.needed;
    });
}

}  // namespace server
