// Skills that aren't always there. One member of staff wears a white coat for a while when it has treated
// enough patients of the tournament; another treats a whole line at once, and has to recover from it.
#include <algorithm>
#include <string>

#include "server/contests.h"
#include "server/feature.h"
#include "server/staff.h"
#include "server/treatment.h"

namespace server {
namespace {

constexpr int coat_shines = 600, healer_recovers = 180;
// A game may be a little ahead.
constexpr int ahead = 3;

bool isQuick(const Member& member) {
    return kindOf(member).special() == StaffSkill::white_coat;
}

bool healsLines(const Member& member) {
    return kindOf(member).special() == StaffSkill::group_beam;
}

void keep(const Player& player, const Member& member) {
    player.database.run("UPDATE member SET skill_charge = ?, skill_until = ? WHERE id = ?",
                        member.skill_charge, member.skill_until, member.id);
}

void begin(const Player& player, Member& member, const char* action, int seconds) {
    member.skill_until = player.done + seconds;
    keep(player, member);
    player.send(
        "member_action_resp",
        {{"action", action},
         {"m_id", std::to_string(member.id)},
         {"buffer_end_time", std::to_string(std::max<std::int64_t>(0, member.skill_until - player.now))}});
}

// A full charge is a coat, but never two at once: the next one waits for the end of the first.
void tellCharge(const Player& player, Member& member) {
    if (member.skill_charge >= steps_for_coat && member.skill_until <= player.done) {
        member.skill_charge = 0;
        return begin(player, member, "1", coat_shines);
    }
    keep(player, member);
    player.send(
        "member_action_resp",
        {{"action", "1"}, {"m_id", std::to_string(member.id)}, {"num", std::to_string(member.skill_charge)}});
}

void useSkill(Player& player, const Value& request) {
    auto member = findMember(player, request["m_id"]);
    if (!member || member->gear_level >= top_gear_level) return;
    if (request["action"].text() == "2") {
        if (!healsLines(*member) || member->skill_until > player.done + ahead) return;
        treatsLine(player);
        begin(player, *member, "2", healer_recovers);
    } else if (isQuick(*member) && contestOf(player).tournament_door) {
        member->skill_charge = std::min(member->skill_charge + 1, steps_for_coat);
        tellCharge(player, *member);
    }
}

void endMark(Player& player, const Value& request) {
    auto member = findMember(player, request["m_id"]);
    if (!member) return;
    const bool needs_none = member->gear_level >= top_gear_level;
    if (!needs_none && member->skill_until > player.done + ahead) return;
    member->skill_until = 0;
    if (!needs_none && isQuick(*member)) return tellCharge(player, *member);
    keep(player, *member);
}

const Feature great_skills({
    .name = "great skills",
    .handlers = {{"member_action", useSkill}, {"member_action_585", endMark}},
});

}  // namespace
}  // namespace server
