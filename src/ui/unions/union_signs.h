// What all windows about unions show in the same way.
#pragma once

#include <string>

#include "app/unions/union_records.h"
#include "engine/node.h"

// Fills a `union_badge` of the kit.
void showBadge(engine::Node& badge, const UnionBadge& shown);

// As players read it: a language by its own name, a door by whom it lets in, a title by its word.
std::string languageOf(const UnionRules& rules);
std::string doorOf(const UnionRules& rules);
std::string titleText(UnionTitle title);
// Without masked words.
std::string shownText(const std::string& text);
