/*
 * Shows one staff member and passes the player's orders to StaffActions. asked takes the id, keeps
 * it in id_ and fills the fixed part through showWho. refresh runs on a timer and after the orders
 * bound through on: it looks up the member and the state again and gives them to showState, or
 * closes the window when either is gone. The view keeps the id and no pointer to the member, so
 * the button handlers look up what they need when they run.
 */
#include "ui/staff/member_info_view.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/controls/confirm_boxes.h"
#include "app/controls/tips_control.h"
#include "app/facilities/dorm_mgr.h"
#include "app/staff/staff_roster.h"
#include "app/views/staff_views.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/dormitories.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/interfaces.h"
#include "ui/staff/exclusive_view.h"
#include "ui/staff/gear_cells.h"
#include "ui/staff/skill_signs.h"
#include "ui/staff/skill_view.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/keys.h"
#include "ui/windows/state_bar.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr double looks_again = 0.25;

// May be null, so callers test the result before they use it.
StaffActions* actions() {
    return Services::get<StaffActions>();
}

// 0 for whoever may lie down.
int whyNotToBed(const StaffState& state) {
    constexpr int sleeps = 631968, is_in_room = 676941;
    // The result is both the answer and the id of the text for the toast. The bed is tested first,
    // so somebody who lies in bed in a room is reported as sleeping.
    return state.in_bed ? sleeps : state.room_type ? is_in_room : 0;
}

// Why it is where it is, if there is a reason; else what it is like.
std::string describe(const RosterMember& member, const StaffState& state) {
    constexpr int house_rule = 698770, helps_out = 698771;
    if (state.stays) return std::string(getlang(house_rule));
    const auto* const own = RoomTypeRow::get(state.own_room_type);
    return own ? fillText(helps_out, getlang(own->name)) : std::string(getlang(member.kind->desc));
}

bool isBedFree() {
    bool is_free = false;
    for (int dormitory = 1; dormitory <= dormitories; ++dormitory) {
        const auto& beds = DormMgr::getInstance().getDormData(dormitory);
        // One free place in any dormitory is enough. A dormitory with a len of 0 has room for
        // nobody and doesn't count as free.
        is_free = is_free || static_cast<int>(beds.members.size()) < beds.len * beds_in_room;
    }
    return is_free;
}

}  // namespace

MemberInfoView::MemberInfoView(Panel& window) : window_(window) {
    bindButtons();
    window.every(looks_again, [this] { refresh(); });
}

void MemberInfoView::bindButtons() {
    // Binds a button to one order. refresh follows at once, so the player needn't wait for the
    // timer to see the effect. Without the service the order is skipped, and refresh then finds no
    // state and closes the window.
    const auto on = [this](const char* name, std::function<void(StaffActions&)> action) {
        widget<Button>(window_, name).onClick([this, action = std::move(action)] {
            if (auto* const people = actions()) action(*people);
            refresh();
        });
    };
    on("rest", [this](StaffActions& people) { people.rest(id_); });
    widget<Button>(window_, "dormitory").onClick([this] {
        constexpr int question = 631945, yes = 603521;
        // Then the player reads how to get one.
        if (!isBedFree()) return DormMgr::getInstance().sendToBed(id_);
        // The id is copied because id_ may be cleared or hold another member by the time the
        // player answers.
        NoticeBox::show(window_, std::string(getlang(question)), std::string(getlang(yes)), [id = id_] {
            const auto state = actions() ? actions()->member(id) : std::nullopt;
            if (!state) return;
            // While the player was asked, they may have found work.
            if (const int why = whyNotToBed(*state)) return toast(why);
            actions()->goToBed(id);
        });
    });
    // showState disables this key when whyNotToBed has a reason; a tap on it then tells that
    // reason. During a visit the key is disabled as well, but nothing is said.
    widget<Button>(window_, "dormitory").onRefused([this] {
        const auto state = actions() ? actions()->member(id_) : std::nullopt;
        const int why = state ? whyNotToBed(*state) : 0;
        if (why && app().isMyCity) toast(why);
    });
    on("stop_resting", [this](StaffActions& people) { people.stopResting(id_); });
    on("follow", [this](StaffActions& people) { people.follow(id_, true); });
    on("following", [this](StaffActions& people) { people.follow(id_, false); });
    on("pick_up", [this](StaffActions& people) {
        people.pickUp(id_);
        closeWindow(DialogId::member);
    });
    widget<Button>(window_, "raise").onClick([this] { raise(id_); });
    widget<Button>(window_, "details").onClick([this] { openWindow(DialogId::staff, id_); });
    auto& help = widget<Button>(window_, "help");
    help.onClick([&help] { TipsControl::getInstance().explain(TipsControl::Help::staff_skills, help); });
}

void MemberInfoView::asked(const std::any& extra1, const std::any&) {
    // The pointer form of any_cast gives null instead of throwing when extra1 is empty or holds
    // another type. That case and an unknown id both close the window.
    const auto* const id = std::any_cast<std::string>(&extra1);
    const auto* const member = id ? StaffRoster::getInstance().find(*id) : nullptr;
    if (!member) return closeWindow(DialogId::member);
    // Set only once the member is found, and before refresh, which does nothing while id_ is
    // empty.
    id_ = *id;
    showWho(*member);
    refresh();
}

void MemberInfoView::refresh() {
    // The timer already runs before asked has named anybody.
    if (id_.empty()) return;
    const auto* const member = StaffRoster::getInstance().find(id_);
    const auto state = actions() ? actions()->member(id_) : std::nullopt;
    if (member && state) return showState(*member, *state);
    // Cleared so that later ticks of the timer stop at the first line until asked names somebody
    // again.
    id_.clear();
    closeWindow(DialogId::member);
}

// Called from asked only, for the parts that refresh leaves alone.
void MemberInfoView::showWho(const RosterMember& member) {
    widget<Sprite>(window_, "portrait").setImage(fullPortraitOf(member));
    window_.find("cage")->setVisible(member.lock);

    const bool officer = member.kind->isOfficer();
    auto& talent = widget<Button>(window_, "talent");
    talent.setVisible(officer);
    if (!officer) return;
    const std::string picture = "officer/staff_" + std::to_string(member.kind->special_type) + "_skill.png";
    widget<Sprite>(talent, "icon").setImage(picture);
    // Takes the kind and the picture's name by value and not the member, who may have left the
    // roster when the button is tapped.
    talent.onClick([this, kind = member.kind, picture] {
        ConfirmBox::show(window_, {.title = std::string(getlang(kind->special_name)),
                                   .text = std::string(getlang(kind->special_desc)),
                                   .picture = picture,
                                   .closes = false,
                                   .closes_anywhere = true});
    });
}

// All that changes while the window is open.
void MemberInfoView::showState(const RosterMember& member, const StaffState& state) {
    showName(widget<Label>(window_, "name"), member);
    const auto* const room = RoomTypeRow::get(state.room_type);
    widget<Label>(window_, "room").setText(room ? getlang(room->name) : "");
    widget<Label>(window_, "description").setText(describe(member, state));
    showStar(window_, member);
    ::showState(widget<Panel>(window_, "energy"), member.hp, member.getMaxHp());
    ::showState(widget<Panel>(window_, "morale"), member.morale, member.getMaxMorale());
    showFigures(window_, member);
    showGear(window_, member, [this](int slot) { openSlot(slot); });
    showSkillSigns(window_, member, [this](const MemberSkillRecord& skill) {
        // The skill window is added beside this one, under the same parent. During a visit a tap
        // does nothing.
        if (app().isMyCity) showSkill(*window_.parent(), id_, skill, SkillOf::member_on_map);
    });

    // During a visit the window can be read, but the keys that give the member orders to rest, go
    // to bed or be picked up are off.
    const bool own = app().isMyCity;
    showRaise(widget<Button>(window_, "raise"), member);
    widget<Button>(window_, "raise").setEnabled(own);
    enableKey(widget<Button>(window_, "pick_up"), own);
    enableKey(widget<Button>(window_, "rest"), own);
    // The only one of these keys that also depends on the state; its tap handler tests the reason
    // again, since the state may change while the question is open.
    enableKey(widget<Button>(window_, "dormitory"), own && !whyNotToBed(state));
    enableKey(widget<Button>(window_, "stop_resting"), own);
    // Two buttons share one job here and in the next pair: exactly one of them is visible,
    // depending on the state.
    widget<Button>(window_, "rest").setVisible(!state.rests);
    widget<Button>(window_, "stop_resting").setVisible(state.rests);
    widget<Button>(window_, "follow").setVisible(!state.followed);
    widget<Button>(window_, "following").setVisible(state.followed);
    // Comes after all texts and visibility are set, so that the layout takes them into account.
    window_.arrange();
}

// The staff window puts something on.
void MemberInfoView::openSlot(int slot) {
    const auto* const member = StaffRoster::getInstance().find(id_);
    if (!member || !app().isMyCity) return;
    // Slots 1 to 3 lead to the staff window for this member; only own_gear has a view of its own,
    // opened over the same parent.
    if (slot != own_gear) return openWindow(DialogId::staff, id_);
    window_.parent()->add<ExclusiveView>(*member->kind, id_);
}
