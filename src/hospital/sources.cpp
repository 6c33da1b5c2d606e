#include "hospital/sources.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <map>
#include <set>
#include <vector>

#include "data/care_rules.h"
#include "data/crowd.h"
#include "data/patients.h"
#include "data/stages.h"
#include "framework/log.h"
#include "hospital/affixes.h"
#include "hospital/arrivals.h"
#include "hospital/care.h"
#include "hospital/planner.h"

namespace hospital {

namespace {

const PatientFlowRow* flowOf(const Hospital& hospital) {
    return PatientFlowRow::of(hospital.conditions.level);
}

// Another player's has only those patients who are named.
bool isAlive(const Hospital& hospital) {
    const Conditions& now = hospital.conditions;
    return !now.editing && (now.own || !now.home_patients.empty());
}

bool hasMoreToday(const Hospital& hospital) {
    const Conditions& now = hospital.conditions;
    return isAlive(hospital) && now.isOpen() && now.quota > 0;
}

bool mayComeToday(const Hospital& hospital) {
    return !hospital.conditions.isTakenUp() && hasMoreToday(hospital) && !isFull(hospital);
}

int crowdOf(const Hospital& hospital) {
    return crowdAt(hospital.conditions.level, hospital.conditions.flow);
}

int rollOf(Hospital& hospital) {
    return hospital.chance.between(1, 100);
}

int drawnKind(Hospital& hospital) {
    const Conditions& now = hospital.conditions;
    const auto kinds = now.home_patients.empty()
                           ? arrivingKinds(now.level, initPatient(now.level), rollOf(hospital))
                           : now.home_patients;
    if (kinds.empty()) {
        logError("配表有问题，请检查quee表概率配置...");
        return 0;
    }
    return hospital.chance.oneOf(kinds);
}

// The rooms that a disease leads through from this step on.
std::vector<int> roomsFrom(int step, int disease) {
    std::vector<int> types;
    for (; step <= treatment_step; ++step) {
        if (const int type = getTargetRoom(disease, step)) types.push_back(type);
    }
    return types;
}

// How many of those in the house have yet to go to each type of room, for each place there.
std::map<int, double> roomsWanted(const Hospital& hospital) {
    std::map<int, double> wanted, places;
    for (const Person& person : hospital.people) {
        if (!person.isPatient() || person.isGoing()) continue;
        const Patient& patient = hospital.patient(person.id);
        for (const int type : roomsFrom(patient.p1, patient.m)) ++wanted[type];
    }
    for (const Room& room : hospital.rooms) {
        if (room.isAvailable()) places[room.type] += static_cast<double>(room.room_pos.size());
    }
    for (auto& [type, patients] : wanted) patients /= std::max(1., places[type]);
    return wanted;
}

// A large house is full when a few of its rooms are, since whoever stands in line there takes a place from
// patients for all others. So of some who could come, the one does whose rooms have the least to do.
// Rooms that aren't there have none: as many ask for them as ever, until enough of them wait.
int ordinaryKind(Hospital& hospital) {
    constexpr int large = 10, some = 4;
    const int kind = drawnKind(hospital);
    if (!kind || hospital.conditions.level < large) return kind;
    std::vector<int> kinds;
    if (isTreatedHere(hospital, kind)) {
        kinds.push_back(kind);
    } else if (!hasEnoughLike(hospital, kind)) {
        return kind;
    }
    for (int others = 1; others < some; ++others) {
        const int other = drawnKind(hospital);
        if (isTreatedHere(hospital, other)) kinds.push_back(other);
    }
    if (kinds.empty()) return kind;
    std::map<int, double> wanted = roomsWanted(hospital);
    return *std::ranges::min_element(kinds, {}, [&](int one) {
        const auto* const row = PatientRow::get(one);
        const std::vector<int> types = roomsFrom(1, row ? row->disease : 0);
        double all = 0;
        for (const int type : types) all += wanted[type];
        return types.empty() ? std::numeric_limits<double>::max() : all / static_cast<double>(types.size());
    });
}

// --- Whom each source sends, and how often. No kind: nobody, this time.

Newcomer ordinaryPatient(Hospital& hospital, const Source&) {
    const int kind = mayComeToday(hospital) ? ordinaryKind(hospital) : 0;
    if (kind) offerAffixes(hospital, kind);
    return {.model = kind};
}

Newcomer oneOfEmergency(Hospital& hospital, const Source& source) {
    // A closed hospital turns even these away.
    return {.model = hospital.conditions.flow < 0 ? 0 : source.kind};
}

Newcomer oneOfBatch(Hospital&, const Source& source) {
    return {.model = source.kind,
            .m = source.m ? std::optional(source.m) : std::nullopt,
            .affixes = source.affixes};
}

Newcomer stagePatient(Hospital& hospital, const Source& source) {
    const auto* const stage = StageRow::get(hospital.conditions.stage);
    if (!stage || source.sent >= stage->patientsAt(hospital.conditions.level)) return {};
    Newcomer patient{.model = stage->patientFor(rollOf(hospital))};
    if (hardshipsIn(stage->id).have_traits) patient.affixes = drawAffixes(hospital.chance);
    return patient;
}

Newcomer tournamentPatient(Hospital& hospital, const Source&) {
    constexpr int slots = 20;
    if (!hospital.conditions.tournament) return {};
    return {.model = drawKind(hospital.conditions.level, slots, rollOf(hospital))};
}

int frequencyOfDay(const Hospital& hospital, const Source&) {
    const auto* const queue = flowOf(hospital);
    return queue ? queue->frequency : 1;
}

int frequencyOfBatch(const Hospital& hospital, const Source& source) {
    return source.frequency ? source.frequency : frequencyOfDay(hospital, source);
}

int frequencyOfStage(const Hospital& hospital, const Source&) {
    const auto* const stage = StageRow::get(hospital.conditions.stage);
    return stage ? stage->frequency : 1;
}

struct Rule {
    Event event;
    int first_period;  // until the first has come
    Newcomer (*next)(Hospital&, const Source&);
    int (*frequency)(const Hospital&, const Source&);  // null: always the same
};
// In the order of Hospital::Arrivals.
constexpr std::array<Rule, Hospital::sources> rules = {{
    {Event::normal, 1, ordinaryPatient, frequencyOfDay},
    {Event::emergency, 1, oneOfEmergency, frequencyOfBatch},
    {Event::stage, 3, stagePatient, frequencyOfStage},
    {Event::union_quest, 3, oneOfBatch, frequencyOfBatch},
    {Event::tournament, 1, tournamentPatient, nullptr},
}};

Step periodOf(const Hospital& hospital, const Rule& rule, const Source& source) {
    const Conditions& now = hospital.conditions;
    Rate rate = now.rate(perk::time_between_patients);
    if (rule.event == Event::normal) rate = rate * Rate(static_cast<int>(std::lround(now.flow * 100)));
    return seconds(arrivalPeriod(rule.frequency(hospital, source), rate));
}

// Who has come, if anybody has.
Id send(Hospital& hospital, const Rule& rule, Source& source) {
    if (!isAlive(hospital) || (source.most && source.sent >= source.most)) return {};
    Newcomer patient = rule.next(hospital, source);
    if (!patient.model) return {};
    patient.event = rule.event;
    if (rule.frequency) source.period = periodOf(hospital, rule, source);
    const Id id = addPatient(hospital, patient);
    if (id) ++source.sent;
    return id;
}

// Those who made way for a contest are the first to come when it is over, one after the other. Whoever was
// taken in from the union comes back in any case: they count for no day, and were here before the gate
// closed.
bool letInAgain(Hospital& hospital) {
    if (!isAlive(hospital) || hospital.conditions.isTakenUp()) return false;
    const bool may_all_come = mayComeToday(hospital);
    const auto next = std::ranges::find_if(hospital.sent_home, [&](const SentHome& guest) {
        return may_all_come || guest.as_it_was.event == Event::transferred;
    });
    if (next == hospital.sent_home.end()) return false;
    comeAgain(hospital, *next);
    hospital.sent_home.erase(next);
    return true;
}

// To one of the rooms that it may need after some minutes. Where there is none, it has just come.
void moveAhead(Hospital& hospital, Id id, int rooms_behind) {
    Patient& patient = hospital.patient(id);
    const Patient just_come = patient;
    patient.was_at_desk = rooms_behind > 0;
    if (rooms_behind > 1) {
        patient.p1 = treatment_step;
        patient.rate = neededCure(hospital, id);
    }
    const std::vector<Id> rooms = getRoomsForPatient(hospital, id);
    if (rooms.empty()) {
        patient = just_come;
    } else {
        comeBack(hospital, id, hospital.chance.oneOf(rooms));
    }
}

// The last of those who would be here comes by itself. Those of a stage have had care on another device; all
// others have waited for the player, and nobody is nearly cured for that.
void letInMissing(Hospital& hospital, const Rule& rule, Source& source, Step running) {
    constexpr Step in_a_room = seconds(4 * 60);
    const Step most_rooms = rule.event == Event::stage ? 2 : 1;
    const Step period = periodOf(hospital, rule, source);
    for (Step stay = running - source.sent * period; stay > period; stay -= period) {
        const Id id = send(hospital, rule, source);
        if (!id) return;
        moveAhead(hospital, id, static_cast<int>(std::min(stay / in_a_room, most_rooms)));
    }
}

}  // namespace

bool isFull(const Hospital& hospital) {
    const auto* const flow = flowOf(hospital);
    const int here = hospital.patientCount();
    int urgent = 0;
    for (const Person& person : hospital.people)
        urgent +=
            person.isPatient() && !person.isGoing() && hospital.patient(person.id).event == Event::emergency;
    return !flow || here >= flow->max || here - urgent >= crowdOf(hospital);
}

bool hasEnoughLike(const Hospital& hospital, int kind) {
    constexpr int enough = 8;
    const auto* const row = PatientRow::get(kind);
    int ill = 0;
    for (const Person& person : hospital.people)
        ill +=
            row && person.isPatient() && !person.isGoing() && hospital.patient(person.id).m == row->disease;
    return ill >= enough;
}

bool isTreatedHere(const Hospital& hospital, int kind) {
    const auto* const row = PatientRow::get(kind);
    const int disease = row ? row->disease : 0;
    const std::vector<int> types = roomsFrom(1, disease);
    std::set<int> there;
    for (const Room& room : hospital.rooms) there.insert(room.type);
    return std::ranges::all_of(types, [&](int type) {
        return there.contains(type) && !isDiseaseLocked(type, disease, hospital.conditions.researchOf(type));
    });
}

void openArrivals(Hospital& hospital, Hospital::Arrivals which, const Batch& batch) {
    const Step period = seconds(rules[which].first_period);
    hospital.arrivals[which] = {.open = true,
                                .period = period,
                                .next = hospital.now + period,
                                .sent = std::max(0, batch.sent),
                                .most = batch.most,
                                .kind = batch.kind,
                                .m = batch.m,
                                .frequency = batch.frequency,
                                .affixes = batch.affixes};
    if (batch.running) letInMissing(hospital, rules[which], hospital.arrivals[which], seconds(batch.running));
}

void closeArrivals(Hospital& hospital, Hospital::Arrivals source) {
    hospital.arrivals[source] = {};
}

void letIn(Hospital& hospital) {
    for (std::size_t which = 0; which < rules.size(); ++which) {
        Source& source = hospital.arrivals[which];
        if (!source.open || hospital.now < source.next) continue;
        if (which == Hospital::normal && letInAgain(hospital)) {
            source.next = hospital.now + seconds(1);
            continue;
        }
        send(hospital, rules[which], source);
        source.next = hospital.now + source.period;
    }
}

void letInEarlier(Hospital& hospital) {
    constexpr int minutes = 5;
    const Step period = periodOf(hospital, rules[Hospital::normal], hospital.arrivals[Hospital::normal]);
    // Those of a contest take nobody's place: either they are about to go, or the others make way for them.
    int here = 0;
    for (Step ago = period; ago < seconds(minutes * 60) && hasMoreToday(hospital) && here < crowdOf(hospital);
         ago += period) {
        const int kind = ordinaryKind(hospital);
        const auto* const patient = PatientRow::get(kind);
        // Somebody with a disease that nobody has seen yet comes in by the door.
        if (!patient || !std::ranges::count(hospital.diseases_met, patient->disease)) continue;
        const Id id = addPatient(hospital, {.model = kind});
        moveAhead(hospital, id, hospital.chance.between(0, 2));
        ++here;
    }
}

void letInFirstOfDay(Hospital& hospital) {
    constexpr int slots = 25;
    if (!mayComeToday(hospital)) return;
    const int kind = drawKind(hospital.conditions.level, slots, rollOf(hospital));
    if (kind) addPatient(hospital, {.model = kind});
}

}  // namespace hospital
