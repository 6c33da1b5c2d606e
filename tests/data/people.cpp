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

constexpr int top_level = 200;

// No row has less than the one before it.
template <class Row>
RowRule neverFalls(const char* column, int Row::*value) {
    return every<Row>(column, [value](const Row& row) {
        const Row* before = Row::get_data(row.id - 1);
        return !before || before->*value <= row.*value;
    });
}

template <class Row>
RowRule hasRows(int first, int last) {
    return {&Row::table, "has every row that is asked for", [first, last] {
                std::string ids;
                for (int id = first; id <= last; ++id) {
                    if (!Row::get_data(id)) ids += ' ' + std::to_string(id);
                }
                return ids;
            }};
}

bool isOpen(int patient, int level) {
    return vexa_table_patient::get_data(patient)->unlock_level <= level;
}

// Weights end at the first 0, and those before it are all there is.
bool sumsTo(int whole, std::span<const int> weights) {
    const auto end = std::find(weights.begin(), weights.end(), 0);
    return std::accumulate(weights.begin(), end, 0) == whole &&
           std::count(end, weights.end(), 0) == weights.end() - end;
}

int firstLevelOf(int disease) {
    int level = top_level + 1;
    for (const vexa_table_patient& kind : vexa_table_patient::get_all_data()) {
        if (kind.disease == disease) level = std::min(level, kind.unlock_level);
    }
    return level;
}

bool roomsAreOpen(const vexa_table_disease& disease) {
    const int level = firstLevelOf(disease.id);
    return vexa_table_build::get_data(disease.heal)->unlock_lv <= level &&
           std::ranges::all_of(disease.lv, [level](int room) {
               return !room || vexa_table_build::get_data(room)->unlock_lv <= level;
           });
}

// Steps lead through diagnosis rooms and then end, never with a gap.
bool routeIsWhole(const vexa_table_disease& disease) {
    const auto end = std::find(disease.lv.begin(), disease.lv.end(), 0);
    return end != disease.lv.begin() &&
           std::all_of(end, disease.lv.end(), [](int room) { return room == 0; }) &&
           std::all_of(disease.lv.begin(), end, [](int room) { return room >= 100 && room <= 109; }) &&
           disease.heal >= 200 && disease.heal <= 210 && disease.id / 1000 == disease.heal;
}

bool researchOpens(const vexa_table_disease& disease) {
    const vexa_table_tech* research = vexa_table_tech::get_data(disease.tech_type);
    return research->room_type == disease.heal && std::ranges::count(research->disease_all, disease.id) &&
           research->unlock_lv <= firstLevelOf(disease.id);
}

bool addsToTheOneBefore(const vexa_table_tech& research) {
    const vexa_table_tech* before = vexa_table_tech::get_data(research.id - 1);
    if (!before) return true;
    std::set<int> expected(before->disease_all.begin(), before->disease_all.end());
    expected.insert(research.unlock_disease.begin(), research.unlock_disease.end());
    expected.erase(0);
    return std::set<int>(research.disease_all.begin(), research.disease_all.end()) == expected &&
           before->unlock_lv <= research.unlock_lv;
}

// Where a line of research ends, there is nothing left to find out.
bool endsWithEveryDisease(const vexa_table_tech& research) {
    return vexa_table_tech::get_data(research.id + 1) ||
           std::ranges::all_of(vexa_table_disease::get_all_data(), [&](const vexa_table_disease& disease) {
               return disease.heal != research.room_type ||
                      std::ranges::count(research.disease_all, disease.id);
           });
}

bool bandsFollowEachOther(const vexa_table_section& section) {
    return std::ranges::is_sorted(section.max, std::less_equal<>());
}

// An empty band falls back to the first, so that one must hold somebody.
bool somebodyIsNew(const vexa_table_section& section) {
    return std::ranges::any_of(vexa_table_patient::get_all_data(), [&](const vexa_table_patient& kind) {
        return kind.id != festival_patient && kind.unlock_level <= section.id &&
               section.id - kind.unlock_level <= section.max[0];
    });
}

bool offersThreeOpenKinds(const vexa_table_locklist& list) {
    const std::set<int> kinds(list.un_lock_disease.begin(), list.un_lock_disease.end());
    return kinds.size() >= 3 && kinds.size() == list.un_lock_disease.size() &&
           std::ranges::all_of(kinds, [&](int kind) { return isOpen(kind, list.id); });
}

bool standsInItsBlock(const vexa_table_employee& kind) {
    return kind.id >= 40000 || (kind.id / 10000 == kind.tp && kind.id / 1000 % 10 == kind.star);
}

bool officerIsWhole(const vexa_table_employee& kind) {
    const bool is_officer = (kind.id >= 40000 && kind.id < 50000) || kind.id == 50003 || kind.id == 50020;
    if (!is_officer) return !kind.type1 && !kind.special_type;
    return kind.type1 && kind.special_type && kind.special_name && kind.special_desc && kind.gem &&
           kind.elite_order;
}

bool bandsAreInReach(const vexa_table_polishrate& rate) {
    const vexa_table_polish& cure = *vexa_table_polish::get_data(63001);
    const PolishRange range = *polishRange(rate.id, StaffAttribute::cure);
    for (std::size_t band = 0; band < rate.type.size(); ++band) {
        const bool is_in_reach = cure.min[band] >= range.min && cure.max[band] <= range.max;
        if (is_in_reach != (rate.type[band] > 0)) return false;
    }
    return std::accumulate(rate.type.begin(), rate.type.end(), 0) == 10000;
}

std::vector<RowRule> rules() {
    return {
        every<vexa_table_disease>("its steps are diagnosis rooms, then its treatment room", routeIsWhole),
        every<vexa_table_disease>("its rooms are open when the first patient comes", roomsAreOpen),
        every<vexa_table_disease>("its research lists it, and is open when the first patient comes",
                                  researchOpens),
        every<vexa_table_tech>("opens what the one before it opens, and its own", addsToTheOneBefore),
        every<vexa_table_tech>("the last one knows all diseases of its room", endsWithEveryDisease),
        every<vexa_table_patient>("has sprite sheets",
                                  [](auto& kind) { return vexa_table_model::get_data(kind.id); }),

        hasRows<vexa_table_queue>(8001, 8000 + top_level),
        every<vexa_table_queue>("weights sum to 100, in the first 20 places",
                                [](auto& flow) { return sumsTo(100, flow.r) && !flow.r[20]; }),
        every<vexa_table_queue>("every kind that is drawn is open",
                                [](auto& flow) {
                                    return std::ranges::all_of(flow.p, [&](int kind) {
                                        return !kind || isOpen(kind, flow.id - 8000);
                                    });
                                }),
        neverFalls("as many patients as before", &vexa_table_queue::max),
        neverFalls("as many staff as before", &vexa_table_queue::maxstaff),
        neverFalls("as much litter as before", &vexa_table_queue::max_laji),

        hasRows<vexa_table_section>(1, top_level),
        every<vexa_table_section>("bands follow each other", bandsFollowEachOther),
        every<vexa_table_section>("rates sum to 100",
                                  [](auto& section) { return sumsTo(100, section.rate); }),
        every<vexa_table_section>("the first band is never empty", somebodyIsNew),

        hasRows<vexa_table_locklist>(8, top_level),
        every<vexa_table_locklist>("three kinds or more, all open", offersThreeOpenKinds),
        every<vexa_table_emergency>(
            "its kind is open", [](auto& batch) { return isOpen(batch.patient, (batch.id - 80000) / 10); }),
        every<vexa_table_emergency>("leaves time for the last who arrives",
                                    [](auto& batch) { return 2 * batch.num * batch.frequency < batch.time; }),
        {&vexa_table_emergency::table, "three variants for each level",
         [] {
             std::string ids;
             for (int level = 8; level <= top_level; ++level) {
                 for (int id = 80001 + 10 * level; id <= 80003 + 10 * level; ++id) {
                     if (!vexa_table_emergency::get_data(id)) ids += ' ' + std::to_string(id);
                 }
             }
             return ids;
         }},

        every<vexa_table_employee>("stands among its kind and stars", standsInItsBlock),
        every<vexa_table_employee>("officers have a skill and a price", officerIsWhole),
        every<vexa_table_exclusive>("belongs to somebody",
                                    [](auto& gear) { return vexa_table_employee::get_data(gear.id); }),
        every<vexa_table_study>("takes more than the level below",
                                [](auto& skill) {
                                    const vexa_table_study* below = vexa_table_study::get_data(skill.id - 1);
                                    return !below || below->exp_need < skill.exp_need;
                                }),

        every<vexa_table_model>("can walk and stand",
                                [](auto& model) { return model.action_run > 0 && model.action_idle > 0; }),
        every<vexa_table_status_model>("a card has its texts, picture and button",
                                       [](auto& status) {
                                           return status.langid != -1 ||
                                                  (status.text[0] && status.guide_img && status.button_text);
                                       }),
        every<vexa_table_equip>("drops from somebody, below the highest grade",
                                [](auto& piece) {
                                    return piece.grade == 6 ||
                                           std::ranges::any_of(
                                               vexa_table_disease::get_all_data(),
                                               [&](auto& disease) { return disease.drop_item == piece.id; });
                                }),
        every<vexa_table_polishrate>("weights sum to 10000, on the bands of its grade", bandsAreInReach),
    };
}

TEST(People, RulesHold) {
    loadTables(GAME_RESOURCES "/data");
    expectToHold(rules());
}

TEST(People, EachLevelOpensItsPatientsAndNoneThatComeByThemselves) {
    loadTables(GAME_RESOURCES "/data");
    const auto first = initPatient(1), later = initPatient(30);
    ASSERT_FALSE(first.empty());
    EXPECT_GT(later.size(), first.size());
    for (const OpenPatient& patient : first) {
        EXPECT_EQ(patient.p, 1 - vexa_table_patient::get_data(patient.id)->unlock_level);
        EXPECT_GE(patient.p, 0);
    }
    EXPECT_FALSE(std::ranges::count(initPatient(500), festival_patient, &OpenPatient::id));
}

}  // namespace
