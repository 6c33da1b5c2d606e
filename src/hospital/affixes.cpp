/*
 * Draws traits for extra patients, looks up how strong a trait is and raises the cure a patient
 * needs because of it. offerAffixes sends the drawn traits out with an Offer, and a patient
 * carries them as a map from trait to level. needMoreCure adds to the need at each call, so the
 * callers decide how often a trait strikes.
 */
#include "hospital/affixes.h"

#include <algorithm>

#include "data/patient_gifts.h"
#include "data/patients.h"

namespace hospital {

int getTraitValue(const Patient& patient, Affix affix) {
    const auto found = patient.affixes.find(static_cast<int>(affix));
    const auto* const row = AffixRow::get(static_cast<int>(affix));
    if (found == patient.affixes.end() || !row) return 0;
    // Levels 1 to 3 stand at places 0 to 2; a level outside is moved to the nearer end first.
    return row->hospital_levels[static_cast<std::size_t>(std::clamp(found->second, 1, 3)) - 1];
}

void showAffix(Hospital& hospital, const Person& person, Affix affix) {
    hospital.tell(Effect{person.id, Shown::feels_trait, static_cast<int>(affix)});
}

void needMoreCure(Hospital& hospital, const Person& person, Affix affix) {
    Patient& patient = hospital.patient(person.id);
    const auto* const disease = DiseaseRow::get(patient.m);
    int percent = getTraitValue(patient, affix);
    if (!percent || !disease) return;
    if (affix == Affix::complication) {
        if (!hospital.chance.happens(percent)) return;
        // For this trait the value was the chance that it strikes; what it then adds is a fixed
        // tenth.
        percent = 10;
    }
    patient.needs_more += disease->cure_value * percent / 100;
    showAffix(hospital, person, affix);
}

std::map<int, int> drawAffixes(engine::Random& chance) {
    const int roll = chance.between(1, 10000);
    // One trait for 15 percent of the rolls, two for 35 and three for 50.
    const std::size_t count = roll <= 1500 ? 1 : roll <= 5000 ? 2 : 3;
    std::map<int, int> affixes;
    // A trait drawn twice uses up a draw without adding one. The limit ends the loop in any case,
    // at the price that there may rarely be fewer traits than rolled.
    for (int draws = 0; draws < 21 && affixes.size() < count; ++draws) {
        const int id = chance.between(1000, 1006);
        if (!affixes.contains(id)) affixes[id] = chance.between(1, 3);
    }
    return affixes;
}

void offerAffixes(Hospital& hospital, int kind) {
    const Conditions& now = hospital.conditions;
    const auto* const row = PatientRow::get(kind);
    if (!row || kind == important_patient || now.level < traits_from_level ||
        now.affix_patients >= mostWithTraits(now.level, now.union_level))
        return;
    const int known_for = now.level - row->unlock_level;
    // The longer a kind has been unlocked, the likelier an offer: unlocked at level 10, it has 3
    // percent at level 15, 4 at level 20 and 5 at level 25.
    const int percent = known_for <= 5 ? 3 : known_for < 15 ? 4 : 5;
    if (hospital.chance.happens(percent)) hospital.tell(Offer{kind, drawAffixes(hospital.chance)});
}

}  // namespace hospital
