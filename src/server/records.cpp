#include "server/records.h"

#include "data/goals.h"
#include "data/patients.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/rooms.h"
#include "server/staff.h"

namespace server {
namespace {

constexpr int statue = 436;

void sendDiseases(Player& player, const Value&) {
    Value list = Value::table();
    for (const int disease :
         player.database.all<int>("SELECT DISTINCT what FROM deed WHERE player = ? AND deed IN (?, ?, ?, ?)"
                                  " AND what > 0",
                                  player.id, Deed::cured, Deed::died, Deed::left, Deed::sent_away)) {
        const auto number = [&](Deed deed) { return std::to_string(times(player, deed, disease)); };
        list.set(std::to_string(disease), {{"income", std::to_string(patientsGone(player, disease))},
                                           {"succ", number(Deed::cured)},
                                           {"dead", number(Deed::died)},
                                           {"money", number(Deed::fee_earned)}});
    }
    player.send("get_disease_count_resp", {{"rs", std::move(list)}});
}

// --- Who came and went. The window has room for the latest of them.

constexpr int longest_history = 100;

void remember(const Player& player, Deed deed, std::int64_t, int kind) {
    const char* const event = deed == Deed::hired       ? "recuilt"
                              : deed == Deed::dismissed ? "fire"
                              : deed == Deed::quit      ? "exit"
                                                        : nullptr;
    if (!event) return;
    player.database.run("INSERT INTO staff_history (player, kind, event, time) VALUES (?, ?, ?, ?)",
                        player.id, kind, event, player.now);
    player.database.run(
        "DELETE FROM staff_history WHERE player = ?1 AND id <="
        " (SELECT id FROM staff_history WHERE player = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2)",
        player.id, longest_history);
}

void sendHistory(Player& player, const Value&) {
    struct Entry {
        int kind;
        std::string event;
        std::int64_t time;
    };
    std::vector<Value> list;
    for (const auto& [kind, event, time] : player.database.all<Entry>(
             "SELECT kind, event, time FROM staff_history WHERE player = ? ORDER BY id", player.id))
        list.emplace_back(serialize({{"id", kind}, {"name", event}, {"time", time}}));
    player.send("get_member_count_resp", {{"rs", Value::list(std::move(list))}});
}

// The server works the score out for itself.
void hearScore(Player& player, const Value&) {
    player.send("set_leardboard_resp");
}

const Feature records({
    .name = "records",
    .tables = {"CREATE TABLE staff_history (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, kind INTEGER NOT NULL,"
               " event TEXT NOT NULL, time INTEGER NOT NULL);"
               "CREATE INDEX staff_history_player ON staff_history (player, id)"},
    .handlers = {{"get_disease_count", sendDiseases},
                 {"get_member_count", sendHistory},
                 {"upload_hospital_score", hearScore}},
    .hears = remember,
});

}  // namespace

std::int64_t patientsGone(const Player& player, int disease) {
    std::int64_t all = 0;
    for (const Deed end : {Deed::cured, Deed::died, Deed::left, Deed::sent_away})
        all += times(player, end, disease);
    return all;
}

int cureRate(const Player& player, int disease) {
    const auto all = patientsGone(player, disease);
    return all ? static_cast<int>(times(player, Deed::cured, disease) * 10000 / all) : 0;
}

std::int64_t scoreOf(const Player& player) {
    Reputation hospital = {.level = static_cast<int>(held(player, Count::level)),
                           .cured = held(player, Count::patients_cured),
                           .died = held(player, Count::patients_died),
                           .left = held(player, Count::patients_unserved),
                           .sent_away = held(player, Count::patients_sent_away)};
    for (const Room& room : roomsOf(player)) hospital.room_levels.push_back(room.level);
    for (const Device& device : devicesOf(player)) hospital.statues += device.type == statue;
    for (const Member& member : staffOf(player)) hospital.staff.push_back({member.kind, member.star});
    return hospitalScore(hospital) + held(player, Count::honour);
}

}  // namespace server
