// Gifts with a letter, for one player or for all. A player takes each once.
#include "server/system_rewards.h"

#include <algorithm>
#include <string>
#include <utility>

#include "data/letters.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/why.h"

namespace server {
namespace {

// The SELECT in giftsFor names its columns in the order of these fields, so a change to one needs
// the same change in the other.
struct Gift {
    std::int64_t id;
    int letter, item, number;

    // How the request and the answer call what it is: as in the mail, but counted from 1.
    std::string kind() const {
        // An item that enclosedAs doesn't know passes as a booster.
        return std::to_string(static_cast<int>(enclosedAs(item).value_or(Enclosed::booster)) + 1);
    }
    Value described() const {
        return {{"tips", letter}, {"r_type", kind()}, {"item", item}, {"num", number}};
    }
};

// A row without a player is for everybody, and for_all chooses between those and the player's own.
// Gifts already taken are left out, and the oldest comes first.
std::vector<Gift> giftsFor(const Player& player, bool for_all) {
    return player.database.all<Gift>(
        "SELECT id, letter, item, number FROM system_reward WHERE (player IS NULL) = ?2"
        " AND (player IS NULL OR player = ?1) AND NOT EXISTS"
        " (SELECT 1 FROM system_reward_taken WHERE player = ?1 AND reward = system_reward.id) ORDER BY id",
        player.id, for_all);
}

void sendGifts(const Player& player) {
    Value answer = Value::table();
    // Of the gifts for all only the oldest is shown, and the next one appears when that is taken.
    // The player's own are listed together.
    if (const auto gifts = giftsFor(player, true); !gifts.empty())
        answer.set("r_server", gifts.front().described());
    std::vector<Value> own;
    for (const Gift& gift : giftsFor(player, false)) own.push_back(gift.described());
    if (!own.empty()) answer.set("r_user", Value::list(std::move(own)));
    player.send("get_system_reward_lst_resp", answer);
}

bool take(const Player& player, const Value& request) {
    const auto gifts = giftsFor(player, request["type"].integer() == 1);
    // The request names a kind and no id. If two gifts of one kind are waiting, the older is found
    // first and the other stays for the next request.
    const auto wanted = std::ranges::find(gifts, request["r_type"].text(), &Gift::kind);
    if (wanted == gifts.end()) return refuse(player, Why::was_taken_before);
    if (!exchange(player, {{item(wanted->item), wanted->number}}, Reason::granted)) return false;
    // Written only after the exchange has succeeded, so a gift that couldn't be handed over can
    // still be taken later.
    player.database.run("INSERT INTO system_reward_taken VALUES (?, ?)", player.id, wanted->id);
    return true;
}

void takeGift(Player& player, const Value& request) {
    player.send("get_system_reward_resp", {{"ret", take(player, request)}});
}

const Feature system_rewards({
    .name = "system_rewards",
    .tables = {"CREATE TABLE system_reward (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER REFERENCES hospital ON DELETE CASCADE, letter INTEGER NOT NULL,"
               " item INTEGER NOT NULL, number INTEGER NOT NULL);"
               "CREATE INDEX system_reward_player ON system_reward (player);"
               "CREATE TABLE system_reward_taken (player INTEGER NOT NULL REFERENCES hospital"
               " ON DELETE CASCADE, reward INTEGER NOT NULL, PRIMARY KEY (player, reward)) WITHOUT ROWID"},
    .handlers = {{"get_system_reward_list", [](Player& player, const Value&) { sendGifts(player); }},
                 {"get_system_reward", takeGift}},
});

}  // namespace

void giveToAll(World& world, const GiftToAll& gift) {
    // One row without a player serves everybody. Whoever is offline finds it when the game next
    // asks for the list.
    world.database.run("INSERT INTO system_reward (player, letter, item, number) VALUES (NULL, ?, ?, ?)",
                       gift.letter, gift.item, gift.number);
    // Those who are online get their whole list at once, without asking.
    for (const auto& [id, game] : world.online) sendGifts({world, id});
}

}  // namespace server
