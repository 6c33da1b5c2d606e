/*
 * Turns the attribute codes and raw values of gear lines into texts, pictures and colours. Values
 * go through shown first, so comparisons use the whole number that the player reads and not the
 * raw value. showLine fills the parts of a row that describe one line; showChange adds the
 * comparison with another line through showDifference.
 */
#include "ui/staff/gear_lines.h"

#include <algorithm>
#include <array>

#include "app/config/grade.h"
#include "app/views/ink.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"

using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int top_value = 603242;

bool isSpeed(int attribute) {
    return attribute == static_cast<int>(StaffAttribute::work_speed);
}

// As it is read: work speed in whole percent.
int shown(int attribute, int value) {
    // Work speed is kept in hundredths of a percent and the division drops the rest: 799 becomes
    // 7. Other attributes stay as they are.
    return isSpeed(attribute) ? value / 100 : value;
}

std::string written(int attribute, int value) {
    const int number = shown(attribute, value);
    return isSpeed(attribute) ? asPercent(number) : std::to_string(number);
}

// Compares the numbers as shown: for work speed, 1450 counts as the top of a range up to 1499,
// since both read 14. Without a range nothing is the top.
bool isTop(const GearPiece::Line& line, int grade) {
    const auto range = polishRange(grade, static_cast<StaffAttribute>(line.attribute));
    return range && shown(line.attribute, line.value) >= shown(line.attribute, range->max);
}

}  // namespace

int nameOf(int attribute) {
    constexpr int first_text = 510000;
    // The text ids follow the order of the codes from cure on, so the code two after cure gives
    // 510002.
    return first_text + attribute - static_cast<int>(StaffAttribute::cure);
}

std::string signOf(int attribute) {
    constexpr std::array signs = {"cross", "clock", "heart", "energy", "mood"};
    // A code outside the five falls to the nearest end: below cure it gives "cross", above the
    // last one "mood".
    const int place = std::clamp(attribute - static_cast<int>(StaffAttribute::cure), 0, 4);
    return std::string("kit/icon_") + signs[static_cast<std::size_t>(place)] + ".png";
}

std::string valueOf(const GearPiece::Line& line) {
    return "+" + written(line.attribute, line.value);
}

std::string rangeOf(int attribute, int grade) {
    const auto range = polishRange(grade, static_cast<StaffAttribute>(attribute));
    return range ? written(attribute, range->min) + "~" + written(attribute, range->max) : "";
}

void showLine(Panel& row, const GearPiece::Line& line, int grade) {
    widget<Sprite>(row, "band").setImage(gradeOf(line.band).cell);
    widget<Sprite>(row, "attribute").setImage(signOf(line.attribute));
    widget<Label>(row, "gives").setText(std::string(getlang(nameOf(line.attribute))) + " " + valueOf(line));
    const std::string range = rangeOf(line.attribute, grade);
    widget<Label>(row, "range")
        .setText(isTop(line, grade) ? std::string(getlang(top_value))
                 : range.empty()    ? ""
                                    : "(" + range + ")");
}

void showDifference(Label& change, int more, bool in_percent) {
    change.setVisible(more != 0);
    // Only the plus has to be added, as a negative number brings its own sign.
    change.setText((more > 0 ? "+" : "") + (in_percent ? asPercent(more) : std::to_string(more)));
    change.setColor(more > 0 ? ink::gain : ink::lack);
}

void showChange(Panel& row, const GearPiece::Line& now, const GearPiece::Line* before) {
    const bool compares = before && before->attribute == now.attribute;
    // Both values are cut to what is shown before they are subtracted, so the change agrees with
    // the numbers on screen. For work speed, 799 against 700 gives 0, and 800 against 799 gives 1.
    const int more = compares ? shown(now.attribute, now.value) - shown(now.attribute, before->value) : 0;
    showDifference(widget<Label>(row, "change"), more, isSpeed(now.attribute));
}
