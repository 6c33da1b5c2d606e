// Visits, and what strangers learn of a hospital besides what stands in it.
#include <algorithm>
#include <string>
#include <vector>

#include "framework/serialize.h"
#include "server/achievements.h"
#include "server/deeds.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/likes.h"
#include "server/neighbours.h"
#include "server/played.h"
#include "server/records.h"
#include "server/rooms.h"
#include "server/skills.h"
#include "server/staff.h"
#include "server/union_record.h"

namespace server {
namespace {

// Its union, as a badge shows it.
void addBadge(const Player& owner, Value& record) {
    // Leaves the record as it is for somebody without a union. Otherwise `name` becomes the
    // union's, so callers keep the person's own under p_name.
    const auto home = unionOf(owner);
    if (!home) return;
    const Value summary = summaryOf(owner.world, home->id);
    for (const char* field : {"union_id", "name", "icon", "icon_bg", "icon_color"})
        record.set(field, summary[field]);
    record.set("union_level", home->level);
    record.set("title", std::to_string(static_cast<int>(home->title)));
}

// Nothing of somebody who has gone: whoever looks for them would else see themselves.
void sendFigures(Player& player, const Value& request) {
    // A request without a ppid passes, and means whoever is on show.
    if (request["ppid"].exists() && !player.find(request["ppid"])) return player.send("get_person_info_resp");
    const Player owner = player.onShow();
    Value figures = {{"p_name", nameOf(owner)},
                     {"level", held(owner, Count::level)},
                     {"score", measured(owner, Standing::score)},
                     {"exp", held(owner, Count::experience)},
                     {"like", times(owner, Deed::like_received)},
                     {"head", faceOf(owner)}};
    addBadge(owner, figures);
    player.send("get_person_info_resp", {{"rs", std::move(figures)}});
}

// Whoever lives in the town looks after their plants and machines.
void sendDevices(Player& player, const Value&) {
    const Player owner = player.onShow();
    player.send("get_person_device_resp", {{"rs", devicesOnShow(owner, isNeighbour(owner))}});
}

// So many of them stand in the owner's list. A crowd leaves no more.
constexpr std::size_t guests_kept = 64;

// Nobody leaves a name at every door who only looks in.
bool leavesAName(const Player& visitor) {
    return hasPlayedForAWhile(visitor) || isNeighbour(visitor);
}

// And pushes out nobody who does.
void makeRoomFor(const Player& visitor, const Player& owner) {
    // The visitor is left out, so that their own visit, which has just been written, is never the
    // one to go. The order by time puts the oldest first, on which both choices below depend.
    auto others = owner.database.all<PlayerId>(
        "SELECT visitor FROM visit WHERE owner = ? AND visitor <> ? ORDER BY time", owner.id, visitor.id);
    // With 63 others the visitor makes 64 and all stay. With 64 others one has to go, which is
    // enough for the one row that a visit adds.
    if (others.size() < guests_kept) return;
    const auto passing = std::ranges::find_if(others, [&](PlayerId id) {
        return !leavesAName({owner.world, id});
    });
    // The oldest who leaves no name goes first, and only where there is none, the oldest of all.
    owner.database.run("DELETE FROM visit WHERE owner = ? AND visitor = ?", owner.id,
                       passing == others.end() ? others.front() : *passing);
}

// A second look at the same hospital on the same day is no new visit, but the owner reads when the last was.
void countVisit(Player& player, const Value&) {
    const Player owner = player.onShow();
    if (owner.id == player.id) return;
    // Has to be asked before the write below, which replaces the row for this pair and would make
    // every visit look like a second one. The limit is the start of the day, not 24 hours ago.
    const bool was_here_today =
        player.database.has("SELECT 1 FROM visit WHERE owner = ? AND visitor = ? AND time >= ?", owner.id,
                            player.id, player.today() * seconds_a_day);
    player.database.run("INSERT OR REPLACE INTO visit VALUES (?, ?, ?)", owner.id, player.id, player.now);
    // A second look has only moved the time of a row that was there, so no room is needed and no
    // deed is counted.
    if (was_here_today) return;
    makeRoomFor(player, owner);
    did(player, Deed::visited);
}

// --- Who has been here

// The town drops by as well: on each day on which the player comes, two of those who are about as far.
void receiveTheTown(const Player& player) {
    // Called when the player comes and again when they open the list of guests. The test for
    // neighbours among the latest visitors keeps the second call from bringing more.
    constexpr std::size_t around = 12;
    constexpr int guests = 2, a_minute = 60, hours = 8;
    // Nobody comes to look at a meadow.
    if (roomsOf(player).empty()) return;
    // Looks back over a whole day from now, not to midnight. A neighbour whose visit was set 8
    // hours back therefore keeps others away for 16 more.
    const auto today = player.database.all<PlayerId>("SELECT visitor FROM visit WHERE owner = ? AND time > ?",
                                                     player.id, player.now - seconds_a_day);
    const auto town = neighboursAround(player.world, held(player, Count::level), around);
    const auto is_neighbour = [&](PlayerId id) { return isNeighbour({player.world, id}); };
    if (town.empty() || std::ranges::any_of(today, is_neighbour)) return;
    // The same player gets the same draws all day, as the seed is made of nothing but their number
    // and the day.
    engine::Random draw(static_cast<std::uint64_t>(player.id + player.today()));
    // A new hospital was nowhere some hours ago.
    const bool is_new = !player.database.has("SELECT 1 FROM visit WHERE owner = ?", player.id);
    // Both draws may hit the same neighbour, and the second then replaces the first, leaving one
    // guest. The times lie up to 60 seconds back for a new hospital and up to 28800 for others,
    // well within the day that is searched above.
    for (int guest = 0; guest < guests; ++guest) {
        const PlayerId visitor = draw.oneOf(town);
        player.database.run("INSERT OR REPLACE INTO visit VALUES (?, ?, ?)", player.id, visitor,
                            player.now - draw.between(1, is_new ? a_minute : hours * 3600));
    }
}

void sendGuests(Player& player, const Value&) {
    // Comes before the list is read, so that guests from the town stand in it at once.
    receiveTheTown(player);
    struct Visit {
        PlayerId visitor;
        std::int64_t time;
    };
    std::vector<Value> guests;
    for (const Visit& visit : player.database.all<Visit>(
             "SELECT visitor, time FROM visit WHERE owner = ? ORDER BY time DESC", player.id)) {
        const Player visitor(player.world, visit.visitor);
        // Those who leave no name are stored all the same, since countVisit needs their row to
        // know a second look, and are only passed over here. As the newest come first, a full list
        // holds the latest 64 of the others.
        if (!leavesAName(visitor) || guests.size() == guests_kept) continue;
        guests.emplace_back(serialize({{"pid", std::to_string(visitor.id)},
                                       {"name", nameOf(visitor)},
                                       {"time", visit.time},
                                       {"lv", held(visitor, Count::level)},
                                       {"head", faceOf(visitor)},
                                       {"like", hasLiked(visitor, player)}}));
    }
    player.send("get_person_guest_resp", {{"rs", Value{{"visit", Value::list(std::move(guests))}}}});
}

// --- A look at somebody, who may be far away.

// Those with the most stars.
Value bestStaff(const Player& owner) {
    constexpr std::size_t most = 6;
    auto staff = staffOf(owner);
    // Stable, so members with equally many stars keep the order that staffOf gives them, and the
    // same ones are shown each time that order is the same. Cutting must wait until after this: of
    // nine members the best six stay, not the first six.
    std::ranges::stable_sort(staff, std::greater(), &Member::star);
    if (staff.size() > most) staff.resize(most);
    std::vector<Value> list;
    for (const Member& member : staff) {
        const StaffMember able = abilities(owner, member);
        // What a member wears is added to the bare ability, except for energy, where maxEnergy
        // takes it as an argument and works it in itself.
        const auto worn = [&](StaffAttribute attribute) { return equipment(owner, member, attribute); };
        Value record = {{"id", member.kind},
                        {"star", member.star},
                        {"cure", cureAbility(able).total() + worn(StaffAttribute::cure)},
                        {"workcd", workSpeed(able).total() + worn(StaffAttribute::work_speed)},
                        {"charm", kindOf(member).mood + worn(StaffAttribute::charm)},
                        {"energy", maxEnergy(able, worn(StaffAttribute::energy))}};
        if (!member.name.empty()) record.set("name", member.name);
        if (const Value skills = skillsOf(owner, member.id); skills.size()) record.set("skill_data", skills);
        list.push_back(std::move(record));
    }
    return Value::list(std::move(list));
}

std::int64_t roomsOnShow(const Player& owner) {
    // Counts only rooms that stand at the owner's present time, so the number can be smaller than
    // the list of rooms.
    return std::ranges::count_if(roomsOf(owner), [&](const Room& room) { return room.stands(owner.now); });
}

void sendProfile(Player& player, const Value& request) {
    // Finds the owner by the pid in the request and not by what is on show, so the player needn't
    // be visiting them. For an unknown one the answer goes out without a profile.
    const auto owner = player.find(request["pid"]);
    if (!owner) return player.send("get_other_player_info_resp");
    Value profile = {{"pid", std::to_string(owner->id)},
                     {"p_name", nameOf(*owner)},
                     {"lv", held(*owner, Count::level)},
                     {"score", measured(*owner, Standing::score)},
                     {"like", times(*owner, Deed::like_received)},
                     {"a_point", achievementPoints(*owner)},
                     {"head", faceOf(*owner)},
                     {"p_succ_rate", measured(*owner, Standing::cure_rate) / 100},
                     {"build_num", roomsOnShow(*owner)},
                     {"visit_num", patientsGone(*owner)},
                     {"member_num", measured(*owner, Standing::staff)},
                     {"p_succ", held(*owner, Count::patients_cured)},
                     {"town", isNeighbour(*owner)},
                     {"employee_list", bestStaff(*owner)}};
    addBadge(*owner, profile);
    // Only the score is taken over. Merging the whole record would put the person's name over that
    // of the union, which addBadge has just set.
    const Value member = memberRecord(*owner);
    profile.set("union_q_num", times(*owner, Deed::union_quest_done));
    profile.set("union_score", member["score"]);
    player.send("get_other_player_info_resp", {{"rt", std::move(profile)}});
}

// The second step for the table copies the columns by name, so that whatever else an old one holds
// is left behind. The index is made again because it goes with the dropped table.
const Feature visits({
    .name = "visits",
    .tables = {"CREATE TABLE visit (owner INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " visitor INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, time INTEGER NOT NULL,"
               " PRIMARY KEY (owner, visitor)) WITHOUT ROWID;"
               "CREATE INDEX visit_visitor ON visit (visitor)",
               // The first servers stored the day as well, and expect it.
               "CREATE TABLE new_visit (owner INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " visitor INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, time INTEGER NOT NULL,"
               " PRIMARY KEY (owner, visitor)) WITHOUT ROWID;"
               "INSERT INTO new_visit SELECT owner, visitor, time FROM visit;"
               "DROP TABLE visit;"
               "ALTER TABLE new_visit RENAME TO visit;"
               "CREATE INDEX visit_visitor ON visit (visitor)"},
    .handlers = {{"get_person_info", sendFigures},
                 {"get_person_device", sendDevices},
                 {"visit_other", countVisit},
                 {"get_other_player_info", sendProfile},
                 {"get_person_guest", sendGuests}},
    .comes = receiveTheTown,
});

}  // namespace
}  // namespace server
