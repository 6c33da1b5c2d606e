// Traits that make some patients harder to treat.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

enum class Affix {
    resistance = 1000,  // a treatment does little
    serious,            // it needs more, from the beginning
    complication,       // a diagnosis may find something new
    worsening,          // it needs more every minute
    hidden_illness,     // every step takes longer
    irritable,
    rare,  // it wears out whoever treats it
};

// What a trait does at the patient's level of it, in percent or as an amount; 0 without the trait.
int getTraitValue(const Patient& patient, Affix affix);
// One sees that a trait makes itself felt.
void showAffix(Hospital& hospital, const Person& person, Affix affix);
// From now on the patient needs a higher cure value, if it has the trait and chance wants it.
void needMoreCure(Hospital& hospital, const Person& person, Affix affix);

// One to three traits, and their levels.
std::map<int, int> drawAffixes(engine::Random& chance);
// After an ordinary arrival somebody like it may ask to come, with traits.
void offerAffixes(Hospital& hospital, int kind);

}  // namespace hospital
