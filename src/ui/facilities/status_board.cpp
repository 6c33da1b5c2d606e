/*
 * Grades the hospital's plants and heating against its number of patients and shows the result
 * twice: as two lamps and a number on a sign on the map, and as two cards in a window. One table
 * of lines drives both, so sign and window reach their grades by the same path. Both refresh when
 * the devices change and again every two seconds, because the number of patients also counts and
 * no change of it is listened for here.
 */
#include "ui/facilities/status_board.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/devices/device_mgr.h"
#include "app/life/on_show.h"
#include "app/map/objects_loader.h"
#include "data/lang.h"
#include "data/life_rules.h"
#include "engine/layout.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/bar.h"

using engine::Label;
using engine::Panel;
using engine::Point;
using engine::Sprite;
using engine::widget;

namespace {

constexpr double look_seconds = 2;
constexpr int first_grade_name = 603254;

// One row for each lamp and card. StatusBoard pairs the rows with lamps_ by index, so the table
// and that array need the same length.
struct Line {
    Comforts what;
    int Comfort::*points;
    const char* card;
    // On the sign.
    Point lamp;
    int first_effect, next_grade;
    // What is worn does nothing for anybody, but for heaters: 0.
    int worn_first;
};
constexpr Line lines[] = {
    {Comforts::plants, &Comfort::plants, "greenery", {34, 44}, 675505, 675513, 692600},
    {Comforts::heating, &Comfort::air, "warmth", {57, 32}, 675509, 675514, 0},
};
// Indexed by the grade minus one, so grades must run from 1 to 4.
constexpr const char* faces[] = {"very_poor", "poor", "good", "very_good"};

// The digits stand on the slanted board, one lower than the other.
constexpr Point first_digit{46, 57}, to_next_digit{8.5f, -4.25f};

int patients() {
    const auto* const hospital = OnShow::getInstance().hospital();
    return hospital ? hospital->patientCount() : 0;
}

// The pointer to member picks the plants' or the air's points out of the same Comfort, so both
// rows share this one calculation.
ComfortGrade gradeOf(const Line& line) {
    return gradeOf(line.what, DeviceMgr::getInstance().comfort().*line.points, patients());
}

int wornPlants() {
    auto& devices = DeviceMgr::getInstance();
    return static_cast<int>(std::ranges::count_if(devices.wornDevices(), [&](const std::string& id) {
        return devices.find(id)->getDeviceExType() == DeviceKind::plant;
    }));
}

// With nothing missing the text is empty. Worn plants come before new ones: with 3 worn and 5
// missing, the text is about the 3. Heating has worn_first 0, so it skips the count and speaks of
// what is missing.
std::string wayToNextGrade(const Line& line, int missing) {
    if (!missing) return "";
    const int worn = line.worn_first ? wornPlants() : 0;
    return worn ? fillText(line.worn_first, worn) : fillText(line.next_grade, missing);
}

}  // namespace

// --- On the map

void StatusBoard::begin() {
    EntryBuilding* const board = ObjectsLoader::getInstance().building("statusboard");
    if (!board) return;
    board_ = *board;
    engine::spriteFrames().load("time/time_card.plist");
    for (std::size_t i = 0; i < lamps_.size(); ++i) {
        auto& lamp = board->add<Sprite>("status_board/scene_status_1.png");
        lamp.setPosition(lines[i].lamp);
        lamps_[i] = lamp;
    }
    board->every(look_seconds, [this] { refresh(); });
    devices_ = DeviceMgr::getInstance().changed.listen([this] { refresh(); });
    // Not before the lamps are made: refresh uses each handle in lamps_.
    refresh();
}

void StatusBoard::refresh() {
    if (!board_ || !app().isMyCity) return;
    for (std::size_t i = 0; i < lamps_.size(); ++i)
        lamps_[i]->setImage("status_board/scene_status_" + std::to_string(gradeOf(lines[i]).grade) + ".png");
    // shown_ starts at -1, so that a hospital with 0 patients gets its digit too.
    if (shown_ != patients()) showNumber(patients());
}

void StatusBoard::showNumber(int patients) {
    shown_ = patients;
    for (const auto& digit : digits_) {
        if (digit) digit->remove();
    }
    digits_.clear();
    const std::string text = std::to_string(patients);
    // The number is centred on first_digit. For 123 the middle is 1, so the digits stand at x
    // 37.5, 46 and 54.5 and at y 61.25, 57 and 52.75. A single digit stands on first_digit itself.
    const float middle = static_cast<float>(text.size() - 1) / 2;
    for (std::size_t i = 0; i < text.size(); ++i) {
        auto& digit = board_->add<Sprite>(std::string("#time_number_000") + text[i]);
        digit.setScale(0.62f);
        const float steps = static_cast<float>(i) - middle;
        digit.setPosition(first_digit + Point{to_next_digit.x * steps, to_next_digit.y * steps});
        digits_.emplace_back(digit);
    }
}

// --- The window

StatusBoardView::StatusBoardView(Panel& window) : window_(window) {
    devices_ = DeviceMgr::getInstance().changed.listen([this] { show(); });
    window.every(look_seconds, [this] { show(); });
    show();
}

void StatusBoardView::show() {
    widget<Label>(window_, "patients").setText(std::to_string(patients()));
    for (const Line& line : lines) {
        const ComfortGrade grade = gradeOf(line);
        auto& card = widget<Panel>(window_, line.card);
        widget<Sprite>(card, "face").setImage(std::string("status_board/") + faces[grade.grade - 1] + ".png");
        // The texts of the four grades follow each other: grade 3 takes 603254 + 2 = 603256.
        widget<Label>(card, "grade").setText(getlang(first_grade_name + grade.grade - 1));
        widget<Label>(card, "effect").setText(getlang(line.first_effect + grade.grade - 1));
        // A share of 0 still shows 4 percent of the bar.
        widget<engine::Bar>(card, "share").setPercent(std::max(4.f, 100 * grade.share));
        widget<Label>(card, "next").setText(wayToNextGrade(line, grade.missing));
        card.find("best")->setVisible(!grade.missing);
    }
    window_.arrange();
}
