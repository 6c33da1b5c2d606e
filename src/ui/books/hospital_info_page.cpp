/*
 * Fills the first page of the books from the hospital's records. The constructor wires the
 * buttons, starts listening, and draws everything once. After that a change in the score redraws
 * the figures, and a change in the bill redraws the bill alone. Drawing the figures also watches
 * the level, and asks for a new bill when it has moved.
 */
#include "ui/books/hospital_info_page.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <span>
#include <string>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/controls/tips_control.h"
#include "app/display.h"
#include "app/hospital_info.h"
#include "app/progress/achievements.h"
#include "app/progress/better_rooms.h"
#include "app/progress/daily_bill.h"
#include "app/progress/hospital_score.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/staff_roster.h"
#include "app/views/send_once.h"
#include "app/views/windows.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/progress.h"
#include "data/quests.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/windows/figures.h"
#include "ui/windows/state_bar.h"

using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

void showExperience(Panel& bar, int level, std::int64_t experience) {
    constexpr int top = 631511;
    const auto* const row = HospitalLevelRow::get(level);
    if (!row) return;
    // The top level has no next goal, so 0 is handed over as the goal and words take the place of
    // the fraction. They are written after showProgress(), so that they stand last.
    const bool is_top = isTopLevel(level);
    showProgress(bar, {experience, is_top ? 0 : row->exp});
    if (is_top) widget<Label>(bar, "fraction").setText(getlang(top));
}

// What an hour of cures is worth: so long until the next level.
void showWayToNextLevel(Label& words, int level, std::int64_t experience) {
    constexpr int by_cures_alone = 691811;
    const auto* const row = HospitalLevelRow::get(level);
    const double in_an_hour = learnedInAnHour();
    // The return below leans on this condition: past it the row is there and the hourly gain is
    // above 0, so neither a null row nor a division by zero reaches the sum.
    words.setVisible(row && !isTopLevel(level) && in_an_hour > 0);
    if (!words.visible()) return;
    constexpr double hour = 3600, quarter = 900, minute = 60;
    const double seconds = hour * static_cast<double>(row->exp - experience) / in_an_hour;
    // The time is rounded up, to whole minutes below a quarter of an hour and to whole quarters
    // from there on: 610 seconds become 660, and 1000 become 1800.
    const double step = seconds < quarter ? minute : quarter;
    words.setText(fillText(by_cures_alone, formatTime(std::llround(std::ceil(seconds / step) * step))));
}

using Part = std::pair<const char*, int>;

// A bar of several colours, each as long as its part of the whole.
void showParts(Panel& bar, std::span<const Part> parts, int whole) {
    constexpr float all = 816, gap = 3, shortest = 16;
    const auto count = std::ranges::count_if(parts, [](const Part& part) { return part.second > 0; });
    // What is left once each visible piece has its shortest length and the gaps between them are
    // taken off. Two pieces leave 816 - 38 + 3 = 781; with amounts 30 and 10 of 40 they become
    // 601.75 and 211.25 long, which with one gap makes 816 again. The amounts must add up to the
    // whole, or the bar isn't filled exactly.
    const float free = all - static_cast<float>(count) * (shortest + gap) + gap;
    bar.setVisible(whole > 0);
    for (const auto& [name, amount] : parts) {
        auto& piece = widget<Sprite>(bar, name);
        piece.setVisible(amount > 0);
        if (amount > 0)
            piece.setSize({shortest + free * static_cast<float>(amount) / static_cast<float>(whole),
                           piece.size().height});
    }
}

}  // namespace

HospitalInfoPage::HospitalInfoPage(Panel& page) : page_(page) {
    widget<engine::Button>(page, "avatar").onClick([] { openWindow(DialogId::avatar); });
    widget<engine::Button>(page, "medal").onClick([] { sendOnce("achievement_finish_lst"); });
    widget<engine::Button>(page, "today").onClick([] { openWindow(DialogId::patient_limit); });
    for (const auto& [name, help] : {std::pair{"help_patients", TipsControl::Help::patients_so_far},
                                     std::pair{"help_score", TipsControl::Help::hospital_score}}) {
        auto& button = widget<engine::Button>(page, name);
        // The reference stays valid after the loop, since it refers to the widget in the page and
        // not to a local copy.
        button.onClick([&button, help] { TipsControl::getInstance().explain(help, button); });
    }
    auto& statistics = HospitalScore::getInstance();
    // This comes before the listener is set. If it announces a change at once, this page doesn't
    // hear it, and showFigures() below draws the outcome anyway.
    statistics.hospitalGrade();
    changed_ = statistics.changed.listen([this] { showFigures(); });
    bill_told_ = DailyBill::getInstance().changed.listen([this] { showBill(); });
    showHospital();
    showFigures();
    showBill();
}

// Nobody is surprised in the morning.
void HospitalInfoPage::showBill() {
    constexpr int tomorrows = 690505;
    const auto coins = DailyBill::getInstance().next();
    auto& bill = widget<Label>(page_, "bill");
    // With nothing to pay the line is hidden. The page is arranged afterwards, because the line
    // may have come, gone or changed its length.
    bill.setVisible(coins > 0);
    bill.setText(fillText(tomorrows, formatNumber(coins)));
    page_.arrange();
}

// Called from the constructor alone: neither listener comes here, so head and medal stay as they
// were when the page was made.
void HospitalInfoPage::showHospital() {
    const auto& honours = Achievements::getInstance();
    const auto& medal = MedalRow::of(honours.points());
    widget<Sprite>(page_, "head").setImage(headPicture(honours.getHead()));
    widget<Sprite>(page_, "badge").setImage("achievement/achieve_badge/" + std::string(medal.image));
    widget<Label>(page_, "medal_name").setText(getlang(medal.name));
}

void HospitalInfoPage::showFigures() {
    const auto& hospital = HospitalInfo::getInstance();
    // The remembered level starts at 0, so the first drawing asks for the bill at any other level.
    // The new level is stored before ask() runs; should that lead back here, the same level isn't
    // asked for twice.
    const int level = hospital.getLevel();
    // With each level, the night has earned something else.
    if (std::exchange(billed_at_, level) != level) DailyBill::getInstance().ask();
    widget<Label>(page_, "name").setText(nameOfHospital(hospital.getName()));
    widget<Label>(page_, "level").setText(std::to_string(level));
    showExperience(widget<Panel>(page_, "experience"), level, hospital.getExperienceVal());
    showWayToNextLevel(widget<Label>(page_, "next_level"), level, hospital.getExperienceVal());

    // Each figure is a panel with a label called "value" in it.
    const auto show = [this](const char* figure, const std::string& text) {
        widget<Label>(widget<Panel>(page_, figure), "value").setText(text);
    };
    const auto number = [&show](const char* figure, std::int64_t value) {
        show(figure, formatNumber(value));
    };
    const auto* const limits = PatientFlowRow::of(level);
    const auto staff = StaffRoster::getInstance().getMembers().size();
    // Visitors are those whose stay has ended in one of four ways. The same four numbers make up
    // the fates below, so the parts of the mixed bar add up to the whole.
    const int cured = hospital.getCuredPatients(), visitors = cured + hospital.getDeadPatients() +
                                                              hospital.getLeavePatient() +
                                                              hospital.getExpelPatient();
    number("score", hospital.getPrestige());
    number("rooms", static_cast<std::int64_t>(RoomMgr::getInstance().getAllRooms().size()));
    // Without a row for this level the number stands alone, as "12"; with one it reads "12/20".
    show("staff", std::to_string(staff) + (limits ? "/" + std::to_string(limits->max_staff) : ""));
    number("income", hospital.getMoneyIn());
    show("rate", shareOf(cured, visitors));
    number("visitors", visitors);
    const std::array<Part, 4> fates = {{{"cured", cured},
                                        {"left", hospital.getLeavePatient()},
                                        {"sent_away", hospital.getExpelPatient()},
                                        {"died", hospital.getDeadPatients()}}};
    // Each name serves twice: for the panel with the number, and for the coloured piece in the
    // mixed bar.
    for (const auto& [name, patients] : fates) number(name, patients);
    showParts(widget<Panel>(page_, "mix"), fates, visitors);
    widget<Sprite>(page_, "mood").setImage(readerOf(cured, visitors));
    page_.arrange();
}
