#include "data/care_rules.h"

#include <algorithm>
#include <span>

#include "data/draw.h"
#include "data/items.h"
#include "data/progress.h"
#include "data/purposes.h"
#include "data/rooms.h"
#include "data/stages.h"
#include "data/unions.h"

namespace {

constexpr int miracle_cure = 30000;

bool isTreatmentRoom(int room_type) {
    return room_type >= pharmacy && room_type <= clone_room;
}

// What some members make of their cure ability, in percent.
int specialCure(const CareStep& care, const StaffMember& staff) {
    switch (staff.kind.special()) {
        case StaffSkill::odd_cases:
        case StaffSkill::sharp_eye:
            if (care.event == PatientEvent::normal && !care.has_affixes) return 100;
            return staff.isInFullGear() ? 160 : 150;
        case StaffSkill::silver_needles:
            if (care.room_type != acupuncture_room) return 100;
            return staff.isInFullGear() ? 180 : 160;
        case StaffSkill::guardian_light:
            return care.room_type == pharmacy ? 120 : 100;
        default:
            return 100;
    }
}

// What a contest makes of a disease; both indices are in tenths.
int contestCure(const DiseaseRow& disease, int level_index) {
    return static_cast<int>((1LL * disease.cure_value * disease.stage_factor * level_index + 99) / 100);
}

// The patients of a union's quest grow a little slower than those of the stages.
int unionIndex(int level_index) {
    return level_index < 12 ? level_index : level_index < 20 ? level_index - 2 : level_index - 1;
}

int tournamentCure(const DiseaseRow& disease, int percent, int door) {
    long long cure = disease.cure_value, whole = 1;
    for (; door > 0; --door) {
        cure *= percent;
        whole *= 100;
    }
    return static_cast<int>(cure / whole);
}

int neededIn(const Contest& contest, const DiseaseRow& disease, PatientEvent event, int hospital_level) {
    if (const auto* stage = StageRow::get(contest.stage))
        return contestCure(disease, StageHardnessRow::of(hospital_level, stage->unlock).level_index);
    const PatientFlowRow* flow = PatientFlowRow::of(hospital_level);
    const auto* quest = UnionQuestRow::get(contest.union_quest);
    if (quest && event == PatientEvent::union_quest) {
        if (quest->kind() == UnionQuestKind::patients) {
            const int index = StageHardnessRow::of(hospital_level, quest->level).level_index;
            return contestCure(disease, unionIndex(index));
        }
        if (quest->kind() == UnionQuestKind::super_cure && flow) return flow->union_cure_value;
        if (quest->kind() == UnionQuestKind::super_affix && flow) return flow->union_trait_cure_value;
    }
    if (event == PatientEvent::tournament && contest.tournament_door > 0 && flow)
        return tournamentCure(disease, flow->tournament_cure_percent, contest.tournament_door);
    return disease.cure_value;
}

}  // namespace

int arrivalPeriod(int frequency, Rate rate) {
    return std::max(1, static_cast<int>(rate.down(frequency)));
}

std::vector<int> arrivingKinds(int hospital_level, const std::vector<OpenPatient>& open, int roll) {
    const PatientMixRow* bands = PatientMixRow::get(hospital_level);
    const auto drawn = bands ? drawSlot(bands->rate, roll) : std::nullopt;
    if (!drawn) return {};
    const auto kindsIn = [&](std::size_t band) {
        std::vector<int> kinds;
        for (const OpenPatient& kind : open) {
            const auto home =
                std::ranges::find_if(bands->max, [&](int levels) { return levels != 0 && kind.p <= levels; });
            if (home - bands->max.begin() == static_cast<std::ptrdiff_t>(band)) kinds.push_back(kind.id);
        }
        return kinds;
    };
    const std::vector<int> kinds = kindsIn(*drawn);
    return kinds.empty() ? kindsIn(0) : kinds;
}

int drawKind(int hospital_level, int slots, int roll) {
    const PatientFlowRow* flow = PatientFlowRow::of(hospital_level);
    if (!flow) return 0;
    const auto slot = drawSlot(std::span(flow->r).first(static_cast<std::size_t>(slots)), roll);
    return slot ? flow->p[*slot] : 0;
}

int getTargetRoom(int disease, int step) {
    const DiseaseRow* row = DiseaseRow::get(disease);
    if (!row || step < 1 || step > treatment_step) return 0;
    return step == treatment_step ? row->heal : row->lv[static_cast<std::size_t>(step) - 1];
}

bool isDiseaseLocked(int room_type, int disease, int research) {
    if (disease == festival_disease || !isTreatmentRoom(room_type)) return false;
    const ResearchRow* reached = ResearchRow::get(research);
    return !reached || !std::ranges::count(reached->disease_all, disease);
}

int patientPlaces(int room_type) {
    switch (room_type) {
        case ward:
        case toilet_room:
            return 4;
        case ultrasound:
        case care_room:
            return 3;
        case rest_room:
        case rescuer_room:
        case study_room:
            return 0;
        default:
            return RoomTypeRow::get(room_type) ? 1 : 0;
    }
}

long long fee(const CareStep& care, const StaffMember& staff, bool cured, Rate buffs) {
    const RoomTypeRow* room = RoomTypeRow::get(care.room_type);
    const DiseaseRow* disease = DiseaseRow::get(care.disease);
    if (!room || !disease || !purposeOf(care.event).pays) return 0;
    long long coins = (buffs * Rate(disease->money_index * 10)).up(room->heal_money);
    if (coins <= 0) return 0;
    if (staff.kind.special() == StaffSkill::golden_room) coins *= staff.isInFullGear() ? 5 : 3;
    if (const auto* level = RoomLevelRow::of(care.room_type, care.room_level)) coins += level->money;
    return cured && care.patient_kind == important_patient ? coins * 5 : coins;
}

int visitExperience(int room_type, int room_level) {
    const auto* const room = RoomTypeRow::get(room_type);
    const auto* const level = RoomLevelRow::of(room_type, room_level);
    return (room ? room->exp : 0) + (level ? level->exp : 0);
}

int calculateCd(const CareStep& care, const StaffMember& staff, const WorkConditions& conditions) {
    const bool quick =
        staff.kind.special() == StaffSkill::white_coat && (staff.isInFullGear() || conditions.has_heal_mark);
    if (quick || staff.kind.special() == StaffSkill::one_second) return 1;

    // Cloning is the one treatment that no research makes faster.
    const bool is_researched =
        care.step >= treatment_step && isTreatmentRoom(care.room_type) && care.room_type != clone_room;
    const auto* research = is_researched ? ResearchRow::get(conditions.research) : nullptr;
    const WorkSpeed speed = workSpeed(staff);
    // Whoever works without the research has nothing but their own speed.
    int saved = (is_researched && !research ? speed.own : speed.total()) + conditions.from_equipment;
    if (research) saved += research->cd_rate;

    const auto* level = RoomLevelRow::of(care.room_type, care.room_level);
    const long long seconds = ((level ? level->work_cd : 0) * std::max(0LL, 10000LL - saved) + 9999) / 10000;
    const int time = static_cast<int>(conditions.buffs.down(seconds)) + conditions.hidden_illness;
    return care.step < treatment_step || is_researched ? std::max(1, time) : time;
}

int careCountdown(const CareStep& care, int work_time, bool in_tutorial) {
    const int time =
        care.patient_kind == important_patient && !isReception(care.room_type) ? work_time * 5 : work_time;
    return in_tutorial ? time / 4 : time;
}

int neededCureValue(int disease, PatientEvent event, int hospital_level, const Contest& contest, int added,
                    int reduction) {
    const DiseaseRow* row = DiseaseRow::get(disease);
    if (!row) return 0;
    const int needed = neededIn(contest, *row, event, hospital_level) + added;
    return needed - needed * (reduction == 1 ? 5 : reduction == 2 ? 10 : 0) / 100;
}

CureProgress calculateRate(const CareStep& care, const StaffMember& staff, const CureConditions& conditions) {
    const bool is_treatment = care.step >= treatment_step;
    const auto* level = RoomLevelRow::of(care.room_type, care.room_level);
    // In hundredths until the buffs are in, since only then a fraction is dropped.
    long long cure = cureAbility(staff).total() + conditions.from_equipment;
    cure *= specialCure(care, staff);
    if (is_treatment && care.disease == important_disease) cure *= 5;
    cure += (level ? level->ability : 0) * 100LL;
    cure = conditions.buffs.down(cure) / 100;
    if (is_treatment) cure = conditions.resistance.down(cure);
    if (conditions.is_miracle) cure = miracle_cure;

    const int bonus = conditions.bonus == 1 ? 0 : conditions.bonus;
    const long long reached = std::min<long long>(conditions.rate + cure + bonus, conditions.needed);
    if (conditions.needed <= 0) return {0, 100};
    return {static_cast<int>(reached),
            static_cast<int>((reached * 200 + conditions.needed) / (conditions.needed * 2LL))};
}

int miracleChance(const StaffMember& staff) {
    return staff.kind.special() == StaffSkill::miracle_brew ? 12 : 0;
}

int dropChance(int disease, bool in_stage, Rate cards) {
    const DiseaseRow* row = DiseaseRow::get(disease);
    if (!row || row->drop_item == 0) return 0;
    const int chance = in_stage ? (row->drop_rate * row->drop_index + 9) / 10 : row->drop_rate;
    return isLandCard(row->drop_item) ? static_cast<int>(cards.up(chance)) : chance;
}

int litterCap(int hospital_level) {
    const PatientFlowRow* flow = PatientFlowRow::of(hospital_level);
    return flow ? flow->max_litter : 0;
}
