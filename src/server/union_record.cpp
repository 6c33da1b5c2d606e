#include "server/union_record.h"

#include <string>

#include "server/hospital.h"
#include "server/union_applicants.h"
#include "server/welcome.h"

namespace server {
Value memberRecord(const Player& member) {
    const auto home = unionOf(member);
    return {{"pid", std::to_string(member.id)},
            {"name", nameOf(member)},
            {"lv", held(member, Count::level)},
            {"title", std::to_string(static_cast<int>(home ? home->title : UnionTitle::member))},
            {"uncontribution", held(member, Count::union_contribution)},
            {"online", member.online() ? 1 : 0},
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
    record.set("title", std::to_string(static_cast<int>(home->title)));
    record.set("member_list", membersRecord(player.world, home->id));
    record.set("apply_info", applicantsOf(player.world, home->id));
    player.send("get_union_info_resp", {{"rt", std::move(record)}});
}

void tellOfMember(const Player& member, UnionId home, const char* action, const Player* sponsor) {
    Value record = memberRecord(member);
    record.set("action", action);
    if (sponsor) record.set("sponsor", nameOf(*sponsor));
    const Value message = {{"member_info", std::move(record)}};
    tellUnion(member.world, home, "update_union_resp", message);
    if (sponsor) member.send("update_union_resp", message);
}

}  // namespace server
