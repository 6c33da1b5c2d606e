// A statue honours one member of the staff, who then heals better and works faster.
#include <string>

#include "data/staff_rules.h"
#include "server/deeds.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/staff.h"

namespace server {
namespace {

void bind(Player& player, const Value& request) {
    const auto statue = findDevice(player, request["id"]);
    const auto member = findMember(player, request["mem_id"]);
    // The statue must stand in the hospital and honour nobody yet, and the member must not have
    // one already. Both optionals are tested before anything reads through them.
    if (!statue || statue->type != statue_device || statue->stored || !statue->statue.empty() || !member ||
        statueOf(player, member->id))
        return player.send("bind_statue_resp", {{"ret", "0"}, {"id", request["id"]}});
    // The picture belongs to the member's kind, not to the person. The same text goes to dedicate
    // and into the answer.
    const std::string picture = std::to_string(kindOf(*member).image_id);
    dedicate(player, *statue, member->id, picture);
    did(player, Deed::statue_dedicated);
    player.send("bind_statue_resp", {{"ret", "1"}, {"id", request["id"]}, {"statue_id", picture}});
}

const Feature statues({.name = "statues", .handlers = {{"bind_statue", bind}}});

}  // namespace
}  // namespace server
