#include "server/records.h"

#include <set>

#include "data/goals.h"
#include "data/patients.h"
#include "server/deeds.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/rooms.h"
#include "server/staff.h"

namespace server {
namespace {

// How the stay of a patient ends.
constexpr Deed ends[] = {Deed::cured, Deed::died, Deed::left, Deed::sent_away};

void sendDiseases(Player& player, const Value&) {
    std::set<int> diseases;
    for (const Deed end : ends) {
        for (const int disease : subjectsOf(player, end)) diseases.insert(disease);
    }
    Value list = Value::table();
    for (const int disease : diseases) {
        const auto number = [&](Deed deed) { return std::to_string(times(player, deed, disease)); };
        list.set(std::to_string(disease), {{"income", std::to_string(patientsGone(player, disease))},
                                           {"succ", number(Deed::cured)},
                                           {"dead", number(Deed::died)},
                                           {"money", number(Deed::fee_earned)}});
    }
    player.send("get_disease_count_resp", {{"rs", std::move(list)}});
}

// The server works the score out for itself.
void hearScore(Player& player, const Value&) {
    player.send("set_leardboard_resp");
}

const Feature figures({
    .name = "figures",
    .handlers = {{"get_disease_count", sendDiseases}, {"upload_hospital_score", hearScore}},
});

}  // namespace

std::int64_t patientsGone(const Player& player, int disease) {
    std::int64_t all = 0;
    for (const Deed end : ends) all += times(player, end, disease);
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
    for (const Device& device : devicesOf(player)) hospital.statues += device.type == statue_device;
    for (const Member& member : staffOf(player)) hospital.staff.push_back({member.kind, member.star});
    return hospitalScore(hospital) + held(player, Count::honour);
}

}  // namespace server
