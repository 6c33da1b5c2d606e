#include "server/skills.h"

#include <string>

#include "server/deeds.h"
#include "server/feature.h"

namespace server {
namespace {

struct Skill {
    int room, level;
    std::int64_t experience, since;
};

void forget(Player& player, const Value& request) {
    const std::int64_t member = request["m_id"].integer();
    const int room = request["study_room_type"].whole();
    const bool knows = player.database
                           .first<int>(
                               "SELECT 1 FROM skill JOIN member ON member.id = skill.member"
                               " WHERE member.id = ? AND player = ? AND skill.room = ?",
                               member, player.id, room)
                           .has_value();
    if (knows) {
        player.database.run("DELETE FROM skill WHERE member = ? AND room = ?", member, room);
        did(player, Deed::skill_forgotten);
        player.send("get_member_update_resp", {{"mem_id", std::to_string(member)},
                                               {"skill_data", {{"room_type", room}, {"action", -1}}}});
    }
    player.send("study_remove_skill_resp", {{"ret", knows}, {"type", request["type"].text()}});
}

const Feature skills({
    .name = "skills",
    .tables = {"CREATE TABLE skill (member INTEGER NOT NULL REFERENCES member ON DELETE CASCADE,"
               " room INTEGER NOT NULL, level INTEGER NOT NULL, experience INTEGER NOT NULL DEFAULT 0,"
               " since INTEGER NOT NULL, PRIMARY KEY (member, room))"},
    .handlers = {{"study_remove_skill", forget}},
});

}  // namespace

void bringSkill(const Player& player, std::int64_t member, const vexa_table_employee& kind) {
    if (!kind.skill) return;
    player.database.run("INSERT INTO skill (member, room, level, since) VALUES (?, ?, ?, ?)", member,
                        kind.skill / 100, kind.skill % 100, player.now);
}

Value skillsOf(const Player& player, std::int64_t member) {
    Value all = Value::table();
    for (const Skill& skill : player.database.all<Skill>(
             "SELECT room, level, experience, since FROM skill WHERE member = ?", member))
        all.set(std::to_string(skill.room), {{"room_type", skill.room},
                                             {"level", skill.level},
                                             {"cur_exp", skill.experience},
                                             {"create_time", skill.since}});
    return all;
}

}  // namespace server
