// The player's achievements, and the face that goes with them.
#include "server/achievements.h"

#include <algorithm>
#include <ctime>
#include <iterator>
#include <limits>
#include <set>
#include <string>

#include "data/expansions.h"
#include "data/faces.h"
#include "data/quests.h"
#include "framework/serialize.h"
#include "server/expansions.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/likes.h"
#include "server/pace.h"
#include "server/quota.h"
#include "server/records.h"
#include "server/rooms.h"
#include "server/staff.h"
#include "server/until_heard.h"

namespace server {
namespace {

using Goal = AchievementGoal;

// What counts for a chain of achievements.
struct Chain {
    // The same number as small_type in the achievements' rows: check() and progressOf() take it as
    // a plain int.
    Goal goal;
    // Either a Deed, which hear() can react to when it happens, or a Standing, which is looked at
    // in checkAll().
    Measure measure;
    int disease = 0;  // nobody else brings it about
};
// Read in two directions: by goal in progressOf() and report(), by measure in hear(). One deed may
// stand under several goals. Cures in a row and in a day have cases of their own in progressOf(),
// but need their lines here so that hear() checks them at each cure. Goals without a line, such as
// the best star or the scenes, wait for checkAll().
constexpr Chain chains[] = {{Goal::rescues, Deed::rescued},
                            {Goal::short_diagnoses, Deed::diagnosed_early},
                            {Goal::vampire_bites, Deed::vampire_bit, 201002},
                            {Goal::fires, Deed::fire_put_out, 203000},
                            {Goal::sleepers, Deed::sleeper_woken, 203003},
                            {Goal::possessions, Deed::possession_ended, 203006},
                            {Goal::clouds, Deed::cloud_cleared, 204008},
                            {Goal::patients_looked_at, Deed::patient_looked_at},
                            {Goal::stage_stars, Standing::stage_stars},
                            {Goal::staff_hired, Deed::hired},
                            {Goal::books_read, Deed::book_read},
                            {Goal::polishes, Deed::polished},
                            {Goal::studies, Deed::study_ended},
                            {Goal::cures, Deed::cured},
                            {Goal::perfect_emergencies, Deed::emergency_mastered},
                            {Goal::cures_in_a_row, Deed::cured},
                            {Goal::praises, Deed::thanked},
                            {Goal::research_levels, Deed::researched},
                            {Goal::cures_in_a_day, Deed::cured},
                            {Goal::transferred_cures, Deed::cured_of_others},
                            {Goal::thieves, Deed::thief_caught},
                            {Goal::inspections, Deed::inspector_received},
                            {Goal::visits, Deed::visited},
                            {Goal::spins, Deed::wheel_spun},
                            {Goal::donation_boxes, Deed::other_safe_emptied},
                            {Goal::tournament_quests, Deed::tournament_quest_done},
                            {Goal::money_earned, Deed::money_earned},
                            {Goal::staff_renamed, Deed::member_renamed},
                            {Goal::staff_dismissed, Deed::dismissed},
                            {Goal::staff_quit, Deed::quit},
                            {Goal::dormitories, Deed::dormitory_opened},
                            {Goal::gear_put_on, Deed::dressed},
                            {Goal::gear_lines_opened, Deed::gear_line_opened},
                            {Goal::experience_swaps, Deed::experience_swapped},
                            {Goal::skills_forgotten, Deed::skill_forgotten},
                            {Goal::statues, Deed::statue_dedicated},
                            {Goal::energy_drinks, Deed::energy_drunk},
                            {Goal::applicants_refreshed, Deed::applicants_bought},
                            {Goal::raises, Deed::raised},
                            {Goal::own_gear, Deed::own_gear_awakened},
                            {Goal::vehicles, Deed::vehicle_bought},
                            {Goal::room_upgrades, Deed::room_upgraded},
                            {Goal::devices_bought, Deed::device_bought},
                            {Goal::union_quests, Deed::union_quest_done},
                            {Goal::likes, Deed::like_received},
                            {Goal::days, Deed::day_played},
                            {Goal::daily_quests, Deed::daily_quest_done},
                            {Goal::bankruptcies, Deed::bankrupt},
                            {Goal::hospital_renamed, Deed::hospital_renamed},
                            {Goal::rabbits, Deed::rabbit_caught},
                            {Goal::easter_goods, Deed::easter_good_taken},
                            {Goal::red_packets, Deed::packet_opened},
                            {Goal::sock_goods, Deed::sock_good_taken},
                            {Goal::moon_cake_goods, Deed::cake_good_taken},
                            {Goal::party_goods, Deed::party_good_taken},
                            {Goal::passes_completed, Deed::pass_completed},
                            {Goal::jackpots, Deed::jackpot_won},
                            {Goal::offline_earnings, Deed::offline_earnings_taken},
                            {Goal::full_calendars, Deed::calendar_filled},
                            {Goal::litter, Deed::litter_cleared},
                            {Goal::reward_boxes, Deed::box_opened},
                            {Goal::perfect_own_gear, Deed::own_gear_perfected},
                            {Goal::staff_employed, Standing::staff},
                            {Goal::hospital_level, Standing::level},
                            {Goal::lands, Standing::lands},
                            {Goal::rooms, Standing::rooms},
                            {Goal::hospital_score, Standing::score}};

std::int64_t scenesOf(const Player& player) {
    return std::ranges::count_if(ExpansionRow::all(), [&](const auto& expansion) {
        return kindOf(expansion) == ExpansionKind::scene && ownsExpansion(player, expansion.id);
    });
}

// Gives 0 for a hospital without staff.
std::int64_t bestStar(const Player& player) {
    int best = 0;
    for (const Member& member : staffOf(player)) best = std::max(best, member.star);
    return best;
}

std::int64_t bestSummerRun(const Player& player) {
    // What is recorded with this deed is the number of stars, so the greatest subject is the best
    // run. The check for an empty list is needed, because there is no maximum of nothing.
    const auto stars = subjectsOf(player, Deed::summer_run_won);
    return stars.empty() ? 0 : std::ranges::max(stars);
}

std::int64_t achieved(const Player& player) {
    // A count gives a row even when it is 0, so there is a value to read.
    return *player.database.first<std::int64_t>("SELECT count(*) FROM achievement WHERE player = ?",
                                                player.id);
}

// How far the player is in a chain.
std::int64_t progressOf(const Player& player, int chain) {
    // A kind of staff, or a disease.
    constexpr int first_kind = 10000, first_disease = 200000;
    // The higher bound has to be asked first. 201002 is above both, and would otherwise be looked
    // up as a kind of staff; 10003 passes this line and is counted as hirings of that kind.
    if (chain >= first_disease) return times(player, Deed::cured, chain);
    if (chain >= first_kind) return times(player, Deed::hired, chain);
    constexpr int pet = 1006;
    // Numbers below both bounds are goals. Those with a case here need more than the plain total
    // or standing that the default takes from the table.
    switch (const Goal goal{chain}) {
        case Goal::cures_in_a_row:
            return longestRun(player, Deed::cured);
        case Goal::cures_in_a_day:
            return timesOnBestDay(player, Deed::cured);
        case Goal::best_star:
            return bestStar(player);
        case Goal::scenes:
            return scenesOf(player);
        case Goal::pets:
            // Owning it counts as 1, not owning it as 0.
            return ownsExpansion(player, pet);
        // A crowd that only looks in makes nobody popular.
        case Goal::likes:
            return times(player, Deed::like_received, from_a_player);
        case Goal::diseases:
            return static_cast<std::int64_t>(subjectsOf(player, Deed::cured).size());
        case Goal::summer_stars:
            return bestSummerRun(player);
        case Goal::achievements:
            return achieved(player);
        default: {
            // A chain that has neither a case nor a line in the table stays at 0 rather than
            // failing.
            const auto* const found = std::ranges::find(chains, goal, &Chain::goal);
            return found == std::end(chains) ? 0 : measured(player, found->measure);
        }
    }
}

// --- What is achieved stays so, with its date.

std::string dateOf(std::int64_t seconds) {
    // The date is reckoned in UTC, so it changes at midnight there and not where the player lives.
    const auto when = static_cast<std::time_t>(seconds);
    std::tm parts{};
    ::gmtime_r(&when, &parts);
    // Ten characters and the closing zero fit in, as in "2001-02-03". What strftime returns is the
    // length of the text, and so gives the string its size.
    char text[16];
    return {text, std::strftime(text, sizeof text, "%Y-%m-%d", &parts)};
}

// A since of 0 means not achieved yet: then the true progress is sent, and no date. Afterwards
// progress never shows less than the target: with 7 left of the 10 that were needed, it still says
// 10.
Value described(const AchievementRow& row, std::int64_t progress, std::int64_t since) {
    // Some of it can be lost again, such as staff: what was achieved with it stays.
    if (since) progress = std::max<std::int64_t>(progress, row.target_1);
    Value record = {{"id", row.id}, {"finish_num", progress}, {"time", since}};
    if (since) record.set("date", dateOf(since));
    return record;
}

// --- The players' order by their points. Beyond the first 500 nobody is told a place.

void setPoints(const Player& player, std::int64_t points) {
    player.database.run("INSERT OR REPLACE INTO achievement_points VALUES (?, ?)", player.id, points);
}

// achievementRank() counts from 1, but the message counts from 0, so the first place goes out as
// "0". Whoever has no place gets no such field.
void addRank(const Player& player, Value& message) {
    if (const auto rank = achievementRank(player)) message.set("rank", std::to_string(*rank - 1));
}

// --- What the player is told

void achieve(const Player& player, const AchievementRow& row, std::int64_t progress) {
    // Several ways lead here, and checkAll() comes again with what was achieved long ago. A row
    // that exists already is left alone, and then there are neither points nor news a second time.
    if (!player.database.run("INSERT OR IGNORE INTO achievement VALUES (?, ?, ?)", player.id, row.id,
                             player.now))
        return;
    // Adds to the stored sum, before addRank() below reads it: the rank in the news already
    // includes this achievement.
    setPoints(player, achievementPoints(player) + row.point_reward);
    Value news = {{"id", std::to_string(row.id)}, {"data", serialize(described(row, progress, player.now))}};
    // Registers the news and gets the number that it is sent with. The rank is added after that,
    // just before sending.
    const auto number = untilHeard(player, "achievement_update", news);
    addRank(player, news);
    player.send("achievement_update", news, number);
}

// What has just been gained of the progress may have reached the next steps.
void check(const Player& player, int chain, std::int64_t gained) {
    // The progress already contains what was gained. With 12 now and 3 gained, it was 9 before:
    // targets of 10, 11 and 12 are new, while 9 was reached earlier. One large gain can so reach
    // several steps at once.
    const auto progress = progressOf(player, chain);
    for (const auto& row : AchievementRow::all()) {
        if (row.small_type == chain && progress >= row.target_1 && row.target_1 > progress - gained)
            achieve(player, row, progress);
    }
}

// Called with a deed when it is recorded, and how often it was done. What the deed was about is
// needed only for the chains of a single kind of staff or disease.
void hear(const Player& player, Deed deed, std::int64_t times, int what) {
    for (const Chain& chain : chains) {
        // There is no stop at the first match: a single cure checks the total, the longest run and
        // the best day.
        if (chain.measure == Measure(deed)) check(player, static_cast<int>(chain.goal), times);
    }
    // Kinds of staff and diseases have no line in the table, since their own numbers name their
    // chains, just as progressOf() reads them.
    if (deed == Deed::hired || deed == Deed::cured) check(player, what, times);
}

// Much of it is what the hospital has, however it came by it.
void checkAll(const Player& player) {
    // Many rows may belong to one chain. The set has each chain checked once, and check() then
    // goes through its rows.
    std::set<int> all;
    for (const auto& row : AchievementRow::all()) all.insert(row.small_type);
    // The greatest number as the gain puts the earlier progress far below zero, so each target
    // that has been reached counts as new. achieve() then sorts out those that are already
    // recorded.
    for (const int chain : all) check(player, chain, std::numeric_limits<std::int64_t>::max());
}

// Sends the whole list and, on the way, reckons the points anew from the rows that are achieved.
// That also puts the stored sum right when it differs, for example after a row's reward has
// changed.
void sendAll(const Player& player) {
    Value list = Value::table();
    std::int64_t points = 0;
    for (const auto& row : AchievementRow::all()) {
        const auto since = player.database.first<std::int64_t>(
            "SELECT since FROM achievement WHERE player = ? AND id = ?", player.id, row.id);
        const auto progress = progressOf(player, row.small_type);
        if (since) points += row.point_reward;
        // Rows without any progress are left out. One that was achieved stays in the list, even if
        // its progress has fallen back to 0.
        if (progress || since)
            list.set(std::to_string(row.id), serialize(described(row, progress, since.value_or(0))));
    }
    // Has to happen before addRank(), which finds the place by the stored points.
    if (points != achievementPoints(player)) setPoints(player, points);
    Value answer = {{"rs", std::move(list)}};
    addRank(player, answer);
    player.send("achievement_resp", answer);
}

// Opens the book: its first page shows the latest.
void openBook(Player& player, const Value&) {
    sendAll(player);
    struct Achieved {
        int id;
        std::int64_t since;
    };
    constexpr int on_first_page = 4;
    Value latest = Value::table();
    int place = 0;
    // Of several with the same time, the higher id comes first, so that the order is the same at
    // each opening.
    for (const auto& [id, since] : player.database.all<Achieved>(
             "SELECT id, since FROM achievement WHERE player = ? ORDER BY since DESC, id DESC LIMIT ?",
             player.id, on_first_page)) {
        const auto* const row = AchievementRow::get(id);
        // The place is counted up only for an id that still has a row in the data, so the keys run
        // from 1 without gaps. The limit was applied before, so such an id makes the page shorter.
        if (row) latest.set(++place, serialize(described(*row, progressOf(player, row->small_type), since)));
    }
    player.send("achievement_finish_lst_resp", {{"rs", std::move(latest)}});
}

// --- What only the game sees.

void report(Player& player, const Value& request) {
    // By the numbers of their chains, but for one that has none.
    constexpr int full_treatment = 21;
    // A lost connection may bring several at once.
    constexpr double seconds_between = 5;
    // Used twice below: on top of the day's patients, and as the last number that keepsPace()
    // gets.
    constexpr int saved = 10;
    const int what = request["a_type"].whole();
    const auto* const chain = std::ranges::find(chains, Goal{what}, &Chain::goal);
    // Null when the number has no line in the table, and also when its line measures a Standing,
    // which nobody can report.
    const Deed* const deed = chain == std::end(chains) ? nullptr : std::get_if<Deed>(&chain->measure);
    // This relies on the order in which the deeds are declared. A new one placed between these two
    // could be reported by the game as soon as it has a line in the table.
    const bool is_seen = deed && ((*deed >= Deed::rescued && *deed <= Deed::cloud_cleared) ||
                                  *deed == Deed::patient_looked_at);
    if (!is_seen && what != full_treatment) return;
    // A deed that belongs to a disease counts only if comes() agrees for that disease: for fires
    // that is 203000. The others have 0 there and are not asked.
    if (is_seen && chain->disease && !comes(player, chain->disease)) return;
    const auto rooms = roomsOf(player);
    // A rescue needs at least one room of the rescuer's type.
    if (Goal{what} == Goal::rescues && !std::ranges::count(rooms, rescuer_room, &Room::type)) return;
    // The limit is for each deed by itself. On a day with 25 patients received, it is counted
    // while fewer than 35 are recorded, so up to 35 times. Beyond that, or when they come too
    // fast, reports are dropped without an answer.
    const Deed done = is_seen ? *deed : Deed::treated_fully;
    // Each is about one of the day's patients, or of those who were here when it began.
    if (timesToday(player, done) < saved + timesToday(player, Deed::received) &&
        keepsPace(player, "seen " + std::to_string(what), seconds_between, saved))
        did(player, done);
}

// A face without an achievement is free to everybody. For the others either is enough: the
// progress, which may be there before checkAll() has recorded it, or the record, which stays when
// the progress has been lost again.
bool mayShow(const Player& player, int head) {
    const auto* const needed = achievementOfHead(head);
    return !needed || progressOf(player, needed->small_type) >= needed->target_1 ||
           player.database.has("SELECT 1 FROM achievement WHERE player = ? AND id = ?", player.id,
                               needed->id);
}

// The game asks for its face when it starts, and goes on when it has the achievements as well.
void changeFace(Player& player, const Value& request) {
    // A missing number, one out of range or a face not yet earned changes nothing. The answer
    // tells the face that is shown in any case.
    if (const auto face = numberIn(request["head"], 1, heads); face && mayShow(player, *face))
        showFace(player, *face);
    player.send("get_head_resp", {{"head", std::to_string(faceOf(player))}});
    // A request that names a face is a change, and gets the face alone.
    if (!request["head"].exists()) sendAll(player);
}

// The two last entries complete each other: hear() reacts to deeds at once, while checkAll() finds
// what no deed in the table announces, such as levels, rooms or scenes.
const Feature achievements({
    .name = "achievements",
    .tables = {"CREATE TABLE face (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " face INTEGER NOT NULL)",
               "CREATE TABLE achievement (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL, since INTEGER NOT NULL, PRIMARY KEY (player, id)) WITHOUT ROWID",
               "CREATE TABLE achievement_points (player INTEGER PRIMARY KEY REFERENCES hospital"
               " ON DELETE CASCADE, points INTEGER NOT NULL);"
               "CREATE INDEX achievement_points_order ON achievement_points (points)"},
    .handlers = {{"get_head", changeFace},
                 {"achievement_finish_lst", openBook},
                 {"achievement_progress", report}},
    .hears = hear,
    .minute = checkAll,
});

}  // namespace

// Whoever has no row yet has 0 points.
std::int64_t achievementPoints(const Player& player) {
    return player.database
        .first<std::int64_t>("SELECT points FROM achievement_points WHERE player = ?", player.id)
        .value_or(0);
}

// The place is one more than the number of players with more points. Equal points share a place:
// with 120, 100, 100 and 80 the places are 1, 2, 2 and 4. Without points there is no place.
std::optional<int> achievementRank(const Player& player) {
    constexpr int places = 500;
    const auto points = achievementPoints(player);
    // The inner limit ends the counting at 500, however many players there are. Reaching it means
    // that the player is beyond the last place that is told.
    const auto better = *player.database.first<int>(
        "SELECT count(*) FROM (SELECT 1 FROM achievement_points WHERE points > ? LIMIT ?)", points, places);
    return points && better < places ? std::optional(better + 1) : std::nullopt;
}

// Gives the time in seconds, or nothing if it has not been achieved.
std::optional<std::int64_t> achievedAt(const Player& player, int achievement) {
    return player.database.first<std::int64_t>("SELECT since FROM achievement WHERE player = ? AND id = ?",
                                               player.id, achievement);
}

// Face 1 is the one for players who have never chosen.
int faceOf(const Player& player) {
    return player.database.first<int>("SELECT face FROM face WHERE player = ?", player.id).value_or(1);
}

// Doesn't ask whether the player has earned the face: changeFace() does that with mayShow() before
// it calls this, and other callers have to decide for themselves.
void showFace(const Player& player, int face) {
    player.database.run("INSERT OR REPLACE INTO face VALUES (?, ?)", player.id, face);
}

}  // namespace server
