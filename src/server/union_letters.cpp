// Letters from one player to another. Members of a union write them, and everybody can answer.
#include <algorithm>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "data/dirty_words.h"
#include "framework/serialize.h"
#include "framework/text.h"
#include "server/achievements.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/neighbours.h"
#include "server/union.h"
#include "server/why.h"

namespace server {
namespace {

// Measured by write after the dirty words have been filtered, so it is the filtered text that has
// to fit.
constexpr std::size_t longest = 300;
// The first limits a whole mailbox, the second what one writer has in one mailbox, the third what
// a writer sends in a day to everybody together.
constexpr int most_kept = 20, most_of_one = 10, most_a_day = 50;

// Those who have something to do with each other: anybody else needs no letters. One of them may have just
// left.
bool mayWriteTo(const Player& player, const Player& other) {
    // An answer is allowed while a letter from the other one still lies in the player's own
    // mailbox: whoever removes it can't answer any more, unless both share a union.
    const auto home = unionOf(player), theirs = unionOf(other);
    return (home && theirs && home->id == theirs->id) ||
           player.database.has("SELECT 1 FROM union_letter WHERE receiver = ? AND sender = ?", player.id,
                               other.id) ||
           refuse(player, Why::has_changed);
}

// This works in one direction: the row belongs to the reader and doesn't keep the reader from
// writing to the other.
bool isUnwanted(const Player& writer, const Player& reader) {
    return reader.database.has("SELECT 1 FROM unwanted_writer WHERE player = ? AND writer = ?", reader.id,
                               writer.id);
}

// In a full mailbox, whoever has written most makes room for somebody who has written less, with this one: by
// a letter that was read, if there is one. Neighbours make room for everybody.
std::optional<std::int64_t> whichGivesWay(const Player& writer, const Player& reader, int written) {
    // The inner query finds the writer with the most letters, if they have more than ?2; the outer
    // one takes the oldest of their read letters, or else of the unread ones. With 2 letters from
    // the new writer the limit is 3, so somebody with 4 loses one and both end at 3. Without the +
    // 1, somebody with 3 would drop to 2 so that the other gets 3, and the two could push each
    // other out by turns.
    return writer.database.first<std::int64_t>(
        "SELECT id FROM union_letter WHERE receiver = ?1 AND sender ="
        " (SELECT sender FROM union_letter WHERE receiver = ?1 GROUP BY sender HAVING count(*) > ?2"
        "  ORDER BY count(*) DESC LIMIT 1)"
        " ORDER BY read DESC, id LIMIT 1",
        reader.id, isNeighbour(reader) ? 0 : written + 1);
}

// The id has to exist, since the row is used unchecked: sendLetters passes those it has just read.
// The name is the one stored with the letter, while level, face and title are looked up anew.
Value letterRecord(const Player& reader, std::int64_t id) {
    struct Row {
        PlayerId sender;
        std::string name, text;
        std::int64_t time;
        bool read;
    };
    const auto row = *reader.database.first<Row>(
        "SELECT sender, name, text, time, read FROM union_letter WHERE id = ?", id);
    const Player sender(reader.world, row.sender);
    // Whoever has left may lead another one by now, which says nothing here.
    const auto home = unionOf(sender), own = unionOf(reader);
    const bool is_member = home && own && home->id == own->id;
    return {{"id", id},
            {"from", row.name},
            {"m_id", std::to_string(row.sender)},
            {"txt", row.text},
            {"level", held(sender, Count::level)},
            {"title", is_member ? std::to_string(static_cast<int>(home->title)) : ""},
            {"head", faceOf(sender)},
            {"time", row.time},
            {"read", row.read}};
}

void sendLetters(const Player& player) {
    Value letters = Value::table();
    for (const auto id :
         player.database.all<std::int64_t>("SELECT id FROM union_letter WHERE receiver = ?", player.id))
        letters.set(std::to_string(id), serialize(letterRecord(player, id)));
    player.send("get_msg_resp", {{"rs", std::move(letters)}});
}

void write(Player& player, const Value& request) {
    constexpr const char *sent = "1", *mailbox_full = "-1", *not_wanted = "-2", *failed = "-3";
    const auto answer = [&](const char* result) { player.send("reply_msg_resp", {{"ret", result}}); };
    const auto other = findOrRefuse(player, request["m_id"]);
    const std::string text = filterDirtyWords(request["msg"].text()).text;
    // The tests run from left to right, so whoever wasn't found is ruled out before their id is
    // read.
    if (!other || other->id == player.id || characters(text) > longest ||
        !(isPresentable(text) || refuse(player, Why::is_unreadable)) || !mayWriteTo(player, *other))
        return answer(failed);
    if (isUnwanted(player, *other)) return answer(not_wanted);
    struct Kept {
        int all, own;
    };
    // Without GROUP BY there is a row even for an empty mailbox, with 0 and 0, so it can be used
    // unchecked. The values are bound in the order of the text: the sender comes first, then the
    // receiver.
    const Kept kept = *player.database.first<Kept>(
        "SELECT count(*), count(*) FILTER (WHERE sender = ?) FROM union_letter WHERE receiver = ?", player.id,
        other->id);
    // With 12 letters of which 10 are by this writer, the mailbox is full for them but still open
    // to others.
    const bool is_full = kept.all >= most_kept || kept.own >= most_of_one;
    const auto gives_way = is_full ? whichGivesWay(player, *other, kept.own) : std::nullopt;
    if (is_full && !gives_way) return answer(mailbox_full);
    // This comes after the other checks, so that a letter turned down above doesn't count for the
    // day, and before the DELETE, so that no old letter goes for one that isn't written.
    if (!didAgain(player, Deed::wrote_letter, most_a_day) && !refuse(player, Why::enough_today))
        return answer(failed);
    if (gives_way) player.database.run("DELETE FROM union_letter WHERE id = ?", *gives_way);
    player.database.run(
        "INSERT INTO union_letter (receiver, sender, name, text, time) VALUES (?, ?, ?, ?, ?)", other->id,
        player.id, nameOf(player), text, player.now);
    answer(sent);
    // Whoever plays sees at once that there is something.
    if (other->online()) sendLetters(*other);
}

// It may have gone with whoever wrote it: then it was read all the same.
void read(Player& player, const Value& request) {
    const std::int64_t id = request["msg_id"].integer();
    // Asking for the receiver, too, keeps a player from marking somebody else's letter: such an id
    // matches no row.
    player.database.run("UPDATE union_letter SET read = 1 WHERE id = ? AND receiver = ?", id, player.id);
    player.send("read_msg_resp", {{"msg_id", std::to_string(id)}});
}

// A letter that is already gone is also answered with "1", so asking twice does no harm.
void remove(Player& player, const Value& request) {
    const std::int64_t id = request["msg_id"].integer();
    player.database.run("DELETE FROM union_letter WHERE id = ? AND receiver = ?", id, player.id);
    player.send("remove_msg_resp", {{"ret", "1"}, {"msg_id", std::to_string(id)}});
}

// Whoever wrote meanwhile is read all the same.
void removeAll(Player& player, const Value& request) {
    constexpr auto all = std::numeric_limits<std::int64_t>::max();
    const Value& newest = request["newest"];
    // Ids grow with every letter, so `newest` is the last one the player has seen: with letters 5,
    // 8 and 9, a `newest` of 8 leaves 9. Without it the largest number stands in and the mailbox
    // is emptied. The list sent afterwards shows what is left.
    player.database.run("DELETE FROM union_letter WHERE receiver = ? AND id <= ?", player.id,
                        newest.exists() ? newest.integer() : all);
    player.send("removeall_msg_resp", {{"ret", "1"}});
    sendLetters(player);
}

// As the player knows them: they may have begun anew since.
std::string writerName(const Player& reader, const Player& writer) {
    return reader.database
        .first<std::string>(
            "SELECT name FROM union_letter WHERE receiver = ? AND sender = ? ORDER BY id DESC LIMIT 1",
            reader.id, writer.id)
        .value_or(nameOf(writer));
}

// Whoever has nothing to do with the player can't write anyway.
void shield(Player& player, const Value& request) {
    // The player has to be allowed to write to the other one, which also holds if the other has
    // written to them. Shielding somebody twice succeeds as well, as the second row is ignored.
    const auto writer = findOrRefuse(player, request["t_pid"]);
    const bool may = writer && writer->id != player.id && mayWriteTo(player, *writer);
    if (may)
        player.database.run("INSERT OR IGNORE INTO unwanted_writer VALUES (?, ?)", player.id, writer->id);
    player.send("shield_persion_resp",
                {{"ret", may ? "1" : "-1"}, {"name", may ? writerName(player, *writer) : std::string()}});
}

// The entries of `.tables` build on each other, so their order matters: the second copies from
// union_shield, which the first creates, and the fourth alters what the third has renamed. Copying
// keeps the letters' ids, by which removeAll and writerName tell old from new. Dropping a table
// drops its indexes too, which is why they are created again after each rename.
const Feature feature({
    .name = "union_letters",
    .tables = {"CREATE TABLE union_letter (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " receiver INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " sender INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, text TEXT NOT NULL,"
               " time INTEGER NOT NULL, read INTEGER NOT NULL DEFAULT 0);"
               "CREATE INDEX union_letter_receiver ON union_letter (receiver, sender);"
               "CREATE INDEX union_letter_sender ON union_letter (sender);"
               "CREATE TABLE union_shield (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " writer INTEGER NOT NULL REFERENCES player, PRIMARY KEY (player, writer)) WITHOUT ROWID",
               // Whoever is deleted writes to nobody.
               "CREATE TABLE unwanted_writer (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " writer INTEGER NOT NULL REFERENCES player ON DELETE CASCADE, PRIMARY KEY (player, writer))"
               " WITHOUT ROWID;"
               "INSERT INTO unwanted_writer SELECT player, writer FROM union_shield;"
               "DROP TABLE union_shield;"
               "CREATE INDEX unwanted_writer_writer ON unwanted_writer (writer)",
               // Who begins anew has written all the same.
               "CREATE TABLE new_letter (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " receiver INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " sender INTEGER NOT NULL REFERENCES player ON DELETE CASCADE, text TEXT NOT NULL,"
               " time INTEGER NOT NULL, read INTEGER NOT NULL DEFAULT 0);"
               "INSERT INTO new_letter SELECT id, receiver, sender, text, time, read FROM union_letter;"
               "DROP TABLE union_letter;"
               "ALTER TABLE new_letter RENAME TO union_letter;"
               "CREATE INDEX union_letter_receiver ON union_letter (receiver, sender);"
               "CREATE INDEX union_letter_sender ON union_letter (sender)",
               // By the name of then. And whoever was unwanted stays so when the reader begins anew.
               "ALTER TABLE union_letter ADD COLUMN name TEXT NOT NULL DEFAULT '';"
               "UPDATE union_letter SET name = (SELECT name FROM hospital WHERE player = sender)"
               " WHERE sender IN (SELECT player FROM hospital);"
               "CREATE TABLE new_writer (player INTEGER NOT NULL REFERENCES player ON DELETE CASCADE,"
               " writer INTEGER NOT NULL REFERENCES player ON DELETE CASCADE, PRIMARY KEY (player, writer))"
               " WITHOUT ROWID;"
               "INSERT INTO new_writer SELECT player, writer FROM unwanted_writer;"
               "DROP TABLE unwanted_writer;"
               "ALTER TABLE new_writer RENAME TO unwanted_writer;"
               "CREATE INDEX unwanted_writer_writer ON unwanted_writer (writer)"},
    .handlers = {{"reply_msg", write},
                 {"get_msg", [](Player& player, const Value&) { sendLetters(player); }},
                 {"read_msg", read},
                 {"remove_msg", remove},
                 {"removeall_msg", removeAll},
                 {"shield_persion", shield}},
});

}  // namespace
}  // namespace server
