// What staff learns in the study room, and forgets again.
#include <string>

#include "server/deeds.h"
#include "server/feature.h"
#include "server/skills.h"
#include "server/staff.h"

namespace server {
namespace {

void forget(Player& player, const Value& request) {
    const auto member = findMember(player, request["m_id"]);
    const int room = request["study_room_type"].whole();
    const bool knew = member && forgetSkill(player, member->id, room);
    if (knew) {
        did(player, Deed::skill_forgotten);
        player.send("get_member_update_resp", {{"mem_id", std::to_string(member->id)},
                                               {"skill_data", {{"room_type", room}, {"action", -1}}}});
    }
    player.send("study_remove_skill_resp", {{"ret", knew}, {"type", request["type"].text()}});
}

const Feature studies({.name = "studies", .handlers = {{"study_remove_skill", forget}}});

}  // namespace
}  // namespace server
