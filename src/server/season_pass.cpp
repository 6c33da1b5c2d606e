// The season pass: quests for what one does anyway, points for them, and a reward on each level. Who has the
// premium pass takes a second one, and a member of staff from the last level.
#include "data/season_pass.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "data/staff_rules.h"
#include "framework/serialize.h"
#include "server/answers.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/mail.h"
#include "server/pass_quests.h"
#include "server/prizes.h"
#include "server/staff.h"
#include "server/why.h"

namespace server {
namespace {

using namespace season_pass;

// renewOffer fills the offer up to this many and stops short only when no officer is left to add.
constexpr std::size_t staff_offered = 3;

// --- A player's season

struct Pass {
    // Also tells one season from another: isOver compares it with the almanac, and passShown with
    // the season that the game names in its request.
    std::int64_t begins;
    // addPoints keeps this at or below levels * points_for_level.
    int points;
    bool is_premium;
    int week;  // whose quests have been dealt
    // Who can be chosen on the last level, as the game is told.
    std::string offer;

    // The division rounds down, so one point short of a level still counts as the level below it,
    // and a new pass stands at level 0, which has no rewards.
    int level() const { return std::min(levels, points / points_for_level); }
};

// Stores the whole pass in the player's one row. The values go in without column names, so their
// order must be that of the table at the end of the file.
void keep(const Player& player, const Pass& pass) {
    player.database.run("INSERT OR REPLACE INTO season_pass VALUES (?, ?, ?, ?, ?, ?)", player.id,
                        pass.begins, pass.points, pass.is_premium, pass.week, pass.offer);
}

std::optional<Edition> seasonOf(const Player& player) {
    return player.world.almanac.running(Occasion::season_pass, player.now);
}
// Counts from 1: six days after the beginning the division gives 0 and the week is 1, and exactly
// seven days after it the week is 2. The 0 in a new pass is therefore below the first week.
int weekOf(const Player& player, const Edition& season) {
    return static_cast<int>((player.now - season.begins) / seconds_a_week) + 1;
}
// The pass as it is stored, even when its season is over. Only passOf ends an old one or begins a
// new one, so whoever needs a valid pass asks there. The columns are chosen in the order of the
// fields of Pass.
std::optional<Pass> lastPass(const Player& player) {
    return player.database.first<Pass>(
        "SELECT begins, points, premium, week, offer FROM season_pass WHERE player = ?", player.id);
}

// --- Rewards

bool isClaimed(const Player& player, Track track, int level) {
    return player.database.has("SELECT 1 FROM pass_claim WHERE player = ? AND track = ? AND level = ?",
                               player.id, track, level);
}

// A reward whose number is 0 is none, so a level may be empty on one track. The database is asked
// last, after what can be told from the pass alone.
bool isClaimable(const Player& player, const Pass& pass, Track track, int level) {
    return level <= pass.level() && (track == Track::normal || pass.is_premium) &&
           rewardOf(track, level).number && !isClaimed(player, track, level);
}

// What has been taken, as the game reads it: under each track a table with the key 1000 + level,
// so level 7 is 1007. Both tables are there even when nothing was taken.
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
    for (const auto& kind : EmployeeRow::all()) {
        if (kind.isOfficer() && isInGallery(kind) == in_gallery && !std::ranges::count(but, kind.id) &&
            !employs(player, kind.id))
            free.push_back(kind.id);
    }
    return free;
}

// In the order in which they were stored; endSeason relies on it when it takes the first one.
std::vector<int> offered(const Pass& pass) {
    std::vector<int> staff;
    for (const auto& [place, kind] : unserialize(pass.offer)) staff.push_back(kind.whole());
    return staff;
}

// Whoever has been hired meanwhile gives way to another one.
void renewOffer(const Player& player, Pass& pass) {
    // Once the last premium reward is taken there is nothing left to choose, so the old offer
    // stays as it was.
    if (isClaimed(player, Track::premium, levels)) return;
    auto staff = offered(pass);
    std::erase_if(staff, [&](int kind) { return employs(player, kind); });
    // The free ones are looked up anew each time, without those just added, so nobody is offered
    // twice. Officers from the gallery come in only when there are no others.
    while (staff.size() < staff_offered) {
        auto free = freeOfficers(player, staff, false);
        if (free.empty()) free = freeOfficers(player, staff, true);
        if (free.empty()) break;
        staff.push_back(player.world.random.oneOf(free));
    }
    // Those who stay keep their places, so an offer that is still good gives the same text and
    // nothing is written.
    const std::string offer = serialize(Value::list({staff.begin(), staff.end()}));
    if (offer == pass.offer) return;
    pass.offer = offer;
    keep(player, pass);
}

// One reward on its way to the player. Track and level are for the record of the claim, item and
// number for the exchange; the kind only goes into the list that payAllRewards sends.
struct Gain {
    Track track;
    int level, kind, item, number;
};

// The item behind a kind of reward. gainOf calls this once and puts the result into the Gain, so
// what is paid and what the game is told of are the same item.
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
    // The choice counts only for a reward of the kind staff; for the others it is ignored,
    // whatever the request says.
    const int who = chosen.whole();
    if (!std::ranges::count(offered(pass), who) || employs(player, who)) return {};
    return Gain{track, level, reward.kind, who, reward.number};
}

// All of it, or nothing.
bool pay(const Player& player, const std::vector<Gain>& gains) {
    std::vector<Change> goods;
    for (const Gain& gain : gains) goods.push_back({item(gain.item), gain.number});
    if (gains.empty()) return refuse(player, Why::was_taken_before);
    // The goods go first: when the exchange fails, no claim is written and the rewards can still
    // be taken later. One exchange for all gains means that one failure holds back the whole lot.
    if (!exchange(player, goods, Reason::none)) return false;
    for (const Gain& gain : gains)
        player.database.run("INSERT INTO pass_claim VALUES (?, ?, ?)", player.id, gain.track, gain.level);
    return true;
}

// --- From one season to the next

void addPoints(const Player& player, Pass& pass, int points) {
    // Taken before the points are added, so that the deed counts only on the step that reaches the
    // last level, and not again for points that come after it.
    const int before = pass.level();
    // Points beyond the last level are cut off here.
    pass.points = std::min(levels * points_for_level, pass.points + points);
    keep(player, pass);
    if (before < levels && pass.level() == levels) did(player, Deed::pass_completed);
}

// What was earned and not taken is the player's all the same. Of the last level's strangers the first one
// comes.
void endSeason(const Player& player, Pass& pass) {
    constexpr int about_it = 10105;
    // What the dropped quests still bring has to be added first, since it may lift the level up to
    // which the rewards below are paid.
    addPoints(player, pass, dropPassQuests(player));
    // Whoever was hired since the last look is replaced now, so that the first of the offer is
    // somebody who can still come.
    renewOffer(player, pass);
    const auto staff = offered(pass);
    // Before its building opens, nobody knows of a pass.
    const int reached = held(player, Count::level) < from_level ? 0 : pass.level();
    bool is_left = false;
    for (int level = 1; level <= reached; ++level) {
        for (const Track track : tracks) {
            if (!isClaimable(player, pass, track, level)) continue;
            // With nobody to offer, the choice is 0, which isn't in the offer: gainOf then gives
            // nothing, and only that reward is left out.
            const auto gain = gainOf(player, pass, track, level, staff.empty() ? 0 : staff.front());
            // Each reward is paid by itself, unlike in payAllRewards, so one that can't be paid
            // doesn't hold back the others.
            if (gain && pay(player, {*gain})) is_left = true;
        }
    }
    if (is_left) sendLetter(player, {about_it});
    // A claim doesn't say which season it is from. Left here, it would count as taken in the next
    // one; deleted before the loop, everything would be paid a second time.
    player.database.run("DELETE FROM pass_claim WHERE player = ?", player.id);
    player.database.run("DELETE FROM season_pass WHERE player = ?", player.id);
}

// Whoever runs the server may have left it out of the almanac by mistake, and put it back: then it goes on.
bool isOver(const Player& player, const Pass& pass, const std::optional<Edition>& season) {
    constexpr std::int64_t time_to_notice = 3 * seconds_a_day;
    // While a season runs, only its beginning counts: a pass with another one is over at once,
    // without the days below.
    if (season) return pass.begins != season->begins;
    const auto last = player.world.almanac.last(Occasion::season_pass, player.now);
    // Without a running season, the pass waits as long as the almanac's last edition is its own
    // and ended less than three days ago. Two days after the end it is still kept; at three days
    // it is over.
    return !last || last->begins != pass.begins || player.now >= last->ends + time_to_notice;
}

// Of the season that runs, with the quests of this week; nothing between two seasons.
std::optional<Pass> passOf(const Player& player) {
    const auto season = seasonOf(player);
    auto pass = lastPass(player);
    // The old pass must be paid out and deleted before a new one is made, because both would use
    // the player's one row.
    if (pass && isOver(player, *pass, season)) {
        endSeason(player, *pass);
        pass.reset();
    }
    // A pass that still waits after its season stays in the database, but nobody gets to see it.
    if (!season) return {};
    if (!pass) pass = {.begins = season->begins, .points = 0, .is_premium = false, .week = 0, .offer = {}};
    // A new pass has week 0, so it gets its quests and is first stored here. Who comes back after
    // some weeks has them dealt once, with the number of the current week.
    if (const int week = weekOf(player, *season); pass->week < week) {
        dealPassQuests(player, week);
        pass->week = week;
        keep(player, *pass);
    }
    return pass;
}

// --- What the game is told

void tellState(const Player& player, bool opens_window = false) {
    // This does more than tell: passOf may pay out an old season, begin a new one and deal quests,
    // and renewOffer may change the offer.
    auto pass = passOf(player);
    Value state = {{"active", pass ? "1" : "0"}};
    if (pass) {
        renewOffer(player, *pass);
        std::string staff;
        for (const int kind : offered(*pass)) staff += (staff.empty() ? "" : ",") + std::to_string(kind);
        state.set("season", pass->begins);
        // There is a season to look into, since passOf returns a pass only while one runs.
        state.set("left", std::to_string(seasonOf(player)->ends - player.now));
        state.set("is_pay", pass->is_premium ? "1" : "0");
        state.set("cur_level", std::to_string(pass->level()));
        state.set("points", std::to_string(pass->points));
        state.set("reward_record", serialize(claimsOf(player)));
        state.set("quest_list", passQuests(player));
        // The offer as one text with commas: the kinds 5, 8 and 12 become "5,8,12".
        state.set("m_id", staff);
    }
    if (opens_window) state.set("action", "1");
    player.send("get_pass_match_resp", state);
}

void sendState(Player& player, const Value& request) {
    tellState(player, request["action"].integer() == 1);
}

// A week or a season has begun, or the last one is over.
void keepUp(const Player& player) {
    // Only looks at what is stored, so in an ordinary minute nothing is written. When something
    // has changed, tellState does the work through passOf. A pass that waits after its season also
    // counts as a change, and so it is paid out once its days are over.
    const auto season = seasonOf(player);
    const auto pass = lastPass(player);
    const bool is_known =
        season ? pass && pass->begins == season->begins && pass->week >= weekOf(player, *season) : !pass;
    if (!is_known) tellState(player);
}

void tellAll(World& world, const Edition&) {
    for (const auto& [id, game] : world.online) tellState({world, id});
}

// --- What the player does

// The game may still show a season that is over, and has been paid out: nothing of it is meant for the next.
std::optional<Pass> passShown(const Player& player, const Value& request) {
    auto pass = passOf(player);
    // The game sends back the beginning that tellState gave it as "season".
    if (pass && pass->begins != request["season"].integer()) pass.reset();
    if (!pass) refuse(player, Why::season_is_over);
    return pass;
}

// And how things stand: the game has shown something else.
void answerNo(const Player& player, std::string_view answer) {
    player.send(answer, {{"ret", refused}});
    tellState(player);
}

void collectQuest(Player& player, const Value& request) {
    auto pass = passShown(player, request);
    const int score = pass ? collectPassQuest(player, request["index"], pass->week) : 0;
    // Without a pass, passShown has already given its reason, and this one must not replace it.
    if (pass && !score) refuse(player, Why::has_changed);
    if (!score) return answerNo(player, "finish_pass_quest_resp");
    const int before = pass->level();
    addPoints(player, *pass, score);
    Value answer = {
        {"ret", done}, {"points", std::to_string(pass->points)}, {"quest_list", passQuests(player)}};
    if (pass->level() != before) answer.set("cur_level", std::to_string(pass->level()));
    player.send("finish_pass_quest_resp", answer);
}

void payReward(Player& player, const Value& request) {
    const auto pass = passShown(player, request);
    // Both numbers come from the game and are checked before one becomes a Track and the other a
    // level.
    const auto track = numberIn(request["tp"], 1, 2);
    const auto level = numberIn(request["index"], 1, levels);
    if (!pass || !track || !level) return answerNo(player, "get_pass_reward_resp");
    const bool is_there =
        isClaimable(player, *pass, Track{*track}, *level) || refuse(player, Why::was_taken_before);
    // The game's choice of an officer is looked at only when the reward can be claimed at all.
    const auto gain = is_there ? gainOf(player, *pass, Track{*track}, *level, request["m_id"]) : std::nullopt;
    if (is_there && !gain) refuse(player, Why::has_changed);
    if (!gain || !pay(player, {*gain})) return answerNo(player, "get_pass_reward_resp");
    player.send("get_pass_reward_resp", {{"ret", done},
                                         {"index", std::to_string(*level)},
                                         {"tp", std::to_string(*track)},
                                         {"reward_item", std::to_string(gain->item)},
                                         {"reward_num", std::to_string(gain->number)},
                                         {"reward_record", serialize(claimsOf(player))}});
}

void payAllRewards(Player& player, const Value& request) {
    const auto pass = passShown(player, request);
    if (!pass) return answerNo(player, "clear_pass_reward_resp");
    // Everything is gathered before anything is paid: each track and level is visited once, and
    // pay then takes the lot in one exchange. When nothing is left to take, pay refuses the empty
    // list.
    std::vector<Gain> gains;
    std::vector<Value> list;
    for (int level = 1; level <= pass->level(); ++level) {
        for (const Track track : tracks) {
            if (!isClaimable(player, *pass, track, level)) continue;
            const auto gain = gainOf(player, *pass, track, level, request["m_id"]);
            // Somebody else can still be chosen for the last level.
            if (!gain) continue;
            gains.push_back(*gain);
            list.push_back({{"tp", gain->kind}, {"id", gain->item}, {"num", gain->number}});
        }
    }
    if (!pay(player, gains)) return answerNo(player, "clear_pass_reward_resp");
    player.send("clear_pass_reward_resp", {{"ret", done},
                                           {"reward_record", serialize(claimsOf(player))},
                                           {"all_reward_lst", serialize(Value::list(std::move(list)))}});
}

void buyPremium(Player& player, const Value& request) {
    auto pass = passShown(player, request);
    // The gems go last, after the checks, so nobody pays for a premium pass they already have.
    const bool is_paid = pass && (!pass->is_premium || refuse(player, Why::has_changed)) &&
                         exchange(player, {{Count::gems, -premium_price}}, Reason::none);
    if (!is_paid) return answerNo(player, "buy_supperpass_resp");
    pass->is_premium = true;
    keep(player, *pass);
    player.send("buy_supperpass_resp", {{"ret", done}});
}

void buyLevel(Player& player, const Value& request) {
    auto pass = passShown(player, request);
    const bool is_paid = pass && (pass->level() < levels || refuse(player, Why::has_changed)) &&
                         exchange(player, {{Count::gems, -level_price}}, Reason::none);
    if (!is_paid) return answerNo(player, "upgrade_pass_lv_resp");
    // A whole level's worth of points, so progress within a level is kept: from halfway through
    // level 3 one comes to halfway through level 4. On the step to the last level, addPoints cuts
    // off the rest.
    addPoints(player, *pass, points_for_level);
    player.send("upgrade_pass_lv_resp", {{"ret", done},
                                         {"cur_level", std::to_string(pass->level())},
                                         {"points", std::to_string(pass->points)}});
}

// keep and pay insert by position, so the columns of season_pass and pass_claim must stay in the
// order of their values. The key of pass_claim allows each reward once, and that of season_pass
// one pass for each player.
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
                 {"finish_pass_quest", collectQuest},
                 {"get_pass_reward", payReward},
                 {"buy_supperpass", buyPremium},
                 {"upgrade_pass_lv", buyLevel},
                 {"clear_pass_reward", payAllRewards}},
    .holds = {{.occasion = Occasion::season_pass, .moves = tellAll}},
    .minute = keepUp,
});

}  // namespace
}  // namespace server
