/*
 * Works out what a hospital has earned while its player was away. The number of patients follows
 * from the length of the absence and the level; they are spread over the kinds of that level and
 * go one by one through examination, treatment and a possible find. Money and experience are then
 * cut down to what the nights allow, while finds have their limits already. Earnings can be added
 * up, and written to a record and read back; the price for doubling is reckoned separately, from
 * the number of patients.
 */
#include "data/absence.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <utility>

#include "data/care_rules.h"
#include "data/day.h"
#include "data/items.h"
#include "data/rooms.h"
#include "engine/random.h"

namespace {

constexpr std::int64_t day = seconds_a_day;
// Nobody looks after anything: a third of it is left, and of each day no more than a night brings.
constexpr int share = 3;
constexpr std::int64_t night = 8 * 3600;
constexpr int best_gear = 5;

// One absence brings no more of a thing.
int mostOf(int item) {
    // What isn't gear may be found four times, gear of the best grade twice, other gear three
    // times.
    const auto* const gear = GearRow::get(item);
    return !gear ? 4 : gear->grade == best_gear ? 2 : 3;
}

// Each kind has its share of those who come, and the largest come first. The last may find nobody left.
std::vector<std::pair<int, int>> kindsDuring(const PatientFlowRow& flow, int patients) {
    constexpr std::size_t kinds = 20;
    std::vector<std::pair<int, int>> shares;
    // Shares are percentages, rounded up: 15 percent of 30 patients gives (450 + 99) / 100 = 5.
    // Together they can therefore exceed the number of patients, which earnedDuring() cuts off.
    for (std::size_t kind = 0; kind < kinds; ++kind)
        shares.emplace_back((flow.r[kind] * patients + 99) / 100, flow.p[kind]);
    // Stable, so that kinds with equal shares keep the order of the row and the same absence gives
    // the same result.
    std::ranges::stable_sort(shares, std::greater(), &std::pair<int, int>::first);
    return shares;
}

// One patient after the other goes through the hospital.
class Rounds {
 public:
    // The absence brings its own seed, so the order and number of draws below are part of the
    // result: an extra draw would change everything after it.
    Rounds(const Absence& absence, const UnattendedHospital& hospital, Earnings& earnings)
        : hospital_(hospital), earnings_(earnings), chance_(static_cast<std::uint64_t>(absence.luck)) {}

    void receive(const PatientRow& patient) {
        Earnings::Patients& alike = earnings_.diseases[patient.disease];
        // Only the first patient with a disease sets the kind; later ones of another kind are
        // counted under it.
        if (!alike.came++) alike.kind = patient.id;
        ++earnings_.came;
        // Settled before the rooms are visited, because visit() has to know whether the treatment
        // will be paid for.
        const bool cured = isCured(patient.disease);
        for (int step = 1; step <= treatment_step; ++step) visit(patient.disease, step, cured);
        if (cured) {
            ++alike.cured;
            ++earnings_.cured;
            earnings_.experience += hospital_.lesson;
            drop(patient.disease);
        } else {
            alike.died += DiseaseRow::get(patient.disease)->kills == 1;
        }
    }

 private:
    // The level of the best room for a step, if somebody can work in one.
    std::optional<int> roomFor(int disease, int step) const {
        const auto* const type = RoomTypeRow::get(getTargetRoom(disease, step));
        // A room type that employs nobody needs no profession; otherwise somebody of that
        // profession must be there, even if the room stands.
        if (!type || (type->employs && !hospital_.professions.contains(type->employs))) return {};
        const auto room = hospital_.rooms.find(type->id);
        return room == hospital_.rooms.end() ? std::nullopt : std::optional(room->second);
    }

    bool isCured(int disease) {
        // Rolled before the rate is looked up, so each patient uses one draw here even without a
        // rate. With a rate of 70, rolls from 1 to 70 cure, provided the treatment room can be
        // used.
        const int roll = chance_.between(1, 100);
        const auto rate = hospital_.cure_rates.find(disease);
        return rate != hospital_.cure_rates.end() && roll <= rate->second && roomFor(disease, treatment_step);
    }

    // Whoever isn't cured doesn't pay for the treatment.
    void visit(int disease, int step, bool cured) {
        static const EmployeeRow anybody{};
        const auto level = roomFor(disease, step);
        // A step without a usable room brings no money, but the patient still goes on to the next
        // one.
        if (!level) return;
        const int type = getTargetRoom(disease, step);
        if (step < treatment_step || cured)
            earnings_.money +=
                fee({.room_type = type, .room_level = *level, .disease = disease, .step = step}, {anybody},
                    cured);
    }

    void drop(int disease) {
        const int item = DiseaseRow::get(disease)->drop_item;
        // The chance counts in ten-thousandths and is cut to a third: 900 becomes 300, or 3
        // percent. A disease without an item uses no draw.
        if (!item || chance_.between(1, 10000) > dropChance(disease, false) / share) return;
        int& found = (GearRow::get(item) ? earnings_.gear : earnings_.things)[item];
        // Finds beyond the limit are lost, not exchanged for something else.
        found = std::min(found + 1, mostOf(item));
    }

    const UnattendedHospital& hospital_;
    Earnings& earnings_;
    engine::Random chance_;
};

}  // namespace

int patientsDuring(const Absence& absence) {
    const auto* const flow = PatientFlowRow::of(absence.level);
    if (!flow || absence.seconds <= 0) return 0;
    // An absence beyond the longest counts as exactly that long and adds a whole day's cap to what
    // was left.
    const bool second_day = absence.seconds > Absence::longest;
    const std::int64_t minutes = (second_day ? Absence::longest : std::min(absence.seconds, day)) / 60;
    const std::int64_t most = std::max(0, absence.left) + (second_day ? flow->cap : 0);
    // The cap is spread evenly over a day: with a cap of 240, eight hours are 480 * 240 / 1440 =
    // 80 patients, but only 50 if no more were left.
    return static_cast<int>(std::min(minutes * flow->cap / (day / 60), most));
}

int doublingPrice(int patients, int level) {
    constexpr int for_a_gem_twice = 15, dearest = 75;
    const auto* const flow = PatientFlowRow::of(level);
    const auto priceOf = [&](int some) {
        // Two for each begun fifteen, at most 75: 31 patients make three fifteens and cost 6.
        return std::min(2 * ((some + for_a_gem_twice - 1) / for_a_gem_twice), dearest);
    };
    if (!flow) return priceOf(patients);
    const int two_days = 2 * flow->cap;
    // The upper limit applies to each two days' worth separately. With a cap of 100, 450 patients
    // are twice 200 and 50 more: 2 * 28 + 8 = 64.
    return patients / two_days * priceOf(two_days) + priceOf(patients % two_days);
}

Earnings earnedDuring(const Absence& absence, const UnattendedHospital& hospital) {
    Earnings earnings;
    const int patients = patientsDuring(absence);
    if (!patients) return earnings;
    Rounds rounds(absence, hospital, earnings);
    for (const auto& [count, kind] : kindsDuring(*PatientFlowRow::of(absence.level), patients)) {
        const auto* const patient = PatientRow::get(kind);
        // receive() raises earnings.came through the reference held by rounds, so the loop stops
        // at the total. A kind without a row is passed over.
        for (int one = 0; patient && one < count && earnings.came < patients; ++one) rounds.receive(*patient);
    }
    Absence one_night = absence;
    one_night.seconds = night;
    const int nights = absence.seconds > Absence::longest ? 2 : 1;
    // Pay is limited to one night's patients, or two after a longer absence. If 200 came and a
    // night brings 80, then 3000 becomes 3000 * 80 / 200 / 3 = 400.
    const int paid = std::min(patients, nights * patientsDuring(one_night));
    // Multiplied before dividing, as whole numbers would turn 80 / 200 into 0. Finds aren't scaled
    // here, since drop() has already cut their chance.
    earnings.money = earnings.money * paid / patients / share;
    earnings.experience = earnings.experience * paid / patients / share;
    return earnings;
}

// Sums are not limited again: mostOf() holds for one absence, so two together may bring more of a
// thing.
void Earnings::add(const Earnings& earlier) {
    money += earlier.money;
    experience += earlier.experience;
    for (const auto& [disease, patients] : earlier.diseases) {
        Patients& alike = diseases[disease];
        // An earlier kind is taken over only for a disease that has no patients here yet; it must
        // be checked before came is raised.
        if (!alike.came) alike.kind = patients.kind;
        alike.came += patients.came;
        alike.cured += patients.cured;
        alike.died += patients.died;
    }
    for (const auto& [item, number] : earlier.gear) gear[item] += number;
    for (const auto& [item, number] : earlier.things) things[item] += number;
    came += earlier.came;
    cured += earlier.cured;
}

// Must keep the same keys as of(), which reads this table back. The disease is both key and field;
// of() uses the key.
Value Earnings::record() const {
    const auto counts = [](const std::map<int, int>& items) {
        Value table = Value::table();
        for (const auto& [item, number] : items) table.set(item, number);
        return table;
    };
    Value seen = Value::table();
    for (const auto& [disease, patients] : diseases)
        seen.set(disease, {{"disease", disease},
                           {"model", patients.kind},
                           {"num", patients.came},
                           {"cure", patients.cured},
                           {"dnum", patients.died}});
    return {{"money", money},        {"exp", experience},      {"cure_data", std::move(seen)},
            {"equip", counts(gear)}, {"card", counts(things)}, {"cure_num", cured},
            {"cure_total_num", came}};
}

Earnings Earnings::of(const Value& record) {
    const auto counts = [](const Value& table) {
        std::map<int, int> items;
        for (const auto& [item, number] : table) items[item.whole()] = number.whole();
        return items;
    };
    // came and cured are read as stored, not counted again from the diseases.
    Earnings earnings = {.money = record["money"].integer(),
                         .experience = record["exp"].integer(),
                         .diseases = {},
                         .gear = counts(record["equip"]),
                         .things = counts(record["card"]),
                         .came = record["cure_total_num"].whole(),
                         .cured = record["cure_num"].whole()};
    for (const auto& [disease, patients] : record["cure_data"])
        earnings.diseases[disease.whole()] = {patients["model"].whole(), patients["num"].whole(),
                                              patients["cure"].whole(), patients["dnum"].whole()};
    return earnings;
}
