/*
 * Keeps two kinds of letters in the database, those to one player and those to all, and lets the
 * game list them, mark them as read and take what is enclosed. All three requests read the mailbox
 * through one function, which drops what has ended and merges both kinds into one list. The sign
 * of a letter's number then decides which table a request writes to: a row of the player's own is
 * changed or deleted, while for a shared one only a mark for this player is kept. Other features
 * put letters in and tell the game that there is something new.
 */
#include "server/mail.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "data/letters.h"
#include "framework/json.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/why.h"

namespace server {
namespace {

// Long enough for everybody who comes back at all.
constexpr std::int64_t kept = 60 * seconds_a_day;
// Of those without anything in them, so many.
constexpr int most_empty = 50;

// The fields stand in the order of the columns that lettersTo() selects, so both change together.
struct Stored {
    // One to all players has a negative number: a game that has read a letter says no more of it.
    std::int64_t id;
    int words;
    int item;
    int number;
    std::int64_t ends;
    bool is_read;
    std::string about, title_cn, text_cn, title_en, text_en;

    bool isForAll() const { return id < 0; }
};

// Reads both tables as one list. A shared letter 7 gets the number -7, so it can't be mistaken for
// the player's own letter 7. Sorted by number, shared ones come first, the newest of them at the
// top, then the player's own from the oldest on.
std::vector<Stored> lettersTo(const Player& player) {
    // Own letters that have ended are deleted only when the mailbox is read, so other queries on
    // this table have to look at the end themselves, as hasUnread() does.
    player.database.run("DELETE FROM letter WHERE player = ? AND ends <= ?", player.id, player.now);
    // A row in letter_to_all_seen means read, and is_gone in it means thrown away. Without a row
    // the join gives NULL, which ifnull() turns into "not gone".
    auto letters = player.database.all<Stored>(
        "SELECT id, words, item, number, ends, is_read, about, '', '', '', '' FROM letter WHERE player = ?1"
        " UNION ALL SELECT -id, 0, item, number, ends, seen.letter NOT NULL, '', title_cn, text_cn, "
        "title_en, text_en"
        " FROM letter_to_all LEFT JOIN letter_to_all_seen seen ON seen.letter = id AND seen.player = ?1"
        " WHERE ends > ?2 AND NOT ifnull(seen.is_gone, 0) ORDER BY 1",
        player.id, player.now);
    // What only a newer game can hand out stays in the post.
    std::erase_if(letters, [](const Stored& letter) { return !enclosedAs(letter.item); });
    return letters;
}

// Searches only what this player's mailbox shows. A number that belongs to somebody else, has
// ended or is thrown away isn't found, which is why the statements that follow can go by the
// letter's id alone.
std::optional<Stored> findLetter(const Player& player, const Value& id) {
    std::vector<Stored> letters = lettersTo(player);
    const auto found = std::ranges::find(letters, id.integer(), &Stored::id);
    return found == letters.end() ? std::nullopt : std::optional(std::move(*found));
}

// Counts on lettersTo() having removed each letter whose item enclosedAs() doesn't know: its
// result is used here without a check.
Value described(const Stored& letter) {
    constexpr const char *to_all = "0", *to_this_player = "1";
    return {{"id", std::to_string(letter.id)},
            {"tp", std::to_string(static_cast<int>(*enclosedAs(letter.item)))},
            {"tp_target", letter.isForAll() ? to_all : to_this_player},
            {"lang", letter.words ? std::to_string(letter.words) : ""},
            {"about", letter.about},
            {"title_cn", letter.title_cn},
            {"txt_cn", letter.text_cn},
            {"title_en", letter.title_en},
            {"txt_en", letter.text_en},
            {"over_time", std::to_string(letter.ends)},
            {"num", std::to_string(letter.number)},
            {"reward_item", std::to_string(letter.item)}};
}

std::string jsonArray(const std::vector<Value>& list) {
    return list.empty() ? "[]" : writeJson(Value::list(list));
}

// Both lists go out as JSON text inside the answer, not as nested values.
void sendMail(Player& player, const Value&) {
    std::vector<Value> letters, read;
    for (const Stored& letter : lettersTo(player)) {
        letters.push_back(described(letter));
        if (letter.is_read) read.emplace_back(std::to_string(letter.id));
    }
    player.send("get_sys_reward_lst_resp", {{"read_lst", jsonArray(read)}, {"rt", jsonArray(letters)}});
}

// The row of a shared letter has to stay for the others, so a mark with is_gone = 1 replaces the
// one that noteRead() may have left. The minus sign turns -7 back into the row's own id 7.
void throwAway(const Player& player, const Stored& letter) {
    if (letter.isForAll()) {
        player.database.run("INSERT OR REPLACE INTO letter_to_all_seen VALUES (?, ?, 1)", player.id,
                            -letter.id);
    } else {
        player.database.run("DELETE FROM letter WHERE id = ?", letter.id);
    }
}

// What is in it, and the letter goes; one without anything is thrown away by the same way.
void empty(Player& player, const Value& request) {
    const auto letter = findLetter(player, request["id"]);
    // The order matters: the letter must be there before its item is looked at, and it is thrown
    // away only once the exchange has gone through. If that fails, the letter stays and can be
    // tried again. With item 0 there is nothing to exchange.
    const bool done =
        (letter || refuse(player, Why::has_changed)) &&
        (!letter->item || exchange(player, {{item(letter->item), letter->number}}, Reason::granted));
    if (done) throwAway(player, *letter);
    player.send("get_sys_reward_resp", {{"ret", done}});
}

void noteRead(Player& player, const Value& request) {
    const auto letter = findLetter(player, request["id"]);
    if (!letter) return;
    if (letter->isForAll()) {
        // IGNORE leaves a mark that is already there as it is, so reading again never brings back
        // a letter that is gone.
        player.database.run("INSERT OR IGNORE INTO letter_to_all_seen VALUES (?, ?, 0)", player.id,
                            -letter->id);
    } else {
        player.database.run("UPDATE letter SET is_read = 1 WHERE id = ?", letter->id);
    }
}

const Feature mail({
    .name = "mail",
    .tables =
        {"CREATE TABLE letter (id INTEGER PRIMARY KEY AUTOINCREMENT,"
         " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, words INTEGER NOT NULL,"
         " item INTEGER NOT NULL, number INTEGER NOT NULL, ends INTEGER NOT NULL,"
         " is_read INTEGER NOT NULL DEFAULT 0);"
         "CREATE INDEX letter_player ON letter (player)",
         "CREATE TABLE letter_to_all (id INTEGER PRIMARY KEY AUTOINCREMENT, title_cn TEXT NOT NULL,"
         " text_cn TEXT NOT NULL, title_en TEXT NOT NULL, text_en TEXT NOT NULL, item INTEGER NOT NULL,"
         " number INTEGER NOT NULL, ends INTEGER NOT NULL);"
         "CREATE TABLE letter_to_all_seen (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " letter INTEGER NOT NULL REFERENCES letter_to_all ON DELETE CASCADE, is_gone INTEGER NOT NULL,"
         " PRIMARY KEY (player, letter)) WITHOUT ROWID;"
         "CREATE INDEX letter_to_all_seen_letter ON letter_to_all_seen (letter)",
         "ALTER TABLE letter ADD COLUMN about TEXT NOT NULL DEFAULT ''"},
    .handlers = {{"get_sys_reward_lst", sendMail}, {"get_sys_reward", empty}, {"read_email", noteRead}},
});

void expectEnclosable(int item) {
    if (!enclosedAs(item)) throw std::invalid_argument("no letter holds the item " + std::to_string(item));
}

}  // namespace

// An item that can't be enclosed throws before anything is written.
void sendLetter(const Player& player, const Letter& letter) {
    expectEnclosable(letter.item);
    player.database.run(
        "INSERT INTO letter (player, words, item, number, ends, about) VALUES (?, ?, ?, ?, ?, ?)", player.id,
        letter.words, letter.item, letter.number, player.now + kept, letter.about);
    // Two who come and go could else fill the server with them.
    player.database.run(
        "DELETE FROM letter WHERE player = ?1 AND NOT item AND id <= (SELECT id FROM letter"
        " WHERE player = ?1 AND NOT item ORDER BY id DESC LIMIT 1 OFFSET ?2)",
        player.id, most_empty);
    player.send("email_update_resp");
}

bool hasUnread(const Player& player, int words) {
    return player.database.has(
        "SELECT 1 FROM letter WHERE player = ? AND words = ? AND NOT is_read AND ends > ?", player.id, words,
        player.now);
}

// Here the caller sets the end, whereas sendLetter() counts 60 days from now. Ended letters are
// cleared out first, and the marks of who has seen them go along by the cascade.
void sendLetterToAll(World& world, const LetterToAll& letter) {
    expectEnclosable(letter.item);
    world.database.run("DELETE FROM letter_to_all WHERE ends <= ?", world.now);
    world.database.run(
        "INSERT INTO letter_to_all (title_cn, text_cn, title_en, text_en, item, number, ends)"
        " VALUES (?, ?, ?, ?, ?, ?, ?)",
        letter.title_cn, letter.text_cn, letter.title_en, letter.text_en, letter.item, letter.number,
        letter.ends);
    world.sendToAll("email_update_resp", Value::table());
}

}  // namespace server
