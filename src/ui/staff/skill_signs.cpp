/*
 * Fills a window's signs and cells with learned skills: icon, level, effect and the progress to
 * the next level. showSkillSigns and showSkillCells take the same ordered list from StaffRoster,
 * spread it over the numbered places and leave the drawing to showSkillSign; cells get showStudy
 * on top.
 */
#include "ui/staff/skill_signs.h"

#include <algorithm>

#include "app/staff/staff_roster.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/studies.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

// Places count from 0 and the layout's names from 1: place 0 is "skill1".
std::string cellOfSkill(std::size_t place) {
    return "skill" + std::to_string(place + 1);
}

}  // namespace

std::string skillPicture(int room_type) {
    return "cdbar/cdicon_" + std::to_string(room_type) + ".png";
}

// A room type without a row gives an empty text.
std::string skillName(int room_type) {
    constexpr int for_a_room = 609435;
    const auto* const room = RoomTypeRow::get(room_type);
    return room ? fillText(for_a_room, getlang(room->name)) : "";
}

std::string skillEffect(int room_type, int level) {
    constexpr int what_it_does = 609436;
    // Rows are keyed by room type times 100 plus level: type 7 at level 3 is 703. Level 0 is
    // looked up as 1, so it tells what the first level does.
    const auto* const study = SkillLevelRow::get(room_type * 100 + std::max(1, level));
    return study ? fillText(what_it_does, study->skill_chance, study->extra_ability) : "";
}

void showSkillSign(engine::Node& sign, int room_type, int level) {
    widget<engine::Sprite>(sign, "icon").setImage(skillPicture(room_type));
    widget<Label>(sign, "level").setText(std::to_string(level));
}

void showOwnSkill(engine::Node& card, const EmployeeRow& kind) {
    auto& sign = widget<Panel>(card, "skill");
    sign.setVisible(kind.skill != 0);
    // One number holds both parts: 703 is room type 7 at level 3. With 0 there is no skill, and
    // the sign stays hidden.
    if (kind.skill) showSkillSign(sign, kind.skill / 100, kind.skill % 100);
}

void showSkillSigns(Panel& window, const RosterMember& member, const SkillTapped& tapped) {
    const auto learned = StaffRoster::getInstance().getOrderSkillList(member.id);
    for (std::size_t i = 0; i < most_skills; ++i) {
        auto& sign = widget<Panel>(window, cellOfSkill(i));
        sign.setVisible(i < learned.size());
        if (i >= learned.size()) continue;
        showSkillSign(sign, learned[i].room_type, learned[i].level.value_or(0));
        // The cast needs the layout to have a Button here, so pass `tapped` only for such a
        // window. The handler copies the skill, because `learned` ends with this call.
        if (tapped) static_cast<Button&>(sign).onClick([tapped, skill = learned[i]] { tapped(skill); });
    }
}

void showSkillCells(Panel& window, const RosterMember& member, const SkillTapped& tapped) {
    const auto learned = StaffRoster::getInstance().getOrderSkillList(member.id);
    // Skills beyond most_skills are not drawn, and places beyond the end of the list turn to
    // "unknown".
    for (std::size_t i = 0; i < most_skills; ++i) {
        auto& cell = widget<Panel>(window, cellOfSkill(i));
        auto& known = widget<Panel>(cell, "known");
        known.setVisible(i < learned.size());
        cell.find("unknown")->setVisible(i >= learned.size());
        if (i >= learned.size()) continue;
        const int level = learned[i].level.value_or(0);
        showSkillSign(known, learned[i].room_type, level);
        showStudy(known, learned[i].room_type, level, learned[i].cur_exp);
        if (tapped) static_cast<Button&>(known).onClick([tapped, skill = learned[i]] { tapped(skill); });
    }
}

void showStudy(engine::Node& cell, int room_type, int level, int experience) {
    const int needed = neededFor(room_type, level);
    widget<Label>(cell, "progress").setText(formatNumber(experience) + "/" + formatNumber(needed));
    // The bar takes a percentage: 30 of 120 gives 25.
    widget<engine::Bar>(cell, "learned")
        .setPercent(100.f * static_cast<float>(experience) / static_cast<float>(needed));
}
