/*
 * Keeps two talks, the world's and the union's, and sends what the player says to the server.
 * Sending adds no line: maySpeak only notes the time in spoken, and the line is added by hear when
 * the server sends it back. Single lines go through add and are announced by said, while a list
 * from the server replaces a whole talk and ends with changed. begin registers the handlers for
 * all of this, so nothing is heard before it has run. Pace, silence and shields are measured
 * against app().server_time.
 */
#include "app/chat/chat_mgr.h"

#include <algorithm>
#include <map>
#include <utility>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/server_link.h"
#include "app/unions/union_mgr.h"
#include "app/unions/union_quests.h"
#include "app/views/answers.h"
#include "app/views/toast_tips.h"
#include "data/chat_rules.h"
#include "data/day.h"
#include "data/dirty_words.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/serialize.h"
#include "framework/text.h"
#include "net/interfaces.h"
#include "net/interfaces/menu_manager.h"
#include "net/server_messages.h"

namespace {

// Those that were there, and as many new ones.
constexpr std::size_t most_lines = 2 * chat_lines;
constexpr std::int64_t hour_seconds = 3600;
constexpr int too_fast = 609471, silent_for_days = 609474, silent_for_hours = 631405,
              may_speak_again = 609475, opens_later = 609460;

// The player has said it: a patient whom somebody else should cure isn't said.
bool isSpoken(const ChatLine& line) {
    // Kinds without a number for the world don't count towards the pace when they come in; add and
    // hear both rely on this.
    return line.isOwn() && numbersOf(line.kind).to_world;
}

std::string seenKey() {
    return app().player_id + "_chat_seen";
}

void showMark(bool visible) {
    if (auto* const menu = Services::get<interfaces::MenuManager>()) menu->setVisibleIconMsg(visible);
}

// An action that isn't known gives an empty text, which the callers take to mean that there is
// nothing to tell.
std::string newsOfMember(const std::string& action, const std::string& name, const std::string& sponsor) {
    constexpr int joined = 609323, left = 609324, is_deputy = 609325, is_member = 609326, sent_away = 609348;
    if (action == "kick") return fillText(sent_away, nameOfHospital(name), nameOfHospital(sponsor));
    const std::map<std::string, int> texts = {
        {"join", joined}, {"quit", left}, {"promote", is_deputy}, {"removal", is_member}};
    const auto found = texts.find(action);
    return found == texts.end() ? std::string() : fillText(found->second, nameOfHospital(name));
}

std::string newsOfRace(const std::optional<UnionQuests::News>& news) {
    constexpr int quest_done = 609351, race_begins = 609352, race_over = 609353;
    using What = UnionQuests::News::What;
    if (!news) return {};
    if (news->what == What::quest_done) return fillText(quest_done, nameOfHospital(news->name), news->points);
    if (news->what == What::race_begins) return std::string(getlang(race_begins));
    // A race that ended without a rank gives an empty text, so no line is made of it.
    return news->rank ? fillText(race_over, news->points, *news->rank) : std::string();
}

// False for what no font can show; the player is told.
bool isWritten(const std::string& text) {
    constexpr int no_such_letters = 676450;
    if (!isPresentable(text)) return toast(no_such_letters), false;
    return true;
}

// A part of a record may be a table, or the text of one.
Value tableIn(const Value& part) {
    return part.text().empty() ? part : unserialize(part);
}

}  // namespace

void ChatMgr::begin() {
    using Self = ChatMgr;
    auto& unions = UnionMgr::getInstance();
    listening_.push_back(
        ServerMessages::getInstance().listen(*this, {{"dispatch_msg", &Self::onLine},
                                                     {"recv_msg_in_world", &Self::onWorldLine},
                                                     {"response_latest_union", &Self::onLatestUnion},
                                                     {"response_latest_world", &Self::onLatestWorld},
                                                     {"response_inform_somebody", &Self::onInformSomebody},
                                                     {"response_shield_somebody", &Self::onShieldSomebody},
                                                     {"notice_banned", &Self::onBanned},
                                                     {"chat_wait", &Self::onChatWait},
                                                     {"union_msg_ontop", &Self::onPinnedLine}}));
    listening_.push_back(unions.moved.listen([this] { enterUnion(); }));
    listening_.push_back(unions.news.listen([this](const UnionMgr::News& news) {
        tellNews(newsOfMember(news.action, news.name, news.sponsor));
    }));
    listening_.push_back(UnionQuests::getInstance().news.listen(
        [this](const UnionQuests::News& news) { tellNews(newsOfRace(news)); }));
    const bool is_open = HospitalInfo::getInstance().getLevel() >= chat_from_level;
    if (is_open) askForWorld();
    // The lambda keeps asked between calls, hence mutable. It starts as is_open, so a player who
    // was asked for above isn't asked for twice.
    listening_.push_back(HospitalInfo::getInstance().listen(
        HospitalKey::level, [this, asked = is_open](std::int64_t level, int) mutable {
            // exchange stores whether the level is high enough now and returns what was so before,
            // so the request goes out only on the step across the limit. If the limit were 5, the
            // levels 4, 5, 6 would ask once, at 5.
            if (!std::exchange(asked, level >= chat_from_level) && level >= chat_from_level) askForWorld();
        }));
}

void ChatMgr::askForWorld() {
    ServerLink::getInstance().send("latest_world");
}

// Another one, or none: nobody reads what the last one has said.
void ChatMgr::enterUnion() {
    const UnionRecord& own = UnionMgr::getInstance().getUnionInfo();
    // Only the lines go. The times in spoken stay until onLatestUnion replaces the talk, so the
    // pace still holds while the answer is on its way.
    members_.lines.clear();
    showMark(false);
    changed(ChatChannel::members);
    // The notice is wrapped like a message from the server, so that it is unpacked and announced
    // in the same way as a later change to it.
    onPinnedLine({{"msg", own.notice}});
    if (own.exists()) ServerLink::getInstance().send("latest_union");
}

// --- What is said

void ChatMgr::add(ChatChannel channel, ChatLine line) {
    auto& [lines, spoken] = talk(channel);
    // The server counts from when it has heard the player, in an earlier game too.
    if (isSpoken(line)) spoken.push_back(line.time);
    // The offer's earlier line goes before the new one is added, so the places that gone reports
    // are those of the list as listeners still know it. The line that says it was taken is then
    // added like any other.
    if (line.kind == ChatLine::Kind::taken) {
        takeAway(channel, [&line](const ChatLine& other) {
            return other.kind == ChatLine::Kind::patient && other.offer == line.offer;
        });
    }
    lines.push_back(std::move(line));
    // No gone is sent for this one. Whoever follows said has to work out for themselves that the
    // oldest line has left a full list.
    if (lines.size() > most_lines) lines.pop_front();
}

void ChatMgr::takeAway(ChatChannel channel, const std::function<bool(const ChatLine& line)>& unwanted) {
    auto& lines = talk(channel).lines;
    // Going from the back keeps the places still to be visited unchanged by erase. If places 1 and
    // 3 are unwanted, gone reports 3 and then 1, and each is right for a listener who removes its
    // own row at once.
    for (std::size_t place = lines.size(); place-- > 0;) {
        if (!unwanted(lines[place])) continue;
        lines.erase(lines.begin() + static_cast<std::ptrdiff_t>(place));
        gone(channel, place);
    }
}

void ChatMgr::hear(ChatChannel channel, const Value& message) {
    auto line = readChatLine(unserialize(message["msg"]), message["time"].integer());
    if (!line || (channel == ChatChannel::world && isShielded(line->pid))) return;
    // maySpeak noted a time when the line was sent, and add is about to note the server's time for
    // the same line. Without this, each line would count twice. With 100 and 101 noted, the first
    // line coming back at 100 leaves 100 and 100, and the second at 101 makes it 100 and 101
    // again. It must come before add, or the new time would be removed instead.
    if (isSpoken(*line) && !talk(channel).spoken.empty()) talk(channel).spoken.pop_back();
    add(channel, std::move(*line));
    said(channel);
    showMark(hasUnread());
}

void ChatMgr::onLine(const Value& message) {
    hear(ChatChannel::members, message);
}

void ChatMgr::onWorldLine(const Value& message) {
    hear(ChatChannel::world, message);
}

void ChatMgr::onLatestWorld(const Value& answer) {
    // This empties spoken as well; add fills it again from the player's own lines in the list.
    world_ = {};
    // The shields must be read before the loop, which leaves out lines by asking isShielded.
    readShields(answer["shield"]);
    for (const auto& [place, entry] : unserialize(answer["list"])) {
        auto line = readChatLine(unserialize(entry["info"]), entry["time"].integer());
        if (line && !isShielded(line->pid)) add(ChatChannel::world, std::move(*line));
    }
    changed(ChatChannel::world);
}

void ChatMgr::onLatestUnion(const Value& answer) {
    members_ = {};
    for (const auto& [place, entry] : unserialize(answer["list"])) {
        const std::int64_t time = entry["time"].integer();
        const Value info = tableIn(entry["info"]);
        // Entries of this type are lines that members said; the others are news of members or of
        // the race, turned into text here. Offers of patients that have run out are left out, and
        // so is news that gives an empty text.
        if (entry["tp"].whole() == said_in_union) {
            auto line = readChatLine(info, time);
            if (line && !line->isTooLate()) add(ChatChannel::members, std::move(*line));
            continue;
        }
        const Value member = tableIn(info["member_info"]);
        // Whoever is back knows that they had gone.
        const std::string action = member["action"].text();
        if (member["pid"].text() == app().player_id && (action == "quit" || action == "kick")) continue;
        const std::string text = member.size()
                                     ? newsOfMember(action, member["name"].text(), member["sponsor"].text())
                                     : newsOfRace(UnionQuests::readNews(tableIn(info["message"])));
        if (!text.empty())
            add(ChatChannel::members, {.kind = ChatLine::Kind::news, .time = time, .text = text});
    }
    changed(ChatChannel::members);
    showMark(hasUnread());
}

// The news gets the game's idea of the server's time, as it comes without one. The mark isn't
// touched, because hasUnread passes over news.
void ChatMgr::tellNews(const std::string& text) {
    if (text.empty()) return;
    add(ChatChannel::members, {.kind = ChatLine::Kind::news, .time = app().server_time, .text = text});
    said(ChatChannel::members);
}

bool ChatMgr::hasUnread() const {
    const auto seen = engine::store().integer(seenKey());
    return std::ranges::any_of(members_.lines, [seen](const ChatLine& line) {
        return line.time > seen && !line.isOwn() && line.kind != ChatLine::Kind::news;
    });
}

// For the world nothing is stored: the mark depends on the members' lines alone.
void ChatMgr::see(ChatChannel channel) {
    if (channel == ChatChannel::members) {
        // The server's own clock may be a little ahead.
        const auto latest = members_.lines.empty() ? 0 : members_.lines.back().time;
        // The later of the two times is stored. With a last line at 1005 and the clock at 1003,
        // storing 1003 would leave that line unread although the player has seen it.
        engine::store().setInteger(seenKey(), std::max(latest, app().server_time));
    }
    showMark(hasUnread());
}

// --- What the player says

bool ChatMgr::isSilenced(ChatChannel channel) const {
    const std::int64_t left = silenced_until_ - app().server_time;
    if (channel != ChatChannel::world || left <= 0) return false;
    // Hours are rounded up, so that the rest is never shown as 0: 5400 seconds give (5400 + 3599)
    // / 3600 = 2 hours. Whole days are rounded down from that: 25 hours are shown as 1 day.
    const std::int64_t hours = (left + hour_seconds - 1) / hour_seconds;
    toast(hours >= 24 ? fillText(silent_for_days, hours / 24) : fillText(silent_for_hours, hours));
    return true;
}

// Returning true also books a line at the present time, so this should be asked last, when nothing
// else can stop the sending.
bool ChatMgr::maySpeak(ChatChannel channel) {
    // The two clocks may differ by as much.
    constexpr int leeway = 1;
    const ChatPace pace = channel == ChatChannel::world ? world_pace : union_pace;
    auto& spoken = talk(channel).spoken;
    std::erase_if(spoken,
                  [&](std::int64_t time) { return time + pace.seconds + leeway <= app().server_time; });
    if (std::ssize(spoken) >= pace.lines) {
        // The time that counts is the oldest among the last pace.lines ones: once it has run out,
        // there is room for one more. With 3 lines in 60 seconds and times of 100, 110 and 130,
        // the next may be said at 100 + 60 + 1 = 161; at 140 the toast shows 21 seconds.
        const std::int64_t next = *(spoken.end() - pace.lines) + pace.seconds + leeway;
        toast(std::string(getlang(too_fast)) + " (" + formatTime(next - app().server_time) + ")");
        return false;
    }
    spoken.push_back(app().server_time);
    return true;
}

bool ChatMgr::send(ChatChannel channel, ChatLine::Kind kind, const std::string& content) {
    const bool to_world = channel == ChatChannel::world;
    if (HospitalInfo::getInstance().getLevel() < chat_from_level) return toast(opens_later), false;
    if (!to_world && !UnionMgr::getInstance().getUnionInfo().exists()) return false;
    // maySpeak comes after the other checks because it books a line; a refusal after it would use
    // up the player's pace for nothing. isSilenced comes first, so only one of the two toasts is
    // shown.
    if (isSilenced(channel) || !maySpeak(channel)) return false;
    const auto& [to_members_as, to_world_as] = numbersOf(kind);
    ServerLink::getInstance().send(
        to_world ? "chat_send_world" : "chat_send_union",
        {{"msg", serialize({{"tp", to_world ? to_world_as : to_members_as}, {"msg", content}})}});
    // Kept for onChatWait, which hands it back if the server refuses it. Other kinds empty it, so
    // that an older text isn't given back in their place.
    if (to_world) said_to_world_ = kind == ChatLine::Kind::text ? content : "";
    return true;
}

bool ChatMgr::say(ChatChannel channel, const std::string& text) {
    // A text that is empty or all spaces is refused without a toast. The rest is filtered first
    // and cut afterwards, so the limit holds for what is really sent.
    if (text.find_first_not_of(' ') == std::string::npos || !isWritten(text)) return false;
    return send(channel, ChatLine::Kind::text,
                firstCharacters(filterDirtyWords(text).text, longest_chat_line));
}

bool ChatMgr::sendEmoji(ChatChannel channel, int emoji) {
    return send(channel, ChatLine::Kind::emoji, std::to_string(emoji));
}

bool ChatMgr::shareAchievement(ChatChannel channel, int id) {
    return send(channel, ChatLine::Kind::achievement, serialize({{"archievement", id}}));
}

bool ChatMgr::shareMedal(ChatChannel channel, int id, int points, int rank) {
    return send(channel, ChatLine::Kind::medal,
                serialize({{"medal", id}, {"point", points}, {"rank", rank}}));
}

void ChatMgr::onBanned(const Value& message) {
    const std::int64_t days = message["days"].whole(), hours = message["hours"].whole();
    if (!message["ban"].exists()) {
        silenced_until_ = 0;
        return toast(may_speak_again);
    }
    // Days go before hours; the hours count only if there are no days.
    silenced_until_ = app().server_time + (days > 0 ? days * seconds_a_day : hours * hour_seconds);
    // Called for its toast, which tells the player how long it will last; the answer isn't needed.
    isSilenced(ChatChannel::world);
}

void ChatMgr::onChatWait(const Value& message) {
    constexpr int after_some_minutes = 690700, new_here = 1;
    const bool is_new = message["why"].whole() == new_here;
    toast(is_new ? after_some_minutes : too_fast);
    // Nothing was said, and nobody is too fast with the next try.
    if (is_new) world_.spoken.clear();
    // exchange empties the stored text, so the same line is handed back only once. After an emoji
    // or a card the listeners get an empty text.
    unheard(std::exchange(said_to_world_, {}));
}

// --- What the player thinks of others

void ChatMgr::report(const ChatLine& line) {
    ServerLink::getInstance().send("inform_somebody",
                                   {{"pid", line.pid}, {"msg", line.text}, {"code", engine::md5(line.text)}});
}

void ChatMgr::onInformSomebody(const Value& answer) {
    constexpr int thanks = 609457, already = 609472, enough = 609473;
    const std::map<std::string, int> texts = {
        {"0", thanks}, {"1", did_not_work}, {"2", already}, {"3", enough}};
    // An answer with another number shows nothing.
    if (const auto found = texts.find(answer["ret"].text()); found != texts.end()) toast(found->second);
}

void ChatMgr::shield(const std::string& player) {
    // Nothing is hidden yet: shielded_ changes when the answer comes with the new list.
    if (!isShielded(player)) ServerLink::getInstance().send("shield_somebody", {{"pid", player}});
}

void ChatMgr::onShieldSomebody(const Value& answer) {
    constexpr int hidden = 609459;
    toast(answer["ret"].text() == "0" ? hidden : did_not_work);
    readShields(answer["list"]);
    // Needs the new list, which is why readShields runs first. Lines already in the talk go one by
    // one, each with its own gone.
    takeAway(ChatChannel::world, [this](const ChatLine& line) { return isShielded(line.pid); });
}

// A player, and since when, in turn.
void ChatMgr::readShields(const Value& list) {
    shielded_.clear();
    const Value shields = unserialize(list);
    // Places count from 1, and the first gap ends the list. With p7, 1000, p9, 2000 in places 1 to
    // 4, p7 is hidden until 1000 plus a day and p9 until 2000 plus a day.
    for (int place = 1; shields[place].exists(); place += 2)
        shielded_[shields[place].text()] = shields[place + 1].integer() + seconds_a_day;
}

bool ChatMgr::isShielded(const std::string& player) const {
    const auto found = shielded_.find(player);
    // A shield that has run out may stay in the map; the time decides, so nothing has to clear it
    // away.
    return found != shielded_.end() && found->second > app().server_time;
}

// --- The union's notice

void ChatMgr::onPinnedLine(const Value& message) {
    const Value record = unserialize(message["msg"]);
    // A record without fields gives an empty text, which stands for no notice. pinned is sent in
    // that case too, so that an old one disappears.
    notice_ = {record["nm"].text(), record["msg"].text(), record["lv"].whole(), record["tm"].integer()};
    pinned();
}

bool ChatMgr::pin(const std::string& text) {
    // An empty text skips the check, because it is how a notice is taken away.
    if (!text.empty() && !isWritten(text)) return false;
    // A notice uses the pace of the union's lines and books one of them. notice_ itself stays as
    // it is until the server sends union_msg_ontop.
    if (!maySpeak(ChatChannel::members)) return false;
    ServerLink::getInstance().send(
        "union_notice_edit",
        {{"id", UnionMgr::getInstance().getUnionInfo().union_id},
         {"msg", serialize({{"msg", firstCharacters(filterDirtyWords(text).text, longest_said)}})}});
    return true;
}
