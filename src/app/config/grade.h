#pragma once

#include "engine/geometry.h"

// How good a piece of equipment or one of its attributes is, from 1: a word for it, by its text id, and the
// colour in which it is written.
struct Grade {
    int word;
    engine::Color color;
};
const Grade& gradeOf(int grade);
