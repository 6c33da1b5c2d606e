/*
 * Fills the equipment cells of a staff member. showGear takes slots 1 to 3, looks up in the bag
 * what is worn there and gives the cell to showPiece or, when nothing is found, to showGhost.
 * After that it fills the separate cell for own_gear with the picture from ownGearOf. Taps go to
 * the caller's function with the slot number.
 */
#include "ui/staff/gear_cells.h"

#include <algorithm>
#include <array>

#include "app/app.h"
#include "app/config/grade.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/widgets/button.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

std::string ghostOf(const RosterMember& member, int slot) {
    constexpr std::array tools = {"doctortool", "nursetool", "cleanertool"};
    // The clamp keeps the index inside the three names: tp 2 gives index 1, the nurse's tool, and
    // a tp of 5 ends at index 2. Only slot 1 depends on the profession.
    const auto profession = static_cast<std::size_t>(std::clamp(member.kind->tp, 1, 3) - 1);
    const char* const name = slot == 1 ? tools[profession] : slot == 2 ? "clothes" : "boot";
    return std::string("img/empty_") + name + ".png";
}

void showGhost(engine::Node& cell, const RosterMember& member, int slot) {
    widget<Sprite>(cell, "icon").setImage(ghostOf(member, slot));
    for (const char* const of_a_piece : {"cell", "light"}) {
        if (engine::Node* const part = cell.find(of_a_piece)) part->setVisible(false);
    }
}

}  // namespace

void showPiece(engine::Node& cell, const GearPiece& piece) {
    auto& colour = widget<Sprite>(cell, "cell");
    colour.setVisible(true);
    // The size is read before the new picture is set and put back after it, so the cell stays as
    // large as the layout made it.
    const engine::Size size = colour.size();
    colour.setImage(gradeOf(piece.model->grade).cell);
    colour.setSize(size);
    widget<Sprite>(cell, "icon").setImage("img/" + iconOf(piece.model->id));
    // Null when the cell has no such node and also when it isn't a sprite; either way the piece is
    // shown without a light.
    auto* const light = dynamic_cast<Sprite*>(cell.find("light"));
    if (!light) return;
    light->setVisible(!piece.lines.empty());
    if (!piece.lines.empty())
        light->setImage("img/equip_light_" + std::to_string(piece.lines.size()) + ".png");
}

std::string ownGearOf(const EmployeeRow& kind) {
    if (!ExclusiveGearRow::get(kind.id)) return "";
    // The row is looked up by id, but the picture is named by image_id.
    return "exclusive_equip/ex_icon_" + std::to_string(kind.image_id) + ".png";
}

void showGear(Panel& window, const RosterMember& member, const std::function<void(int slot)>& tapped) {
    const auto& bag = GearBag::getInstance();
    for (int slot = 1; slot < own_gear; ++slot) {
        auto& cell = widget<Button>(window, "gear" + std::to_string(slot));
        // Slots count from 1 and equip from 0, so slot 1 reads equip[0].
        const GearPiece* const piece = bag.find(member.equip[static_cast<std::size_t>(slot) - 1]);
        piece ? showPiece(cell, *piece) : showGhost(cell, member, slot);
        // The sign shows only on an empty slot, in the player's own city, and when the bag has
        // something that fits.
        cell.find("add")->setVisible(!piece && app().isMyCity && !bag.fitting(member, slot).empty());
        cell.onClick([tapped, slot] { tapped(slot); });
    }
    const std::string own = ownGearOf(*member.kind);
    auto& cell = widget<Button>(window, "own_gear");
    cell.setVisible(!own.empty());
    if (own.empty()) return;
    widget<Sprite>(cell, "icon").setImage(own);
    widget<Label>(cell, "level").setText(member.gear_level ? std::to_string(member.gear_level) : "");
    cell.onClick([tapped] { tapped(own_gear); });
}
