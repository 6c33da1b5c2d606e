/*
 * Turns a grade number into its word and its cell picture, and puts that word behind an item's
 * name.
 */
#include "app/config/grade.h"

#include <algorithm>
#include <array>

#include "data/lang.h"

namespace {

constexpr std::array<Grade, 6> grades = {{
    {609119, "kit/cell_green.png"},
    {609120, "kit/cell_blue.png"},
    {609121, "kit/cell_purple.png"},
    {609122, "kit/cell_orange.png"},
    {609123, "kit/cell_red.png"},
    {631413, "kit/cell_black.png"},
}};

}  // namespace

const Grade& gradeOf(int grade) {
    // Grades count from 1, the array from 0. A number out of range takes the nearer end: 0 gives
    // the first row, 9 the last.
    return grades[static_cast<std::size_t>(std::clamp(grade, 1, static_cast<int>(grades.size())) - 1)];
}

std::string gradedName(const GearRow& piece) {
    constexpr int name_and_grade = 676700;
    return fillText(name_and_grade, getlang(piece.name), getlang(gradeOf(piece.grade).word));
}
