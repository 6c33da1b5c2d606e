/*
 * Carries what players say to their union or to the whole world, and keeps it for those who come
 * later. A line is rebuilt by contentOf, held to a pace by maySpeak and signed by signedBy; then
 * remember stores and trims it, and it goes out to whoever is connected. Both chats share the
 * table chat_line, where home tells them apart and speaker parts what was said from news. The same
 * kept lines serve the histories and back up reports. Shields, reports and silences have tables of
 * their own, and their age is checked on reading, since old rows are cleared at the start.
 */
#include "server/chat.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "data/chat_rules.h"
#include "data/dirty_words.h"
#include "data/quests.h"
#include "data/words.h"
#include "engine/log.h"
#include "framework/serialize.h"
#include "framework/text.h"
#include "server/achievements.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/origin.h"
#include "server/played.h"
#include "server/why.h"

namespace server {
namespace {

constexpr int days_kept = 14;
// Stands in the home column where a union's chat has the union's id, so one set of queries serves
// both.
constexpr UnionId everybody = 0;

// --- What may be said

std::optional<std::string> textOf(const std::string& said) {
    // The words are filtered first, so length and look are judged on the text that will be kept
    // and sent, not on the one that came in.
    const std::string text = filterDirtyWords(said).text;
    if (characters(text) > longest_said || !isPresentable(text)) return {};
    return text;
}

// Only what the player really has: its date and figures are the server's.
std::optional<std::string> cardOf(const Player& player, ChatKind kind, const Value& card) {
    if (kind == ChatKind::achievement) {
        const int id = card["archievement"].whole();
        const auto time = achievedAt(player, id);
        // The request gives no more than the id. Without a time on record for this player there is
        // no card, and so no line.
        if (!time) return {};
        return serialize({{"archievement", id}, {"time", *time}});
    }
    constexpr int beyond_all = 501;
    const auto points = static_cast<int>(achievementPoints(player));
    // A player without a rank is shown as 501. Nothing from the request's card is used for a
    // medal: all three figures are worked out here.
    return serialize({{"medal", MedalRow::of(points).id},
                      {"point", points},
                      {"rank", achievementRank(player).value_or(beyond_all)}});
}

// Nothing for what no player can write.
std::optional<std::string> contentOf(const Player& player, const Value& line) {
    const Value& said = line["msg"];
    // A number that stands for no kind matches none of the cases below and ends as nothing, as
    // does an emoji without a row.
    const auto kind = chatKind(line["tp"].whole());
    if (kind == ChatKind::text) return textOf(said.text());
    if (kind == ChatKind::emoji && EmojiRow::get(said.whole())) return std::to_string(said.whole());
    // A text within a text: nobody has looked at its length yet.
    const bool is_card = kind == ChatKind::achievement || kind == ChatKind::medal;
    if (is_card && said.bytes().size() <= longest_said) return cardOf(player, *kind, unserialize(said));
    return {};
}

// Who speaks stands in the server's own books.
Value signedBy(const Player& player, int number, const std::string& content) {
    // The number is passed on as the game sent it, so callers have contentOf accept the line
    // first. Name and level are those of this moment: they are stored with the line and don't
    // change in the history later.
    return {{"tp", number},
            {"level", held(player, Count::level)},
            {"name", nameOf(player)},
            {"pid", std::to_string(player.id)},
            {"msg", content}};
}

// --- The histories

void remember(World& world, UnionId id, const Value& record, std::int64_t time) {
    // What has just scrolled by in a busy world can still be reported. News never push out what was said.
    const std::int64_t speaker = record["pid"].integer();
    // The two limits of a union add up to chat_lines, which is as much as historyOf reads: its
    // whole store can be shown. The world keeps ten times what is shown. A record whose pid reads
    // as 0 counts as news.
    const int most = id == everybody ? 10 * chat_lines
                     : speaker       ? chat_lines_said
                                     : chat_lines - chat_lines_said;
    world.database.run("INSERT INTO chat_line (home, time, record, speaker) VALUES (?, ?, ?, ?)", id, time,
                       serialize(record), speaker);
    // Said lines and news are trimmed apart. The offset skips the newest lines that may stay and
    // finds the next older one; it goes with all before it. With a limit of 3 and ids 4 to 7, the
    // subquery gives 4, and 5 to 7 stay. With no more than 3 lines it gives NULL, the comparison
    // isn't true, and nothing is deleted.
    world.database.run(
        "DELETE FROM chat_line WHERE home = ?1 AND (speaker = 0) = ?2 AND id <= (SELECT id FROM chat_line"
        " WHERE home = ?1 AND (speaker = 0) = ?2 ORDER BY id DESC LIMIT 1 OFFSET ?3)",
        id, speaker == 0, most);
}

// And what counts for a day.
void forgetOldLines(World& world) {
    world.database.run("DELETE FROM chat_line WHERE time < ?", world.now - days_kept * seconds_a_day);
    world.database.run("DELETE FROM chat_shield WHERE time < ?", world.now - seconds_a_day);
    // A day is enough for both questions that report asks: whether this player was reported within
    // the last day, and how many reports were made since the day began.
    world.database.run("DELETE FROM chat_report WHERE time < ?", world.now - seconds_a_day);
}

struct Kept {
    std::int64_t time;
    std::string record;
};
std::vector<Kept> historyOf(World& world, UnionId id) {
    // The inner query has to run backwards to get the newest lines under the limit; the outer one
    // puts them back in the order in which they came. Age is checked here too, because a server
    // that runs for long still holds lines that have grown too old since its start.
    return world.database.all<Kept>(
        "SELECT time, record FROM (SELECT id, time, record FROM chat_line WHERE home = ? AND time >= ?"
        " ORDER BY id DESC LIMIT ?) ORDER BY id",
        id, world.now - days_kept * seconds_a_day, chat_lines);
}

// --- Speaking

// What was said one after the other may come in at once.
bool maySpeak(const Player& player, UnionId id) {
    const ChatPace pace = id == everybody ? world_pace : union_pace;
    // The window slides, and goes by when the line was said, not by when it arrived. With a pace
    // of 3 lines in 10 seconds, lines at 100, 104 and 108 fill it: one at 109 is refused, but at
    // 110 the first has dropped out. World and union have separate windows.
    player.database.run("DELETE FROM chat_said WHERE player = ? AND home = ? AND time <= ?", player.id, id,
                        player.done - pace.seconds);
    // A count gives a row even when it finds nothing, so there is a value to take.
    const int said = *player.database.first<int>(
        "SELECT count(*) FROM chat_said WHERE player = ? AND home = ?", player.id, id);
    if (said >= pace.lines) return false;
    // Asking books the line as well. So callers ask after contentOf has accepted it: what can't be
    // said anyway uses up nothing of the pace.
    player.database.run("INSERT INTO chat_said VALUES (?, ?, ?)", player.id, id, player.done);
    return true;
}

void tellSilence(const Player& player, std::int64_t until) {
    // Hours are rounded up, so the last second still reads as 1 hour. From a day on, only whole
    // days are told: 90000 seconds are 25 hours, sent as 1 day and 0 hours.
    const std::int64_t hours = (until - player.now + 3599) / 3600, days = hours / 24;
    player.send("notice_banned",
                {{"ban", "1"}, {"days", std::to_string(days)}, {"hours", std::to_string(days ? 0 : hours)}});
}

std::int64_t silencedUntil(const Player& player) {
    // A silence that is over keeps its row but isn't found any more. The 0 then stands for none,
    // which lets callers test the result as a condition.
    return player.database
        .first<std::int64_t>("SELECT until FROM chat_silence WHERE player = ? AND until > ?", player.id,
                             player.now)
        .value_or(0);
}

// Their line was not said, and they read why.
enum class Wait { is_new = 1, others_spoke };
// The game gets the bare number: 1 for is_new, 2 for others_spoke. Renumbering the enum would
// change what it reads.
void tellToWait(const Player& player, Wait why) {
    player.send("chat_wait", {{"why", static_cast<int>(why)}});
}

void speakToUnion(Player& player, const Value& request) {
    const auto home = unionOf(player);
    const Value said = unserialize(request["msg"]);
    // Outside a union there is nobody to hear it, so the line isn't even looked at. Here and
    // below, a refusal goes unanswered.
    const auto content = home ? contentOf(player, said) : std::nullopt;
    if (!content || !maySpeak(player, home->id)) return;
    did(player, Deed::spoke_to_union);
    say(player.world, home->id, signedBy(player, said["tp"].whole(), *content));
}

void speakToWorld(Player& player, const Value& request) {
    const Value said = unserialize(request["msg"]);
    // The checks of the player come before those of the line: whoever is silenced learns of it
    // whatever they tried to say, and nothing is booked for them.
    if (held(player, Count::level) < chat_from_level) return;
    if (!hasPlayedForAWhile(player)) return tellToWait(player, Wait::is_new);
    if (const auto until = silencedUntil(player)) return tellSilence(player, until);
    const auto content = contentOf(player, said);
    if (!content || !maySpeak(player, everybody)) return;
    if (!takeShare(player, Share::chat_lines)) return tellToWait(player, Wait::others_spoke);
    did(player, Deed::spoke_to_world);
    Value record = signedBy(player, said["tp"].whole(), *content);
    // Readers here come from many unions, so the line carries its speaker's. It is stored along
    // with the line: a later change of union or icon leaves old lines as they were. Without a
    // union, the fields are absent.
    if (const auto home = unionOf(player)) {
        const Value summary = summaryOf(player.world, home->id);
        record.set("uid", summary["union_id"]);
        record.set("union", summary["name"]);
        record.set("ic", summary["icon"]);
        record.set("icbg", summary["icon_bg"]);
        record.set("icc", summary["icon_color"]);
    }
    remember(player.world, everybody, record);
    player.world.sendToAll("recv_msg_in_world", {{"msg", record}, {"time", std::to_string(player.now)}});
}

void pin(World& world, UnionId home, const Value& notice) {
    // The notice is stored as text for those who come later, and sent as a table to the members at
    // once. Both giveNotice and forgetLinesOf end here, so the two can't drift apart.
    pinNotice(world, home, serialize(notice));
    tellUnion(world, home, "union_msg_ontop", {{"msg", notice}});
}

void changeNotice(Player& player, const Value& request) {
    const auto home = unionLedBy(player);
    const std::string said = unserialize(request["msg"])["msg"].text();
    // An empty text goes past textOf, so a leader can blank the notice whatever the rules for
    // spoken lines make of an empty one.
    const auto text = said.empty() ? std::optional(said) : textOf(said);
    // All members read it at once, as they do a line.
    if (home && text && maySpeak(player, home->id)) giveNotice(player, *text);
}

// --- Listening

Value shieldsOf(const Player& player) {
    struct Shield {
        PlayerId other;
        std::int64_t time;
    };
    // One flat list in which ids and times take turns: players 7 and 9, shielded at 1000 and 2000,
    // give "7", 1000, "9", 2000. The ids are texts, the times are numbers.
    std::vector<Value> list;
    for (const Shield& shield :
         player.database.all<Shield>("SELECT other, time FROM chat_shield WHERE player = ? AND time > ?",
                                     player.id, player.now - seconds_a_day)) {
        list.emplace_back(std::to_string(shield.other));
        list.emplace_back(shield.time);
    }
    return Value::list(std::move(list));
}

void sendWorldLines(Player& player, const Value&) {
    std::vector<Value> lines;
    // The record goes out as the serialized text in which it is kept, with no need to read it
    // first.
    for (const Kept& kept : historyOf(player.world, everybody))
        lines.push_back({{"time", kept.time}, {"info", kept.record}});
    player.send("response_latest_world", {{"list", Value::list(std::move(lines))},
                                          {"time", std::to_string(player.now)},
                                          {"shield", shieldsOf(player)}});
    // A silenced player can still read along, and hears on opening the chat how long it lasts.
    if (const auto until = silencedUntil(player)) tellSilence(player, until);
}

void sendUnionLines(Player& player, const Value&) {
    const auto home = unionOf(player);
    std::vector<Value> lines;
    if (home) {
        for (const Kept& kept : historyOf(player.world, home->id)) {
            const Value record = unserialize(kept.record);
            // What has become of a member is no line of the chat.
            const bool is_news = record["member_info"].exists() || record["message"].exists();
            // News are told by their keys: tellOfRace, for one, writes message. They go out with
            // type 0 and as a table, while a spoken line stays the text that was kept. A player
            // without a union gets an empty list.
            lines.push_back({{"tp", is_news ? 0 : said_in_union},
                             {"time", kept.time},
                             {"info", is_news ? record : Value(kept.record)}});
        }
    }
    player.send("response_latest_union", {{"list", Value::list(std::move(lines))}});
}

void shield(Player& player, const Value& request) {
    const auto other = findOrRefuse(player, request["pid"]);
    const bool may = other && other->id != player.id;
    if (may) {
        constexpr int most = 100;
        // Shielding somebody again replaces the row, so their day starts anew.
        player.database.run("INSERT OR REPLACE INTO chat_shield VALUES (?, ?, ?)", player.id, other->id,
                            player.now);
        // Only the newest 100 stay. Times are in whole seconds, so several can be equal; the
        // second sort key puts the one just added first among those, or it might be the one to go.
        player.database.run(
            "DELETE FROM chat_shield WHERE player = ?1 AND other NOT IN"
            " (SELECT other FROM chat_shield WHERE player = ?1 ORDER BY time DESC, other = ?2 DESC LIMIT ?3)",
            player.id, other->id, most);
    }
    player.send("response_shield_somebody", {{"ret", may ? "0" : "1"}, {"list", shieldsOf(player)}});
}

// Nobody answers for words that they haven't said: the line is the one that the server has kept.
bool hasSaid(const Player& player, const std::string& text) {
    // Only the world chat is searched, and only as far back as remember has left lines there. What
    // is kept is the filtered text, which is also what the others were sent, so a reporter quotes
    // it exactly.
    const auto records = player.database.all<std::string>(
        "SELECT record FROM chat_line WHERE speaker = ? AND home = ? ORDER BY id DESC", player.id, everybody);
    return std::ranges::any_of(
        records, [&](const std::string& record) { return unserialize(record)["msg"].text() == text; });
}

// Whoever runs the server reads it in its log.
void report(Player& player, const Value& request) {
    constexpr const char *thanks = "0", *failed = "1", *already = "2", *enough = "3";
    constexpr int most_a_day = 20;
    const auto other = findOrRefuse(player, request["pid"]);
    const std::string text = request["msg"].text();
    // Every way out below passes through here, with one of the four codes.
    const auto answer = [&](const char* result) {
        player.send("response_inform_somebody", {{"ret", result}});
    };
    // A crowd of guests accuses nobody.
    if (!other || other->id == player.id || !hasPlayedForAWhile(player)) return answer(failed);
    // This comes before the words are looked up: within a day, a second report of the same player
    // is answered so even if it quotes another line.
    if (player.database.has("SELECT 1 FROM chat_report WHERE player = ? AND other = ? AND time > ?",
                            player.id, other->id, player.now - seconds_a_day))
        return answer(already);
    if (!hasSaid(*other, text)) return answer(failed);
    const int today =
        *player.database.first<int>("SELECT count(*) FROM chat_report WHERE player = ? AND time >= ?",
                                    player.id, player.today() * seconds_a_day);
    // This limit counts from the start of the day and over all players reported, unlike the one
    // above, which looks back a full day for one of them.
    if (today >= most_a_day) return answer(enough);
    did(player, Deed::reported_somebody);
    player.database.run("INSERT INTO chat_report VALUES (?, ?, ?, ?)", player.now, player.id, other->id,
                        text);
    engine::logInfo("player " + std::to_string(player.id) + " reports player " + std::to_string(other->id) +
                    " (" + nameOf(*other) + "): " + text);
    answer(thanks);
}

// The entries of the tables build on one another, so their order matters: the second adds speaker
// to what the first created. Rows are mostly inserted without column names, and the copies into
// the new tables take all columns as they stand, so the order of columns has to match too.
const Feature feature({
    .name = "chat",
    .tables = {"CREATE TABLE chat_line (id INTEGER PRIMARY KEY AUTOINCREMENT, home INTEGER NOT NULL,"
               " time INTEGER NOT NULL, record TEXT NOT NULL);"
               "CREATE INDEX chat_line_home ON chat_line (home, id);"
               "CREATE TABLE chat_said (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " home INTEGER NOT NULL, time INTEGER NOT NULL);"
               "CREATE INDEX chat_said_player ON chat_said (player, home);"
               "CREATE TABLE chat_shield (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " other INTEGER NOT NULL REFERENCES player ON DELETE CASCADE, time INTEGER NOT NULL,"
               " PRIMARY KEY (player, other))"
               " WITHOUT ROWID;"
               "CREATE TABLE chat_report (time INTEGER NOT NULL,"
               " player INTEGER NOT NULL REFERENCES player ON DELETE CASCADE,"
               " other INTEGER NOT NULL REFERENCES player ON DELETE CASCADE, text TEXT NOT NULL);"
               "CREATE TABLE chat_silence (player INTEGER PRIMARY KEY REFERENCES player ON DELETE CASCADE,"
               " until INTEGER NOT NULL)",
               "ALTER TABLE chat_line ADD COLUMN speaker INTEGER NOT NULL DEFAULT 0;"
               "CREATE INDEX chat_line_speaker ON chat_line (speaker, home, id)",
               // Whoever starts over has spoken all the same.
               "DROP TABLE chat_said;"
               "CREATE TABLE chat_said (player INTEGER NOT NULL REFERENCES player ON DELETE CASCADE,"
               " home INTEGER NOT NULL, time INTEGER NOT NULL);"
               "CREATE INDEX chat_said_player ON chat_said (player, home)",
               "CREATE INDEX chat_shield_other ON chat_shield (other);"
               "CREATE INDEX chat_report_player ON chat_report (player);"
               "CREATE INDEX chat_report_other ON chat_report (other)",
               // On the first servers, nobody could be deleted of whom these tables know.
               "CREATE TABLE new_shield (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " other INTEGER NOT NULL REFERENCES player ON DELETE CASCADE, time INTEGER NOT NULL,"
               " PRIMARY KEY (player, other))"
               " WITHOUT ROWID;"
               "CREATE TABLE new_report (time INTEGER NOT NULL,"
               " player INTEGER NOT NULL REFERENCES player ON DELETE CASCADE,"
               " other INTEGER NOT NULL REFERENCES player ON DELETE CASCADE, text TEXT NOT NULL);"
               "CREATE TABLE new_silence (player INTEGER PRIMARY KEY REFERENCES player ON DELETE CASCADE,"
               " until INTEGER NOT NULL);"
               "INSERT INTO new_shield SELECT * FROM chat_shield;"
               "INSERT INTO new_report SELECT * FROM chat_report;"
               "INSERT INTO new_silence SELECT * FROM chat_silence;"
               "DROP TABLE chat_shield;"
               "DROP TABLE chat_report;"
               "DROP TABLE chat_silence;"
               "ALTER TABLE new_shield RENAME TO chat_shield;"
               "ALTER TABLE new_report RENAME TO chat_report;"
               "ALTER TABLE new_silence RENAME TO chat_silence;"
               "CREATE INDEX chat_shield_other ON chat_shield (other);"
               "CREATE INDEX chat_report_player ON chat_report (player);"
               "CREATE INDEX chat_report_other ON chat_report (other)"},
    .handlers = {{"chat_send_union", speakToUnion},
                 {"chat_send_world", speakToWorld},
                 {"union_notice_edit", changeNotice},
                 {"latest_union", sendUnionLines},
                 {"latest_world", sendWorldLines},
                 {"shield_somebody", shield},
                 {"inform_somebody", report}},
    .starts = forgetOldLines,
});

}  // namespace

void giveNotice(const Player& leader, const std::string& text) {
    // The caller makes sure that there is a union and that the text may be said: changeNotice has
    // asked unionLedBy and textOf before. Nothing is checked again here.
    const UnionId home = unionOf(leader)->id;
    const Value notice = {{"id", std::to_string(home)}, {"pid", std::to_string(leader.id)},
                          {"nm", nameOf(leader)},       {"lv", held(leader, Count::level)},
                          {"tm", leader.now},           {"msg", text}};
    pin(leader.world, home, notice);
}

void forgetLinesOf(const Player& player) {
    // Lines don't refer to the player table, so no cascade removes them; it has to be done by
    // hand.
    player.database.run("DELETE FROM chat_line WHERE speaker = ?", player.id);
    struct Pinned {
        UnionId home;
        std::string notice;
    };
    // The search finds the digits anywhere in the serialized notice: looking for 12 also finds one
    // by player 312, or one that mentions 12. Hence the exact comparison below.
    for (const auto& [home, words] : player.database.all<Pinned>(
             "SELECT id, notice FROM players_union WHERE instr(notice, ?)", std::to_string(player.id))) {
        Value notice = unserialize(words);
        if (notice["pid"].integer() != player.id) continue;
        // The notice stays with its other fields and loses its words; pinning it again clears it
        // for members who are connected as well.
        notice.set("msg", "");
        pin(player.world, home, notice);
    }
}

void silence(const Player& player, std::int64_t until) {
    player.database.run("INSERT OR REPLACE INTO chat_silence VALUES (?, ?)", player.id, until);
    // A time that isn't in the future lifts the silence: the row just written has no effect, and
    // the notice without figures tells the game so.
    until > player.now ? tellSilence(player, until) : player.send("notice_banned");
}

void say(World& world, UnionId id, const Value& record) {
    remember(world, id, record);
    tellUnion(world, id, "dispatch_msg", {{"msg", record}, {"time", std::to_string(world.now)}});
}

void remember(World& world, UnionId id, const Value& record) {
    // The usual case, in which a record is dated now. The longer form is for speakForTown, which
    // brings a time of its own.
    remember(world, id, record, world.now);
}

std::vector<Said> saidToWorld(World& world, std::int64_t since) {
    // Newest first, and without a line from exactly that moment. What speakForTown added is among
    // them, under the neighbour's id.
    return world.database.all<Said>(
        "SELECT speaker, time FROM chat_line WHERE home = ? AND time > ? ORDER BY id DESC", everybody, since);
}

void speakForTown(const Player& neighbour, int words, const std::string& about, std::int64_t time) {
    Value record = signedBy(neighbour, numbersOf(ChatKind::text).to_world, "");
    // Here msg stays empty, and a number goes along in its place. None of the checks on players'
    // lines is made, neither pace nor silence.
    record.set("words", words);
    if (!about.empty()) record.set("about", about);
    remember(neighbour.world, everybody, record, time);
    neighbour.world.sendToAll("recv_msg_in_world", {{"msg", record}, {"time", std::to_string(time)}});
}

void tellOfRace(World& world, UnionId id, const Value& news) {
    // Without a pid the record counts as news, so it takes no room from what members said. The key
    // message is what sendUnionLines knows it by.
    remember(world, id, {{"message", news}});
    tellUnion(world, id, "update_quest_data_resp", {{"message", news}});
}

}  // namespace server
