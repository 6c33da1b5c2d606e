/*
 * Works out needs, moods, and resting, cleaning and walking times from table rows that are looked
 * up by number. Every round, applySurroundings turns the state of the hospital into changes of
 * mood, warmth and drink, and books each loss of mood under a complaint; leaveReason reads those
 * sums when a patient goes. Rests, intensive care and seats share one calculation, what is missing
 * against the gain per interval. Where a row of bands or life values doesn't exist, an empty one
 * stands in, so the rules need no check of their own.
 */
#include "data/life_rules.h"

#include <algorithm>

#include "data/characters.h"
#include "data/devices.h"

namespace {

// Rows of the surroundings.
constexpr int litter_row = 9000, plants_row = 9001, droppings_row = 9002, cold_row = 9003, thirst_row = 9004,
              heating_row = 9005;
// A row of LifeValueRow, unlike the ones above.
constexpr int cleaning_row = 9113;

// Diseases and kinds with rules of their own.
constexpr int touchy = 208008, lovesick = 200001, slow_on_their_feet = 201009;
constexpr int parched_kind = 307300, parched_drift = -5;

constexpr int toilet_status = 805, hurried_toilet = 160;
// In sixtieths of a second a tile: 0.4 seconds as a rule, and never less than 0.15.
constexpr int usual_step = 24, shortest_step = 9;

const SurroundingsRow& bands(int row) {
    static const SurroundingsRow none{};
    const auto* found = SurroundingsRow::get(row);
    return found ? *found : none;
}

const LifeValueRow& values(int row) {
    static const LifeValueRow none{};
    const auto* found = LifeValueRow::get(row);
    return found ? *found : none;
}

// For plants and heaters, whose bands leave no gap: the highest one that is reached. A stage moves all but
// the first.
int changeAt(int row, int value, int stage) {
    // Only the lower ends are looked at, from the top down. With a stage of 10, a band that begins
    // at 50 is reached at 60; whatever reaches none of the upper three falls into the first.
    const SurroundingsRow& band = bands(row);
    for (std::size_t i = 3; i > 0; --i) {
        if (value >= band.min_data[i] + stage) return band.data_add_num[i];
    }
    return band.data_add_num[0];
}

// A stage forgives some droppings: the first band grows, the others move.
int changeByDroppings(int count, int stage) {
    const SurroundingsRow& band = bands(droppings_row);
    // With a stage of 2, a first band from 0 to 4 holds up to 6, and a second from 5 to 9 becomes
    // 7 to 11, so no count falls between them.
    for (std::size_t i = 0; i < 3; ++i) {
        if (count >= band.min_data[i] + (i ? stage : 0) && count <= band.max_data[i] + stage)
            return band.data_add_num[i];
    }
    return 0;
}

// Points for a hundred patients. An empty hospital has plenty of whatever it has.
int density(int points, int patients, int row) {
    // 30 points for 40 patients make 75. The product is taken in 64 bits, since a hundredfold of
    // the points might not fit an int.
    if (patients > 0) return static_cast<int>(100LL * points / patients);
    return points > 0 ? bands(row).max_data[3] : 0;
}

// Rounds down: 50 missing at 4 every 10 seconds take 125 seconds. A need that is already full
// takes none, and neither does one that gains nothing, which also keeps the division from zero.
int secondsToGain(int missing, int gain, int every) {
    return gain > 0 ? std::max(0, missing) * every / gain : 0;
}

// What grows with the hospital: tenths of the first pause and of the later ones.
struct ToiletBand {
    int from_level;
    int first, later;
};
// From the highest level down, because the first band that is reached is taken: level 40 gets 13
// and 17. The last has to begin at 0, so that the search always finds one.
constexpr ToiletBand toilet_bands[] = {{86, 15, 19}, {56, 14, 18}, {35, 13, 17},
                                       {26, 12, 15}, {15, 11, 13}, {0, 10, 10}};

const ToiletBand& toiletBand(int hospital_level) {
    return *std::ranges::find_if(
        toilet_bands, [&](const ToiletBand& band) { return std::max(0, hospital_level) >= band.from_level; });
}

int usualToiletPause() {
    const auto* status = StatusRow::get(toilet_status);
    return status ? status->min_data : 0;
}

}  // namespace

void applySurroundings(Needs& needs, Complaints& complaints, const Temper& temper,
                       const Surroundings& around) {
    // Some patients take everything twice as hard.
    const int times = temper.disease == touchy ? 2 : 1;
    // Only losses are doubled and booked as a complaint: -3 takes 6 from a touchy patient's mood
    // and adds 6 to the complaint, while +3 stays 3 and soothes no complaint.
    const auto suffer = [&](int change, int& complaint) {
        if (change < 0) {
            change *= times;
            complaint -= change;
        }
        needs.mood += change;
    };

    needs.mood += temper.cheer - temper.irritation;
    complaints.irritation += temper.irritation;
    suffer(changeAt(plants_row, density(around.plants, around.patients, plants_row), around.stage_plants),
           complaints.plants);
    needs.warmth +=
        changeAt(heating_row, density(around.heating, around.patients, heating_row), around.stage_heating);
    suffer(bandOf(litter_row, around.litter), complaints.litter);
    suffer(changeByDroppings(around.droppings, around.stage_droppings), complaints.litter);

    const auto& drift = changesBy(Cause::waiting);
    const int thirst = temper.kind == parched_kind ? parched_drift : drift[1];
    // A step that would go below zero is left out altogether: with 3 left and a drift of -5, the 3
    // remain.
    if (needs.drink + thirst >= 0) needs.drink += thirst;
    if (temper.is_cared) needs.mood = std::min(100, needs.mood + 3);
    int& boredom = temper.is_treated ? complaints.treatment : complaints.waiting;
    // Here too the whole step is left out when the mood wouldn't last for it, and the comfort with
    // it. The check takes the drift undoubled, so a touchy patient can still fall below zero until
    // the clamp at the end.
    if (needs.mood + drift[0] >= 0) {
        suffer(drift[0], boredom);
        needs.mood += temper.comfort;
    }

    // Nobody gets colder than cold: it would no longer count.
    needs.warmth = std::clamp(needs.warmth, 0, 100);
    suffer(bandOf(cold_row, needs.warmth), complaints.cold);
    suffer(bandOf(thirst_row, needs.drink), complaints.thirst);
    if (temper.disease == lovesick) suffer(-1, boredom);
    needs.mood = std::clamp(needs.mood, 0, 100);
    needs.drink = std::clamp(needs.drink, 0, 100);
}

ComfortGrade gradeOf(Comforts what, int points, int patients) {
    const int row = static_cast<int>(what);
    const auto& least = bands(row).min_data;
    const int value = density(points, patients, row);
    // Goes down from the top until the lower end of a grade is reached, and stops at 1 whatever
    // the value.
    std::size_t grade = 4;
    while (grade > 1 && value < least[grade - 1]) --grade;
    if (grade == 4) return {4, 0, 1};
    // Turns the density of the next grade back into points, rounded up: 50 per hundred for 31
    // patients need 16, as 15 would only make 48. An empty hospital needs at least one point.
    const int needed = std::max(1, (least[grade] * patients + 99) / 100);
    const float within =
        static_cast<float>(value - least[grade - 1]) / static_cast<float>(least[grade] - least[grade - 1]);
    // Each of the three steps between grades is a third of the way: halfway from grade 2 to 3 is
    // 0.5.
    return {static_cast<int>(grade), needed - points, (static_cast<float>(grade - 1) + within) / 3};
}

int bandOf(int row, int value) {
    const SurroundingsRow& band = bands(row);
    for (std::size_t i = 0; i < band.min_data.size(); ++i) {
        if (value >= band.min_data[i] && value <= band.max_data[i]) return band.data_add_num[i];
    }
    return 0;
}

LeaveReason leaveReason(const Complaints& complaints) {
    // The order decides, not the size: litter at 36 wins over thirst at 90. A complaint has to
    // exceed its limit, so 35 isn't enough.
    if (complaints.litter > 35) return LeaveReason::litter;
    if (complaints.plants > 25) return LeaveReason::plants;
    if (complaints.thirst > 13) return LeaveReason::thirst;
    if (complaints.cold > 13) return LeaveReason::cold;
    // Nothing was bad: what took most.
    if (complaints.irritation > std::max(complaints.waiting, complaints.treatment))
        return LeaveReason::irritation;
    // On a tie, waiting is blamed.
    return complaints.treatment > complaints.waiting ? LeaveReason::treatment : LeaveReason::waiting;
}

const std::array<int, 4>& changesBy(Cause cause) {
    return values(static_cast<int>(cause)).data_add_num;
}

int restTime(Stamina now, Stamina full, int room_level) {
    const auto* room = RoomLevelRow::of(rest_room, room_level);
    if (!room) return 0;
    // Both fill up side by side, so the slower one counts: 60 energy at 5 and 40 morale at 2 every
    // ten seconds take 120 and 200 seconds, hence 200.
    return std::max(secondsToGain(full.energy - now.energy, room->energy_staff, 10),
                    secondsToGain(full.morale - now.morale, room->mood_staff, 10));
}

int icuTime(const Needs& needs, int room_level) {
    const auto* room = RoomLevelRow::of(care_room, room_level);
    if (!room) return 0;
    return std::max({secondsToGain(100 - needs.mood, room->patient_mood, 10),
                     secondsToGain(100 - needs.warmth, room->patient_warm, 10),
                     secondsToGain(100 - needs.drink, room->patient_water, 10)});
}

int sitTime(int mood) {
    const LifeValueRow& seat = values(static_cast<int>(Cause::sitting));
    return secondsToGain(100 - mood, seat.data_add_num[0], seat.time);
}

int cleaningTime(const StaffMember& cleaner, int from_equipment) {
    if (cleaner.kind.special() == StaffSkill::one_second) return 1;
    const int usual = values(cleaning_row).data_add_num[0];
    // Speed counts in ten-thousandths of the usual time: 2500 turn 20 seconds into 15.
    const int time = usual - usual * (workSpeed(cleaner).total() + from_equipment) / 10000;
    return time < 0 ? 1 : time;
}

int firstToiletPause(int hospital_level, bool in_hurried_stage) {
    // The hurry replaces the usual pause, but the hospital's level still stretches it: 160 at
    // level 40 become 208.
    return (in_hurried_stage ? hurried_toilet : usualToiletPause()) * toiletBand(hospital_level).first / 10;
}

int toiletPause(int hospital_level) {
    return usualToiletPause() * toiletBand(hospital_level).later / 10;
}

int stepTime(const Pace& pace) {
    // Exactly 100 means no pace of one's own. Any other value replaces the hospital's rate instead
    // of being multiplied with it, while disease and activity work on either.
    Rate rate = pace.own == 100 ? pace.hospital : Rate(pace.own);
    if (pace.disease == slow_on_their_feet) rate = rate * Rate(160);
    if (pace.saved > 0 && pace.saved < 100) rate = rate * Rate(100 - pace.saved);
    // The limit comes last, after all rates: at 30 percent, 24 would drop below 8, and 9 is
    // returned.
    return std::max(shortest_step, static_cast<int>(rate.up(usual_step)));
}
