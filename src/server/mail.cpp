#include "server/mail.h"

#include <stdexcept>
#include <string>
#include <vector>

#include "data/letters.h"
#include "framework/json.h"
#include "server/feature.h"
#include "server/hospital.h"

namespace server {
namespace {

// Long enough for everybody who comes back at all.
constexpr std::int64_t kept = 60 * 86400;

struct Stored {
    std::int64_t id;
    int words;
    int item;
    int number;
    std::int64_t ends;
    bool is_read;
};

std::vector<Stored> lettersTo(const Player& player) {
    player.database.run("DELETE FROM letter WHERE player = ? AND ends <= ?", player.id, player.now);
    return player.database.all<Stored>(
        "SELECT id, words, item, number, ends, is_read FROM letter WHERE player = ? ORDER BY id", player.id);
}

std::optional<Stored> findLetter(const Player& player, const Value& id) {
    return player.database.first<Stored>(
        "SELECT id, words, item, number, ends, is_read FROM letter WHERE id = ? AND player = ? AND ends > ?",
        id.integer(), player.id, player.now);
}

Value described(const Stored& letter) {
    constexpr const char* to_this_player = "1";
    return {{"id", std::to_string(letter.id)},
            {"tp", std::to_string(static_cast<int>(*enclosedAs(letter.item)))},
            {"tp_target", to_this_player},
            {"lang", std::to_string(letter.words)},
            {"over_time", std::to_string(letter.ends)},
            {"num", std::to_string(letter.number)},
            {"reward_item", std::to_string(letter.item)}};
}

std::string jsonArray(const std::vector<Value>& list) {
    return list.empty() ? "[]" : writeJson(Value::list(list));
}

void sendMail(Player& player, const Value&) {
    std::vector<Value> letters, read;
    for (const Stored& letter : lettersTo(player)) {
        letters.push_back(described(letter));
        if (letter.is_read) read.emplace_back(std::to_string(letter.id));
    }
    player.send("get_sys_reward_lst_resp", {{"read_lst", jsonArray(read)}, {"rt", jsonArray(letters)}});
}

// What is in it, and the letter goes; one without anything is thrown away by the same way.
void empty(Player& player, const Value& request) {
    const auto letter = findLetter(player, request["id"]);
    const bool done = letter && (!letter->item ||
                                 exchange(player, {{item(letter->item), letter->number}}, Reason::granted));
    if (done) player.database.run("DELETE FROM letter WHERE id = ?", letter->id);
    player.send("get_sys_reward_resp", {{"ret", done}});
}

void noteRead(Player& player, const Value& request) {
    if (const auto letter = findLetter(player, request["id"]))
        player.database.run("UPDATE letter SET is_read = 1 WHERE id = ?", letter->id);
}

const Feature mail({
    .name = "mail",
    .tables = {"CREATE TABLE letter (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, words INTEGER NOT NULL,"
               " item INTEGER NOT NULL, number INTEGER NOT NULL, ends INTEGER NOT NULL,"
               " is_read INTEGER NOT NULL DEFAULT 0);"
               "CREATE INDEX letter_player ON letter (player)"},
    .handlers = {{"get_sys_reward_lst", sendMail}, {"get_sys_reward", empty}, {"read_email", noteRead}},
});

}  // namespace

void sendLetter(const Player& player, const Letter& letter) {
    if (!enclosedAs(letter.item))
        throw std::invalid_argument("no letter holds the item " + std::to_string(letter.item));
    player.database.run("INSERT INTO letter (player, words, item, number, ends) VALUES (?, ?, ?, ?, ?)",
                        player.id, letter.words, letter.item, letter.number, player.now + kept);
    player.send("email_update_resp");
}

}  // namespace server
