#include "server/post_box.h"

#include <algorithm>
#include <fstream>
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
#include "server/all_or_nothing.h"
#include "server/chat.h"
#include "server/feature.h"

namespace server {
namespace {

constexpr std::size_t longest_title = 120, longest_text = 4000;
constexpr std::int64_t most_days = 365;
constexpr int usual_days = 30, most_enclosed = 1'000'000;

std::filesystem::path boxIn(const std::filesystem::path& data) {
    return data / "letters";
}

void expect(bool is_so, const std::string& otherwise) {
    if (!is_so) throw std::invalid_argument(otherwise);
}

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
void readWords(const Value& words, std::string& cn, std::string& en) {
    cn = words["cn"].text();
    en = words["en"].text();
    if (cn.empty()) cn = en;
    if (en.empty()) en = cn;
}

int numberOf(const Value& field, int otherwise, std::int64_t most, const char* name) {
    if (!field.exists()) return otherwise;
    const auto number = field.optionalInteger();
    expect(number && *number >= 1 && *number <= most,
           std::string("\"") + name + "\" must be a number from 1 to " + std::to_string(most));
    return static_cast<int>(*number);
}

template <class Sent>
void readEnclosed(const Value& document, Sent& sent) {
    sent.item = numberOf(document["item"], 0, most_enclosed, "item");
    expect(enclosedAs(sent.item).has_value(), "no letter can hold the item " + std::to_string(sent.item));
    sent.number = sent.item ? numberOf(document["number"], 1, most_enclosed, "number") : 0;
}

void send(World& world, const LetterToAll& letter) {
    sendLetterToAll(world, letter);
}
void send(World& world, const GiftToAll& gift) {
    giveToAll(world, gift);
}
void send(World& world, const Silence& wanted) {
    const auto player = Player(world, wanted.player).find(wanted.player);
    expect(player.has_value(), "there is no player " + std::to_string(wanted.player));
    silence(*player, world.now + std::int64_t{wanted.hours} * 3600);
}
void send(World& world, const Notice& notice) {
    world.sendToAll("notice_system", notice.fields);
}

// The document goes after that, and the server may end in between: it remembers what it has sent.
void send(World& world, const std::filesystem::path& file) {
    const std::string name = file.filename().string();
    AllOrNothing together(world);
    if (!world.database.run("INSERT OR IGNORE INTO posted_letter VALUES (?)", name)) return;
    std::visit([&](const auto& read) { send(world, read); },
               readLetter(engine::readFile(file).value_or(""), world.now));
    together.commit();
    engine::logInfo(name + " went out");
}

const Feature post_box({
    .name = "post_box",
    .tables = {"CREATE TABLE posted_letter (file TEXT PRIMARY KEY) WITHOUT ROWID"},
});

GiftToAll readGift(const Value& document) {
    GiftToAll gift{.letter = document["gift"].whole()};
    expect(vexa_table_system_reward::get_data(gift.letter),
           "\"gift\" must be one of the letters in res/data/system_reward.tsv");
    readEnclosed(document, gift);
    expect(gift.item, "a gift needs an \"item\"");
    return gift;
}

Silence readSilence(const Value& document) {
    constexpr int usual_hours = 24, most_hours = 365 * 24;
    const auto player = document["silence"].optionalInteger();
    expect(player && *player > 0, "\"silence\" must be the number of a player");
    const bool speaks_again = document["hours"].optionalInteger() == 0;
    return {*player, speaks_again ? 0 : numberOf(document["hours"], usual_hours, most_hours, "hours")};
}

Notice readNotice(const Value& document) {
    constexpr std::size_t longest_notice = 300;
    const Value& notice = document["notice"];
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

}  // namespace

std::variant<LetterToAll, GiftToAll, Silence, Notice> readLetter(std::string_view json, std::int64_t now) {
    const Value document = parseJson(json);
    expect(document.isTable(), "this is no JSON object");
    if (document["gift"].exists()) return readGift(document);
    if (document["silence"].exists()) return readSilence(document);
    if (document["notice"].exists()) return readNotice(document);
    LetterToAll letter;
    readWords(document["title"], letter.title_cn, letter.title_en);
    readWords(document["content"], letter.text_cn, letter.text_en);
    for (const std::string& title : {letter.title_cn, letter.title_en})
        expect(title.size() <= longest_title && isPresentable(title), "\"title\" must be one short line");
    for (const std::string& text : {letter.text_cn, letter.text_en})
        expect(!text.empty() && text.size() <= longest_text && isReadable(text),
               "\"content\" must be a text that can be shown, of up to " + std::to_string(longest_text) +
                   " bytes");
    readEnclosed(document, letter);
    letter.ends =
        now + std::int64_t{seconds_a_day} * numberOf(document["days"], usual_days, most_days, "days");
    return letter;
}

void postLetter(const std::filesystem::path& file, const std::filesystem::path& data) {
    const auto text = engine::readFile(file);
    expect(text.has_value(), "there is no file " + file.string());
    readLetter(*text, 0);
    std::filesystem::create_directories(boxIn(data));
    // Whole or not at all: the server may look into the box at any moment.
    const std::filesystem::path letter = boxIn(data) / engine::randomHex(16),
                                posted = letter.string() + ".json";
    std::ofstream(letter, std::ios::binary) << *text;
    expect(engine::readFile(letter) == text, "it can't be written to " + letter.string());
    std::filesystem::rename(letter, posted);
}

bool emptyPostBox(World& world, const std::filesystem::path& data) {
    std::error_code none;
    std::vector<std::filesystem::path> letters;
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
            engine::logError("the letter " + file.string() + " can't be sent: " + error.what());
            std::filesystem::rename(file, file.string() + ".refused", none);
        }
    }
    return true;
}

}  // namespace server
