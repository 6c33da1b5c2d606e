#pragma once

#include <string>

struct PatientRow;

// Whoever is away cures only what they have cured themselves before. Of all that could be cured here and
// never was, this is what most patients will have; or null.
const PatientRow* untriedCure();
std::string askToCure(const PatientRow& untried);
