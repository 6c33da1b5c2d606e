// How unions are founded and found, and how members come, rise and go.
#include "server/union_members.h"

#include <algorithm>
#include <string>
#include <vector>

#include "data/dirty_words.h"
#include "framework/serialize.h"
#include "framework/text.h"
#include "server/accounts.h"
#include "server/answers.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/neighbours.h"
#include "server/pace.h"
#include "server/union_applicants.h"
#include "server/union_news.h"
#include "server/union_record.h"
#include "server/welcome.h"
#include "server/why.h"

namespace server {
namespace {

// --- What it is like

std::optional<UnionRules> rulesIn(const Player& player, const Value& info) {
    // The numbers are taken as they come, even a door that doesn't exist: isValid at the end has
    // to sort them out. Blanks are cut off after filtering, so those that the filter leaves at the
    // ends go as well.
    const UnionRules rules = {withoutBlanksAround(filterDirtyWords(info["des"].text()).text),
                              UnionDoor{info["type"].whole()}, info["level_limit"].whole(),
                              info["lang"].whole()};
    // This just tells the player why. Whether the rules are accepted is decided by isValid alone,
    // and an empty description brings no complaint.
    if (!rules.description.empty() && !isPresentable(rules.description)) refuse(player, Why::is_unreadable);
    return rules.isValid() ? std::optional(rules) : std::nullopt;
}

// The three numbers make one badge and are accepted or turned down together.
std::optional<UnionBadge> badgeIn(const Value& info) {
    const UnionBadge badge = {info["icon"].whole(), info["icon_bg"].whole(), info["icon_color"].whole()};
    return badge.exists() ? std::optional(badge) : std::nullopt;
}

void write(const Player& player, UnionId id, const UnionRules& rules) {
    player.database.run(
        "UPDATE players_union SET description = ?, joining = ?, level_limit = ?, language = ? WHERE id = ?",
        rules.description, rules.door, rules.level_limit, rules.language, id);
}
void write(const Player& player, UnionId id, const UnionBadge& badge) {
    player.database.run("UPDATE players_union SET icon = ?, icon_ground = ?, icon_color = ? WHERE id = ?",
                        badge.icon, badge.ground, badge.color, id);
}

// Both sides go through asRead before they are compared, which is why the names are fetched and
// not compared in SQL: two spellings that read alike count as the same name. A union that is being
// renamed leaves itself out, so it can change the spelling of its own name.
bool isTaken(const Player& player, const std::string& name, UnionId by_others_than = 0) {
    const auto others =
        player.database.all<std::string>("SELECT name FROM players_union WHERE id <> ?", by_others_than);
    return std::ranges::find(others, asRead(name), asRead) != others.end();
}

void found(Player& player, const Value& request) {
    constexpr const char* taken = "-2";
    const auto answer = [&](const char* result) { player.send("create_union_resp", {{"ret", result}}); };
    const Value info = unserialize(request["info"]);
    const std::string name = withoutBlanksAround(info["name"].text());
    const auto rules = rulesIn(player, info);
    const auto badge = badgeIn(info);
    // Some union may just have let them in.
    if (unionOf(player) && !refuse(player, Why::is_in_a_union)) return answer(refused);
    // Everything that can fail without costing anything is checked before pay, so nobody pays for
    // a union that isn't founded.
    if (!rules || !badge || !isUnionName(name) || held(player, Count::level) < union_founding_level)
        return answer(refused);
    if (isTaken(player, name)) return answer(taken);
    if (!pay(player, paidWith(held(player, Count::money), {union_founding_price, 0}), Reason::none))
        return answer(refused);
    const auto id = *foundUnion(player, name, *rules, *badge);
    answer(done);
    welcome(player, id);
}

// How it wants to be, and its badge. What isn't named stays: two may change it at the same time.
void edit(Player& player, const Value& request) {
    const auto home = unionLedBy(player);
    const Value info = unserialize(request["info"]);
    // The request is laid over what the union is now, so that rulesIn and badgeIn get complete
    // values: a request with nothing but "des" keeps the door, level limit, language and badge.
    // Without a union to lead, the table starts empty and nothing is written in the end.
    Value wanted = home ? summaryOf(player.world, home->id) : Value::table();
    for (const auto& [field, value] : info) wanted.set(field, value);
    const auto rules = rulesIn(player, wanted);
    const auto badge = badgeIn(wanted);
    // One bad value stops the whole edit: either both the rules and the badge are written, or
    // neither.
    const bool may = home && rules && badge;
    if (may) {
        write(player, home->id, *rules);
        tellUnion(player.world, home->id, "update_union_resp",
                  {{"union_info",
                    {{"des", rules->description},
                     {"type", static_cast<int>(rules->door)},
                     {"level_limit", rules->level_limit},
                     {"lang", rules->language}}}});
        write(player, home->id, *badge);
        tellUnion(player.world, home->id, "update_union_resp",
                  {{"union_info",
                    {{"icon", badge->icon}, {"icon_bg", badge->ground}, {"icon_color", badge->color}}}});
    }
    // The game gets back its own request, whereas the members were told the filtered description.
    // A name in it has no effect, since rulesIn and badgeIn don't read it: that is what rename is
    // for.
    player.send("edit_union_resp", {{"ret", may}, {"info", may ? info : Value()}});
}

void rename(Player& player, const Value& request) {
    constexpr const char *taken = "-1", *failed = "-2";
    const std::string name = withoutBlanksAround(request["name"].text());
    const auto answer = [&](const char* result) {
        player.send("rename_union_resp", {{"ret", result}, {"name", name}});
    };
    const auto home = unionLedBy(player);
    if (!home || !isUnionName(name)) return answer(failed);
    if (isTaken(player, name, home->id)) return answer(taken);
    // Somebody was faster: nobody pays twice for it.
    if (summaryOf(player.world, home->id)["name"] == Value(name)) return answer(done);
    if (!pay(player, {0, union_renaming_price}, Reason::none)) return answer(failed);
    player.database.run("UPDATE players_union SET name = ? WHERE id = ?", name, home->id);
    tellUnion(player.world, home->id, "update_union_resp", {{"union_info", {{"name", name}}}});
    answer(done);
}

// --- Finding one

void search(Player& player, const Value& request) {
    // The first limits the answer, the second what was typed: a longer text isn't looked up and
    // gets an empty list.
    constexpr std::size_t most = 50, longest_search = 20;
    const std::string typed = request["name"].text(), words = asSearched(typed);
    std::vector<Value> found;
    if (characters(typed) <= longest_search) {
        // First those that the player can join, of them those where somebody still plays, then those that
        // speak the same language, or else English, then the larger ones.
        constexpr int english = 1;
        // This turns the player's level into the scale of the level_limit column. If a limit of 0
        // meant level 5, a player at level 12 would get 7, and unions with a limit of 8 would be
        // sorted behind.
        const auto level_limit = held(player, Count::level) - UnionRules{.level_limit = 0}.fromLevel();
        struct Named {
            UnionId id;
            std::string name;
        };
        // Each condition is 0 or 1 and 0 comes first, so it names what goes to the back. A union
        // in which nobody was ever seen has no max(seen), and ifnull keeps it in front. Unions
        // without members drop out by the first JOIN.
        for (const auto& [id, name] : player.database.all<Named>(
                 "SELECT id, name FROM players_union JOIN union_member ON home = id"
                 " LEFT JOIN last_seen ON last_seen.player = union_member.player GROUP BY id"
                 " ORDER BY joining = 3 OR level_limit > ? OR count(home) >= ?,"
                 " id NOT IN (SELECT home FROM town_union) AND ifnull(max(seen) <= ?, 0), language <> ?,"
                 " language <> ?, joining, level DESC, count(home) DESC, id",
                 level_limit, most_union_members, player.now - longest_absence, request["lang"].whole(),
                 english)) {
            // Names are matched after sorting, so the 50 that are kept are the best matches and
            // not just any. If `words` is empty, every name matches.
            if (found.size() < most && asSearched(name).find(words) != std::string::npos)
                found.push_back(summaryOf(player.world, id));
        }
    }
    player.send("search_union_resp", {{"rt", Value::list(std::move(found))}});
}

void showMembers(Player& player, const Value& request) {
    const UnionId id = request["union_id"].integer();
    Value summary = summaryOf(player.world, id);
    // An unknown union has an empty summary, which has to stay empty and so gets no has_applied.
    if (summary.size()) summary.set("has_applied", hasApplied(player, id));
    player.send("get_union_member_list_resp",
                {{"rt", membersRecord(player.world, id)}, {"union_info", std::move(summary)}});
}

// --- Joining

void join(Player& player, const Value& request) {
    // One request serves two cases: somebody who leads takes in an applicant, or the player walks
    // in. Both end in `come`, which checks the one who enters, while the answer goes to the player
    // who asked.
    constexpr int accepts = 1, joins = 2;
    constexpr const char *full = "-1", *in_a_union = "-2", *too_low = "-3", *gone = "-4", *banned = "-5",
                         *may_not = "-6", *has_just_left = "-7";
    const auto type = numberIn(request["type"], accepts, joins);
    const auto answer = [&](const char* result) {
        player.send("join_union_resp", {{"ret", result}, {"type", request["type"].text()}});
    };
    const auto come = [&](const Player& member, UnionId id) {
        const auto rules = rulesOf(player.world, id);
        if (!rules) return answer(gone);
        // A closed door and having just left stop those who come by themselves, but not an
        // applicant who is taken in. Bans and the level limit hold for both.
        if (type == joins && rules->door != UnionDoor::open && !refuse(player, Why::has_changed))
            return answer(may_not);
        if (isBanned(member, id)) return answer(banned);
        if (type == joins && hasJustLeft(member, id)) return answer(has_just_left);
        if (held(member, Count::level) < rules->fromLevel()) return answer(too_low);
        // The checks above don't cover a full union or somebody who is in one already: enter finds
        // that out, and the welcome follows only when it is done.
        switch (enter(member, id)) {
            case Joining::full:
                return answer(full);
            case Joining::in_a_union:
                return answer(in_a_union);
            case Joining::gone:
                return answer(gone);
            case Joining::done:
                break;
        }
        answer(done);
        welcome(member, id);
    };
    if (!type) return answer(may_not);
    if (type == joins) return come(player, request["union_id"].integer());
    const auto home = unionLedBy(player);
    const auto applicant = player.find(request["apply_pid"]);
    if (!home || !applicant) return answer(may_not);
    // Another deputy was faster: what this one wants is so. Or another union was.
    if (const auto theirs = unionOf(*applicant)) return answer(theirs->id == home->id ? done : in_a_union);
    if (!hasApplied(*applicant, home->id) && !refuse(player, Why::has_changed)) return answer(may_not);
    come(*applicant, home->id);
    // `come` doesn't say how it went. The applicant had no union a moment ago, so having one now
    // means that it worked, and only then do they get the letter.
    if (unionOf(*applicant)) writeOfFate(*applicant, home->id, UnionFate::taken_in);
}

// --- Leaving

// Somebody else leads from now on, and is told so.
void tellOfSuccessor(World& world, UnionId home) {
    // The first member is taken for the leader, so the new title must be stored, or the old leader
    // gone, before this is called. The union must also have a member left, as front() needs one.
    const Player leader(world, membersOf(world, home).front());
    tellOfMember(leader, home, "transform");
    tellWhoLeads(leader, true);
}

void quit(Player& player, const Value&) {
    player.send("quit_union_resp", {{"ret", quitUnion(player) || refuse(player, Why::is_in_no_union)}});
}

// The member of the own union that a request names, when the player's title is higher.
std::optional<Player> subordinate(const Player& player, const Value& id) {
    // A smaller number is a higher title. An equal one isn't enough, so two deputies can't send
    // each other away and players can't name themselves. When a member is returned, the player
    // surely has a union, and callers rely on that without checking again.
    const auto home = unionLedBy(player);
    const auto member = player.find(id);
    if (!home || !member) return {};
    const auto theirs = unionOf(*member);
    if (!theirs || theirs->id != home->id || theirs->title <= home->title) {
        refuse(player, Why::has_changed);
        return {};
    }
    return member;
}

// The union is passed along because it can't be asked of the member once they have left. As in
// quitUnion, the passage is written down while they still belong to it.
void sendAway(const Player& member, UnionId home, const Player& sponsor) {
    writeDown(member, home, Passage::went);
    leave(member);
    tellOfMember(member, home, "kick", &sponsor);
    writeOfFate(member, home, UnionFate::sent_away);
}

void expel(Player& player, const Value& request) {
    const auto member = subordinate(player, request["m_pid"]);
    if (member) sendAway(*member, unionOf(player)->id, player);
    player.send("kick_member_resp", {{"ret", member ? done : refused}, {"m_pid", request["m_pid"].text()}});
}

// Whoever is banned has to go, too.
void expelForGood(Player& player, const Value& request) {
    const auto home = unionLedBy(player);
    const auto other = player.find(request["black_pid"]);
    const auto theirs = other ? unionOf(*other) : std::nullopt;
    const bool is_member = theirs && home && theirs->id == home->id;
    // Somebody outside the union can be banned whatever their title is elsewhere; a member only by
    // a higher title. So a deputy can ban a stranger who leads another union, but not a fellow
    // deputy.
    const bool may =
        home && ((other && other->id != player.id && (!is_member || theirs->title > home->title)) ||
                 refuse(player, Why::has_changed));
    if (may) {
        ban(*other, home->id);
        if (is_member) sendAway(*other, home->id, player);
        // The lists are shown last, when the ban is stored and the member is out.
        showNewLists(player.world, home->id);
    }
    player.send("add_union_black_resp", {{"ret", may ? done : refused}});
}

void dissolve(Player& player, const Value&) {
    const auto home = unionOf(player);
    const bool may = home && home->title == UnionTitle::leader;
    if (may) {
        // The list is fetched once, before anybody leaves, so the loop reaches every member
        // although the union shrinks meanwhile.
        for (const PlayerId id : membersOf(player.world, home->id)) {
            const Player member(player.world, id);
            // The letter takes the union's name from its summary, so it is written before the
            // member leaves. The leader gets none, and just the answer below.
            if (id != player.id) writeOfFate(member, home->id, UnionFate::dissolved);
            leave(member);
            if (id == player.id) continue;
            member.send(
                "update_union_resp",
                {{"member_info", {{"pid", std::to_string(id)}, {"action", "quit"}, {"dissolved", true}}}});
        }
    }
    player.send("dismiss_union_resp", {{"ret", may ? done : refused}});
}

// --- Titles

void promote(Player& player, const Value& request) {
    constexpr const char* enough_deputies = "-2";
    const auto home = unionOf(player);
    const auto member = subordinate(player, request["m_pid"]);
    // The range runs from deputy to member and leaves out the leader, whose title passes on
    // through handOver.
    const auto title = numberIn(request["title"], static_cast<int>(UnionTitle::deputy),
                                static_cast<int>(UnionTitle::member));
    const auto answer = [&](const char* result) {
        player.send("promote_member_resp", {{"ret", result},
                                            {"m_pid", request["m_pid"].text()},
                                            {"title", request["title"].text()},
                                            {"name", member ? nameOf(*member) : ""}});
    };
    // `member` has to be tested first: only if there is one is it certain that `home` can be read.
    if (!member || !title || home->title != UnionTitle::leader) return answer(refused);
    if (UnionTitle{*title} == UnionTitle::deputy) {
        // Counted before the title is given, so at the limit the next one is turned down.
        const int deputies = *player.database.first<int>(
            "SELECT count(*) FROM union_member WHERE home = ? AND title = ?", home->id, UnionTitle::deputy);
        if (deputies >= most_union_deputies) return answer(enough_deputies);
    }
    giveTitle(*member, UnionTitle{*title});
    tellOfMember(*member, home->id, UnionTitle{*title} == UnionTitle::deputy ? "promote" : "removal");
    answer(done);
}

void handOver(Player& player, const Value& request) {
    const auto home = unionOf(player);
    const auto member = subordinate(player, request["m_pid"]);
    const bool may = member && home->title == UnionTitle::leader;
    if (may) {
        // The title comes first, because tellOfSuccessor reads the new leader from what is stored.
        // forgetWhoLeads then drops any news still waiting for the old leader, which might say
        // that they lead.
        giveTitle(*member, UnionTitle::leader);
        forgetWhoLeads(player);
        tellOfMember(player, home->id, "transform");
        tellOfSuccessor(player.world, home->id);
    }
    player.send("switch_leader_resp", {{"ret", may ? done : refused}});
}

// A leader who stays away, or can't come, is followed by whoever comes next and does. The town's neighbours
// lead only what they have founded.
void replaceAbsentLeader(World& world, UnionId home) {
    const bool is_of_town = world.database.has("SELECT 1 FROM town_union WHERE home = ?", home);
    const auto canLead = [&](PlayerId id) {
        const Player member(world, id);
        // With an absence of 500, somebody last seen at 1000 can lead until 1499 and no longer at
        // 1500.
        const std::int64_t until = lastSeen(member) + longest_absence;
        return world.now < until && !staysOut(member, until) && (is_of_town || !isNeighbour(member));
    };
    const auto members = membersOf(world, home);
    // The leader stands first in the list, so finding the first one means that nothing has to
    // change. If nobody can lead, or there are no members, the result is the end and everything
    // stays as it is, too.
    const auto next = std::ranges::find_if(members, canLead);
    if (next == members.begin() || next == members.end()) return;
    const Player before(world, members.front());
    giveTitle({world, *next}, UnionTitle::leader);
    tellOfSuccessor(world, home);
    tellOfMember(before, home, "transform");
    // The old leader is probably away, so tellWhoLeads keeps this for them until they come back.
    tellWhoLeads(before, false);
}

void sendOwnUnion(Player& player, const Value&) {
    // The leader is replaced when a member asks for the union, before it is sent, so that the
    // answer already shows the new one.
    if (const auto home = unionOf(player)) replaceAbsentLeader(player.world, home->id);
    sendUnion(player);
}

// --- Who is there

// Whoever comes or goes asks for the whole union anyway: the others hear of it. A game that logs in again and
// again would fill their lines.
void tellOfPresence(const Player& player, const char* action) {
    constexpr int seconds = 10, at_once = 20;
    const auto home = unionOf(player);
    // Coming and going share one pace, as both use the same key. Players without a union are
    // sorted out first and don't use it up.
    if (!home || !keepsPace({player.world, player.id}, "came or went", seconds, at_once)) return;
    std::vector<PlayerId> others = membersOf(player.world, home->id);
    std::erase(others, player.id);
    Value record = memberRecord(player);
    record.set("action", action);
    player.world.sendTo(others, "update_union_resp", {{"member_info", std::move(record)}});
}

// It ends at another time than members were told.
void tellOfRaceAnew(World& world, const Edition&) {
    for (const auto& [id, game] : world.online) sendUnion({world, id});
}

const Feature feature({
    .name = "union_members",
    .handlers = {{"get_union_info", sendOwnUnion},
                 {"create_union", found},
                 {"edit_union", edit},
                 {"rename_union", rename},
                 {"search_union", search},
                 {"get_union_member_list", showMembers},
                 {"join_union", join},
                 {"quit_union", quit},
                 {"kick_member", expel},
                 {"add_union_black", expelForGood},
                 {"dismiss_union", dissolve},
                 {"promote_member", promote},
                 {"switch_leader", handOver}},
    .comes = [](const Player& player) { tellOfPresence(player, "online"); },
    .goes =
        [](const Player& player) {
            // A player who is still online here hasn't really gone, for the others at least, so
            // they aren't told.
            if (!player.online()) tellOfPresence(player, "offline");
        },
    .holds = {{.occasion = Occasion::race, .moves = tellOfRaceAnew}},
});

}  // namespace

bool quitUnion(const Player& player) {
    // `home` keeps the union and the title from before leaving, which the steps after leave still
    // need.
    const auto home = unionOf(player);
    if (!home) return false;
    writeDown(player, home->id, Passage::went);
    leave(player);
    // When the last member goes, nobody is left to follow, and tellOfSuccessor would have no first
    // member to read.
    if (home->title == UnionTitle::leader && !membersOf(player.world, home->id).empty())
        tellOfSuccessor(player.world, home->id);
    tellOfMember(player, home->id, "quit");
    return true;
}

}  // namespace server
