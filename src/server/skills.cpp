/*
 * Two tables per member stand behind all of this: one row for each trade learned, and at most one
 * course. beginCourse() opens a course, which stays in its table even after its time has run out,
 * until endCourse() removes it and writes the result into the skill table. Meanwhile the skill row
 * holds the state from before the course, so the records sent to the game are put together from
 * both, matched by room type.
 */
#include "server/skills.h"

#include <algorithm>
#include <string>

#include "server/feature.h"

namespace server {
namespace {

// The SELECTs that fill this name their columns in the order of these fields, so change them
// together.
struct Skill {
    int room, level;
    std::int64_t experience, since;
};

const Feature skills({
    .name = "skills",
    .tables = {"CREATE TABLE skill (member INTEGER NOT NULL REFERENCES member ON DELETE CASCADE,"
               " room INTEGER NOT NULL, level INTEGER NOT NULL, experience INTEGER NOT NULL DEFAULT 0,"
               " since INTEGER NOT NULL, PRIMARY KEY (member, room))",
               "CREATE TABLE course (member INTEGER PRIMARY KEY REFERENCES member ON DELETE CASCADE,"
               " room_type INTEGER NOT NULL, room INTEGER NOT NULL, begun INTEGER NOT NULL,"
               " seconds INTEGER NOT NULL, speed INTEGER NOT NULL);"
               "CREATE INDEX course_room ON course (room)"},
});

// Both the skill and the course, where there are both: the game shows how far it was when the course began.
Value described(const Player& player, const std::optional<Skill>& skill,
                const std::optional<Course>& course) {
    // At least one of the two must be there: without a skill, the room type and the time are read
    // from the course.
    Value record = {{"room_type", skill ? skill->room : course->room_type},
                    {"create_time", skill ? skill->since : course->begun}};
    if (skill) {
        record.set("level", skill->level);
        record.set("cur_exp", skill->experience);
    }
    if (course) {
        record.set("time", course->seconds);
        record.set("pass_time", course->passed(player.now));
        record.set("room_id", std::to_string(course->room));
        record.set("speed", course->speed);
        record.set("old_level", skill ? skill->level : 0);
        record.set("old_exp", skill ? skill->experience : 0);
    }
    return record;
}

std::optional<Skill> find(const Player& player, std::int64_t member, int room_type) {
    return player.database.first<Skill>(
        "SELECT room, level, experience, since FROM skill WHERE member = ? AND room = ?", member, room_type);
}

}  // namespace

int Course::passed(std::int64_t now) const {
    // Stays within the course: begun at 1000 for 600 seconds, it gives 300 at 1300, 600 at 2000,
    // and 0 at 900.
    return static_cast<int>(std::clamp<std::int64_t>(now - begun, 0, seconds));
}

void bringSkill(const Player& player, std::int64_t member, const EmployeeRow& kind) {
    if (!kind.skill) return;
    // The skill of a kind packs two numbers: 1203 would be room type 12 at level 3. A kind with 0
    // brings none.
    player.database.run("INSERT INTO skill (member, room, level, since) VALUES (?, ?, ?, ?)", member,
                        kind.skill / 100, kind.skill % 100, player.now);
}

bool forgetSkill(const Player& player, std::int64_t member, int room_type) {
    const auto course = courseOf(player, member);
    if (course && course->room_type == room_type) return false;
    return player.database.run("DELETE FROM skill WHERE member = ? AND room = ?", member, room_type) > 0;
}

Value skillsOf(const Player& player, std::int64_t member) {
    Value all = Value::table();
    const auto course = courseOf(player, member);
    // Entered first, so that a trade still unknown to the member shows up too. If it has a skill
    // row, the loop replaces this entry with one that tells both.
    if (course) all.set(std::to_string(course->room_type), described(player, std::nullopt, course));
    for (const Skill& skill : player.database.all<Skill>(
             "SELECT room, level, experience, since FROM skill WHERE member = ?", member)) {
        const bool is_learned = course && course->room_type == skill.room;
        all.set(std::to_string(skill.room), described(player, skill, is_learned ? course : std::nullopt));
    }
    return all;
}

void tellSkill(const Player& player, std::int64_t member, int room_type) {
    const auto skill = find(player, member, room_type);
    auto course = courseOf(player, member);
    // A course in another trade must not get into the record of this one.
    if (course && course->room_type != room_type) course.reset();
    if (!skill && !course) return;
    player.send("get_member_update_resp",
                {{"mem_id", std::to_string(member)}, {"skill_data", described(player, skill, course)}});
}

std::optional<SkillProgress> skillOf(const Player& player, std::int64_t member, int room_type) {
    const auto skill = find(player, member, room_type);
    if (!skill) return std::nullopt;
    return SkillProgress{skill->level, static_cast<int>(skill->experience)};
}

std::size_t countSkills(const Player& player, std::int64_t member) {
    return static_cast<std::size_t>(
        *player.database.first<int>("SELECT count(*) FROM skill WHERE member = ?", member));
}

std::optional<Course> courseOf(const Player& player, std::int64_t member) {
    return player.database.first<Course>(
        "SELECT room_type, room, begun, seconds, speed FROM course WHERE member = ?", member);
}

std::size_t countStudents(const Player& player, std::int64_t room, std::int64_t by) {
    // A course that ends exactly at `by` is done: begun at 1000 for 600 seconds, it counts for
    // 1599 but not for 1600.
    return *player.database.first<std::size_t>(
        "SELECT count(*) FROM course WHERE room = ? AND begun + seconds > ?", room, by);
}

std::int64_t countGraduates(const Player& player, std::int64_t day) {
    // The whole-number division turns the second of the end into the number of its day.
    return *player.database.first<std::int64_t>(
        "SELECT count(*) FROM course JOIN member ON member.id = member"
        " WHERE player = ? AND (begun + seconds) / ? = ?",
        player.id, seconds_a_day, day);
}

void beginCourse(const Player& player, std::int64_t member, const Course& course) {
    // The values go in by position, in the column order of the table, whose primary key refuses a
    // second course for the same member.
    player.database.run("INSERT INTO course VALUES (?, ?, ?, ?, ?, ?)", member, course.room_type, course.room,
                        course.begun, course.seconds, course.speed);
}

void endCourse(const Player& player, std::int64_t member, const Course& course,
               const SkillProgress& learned) {
    player.database.run("DELETE FROM course WHERE member = ?", member);
    // What was learned replaces the old level and experience and isn't added to them. A skill that
    // was there keeps its `since`; a new one gets the beginning of the course.
    player.database.run(
        "INSERT INTO skill (member, room, level, experience, since) VALUES (?, ?, ?, ?, ?)"
        " ON CONFLICT (member, room) DO UPDATE SET level = excluded.level, experience = excluded.experience",
        member, course.room_type, learned.level, learned.exp, course.begun);
}

}  // namespace server
