// What staff learns in the study room, and forgets again.
#include <string>

#include "data/prices.h"
#include "server/deeds.h"
#include "server/dormitories.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/rooms.h"
#include "server/skills.h"
#include "server/staff.h"
#include "server/why.h"

namespace server {
namespace {

// A room of another type, or one in storage, is turned down without a reason. The other two cases
// name theirs through refuse.
bool hasPlace(const Player& player, const Room& room) {
    if (room.type != study_room || room.stored) return false;
    // The later of the two times decides: built at 100 and upgraded at 250, the room takes
    // students from 250 on.
    if (std::max(room.built, room.upgraded) > player.now) return refuse(player, Why::room_is_worked_on);
    return countStudents(player, room.id) < study_places || refuse(player, Why::study_room_is_full);
}

// Whether this member may take up this trade now. Sleep and studies exclude each other, so either
// one rules out a new course.
bool canLearn(const Player& player, const Member& member, const RoomTypeRow& trade) {
    if (courseOf(player, member.id) || isInBed(player, member.id))
        return refuse(player, Why::is_asleep_or_studies);
    if (!canStudy(kindOf(member).tp, trade) || trade.unlock_lv > held(player, Count::level)) return false;
    // A skill that is known can grow until the top level, even when the member has as many skills
    // as allowed. Only a new one needs a free place among them.
    const auto known = skillOf(player, member.id, trade.id);
    return known ? known->level < top_skill_level : countSkills(player, member.id) < most_skills;
}

bool begin(const Player& player, const Value& request) {
    const auto member = findMember(player, request["m_id"]);
    const auto room = findRoom(player, request["room_id"]);
    const auto* const trade = rowIn<RoomTypeRow>(request["study_room_type"]);
    const StudyOffer* const offer = studyOffer(request["time"].whole());
    // The pointers and optionals are tested first, because hasPlace and canLearn are given what
    // they point to.
    if (!member || !room || !trade || !offer || !hasPlace(player, *room) ||
        !canLearn(player, *member, *trade))
        return false;
    // The game has asked before: missing coins are paid in gems.
    if (!pay(player, paidWith(held(player, Count::money), {offer->price, 0}), Reason::none)) return false;
    // The speed follows from the room's level at this moment and goes into the course. finish
    // counts with the course's speed and doesn't look at the room again.
    beginCourse(player, member->id,
                {trade->id, room->id, player.now, offer->seconds, studySpeed(room->level)});
    player.database.run("UPDATE member SET room = ? WHERE id = ?", room->id, member->id);
    did(player, Deed::study_begun);
    tellSkill(player, member->id, trade->id);
    return true;
}

// What the time in the room was worth is the member's from now on.
void finish(const Player& player, const Member& member, const Course& course, int seconds, bool stopped) {
    // Whoever didn't know the trade starts from an empty SkillProgress. The old state is kept for
    // the answer, which reports level and experience from before.
    const auto before = skillOf(player, member.id, course.room_type).value_or(SkillProgress());
    const SkillProgress now = withStudy(course.room_type, before, studyExperience(course.speed, seconds));
    endCourse(player, member.id, course, now);
    setFree(player, member);
    // A course that was broken off still teaches for the seconds spent, but doesn't count as a
    // deed.
    if (!stopped) did(player, Deed::study_ended);
    tellSkill(player, member.id, course.room_type);
    Value result = {{"role_id", std::to_string(member.id)},
                    {"room_type", course.room_type},
                    {"room_id", std::to_string(course.room)},
                    {"total_time", course.seconds},
                    {"time_pass", seconds},
                    {"speed", course.speed},
                    {"old_level", before.level},
                    {"old_exp", before.exp},
                    {"level", now.level}};
    if (stopped) result.set("cancle", true);
    player.send("study_resp", {{"ret", true}, {"state", "2"}, {"rs", std::move(result)}});
}

struct Student {
    Member member;
    Course course;
};
// The trade in the request must be the one that the member is learning. Otherwise there is no
// student, just as for an unknown member or one without a course.
std::optional<Student> studentIn(const Player& player, const Value& request) {
    const auto member = findMember(player, request["m_id"]);
    const auto course = member ? courseOf(player, member->id) : std::nullopt;
    if (!course || course->room_type != request["study_room_type"].whole()) return std::nullopt;
    return Student{*member, *course};
}

void study(Player& player, const Value& request) {
    // State "1" begins a course, and whatever else is sent ends one. A begin that fails leaves
    // student empty, so it gets the common refusal below with its own state.
    const bool begins = request["state"].text() == "1";
    if (begins && begin(player, request)) return player.send("study_resp", {{"ret", true}, {"state", "1"}});
    const auto student = begins ? std::nullopt : studentIn(player, request);
    if (!student) return player.send("study_resp", {{"ret", false}, {"state", request["state"].text()}});
    const auto& [member, course] = *student;
    const int passed = course.passed(player.now);
    const bool stopped = request["cancle"].boolean();
    // Of a course of 3600 seconds, 1200 have passed: without "cancle" the request is refused, with
    // it finish credits 1200 seconds.
    if (!stopped && passed < course.seconds) {
        // The game's clock is fast: it hears how long it still takes.
        tellSkill(player, member.id, course.room_type);
        return player.send("study_resp", {{"ret", false}, {"state", "2"}});
    }
    // Someone who cancels when the time is already over has completed the course, so it counts as
    // ended and not as stopped.
    finish(player, member, course, passed, stopped && passed < course.seconds);
}

void hurry(Player& player, const Value& request) {
    const auto student = studentIn(player, request);
    // Only the rest has to be paid for: after 1200 of 3600 seconds that is 2400. Without a student
    // it stays 0, and paySkip isn't called.
    const int left = student ? student->course.seconds - student->course.passed(player.now) : 0;
    const bool paid = student && paySkip(player, Wait::study, left, Reason::none);
    player.send("study_cancle_cd_resp", {{"ret", paid}});
    // The full length is credited, as if the member had stayed to the end. This comes after the
    // answer about the payment, so the game hears of that first.
    if (paid) finish(player, student->member, student->course, student->course.seconds, false);
}

void forget(Player& player, const Value& request) {
    const auto member = findMember(player, request["m_id"]);
    const int room = request["study_room_type"].whole();
    // The skill goes at once if the member had it. The deed and the update follow only then, but
    // the answer is sent either way.
    const bool knew = member && forgetSkill(player, member->id, room);
    if (knew) {
        did(player, Deed::skill_forgotten);
        player.send("get_member_update_resp", {{"mem_id", std::to_string(member->id)},
                                               {"skill_data", {{"room_type", room}, {"action", -1}}}});
    }
    player.send("study_remove_skill_resp", {{"ret", knew}, {"type", request["type"].text()}});
}

const Feature studies({
    .name = "studies",
    .handlers = {{"study", study}, {"study_cancle_cd", hurry}, {"study_remove_skill", forget}},
});

}  // namespace
}  // namespace server
