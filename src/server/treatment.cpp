#include "server/treatment.h"

#include <algorithm>
#include <map>
#include <string>

#include "data/care_rules.h"
#include "data/crowd.h"
#include "data/purposes.h"
#include "data/staff_rules.h"
#include "data/workplaces.h"
#include "framework/serialize.h"
#include "net/report_number.h"
#include "server/boosts.h"
#include "server/contests.h"
#include "server/control.h"
#include "server/deeds.h"
#include "server/dormitories.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/pace.h"
#include "server/patient_gifts.h"
#include "server/quota.h"
#include "server/research.h"
#include "server/rooms.h"
#include "server/skills.h"
#include "server/staff.h"
#include "server/union.h"

namespace server {
namespace {

// --- How often can be paid. Each room, and whoever works in it, has a clock that moves on by the time that a
// step takes, and never runs ahead of the server's. It may lag behind: reports can wait for a connection.

// Whole seconds on both sides, and a game that is a little ahead.
constexpr double ahead = 2;
// Game and server may reckon the first step of somebody new a little differently.
constexpr int head_start = 20;
// One of the staff treats all who wait in line along with the patient: a line seldom has more.
constexpr int patients_at_once = 7;

bool takeFreeStep(const Player& player) {
    return player.database.run("UPDATE free_step SET number = number - 1 WHERE player = ? AND number > 0",
                               player.id) > 0;
}

// --- What a report tells, as far as it can be true.

struct Step {
    Room room;
    Member member;
    CareStep care;
};

int kindWith(const Player& player, int disease, const Value& kind) {
    const auto* const patient = rowIn<PatientRow>(kind);
    const bool may_come = patient && patient->unlock_level <= held(player, Count::level);
    return may_come && patient->disease == disease ? patient->id : 0;
}

// Of the profession that the room needs, and neither asleep nor learning something.
bool worksIn(const Player& player, const Member& member, const Room& room) {
    const int profession = kindOf(member).tp;
    return member.room == room.id && RoomTypeRow::get(room.type)->employs == profession &&
           !isInBed(player, member.id) && !courseOf(player, member.id);
}

std::optional<Step> stepIn(const Player& player, const Value& room_id, const Value& member_id,
                           const Value& disease_id) {
    const auto room = findRoom(player, room_id);
    const auto member = findMember(player, member_id);
    const auto* const disease = rowIn<DiseaseRow>(disease_id);
    if (!room || room->stored || std::max(room->built, room->upgraded) > player.now + 1 || !member ||
        !worksIn(player, *member, *room) || !disease || !comes(player, disease->id))
        return std::nullopt;
    return Step{*room, *member, {.room_type = room->type, .room_level = room->level, .disease = disease->id}};
}

// The first diagnosis that leads to the room, or 0.
int diagnosisIn(const CareStep& care) {
    for (int step = 1; step < treatment_step; ++step) {
        if (getTargetRoom(care.disease, step) == care.room_type) return step;
    }
    return 0;
}

Reason reasonFor(const Step& step) {
    if (isReception(step.room.type)) return Reason::reception_visit;
    return kindOf(step.member).tp == 1 ? Reason::doctor_visit : Reason::nurse_visit;
}

double timeOf(const Player& player, const Step& step) {
    const StaffMember staff = abilities(player, step.member);
    const WorkConditions conditions = {
        .from_equipment = equipment(player, step.member, StaffAttribute::work_speed),
        .research = researchOf(player, step.room.type),
        .has_heal_mark = step.member.skill_until > player.done,
        .buffs = rate(player, perk::working_time)};
    const int work = calculateCd(step.care, staff, conditions);
    // The tutorial hurries, until the first level-up at the latest.
    const int countdown = careCountdown(step.care, work, held(player, Count::level) == 1);
    const double time = static_cast<double>(countdown) / std::max(1, patientPlaces(step.room.type));
    // Below the best gear it has to recover from it, and says when it does it again.
    const bool always_treats_line =
        staff.kind.special() == StaffSkill::group_beam && step.member.gear_level >= top_gear_level;
    return always_treats_line ? time / patients_at_once : time;
}

// `not_before`: nobody was here for whom it could have been done any earlier.
bool hadTheTime(const Player& player, const Step& step, std::int64_t not_before = 0) {
    const double done = static_cast<double>(player.done), time = timeOf(player, step),
                 earliest = std::max(done - longest_delay_of_a_report, static_cast<double>(not_before));
    const auto after = [&](std::optional<double> clock, double free_since) {
        return std::max({clock.value_or(0), free_since, earliest}) + time;
    };
    const double room =
        after(player.database.first<double>("SELECT time FROM room_clock WHERE room = ?", step.room.id),
              static_cast<double>(std::max(step.room.built, step.room.free_since)));
    const double member =
        after(player.database.first<double>("SELECT time FROM member_clock WHERE member = ?", step.member.id),
              static_cast<double>(step.member.free_since));
    // What comes in late was done then: the time since belongs to others.
    const double latest = std::min(static_cast<double>(player.now) + ahead, done + World::longest_way);
    if (std::max(room, member) > latest) return takeFreeStep(player);
    player.database.run("INSERT OR REPLACE INTO room_clock VALUES (?, ?, ?, ?)", step.room.id, room,
                        step.member.star, player.done);
    player.database.run("INSERT OR REPLACE INTO member_clock VALUES (?, ?)", step.member.id, member);
    return true;
}

// Each room on the way to a cure has its share in what the hospital learns from it: by its level, and by the
// stars of whoever worked there last, if that isn't long ago. Of each kind the best one counts. Who leaves
// uncured teaches nothing.
double experienceFrom(const Player& player, int disease) {
    constexpr int long_ago = 600;
    struct Worked {
        std::int64_t room;
        int star;
    };
    std::map<std::int64_t, int> stars;
    for (const auto& [room, star] :
         player.database.all<Worked>("SELECT room, star FROM room_clock WHERE worked > ?"
                                     " AND room IN (SELECT id FROM room WHERE player = ?)",
                                     player.done - long_ago, player.id))
        stars[room] = star;
    const int level = static_cast<int>(held(player, Count::level));
    std::map<int, double> lessons;
    for (const Room& room : roomsOf(player)) {
        if (!room.stands(player.now)) continue;
        const int kind = servesAs(room.type), star = std::max(1, stars[room.id]);
        double& best = lessons[kind];
        best = std::max(best, visitExperience(kind, room.level) * learnedWith(star, level));
    }
    double experience = lessons[desk_room];
    for (int step = 1; step <= treatment_step; ++step) experience += lessons[getTargetRoom(disease, step)];
    return experience;
}

// The same, by how many patients the player wants, and counted for the day.
std::int64_t lessonOf(const Player& player, int disease) {
    const int level = static_cast<int>(held(player, Count::level));
    const double usual = experienceFrom(player, disease);
    const auto experience = static_cast<std::int64_t>(lessonsAt(countedPace(player), level) * usual);
    countLesson(player, experience, usual);
    return experience;
}

// `gains` come along with the fee.
void payFor(const Player& player, const Step& step, bool cured, std::vector<Change> gains) {
    const auto usual = fee(step.care, abilities(player, step.member), cured, rate(player, perk::fees));
    const double share = feesAt(countedPace(player), static_cast<int>(held(player, Count::level)));
    const auto coins = static_cast<std::int64_t>(share * static_cast<double>(usual));
    gains.push_back({Count::money, coins});
    gains.push_back({Count::income, coins});
    if (cured) gains.push_back({Count::experience, lessonOf(player, step.care.disease)});
    did(player, Deed::fee_earned, coins, step.care.disease);
    exchange(player, gains, reasonFor(step));
}

// --- The reports.

void receive(Player& player, const Value& request) {
    const auto step = stepIn(player, request["bid"], request["mem_id"], request["m"]);
    if (!step || !isReception(step->room.type) || !hadTheTime(player, *step) || !countPatients(player, 0))
        return;
    payFor(player, *step, false, {{Count::patients, 1}});
    did(player, Deed::received, 1, step->care.disease);
}

void diagnose(const Player& player, const Value& request) {
    auto step = stepIn(player, request["bid"], request["t_id"], request["m"]);
    if (!step) return;
    step->care.step = diagnosisIn(step->care);
    if (step->care.step && hadTheTime(player, *step) && countPatients(player, step->care.step))
        payFor(player, *step, false, {});
}

// Whoever is possessed counts for two: the ghost was a patient as well. Not many are.
int patientsIn(const Player& player, const Value& request) {
    constexpr int ghost = 203006, arrivals_for_a_ghost = 5;
    if (numberIn(request["num"], 1, 2) != 2 || !comes(player, ghost)) return 1;
    const auto& flow = *PatientFlowRow::of(static_cast<int>(held(player, Count::level)));
    const double seconds = arrivals_for_a_ghost * flow.frequency;
    return keepsPace(player, "possessed", seconds, arrivals_for_a_ghost) ? 2 : 1;
}

// Each with its strength; none where that can't be. Only so many come by themselves in a day: whoever has
// been taken in from the union comes on top.
std::map<int, int> traitsIn(const Player& player, const Value& told, bool was_taken_in) {
    constexpr std::size_t most = 3;
    constexpr int strongest = 3;
    std::map<int, int> traits;
    const Value data = unserialize(told)["data"];
    for (const auto& [key, value] : data) {
        const auto* const trait = rowIn<AffixRow>(key);
        const auto strength = numberIn(value, 1, strongest);
        if (!trait || !strength) return {};
        traits[trait->id] = *strength;
    }
    const bool may_come =
        traits.size() <= most &&
        (was_taken_in || timesToday(player, Deed::cured_with_traits) < mostWithTraits(player));
    return may_come ? traits : std::map<int, int>();
}

// The guests of a summer's run leave the others their places in the day. True for whoever came for a contest.
bool goHome(const Player& player, PatientEvent event, const WentHome& patient) {
    const bool for_contest = countForContest(player, event, patient);
    if (!for_contest || event != PatientEvent::summer) lowerQuota(player, patient.patients);
    return for_contest;
}

// The treatment that has cured somebody, however long it took.
std::optional<Step> cureIn(const Player& player, const Value& request) {
    auto step = stepIn(player, request["bid"], request["t_id"], request["m"]);
    if (!step) return {};
    CareStep& care = step->care;
    care.step = treatment_step;
    care.patient_kind = kindWith(player, care.disease, request["model"]);
    if (getTargetRoom(care.disease, treatment_step) != care.room_type ||
        isDiseaseLocked(care.room_type, care.disease, researchOf(player, care.room_type)))
        return {};
    return step;
}

void cure(const Player& player, const Value& request) {
    const int patients = patientsIn(player, request);
    auto step = cureIn(player, request);
    if (!step) return lowerQuota(player, patients);
    CareStep& care = step->care;
    // In a challenge, nobody else is here.
    const bool in_stage = contestOf(player).stage;
    const PatientEvent event = care.event =
        in_stage ? PatientEvent::stage : PatientEvent{request["event"].whole()};
    // Whoever was taken in from the union is cured only once, and would come again with the next start if the
    // server didn't let them go.
    const bool had_the_time = hadTheTime(player, *step);
    if (!had_the_time && event != PatientEvent::transferred) return lowerQuota(player, patients);
    const bool for_contest =
        goHome(player, event, {Deed::cured, care.disease, patients, request["patient_id"].text()});
    if (!had_the_time && !for_contest) return;
    const bool may_have_come = countPatients(player, treatment_step, patients) && !in_stage;
    if (!may_have_come && !for_contest) return;
    payFor(player, *step, true, {{Count::patients_cured, patients}});
    did(player, Deed::cured, patients, care.disease);
    if (!purposeOf(event).is_own) return;
    const CuredPatient patient = {care.patient_kind, request["patient_id"].text(),
                                  traitsIn(player, request["s_lv"], for_contest)};
    if (!patient.traits.empty()) did(player, Deed::cured_with_traits, patients);
    if (patient.kind) leaveGift(player, patient);
}

void lose(const Player& player, const Value& request, Deed deed, Count count) {
    const auto* const disease = rowIn<DiseaseRow>(request["m"]);
    if (!disease) return;
    const int patients = patientsIn(player, request);
    exchange(player, {{count, patients}}, Reason::none);
    goHome(player, PatientEvent{request["event"].whole()},
           {deed, disease->id, patients, request["t_id"].text()});
    did(player, deed, patients, disease->id);
}

// Whoever was taken in from the union and was brought back by a machine is here no more. All else of a rescue
// comes with the achievement.
void sendRescuedHome(const Player& player, const Value& request) {
    if (const auto* const disease = rowIn<DiseaseRow>(request["m"]))
        countForContest(player, PatientEvent::transferred,
                        {Deed::rescued, disease->id, 1, request["t_id"].text()});
}

void hear(Player& player, const Value& request) {
    const std::string action = request["action"].text();
    if (action == "c") return diagnose(player, request);
    if (action == "s") return cure(player, request);
    if (request["t"].bytes() != "p") return;
    if (action == "d") return lose(player, request, Deed::died, Count::patients_died);
    if (action == "e") return lose(player, request, Deed::left, Count::patients_unserved);
    if (action == "g") return lose(player, request, Deed::sent_away, Count::patients_sent_away);
    if (action == "r") return sendRescuedHome(player, request);
}

// --- The diseases that have been to the hospital: the game introduces each once.

void meet(Player& player, const Value& request) {
    if (const auto* const disease = rowIn<DiseaseRow>(request["m"]))
        player.database.run("INSERT OR IGNORE INTO disease_met VALUES (?, ?)", player.id, disease->id);
}

void sendMet(Player& player, const Value&) {
    std::vector<Value> met;
    for (const int disease :
         player.database.all<int>("SELECT disease FROM disease_met WHERE player = ?", player.id))
        met.emplace_back(disease);
    player.send("get_cure_patient_lst_resp", {{"rt", Value::list(std::move(met))}});
}

const Feature treatment({
    .name = "treatment",
    .tables = {"CREATE TABLE room_clock (room INTEGER PRIMARY KEY REFERENCES room ON DELETE CASCADE,"
               " time REAL NOT NULL);"
               "CREATE TABLE free_step (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " number INTEGER NOT NULL);"
               "CREATE TABLE disease_met (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " disease INTEGER NOT NULL, PRIMARY KEY (player, disease)) WITHOUT ROWID",
               "CREATE TABLE member_clock (member INTEGER PRIMARY KEY REFERENCES member ON DELETE CASCADE,"
               " time REAL NOT NULL)",
               "ALTER TABLE room_clock ADD COLUMN star INTEGER NOT NULL DEFAULT 1;"
               "ALTER TABLE room_clock ADD COLUMN worked INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"reception_done", receive},
                 {"role_event", hear},
                 {"cure_patient_add", meet},
                 {"get_cure_patient_lst", sendMet}},
});

}  // namespace

bool hasCureFor(const Player& player, int disease) {
    const auto rooms = roomsOf(player);
    for (int step = 1; step <= treatment_step; ++step) {
        const int type = getTargetRoom(disease, step);
        const bool is_there = std::ranges::any_of(
            rooms, [&](const Room& room) { return room.type == type && room.stands(player.now); });
        if (type && (!is_there || isDiseaseLocked(type, disease, researchOf(player, type)))) return false;
    }
    return true;
}

void freeStep(const Player& player) {
    player.database.run("INSERT INTO free_step VALUES (?, 1) ON CONFLICT DO UPDATE SET number = number + 1",
                        player.id);
}

bool cureWithoutFee(const Player& player, const Value& report, std::int64_t since) {
    const auto step = cureIn(player, report);
    if (!step || !hadTheTime(player, *step, since - head_start)) return false;
    exchange(player, {{Count::experience, lessonOf(player, step->care.disease)}}, reasonFor(*step));
    return true;
}

void beginWork(const Player& player) {
    player.database.run(
        "INSERT INTO room_clock (room, time) SELECT id, ? FROM room WHERE player = ?"
        " ON CONFLICT DO UPDATE SET time = excluded.time",
        player.done - head_start, player.id);
}

void rest(const Player& player, std::int64_t seconds) {
    player.database.run(
        "UPDATE room_clock SET time = time + ? WHERE room IN (SELECT id FROM room WHERE player = ?)", seconds,
        player.id);
}

void treatsLine(const Player& player) {
    player.database.run(
        "INSERT INTO free_step VALUES (?1, ?2) ON CONFLICT DO UPDATE SET number = MAX(number, ?2)", player.id,
        patients_at_once);
}

}  // namespace server
