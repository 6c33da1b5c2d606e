#pragma once

#include <string>

#include "data/items.h"
#include "engine/geometry.h"

// How good a piece of equipment or one of its attributes is, from 1: a word for it, by its text id, the
// colour in which it is written, and the cell in which it lies.
struct Grade {
    int word;
    engine::Color color;
    const char* cell;
};
const Grade& gradeOf(int grade);

// Its name and its grade: "Crystal Syringe (Orange)".
std::string gradedName(const vexa_table_equip& piece);
