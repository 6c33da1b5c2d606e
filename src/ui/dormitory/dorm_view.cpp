/*
 * Shows one dormitory at a time, with a list entry for each room and a panel for each bed. Both
 * the opening of the window and the tabs go through choose, which turns a closed dormitory over to
 * the offer from the map. showContent rebuilds the whole list from the manager's record, and runs
 * again when the manager reports a change to the dormitory on show. Waking and buying just pass
 * the wish on to the manager; they don't alter the list themselves.
 */
#include "ui/dormitory/dorm_view.h"

#include <algorithm>
#include <string>

#include "app/config/dialog_id.h"
#include "app/controls/confirm_box.h"
#include "app/facilities/dorm_mgr.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/staff/staff_roster.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/dormitory/dorm_item.h"
#include "ui/help/window_help.h"
#include "ui/staff/staff_facts.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/restspace_ui.layout";

}  // namespace

DormView::DormView(Panel& window)
    : window_(window),
      tabs_(window, "tab", dormitories, [this](int dormitory) { choose(dormitory); }),
      listening_(DormMgr::getInstance().changed.listen([this](int dormitory) {
          // Sleepers get up by themselves.
          engine::stage().onceUntouched(window_, [this, dormitory] {
              // The redraw has waited until the player lets go, and another tab may be on show by
              // now.
              if (dormitory == dormitory_) showContent();
          });
      })) {
    for (int dormitory = 1; dormitory <= dormitories; ++dormitory) {
        auto& tab = widget<Button>(window, "tab" + std::to_string(dormitory));
        widget<Sprite>(tab, "lock").setVisible(!DormMgr::getInstance().isOpen(dormitory));
    }
    constexpr int title = 631940, first_line = 631941, lines = 3;
    explainWith(widget<Button>(window, "help"), first_line, lines, title);
}

void DormView::asked(const std::any& extra1, const std::any&) {
    // The pointer form of any_cast gives null instead of throwing, so a window opened without a
    // number starts with dormitory 1.
    const auto* const dormitory = std::any_cast<int>(&extra1);
    choose(dormitory ? *dormitory : 1);
}

void DormView::choose(int dormitory) {
    // This comes before dormitory_ is set, so a closed one is never on show. The offer appears on
    // the scene, hence the window has to close first.
    if (!DormMgr::getInstance().isOpen(dormitory)) {
        closeWindow(DialogId::dormitory);
        return DormItems::offer(dormitory);
    }
    // Has to be set before showContent, which reads from it which record to show.
    dormitory_ = dormitory;
    tabs_.show(dormitory);
    showContent();
    // Asked for here and not in showContent, which also runs after changes, while the player may
    // be looking further along the list.
    widget<engine::List>(window_, "rooms").scrollTo({});
}

// What the sleep has brought is as of now, until the player looks again.
void DormView::showContent() {
    const DormMgr::DormRecord& dorm = DormMgr::getInstance().getDormData(dormitory_);
    auto& list = widget<engine::List>(window_, "rooms");
    list.clear();
    for (int room = 1; room <= dorm.len; ++room) list.addItem(makeRoom(room));
    // At the full number of rooms, the entry for buying another is left out.
    if (dorm.len < most_dormitory_rooms) {
        auto& more = list.addItem(engine::makeFromLayout(layout, "more"));
        widget<Label>(more, "price").setText(std::to_string(dormitory_room_price));
        static_cast<Button&>(more).onClick([this] { buy(); });
    }
    list.arrange();
    window_.arrange();
}

engine::NodePtr DormView::makeRoom(int room) const {
    auto node = engine::makeFromLayout(layout, "room");
    // The panels count anew in each room, but the record numbers the beds through the whole
    // dormitory. With 2 beds to a room, the first bed of room 3 is (3 - 1) * 2 + 1 = 5.
    for (int bed = 1; bed <= beds_in_room; ++bed)
        showSleeper(widget<Panel>(*node, "bed" + std::to_string(bed)), (room - 1) * beds_in_room + bed);
    return node;
}

void DormView::showSleeper(Panel& bed, int number) const {
    const auto& sleepers = DormMgr::getInstance().getDormData(dormitory_).members;
    const auto found = sleepers.find(number);
    // A bed shows as free in two cases: nobody is recorded for it, or the roster doesn't know the
    // one who is.
    const auto* const member =
        found == sleepers.end() ? nullptr : StaffRoster::getInstance().find(found->second.role_id);
    widget<Panel>(bed, "sleeper").setVisible(member);
    auto& free = widget<Button>(bed, "free");
    free.setVisible(!member);
    constexpr int who_may_sleep = 692603;
    free.onClick([] { toast(who_may_sleep); });
    if (!member) return;

    constexpr int rests_for = 631935, has_gained = 631936, a_minute = 631937;
    const int level = HospitalInfo::getInstance().getLevel();
    const std::int64_t seconds = found->second.seconds();
    widget<Sprite>(bed, "portrait").setImage(portraitOf(*member));
    showName(widget<Label>(bed, "name"), *member);
    showStar(bed, *member);
    // Somebody who has just lain down is shown with 1 second instead of 0. The experience is
    // worked out from the real number.
    widget<Label>(bed, "time").setText(fillText(rests_for, formatTime(std::max<std::int64_t>(1, seconds))));
    widget<Label>(bed, "gained").setText(fillText(has_gained, formatNumber(restExperience(seconds, level))));
    // The rate is what the same formula gives for 60 seconds at the present level.
    widget<Label>(bed, "rate").setText(fillText(a_minute, formatNumber(restExperience(60, level))));
    showFigures(bed, *member);
    // The id is copied, so the click doesn't depend on the member still being where the pointer
    // led.
    widget<Button>(bed, "wake").onClick([id = member->id] {
        closeWindow(DialogId::dormitory);
        DormMgr::getInstance().endReset(id);
    });
}

void DormView::buy() {
    constexpr int question = 631947, yes = 603521;
    // Unlike the offer of a whole dormitory, the question isn't even asked without enough gems.
    // The dormitory's number is copied into the answer, so the room goes to the one asked about,
    // whatever dormitory_ says by then.
    if (!hasGems(dormitory_room_price)) return;
    ConfirmBox::show(window_,
                     {.text = fillText(question, dormitory_room_price),
                      .choices = {{std::string(getlang(yes)),
                                   [dormitory = dormitory_] { DormMgr::getInstance().addRoom(dormitory); },
                                   ConfirmBox::blue,
                                   {.gems = dormitory_room_price}}}});
}
