/*
 * Keeps the members of each hospital's staff, and answers the requests that list, move, pay, tire
 * and dismiss them. Other code reaches them through staffOf() and findMember(), which hand out
 * copies of the rows: a change is written to the database and doesn't show in a copy read before.
 * Energy and morale are held against ceilings worked out anew from the member's abilities and the
 * gear it wears. Hiring and dismissing also keep the headcounts, the staff history and the deeds
 * in step with the table.
 */
#include "server/staff.h"

#include <algorithm>
#include <string>
#include <vector>

#include "data/applicants.h"
#include "data/care_rules.h"
#include "data/flights.h"
#include "data/life_rules.h"
#include "data/unions.h"
#include "data/workplaces.h"
#include "framework/serialize.h"
#include "server/boosts.h"
#include "server/deeds.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/gear.h"
#include "server/hospital.h"
#include "server/rooms.h"
#include "server/skills.h"
#include "server/staff_history.h"
#include "server/union.h"

namespace server {
namespace {

// How many there are of a kind's profession, and how many of them were dismissed.
struct Headcount {
    Count employed, dismissed;
};
// Whatever is neither 1 nor 2 counts as a cleaner. addMember() and dismiss() both go through here,
// so that a member leaves the same count that it entered.
Headcount headcount(const EmployeeRow& kind) {
    if (kind.tp == 1) return {Count::doctors, Count::doctors_dismissed};
    if (kind.tp == 2) return {Count::nurses, Count::nurses_dismissed};
    return {Count::cleaners, Count::cleaners_dismissed};
}

// Whom only a newer game knows waits for the next one that does.
bool isUnknown(const Member& member) {
    return !EmployeeRow::get(member.kind);
}

// What a list of the staff and the news of a hire have in common.
Value described(const Player& player, const Member& member) {
    Value record = {{"star", member.star}, {"exp", member.experience}, {"a1", member.energy},
                    {"a2", member.salary}, {"a3", member.morale},      {"execsive_lv", member.gear_level}};
    if (!member.name.empty()) record.set("name", member.name);
    if (member.colour) record.set("color", member.colour);
    // Sent as the seconds that are left, not as a point in time: until 5000, at 4400, gives 600.
    // Once it is over, the field is left out.
    if (member.skill_until > player.now) record.set("buffer_end_time", member.skill_until - player.now);
    if (const auto statue = statueOf(player, member.id)) record.set("statue_id", statue->statue);
    if (const Value skills = skillsOf(player, member.id); skills.size()) record.set("skill_data", skills);
    for (const Piece& piece : wornBy(player, member.id))
        record.set(nameOfSlot(slotOf(piece)), std::to_string(piece.id));
    return record;
}

std::vector<Value::Entry> listOf(const Player& player) {
    std::vector<Value::Entry> list;
    for (const Member& member : staffOf(player)) {
        Value record = described(player, member);
        // The place is added here because the news of a hire, built from the same record, goes
        // without it.
        record.set("id", member.kind);
        record.set("room", std::to_string(member.room));
        record.set("posx", member.x);
        record.set("posy", member.y);
        list.push_back({std::to_string(member.id), std::move(record)});
    }
    return list;
}

void sendStaff(Player& player, const Value&) {
    std::vector<Value::Entry> list = listOf(player);
    // An empty staff travels as the text "-1" and not as an empty table.
    player.send("get_memberlist_resp", {{"rt", list.empty() ? Value("-1") : Value::table(std::move(list))}});
}

// With what it wears; what lies in the bag is nobody's business.
void sendStaffToVisitor(Player& player, const Value&) {
    // Everything is read for the owner of the hospital on show, but the reply goes to the player
    // who is visiting.
    const Player owner = player.onShow();
    std::vector<Value::Entry> list = listOf(owner);
    Value worn = Value::table();
    for (const Piece& piece : piecesOf(owner)) {
        if (piece.worn_by) worn.set(std::to_string(piece.id), described(piece));
    }
    // The bag shares one table with the members, whose keys are their numbers, so this word can't
    // clash with them.
    list.push_back({"bag", std::move(worn)});
    player.send("get_person_member_resp", {{"rs", Value::table(std::move(list))}});
}

// --- What changes about a member.

int mostEnergy(const Player& player, const Member& member) {
    return maxEnergy(abilities(player, member), equipment(player, member, StaffAttribute::energy));
}

int mostMorale(const Player& player, const Member& member) {
    return maxMorale(abilities(player, member), equipment(player, member, StaffAttribute::morale));
}

void raise(const Player& player, const Member& member) {
    // The price depends on the level of the hospital, not on the member, and is also what the
    // salary grows by: at a price of 120, a salary of 500 becomes 620 and 120 is paid once. If it
    // can't be paid, the reply repeats the old salary with "-1".
    const int price = raisePrice(static_cast<int>(held(player, Count::level)));
    const bool paid = exchange(player, {{Count::money, -price}}, Reason::salary_raised);
    const std::int64_t salary = member.salary + (paid ? price : 0);
    if (paid) {
        // Money makes happy, also whoever the game can't tell any more.
        const int morale = std::min(mostMorale(player, member), member.morale + changesBy(Cause::raise)[0]);
        player.database.run("UPDATE member SET salary = ?, morale = ? WHERE id = ?", salary, morale,
                            member.id);
        did(player, Deed::raised);
    }
    player.send("get_member_update_resp",
                {{"mem_id", member.id}, {"salary", salary}, {"result", paid ? "1" : "-1"}});
}

// The game runs the hospital's day, and reports how its staff feels. No report makes anybody feel better than
// they can.
void setEnergy(const Player& player, const Member& member, const Value& energy) {
    // When numberIn() yields nothing, the stored energy stays as it was.
    if (const auto now = numberIn(energy, 0, mostEnergy(player, member)))
        player.database.run("UPDATE member SET energy = ? WHERE id = ?", *now, member.id);
}

void setMorale(const Player& player, const Member& member, const Value& morale) {
    if (const auto now = numberIn(morale, 0, mostMorale(player, member)))
        player.database.run("UPDATE member SET morale = ? WHERE id = ?", *now, member.id);
}

// One request for everything that can happen to a member: the fields tell which.
void updateMember(Player& player, const Value& request) {
    // The search covers only the player's own staff, so a request about anybody else ends here
    // without a reply.
    const auto member = findMember(player, request["mem_id"]);
    if (!member) return;
    // A raise is handled alone: morale, room and tile in the same request are not looked at.
    if (request["salary"].exists()) return raise(player, *member);
    if (request["a3"].exists()) setMorale(player, *member, request["a3"]);
    const Value& room_id = request["room_id"];
    const auto room = findRoom(player, room_id);
    // A room that is found must have a place for the profession. Without one, only an explicit 0
    // takes the member out of its room; a missing field or the number of a room that isn't found
    // changes nothing.
    if (room ? hasPlaceFor(room->type, kindOf(*member).tp) : room_id.optionalInteger() == 0)
        player.database.run("UPDATE member SET room = ? WHERE id = ?", room ? room->id : 0, member->id);
    if (const auto tile = tileIn(request["x"], request["y"]))
        player.database.run("UPDATE member SET x = ?, y = ? WHERE id = ?", tile->x, tile->y, member->id);
}

void refreshMembers(Player& player, const Value& request) {
    // Limits the work that one request can cause to as many reports as there are members: with a
    // staff of 3, a fourth report ends the loop. Reports about members that aren't found use up
    // the allowance too.
    int employed = staffSize(player);
    for (const auto& [key, report] : unserialize(request["r_t"])) {
        if (--employed < 0) return;
        const auto member = findMember(player, report["mem_id"]);
        if (!member) continue;
        setEnergy(player, *member, report["a1"]);
        setMorale(player, *member, report["a3"]);
    }
}

void tireFlyer(Player& player, const Value& request) {
    const auto member = findMember(player, request["c_id"]);
    if (!member || kindOf(*member).special() != StaffSkill::clean_flight) return;
    // Subtracts from the stored value and stops at 0: an energy of 3 at a cost of 5 leaves 0.
    player.database.run("UPDATE member SET energy = max(0, energy - ?) WHERE id = ?",
                        flightCost(member->gear_level), member->id);
}

// Officers stay.
void dismiss(Player& player, const Value& request) {
    const auto member = findMember(player, request["id"]);
    const bool goes = member && !kindOf(*member).isOfficer();
    if (goes) {
        // The gear comes off while its wearer still exists, so that the pieces stay with the
        // player.
        for (const Piece& piece : wornBy(player, member->id)) wear(player, piece, 0);
        // Skills and a running course go with this row, because their tables refer to it with ON
        // DELETE CASCADE. `member` is a copy and can still be read below.
        player.database.run("DELETE FROM member WHERE id = ?", member->id);
        if (const auto statue = statueOf(player, member->id)) {
            dedicate(player, *statue, 0, "");
            player.send("remove_statue_resp", {{"ret", "1"}, {"id", std::to_string(statue->id)}});
        }
        const auto [employed, dismissed] = headcount(kindOf(*member));
        exchange(player, {{employed, -1}, {dismissed, 1}}, Reason::staff_dismissed);
        // Whoever was unhappy enough is recorded as having quit, in the history and among the
        // deeds, though the player sent the dismissal. The headcount above makes no such
        // difference.
        const bool quits = member->morale <= unhappy_morale;
        remember(player, quits ? StaffEvent::quit : StaffEvent::dismissed, member->kind, member->star);
        did(player, quits ? Deed::quit : Deed::dismissed, 1, member->kind);
    }
    player.send("memberfire_resp", {{"result", goes ? "1" : "-1"}, {"id", request["id"]}});
}

// Somebody who comes as a gift. Nobody can be given away.
bool receive(const Player& player, int kind, std::int64_t number) {
    const auto* const row = EmployeeRow::get(kind);
    // Refuses an unknown kind or a negative number before anybody is added. 0 succeeds and adds
    // nobody.
    if (!row || number < 0) return false;
    for (; number > 0; --number) addMember(player, *row);
    return true;
}

// The later entries alter the table that the first one creates, so their order matters. Each added
// column is NOT NULL with a default, which gives the members already stored a value. AUTOINCREMENT
// keeps the number of a deleted member from being given to a new one.
const Feature staff({
    .name = "staff",
    .tables =
        {"CREATE TABLE member (id INTEGER PRIMARY KEY AUTOINCREMENT,"
         " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " kind INTEGER NOT NULL, star INTEGER NOT NULL, experience INTEGER NOT NULL DEFAULT 0,"
         " energy INTEGER NOT NULL, morale INTEGER NOT NULL, salary INTEGER NOT NULL,"
         " room INTEGER NOT NULL DEFAULT 0, x INTEGER NOT NULL DEFAULT 0, y INTEGER NOT NULL DEFAULT 0);"
         "CREATE INDEX member_player ON member (player)",
         "ALTER TABLE member ADD COLUMN name TEXT NOT NULL DEFAULT '';"
         "ALTER TABLE member ADD COLUMN colour INTEGER NOT NULL DEFAULT 0;"
         "ALTER TABLE member ADD COLUMN gear_level INTEGER NOT NULL DEFAULT 0",
         "ALTER TABLE member ADD COLUMN free_since INTEGER NOT NULL DEFAULT 0",
         "ALTER TABLE member ADD COLUMN skill_charge INTEGER NOT NULL DEFAULT 0;"
         "ALTER TABLE member ADD COLUMN skill_until INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"get_memberlist", sendStaff},
                 {"get_person_member", sendStaffToVisitor},
                 {"member_place_update", updateMember},
                 {"member_values", refreshMembers},
                 {"special_cleaner_clear", tireFlyer},
                 {"memberfire", dismiss}},
    .gives = {{GoodKind::staff, receive}},
});

}  // namespace

std::vector<Member> staffOf(const Player& player) {
    auto staff = player.database.all<Member>(
        "SELECT id, kind, star, experience, energy, morale, salary, room, x, y, name,"
        " colour, gear_level, free_since, skill_charge, skill_until FROM member WHERE player = ?",
        player.id);
    // Rows of unknown kinds stay in the table but are left out here, since the rest of the code
    // looks up the kind of each member it gets.
    std::erase_if(staff, isUnknown);
    return staff;
}

std::optional<Member> findMember(const Player& player, const Value& id) {
    // The number comes from a request, so the player is part of the condition: otherwise one
    // player could reach another's staff.
    const auto member = player.database.first<Member>(
        "SELECT id, kind, star, experience, energy, morale, salary, room, x, y, name,"
        " colour, gear_level, free_since, skill_charge, skill_until FROM member"
        " WHERE id = ? AND player = ?",
        id.integer(), player.id);
    return member && !isUnknown(*member) ? member : std::nullopt;
}

int staffSize(const Player& player) {
    // Counts the rows, including those of unknown kinds, so it can be more than staffOf() returns.
    return *player.database.first<int>("SELECT count(*) FROM member WHERE player = ?", player.id);
}

bool employs(const Player& player, int kind) {
    return player.database.has("SELECT 1 FROM member WHERE player = ? AND kind = ?", player.id, kind);
}

StaffMember abilities(const Player& player, const Member& member) {
    const auto all = unionOf(player);
    const auto* const level = all ? UnionLevelRow::get(all->level) : nullptr;
    // Without a union, or without a row for its level, the perk counts as 0.
    return {kindOf(member), member.star, member.gear_level, statueOf(player, member.id).has_value(),
            level ? level->perks[5] : 0};
}

int equipment(const Player& player, const Member& member, StaffAttribute attribute) {
    return sumOf(wornBy(player, member.id), attribute);
}

void learnAnew(const Player& player, const Member& member, const StarProgress& progress) {
    player.database.run("UPDATE member SET star = ?, experience = ? WHERE id = ?", progress.star,
                        progress.exp, member.id);
    player.send("get_member_update_resp", {{"mem_id", std::to_string(member.id)},
                                           {"star", std::to_string(progress.star)},
                                           {"exp", std::to_string(progress.exp)}});
}

StarProgress teach(const Player& player, const Member& member, std::int64_t experience) {
    const Rate more = rate(player, perk::lessons);
    // The perk for lessons is applied to the new experience alone, not to what the member had. The
    // result is returned because `member` still holds the old star and experience.
    const StarProgress now = withExperience({member.star, member.experience}, more.down(experience));
    learnAnew(player, member, now);
    return now;
}

void recover(const Player& player, const Member& member, int points) {
    // Each value has its own ceiling: with both at most 100, energy 90 and morale 40 become 100
    // and 60 for 20 points. A value above its ceiling is brought down to it.
    player.database.run("UPDATE member SET energy = ?, morale = ? WHERE id = ?",
                        std::min(member.energy + points, mostEnergy(player, member)),
                        std::min(member.morale + points, mostMorale(player, member)), member.id);
}

void restFor(const Player& player, std::int64_t seconds) {
    for (const Member& member : staffOf(player)) {
        const auto room = findRoom(player, member.room);
        if (!room || room->type != rest_room || !room->stands(player.now)) continue;
        const auto full = std::max(mostEnergy(player, member), mostMorale(player, member));
        // Only full tens of seconds count: 95 seconds at 2 points each give 18.
        const std::int64_t points = seconds / 10 * RoomLevelRow::of(room->type, room->level)->energy_staff;
        // After a long absence the points may not fit an int, so they are cut to the higher of the
        // two ceilings before the cast. That is enough to fill both, and recover() cuts each to
        // its own.
        recover(player, member, static_cast<int>(std::min<std::int64_t>(points, full)));
    }
}

void refreshAll(const Player& player) {
    for (const Member& member : staffOf(player))
        player.database.run("UPDATE member SET energy = ?, morale = ? WHERE id = ?",
                            mostEnergy(player, member), mostMorale(player, member), member.id);
}

void setFree(const Player& player, const Member& member) {
    player.database.run("UPDATE member SET free_since = ? WHERE id = ?", player.done, member.id);
}

void addMember(const Player& player, const EmployeeRow& kind, int star) {
    // Nobody starts below the star of their kind: asked for 1, a kind with 3 gives 3.
    star = std::max(star, kind.star);
    // The row comes first, because the skill refers to its number and the news below reads it
    // back. New members wear nothing yet, so energy and morale start at the ceilings without gear.
    // Officers get the salary of their kind, others what an applicant with that star costs.
    const auto id = *player.database.first<std::int64_t>(
        "INSERT INTO member (player, kind, star, energy, morale, salary, free_since)"
        " VALUES (?, ?, ?, ?, ?, ?, ?) RETURNING id",
        player.id, kind.id, star, maxEnergy({kind, star}, 0), maxMorale({kind, star}, 0),
        kind.isOfficer() ? kind.salary : applicantPrice(kind, star).money, player.now);
    bringSkill(player, id, kind);
    exchange(player, {{headcount(kind).employed, 1}}, Reason::staff_hired);
    remember(player, StaffEvent::hired, kind.id, star);
    did(player, Deed::hired, 1, kind.id);
    // Read back only after bringSkill(), so that the news includes the skill of a specialist. The
    // kind comes from an EmployeeRow, so findMember() doesn't drop it as unknown.
    Value news = described(player, *findMember(player, id));
    news.set("id", id);
    news.set("tmp_id", kind.id);
    player.send("get_recruit_resp", news);
}

}  // namespace server
