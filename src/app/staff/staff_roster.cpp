/*
 * Turns the server's messages into the staff on show and the lists of people for hire, and answers
 * questions about both. The helpers at the top read raw values, bring some numbers into range and
 * drop records that can't be used; the handlers below store the result and then fire signals. A
 * list of members replaces the whole map, while a message about one member finds or adds it by id.
 * A signal fires once the field it is about is set, but risen and gained can fire before the rest
 * of a message is taken in.
 */
#include "app/staff/staff_roster.h"

#include <algorithm>
#include <optional>
#include <tuple>

#include "app/views/toast_tips.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "net/interfaces.h"
#include "net/interfaces/belongings.h"

namespace {

// Skills that nobody has any more.
constexpr int old_skills[] = {97, 305};

// A star outside the range is moved to its nearer end: 0 becomes 1, and anything above top_star
// becomes top_star.
int starOf(const Value& value) {
    return std::clamp(value.whole(), 1, top_star);
}

// Inside a list of members a record is a table; alone in a message it is still a text.
Value recordIn(const Value& value) {
    return value.isTable() ? value : unserialize(value);
}

// "-1" stands for an empty slot and becomes an empty text; anything else is the id of the piece.
std::string worn(const Value& piece) {
    return piece.text() == "-1" ? "" : piece.text();
}

// Level and course are read independently: a record with a time but no level is a first course,
// one with both is a further course.
MemberSkillRecord skillFrom(const Value& record) {
    MemberSkillRecord skill;
    skill.room_type = record["room_type"].whole();
    if (record["level"].exists()) skill.level = record["level"].whole();
    skill.cur_exp = record["cur_exp"].whole();
    skill.create_time = record["create_time"].integer();
    if (record["time"].exists()) {
        const int time = record["time"].whole(), passed = record["pass_time"].whole();
        // With a time of 3600 and 600 of it passed, the course ends 3000 after the clock's present
        // date. The cast comes first, so the whole sum is done in 64 bits.
        skill.course = {record["room_id"].text(), record["speed"].number(), time, passed,
                        static_cast<std::int64_t>(engine::clock().date()) + time - passed};
    }
    return skill;
}

// The key of the outer table becomes the key here, while takeSkill goes by the record's own
// room_type; an update replaces the right skill because the two agree.
std::map<int, MemberSkillRecord> skillsFrom(const Value& records) {
    std::map<int, MemberSkillRecord> skills;
    for (const auto& [room_type, record] : recordIn(records)) skills[room_type.whole()] = skillFrom(record);
    for (const int room_type : old_skills) skills.erase(room_type);
    return skills;
}

// A slot that the record doesn't mention keeps what is worn, so this serves full records and
// partial updates alike; "-1" empties it. The names must stay in the order of RosterMember::equip.
void takeEquipment(RosterMember& member, const Value& record) {
    constexpr const char* slots[] = {"equipone", "equiptwo", "equipthr"};
    for (std::size_t slot = 0; slot < member.equip.size(); ++slot) {
        if (const Value& piece = record[slots[slot]]; piece.exists()) member.equip[slot] = worn(piece);
    }
}

// Nothing when there is no such kind of staff.
std::optional<RosterMember> memberFrom(const std::string& id, const Value& kind, const Value& record) {
    RosterMember member;
    member.id = id;
    member.kind = EmployeeRow::get(kind.whole());
    // This check is what keeps kind from being null; getMemberListByType reads through it without
    // asking again.
    if (!member.kind) {
        logError("member " + id + ": no staff is of kind " + kind.text());
        return std::nullopt;
    }
    member.rename = record["name"].text();
    member.color = record["color"].whole();
    member.star = starOf(record["star"]);
    member.exp = record["exp"].integer();
    member.hp = std::max(0, record["a1"].whole());
    member.salary = record["a2"].whole();
    member.morale = std::max(0, record["a3"].whole());
    member.gear_level = std::clamp(record["execsive_lv"].whole(), 0, top_gear_level);
    takeEquipment(member, record);
    member.skill_data = skillsFrom(record["skill_data"]);
    member.statue_id = record["statue_id"].text();
    // Both a missing lock and "0" mean that the member isn't in the cage.
    member.lock = record["lock"].exists() && record["lock"].text() != "0";
    member.buffer_end_time = record["buffer_end_time"].integer();
    return member;
}

// Far more than any hospital has: a list that never ends would hold up the game.
constexpr std::size_t most_members = 1000;

StaffRoster::Members membersFrom(const Value& records) {
    StaffRoster::Members members;
    for (const auto& [id, record] : records) {
        if (members.size() == most_members) break;
        // The key of the list is the member's id, and the field id inside the record is its kind.
        // An entry without that field is passed over.
        if (!record["id"].exists()) continue;
        auto member = memberFrom(id.text(), record["id"], record);
        if (!member) continue;
        member->tile = {record["posx"].whole(), record["posy"].whole()};
        if (record["room"].exists()) member->room_id = record["room"].text();
        members.emplace(id.text(), std::move(*member));
    }
    return members;
}

void takeSkill(RosterMember& member, const Value& value) {
    const Value record = recordIn(value);
    if (!record.isTable()) return;
    const int room_type = record["room_type"].whole();
    // An action of -1 takes the skill away. Any other replaces the whole record, so a level or
    // course that the message leaves out is gone afterwards.
    if (record["action"].integer() == -1) {
        member.skill_data.erase(room_type);
    } else {
        member.skill_data[room_type] = skillFrom(record);
    }
}

// Keeps the values in the order of the table and ignores its keys.
std::vector<int> idsFrom(const Value& list) {
    std::vector<int> ids;
    for (const auto& [place, id] : unserialize(list)) ids.push_back(id.whole());
    return ids;
}

}  // namespace

// The pointer survives when other members come or go, since a map doesn't move its entries, but
// not the removal of this member or a new list.
RosterMember* StaffRoster::find(const std::string& member_id) {
    const auto found = members_.find(member_id);
    return found == members_.end() ? nullptr : &found->second;
}

void StaffRoster::remove(const std::string& member_id) {
    if (members_.erase(member_id)) tellCount();
}

// Stars and cure rate are negated so that an ascending sort puts the highest first: 5 stars with
// 80 gives (-5, -80), which comes before (-5, -60) and (-4, -200).
std::vector<RosterMember*> StaffRoster::getMemberListByType(int type) {
    std::vector<std::tuple<int, int, RosterMember*>> ranked;
    for (auto& [id, member] : members_) {
        if (member.kind->tp != type) continue;
        const int cure = member.getCureRate() + member.getEquipBufferByMember(StaffAttribute::cure);
        ranked.emplace_back(-member.star, -cure, &member);
    }
    // The pointer is left out of the comparison, or equal members would be ordered by their
    // addresses. As it is, they keep the map's order by id, which compares as text: "10" before
    // "9".
    std::stable_sort(ranked.begin(), ranked.end(), [](const auto& one, const auto& other) {
        return std::tie(std::get<0>(one), std::get<1>(one)) <
               std::tie(std::get<0>(other), std::get<1>(other));
    });
    std::vector<RosterMember*> members;
    for (const auto& row : ranked) members.push_back(std::get<2>(row));
    return members;
}

std::vector<MemberSkillRecord> StaffRoster::getOrderSkillList(const std::string& member_id) const {
    std::vector<MemberSkillRecord> skills;
    const auto member = members_.find(member_id);
    if (member == members_.end()) return skills;
    for (const auto& [room_type, skill] : member->second.skill_data) {
        if (skill.level) skills.push_back(skill);
    }
    // Skills with the same create_time stay in the order of their room types.
    std::stable_sort(skills.begin(), skills.end(),
                     [](const auto& one, const auto& other) { return one.create_time < other.create_time; });
    return skills;
}

std::vector<const EmployeeRow*> StaffRoster::getRecruitListByType(int type) const {
    std::vector<const EmployeeRow*> candidates;
    // Types count from 1 and the array from 0, so anything outside 1 to 3 has to stop here.
    if (type < 1 || type > 3) return candidates;
    for (const int kind : recruits_[type - 1]) {
        if (const auto* row = EmployeeRow::get(kind)) candidates.push_back(row);
    }
    return candidates;
}

// A star that the server sent for this kind goes before the one in the table.
int StaffRoster::starOfRecruit(const EmployeeRow& candidate) const {
    const auto known = recruit_stars_.find(candidate.id);
    return known == recruit_stars_.end() ? candidate.star : known->second;
}

void StaffRoster::onMemberList(const Value& message) {
    // In place of a list the server may say "-1" or "error": then there is nobody.
    members_ = membersFrom(unserialize(message["rt"]));
    tellCount();
}

void StaffRoster::onMemberListOther(const Value& message) {
    const Value records = unserialize(message["rs"]);
    // The bag travels in the same table as the members. It is handed over before they are
    // replaced, so the pieces they wear can be looked up there.
    if (records["bag"].exists()) {
        if (auto* const items = Services::get<interfaces::Belongings>()) items->setBagList(records["bag"]);
    }
    members_ = membersFrom(records);
}

// Fields that the message leaves out stay as they are. The member is used across several signals,
// so their listeners must not remove it or load a new list.
void StaffRoster::onMemberUpdate(const Value& message) {
    RosterMember* const member = find(message["mem_id"].text());
    if (!member) return;
    if (message["statue_id"].exists()) member->statue_id = message["statue_id"].text();
    constexpr int too_poor_for_a_raise = 600152;
    // A result of "-1" refuses the raise, and a salary in the same message is then ignored.
    const bool is_poor = message["result"].text() == "-1", is_raised = !is_poor && message["salary"].exists();
    if (is_poor) toast(too_poor_for_a_raise);
    if (is_raised) member->salary = message["salary"].whole();
    takeStar(*member, message["star"]);
    takeEquipment(*member, message);
    if (message["name"].exists()) member->rename = message["name"].text();
    if (message["color"].exists()) member->color = message["color"].whole();
    if (message["skill_data"].exists()) takeSkill(*member, message["skill_data"]);
    takeExperience(*member, message["exp"]);
    // Fired this late so that listeners see the other fields of the message as well.
    if (is_raised) raised(*member);
    changed(member->id);
}

void StaffRoster::takeExperience(RosterMember& member, const Value& experience) {
    if (!experience.exists()) return;
    member.exp = experience.integer();
    gained(member);
}

// A lower star is stored too, but without a signal. From 2 to 4 stars risen fires once, with 2 as
// the star before.
bool StaffRoster::takeStar(RosterMember& member, const Value& value) {
    if (!value.exists()) return false;
    const int before = std::exchange(member.star, starOf(value));
    if (member.star <= before) return false;
    risen(member, before);
    return true;
}

void StaffRoster::onExperienceBookMemberData(const Value& message) {
    const Value record = unserialize(message["rs"]);
    RosterMember* const member = find(record["mem_id"].text());
    if (!member) return;
    takeStar(*member, record["star"]);
    takeExperience(*member, record["exp"]);
    // Comes last, when star and experience are both in place.
    read(*member);
}

void StaffRoster::onMemberExclusive(const Value& answer) {
    RosterMember* const member = find(answer["m_id"].text());
    if (member && answer["ret"].text() == "1") {
        member->gear_level = std::clamp(answer["lv"].whole(), 0, top_gear_level);
        changed(member->id);
    }
    // Fires after a refusal or for an unknown member too, so whoever waits for the answer can go
    // on.
    exclusive_answered();
}

void StaffRoster::onRecruits(const Value& message) {
    recruits_ = {idsFrom(message["d_rt"]), idsFrom(message["n_rt"]), idsFrom(message["c_rt"])};
    // Of the doctors and nurses the second comes first.
    for (auto* list : {&recruits_[0], &recruits_[1]}) {
        // 11, 12, 13 becomes 12, 11, 13; a list of one or none has nothing to swap.
        if (list->size() > 1) std::swap((*list)[0], (*list)[1]);
    }
    recruited_ = idsFrom(message["r_listed"]);
    recruit_stars_.clear();
    for (const auto& [kind, star] : unserialize(message["stars"]))
        recruit_stars_[kind.whole()] = star.whole();
    refreshTime = message["time"].integer();
    if (message["cd"].exists()) cd = message["cd"].whole();
    // Without this time the new lists are already stored, but listed doesn't fire.
    if (!message["now"].exists()) return;
    now = message["now"].integer();
    listed();
}

void StaffRoster::onRecruit(const Value& message) {
    // Here id is the member's own and tmp_id its kind, unlike in the records of a list.
    const std::string id = message["id"].text();
    auto member = memberFrom(id, message["tmp_id"], message);
    if (!member) return;
    // Has to come before the move below, which empties the optional's member of its contents.
    recruited_.push_back(member->kind->id);
    members_.insert_or_assign(id, std::move(*member));
    tellCount();
}
