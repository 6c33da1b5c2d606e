/*
 * Turns the records of unions into pictures and words, so that the windows about them look alike.
 * The badge, pennants and grade put image paths together from numbers in the data and set them on
 * sprites found by name. Languages, doors and titles go through textAt, which looks a number up in
 * a table of text ids. None of it keeps any state.
 */
#include "ui/unions/union_signs.h"

#include <algorithm>
#include <array>
#include <cstdio>

#include "app/display.h"
#include "data/dirty_words.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"

namespace {

constexpr std::array<int, UnionRules::languages> languages = {
    600509, 600511, 600512, 600510, 600513, 600515, 600514, 600508, 600524, 600525, 600526, 600527, 600528};
// The ids don't run in order, so the place in the array decides: door 2 has 609309, not 609308.
constexpr std::array doors = {609307, 609309, 609308};
constexpr std::array titles = {609318, 609317, 609316};

template <std::size_t count>
std::string textAt(const std::array<int, count>& texts, int number) {
    // Numbers start at 1, and those outside the table get its nearest end: of three doors, 0 gives
    // the first and 9 the third.
    const int place = std::clamp(number, 1, static_cast<int>(count)) - 1;
    return std::string(getlang(texts.at(static_cast<std::size_t>(place))));
}

}  // namespace

void showBadge(engine::Node& badge, const UnionBadge& shown) {
    if (!shown.ground) return;  // there is no union
    const std::string folder = "grang/union_badge/";
    char number[8];
    // Icon numbers are filled up to four digits in the file names: 7 becomes badge_icon_0007.png.
    std::snprintf(number, sizeof number, "%04d", shown.icon);
    engine::widget<engine::Sprite>(badge, "ground")
        .setImage(folder + "badge_" + std::to_string(shown.ground) + "_" + std::to_string(shown.color) +
                  ".png");
    engine::widget<engine::Sprite>(badge, "symbol").setImage(folder + "badge_icon_" + number + ".png");
}

void showPennants(engine::Node& window, const UnionBadge& own) {
    // A badge without a ground leaves the pennants as the window has them.
    if (!own.ground) return;
    engine::widget<engine::Sprite>(window, "pennants")
        .setImage("union/pennants_" + std::to_string(own.color) + ".png");
}

void showGrade(engine::Node& row, std::int64_t contribution) {
    const auto& grade = MemberGradeRow::of(contribution);
    const std::string picture = "grang/union_contribution/contri_level_";
    engine::widget<engine::Sprite>(row, "grade").setImage(picture + std::to_string(grade.title()) + ".png");
    engine::widget<engine::Sprite>(row, "stars")
        .setImage(picture + "star_" + std::to_string(grade.stars()) + ".png");
}

std::string languageOf(const UnionRules& rules) {
    return textAt(languages, rules.language);
}

std::string doorOf(const UnionRules& rules) {
    return textAt(doors, static_cast<int>(rules.door));
}

std::string titleText(UnionTitle title) {
    return textAt(titles, static_cast<int>(title));
}

std::string shownText(const std::string& text) {
    return filterDirtyWords(text).text;
}

std::string shownName(const std::string& name) {
    constexpr int widest = 22;
    // The words are masked before the cut; the other way round, a word cut in two might pass the
    // filter.
    return getShortName(shownText(name), widest);
}
