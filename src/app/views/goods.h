#pragma once

#include <cstdint>
#include <string>

#include "engine/node.h"

// What a quest pays, a letter brings or a wheel holds: an `item` of the kit, with the thing's picture and how
// many there are. Equipment lies in the colour of its grade.
engine::NodePtr makeGoods(int item, std::int64_t count);
// Fills one that stands in a layout. 0 isn't written.
void showGoods(engine::Node& goods, int item, std::int64_t count);
// So many times as large as elsewhere, from now on. It is drawn anew: a scale would only stretch it.
void enlargeGoods(engine::Node& goods, float times);

// A number where there is little room. From a million on it looks as texts 606482 and 606483: 1.2M, 120万.
std::string shortNumber(std::int64_t number, int decimals = 1);

std::string cellOf(int item);

// The words about a thing. How much a book of experience teaches goes by the hospital's level.
std::string wordsAboutGoods(int item, int text, int hospital_level);
