/*
 * Lets the player look through faces and choose one. The constructor wires the buttons, builds the
 * list and marks the face in use; after that a tap on a face only selects it for the preview. The
 * choose button passes the selection to Achievements, and the marks move when head_changed comes
 * back through refreshHead. selected_ is the face looked at and current_ the one in use, with 0
 * for none yet.
 */
#include "ui/honours/achievement_head.h"

#include <string>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/display.h"
#include "app/progress/achievements.h"
#include "app/views/ink.h"
#include "app/views/windows.h"
#include "data/faces.h"
#include "data/lang.h"
#include "data/quests.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/windows/state_bar.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int locked = 611410, use = 611411, earned = 611412, in_use = 611413, how_to_earn = 678430;

Achievements& achievements() {
    return Achievements::getInstance();
}

// A face that no achievement is tied to is open to everyone.
bool isUnlocked(int head) {
    const auto* const needed = achievementOfHead(head);
    return !needed || achievements().isReached(needed->id);
}

}  // namespace

AchievementHead::AchievementHead(Panel& window) : window_(window) {
    widget<Button>(window, "choose").onClick([this] { achievements().chooseHead(selected_); });
    widget<Button>(window, "back").onClick([] { openWindow(DialogId::hospital_books); });
    changed_ = achievements().head_changed.listen([this] { refreshHead(); });
    // The faces have to exist before refreshHead, which finds them by name to mark one.
    initItem();
    refreshHead();
    widget<engine::List>(window, "faces").reveal(faceOf(selected_));
}

void AchievementHead::initItem() {
    auto& faces = widget<engine::List>(window_, "faces");
    for (int head = 1; head <= heads; ++head) {
        const auto* const needed = achievementOfHead(head);
        // Faces too far off are left out of the list. The one in use stays in whatever its
        // achievement says, since refreshHead needs its node.
        if (needed && head != achievements().getHead() && !achievements().isWithinReach(*needed)) continue;
        auto made = engine::makeFromLayout("ui/ui/avatar_ui.layout", "face");
        auto& face = static_cast<Button&>(*made);
        auto& picture = widget<Sprite>(face, "head");
        picture.setImage(headPicture(head));
        picture.setGray(!isUnlocked(head));
        // faceOf builds the same name, so the two must change together.
        face.setName("face" + std::to_string(head));
        face.onClick([this, head] { select(head); });
        faces.addItem(std::move(made));
    }
    faces.arrange();
}

engine::Node& AchievementHead::faceOf(int head) const {
    return widget<Button>(window_, "face" + std::to_string(head));
}

void AchievementHead::select(int head) {
    // Nothing is selected the first time, so there is no mark to take away.
    if (selected_) faceOf(selected_).find("chosen")->setVisible(false);
    selected_ = head;
    faceOf(head).find("chosen")->setVisible(true);
    auto& preview = widget<Sprite>(window_, "preview");
    preview.setImage(headPicture(head));
    preview.setGray(!isUnlocked(head));
    showAchievement(head);
    auto& choose = widget<Button>(window_, "choose");
    choose.setText(getlang(head == current_ ? in_use : use));
    // The face in use cannot be chosen again, and a locked one can be viewed but not chosen.
    choose.setEnabled(head != current_ && isUnlocked(head));
    window_.arrange();
}

void AchievementHead::showAchievement(int head) {
    const auto* const needed = achievementOfHead(head);
    for (const char* const part : {"name", "status"}) window_.find(part)->setVisible(needed != nullptr);
    // False also for a face without an achievement, which therefore shows no progress.
    const bool is_open = needed && !isUnlocked(head);
    window_.find("progress")->setVisible(is_open);
    auto& description = widget<Label>(window_, "description");
    description.setText(needed ? needed->description() : std::string(getlang(how_to_earn)));
    if (!needed) return;
    widget<Label>(window_, "name").setText(getlang(needed->name));
    auto& status = widget<Label>(window_, "status");
    status.setText(getlang(is_open ? locked : earned));
    status.setColor(is_open ? ink::lack : ink::gain);
    if (!is_open) return;
    const auto* const record = achievements().getData(needed->id);
    // Without a record nothing has been done yet: a target of 50 shows as 0 of 50.
    showProgress(widget<Panel>(window_, "progress"), record ? record->tally() : Tally{0, needed->target_1});
}

void AchievementHead::refreshHead() {
    const int head = achievements().getHead();
    // A head outside 1 to heads has no face in the list, so the marks stay as they are.
    if (head < 1 || head > heads) return;
    if (current_) faceOf(current_).find("current")->setVisible(false);
    // This is set before select, which compares with it to write the button's text and enable it.
    current_ = head;
    faceOf(head).find("current")->setVisible(true);
    select(head);
}
