#include "ui/patients/remedies.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/devices/worn.h"
#include "app/life/on_show.h"
#include "app/progress/usual_staff.h"
#include "app/rooms/new_room_types.h"
#include "app/rooms/room_dialog_target.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/staff_roster.h"
#include "app/views/books_page.h"
#include "app/views/staff_views.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/rooms.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "data/workplaces.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/patients/disease_facts.h"
#include "ui/rooms/room_ways.h"

using engine::widget;

namespace {

struct Way {
    LeaveReason why;
    int dialog, page = 0;
    DeviceKind wears = DeviceKind::none;  // what is worn is no help: it comes first
};
constexpr Way toBuild(LeaveReason why, BuildTab tab, DeviceKind wears = DeviceKind::none) {
    return {why, DialogId::build_menu, static_cast<int>(tab), wears};
}
constexpr int cleaners = 3, who_treats = -1;
constexpr Way ways[] = {
    {LeaveReason::litter, DialogId::recruit, cleaners},
    toBuild(LeaveReason::plants, BuildTab::devices, DeviceKind::plant),
    toBuild(LeaveReason::thirst, BuildTab::devices),
    toBuild(LeaveReason::cold, BuildTab::devices),
    toBuild(LeaveReason::waiting, BuildTab::treatment),
    {LeaveReason::failed_cure, DialogId::staff, who_treats},
    {LeaveReason::treatment, DialogId::staff, who_treats},
    {LeaveReason::no_staff, DialogId::recruit, who_treats},
};

// Doctors or nurses: who works in the room that it needed, or else where its disease is cured.
int professionFor(int room_type, int disease) {
    const auto* const illness = DiseaseRow::get(disease);
    const auto* const room = RoomTypeRow::get(room_type || !illness ? room_type : illness->heal);
    return room ? room->employs : 0;
}

// Who mostly works there; of several, the slowest who can still learn.
std::string whoTreats(int room_type, int disease) {
    const auto* const hospital = OnShow::getInstance().hospital();
    const auto* const illness = DiseaseRow::get(disease);
    if (!hospital || !illness) return "";
    const RosterMember* slowest = nullptr;
    const auto speed = [](const RosterMember& member) {
        return std::pair(member.star == top_star,
                         workSpeed(member.abilities()).total() +
                             member.getEquipBufferByMember(StaffAttribute::work_speed));
    };
    for (const hospital::Room& room : hospital->rooms) {
        if (room.type != servesAs(room_type ? room_type : illness->heal)) continue;
        const auto who = UsualStaff::getInstance().regulars().in(*hospital, room);
        const RosterMember* const member =
            who ? StaffRoster::getInstance().find(OnShow::getInstance().textOf(who)) : nullptr;
        if (member && (!slowest || speed(*member) < speed(*slowest))) slowest = member;
    }
    return slowest ? slowest->id : "";
}

}  // namespace

std::function<void()> remedyFor(LeaveReason why, int room_type, int disease) {
    if (const int type = roomToBuild(why, room_type, disease)) return [type] { leadToRoom(type); };
    if (wantsResearch(why, disease)) return [] { openWindow(DialogId::research); };
    const bool is_for_good = isLineForGood(why, room_type);
    if (is_for_good && !canStaffBeFaster(room_type))
        return [] { openWindow(DialogId::hospital_books, BooksPage::control); };
    const Room* const room = why == LeaveReason::failed_cure ? roomToImprove(disease) : nullptr;
    if (room) {
        return [target = RoomDialogTarget{room->getRoomId(), room->view().look()}] {
            openWindow(DialogId::room_upgrade, target);
        };
    }
    // Whoever works faster is treated like whoever treats better: both are a matter of staff.
    const auto* const way = std::ranges::find(ways, is_for_good ? LeaveReason::failed_cure : why, &Way::why);
    if (way == std::end(ways)) return {};
    const int page = way->page == who_treats ? professionFor(room_type, disease) : way->page;
    return [way, page, room_type, disease] {
        if (way->wears != DeviceKind::none && isAnyWorn(way->wears)) return openWindow(DialogId::repair_all);
        const std::string member = way->dialog == DialogId::staff ? whoTreats(room_type, disease) : "";
        if (!member.empty()) return openWindow(way->dialog, member, PointAt::books);
        if (page) return openWindow(way->dialog, page);
        openWindow(way->dialog);
    };
}

void showSetback(engine::Panel& setback, const std::optional<Setbacks::Worst>& worst,
                 std::function<void()> leave) {
    constexpr int slept = 690600, event_over = 611431;
    setback.setVisible(worst.has_value());
    if (!worst) return;
    widget<engine::Label>(setback, "words")
        .setText(worst->cut_short ? std::string(getlang(event_over))
                 : worst->asleep  ? fillText(slept, formatTime(worst->asleep))
                                  : adviceText(worst->why, worst->room, worst->disease));
    offerRemedy(widget<engine::Button>(setback, "remedy"), worst->why, worst->room, worst->disease,
                std::move(leave));
}

void offerRemedy(engine::Button& button, LeaveReason why, int room_type, int disease,
                 std::function<void()> leave) {
    constexpr int show_me = 612110;
    auto remedy = remedyFor(why, room_type, disease);
    button.setVisible(remedy != nullptr);
    const int missing = roomToBuild(why, room_type, disease);
    button.setText(missing ? wayToRoom(missing) : getlang(show_me));
    button.onClick([leave = std::move(leave), remedy = std::move(remedy)] {
        if (remedy) remedy();
        leave();
    });
}
