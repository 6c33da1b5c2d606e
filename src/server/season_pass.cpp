// The season pass: quests for what one does anyway, points for them, and a reward on each level. Who has the
// premium pass takes a second one, and a member of staff from the last level.
#include "data/season_pass.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "data/staff_rules.h"
#include "data/tournament.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/pace.h"
#include "server/prizes.h"
#include "server/staff.h"
#include "server/union.h"

namespace server {
namespace {

using namespace season_pass;
using Row = vexa_table_superpass;

constexpr const char *done = "1", *refused = "-1";

// Seven of eight of them lead to the last level in the last week: an hour a day isn't enough for all.
constexpr int quests_a_week = 18;
// So many of the next week's hang there already, face down.
constexpr int hidden_quests = 3;
constexpr std::size_t staff_offered = 3;

// --- What quests count

bool hasUnion(const Player& player) {
    return unionOf(player).has_value();
}
bool hasCars(const Player& player) {
    return times(player, Deed::trip_made) > 0;
}
bool hasBalanceCar(const Player& player) {
    return std::ranges::any_of(devicesOf(player),
                               [](const Device& device) { return isBalanceCar(device.type); });
}

// Not everywhere are there others to like it.
bool hasAdmirers(const Player& player) {
    return times(player, Deed::like_received) > 0;
}

// What a hospital can't do yet, nobody asks of it.
struct Kind {
    PassQuestKind counts;
    Deed deed;
    int from_level = 1;
    bool (*has_means)(const Player&) = nullptr;
    bool in_a_row = false;
};
constexpr Kind kinds[] = {
    {PassQuestKind::patient_complete_100, Deed::cured},
    {PassQuestKind::jiedai_patient, Deed::received},
    {PassQuestKind::earn_money, Deed::money_earned},
    {PassQuestKind::perfect_urgent, Deed::emergency_mastered, 8},
    {PassQuestKind::finish_urgent, Deed::emergency_ended, 8},
    {PassQuestKind::challenge, Deed::stage_won, 9},
    {PassQuestKind::lianxu_cure_patient, Deed::cured, 1, nullptr, true},
    {PassQuestKind::star3_challenge, Deed::stage_won_with_three_stars, 9},
    {PassQuestKind::use_fw, Deed::rune_used},
    {PassQuestKind::xilian_equip, Deed::polished, 10},
    {PassQuestKind::finish_union_quest, Deed::union_quest_done, 1, hasUnion},
    {PassQuestKind::finish_union_300_quest, Deed::hard_union_quest_done, 1, hasUnion},
    {PassQuestKind::finish_competion, Deed::tournament_quest_done, tournament::from_level},
    {PassQuestKind::use_car, Deed::trip_made, 1, hasCars},
    {PassQuestKind::transfer_patient, Deed::patient_handed_over, 1, hasUnion},
    {PassQuestKind::cure_transfer_patient, Deed::cured_of_others, 1, hasUnion},
    {PassQuestKind::daily_reward, Deed::gift_taken},
    {PassQuestKind::offline_reward, Deed::offline_earnings_taken},
    {PassQuestKind::dailyquest, Deed::daily_quest_done},
    {PassQuestKind::login, Deed::day_played},
    {PassQuestKind::lianxu_login, Deed::day_played, 1, nullptr, true},
    {PassQuestKind::study, Deed::study_begun, 15},
    {PassQuestKind::get_juankuan, Deed::own_safe_emptied},
    {PassQuestKind::sougua, Deed::other_safe_emptied},
    {PassQuestKind::visit_hospital, Deed::visited},
    {PassQuestKind::like_hospital, Deed::liked},
    {PassQuestKind::zuanpan, Deed::wheel_spun, 4},
    {PassQuestKind::cure_special_patient, Deed::cured_with_traits, 10},
    {PassQuestKind::use_balance_car, Deed::balance_car_ridden, 1, hasBalanceCar},
    {PassQuestKind::get_like, Deed::like_received, 1, hasAdmirers}};

const Kind& kindOf(const Row& row) {
    return *std::ranges::find(kinds, PassQuestKind{row.target_type}, &Kind::counts);
}

// --- A player's season

struct Pass {
    std::int64_t begins;
    int points;
    bool is_premium;
    int week;  // whose quests have been dealt
    // Who can be chosen on the last level, as the game is told.
    std::string offer;

    int level() const { return std::min(levels, points / points_for_level); }
};

struct Quest {
    enum class State { hidden, running, finished, collected };
    std::int64_t id;
    int row;
    // What had been counted when it began.
    std::int64_t before;
    State state;
};

void keep(const Player& player, const Pass& pass) {
    player.database.run("INSERT OR REPLACE INTO season_pass VALUES (?, ?, ?, ?, ?, ?)", player.id,
                        pass.begins, pass.points, pass.is_premium, pass.week, pass.offer);
}

// All of the season, and those that the game shows, in the order in which it counts them.
std::vector<Quest> allQuests(const Player& player) {
    return player.database.all<Quest>(
        "SELECT id, quest, before, state FROM pass_quest WHERE player = ? ORDER BY id", player.id);
}
std::vector<Quest> questsOf(const Player& player) {
    return player.database.all<Quest>(
        "SELECT id, quest, before, state FROM pass_quest WHERE player = ? AND state <> ? ORDER BY id",
        player.id, Quest::State::collected);
}

// The day of its beginning counts.
std::int64_t countedBefore(const Player& player, const Kind& kind) {
    return times(player, kind.deed) - (kind.deed == Deed::day_played ? timesToday(player, kind.deed) : 0);
}

std::int64_t progressOf(const Player& player, const Quest& quest) {
    const Row& row = *Row::get_data(quest.row);
    if (quest.state == Quest::State::hidden) return 0;
    if (quest.state != Quest::State::running) return row.target_num;
    const Kind& kind = kindOf(row);
    const auto since = times(player, kind.deed) - quest.before;
    return std::clamp<std::int64_t>(kind.in_a_row ? std::min(since, presentRun(player, kind.deed)) : since, 0,
                                    row.target_num);
}

// The rarest of the season so far, and rather something else than what hangs there. Whoever gets a kind again
// finds it a little harder.
const Row& nextQuest(const Player& player) {
    struct Dealt {
        int open = 0, ever = 0;
        auto operator<=>(const Dealt&) const = default;
    };
    std::map<PassQuestKind, Dealt> dealt;
    for (const Quest& quest : allQuests(player)) {
        Dealt& one = dealt[PassQuestKind{Row::get_data(quest.row)->target_type}];
        ++one.ever;
        one.open += quest.state != Quest::State::collected;
    }
    const auto level = held(player, Count::level);
    std::vector<PassQuestKind> fitting;
    for (const Kind& kind : kinds) {
        if (level < kind.from_level || (kind.has_means && !kind.has_means(player))) continue;
        if (!fitting.empty() && dealt[kind.counts] > dealt[fitting.front()]) continue;
        if (!fitting.empty() && dealt[kind.counts] < dealt[fitting.front()]) fitting.clear();
        fitting.push_back(kind.counts);
    }
    const auto chosen = player.world.random.oneOf(fitting);
    std::vector<const Row*> rows;
    for (const Row& row : Row::get_all_data()) {
        if (row.target_type == static_cast<int>(chosen)) rows.push_back(&row);
    }
    return *rows[static_cast<std::size_t>(dealt[chosen].ever) % rows.size()];
}

void deal(const Player& player, Quest::State state) {
    const Row& row = nextQuest(player);
    player.database.run("INSERT INTO pass_quest (player, quest, before, state) VALUES (?, ?, ?, ?)",
                        player.id, row.id, countedBefore(player, kindOf(row)), state);
}

void openWeek(const Player& player, Pass& pass, int week) {
    int opened = 0;
    for (const Quest& quest : questsOf(player)) {
        if (quest.state != Quest::State::hidden) continue;
        player.database.run("UPDATE pass_quest SET state = ?, before = ? WHERE id = ?", Quest::State::running,
                            countedBefore(player, kindOf(*Row::get_data(quest.row))), quest.id);
        ++opened;
    }
    while (opened++ < quests_a_week) deal(player, Quest::State::running);
    for (int i = 0; week < weeks && i < hidden_quests; ++i) deal(player, Quest::State::hidden);
    pass.week = week;
    keep(player, pass);
}

Pass beginSeason(const Player& player, const Edition& season) {
    player.database.run("DELETE FROM pass_quest WHERE player = ?", player.id);
    player.database.run("DELETE FROM pass_claim WHERE player = ?", player.id);
    return {.begins = season.begins, .points = 0, .is_premium = false, .week = 0, .offer = {}};
}

std::optional<Edition> seasonOf(const Player& player) {
    return player.world.almanac.running(Occasion::season_pass, player.now);
}
int weekOf(const Player& player, const Edition& season) {
    return static_cast<int>((player.now - season.begins) / seconds_a_week) + 1;
}
std::optional<Pass> lastPass(const Player& player) {
    return player.database.first<Pass>(
        "SELECT begins, points, premium, week, offer FROM season_pass WHERE player = ?", player.id);
}

// Of the season that runs, with the quests of this week; nothing between two seasons.
std::optional<Pass> passOf(const Player& player) {
    const auto season = seasonOf(player);
    if (!season) return {};
    auto pass = lastPass(player);
    if (!pass || pass->begins != season->begins) pass = beginSeason(player, *season);
    if (const int week = weekOf(player, *season); pass->week < week) openWeek(player, *pass, week);
    return pass;
}

// --- Rewards

bool isClaimed(const Player& player, Track track, int level) {
    return *player.database.first<bool>(
        "SELECT EXISTS (SELECT * FROM pass_claim WHERE player = ? AND track = ? AND level = ?)", player.id,
        track, level);
}

bool isClaimable(const Player& player, const Pass& pass, Track track, int level) {
    return level <= pass.level() && (track == Track::normal || pass.is_premium) &&
           rewardOf(track, level).number && !isClaimed(player, track, level);
}

Value claimsOf(const Player& player) {
    Value claims = {{"pay", Value::table()}, {"normal", Value::table()}};
    for (const Track track : tracks) {
        Value levels = Value::table();
        for (const int level : player.database.all<int>(
                 "SELECT level FROM pass_claim WHERE player = ? AND track = ?", player.id, track))
            levels.set(1000 + level, 1);
        claims.set(track == Track::premium ? "pay" : "normal", std::move(levels));
    }
    return claims;
}

// Officers whom no gallery has, before those whom one could hire; nobody who works here already.
std::vector<int> freeOfficers(const Player& player, const std::vector<int>& but, bool in_gallery) {
    std::vector<int> free;
    for (const auto& kind : vexa_table_employee::get_all_data()) {
        if (kind.isOfficer() && isInGallery(kind) == in_gallery && !std::ranges::count(but, kind.id) &&
            !employs(player, kind.id))
            free.push_back(kind.id);
    }
    return free;
}

std::vector<int> offered(const Pass& pass) {
    std::vector<int> staff;
    for (const auto& [place, kind] : unserialize(pass.offer)) staff.push_back(kind.whole());
    return staff;
}

// Whoever has been hired meanwhile gives way to another one.
void renewOffer(const Player& player, Pass& pass) {
    if (isClaimed(player, Track::premium, levels)) return;
    auto staff = offered(pass);
    std::erase_if(staff, [&](int kind) { return employs(player, kind); });
    while (staff.size() < staff_offered) {
        auto free = freeOfficers(player, staff, false);
        if (free.empty()) free = freeOfficers(player, staff, true);
        if (free.empty()) break;
        staff.push_back(player.world.random.oneOf(free));
    }
    const std::string offer = serialize(Value::list({staff.begin(), staff.end()}));
    if (offer == pass.offer) return;
    pass.offer = offer;
    keep(player, pass);
}

struct Gain {
    Track track;
    int level, kind, item, number;
};

int drawn(const Player& player, int kind) {
    switch (kind) {
        case kind::yellow_gear:
            return anyGear(player, 4);
        case kind::red_gear:
            return anyGear(player, 5);
        case kind::black_gear:
            return anyGear(player, 6);
        case kind::small_booster:
            return anyBooster(player, false);
        case kind::big_booster:
            return anyBooster(player, true);
        default:
            return itemOf(kind);
    }
}

// Nothing for a member of staff who isn't offered, or has come meanwhile.
std::optional<Gain> gainOf(const Player& player, const Pass& pass, Track track, int level,
                           const Value& chosen) {
    const Reward reward = rewardOf(track, level);
    if (reward.kind != kind::staff)
        return Gain{track, level, reward.kind, drawn(player, reward.kind), reward.number};
    const int who = chosen.whole();
    if (!std::ranges::count(offered(pass), who) || employs(player, who)) return {};
    return Gain{track, level, reward.kind, who, reward.number};
}

// All of it, or nothing.
bool pay(const Player& player, const std::vector<Gain>& gains) {
    std::vector<Change> goods;
    for (const Gain& gain : gains) goods.push_back({item(gain.item), gain.number});
    if (gains.empty() || !exchange(player, goods, Reason::none)) return false;
    for (const Gain& gain : gains)
        player.database.run("INSERT INTO pass_claim VALUES (?, ?, ?)", player.id, gain.track, gain.level);
    return true;
}

// --- What the game is told

Value described(const Player& player, const Quest& quest) {
    return {{"id", quest.row},
            {"cur_num", progressOf(player, quest)},
            {"finish", quest.state == Quest::State::finished ? 1 : 0},
            {"active", quest.state != Quest::State::hidden ? 1 : 0}};
}

std::string describedQuests(const Player& player) {
    std::vector<Value> list;
    for (const Quest& quest : questsOf(player)) list.push_back(described(player, quest));
    return serialize(Value::list(std::move(list)));
}

void sendState(Player& player, const Value& request) {
    auto pass = passOf(player);
    Value state = {{"active", pass ? "1" : "0"}};
    if (pass) {
        renewOffer(player, *pass);
        std::string staff;
        for (const int kind : offered(*pass)) staff += (staff.empty() ? "" : ",") + std::to_string(kind);
        state.set("left", std::to_string(seasonOf(player)->ends - player.now));
        state.set("is_pay", pass->is_premium ? "1" : "0");
        state.set("cur_level", std::to_string(pass->level()));
        state.set("points", std::to_string(pass->points));
        state.set("reward_record", serialize(claimsOf(player)));
        state.set("quest_list", describedQuests(player));
        state.set("m_id", staff);
    }
    if (request["action"].integer() == 1) state.set("action", "1");
    player.send("get_pass_match_resp", state);
}

// A week or a season has begun.
void keepUp(const Player& player) {
    const auto season = seasonOf(player);
    const auto pass = lastPass(player);
    if (!season || !pass || (pass->begins == season->begins && pass->week >= weekOf(player, *season))) return;
    Player owner = player;
    sendState(owner, {});
}

void hear(const Player& player, Deed deed, std::int64_t, int) {
    if (!std::ranges::count(kinds, deed, &Kind::deed)) return;
    Value changed = Value::table();
    std::vector<Value> finished;
    int place = 0;
    for (Quest& quest : questsOf(player)) {
        ++place;
        const Row& row = *Row::get_data(quest.row);
        if (quest.state != Quest::State::running || kindOf(row).deed != deed) continue;
        if (progressOf(player, quest) >= row.target_num) {
            quest.state = Quest::State::finished;
            player.database.run("UPDATE pass_quest SET state = ? WHERE id = ?", quest.state, quest.id);
            finished.emplace_back(row.id);
        }
        changed.set(place, described(player, quest));
    }
    if (changed.size())
        player.send("update_pass_quest_resp", {{"quest_item_lst", serialize(changed)},
                                               {"finish_lst", serialize(Value::list(finished))}});
}

// --- What the player does

void addPoints(const Player& player, Pass& pass, int points) {
    const int before = pass.level();
    pass.points = std::min(levels * points_for_level, pass.points + points);
    keep(player, pass);
    if (before < levels && pass.level() == levels) did(player, Deed::pass_completed);
}

// Visits and all else the server sees itself.
void countRide(Player& player, const Value& request) {
    constexpr double seconds = 2;
    constexpr int saved = 20;
    if (PassQuestKind{request["tp"].whole()} == PassQuestKind::use_balance_car && hasBalanceCar(player) &&
        keepsPace(player, "balance car", seconds, saved))
        did(player, Deed::balance_car_ridden);
}

void collectQuest(Player& player, const Value& request) {
    auto pass = passOf(player);
    const auto quests = questsOf(player);
    const auto place = numberIn(request["index"], 1, static_cast<int>(quests.size()));
    if (!pass || !place || quests[static_cast<std::size_t>(*place) - 1].state != Quest::State::finished)
        return player.send("finish_pass_quest_resp", {{"ret", refused}});
    const Quest& quest = quests[static_cast<std::size_t>(*place) - 1];
    player.database.run("UPDATE pass_quest SET state = ? WHERE id = ?", Quest::State::collected, quest.id);
    const int before = pass->level();
    addPoints(player, *pass, Row::get_data(quest.row)->quest_score);
    Value answer = {
        {"ret", done}, {"points", std::to_string(pass->points)}, {"quest_list", describedQuests(player)}};
    if (pass->level() != before) answer.set("cur_level", std::to_string(pass->level()));
    player.send("finish_pass_quest_resp", answer);
}

void payReward(Player& player, const Value& request) {
    const auto refuse = [&] { player.send("get_pass_reward_resp", {{"ret", refused}}); };
    const auto pass = passOf(player);
    const auto track = numberIn(request["tp"], 1, 2);
    const auto level = numberIn(request["index"], 1, levels);
    if (!pass || !track || !level || !isClaimable(player, *pass, Track{*track}, *level)) return refuse();
    const auto gain = gainOf(player, *pass, Track{*track}, *level, request["m_id"]);
    if (!gain || !pay(player, {*gain})) return refuse();
    player.send("get_pass_reward_resp", {{"ret", done},
                                         {"index", std::to_string(*level)},
                                         {"tp", std::to_string(*track)},
                                         {"reward_item", std::to_string(gain->item)},
                                         {"reward_num", std::to_string(gain->number)},
                                         {"reward_record", serialize(claimsOf(player))}});
}

void payAllRewards(Player& player, const Value& request) {
    const auto refuse = [&] { player.send("clear_pass_reward_resp", {{"ret", refused}}); };
    const auto pass = passOf(player);
    if (!pass) return refuse();
    std::vector<Gain> gains;
    std::vector<Value> list;
    for (int level = 1; level <= pass->level(); ++level) {
        for (const Track track : tracks) {
            if (!isClaimable(player, *pass, track, level)) continue;
            const auto gain = gainOf(player, *pass, track, level, request["m_id"]);
            if (!gain) return refuse();
            gains.push_back(*gain);
            list.push_back({{"tp", gain->kind}, {"id", gain->item}, {"num", gain->number}});
        }
    }
    if (!pay(player, gains)) return refuse();
    player.send("clear_pass_reward_resp", {{"ret", done},
                                           {"reward_record", serialize(claimsOf(player))},
                                           {"all_reward_lst", serialize(Value::list(std::move(list)))}});
}

void buyPremium(Player& player, const Value&) {
    auto pass = passOf(player);
    const bool is_paid =
        pass && !pass->is_premium && exchange(player, {{Count::gems, -premium_price}}, Reason::none);
    if (is_paid) {
        pass->is_premium = true;
        keep(player, *pass);
    }
    player.send("buy_supperpass_resp", {{"ret", is_paid ? done : refused}});
}

void buyLevel(Player& player, const Value&) {
    auto pass = passOf(player);
    if (!pass || pass->level() == levels || !exchange(player, {{Count::gems, -level_price}}, Reason::none))
        return player.send("upgrade_pass_lv_resp", {{"ret", refused}});
    addPoints(player, *pass, points_for_level);
    player.send("upgrade_pass_lv_resp", {{"ret", done},
                                         {"cur_level", std::to_string(pass->level())},
                                         {"points", std::to_string(pass->points)}});
}

const Feature feature({
    .name = "season_pass",
    .tables = {"CREATE TABLE season_pass (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " begins INTEGER NOT NULL, points INTEGER NOT NULL, premium INTEGER NOT NULL,"
               " week INTEGER NOT NULL, offer TEXT NOT NULL);"
               "CREATE TABLE pass_quest (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, quest INTEGER NOT NULL,"
               " before INTEGER NOT NULL, state INTEGER NOT NULL);"
               "CREATE INDEX pass_quest_player ON pass_quest (player);"
               "CREATE TABLE pass_claim (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " track INTEGER NOT NULL, level INTEGER NOT NULL, PRIMARY KEY (player, track, level))"
               " WITHOUT ROWID"},
    .handlers = {{"get_pass_match", sendState},
                 {"add_pass_progress", countRide},
                 {"finish_pass_quest", collectQuest},
                 {"get_pass_reward", payReward},
                 {"buy_supperpass", buyPremium},
                 {"upgrade_pass_lv", buyLevel},
                 {"clear_pass_reward", payAllRewards}},
    .hears = hear,
    .minute = keepUp,
});

}  // namespace
}  // namespace server
