#pragma once

#include <string>

#include "data/items.h"

// How good a piece of equipment or one of its attributes is, from 1: a word for it, by its text id, and
// the cell in which it lies: its colour says it, never that of the words.
struct Grade {
    int word;
    const char* cell;
};
const Grade& gradeOf(int grade);

// Its name and its grade: "Crystal Syringe (Orange)".
std::string gradedName(const GearRow& piece);
