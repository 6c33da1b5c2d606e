/*
 * Shows ten candidate lines of a piece beside its present line, and remembers which is picked.
 * show() must come before any tap, because choose() reads lines_, which show() fills.
 */
#include "ui/staff/ten_tries.h"

#include <string>

#include "engine/layout.h"
#include "engine/widgets/button.h"
#include "ui/staff/gear_lines.h"

using engine::Button;
using engine::Panel;
using engine::widget;

namespace {

Button& card(Panel& page, int index) {
    return widget<Button>(page, "candidate" + std::to_string(index));
}

}  // namespace

TenTries::TenTries(Panel& page) : page_(page) {
    for (int index = 1; index <= number; ++index) card(page, index).onClick([this, index] { choose(index); });
}

void TenTries::show(const Value& candidates, const GearPiece::Line& now, int grade) {
    now_ = now;
    grade_ = grade;
    lines_.clear();
    for (int index = 1; index <= number; ++index) {
        const Value& line = candidates[index];
        // The place is that of the present line, as the candidates are all meant for it.
        lines_.push_back({line["t"].whole(), line["n"].whole(), now.place, line["a"].whole()});
    }
    showLine(widget<Panel>(page_, "now"), now, grade);
    choose(1);
}

void TenTries::choose(int index) {
    chosen_ = index;
    for (int other = 1; other <= number; ++other) {
        Button& one = card(page_, other);
        // Cards and the server's list count from 1, lines_ from 0: candidate 10 is lines_[9].
        const GearPiece::Line& line = lines_[static_cast<std::size_t>(other) - 1];
        showLine(one, line, grade_);
        showChange(one, line, &now_);
        one.setEnabled(other != index);
    }
    page_.arrange();
}
