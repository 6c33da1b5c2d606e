// Rabbits that hop through hospitals at Easter, each with an egg. Whoever is the first to catch one has it.
#include <algorithm>
#include <string>
#include <vector>

#include "data/occasion_levels.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/event_purse.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/origin.h"
#include "server/seasons.h"

namespace server {
namespace {

// docs/balance.md tells what these come to.
constexpr int seconds_for_a_rabbit = 85, rabbits_at_once = 3;
// Counted for the catcher over all hospitals together: with 39 caught today one more is allowed,
// with 40 the answer is enough_today.
constexpr int caught_a_day = 40;

// What the game hears of its catch.
constexpr const char *caught = "1", *enough_today = "-2", *too_late = "-3";

// Goes by what each online game has on show, so the result can hold a guest as well as the owner,
// and also the player whose request is being answered.
std::vector<PlayerId> whoSees(const Player& owner) {
    std::vector<PlayerId> viewers;
    for (const auto& [player, game] : owner.world.online) {
        if (game.on_show == owner.id) viewers.push_back(player);
    }
    return viewers;
}

std::vector<std::int64_t> rabbitsIn(const Player& owner) {
    return owner.database.all<std::int64_t>("SELECT id FROM rabbit WHERE player = ?", owner.id);
}

// One comes now and then, until there are enough. They come whether somebody looks or not.
std::vector<std::int64_t> letIn(const Player& owner) {
    // Without a row the time counts as 0, so the wait looks endless and only the room limits the
    // first arrivals: a hospital seen for the first time gets all three at once.
    const auto last =
        owner.database.first<std::int64_t>("SELECT time FROM rabbit_came WHERE player = ?", owner.id)
            .value_or(0);
    // The size is made signed before subtracting, so too many rabbits would give a negative room
    // and not a huge one.
    const auto room = rabbits_at_once - static_cast<std::int64_t>(rabbitsIn(owner).size());
    // With the last arrival at 1000, now 1200 and no rabbits there, 200 / 85 gives 2 and the room
    // is 3, so two come.
    const auto due = std::min<std::int64_t>((owner.now - last) / seconds_for_a_rabbit, room);
    std::vector<std::int64_t> came;
    // The stored time stays as it is here. A hospital that has been full for 85 seconds or more
    // therefore gets a replacement at the first call after a catch.
    if (due <= 0) return came;
    for (std::int64_t i = 0; i < due; ++i) {
        came.push_back(*owner.database.first<std::int64_t>(
            "INSERT INTO rabbit (player) VALUES (?) RETURNING id", owner.id));
    }
    // While there is still room, the time moves on by whole intervals and keeps the remainder:
    // 1000 becomes 1170 in the example above, and 30 seconds already count towards the next. Once
    // the hospital is full, the surplus is dropped, or waiting would be saved up.
    owner.database.run("INSERT OR REPLACE INTO rabbit_came VALUES (?, ?)", owner.id,
                       due < room ? last + due * seconds_for_a_rabbit : owner.now);
    return came;
}

// Everybody who looks sees them come.
void tellNewOnes(const Player& player) {
    const Player owner = player.onShow();
    // The season is asked of the player, the level of the hospital on show. The first call for a
    // hospital moves its time on, so a second viewer's call doesn't bring the same rabbits again.
    if (!runs(player, Season::easter) || held(owner, Count::level) < seasons_from_level) return;
    for (const auto id : letIn(owner))
        player.world.sendTo(whoSees(owner), "update_rabbit_resp", {{"id", std::to_string(id)}});
}

void tellRabbits(Player& player, const Value&) {
    // Due rabbits are let in before the list is read, so that it includes them. Out of season the
    // list is sent empty.
    tellNewOnes(player);
    std::vector<Value> ids;
    if (runs(player, Season::easter)) {
        for (const auto id : rabbitsIn(player.onShow())) ids.emplace_back(std::to_string(id));
    }
    player.send("get_rabbit_resp", {{"rs", serialize(Value::list(std::move(ids)))}});
}

// A crowd of guests, or one who starts over again and again, leaves the others their rabbits.
bool mayCatchMore(const Player& player, const Player& owner) {
    // The share is asked for last, and only of a guest, so neither an owner nor somebody who has
    // reached the daily number takes one.
    return timesToday(player, Deed::rabbit_caught) < caught_a_day &&
           (owner.id == player.id || takeShare(player, Share::rabbits));
}

// The rabbit must belong to the hospital on show. Its row is the claim to it: the first catch
// deletes it, and whoever comes second finds none and is too late, before a share is asked for.
const char* tryToCatch(const Player& player, const Player& owner, std::int64_t id) {
    if (!runs(player, Season::easter) ||
        !player.database.has("SELECT 1 FROM rabbit WHERE id = ? AND player = ?", id, owner.id))
        return too_late;
    if (!mayCatchMore(player, owner)) return enough_today;
    player.database.run("DELETE FROM rabbit WHERE id = ?", id);
    did(player, Deed::rabbit_caught);
    return caught;
}

void catchRabbit(Player& player, const Value& request) {
    const Player owner = player.onShow();
    const std::int64_t id = request["id"].integer();
    Value answer{{"id", std::to_string(id)}};
    const char* const result = tryToCatch(player, owner, id);
    answer.set("ret", result);
    // This compares pointers, not text, so tryToCatch has to return the constant itself and not
    // another string that reads the same.
    if (result == caught) {
        const int colour = player.world.random.between(1, static_cast<int>(currencyOf(Season::easter).kinds));
        // Colours count from 1 for the game but from 0 in the purse: colour 1 is kept at index 0.
        collect(player, Season::easter, 1, static_cast<std::size_t>(colour - 1));
        answer.set("egg_type", std::to_string(colour));
        auto others = whoSees(owner);
        // The catcher learns of it from the answer below, which is also sent after a failure, then
        // without an egg_type.
        std::erase(others, player.id);
        player.world.sendTo(others, "remove_rabbit_resp", {{"id", answer["id"]}, {"p_name", nameOf(player)}});
    }
    player.send("caught_rabbit_resp", answer);
}

// The last ones hop away.
void end(World& world, const Edition&) {
    // The times in rabbit_came stay. By the next Easter they are so old that the first look fills
    // a hospital again.
    world.database.run("DELETE FROM rabbit");
}

// AUTOINCREMENT never gives an id twice, so a late request for a rabbit that is gone can't catch a
// newer one.
const Feature rabbits({
    .name = "rabbits",
    .tables = {"CREATE TABLE rabbit (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE);"
               "CREATE INDEX rabbit_player ON rabbit (player);"
               "CREATE TABLE rabbit_came (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " time INTEGER NOT NULL)"},
    .handlers = {{"get_rabbit", tellRabbits}, {"caught_rabbit", catchRabbit}},
    .holds = {{.occasion = Occasion::easter, .ends = end}},
    .minute = tellNewOnes,
});

}  // namespace
}  // namespace server
