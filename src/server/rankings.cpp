// Who has the best hospital, the highest level, the most money and the most achievements.
#include <string>
#include <vector>

#include "server/achievements.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/records.h"

namespace server {
namespace {

constexpr int places = 50;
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
                {4, "achieve", "leardboard_achieve", "score", achievementPoints}};

struct Place {
    PlayerId player;
    std::string name;
    std::int64_t value;
};

// Equals stand in the order of their numbers.
Value listOf(const Player& player, const Ranking& ranking) {
    Value list = Value::table(), all = Value::table();
    int place = 0;
    for (const Place& one :
         player.database.all<Place>("SELECT hospital.player, name, value FROM ranked"
                                    " JOIN hospital ON hospital.player = ranked.player"
                                    " WHERE kind = ? ORDER BY value DESC, hospital.player LIMIT ?",
                                    ranking.kind, places)) {
        const Player other(player.world, one.player);
        list.set(++place, {{"pid", std::to_string(one.player)},
                           {"name", one.name},
                           {"lv", held(other, Count::level)},
                           {"like", times(other, Deed::like_received)},
                           {"head", faceOf(other)},
                           {ranking.value, one.value}});
        if (one.player == player.id) all.set("my_rank", place);
    }
    all.set(ranking.list, std::move(list));
    return all;
}

void sendRankings(Player& player, const Value&) {
    Value all = Value::table();
    for (const Ranking& ranking : rankings) all.set(ranking.name, listOf(player, ranking));
    player.send("get_leardboard_list_resp", {{"rs", std::move(all)}});
}

// The game says now and then that there may be something new. What it is, the server knows best.
void rank(Player& player, const Value&) {
    for (const Ranking& ranking : rankings) {
        if (held(player, Count::level) >= from_level)
            player.database.run("INSERT OR REPLACE INTO ranked VALUES (?, ?, ?)", player.id, ranking.kind,
                                ranking.counts(player));
    }
    player.send("set_leardboard_resp");
}

const Feature feature({
    .name = "rankings",
    .tables = {"CREATE TABLE ranked (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " kind INTEGER NOT NULL, value INTEGER NOT NULL, PRIMARY KEY (player, kind)) WITHOUT ROWID;"
               "CREATE INDEX ranked_order ON ranked (kind, value)"},
    .handlers = {{"get_leardboard_list", sendRankings}, {"upload_hospital_score", rank}},
});

}  // namespace
}  // namespace server
