// What all windows tell about a quest of the union in the same way.
#pragma once

#include <string>

#include "app/unions/union_quests.h"

struct UnionQuestRow;

std::string pictureOf(const UnionQuestRow& quest);
// "Cure 12 patients: a cold".
std::string wordsOf(const UnionQuestRow& quest);
bool isSuper(const UnionQuestRow& quest);
// "4/12".
std::string progressOf(const UnionQuest& quest);
