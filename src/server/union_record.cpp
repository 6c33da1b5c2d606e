/*
 * Turns what is stored of unions and their members into the records that games show. One path
 * answers a single player with the whole union: summary, notice, members, applicants, purse and
 * race. The other spreads a change in one member through the union and, for most actions, leaves a
 * line in its chat. Both rest on the same member record, so somebody looks alike in the full list
 * and in a single update. Whoever enters goes through both, first the full answer and then the
 * news.
 */
#include "server/union_record.h"

#include <string>
#include <string_view>
#include <utility>

#include "data/union_race.h"
#include "server/chat.h"
#include "server/hospital.h"
#include "server/neighbours.h"
#include "server/union_applicants.h"
#include "server/union_board.h"
#include "server/union_gifts.h"
#include "server/union_quests.h"
#include "server/union_race.h"
#include "server/welcome.h"

namespace server {
namespace {

// Mixes two owners in one flat record: quests and points are the player's, while super_num, medal
// and is_active belong to the union `id`.
void addRace(const Player& player, UnionId id, Value& record) {
    const Runner runner = runnerOf(player);
    record.set("q_num", runner.taken);
    record.set("max_q_num", quests_a_race);
    record.set("b_q_num", runner.bought);
    record.set("reset_num", runner.resets);
    record.set("add_score", runner.week_points);
    record.set("score", runner.points);
    record.set("super_num", superQuestsOf(player.world, id));
    if (const Value quest = questOf(player); quest.size()) {
        record.set("q_id", quest["id"]);
        record.set("my_active", quest);
    }
    const auto race = presentRace(player.world);
    // A union outside the race and one that has won nothing yet both show 0 medals; is_active
    // tells them apart.
    const auto medals = medalsOf(player.world, id);
    record.set("medal", medals.value_or(0));
    record.set("is_active", medals.has_value());
    // The race may be over already, and then match_end_time lies in the past while match_open is
    // "0".
    record.set("match_open", race && race->runs ? "1" : "0");
    record.set("match_end_time", race ? race->ends : 0);
    const auto next = player.world.almanac.next(Occasion::race, player.now);
    record.set("next_match_time", next ? next->begins : 0);
    const Prizes prizes = prizesFor(player);
    record.set("place_prize", prizes.place);
    record.set("rewards", prizes.rewards);
}

}  // namespace

// Works without a union too, with the title of a plain member. The profile of a player relies on
// that, as it takes the score from here for anybody.
Value memberRecord(const Player& member) {
    const auto home = unionOf(member);
    const Runner runner = runnerOf(member);
    return {{"pid", std::to_string(member.id)},
            {"name", nameOf(member)},
            {"lv", held(member, Count::level)},
            {"title", std::to_string(static_cast<int>(home ? home->title : UnionTitle::member))},
            {"score", runner.points},
            {"add_score", runner.week_points},
            {"q_num", runner.taken},
            {"uncontribution", held(member, Count::union_contribution)},
            {"online", member.online() ? 1 : 0},
            {"town", isNeighbour(member)},
            {"login_last_time", member.now - lastSeen(member)}};
}

Value membersRecord(World& world, UnionId id) {
    Value all = Value::table();
    for (const PlayerId member : membersOf(world, id))
        all.set(std::to_string(member), memberRecord({world, member}));
    return all;
}

void sendUnion(const Player& player) {
    const auto home = unionOf(player);
    if (!home) return player.send("get_union_info_resp");
    Value record = summaryOf(player.world, home->id);
    record.set("notice", *player.database.first<std::string>("SELECT notice FROM players_union WHERE id = ?",
                                                             home->id));
    record.set("title", std::to_string(static_cast<int>(home->title)));
    record.set("member_list", membersRecord(player.world, home->id));
    record.set("apply_info", applicantsOf(player.world, home->id));
    const auto [experience, gems] = purseOf(player.world, home->id);
    record.set("cur_exp", experience);
    record.set("cur_gold", gems);
    addRace(player, home->id, record);
    player.send("get_union_info_resp", {{"rt", std::move(record)}});
}

// The membership must be stored by the time sendUnion runs: it asks unionOf again, and would send
// the newcomer the empty answer.
void welcome(const Player& member, UnionId home) {
    forgetApplications(member);
    writeDown(member, home, Passage::came);
    sendUnion(member);
    tellOfMember(member, home, "join");
}

void tellOfMember(const Player& member, UnionId home, const char* action, const Player* sponsor) {
    Value record = memberRecord(member);
    record.set("action", action);
    if (sponsor) record.set("sponsor", nameOf(*sponsor));
    const Value message = {{"member_info", std::move(record)}};
    tellUnion(member.world, home, "update_union_resp", message);
    if (sponsor) member.send("update_union_resp", message);
    // Whoever leads now has no line in the chat.
    if (std::string_view(action) == "transform") return;
    // The chat gets a shorter record than the update: no level, points or presence, which go on
    // changing after the line is written.
    Value news = {{"action", action}, {"name", nameOf(member)}, {"pid", std::to_string(member.id)}};
    if (sponsor) news.set("sponsor", nameOf(*sponsor));
    remember(member.world, home, {{"member_info", std::move(news)}});
}

}  // namespace server
