#include "server/skills.h"

#include <string>

#include "server/feature.h"

namespace server {
namespace {

struct Skill {
    int room, level;
    std::int64_t experience, since;
};

const Feature skills({
    .name = "skills",
    .tables = {"CREATE TABLE skill (member INTEGER NOT NULL REFERENCES member ON DELETE CASCADE,"
               " room INTEGER NOT NULL, level INTEGER NOT NULL, experience INTEGER NOT NULL DEFAULT 0,"
               " since INTEGER NOT NULL, PRIMARY KEY (member, room))"},
});

}  // namespace

void bringSkill(const Player& player, std::int64_t member, const vexa_table_employee& kind) {
    if (!kind.skill) return;
    player.database.run("INSERT INTO skill (member, room, level, since) VALUES (?, ?, ?, ?)", member,
                        kind.skill / 100, kind.skill % 100, player.now);
}

bool forgetSkill(const Player& player, std::int64_t member, int room) {
    return player.database.run("DELETE FROM skill WHERE member = ? AND room = ?", member, room) > 0;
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
