/*
 * Turns the server's union messages into records that windows read, and the player's wishes into
 * requests. begin() attaches a handler to each message name and asks for the full record, which
 * onUnionInfo() reads and hands to take(); from then on onUpdateUnion() patches that same record
 * piece by piece. Sending a request leaves the own record as it is: it moves when an answer or a
 * broadcast arrives. Leaving a union goes through take() too, with an empty record, so joining and
 * leaving share one path. What the player finds or looks at among other unions is kept apart from
 * their own.
 */
#include "app/unions/union_mgr.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/controls/confirm_boxes.h"
#include "app/language.h"
#include "app/progress/goals.h"
#include "app/records/own_union.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/answers_cover.h"
#include "app/views/attention.h"
#include "app/views/greetings.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/serialize.h"
#include "net/interfaces.h"
#include "net/server_messages.h"

namespace {

// Shared by creating and renaming, although the server reports it as -2 for the one and -1 for the
// other.
constexpr int name_taken = 609417;
constexpr int dissolved = 609350, you_have_left = 609347, sent_away = 690200, you_belong_to = 690201;

// --- From the wire and back

UnionRules readRules(const Value& record) {
    // write() uses the same four field names, so a change to one of them has to be made in both
    // places.
    return {record["des"].text(), UnionDoor{record["type"].whole()}, record["level_limit"].whole(),
            record["lang"].whole()};
}

// Filled by position, so the order here has to follow that of UnionBadge.
UnionBadge readBadge(const Value& record) {
    return {record["icon"].whole(), record["icon_bg"].whole(), record["icon_color"].whole()};
}

// Both create() and edit() build their message from this. A field missing here would neither be
// sent for a new union nor be noticed as changed in an old one.
Value write(const UnionRules& rules, const UnionBadge& badge) {
    return {{"des", rules.description},
            {"type", static_cast<int>(rules.door)},
            {"level_limit", rules.level_limit},
            {"lang", rules.language},
            {"icon", badge.icon},
            {"icon_bg", badge.ground},
            {"icon_color", badge.color}};
}

// A newer server may know more levels.
int readLevel(const Value& level) {
    // If the table had ten rows, a level of 12 would become 10, and 0 would become 1. The table
    // needs at least one row, as clamp() wants its lower bound not to be above the upper.
    return std::clamp(level.whole(), 1, static_cast<int>(UnionLevelRow::all().size()));
}

UnionSummary readSummary(const Value& record) {
    UnionSummary summary = {.union_id = record["union_id"].text(),
                            .name = record["name"].text(),
                            .rules = readRules(record),
                            .badge = readBadge(record),
                            .level = readLevel(record["level"]),
                            .num = record["num"].whole(),
                            .has_applied = record["has_applied"].boolean()};
    // The server's history counts from 1 and the array from 0: entry 1 of the record fills element
    // 0.
    for (std::size_t place = 0; place < summary.rank_history.size(); ++place)
        summary.rank_history[place] = record["rank_history"][static_cast<int>(place) + 1].whole();
    return summary;
}

// Whoever has no title is a member.
UnionTitle readTitle(const Value& title) {
    return title.whole() == 0 ? UnionTitle::member : UnionTitle{title.whole()};
}

UnionMember readMember(const Value& record) {
    // Both 1 and -1 count as being online. What is kept in seen is the time gone by since the last
    // login, reckoned once when the record is read, so it doesn't grow until the member is read
    // again.
    return {.pid = record["pid"].text(),
            .name = record["name"].text(),
            .lv = record["lv"].whole(),
            .title = readTitle(record["title"]),
            .score = record["score"].whole(),
            .add_score = record["add_score"].whole(),
            .q_num = record["q_num"].whole(),
            .unspent_contribution = record["uncontribution"].integer(),
            .online = std::abs(record["online"].whole()) == 1,
            .of_town = record["town"].boolean(),
            .seen = app().server_time - record["login_last_time"].integer()};
}

// The key is the pid inside the record, not the key under which the list holds it, since later
// messages name members by pid. Should a pid come twice, emplace() keeps the first.
std::map<std::string, UnionMember> readMembers(const Value& list) {
    std::map<std::string, UnionMember> members;
    for (const auto& [id, record] : list) {
        UnionMember member = readMember(record);
        // The key is copied out before the member is moved, because a pair builds its first half
        // before its second.
        members.emplace(member.pid, std::move(member));
    }
    return members;
}

// The race has no record of its own: its fields lie flat among those of the union, which is why
// onUnionInfo() passes the whole record. The medals are the union's, the points the player's.
UnionRace readRace(const Value& record) {
    return {.runs = record["match_open"].text() == "1",
            .takes_part = record["is_active"].boolean(),
            .ends = record["match_end_time"].integer(),
            .next = record["next_match_time"].integer(),
            .medals = record["medal"].whole(),
            .taken = record["q_num"].whole(),
            .most = record["max_q_num"].whole(),
            .bought = record["b_q_num"].whole(),
            .resets = record["reset_num"].whole(),
            .points = record["add_score"].whole(),
            .super_quests = record["super_num"].whole(),
            .place_waits = record["place_prize"].boolean(),
            .rewards_wait = record["rewards"].whole()};
}

template <class Number>
void takeIfThere(Number& number, const Value& now) {
    // Updates carry just what has changed. A missing field must leave the old number alone, as
    // reading it regardless would overwrite the number with something the server never said.
    if (now.exists()) number = static_cast<Number>(now.integer());
}

}  // namespace

void UnionMgr::begin() {
    using Self = UnionMgr;
    listening_ =
        ServerMessages::getInstance().listen(*this, {{"get_union_info_resp", &Self::onUnionInfo},
                                                     {"create_union_resp", &Self::onCreateUnion},
                                                     {"join_union_resp", &Self::onJoinUnion},
                                                     {"search_union_resp", &Self::onSearchUnion},
                                                     {"get_union_member_list_resp", &Self::onUnionMemberList},
                                                     {"kick_member_resp", &Self::onKickMember},
                                                     {"promote_member_resp", &Self::onPromoteMember},
                                                     {"edit_union_resp", &Self::onEditUnion},
                                                     {"apply_union_resp", &Self::onApplyUnion},
                                                     {"quit_union_resp", &Self::onQuitUnion},
                                                     {"refuse_apply_resp", &Self::onRefuseApply},
                                                     {"switch_leader_resp", &Self::onSwitchLeader},
                                                     {"rename_union_resp", &Self::onRenameUnion},
                                                     {"update_union_resp", &Self::onUpdateUnion}});
    // Asked after the handlers are in place, so that the answer finds onUnionInfo() listening.
    askAgain();
}

// The answer replaces the own record as a whole and ends in told(), on which the quests fetch
// their lists anew.
void UnionMgr::askAgain() {
    ServerLink::getInstance().send("get_union_info");
}

// --- What the player wants

int UnionMgr::ownLanguage() {
    // Languages are numbered by their place in the list, from 1: the third one gives 3. A system
    // language that isn't in the list counts as the first.
    const auto* const own = std::ranges::find(languages, getSystemLanguage(), &LanguageName::code);
    return own == std::end(languages) ? 1 : static_cast<int>(own - std::begin(languages)) + 1;
}

void UnionMgr::create(const std::string& name, const UnionRules& rules, const UnionBadge& badge) {
    Value info = write(rules, badge);
    info.set("name", name);
    // The fields travel as one serialized text inside the message, not as fields of the message
    // itself.
    sendOnce("create_union", {{"info", serialize(info)}});
}

void UnionMgr::edit(const UnionSummary& before, const UnionRules& rules, const UnionBadge& badge) {
    // Compared with what the player saw when they began, not with own_, which a broadcast may have
    // changed since. Both sides are put into wire form first, so that one comparison serves texts
    // and numbers alike.
    const Value old = write(before.rules, before.badge);
    Value info = {{"union_id", own_.union_id}};
    for (const auto& [field, value] : write(rules, badge)) {
        // If just the description differs, the message holds union_id and des and nothing else.
        if (value != old[field.bytes()]) info.set(field, value);
    }
    sendOnce("edit_union", {{"info", serialize(info)}});
}

// The answer brings no more than a toast; the new name itself reaches own_ through hearOfUnion().
void UnionMgr::rename(const std::string& name) {
    sendOnce("rename_union", {{"name", name}});
}

// The own record stays until the server agrees. The answer and the broadcast about the member both
// lead to leave(), and whichever comes second finds nothing left to do.
void UnionMgr::quit() {
    sendOnce("quit_union", {{"union_id", own_.union_id}});
}

void UnionMgr::accept(const std::string& applicant) {
    // The same message also serves join(), with 2 as its type. onJoinUnion() tells by the type in
    // the answer whose wish it was.
    constexpr int takes_in = 1;
    sendOnce("join_union", {{"type", takes_in}, {"union_id", own_.union_id}, {"apply_pid", applicant}});
}

void UnionMgr::refuse(const std::string& applicant) {
    sendOnce("refuse_apply", {{"union_id", own_.union_id}, {"apply_pid", applicant}});
}

void UnionMgr::kick(const std::string& member) {
    sendOnce("kick_member", {{"m_pid", member}});
}

void UnionMgr::promote(const std::string& member, UnionTitle title) {
    // The title goes out as text here, not as a number.
    sendOnce("promote_member", {{"m_pid", member}, {"title", std::to_string(static_cast<int>(title))}});
}

void UnionMgr::handOver(const std::string& member) {
    sendOnce("switch_leader", {{"m_pid", member}});
}

void UnionMgr::search(const std::string& words) {
    // The window begins with it, and may be asked for a certain union before the answer.
    ServerLink::getInstance().send("search_union", {{"name", words}, {"lang", ownLanguage()}});
}

// The answer fills other_, on which join() and lookAgain() rely: a union has to be looked at
// before it can be joined.
void UnionMgr::look(const std::string& union_id) {
    sendOnce("get_union_member_list", {{"union_id", union_id}});
}

void UnionMgr::join() {
    constexpr int joins = 2;
    const std::string& id = other_.summary.union_id;
    // An open door lets the player in at once, with their own id as the applicant's. With another
    // kind of door they apply and wait for somebody inside to accept().
    if (other_.summary.rules.door == UnionDoor::open) {
        sendOnce("join_union", {{"type", joins}, {"union_id", id}, {"apply_pid", app().player_id}});
    } else {
        sendOnce("apply_union", {{"union_id", id}});
    }
}

// --- What the server says of the own union

void UnionMgr::take(UnionRecord own) {
    // Has to be settled before own_ is overwritten. Entering a union and leaving one both change
    // the id, while a fresh record of the same union doesn't and so skips moved() and the request
    // for patients.
    const bool is_another = own.union_id != own_.union_id;
    own_ = std::move(own);
    setOwnUnion(own_.exists() ? std::optional(OwnUnion{own_.union_id, own_.level}) : std::nullopt);
    // A notice that is still open speaks of the union that the player is no longer in.
    if (is_another && leadership_) leadership_->remove();
    if (is_another) {
        // Comes after own_ is replaced and before changed(), so that whoever listens can drop what
        // belonged to the old union before windows draw the new one.
        moved();
        // Each union brings its own number of patients a day.
        ServerLink::getInstance().send("add_union_more_patient");
    }
    changed();
}

void UnionMgr::onUnionInfo(const Value& answer) {
    const Value record = unserialize(answer["rt"]);
    UnionRecord own;
    // Fills the part that UnionRecord has from UnionSummary; what only the own union tells is
    // added below.
    static_cast<UnionSummary&>(own) = readSummary(record);
    own.title = readTitle(record["title"]);
    own.member_list = readMembers(record["member_list"]);
    for (const auto& [id, applicant] : record["apply_info"])
        own.apply_info.emplace(applicant["pid"].text(), applicant["p_name"].text());
    own.notice = record["notice"].text();
    own.cur_exp = record["cur_exp"].integer();
    own.cur_gold = record["cur_gold"].integer();
    own.race = readRace(record);
    // The record must be in place before told(), because its listeners read getUnionInfo() to see
    // whether there is a union at all.
    take(std::move(own));
    told();
}

void UnionMgr::onUpdateUnion(const Value& message) {
    constexpr int now_you_lead = 632389, somebody_else_leads = 632390, fine = 600463;
    // Nobody has asked for it, so it waits until the player has read it.
    const auto tell = [&](const char* whom, int text) {
        // The field holds a player's id. The message may be about somebody else, and then nothing
        // is shown here.
        if (message[whom].text() != app().player_id) return;
        const auto show = [this, text] {
            if (!app().cur_scene) return;
            leadership_ =
                NoticeBox::show(*app().cur_scene, std::string(getlang(text)), std::string(getlang(fine)));
        };
        auto seen = ServerMessages::getInstance().whenSeen();
        // Whoever leads because they have come back hears of it once they are there.
        if (!own_.exists()) return Greetings::getInstance().add(Greeting::union_news, show, std::move(seen));
        // Union and title are copied now and compared when the notice gets its turn. If either has
        // changed by then, nothing is shown and the result is null.
        const auto showAtHome = [this, show, home = own_.union_id, title = own_.title] {
            // By then they may have handed it on.
            const bool is_true = own_.union_id == home && own_.title == title;
            if (is_true) show();
            return is_true ? leadership_.get() : nullptr;
        };
        // The leading colons are needed: inside this class, News alone means the struct for the
        // chat.
        Attention::getInstance().tell(::News::leadership, showAtHome, std::move(seen));
    };
    // Each part is a serialized text of its own, and one without content is skipped.
    const auto part = [&](const char* name) { return unserialize(message[name]); };
    if (const Value info = part("union_info"); info.size()) hearOfUnion(info);
    tell("auto_transform1", now_you_lead);
    tell("auto_transform2", somebody_else_leads);
    if (const Value level = part("union_gongxian"); level.size()) hearOfLevel(level);
    if (const Value runner = part("union_attr"); runner.size()) hearOfRace(runner);
    if (const Value applicant = part("apply_info"); applicant.size()) hearOfApplicant(applicant);
    // Has to be the last part: it can end in leave(), which empties own_, and a part handled after
    // that would write into the empty record.
    if (const Value member = part("member_info"); member.size()) hearOfMember(member);
    // Others may do a hundred things at once: windows show all of it together.
    changing_ = engine::scheduler().once(0, [this] { changed(); });
}

void UnionMgr::hearOfUnion(const Value& info) {
    if (info["des"].exists()) {
        // The rules are replaced as a group, as is the badge, so a message that brings one field
        // of a group is expected to bring its others too.
        own_.rules = readRules(info);
    } else if (info["icon"].exists()) {
        own_.badge = readBadge(info);
    } else if (info["name"].exists()) {
        own_.name = info["name"].text();
    }
}

void UnionMgr::hearOfLevel(const Value& level) {
    if (level["level"].exists()) own_.level = readLevel(level["level"]);
    takeIfThere(own_.cur_exp, level["cur_exp"]);
    takeIfThere(own_.cur_gold, level["cur_gold"]);
    // Without a union there is no id to pass on, and what take() has set to none has to stay so.
    if (own_.exists()) setOwnUnion(OwnUnion{own_.union_id, own_.level});
    // Each level brings more patients a day.
    if (level["action"].text() == "level_up") ServerLink::getInstance().send("add_union_more_patient");
}

// Somebody has handed in a quest, or given something.
void UnionMgr::hearOfRace(const Value& runner) {
    // Only whoever has scored has a share.
    const auto milestones = [this] { return own_.race.points > 0 ? milestonesAt(own_.race.medals) : 0; };
    // Must be counted before the medals and points change, since the difference at the end is what
    // has been newly won. Somebody without points who scores for the first time when the union is
    // at milestone 3 goes from 0 to 3 and has three rewards waiting.
    const int passed = milestones();
    takeIfThere(own_.race.medals, runner["medal"]);
    takeIfThere(own_.race.super_quests, runner["super_num"]);
    const std::string id = runner["pid"].text();
    // The runner may not be in the list here. The union's medals count all the same; just the
    // member's own numbers are left out.
    if (const auto member = own_.member_list.find(id); member != own_.member_list.end()) {
        takeIfThere(member->second.q_num, runner["q_num"]);
        takeIfThere(member->second.add_score, runner["add_score"]);
        takeIfThere(member->second.score, runner["score"]);
        takeIfThere(member->second.unspent_contribution, runner["uncontribution"]);
    }
    if (id == app().player_id) {
        const int before = own_.race.points;
        // Here the server gives the total, which replaces whatever count() has added up in the
        // meantime.
        takeIfThere(own_.race.taken, runner["q_num"]);
        takeIfThere(own_.race.points, runner["add_score"]);
        // Goals are told the gain and not the total: from 120 to 150 points, that is 30. If the
        // message has no add_score, it is 0.
        Goals::getInstance().unionGetScore(own_.race.points - before);
    }
    // Falling back behind a milestone takes no waiting reward away.
    own_.race.rewards_wait += std::max(0, milestones() - passed);
}

// Takes differences, not totals: giving a quest back is -1, 0, 1. UnionQuests calls it once the
// server has agreed, and the next full record overwrites the sums.
void UnionMgr::count(int taken, int bought, int resets) {
    own_.race.taken += taken;
    own_.race.bought += bought;
    own_.race.resets += resets;
    changed();
}

void UnionMgr::countPrizes(bool place, int rewards) {
    // False means that the place's prize wasn't part of this, so it must not reset the flag.
    if (place) own_.race.place_waits = false;
    // With two waiting and three taken, it stays at 0 instead of going below.
    own_.race.rewards_wait = std::max(0, own_.race.rewards_wait - rewards);
    changed();
}

void UnionMgr::hearOfApplicant(const Value& applicant) {
    const std::string id = applicant["pid"].text();
    // It may be the player's own, which has been answered.
    if (id == app().player_id && applicant["union_id"].text() == other_.summary.union_id)
        other_.summary.has_applied = false;
    // An applicant who is already there just gets the name anew. Whatever else the action is, the
    // application is settled, and erasing an id that isn't there does nothing.
    if (applicant["action"].text() == "add") {
        own_.apply_info[id] = applicant["p_name"].text();
    } else {
        own_.apply_info.erase(id);
    }
}

void UnionMgr::hearOfMember(const Value& record) {
    const std::string action = record["action"].text();
    // The entry in the list is replaced by this as a whole further down, so the message has to
    // carry a complete member.
    const UnionMember member = readMember(record);
    const bool has_gone = action == "kick" || action == "quit";
    const bool is_own = member.pid == app().player_id;
    // Told before the list changes, so listeners still find a leaving member in it. Coming online,
    // going offline and "transform" are no news for the chat.
    if (action != "transform" && action != "online" && action != "offline")
        news({action, member.pid, member.name, record["sponsor"].text()});
    // Asked first, because a dissolved union also reports a kick or a quit and would otherwise get
    // the wrong text. The text is put together before leave() empties own_ and its name with it.
    if (has_gone && is_own && record["dissolved"].boolean()) return leave(fillText(dissolved, own_.name));
    if (has_gone && is_own)
        return leave(action == "kick" ? fillText(sent_away, own_.name) : std::string(getlang(you_have_left)));
    if (has_gone) {
        own_.member_list.erase(member.pid);
    } else {
        own_.member_list[member.pid] = member;
        // Sets the new title and compares it with the old one in one step. Union news that is
        // still waiting was about the old title.
        if (is_own && std::exchange(own_.title, member.title) != member.title)
            Greetings::getInstance().drop(Greeting::union_news);
        if (is_own && action == "join" && !own_.mayLead()) toast(fillText(you_belong_to, own_.name));
    }
    // Taken from the list and not counted up or down, so a message that comes twice for the same
    // member can't spoil it.
    own_.num = static_cast<int>(own_.member_list.size());
}

void UnionMgr::leave(std::string_view why) {
    // The player's own departure can arrive twice, as an answer and as a broadcast. The second
    // stops here, without another toast.
    if (!own_.exists()) return;
    // All are about the union.
    for (const int window : {DialogId::unions, DialogId::union_quests}) closeWindow(window);
    for (const Greeting news : {Greeting::union_news, Greeting::union_key})
        Greetings::getInstance().drop(news);
    toast(why);
    // An empty record takes the usual way, so that own union, quests and windows are cleared by
    // the same steps that fill them.
    take({});
}

void UnionMgr::onQuitUnion(const Value& answer) {
    if (doneOrTold(answer["ret"])) leave(getlang(you_have_left));
}

// The new record comes by itself.
void UnionMgr::onCreateUnion(const Value& answer) {
    // Success says nothing here, and the result isn't needed.
    doneOrTold(answer["ret"], {{-2, name_taken}});
}

void UnionMgr::onEditUnion(const Value& answer) {
    if (doneOrTold(answer["ret"])) edited();
}

void UnionMgr::onRenameUnion(const Value& answer) {
    constexpr int renamed = 609469;
    if (doneOrTold(answer["ret"], {{-1, name_taken}})) toast(renamed);
}

// --- Its members

void UnionMgr::onJoinUnion(const Value& answer) {
    constexpr int full = 609413, they_have_joined = 609414, you_have_joined = 609416, level_too_low = 609415,
                  gone = 609335, banned = 631656, has_just_left = 690701;
    // Type 1 is the answer to accept(); otherwise the player wanted to join themselves. The same
    // code then needs another text: -2 says "you" to the one and "they" to the other.
    const bool is_own = answer["type"].text() != "1";
    // A look at it says that it is gone.
    if (is_own && answer["ret"].text() == "-4") return lookAgain();
    const bool done = doneOrTold(answer["ret"], {{-1, full},
                                                 {-2, is_own ? you_have_joined : they_have_joined},
                                                 {-3, level_too_low},
                                                 {-4, gone},
                                                 {-5, banned},
                                                 {-7, has_just_left}});
    // After success there is nothing to do: the player arrives as a member through hearOfMember().
    if (is_own && !done) lookAgain();
}

void UnionMgr::onApplyUnion(const Value& answer) {
    constexpr int on_its_way = 609333, banned = 631656, refused_today = 690702, not_sent = 603058;
    // The codes aren't those of onJoinUnion(): -3 means refused today here, but too low a level
    // there. The two tables can't be merged.
    const int result = answer["ret"].whole();
    // A failure sets it back to false as well, and windows hear of it before the fresh look is
    // asked for.
    other_.summary.has_applied = isDone(answer["ret"]);
    changed();
    if (!isDone(answer["ret"])) lookAgain();
    toast(isDone(answer["ret"]) ? on_its_way
          : result == -1        ? banned
          : result == -3        ? refused_today
                                : not_sent);
}

void UnionMgr::onRefuseApply(const Value& answer) {
    if (!doneOrTold(answer["ret"])) return;
    // Goes by the id in the answer, as more than one applicant may be waiting. A broadcast may
    // have removed it already, which does no harm.
    own_.apply_info.erase(answer["apply_id"].text());
    changed();
}

void UnionMgr::onKickMember(const Value& answer) {
    constexpr int not_during_a_race = 609431;
    // If it works, nothing is said here: the member is taken off the list by the broadcast with
    // the action "kick".
    doneOrTold(answer["ret"], {{-3, not_during_a_race}});
}

void UnionMgr::onPromoteMember(const Value& answer) {
    constexpr int is_deputy = 609325, is_member = 609326, enough_deputies = 609322;
    if (!doneOrTold(answer["ret"], {{-2, enough_deputies}})) return;
    // A title other than deputy is told as a step back to member. The list itself changes in
    // hearOfMember().
    const bool rises = readTitle(answer["title"]) == UnionTitle::deputy;
    toast(fillText(rises ? is_deputy : is_member, nameOfHospital(answer["name"].text())));
}

void UnionMgr::onSwitchLeader(const Value& answer) {
    constexpr int new_leader = 609470;
    if (doneOrTold(answer["ret"])) toast(new_leader);
}

// --- Other unions

// It is no longer as the player saw it, and the same tap would fail again. Whoever has been taken in
// meanwhile looks at their own.
void UnionMgr::lookAgain() {
    if (own_.exists()) return;
    // The answer comes to onUnionMemberList(), which either replaces other_ or says that the union
    // is gone.
    ServerLink::getInstance().send("get_union_member_list", {{"union_id", other_.summary.union_id}});
    coverUntilAnswered();
}

void UnionMgr::onSearchUnion(const Value& answer) {
    // Each answer replaces the list and keeps the server's order; one without unions leaves it
    // empty.
    found_.clear();
    for (const auto& [place, record] : unserialize(answer["rt"])) found_.push_back(readSummary(record));
    listed();
}

void UnionMgr::onUnionMemberList(const Value& answer) {
    constexpr int gone = 609335;
    // The last member has left since it was listed, or while the player was looking at it.
    if (!unserialize(answer["union_info"]).size()) {
        // Id and name stay, so a window that is still open can go on showing which union it was.
        // With no members left, looked() isn't raised.
        other_.summary.num = 0;
        other_.members.clear();
        changed();
        return toast(gone);
    }
    other_ = {readSummary(unserialize(answer["union_info"])), readMembers(unserialize(answer["rt"]))};
    changed();
    looked();
}
