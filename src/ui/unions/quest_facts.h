// What all windows tell about a quest of the union in the same way.
#pragma once

#include <string>

#include "app/unions/union_quests.h"

struct vexa_table_task;

std::string pictureOf(const vexa_table_task& quest);
// "Cure 12 patients: a cold".
std::string wordsOf(const vexa_table_task& quest);
bool isSuper(const vexa_table_task& quest);
// "4/12".
std::string progressOf(const UnionQuest& quest);
