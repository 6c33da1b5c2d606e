/*
 * Turns a record from the server into a line of the chat, or into nothing. readChatLine finds the
 * kind, fills in what the kinds share, and passes the line to readContent, which reads the rest by
 * kind and looks numbers up in the data tables. If readContent returns false, the whole line is
 * dropped, so callers get no half-read ones.
 */
#include "app/chat/chat_line.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/hospital_info.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/quests.h"
#include "data/utils.h"
#include "data/words.h"
#include "engine/log.h"
#include "framework/serialize.h"

namespace {

using Kind = ChatLine::Kind;

// What it is about, checked against the tables: an older game doesn't know what a newer one shares.
bool readContent(ChatLine& line, const Value& record) {
    line.text = record["msg"].text();
    line.words = record["words"].whole();
    line.about = record["about"].text();
    switch (line.kind) {
        case Kind::emoji:
            line.what = record["msg"].whole();
            return EmojiRow::get(line.what);
        case Kind::achievement: {
            // The text of a card is itself a serialized table, so it is unpacked a second time
            // here; line.text keeps the packed form.
            const Value card = unserialize(line.text);
            line.what = card["archievement"].whole();
            if (const auto time = card["time"].integer()) line.date = formatDate(time);
            return AchievementRow::get(line.what);
        }
        case Kind::medal: {
            const Value card = unserialize(line.text);
            line.what = card["medal"].whole();
            line.points = card["point"].whole();
            line.rank = card["rank"].whole();
            return MedalRow::get(line.what);
        }
        case Kind::patient:
            // The kind changes but reading goes on: ChatMgr::add needs the offer of a taken
            // patient to find the earlier line with the same one.
            if (record["delete"].exists()) line.kind = Kind::taken;
            line.what = record["model_id"].whole();
            line.offer = record["transfer_id"].text();
            line.affixes = record["s_data"].text();
            line.face = std::max(record["face"].whole(), 0);
            return !line.offer.empty() && PatientRow::get(line.what);
        default:
            // A number in words goes before the text: with words set, an empty text does no harm,
            // but the number must have a text in the game.
            return line.words ? hasText(line.words) : !line.text.empty();
    }
}

}  // namespace

bool ChatLine::isOwn() const {
    return !pid.empty() && pid == app().player_id;
}

bool ChatLine::isTooLate() const {
    // The offer ends in the very second in which the sum is reached, not one later.
    return kind == Kind::patient && time + seconds_of_transfer <= app().server_time;
}

std::string ChatLine::shownText() const {
    if (!words) return text;
    return fillText(words, nameOfHospital(about));
}

std::optional<ChatLine> readChatLine(const Value& record, std::int64_t time) {
    const auto kind = chatKind(record["tp"].whole());
    if (!kind) {
        engine::logError("a line of the chat is of no kind that there is: " + record["tp"].text());
        return {};
    }
    // The pid must be in place before isOwn is asked below.
    ChatLine line = {.kind = *kind,
                     .time = time,
                     .pid = record["pid"].text(),
                     .name = record["name"].text(),
                     .level = record["level"].whole()};
    // It may have another name since.
    if (line.isOwn()) line.name = HospitalInfo::getInstance().getName();
    if (record["uid"].exists())
        line.home = {record["uid"].text(),
                     record["union"].text(),
                     {record["ic"].whole(), record["icbg"].whole(), record["icc"].whole()}};
    if (!readContent(line, record)) return {};
    return line;
}
