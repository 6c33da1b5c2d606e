/*
 * Shows one skill's level, name and effect in a popup, and asks the server to remove it on the
 * second tap of "forget".
 */
#include "ui/staff/skill_view.h"

#include "app/views/send_once.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/staff/skill_signs.h"
#include "ui/windows/popup.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

engine::Node& showSkill(engine::Node& parent, const std::string& member_id, const MemberSkillRecord& skill,
                        SkillOf asks) {
    Panel& box = addPopup(parent, "ui/ui/staff_skill.layout");
    const int level = skill.level.value_or(0);
    showSkillSign(box, skill.room_type, level);
    widget<Label>(box, "name").setText(skillName(skill.room_type));
    widget<Label>(box, "effect").setText(skillEffect(skill.room_type, level));
    // The id and room type are copied, since the caller's references may be gone by the time of
    // the tap. The popup closes without waiting for an answer, and that comes last because it
    // takes away the tapped button's own window.
    onSecondTap(widget<Button>(box, "forget"), [&box, member_id, asks, room_type = skill.room_type] {
        sendOnce("study_remove_skill",
                 {{"type", static_cast<int>(asks)}, {"m_id", member_id}, {"study_room_type", room_type}});
        box.parent()->remove();
    });
    box.arrange();
    return *box.parent();
}
