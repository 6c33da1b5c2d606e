/*
 * Carries out what JSON documents in a folder ask for: letters and gifts to all, silencing,
 * shutting out or deleting a player, new passwords and notices. postLetter checks a document with
 * readLetter and puts it into the box; emptyPostBox takes the documents in order of their names,
 * reads them with the same readLetter and hands each result to the send made for its type. Failed
 * checks throw through expect: postLetter passes that on to its caller, while emptyPostBox puts
 * the document aside with the reason, for refusalOf to find. A database error leaves it in the box
 * for a later try.
 */
#include "server/post_box.h"

#include <grp.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "data/lang.h"
#include "data/letters.h"
#include "engine/digest.h"
#include "engine/files.h"
#include "engine/log.h"
#include "framework/json.h"
#include "framework/text.h"
#include "server/accounts.h"
#include "server/all_or_nothing.h"
#include "server/chat.h"
#include "server/feature.h"
#include "server/newcomers.h"
#include "server/union_members.h"

namespace server {
namespace {

// In bytes; a longer title would be too small to read.
constexpr std::size_t longest_title = 60, longest_text = 4000, longest_reason = 120;
constexpr std::int64_t most_days = 365;
constexpr int usual_days = 30, most_enclosed = 1'000'000;

// Beside a letter that was refused, it says why.
constexpr const char* refusal = ".why";

std::filesystem::path boxIn(const std::filesystem::path& data) {
    return data / "letters";
}

void expect(bool is_so, const std::string& otherwise) {
    if (!is_so) throw std::invalid_argument(otherwise);
}

// Goes line by line, because isPresentable is asked about single lines; empty ones and those of
// blanks are let through. For "a\nb" the lines begin at 0 and 2, and the next begin, 4, is past
// the size of 3 and ends the loop.
bool isReadable(std::string_view text) {
    for (std::size_t begin = 0; begin <= text.size();) {
        const std::size_t end = std::min(text.find('\n', begin), text.size());
        const std::string_view line = text.substr(begin, end - begin);
        if (line.find_first_not_of(' ') != line.npos && !isPresentable(line)) return false;
        begin = end + 1;
    }
    return true;
}

// What is written in one language only stands for both.
void readWords(const Value& document, const char* name, std::string& cn, std::string& en) {
    cn = document[name]["cn"].text();
    en = document[name]["en"].text();
    expect(!(cn + en).empty(), std::string("\"") + name + R"(" needs its text in "cn", in "en" or in both)");
    if (cn.empty()) cn = en;
    if (en.empty()) en = cn;
}

// A missing field gives the fallback without checking it against the range, which is how
// readEnclosed gets its 0 for no item. A 0 that is written out is refused.
int numberOf(const Value& field, int otherwise, std::int64_t most, const char* name) {
    if (!field.exists()) return otherwise;
    const auto number = field.optionalInteger();
    // The comparison with number() refuses fractions: 2.5 isn't equal to any whole number.
    expect(number && *number >= 1 && *number <= most && field.number() == static_cast<double>(*number),
           std::string("\"") + name + "\" must be a whole number from 1 to " + std::to_string(most));
    return static_cast<int>(*number);
}

template <class Sent>
void readEnclosed(const Value& document, Sent& sent) {
    sent.item = numberOf(document["item"], 0, most_enclosed, "item");
    expect(enclosedAs(sent.item).has_value(), "no letter can hold the item " + std::to_string(sent.item));
    expect(sent.item || !document["number"].exists(), "\"number\" needs an \"item\"");
    // With an item the number is 1 unless the document says otherwise; without one it is 0.
    sent.number = sent.item ? numberOf(document["number"], 1, most_enclosed, "number") : 0;
}

void send(World& world, const LetterToAll& letter) {
    sendLetterToAll(world, letter);
}
void send(World& world, const GiftToAll& gift) {
    giveToAll(world, gift);
}
// Throws unless the id has a hospital. The Player made for the lookup only lends its database, as
// find doesn't ask who is looking.
Player somebody(World& world, PlayerId id) {
    expect(Player(world, id).find(id).has_value(), "there is no player " + std::to_string(id));
    return {world, id};
}
// With 0 hours the silence ends at once, which lifts an earlier one, and the lines in the chat
// stay.
void send(World& world, const Silence& wanted) {
    const Player player = somebody(world, wanted.player);
    silence(player, world.now + std::int64_t{wanted.hours} * 3600);
    if (wanted.hours) forgetLinesOf(player);
}
void send(World& world, const ShutOut& wanted) {
    const Player player = somebody(world, wanted.player);
    // Widened before multiplying: for good is 36,500 days, or 3,153,600,000 seconds, more than an
    // int holds.
    expect(shutOut(player, world.now + std::int64_t{wanted.days} * seconds_a_day, wanted.reason),
           "the server leads this hospital itself");
    if (wanted.days) forgetLinesOf(player);
}
// Concerns the whole account, so every hospital under it leaves its union, its lines and the game.
// They are found through the player's account, which is why that is forgotten last.
void send(World& world, const Deletion& wanted) {
    const Player player = somebody(world, wanted.player);
    expect(shutOut(player, world.now + 1, ""), "the server leads this hospital itself");
    for (const PlayerId id : world.database.all<PlayerId>(
             "SELECT id FROM player WHERE account = (SELECT account FROM player WHERE id = ?)", player.id)) {
        quitUnion({world, id});
        forgetLinesOf({world, id});
        world.leave(id);
    }
    forgetAccountOf(player);
}
void send(World& world, const NewPassword& wanted) {
    expect(changePassword(world, wanted.name, wanted.hash), "nobody has signed up as " + wanted.name);
}
void send(World& world, const Notice& notice) {
    world.sendToAll("notice_system", notice.fields);
}

// The document goes after that, and the server may end in between: it remembers what it has sent.
void send(World& world, const std::filesystem::path& file) {
    const std::string name = file.filename().string();
    AllOrNothing together(world);
    // If the name is already there, nothing is inserted and the letter isn't sent again;
    // emptyPostBox then just removes the file. The name and what the letter does are committed
    // together, so an exception below undoes both.
    if (!world.database.run("INSERT OR IGNORE INTO posted_letter VALUES (?)", name)) return;
    const auto words = engine::readFile(file);
    expect(words.has_value(), "the server may not read it");
    // The type that was read picks the send. A new type in Posted needs a reader in readLetter and
    // an overload here.
    std::visit([&](const auto& read) { send(world, read); }, readLetter(*words, world.now));
    together.commit();
    engine::logInfo("the letter " + name + " went out");
}

const Feature post_box({
    .name = "post_box",
    .tables = {"CREATE TABLE posted_letter (file TEXT PRIMARY KEY) WITHOUT ROWID"},
});

// A slip would else do something else than was meant.
void expectOnly(const Value& document, std::initializer_list<std::string_view> known) {
    // For example, "hour" instead of "hours" is refused, where it would otherwise pass unnoticed
    // and silence somebody for the usual 24.
    for (const auto& [key, value] : document)
        expect(std::ranges::count(known, key.text()) > 0, "\"" + key.text() + "\" means nothing there");
}

PlayerId playerIn(const Value& field, const char* name) {
    const auto player = field.optionalInteger();
    expect(player && *player > 0, std::string("\"") + name + "\" must be the number of a player");
    return *player;
}

// A number of hours or days; 0 ends it.
int lengthOf(const Value& field, int otherwise, std::int64_t most, const char* name) {
    // 0 is caught first, because numberOf refuses whatever is below 1. A missing field isn't 0 and
    // gives the fallback.
    return field.optionalNumber() == 0 ? 0 : numberOf(field, otherwise, most, name);
}

GiftToAll readGift(const Value& document) {
    expectOnly(document, {"gift", "item", "number"});
    GiftToAll gift{.letter = document["gift"].whole()};
    expect(LetterRow::get(gift.letter), "\"gift\" must be one of the letters in res/data/system_reward.tsv");
    readEnclosed(document, gift);
    // readEnclosed accepts a document without an item, which is fine for a letter but not for a
    // gift.
    expect(gift.item, "a gift needs an \"item\"");
    return gift;
}

Silence readSilence(const Value& document) {
    constexpr int usual_hours = 24, most_hours = 365 * 24;
    expectOnly(document, {"silence", "hours"});
    return {playerIn(document["silence"], "silence"),
            lengthOf(document["hours"], usual_hours, most_hours, "hours")};
}

ShutOut readShutOut(const Value& document) {
    constexpr int for_good = 100 * 365;
    expectOnly(document, {"shut_out", "days", "reason"});
    const ShutOut wanted = {playerIn(document["shut_out"], "shut_out"),
                            lengthOf(document["days"], for_good, for_good, "days"),
                            document["reason"].text()};
    // Whoever is let in again, with 0 days, needs no reason.
    expect(!wanted.days || (wanted.reason.size() <= longest_reason && isPresentable(wanted.reason)),
           "\"reason\" must be one short line");
    return wanted;
}

Deletion readDeletion(const Value& document) {
    expectOnly(document, {"delete"});
    return {playerIn(document["delete"], "delete")};
}

// Once it is in the box, it holds only the hash.
NewPassword readPassword(const Value& document) {
    expectOnly(document, {"login", "password", "hash"});
    const std::string name = document["login"].text(), words = document["password"].text(),
                      hash = document["hash"].text();
    expect(!name.empty(), "\"login\" must be the name that the player logs in with");
    expect(!words.empty() || !hash.empty(), "\"password\" must be the new one");
    // The form takes no more, and leaves out blanks around it.
    constexpr std::size_t longest_password = 64;
    expect(words.empty() || (isPresentable(words) && withoutBlanksAround(words) == words &&
                             characters(words) <= longest_password),
           "\"password\" must be one that can be typed: up to 64 characters, without blanks around it");
    // Read twice on its way: postLetter gets the password and stores its hash, and the server then
    // finds only the hash, which it takes as it is. If a document has both, the hash counts.
    return {name, hash.empty() ? newPassword(words) : hash};
}

Notice readNotice(const Value& document) {
    constexpr std::size_t longest_notice = 300;
    expectOnly(document, {"notice", "number"});
    const Value& notice = document["notice"];
    // A number names a text that the game has, and anything else is shown as words. The range is
    // checked before the cast, as a larger number could turn into the id of another text.
    if (const auto id = notice.optionalInteger()) {
        expect(std::in_range<int>(*id) && hasText(static_cast<int>(*id)),
               "\"notice\" must be one of the texts in res/data/lang, or words");
        Value fields = {{"index", *id}};
        if (document["number"].exists())
            fields.set("param", Value::list({numberOf(document["number"], 0, most_enclosed, "number")}));
        return {std::move(fields)};
    }
    const std::string text = notice.text();
    expect(
        !text.empty() && text.size() <= longest_notice && isReadable(text),
        "\"notice\" must be a text that can be shown, of up to " + std::to_string(longest_notice) + " bytes");
    return {{{"content", text}}};
}

// Whoever posts it may be somebody else than the server, which has to read it and take it away. From here on
// root is the server's own user: a link in that folder would else give away whatever it leads to. Nor need
// that user be let into the folders around it: root may have copied the data from another machine.
std::filesystem::path becomeOwnerOf(const std::filesystem::path& data) {
    struct stat folder {};
    // Nothing changes for anybody but root, for a folder that can't be looked at, or for one that
    // root owns.
    if (::geteuid() != 0 || ::stat(data.c_str(), &folder) != 0 || folder.st_uid == 0) return data;
    // Entered while still root, so that "." afterwards works without passing through the folders
    // above.
    std::filesystem::current_path(data);
    // The groups go first and the user last, since without root's rights the groups could no
    // longer be changed. It holds for the rest of the process.
    expect(::setgroups(0, nullptr) == 0 && ::setegid(folder.st_gid) == 0 && ::seteuid(folder.st_uid) == 0,
           "only the owner of " + data.string() + " can post there");
    return ".";
}

// Once: one that can't be taken away isn't tried again either.
void putAside(World& world, const std::filesystem::path& file, const std::string& why) {
    const std::string name = file.filename().string();
    engine::logError("the letter " + name + " can't be sent: " + why);
    // The reason lies beside the document under its full name with ".why" added, where refusalOf
    // looks for it. The document itself gets another ending, so emptyPostBox passes it over.
    std::ofstream(file.string() + refusal) << why;
    std::error_code none;
    std::filesystem::rename(file, file.string() + ".refused", none);
    // The failed send took its row back with it, so the name is stored anew. Should the renaming
    // fail, the next round finds the name and doesn't send the letter.
    world.attempt("remembering a letter",
                  [&] { world.database.run("INSERT OR IGNORE INTO posted_letter VALUES (?)", name); });
}

}  // namespace

Posted readLetter(std::string_view json, std::int64_t now) {
    const Value document = parseJson(json);
    expect(document.isTable(), "this is no JSON object");
    // The first of these keys that is there decides the kind, and its reader refuses the keys of
    // the others: a document with both "gift" and "notice" fails in readGift. One with none of
    // them is a letter to all.
    if (document["gift"].exists()) return readGift(document);
    if (document["silence"].exists()) return readSilence(document);
    if (document["shut_out"].exists()) return readShutOut(document);
    if (document["delete"].exists()) return readDeletion(document);
    if (document["login"].exists()) return readPassword(document);
    if (document["notice"].exists()) return readNotice(document);
    expectOnly(document, {"title", "content", "item", "number", "days"});
    LetterToAll letter;
    readWords(document, "title", letter.title_cn, letter.title_en);
    readWords(document, "content", letter.text_cn, letter.text_en);
    for (const std::string& title : {letter.title_cn, letter.title_en})
        expect(title.size() <= longest_title && isPresentable(title),
               "\"title\" must be one line of up to " + std::to_string(longest_title) + " bytes");
    for (const std::string& text : {letter.text_cn, letter.text_en})
        expect(text.size() <= longest_text && isReadable(text),
               "\"content\" must be a text that can be shown, of up to " + std::to_string(longest_text) +
                   " bytes");
    readEnclosed(document, letter);
    // Without "days" it ends 30 days, or 2,592,000 seconds, after now.
    letter.ends =
        now + std::int64_t{seconds_a_day} * numberOf(document["days"], usual_days, most_days, "days");
    return letter;
}

std::filesystem::path postLetter(const std::filesystem::path& file, const std::filesystem::path& data) {
    auto text = engine::readFile(file);
    expect(text.has_value(), file.string() + " can't be read");
    // Reads it just to have mistakes reported to whoever posts it. The time of 0 doesn't matter,
    // as the server reads the document again with its own.
    const Posted read = readLetter(*text, 0);
    if (const auto* const password = std::get_if<NewPassword>(&read))
        text = writeJson({{"login", password->name}, {"hash", password->hash}});
    // The file has to be read before this, which may change both the user and the current folder.
    // The path that is returned may therefore be relative to the data folder.
    const std::filesystem::path box = boxIn(becomeOwnerOf(data));
    std::filesystem::create_directories(box);
    // One of them may hold what a password is checked with.
    std::error_code not_ours;
    std::filesystem::permissions(box, std::filesystem::perms::owner_all, not_ours);
    // Whole or not at all: the server may look into the box at any moment.
    const std::filesystem::path letter = box / (file.stem().string() + "-" + engine::randomHex(4));
    std::ofstream(letter, std::ios::binary) << *text;
    // A stream that fails to write doesn't throw by itself, so what arrived is compared with what
    // was meant.
    if (engine::readFile(letter) != text) {
        std::error_code none;
        std::filesystem::remove(letter, none);
        throw std::invalid_argument("it can't be written to " + letter.string());
    }
    const std::filesystem::path posted = letter.string() + ".json";
    std::filesystem::rename(letter, posted);
    return posted;
}

// Empty as long as no reason has been written, which is so both for a letter that waits and for
// one that went out.
std::optional<std::string> refusalOf(const std::filesystem::path& posted) {
    return engine::readFile(posted.string() + refusal);
}

bool emptyPostBox(World& world, const std::filesystem::path& data) {
    std::error_code none;
    std::vector<std::filesystem::path> letters;
    // A box that doesn't exist yet gives an empty loop instead of an exception. The names are
    // gathered first, since the work below removes and renames files in the same folder.
    for (const auto& entry : std::filesystem::directory_iterator(boxIn(data), none)) {
        if (entry.path().extension() == ".json") letters.push_back(entry.path());
    }
    std::ranges::sort(letters);
    for (const auto& file : letters) {
        try {
            send(world, file);
            std::filesystem::remove(file, none);
        } catch (const DatabaseError& error) {
            engine::logError("the letter " + file.string() + " has to wait: " + error.what());
            return false;
        } catch (const std::exception& error) {
            putAside(world, file, error.what());
        }
    }
    return true;
}

}  // namespace server
