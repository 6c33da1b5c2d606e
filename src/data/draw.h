// How the tables draw by chance.
#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <optional>
#include <span>

// What a roll from 1 to 100 draws when the slots have these chances in percent: they count up to the first 0.
// Nothing when the roll lies beyond them.
std::optional<std::size_t> drawSlot(std::span<const int> chances, int roll);

// The first row that the roll reaches, when the chances of all are counted up; the end when it lies beyond
// them. `chanceOf` gives the chance of a row.
template <class Rows, class Chance>
auto drawRow(const Rows& rows, int roll, Chance chanceOf) {
    return std::ranges::find_if(rows,
                                [&](const auto& row) { return (roll -= std::invoke(chanceOf, row)) <= 0; });
}
