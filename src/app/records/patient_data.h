#pragma once

#include <map>

// The kinds of patients that may come: those that the hospital's level has opened, by their row in the
// patient table.
struct patient_data {
    // How many levels ago each was opened.
    std::map<int, int> kinds;
};

// Finds them anew, for the level of now.
const patient_data& initPatient();
