/*
 * Lets the player look at the staff offered on the last premium level and take one of them. show()
 * opens the box with a face for each, select() fills in the facts of the one tapped, and take()
 * asks before claiming. The choice stays in chosen_ after the box is closed, and chosen() hands it
 * out to whoever needs it later.
 */
#include "ui/events/season_pass_staff.h"

#include <string>

#include "app/config/dialog_id.h"
#include "app/controls/confirm_box.h"
#include "app/events/season_pass.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/staff.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/superpass_staff.layout";

bool isClaimable() {
    return SeasonPass::getInstance().isClaimable(season_pass::Track::premium, season_pass::levels);
}

std::string pictureOf(int kind, const char* what) {
    return "officer/staff_" + std::to_string(kind) + what;
}

}  // namespace

StaffChoice::StaffChoice() {
    const auto& staff = SeasonPass::getInstance().staff();
    // The last on offer is chosen until the player taps another; with nobody on offer it stays 0.
    if (!staff.empty()) chosen_ = staff.back();
}

void StaffChoice::show(Panel& window) {
    const auto& staff = SeasonPass::getInstance().staff();
    if (staff.empty()) return;
    Panel& box = addPopup(window, layout);
    for (const int kind : staff) {
        auto& face =
            static_cast<Button&>(widget<Panel>(box, "staff").adopt(engine::makeFromLayout(layout, "face")));
        // select() tells the chosen face from the others by this name.
        face.setName("staff" + std::to_string(kind));
        widget<Sprite>(face, "portrait").setImage(pictureOf(kind, "_img.png"));
        widget<Label>(face, "name").setText(getlang(EmployeeRow::get(kind)->name));
        face.onClick([this, &box, kind] { select(box, kind); });
    }
    widget<Button>(box, "take").onClick([this, &window] { take(window); });
    select(box, chosen_);
}

void StaffChoice::select(Panel& box, int kind) {
    chosen_ = kind;
    const EmployeeRow& one = *EmployeeRow::get(kind);
    // The chosen face is disabled, so it cannot be tapped again, and the others are enabled. The
    // cast needs the children to be the buttons that show() put there.
    for (engine::Node* const face : widget<Panel>(box, "staff").children())
        static_cast<Button*>(face)->setEnabled(face->name() != "staff" + std::to_string(kind));
    widget<Label>(box, "star").setText(std::to_string(one.star));
    showFigures(box, one);
    // The skill's picture goes by special_type, not by the kind of the employee.
    widget<Sprite>(box, "special").setImage(pictureOf(one.special_type, "_skill.png"));
    widget<Label>(box, "special_name").setText(getlang(one.special_name));
    widget<Label>(box, "special_words").setText(getlang(one.special_desc));
    widget<Label>(box, "description").setText(getlang(one.desc));
    // It can be tapped all the same, and then says why not.
    widget<Button>(box, "take")
        .setImage(isClaimable() && !worksHere(one) ? "kit/button_green.png" : "kit/button_grey.png");
    box.arrange();
}

void StaffChoice::take(Panel& window) const {
    constexpr int not_yet = 632817, works_here = 632828, welcome = 632815, claim = 609114;
    // Being too early is told first, even if this employee works here already.
    if (!isClaimable()) return toast(not_yet);
    const EmployeeRow& kind = *EmployeeRow::get(chosen_);
    if (worksHere(kind)) return toast(works_here);
    ConfirmBox::show(window, {.text = std::string(getlang(welcome)),
                              .picture = portraitOf(kind),
                              .caption = std::string(getlang(kind.name)),
                              .choices = {{std::string(getlang(claim)), [chosen = chosen_] {
                                               // chosen is a copy: the window closes before the
                                               // claim, which must not lean on this object any
                                               // more.
                                               closeWindow(DialogId::season_pass);
                                               SeasonPass::getInstance().claimStaff(chosen);
                                           }}}});
}
