// What the windows about staff have in common: how somebody looks, is called and is doing, and a raise.
#pragma once

#include <string>

#include "app/dataModel/gear_bag.h"
#include "app/dataModel/model_player_member_item.h"
#include "data/studies.h"
#include "engine/sprite.h"
#include "engine/widgets/panel.h"

std::string portraitOf(const vexa_table_employee& kind);
// Whoever wears the best gear of its own may have a new look.
std::string portraitOf(const ModelPlayerMemberItem& member);
// The name that the player gave, or its own, in its colour.
void showName(engine::Label& label, const ModelPlayerMemberItem& member);

// 1250 hundredths of a percent are "12.5%".
std::string percent(int hundredths);

// "star" and "experience", a bar, in a window; and "progress", the fraction, where there is one.
void showStar(engine::Panel& window, const ModelPlayerMemberItem& member);

// An attribute in a `figure` of the layout: its own value, and what the hospital and equipment add.
struct StaffFigure {
    std::string value, from_hospital, from_equipment;
};
StaffFigure figureOf(const ModelPlayerMemberItem& member, StaffAttribute attribute);
void show(engine::Panel& figure, const StaffFigure& values);

// What somebody has learned, on the signs "skill1" to "skill4".
void showSkillSigns(engine::Panel& window, const ModelPlayerMemberItem& member);
// The experience from a skill's level to the next one.
int neededFor(const MemberSkillRecord& skill);
std::string skillPicture(int room_type);
// The colour of a grade, 1 to 6, as the kit's cells have it: "kit/cell_blue.png".
std::string cellOfGrade(int grade);
std::string cellOf(const GearPiece& piece);
std::string pictureOf(const GearPiece& piece);
// Around its cell: a frame with a star for each line.
void showLight(engine::Sprite& light, const GearPiece* piece);
// Of a slot without a piece, 1 to 3.
std::string ghostOf(const ModelPlayerMemberItem& member, int slot);
// The text and the picture of an attribute, by its code.
int nameOf(int attribute);
std::string signOf(int attribute);
// The picture of the gear that only this kind can wear; empty when it has none.
std::string ownGearOf(const vexa_table_employee& kind);

// What a raise costs now; and asks the server for one. Who can't afford it is told.
int raisePrice();
void raise(const std::string& member_id);
