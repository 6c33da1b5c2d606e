/*
 * Turns the counted deeds and the present state of a hospital into the figures that goals,
 * rankings and the disease list use. A measure enters through measured, which reads a counter for
 * a deed and picks a helper for a standing. The cure rates and the disease list share
 * patientsGone, the sum of all ways a stay can end. Most of this only reads, but the recent cure
 * rate keeps two earlier counts for each hospital and disease in older_patients and moves them on
 * when it is asked for, so measuring can write to the database.
 */
#include "server/records.h"

#include <algorithm>
#include <set>

#include "data/goals.h"
#include "data/patients.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/lands.h"
#include "server/research.h"
#include "server/rooms.h"
#include "server/staff.h"

namespace server {
namespace {

// How the stay of a patient ends.
constexpr Deed ends[] = {Deed::cured, Deed::died, Deed::left, Deed::sent_away};

void sendDiseases(Player& player, const Value&) {
    // A disease can turn up under several ends; the set lists it once, and in ascending order.
    std::set<int> diseases;
    for (const Deed end : ends) {
        for (const int disease : subjectsOf(player, end)) {
            // Those of a newer game have no name here.
            if (DiseaseRow::get(disease)) diseases.insert(disease);
        }
    }
    Value list = Value::table();
    for (const int disease : diseases) {
        const auto number = [&](Deed deed) { return std::to_string(times(player, deed, disease)); };
        // On the wire "income" is the number of patients who are gone, however their stay ended;
        // the fees go under "money".
        list.set(std::to_string(disease), {{"income", std::to_string(patientsGone(player, disease))},
                                           {"succ", number(Deed::cured)},
                                           {"dead", number(Deed::died)},
                                           {"money", number(Deed::fee_earned)}});
    }
    player.send("get_disease_count_resp", {{"rs", std::move(list)}});
}

std::int64_t employed(const Player& player, int profession) {
    if (profession == 0) return staffSize(player);
    constexpr Count professions[] = {Count::doctors, Count::nurses, Count::cleaners};
    // Clamping keeps the index within the array: a number above 3 counts the cleaners, a negative
    // one the doctors.
    return held(player, professions[std::clamp(profession, 1, 3) - 1]);
}

std::int64_t roomsBuilt(const Player& player, int type) {
    return std::ranges::count_if(roomsOf(player), [&](const Room& room) {
        // Type 0 matches every room. A room whose built time is still to come doesn't count yet.
        return (!type || room.type == type) && room.built <= player.now;
    });
}

// In hundredths of a percent.
std::int64_t cureRate(const Player& player, int disease) {
    // Multiplying before dividing keeps the fraction: 45 cured of 60 gives 450000 / 60 = 7500,
    // which is 75 percent. With nobody gone the rate is 0, and nothing is divided by zero.
    const auto all = patientsGone(player, disease);
    return all ? times(player, Deed::cured, disease) * 10000 / all : 0;
}

// Measures from the older of two stored counts, while the later one waits to take its place. Asked
// at 100, 150, 170 and 200 patients gone, it measures from 100, 100, 100 and 150, so the stretch
// doesn't shrink to nothing each time the counts move on. If it is asked seldom, the stretch can
// grow longer.
std::int64_t recentCureRate(const Player& player, int disease) {
    constexpr std::int64_t some = 50, enough = 20;
    const auto cured = times(player, Deed::cured, disease), gone = patientsGone(player, disease);
    struct Before {
        std::int64_t cured, gone, later_cured, later_gone;
    };
    const auto known = player.database.first<Before>(
        "SELECT cured, gone, later_cured, later_gone FROM older_patients WHERE player = ? AND disease = ?",
        player.id, disease);
    // The first time, both counts are those of now. Nobody has gone since, so the rate of all time
    // is returned, and the row is stored for later calls.
    Before before = known.value_or(Before{cured, gone, cured, gone});
    if (!known || gone - before.later_gone >= some) {
        before = {before.later_cured, before.later_gone, cured, gone};
        player.database.run("INSERT OR REPLACE INTO older_patients VALUES (?, ?, ?, ?, ?, ?)", player.id,
                            disease, before.cured, before.gone, cured, gone);
    }
    const auto latest = gone - before.gone;
    const auto ever = cureRate(player, disease);
    // Fewer than twenty patients say too little. Otherwise the better rate wins: with 50 of the
    // first 100 cured and then 45 of the next 50, all time gives 6333 and the latest 9000, so the
    // result is 9000.
    return latest < enough ? ever : std::max(ever, (cured - before.cured) * 10000 / latest);
}

// With its extra prestige. What nobody can see yet, or any more, impresses nobody.
std::int64_t scoreOf(const Player& player) {
    Reputation hospital = {.level = static_cast<int>(held(player, Count::level)),
                           .cured = held(player, Count::patients_cured),
                           .died = held(player, Count::patients_died),
                           .left = held(player, Count::patients_unserved),
                           .sent_away = held(player, Count::patients_sent_away)};
    for (const Room& room : roomsOf(player)) {
        if (room.stands(player.now)) hospital.room_levels.push_back(room.level);
    }
    // The condition adds 1 or 0, so a statue in storage is worth nothing.
    for (const Device& device : devicesOf(player))
        hospital.statues += !device.stored && device.type == statue_device;
    for (const Member& member : staffOf(player)) hospital.staff.push_back({member.kind, member.star});
    return hospitalScore(hospital) + held(player, Count::honour);
}

std::int64_t allStars(const Player& player) {
    std::int64_t stars = 0;
    // Each challenge adds its best result once, however often it was won.
    for (const int stage : subjectsOf(player, Deed::stage_won)) stars += starsOf(player, stage);
    return stars;
}

// The primary key allows one row for each hospital and disease; that is what makes INSERT OR
// REPLACE overwrite the old counts.
const Feature figures({
    .name = "figures",
    // How many had been cured and were gone, and the same at least fifty patients later: those with a
    // disease, or all under 0.
    .tables = {"CREATE TABLE older_patients (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " disease INTEGER NOT NULL, cured INTEGER NOT NULL, gone INTEGER NOT NULL,"
               " later_cured INTEGER NOT NULL, later_gone INTEGER NOT NULL, PRIMARY KEY (player, disease))"
               " WITHOUT ROWID"},
    .handlers = {{"get_disease_count", sendDiseases}},
});

}  // namespace

// Counts which of the three deeds have happened at least once, so repeated wins add nothing. Three
// stars come out only if the two lesser deeds are counted for that stage as well.
int starsOf(const Player& player, int stage) {
    constexpr Deed stars[] = {Deed::stage_won, Deed::stage_won_with_two_stars,
                              Deed::stage_won_with_three_stars};
    return static_cast<int>(
        std::ranges::count_if(stars, [&](Deed deed) { return times(player, deed, stage) > 0; }));
}

std::int64_t patientsGone(const Player& player, int disease) {
    std::int64_t all = 0;
    for (const Deed end : ends) all += times(player, end, disease);
    return all;
}

// The meaning of what depends on the measure: a subject, disease, profession, room type or stage.
// Level, money, score, lands and three-star wins ignore it.
std::int64_t measured(const Player& player, Measure measure, int what) {
    if (const auto* const deed = std::get_if<Deed>(&measure)) return times(player, *deed, what);
    switch (std::get<Standing>(measure)) {
        case Standing::level:
            return held(player, Count::level);
        case Standing::money:
            return held(player, Count::money);
        case Standing::score:
            return scoreOf(player);
        case Standing::staff:
            return employed(player, what);
        case Standing::rooms:
            return roomsBuilt(player, what);
        case Standing::lands:
            return landsOpened(player);
        case Standing::research:
            return levelsResearched(player, what);
        case Standing::cures:
            return times(player, Deed::cured, what);
        case Standing::cure_rate:
            return cureRate(player, what);
        case Standing::recent_cure_rate:
            return recentCureRate(player, what);
        case Standing::stage_stars:
            return what ? starsOf(player, what) : allStars(player);
        case Standing::three_star_wins:
            return times(player, Deed::stage_won_with_three_stars);
    }
    return 0;
}

// A deed's total so far is the base to subtract: with 120 before the task and 150 now, 30 count. A
// standing has the base 0, so all of it counts.
std::int64_t measuredBefore(const Player& player, Measure measure, int what) {
    return std::holds_alternative<Deed>(measure) ? measured(player, measure, what) : 0;
}

}  // namespace server
