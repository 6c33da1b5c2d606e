/*
 * Binds the tables of diseases, patients and arrivals to their rows, and answers two questions by
 * hospital level. EmergencyRow::at searches downwards for a batch, while initPatient filters all
 * kinds of patients by the level that unlocks them. Both work on the loaded tables and keep no
 * state of their own.
 */
#include "data/patients.h"

// Several columns are named unlike their fields: vod fills cure_value, dol fills kills and
// vod_index fills stage_factor. Renaming a field is harmless, but the quoted names have to match
// the table.
Table<DiseaseRow> DiseaseRow::table = {
    "disease",
    {
        {"name", &Row::name, text_id},
        {"new_desc", &Row::new_desc, text_id},
        {"message1", &Row::message, text_id},
        {"thank_txt", &Row::thanks, text_id},
        {"patient_img", &Row::patient_img},
        {"lv1", &Row::lv, "build"},
        {"heal", &Row::heal, "build"},
        {"vod", &Row::cure_value},
        {"mood", &Row::mood},
        {"warm", &Row::warm},
        {"thirsty", &Row::thirsty},
        {"money_index", &Row::money_index},
        {"dol", &Row::kills},
        {"death_cd", &Row::death_cd},
        {"drop_item", &Row::drop_item, item_id},
        {"drop_rate", &Row::drop_rate},
        {"drop_rate2", &Row::drop_rate2},
        {"thank", &Row::thank},
        {"thank_rate", &Row::thank_rate},
        {"tech_type", &Row::tech_type, "tech"},
        {"vod_index", &Row::stage_factor},
        {"mood_index", &Row::mood_index},
        {"thirsty_index", &Row::thirsty_index},
        {"drop_index", &Row::drop_index},
        {"deathcd_rate", &Row::death_rate},
    },
};

Table<PatientRow> PatientRow::table = {
    "patient",
    {
        {"disease", &Row::disease, "disease"},
        {"unlock_level", &Row::unlock_level},
        {"image_id1", &Row::image_id1},
        {"image_feal", &Row::image_healed},
        {"excla_mark", &Row::is_marked},
        {"sex_identify", &Row::sex_identify},
        {"txt", &Row::txt, text_id},
    },
};

Table<AffixRow> AffixRow::table = {
    "affix",
    {
        {"desc", &Row::desc, text_id},
        {"lvl1", &Row::hospital_levels},
    },
};

// p1 and r1 fill two arrays that belong together: r[i] is the weight of the kind in p[i], so both
// must keep the same order.
Table<PatientFlowRow> PatientFlowRow::table = {
    "queue",
    {
        {"frequency", &Row::frequency},
        {"max", &Row::max},
        {"cap", &Row::cap},
        {"cost1", &Row::cost1},
        {"cost2", &Row::cost2},
        {"max_affix", &Row::max_affix},
        {"max_laji", &Row::max_litter},
        {"maxstaff", &Row::max_staff},
        {"jjc_curebar", &Row::tournament_cure_percent},
        {"supercure", &Row::union_cure_value},
        {"superaffix", &Row::union_trait_cure_value},
        {"p1", &Row::p, "patient"},
        {"r1", &Row::r},
    },
};

Table<PatientMixRow> PatientMixRow::table = {
    "section",
    {
        {"p1_max", &Row::max},
        {"p1_rate", &Row::rate},
    },
};

// The numbers in this column refer to patients, although its name speaks of diseases.
Table<EmergencyKindsRow> EmergencyKindsRow::table = {
    "locklist",
    {
        {"un_lock_disease", &Row::un_lock_disease, "patient"},
    },
};

Table<EmergencyRow> EmergencyRow::table = {
    "emergency",
    {
        {"patient", &Row::patient, "patient"},
        {"num", &Row::num},
        {"time", &Row::time},
        {"frequency", &Row::frequency},
        {"item", &Row::item, item_id},
        {"item_num", &Row::item_num},
        {"exp", &Row::exp},
        {"text1", &Row::text1, text_id},
        {"text2", &Row::text2, text_id},
    },
};

const EmergencyRow* EmergencyRow::at(int hospital_level, int place) {
    // For level 12 and place 2 this tries 80122, then 80112, and so on down to level 1. Each place
    // falls back by itself, so the three batches on offer may stem from different levels. A place
    // of 10 or more would run into the ids of a higher level: level 5 with place 12 gives 80062,
    // which is place 2 of level 6.
    for (int level = hospital_level; level > 0; --level) {
        if (const auto* const row = get(80000 + 10 * level + place)) return row;
    }
    return nullptr;
}

std::vector<OpenPatient> initPatient(int hospital_level) {
    std::vector<OpenPatient> open;
    for (const PatientRow& patient : PatientRow::all()) {
        // The level is checked first, so p is never negative: at level 10, a kind unlocked at 3
        // gets 7, and one unlocked at 10 gets 0. The festival's patient is left out whatever the
        // level.
        if (patient.unlock_level <= hospital_level && patient.id != festival_patient) {
            open.push_back({patient.id, hospital_level - patient.unlock_level});
        }
    }
    return open;
}
