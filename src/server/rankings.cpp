// Who has the best hospital, the highest level, the most money and the most achievements, and who has given
// most to their union.
#include "server/rankings.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "server/achievements.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/played.h"
#include "server/records.h"

namespace server {
namespace {

constexpr std::size_t places = 50;
// Smaller hospitals are in no list.
constexpr int from_level = 4;

const struct Ranking {
    int kind;                         // stored by this number
    const char *name, *list, *value;  // on the wire
    std::int64_t (*counts)(const Player&);
} rankings[] = {{1, "score", "leardboard_socre", "score",
                 [](const Player& player) { return measured(player, Standing::score); }},
                {2, "level", "leardboard_level", "score",
                 [](const Player& player) { return held(player, Count::level); }},
                {3, "fortune", "leardboard_fortune", "money",
                 [](const Player& player) { return held(player, Count::money); }},
                {4, "achieve", "leardboard_achieve", "score", achievementPoints},
                {5, "contribution", "rt", "score",
                 [](const Player& player) { return held(player, Count::union_contribution); }}};

struct Place {
    PlayerId player;
    std::string name;
    std::int64_t value;
};

// The best. Neighbours take the places that are left; equals stand in the order of their numbers.
std::vector<Place> best(Database& database, int kind) {
    auto all = database.all<Place>(
        "SELECT hospital.player, name, value FROM ranked JOIN hospital ON hospital.player = ranked.player"
        " WHERE kind = ? AND value > 0 AND NOT EXISTS (SELECT 1 FROM neighbour WHERE player = ranked.player)"
        " ORDER BY value DESC, ranked.player LIMIT ?",
        kind, places);
    const auto left = places - all.size();
    if (left == 0) return all;
    const auto neighbours = database.all<Place>(
        "SELECT hospital.player, name, value FROM neighbour JOIN ranked ON ranked.player = neighbour.player"
        " JOIN hospital ON hospital.player = ranked.player WHERE kind = ? AND value > 0 ORDER BY value DESC "
        "LIMIT ?",
        kind, left);
    all.insert(all.end(), neighbours.begin(), neighbours.end());
    std::ranges::sort(all, [](const Place& one, const Place& other) {
        return one.value != other.value ? one.value > other.value : one.player < other.player;
    });
    return all;
}

// What every list says of somebody. Whoever stands in one often stands in the others.
using Cards = std::map<PlayerId, Value>;
const Value& cardOf(const Player& player, const std::string& name, Cards& known) {
    Value& card = known[player.id];
    if (!card.exists()) {
        card = {{"pid", std::to_string(player.id)},
                {"name", name},
                {"lv", held(player, Count::level)},
                {"like", times(player, Deed::like_received)},
                {"head", faceOf(player)}};
    }
    return card;
}

Value listOf(const Player& player, const Ranking& ranking, Cards& known) {
    Value list = Value::table(), all = Value::table();
    int place = 0;
    for (const Place& one : best(player.database, ranking.kind)) {
        Value card = cardOf(Player(player.world, one.player), one.name, known);
        card.set(ranking.value, one.value);
        list.set(++place, std::move(card));
        if (one.player == player.id) all.set("my_rank", place);
    }
    all.set(ranking.list, std::move(list));
    return all;
}

void sendRankings(Player& player, const Value&) {
    Value all = Value::table();
    Cards known;
    for (const Ranking& ranking : rankings) all.set(ranking.name, listOf(player, ranking, known));
    player.send("get_leardboard_list_resp", {{"rs", std::move(all)}});
}

// The game says now and then that there may be something new. What it is, the server knows best.
void rankAnew(Player& player, const Value&) {
    // Gems lift a guest of one minute high enough for a place.
    if (hasPlayedForAWhile(player)) rank(player);
    player.send("set_leardboard_resp");
}

const Feature feature({
    .name = "rankings",
    .tables = {"CREATE TABLE ranked (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " kind INTEGER NOT NULL, value INTEGER NOT NULL, PRIMARY KEY (player, kind)) WITHOUT ROWID;"
               "CREATE INDEX ranked_order ON ranked (kind, value)"},
    .handlers = {{"get_leardboard_list", sendRankings}, {"upload_hospital_score", rankAnew}},
});

}  // namespace

void rank(const Player& player) {
    if (held(player, Count::level) < from_level) return;
    for (const Ranking& ranking : rankings) {
        player.database.run("INSERT OR REPLACE INTO ranked VALUES (?, ?, ?)", player.id, ranking.kind,
                            ranking.counts(player));
    }
}

bool isAnybodyElseRanked(const Player& player) {
    return player.database.has("SELECT 1 FROM ranked WHERE player <> ?", player.id);
}

}  // namespace server
