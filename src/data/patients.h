// Who falls ill of what, how many come in a day, and what an emergency brings.
#pragma once

#include <cstdint>

#include "data/table.h"

// A disease: the rooms it leads through, what the patient needs and says, and what a cure brings.
struct DiseaseRow : TableRow<DiseaseRow> {
    int id;  // the treatment room x 1000 + a running number
    int name;
    int new_desc;
    std::array<int, 5> message;  // what the patient says, one of them at a time
    int thanks;
    std::string_view patient_img;
    std::array<int, 7> lv;  // the diagnosis rooms in their order, then 0
    int heal;               // the treatment room
    int cure_value;         // the cure value that a full recovery takes
    int mood;               // how the patient arrives, 0 to 100 each
    int warm;
    int thirsty;      // low is thirsty
    int money_index;  // the fee in tenths
    int kills;        // 1: a failed treatment kills
    int death_cd;     // seconds that the patient has, 0 for ever
    int drop_item;
    int drop_rate;  // in hundredths of a percent, as the two after it
    int drop_rate2;
    int thank;  // 1: a cure may be praised
    int thank_rate;
    int tech_type;     // the research that opens the disease
    int stage_factor;  // what a challenge stage makes of it, in tenths
    int mood_index;
    int thirsty_index;
    int drop_index;
    int death_rate;
    static Table<DiseaseRow> table;
};

// Comes with the mid-autumn festival only, at any level, and so often a day. Nobody else has this disease.
inline constexpr int festival_patient = 300011, festival_disease = 200011, festival_patients_a_day = 15;

// Takes five times as long as others, pays five times as much for a cure, and suspends whoever fails it.
// Nobody else has this disease.
inline constexpr int important_patient = 300010, important_disease = 200010;

// A kind of patient: someone with a face and a disease. Its id is also its model's.
struct PatientRow : TableRow<PatientRow> {
    int id;
    int disease;
    int unlock_level;
    int image_id1;     // the portrait
    int image_healed;  // the portrait after a cure
    int is_marked;     // 1: marked in the handbook
    int sex_identify;
    int txt;  // what the emergency window says of the kind, a format with the size of the batch
    static Table<PatientRow> table;
};

// What brings a patient here, by the numbers that travel; data/purposes.h tells what that means for them.
enum class PatientEvent {
    normal = 0,
    emergency = 1,
    union_quest = 3,
    stage = 4,
    transferred = 5,  // from a member of the union
    tournament = 10,
    summer = 11,
};

// Which kinds come to a hospital of this level, and how many levels ago each began to. Those who bring an
// event of their own are not among them.
struct OpenPatient {
    int id;
    int p;
};
std::vector<OpenPatient> initPatient(int hospital_level);

// A trait that makes a patient harder to treat, in three levels.
struct AffixRow : TableRow<AffixRow> {
    int id;
    int desc;
    std::array<int, 3> hospital_levels;
    static Table<AffixRow> table;
};

// How patients flow at a hospital level. The id is 8000 + the level.
struct PatientFlowRow : TableRow<PatientFlowRow> {
    int id;
    int frequency;  // seconds between two arrivals
    int max;        // patients in the hospital at once
    int cap;        // patients in a day
    int cost1;      // the price of more patients today, twice
    int cost2;
    int max_affix;                // patients with traits in a day
    int max_litter;               // pieces of litter on the map
    int max_staff;                // members of staff
    int tournament_cure_percent;  // percent by which each place of the tournament raises the cure value
    int union_cure_value;         // the cure value of union patients in quests of kind 10
    int union_trait_cure_value;   // and of kind 11
    std::array<int, 25> p;        // patient kinds to draw from
    std::array<int, 25> r;        // their weights in percent, up to the first 0

    static const PatientFlowRow* of(int hospital_level) { return get(8000 + hospital_level); }
    static Table<PatientFlowRow> table;
};

// Which kinds a hospital of this level draws most: those unlocked min to max levels ago, in rate percent of
// the arrivals.
struct PatientMixRow : TableRow<PatientMixRow> {
    int id;
    std::array<int, 18> max;
    std::array<int, 18> rate;
    static Table<PatientMixRow> table;
};

// The patient kinds that the emergency window offers at a hospital level.
struct EmergencyKindsRow : TableRow<EmergencyKindsRow> {
    int id;
    std::vector<int> un_lock_disease;
    static Table<EmergencyKindsRow> table;
};

// Of the batches on offer, each is free once a day. These are the gems for a second time, and for other ones.
inline constexpr int emergency_batches = 3, emergency_retry_price = 15, other_batches_price = 20;

// A batch of emergency patients. The id is 80000 + 10 x the hospital level + the variant, 1 to 3.
struct EmergencyRow : TableRow<EmergencyRow> {
    int id;
    int patient;
    int num;
    int time;       // seconds for the whole batch
    int frequency;  // seconds between two arrivals
    int item;
    int item_num;  // for each patient cured
    int exp;       // likewise, when everybody is
    int text1;
    int text2;

    // Each level has three, with a place for each; without some of its own, those of the highest below it
    // hold. Null while the level is too low.
    static const EmergencyRow* at(int hospital_level, int place);
    int place() const { return id % 10; }
    // Each cure brings more with every other one: whoever takes on more than they can do had better not.
    std::int64_t experienceFor(int cured) const { return std::int64_t{exp} * cured * cured / num; }
    static Table<EmergencyRow> table;
};
