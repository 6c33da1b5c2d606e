// Players who visit a hospital like it: some a day, each hospital once.
#include "server/likes.h"

#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/origin.h"
#include "server/played.h"
#include "server/why.h"

namespace server {
namespace {

constexpr int likes_a_day = 10, likes_for_reward = 50;

// A row carries the day of the latest like, so this counts the hospitals liked today: 3 rows of
// today leave 7.
int left(const Player& player) {
    return likes_a_day -
           *player.database.first<int>("SELECT count(*) FROM like_by_player WHERE player = ? AND day = ?",
                                       player.id, player.today());
}

// Only likes recorded with from_a_player count here. They are rounded down to a full fifty: 137
// likes give 137 - 37 = 100.
std::int64_t fullFifties(const Player& player) {
    const std::int64_t likes = times(player, Deed::like_received, from_a_player);
    return likes - likes % likes_for_reward;
}

// likes_reward holds the number up to which rewards have been promised, and no row means 0. With
// 100 promised, 149 likes bring nothing yet and 150 do.
bool isRewardDue(const Player& player) {
    const auto promised =
        player.database.first<std::int64_t>("SELECT likes FROM likes_reward WHERE player = ?", player.id);
    return fullFifties(player) > promised.value_or(0);
}

// The total on show and the reward rest on different counts: the reward looks only at likes
// recorded with from_a_player. A total of 50 on the screen therefore needn't mean that one is due.
void tellLikes(const Player& player) {
    player.send("get_person_like_resp", {{"like", std::to_string(times(player, Deed::like_received))},
                                         {"like_num", std::to_string(left(player))},
                                         {"reward", isRewardDue(player)}});
}

void sendLikes(Player& player, const Value&) {
    tellLikes(player);
}

// False for one's own hospital, without a reason given. The day's limit is tested before anything
// is written, so a refused like leaves no row behind.
bool like(const Player& player, const Player& owner) {
    if (owner.id == player.id) return false;
    if (left(player) <= 0) return refuse(player, Why::likes_are_used_up);
    // A row is changed by a first like, or by one on another day than the last. Liked on day 100,
    // a hospital gets a row; again on day 100, nothing changes and the like is refused; on day 101
    // the row moves to 101 and counts once more.
    const bool is_first = player.database.run(
        "INSERT INTO like_by_player VALUES (?1, ?2, ?3)"
        " ON CONFLICT (player, liked) DO UPDATE SET day = ?3 WHERE day <> ?3",
        player.id, owner.id, player.today());
    if (!is_first) return refuse(player, Why::likes_it_already);
    did(player, Deed::liked);
    // Anybody can have a thousand hospitals that like one.
    const bool pays = hasPlayedForAWhile(player) && takeShare(player, Share::paid_likes);
    // The owner's like is recorded either way; only what it is about differs. takeShare stands
    // behind && above, so a player who hasn't played for long enough uses up no share.
    did(owner, Deed::like_received, 1, pays ? from_a_player : 0);
    // Whoever plays has the number on their screen.
    tellLikes(owner);
    return true;
}

// The request names nobody: the like goes to the hospital on show, which the lands'
// zone_all_unlock sets.
void sayGood(Player& player, const Value&) {
    player.send("set_person_saygood_resp", {{"result", like(player, player.onShow())}});
}

// The queries here use like_by_player and likes_reward; the tables in between hand their rows on
// and are dropped. The primary key begins with player, so finding the rows of a liked hospital, as
// its deletion must, needs the index on liked.
const Feature likes({
    .name = "likes",
    .tables =
        {"CREATE TABLE hospital_like (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " liked INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, day INTEGER NOT NULL,"
         " PRIMARY KEY (player, liked)) WITHOUT ROWID;"
         "CREATE INDEX hospital_like_liked ON hospital_like (liked);"
         "CREATE TABLE likes_reward (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " likes INTEGER NOT NULL)",
         // Whoever starts over has liked all the same.
         "CREATE TABLE liked_hospital (player INTEGER NOT NULL REFERENCES player,"
         " liked INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, day INTEGER NOT NULL,"
         " PRIMARY KEY (player, liked)) WITHOUT ROWID;"
         "INSERT INTO liked_hospital SELECT player, liked, day FROM hospital_like;"
         "DROP TABLE hospital_like;"
         "CREATE INDEX liked_hospital_liked ON liked_hospital (liked)",
         // Those from before count: 71 is like_received.
         "INSERT OR IGNORE INTO deed SELECT player, deed, 1, ever, day, today, best_day, run, longest_run"
         " FROM deed WHERE deed = 71 AND what = 0",
         // Whoever is deleted likes nobody.
         "CREATE TABLE like_by_player (player INTEGER NOT NULL REFERENCES player ON DELETE CASCADE,"
         " liked INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, day INTEGER NOT NULL,"
         " PRIMARY KEY (player, liked)) WITHOUT ROWID;"
         "INSERT INTO like_by_player SELECT player, liked, day FROM liked_hospital;"
         "DROP TABLE liked_hospital;"
         "CREATE INDEX like_by_player_liked ON like_by_player (liked)"},
    .handlers = {{"get_person_like", sendLikes}, {"set_person_saygood", sayGood}},
});

}  // namespace

// The day doesn't matter: a later like moves the row instead of adding one, so a single row tells
// of all of them. It holds in one direction only.
bool hasLiked(const Player& player, const Player& owner) {
    return player.database.has("SELECT 1 FROM like_by_player WHERE player = ? AND liked = ?", player.id,
                               owner.id);
}

// The promise is written before the number is returned, so asking again gives 0 until the next
// fifty is full. The result is the whole number reached, not what has been added: with 50 promised
// and 112 likes it is 100.
int promiseLikesReward(const Player& player) {
    if (!isRewardDue(player)) return 0;
    const auto likes = static_cast<int>(fullFifties(player));
    player.database.run("INSERT OR REPLACE INTO likes_reward VALUES (?, ?)", player.id, likes);
    return likes;
}

}  // namespace server
