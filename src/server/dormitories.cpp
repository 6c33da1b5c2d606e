// The dormitories, where staff gains experience in its sleep.
#include "server/dormitories.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "data/dormitories.h"
#include "data/staff_rules.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/skills.h"
#include "server/staff.h"
#include "server/why.h"

namespace server {
namespace {

// The query's columns fill the fields in this order, so `number` of the bed table becomes `bed`:
// change both together.
struct Sleeper {
    std::int64_t member;
    int dormitory, bed;
    std::int64_t since;
};

// 0 while it is closed.
int roomsIn(const Player& player, int dormitory) {
    return player.database
        .first<int>("SELECT rooms FROM dormitory WHERE player = ? AND number = ?", player.id, dormitory)
        .value_or(0);
}

// The bed table names members but no player, hence the join.
std::vector<Sleeper> sleepersOf(const Player& player) {
    return player.database.all<Sleeper>(
        "SELECT bed.member, dormitory, number, since FROM bed JOIN member ON member.id = bed.member"
        " WHERE member.player = ?",
        player.id);
}

// Whoever visits a hospital sees who sleeps there.
void sendDormitories(Player& player, const Value&) {
    // Rooms, sleepers and the clock come from the hospital on show; just the answer goes to
    // `player`.
    const Player shown = player.onShow();
    const auto sleepers = sleepersOf(shown);
    Value all = Value::table();
    for (int number = 1; number <= dormitories; ++number) {
        const int rooms = roomsIn(shown, number);
        if (!rooms) continue;
        Value beds = Value::table();
        for (const Sleeper& one : sleepers) {
            // reset_time is the time already spent in bed, not a moment: since 1000 and now 1600
            // give 600.
            if (one.dormitory == number)
                beds.set(std::to_string(one.bed),
                         {{"role_id", std::to_string(one.member)}, {"reset_time", shown.now - one.since}});
        }
        all.set(std::to_string(number), {{"len", rooms}, {"pos", number}, {"member_lst", std::move(beds)}});
    }
    player.send("get_dorm_info_resp", {{"rt", std::move(all)}});
}

// The game tells apart what isn't possible and what the player can't pay, here and below in opposite ways.
void open(Player& player, const Value& request) {
    constexpr const char *done = "1", *too_few_gems = "0", *refused = "-1";
    const auto answer = [&](const char* result) {
        player.send("unlock_dorm_resp", {{"ret", result}, {"dorm_index", request["dorm_index"].text()}});
    };
    const auto number = numberIn(request["dorm_index"], 1, dormitories);
    // An open dormitory is refused before payment: it would cost gems again, and the insert would
    // break the table's key.
    if (!number || roomsIn(player, *number)) return answer(refused);
    if (!pay(player, {0, dormitory_price}, Reason::none)) return answer(too_few_gems);
    player.database.run("INSERT INTO dormitory VALUES (?, ?, ?)", player.id, *number, first_dormitory_rooms);
    did(player, Deed::dormitory_opened);
    answer(done);
}

void addRoom(Player& player, const Value& request) {
    constexpr const char *done = "1", *refused = "0", *too_few_gems = "-1";
    const auto answer = [&](const char* result) {
        player.send("unlock_dorm_room_resp", {{"ret", result}, {"dorm_index", request["dorm_index"].text()}});
    };
    const auto number = numberIn(request["dorm_index"], 1, dormitories);
    const int rooms = number ? roomsIn(player, *number) : 0;
    // A closed or unknown dormitory has 0 rooms here and is refused too, so *number is set further
    // down.
    if (!rooms || rooms >= most_dormitory_rooms) return answer(refused);
    if (!pay(player, {0, dormitory_room_price}, Reason::none)) return answer(too_few_gems);
    player.database.run("UPDATE dormitory SET rooms = rooms + 1 WHERE player = ? AND number = ?", player.id,
                        *number);
    answer(done);
}

// Checks first and writes last, so a refusal leaves bed and member as they were.
bool lieDown(const Player& player, const Member& member, const Value& request) {
    const auto number = numberIn(request["dorm_index"], 1, dormitories);
    const int rooms = number ? roomsIn(player, *number) : 0;
    // Beds are numbered through the whole dormitory: with 2 rooms they run from 1 to twice
    // beds_in_room. With 0 rooms the range is empty, so a closed dormitory ends here as well.
    const auto bed = numberIn(request["pos"], 1, rooms * beds_in_room);
    if (!bed) return false;
    if (isInBed(player, member.id) || courseOf(player, member.id))
        return refuse(player, Why::is_asleep_or_studies);
    // The table's key is the member, so it would take two sleepers in one bed: this loop is what
    // prevents it.
    for (const Sleeper& other : sleepersOf(player)) {
        if (other.dormitory == *number && other.bed == *bed) return refuse(player, Why::place_is_taken);
    }
    // It may be told late, but whoever got up last may have lain in this very bed.
    const auto last_up = *player.database.first<std::int64_t>(
        "SELECT max(free_since) FROM member WHERE player = ?", player.id);
    // The later of the two counts: done 500 and a last rising at 520 give since 520, so the 20 in
    // between aren't slept twice in one bed.
    player.database.run("INSERT INTO bed VALUES (?, ?, ?, ?)", member.id, *number, *bed,
                        std::max(player.done, last_up));
    player.database.run("UPDATE member SET room = 0 WHERE id = ?", member.id);
    return true;
}

// What the time in bed was worth; nothing when it was in none.
std::optional<long long> getUp(const Player& player, const Member& member) {
    const auto since =
        player.database.first<std::int64_t>("SELECT since FROM bed WHERE member = ?", member.id);
    // Empty tells changeBed that the request failed, unlike 0, which means up without gain.
    if (!since) return std::nullopt;
    player.database.run("DELETE FROM bed WHERE member = ?", member.id);
    setFree(player, member);
    // lieDown may have set `since` later than done: 500 - 520 would be -20, and counts as 0.
    const std::int64_t slept = std::max<std::int64_t>(0, player.done - *since);
    recover(player, member, recoveredInBed(slept));
    // The level held at getting up counts for the whole sleep, even if it was lower at its start.
    const long long gained = restExperience(slept, static_cast<int>(held(player, Count::level)));
    // Builds on star and experience as they were read before this call; without a gain nothing is
    // written.
    if (gained) learnAnew(player, member, withExperience({member.star, member.experience}, gained));
    return gained;
}

// `gained` carries both success and amount: lying down sets 0, getting up sets what the sleep
// brought, and empty means refused. A tp other than 1 gets the member up.
void changeBed(Player& player, const Value& request) {
    const auto member = findMember(player, request["role_id"]);
    const bool lies_down = request["tp"].integer() == 1;
    std::optional<long long> gained;
    if (member && lies_down && lieDown(player, *member, request)) gained = 0;
    if (member && !lies_down) gained = getUp(player, *member);
    player.send("update_dorm_info_resp", {{"ret", gained ? "1" : "-1"},
                                          {"tp", lies_down ? "1" : "-1"},
                                          {"add_exp", std::to_string(gained.value_or(0))}});
}

// By the cascades, beds go with their member and dormitories with their hospital. The member as
// key allows one bed each.
const Feature feature({
    .name = "dormitories",
    .tables = {"CREATE TABLE dormitory (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " number INTEGER NOT NULL, rooms INTEGER NOT NULL, PRIMARY KEY (player, number));"
               "CREATE TABLE bed (member INTEGER PRIMARY KEY REFERENCES member ON DELETE CASCADE,"
               " dormitory INTEGER NOT NULL, number INTEGER NOT NULL, since INTEGER NOT NULL)"},
    .handlers = {{"get_dorm_info", sendDormitories},
                 {"unlock_dorm", open},
                 {"unlock_dorm_room", addRoom},
                 {"update_dorm_info", changeBed}},
});

}  // namespace

// Asks by the member alone; `player` just gives the database, so whose member it is isn't checked
// here.
bool isInBed(const Player& player, std::int64_t member) {
    return player.database.has("SELECT 1 FROM bed WHERE member = ?", member);
}

}  // namespace server
