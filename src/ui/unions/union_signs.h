// What all windows about unions show in the same way.
#pragma once

#include <cstdint>
#include <string>

#include "app/unions/union_records.h"
#include "engine/node.h"

// Fills a `union_badge` of the kit.
void showBadge(engine::Node& badge, const UnionBadge& shown);
// Those of the kit's `clubhouse`, in the colour of a union.
void showPennants(engine::Node& window, const UnionBadge& own);

// What somebody has given to their union: fills the images "grade" and "stars".
void showGrade(engine::Node& row, std::int64_t contribution);

// As players read it: a language by its own name, a door by whom it lets in, a title by its word.
std::string languageOf(const UnionRules& rules);
std::string doorOf(const UnionRules& rules);
std::string titleText(UnionTitle title);
// Without masked words; a name is cut where it gets too long.
std::string shownText(const std::string& text);
std::string shownName(const std::string& name);
