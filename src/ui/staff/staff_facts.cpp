#include "ui/staff/staff_facts.h"

#include <algorithm>
#include <array>

#include "app/dataModel/hospital_info.h"
#include "app/dataModel/model_player_member_info.h"
#include "app/display.h"
#include "app/net_sock.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/widgets/bar.h"

using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int top = 631511, too_poor = 600152, first_attribute_text = 510000;
constexpr engine::Color ink{67, 64, 94, 255};

std::size_t professionOf(const vexa_table_employee& kind) {
    return static_cast<std::size_t>(std::clamp(kind.tp, 1, 3) - 1);
}

std::string portrait(const vexa_table_employee& kind, int image) {
    constexpr std::array professions = {"doctor_", "nurse_", "cleaner_"};
    return std::string("model/image/") + professions[professionOf(kind)] + std::to_string(image) + ".png";
}

std::string plus(int value, const char* unit = "") {
    return value ? (value > 0 ? "+" : "") + std::to_string(value) + unit : "";
}

}  // namespace

std::string portraitOf(const vexa_table_employee& kind) {
    return portrait(kind, kind.image_id);
}

std::string portraitOf(const ModelPlayerMemberItem& member) {
    return portrait(*member.kind, member.image());
}

std::string percent(int hundredths) {
    std::string text = std::to_string(hundredths / 100);
    if (const int rest = std::abs(hundredths % 100); rest) {
        text += "." + std::to_string(rest / 10);
        if (rest % 10) text += std::to_string(rest % 10);
    }
    return text + "%";
}

void showName(Label& label, const ModelPlayerMemberItem& member) {
    label.setText(member.rename.empty() ? std::string(getlang(member.kind->name))
                                        : getShortName(member.rename, 10, 10));
    const bool coloured = member.color >= 1 && member.color <= static_cast<int>(name_colors.size());
    label.setColor(coloured ? name_colors[static_cast<std::size_t>(member.color) - 1] : ink);
}

void showStar(Panel& window, const ModelPlayerMemberItem& member) {
    widget<Label>(window, "star").setText(std::to_string(member.star));
    const int needed = std::max(1, starRow(member.star).exp);
    const bool is_top = member.star >= top_star;
    widget<engine::Bar>(window, "experience")
        .setPercent(is_top ? 100 : 100.f * static_cast<float>(member.exp) / static_cast<float>(needed));
    if (auto* const progress = dynamic_cast<Label*>(window.find("progress")))
        progress->setText(is_top ? std::string(getlang(top))
                                 : std::to_string(member.exp) + "/" + std::to_string(needed));
}

StaffFigure figureOf(const ModelPlayerMemberItem& member, StaffAttribute attribute) {
    const StaffMember rules = member.abilities(), bare{*member.kind, member.star};
    const std::string worn = member.getEquipBufferDes(attribute);
    switch (attribute) {
        case StaffAttribute::cure: {
            const CureAbility cure = cureAbility(rules);
            return {std::to_string(cure.own), plus(cure.total() - cure.own), worn};
        }
        case StaffAttribute::work_speed: {
            const WorkSpeed speed = workSpeed(rules);
            return {percent(speed.own), plus(speed.bonus / 100, "%"), worn};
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

void show(Panel& figure, const StaffFigure& values) {
    widget<Label>(figure, "value").setText(values.value);
    widget<Label>(figure, "from_hospital").setText(values.from_hospital);
    widget<Label>(figure, "from_equipment").setText(values.from_equipment);
    widget<Label>(figure, "from_hospital").setVisible(!values.from_hospital.empty());
    widget<Label>(figure, "from_equipment").setVisible(!values.from_equipment.empty());
}

void showSkillSigns(Panel& window, const ModelPlayerMemberItem& member) {
    const auto learned = ModelPlayerMemberInfo::getInstance().getOrderSkillList(member.id);
    for (std::size_t i = 0; i < most_skills; ++i) {
        auto& sign = widget<Panel>(window, "skill" + std::to_string(i + 1));
        sign.setVisible(i < learned.size());
        if (i >= learned.size()) continue;
        widget<engine::Sprite>(sign, "icon").setImage(skillPicture(learned[i].room_type));
        widget<Label>(sign, "level").setText(std::to_string(learned[i].level.value_or(0)));
    }
}

int neededFor(const MemberSkillRecord& skill) {
    return neededFor(skill.room_type, skill.level.value_or(0));
}

std::string skillPicture(int room_type) {
    return "cdbar/cdicon_" + std::to_string(room_type) + ".png";
}

std::string cellOfGrade(int grade) {
    constexpr std::array colours = {"green", "blue", "purple", "orange", "red", "black"};
    return std::string("kit/cell_") + colours[static_cast<std::size_t>(std::clamp(grade, 1, 6) - 1)] + ".png";
}

std::string cellOf(const GearPiece& piece) {
    return cellOfGrade(piece.model->grade);
}

int nameOf(int attribute) {
    return first_attribute_text + attribute - static_cast<int>(StaffAttribute::cure);
}

std::string signOf(int attribute) {
    constexpr std::array signs = {"cross", "clock", "heart", "energy", "mood"};
    const int place = std::clamp(attribute - static_cast<int>(StaffAttribute::cure), 0, 4);
    return std::string("kit/icon_") + signs[static_cast<std::size_t>(place)] + ".png";
}

std::string pictureOf(const GearPiece& piece) {
    return "img/" + std::string(piece.model->equip_img);
}

void showLight(engine::Sprite& light, const GearPiece* piece) {
    const bool shines = piece && !piece->lines.empty();
    light.setVisible(shines);
    if (shines) light.setImage("img/equip_light_" + std::to_string(piece->lines.size()) + ".png");
}

std::string ghostOf(const ModelPlayerMemberItem& member, int slot) {
    constexpr std::array tools = {"doctortool", "nursetool", "cleanertool"};
    const char* const name = slot == 1 ? tools[professionOf(*member.kind)] : slot == 2 ? "clothes" : "boot";
    return std::string("img/empty_") + name + ".png";
}

std::string ownGearOf(const vexa_table_employee& kind) {
    if (!vexa_table_exclusive::get_data(kind.id)) return "";
    return "exclusive_equip/ex_icon_" + std::to_string(kind.image_id) + ".png";
}

int raisePrice() {
    return raisePrice(HospitalInfo::getInstance().GetLevel());
}

void raise(const std::string& member_id) {
    const int price = raisePrice();
    if (HospitalInfo::getInstance().GetMoney() < price) return toast(too_poor);
    net_sock::getInstance().send("member_place_update", {{"mem_id", member_id}, {"salary", price}});
}
