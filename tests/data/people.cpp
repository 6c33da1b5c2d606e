/*
 * Checks that the tables about patients, diseases, research, staff and gear fit together, which no
 * single row can show. rules() pairs a table with a sentence and a test, built by every() for rows
 * that exist and by hasRows() for ids that must not be missing. expectToHold() then goes through
 * the list. The tests look up rows by id across tables, so loadTables() has to come first. A last
 * test checks which patients initPatient() opens at a level.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>
#include <set>

#include "data/characters.h"
#include "data/items.h"
#include "data/patients.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/row_rules.h"
#include "data/staff_rules.h"

namespace {

// Tables that go by level must reach up to this one.
constexpr int top_level = 200;

// No row has less than the one before it.
template <class Row>
RowRule neverFalls(const char* column, int Row::*value) {
    // A row without one just before it passes, so a gap in the ids goes unnoticed here. hasRows()
    // is what finds gaps.
    return every<Row>(column, [value](const Row& row) {
        const Row* before = Row::get(row.id - 1);
        return !before || before->*value <= row.*value;
    });
}

// Gives the missing ids as text, empty when all are there. It walks the ids instead of the rows,
// because a missing row cannot be visited.
template <class Row>
RowRule hasRows(int first, int last) {
    return {&Row::table, "has every row that is asked for", [first, last] {
                std::string ids;
                for (int id = first; id <= last; ++id) {
                    if (!Row::get(id)) ids += ' ' + std::to_string(id);
                }
                return ids;
            }};
}

// The patient must have a row. Callers whose lists are filled up with 0 have to skip those first.
bool isOpen(int patient, int level) {
    return PatientRow::get(patient)->unlock_level <= level;
}

// Weights end at the first 0, and those before it are all there is.
bool sumsTo(int whole, std::span<const int> weights) {
    const auto end = std::find(weights.begin(), weights.end(), 0);
    return std::accumulate(weights.begin(), end, 0) == whole &&
           std::count(end, weights.end(), 0) == weights.end() - end;
}

// The lowest level at which a patient brings this disease. Without any such patient it is 201, one
// above the top, rather than a level that could be mistaken for a real one.
int firstLevelOf(int disease) {
    int level = top_level + 1;
    for (const PatientRow& kind : PatientRow::all()) {
        if (kind.disease == disease) level = std::min(level, kind.unlock_level);
    }
    return level;
}

// The treatment room and the steps before it must be open by the time the first patient comes. A
// step of 0 is an unused place and is skipped.
bool roomsAreOpen(const DiseaseRow& disease) {
    const int level = firstLevelOf(disease.id);
    return RoomTypeRow::get(disease.heal)->unlock_lv <= level &&
           std::ranges::all_of(
               disease.lv, [level](int room) { return !room || RoomTypeRow::get(room)->unlock_lv <= level; });
}

// Steps lead through diagnosis rooms and then end, never with a gap.
bool routeIsWhole(const DiseaseRow& disease) {
    const auto end = std::find(disease.lv.begin(), disease.lv.end(), 0);
    return end != disease.lv.begin() &&
           std::all_of(end, disease.lv.end(), [](int room) { return room == 0; }) &&
           std::all_of(disease.lv.begin(), end, [](int room) { return room >= 100 && room <= 109; }) &&
           disease.heal >= 200 && disease.heal <= 210 && disease.id / 1000 == disease.heal;
}

// Needs a research row for tech_type. Both sides must name each other: the research has the
// disease's treatment room, and its list contains the disease.
bool researchOpens(const DiseaseRow& disease) {
    const ResearchRow* research = ResearchRow::get(disease.tech_type);
    return research->room_type == disease.heal && std::ranges::count(research->disease_all, disease.id) &&
           research->unlock_lv <= firstLevelOf(disease.id);
}

// The lists add up, so a row must hold exactly what the one before it holds plus its own new
// diseases, and may not open earlier. The first of a line has nothing to compare with and passes.
bool addsToTheOneBefore(const ResearchRow& research) {
    const ResearchRow* before = ResearchRow::get(research.id - 1);
    if (!before) return true;
    std::set<int> expected(before->disease_all.begin(), before->disease_all.end());
    expected.insert(research.unlock_disease.begin(), research.unlock_disease.end());
    // 0 fills unused places and is no disease. It is dropped from the expected set alone, so a 0
    // in disease_all would break the rule.
    expected.erase(0);
    return std::set<int>(research.disease_all.begin(), research.disease_all.end()) == expected &&
           before->unlock_lv <= research.unlock_lv;
}

// Where a line of research ends, there is nothing left to find out.
bool endsWithEveryDisease(const ResearchRow& research) {
    return ResearchRow::get(research.id + 1) ||
           std::ranges::all_of(DiseaseRow::all(), [&](const DiseaseRow& disease) {
               return disease.heal != research.room_type ||
                      std::ranges::count(research.disease_all, disease.id);
           });
}

// One at a time has room on the card.
bool itsLevelTellsOfResearch(const ResearchRow& research) {
    const ResearchRow* told = ResearchRow::get(HospitalLevelRow::get(research.unlock_lv)->unlock4);
    return research.unlock_lv == 1 || (told && told->unlock_lv == research.unlock_lv);
}

bool bandsFollowEachOther(const PatientMixRow& section) {
    // With less_equal, equal neighbours count as unsorted, so the limits must rise strictly: 5,
    // 10, 20 passes and 5, 10, 10 fails.
    return std::ranges::is_sorted(section.max, std::less_equal<>());
}

// An empty band falls back to the first, so that one must hold somebody.
bool somebodyIsNew(const PatientMixRow& section) {
    return std::ranges::any_of(PatientRow::all(), [&](const PatientRow& kind) {
        return kind.id != festival_patient && kind.unlock_level <= section.id &&
               section.id - kind.unlock_level <= section.max[0];
    });
}

bool offersThreeOpenKinds(const EmergencyKindsRow& list) {
    const std::set<int> kinds(list.un_lock_disease.begin(), list.un_lock_disease.end());
    // The set drops duplicates, so equal sizes mean that no kind is listed twice.
    return kinds.size() >= 3 && kinds.size() == list.un_lock_disease.size() &&
           std::ranges::all_of(kinds, [&](int kind) { return isOpen(kind, list.id); });
}

// Below 40000 the first two of five digits are tp and star: 23001 needs tp 2 and star 3. Higher
// ids do not follow this pattern.
bool standsInItsBlock(const EmployeeRow& kind) {
    return kind.id >= 40000 || (kind.id / 10000 == kind.tp && kind.id / 1000 % 10 == kind.star);
}

// Holds in both directions: officers need all six fields, and anybody else must have neither type1
// nor special_type.
bool officerIsWhole(const EmployeeRow& kind) {
    const bool is_officer = (kind.id >= 40000 && kind.id < 50000) || kind.id == 50003 || kind.id == 50020;
    if (!is_officer) return !kind.type1 && !kind.special_type;
    return kind.type1 && kind.special_type && kind.special_name && kind.special_desc && kind.gem &&
           kind.elite_order;
}

// A band is in reach when it lies wholly within the range of the grade. Its weight must be above 0
// exactly then, so a band that overlaps the edge has to weigh nothing. Cure stands as the example
// for the bands.
bool bandsAreInReach(const PolishRateRow& rate) {
    const PolishRow& cure = *PolishRow::get(63001);
    const PolishRange range = *polishRange(rate.id, StaffAttribute::cure);
    for (std::size_t band = 0; band < rate.type.size(); ++band) {
        const bool is_in_reach = cure.min[band] >= range.min && cure.max[band] <= range.max;
        if (is_in_reach != (rate.type[band] > 0)) return false;
    }
    return std::accumulate(rate.type.begin(), rate.type.end(), 0) == 10000;
}

// The presence of rows is asked for separately from what is in them, since a rule over rows says
// nothing about those that are missing. In the patient flow, r[20] is the 21st place: as nothing
// may follow the first 0, a 0 there means that the rest is empty too. For emergencies, a batch of
// 5 with a frequency of 10 needs a time above 2 * 5 * 10 = 100.
std::vector<RowRule> rules() {
    return {
        every<DiseaseRow>("its steps are diagnosis rooms, then its treatment room", routeIsWhole),
        every<DiseaseRow>("its rooms are open when the first patient comes", roomsAreOpen),
        every<DiseaseRow>("its research lists it, and is open when the first patient comes", researchOpens),
        every<ResearchRow>("opens what the one before it opens, and its own", addsToTheOneBefore),
        every<ResearchRow>("the last one knows all diseases of its room", endsWithEveryDisease),
        every<ResearchRow>("the card of its level tells of it, or of another one", itsLevelTellsOfResearch),
        every<PatientRow>("has sprite sheets", [](auto& kind) { return LookRow::get(kind.id); }),

        hasRows<PatientFlowRow>(8001, 8000 + top_level),
        every<PatientFlowRow>("weights sum to 100, in the first 20 places",
                              [](auto& flow) { return sumsTo(100, flow.r) && !flow.r[20]; }),
        every<PatientFlowRow>("every kind that is drawn is open",
                              [](auto& flow) {
                                  return std::ranges::all_of(flow.p, [&](int kind) {
                                      // Row 8001 belongs to level 1, so the level is the id less
                                      // 8000. A kind of 0 is an empty place and must be skipped
                                      // before its row is looked up.
                                      return !kind || isOpen(kind, flow.id - 8000);
                                  });
                              }),
        neverFalls("as many patients as before", &PatientFlowRow::max),
        neverFalls("as many staff as before", &PatientFlowRow::max_staff),
        neverFalls("as much litter as before", &PatientFlowRow::max_litter),

        hasRows<PatientMixRow>(1, top_level),
        every<PatientMixRow>("bands follow each other", bandsFollowEachOther),
        every<PatientMixRow>("rates sum to 100", [](auto& section) { return sumsTo(100, section.rate); }),
        every<PatientMixRow>("the first band is never empty", somebodyIsNew),

        hasRows<EmergencyKindsRow>(8, top_level),
        every<EmergencyKindsRow>("three kinds or more, all open", offersThreeOpenKinds),
        every<EmergencyRow>("its kind is open",
                            [](auto& batch) { return isOpen(batch.patient, (batch.id - 80000) / 10); }),
        every<EmergencyRow>("leaves time for the last who arrives",
                            [](auto& batch) { return 2 * batch.num * batch.frequency < batch.time; }),
        {&EmergencyRow::table, "three variants for each level",
         [] {
             std::string ids;
             for (int level = 8; level <= top_level; ++level) {
                 // Level 8 has the ids 80081 to 80083, and level 200 has 82001 to 82003. The rule
                 // above turns this round: (80083 - 80000) / 10 is 8 again.
                 for (int id = 80001 + 10 * level; id <= 80003 + 10 * level; ++id) {
                     if (!EmergencyRow::get(id)) ids += ' ' + std::to_string(id);
                 }
             }
             return ids;
         }},

        every<EmployeeRow>("stands among its kind and stars", standsInItsBlock),
        every<EmployeeRow>("officers have a skill and a price", officerIsWhole),
        every<ExclusiveGearRow>("belongs to somebody", [](auto& gear) { return EmployeeRow::get(gear.id); }),
        every<SkillLevelRow>("takes more than the level below",
                             [](auto& skill) {
                                 const SkillLevelRow* below = SkillLevelRow::get(skill.id - 1);
                                 // The lowest level of a skill has no row just before it and
                                 // passes. Elsewhere the need must rise strictly.
                                 return !below || below->exp_need < skill.exp_need;
                             }),

        every<LookRow>("can walk and stand",
                       [](auto& model) { return model.action_run > 0 && model.action_idle > 0; }),
        every<StatusBubbleRow>("a card has its texts, picture and button",
                               [](auto& status) {
                                   // Only a row whose says is -1 needs the texts, the picture and
                                   // the button.
                                   return status.says != -1 ||
                                          (status.text[0] && status.guide_img && status.button_text);
                               }),
        every<GearRow>("drops from somebody, below the highest grade",
                       [](auto& piece) {
                           // Grade 6 is let off, as nobody has to drop it. Other gear must be the
                           // drop_item of at least one disease.
                           return piece.grade == 6 ||
                                  std::ranges::any_of(DiseaseRow::all(), [&](auto& disease) {
                                      return disease.drop_item == piece.id;
                                  });
                       }),
        every<PolishRateRow>("weights sum to 10000, on the bands of its grade", bandsAreInReach),
    };
}

TEST(People, RulesHold) {
    loadTables(GAME_RESOURCES "/data");
    expectToHold(rules());
}

// The first list must not be empty, or the loop below would pass without checking anything.
TEST(People, EachLevelOpensItsPatientsAndNoneThatComeByThemselves) {
    loadTables(GAME_RESOURCES "/data");
    const auto first = initPatient(1), later = initPatient(30);
    ASSERT_FALSE(first.empty());
    EXPECT_GT(later.size(), first.size());
    for (const OpenPatient& patient : first) {
        // p is the number of levels since the kind was opened, so a negative one would mean a
        // patient who comes too early.
        EXPECT_EQ(patient.p, 1 - PatientRow::get(patient.id)->unlock_level);
        EXPECT_GE(patient.p, 0);
    }
    // Level 500 is far above top_level, and the festival patient is still left out of the list.
    EXPECT_FALSE(std::ranges::count(initPatient(500), festival_patient, &OpenPatient::id));
}

}  // namespace
