/*
 * Opens a popup for one gear slot with the piece worn there and the pieces in the bag that fit.
 * showGearPicker looks up both, fill puts a piece on its card, and showSums adds a row for each
 * attribute that matters. Taps only send equip_dress or equip_undress; nothing here changes the
 * bag or closes the popup, whose outer node goes back to the caller.
 */
#include "ui/staff/gear_picker.h"

#include <algorithm>
#include <string>

#include "app/controls/feature_reminder.h"
#include "app/views/send_once.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/staff/gear_cells.h"
#include "ui/staff/gear_lines.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/equipselect_ui.layout";
// The loop in showSums counts through five codes in a row, starting at cure.
constexpr int first_attribute = static_cast<int>(StaffAttribute::cure), attributes = 5;

// What a piece adds, and how much more or less that is than the one that is worn now.
void showSums(Panel& card, const std::string& piece, const std::string& worn) {
    auto& sums = widget<Panel>(card, "gives");
    auto& bag = GearBag::getInstance();
    for (int attribute = first_attribute; attribute < first_attribute + attributes; ++attribute) {
        const int gives = bag.getGearAttribute(piece, attribute);
        // With nothing to compare, the piece is measured against itself, so the difference is 0
        // and its label stays hidden. A piece that gives 12 against a worn 8 shows +4.
        const int before = worn.empty() ? gives : bag.getGearAttribute(worn, attribute);
        // An attribute is left out only when both give nothing. One that just the worn piece has
        // still gets a row, as a loss: 0 against 5 shows -5.
        if (!gives && !before) continue;
        auto& row = static_cast<Panel&>(sums.adopt(engine::makeFromLayout(layout, "sum")));
        const bool in_percent = attribute == static_cast<int>(StaffAttribute::work_speed);
        widget<Sprite>(row, "attribute").setImage(signOf(attribute));
        widget<Label>(row, "value").setText("+" + (in_percent ? asPercent(gives) : std::to_string(gives)));
        showDifference(widget<Label>(row, "change"), gives - before, in_percent);
    }
}

void fill(Panel& card, const GearPiece& piece, const std::string& worn) {
    showPiece(card, piece);
    widget<Label>(card, "name").setText(getlang(piece.model->name));
    showSums(card, piece.id, worn);
}

// The box is as high as what there is: up to three rows of two, then one scrolls.
void fitRows(Panel& box, std::size_t pieces, bool worn) {
    constexpr float row = 114, padding = 8, around = 100, worn_piece = 116;
    // Adding 1 before halving rounds up, so 5 pieces take 3 rows. An empty list still counts as
    // one row, and a worn piece lowers the limit to 2 because its card needs room too.
    const auto rows = static_cast<float>(std::clamp<std::size_t>((pieces + 1) / 2, 1, worn ? 2 : 3));
    // One row would be 122 high and is raised to 160; two rows make 236 and three make 350.
    const float high = std::max(rows * row + padding, 160.f);
    for (const char* part : {"choice", "pieces"}) {
        auto& node = *box.find(part);
        node.setSize({node.size().width, high});
    }
    // At the limit the box is nearly as high either way: 100 + 350 = 450 without a worn piece, 100
    // + 236 + 116 = 452 with one.
    box.setSize({box.size().width, around + high + (worn ? worn_piece : 0)});
}

}  // namespace

engine::Node& showGearPicker(engine::Node& parent, const RosterMember& member, int slot) {
    Panel& box = addPopup(parent, layout);
    // Gives back a tap handler that holds its own copies of the member's id, the slot and the
    // piece's id. The handlers run after this function has returned, so they mustn't refer to its
    // arguments.
    const auto ask = [member = member.id, slot](const char* request, const std::string& piece) {
        return [=] { sendOnce(request, {{"equip", piece}, {"member", member}, {"pos", slot}}); };
    };

    const GearPiece* const worn =
        GearBag::getInstance().find(member.equip[static_cast<std::size_t>(slot) - 1]);
    box.find("worn")->setVisible(worn != nullptr);
    if (worn) {
        // The worn piece gets an empty id to compare with, so its card shows no differences.
        fill(widget<Panel>(box, "worn"), *worn, "");
        widget<Button>(box, "take_off").onClick(ask("equip_undress", worn->id));
    }
    auto& list = widget<engine::List>(box, "pieces");
    const auto pieces = GearBag::getInstance().fitting(member, slot);
    for (const GearPiece* const piece : pieces) {
        auto& card = static_cast<Button&>(list.addItem(engine::makeFromLayout(layout, "piece")));
        fill(card, *piece, worn ? worn->id : "");
        card.onClick(ask("equip_dress", piece->id));
    }
    list.arrange();
    fitRows(box, pieces.size(), worn != nullptr);
    box.find("nothing")->setVisible(pieces.empty());
    if (pieces.empty()) {
        // Where more comes from, for as long as the player looks at the empty list.
        FeatureReminder::getInstance().show([] {}, FeatureReminder::Guide::equipment);
        // The popup owns the registration, so the reminder is hidden when the popup goes,
        // whichever way it is closed.
        box.own(engine::Registration([] { FeatureReminder::getInstance().hide(); }));
    }
    box.arrange();
    // addPopup returns the inner box, while its parent is the node to remove.
    return *box.parent();
}
