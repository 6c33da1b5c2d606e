#include "ui/staff/skill_view.h"

#include <algorithm>

#include "app/net_sock.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/veil.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

engine::Node& showSkill(engine::Node& parent, const std::string& member_id, const MemberSkillRecord& skill,
                        SkillOf asks) {
    constexpr float darkness = 177;
    constexpr int for_a_room = 609435, what_it_does = 609436;
    auto& veil = parent.add<engine::Veil>(darkness);
    veil.setZ(1);
    Panel& box = loadLayout(veil, "ui/ui/staff_skill.layout");
    const int level = skill.level.value_or(0);
    const auto* const room = vexa_table_build::get_data(skill.room_type);
    const auto* const study = vexa_table_study::get_data(skill.room_type * 100 + std::max(1, level));
    widget<engine::Sprite>(box, "icon").setImage(skillPicture(skill.room_type));
    widget<Label>(box, "level").setText(std::to_string(level));
    if (room) widget<Label>(box, "name").setText(fillText(for_a_room, getlang(room->name)));
    if (study)
        widget<Label>(box, "effect")
            .setText(fillText(what_it_does, study->skill_chance, study->extra_ability));
    widget<Button>(box, "close").onClick([&veil] { veil.remove(); });
    onSecondTap(widget<Button>(box, "forget"), [&veil, member_id, asks, room_type = skill.room_type] {
        net_sock::getInstance().send(
            "study_remove_skill",
            {{"type", static_cast<int>(asks)}, {"m_id", member_id}, {"study_room_type", room_type}});
        veil.remove();
    });
    veil.arrange();
    return veil;
}
