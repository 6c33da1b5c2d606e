#include "ui/rooms/choices.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "app/config/dialog_id.h"
#include "app/progress/best_buys.h"
#include "app/progress/better_rooms.h"
#include "app/staff/staff_roster.h"
#include "app/views/goods.h"
#include "app/views/staff_views.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "ui/rooms/best_buy_sign.h"
#include "ui/rooms/room_facts.h"
#include "ui/windows/figures.h"

namespace {

constexpr const char *experience = "img/exp_3832.png", *something_new = "kit/plus.png";

std::string signOf(int room_type) {
    return "cdbar/cdicon_" + std::to_string(room_type) + ".png";
}

std::string plus(double amount) {
    constexpr int hour = 606457;
    return "+" + shortNumber(std::llround(amount)) + "/" + std::string(getlang(hour));
}

std::string nameOf(int room_type) {
    const auto* const type = RoomTypeRow::get(room_type);
    return type ? std::string(getlang(type->name)) : "";
}

Choice choiceOf(const BestBuy& buy) {
    constexpr int doctor = 600450, nurse = 600451;
    Choice choice{.unit = experience, .gain = plus(buy.more.experience), .cost = buy.cost};
    if (buy.what == BestBuy::What::upgrade) {
        choice.badge = badgeOf(buy.level);
        choice.room_id = buy.room_id;
    } else {
        choice.badge = buy.what == BestBuy::What::research ? "kit/icon_book.png" : something_new;
        choice.leads_to = [buy] { leadTo(buy); };
    }
    const bool is_doctor = buy.subject == 1;
    const bool hires = buy.what == BestBuy::What::hire;
    choice.sign = !hires ? signOf(buy.subject) : is_doctor ? "kit/icon_doctor.png" : "kit/icon_nurse.png";
    choice.name = hires ? std::string(getlang(is_doctor ? doctor : nurse)) : nameOf(buy.subject);
    return choice;
}

// They cost nothing any more.
void addBooks(std::vector<Choice>& all) {
    constexpr int free = 603105;
    const auto reader = bestReader();
    const RosterMember* const member = reader ? StaffRoster::getInstance().find(reader->member_id) : nullptr;
    if (!member) return;
    all.push_back(
        {.sign = "kit/icon_book.png",
         .name = member->name(),
         .best_at = std::string(getlang(free)),
         .unit = experience,
         .gain = plus(reader->more.experience),
         .leads_to = [id = reader->member_id] { openWindow(DialogId::staff, id, PointAt::books); }});
}

// Of all upgrades but this one.
void addEarner(std::vector<Choice>& all, const std::string& best_room) {
    std::vector<Upgrade> others = upgrades();
    std::erase_if(others, [&](const Upgrade& one) { return !one.can_begin || one.room_id == best_room; });
    const Upgrade* const earns = bestEarner(others);
    if (!earns) return;
    all.push_back({.sign = signOf(earns->kind),
                   .badge = badgeOf(earns->level),
                   .name = nameOf(earns->kind),
                   .best_at = earnedBackText(earns->earnedBackIn()),
                   .cost = earns->cost,
                   .room_id = earns->room_id});
}

}  // namespace

std::vector<Choice> choices() {
    constexpr int best_buy = 699954;
    constexpr std::size_t most = 4;
    std::vector<Choice> all;
    addBooks(all);
    std::vector<BestBuy> buys = bestBuys();
    const bool saves = !buys.empty() && buys.front().what == BestBuy::What::save;
    if (saves) buys.erase(buys.begin());
    std::string best_room;
    for (const BestBuy& buy : buys) {
        all.push_back(choiceOf(buy));
        if (buy.what == BestBuy::What::upgrade) best_room = buy.room_id;
        if (&buy == &buys.front() && buy.is_within_reach && !saves) all.back().best_at = getlang(best_buy);
    }
    const std::size_t after_the_best = all.size() - buys.size() + (buys.empty() ? 0 : 1);
    std::vector<Choice> earner;
    addEarner(earner, best_room);
    all.insert(all.begin() + static_cast<std::ptrdiff_t>(after_the_best), earner.begin(), earner.end());
    if (all.size() > most) all.resize(most);
    return all;
}
