#include "ui/staff/gear_picker.h"

#include <string>

#include "app/net_sock.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/veil.h"
#include "ui/staff/staff_facts.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/equipselect_ui.json";
constexpr float darkness = 204;

void fill(Panel& card, const GearPiece& piece) {
    widget<Sprite>(card, "cell").setImage(cellOf(piece));
    widget<Sprite>(card, "icon").setImage(pictureOf(piece));
    widget<Label>(card, "name").setText(getlang(piece.model->name));
    std::string gives;
    for (const std::string& line : linesOf(piece)) gives += (gives.empty() ? "" : "\n") + line;
    widget<Label>(card, "gives").setText(gives);
}

}  // namespace

engine::Node& showGearPicker(engine::Node& parent, const ModelPlayerMemberItem& member, int slot) {
    auto& veil = parent.add<engine::Veil>(darkness);
    veil.setZ(1);
    Panel& box = loadLayout(veil, layout);
    widget<Button>(box, "close").onClick([&veil] { veil.remove(); });
    const auto ask = [member = member.id, slot](const char* request, const std::string& piece) {
        return [=] {
            net_sock::getInstance().send(request, {{"equip", piece}, {"member", member}, {"pos", slot}});
        };
    };

    const GearPiece* const worn =
        GearBag::getInstance().find(member.equip[static_cast<std::size_t>(slot) - 1]);
    box.find("worn")->setVisible(worn != nullptr);
    if (worn) {
        fill(widget<Panel>(box, "worn"), *worn);
        widget<Button>(box, "take_off").onClick(ask("equip_undress", worn->id));
    }
    auto& list = widget<engine::List>(box, "pieces");
    const auto pieces = GearBag::getInstance().fitting(member, slot);
    for (const GearPiece* const piece : pieces) {
        auto& card = static_cast<Button&>(list.addItem(engine::makeFromLayout(layout, "piece")));
        fill(card, *piece);
        card.onClick(ask("equip_dress", piece->id));
    }
    list.arrange();
    box.find("nothing")->setVisible(pieces.empty());
    veil.arrange();
    return veil;
}
