#pragma once

#include "engine/node.h"

struct PatientRow;

// All about one disease: who has it, the rooms on its way, and what its patients may leave behind. The card
// lies over a window, or over the hospital.
void showDiseaseCard(engine::Node& over, const PatientRow& patient, int z = 1);
