// Friends from a social network: who plays under which name there, and who has been invited.
#include <string>
#include <vector>

#include "data/friends.h"
#include "framework/serialize.h"
#include "framework/text.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/played.h"

namespace server {
namespace {

// Ids and addresses are measured in bytes, names in characters. A character takes up to four bytes
// in UTF-8, so bind, which measures bytes, allows a name 4 * 60 = 240.
constexpr std::size_t longest_id = 64, longest_name = 60, longest_address = 1000;

// The network has told the game who its player is there. Nobody takes another one's place by saying the same.
void bind(Player& player, const Value& request) {
    // A text that is too long or not presentable becomes empty instead of ending the request. Only
    // an empty id does that; name and address may be stored empty.
    const auto said = [&](const char* field, std::size_t most) {
        const std::string text = request[field].text();
        return text.size() <= most && isPresentable(text) ? text : std::string();
    };
    const std::string id = said("id", longest_id);
    if (id.empty()) return;
    // The player's own row has to go first: the player is the table's key, so the insert would
    // otherwise be ignored and the old account kept. It is also ignored when the id belongs to
    // another player, who keeps it, while this one is then left without an account.
    player.database.run("DELETE FROM social_account WHERE player = ?", player.id);
    player.database.run("INSERT OR IGNORE INTO social_account VALUES (?, ?, ?, ?)", player.id, id,
                        said("name", 4 * longest_name), said("url", longest_address));
}

void sendOwn(Player& player, const Value&) {
    struct Account {
        std::string id, name, url;
    };
    const auto own = player.database.first<Account>(
        "SELECT id, name, url FROM social_account WHERE player = ?", player.id);
    // Without an account the answer is the bare message.
    if (!own) return player.send("fb_resp");
    player.send("fb_resp", {{"id", own->id}, {"name", own->name}, {"url", own->url}});
}

void findFriend(Player& player, const Value& request) {
    // Ids are unique in the table, so there is one player at most.
    const auto found = player.database.first<PlayerId>("SELECT player FROM social_account WHERE id = ?",
                                                       request["fb_id"].text());
    if (!found) return player.send("fb_find_byname_resp");
    player.send("fb_find_byname_resp",
                {{"pid", std::to_string(*found)}, {"h_name", nameOf({player.world, *found})}});
}

// Two requests are answered with this list, each under its own message name.
void sendInvited(Player& player, const char* message) {
    std::vector<Value> names;
    for (std::string& name : player.database.all<std::string>(
             "SELECT name FROM invited_friend WHERE player = ? ORDER BY name", player.id))
        names.emplace_back(std::move(name));
    player.send(message, {{"rs", Value::list(std::move(names))}});
}

// Only whoever has friends there, and stays: anybody can say so.
void addInvited(Player& player, const Value& request) {
    // Whoever may not add names still gets the list as it stands.
    if (!hasPlayedForAWhile(player) ||
        !player.database.has("SELECT 1 FROM social_account WHERE player = ?", player.id))
        return sendInvited(player, "fb_add_invide_friend_resp");
    // A count gives a row even when there is nothing to count, so the result can be read without a
    // test.
    int places = most_invited - *player.database.first<int>(
                                    "SELECT count(*) FROM invited_friend WHERE player = ?", player.id);
    // The names arrive as serialized text. One that is unfit is skipped without ending the rest,
    // and one already stored changes no row and so takes no place. With 2 places left and A, B, C,
    // D sent, of which A is known, B and C are stored and D is not.
    for (const auto& [key, name] : unserialize(request["rs"])) {
        if (places <= 0) break;
        if (characters(name.text()) > longest_name || !isPresentable(name.text())) continue;
        if (player.database.run("INSERT OR IGNORE INTO invited_friend VALUES (?, ?)", player.id, name.text()))
            --places;
    }
    // The list is read anew, so the game sees what was stored, not what it asked for.
    sendInvited(player, "fb_add_invide_friend_resp");
}

// The second entry adds name and url after player and id. The insert in bind names no columns and
// relies on that order.
const Feature friends({
    .name = "friends",
    .tables =
        {"CREATE TABLE social_account (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " id TEXT NOT NULL UNIQUE);"
         "CREATE TABLE invited_friend (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " name TEXT NOT NULL, PRIMARY KEY (player, name)) WITHOUT ROWID",
         "ALTER TABLE social_account ADD COLUMN name TEXT NOT NULL DEFAULT '';"
         "ALTER TABLE social_account ADD COLUMN url TEXT NOT NULL DEFAULT ''"},
    .handlers = {{"fb_get_bind", sendOwn},
                 {"fb_bind", bind},
                 {"fb_find_byname", findFriend},
                 {"fb_add_invide_friend", addInvited},
                 {"fb_get_invide_lst",
                  [](Player& player, const Value&) { sendInvited(player, "fb_get_invide_lst_resp"); }}},
});

}  // namespace
}  // namespace server
