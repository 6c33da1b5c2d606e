/*
 * Turns a member of staff, or a candidate, into what windows show: portrait, name, star,
 * attributes and the experience they bring, and also handles the raise. Both showFigures end in
 * the one for members, which splits an attribute into its own value and what hospital and
 * equipment add. For a raise, showRaise and raise take their price from the same raisePrice, and
 * raise goes through its checks before it sends anything.
 */
#include "ui/staff/staff_facts.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <utility>

#include "app/agreement.h"
#include "app/display.h"
#include "app/hospital_info.h"
#include "app/life/rate_now.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/progress/better_rooms.h"
#include "app/staff/staff_roster.h"
#include "app/views/goods.h"
#include "app/views/ink.h"
#include "app/views/second_tap.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "framework/session.h"
#include "ui/windows/figures.h"

using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int top = 631511, too_poor = 600152, morale_is_full = 692262;

// Gives an index into the list in portrait(), which must keep this order: 1 doctor, 2 nurse, 3
// cleaner. Types outside 1 to 3 go to the nearest end, so the index stays within the list.
std::size_t professionOf(const EmployeeRow& kind) {
    return static_cast<std::size_t>(std::clamp(kind.tp, 1, 3) - 1);
}

// Type 2 with image 5 gives "model/image/nurse_5.png".
std::string portrait(const EmployeeRow& kind, int image, const char* folder = "model/image/") {
    constexpr std::array professions = {"doctor_", "nurse_", "cleaner_"};
    return std::string(folder) + professions[professionOf(kind)] + std::to_string(image) + ".png";
}

// An attribute: the member's own, and what the hospital and equipment add.
struct Figure {
    // An empty bonus hides its label in showFigures.
    std::string value, from_hospital, from_equipment;
};

// 3 gives "+3", -2 gives "-2", and 0 an empty text.
std::string plus(int value) {
    return value ? (value > 0 ? "+" : "") + std::to_string(value) : "";
}

// `bare` knows only kind and star, `rules` what abilities() returns. For energy the difference
// between the two is the hospital's part: 120 against 100 shows as 100 and "+20".
Figure figureOf(const RosterMember& member, StaffAttribute attribute) {
    const StaffMember rules = member.abilities(), bare{*member.kind, member.star};
    const std::string worn = member.getEquipBufferDes(attribute);
    switch (attribute) {
        case StaffAttribute::cure: {
            const CureAbility cure = cureAbility(rules);
            return {std::to_string(cure.own), plus(cure.total() - cure.own), worn};
        }
        case StaffAttribute::work_speed: {
            const WorkSpeed speed = workSpeed(rules);
            return {percent(speed.own), speed.bonus ? "+" + asPercent(speed.bonus / 100) : "", worn};
        }
        case StaffAttribute::charm:
            return {std::to_string(member.kind->mood), "", worn};
        case StaffAttribute::energy: {
            const int own = maxEnergy(bare, 0);
            return {std::to_string(own), plus(maxEnergy(rules, 0) - own), worn};
        }
        case StaffAttribute::morale:
            return {std::to_string(maxMorale(bare, 0)), "", worn};
    }
    return {};
}

// Whoever is as cheerful as can be has nothing of a raise.
struct NeedlessRaise : SessionModule<NeedlessRaise> {
    // Kept for the session, because raise() is a free function and has to remember the first tap
    // until the next call.
    SecondTap tap;
};

// Where it would be some, or else why it is none.
std::string whyNoExperience(const std::string& member_id) {
    constexpr int nothing_here = 697880, only_the_best = 698301, no_room = 698302, better_in = 691810;
    // The reasons go from the most useful down: a better room and what it would add, then a place
    // that is on the way, then a room that brings nothing, and last no room.
    const BetterPlace place = betterPlaceFor(member_id);
    if (place.better_in)
        return fillText(better_in, getlang(RoomTypeRow::get(place.better_in)->name)) + " (" +
               learnedText({.experience = place.more.experience}) + ")";
    return place.is_on_the_way ? fillText(only_the_best, getlang(RoomTypeRow::get(place.works_in)->name))
                               : std::string(getlang(place.works_in ? nothing_here : no_room));
}

}  // namespace

std::string portraitOf(const EmployeeRow& kind) {
    return portrait(kind, kind.image_id);
}

std::string portraitOf(const RosterMember& member) {
    return portrait(*member.kind, member.image());
}

std::string fullPortraitOf(const EmployeeRow& kind) {
    return portrait(kind, kind.image_id, "model/proud/");
}

std::string fullPortraitOf(const RosterMember& member) {
    return portrait(*member.kind, member.image(), "model/proud/");
}

std::string percent(int hundredths) {
    std::string text = std::to_string(hundredths / 100);
    if (const int rest = std::abs(hundredths % 100); rest) {
        text += "." + std::to_string(rest / 10);
        if (rest % 10) text += std::to_string(rest % 10);
    }
    return asPercent(std::move(text));
}

void showName(Label& label, const RosterMember& member) {
    label.setText(member.name());
    // A colour outside the table sets plain ink, so a label used again does not keep the last
    // member's colour.
    const bool coloured = member.color >= 1 && member.color <= static_cast<int>(name_colors.size());
    label.setColor(coloured ? name_colors[static_cast<std::size_t>(member.color) - 1] : ink::plain);
}

void showStar(Panel& window, const RosterMember& member) {
    widget<Label>(window, "star").setText(std::to_string(member.star));
    // At least 1, since the bar divides by it. With 50 of 200 the bar stands at 25; at the top
    // star it is full and words replace the numbers.
    const int needed = std::max(1, starRow(member.star).exp);
    const bool is_top = member.star >= top_star;
    widget<engine::Bar>(window, "experience")
        .setPercent(is_top ? 100 : 100.f * static_cast<float>(member.exp) / static_cast<float>(needed));
    // Not all layouts need a "progress": the cast of a null pointer gives null, and the text is
    // skipped.
    if (auto* const progress = dynamic_cast<Label*>(window.find("progress")))
        progress->setText(is_top ? std::string(getlang(top))
                                 : shortNumber(member.exp) + "/" + shortNumber(needed));
}

void showFigures(Panel& window, const RosterMember& member) {
    for (const auto& [name, attribute] : staff_figures) {
        engine::Node* const figure = window.find(name);
        // A window shows just the figures its layout has.
        if (!figure) continue;
        const Figure shown = figureOf(member, attribute);
        widget<Label>(*figure, "value").setText(shown.value);
        for (const auto& [label, text] : {std::pair{"from_hospital", shown.from_hospital},
                                          std::pair{"from_equipment", shown.from_equipment}}) {
            auto& bonus = widget<Label>(*figure, label);
            bonus.setText(text);
            bonus.setVisible(!text.empty());
        }
    }
    engine::Node* const lesson = window.find("lesson");
    if (!lesson) return;
    const auto brought = broughtByStars(member.id);
    // Three cases: no value at all, a value that amounts to nothing, and a real gain. Only the
    // second asks for a reason.
    const bool is_something = brought && *brought;
    // Some windows have a place of its own for what is no figure, but advice.
    engine::Node* const tip = window.find("tip");
    if (tip) tip->setVisible(brought && !is_something);
    // With a "tip" in the window the lesson shows for a real gain only, and the tip takes the
    // reason. Without one the lesson shows for both, with the reason in place of the number.
    lesson->setVisible(tip ? is_something : brought.has_value());
    engine::Node& value = *lesson->find("value");
    value.setVisible(is_something);
    if (is_something) static_cast<Label&>(value).setText(shortNumber(std::llround(brought->experience)));
    lesson->find("unit")->setVisible(is_something);
    auto& why = widget<Label>(window, "why_none");
    why.setVisible(!is_something);
    if (brought && !is_something) why.setText(whyNoExperience(member.id));
}

// Wraps the candidate in a temporary member to share the code above. It points to the row without
// owning it, which must therefore outlast this call.
void showFigures(Panel& card, const EmployeeRow& candidate) {
    RosterMember member;
    member.kind = &candidate;
    member.star = candidate.star;
    showFigures(card, member);
}

long long lessonWorth(long long experience) {
    return rateNow(perk::lessons).down(experience);
}

// Compares addresses, not contents: pass the very row that the members point to, as a copy would
// match nobody.
bool worksHere(const EmployeeRow& officer) {
    return std::ranges::any_of(StaffRoster::getInstance().getMembers(),
                               [&](const auto& one) { return one.second.kind == &officer; });
}

int raisePrice() {
    return raisePrice(HospitalInfo::getInstance().getLevel());
}

void showRaise(engine::Button& button, const RosterMember& member) {
    // The last argument is true below half of the morale: 49 of 100 is, 50 is not.
    showPrice(button, {.money = raisePrice()}, 2 * member.morale < member.getMaxMorale());
}

// Money is checked first, so nobody is asked to confirm a raise they can't pay. A member the
// roster does not know counts as not needless, and the request still goes out.
void raise(const std::string& member_id) {
    const int price = raisePrice();
    if (HospitalInfo::getInstance().getCoins() < price) return toast(too_poor);
    if (!canSpare(price)) return;
    const auto* const member = StaffRoster::getInstance().find(member_id);
    const bool is_needless = member && member->morale >= member->getMaxMorale();
    if (is_needless && !NeedlessRaise::getInstance().tap.on())
        return ToastTips::getInstance().addAboveTap(getlang(morale_is_full));
    // Stands after the last early return, so that a raise turned down above agrees to no price.
    // The request carries that same price.
    agreeTo({.money = price});
    sendOnce("member_place_update", {{"mem_id", member_id}, {"salary", price}});
}
