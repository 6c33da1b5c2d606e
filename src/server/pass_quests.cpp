/*
 * Deals the quests of the season pass, follows their progress and pays their score. Progress isn't
 * stored: a quest keeps how often its deed had been counted when it began, and the difference to
 * the present count is what has been done since. Deeds arrive in hear, which marks quests as
 * finished and tells the game. A quest goes from hidden to running, finished and collected, and
 * collected ones keep their rows until the season is dropped, because dealing counts them. The
 * game names a quest by its place in the list, so every list has to be in the same order.
 */
#include "server/pass_quests.h"

#include <algorithm>
#include <cstdint>
#include <map>
#include <vector>

#include "data/season_pass.h"
#include "data/tournament.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/likes.h"
#include "server/pace.h"
#include "server/union.h"
#include "server/until_heard.h"

namespace server {
namespace {

using Row = PassQuestRow;

// The last level takes 120, one more than seven weeks bring: it comes in the last one, also for who leaves
// out two a week.
constexpr int quests_a_week = 17;
// So many of the next week's hang there already, face down.
constexpr int hidden_quests = 3;

// --- What quests count

bool hasUnion(const Player& player) {
    return unionOf(player).has_value();
}
bool hasCars(const Player& player) {
    // One trip ever made is the proof of a car.
    return times(player, Deed::trip_made) > 0;
}
bool hasBalanceCar(const Player& player) {
    return std::ranges::any_of(devicesOf(player),
                               [](const Device& device) { return isBalanceCar(device.type); });
}

// Not everywhere are there others to like it.
bool hasAdmirers(const Player& player) {
    return times(player, Deed::like_received, from_a_player) > 0;
}

// What a hospital can't do yet, nobody asks of it.
struct Kind {
    PassQuestKind counts;
    Deed deed;
    // Below this level the kind isn't dealt.
    int from_level = 1;
    // Null where the level alone decides. It is asked when a quest is dealt, not while it runs.
    bool (*has_means)(const Player&) = nullptr;
    // Only the present run counts, and a deed that ends the run takes the progress back.
    bool in_a_row = false;
    int about = 0;  // anything
};
// Each quest kind stands here once, for kindOf takes the first that fits. A deed may stand here
// more than once: a cure moves both the plain count and the one in a row.
constexpr Kind kinds[] = {
    {PassQuestKind::patient_complete_100, Deed::cured},
    {PassQuestKind::receive_patients, Deed::received},
    {PassQuestKind::earn_money, Deed::money_earned},
    {PassQuestKind::perfect_urgent, Deed::emergency_mastered, 8},
    {PassQuestKind::finish_urgent, Deed::emergency_ended, 8},
    {PassQuestKind::challenge, Deed::stage_won, 9},
    {PassQuestKind::cure_in_a_row, Deed::cured, 1, nullptr, true},
    {PassQuestKind::star3_challenge, Deed::stage_won_with_three_stars, 9},
    {PassQuestKind::use_rune, Deed::rune_used},
    {PassQuestKind::polish_gear, Deed::polished, 10},
    {PassQuestKind::finish_union_quest, Deed::union_quest_done, 1, hasUnion},
    {PassQuestKind::finish_union_300_quest, Deed::hard_union_quest_done, 1, hasUnion},
    {PassQuestKind::finish_tournament, Deed::tournament_quest_done, tournament::from_level},
    {PassQuestKind::use_car, Deed::trip_made, 1, hasCars},
    {PassQuestKind::transfer_patient, Deed::patient_handed_over, 1, hasUnion},
    {PassQuestKind::cure_transfer_patient, Deed::cured_of_others, 1, hasUnion},
    {PassQuestKind::daily_reward, Deed::gift_taken},
    {PassQuestKind::offline_reward, Deed::offline_earnings_taken},
    {PassQuestKind::dailyquest, Deed::daily_quest_done},
    {PassQuestKind::login, Deed::day_played},
    {PassQuestKind::log_in_daily, Deed::day_played, 1, nullptr, true},
    {PassQuestKind::study, Deed::study_begun, 18},
    {PassQuestKind::take_donations, Deed::own_safe_emptied},
    {PassQuestKind::search, Deed::other_safe_emptied},
    {PassQuestKind::visit_hospital, Deed::visited},
    {PassQuestKind::like_hospital, Deed::liked},
    {PassQuestKind::spin_wheel, Deed::wheel_spun, 4},
    {PassQuestKind::cure_special_patient, Deed::cured_with_traits, 10},
    {PassQuestKind::use_balance_car, Deed::balance_car_ridden, 1, hasBalanceCar},
    {PassQuestKind::get_like, Deed::like_received, 1, hasAdmirers, false, from_a_player}};

bool isCounted(const Row& row) {
    return std::ranges::count(kinds, PassQuestKind{row.target_type}, &Kind::counts) > 0;
}
const Kind& kindOf(const Row& row) {
    // Only for rows that isCounted accepts; for others there would be nothing to point to.
    // allQuests leaves those out, and nextQuest chooses from the kinds themselves.
    return *std::ranges::find(kinds, PassQuestKind{row.target_type}, &Kind::counts);
}

struct Quest {
    enum class State { hidden, running, finished, collected };
    // The members stand in the order of the columns that allQuests selects.
    std::int64_t id;
    int row;
    // What had been counted when it began.
    std::int64_t before;
    State state;
};

// All of the season that this game knows, and those that it shows, in the order in which it counts them.
std::vector<Quest> allQuests(const Player& player) {
    auto quests = player.database.all<Quest>(
        "SELECT id, quest, before, state FROM pass_quest WHERE player = ? ORDER BY id", player.id);
    // The other methods use the row of a quest without looking whether there is one. They can do
    // so because quests without a row or a counted kind are dropped here.
    std::erase_if(quests, [](const Quest& quest) {
        const Row* const row = Row::get(quest.row);
        return !row || !isCounted(*row);
    });
    return quests;
}
std::vector<Quest> questsOf(const Player& player) {
    auto quests = allQuests(player);
    std::erase_if(quests, [](const Quest& quest) { return quest.state == Quest::State::collected; });
    return quests;
}

// The day of its beginning counts.
std::int64_t countedBefore(const Player& player, const Kind& kind) {
    // If 30 days have been played, today among them, this gives 29, and a quest that begins today
    // stands at 1 at once.
    return times(player, kind.deed, kind.about) -
           (kind.deed == Deed::day_played ? timesToday(player, kind.deed) : 0);
}

std::int64_t progressOf(const Player& player, const Quest& quest) {
    const Row& row = *Row::get(quest.row);
    if (quest.state == Quest::State::hidden) return 0;
    // Finished stays finished: a run that ends later, or a count that goes on, no longer changes
    // what is shown.
    if (quest.state != Quest::State::running) return row.target_num;
    const Kind& kind = kindOf(row);
    const auto since = times(player, kind.deed, kind.about) - quest.before;
    // With 100 before and 112 now, 12 have come since. In a run of 5 only those 5 count; a run of
    // 40 began before the quest, so it counts 12. The target is the upper end.
    return std::clamp<std::int64_t>(kind.in_a_row ? std::min(since, presentRun(player, kind.deed)) : since, 0,
                                    row.target_num);
}

// The rarest of the season so far, and rather something else than what hangs there. Whoever gets a kind again
// finds it a little harder.
const Row& nextQuest(const Player& player) {
    struct Dealt {
        int open = 0, ever = 0;
        // Compares open first and ever only among equals: a kind dealt three times with none open
        // goes before one dealt once that still hangs there.
        auto operator<=>(const Dealt&) const = default;
    };
    std::map<PassQuestKind, Dealt> dealt;
    for (const Quest& quest : allQuests(player)) {
        Dealt& one = dealt[PassQuestKind{Row::get(quest.row)->target_type}];
        // Collected quests count here too, which is why their rows have to stay.
        ++one.ever;
        one.open += quest.state != Quest::State::collected;
    }
    const auto level = held(player, Count::level);
    std::vector<PassQuestKind> fitting;
    for (const Kind& kind : kinds) {
        if (level < kind.from_level || (kind.has_means && !kind.has_means(player))) continue;
        // All in the list so far are equal, so comparing with the first is enough. A kind not
        // dealt yet gets zeros from the map. A smaller one empties the list and starts it anew.
        if (!fitting.empty() && dealt[kind.counts] > dealt[fitting.front()]) continue;
        if (!fitting.empty() && dealt[kind.counts] < dealt[fitting.front()]) fitting.clear();
        fitting.push_back(kind.counts);
    }
    const auto chosen = player.world.random.oneOf(fitting);
    std::vector<const Row*> rows;
    for (const Row& row : Row::all()) {
        if (row.target_type == static_cast<int>(chosen)) rows.push_back(&row);
    }
    // The rows of a kind are taken in turn: with 3 rows, a kind dealt twice before gets the third,
    // and after three it starts again with the first. Each kind needs at least one row in the
    // table.
    return *rows[static_cast<std::size_t>(dealt[chosen].ever) % rows.size()];
}

void deal(const Player& player, Quest::State state) {
    const Row& row = nextQuest(player);
    // A hidden quest gets its count here as well, but dealPassQuests takes it anew when the quest
    // opens.
    player.database.run("INSERT INTO pass_quest (player, quest, before, state) VALUES (?, ?, ?, ?)",
                        player.id, row.id, countedBefore(player, kindOf(row)), state);
}

Value described(const Player& player, const Quest& quest) {
    // The id told is that of the quest's row in the table of quests; the database's own id stays
    // here.
    return {{"id", quest.row},
            {"cur_num", progressOf(player, quest)},
            {"finish", quest.state == Quest::State::finished ? 1 : 0},
            {"active", quest.state != Quest::State::hidden ? 1 : 0}};
}

void hear(const Player& player, Deed deed, std::int64_t, int) {
    // Deeds that break a run matter as well, since the game has to be told that the progress fell.
    const auto changes = [deed](const Kind& kind) {
        return kind.deed == deed || (kind.in_a_row && endsRun(deed, kind.deed));
    };
    // Deeds that no kind depends on end here, before the database is read.
    if (std::ranges::none_of(kinds, changes)) return;
    Value changed = Value::table();
    std::vector<Value> finished;
    int place = 0;
    for (Quest& quest : questsOf(player)) {
        // Counted before anything is skipped, so that hidden and finished quests take up their
        // places and the number agrees with the one collectPassQuest is given.
        ++place;
        const Row& row = *Row::get(quest.row);
        if (quest.state != Quest::State::running || !changes(kindOf(row))) continue;
        if (progressOf(player, quest) >= row.target_num) {
            // Set in the copy too, so that the description below already says finished.
            quest.state = Quest::State::finished;
            player.database.run("UPDATE pass_quest SET state = ? WHERE id = ?", quest.state, quest.id);
            finished.emplace_back(row.id);
        }
        changed.set(place, described(player, quest));
    }
    // For the player, the season is over, though it may still go on (season_pass.cpp).
    if (!changed.size() || !player.world.almanac.running(Occasion::season_pass, player.now)) return;
    constexpr const char* message = "update_pass_quest_resp";
    Value news = {{"finish_lst", serialize(Value::list(finished))}};
    // Only finished quests go through untilHeard, and without the list of progress, which is added
    // afterwards.
    const auto number = finished.empty() ? 0 : untilHeard(player, message, news);
    news.set("quest_item_lst", serialize(changed));
    player.send(message, news, number);
}

// Visits and all else the server sees itself.
void countRide(Player& player, const Value& request) {
    constexpr double seconds = 2;
    constexpr int saved = 20;
    // Rides are reported by the game, so the player needs such a car, and the pace is limited:
    // after a long pause 20 count at once, then one every 2 seconds. The pace is asked last
    // because asking uses up one time.
    if (PassQuestKind{request["tp"].whole()} == PassQuestKind::use_balance_car && hasBalanceCar(player) &&
        keepsPace(player, "balance car", seconds, saved))
        did(player, Deed::balance_car_ridden);
}

const Feature pass_quests({
    .name = "pass_quests",
    .handlers = {{"add_pass_progress", countRide}},
    .hears = hear,
});

}  // namespace

int dropPassQuests(const Player& player) {
    int score = 0;
    // The score has to be added up before the rows go. The deletion also takes collected quests
    // and those this game doesn't know.
    for (const Quest& quest : questsOf(player)) {
        if (quest.state == Quest::State::finished) score += Row::get(quest.row)->quest_score;
    }
    player.database.run("DELETE FROM pass_quest WHERE player = ?", player.id);
    return score;
}

void dealPassQuests(const Player& player, int week) {
    int opened = 0;
    for (const Quest& quest : questsOf(player)) {
        if (quest.state != Quest::State::hidden) continue;
        // The count starts anew, so what was done while the quest lay hidden doesn't help it.
        player.database.run("UPDATE pass_quest SET state = ?, before = ? WHERE id = ?", Quest::State::running,
                            countedBefore(player, kindOf(*Row::get(quest.row))), quest.id);
        // The loop below only fills up to the week's number: after 3 opened ones it deals 14, in a
        // first week without hidden ones all 17.
        ++opened;
    }
    while (opened++ < quests_a_week) deal(player, Quest::State::running);
    // In the last week nothing is hung up for a next one.
    for (int i = 0; week < season_pass::weeks && i < hidden_quests; ++i) deal(player, Quest::State::hidden);
}

std::string passQuests(const Player& player) {
    std::vector<Value> list;
    for (const Quest& quest : questsOf(player)) list.push_back(described(player, quest));
    return serialize(Value::list(std::move(list)));
}

int collectPassQuest(const Player& player, const Value& place, int week) {
    const auto quests = questsOf(player);
    // Places begin at 1 and go through the list without collected quests. Once one is collected,
    // those behind it move up.
    const auto index = numberIn(place, 1, static_cast<int>(quests.size()));
    if (!index) return 0;
    const Quest& quest = quests[static_cast<std::size_t>(*index) - 1];
    if (quest.state != Quest::State::finished) return 0;
    // Marked before a new one is dealt, so that nextQuest no longer sees this kind as open.
    player.database.run("UPDATE pass_quest SET state = ? WHERE id = ?", Quest::State::collected, quest.id);
    const auto came = std::ranges::count_if(
        allQuests(player), [](const Quest& one) { return one.state != Quest::State::hidden; });
    // Whoever came in week 2 and got 17 is below 34, so each quest collected brings another until
    // 34 have come. Hidden ones don't count as come.
    if (came < week * quests_a_week) deal(player, Quest::State::running);
    return Row::get(quest.row)->quest_score;
}

}  // namespace server
